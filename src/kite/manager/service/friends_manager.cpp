#include "kite/manager/service/friends_manager.h"

#include "kite/event/event_name.h"
#include "kite/kit/names.h"
#include "kite/kit/screen/gain.h"
#include "kite/kit/screen/visits.h"
#include "kite/manager/role/role_manager.h"
#include "kite/rule/service/friends.h"

namespace kite {
namespace {

constexpr std::int32_t memberBookmark = 4;
constexpr auto everyone = [](const auto&) { return true; };
constexpr auto oldestFirst = [](const auto& row) { return row.time; };

auto friendOrder(const FriendEntry& entry) {
  return std::tuple(entry.focus != 1, entry.corpsState == 0, entry.corpsState, entry.time);
}

void nameTarget(PositionBookmark& bookmark) { bookmark.name = nameOf(bookmark.id, bookmark.name); }

// An older server tells only the head.
void dress(FriendEntry& entry, const Looks& looks) {
  entry.looks = looks;
  entry.looks->head = entry.head;
}

void complete(FriendsInfoRsp& lists) {
  std::ranges::for_each(lists.collectList, nameTarget);
  lists.looks.resize(lists.friendList.size());
  for (std::size_t i = 0; i < lists.looks.size(); ++i) dress(lists.friendList[i], lists.looks[i]);
}

template <class Row>
void markWished(KeyedList<Row>& list, const std::vector<std::int64_t>& ids) {
  for (const auto id : ids)
    if (Row* row = list.find(id)) row->wishStatus = 1;
}

}  // namespace

void FriendsManager::registerAll() {
  on<FriendsInfoRsp>(complete, replace(_session->friends, &FriendsInfoRsp::friendList),
                     replace(_session->wishes, &FriendsInfoRsp::wishList),
                     replace(_session->bookmarks, &FriendsInfoRsp::collectList),
                     replace(_session->blacklist, &FriendsInfoRsp::blackList),
                     set(_session->fansNum, &FriendsInfoRsp::fansNum), &FriendsManager::tellWishes);
  on<FriendsAddRsp>([](auto& added) { dress(added.info, added.looks); },
                    merge(_session->friends, &FriendsAddRsp::info), tip("friend_1028"));
  on<FriendsDeleteRsp>(erase(_session->friends, &FriendsDeleteRsp::id), tip("friend_1029"));
  on<FriendsLookRsp>(ifStillWanted([this](auto& answer) { showCard(answer); }));
  on<PlayerReportRsp>(tip("friend_1054"), closes<InformMod>());
  registerWishes();
  registerBookmarks();
  registerBlacklist();
}

void FriendsManager::registerWishes() {
  on<FriendsWishRsp>([this](auto& sent) {
    markWished(_session->friends, sent.idList);
    showTip(sent.wishType == 0 ? "friend_1031" : "friend_1032");
  });
  on<FriendsGetWishRsp>(received(), [this](auto& collected) {
    markWished(_session->wishes, collected.idList);
    tellWishes();
    showTip(collected.getType == 0 ? "common_10009" : "friend_1033");
  });
  on<FriendsWishNotify>(merge(_session->wishes, &FriendsWishNotify::info),
                        &FriendsManager::tellWishes);
  on<FriendsZeroRefreshNotify>([this] {
    auto friends = _session->friends.rows();
    for (auto& entry : friends) entry.wishStatus = 0;
    _session->friends.replace(std::move(friends));
    _session->wishes.replace({});
    tellWishes();
  });
}

void FriendsManager::registerBookmarks() {
  on<FriendsCollectRsp>([this](auto& answer) {
    if (auto* held = _session->bookmarks.find(answer.info.pos)) {
      held->wishStatus = answer.info.wishStatus;
    } else {
      nameTarget(answer.info);
      _session->bookmarks.merge({answer.info});
    }
  });
  on<FriendsDeleteCollectRsp>(erase(_session->bookmarks, &FriendsDeleteCollectRsp::pos));
  on<FriendsDeleteAllCollectRsp>([this] { _session->bookmarks.replace({}); });
}

void FriendsManager::registerBlacklist() {
  on<FriendsAddBlackListRsp>(merge(_session->blacklist, &FriendsAddBlackListRsp::blackList),
                             tip("friend_1039"));
  const auto unblock = [this](FriendsDelBlackListRsp& answer) {
    if (answer.delType == FriendsDelBlackListReq::all) _session->blacklist.replace({});
    for (const auto id : answer.idList) _session->blacklist.erase(id);
  };
  on<FriendsDelBlackListRsp>(unblock, tip("friend_1040"));
}

void FriendsManager::tellWishes() {
  dispatchEvent(EventName::TAB_MODULE_SET_UNREAD{typeName<FriendsMod>(), 2, getHasWishNum()});
}

void FriendsManager::showCard(FriendsLookRsp& answer) {
  // A report must never quote what somebody else has said.
  const auto& quoted = _session->informContent;
  open(FriendsInfoMod{answer.info, quoted.senderId == answer.info.id ? quoted : QuotedMessage(),
                      answer.mapId},
       Reopen::Yes);
}

std::vector<FriendEntry> FriendsManager::getFriendsInfo() const {
  return _session->friends.view(everyone, friendOrder);
}

std::vector<FriendEntry> FriendsManager::getMutualFollowList() const {
  return _session->friends.view([](auto& entry) { return entry.focus == 1; }, friendOrder);
}

std::int64_t FriendsManager::getAddFriendsMaxNum() {
  return followLimit(the<RoleManager>().getInstr());
}

std::vector<WishEntry> FriendsManager::getWishInfo() const {
  return _session->wishes.view(everyone, oldestFirst);
}

int FriendsManager::getHasWishNum() const {
  return int(std::ranges::count(_session->wishes.rows(), 0, &WishEntry::wishStatus));
}

int FriendsManager::getNotWishValue() const {
  return int(std::ranges::count(_session->friends.rows(), 0, &FriendEntry::wishStatus));
}

std::vector<PositionBookmark> FriendsManager::getCollectInfo() const {
  return _session->bookmarks.view(everyone, oldestFirst);
}

std::vector<PositionBookmark> FriendsManager::getCollectMemberList() const {
  return _session->bookmarks.view([](auto& mark) { return mark.type == memberBookmark; },
                                  oldestFirst);
}

std::vector<BlacklistEntry> FriendsManager::getBlacksInfo() const {
  return _session->blacklist.view(everyone, oldestFirst);
}

const ManagerRow<FriendsManager> friendsManagerRow;

}  // namespace kite
