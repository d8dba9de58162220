/*
 * Tests a tournament from both ends. In the first half the client's ConquestManager is fed with
 * messages made by hand, to see how it merges them into what it holds and when it forgets. In the
 * second half a local server is moved from stage to stage by command, while phones sign up, bet
 * and collect. Between the two, the reward rule is checked on a small table that replaces the real
 * one.
 */
#include "kite/rule/war/conquest.h"

#include "client.h"
#include "kite/data/resources.h"
#include "kite/manager/role/role_manager.h"
#include "kite/manager/war/conquest_manager.h"
#include "kite/message/service/cheat.h"
#include "kite/message/service/mail.h"
#include "kite/message/service/report.h"
#include "kite/rule/bag/item.h"
#include "server/armory/armory.h"
#include "server/bag/bag.h"
#include "server/phone.h"
#include "server/stand_ins.h"
#include "server/war/conquest.h"
#include "server/war/conquest_matches.h"

namespace kite {
namespace {

struct Conqueror : testing::Test, Client {
  void stage(std::int32_t state, std::int32_t season = 1) {
    receive(KfzStateNotify{.id = KfzEvent::Conquest, .state = state, .num = season});
  }
  // The rows are blank, since the paging looks at how many there are and not at what they say.
  static std::vector<RankData> rows(int count) { return std::vector<RankData>(std::size_t(count)); }
  ConquestManager& war = the<ConquestManager>();
};

TEST_F(Conqueror, BeginsAfreshWithANewTournamentButNotWhenItIsToldTwice) {
  const auto fill = [&] {
    receive(ConquestInfoRsp{1, 2, 1});
    receive(ConquestArmyInfoRsp{.shipIndex2 = 4});
    receive(ConquestStoreInfoRsp{70, {{1711, 3}}});
    receive(ConquestReportRsp{.type = ScoreBattles});
    // Takes out the requests sent so far, so that the count in the loop below begins at nothing.
    sent<ConquestArmyInfoReq>();
  };
  const struct {
    std::int32_t state, season;
    bool keepsRun, keepsTroops;
  } cases[] = {{ConquestSignUp, 1, false, false},
               {ConquestSignUp, 1, true, true},
               {ConquestScoreRounds, 1, true, true},
               {ConquestOver, 1, true, true},
               {ConquestSignUp, 2, false, false}};
  // Everything is filled in before each notice, so that a loss can be seen. The first notice and
  // the one for season 2 clear it; the same state told twice, or a later one of the same season,
  // leaves it alone.
  for (const auto& [state, season, keepsRun, keepsTroops] : cases) {
    fill();
    stage(state, season);
    EXPECT_EQ(war.getSignState(), keepsRun) << state;
    EXPECT_EQ(war.getReportInfoByType(ScoreBattles) != nullptr, keepsRun);
    EXPECT_EQ(war.hasArmyInfo(), keepsTroops);
    EXPECT_EQ(war.getMyScore(), keepsTroops ? 70 : 0);
    EXPECT_EQ(war.getShopBuyCount(1711), keepsTroops ? 3 : 0);
    // The bool counts as 0 or 1: one new request after a loss and none otherwise.
    EXPECT_EQ(sent<ConquestArmyInfoReq>().size(), !keepsTroops) << "what was known is asked again";
  }
}

TEST_F(Conqueror, PutsAReportIntoItsListAndTheOwnOne) {
  const auto self = the<RoleManager>().getRoleId();
  // Gives -1 for a list that has not been loaded, to tell it from one that is loaded and empty.
  const auto size = [&](std::int32_t type) {
    const auto* list = war.getReportInfoByType(type);
    return list ? int(list->size()) : -1;
  };
  // A notice does not create a list. It is dropped until the list itself has been received.
  receive(ConquestReportNotify{GroupBattles, {.atkId = self}});
  EXPECT_EQ(size(GroupBattles), -1);
  for (const auto type : {std::int32_t(OwnScoreBattles), std::int32_t(GroupBattles)})
    receive(ConquestReportRsp{type, std::vector<ConquestReport>(40)});
  // The new report goes to the front, and the list stays at 40, so the oldest one falls out.
  receive(ConquestReportNotify{GroupBattles, {.atkId = self, .groupId = 111}});
  EXPECT_EQ(size(GroupBattles), 40);
  EXPECT_EQ(war.getReportInfoByType(GroupBattles)->front().groupId, 111);
  EXPECT_EQ(size(OwnKnockoutBattles), -1);
  receive(ConquestReportRsp{OwnKnockoutBattles});
  const struct {
    std::int32_t type;
    ConquestReport info;
    // The size after this row, so the order of the rows matters. The player's own battle counts as
    // attacker or defender, a walkover is left out, and a report sent directly for the own list is
    // added as well.
    int own;
  } cases[] = {{GroupBattles, {.atkId = self + 1, .defId = self + 2}, 0},
               {GroupBattles, {.defId = self}, 1},
               {GroupBattles, {.atkId = self, .type = ConquestReport::Walkover}, 1},
               {OwnKnockoutBattles, {.atkId = self}, 2}};
  for (const auto& [type, info, own] : cases) {
    receive(ConquestReportNotify{type, info});
    EXPECT_EQ(size(OwnKnockoutBattles), own);
  }
}

TEST_F(Conqueror, AsksForOnePageOfARankingAfterTheOther) {
  const auto asked = [&] {
    war.reqConquestRank(ConquestMerit);
    return sent<ConquestRankReq>().at(0).page;
  };
  EXPECT_EQ(asked(), 1);
  // The first page is asked for as 1 but answered as 0, and the manager still has to ask for 2
  // next. Twenty rows leave room for more, seven do not.
  receive(ConquestRankRsp{ConquestMerit, 0, rows(20)});
  EXPECT_EQ(asked(), 2);
  EXPECT_TRUE(war.getRankInfoByType(ConquestMerit)->hasMore());
  // The same page comes twice and must be taken once: 20 + 7 = 27 rows, not 34.
  for (int twice = 0; twice < 2; ++twice) receive(ConquestRankRsp{ConquestMerit, 2, rows(7)});
  EXPECT_EQ(war.getRankInfoByType(ConquestMerit)->held().size(), 27);
  EXPECT_FALSE(war.getRankInfoByType(ConquestMerit)->hasMore());
}

TEST_F(Conqueror, WritesResultsIntoMatchesAndBets) {
  receive(ConquestBattleTableRsp{{{.groupId = 111}, {.groupId = 112}, {.groupId = 511}}});
  receive(ConquestBetListRsp{{{.groupId = 111, .status = 1}, {.groupId = 112, .status = 1}}});
  // A bet on match 112 is confirmed. Match 999 is in no list and must be ignored, like the result
  // for 377 below.
  receive(ConquestBetRsp{112});
  receive(ConquestBetRsp{999});
  receive(ConquestRaceResultNotify{{{111, 2}, {112, 1}, {377, 1}}});
  EXPECT_EQ(war.getBattleInfoByGroup(1)->at(0).result, 2);
  EXPECT_EQ(war.getBattleInfoByGroup(5)->at(0).result, 0);
  // Both matches were open with status 1. With the results in, the one without a bet falls to 0,
  // and the one with a bet has 2.
  EXPECT_EQ(war.getBetListByType(1)->at(0).status, 0);
  EXPECT_EQ(war.getBetListByType(1)->at(1).status, 2);

  receive(ConquestInfoRsp{1, 1});
  receive(ConquestBetRecordRsp{{{.groupId = 112, .state = ConquestBetRecord::Won}}});
  // The second answer must change nothing: the bet stays claimed and the number of rewards does
  // not fall below 0.
  for (int twice = 0; twice < 2; ++twice) receive(ConquestBetRewardRsp{112});
  EXPECT_EQ(war.getBetRecordInfo()->infoList[0].state, ConquestBetRecord::Claimed);
  EXPECT_EQ(war.getRewardNum(), 0);
}

TEST_F(Conqueror, NamesMatchesByRoundAndGroup) {
  using enum ConquestManager::NameOfGroup;
  // The digits of the id are read one by one: in 213 the 2 is group B, the 1 is the round of the
  // last 16 and the 3 is the match. In 141 the fourth round is the last 2. Ids that begin with 5
  // are the finals, and 151 has no name because a group has no fifth round.
  const struct {
    std::int32_t groupId;
    ConquestManager::NameOfGroup withGroup;
    const char* name;
  } cases[] = {
      {213, Yes, "Group B Last 16"}, {141, No, "Last 2"}, {511, Yes, "Finals"}, {151, Yes, ""}};
  for (const auto& [groupId, withGroup, name] : cases)
    EXPECT_EQ(ConquestManager::getBattleName(groupId, withGroup), name);
}

TEST(ConquestRules, RewardByTheLatestDayThatIsReached) {
  ASSERT_TRUE(replaceConfig("SJZBgerenCfg",
                            "{{openday = 1, mingci = {1, 20}, reward = {{1, 5}}},"
                            " {openday = 8, mingci = {1, 14}, reward = {{1, 8}}},"
                            " {openday = 8, mingci = {15, 20}, reward = {{1, 9}}}}"));
  const struct {
    std::int64_t rank;
    std::int32_t day;
    std::int64_t count;
  } cases[] = {{15, 10, 9}, {15, 7, 5}, {21, 10, 0}, {1, 0, 0}, {0, 10, 0}};
  // The latest openday that has been reached decides, then the range of ranks within it. Rank 15
  // gets 9 on day 10 but 5 on day 7, when only the rows of day 1 apply. Rank 21, rank 0 and day 0
  // match no row and give nothing.
  for (const auto& [rank, day, count] : cases) {
    const auto reward = conquestReward(ConquestPersonalRank, rank, day);
    EXPECT_EQ(reward.empty() ? 0 : reward[0].count, count) << rank << " on day " << day;
  }
  // The replaced table is shared with the tests that follow, so the real ones are loaded again.
  useResources("res");
}

}  // namespace
}  // namespace kite

namespace server {
namespace {

constexpr std::int32_t tank = 11010001;

struct Conquest : testing::Test {
  Conquest() {
    for (Phone* phone : {&anna, &boris})
      server.change(phone->id, [&](Player& p) {
        p.role.jueSeMing = phone == &anna ? "Anna" : "Boris";
        p.role.dengJi = 40;
        p.role.daiBing = 5000;
        p.get<Armory>().stock = {{tank, 30000}};
        give(p, GameDef::ITEM_GOLD, 1000);
      });
    // Begins outside a tournament, which is where the first sign-up is refused.
    stage("0");
  }
  // The text may hold a second number, as in "2 5" for the fifth round of stage 2. What the phones
  // heard during the change is thrown away, so the answers that follow stand alone.
  void stage(const std::string& wanted) {
    server.change(anna.id, [&](Player& p) { runCommand(p, "stage conquest " + wanted); });
    for (Phone* phone : {&anna, &boris}) phone->heard();
  }
  std::int64_t points() {
    return anna.ask(ConquestStoreInfoReq{}).get<ConquestStoreInfoRsp>().score;
  }
  std::vector<ConquestReport> reports(std::int32_t type) {
    return anna.ask(ConquestReportReq{type}).get<ConquestReportRsp>().infoList;
  }
  // Must come before the phones, which are built on it.
  LocalServer server;
  Phone anna{server, "anna"}, boris{server, "boris"};
};

TEST_F(Conquest, IsFoughtToTheEndAndPaysEachRewardOnce) {
  // Fills the world with players, so that there are enough entrants for full groups and pages.
  server->change([](World& world) { populate(world); });
  EXPECT_EQ(anna.ask(ConquestSignReq{}).refusal(), Code::ConquestSignUpOver);
  stage("1");
  anna.ask(ConquestSignReq{}).get<ConquestSignRsp>();
  EXPECT_EQ(anna.ask(ConquestSignReq{}).refusal(), Code::ConquestSignedUp);
  stage("2 5");
  // One own battle for each of the five rounds, while the common list stops at 40.
  EXPECT_EQ(reports(OwnScoreBattles).size(), 5);
  EXPECT_EQ(reports(ScoreBattles).size(), 40);
  for (const auto& battle : reports(ScoreBattles))
    for (const auto& duel : battle.duels)
      EXPECT_EQ(anna.ask(FightReportReq{duel.reportId}).refusal(), 0);
  EXPECT_GE(points(), 50);
  const auto first = anna.ask(ConquestRankReq{ConquestPlaces, 1}).get<ConquestRankRsp>();
  const auto second = anna.ask(ConquestRankReq{ConquestPlaces, 2}).get<ConquestRankRsp>();
  // Page 1 is answered as page 0. With 20 rows to a page, the second begins at rank 21.
  EXPECT_EQ(first.page, 0);
  EXPECT_EQ(second.rankList.front().rank, 21);
  EXPECT_GT(first.selfRank.rank, 0);

  stage("3");
  const auto open = anna.ask(ConquestBetListReq{}).get<ConquestBetListRsp>().infoList;
  // Four groups with eight matches each, from the round of the last 16.
  ASSERT_EQ(open.size(), 32);
  const auto gold = roleAt(server.world(), anna.id).jinBi;
  for (const auto& match : open) {
    // One bet costs gold and the others are free, so the gold must fall by a single price.
    const auto cost = match.groupId == 111 ? GoldConquestBet : FreeConquestBet;
    anna.ask(ConquestBetReq{match.groupId, 1, cost}).get<ConquestBetRsp>();
  }
  EXPECT_EQ(roleAt(server.world(), anna.id).jinBi, gold - conquestSettings().jinbi);
  EXPECT_EQ(anna.ask(ConquestBetReq{111, 2}).refusal(), Code::ConquestBetPlaced);
  EXPECT_EQ(anna.ask(ConquestBetRewardReq{111}).refusal(), Code::NoConquestReward);
  // There is no match 999, and below there is no third side to bet on.
  EXPECT_EQ(anna.ask(ConquestBetReq{999, 1}).refusal(), Code::Impossible);
  EXPECT_EQ(boris.ask(ConquestBetReq{111, 3}).refusal(), Code::Impossible);

  stage("4");
  EXPECT_EQ(boris.ask(ConquestBetReq{111, 1}).refusal(), Code::ConquestBetsClosed);
  const auto won = anna.ask(ConquestInfoReq{}).get<ConquestInfoRsp>().betCount;
  std::int32_t claimed = 0;
  for (const auto& bet : anna.ask(ConquestBetRecordReq{}).get<ConquestBetRecordRsp>().infoList) {
    const auto before = points();
    const bool isWon = bet.state == ConquestBetRecord::Won;
    // The first claim succeeds exactly for a bet that was won, the second fails for any bet. A
    // lost one adds 0 points, since isWon counts as 0.
    EXPECT_EQ(anna.ask(ConquestBetRewardReq{bet.groupId}).refusal() == 0, isWon);
    EXPECT_NE(anna.ask(ConquestBetRewardReq{bet.groupId}).refusal(), 0);
    EXPECT_EQ(points(), before + isWon * bet.points);
    claimed += isWon;
  }
  EXPECT_EQ(claimed, won);
  // Without a bet that was won, the loop above would have checked no payment.
  EXPECT_GT(won, 0);

  stage("8");
  const auto& run = conquestRun(server.world());
  std::map<std::int32_t, int> matches;
  for (const auto& each : knockoutMatches(run)) {
    ++matches[each.groupId];
    EXPECT_NE(each.match->winner, 0) << each.groupId;
  }
  // The last 16 of a group play 8 + 4 + 2 + 1 = 15 matches. With four groups that makes 60, and
  // the finals add four.
  EXPECT_EQ(matches.size(), 4 * 15 + 4);
  const auto winners = conquestWinners(run);
  // The winners of the four groups come first, then the three places of the finals, so index 4 is
  // the champion and must also lead the final order.
  ASSERT_EQ(winners.size(), 7);
  const auto order = conquestOrder(run);
  for (std::size_t place = 0; place < 3; ++place) {
    EXPECT_EQ(winners[4 + place].groupType, conquestFinalGroup + std::int32_t(place));
    EXPECT_EQ(order[place], winners[4 + place].id);
  }
  const auto mails = anna.ask(MailInfoReq{}).get<MailInfoRsp>().mailList;
  EXPECT_GE(mails.size(), 1);
  stage("0");
  // Closing the tournament must not send the rewards by mail a second time.
  EXPECT_EQ(anna.ask(MailInfoReq{}).get<MailInfoRsp>().mailList.size(), mails.size());
  stage("1");
  EXPECT_EQ(anna.ask(ConquestInfoReq{}).get<ConquestInfoRsp>().status, 0);
  EXPECT_TRUE(reports(OwnScoreBattles).empty()) << "nothing of the last tournament is left";
}

TEST_F(Conquest, ATroopFightsAsItIsShownWhereverItsUnitsAre) {
  const auto unitsOf = [&](Phone& phone) {
    const auto troops = tournamentTroops(look(server.world(), phone.id));
    return troops.empty() ? 0 : troops.at(1).units().front().amount;
  };
  // Anna sets her troop by hand and Boris leaves his to the default, so both ways are covered when
  // the units go away.
  anna.ask(ConquestArmyModifyReq{.unitList = {{1, tank, 4000}}, .index = 1});
  const auto byHand = unitsOf(anna), byDefault = unitsOf(boris);
  for (Phone* phone : {&anna, &boris})
    server.change(phone->id, [](Player& p) {
      auto& armory = p.get<Armory>();
      // Moves the whole stock to the units that are away and leaves nothing at home.
      armory.away = std::exchange(armory.stock, {});
    });
  EXPECT_EQ(unitsOf(anna), byHand);
  EXPECT_EQ(unitsOf(boris), byDefault);
  // Two troops of size 0 would pass the comparisons above, so neither may be empty.
  EXPECT_GT(byHand * byDefault, 0);
}

TEST_F(Conquest, PaysARoundWithoutAnOpponentLikeAVictory) {
  server->change([](World& world) { populateBy(world, 11); });  // four groups of three
  stage("1");
  anna.ask(ConquestSignReq{}).get<ConquestSignRsp>();
  stage("2 5");
  const auto settings = conquestSettings();
  const auto fought = reports(OwnScoreBattles);
  ASSERT_LT(fought.size(), 5);
  // Rounds that are missing from the reports had no opponent and are paid as won. With four
  // battles fought, one victory is added before the reports are counted.
  auto earned = (5 - std::ssize(fought)) * settings.shengli;
  for (const auto& report : fought)
    earned +=
        (report.result == 1) == (report.atkId == anna.id) ? settings.shengli : settings.shibai;
  EXPECT_EQ(points(), earned);
}

TEST_F(Conquest, GoesOnWithFewPlayersOrNone) {
  // With nobody, one or two signed up, groups and finals stay empty or nearly so. Each stage must
  // still be reached and answer both lists, and the final order must hold just those who signed
  // up.
  for (const int players : {0, 1, 2}) {
    stage("1");
    if (players > 0) anna.ask(ConquestSignReq{}).get<ConquestSignRsp>();
    if (players > 1) boris.ask(ConquestSignReq{}).get<ConquestSignRsp>();
    for (const auto* next : {"2 1", "2 5", "3", "4", "6", "7 1", "7 2", "8"}) {
      stage(next);
      anna.ask(ConquestBattleTableReq{}).get<ConquestBattleTableRsp>();
      anna.ask(ConquestBetListReq{}).get<ConquestBetListRsp>();
    }
    EXPECT_EQ(conquestOrder(conquestRun(server.world())).size(), players);
    const auto own = anna.ask(ConquestRewardInfoReq{}).get<ConquestRewardInfoRsp>();
    EXPECT_EQ(own.rank > 0, players > 0);
    EXPECT_EQ(own.isServer, players > 0);
    // Ends the tournament, so that the next number of players signs up for a new one.
    stage("0");
  }
}

TEST_F(Conquest, ALoginInAnyStageIsToldThatStageAndWhenBattlesAreNext) {
  for (const auto* wanted : {"1", "2 1", "2 5", "3", "7 2", "8", "0"}) {
    server.change(boris.id,
                  [&](Player& p) { runCommand(p, std::string("stage conquest ") + wanted); });
    // A phone without a player of its own logs in as Anna, so the notice comes from the login and
    // not from the change of stage.
    Phone again(server);
    again.ask(FetchRoleListReq{"anna"});
    auto told = again.ask(PlayerLoginReq{anna.id}).all<KfzStateNotify>();
    // Other events send the same kind of notice at login, so those are dropped before counting.
    std::erase_if(told, [](auto& notice) { return notice.id != KfzEvent::Conquest; });
    ASSERT_EQ(told.size(), 1) << wanted;
    // The first character of the command is the state as a digit, so "7 2" must be told as 7.
    EXPECT_EQ(told[0].state, wanted[0] - '0');
    EXPECT_EQ(told[0].subTime1 > told[0].startTime, wanted[0] != '8') << wanted;
    // After the last score round no battle is left in this stage, so the next one lies beyond its
    // end.
    if (wanted == std::string("2 5")) EXPECT_GT(told[0].subTime1, told[0].endTime);
  }
}

}  // namespace
}  // namespace server
