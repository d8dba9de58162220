#pragma once
#include <cstdint>
#include <string>
#include <vector>

namespace kite {

struct FriendEntry {
  std::int64_t id = 0;
  std::string name;
  std::int32_t head = 0;
  std::int32_t level = 0;
  std::int32_t vipLevel = 0;
  std::int64_t power = 0;
  std::int32_t focus = 0;  // 1: they follow each other
  std::int32_t corpsState = 0;
  std::int64_t time = 0;
  std::int32_t wishStatus = 0;  // 1: wished today
};

struct WishEntry {
  std::int64_t id = 0;
  std::int64_t time = 0;
  std::int32_t wishStatus = 0;  // 1: collected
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
};

struct FriendsInfoReq {};

// Its answer opens the profile of that player.
struct FriendsLookReq {
  std::int64_t id = 0;
};

struct FriendsInfoRsp {
  std::vector<FriendEntry> friendList;
  std::vector<WishEntry> wishList;
  std::vector<PositionBookmark> collectList;
  std::vector<BlacklistEntry> blackList;
  std::int32_t fansNum = 0;
};

}  // namespace kite
