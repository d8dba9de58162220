// Bets on the matches of the conquest tournament, and its rewards.
#include "kite/rule/bag/item.h"
#include "kite/rule/item_sum.h"
#include "kite/rule/role/role.h"
#include "server/answer.h"
#include "server/bag/bag.h"
#include "server/board.h"
#include "server/open_days.h"
#include "server/servers.h"
#include "server/service/mail.h"
#include "server/war/conquest.h"
#include "server/war/conquest_matches.h"

namespace server {
namespace {

// WholeServerMail takes the next number, 1712, so an entry put between the two would change the
// mail it names.
enum ConquestMail : std::int32_t { PlaceMail = 1711, WholeServerMail };

// One bet of one player. The group id is its key, since bet() refuses a second one on the same
// match. side is 1 or 2, as in the match's result. flowers keeps the stake as it was when placed,
// while the multiplier beilv is read from the settings only when the bet is shown or paid.
struct ConquestBet {
  std::int32_t groupId = 0, side = 0;
  std::int64_t flowers = 0;
  bool isClaimed = false;
};
struct ConquestBets {
  std::vector<ConquestBet> list;
};

const ConquestBets& betsOf(const World& world, RoleId id) {
  return readRun<ConquestBets>(world, id, conquestEvent);
}

// Null means that the player has not bet on this match. The result is read-only, so claim() looks
// the bet up again in the list from ofRun.
const ConquestBet* betOn(const Player& p, std::int32_t groupId) {
  const auto& bets = betsOf(p.world, p.id).list;
  const auto found = std::ranges::find(bets, groupId, &ConquestBet::groupId);
  return found == bets.end() ? nullptr : &*found;
}

// The claimed flag is asked first, because the result of the match stays the same after the
// payment. A bet on side 2 is Open at result 0, Won at result 2 and Lost at result 1; once claimed
// it is Claimed and no longer Won.
std::int32_t stateOf(const ConquestRun& run, const ConquestBet& bet) {
  const auto result = viewOf(knockoutWith(run, bet.groupId)).result;
  return bet.isClaimed        ? ConquestBetRecord::Claimed
         : result == 0        ? ConquestBetRecord::Open
         : result == bet.side ? ConquestBetRecord::Won
                              : ConquestBetRecord::Lost;
}

// Counts the wins still to be claimed, so the number falls with each claim.
std::int32_t wonBets(const Player& p) {
  return std::int32_t(std::ranges::count_if(betsOf(p.world, p.id).list, [&](auto& bet) {
    return stateOf(conquestRun(p.world), bet) == ConquestBetRecord::Won;
  }));
}

ConquestMatch viewFor(const Player& p, const Knockout& knockout) {
  enum Status : std::int32_t { Closed, Open, Placed };
  auto view = viewOf(knockout);
  // The player's own bet goes before the state of the match, so a match that was bet on stays
  // Placed after it has been decided.
  view.status = betOn(p, knockout.groupId) ? Placed : knockout.isOpenForBets() ? Open : Closed;
  return view;
}

ConquestBetListRsp betList(const Player& p) {
  ConquestBetListRsp list;
  for (const auto& each : knockoutMatches(conquestRun(p.world))) {
    // Without a second side there is nobody to bet against.
    if (each.match->second == 0) continue;
    list.infoList.push_back(viewFor(p, each));
  }
  // The highest round comes first. The sort is stable, so matches of the same round keep the order
  // of knockoutMatches().
  std::ranges::stable_sort(list.infoList, std::greater(), [](const ConquestMatch& match) {
    return ConquestMatchId(match.groupId).round;
  });
  return list;
}

std::int64_t flowersOn(const World& world, std::int32_t groupId, std::int32_t side) {
  // The key joins run, group and side: run 3, group 12, side 2 gives 30,000 + 120 + 2 = 30,122.
  // Keys stay distinct between runs as long as the group id is below 1,000.
  auto sum =
      standInFlowers(world, stageOf(world, conquestEvent).run * 10'000 + groupId * 10 + side);
  // The sum is made anew from the bets of all human roles at each call. Claimed bets count too, so
  // a payment does not lower what is shown.
  for (const auto& [id, role] : world.roles)
    if (isHuman(id))
      for (const auto& bet : betsOf(world, id).list)
        if (bet.groupId == groupId && bet.side == side) sum += bet.flowers;
  return sum;
}

ConquestBetInfoRsp betSheet(const Player& p, std::int32_t groupId) {
  const World& world = p.world;
  const auto match = viewFor(p, knockoutWith(conquestRun(world), groupId));
  // A match still waiting for its second side has no sheet, just as betList() leaves it out.
  if (match.defId == 0) refuse(Code::Impossible);
  return {std::int64_t(stageOf(world, conquestEvent).until),
          match,
          conquestPower(world, match.atkId),
          flowersOn(world, groupId, 1),
          conquestPower(world, match.defId),
          flowersOn(world, groupId, 2)};
}

// The checks of the match, the level and an earlier bet all come before the gold is taken, and the
// bet is stored last.
ConquestBetRsp bet(Player& p, const ConquestBetReq& m) {
  const auto settings = conquestSettings();
  if (m.betSide != 1 && m.betSide != 2) refuse(Code::Impossible);
  if (!knockoutWith(conquestRun(p.world), m.groupId).isOpenForBets())
    refuse(Code::ConquestBetsClosed);
  if (levelOf(p.role) < settings.baomingLv) refuse(Code::LevelTooLow);
  if (betOn(p, m.groupId)) refuse(Code::ConquestBetPlaced);
  // Each cost type other than GoldConquestBet counts as the free bet, which stakes freexianhua
  // flowers.
  const bool isPaid = m.costType == GoldConquestBet;
  if (isPaid) take(p, GameDef::ITEM_GOLD, settings.jinbi);
  ofRun<ConquestBets>(p, conquestEvent)
      .list.push_back({m.groupId, m.betSide, isPaid ? settings.xianhua : settings.freexianhua});
  return {m.groupId};
}

ConquestBetRecordRsp betRecord(const Player& p) {
  ConquestBetRecordRsp record;
  for (const auto& bet : betsOf(p.world, p.id).list) {
    const auto& run = conquestRun(p.world);
    const auto match = viewOf(knockoutWith(run, bet.groupId));
    const bool isFirst = bet.side == 1;
    // The last value is what the bet would pay, and it is filled in for open and lost bets as
    // well.
    record.infoList.push_back({bet.groupId, stateOf(run, bet),
                               isFirst ? match.atkName : match.defName,
                               isFirst ? match.atkSrvName : match.defSrvName, bet.flowers,
                               bet.flowers * conquestSettings().beilv});
  }
  // Bets are appended as they are placed, so turning the list round puts the newest first.
  std::ranges::reverse(record.infoList);
  return record;
}

// Pays one won bet and returns its points, which payConquestBets() adds up. Open, lost and claimed
// bets are refused alike.
std::int64_t claim(Player& p, std::int32_t groupId) {
  const auto* placed = betOn(p, groupId);
  if (!placed || stateOf(conquestRun(p.world), *placed) != ConquestBetRecord::Won)
    refuse(Code::NoConquestReward);
  auto& bets = ofRun<ConquestBets>(p, conquestEvent).list;
  auto& bet = *std::ranges::find(bets, groupId, &ConquestBet::groupId);
  // This turns the state from Won to Claimed, which is what keeps the bet from being paid twice.
  bet.isClaimed = true;
  // With a beilv of 2, for example, 50 flowers bring 100 points.
  const auto points = bet.flowers * conquestSettings().beilv;
  earnWarPoints(p, points);
  return points;
}

Board meritBoard(const ConquestRun& run) {
  std::vector<Ranked> entries;
  for (const auto& [id, merit] : run.merit) entries.push_back({id, merit});
  return boardOf(std::move(entries));
}

// Null until the final group has a winner. The side belongs to the run's cup and must not outlive
// it.
const Side* championOf(const ConquestRun& run) {
  for (const auto& winner : conquestWinners(run))
    if (winner.groupType == conquestFinalGroup)
      return run.cups.at(conquestFinalGroup).find(winner.id);
  return nullptr;
}

// The last value holds for everyone on the champion's server, whether they fought or not.
ConquestRewardInfoRsp achievements(const World& world, RoleId id) {
  const auto& run = conquestRun(world);
  const Side* champion = championOf(run);
  return {placeIn(conquestOrder(run), id), meritBoard(run).rankOf(id),
          champion && champion->server == serverOf(look(world, id))};
}

RankData rankRow(const World& world, const ConquestRun& run, std::int64_t id, std::int32_t rank,
                 std::int32_t type) {
  const State& role = look(world, id);
  RankData row{.id = id,
               .rank = rank,
               .name = role.get<Role>().jueSeMing,
               .value2 = serverName(serverOf(role))};
  // Wins and score are added up over the tournaments in which the role appears: 3 wins in the
  // rounds and 2 in a cup make a value of 5. Where it did not play, nothing is added.
  const auto addBattles = [&](const Tournament& cup) {
    if (const Side* side = cup.find(id)) {
      row.value += side->wins;
      row.value1 += side->score;
    }
  };
  if (type == ConquestMerit) {
    const auto merit = run.merit.find(id);
    row.value = merit == run.merit.end() ? 0 : merit->second;
    return row;
  }
  for (const auto& [group, cup] : run.rounds) addBattles(cup);
  for (const auto& [group, cup] : run.cups) addBattles(cup);
  addBattles(run.thirdPlace);
  return row;
}

ConquestRankRsp ranking(const Player& p, const ConquestRankReq& m) {
  constexpr std::int64_t pageSize = 20;
  const auto& run = conquestRun(p.world);
  std::vector<std::int64_t> order;
  if (m.rankType == ConquestMerit)
    for (const auto& entry : meritBoard(run).entries) order.push_back(entry.id);
  else
    order = conquestOrder(run);
  // The first page begins the list anew.
  ConquestRankRsp answer{m.rankType, m.page <= 1 ? 0 : m.page};
  // Page 2 starts at index 20 and shows ranks 21 to 40. The clamp keeps the index from being
  // negative, and a page past the end gives an empty list.
  const auto from = (std::clamp<std::int64_t>(m.page, 1, 1000) - 1) * pageSize;
  for (auto at = from; at < std::min(from + pageSize, std::int64_t(std::ssize(order))); ++at)
    answer.rankList.push_back(
        rankRow(p.world, run, order[std::size_t(at)], std::int32_t(at) + 1, m.rankType));
  // The player's own row is sent with each page, with the rank in the whole order.
  if (const auto own = placeIn(order, p.id))
    answer.selfRank = rankRow(p.world, run, p.id, own, m.rankType);
  return answer;
}

const Feature conquestPrizes([] {
  answer<ConquestInfoReq>([](Player& p, auto&) {
    return ConquestInfoRsp{hasSignedUp(p.world, p.id), wonBets(p),
                           isInKnockout(conquestRun(p.world), p.id)};
  });
  answer<ConquestBetListReq>([](Player& p, auto&) { return betList(p); });
  answer<ConquestBetInfoReq>([](Player& p, auto& m) { return betSheet(p, m.groupId); });
  answer<ConquestBetReq>(bet);
  answer<ConquestBetRecordReq>([](Player& p, auto&) { return betRecord(p); });
  answer<ConquestBetRewardReq>([](Player& p, auto& m) {
    claim(p, m.groupId);
    return ConquestBetRewardRsp{m.groupId};
  });
  answer<ConquestRewardInfoReq>([](Player& p, auto&) { return achievements(p.world, p.id); });
  answer<ConquestRankReq>(ranking);
  sellsForWarPoints(conquestEvent, offersOf<SJZBshangdianCfg>);
});

}  // namespace

// Call it once for a tournament, after the finals: nothing here records that the mails have gone
// out.
void settleConquest(World& world) {
  const auto day = openDays(world);
  for (const auto id : humansIn(world)) {
    const auto own = achievements(world, id);
    // Rank 0 means no place in the tournament, and then the merit reward is left out too.
    // Otherwise the three rewards go into one mail.
    if (own.rank != 0) {
      std::vector<ItemCount> items;
      addItems(items, conquestReward(ConquestTakingPart, 0, day));
      addItems(items, conquestReward(ConquestPersonalRank, own.rank, day));
      addItems(items, conquestReward(ConquestMeritRank, own.meritRank, day));
      sendMail(world, id, {PlaceMail, {own.rank}, items});
    }
    // This mail also reaches players without a place. The champion can't be null here, since
    // isServer is set only when there is one.
    if (own.isServer == 1)
      sendMail(world, id,
               {WholeServerMail,
                {championOf(conquestRun(world))->name},
                conquestReward(ConquestWholeServer, 0, day)});
  }
}

void payConquestBets(World& world) {
  for (const auto id : humansIn(world)) {
    Player p(world, id);
    std::int64_t points = 0;
    // The loop runs over a copy because claim() changes the stored list. Bets that players have
    // claimed themselves are no longer Won and are passed over.
    for (const auto& bet : std::vector(betsOf(world, id).list))
      if (stateOf(conquestRun(world), bet) == ConquestBetRecord::Won)
        points += claim(p, bet.groupId);
    tellOfFlowers(p, points);
  }
}

}  // namespace server
