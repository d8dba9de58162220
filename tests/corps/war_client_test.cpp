/*
 * Feeds server messages straight into a client and checks what its managers and windows make of
 * them, with no server running. The fixture is both the test and the client: its constructor logs
 * one player in as a member of corps 7, so that results can be told apart as the player's own, the
 * corps' or neither. The tests then call receive() and read the state back through corpsWar(), the
 * managers or the requests that the client has sent. Order matters within a test, since later
 * messages add to what earlier ones left.
 */
#include <gtest/gtest.h>

#include "client.h"
#include "kite/event/corps/war.h"
#include "kite/manager/chat/chat_manager.h"
#include "kite/manager/corps/war/army_group_vie_war_manager.h"
#include "kite/manager/role/role_manager.h"
#include "kite/manager/troop/troop_manager.h"
#include "kite/message/activity/activity.h"
#include "kite/message/corps/contest.h"
#include "kite/message/corps/cross_war.h"
#include "kite/message/corps/local_war.h"
#include "kite/message/corps/war.h"
#include "kite/message/login/login.h"

namespace kite {
namespace {

constexpr std::int64_t me = 10000000001, ownCorps = 7;

struct Warrior : testing::Test, Client {
  Warrior() {
    the<RoleManager>().setRoleId(me);
    receive(PlayerLoginRes{.playerData = {{{"junTuanId", ownCorps}}, {}}});
  }
  // The rows rise by idx and end at newest: reports(21, 8) yields 14 to 21.
  static std::vector<CorpsWarBattlePair> reports(std::int32_t newest, std::int32_t count) {
    std::vector<CorpsWarBattlePair> rows;
    for (auto idx = newest - count + 1; idx <= newest; ++idx) rows.push_back({.idx = idx});
    return rows;
  }
  // The counts come in the order corps, mine, all, which is how to read the expected triples.
  static std::vector<std::size_t> sizes(CorpsWarKind war) {
    std::vector<std::size_t> all;
    for (const auto type : {ReportsOfCorps, ReportsOfMine, ReportsOfAll})
      all.push_back(corpsWar(war).getReportInfo(type).rows().size());
    return all;
  }
  using Sizes = std::vector<std::size_t>;
};

TEST_F(Warrior, EachWarSortsAResultIntoItsListsByItsOwnRule) {
  const auto pushToAll = [&](std::int32_t idx, std::int32_t type) {
    const CorpsWarBattlePair pair{
        .idx = idx, .type = type, .atkId = me, .atkName = role().jueSeMing, .atkCorpsId = ownCorps};
    receive(CorpsWarBattleResultNotify{{pair}});
    receive(KfCorpsWarBattleResultNotify{{pair}});
    receive(KfCorpsWarPlusBattleResultNotify{{pair}});
  };
  pushToAll(1, CorpsWarBattlePair::Placing);
  EXPECT_EQ(sizes(LocalWar), (Sizes{0, 1, 1}));
  EXPECT_EQ(sizes(CrossServerWar), (Sizes{0, 0, 1}));
  EXPECT_EQ(sizes(ContestWar), (Sizes{0, 0, 0}));

  // The contest now has answers for two lists but none for that of the corps. Report 21 then
  // enters the player's own list, while the full list stays at 20 and the corps list at 0. Pushing
  // it twice shows that a repeat adds no row.
  receive(KfCorpsPlusReportRsp{ReportsOfAll, reports(20, 20)});
  receive(KfCorpsPlusReportRsp{ReportsOfMine, {}});
  for (int times = 0; times < 2; ++times) pushToAll(21, CorpsWarBattlePair::Fight);
  EXPECT_EQ(sizes(LocalWar), (Sizes{1, 2, 2}));
  EXPECT_EQ(sizes(CrossServerWar), (Sizes{1, 1, 2}));
  EXPECT_EQ(sizes(ContestWar), (Sizes{0, 1, 20}));
}

TEST_F(Warrior, FurtherPagesOfReportsNeverDoubleARow) {
  receive(corpsReportRsp{ReportsOfAll, 1, reports(40, 20)});
  receive(corpsReportRsp{ReportsOfCorps, 1, reports(40, 20)});
  // A full page leaves the corps list one row longer than its 20 reports, and the short second
  // page ends that. The pages 21 to 40 and 14 to 21 share one report, so 20 + 8 - 1 = 27 rows
  // remain.
  EXPECT_EQ(sizes(LocalWar), (Sizes{21, 0, 20}));
  // A new result has moved report 21 onto the second page, which is also answered twice.
  for (int times = 0; times < 2; ++times)
    receive(corpsReportRsp{ReportsOfCorps, 2, reports(21, 8)});
  const auto rows = corpsWar(LocalWar).getReportInfo(ReportsOfCorps).rows();
  ASSERT_EQ(rows.size(), 27);
  EXPECT_EQ(rows.front().idx, 40);
  EXPECT_EQ(rows.back().idx, 14);
}

TEST_F(Warrior, CrossServerChatOpensWithTheSignUp) {
  for (const auto& [stage, isOpen] : {std::pair(0, false), {1, false}, {2, true}, {5, true}}) {
    receive(KfCorpsWarStateNotify{stage});
    EXPECT_EQ(ChatManager::isKuaFu1Open(), isOpen) << stage;
  }
}

TEST_F(Warrior, ANewDayLeavesPlayersAtTheirPageOfTheSignUp) {
  open(TeamSignUpMod{LocalWar});
  play(0.5);
  tap(getLang("team_1250"));
  play(0.5);
  // The result is dropped because the call is there to clear the requests made by opening the
  // page. The count below then covers just what the notice triggers.
  sent<CorpsMemberSignUpInfoReq>();
  receive(ActStateNotify{{.id = GameDef::ACTIVITY_TEAMWAR_ID, .status = 1}});
  EXPECT_EQ(sent<CorpsMemberSignUpInfoReq>().size(), 1);
}

TEST_F(Warrior, AContestTroopIsDeniedOnlyWhatTheOtherTwoHold) {
  receive(KfCorpsWarPlusSignUpTroopRsp{.unitList1 = {{1, 9, 100}},
                                       .generalList1 = {{1, 4}},
                                       .shipIndex1 = 5,
                                       .unitList3 = {{1, 9, 50}}});
  const auto& contest = the<ArmyGroupVieWarManager>();
  // Troop 2 is denied the units of troops 1 and 3, 100 + 50, but troop 1 is denied just the 50 of
  // troop 3. Its own officer does not count against it either.
  EXPECT_EQ(contest.getCommitted(2).units.at(9), 150);
  EXPECT_EQ(contest.getCommitted(1).units.at(9), 50);
  EXPECT_EQ(contest.getCommitted(3).ships, std::set{5});
  EXPECT_TRUE(contest.getCommitted(1).officers.empty());
  // Despite its name this yields a number: troops 1 and 3 have units, troop 2 has none.
  EXPECT_EQ(contest.isTroopsSave(), 2);
}

}  // namespace
}  // namespace kite
