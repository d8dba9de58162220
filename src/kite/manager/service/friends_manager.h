#pragma once
#include "kite/event/service/friends.h"
#include "kite/game/base_manager.h"
#include "kite/message/service/friends.h"

namespace kite {

// The players whom the player follows or blocks, their daily wishes, and the bookmarks on the map.
class FriendsManager final : public BaseManager {
 public:
  enum class For : std::int32_t { One, All };

  // Mutual follows first, then members of the player's corps, of other corps and of none, each the
  // oldest first.
  std::vector<FriendEntry> getFriendsInfo() const;
  std::vector<FriendEntry> getMutualFollowList() const;
  const FriendEntry* isMyFriends(std::int64_t id) const { return _session->friends.find(id); }
  int getFriendsNum() const { return int(_session->friends.size()); }
  int getFollowNum() const { return _session->fansNum; }  // who follow the player
  static std::int64_t getAddFriendsMaxNum();
  void reqGetFriendsInfo() { request(FriendsInfoReq{}); }
  void reqFriendsSearch(std::string name) { request(FriendsSearchReq{std::move(name)}); }
  void reqFriendsAddReq(std::int64_t id) { requestOnce<FriendsAddRsp>(FriendsAddReq{id}, id); }
  void reqFriendsDeleteReq(std::int64_t id) {
    requestOnce<FriendsDeleteRsp>(FriendsDeleteReq{id}, id);
  }

  std::vector<WishEntry> getWishInfo() const;  // the oldest first, as all lists below
  int getHasWishNum() const;                   // still to collect
  int getNotWishValue() const;                 // friends who have had no wish today
  void reqFriendsWishReq(For whom, std::int64_t id = 0) {
    requestOnce<FriendsWishRsp>(FriendsWishReq{std::int32_t(whom), id}, id);
  }
  void reqFriendsGetWishReq(For whom, std::int64_t id = 0) {
    requestOnce<FriendsGetWishRsp>(FriendsGetWishReq{std::int32_t(whom), id}, id);
  }

  std::vector<PositionBookmark> getCollectInfo() const;
  std::vector<PositionBookmark> getCollectMemberList() const;  // those of kind 4
  const PositionBookmark* getCollectPosInfo(std::int32_t pos) const {
    return _session->bookmarks.find(pos);
  }
  void reqFriendsCollectReq(std::int32_t pos, std::int32_t status, std::int32_t type) {
    request(FriendsCollectReq{pos, status, type});
  }
  void reqFriendsDeleteCollectReq(std::int32_t pos) { request(FriendsDeleteCollectReq{pos}); }
  void reqFriendsDeleteAllCollect() { request(FriendsDeleteAllCollectReq{}); }

  std::vector<BlacklistEntry> getBlacksInfo() const;
  bool isBlack(std::int64_t id) const { return id != 0 && _session->blacklist.find(id); }
  void reqAddBlackInfo(std::vector<std::int64_t> ids) {
    request(FriendsAddBlackListReq{std::move(ids)});
  }
  void reqDelBlackInfo(std::int32_t delType, std::vector<std::int64_t> ids = {}) {
    request(FriendsDelBlackListReq{delType, std::move(ids)});
  }

  // Chat sets the tapped message before it calls lookAtPlayer(); a report may then quote it.
  void setInformContent(QuotedMessage message) { _session->informContent = std::move(message); }
  void reqPlayerReport(PlayerReportReq report) { requestOnce<PlayerReportRsp>(report); }
  void reqFriendsSettingInfoReq(FriendsSettingInfoReq card) { request(card); }

 private:
  struct Session {
    KeyedList<FriendEntry> friends{{.key = &FriendEntry::id}};
    KeyedList<WishEntry> wishes{{.key = &WishEntry::id}};
    KeyedList<PositionBookmark> bookmarks{{.key = &PositionBookmark::pos}};
    KeyedList<BlacklistEntry> blacklist{{.key = &BlacklistEntry::id}};
    std::int32_t fansNum = 0;
    QuotedMessage informContent;
  };
  void registerAll() override;
  void registerWishes();
  void registerBookmarks();
  void registerBlacklist();
  void tellWishes();
  void showCard(FriendsLookRsp& answer);

  PerLogin<Session> _session{this};
};

}  // namespace kite
