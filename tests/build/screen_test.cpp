/*
 * Plays through the windows of a base as a player would: the ring around a building, the list of
 * buildings, the switch between factories and the build window. A test prepares a Town, show()
 * opens the world and the window over it, and taps follow by caption or by point. What counts is
 * the request sent, the text on the screen and which windows remain open. Showing a window takes a
 * second and a half of play, which also runs off the timers of the buildings.
 */
#include "base_client.h"
#include "kite/event/main/main.h"
#include "kite/kit/screen/alert_manager.h"
#include "kite/manager/world/scene_manager.h"
#include "kite/manager/world/world_manager.h"
#include "kite/message/corps/corps.h"
#include "kite/module/armory_module/armory_change_ui.h"

namespace kite {
namespace {

template <class Mod>
void show(Town& town, Mod mod) {
  // The world opens first and gets time to settle, since the windows here belong to the buildings
  // in it.
  open(World{});
  town.play(1);
  open(mod, Reopen::Yes);
  town.play(0.5);
}

// Buttons with a time or a price below their caption.
engine::Node* captioned(engine::Node& node, const std::string& caption) {
  // The line break is part of the match, so a label with the caption alone is passed over.
  if (node.shown() && node.text().starts_with(caption + "\n")) return &node;
  for (const auto& child : node.children())
    if (auto* found = captioned(*child, caption)) return found;
  return nullptr;
}
void press(Town& town, const std::string& caption) {
  auto* label = captioned(town.stage.root(), caption);
  // A failed ASSERT leaves only this function; the test that called it goes on.
  ASSERT_TRUE(label) << caption;
  // Taps the middle of the label, converted to screen coordinates.
  town.tap(label->toScreen({label->size().width / 2, label->size().height / 2}));
}

TEST(Ring, ShowsWhatRaisingTheBuildingMeansNow) {
  const struct {
    BuildingRecord building;
    bool tasksDone;
    std::string button;
  } cases[] = {
      {factory(1), false, "Upgrade"},          {factory(1, 32), false, "Speed up"},
      {factory(1, 31), false, "Finish free"},  // a second and a half later
      {factory(80), false, "Upgrade"},         {factory(80), true, "Break through"},
      {factory(80, 0, Done), true, "Upgrade"}, {factory(100, 0, Done), true, "Max level"},
  };
  // The free finish begins at 30 seconds. After the second and a half in show(), 32 has come down
  // to 30.5 and 31 to 29.5, which is why the buttons differ.
  for (const auto& [building, tasksDone, button] : cases) {
    Town town({centre(80), building});
    if (tasksDone) town.complete(Chain::Buildings);
    show(town, BuildCircleMod{102});
    EXPECT_TRUE(town.showing(button)) << describe(building);
  }
}

TEST(Ring, StartsSmallAndShortStepsAndLeavesOthersToTheWindow) {
  // The order matters: everything up to StartsAndStays sends the request, and the check below
  // compares with <=.
  enum Outcome { Starts, StartsAndStays, Window, Tells };
  const BuildingRecord harbour{.id = 114, .type = Harbour, .lv = 4};
  const struct {
    std::int32_t centre;
    BuildingRecord building;
    NameInt64 attribute;
    Outcome outcome;
    std::string told = {};
  } cases[] = {
      {9, factory(6), {"vip", 0}, Starts},
      {9, factory(7), {"vip", 0}, Window},
      {9, factory(7), {"vip", 3}, StartsAndStays},
      {9, factory(1), {"jianZaoDL", 0}, Window},
      {1, factory(1), {"tie", 0}, Tells, "Upgrade the Command Center first"},
      {9,
       factory(1),
       {"tie", 0},
       Tells,
       "You still need 6,000 iron. Buy the rest for 6 gold and start?"},
      {9, harbour, {"tie", 0}, Window},
      {5, centre(5), {"tie", 0}, Window},  // gold would not raise the commander's level
      {1, centre(1), {"vip", 3}, Starts},
  };
  // Rows are best read in pairs. The step from level 7 opens the window at VIP 0 and starts at VIP
  // 3; the step from level 1 without iron names the Command Center first and the price in gold
  // only once the center is high enough.
  for (const auto& [lv, building, attribute, outcome, told] : cases) {
    SCOPED_TRACE(describe(building) + describe(attribute));
    Town town({centre(lv), building}, {attribute});
    show(town, BuildCircleMod{building.id});
    town.tap("Upgrade");
    EXPECT_EQ(town.sent<BuildUpgrateReq>().size(), outcome <= StartsAndStays);
    EXPECT_EQ(isOpen<BuildMod>(), outcome == Window);
    // For Tells only the message is checked. In the other cases the ring may remain only with
    // StartsAndStays, so it also has to give way to the window.
    EXPECT_TRUE(outcome == Tells ? town.showing(told) != nullptr
                                 : isOpen<BuildCircleMod>() == (outcome == StartsAndStays));
  }
}

TEST(Ring, StaysBehindTheOfferOfGoldAndThenOnlyForAShortStep) {
  for (const std::int64_t vip : {0, 3}) {
    Town town({centre(9), factory(6)}, {{"tie", 0}, {"vip", vip}});
    show(town, BuildCircleMod{factory(6).id});
    town.tap("Upgrade");
    town.play(0.5);
    // The question stands over the ring, which must not close before the player has answered.
    EXPECT_TRUE(isOpen<BuildCircleMod>());
    town.tap(getLang("alert_yes"));
    EXPECT_EQ(town.sent<BuildUpgrateReq>().size(), 1u);
    EXPECT_EQ(isOpen<BuildCircleMod>(), vip == 3);
  }
}

TEST(Ring, CompletesABreakthroughThoughItKeepsTheLastBuilderBusy) {
  // Town has one builder, and the running breakthrough occupies him. Completing it needs no
  // further builder, so it must not end in the offer to hire one.
  Town town({centre(80), factory(80, 0, Running)});
  show(town, BuildCircleMod{102});
  town.tap("Break through");
  EXPECT_EQ(town.sent<BuildTupoReq>().size(), 1);
  EXPECT_FALSE(isOpen<BuildCircleMod>());
}

TEST(Ring, ClosesWithAPressBesideItUnlessTheGuideLeadsThere) {
  for (const auto guide : {13, 14}) {
    Town town({centre(1), {.id = 209, .type = EmptyLot}}, {}, {.guideId = guide});
    show(town, BuildCircleMod{209});
    // A point away from the ring. The press closes it during guide 13 but not during guide 14.
    town.tap(engine::Point{320, 1130});
    EXPECT_EQ(isOpen<BuildCircleMod>(), guide == 14);
  }
}

TEST(Ring, EveryLinkLeadsToAWindowButThoseOfTheLab) {
  const Client client;
  constexpr int lab = 28;
  for (const auto& row : config<JianZhuOperateCfg>()) {
    // atoi gives 0 for an empty text or one without a leading number, and such a row counts as
    // having no link.
    const int module = std::atoi(row.openId.c_str());
    EXPECT_TRUE(module == 0 || module == lab || !the<ModuleManager>().nameOf(module).empty())
        << row.id;
  }
}

TEST(BuildingList, TellsAtTheLastLevelWhetherABreakthroughLeadsOn) {
  const std::pair<BuildingRecord, std::string> cases[] = {
      {factory(80), "build_tupo_locked"},
      {factory(80, 0, Running), "build_tupo_waits"},
      {factory(100, 0, Done), "common_full"},
  };
  // All three are at the end of their present levels: at 80 the breakthrough is still locked or
  // already waiting, and at 100 with it done nothing more follows.
  for (const auto& [building, text] : cases) {
    Town town({centre(20), building});
    show(town, QuickBuildMod{});
    town.tap(getLang("build_tab_base"));
    town.play(0.5);
    EXPECT_TRUE(town.showing(getLang(text))) << describe(building);
  }
}

TEST(FactorySwitcher, UnfoldsAndLeadsToTheFactoriesThatStand) {
  Town town({centre(9), factory(6)});
  // The switcher is a part of a window and not a window itself, so the test places it in a layer
  // and loads it by hand.
  ArmoryChangeUI switcher;
  switcher.setContainer(the<LayerManager>().getLayer(FRAME_LAYER), 0);
  switcher.load();
  town.tap(getLang("armory_switch"));
  // Only factory 102 stands, so the unfolded list must have no entry for 103.
  EXPECT_FALSE(town.stage.root().find("building103"));
  town.pass();
  press(town, getLang("common_armory1"));
  EXPECT_TRUE(the<ModuleManager>().isOpen("ArmoryMod"));
}

TEST(BuildWindow, ItsButtonLeadsToWhatIsMissing) {
  {
    // Iron and the level of the center are both missing. The center comes first, because gold
    // could not replace it; the button leads to its window, known by the need "Commander level".
    Town town({centre(1), factory(1)}, {{"tie", 0}});
    show(town, BuildMod{102});
    press(town, "Upgrade the Command Center first");
    EXPECT_TRUE(town.showing("Commander level"));
  }
  {
    // A center at level 2 is enough for this step, so only iron is missing and the button offers
    // to buy it. The last 1 in the request is useGold.
    Town town({centre(2), factory(1)}, {{"tie", 0}});
    show(town, BuildMod{.index = 102});
    press(town, "Buy and upgrade");
    town.tap("Confirm");
    EXPECT_EQ(describe(town.sent<BuildUpgrateReq>()),
              describe(std::vector{BuildUpgrateReq{102, 2, 1}}));
  }
  {
    Town town({centre(9)}, {{"dengJi", 9}, {"tie", 0}});
    show(town, BuildMod{ControlCentre});
    press(town, "Upgrade");
    EXPECT_FALSE(town.showing("Confirm")) << "gold does not buy the commander's level";
  }
  Town town({centre(80), factory(80)}, {{"tie", 0}});
  town.complete(Chain::Buildings);
  show(town, BuildMod{102});
  // The player has plenty of gold, yet no purchase may be offered, since one of the needs is not
  // for sale.
  press(town, "Break through");
  EXPECT_FALSE(town.showing("Confirm")) << "gold does not buy the alloy";
  EXPECT_TRUE(town.sent<BuildUpgrateReq>().empty());
}

TEST(BuildWindow, OffersHelpThenGoldAndInTheEndOnlyTheFreeFinish) {
  Town town({centre(9), factory(1, 40)}, {{"junTuanId", 7}, {"jianZaoDL", 2}});
  show(town, BuildMod{102});
  town.tap("Ask for help");
  EXPECT_EQ(town.sent<CorpsHelpReq>().size(), 1);
  town.pass();
  press(town, "Speed up");
  // Of the 40 seconds at most 10 lie beyond the 30 free ones. That is one minute begun, at 2 gold.
  EXPECT_TRUE(town.showing("Finish now for 2 gold?"));
  the<AlertManager>().clearAlertAll();
  // The new record has lost the mark of the help, but at 29 seconds neither help nor gold may be
  // offered again.
  town.receive(BuildUpgrateNotify{{factory(1, 29)}});  // which nobody has helped with
  // Each round checks first and then plays a second, so the button has to stay the same while the
  // timer runs down.
  for (int second = 0; second < 3; ++second, town.play(1)) EXPECT_TRUE(town.showing("Finish free"));
  town.tap("Finish free");
  EXPECT_EQ(town.sent<BuildAccUpgrateReq>().size(), 1);
}

TEST(BuildWindow, ClosesAfterTheStartExceptInTheFirstGuide) {
  // No guide runs at -1. The window stays open at step 20 and closes from step 21 on.
  for (const auto& [guide, stays] : {std::pair(-1, false), {20, true}, {21, false}}) {
    Town town({centre(9), factory(1)}, {}, {.guideId = guide});
    show(town, BuildMod{102});
    town.receive(BuildUpgrateRes{1, factory(1, 50)});
    EXPECT_EQ(isOpen<BuildMod>(), stays) << guide;
  }
}

TEST(BuildWindow, MovesCloseToItsBuildingAndBackAlsoByWayOfAnother) {
  Town town({centre(1), factory(1)});
  open(World{});
  town.play(1);
  // Leaves the base first, so that opening the window has to bring its scene back.
  the<WorldManager>().changeScene(WORLD_SCENE);
  auto& scenes = the<SceneManager>();
  // The second window opens while the first has already moved the view closer. The scale must stay
  // at 1.5 instead of growing again, and closing must return to 1, not to the scale the second one
  // found.
  for (const auto id : {102, 101}) {
    open(BuildMod{id}, Reopen::Yes);
    town.play(0.5);
    EXPECT_EQ(scenes.getSceneId(), BASE_SCENE);
    EXPECT_FLOAT_EQ(scenes.getScale(), 1.5);
  }
  town.tap(engine::Point{320, 1130});
  town.play(0.5);
  EXPECT_FALSE(isOpen<BuildMod>());
  EXPECT_FLOAT_EQ(scenes.getScale(), 1);
}

}  // namespace
}  // namespace kite
