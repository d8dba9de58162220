// The corps treasure. Members are offered chests of their own. A chest that is being opened can
// have one helper, who saves its owner time and gets a small reward.
#include "kite/message/corps/treasure.h"

#include "kite/core/random.h"
#include "kite/rule/bag/item.h"
#include "kite/rule/corps/treasure.h"
#include "server/bag/bag.h"
#include "server/corps/corps.h"
#include "server/deeds.h"
#include "server/open_days.h"
#include "server/rows.h"
#include "server/service/unclaimed.h"
#include "server/stand_ins.h"

namespace server {
namespace {

constexpr int offeredChests = 4;
// 28800 seconds, after which unexplored offers are replaced.
constexpr double refreshSeconds = 8 * 3600;
// A chest that takes 10000 seconds in all opens 3000 sooner, however little time is left.
constexpr double helpedShare = 0.3;  // of the whole time

// A helped chest exists twice: in the owner's own list and as a copy in the helper's helped list.
// Whatever changes opensAt later has to change both. Since uids are counted per player, only owner
// and uid together identify a chest.
struct DugChest {
  std::int64_t uid = 0;
  std::int32_t kind = 0;
  RoleId owner = 0, helper = 0;
  // Both stay 0 while the chest is merely offered.
  double begunAt = 0, opensAt = 0;
  bool asked = false;
};

struct Treasure {
  // A chest moves from offered to own when it is explored, and leaves own or helped when it is
  // claimed.
  std::vector<DugChest> offered, own, helped;
  double refreshAt = 0;
  // Counts up with each offered chest and is not reset with the offers, so a player's old and new
  // chests never share a uid.
  std::int64_t lastUid = 0;
};

// Counts for one day, reached through ofToday. Explorations and helps are held against a daily
// number; refreshes also picks the next price.
struct TreasureDay {
  std::int32_t day = 0;
  std::int32_t explorations = 0, helps = 0, refreshes = 0;
};

const JTBZbaoxiangCfg& kindOf(const DugChest& chest) {
  const auto* kind = config<JTBZbaoxiangCfg>().find(chest.kind);
  if (!kind) refuse(Code::TreasureGone);
  return *kind;
}

void offerNewChests(Player& p) {
  const auto& tier = requiredRow<JunTuanBaoZangCfg>(treasureTier(openDays(p.world)));
  std::vector<std::int32_t> lots;
  // Each kind goes in as many times as its weight, so one even draw is a weighted one: weights 3
  // and 1 make four lots, and the first kind comes up three times in four.
  for (const auto& [kind, weight] : tier.chests) lots.insert(lots.end(), std::size_t(weight), kind);
  auto& treasure = p.get<Treasure>();
  // Only the offers are replaced. Chests in own and helped are kept.
  treasure.offered.clear();
  for (int i = 0; i < offeredChests; ++i)
    treasure.offered.push_back(
        {++treasure.lastUid, lots.at(std::size_t(random(0, std::ssize(lots) - 1))), p.id});
  treasure.refreshAt = p.world.now + refreshSeconds;
  if (isHuman(p.id)) p.again(refreshSeconds, "corpsTreasure");
}

// The way to a member's treasure that keeps the offers fresh. As refreshAt begins at 0, the first
// call makes the first offers. Claiming does without it, because leavers claim too.
Treasure& treasureOf(Player& p) {
  corpsOf(p);
  if (p.read<Treasure>().refreshAt <= p.world.now) offerNewChests(p);
  return p.get<Treasure>();
}

// Counts only chests that are still closed, so one that is open but unclaimed takes up no place
// and does not raise the next price.
std::int32_t openingIn(const World& world, const std::vector<DugChest>& chests) {
  return std::int32_t(
      std::ranges::count_if(chests, [&](auto& chest) { return chest.opensAt > world.now; }));
}

bool wantsHelp(const World& world, const DugChest& chest) {
  return chest.asked && chest.helper == 0 && chest.opensAt > world.now;
}

CorpsTreasureInfoRsp infoOf(Player& p) {
  const auto& treasure = treasureOf(p);
  const auto& today = ofToday<TreasureDay>(p);
  return {{std::int64_t(treasure.refreshAt - p.world.now)},
          today.refreshes,
          treasureRules().help_number - today.helps,
          openingIn(p.world, treasure.helped),
          openingIn(p.world, treasure.own),
          treasureRules().discover_number - today.explorations};
}

CorpsTreasureListRsp listOf(Player& p, std::int32_t type) {
  const auto& treasure = treasureOf(p);
  const auto nameOf = [&](RoleId id) { return id == 0 ? "" : playerLine(p.world, id).name; };
  CorpsTreasureListRsp list{type};
  // A chest that waits for somebody vanishes at that time; any other is open then.
  const auto add = [&](const DugChest& chest, bool waits, double until) {
    // Rounded up, so a chest with 0.2 seconds left shows 1 and still counts as opening, not as
    // ready.
    const Countdown left{std::int64_t(std::ceil(std::max(until - p.world.now, 0.0)))};
    const auto status = waits           ? TreasureChest::Waiting
                        : left.sent > 0 ? TreasureChest::Opening
                                        : TreasureChest::Ready;
    list.treasureList.push_back({chest.uid, chest.kind, status, left, left,
                                 std::int64_t(chest.begunAt), chest.owner, nameOf(chest.owner),
                                 nameOf(chest.helper), chest.asked});
  };
  if (type == CorpsChests) {
    for (const auto& chest : treasure.offered) add(chest, true, treasure.refreshAt);
    return list;
  }
  for (const auto& chest : type == MyChests ? treasure.own : treasure.helped)
    add(chest, false, chest.opensAt);
  // Help is wanted for chests in the other members' own lists; the player's are left out, as help
  // refuses them.
  for (const auto& seat : corpsOf(p).members)
    for (const auto& chest : look(p.world, seat.roleId).get<Treasure>().own)
      if (type == HelpChests && seat.roleId != p.id && wantsHelp(p.world, chest))
        add(chest, true, chest.opensAt);
  return list;
}

void tellTreasure(Player& p) {
  // Without a corps, treasureOf would refuse, and this also runs from deadlines that can come
  // after the player has left.
  if (!isOnline(p.world, p.id) || p.role.junTuanId == 0) return;
  p.push(infoOf(p));
  for (const auto type : {CorpsChests, MyChests, HelpChests}) p.push(listOf(p, type));
}

// Tells the player again when the chest opens, and those who could have helped.
void await(Player& p, const DugChest& chest) {
  // The subject is the opening time in whole seconds, not a uid. The handlers ignore it and simply
  // send everything afresh.
  p.later(chest.opensAt - p.world.now, "corpsChestOpens", std::int64_t(chest.opensAt));
}

// The result points into the list, so it holds only until chests are added or removed.
DugChest& chestIn(std::vector<DugChest>& chests, RoleId owner, std::int64_t uid) {
  const auto found =
      std::ranges::find_if(chests, [=](auto& one) { return one.owner == owner && one.uid == uid; });
  if (found == chests.end()) refuse(Code::TreasureGone);
  return *found;
}

DugChest takeOut(std::vector<DugChest>& chests, RoleId owner, std::int64_t uid) {
  const DugChest chest = chestIn(chests, owner, uid);
  std::erase_if(chests, [=](auto& one) { return one.owner == owner && one.uid == uid; });
  return chest;
}

// Pays for one more of something that a list of prices limits.
void payNext(Player& p, const std::vector<std::int64_t>& prices, std::int32_t done,
             std::int32_t refusal) {
  // The length of the list is the limit. With three prices, done may be 0, 1 or 2, and a fourth is
  // refused.
  if (done >= std::ssize(prices)) refuse(refusal);
  take(p, GameDef::ITEM_GOLD, stepPrice(prices, done));
}

void explore(Player& p, std::int64_t uid) {
  auto& treasure = treasureOf(p);
  // The old count is compared: with a limit of 5, counts 0 to 4 pass and the sixth try is refused.
  if (ofToday<TreasureDay>(p).explorations++ >= treasureRules().discover_number)
    refuse(Code::CorpsLimitToday);
  // The price follows the number of chests opening at this moment, not the number explored today.
  payNext(p, treasureRules().discover_cost, openingIn(p.world, treasure.own),
          Code::TooManyTreasures);
  auto& chest = treasure.own.emplace_back(takeOut(treasure.offered, p.id, uid));
  chest.begunAt = p.world.now;
  chest.opensAt = p.world.now + double(kindOf(chest).time_open);
  await(p, chest);
}

// Called when a chest of the player wants help, or no longer does.
void tellHelpers(Player& p, std::int64_t corpsId) {
  const Corps* corps = p.world.all<Corps>().find(corpsId);
  // Also ends here for a player who has no corps, or whose former corps is gone.
  if (!corps) return;
  tellEach(p.world, *corps, [](Player& member) { member.push(listOf(member, HelpChests)); }, p.id);
}
void tellHelpers(Player& p) { tellHelpers(p, p.role.junTuanId); }

void askForHelp(Player& p, std::int64_t uid) {
  // Sets the mark and looks at its old value in one step, so a chest can be offered for help only
  // once.
  if (std::exchange(chestIn(treasureOf(p).own, p.id, uid).asked, true))
    refuse(Code::AlreadyAskedForHelp);
  tellHelpers(p);
  if (isHuman(p.id)) p.later(playersFirst, "corpsChestHelper", uid);
}

void help(Player& p, RoleId ownerId, std::int64_t uid) {
  auto& treasure = treasureOf(p);
  if (ownerId == p.id || !corpsOf(p).has(ownerId)) refuse(Code::TreasureGone);
  Player owner(p.world, ownerId);
  // This is the owner's chest itself, not a copy, so the changes below reach the owner.
  auto& chest = chestIn(owner.get<Treasure>().own, ownerId, uid);
  if (!wantsHelp(p.world, chest)) refuse(Code::TreasureGone);
  if (ofToday<TreasureDay>(p).helps++ >= treasureRules().help_number) refuse(Code::CorpsLimitToday);
  payNext(p, treasureRules().help_cost, openingIn(p.world, treasure.helped),
          Code::TooManyTreasures);
  chest.helper = p.id;
  // The cut is a share of the whole time, but never reaches into the past. A chest of 10000
  // seconds with 8000 left keeps 5000; with 2000 left it opens now.
  chest.opensAt =
      std::max(p.world.now, chest.opensAt - helpedShare * double(kindOf(chest).time_open));
  // Copied only after helper and opensAt are set, so that both lists agree.
  treasure.helped.push_back(chest);
  did(p, Deed::CorpsHelped);
  await(p, chest);
  await(owner, chest);
  owner.push(CorpsHelpNotify{
      HelpTreasure, chest.kind, {std::int64_t(chest.opensAt - p.world.now)}, p.role.jueSeMing});
  tellTreasure(owner);
  tellHelpers(owner);
}

void claim(Player& p, RoleId ownerId, std::int64_t uid) {
  const bool isOwn = ownerId == p.id;
  // Read directly, not through treasureOf, so that claimOpened also works for a player without a
  // corps. Requests have had their corps checked in operate.
  auto& treasure = p.get<Treasure>();
  const auto chest = takeOut(isOwn ? treasure.own : treasure.helped, ownerId, uid);
  if (chest.opensAt > p.world.now) refuse(Code::NothingEarned);
  // Owner and helper claim from their own copies, in any order, and each gets a different reward.
  for (const auto& [id, count] : isOwn ? kindOf(chest).reward : kindOf(chest).help_reward)
    give(p, id, count);
}

void claimOpened(Player& p) {
  // Works on copies of both lists, because claim erases from the originals.
  auto chests = p.read<Treasure>().own;
  chests.insert(chests.end(), p.read<Treasure>().helped.begin(), p.read<Treasure>().helped.end());
  for (const auto& chest : chests)
    if (chest.opensAt <= p.world.now) claim(p, chest.owner, chest.uid);
}

void hurry(Player& p, std::int64_t uid) {
  auto& chest = chestIn(treasureOf(p).own, p.id, uid);
  // The price is for the time still left, so it must be taken before opensAt changes.
  take(p, GameDef::ITEM_GOLD, chestHurryPrice(chest.opensAt - p.world.now));
  // The smaller time wins, so a chest that is already open is not moved to a later time.
  chest.opensAt = std::min(chest.opensAt, p.world.now);
  if (chest.asked) tellHelpers(p);
  if (!isHuman(chest.helper)) return;
  Player helper(p.world, chest.helper);
  // Brings the helper's copy to the new time; otherwise the helper would still wait for the old
  // one.
  for (auto& helped : helper.get<Treasure>().helped)
    if (helped.owner == p.id && helped.uid == uid) helped.opensAt = chest.opensAt;
  tellTreasure(helper);
}

CorpsTreasureOperaRsp operate(Player& p, const CorpsTreasureOperaReq& m) {
  corpsOf(p);
  switch (m.type) {
    case ExploreChest:
      explore(p, m.uid);
      break;
    case HelpWithChest:
      help(p, m.ownerId, m.uid);
      break;
    case ClaimChest:
      claim(p, m.ownerId, m.uid);
      break;
    case RefreshChests:
      // Passes the count from before this refresh, so the first of the day costs the first price.
      payNext(p, treasureRules().refresh_cost, ofToday<TreasureDay>(p).refreshes++,
              Code::CorpsLimitToday);
      offerNewChests(p);
      break;
    case HurryChest:
      hurry(p, m.uid);
      break;
    case AskHelpWithChest:
      askForHelp(p, m.uid);
      break;
    default:
      refuse(Code::Impossible);
  }
  tellTreasure(p);
  return {m.type, 1, m.treasureId};
}

// A stand-in of the player's corps, who can begin at once: nothing to pay or to wait for.
std::optional<Player> freshStandIn(Player& human) {
  const auto id = human.role.junTuanId == 0 ? 0 : someStandIn(human);
  if (id == 0) return {};
  Player standIn(human.world, id);
  // Clearing the counts and the helped list keeps the daily limits and the number of open places
  // from refusing what follows. Own stays, as its chests may still be waiting for help.
  standIn.get<TreasureDay>() = {};
  standIn.get<Treasure>().helped.clear();
  return standIn;
}

const Feature treasure([] {
  answer<CorpsTreasureInfoReq>([](Player& p, auto&) { return infoOf(p); });
  answer<CorpsTreasureListReq>([](Player& p, auto& m) { return listOf(p, m.type); });
  answer<CorpsTreasureOperaReq>(operate);
  for (const auto* moment : {"corpsTreasure", "corpsChestOpens", "day"})
    due(moment, [](Player& p, auto) { tellTreasure(p); });
  // A second handler for the same moment: an opened chest can no longer be helped, so it has to
  // leave the others' lists.
  due("corpsChestOpens", [](Player& p, auto) { tellHelpers(p); });

  // Whoever leaves takes the other chests along, and claims them in the next corps. Without one,
  // they come by mail.
  lastsUntil(Lasting::Corps, [](Player& p, auto) { claimOpened(p); });
  due("corpsChestOpens", [](Player& p, auto) {
    if (p.role.junTuanId == 0)
      mailUnclaimed(p, p.world.now, {.cfgId = leaversMail}, [&] { claimOpened(p); });
  });
  changed<Role>([](Player& p, const Role& was) {
    const auto waits = [&](const DugChest& chest) { return wantsHelp(p.world, chest); };
    // Only a chest that still wants help matters to others. The former corps must drop it from its
    // lists and the new one must show it.
    if (was.junTuanId != p.role.junTuanId && std::ranges::any_of(p.read<Treasure>().own, waits))
      for (const auto corpsId : {was.junTuanId, p.role.junTuanId}) tellHelpers(p, corpsId);
  });

  due("corpsChestHelper", [](Player& human, std::int64_t uid) {
    if (auto helper = freshStandIn(human))
      act(*helper, CorpsTreasureOperaReq{HelpWithChest, uid, 0, human.id});
  });
  habit("corpsChest", 1800, [](Player& human) {
    auto digger = freshStandIn(human);
    if (!digger) return;
    // Makes room for the new chest. Whoever helped with a cleared one still claims from the copy
    // in helped.
    digger->get<Treasure>().own.clear();
    offerNewChests(*digger);
    // The newest uid belongs to the last chest just offered. It keeps that uid when it moves to
    // own, so both requests can name it.
    const auto uid = digger->read<Treasure>().lastUid;
    act(*digger, CorpsTreasureOperaReq{ExploreChest, uid});
    act(*digger, CorpsTreasureOperaReq{AskHelpWithChest, uid});
  });
});

}  // namespace
}  // namespace server
