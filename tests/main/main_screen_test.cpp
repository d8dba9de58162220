/*
 * Checks the main screen: its bar of icons with their badges, the notices, the task and queue
 * lines, the way to the map, and the rewards that wait. The fixture fills the managers, opens the
 * main screen and the world, and lets half a second pass. A test then changes a manager or
 * delivers a message and reads the result from the manager itself or from the texts visible on the
 * stage. Icons are found by the module they open, not by their label.
 */
#include <gtest/gtest.h>

#include "client.h"
#include "kite/event/event_name.h"
#include "kite/event/main/main.h"
#include "kite/kit/screen/module_manager.h"
#include "kite/kit/screen/ui_module.h"
#include "kite/manager/main/main_icons_manager.h"
#include "kite/manager/main/main_manager.h"
#include "kite/manager/main/notice_manager.h"
#include "kite/manager/world/scene_manager.h"
#include "look/widgets/badge.h"
#include "town.h"

namespace kite {
namespace {

struct MainScreenTest : testing::Test, Client {
  MainScreenTest() {
    // Comes before the main screen opens, so that the screen finds its icons from the start.
    fillMainScreen();
    open(MainMod{});
    open(World{});
    play(0.5);
  }
  // Goes depth first, a node's own text before those of its children, so an icon gives its label
  // and then its badge. A hidden node is left out with everything below it, and so a hidden badge
  // yields no text.
  std::vector<std::string> texts(engine::Node& below) {
    std::vector<std::string> found;
    if (!below.visible()) return found;
    if (auto text = below.text(); !text.empty()) found.push_back(text);
    for (const auto& child : below.children()) {
      for (auto& text : texts(*child)) found.push_back(std::move(text));
    }
    return found;
  }
  // The icon has to be on the stage, since find gives null for one that waits without a place.
  engine::Node& icon(std::string_view name) { return *stage.root().find(name); }
  void tapOn(engine::Node& node) {
    tap(node.toScreen({node.size().width / 2, node.size().height / 2}));
  }
};

TEST_F(MainScreenTest, IconsStandInTheirOrderAndOpenTheirWindows) {
  std::vector<std::string> names;
  for (const auto& icon : the<MainIconsManager>().getIcons(MainPlace::Bar)) {
    names.push_back(icon.name);
  }
  EXPECT_EQ(names,
            (std::vector<std::string>{"Campaign", "Officers", "Troops", "Bag", "Corps", "Mail"}));
  tapOn(icon("FakeTroopsMod"));
  EXPECT_TRUE(the<ModuleManager>().isOpen("FakeTroopsMod"));
}

TEST_F(MainScreenTest, ANoticeIsNewAgainOnceItHasChanged) {
  auto& notices = the<NoticeManager>();
  receive(NoticeInfoRsp{{{.name = "war", .id = 1}, {.name = "sale", .id = 1}}});
  EXPECT_EQ(notices.getTotalNew(), 2);
  notices.setNoticeRead("war", 1);
  EXPECT_EQ(notices.getTotalNew(), 1);
  // Having been read belongs to a notice's id, not to its name alone: "war" was read as 1 and is
  // new again as 2. "sale" was never read, so the total goes from 2 to 1 and back to 2.
  receive(NoticeInfoNotify{{{.name = "war", .id = 2}, {.name = "sale", .id = 1}}});
  EXPECT_EQ(notices.getTotalNew(), 2);
}

TEST_F(MainScreenTest, BadgesFollowTabsAndCounts) {
  using EventName::TAB_MODULE_SET_UNREAD;
  using Texts = std::vector<std::string>;
  dispatchEvent(TAB_MODULE_SET_UNREAD{"FakeTroopsMod", 1, 2});
  dispatchEvent(TAB_MODULE_SET_UNREAD{"FakeTroopsMod", 2, 3});
  EXPECT_EQ(texts(icon("FakeTroopsMod")), (Texts{"Troops", "5"}));
  // The counts of the tabs are added up, 2 + 3 = 5 above. Here the sum of both would not fit an
  // int, and the badge must still say "99+".
  for (int tab : {1, 2}) dispatchEvent(TAB_MODULE_SET_UNREAD{"FakeTroopsMod", tab, INT_MAX});
  EXPECT_EQ(texts(icon("FakeTroopsMod")), (Texts{"Troops", "99+"}));
  int books = 4;
  the<MainIconsManager>().addIcon({.name = "Depot",
                                   .icon = "warehouse",
                                   .badge = [&] { return books; },
                                   .moduleName = "FakeDepotMod"});
  EXPECT_EQ(texts(icon("FakeDepotMod")), (Texts{"Depot", "4"}));
  // No event announces this change. The badge function is asked again as time passes, so the new
  // count shows within 1.1 seconds, and a count of zero removes the badge.
  books = 0;
  play(1.1);
  EXPECT_EQ(texts(icon("FakeDepotMod")), (Texts{"Depot"}));
}

TEST_F(MainScreenTest, IconsWithoutRoomWaitBehindTheLastPlace) {
  // Order 7 puts it behind the six icons that already fill the bar, so it gets no node until the
  // last place is tapped.
  the<MainIconsManager>().addIcon(
      {.name = "Depot", .icon = "warehouse", .order = 7, .moduleName = "FakeDepotMod"});
  pass();
  EXPECT_EQ(stage.root().find("FakeDepotMod"), nullptr);
  tap({598, 60});
  play(0.3);
  tapOn(icon("FakeDepotMod"));
  EXPECT_TRUE(the<ModuleManager>().isOpen("FakeDepotMod"));
  // With the seventh icon gone the rest fit again, and the last place shows "Mail" itself.
  the<MainIconsManager>().cleanIcon("FakeDepotMod");
  play(0.3);
  EXPECT_EQ(texts(icon("FakeMailMod")).front(), "Mail");
}

TEST_F(MainScreenTest, ShowsWhatOtherFeaturesTellIt) {
  int went = 0;
  auto& main = the<MainManager>();
  // 3662 seconds are 01:01:02. After the 0.1 seconds played below, 3661.9 are left and are shown
  // rounded down as 01:01:01.
  main.showQueues(1, {{.icon = "hammer-drop", .leftTime = {3662}, .totalTime = 4000}});
  main.showTask(MainTask{
      .text = "Raise #f7dc92it", .done = 1, .total = 2, .button = "GO", .tapped = [&] { ++went; }});
  dispatchEvent(EventName::SHOW_TASK_TIP_ALERT{"Over there"});
  play(0.1);
  auto shown = texts(stage.root());
  for (const auto* text : {"01:01:01", "Raise it", "1/2", "Over there"}) {
    EXPECT_EQ(std::count(shown.begin(), shown.end(), text), 1) << text;
  }
  tap({570, 177});
  EXPECT_EQ(went, 1);
  main.showTask({});
  // The empty task clears its line, whereas the tip has to vanish by itself within this time.
  play(9);
  shown = texts(stage.root());
  for (const auto* text : {"Raise it", "Over there"}) {
    EXPECT_EQ(std::count(shown.begin(), shown.end(), text), 0) << text;
  }
}

TEST_F(MainScreenTest, LeadsToTheMapAndBack) {
  auto& scenes = the<SceneManager>();
  for (const int id : {WORLD_SCENE, BASE_SCENE}) {
    // The same button leads both ways: the first tap goes to the world and the second back to the
    // base.
    tap({70, 80});
    play(0.2);
    EXPECT_EQ(scenes.getSceneId(), id);
  }
  dispatchEvent(EventName::MAIN_SHOW_OR_HIDE_ALL{false});
  play(0.3);
  // The button is hidden by now, so a tap where it stood must leave the scene alone.
  tap({70, 80});
  EXPECT_EQ(scenes.getSceneId(), BASE_SCENE);
}

TEST_F(MainScreenTest, KeepsRewardsThatWait) {
  auto& main = the<MainManager>();
  const auto rewards = [&] { return main.getRewardsObj(); };
  receive(RewardReminderInfoRsp{{{5, 0}, {6, 0}}});
  // A notice with state 1 removes a reward and one with state 0 adds it: 7 was never there and
  // stays out, 8 comes in and 6 goes, which leaves 5 and 8.
  receive(RewardReminderDrawNotify{7, 1});
  receive(RewardReminderDrawNotify{8, 0});
  receive(RewardReminderDrawNotify{6, 1});
  EXPECT_EQ(rewards(), (std::map<std::int32_t, std::int32_t>{{5, 0}, {8, 0}}));
  receive(RewardReminderDrawRsp{8});
  // A full list replaces what was known instead of adding to it, so 5 is gone too.
  receive(RewardReminderInfoRsp{{{9, 2}}});
  EXPECT_EQ(rewards(), (std::map<std::int32_t, std::int32_t>{{9, 2}}));
  receive(ModuleRewardsAddNotify{{{3, 12}}});
  EXPECT_EQ(main.getModOpTips(3), 12);
  EXPECT_EQ(main.getModOpTips(4), 0);
}

}  // namespace
}  // namespace kite
