/*
 * Handles a player's arena requests: the overview of the ladder, challenges, formation, bought
 * attempts, daily rank reward and point shop. arenaInfo() stores which opponents it has shown, and
 * challenge() accepts just those, so an overview has to come before a fight. ArenaCareer lasts,
 * while ArenaDay is fetched through ofToday() or readToday(). The "day" deadline fixes the rank
 * that claimRankReward() later pays for.
 */
#include "kite/rule/arena/arena.h"

#include "kite/rule/bag/item.h"
#include "kite/rule/bands.h"
#include "server/answer.h"
#include "server/arena/ladder.h"
#include "server/armory/armory.h"
#include "server/bag/bag.h"
#include "server/campaign/fight.h"
#include "server/deeds.h"
#include "server/rows.h"
#include "server/service/unclaimed.h"
#include "server/troop/formations.h"

// A player's challenges, daily reward and purchases in the arena.
namespace server {
namespace {

struct ArenaCareer {
  std::int64_t score = 0;
  std::int32_t streak = 0;
  double restsUntil = 0;
  std::int32_t lastRank = 0;  // at midnight
  std::int32_t rankReward = NoRankReward;
  std::map<std::int32_t, RoleId> shownOpponents;  // by rank, as the client last saw them
};

struct ArenaDay {
  std::int32_t day = 0;
  std::int32_t challenges = 0, challengesBought = 0;
  std::map<std::int32_t, std::int32_t> purchases;  // by row of the shop

  std::int32_t granted() const { return arenaSettings().free + challengesBought; }
};

double cooldownOf(const Player& p) {
  return std::max(0.0, p.read<ArenaCareer>().restsUntil - p.world.now);
}

// Besides building the reply it rewrites shownOpponents, so a challenge is checked against the
// latest overview, whether asked for or pushed.
ArenaInfoRsp arenaInfo(Player& p) {
  joinArena(p);
  auto& career = p.get<ArenaCareer>();
  const auto today = readToday<ArenaDay>(p);
  // The cooldown is rounded up: with 0.2 seconds left the client is told 1, not 0, while
  // challenge() would still refuse.
  ArenaInfoRsp info{.times = today.granted() - today.challenges,
                    .ttlTimes = today.granted(),
                    .streak = career.streak,
                    .score = career.score,
                    .lastRank = career.lastRank,
                    .cdTime = {std::int64_t(std::ceil(cooldownOf(p)))},
                    .rankReward = career.rankReward};
  const auto ladder = arenaLadder(p.world);
  career.shownOpponents.clear();
  for (const auto rank : ranksInReach(ladder.rankOf(p.id), std::int32_t(ladder.entries.size()))) {
    const RoleId id = ladder.entries.at(std::size_t(rank - 1)).id;
    info.arenaRank.push_back(arenaEntry(p.world, id));
    // The player's own rank is left out, so challenging it ends in OpponentMoved.
    if (id != p.id) career.shownOpponents[rank] = id;
  }
  return info;
}

FightResV2 challenge(Player& p, const ArenaChallengeReq& request) {
  auto& career = p.get<ArenaCareer>();
  auto& today = ofToday<ArenaDay>(p);
  const auto shown = career.shownOpponents.find(request.rank);
  // The rank must have been shown and still be held by the same role; otherwise the player would
  // fight someone they did not choose.
  if (shown == career.shownOpponents.end() || arenaRankOf(p.world, shown->second) != request.rank)
    refuse(Code::OpponentMoved);
  if (arenaLineUp(p.state()).unitList.empty()) refuse(Code::NoTroop);
  if (today.challenges >= today.granted()) refuse(Code::NoChallengesLeft);
  if (cooldownOf(p) > 0) refuse(Code::TroopIsResting);

  ++today.challenges;
  auto result = fightForRank(p.world, p.id, shown->second);
  const auto settings = arenaSettings();
  if (result.result == 1) {
    // The bonus counts the wins before this one, up to longestStreak. With a streakScore of 10 and
    // a longestStreak of 5, the first win adds 0, the third 20, the sixth and later ones 50; the
    // streak itself goes on growing.
    const auto bonus = settings.streakScore * std::min(career.streak++, settings.longestStreak);
    career.score += settings.winScore + bonus;
  } else {
    career.streak = 0;
    career.score += settings.lossScore;
    career.restsUntil = p.world.now + settings.cooldown;
  }
  did(p, Deed::ArenaFought);
  did(p, Deed::ArenaWon, result.result);
  // arenaInfo() clears shownOpponents, which makes the iterator shown invalid, so it must not be
  // used from here on.
  p.push(arenaInfo(p));
  return result;
}

template <class Rsp>
Rsp formationOf(const Player& p) {
  const auto& stored = p.read<ArenaFormation>().lineUp;
  const auto lineUp = toldLineUp(p.state(), stored, Muster::Everybody);
  const auto& pieces = p.read<Ammunition>().pieces;
  const auto piece = pieces.find(std::int32_t(lineUp.ammoInfo.value));
  return {lineUp, !stored.unitList.empty(),
          piece == pieces.end() ? 0 : std::int32_t(piece->second.value1)};
}

void answerChallenges() {
  answer<ArenaInfoReq>([](Player& p, auto&) { return arenaInfo(p); });
  answer<ArenaChallengeReq>(challenge);
  answer<ArenaFormationReq>([](Player& p, auto&) { return formationOf<ArenaFormationRsp>(p); });
  answer<ArenaFormationSettingReq>([](Player& p, auto& m) {
    auto& stored = p.get<ArenaFormation>().lineUp;
    // An empty stored line-up stands for none set, which formationOf() reports, so an empty one
    // can't be saved.
    if (m.formationInfo.unitList.empty()) refuse(Code::NoTroop);
    checkLineUp(p.state(), m.formationInfo, arenaLineUp(p.state()).unitList);
    stored = m.formationInfo;
    stored.name.clear();
    return formationOf<ArenaFormationSettingRsp>(p);
  });
  answer<ArenaBuyTimesReq>([](Player& p, auto&) {
    auto& today = ofToday<ArenaDay>(p);
    // Priced by the purchases made before this one, so the first is looked up with 0.
    const auto price = arenaChallengePrice(today.challengesBought++, p.role.vip);
    if (!price) refuse(Code::NoMoreChallengesSold);
    take(p, GameDef::ITEM_GOLD, *price);
    return ArenaBuyTimesRsp{today.granted()};
  });
  answer<ArenaCleanCdTimeReq>([](Player& p, auto&) {
    if (const auto price = arenaCooldownPrice(cooldownOf(p))) take(p, GameDef::ITEM_GOLD, price);
    p.get<ArenaCareer>().restsUntil = 0;
    return ArenaCleanCdTimeRsp{};
  });
}

const JJCJiangLiCfg* rewardOfRank(std::int32_t rank) {
  return bandOf(config<JJCJiangLiCfg>(), rank, &JJCJiangLiCfg::rank);
}

// Pays for the rank held at the last "day" deadline, not the present one. The status changes to
// claimed, so a second call is refused until that deadline sets it anew.
void claimRankReward(Player& p) {
  auto& career = p.get<ArenaCareer>();
  const auto* band = rewardOfRank(career.lastRank);
  if (career.rankReward != RankRewardReady || !band) refuse(Code::NoArenaReward);
  career.rankReward = RankRewardClaimed;
  giveAll(p, band->award);
}

void answerRewards() {
  lastsUntil(Lasting::Day, [](Player& p, auto) {
    const auto day = dayOf(p.world);  // the rank is that of the evening before
    if (wasThere(p, {day - 1, day})) claimRankReward(p);
  });
  due("day", [](Player& p, auto) {
    const auto rank = arenaRankOf(p.world, p.id);
    if (rank == 0) return;
    auto& career = p.get<ArenaCareer>();
    career.lastRank = rank;
    career.rankReward = rewardOfRank(rank) ? RankRewardReady : NoRankReward;
    if (isOnline(p.world, p.id)) p.push(arenaInfo(p));
  });
  answer<ArenaRewardStateReq>([](Player& p, auto&) {
    return ArenaRewardStateRsp{p.read<ArenaCareer>().rankReward == RankRewardReady};
  });
  answer<ArenaRankRewardReq>([](Player& p, auto&) {
    claimRankReward(p);
    return ArenaRankRewardRsp{};
  });
}

ArenaShopListRsp shopList(const Player& p) {
  // A copy, because looking up a row that was never bought inserts a 0.
  auto purchases = readToday<ArenaDay>(p).purchases;
  ArenaShopListRsp list;
  for (const auto& row : config<JJCDuiHuanCfg>())
    list.shopList.push_back({row.id, purchases[row.id]});
  return list;
}

void answerShop() {
  answer<ArenaShopListReq>([](Player& p, auto&) { return shopList(p); });
  answer<ArenaExchangeReq>([](Player& p, auto& m) {
    const auto& row = requiredRow<JJCDuiHuanCfg>(m.itemId);
    // Counts this exchange first: with a limit of 3 the third passes and the fourth is refused.
    if (++ofToday<ArenaDay>(p).purchases[row.id] > row.limit_num)
      refuse(Code::ExchangeLimitReached);
    auto& score = p.get<ArenaCareer>().score;
    // A score equal to the price is enough and leaves 0.
    if ((score -= row.integral) < 0) refuse(Code::TooFewArenaPoints);
    give(p, row.item_id, row.item_num);
    p.push(shopList(p));
    return ArenaExchangeRsp{score};
  });
}

const Feature arena([] {
  answerChallenges();
  answerRewards();
  answerShop();
});

}  // namespace

// Also renews the role's shownOpponents, so its next challenge is checked against this pushed
// list.
void tellLadder(World& world, RoleId id) {
  Player p(world, id);
  p.push(arenaInfo(p));
}

}  // namespace server
