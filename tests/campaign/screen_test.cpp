/*
 * Drives the campaign screens with taps, events and server answers, and checks what opens, shows
 * or is sent. The fixture listens for modules about to open and for guides, so a test can read the
 * load data of an army or fight screen without looking into the module. A typical test sets the
 * player's progress with begin, opens a screen with show, acts, and lets time play before it
 * checks. A victory takes two steps, win and then leaveFight, because the map takes it over only
 * once the fight screen has closed.
 */
#include "campaigner.h"
#include "engine/list.h"
#include "kite/config/campaign/scenery.h"
#include "kite/event/campaign/chapter.h"
#include "kite/event/campaign/fight.h"
#include "kite/event/commander/commander.h"
#include "kite/event/event_name.h"
#include "kite/event/main/guide.h"
#include "kite/event/troop/army.h"
#include "kite/kit/screen/module_manager.h"
#include "kite/module/campaign_module/battle_module.h"
#include "look/scenery/landmarks.h"

namespace kite {
namespace {

using namespace EventName;
using engine::Point;

struct Screens : Campaigner {
  Screens() {
    the<EventManager>().addEventListener<MODULE_OPEN_CHECK>(listener, [this](auto& check) {
      // The pointer form of any_cast yields null for another type, so load data of other modules
      // passes by without an exception.
      if (const auto* data = std::any_cast<ArmyMod>(&check.loadData)) army = *data;
      // Data that comes while a fight is already open is not kept, so `shown` stays with the fight
      // on the screen.
      if (const auto* data = std::any_cast<FightMod>(&check.loadData); data && !isOpen<FightMod>())
        shown = *data;
    });
    the<EventManager>().addEventListener<ADD_GUIDE>(
        listener, [this](auto& guide) { guides.push_back(guide.id); });
  }
  // Asks for a reopening, since tests show the same module several times with other load data or
  // after a new begin.
  void show(auto loadData) {
    open(loadData, Reopen::Yes);
    play(0.3);
  }
  engine::Node* named(const std::string& name) { return stage.root().find(name); }
  // Taps the middle of a node found by name. If there is none, ASSERT_TRUE leaves only this helper
  // and the calling test runs on, so one missing node can bring further failures after it.
  void press(const std::string& name) {
    pass();
    auto* node = named(name);
    ASSERT_TRUE(node) << name;
    tap(node->toScreen({node->size().width / 2, node->size().height / 2}));
    play(0.3);
  }
  // Needs an open map, because the module is cast and used without a null check.
  static Point bring(std::int32_t battleId) {
    return static_cast<BattleModule*>(the<ModuleManager>().getModule("BattleMod"))
        ->getScreenFocusPos(battleId);
  }
  void pressBattle(std::int32_t battleId) {
    tap(bring(battleId));
    play(0.3);
  }
  // Only for a battle that has a node on the open map, since the result of the search is
  // dereferenced at once.
  BattleCityCell& cell(std::int32_t battleId) {
    return *static_cast<BattleCityCell*>(named("battle" + std::to_string(battleId)));
  }
  bool hasRing(std::int32_t battleId) { return cell(battleId).find("ring"); }
  // The first wait lets the fight screen come up, the last one gives the map time for what it
  // plays after the return.
  void leaveFight() {
    play(0.3);
    closeModule<FightMod>();
    play(3);
  }
  // Finds the list from its first story or expedition row, two parents up. One of these two rows
  // must be in view, as rows out of view have no node.
  std::vector<std::int32_t> rows() {
    auto* row = named("chapter1") ? named("chapter1") : named("chapter1001");
    return static_cast<engine::List<std::int32_t>*>(row->parent()->parent())->records();
  }

  engine::Owner listener;
  // Stays set after the army screen closes, so a test that checks twice must reset it in between.
  std::optional<ArmyMod> army;
  std::optional<FightMod> shown;
  std::vector<int> guides;
};

// Story chapters run from the newest down, expeditions from the first up. A tap on chapter 2 opens
// no map, though its row is listed.
TEST_F(Screens, ListTheNewestChapterAndTheFirstExpeditionOnTop) {
  show(ChapterMod{});
  EXPECT_EQ(rows(), (std::vector{3, 2, 1}));
  press("chapter2");
  EXPECT_FALSE(isOpen<BattleMod>());
  tap("Explore");
  pass();
  EXPECT_EQ(rows(), (std::vector{1001, 1002, 1003, 1004, 1005, 1006}));
  EXPECT_EQ(sent<ChapterFoggyStateReq>().size(), 1);

  receive(ChapterFoggyStateRsp{2});
  show(ChapterMod{2});
  press("chapter1051");
  EXPECT_TRUE(showing("Earn all stars in Proving Grounds first."));
}

// Indexes 3 and 4 stand for tabs that are still closed, 9 for one that does not exist. All three
// fall back to the story list instead of an empty screen.
TEST_F(Screens, ShowTheStoryInPlaceOfATabThatIsClosedOrMissing) {
  for (int index : {3, 4, 9}) {
    show(ChapterMod{index});
    EXPECT_TRUE(showing("Landfall")) << index;
  }
  EXPECT_TRUE(showing("The tower unlocks at level 30."));
}

// Four levels give three guides: 29 starts none, 30 and 59 start 16901, and 60 starts 34001. The
// levels sit right at both limits, so a limit that moves by one changes the list.
TEST_F(Screens, StartTheGuidesOfTowerAndTrialByLevel) {
  for (int level : {29, 30, 59, 60}) {
    begin({}, level);
    show(ChapterMod{});
  }
  EXPECT_EQ(guides, (std::vector{16901, 16901, 34001}));
}

TEST_F(Screens, StartTheGuideOfAFirstVictoryOnceTheMapIsInView) {
  // Pairs battles with guides: 1309 with 7, 1310 with 8 and 1311 with 9.
  replaceConfig("YinDaogongnengCfg", "{[3] = {gongneng = {{1309, 7}, {1310, 8}, {1311, 9}}}}");
  begin({won(1, std::vector(8, 3))});
  show(BattleMod{});
  // Only the first pass adds a guide. Winning 1309 again is no first victory, and 1311 starts
  // nothing in spite of its entry.
  for (const auto battleId : {1309, 1309, 1311}) {
    win({.id = battleId, .chapterId = 1}, 1);
    leaveFight();
    EXPECT_EQ(guides, std::vector{7}) << battleId;
  }
  win({.id = 1310, .chapterId = 1}, 1);
  play(0.3);
  // The army screen now covers the map, so guide 8 has to wait until that screen closes, even
  // though the fight has been left.
  open(ArmyMod{.tabId = 3});
  leaveFight();
  EXPECT_EQ(guides, std::vector{7});
  closeModule<ArmyMod>();
  EXPECT_EQ(guides, (std::vector{7, 8}));
}

// The reward arrives with the result, while the fight is still to be watched. Opening the chip at
// that moment would give the outcome away, so it waits for the fight to close.
TEST_F(Screens, PresentAChipOnceItsFightIsSeen) {
  show(BattleMod{});
  attack({.id = 1301, .chapterId = 1});
  receive(FightResV2{1, {3, {{20000003, 5}, {24300002, 1}}}});
  EXPECT_FALSE(isOpen<GetSkillChipMod>());
  leaveFight();
  EXPECT_TRUE(showing("Marine Chip"));
}

// The hand hangs on the row of the current chapter. The tap on that row has to do both: open the
// map and take the hand away.
TEST_F(Screens, PointAtTheCurrentChapterUntilItIsTapped) {
  show(ChapterMod{});
  dispatchEvent(ADD_CURR_CHAPTER_GUIDE{});
  pass();
  ASSERT_TRUE(named("chapter1")->find("hand"));
  press("chapter1");
  EXPECT_TRUE(isOpen<BattleMod>());
  EXPECT_FALSE(named("hand"));
}

// The request for the pointer comes while the row has no node to hang it on. It must be remembered
// and met when scrolling brings the row back.
TEST_F(Screens, KeepThePointerForARowThatIsOutOfView) {
  std::string chapters = "{[1] = {leixing = 1, houzhi_id = 2}";
  std::vector<ChapterInfo> passed{{.chapterId = 1, .isPass = 1}};
  // Links chapters 1 to 8 into one chain, where a houzhi_id of 0 ends it. The first seven are
  // passed, which makes 8 the current one, at the top of the list.
  for (int id = 2; id <= 8; ++id) {
    chapters += formatText(", [%s] = {leixing = 1, qianzhi_id = %s, houzhi_id = %s}", id, id - 1,
                           id < 8 ? id + 1 : 0);
    passed.push_back({.chapterId = id, .isPass = id < 8});
  }
  replaceConfig("ZhangJieCfg", chapters + "}");
  begin(passed);
  show(ChapterMod{});
  // Fetched before scrolling, since the way to the list leads through a row that is about to
  // vanish.
  auto& list = *static_cast<engine::Scroll*>(named("chapter8")->parent()->parent());
  list.scrollTo({0, 1500});
  play(0.5);
  ASSERT_FALSE(named("chapter8"));
  dispatchEvent(ADD_CURR_CHAPTER_GUIDE{});
  play(0.5);
  list.scrollTo({0, 0});
  play(0.5);
  EXPECT_TRUE(named("hand"));
}

TEST_F(Screens, OpenNoMapWithoutARecordNorForTheCorps) {
  replaceConfig("ZhangJieCfg", "{[2001] = {leixing = 50}}");
  begin({{2001}});
  // Chapter 77 has no record. Chapter 2001 has one, but its leixing of 50 keeps the map from
  // opening.
  for (std::int32_t chapterId : {77, 2001}) {
    show(BattleMod{chapterId});
    EXPECT_FALSE(isOpen<BattleMod>()) << chapterId;
  }
}

TEST_F(Screens, LeadToTheTroopsOnlyForBattlesThatAreOpenAndWorthIt) {
  const struct {
    std::int32_t battleId, branchStars;
    bool leads;
  } cases[] = {
      {1305, 0, true}, {1301, 0, true}, {1306, 0, false}, {1311, 2, true}, {1311, 3, false}};
  // Battles 1301 to 1304 are won with three stars. So 1305 is next and open, 1306 is not, and 1301
  // may be fought again. The branch 1311 leads on with two stars but not with three, when it has
  // nothing left to give.
  for (const auto& [battleId, branchStars, leads] : cases) {
    auto chapter = won(1, {3, 3, 3, 3});
    if (branchStars > 0) recordWin(chapter, 1311, branchStars);
    begin({chapter});
    show(BattleMod{});
    pressBattle(battleId);
    ASSERT_EQ(army.has_value(), leads) << battleId;
    if (leads) {
      EXPECT_EQ(std::tuple(army->enemyType, army->battleId, army->chapterId, army->rp),
                std::tuple(2, battleId, 1, 10000));
    }
    // Without this, the army of one round would answer for the next, and a case that should not
    // lead anywhere would fail.
    army.reset();
    closeModule<ArmyMod>();
  }
}

// Yes goes back to the base and closes both the map and the list below it; No goes on to the army
// screen.
TEST_F(Screens, LetAWeakPlayerLeaveByYesAndFightByNo) {
  begin({won(1, {3, 3, 3})}, 5, 100);
  show(ChapterMod{});
  show(BattleMod{});
  pressBattle(1304);
  tap("Back to base");
  EXPECT_FALSE(isOpen<BattleMod>() || isOpen<ChapterMod>() || army);
  show(BattleMod{});
  pressBattle(1304);
  tap("Attack anyway");
  EXPECT_TRUE(isOpen<ArmyMod>());
}

// The result names no battle, so the client must remember which one it sent. Here 1301 is sent and
// 1302 is tapped before the answer, and the three stars must go to 1301.
TEST_F(Screens, CountAResultForTheBattleThatWasSentNotTheOneTappedSince) {
  begin({won(1, {1})});
  show(ChapterMod{});
  show(BattleMod{});
  attack({.id = 1301, .chapterId = 1});
  pressBattle(1302);
  receive(FightResV2{1, {3}});
  EXPECT_EQ(shown->chapterId, 1) << "the map hears it before the list";
  EXPECT_EQ(shown->zhanyiId, 1301);
  EXPECT_EQ(chapters.getBattleStar(1, 1301), 3);
  EXPECT_FALSE(chapters.isBattlePass(1, 1302));
  EXPECT_FALSE(isOpen<ArmyMod>());
}

TEST_F(Screens, LeaveOtherFightsToTheList) {
  show(BattleMod{});
  win({.id = 4, .type = TowerFight}, 3);
  EXPECT_FALSE(shown);
  show(ChapterMod{});
  // Set by hand, so that the last check proves that the result has set it back to true.
  the<FightManager>().setIsCanFight(false);
  win({.id = 4, .type = TowerFight}, 3);
  EXPECT_EQ(shown->zhanyiId, 0);
  EXPECT_TRUE(the<FightManager>().isCanFight());
}

// Until the fight is left, the ring stays on 1304, battle 1305 stays closed and the branch 1311
// hidden. Only the permission to fight comes back with the result itself.
TEST_F(Screens, ShowAVictoryOnlyWhenThePlayerIsBackOnTheMap) {
  begin({won(1, {3, 3, 3})});
  show(BattleMod{});
  pressBattle(1304);
  the<FightManager>().setIsCanFight(false);
  win({.id = 1304, .chapterId = 1}, 2);
  play(3);
  EXPECT_FALSE(isOpen<ArmyMod>());
  EXPECT_TRUE(the<FightManager>().isCanFight());
  EXPECT_TRUE(hasRing(1304));
  EXPECT_FALSE(cell(1305).getBattleInfo().open || cell(1311).visible());

  leaveFight();
  EXPECT_FALSE(hasRing(1304));
  EXPECT_TRUE(cell(1304).getBattleInfo().battle.isPass);
  EXPECT_TRUE(hasRing(1305) && cell(1311).visible());
  EXPECT_NEAR(bring(0).x, 320, 1);
}

TEST_F(Screens, TakeTouchesAgainAfterABranchAndAfterAPan) {
  begin({won(1, {3, 3, 3, 3})});
  show(BattleMod{});
  win({.id = 1311, .chapterId = 1}, 1);
  leaveFight();
  // Starts a pan of the map. After 1 the ring is still away, after 3 in all it is back, and a tap
  // on the battle gets through again.
  dispatchEvent(FIRST_OPEN_ZHANYI{2});
  play(1);
  EXPECT_FALSE(hasRing(1305));
  play(2);
  EXPECT_TRUE(hasRing(1305));
  pressBattle(1305);
  EXPECT_TRUE(army);
}

TEST_F(Screens, LeaveNoMaskBehindWhenTheMapClosesDuringAPan) {
  begin({won(1, {3})});
  show(ChapterMod{});
  show(BattleMod{1});
  dispatchEvent(FIRST_OPEN_ZHANYI{5});
  closeModule<BattleMod>();
  // A mask left over from the broken pan would swallow this tap, and the map would not open.
  press("chapter1");
  EXPECT_TRUE(isOpen<BattleMod>());
}

TEST_F(Screens, MarkNoBattleOnTheMapOfAWholeChapter) {
  begin({won(1, {3})});
  // Battle 1302 is next in both rounds, so the missing ring in the second comes from isDevice
  // alone.
  for (const bool isDevice : {false, true}) {
    show(BattleMod{.chapterId = 1, .isDevice = isDevice});
    EXPECT_EQ(hasRing(1302), !isDevice);
  }
}

TEST_F(Screens, CelebrateAChapterOnceAndOfferItsMissingStars) {
  begin({won(1, std::vector(9, 3))});
  show(BattleMod{});
  // Nine battles with 3 stars and this one with 2 make 27 + 2 = 29, out of 12 battles with 3 stars
  // each, which is 36.
  win({.id = 1310, .chapterId = 1}, 2);
  receive(ChapterFinishNotify{1});
  leaveFight();
  EXPECT_TRUE(showing("29 of 36 stars earned"));
  tap("Earn more stars");
  // This victory comes without a ChapterFinishNotify, so the chapter is not celebrated again.
  win({.id = 1310, .chapterId = 1}, 3);
  leaveFight();
  EXPECT_FALSE(isOpen<ChapterPassMod>());

  begin({won(1, std::vector(12, 3), 1)});
  show(ChapterPassMod{1});
  EXPECT_FALSE(showing("Earn more stars"));
  tap("Next chapter");
  EXPECT_TRUE(isOpen<ChapterMod>() && !isOpen<BattleMod>() && !isOpen<ChapterPassMod>());
  show(ChapterPassMod{14});
  EXPECT_FALSE(showing("Next chapter")) << "after the last one";
}

TEST_F(Screens, ClaimABoxOnlyWhileItWaits) {
  begin({won(1, {3, 3, 3})});
  show(BattleMod{});
  // Nine stars are enough for the first box but not for the second, whose Claim must send nothing.
  press("chest2");
  tap("Claim");
  tap(Point{20, 1000});
  EXPECT_TRUE(sent<ChapterStarRewardReq>().empty());
  press("chest1");
  tap("Claim");
  play(0.6);
  // The second tap comes before the answer, so only one request may have gone out.
  tap("Claim");
  EXPECT_EQ(sent<ChapterStarRewardReq>().size(), 1);
  receive(ChapterStarRewardRsp{1, 1});
  EXPECT_FALSE(showing("Star reward"));
  press("chest1");
  EXPECT_TRUE(showing("Claimed"));
}

TEST_F(Screens, OpenThePartsOfAFoggyBattleOneAfterTheOther) {
  begin({won(fog, {1})});
  show(BattleMod{fog});
  pressBattle(9101);
  press("part3");
  EXPECT_FALSE(army);
  press("part2");
  ASSERT_TRUE(army);
  // Unlike a story battle, a foggy part names its parent battle in zyId and carries no rp.
  EXPECT_EQ(std::tuple(army->battleId, army->chapterId, army->zyId, army->rp.has_value()),
            std::tuple(91012, fog, 9101, false));

  // The last argument is the foggy star, counted over the parts: 1 is what the player already had,
  // so part 2 is still unsolved in spite of the victory, and 2 solves it.
  win({.id = 91012, .chapterId = fog, .zyId = 9101}, 3, 1);
  EXPECT_TRUE(showing("No new star: you missed this stage's goal."));
  leaveFight();
  EXPECT_EQ(named("selected")->position().x, named("part2")->position().x);
  win({.id = 91012, .chapterId = fog, .zyId = 9101}, 3, 2);
  EXPECT_FALSE(showing("No new star: you missed this stage's goal."));
  leaveFight();
  EXPECT_TRUE(hasRing(9101));
  press("part3");
  // The press on part 3 has put its id into `army`, which is read here.
  win({.id = army->battleId, .chapterId = fog, .zyId = 9101}, 1, 3);
  leaveFight();
  EXPECT_TRUE(hasRing(9102));
  tap(Point{320, 1000});
  EXPECT_FALSE(named("part1"));
}

// A config row whose path has no picture fails here, with the path in the message.
TEST(Landmarks, HaveAPictureEach) {
  for (const auto& model : config<MoXingCfg>())
    EXPECT_TRUE(look::landmark(model.path)) << model.path;
}

TEST_F(Screens, KeepTheMapWithinItsEnds) {
  // Gives the screen x of the map's left edge. The place is set before the size, so it must be
  // kept until the layout.
  const auto left = [&](float width, MapPoint place) {
    auto map = engine::make<BattleMap>(ChapterInfo{1}, BattleMap::Taps{});
    map->lookAt(place);
    map->setAnchor(0, 0)->setSize({width, chapterMapSize.y / 2})->layoutNow();
    return map->cell(1301)->parent()->toScreen({}).x;
  };
  EXPECT_EQ(left(640, {300}), 0);
  // At half the height the map is drawn at half size: place 1000 lies at 500, and 320 - 500 brings
  // it to the middle. Place 300 would leave a gap on the left and is held at 0; place 2200 would
  // leave one on the right and is held at 640 - 1140, with 1140 the drawn width.
  EXPECT_EQ(left(640, {1000}), 320 - 500);
  EXPECT_EQ(left(640, {2200}), 640 - 1140);
  EXPECT_EQ(left(1280, {2200}), 0) << "a window that is wider than the map";
}

}  // namespace
}  // namespace kite
