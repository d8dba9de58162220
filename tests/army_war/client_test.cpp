/*
 * Hands server messages straight to a client inside the test process, then checks what the army
 * war manager holds, what the screen shows and which requests leave. No server answers: the tests
 * write the replies themselves, so these can come late, empty or from a foreign squad at will. A
 * shared fixture plays the stage notices and fills the manager with the data of squad 7. The
 * reward rules are tested without it, on a small config table that is swapped in and replaced
 * again at the end.
 */
#include <gtest/gtest.h>

#include "client.h"
#include "kite/data/resources.h"
#include "kite/event/army_war/army_war.h"
#include "kite/manager/army_war/army_war_manager.h"
#include "kite/manager/chat/chat_links.h"
#include "kite/manager/chat/share_manager.h"
#include "kite/manager/war/event_state.h"
#include "kite/message/corps/joining.h"
#include "kite/message/war/event_state.h"
#include "kite/module/army_war_module/army_war_parts.h"

namespace kite {
namespace {

struct Squaddie : testing::Test, Client {
  // The round travels as subTime1, so two notices of the same stage can still differ.
  void stage(std::int32_t state, std::int64_t round = 0) {
    receive(KfzStateNotify{.id = KfzEvent::ArmyWar, .state = state, .subTime1 = round});
  }
  // Brings the kinds of data that a change of stage may drop: squad 7 with members 1 and 2, a rank
  // list, the matches under key 1 and the server list.
  void fill() {
    receive(ArmyWarZuDuiInfoRsp{.id = 7, .isIn = 1, .memberList = {{.id = 1}, {.id = 2}}});
    receive(ArmyWarRankInfoRsp{.type = RankingOfScore, .index = 2});
    receive(ArmyWarMatchListRsp{{{1, {{.btlId = 5}}}}});
    receive(ArmyWarServerListRsp{{"S1"}});
  }
  // Members are initialised after the base classes, so the client exists before the manager is
  // looked up.
  ArmyWarManager& war = the<ArmyWarManager>();
};

TEST_F(Squaddie, KeepsWhatAStageHasToldUntilTheNextOneBegins) {
  const struct {
    std::int32_t from, to;
    // keepsFacts stands for ranks, matches and servers together. Membership is separate because it
    // outlives the steps from forming to selection and from scores to finals.
    bool keepsFacts, keepsSquad;
  } cases[] = {{ArmyWarScore, ArmyWarScore, true, true},
               {ArmyWarScore, ArmyWarFinals, false, true},
               {ArmyWarOver, ArmyWarOff, false, false},
               {ArmyWarOff, ArmyWarArena, false, false},
               {ArmyWarForming, ArmyWarSelection, false, true}};
  for (const auto& [from, to, keepsFacts, keepsSquad] : cases) {
    stage(from, 1);
    fill();
    // A notice of another event must leave the army war alone. Read without its id, this one would
    // pass for a change of stage.
    receive(KfzStateNotify{.id = KfzEvent::Conquest, .state = 3});
    stage(to, 2);
    EXPECT_EQ(war.getActInfo().stage, to);
    EXPECT_EQ(war.getRankInfo(RankingOfScore, 2) != nullptr, keepsFacts) << from << " " << to;
    EXPECT_EQ(war.getMatchInfo(1) != nullptr, keepsFacts);
    EXPECT_EQ(war.getSrvList().has_value(), keepsFacts);
    EXPECT_EQ(war.isInSquad(), keepsSquad);
  }
}

TEST_F(Squaddie, IsOutAfterTheSecondDefeatInTheFinals) {
  stage(ArmyWarFinals);
  fill();
  const auto fight = [&](std::vector<ArmyWarMatchPair> pairs) {
    receive(ArmyWarMatchListRsp{{{1, std::move(pairs)}}});
    return war.isKnockedOut();
  };
  // The state names the side that won: squad 7 loses the first match as corps1 with state 2, and
  // the third as corps2 with state 1. The first list therefore holds one defeat, which the finals
  // forgive, and the second holds two.
  const ArmyWarMatchPair lost{.corps1Id = 7, .corps2Id = 8, .state = 2},
      won{.corps1Id = 7, .corps2Id = 9, .state = 1},
      alsoLost{.corps1Id = 6, .corps2Id = 7, .state = 1};
  EXPECT_FALSE(fight({lost, won}));
  EXPECT_TRUE(fight({lost, won, alsoLost}));
  EXPECT_TRUE(fight({{.corps1Id = 1, .corps2Id = 2, .state = 1}})) << "that is another league";
}

TEST_F(Squaddie, TakesOnlyAnswersToWhatItHolds) {
  // With no battle list there is nothing to add a report to, and with no squad nobody to remove,
  // so both messages must pass without effect.
  receive(ArmyWarReportNotify{0, {{.battleId = 1}}});
  receive(ArmyWarKickOutRsp{1});
  EXPECT_FALSE(war.getTeamBattleReport());
  fill();
  // Even an empty list counts as held: the same notice that was dropped above now brings its size
  // from 0 to 1.
  receive(ArmyWarBattleListRsp{});
  receive(ArmyWarReportNotify{0, {{.battleId = 1}}});
  EXPECT_EQ(war.getTeamBattleReport()->size(), 1);
  receive(ArmyWarKickOutRsp{1});
  // The own squad is 7, so a new name for squad 8 must not reach it.
  receive(ArmyWarTeamRenameRsp{8, "Others"});
  EXPECT_EQ(war.getBaseInfo()->memberList.size(), 1);
  EXPECT_EQ(war.getBaseInfo()->teamName, "");
  receive(ArmyWarFlowerListRsp{1});
  receive(ArmyWarFlowerListRsp{2});
  EXPECT_FALSE(war.getBetList(1));

  // The window of another segment begins without the battles of the last one.
  war.setSegment(war.getSegment());
  // Setting the segment that is already set is no change and keeps the matches from fill().
  EXPECT_TRUE(war.getMatchInfo(1));
  war.setSegment(3);
  EXPECT_FALSE(war.getTeamBattleReport());
  EXPECT_FALSE(war.getMatchInfo(1));
}

TEST_F(Squaddie, SaysWhatBecameOfMembersAndApplicants) {
  receive(
      ArmyWarZuDuiInfoRsp{.id = 7, .isIn = 1, .memberList = {{.id = 1}, {.id = 2, .name = "Ada"}}});
  war.reqArmyWarKickOutReq(2);
  // The new list overtakes the answer to the removal and no longer holds member 2, so the name in
  // the tip has to be remembered from before.
  receive(ArmyWarZuDuiInfoRsp{.id = 7, .isIn = 1, .memberList = {{.id = 1}}});
  receive(ArmyWarKickOutRsp{2});
  EXPECT_TRUE(showing(getLang("squad_member_removed", "Ada")));

  const struct {
    ArmyWarVerdict verdict;
    const char* told;
    std::size_t left;
  } cases[] = {{AcceptSquadApplicant, "corps_all_accepted", 1},
               {RefuseAllOfSquad, "corps_all_declined", 0}};
  for (const auto& [verdict, told, left] : cases) {
    play(5);  // the last tip has gone
    receive(ArmyWarApplyListRsp{{{.roleId = 5}}});
    // Role 0 makes this a verdict on the whole list instead of on one applicant.
    receive(ArmyWarProcessApplyRsp{0, verdict});
    EXPECT_TRUE(showing(getLang(told))) << told;
    EXPECT_EQ(war.getApplyList().size(), left) << "who found no room still waits";
  }
}

TEST_F(Squaddie, RefusesOneApplicantOrAll) {
  for (const auto& [id, answer] : {std::pair(9, RefuseSquadApplicant), {0, RefuseAllOfSquad}}) {
    squadMemberWindows().answer(id, false);
    // The second pass also expects exactly one request, so this relies on sent() handing over what
    // went out since it was last asked.
    const auto sentNow = sent<ArmyWarProcessApplyReq>();
    ASSERT_EQ(sentNow.size(), 1);
    // isPass carries the verdict itself, not a yes or no: 9 goes out as a single refusal, 0 as the
    // refusal of all.
    EXPECT_EQ(std::pair(sentNow[0].roleId, sentNow[0].isPass),
              std::pair(std::int64_t(id), std::int32_t(answer)));
  }
}

TEST_F(Squaddie, InvitesWhoeverHasTheNameThatStandsThereNow) {
  fill();
  open(ArmyWarInviteMod{});
  play(0.5);
  tap("Enter a player's name");
  for (const char* part : {"Ada", "Reef"}) Screen::stage.type(part);
  const auto invite = [this] { tap(Screen::stage.root().find("invite")->toScreen({20, 20})); };
  invite();
  // The field reads AdaReef by now, so this answer about Ada comes too late. Acting on it would
  // invite player 8 instead of 9.
  receive(GetRoleInfobyNameRsp{{.roleId = 8, .name = "Ada"}});
  EXPECT_TRUE(sent<ArmyWarInviteTeamReq>().empty());
  receive(GetRoleInfobyNameRsp{{.roleId = 9, .name = "AdaReef"}});
  EXPECT_EQ(sent<ArmyWarInviteTeamReq>().at(0).roleId, 9);
  receive(ArmyWarInviteTeamRsp{});
  invite();
  EXPECT_TRUE(sent<ArmyWarInviteTeamReq>().empty()) << "invitations wait for each other";
}

TEST_F(Squaddie, AppliesOnlyWhereASeatIsFree) {
  stage(ArmyWarForming);
  open(ArmyWarFreeTeamMod{1});
  for (const auto members : {squadSize - 1, squadSize}) {
    receive(ArmyWarZuDuiInfoRsp{.list = {{.id = 7, .name = "Herons", .value = members}}});
    play(0.5);
    // The row must be there in both passes; otherwise a missing Apply button could simply mean a
    // missing squad.
    EXPECT_TRUE(showing("Herons"));
    EXPECT_EQ(showing("Apply") != nullptr, members < squadSize) << members;
  }
}

TEST_F(Squaddie, FollowsLinksToTheBattleOrSquadThatTheyName) {
  const auto tap = [](const std::string& share) {
    const auto text = expandShare(share);
    for (const auto& piece : splitMarkup(text))
      if (piece.tag == 'l') chatInfoLinkto(std::string(piece.text));
  };
  // The names contain a # and a piece of markup on purpose. Neither may shift the fields or make a
  // second link, so exactly one request leaves, with battle 201003 and index 2 from the eighth
  // field.
  tap("28|0|1|Her#ons|Gu<l>lls|201003|0|2|1|1|1");
  const auto asked = sent<ArmyWarReportReq>();
  ASSERT_EQ(asked.size(), 1);
  EXPECT_EQ(asked[0].batId, 201003);
  EXPECT_EQ(asked[0].index, 2);
  EXPECT_EQ(asked[0].type, ScoreBattle);
  // Only the first link has a usable id in its fourth field. The second has 5#2006 there, from
  // which a lenient parser would take 5; the others have 0 and nothing.
  for (const auto* share : {"29|Herons||7", "29|Herons|#2|5#2006|8", "29|Herons||0", "29|Herons|"})
    tap(share);
  const auto joined = sent<ArmyWarJoinReq>();
  ASSERT_EQ(joined.size(), 1) << "a shifted field or no id must not apply to every squad";
  EXPECT_EQ(joined[0].id, 7);
}

TEST(ArmyWarRules, ChooseTheDayOfTheRewardsBeforeTheirType) {
  ASSERT_TRUE(replaceConfig("QJZCpaimingCfg",
                            "{{openday = 1, type = 1, mingci = {1, 2}, reward = {{1, 5}}},"
                            " {openday = 1, type = 4, mingci = {1}},"
                            " {openday = 3, type = 1, mingci = {1, 2}, reward = {{1, 9}}}}"));
  const struct {
    std::int32_t type, rank, day;
    std::int64_t count;
  } cases[] = {{1, 2, 1, 5}, {1, 2, 2, 5}, {1, 2, 5, 9}, {1, 3, 5, 0}, {1, 0, 5, 0}, {1, 1, 0, 0}};
  for (const auto& [type, rank, day, count] : cases) {
    const auto reward = armyWarReward(type, rank, day);
    EXPECT_EQ(reward.empty() ? 0 : reward[0].count, count) << rank << " on day " << day;
  }
  EXPECT_EQ(armyWarRewards(4, 2).size(), 1);
  // Day 5 selects the rows of day 3, and these have no type 4. The row of day 1 must not fill the
  // gap.
  EXPECT_TRUE(armyWarRewards(4, 5).empty());
  // Loads the resources again so that the small table does not stay behind for later tests in the
  // same process.
  useResources("res");
}

}  // namespace
}  // namespace kite
