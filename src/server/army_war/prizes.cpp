// Bets on the finals, and the rewards.
#include "server/army_war/prizes.h"

#include "kite/rule/bag/item.h"
#include "kite/rule/role/role.h"
#include "server/bag/bag.h"
#include "server/open_days.h"
#include "server/service/mail.h"
#include "server/topics.h"
#include "server/war/conquest.h"

namespace server {
namespace {

// The second value follows from the first, so UnclaimedSettlementMail is 1802.
enum SquadMail : std::int32_t { SelectionMail = 1801, UnclaimedSettlementMail };
// The order matters: betState takes the maximum of these values, and the client receives them as
// the numbers 0, 1 and 2.
enum RewardState : std::int32_t { NothingToClaim, CanBeClaimed, AllClaimed };
constexpr std::int64_t pointsForVictory = 20, pointsForDefeat = 10, pointsForFlower = 2;

// What all players together have bet on a battle.
struct FlowerTotals {
  std::int64_t id = 0;  // of the battle
  std::map<std::int64_t, std::int64_t> bySquad;
};

// One entry for each bet placed. Betting again on the same squad adds another entry, so that each
// is listed and paid by itself.
struct FlowerBet {
  std::int64_t battle = 0, squad = 0;
  std::int64_t flowers = 0;
  bool isPaid = false;
};
struct FlowerBets {
  std::vector<FlowerBet> list;
  std::map<std::int64_t, std::int32_t> free, paid;  // how many on each battle
};

// A rank of 0 means that the player has no result in this run. settlementState relies on it, so
// real ranks have to start at 1.
struct Settlement {
  std::int32_t segment = 0, rank = 0;
  bool wasFinalist = false, isClaimed = false;
};

const FlowerBets& betsOf(const Player& p) {
  return readRun<FlowerBets>(p.world, p.id, armyWarEvent);
}

// Looks the battle up without adding it, since the map is read-only here; no entry counts as no
// bets.
std::int32_t placed(const std::map<std::int64_t, std::int32_t>& counts, std::int64_t battle) {
  const auto found = counts.find(battle);
  return found == counts.end() ? 0 : found->second;
}

std::int64_t totalOf(const World& world, std::int64_t battle, std::int64_t squad) {
  const auto* totals = world.all<FlowerTotals>().find(battle);
  return totals && totals->bySquad.contains(squad) ? totals->bySquad.at(squad) : 0;
}

bool hasWon(const World& world, const FlowerBet& bet) {
  return battleWith(world, bet.battle).match->winner == bet.squad;
}

// One unpaid winning bet is enough for CanBeClaimed, whatever the other bets are. AllClaimed needs
// a paid bet and no unpaid win; lost or undecided bets alone leave NothingToClaim.
std::int32_t betState(const Player& p) {
  std::int32_t state = NothingToClaim;
  for (const auto& bet : betsOf(p).list) {
    if (bet.isPaid) state = std::max<std::int32_t>(state, AllClaimed);
    if (!bet.isPaid && hasWon(p.world, bet)) return CanBeClaimed;
  }
  return state;
}

// Marks each winning bet as paid while adding up, so a second call finds nothing to claim and
// returns 0. Two won bets of 10 and 30 flowers give 40 * 2 = 80 points.
std::int64_t payBets(Player& p) {
  std::int64_t points = 0;
  if (betState(p) != CanBeClaimed) return points;
  for (auto& bet : ofRun<FlowerBets>(p, armyWarEvent).list) {
    if (bet.isPaid || !hasWon(p.world, bet)) continue;
    bet.isPaid = true;
    points += bet.flowers * pointsForFlower;
  }
  earnWarPoints(p, points);
  return points;
}

ArmyWarBetRsp bet(Player& p, const ArmyWarBetReq& m) {
  const auto settings = armyWarSettings();
  const auto battle = battleWith(p.world, m.batId);
  if (!battle.isOpenForBets()) refuse(Code::BettingClosed);
  if (m.teamId != battle.match->first && m.teamId != battle.match->second) refuse(Code::Impossible);
  if (levelOf(p.role) < settings.xianhualv) refuse(Code::LevelTooLow);
  auto& bets = ofRun<FlowerBets>(p, armyWarEvent);
  const bool isGold = m.costType == GoldBet;
  // A reference into the player's own counters, so the increment below is stored. The first bet of
  // a kind on a battle starts from 0.
  auto& count = isGold ? bets.paid[m.batId] : bets.free[m.batId];
  // Gold bets are limited by the number of entries in xianhuaJinbi. For the free bet, the cost
  // field holds how many may be placed on one battle, not a price.
  if (count >= (isGold ? std::ssize(settings.xianhuaJinbi) : settings.freexianhua.cost))
    refuse(Code::NoBetsLeft);
  // Uses the count before it goes up, so the third gold bet on a battle asks for paidBet(2).
  const auto flowers = isGold ? paidBet(count) : settings.freexianhua;
  if (isGold) take(p, GameDef::ITEM_GOLD, flowers.cost);
  // Comes after the price is looked up and the gold is taken, while the reply below needs the new
  // count.
  ++count;
  bets.list.push_back({m.batId, m.teamId, flowers.count});
  auto& total = p.world.all<FlowerTotals>().put(m.batId).bySquad[m.teamId];
  // The total is shared by all players, and the reply carries it with this bet already included.
  total += flowers.count;
  return {battle.cup->segment, m.teamId, m.costType, count, total};
}

ArmyWarFlowerListRsp flowerList(const Player& p, std::int32_t segment) {
  enum Status : std::int32_t { Closed, Open, AllPlaced };
  const auto settings = armyWarSettings();
  ArmyWarFlowerListRsp list{segment};
  // Without a finals table for the segment, the answer is an empty list that still names the
  // segment.
  const auto* table = cupOf(p.world, FinalsBattle, segment);
  if (!table) return list;
  for (const Match& match : table->cup.matches) {
    const Battle battle{table, &match};
    // A match without a second squad has nothing to bet on, and the lookup of that squad below
    // needs a real id.
    if (match.second == 0) continue;
    const auto &first = p.world.all<WarSquad>().at(match.first),
               &second = p.world.all<WarSquad>().at(match.second);
    // Both kinds of bets must be exhausted; one free or gold bet left keeps the battle Open.
    // Closed goes before this, even for a player who has bets left.
    const bool isUsedUp = placed(betsOf(p).free, battle.id()) >= settings.freexianhua.cost &&
                          placed(betsOf(p).paid, battle.id()) >= std::ssize(settings.xianhuaJinbi);
    list.infoList.push_back({finalsDayOf(match.round), first.name, serverName(first.server),
                             second.name, serverName(second.server),
                             !battle.isOpenForBets() ? Closed
                             : isUsedUp              ? AllPlaced
                                                     : Open,
                             battle.id()});
  }
  // Puts the matches that come last in the table at the top.
  std::ranges::reverse(list.infoList);
  return list;
}

ArmyWarFlowerInfoRsp flowerSheet(const Player& p, std::int64_t id) {
  const auto battle = battleWith(p.world, id);
  // Checked before the squads are fetched, because the sheet needs two real opponents and a finals
  // day.
  if (battle.type() != FinalsBattle || battle.match->second == 0) refuse(Code::Impossible);
  const auto &first = p.world.all<WarSquad>().at(battle.match->first),
             &second = p.world.all<WarSquad>().at(battle.match->second);
  return {battle.cup->segment,
          id,
          finalsDayOf(battle.match->round),
          std::int64_t(battle.cup->notes.at(battle.match->id).time),
          first.id,
          first.name,
          serverName(first.server),
          squadPower(p.world, first),
          totalOf(p.world, id, first.id),
          second.id,
          second.name,
          serverName(second.server),
          squadPower(p.world, second),
          totalOf(p.world, id, second.id),
          placed(betsOf(p).free, id),
          placed(betsOf(p).paid, id)};
}

ArmyWarBetInfoRsp betRecord(const Player& p) {
  enum Outcome : std::int32_t { Lost, Won, Open };
  ArmyWarBetInfoRsp record{betState(p)};
  for (const auto& bet : betsOf(p).list) {
    const auto battle = battleWith(p.world, bet.battle);
    const auto& squad = p.world.all<WarSquad>().at(bet.squad);
    // An undecided battle is reported as Open before any winner is compared, so that a pending bet
    // does not show as lost.
    const auto outcome = !battle.isDecided() ? Open : hasWon(p.world, bet) ? Won : Lost;
    record.betList.push_back({.id = battle.cup->segment,
                              .rank = outcome,
                              .name = squad.name,
                              .value = bet.flowers,
                              .value1 = outcome == Won ? bet.flowers * pointsForFlower : 0,
                              .value2 = serverName(squad.server),
                              .value3 = bet.isPaid ? AllClaimed : 0,
                              .level = finalsDayOf(battle.match->round)});
  }
  // Bets are appended as they are placed, so reversing shows the newest first.
  std::ranges::reverse(record.betList);
  return record;
}

std::int32_t settlementState(const Settlement& own) {
  return own.rank == 0 ? NothingToClaim : own.isClaimed ? AllClaimed : CanBeClaimed;
}

// Adds up to three rewards: the one for the rank in the segment, one for finalists, and one for
// taking part. The opening day is read when this runs, so the rows are chosen by the day of
// claiming or mailing, not by that of the settlement.
std::vector<ItemCount> settlementOf(const World& world, const Settlement& own) {
  const auto day = openDays(world);
  auto items = armyWarReward(own.segment, own.rank, day);
  const auto add = [&](std::int32_t type) {
    const auto rows = armyWarRewards(type, day);
    // Only the first row for the day is used, and a type without rows adds nothing.
    if (!rows.empty())
      items.insert(items.end(), rows.front().reward.begin(), rows.front().reward.end());
  };
  if (own.wasFinalist) add(QJZCpaimingCfg::Finalists);
  add(QJZCpaimingCfg::Participation);
  return items;
}

ArmyWarJieSuanInfoRsp settlementView(const Player& p) {
  const auto& own = readRun<Settlement>(p.world, p.id, armyWarEvent);
  ArmyWarJieSuanInfoRsp view{.state = settlementState(own),
                             .index = own.segment,
                             .rank = own.rank,
                             .top = own.wasFinalist,
                             .canyu = own.rank != 0};
  // The champion shown to everybody is the winner of the final of segment 1, whatever the player's
  // own segment. Until that match has a winner, the name and server stay empty.
  const auto* finals = cupOf(p.world, FinalsBattle, 1);
  const auto* last = finals ? findMatch(finals->cup, championCell) : nullptr;
  if (last && last->winner != 0) {
    const auto& champion = p.world.all<WarSquad>().at(last->winner);
    view.winName = champion.name;
    view.winSrv = serverName(champion.server);
  }
  return view;
}

const Feature armyWarPrizes([] {
  answer<ArmyWarFlowerListReq>([](Player& p, auto& m) { return flowerList(p, m.index); });
  answer<ArmyWarFlowerInfoReq>([](Player& p, auto& m) { return flowerSheet(p, m.batId); });
  answer<ArmyWarBetReq>(bet);
  answer<ArmyWarBetInfoReq>([](Player& p, auto&) { return betRecord(p); });
  answer<ArmyWarBetRewardReq>([](Player& p, auto&) {
    // Refuses when there is no unpaid win. After payBets the reply normally carries AllClaimed, as
    // the bets just paid are marked.
    if (betState(p) != CanBeClaimed) refuse(Code::NoSquadReward);
    payBets(p);
    p.push(ArmyWarBetStatusNotify{0});
    return ArmyWarBetRewardRsp{betState(p)};
  });
  answer<ArmyWarJieSuanInfoReq>([](Player& p, auto&) { return settlementView(p); });
  answer<ArmyWarJieSuanCollectReq>([](Player& p, auto&) {
    auto& own = ofRun<Settlement>(p, armyWarEvent);
    if (own.rank == 0) refuse(Code::NoSquadReward);
    // Sets the mark and tests its former value in one step, before anything is given, so that a
    // repeated request is refused.
    if (std::exchange(own.isClaimed, true)) refuse(Code::SquadRewardClaimed);
    giveAll(p, settlementOf(p.world, own));
    return ArmyWarJieSuanCollectRsp{settlementState(own)};
  });
  atLogin([](Player& p, auto&) {
    if (betState(p) == CanBeClaimed) p.push(ArmyWarBetStatusNotify{1});
  });
  sellsForWarPoints(armyWarEvent, offersOf<QJZCshopCfg>);
});

}  // namespace

void beginBets(World& world, const Battle& battle) {
  if (!battle.isOpenForBets()) return;
  auto& totals = world.all<FlowerTotals>().put(battle.id()).bySquad;
  // Drops whatever stood there before, so this has to run before players bet on the battle; a
  // later call would wipe their flowers from the totals.
  totals.clear();
  for (const auto squad : {battle.match->first, battle.match->second})
    totals[squad] = standInFlowers(world, battle.id() * 10'000 + squad);
}

// Needs the winner to be entered in the match already, as both the points and the notices depend
// on it. Bets are not paid here: whoever guessed right gets a notice, and payBets pays on request
// or when payUnclaimed runs.
void payBattle(World& world, const Battle& battle) {
  for (const auto id : {battle.match->first, battle.match->second}) {
    if (id == 0) continue;  // whoever has no opponent is paid like a winner
    // Loops over a copy of the members, so the loop does not depend on the stored squad while
    // players are being changed.
    for (const auto member : std::vector(world.all<WarSquad>().at(id).members)) {
      if (!isHuman(member)) continue;
      Player p(world, member);
      earnWarPoints(p, battle.match->winner == id ? pointsForVictory : pointsForDefeat);
    }
  }
  if (battle.type() != FinalsBattle) return;
  const auto wins = [&](const FlowerBet& bet) {
    return bet.battle == battle.id() && bet.squad == battle.match->winner;
  };
  for (const auto id : humansIn(world))
    if (std::ranges::any_of(readRun<FlowerBets>(world, id, armyWarEvent).list, wins))
      tell(world, id, ArmyWarBetStatusNotify{1});
}

void paySelection(World& world) {
  for (std::int32_t server = homeServer; server < homeServer + serverCount; ++server) {
    std::int32_t rank = 0;
    for (const auto squad : serverOrder(world, server)) {
      // The rank goes up for each squad, also for one whose rank has no reward. The third squad is
      // thus rank 3 even if nothing is paid for rank 2.
      const auto items = armyWarReward(QJZCpaimingCfg::Selection, ++rank, openDays(world));
      if (items.empty()) continue;
      for (const auto id : std::vector(world.all<WarSquad>().at(squad).members))
        if (isHuman(id)) sendMail(world, id, {SelectionMail, {rank}, items});
    }
  }
}

void settleArmyWar(World& world) {
  for (std::int32_t segment = 1; segment <= armyWarSegments; ++segment) {
    const auto finalists = finalsOrder(world, segment);
    std::int32_t rank = 0;
    for (const auto squad : segmentOrder(world, segment)) {
      ++rank;
      for (const auto id : std::vector(world.all<WarSquad>().at(squad).members)) {
        if (!isHuman(id)) continue;
        Player p(world, id);
        // Replaces the whole record, which also sets isClaimed back to false. Running this again
        // after players have claimed would let them claim once more.
        ofRun<Settlement>(p, armyWarEvent) = {segment, rank,
                                              std::ranges::count(finalists, squad) > 0};
      }
    }
  }
}

void payUnclaimed(World& world) {
  for (const auto id : humansIn(world)) {
    Player p(world, id);
    // payBets returns 0 for a player without an unpaid win, and tellOfFlowers is called with that
    // as well.
    tellOfFlowers(p, payBets(p));
    p.push(ArmyWarBetStatusNotify{0});
    if (settlementState(readRun<Settlement>(world, id, armyWarEvent)) != CanBeClaimed) continue;
    auto& own = ofRun<Settlement>(p, armyWarEvent);
    // Marked before the mail goes out. Together with isPaid in the bets, this makes a second run
    // pay nothing again.
    own.isClaimed = true;
    sendMail(p, {UnclaimedSettlementMail, {own.rank}, settlementOf(world, own)});
  }
}

}  // namespace server
