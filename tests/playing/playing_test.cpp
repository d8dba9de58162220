/*
 * Logs in a player, raises the level to 70 and the buildings to 50 by cheat requests, and then
 * uses the game through its visible buttons. The tests over items and buildings judge an action by
 * its traces: the windows open before and after, the tips on the screen, the bag and the role.
 * They go back to the bare base between rounds, so that a leftover window or tip is not taken for
 * the next answer.
 */
#include <gtest/gtest.h>

#include "engine/window.h"
#include "kite/event/armory/armory.h"
#include "kite/event/bag/bag.h"
#include "kite/event/build/build.h"
#include "kite/kit/text/time_text.h"
#include "kite/manager/armory/armory_manager.h"
#include "kite/manager/bag/bag_manager.h"
#include "kite/manager/build/build_manager.h"
#include "kite/manager/commander/commander_manager.h"
#include "kite/manager/role/role_manager.h"
#include "kite/message/service/cheat.h"
#include "kite/rule/bag/item.h"
#include "road.h"

// Walks the items and the buildings of the tables, with a whole client against the local server.
namespace kite {
namespace {

constexpr auto notOpen = "Not available yet.";
constexpr auto noWar = "The battle is not being fought right now.";
constexpr auto noEvent = "This event has ended.";

struct Playing : testing::Test, Road {
  Playing() {
    the<LoginManager>().login("anna");
    // A constructor cannot hold a fatal assertion, so a failed login is recorded and the cheats
    // below still run.
    EXPECT_TRUE(until([&] { return inGame(); }));
    cheat("setLevel", 70);
    for (const auto& place : config<JianZhuCfg>())
      if (place.type != EmptyLot) cheat("setBuildLevel", place.id, 50);
    leave();
  }
  void cheat(const std::string& command, std::int64_t first, std::int64_t second = 0) {
    // An unused second number is sent as 0. The wait lets the answer arrive before the caller
    // reads the new state.
    request(CheatReq{command + " " + std::to_string(first) + " " + std::to_string(second)});
    play(0.2);
  }
  // Back to the base, where no tip floats anymore.
  void leave() {
    the<ModuleManager>().closeAllModuleOnLayers({FRAME_LAYER, ALERT_LAYER});
    play(3);
  }
  void press(std::string_view name) {
    auto* button = stage.root().find(name);
    ASSERT_TRUE(button) << name;
    tap(button->toScreen({button->size().width / 2, button->size().height / 2}));
    play(0.6);
  }
  static std::set<std::string> windows() {
    std::set<std::string> names;
    for (const auto& [name, row] : moduleTable())
      if (the<ModuleManager>().isOpen(name)) names.emplace(name);
    return names;
  }
  static bool hasOpenedSince(const std::set<std::string>& before) {
    // Looks for names that are open now and were not before, so windows that close do not count.
    // The algorithm needs sorted ranges, which sets are.
    return !std::ranges::includes(before, windows());
  }
  static BagManager::Items items() { return the<BagManager>().getBaseBagItemsBySort(BagTab::All); }
};

TEST_F(Playing, AStillBagIsNotPaintedAgain) {
  std::string error;
  const auto window = engine::Window::open({.headless = true, .width = 160, .height = 284}, error);
  open(BagMod{});
  play(1);
  window->draw(stage);
  // These 45 frames are 1.5 seconds. The drawing before the loop has painted the bag, so another
  // one would mean that something on the screen still changes.
  for (int frame = 0; frame < 45; ++frame) {
    pass(1.0 / 30);
    ASSERT_FALSE(window->draw(stage)) << frame;
  }
}

TEST_F(Playing, TipsEndWithTheLogin) {
  the<TipsWordManager>().showWord("For Anna only", 60);
  ASSERT_TRUE(showing("For Anna only"));
  the<LoginManager>().backToLogin(true);
  play(0.2);
  EXPECT_FALSE(showing("For Anna only"));
}

TEST_F(Playing, EveryItemDoesSomethingOrSaysWhyNot) {
  cheat("corps", 1);  // some items are for members
  for (const auto& item : config<DaoJbiaoCfg>()) {
    if (item.type == 0 || item.bag_type != 1) continue;  // it never lies in the base bag
    SCOPED_TRACE(item.name);
    // With the bag emptied, the item added next is the one that the use button acts on, and
    // whatever lies there afterwards came from it.
    for (const auto& other : items()) cheat("delItem", other.itemId, other.count);
    cheat("addItem", item.id, 1);
    leave();
    open(BagMod{});
    play(0.6);

    const Role was = role();
    const auto before = windows();
    press("use");
    const bool isForOthers =
        item.itemType == ITEM_TYPE_RED_PACKET || item.itemType == ITEM_TYPE_RED_PACKET_TO_SEND;
    if (item.use >= 2 || isForOthers) {
      EXPECT_TRUE(hasOpenedSince(before));
      continue;
    }
    // The 70 is the level set in the constructor; the two have to change together.
    const auto choices = boxChoices(item, 70, 1).choices;
    if (!choices.empty())
      press(choices.front().name);
    else if (showing("Confirm"))
      tap("Confirm");
    play(0.6);
    if (showing(notOpen) || showing(noWar) || showing(noEvent)) continue;
    EXPECT_EQ(the<BagManager>().getBaseItemAmount(item.id), 0);
    const bool isBoosted =
        the<CommanderManager>().buffs.getSkillBuffInfo(item.specialType) != nullptr;
    EXPECT_TRUE(!items().empty() || !sameFields(was, role()) || isBoosted) << "it brought nothing";
  }
}

TEST_F(Playing, EveryBuildingLeadsToItsWorkOrSaysThatItIsNotOpen) {
  constexpr std::int32_t details = 30;
  for (const auto& place : config<JianZhuCfg>()) {
    if (place.type == EmptyLot) continue;
    SCOPED_TRACE(place.id);
    bool works = false;
    for (const auto& button : place.operate) {  // the details come last
      if (BuildManager::getBuildingOperateCfg(button.id)->openId.empty()) continue;
      leave();
      the<BuildManager>().jumpToBuilding(place.id);
      play(1);
      const auto before = windows();
      press(std::to_string(button.id));
      // Exactly one of the two must happen: a window opens or the tip appears. Both or neither
      // fails.
      EXPECT_NE(hasOpenedSince(before), showing(notOpen) != nullptr) << button.id;
      works |= button.id != details && hasOpenedSince(before);
    }
    // The details button came last, so its window is still open here. It must carry the notice
    // exactly when no other button opened anything.
    EXPECT_TRUE(isOpen<BuildMod>());
    EXPECT_NE(works, showing("This building's services are not available yet.") != nullptr);
  }
}

TEST_F(Playing, AnOrderTakesTheShorterTimeThatItsButtonTells) {
  // 5 / 1.5 is 3.33, rounded up to 4 for a single unit. The amount is 83 by whole division, so the
  // order takes 332 seconds; rounding only the total would give 277.
  constexpr std::int64_t each = 4;  // 5 seconds, in a factory that is half as fast again
  open(ArmoryMod{.page = 1});
  play(1);
  const auto amount = 200000 / 2400;
  EXPECT_TRUE(showing("Produce\n " + formatTime(amount * each)));
  press("produce");
  EXPECT_EQ(the<ArmoryManager>().getProduceUnitsByBuildId(102).at(0).ttlTime, amount * each);
}

}  // namespace
}  // namespace kite
