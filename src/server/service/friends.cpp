#include "server/service/friends.h"

#include "kite/rule/bag/item.h"
#include "kite/rule/common.h"
#include "kite/rule/role/looks.h"
#include "kite/rule/role/role.h"
#include "kite/rule/service/friends.h"
#include "server/answer.h"
#include "server/bag/bag.h"
#include "server/chat/chat.h"
#include "server/deeds.h"
#include "server/rows.h"
#include "server/service/assistant.h"
#include "server/service/mail.h"
#include "server/service/unclaimed.h"
#include "server/stand_ins.h"
#include "server/topics.h"

// Follows, daily wishes and the blacklist.
namespace server {
namespace {

using Ids = std::vector<RoleId>;
constexpr auto followBack = "followBack", wishBack = "wishBack";

struct WishesToday {
  std::int32_t day = 0;
  Ids sent = {};
  std::vector<WishEntry> received = {};
};

// The time means something else in each list: the start of a follow or a block, or the moment of a
// wish.
template <class Entry>
Entry entryOf(const State& other, std::int64_t time) {
  const auto& role = other.get<Role>();
  Entry entry;
  entry.id = other.roleId;
  entry.name = role.jueSeMing;
  entry.head = std::int32_t(role.touXiang);
  entry.level = std::int32_t(levelOf(role));
  entry.time = time;
  return entry;
}

// p must already follow id, because the time of the entry is looked up in p's follows.
FriendEntry friendEntry(const Player& p, RoleId id, const Ids& wished) {
  const State& other = look(p.world, id);
  const auto& role = other.get<Role>();
  auto entry = entryOf<FriendEntry>(other, required(p.read<Contacts>().follows, id));
  entry.vipLevel = std::int32_t(role.vip);
  entry.power = role.zhanDouLi;
  entry.focus = follows(other, p.id);
  // 0 is no corps, 1 the reader's own, 2 another. Without the test for 0 first, two players
  // without a corps would count as members of the same one.
  entry.corpsState = role.junTuanId == 0 ? 0 : role.junTuanId == p.role.junTuanId ? 1 : 2;
  entry.wishStatus = std::ranges::count(wished, id) > 0;
  return entry;
}

// Somebody who is offline isn't told, but finds the new number in the lists at the next request.
void countFan(World& world, RoleId id, int change) {
  Player other(world, id);
  other.get<Contacts>().fans += change;
  if (isOnline(world, id)) other.push(friendLists(other));
}

FriendsAddRsp follow(Player& p, RoleId id) {
  const State& other = otherPlayer(p, id);
  if (follows(p.state(), id)) refuse(Code::FollowsAlready);
  checkBlocks(p.state(), other);
  // The new follow is not in the list yet, hence >=: with a limit of 50, the 51st is refused.
  if (std::ssize(p.read<Contacts>().follows) >= followLimit(isInstructor(p.state())))
    refuse(Code::FollowListFull);
  p.get<Contacts>().follows[id] = std::int64_t(p.world.now);
  auto& met = p.get<Contacts>().everFollowed;
  // The deed and the mail belong to the first follow of this player ever. Whoever unfollows and
  // follows again gets neither a second time.
  if (std::ranges::count(met, id) == 0) {
    met.push_back(id);
    did(p, Deed::FriendAdded);
    constexpr std::int32_t newFollower = 5;
    if (!follows(other, p.id))
      sendMail(p.world, id, {.cfgId = newFollower, .args = {p.role.jueSeMing}});
  }
  countFan(p.world, id, 1);
  if (isStandIn(id) && !isStandIn(p)) Player(p.world, id).later(replyDelay(), followBack, p.id);
  return {friendEntry(p, id, readToday<WishesToday>(p).sent), looksOf(other.get<Role>())};
}

void unfollow(Player& p, RoleId id) {
  // Where there was no follow, erase returns 0 and the number of fans must stay as it is.
  if (p.get<Contacts>().follows.erase(id) > 0) countFan(p.world, id, -1);
}

// The wish is gone without a word where its receiver blocks the sender or has had enough for a day.
// Those of stand-ins and of players are counted apart, so that stand-ins take no friend's place.
void deliverWish(Player& p, RoleId id) {
  Player receiver(p.world, id);
  auto& received = ofToday<WishesToday>(receiver).received;
  const auto alike = std::ranges::count_if(
      received, [&](auto& wish) { return isStandIn(wish.id) == isStandIn(p); });
  if (blocks(receiver.state(), p.id) || alike >= commonCfg("wishes_max")) return;
  received.push_back(entryOf<WishEntry>(p.state(), std::int64_t(p.world.now)));
  receiver.push(FriendsWishNotify{received.back()});
  if (isStandIn(id) && !isStandIn(p)) receiver.later(replyDelay(), wishBack, p.id);
}

// To one friend, or with 0 to all who have had none today.
Ids sendWishes(Player& p, RoleId only = 0) {
  Ids wished;
  const auto before = readToday<WishesToday>(p).sent;
  for (const auto& [id, since] : p.read<Contacts>().follows)
    if ((only == 0 || id == only) && std::ranges::count(before, id) == 0) wished.push_back(id);
  for (const auto id : wished) {
    // Noted even if deliverWish then drops the wish, so the sender can't try again on the same
    // day.
    ofToday<WishesToday>(p).sent.push_back(id);
    deliverWish(p, id);
  }
  did(p, Deed::GiftSent, std::ssize(wished));
  return wished;
}

// The status goes from 0 to 1 and a wish pays only on that step, so collecting twice gives nothing
// more. The id must be tested before the exchange, or wishes from others would be marked as
// collected without being paid. Three new wishes at a wish_energy of 5 give 15 at once.
Ids collectWishes(Player& p, RoleId only = 0) {
  Ids collected;
  for (auto& wish : ofToday<WishesToday>(p).received)
    if ((only == 0 || wish.id == only) && std::exchange(wish.wishStatus, 1) == 0)
      collected.push_back(wish.id);
  if (!collected.empty())
    give(p, GameDef::ITEM_ENERGY, commonCfg("wish_energy") * std::ssize(collected));
  return collected;
}

constexpr Topic friendsWindow{TopicKind::Friends};

const Feature following([] {
  answer<FriendsInfoReq>([](Player& p, auto&) {
    // Puts the player among the watchers that the handler for changed roles goes through.
    watch(p, friendsWindow);
    return friendLists(p);
  });
  changed<Role>([](Player& p, const Role& was) {
    // Other changes of a role don't send the lists again; only a new name does.
    if (was.jueSeMing == p.role.jueSeMing) return;
    for (const auto id : watching(p.world, friendsWindow)) {
      if (!follows(look(p.world, id), p.id)) continue;
      Player reader(p.world, id);
      reader.push(friendLists(reader));
    }
  });
  answer<FriendsAddReq>([](Player& p, auto& m) { return follow(p, m.id); });
  answer<FriendsDeleteReq>([](Player& p, auto& m) {
    unfollow(p, m.id);
    return FriendsDeleteRsp{m.id};
  });
  due(followBack, [](Player& standIn, auto id) {
    if (!follows(standIn.state(), id)) follow(standIn, id);
  });
});

const Feature wishes([] {
  answer<FriendsWishReq>([](Player& p, auto& m) {
    const bool isOne = m.wishType == 0;
    // To sendWishes an id of 0 means everybody. A request for one friend with id 0 must not get
    // that far, so it ends as a wish for nobody.
    const auto wished = isOne && m.id == 0 ? Ids() : sendWishes(p, isOne ? m.id : 0);
    if (wished.empty()) refuse(Code::NobodyToWish);
    return FriendsWishRsp{m.wishType, wished};
  });
  answer<FriendsGetWishReq>([](Player& p, auto& m) {
    const bool isOne = m.getType == 0;
    // The same holds here: 0 would collect from everybody.
    const auto collected = isOne && m.id == 0 ? Ids() : collectWishes(p, isOne ? m.id : 0);
    if (collected.empty()) refuse(Code::NoWishToCollect);
    return FriendsGetWishRsp{m.getType, collected};
  });
  due(wishBack, [](Player& standIn, auto id) {
    // sendWishes picks only from those whom the sender follows, so the follow has to come first.
    if (!follows(standIn.state(), id)) follow(standIn, id);
    sendWishes(standIn, id);
  });
  lastsUntil(Lasting::Day, [](Player& p, auto) {
    if (wasThere(p, today(p.world))) collectWishes(p);
  });
  due("day", [](Player& p, auto) { p.push(FriendsZeroRefreshNotify{}); });
  doesChore(Chore::SendWishes, [](Player& p) {
    if (const auto wished = sendWishes(p); !wished.empty()) p.push(FriendsWishRsp{1, wished});
  });
  doesChore(Chore::CollectWishes, [](Player& p) {
    if (const auto collected = collectWishes(p); !collected.empty())
      p.push(FriendsGetWishRsp{1, collected});
  });
});

const Feature blacklist([] {
  answer<FriendsAddBlackListReq>([](Player& p, auto& m) {
    FriendsAddBlackListRsp added;
    const auto now = std::int64_t(p.world.now);
    for (const auto id : m.idList) {
      const State& other = otherPlayer(p, id);
      // Somebody already blocked keeps the earlier time and is left out of the answer.
      if (!p.get<Contacts>().blocked.emplace(id, now).second) continue;
      // Tested after the insertion, hence > and not >=: with blacklist_max at 50, the 51st is
      // refused. The refusal also undoes the blocks made earlier in the same request.
      if (std::ssize(p.read<Contacts>().blocked) > commonCfg("blacklist_max"))
        refuse(Code::BlacklistFull);
      added.blackList.push_back(entryOf<BlacklistEntry>(other, now));
      unfollow(p, id);
      if (!follows(look(p.world, id), p.id)) continue;
      Player blocked(p.world, id);
      unfollow(blocked, p.id);
      // unfollow tells only the side that lost a fan, here p, so the blocked player's own lists
      // are sent separately.
      blocked.push(friendLists(blocked));
    }
    p.push(friendLists(p));
    return added;
  });
  answer<FriendsDelBlackListReq>([](Player& p, auto& m) {
    auto& blocked = p.get<Contacts>().blocked;
    if (m.delType == FriendsDelBlackListReq::all) blocked.clear();
    for (const auto id : m.idList) blocked.erase(id);
    return FriendsDelBlackListRsp{m.delType, m.idList};
  });
});

}  // namespace

// If both block each other, the player hears of the own blacklist.
void checkBlocks(const State& role, const State& other) {
  if (blocks(role, other.roleId)) refuse(Code::OnOwnBlacklist);
  if (blocks(other, role.roleId)) refuse(Code::BlockedByPlayer);
}

const State& otherPlayer(const Player& p, RoleId id) {
  if (id == p.id) refuse(Code::NotOneself);
  const State* other = findRole(p.world, id);
  if (!other) refuse(Code::NoSuchPlayer);
  return *other;
}

FriendsInfoRsp friendLists(const Player& p) {
  const auto& contacts = p.read<Contacts>();
  const auto today = readToday<WishesToday>(p);
  FriendsInfoRsp lists{
      .wishList = today.received, .collectList = bookmarksOf(p), .fansNum = contacts.fans};
  // Both lists are filled in step, so a friend and the looks have the same position.
  for (const auto& [id, since] : contacts.follows) {
    lists.friendList.push_back(friendEntry(p, id, today.sent));
    lists.looks.push_back(looksOf(roleAt(p.world, id)));
  }
  for (const auto& [id, since] : contacts.blocked)
    lists.blackList.push_back(entryOf<BlacklistEntry>(look(p.world, id), since));
  return lists;
}

}  // namespace server
