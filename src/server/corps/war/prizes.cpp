/*
 * Hands out the prizes of a finished corps war according to its rankings. payWarPrizes pays each
 * corps that still exists, then credits and pays the warriors. Prizes of the local war go out by
 * mail or into the spoils of the corps, while members' prizes of other wars are held until
 * claimed. A held prize is not lost: it is mailed when the next war of its kind replaces it, and
 * given out when its owner leaves the corps. The rankings cover known results only, so all results
 * must be known before anything is paid.
 */
#include "kite/message/war/rewards.h"
#include "kite/rule/activity/rank/deeds.h"
#include "kite/rule/activity/task/ids.h"
#include "server/activity/ranks.h"
#include "server/bag/bag.h"
#include "server/corps/benefits.h"
#include "server/corps/war/war.h"
#include "server/deeds.h"
#include "server/service/mail.h"
#include "server/service/unclaimed.h"

namespace server {
namespace {

// Rows of YouJianCfg and QingBaoCfg.
enum WarMail : std::int32_t { MemberMail = 1301, LeaderMail, ServerMail };
constexpr std::int32_t placingNews = 30;  // plus the kind of war
constexpr std::int64_t honorForTakingPart = 10;

// One prize per kind of war, the latest, together with whether it has been handed out.
struct WarPrizes {
  std::map<std::int32_t, HeldWarPrize> byKind;
};

void addWarGifts(Corps& corps, const std::vector<ItemCount>& items) {
  for (const auto& [id, count] : items) {
    auto gift = std::ranges::find(corps.warGifts, id, &CorpsWarGift::itemId);
    if (gift == corps.warGifts.end()) {
      // Positions start at 1 and go up by one. New gifts are put at the end, so the last one has
      // the highest position.
      const auto pos = corps.warGifts.empty() ? 1 : corps.warGifts.back().pos + 1;
      // The insertion may move the list, so its returned iterator replaces the old one. The count
      // starts at 0 and is added below.
      gift = corps.warGifts.insert(gift, {pos, id, 0});
    }
    gift->count += count;
  }
}

void payCorps(World& world, CorpsWarKind war, Corps& corps, std::int32_t rank) {
  constexpr std::int32_t podium = 3;
  if (rank <= podium)
    addCorpsNews(world, corps.id, placingNews + war, {std::to_string(rank)}, HonorFeed);
  const auto forCorps = warReward(war, WarRewards::Corps, rank);
  const auto forLeader = warReward(war, WarRewards::Leader, rank);
  if (war == LocalWar) {
    for (const auto& [id, count] : forCorps) corps.spoils[id] += count;
    if (!forLeader.empty()) sendMail(world, chiefOf(world, corps), {LeaderMail, {rank}, forLeader});
  } else if (war == CrossServerWar) {
    // In this war the leader's reward goes to the gifts of the corps, and the corps reward is
    // mailed to every human on its server, member or not.
    addWarGifts(corps, forLeader);
    if (forCorps.empty()) return;
    // Collected first, so that no mail is sent while the roles are being walked.
    std::vector<RoleId> compatriots;
    for (const auto& [id, role] : world.roles)
      if (isHuman(id) && serverOf(role) == corps.server) compatriots.push_back(id);
    for (const auto id : compatriots) sendMail(world, id, {ServerMail, {corps.name}, forCorps});
  }
}

void mailIfUnclaimed(Player& p, HeldWarPrize& held) {
  // Marks the prize as claimed in the same step, so it cannot be both mailed and claimed.
  if (held.prize.items.empty() || std::exchange(held.isClaimed, true)) return;
  sendMail(p, {formerWarMail, {}, held.prize.items});
}

void payMember(Player& p, CorpsWarKind war, std::int32_t corpsRank, std::int32_t rank) {
  // In the contest war a member's prize depends on the rank of the corps; in the others, on the
  // member's own.
  const auto items = war == ContestWar ? warReward(war, WarRewards::Corps, corpsRank)
                                       : warReward(war, WarRewards::Member, rank);
  if (war == LocalWar) return sendMail(p, {MemberMail, {corpsRank, rank}, items});
  auto& held = p.get<WarPrizes>().byKind[war];
  // Has to come before the new prize overwrites the old one.
  mailIfUnclaimed(p, held);
  held = {{corpsRank, rank, items}};
  if (p.role.junTuanId == 0) mailIfUnclaimed(p, held);
}

// Prizes are claimed in windows that only members of a corps can open.
const Feature leavers([] {
  lastsUntil(Lasting::Corps, [](Player& p, auto) {
    for (auto& [war, held] : p.get<WarPrizes>().byKind)
      if (!std::exchange(held.isClaimed, true)) giveAll(p, held.prize.items);
  });
});

}  // namespace

void payWarPrizes(World& world, CorpsWarKind war) {
  auto all = world.all<Corps>();
  std::map<std::int64_t, std::int32_t> corpsRanks;
  for (const auto& row : corpsRanking(world, war)) {
    corpsRanks[row.corpsId] = row.rank;
    // A corps that has since disbanded keeps its place in the ranking but is not paid. Its
    // warriors still are, below.
    if (all.find(row.corpsId)) payCorps(world, war, all.change(row.corpsId), row.rank);
  }
  for (const auto& [row, corpsId] : memberRanking(world, war)) {
    // Honor belongs to the seat in the corps, so a warrior who has left gets none, though the
    // prize is still paid.
    if (const auto* corps = all.find(corpsId); corps && corps->has(row.roleId)) {
      auto& seat = all.change(corpsId).seatOf(row.roleId);
      ++seat.wars[war];
      seat.honor += honorForTakingPart;
    }
    if (isStandIn(row.roleId)) continue;
    Player member(world, row.roleId);
    // Names the corps that the warrior fought for, which need not be the present one.
    scoreFor(member, corpsId, [&] {
      did(member, Deed::CorpsWarFought);
      did(member, Deed::CorpsWarScored, row.score);
    });
    payMember(member, war, corpsRanks[corpsId], row.rank);
  }
  for (const auto& [corpsId, rank] : corpsRanks)
    if (const auto* corps = all.find(corpsId)) tellWelfare(world, *corps);
}

HeldWarPrize warPrizeOf(const Player& p, CorpsWarKind war) {
  const auto& prizes = p.read<WarPrizes>().byKind;
  return prizes.contains(war) ? prizes.at(war) : HeldWarPrize{};
}

void claimWarPrize(Player& p, CorpsWarKind war) {
  auto& held = p.get<WarPrizes>().byKind[war];
  // Checked before the mark is set, so that an entry without a prize is not marked as claimed.
  if (held.prize.items.empty()) refuse(Code::WarNoReward);
  if (std::exchange(held.isClaimed, true)) refuse(Code::WarRewardClaimed);
  giveAll(p, held.prize.items);
}

}  // namespace server
