/*
 * Plays a member of a corps against the client without a server. A test passes answers to receive
 * as if they had arrived, lets time pass with play, and then looks at managers, windows, shown
 * texts and the requests taken from sent. The fixture logs the player in and gives him a corps
 * before each test, so tests about players without one first receive his removal. Many tests send
 * an answer twice, late or in between others, because the managers must not rely on a tidy order.
 */
#include <gtest/gtest.h>

#include "client.h"
#include "kite/event/corps/corps.h"
#include "kite/event/login/login.h"
#include "kite/event/troop/army.h"
#include "kite/kit/screen/popup.h"
#include "kite/manager/corps/congress_manager.h"
#include "kite/manager/corps/corps_chapter_manager.h"
#include "kite/manager/corps/corps_windows.h"
#include "kite/manager/corps/super_weapon_manager.h"
#include "kite/manager/corps/team_manager.h"
#include "kite/manager/corps/team_treasure_manager.h"
#include "kite/manager/role/role_manager.h"
#include "kite/manager/troop/troop_manager.h"
#include "kite/message/campaign/chapter.h"
#include "kite/message/corps/congress.h"
#include "kite/message/error.h"
#include "kite/message/login/login.h"
#include "kite/message/service/vip.h"

namespace kite {
namespace {

// Larger than 32 bits can hold, so an id cut short on its way would not match.
constexpr std::int64_t me = 10000000001, ownCorps = 7;

// A deputy of a corps of level 3.
struct Member : testing::Test, Client {
  Member() {
    the<RoleManager>().setRoleId(me);
    // The login only tells which corps and post he has; the details of the corps come with the
    // answer after it.
    receive(PlayerLoginRes{
        .playerData = {{{"junTuanId", ownCorps}, {"junTuanPos", 2}, {"huiZhang", 1}}, {}},
        .guideId = -1});
    receive(
        CorpsInfoRsp{.corpsName = "Tide", .corpsLv = 3, .curMemberNum = 3, .sWeaponBuildingLv = 2});
  }
  TeamManager& team = the<TeamManager>();
};

// Takes a pointer to a member or a function and collects its result for each row. The decay stores
// values instead of references, so the lists can be compared with plain vectors.
template <class Row, class Field>
auto column(const std::vector<Row>& rows, Field field) {
  std::vector<std::decay_t<std::invoke_result_t<Field, const Row&>>> values;
  for (const auto& row : rows) values.push_back(std::invoke(field, row));
  return values;
}

using Ids = std::vector<std::int64_t>;

TEST_F(Member, IsNamedWhenRemovedThoughTheListHasForgottenHim) {
  receive(CorpsMemberListRsp{{{.roleId = me}, {.roleId = 2, .name = "Ada"}}});
  team.members.reqCorpsKickoutReq(2);
  // A new list without her arrives between request and answer. The answer carries only the id, so
  // the name must have been noted when the request was made.
  receive(CorpsMemberListRsp{{{.roleId = me}}});
  receive(CorpsKickoutRsp{2});
  EXPECT_TRUE(showing(getLang("corps_member_removed", "Ada")));
}

TEST_F(Member, WhoIsRemovedKeepsNoWindowAndNothingOfTheCorps) {
  // Gives each manager something to forget; otherwise the empty results further down would prove
  // nothing.
  receive(CorpsMemberListRsp{{{.roleId = me}}});
  receive(CorpsApplyListRsp{{{.roleId = 5}}});
  receive(CorpsTechInfoRsp{2, {{TechLoad, 2}}});
  receive(CorpsWelfareInfoRsp{});
  receive(CorpsHelpInfoRsp{{{.playerId = 5}}});
  receive(CorpsMessageBoardRsp{ownCorps, 1, {{.id = 1}}});
  receive(CorpsCopyCounterRsp{3, 5});
  receive(CorpsTreasureListRsp{MyChests, {{.status = TreasureChest::Ready}}});
  for (const auto name : membersOnlyWindows()) the<ModuleManager>().open(name);
  // Makes sure that windows did open before the test asks whether they were closed.
  ASSERT_TRUE(isOpen<TechMod>());
  EXPECT_DOUBLE_EQ(team.growth.getTechnologyZZDS(), 0.05);

  receive(CorpsKickoutNotify{});
  for (const auto name : membersOnlyWindows())
    EXPECT_FALSE(the<ModuleManager>().isOpen(name)) << name;
  EXPECT_FALSE(team.getMyTeamInfo() || team.welfare.getWelfareData() || team.welfare.getHasFuli());
  // Without a corps his own corps id is 0, and that must not make corps 0 his own.
  EXPECT_FALSE(the<RoleManager>().isInGroup() || TeamManager::checkIsSameTeam(0));
  // None of the three is negative, so a sum of 0 means that each is 0.
  EXPECT_EQ(
      team.getSuperWeaponBuildLv() + team.members.getApplyNum() + team.growth.getTechnologyZZDS(),
      0);
  EXPECT_TRUE(team.members.getMemberList().empty() && team.help.getHelpList().empty());
  EXPECT_TRUE(team.board.getMessageList(0).empty() &&
              the<TeamTreasureManager>().getLilst(MyChests).empty());
  EXPECT_EQ(the<CorpsChapterManager>().getCorpsCopCounter().totalCount, 0);

  // Without a corps, asking for the store leads to the window for founding one.
  open(TeamStoreMod{});
  EXPECT_TRUE(isOpen<CreateTeamMod>() && !isOpen<TeamStoreMod>());
}

TEST_F(Member, KeepsWhatHeTypedUntilItIsAccepted) {
  // A second login gives him another post and the name by which his own call is recognised below.
  receive(PlayerLoginRes{
      .playerData = {{{"junTuanId", ownCorps}, {"junTuanPos", 1}}, {{"jueSeMing", "Anna"}}}});
  open(TeamSettingMod{});
  play(0.5);
  struct Case {
    const char* edit;
    std::function<void()> refused, accepted;
  };
  // A refused name comes back as the old name with a pause of 3600. A call has no refusal: one by
  // Boris may arrive while Anna is still typing, and only her own may close the window.
  const Case cases[] = {{"team_edit", [this] { receive(CorpsChangeNameRsp{"Tide", 3600}); },
                         [this] { receive(CorpsChangeNameRsp{"Ebb"}); }},
                        {"team_write", [this] { receive(CorpsCallNotify{"Boris", "To me!"}); },
                         [this] { receive(CorpsCallNotify{"Anna", "To me!"}); }}};
  for (const auto& [edit, refused, accepted] : cases) {
    SCOPED_TRACE(edit);
    tap(getLang(edit));
    refused();
    EXPECT_TRUE(the<Popups>().isAnyOpen());
    accepted();
    EXPECT_FALSE(the<Popups>().isAnyOpen());
  }
}

TEST_F(Member, ReadsTheNextPriceAlsoWhenTheLastPurchaseIsAnsweredLate) {
  receive(PlayerLoginRes{.playerData = {{{"junTuanId", ownCorps}, {"jinBi", 100}}, {}}});
  receive(CorpsTreasureInfoRsp{});
  open(TeamTreasureMod{});
  play(0.5);
  // A point within the button, turned from its own coordinates into those of the screen.
  tap(stage.root().find("team_refresh")->toScreen({20, 20}));
  ASSERT_TRUE(showing(getLang("team_refresh_ask", 10)));
  // Arrives while the question is open, so its text has to change from 10 to 20 in place.
  receive(CorpsTreasureInfoRsp{.reFreshNum = 1});
  play(0.2);
  EXPECT_TRUE(showing(getLang("team_refresh_ask", 20)));
}

TEST_F(Member, WhoSwitchesCorpsForgetsTheOldOneAndAsksForTheNew) {
  // Reading the sent requests also removes them. This drops those from before the switch, so that
  // the count below starts at 0.
  sent<CorpsInfoReq>();
  // Attribute 107 holds the corps id, here a new one with no leaving before it.
  receive(PlayerAttrNotify{{{107, 8}}});
  EXPECT_FALSE(team.getMyTeamInfo());
  EXPECT_TRUE(TeamManager::checkIsSameTeam(8));
  EXPECT_EQ(sent<CorpsInfoReq>().size(), 1);
}

TEST_F(Member, SeesPostsAndMarksFollowTheAnswers) {
  receive(CorpsMemberListRsp{{{.roleId = me, .corpsPost = 1, .isLeader = 1},
                              {.roleId = 2, .power = 5, .gongXian = 10},
                              {.roleId = 3, .power = 9, .gongXian = 10}}});
  // The two with a gongXian of 10 come first, and between them the higher power decides: 9 before
  // 5. The player has 0 and comes last.
  EXPECT_EQ(column(team.members.getWeekGongXianList(), &CorpsMember::roleId), (Ids{3, 2, me}));
  receive(CorpsLeaderSettingRsp{2, 1});
  // Passing on the lead changes two rows: role 3 gets post 1, and the player falls to post 3 and
  // loses his mark.
  receive(CorpsDemiseChiefRsp{3});
  EXPECT_EQ(column(team.members.getMemberList(), &CorpsMember::isLeader), (std::vector{0, 1, 0}));
  EXPECT_EQ(column(team.members.getMemberList(), &CorpsMember::corpsPost), (std::vector{3, 3, 1}));
  // The mark goes with the member, and the corps drops from the 3 members of the fixture to 2
  // without a new answer about it.
  receive(CorpsKickoutRsp{2});
  EXPECT_EQ(team.members.getLeaderNum(), 0);
  EXPECT_EQ(team.getMyTeamInfo()->curMemberNum, 2);
}

TEST_F(Member, GetsEachPageOfCorpsOnceWhateverComesBetween) {
  const auto page = [](int number, std::size_t size) {
    return CorpsListRsp{AllCorps, number, std::vector<CorpsSummary>(size)};
  };
  receive(page(1, 20));
  // 20 entries are a full page, so more may follow; the last entry shows this by a step of -1.
  EXPECT_EQ(team.joining.getTeamListArray().back().step, -1);
  // This list has pages of its own and must not disturb the count of the other: the next request
  // still asks for page 2. The order by actState is 1, then 2, then 0.
  receive(
      CorpsListRsp{RecommendedCorps,
                   1,
                   {{.corpsId = 1}, {.corpsId = 2, .actState = 2}, {.corpsId = 3, .actState = 1}}});
  EXPECT_EQ(column(team.joining.getTuiJianTeamList(), &CorpsSummary::corpsId), (Ids{3, 2, 1}));
  team.joining.reqCorpsListReq();
  EXPECT_EQ(sent<CorpsListReq>().at(0).page, 2);
  receive(page(2, 7));
  // The same page again adds nothing: 20 + 7 = 27, not 34.
  receive(page(2, 7));
  EXPECT_EQ(team.joining.getTeamListArray().size(), 27);
}

TEST_F(Member, WaitsOutTheInvitationPauseOnce) {
  team.joining.checkInviteCdTime();
  play(10.5);
  // A second call while the pause runs must not start it anew. 20 seconds are left, and the 21
  // played next bring it to 0, not below.
  team.joining.checkInviteCdTime();
  EXPECT_EQ(team.joining.getInviteCdTime(), 20);
  play(21);
  EXPECT_EQ(team.joining.getInviteCdTime(), 0);
}

TEST_F(Member, ReadsOneInvitationAfterTheOther) {
  receive(CorpsKickoutNotify{});
  // Four invitations from two corps: repeats of one that is waiting are dropped, so the window
  // appears twice and then no more.
  for (const auto id : {3, 3, 4, 3}) receive(CorpsInviteNotify{.corpsId = id});
  for (const bool isWaiting : {true, true, false}) {
    play(1);
    EXPECT_EQ(isOpen<TeamInvitedMod>(), isWaiting);
    // Closing the window makes room for the next invitation, which opens during the next second.
    closeModule<TeamInvitedMod>();
  }
}

TEST_F(Member, AsksOnceASecondForTheLateResultOfAnElection) {
  receive(OpenDaysRsp{.days = 100});
  open(CongressMod{});
  // The election ended five seconds ago, yet this answer still tells of the old one, so the client
  // has to ask again.
  const CongressInfoRsp old{.electionTime = std::int64_t(getServerTime()) - 5};
  std::size_t asked = 0;
  // 35 steps of 0.1 make 3.5 seconds. Each request is answered at once with the old result, and a
  // client that asked again on each answer would come to far more than the 3 or 4 allowed.
  for (int steps = 0; steps < 35; ++steps) {
    play(0.1);
    const auto requests = sent<CongressInfoReq>().size();
    if (requests > 0) receive(old);
    asked += requests;
  }
  EXPECT_GE(asked, 3u);
  EXPECT_LE(asked, 4u);
}

TEST_F(Member, SeesTheStateOfEachEmblem) {
  using enum EmblemEntry::State;
  // At level 2, emblems 3 and 4 can be bought and 5 to 8 are still locked. The entry for 9 has run
  // out, shown by the -1, and this counts before the level.
  receive(CorpsInfoRsp{.corpsLv = 2, .emblemList = {{1, 0}, {2, 0}, {9, -1}}});
  EXPECT_EQ(column(team.emblems.getLogoIconInfo(), &EmblemEntry::state),
            (std::vector{InUse, Owned, ForSale, ForSale, Locked, Locked, Locked, Locked, Expired}));
  // Putting on a border takes off the one worn before, which stays owned.
  receive(CorpsActiveEmblemRsp{TeamLogoCfg::Border, 102});
  EXPECT_EQ(column(team.emblems.getLogoBorderInfo(), &EmblemEntry::state),
            (std::vector{Owned, InUse, Locked, Locked, Locked, Locked}));
}

TEST_F(Member, IsRecommendedTheTwoTechnologiesFurthestAlong) {
  // Technology 3 leads with 9. 2 and 4 both have 5, and the lower id takes the second place.
  receive(CorpsTechInfoRsp{3, {{1, 3}, {2, 1, 5}, {3, 1, 9}, {4, 1, 5}}});
  team.growth.onParseKeJiInfo(CorpsGrowth::getFightKeJiCfg(1));
  EXPECT_EQ(
      column(std::vector{1, 2, 3, 4}, [&](int id) { return team.growth.isShowRecommend(id); }),
      (std::vector{false, true, true, false}));
  EXPECT_EQ(team.growth.getTechJiaCheng().at("baoji"), 1.5);
}

TEST_F(Member, ReadsTheBoardInThreads) {
  const auto message = [](std::int64_t id, std::int64_t parent) {
    // The time equals the id, so a higher id is also a later message.
    return BoardMessage{.id = id, .parentId = parent, .timestamp = id};
  };
  const auto shown = [&] { return column(team.board.getMessageList(ownCorps), &BoardMessage::id); };
  // Message 4 comes twice and is shown once. The parent of 2 is not on this page, so 2 stands
  // first as the rest of a thread from the page before. Threads and the replies within them run
  // from new to old: 5, then 3 with 6 and 4.
  receive(CorpsMessageBoardRsp{
      ownCorps,
      2,
      {message(3, 0), message(4, 3), message(2, 1), message(4, 3), message(5, 0), message(6, 3)}});
  EXPECT_EQ(shown(), (Ids{0, 2, 5, 3, 6, 4}));  // the way back, then what goes on from that page
  receive(CorpsMessagePublishRsp{7, ownCorps, 5, "Aye"});
  // Deleting 3 takes its replies 6 and 4 along, and the new reply 7 stands below its parent 5.
  receive(CorpsMessageDeleteRsp{ownCorps, 0, 3});
  EXPECT_EQ(shown(), (Ids{0, 2, 5, 7}));

  receive(CorpsPlayerReplyRsp{1, {message(9, 8), message(8, 0)}});
  // The second answer takes the place of the first, even when it is empty.
  receive(CorpsPlayerReplyRsp{1, {}});
  EXPECT_TRUE(team.board.getReplyList().empty()) << "the message was deleted with its replies";
}

TEST_F(Member, OwesForADestroyedEnemyOnceAndFindsTheNextOpen) {
  const auto& chapters = the<CorpsChapterManager>();
  const auto open = [&] { return column(chapters.getBattles(2001), &CorpsBattle::open); };
  receive(CorpsChapterInfoRsp{{{2001, 0, {{5001, CorpsCopy::Alive, 1}}}}});
  EXPECT_EQ(open(), (std::vector{true, true, false, false, false}));
  receive(CorpsCopyNotify{{5002, CorpsCopy::Alive, 0, {{1, 11010001, 2}}}});
  // The notice names troops but no health, so the 320 has to be worked out from them.
  EXPECT_EQ(chapters.getJtBattleInfo(5002)->curHp, 320);
  // The same notice twice must not double the debt: it stays 5. A battle whose reward waits counts
  // as won and opens the third.
  for (int twice = 0; twice < 2; ++twice) receive(CorpsCopyNotify{{5002, CorpsCopy::RewardWaits}});
  EXPECT_EQ(open(), (std::vector{true, true, true, false, false}));
  EXPECT_EQ(chapters.getJTTotalXiaohao(), 5);
  receive(CorpsCopyGetAllRewardRsp{});
  EXPECT_EQ(chapters.getJTTotalXiaohao(), 0);
}

TEST_F(Member, PlaysOnWhileTheNewDayIsAskedFor) {
  int waits = 0;
  engine::Owner owner;
  // Counts how often the layer that makes the player wait is asked for. The new day sends its
  // request, but nobody pressed a button, so the count has to stay 0.
  the<EventManager>().addEventListener<EventName::OPEN_WAITING_LAYER>(owner, [&] { ++waits; });
  receive(TimeTriggerNotify{0});
  EXPECT_EQ(sent<CorpsChapterInfoReq>().size(), 1);
  EXPECT_EQ(waits, 0);
}

TEST_F(Member, WhoComesAMomentTooLateLeavesTheTroopWindow) {
  receive(CorpsChapterInfoRsp{{{2001, 0, {{5001, CorpsCopy::Alive, 1}}}}});
  open(ArmyMod{.enemyType = CorpsChapter, .battleId = 5001});
  ASSERT_TRUE(isOpen<ArmyMod>());
  // The enemy fell to someone else while the troops were being chosen, so there is nothing left to
  // send them to.
  receive(ErrCodeNotify{Code::EnemyDestroyed});
  EXPECT_FALSE(isOpen<ArmyMod>());
}

TEST_F(Member, FindsTreasureNoticesOnlyInTheFirstSpanOfALine) {
  // The first span must be a closed T that begins with the number of a known text. A lone < opens
  // no span, so "1 < 2" does not hide the one after it, and the part from # on may be left out.
  const std::pair<std::string, bool> cases[] = {
      {"a <T>1#77</T> b", true}, {"<p>x</p><T>1#5</T>", false}, {"<T>0#5</T>", false},
      {"<T>2#5</T>", false},     {"<T>one#5</T>", false},       {"1 < 2 <T>1</T>", true},
      {"<T>1#5", false}};
  for (const auto& [line, isNotice] : cases) {
    // The call changes its text in place, and the unchanged line is needed for the comparison. A
    // notice replaces the whole line, including what stands around the span.
    auto text = line;
    TeamTreasureManager::chatDataDealWith(text, [](int id) { return id == 1 ? "%s!%s" : ""; });
    EXPECT_EQ(text, isNotice ? "Corps treasure!" : line);
  }
}

TEST_F(Member, HasTheSuperWeaponsOfHisPostAndLosesThoseHeUses) {
  auto& weapons = the<SuperWeaponManager>();
  // His post opens four of the five families; the last stays locked.
  EXPECT_EQ(column(weapons.getSuperWeaponList(), &SuperWeaponManager::Family::isLock),
            (std::vector{false, false, false, false, true}));
  receive(SuperWeaponBagRsp{{{25110601, 1}, {25110402, 1}, {25110401, 2}}});
  // Levels of a family are added up: one of 25110402 and two of 25110401 make 3. The ids differ
  // only in their last two digits, which give the level, so 25110402 is the highest.
  EXPECT_EQ(weapons.getSuperWeaponBgList().at(0).totalNum, 3);
  EXPECT_EQ(weapons.getMaxLvWeaponById(251104), 25110402);
  EXPECT_EQ(weapons.getQuanTuanQianChengId(), 25110601);
  // He had just one, so its id is no longer found and 0 comes back.
  receive(UseSuperWeaponRsp{25110601});
  EXPECT_EQ(weapons.getQuanTuanQianChengId(), 0);
}

}  // namespace
}  // namespace kite
