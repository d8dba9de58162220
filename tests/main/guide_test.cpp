/*
 * Checks the guides that lead a player from button to button: how progress is saved, when the
 * "guideSpot" marker shows, and how a guide ends or resumes. Most tests replace two config tables,
 * one listing the steps of each guide and one giving each step its window and node. They log in,
 * open windows, dispatch ADD_GUIDE and let time pass until the marker is expected. The tables have
 * to be replaced before the guide starts, and the login sets which guide is running.
 */
#include <gtest/gtest.h>

#include "client.h"
#include "kite/event/bag/bag.h"
#include "kite/event/main/guide.h"
#include "kite/event/main/main.h"
#include "kite/event/service/friends.h"
#include "kite/kit/screen/alert_manager.h"
#include "kite/kit/screen/full_mask_manager.h"
#include "kite/kit/screen/module_manager.h"
#include "kite/kit/screen/popup.h"
#include "kite/kit/screen/ui_module.h"
#include "kite/manager/activity/greetings.h"
#include "kite/manager/main/guide_manager.h"
#include "kite/manager/main/guide_map.h"
#include "kite/message/login/login.h"
#include "kite/message/main/guide.h"
#include "kite/message/world/march.h"

namespace kite {
namespace {

struct GuideTest : testing::Test, Client {
  // Bases are constructed before members, so the Client exists by the time this asks for its
  // manager.
  GuideManager& guides = the<GuideManager>();
};

TEST_F(GuideTest, KeepsTheLargestStepOfEachGuide) {
  // Guide 7 is listed twice and the larger step counts, although the smaller one comes last.
  receive(PlayerLoginRes{.guideId = 12, .guidList = {{7, 5}, {7, 2}, {8, 1}}});
  EXPECT_EQ(guides.getCurGuideId(), 12);
  guides.reqSaveGuide(7, 2, 70);
  guides.reqSaveGuide(8, 3, 80);
  // Guide 0 sends nothing and leaves 8 as the current guide. The first call does send a request,
  // yet its step 2 doesn't lower the 5 that is already there, which makes two requests out of
  // three calls.
  guides.reqSaveGuide(0, 1, 1);
  EXPECT_EQ(sent<SaveGuideStepReq>().size(), 2u);
  EXPECT_EQ(guides.getGuideCompleteIndex(7), 5);
  EXPECT_EQ(guides.getGuideCompleteIndex(8), 3);
  EXPECT_EQ(guides.getGuideCompleteIndex(9), 0);
  EXPECT_EQ(guides.getCurGuideId(), 8);
}

TEST_F(GuideTest, ATroopThatGathersIsAsGoodAsTheLesson) {
  constexpr int gathering = 2000;
  receive(PlayerLoginRes{.guideId = 12, .guideIndex = 3});
  addSelfXingJun({.targetPos = GameDef::NEW_SELF_POS});  // a guide shows an attack
  EXPECT_EQ(sent<SaveGuideStepReq>().size(), 0u);
  // The server reports the same troop twice, but the lesson is saved once: two requests in all,
  // first for 2000 and then for guide 12. The order matters, as the one sent last decides where
  // the next login goes on.
  for (int pushes = 0; pushes < 2; ++pushes)
    receive(TaskTroopNotify{.troopList = {{.id = 1, .type = GameDef::TROOP_RES}}});
  EXPECT_EQ(guides.getGuideCompleteIndex(gathering), 1);
  const auto saved = sent<SaveGuideStepReq>();
  ASSERT_EQ(saved.size(), 2u);
  EXPECT_EQ(saved[0].guideId, gathering);
  EXPECT_EQ(saved[1].guideId, 12) << "the running guide goes on there after another login";
  EXPECT_EQ(saved[1].guideIndex, 3);
}

TEST_F(GuideTest, AGuideThatCannotBeShownLocksNobodyOut) {
  receive(PlayerLoginRes{.guideId = 2});
  EXPECT_EQ(guides.getCurGuideId(), 2);
  open(MainMod{});
  EXPECT_EQ(guides.getCurGuideId(), GuideManager::none);
  EXPECT_TRUE(the<ModuleManager>().getModule("MainMod")->getRoot().shown());
  EXPECT_EQ(sent<GuideOutVillageReq>().size(), 1u);
  // Builds the main screen anew. A guide that has ended must not be given up and reported a second
  // time.
  the<ModuleManager>().disposeAllModules();
  open(MainMod{});
  EXPECT_TRUE(sent<GuideOutVillageReq>().empty());
}

TEST_F(GuideTest, AGuideWhoseTargetStaysAwayEndsAndSaysSo) {
  receive(PlayerLoginRes{.guideId = -1});
  open(MainMod{});
  dispatchEvent(EventName::ADD_GUIDE{3, 4});  // in the troops screen, which is not open
  // The new building has to wait for the guide, so its window opens only after the guide has been
  // given up.
  guides.toOpenNewBuilding(4);
  play(5);
  EXPECT_TRUE(guides.isInStrengthGuide());
  EXPECT_FALSE(stage.root().find("guideSpot")) << "nothing covers the screen meanwhile";
  EXPECT_FALSE(isOpen<NewBuildingMod>());
  // Eleven seconds in all. At five the guide was still waiting for its target, so the time limit
  // lies between the two.
  play(6);
  EXPECT_EQ(guides.getCurGuideId(), GuideManager::none);
  EXPECT_EQ(sent<GuideStuckDeathReq>().at(0).guideId, 3);
  EXPECT_EQ(sent<SaveGuideStepReq>().back().guideId, GuideManager::none);
  EXPECT_TRUE(isOpen<NewBuildingMod>());
}

TEST_F(GuideTest, AGuideWaitsBehindTheWindowsOfOtherThings) {
  ASSERT_TRUE(replaceConfig("YinDaozongCfg", "{{id = 3, operate_ids = {301}}}"));
  ASSERT_TRUE(replaceConfig("YinDaoxiCfg",
                            "{{id = 301, module = \"MainIconsMod\", node = \"ChapterMod\"}}"));
  receive(PlayerLoginRes{.guideId = -1});
  open(MainMod{});
  dispatchEvent(EventName::ADD_GUIDE{3, 1});
  play(1);
  ASSERT_TRUE(stage.root().find("guideSpot"));
  open(BagMod{});
  // Far longer than a guide waits for a missing target. Time spent behind another window must not
  // count towards that limit, or the marker would not return below.
  play(30);
  EXPECT_FALSE(stage.root().find("guideSpot"));
  the<ModuleManager>().closeAllModule();  // the back key
  EXPECT_FALSE(isOpen<BagMod>());
  play(1);
  EXPECT_TRUE(stage.root().find("guideSpot"));
  // An alert is not an ordinary module like the bag, so it is tried separately, with the same long
  // wait.
  ask({.name = "warning", .text = "The disk is full.", .mode = AlertMode::OK});
  play(30);
  EXPECT_FALSE(stage.root().find("guideSpot"));
  closePopup("warning");
  play(1);
  EXPECT_TRUE(stage.root().find("guideSpot"));
}

TEST_F(GuideTest, AGuidePointsToNoButtonThatIsGray) {
  ASSERT_TRUE(replaceConfig("YinDaozongCfg", "{{id = 3, operate_ids = {301}}}"));
  ASSERT_TRUE(replaceConfig("YinDaoxiCfg", "{{id = 301, module = \"BagMod\", node = \"close\"}}"));
  receive(PlayerLoginRes{.guideId = -1});
  open(MainMod{});
  open(BagMod{});
  dispatchEvent(EventName::ADD_GUIDE{3});
  auto* button = dynamic_cast<look::Button*>(stage.root().find("close"));
  ASSERT_TRUE(button);
  for (const bool isGray : {true, false}) {
    // Only the look changes, and a button painted gray still answers presses. The guide goes by
    // what the player sees and treats such a target as absent.
    button->setGrayLook(isGray);
    play(1);
    EXPECT_EQ(stage.root().find("guideSpot") == nullptr, isGray);
  }
}

TEST_F(GuideTest, PointsToAButtonUntilThatHasHeardItsTap) {
  // The same step twice, so that the guide has somewhere to go after the tap and is still running
  // when its index is read.
  ASSERT_TRUE(replaceConfig("YinDaozongCfg", "{{id = 3, operate_ids = {301, 301}}}"));
  ASSERT_TRUE(replaceConfig("YinDaoxiCfg", "{{id = 301, module = \"BagMod\", node = \"close\"}}"));
  receive(PlayerLoginRes{.guideId = -1});
  open(MainMod{});
  open(BagMod{});
  dispatchEvent(EventName::ADD_GUIDE{3});
  play(1);
  auto* button = dynamic_cast<look::Button*>(stage.root().find("close"));
  ASSERT_TRUE(button);
  bool isGuided = false;
  // Takes the place of the button's own action, so the bag stays open for the second step. It
  // records whether the guide still points here at the moment of the press: the button has to hear
  // the tap before the guide moves on.
  button->onPress([&] { isGuided = guides.isPointing(); });
  tap(button->toScreen({20, 20}));
  EXPECT_TRUE(isGuided);
  EXPECT_EQ(guides.getCurIndex(), 2);
}

TEST_F(GuideTest, ALessonBeginsWithItsWindowAndCountsOnlyWhenItWasHeard) {
  ASSERT_TRUE(replaceConfig("YinDaozongCfg", "{{id = 5, operate_ids = {51, 52}}}"));
  ASSERT_TRUE(replaceConfig("YinDaoxiCfg",
                            "{{id = 51, renwu = 1, module = \"BagMod\", node = \"tab2\"}, "
                            "{id = 52, renwu = 1, module = \"BagMod\"}}"));
  receive(PlayerLoginRes{.guideId = -1});
  open(MainMod{});
  const EventName::ADD_GUIDE lesson{.id = 5, .checkComplete = true};
  // Lets half a second pass before looking, so each call also moves the test forward in time.
  const auto isShown = [this] { return play(0.5), stage.root().find("guideSpot") != nullptr; };
  dispatchEvent(lesson);
  open(BagMod{});
  EXPECT_FALSE(isShown()) << "scripted play has no lessons";

  // Lessons start only once this is enabled, which is why the same event brought nothing above.
  the<Greetings>().enable();
  closeModule<BagMod>();
  dispatchEvent(lesson);
  EXPECT_FALSE(isShown());
  EXPECT_EQ(guides.getCurGuideId(), GuideManager::none) << "it waits";
  open(BagMod{});
  EXPECT_TRUE(isShown());
  EXPECT_EQ(guides.getCurGuideId(), 5);
  EXPECT_EQ(guides.getGuideCompleteIndex(5), 0) << "a lost connection may cut it off";
  tap({5, 5});
  EXPECT_FALSE(isShown()) << "a tap beside the target";
  dispatchEvent(lesson);
  EXPECT_FALSE(isShown()) << "it comes once";
  // Without checkComplete the guide starts again, although the lesson has already been shown and
  // broken off.
  dispatchEvent(EventName::ADD_GUIDE{5});
  ASSERT_TRUE(isShown());
  for (int steps = 0; steps < 2; ++steps) {
    // Looked up anew for each step, because the marker moves to another target and the old node
    // may be gone.
    const auto* spot = stage.root().find("guideSpot");
    ASSERT_TRUE(spot);
    tap(spot->toScreen({spot->size().width / 2, spot->size().height / 2}));
    play(0.5);
  }
  EXPECT_TRUE(guides.isGuideComplete(5));
  dispatchEvent(lesson);
  EXPECT_FALSE(isShown());
  EXPECT_TRUE(sent<GuideStuckDeathReq>().empty());

  EXPECT_EQ(sent<SaveGuideStepReq>().back().guideId, GuideManager::none);

  the<ModuleManager>().disposeAllModules();
  receive(PlayerLoginRes{.guideId = 5, .guideIndex = 2});  // the program ended during that step
  open(MainMod{});
  // The bag isn't opened this time, so the resumed step never finds its window. The guide has to
  // end by itself and tell the server.
  play(15);
  const auto saved = sent<SaveGuideStepReq>();
  ASSERT_FALSE(saved.empty()) << "the server holds others back until it hears of the end";
  EXPECT_EQ(saved.back().guideId, GuideManager::none);
}

TEST_F(GuideTest, TheWayToTheMapIsShownWhateverThePlayerDoesFirst) {
  ASSERT_TRUE(replaceConfig("YinDaozongCfg", "{{id = 5, operate_ids = {51, 52, 53}}}"));
  ASSERT_TRUE(replaceConfig("YinDaoxiCfg",
                            "{{id = 51, renwu = 1, module = \"BagMod\", node = \"close\"}, "
                            "{id = 52, renwu = 1, module = \"MainMod\", node = \"toMap\"}, "
                            "{id = 53, renwu = 1, module = \"MapHudMod\", node = \"search\"}}"));
  // Three ways to leave the first step: a tap beside the target, the back key and a tap on the
  // target. After each of them the guide must stand at step 2, pointing to the way to the map.
  const std::function<void()> cases[] = {
      [this] { tap({5, 300}); },
      [] { the<ModuleManager>().closeAllModule(); },  // the back key
      [this] {
        const auto* spot = stage.root().find("guideSpot");
        tap(spot->toScreen({spot->size().width / 2, spot->size().height / 2}));
      },
  };
  for (const auto& leave : cases) {
    receive(PlayerLoginRes{.guideId = -1});
    open(MainMod{});
    the<Greetings>().enable();
    open(BagMod{});
    dispatchEvent(EventName::ADD_GUIDE{5});
    play(0.5);
    ASSERT_TRUE(stage.root().find("guideSpot"));
    leave();
    // Opened before the bag closes, so the main screen isn't free in between and the marker has no
    // chance to show early.
    open(FriendsMod{});
    closeModule<BagMod>();
    play(60);
    EXPECT_FALSE(stage.root().find("guideSpot"));
    closeModule<FriendsMod>();
    play(1);
    EXPECT_TRUE(stage.root().find("guideSpot"));
    EXPECT_EQ(guides.getCurIndex(), 2);
    // Beside the target again, but in the second step, where this ends the guide instead of moving
    // it on.
    tap({320, 500});
    play(1);
    EXPECT_FALSE(stage.root().find("guideSpot")) << "a tap beside the target ends it for good";
  }
}

TEST_F(GuideTest, MovesOnWithAThumbThatRollsIfTheTargetTakesThatForATap) {
  ASSERT_TRUE(replaceConfig("YinDaozongCfg", "{{id = 3, operate_ids = {301, 302}}}"));
  ASSERT_TRUE(replaceConfig("YinDaoxiCfg",
                            "{{id = 301, module = \"BagMod\", node = \"tab2\"}, "
                            "{id = 302, module = \"BagMod\", node = \"tab3\"}}"));
  engine::playClick = [](int) { dispatchEvent(EventName::CLICKED{}); };
  receive(PlayerLoginRes{.guideId = -1});
  open(MainMod{});
  open(BagMod{});
  // Each round starts the guide anew at step 1. A finger that slides 40 to the side is no tap for
  // the button, so the guide stays. One that slides 20 still is, and the guide goes on to step 2.
  for (const auto& [way, step] : {std::pair{40.f, 1}, {20.f, 2}}) {
    dispatchEvent(EventName::ADD_GUIDE{3});
    play(0.5);
    const auto* spot = stage.root().find("guideSpot");
    ASSERT_TRUE(spot);
    const auto middle = spot->toScreen({spot->size().width / 2, spot->size().height / 2});
    drag({middle, middle + engine::Point{way, 0}});
    play(0.5);
    EXPECT_EQ(guides.getCurIndex(), step);
  }
  // The hook is global and would go on sending events during later tests.
  engine::playClick = [](int) {};
}

TEST_F(GuideTest, ResumesWhereTheInterruptedStepSays) {
  ASSERT_TRUE(replaceConfig(
      "YinDaozongCfg",
      "{{id = 1, operate_ids = {301}}, {id = 3, operate_ids = {301, 302, 303, 304}}}"));
  ASSERT_TRUE(
      replaceConfig("YinDaoxiCfg",
                    "{{id = 301}, {id = 302, diaoxian = 1}, "
                    "{id = 303, diaoxian = 1, diaoxian2 = 101003}, {id = 304, diaoxian2 = 751}}"));
  const struct {
    // Step 1 names nothing and starts guide 3 over. Step 2 leads to guide 1 by diaoxian, and at
    // step 3 diaoxian2 takes precedence and gives 101003. Step 4 shows that not every diaoxian2 is
    // followed, as 751 leaves guide 3. Steps 5 and 99 lie past the end and give -1, while guide
    // 77, which isn't in the table, stays as it is.
    std::int32_t guide, step, resumed;
  } cases[] = {{3, 1, 3},  {3, 2, 1},   {3, 3, 101003}, {3, 4, 3},
               {3, 5, -1}, {3, 99, -1}, {77, 1, 77}};
  for (const auto& [guide, step, resumed] : cases) {
    receive(PlayerLoginRes{.guideId = guide, .guideIndex = step});
    guides.checkDiaoXian();
    EXPECT_EQ(guides.getCurGuideId(), resumed) << guide << '/' << step;
    EXPECT_EQ(guides.getCurIndex(), 1);
  }
}

TEST_F(GuideTest, EachStepBelongsToAWindowThatExists) {
  // A step may leave its module empty. Any other name must be known, or its guide would wait for a
  // window that can't open.
  for (const auto& step : config<YinDaoxiCfg>())
    EXPECT_TRUE(step.module.empty() || moduleTable().contains(step.module)) << step.id;
}

TEST_F(GuideTest, TheFullMaskDoesNotNestAndAShowCancelsADelayedHide) {
  auto& mask = the<FullMaskManager>();
  const auto isMasked = [this] { return stage.root().find("layerColorBg") != nullptr; };
  // One hide undoes both shows, whatever their names, so the mask is a single switch and not a
  // count.
  mask.showMask("a"), mask.showMask("b"), mask.hideMask("a");
  EXPECT_FALSE(isMasked());
  mask.showMask("a"), mask.hideMask("a", 0.1), mask.showMask("b");
  play(1);
  EXPECT_TRUE(isMasked());
  // The hide after one second takes effect although a later one is asked for after five, so the
  // second call doesn't put off the first.
  mask.hideMask("a", 1), mask.hideMask("b", 5);
  play(1.2);
  EXPECT_FALSE(isMasked());
}

}  // namespace
}  // namespace kite
