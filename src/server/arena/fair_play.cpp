/*
 * Runs the seasons of fair play, in which the player's units fight under officers and carriers
 * that the season provides. A player sets up an army, is matched with an opponent and fights for
 * score and medals, which uses up the match. FairSeason holds what belongs to one run of the
 * event, FairDay the counts of a day, and SeasonMedals what outlasts both. Settling the season
 * freezes the ranking and mails the rewards to players.
 */
#include "kite/rule/arena/fair_play.h"

#include "kite/core/random.h"
#include "kite/rule/bag/item.h"
#include "kite/rule/bands.h"
#include "kite/rule/role/looks.h"
#include "kite/rule/role/role.h"
#include "server/answer.h"
#include "server/arena/reports.h"
#include "server/armory/armory.h"
#include "server/bag/bag.h"
#include "server/board.h"
#include "server/campaign/fight.h"
#include "server/claims.h"
#include "server/deeds.h"
#include "server/officer/officers.h"
#include "server/rows.h"
#include "server/service/mail.h"
#include "server/ship/ship.h"
#include "server/stand_ins.h"
#include "server/troop/formations.h"
#include "server/war/event_state.h"

namespace server {
namespace {

constexpr std::int32_t seasonRewardMail = 1901;

struct FairArmy {
  WeaponFormation lineUp;
  std::vector<FairShipInfo> equipment;
};

struct FairSeason {
  std::int64_t score = 0;
  std::int32_t combo = 0;
  double restsUntil = 0;
  RoleId opponent = 0;
  std::map<std::int32_t, FairArmy> armies;         // by FairArmyType
  std::map<std::int32_t, std::int32_t> purchases;  // by row of the shop
  double scoredAt = 0;                             // the last time

  // Gives a copy, and an empty army for a type without an entry, so reading adds nothing to
  // armies. That matters because findOpponent takes any entry there as a sign that the player
  // takes part.
  FairArmy army(std::int32_t type) const {
    return armies.contains(type) ? armies.at(type) : FairArmy();
  }
};

struct FairDay {
  std::int32_t day = 0;
  std::int32_t fights = 0, bought = 0, rematches = 0;
};

struct SeasonMedals {
  std::int64_t count = 0;  // they carry over to the next season
};

std::int32_t seasonOf(const World& world) { return std::max(stageOf(world, fairPlayEvent).run, 1); }

const FairSeason& seasonOf(const World& world, RoleId id) {
  return readRun<FairSeason>(world, id, fairPlayEvent);
}

// Refuses unless the player may fight now.
FairSeason& enter(Player& p) {
  if (levelOf(p.role) < fairPlaySettings().openlv) refuse(Code::FairPlayLevelTooLow);
  if (stageOf(p.world, fairPlayEvent).state != SeasonFighting) refuse(Code::FairPlayClosed);
  return ofRun<FairSeason>(p, fairPlayEvent);
}

// The type is checked first because the [] below creates a missing entry. Through enter, armies
// can be changed only while the season is being fought.
FairArmy& armyOf(Player& p, std::int32_t type) {
  if (type != FairAttack && type != FairDefense) refuse(Code::Impossible);
  return enter(p).armies[type];
}

std::int64_t scoreOf(const World& world, const State& role) {
  if (!isStandIn(role.roleId)) return seasonOf(world, role.roleId).score;
  const auto settings = fairPlaySettings();
  if (levelOf(role.get<Role>()) < settings.openlv) return 0;
  const auto stage = stageOf(world, fairPlayEvent);
  if (stage.state == SeasonClosed) return 0;
  const auto fought =
      std::min(world.now, stageEnds(world, fairPlayEvent, SeasonFighting)) - stage.runFrom;
  const auto bestVictory = settings.winScore + settings.comboScore * settings.longestCombo;
  return pacedScore(role, stage.run, fought, double(settings.tiaozhantime * bestVictory));
}

Board ranking(const World& world, std::int32_t server) {
  const auto isIncluded = onServer(server);
  // Once the season has been awarded, the frozen entries are used and later scores move nobody. A
  // server of 0 stands for all of them.
  if (const auto* final = awarded(world, fairPlayEvent)) {
    auto entries = final->entries;
    std::erase_if(entries, [&](const Ranked& entry) { return !isIncluded(look(world, entry.id)); });
    return boardOf(std::move(entries));
  }
  return firstComeFirst(board(world, isIncluded, [&](auto& role) { return scoreOf(world, role); }),
                        [&](RoleId id) { return seasonOf(world, id).scoredAt; });
}

// A copy of the role in which the season's officers and carriers stand in place of its own.
State withSeasonRoster(const World& world, RoleId id, const FairArmy& army) {
  // Everything below changes this copy, so the real role keeps its officers and ships. Both are
  // emptied before the season's are put in, or the player's own would fight along with them.
  State role = look(world, id);
  auto& serving = role.get<Officers>().serving = {};
  for (const auto& officer : seasonOfficers(seasonOf(world), army.lineUp))
    serving[officer.info.id] = officer.info;
  auto& fleet = role.get<Fleet>();
  fleet.ships.clear();
  fleet.warships.clear();
  for (const auto& carrier : seasonCarriers(seasonOf(world), army.equipment))
    fleet.ships[carrier.data.index] = carrier.data;
  return role;
}

FightResV2 fightOpponent(Player& p, const FairArmy& own, RoleId opponent) {
  // A copy, so the line-up filled in below for an opponent without a defense is not saved for
  // them.
  auto other = seasonOf(p.world, opponent).army(FairDefense);
  const State attacker = withSeasonRoster(p.world, p.id, own);
  const State defender = withSeasonRoster(p.world, opponent, other);
  checkLineUp(attacker, own.lineUp, own.lineUp.unitList);
  if (other.lineUp.unitList.empty()) other.lineUp = strongestLineUp(defender, Muster::Everybody);
  return fightBout(p.world, contestantOf(attacker, own.lineUp),
                   contestantOf(defender, other.lineUp), {.readType = FairPlayReport});
}

// Nobody looks weak by sending units away or leaving them injured.
std::int64_t unitPower(const State& role) {
  return powerOf(kite::armyOf(strongestLineUp(role, Muster::Everybody).unitList));
}

// Units decide these battles, so the opponent is one of the few whose units are closest in power.
RoleId findOpponent(const Player& p, RoleId former) {
  constexpr std::int64_t choices = 4;
  const auto own = unitPower(p.state());
  std::vector<Ranked> candidates;
  for (const auto& [id, role] : p.world.roles) {
    const bool takesPart = isStandIn(id) || !seasonOf(p.world, id).armies.empty();
    if (takesPart && id != p.id && id != former)
      candidates.push_back({id, -std::abs(unitPower(role) - own)});
  }
  // The difference in power is negated, so the highest score is the closest: for an own power of
  // 1000, units of 900 score -100, and those of 1050 score -50 and come first. INT64_MIN is passed
  // because none of these scores is above 0.
  const auto closest = boardOf(std::move(candidates), INT64_MIN).entries;
  if (closest.empty()) refuse(Code::NoOpponentFound);
  return closest[std::size_t(random(1, std::min(choices, std::ssize(closest))) - 1)].id;
}

FairPlayMatchRsp matchOf(const Player& p) {
  FairPlayMatchRsp match{.rematchNum = readToday<FairDay>(p).rematches};
  if (const auto* other = findRole(p.world, seasonOf(p.world, p.id).opponent)) {
    match.headInfo = looksOf(other->get<Role>());
    match.enemyScore = scoreOf(p.world, *other);
    match.enemyName = other->get<Role>().jueSeMing;
  }
  return match;
}

// Rounded up, so that the client does not reach 0 while fight would still refuse: 2.1 seconds left
// are sent as 3. A time already past gives 0.
Countdown cooldownOf(const Player& p) {
  return {std::int64_t(std::ceil(std::max(0.0, seasonOf(p.world, p.id).restsUntil - p.world.now)))};
}

FairPlayInfoRsp infoOf(const Player& p) {
  const auto stage = stageOf(p.world, fairPlayEvent);
  const auto& season = seasonOf(p.world, p.id);
  const auto today = readToday<FairDay>(p);
  const auto match = matchOf(p);
  return {.season = seasonOf(p.world),
          .startTime = std::int64_t(stage.from),
          .endTime = std::int64_t(stage.until),
          .score = season.score,
          .combo = season.combo,
          .cdTime = cooldownOf(p),
          .fightNum = today.fights,
          .buyNum = today.bought,
          .rematchNum = today.rematches,
          .itemNum = p.read<SeasonMedals>().count,
          .headInfo = match.headInfo,
          .enemyScore = match.enemyScore,
          .enemyName = match.enemyName};
}

FightResV2 fight(Player& p, const FairPlayFightReq& request) {
  auto& season = enter(p);
  auto& today = ofToday<FairDay>(p);
  const auto& army = armyOf(p, request.armyType);
  if (season.opponent == 0) refuse(Code::NoOpponentMatched);
  if (army.lineUp.unitList.empty()) refuse(Code::NoTroop);
  if (fairBattlesLeft(today.fights++, today.bought) == 0) refuse(Code::NoChallengesLeft);
  if (season.restsUntil > p.world.now) refuse(Code::TroopIsResting);

  // The opponent is set to 0 as it is handed over, so a match is good for one fight and the next
  // match costs nothing.
  auto result = fightOpponent(p, army, std::exchange(season.opponent, 0));
  const auto settings = fairPlaySettings();
  const bool won = result.result == 1;
  // The combo is still the one before this fight, and only the bonus is capped, not the count.
  // With winScore 10, comboScore 2 and longestCombo 5, the first victory in a row gives 10, the
  // fourth 16 and the eighth 20.
  const auto bonus = settings.comboScore * std::min(season.combo, settings.longestCombo);
  season.score += won ? settings.winScore + bonus : settings.lossScore;
  season.scoredAt = p.world.now;
  season.combo = won ? season.combo + 1 : 0;
  season.restsUntil = p.world.now + settings.cooldown;
  const auto medals = p.get<SeasonMedals>().count += won ? settings.winMedals : settings.lossMedals;
  did(p, Deed::FairPlayFought);
  p.push(FairPlayFightRsp{season.score, season.combo, cooldownOf(p), medals});
  return result;
}

void answerBattles() {
  answer<FairPlayInfoReq>([](Player& p, auto&) { return infoOf(p); });
  // Shows the new day's counts. A day of 0 means that the player has no counts yet, and nothing is
  // sent.
  due("day", [](Player& p, auto) {
    if (p.read<FairDay>().day != 0) p.push(infoOf(p));
  });
  answer<FairPlayMatchReq>([](Player& p, auto&) {
    auto& season = enter(p);
    // Gold is due only for replacing an opponent who has not been fought, at the price for the
    // rematches before this one. The former opponent is left out of the draw only then, so after a
    // fight the same one can come up again.
    if (season.opponent != 0) {
      const auto price = rematchPrice(ofToday<FairDay>(p).rematches++);
      if (price > 0) take(p, GameDef::ITEM_GOLD, price);
    }
    season.opponent = findOpponent(p, season.opponent);
    return matchOf(p);
  });
  answer<FairPlayBuyReq>([](Player& p, auto&) {
    enter(p);
    auto& today = ofToday<FairDay>(p);
    // The price depends on the purchases before this one, and no value means that none is left to
    // buy today.
    const auto price = fairBattlePrice(today.bought++);
    if (!price) refuse(Code::NoMoreChallengesSold);
    take(p, GameDef::ITEM_GOLD, *price);
    return FairPlayBuyRsp{today.bought};
  });
  answer<FairPlayFightReq>(fight);
}

void answerArmies() {
  answer<FairPlayArmyInfoReq>([](Player& p, auto& m) {
    const auto [troop, equipment] = seasonOf(p.world, p.id).army(m.armyType);
    return FairPlayArmyInfoRsp{troop.unitList,  troop.generalUnitList,
                               troop.shipIndex, troop.ammoInfo,
                               m.armyType,      equipment};
  });
  answer<FairPlayArmySetReq>([](Player& p, auto& m) {
    auto& army = armyOf(p, m.armyType);
    if (m.unitList.empty()) refuse(Code::NoTroop);
    // The roster is made from the army as stored, so the check comes before the new line-up
    // replaces it. The equipment of the carriers stays as it was.
    checkLineUp(withSeasonRoster(p.world, p.id, army), fairLineUp(m), army.lineUp.unitList);
    army.lineUp = fairLineUp(m);
    return FairPlayArmySetRsp{m.unitList, m.generalList, m.shipIndex, m.ammoInfo, m.armyType};
  });
  answer<FairPlayShipEquipReq>([](Player& p, auto& m) {
    auto& army = armyOf(p, m.armyType);
    // Slots count from 1 up to jinengshangxian, so where that is 3, a request for slot 0 or 4
    // finds no carrier.
    const auto hasSlot = [&](const Carrier& carrier) {
      return carrier.data.index == m.index && m.equipIndex >= 1 &&
             m.equipIndex <= carrier.row->jinengshangxian;
    };
    if (std::ranges::none_of(seasonCarriers(seasonOf(p.world)), hasSlot) ||
        !contains(seasonEquipment(), m.id))
      refuse(Code::Impossible);
    putInSlot(army.equipment, m.index, m.equipIndex, m.id);
    return FairPlayShipEquipRsp{m.index, m.equipIndex, m.id, m.armyType};
  });
}

void settleSeason(World& world, const Stage& stage) {
  if (stage.state != SeasonSettled) return;
  const Board final = ranking(world, 0);
  award(world, fairPlayEvent, final);
  for (const auto& [id, score, rank] : final.entries) {
    const auto* band = bandOf(config<GPrewardCfg>(), rank, &GPrewardCfg::rank);
    if (band && isHuman(id))
      sendMail(world, id,
               {.cfgId = seasonRewardMail, .args = {stage.run, rank}, .items = band->award});
  }
}

void answerRanks() {
  onStage(fairPlayEvent, settleSeason);
  answer<FairPlayRankReq>([](Player& p, auto& m) {
    const Board all = ranking(p.world, m.rankType == FairRankOfServer ? serverOf(p.state()) : 0);
    const auto rowOf = [&](const Ranked& entry) {
      const State& role = look(p.world, entry.id);
      return RankData{entry.id, entry.rank, role.get<Role>().jueSeMing, entry.score,
                      serverOf(role)};
    };
    // The player's own row is sent apart from the list, so it is there also for a rank beyond
    // rankedAtMost.
    FairPlayRankRsp answer{m.rankType, {}, rowOf({p.id, all.scoreOf(p.id), all.rankOf(p.id)})};
    for (const auto& entry : all.page(1, rankedAtMost)) answer.rankList.push_back(rowOf(entry));
    return answer;
  });
  answer<FairPlayRewardInfoReq>([](Player& p, auto&) {
    return FairPlayRewardInfoRsp{ranking(p.world, 0).rankOf(p.id),
                                 awarded(p.world, fairPlayEvent) != nullptr};
  });
}

void answerShop() {
  answer<FairPlayShopInfoReq>([](Player& p, auto&) {
    FairPlayShopInfoRsp shop;
    for (const auto& [row, count] : seasonOf(p.world, p.id).purchases)
      shop.infoList.push_back({std::uint32_t(row), std::uint32_t(count)});
    return shop;
  });
  answer<FairPlayExchangeReq>([](Player& p, auto& m) {
    const auto& row = requiredRow<GPshopCfg>(m.id);
    // ofRun is used instead of enter, so medals can be spent outside the fighting stage too. The
    // count includes this purchase: with a limit of 2, the third makes 3 and is refused.
    const auto bought = ++ofRun<FairSeason>(p, fairPlayEvent).purchases[m.id];
    if (bought > row.limit) refuse(Code::ExchangeLimitReached);
    // This is the balance after paying: 10 medals and a price of 15 give -5, which is refused
    // before the item is handed out.
    const auto medals = p.get<SeasonMedals>().count -= row.price;
    if (medals < 0) refuse(Code::TooFewSeasonMedals);
    give(p, row.item.id, row.item.count);
    return FairPlayExchangeRsp{m.id, bought, medals};
  });
}

const Feature fairPlaySeasons([] {
  announces(fairPlayEvent, KfzEvent::FairPlay);
  answerBattles();
  answerArmies();
  answerRanks();
  answerShop();
});

}  // namespace
}  // namespace server
