#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "kite/message/role/looks.h"

namespace kite {

namespace Code {
constexpr std::int32_t NoSuchPlayer = 22390;
constexpr std::int32_t FollowListFull = 22391;
constexpr std::int32_t FollowsAlready = 22392;
constexpr std::int32_t NotOneself = 22393;
constexpr std::int32_t NobodyToWish = 22394;
constexpr std::int32_t NoWishToCollect = 22395;
constexpr std::int32_t BookmarksFull = 22396;
constexpr std::int32_t BlacklistFull = 22397;
constexpr std::int32_t OnOwnBlacklist = 22398;
constexpr std::int32_t BlockedByPlayer = 22399;
}  // namespace Code

constexpr std::size_t longestSignature = 40, longestExplanation = 100;  // characters
constexpr std::int32_t oldestAge = 99, reportReasons = 4;

struct FriendEntry {
  std::int64_t id = 0;
  std::string name;
  std::int32_t head = 0;
  std::int32_t level = 0;
  std::int32_t vipLevel = 0;
  std::int64_t power = 0;
  std::int32_t focus = 0;       // 1: they follow each other
  std::int32_t corpsState = 0;  // 1: in the same corps; 2: in another; 0: in none
  std::int64_t time = 0;
  std::int32_t wishStatus = 0;  // 1: wished today
  Local<Looks> looks;           // the message has them at its end
};

struct WishEntry {
  std::int64_t id = 0;
  std::int64_t time = 0;
  std::int32_t wishStatus = 0;  // 1: collected
  std::string name = {};
  std::int32_t head = 0, level = 0;
};

struct PositionBookmark {
  std::int32_t pos = 0;
  std::int64_t id = 0;
  std::string name;
  std::int32_t type = 0;
  std::int64_t time = 0;
  std::int32_t wishStatus = 0;
};

struct BlacklistEntry {
  std::int64_t id = 0;
  std::int64_t time = 0;
  std::string name = {};
  std::int32_t head = 0, level = 0;
};

struct FriendsInfoReq {};

// The answer opens the profile of that player.
struct FriendsLookReq {
  std::int64_t playerId = 0;
  std::int64_t mapId = 0;  // on which the player was seen; 0: the world map
};

// What anybody may know about a player.
struct PlayerProfile {
  std::int64_t id = 0;
  std::string name;
  Looks looks;
  std::int32_t level = 0;
  std::int32_t vipLevel = 0;
  std::int64_t power = 0;
  std::int32_t junXian = 0;  // military rank
  std::int64_t corpsId = 0;
  std::string corpsName;
  std::int32_t fansNum = 0;
  std::int32_t old = 0, sex = 0;  // 0: not told
  std::string content;            // signature
  std::int32_t showSign = 1;      // 0: only its owner sees the signature
  std::string corpsTitle;
};

struct FriendsLookRsp {
  PlayerProfile info;
  std::int64_t mapId = 0;
};

struct FriendsInfoRsp {
  std::vector<FriendEntry> friendList;
  std::vector<WishEntry> wishList;
  std::vector<PositionBookmark> collectList;
  std::vector<BlacklistEntry> blackList;
  std::int32_t fansNum = 0;
  std::vector<Looks> looks;  // of the friends, in the order of their list
};

struct FriendsSearchReq {
  std::string name;
};

struct FriendsSearchRsp {
  PlayerProfile info;  // id 0: nobody has that name
};

struct FriendsAddReq {
  std::int64_t id = 0;
};

struct FriendsAddRsp {
  FriendEntry info;
  Looks looks;
};

struct FriendsDeleteReq {
  std::int64_t id = 0;
};

struct FriendsDeleteRsp {
  std::int64_t id = 0;
};

// Wishes are sent and collected for one friend (type 0), or for all at once.
struct FriendsWishReq {
  std::int32_t wishType = 0;
  std::int64_t id = 0;
};

struct FriendsWishRsp {
  std::int32_t wishType = 0;
  std::vector<std::int64_t> idList;
};

struct FriendsGetWishReq {
  std::int32_t getType = 0;
  std::int64_t id = 0;
};

struct FriendsGetWishRsp {
  std::int32_t getType = 0;
  std::vector<std::int64_t> idList;
};

struct FriendsWishNotify {
  WishEntry info;
};

struct FriendsZeroRefreshNotify {};

// Bookmarks on the map.
struct FriendsCollectReq {
  std::int32_t pos = 0;
  std::int32_t status = 0;
  std::int32_t collectType = 0;
};

struct FriendsCollectRsp {
  PositionBookmark info;
};

struct FriendsDeleteCollectReq {
  std::int32_t pos = 0;
};

struct FriendsDeleteCollectRsp {
  std::int32_t pos = 0;
};

struct FriendsDeleteAllCollectReq {};

struct FriendsDeleteAllCollectRsp {};

struct FriendsAddBlackListReq {
  std::vector<std::int64_t> idList;
};

struct FriendsAddBlackListRsp {
  std::vector<BlacklistEntry> blackList;  // those who were added
};

struct FriendsDelBlackListReq {
  static constexpr std::int32_t listed = 1, all = 2;

  std::int32_t delType = listed;
  std::vector<std::int64_t> idList;
};

struct FriendsDelBlackListRsp {
  std::int32_t delType = 0;
  std::vector<std::int64_t> idList;
};

// Changes the player's own card. The answer is that card.
struct FriendsSettingInfoReq {
  std::int32_t old = 0;
  std::int32_t sex = 0;
  std::string content;
  std::int32_t showSign = 1;
};

struct PlayerReportReq {
  std::int64_t playerId = 0;
  std::int32_t reportType = 0;
  std::string explain;
  std::string evidence;
};

struct PlayerReportRsp {};

}  // namespace kite
