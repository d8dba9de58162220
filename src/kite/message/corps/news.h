#pragma once
#include "kite/message/corps/corps.h"

// What members hear from each other: news, requests for help, calls, and the message board.
namespace kite {

namespace Code {
constexpr std::int32_t AlreadyAskedForHelp = 22429;
constexpr std::int32_t NoCorpsLeader = 22430;
constexpr std::int32_t BoardMessageGone = 22431;
constexpr std::int32_t AlreadyAtLeader = 22449;
constexpr std::int32_t NobodyCanCome = 22453;
}  // namespace Code

// A fight of a member.
struct MilitaryNews {
  static constexpr std::uint8_t againstReader = 2;
  std::int64_t roleId = 0, targetId = 0;  // the attacker and the target
  std::string roleName, targetName;       // the client names those that are no players
  std::uint8_t won = 0;  // 1: by the attacker; againstReader: over the corps that reads it
  std::int64_t time = 0;
  Local<std::int32_t> step;  // -1: the row for the next page, -2: for the one before
};

struct CorpsInformationReq {
  std::int32_t page = 1;
};
struct CorpsInformationRsp {
  std::int32_t page = 1;
  std::vector<MilitaryNews> infoList;
};

struct CivilNews {
  std::int32_t id = 0;  // its template in QingBaoCfg
  std::string content;  // what fills the template, separated by "#"
  std::int64_t time = 0;
  Local<std::string> value;  // the finished text
  Local<std::int32_t> step;  // -1: the row that asks for more
};

enum CorpsNewsType : std::int32_t { CivilFeed = 1, HonorFeed };
struct CorpsMinQingReq {
  std::int32_t page = 1;
  std::int32_t type = CivilFeed;
};
struct CorpsMinQingRsp {
  std::int32_t type = CivilFeed;
  std::int32_t page = 1;
  std::vector<CivilNews> infoList;
};

struct CorpsHelpInfo {
  std::int64_t playerId = 0;
  std::int32_t type = 0;
  std::int32_t buildId = 0;
  std::string name;
  Looks looks;
  std::int32_t count = 0, most = 0;  // how many have helped, and how many can
  std::int32_t buildType = 0;        // of a building
};

struct CorpsHelpInfoReq {};
struct CorpsHelpInfoRsp {
  std::vector<CorpsHelpInfo> helpList;
};
struct CorpsAddHelpNotify {
  CorpsHelpInfo helpInfo;
};

struct CorpsHelpOtherReq {
  std::int64_t playerId = 0;
  std::int32_t buildId = 0;
  std::int32_t type = HelpBuilding;
  std::int32_t isOneKey = 0;  // 1: helps with every request
};

struct CityWarArmyAssemblyReq {
  std::int32_t cityId = 0;
};
struct CityWarArmyAssemblyRsp {};
struct CityWarArmyAssemblyNotify {
  std::int32_t cityId = 0;
};

// Calls the members who are online to the player's base: for free when it is in danger, or for gold
// with words of one's own.
struct CorpsAlarmReq {};
struct CorpsBuyCallupReq {
  std::string context;
};
struct CorpsCallNotify {
  std::string name;
  std::string context;  // empty: an alarm
  std::int32_t pos = 0;
  std::int32_t mapId = 0;
};

// Moves the player's base next to that of the marked leader.
struct CorpsLeaderMigrateReq {};
struct CorpsLeaderMigrateRsp {};

struct CorpsSendEMailReq {
  std::string content;
};
struct CorpsSendEMailRsp {};

struct BoardRow {
  enum Kind : std::int32_t { MoreReplies = -1, Message = 1, Reply, NextPage, PreviousPage };
};

struct BoardMessage {
  std::int64_t id = 0;
  std::int64_t parentId = 0;  // the message that it replies to; 0: none
  std::int64_t timestamp = 0;
  std::string content;
  std::int64_t publisherId = 0;
  std::string publisherName;
  Looks publisherHead;
  std::int64_t boardId = 0;         // the corps whose board it is
  std::string corpsName;            // of the publisher
  Local<std::int32_t> messageType;  // BoardRow
  Local<std::string> info;          // among the replies to the player: the text that it replies to
};

struct CorpsMessageBoardReq {
  std::int64_t corpsId = 0;
  std::int32_t page = 1;
};
struct CorpsMessageBoardRsp {
  std::int64_t corpsId = 0;
  std::int32_t page = 1;
  std::vector<BoardMessage> messageList;
};

struct CorpsPlayerReplyReq {
  std::int32_t page = 1;
};
struct CorpsPlayerReplyRsp {
  std::int32_t page = 1;
  std::vector<BoardMessage> messageList;
};

enum BoardSource : std::int32_t { FromReplies = 1, FromBoard };
struct CorpsMessagePublishReq {
  std::int64_t corpsId = 0;
  std::int64_t parentId = 0;
  std::string message;
  std::int32_t messageType = FromBoard;
};
struct CorpsMessagePublishRsp {
  std::int64_t id = 0;
  std::int64_t corpsId = 0;
  std::int64_t parentId = 0;
  std::string message;
  std::int32_t messageType = FromBoard;
};

struct CorpsMessageDeleteReq {
  std::int64_t messageId = 0;
};
struct CorpsMessageDeleteRsp {
  std::int64_t corpsId = 0;
  std::int64_t parentId = 0;
  std::int64_t messageId = 0;
};

struct CorpsNewMessageNotify {
  enum Type : std::int32_t { NewMessage = 1, NewReply };
  std::int32_t msgType = 0;
};

}  // namespace kite
