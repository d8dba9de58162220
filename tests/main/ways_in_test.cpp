/*
 * Plays the program as three players of rising level and checks that dots outside and dots inside
 * agree. waysIn() gathers the ways into windows that this player has, each with a function that
 * counts what waits there. The test reads that count, opens the window, collects the dots with
 * dotsIn() and goes home before the next way. The scripts go through the tour's guide, and
 * developer commands set up levels, buildings and deeds.
 */
#include <gtest/gtest.h>

#include "app/program.h"
#include "app/tour.h"
#include "engine/temporary_folder.h"
#include "kite/config/build/build.h"
#include "kite/kit/screen/badges.h"
#include "kite/kit/screen/layer_manager.h"
#include "kite/kit/screen/module_manager.h"
#include "kite/kit/text/lang.h"
#include "kite/manager/build/build_manager.h"
#include "kite/manager/build/building_news.h"
#include "kite/manager/main/main_icons_manager.h"
#include "kite/module/corps_module/corps_entry.h"
#include "look/widgets/badge.h"
#include "touchable.h"

namespace kite {
namespace {

using namespace engine;

// Opens each window behind a main icon, a corps tile or a building's ring, and compares its dots
// with that of the way in.
struct WayIn {
  // The name only tells a failed way from the others in the trace; window and tab decide what is
  // opened.
  std::string name, window;
  int tab = 0;
  std::function<int()> waits;
};

// The result depends on the current player: tiles may be hidden and buildings unbuilt. It has to
// be asked for again after the level or the corps has changed.
std::vector<WayIn> waysIn() {
  std::vector<WayIn> ways;
  for (const char* window : {"CommanderMod", "VipMod", "MapOperationsMod"})
    ways.push_back({"portrait, VIP tag or World", window, 0,
                    [window] { return the<Badges>().waitingIn(window); }});
  const auto& icons = the<MainIconsManager>();
  for (const auto place : {MainPlace::Bar, MainPlace::Side})
    for (const auto& icon : icons.getIcons(place))
      if (!icon.moduleName.starts_with("Fake"))  // those of the other tests show nothing
        ways.push_back({"icon " + getLang(icon.name), icon.moduleName, 0,
                        [icon] { return MainIconsManager::badgeOf(icon); }});
  for (const auto& tile : corpsTiles()) {
    if (tile.shown && !tile.shown()) continue;
    // Two tiles may lead to different tabs of a window, and share its dots.
    ways.push_back({"tile " + getLang(tile.name), tile.moduleName, tile.tab, [tile] {
                      // Adds up the counts of all tiles that lead to the same window, since the
                      // dots found inside can't be told apart by tile. A tile without a badge
                      // function falls back on the count kept for its window.
                      int waiting = 0;
                      for (const auto& other : corpsTiles())
                        if (other.moduleName == tile.moduleName)
                          waiting += other.badge ? other.badge()
                                                 : the<Badges>().waitingIn(tile.moduleName);
                      return waiting;
                    }});
  }
  for (const auto& building : config<JianZhuCfg>()) {
    // A building that doesn't stand yet has no ring to tap.
    if (!the<BuildManager>().isBuilt(building.id)) continue;
    for (const auto& button : building.operate)
      if (const auto window = windowBehind(button.id); !window.empty())
        ways.push_back({"ring of building " + std::to_string(building.id), std::string(window), 0,
                        [id = button.id] { return int(waitsBehind(id)); }});
  }
  return ways;
}

std::string textIn(const Node& node) {
  std::string all = node.text();
  // Stops descending once 40 characters are gathered. The text may still end up longer, so
  // dotsIn() cuts it to 40.
  for (const auto& child : node.children())
    if (all.size() < 40) all += ' ' + textIn(*child);
  return all;
}

// The dots and numbers in the open windows, each with the text beside it. "NEW" only says that
// something has been unlocked.
std::vector<std::string> dotsIn(const Node& node) {
  // Hidden branches are skipped whole. A badge is reported with the text of its parent, because
  // its own text is at most a number.
  std::vector<std::string> found;
  for (const auto& child : node.children()) {
    if (!child->visible()) continue;
    if (!dynamic_cast<const look::Badge*>(child.get()))
      std::ranges::move(dotsIn(*child), std::back_inserter(found));
    else if (textIn(*child).find(getLang("kit_new")) == std::string::npos)
      found.push_back(textIn(node).substr(0, 40));
  }
  return found;
}

TEST(WaysIn, HaveADotIfAndOnlyIfSomethingWaitsBehindThem) {
  TemporaryFolder folder;
  app::Program program{{.settings = {.writable = folder.path}, .headless = true, .tour = "waits"}};
  ASSERT_EQ(program.start(), "");
  const auto guide = program.guide();
  std::string error;
  const auto play = [&](const std::string& steps) {
    EXPECT_TRUE(guide->play(steps, error)) << error.substr(0, 600);
  };
  const auto goHome = [&] {
    the<ModuleManager>().closeAllModuleOnLayers({FRAME_LAYER, ALERT_LAYER});
    play("wait 0.3");
  };
  play(R"(wait START
tap Account name
type falcon
tap START
tap TAKE COMMAND
wait Command Center
cheat populate
wait 2)");
  // Something to claim of each kind, for a newcomer, a player without a corps, and an officer.
  const struct {
    std::string level, buildings, corps;
  } players[] = {{"12", "6", ""}, {"30", "20", ""}, {"60", "50", "cheat corps 3 9\nwait 2"}};
  for (const auto& [level, buildings, corps] : players) {
    play("cheat setLevel " + level + "\nwait 2");
    goHome();
    // Played without an expectation, so a building that refuses this level doesn't fail the test.
    for (const auto& building : config<JianZhuCfg>())
      guide->play("cheat setBuildLevel " + std::to_string(building.id) + " " + buildings, error);
    play(corps);
    goHome();
    play(
        "cheat deed BattleWon 300\ncheat deed MonsterBeaten 300\ncheat deed UnitsProduced 9000\n"
        "cheat deed CorpsDonated 50\nwait 2");
    goHome();
    for (const auto& way : waysIn()) {
      SCOPED_TRACE("level " + level + ", " + way.name + ", " + way.window);
      // Counted before the window opens, so that nothing the visit changes can alter it.
      const int outside = way.waits();
      // Tab 0 is opened without load values, as for ways that name no tab.
      way.tab == 0 ? the<ModuleManager>().open(way.window)
                   : the<ModuleManager>().open(way.window, LoadValues{{"index", way.tab}});
      play("wait 1");
      const auto windows = the<LayerManager>().getLayer(FRAME_LAYER);
      const auto inside = dotsIn(*windows);
      // The two checks are the two directions of the rule: a dot inside needs a count outside, and
      // a count outside needs something to do inside. With 0 outside, a single dot inside fails
      // the first.
      EXPECT_TRUE(outside > 0 || inside.empty()) << testing::PrintToString(inside);
      EXPECT_TRUE(outside == 0 || offersSomething(windows)) << outside;
      goHome();
    }
  }
}

}  // namespace
}  // namespace kite
