/*
 * Checks what the client knows about chapters: which are listed or locked, which battles are open,
 * how many stars they keep and what further attempts cost. Campaigner's begin replaces the whole
 * state by a login and a chapter list, so a test can go through many situations in a row.
 * Victories go through FightManager as in play, since a result counts only for a battle that was
 * asked for. Some tests swap in small tables, which keeps their numbers independent of the shipped
 * ones.
 */
#include "campaigner.h"
#include "kite/kit/things.h"
#include "kite/manager/role/role_manager.h"
#include "kite/message/activity/activity.h"

namespace kite {
namespace {

using Ids = ChapterManager::Ids;
using Lock = ChapterManager::Lock;
using Model = Campaigner;

// A letter for each battle: closed, open, or with the focus.
std::string marks(const std::vector<BattleEntry>& line) {
  std::string text;
  // The focus wins over open, so an F does not tell whether the battle is open as well.
  for (const auto& entry : line) text += entry.focus ? 'F' : entry.open ? 'o' : '-';
  return text;
}

TEST_F(Model, OpensWhatWasReportedAndTheFirstBattleAfterIt) {
  // Outside the fog a reported battle opens the next, even with 0 stars. In the fog it takes three
  // stars to move on: with 2 the focus stays on the battle, and with 2 and 3 it is on the first
  // and the third.
  const std::pair<ChapterInfo, const char*> cases[] = {
      {won(expedition, {}), "F---"},
      {won(expedition, {1, 3}), "ooF-"},
      {{expedition, 0, {{2201, 0, 0}}}, "oF--"},
      {won(expedition, {1, 1, 1, 1}), "oooo"},
      {won(fog, {2}), "F--"},
      {won(fog, {3}), "oF-"},
      {won(fog, {2, 3}), "FoF"},
  };
  for (const auto& [chapter, expected] : cases)
    EXPECT_EQ(marks(mainLine(chapter)), expected) << describe(chapter);
}

TEST_F(Model, OpensABranchOnceItsBattleIsPassed) {
  // Battle 1304 is reported but not passed, which is not enough to open its branch 1311.
  begin({{1, 0, {{1304, 0, 0}}}});
  EXPECT_FALSE(chapters.getZhixianBattleInfo(1311)->open);
  win({.id = 1304, .chapterId = 1}, 1);
  EXPECT_TRUE(chapters.getZhixianBattleInfo(1311)->open);
  EXPECT_EQ(chapters.getBattleList(1).size(), 10);
}

// The second result is the worse one. Ordinary battles keep their 3 stars, while the fog takes the
// foggy stars of the latest result, here 1 after 3.
TEST_F(Model, KeepsTheBestStarsOutsideTheFog) {
  const struct {
    FightTarget target;
    std::int32_t left;
  } cases[] = {{{.id = 1301, .chapterId = 1}, 3},
               {{.id = 1311, .chapterId = 1}, 3},
               {{.id = 91011, .chapterId = fog, .zyId = 9101}, 1}};
  for (const auto& [target, left] : cases) {
    win(target, 3, 3);
    win(target, 2, 1);
    const auto battle = chapters.getOneChapterInfo(target.chapterId, target.mapBattle())->battle;
    EXPECT_EQ(battle.battleStar, left) << target.id;
    EXPECT_TRUE(battle.isPass);
  }
  // Three stars each from 1301 and its branch 1311.
  EXPECT_EQ(chapters.getGainTotalStar(1), 6);
}

// None of the four may leave a trace: a defeat, a fight of another type, a battle that chapter 1
// does not have and a result without a request.
TEST_F(Model, TakesInOnlyVictoriesOverChapterBattles) {
  attack({.id = 1301, .chapterId = 1});
  receive(FightResV2{.result = 0});
  win({.id = 1301, .type = TowerFight, .chapterId = 1}, 3);
  win({.id = 1401, .chapterId = 1}, 3);
  receive(FightResV2{1, {3}});  // that nobody asked for
  EXPECT_TRUE(chapters.getChapterInfo(1)->battleList.empty());
}

TEST_F(Model, ListsChaptersUpToTheFirstThatTheLevelDoesNotOpen) {
  replaceConfig("ZhangJieCfg", R"({
    [1] = {houzhi_id = 2, kaiqi_lvl = 1},
    [2] = {qianzhi_id = 1, houzhi_id = 3, kaiqi_lvl = 10},
    [3] = {qianzhi_id = 2, houzhi_id = 4, kaiqi_lvl = 20},
    [4] = {qianzhi_id = 3, houzhi_id = 5, kaiqi_lvl = 30},
    [5] = {qianzhi_id = 4, houzhi_id = 2, kaiqi_lvl = 40}})");
  // Level 5 opens chapter 1, and chapter 2 is listed as the next goal although it needs level 10.
  // In the same way level 25 lists up to chapter 4, which needs 30.
  begin({}, 5);
  EXPECT_EQ(chapters.getChapterList(), (Ids{1, 2}));
  EXPECT_TRUE(chapters.getChapterInfo(newbieChapter));
  begin({{1, 1}, {2, 1}, {3}}, 25);
  EXPECT_EQ(chapters.getChapterList(), (Ids{1, 2, 3, 4}));
  EXPECT_EQ(chapters.getCurChapterInfo()->chapterId, 3);

  // Level 40 alone does not lengthen the list, nor does finishing a chapter outside the chain.
  // Finishing chapter 3 does, and the walk has to stop at 5, whose successor points back to 2.
  the<RoleManager>().updateProperty(PlayerLevel, 40);
  receive(ChapterFinishNotify{1001});
  EXPECT_EQ(chapters.getChapterList().size(), 4);
  receive(ChapterFinishNotify{3});
  EXPECT_EQ(chapters.getChapterList(), (Ids{1, 2, 3, 4, 5})) << "and not round the circle";
  EXPECT_EQ(the<Things>().find(NeedKind::Chapter, 3).owned, 1);
}

TEST_F(Model, LocksByPassLevelPredecessorAndFogInThisOrder) {
  const struct {
    std::int32_t chapterId, level;
    std::vector<ChapterInfo> list;
    Lock lock;
  } cases[] = {
      {3, 1, {{3, 1}}, Lock::None},
      {3, 10, {}, Lock::Level},
      {3, 11, {}, Lock::Predecessor},
      {3, 11, {{2, 1}}, Lock::None},
      {fog, 50, {won(expedition, {3, 3, 3, 2})}, Lock::Fog},
      {fog, 1, {won(expedition, {3, 3, 3, 3})}, Lock::None},
  };
  for (const auto& [chapterId, level, list, lock] : cases) {
    begin(list, level);
    EXPECT_EQ(chapters.getLock(chapterId), lock) << chapterId << " at level " << level;
  }
}

TEST_F(Model, CountsAttemptsByTypeAndOnlyWhereTheLevelOpensThem) {
  begin({}, 6);
  EXPECT_EQ(chapters.getChapterCountByBattleId(2201), 1);
  EXPECT_EQ(chapters.getChapterCountByBattleId(7), 0);
  // The second message names only type 3 and must leave the 4 attempts of type 2 alone. At level 6
  // only those 4 count, and at level 10 the 1 of type 3 joins them.
  receive(ChapterCountRsp{{{2, 4, 5}, {3, 2, 5}}});
  receive(ChapterCountRsp{{{3, 1, 5}}});
  EXPECT_EQ(chapters.getChapterLeftCount(), 4);
  EXPECT_EQ(chapters.getChapterCountByBattleId(91012), 4) << "the fog spends its parent's";
  begin({}, 10);
  EXPECT_EQ(chapters.getChapterLeftCount(), 5);
}

TEST_F(Model, PricesAttemptsInWholeNumbers) {
  replaceConfig("ZhanYiCishuCfg", "{[2] = {xiaohao = {{1, 50}, {1, 25}}, vipCiShu = {1, 3}}}");
  // The discount is in ten-thousandths off and halves round up: 50 less 25 percent is 37.5 and
  // costs 38. A third purchase keeps the last listed price of 25. No price means that the VIP
  // level allows no further purchase, with levels beyond the table using its last entry.
  const struct {
    std::int32_t bought, vip, discount;
    std::optional<std::int64_t> price;
  } cases[] = {{0, 0, 4200, 29}, {0, 0, 2500, 38}, {1, 1, 5000, 13},
               {2, 9, 0, 25},    {1, 0, 0, {}},    {3, 9, 0, {}}};
  for (const auto& [bought, vip, discount, price] : cases)
    EXPECT_EQ(attemptPrice({2, 0, 5, bought}, vip, discount), price) << bought << ' ' << vip;
}

TEST_F(Model, BuysAttemptsOnceAndOnlyAtThePriceThatWasTold) {
  receive(ChapterCountRsp{{{2, 0, 5}}});
  const auto offer = [&] {
    chapters.checkBuyCount(2, "offer");
    play(0.3);
  };
  offer();
  // The activity changes the price while the question is open, so confirming the old one must not
  // buy anything.
  receive(ActStateListRsp{{{.id = 12036, .status = 1}}});
  tap("Confirm");
  EXPECT_TRUE(sent<ChapterCountBuyReq>().empty());

  // Both rounds confirm the right price, but no answer to the first purchase has come, so the
  // second may not send another.
  for (int again = 0; again < 2; ++again) {
    offer();
    EXPECT_TRUE(showing("Spend 25 gold on more attempts for today?"));
    tap("Confirm");
  }
  const auto bought = sent<ChapterCountBuyReq>();
  ASSERT_EQ(bought.size(), 1);
  EXPECT_EQ(bought[0].chapterId, 2);
}

// Only the trigger for hour 0 makes the client ask for chapters and attempts anew.
TEST_F(Model, AsksAgainOnlyAtMidnight) {
  receive(TimeTriggerNotify{5});
  EXPECT_TRUE(sent<ChapterListReq>().empty());
  receive(TimeTriggerNotify{0});
  EXPECT_EQ(sent<ChapterListReq>().size(), 1);
  EXPECT_EQ(sent<ChapterCountReq>().size(), 1);
}

TEST(Chests, FillTheirBarInEqualPartsWhateverTheirMarks) {
  // Every chest owns an equal part of the bar. With marks 10 and 110, a value of 60 fills the
  // first half and half of the second, which makes 0.75. Values below 0 leave the bar empty.
  const std::pair<ChestTrack, double> cases[] = {
      {{}, 0},
      {{{{0}}, 0}, 1},
      {{{{10}}, 5}, 0.5},
      {{{{10}, {10}}, 10}, 1},
      {{{{10}, {110}}, 60}, 0.75},
      {{{{10}, {20}}, -3}, 0},
  };
  for (const auto& [track, fill] : cases) EXPECT_DOUBLE_EQ(track.fill(), fill) << track.value;

  // Chests count from 1, so 0 and 4 do not exist and are locked. The third is flagged as claimed
  // but stays locked, because the value 2 has not reached its mark 3.
  const ChestTrack track{{{1, true}, {2}, {3, true}}, 2};
  std::vector<Chest> states;
  for (int chest = 0; chest <= 4; ++chest) states.push_back(track.state(chest));
  using enum Chest;
  EXPECT_EQ(states, (std::vector{Locked, Claimed, Waiting, Locked, Locked}));
}

}  // namespace
}  // namespace kite
