#pragma once
#include <cstdint>
#include <string>
#include <vector>

namespace kite {

namespace Code {
constexpr std::int32_t ChatUnfit = 22501;
constexpr std::int32_t ChatNeedsCorps = 22502;
constexpr std::int32_t ChatPeerUnknown = 22503;
constexpr std::int32_t ChatPeerBlocks = 22504;
constexpr std::int32_t ClipUnfit = 22505;
constexpr std::int32_t ChatLineGone = 22506;
constexpr std::int32_t ChatTooFast = 22507;
}  // namespace Code

// Channels on the wire. The cross-server chats are the world channel with a map id of 1 or 2.
enum ChatChannel : std::int32_t { PrivateChannel = 1, WorldChannel, CorpsChannel };
enum ChatContentType : std::int32_t { GeneratedContent, TypedContent, PayloadContent };

struct ChatServerInfoReq {};

struct ChatServerInfoRsp {
  std::int32_t port = 0;
  std::int64_t ticket = 0;  // for the registration
};

struct ChatGroupInfo {
  std::int64_t groupId = 0;
  std::string groupName;
  std::int32_t groupPosition = 0;
};

// Who speaks, as everybody sees it.
struct ChatPlayerInfo {
  std::int64_t playerId = 0;
  std::int32_t level = 0;
  std::int32_t vipLevel = 0;
  std::string name;
  std::int32_t junxian = 0;
  ChatGroupInfo groupInfo;
  std::int32_t headerId = 0;
  std::int32_t guajianId = 0;
  std::int32_t maoziId = 0;
  std::int32_t yanjingId = 0;
  std::int32_t biankuangId = 0;
  std::int32_t titleId = 0;
  std::int32_t nameBoxId = 0;
  std::int32_t isInstructor = 0;
  std::int32_t isLeader = 0;
  std::string gjName;
  std::int32_t isTupo = 0;
  std::int32_t pubCityId = 0;
  std::int32_t chatBoxId = 0;
  std::int32_t isBackPlayer = 0;
};

struct ChatRegisterReq {
  std::int32_t isFirst = 0;
  std::int32_t lggId = 0;
  ChatPlayerInfo playerInfo;
  std::int32_t transAuto = 0;
  std::string deviceId;
  std::int64_t ticket = 0;
};

// A text, or a voice clip if it has a voice id. A clip's sound is fetched when it is played.
struct ChatContentInfo {
  std::int32_t type = GeneratedContent;
  std::string msg;  // markup
  std::int64_t sendTime = 0;
  std::string atName;  // markup that names the mentioned player
  std::int64_t transId = 0;
  std::int32_t transAuto = 0;
  std::int64_t voiceId = 0;
  std::int32_t duration = 0;  // seconds
};

struct ChatData {
  std::int32_t channel = WorldChannel;
  std::int32_t mapId = 0;
  std::int64_t toId = 0;
  std::string toName;
  std::int32_t noticeType = 0;    // 1: a notice, or a horn if the sender has a level
  std::int32_t isNormalChat = 0;  // 1: a player typed it
  ChatPlayerInfo senderInfo;      // player id 0: the system
  ChatContentInfo contentInfo;
};

// The server fills in sender and time itself, whatever the request says.
struct ChatReq {
  ChatData chatData;
};

struct ChatNotify {
  ChatData chatData;
};

// What was said in a channel before the player logged in.
struct ChatOfflineNotify {
  std::int32_t channel = WorldChannel;
  std::int64_t toId = 0;
  std::int32_t mapId = 0;
  std::vector<ChatData> messageList, voiceMessageList;
};

struct PrivateChatData {
  std::int64_t toId = 0;
  std::string toName;
  ChatPlayerInfo peer;  // with the present name, level and the like
  std::vector<ChatData> messageList, voiceMessageList;
};

struct PrivateChatDataNotify {
  std::vector<PrivateChatData> chatDataList;
};

struct DelPrivateChatItemReq {
  std::int64_t chatObjId = 0;
};

struct ChatTransOrgReq {
  std::int64_t transId = 0;
  std::int32_t type = 0;  // the chat window's tab
  std::int32_t isTrans = 0;
};

struct ChatTransOrgRsp {
  static constexpr std::int32_t noTranslator = -1;
  std::int64_t transId = 0;
  std::string text;
  std::int32_t lggId = 0;  // the language that it was translated from
};

struct ChatVoiceContentInfo {
  std::string voiceData;
  std::int32_t duration = 0;
  std::int64_t sendTime = 0;
  std::int64_t voiceId = 0;
};

struct ChatVoiceReq {
  std::int32_t channel = PrivateChannel;
  std::int64_t toId = 0;
  ChatPlayerInfo senderInfo;
  ChatVoiceContentInfo contentInfo;
};

struct ChatVoiceNotify {
  ChatData chatData;
};

struct ChatVoiceDataReq {
  std::int64_t voiceId = 0;
};

struct ChatVoiceDataRsp {
  std::int32_t result = 0;  // 0: the clip was found
  std::int64_t voiceId = 0;
  std::string voiceData;
};

}  // namespace kite
