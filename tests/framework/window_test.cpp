/*
 * Opens windows in a test Client, taps them by their text or by position, and checks what they
 * build, refresh and show. A ModuleRow constant ties each window to a data struct, and opening a
 * value of that struct opens the window with it. Pages and tabs write to the global story, which
 * told() returns and empties, so each check sees only what happened since the last. Further tests
 * cover popups, layers and entrance effects.
 */
#include <gtest/gtest.h>

#include "client.h"
#include "engine/sprite.h"
#include "kite/data/layout.h"
#include "kite/event/event_name.h"
#include "kite/kit/screen/layer_manager.h"
#include "kite/kit/screen/module_manager.h"
#include "kite/kit/screen/popup.h"
#include "kite/kit/screen/ui_manager.h"
#include "kite/module/data_window.h"
#include "stand_in.h"

namespace kite {
namespace {

std::string story;

struct TabsMod {
  int index = 1;
};
struct HintMod {};

// Writes its life into story: "2+ " when made, "2 " when refreshed, "2- " when destroyed. Thus
// "ask 2+ 2 " means the tab's chosen handler ran first, then its page was made and refreshed.
struct Page : BasePage {
  explicit Page(std::string id) : name(std::move(id)) { story += name + "+ "; }
  ~Page() override { story += name + "- "; }
  engine::NodeRef initUI() override { return engine::make<engine::Label>("page " + name); }
  void doRefresh() override { story += name + " "; }
  std::string name;
};

bool gateOpen = false;

struct TabsModule : TabUIModule {
  std::vector<Tab> getTabs() override {
    const auto page = [](std::string name) {
      // The factory is called after page() has returned, so it holds its own copy of the name.
      return [name] { return std::make_unique<Page>(name); };
    };
    return {
        {.label = "one", .page = page("1"), .badge = [] { return 3; }},
        {.label = "two", .page = page("2"), .chosen = [] { story += "ask "; }, .again = Again::Run},
        {.label = "gated", .page = page("3"), .gate = [] { return gateOpen; }}};
  }
  // Tabs count from 1. A number beyond the last, such as 99, ends up at the first tab.
  int firstTab() const override { return loadData<TabsMod>().index; }
};
// The aliveTime lets a closed window keep its pages for a while, so the reopening in the tabs test
// refreshes page 1 without making it again.
const ModuleRow<TabsModule, TabsMod> tabsRow{{.aliveTime = 1000}};

struct HintModule : DialogModule {
  HintModule() { setTitle("Hint"); }
  engine::NodeRef initUI() override { return engine::make<engine::Label>("text"); }
};
const ModuleRow<HintModule, HintMod> hintRow;

struct StripMod {};
struct StripModule : UIModule {
  engine::NodeRef initUI() override {
    getRoot().setName("strip");
    // The order outranks the sequence of opening: a window opened later without one goes below.
    getRoot().setOrder(10);
    return {};
  }
};
const ModuleRow<StripModule, StripMod> stripRow;

struct Friend {
  std::string name;
};
struct PalsMod {
  int index = 1;
};
struct FriendsNotify {};

struct PalsManager : BaseManager {
  std::vector<Friend> friends;
  const std::vector<Friend>& getFriendsInfo() const { return friends; }
};
// A whole window described as data. The first tab reads its rows from PalsManager through a member
// function and shows "nobody" when there are none; the second makes its own rows. A FriendsNotify
// makes the lists read their rows again.
const auto friendsRow = dataWindow<PalsMod>(
    {.title = "Friends",
     .header = [] { return engine::make<engine::Label>("above"); },
     .tabs = {{"own", listPage(
                          &PalsManager::getFriendsInfo,
                          [](const Friend& one) { return engine::make<engine::Label>(one.name); },
                          "nobody")},
              {"all",
               listPage([] { return std::vector{Friend{"everybody"}}; },
                        [](const Friend& one) { return engine::make<engine::Label>(one.name); })}},
     .refreshOn = messages<FriendsNotify>()});

struct LaterMod {
  std::int64_t player = 0;
  std::vector<Friend> friends;
};
// StandIn shows the data it was opened with as text, field by field, nested lists included.
const ModuleRow<StandIn<LaterMod>, LaterMod> later;

struct WindowTest : testing::Test, Client {
  WindowTest() {
    // The string outlives a test, so text left over from the one before would end up in the first
    // told().
    story.clear();
    gateOpen = false;
  }
  std::string told() {
    pass();
    return std::exchange(story, {});
  }
};

TEST_F(WindowTest, TabsMakeTheirPagesWhenChosenAndRefreshThemWheneverShown) {
  open(TabsMod{.index = 2});
  EXPECT_EQ(told(), "ask 2+ 2 ");
  tap("one");
  EXPECT_EQ(told(), "1+ 1 ");
  // The tab is chosen already and has no Again::Run, so nothing happens. Tab "two" has it, and
  // there a second tap asks and refreshes again.
  tap("one");
  EXPECT_EQ(told(), "");
  tap("two");
  tap("two");
  EXPECT_EQ(told(), "ask 2 ask 2 ");
  // While the gate says no, the page isn't even made. The gate is asked at each tap, so the same
  // tab works once gateOpen is true.
  tap("gated");
  EXPECT_EQ(told(), "");
  gateOpen = true;
  tap("gated");
  EXPECT_EQ(told(), "3+ 3 ");
  closeModule<TabsMod>();
  open(TabsMod{.index = 99});
  EXPECT_EQ(told(), "1 ");
}

TEST_F(WindowTest, AWindowKeepsItsOrderAboveThoseThatOpenLater) {
  open(StripMod{});
  open(TabsMod{});
  // The last child of a layer is on top, so the strip stays there although the tabs opened after
  // it.
  EXPECT_EQ(the<LayerManager>().getLayer(FRAME_LAYER)->children().back()->name(), "strip");
}

TEST_F(WindowTest, ATabShowsTheCountThatWasToldBeforeItsWindowOpened) {
  using EventName::TAB_MODULE_SET_UNREAD;
  // Counts are kept by module name and tab number, even with no such window open. The 8 for
  // another module must not reach this one.
  dispatchEvent(TAB_MODULE_SET_UNREAD{"TabsMod", 2, 7});
  dispatchEvent(TAB_MODULE_SET_UNREAD{"OtherMod", 2, 8});
  open(TabsMod{});
  pass();
  // Finding the tab by its badge is the check itself: the text "7" has to be on screen to be
  // tapped.
  tap("7");
  dispatchEvent(TAB_MODULE_SET_UNREAD{"TabsMod", 2, 9});
  pass();
  tap("9");
}

TEST_F(WindowTest, AWindowOfListsIsOnlyData) {
  auto& manager = game.add<PalsManager>();
  open(PalsMod{});
  for (auto text : {"Friends", "above", "own", "nobody"}) EXPECT_TRUE(showing(text)) << text;
  manager.friends = {{"Ada"}, {"Bo"}};
  // The list reads the manager's friends again on this message, and the text for an empty list
  // goes away.
  receive(FriendsNotify{});
  EXPECT_TRUE(showing("Bo"));
  EXPECT_FALSE(showing("nobody"));
  tap("all");
  EXPECT_TRUE(showing("everybody"));
  open(LaterMod{7, {{"Ada"}}});
  EXPECT_TRUE(showing("LaterMod{player=7, friends=[Friend{name=\"Ada\"}]}"));
}

TEST_F(WindowTest, TheWorldShowsWhenNoFullWindowIsLeft) {
  const auto& scene = *the<LayerManager>().getLayer(SCENE_LAYER);
  open(TabsMod{});
  open(HintMod{});
  // The full window hides the scene, and the dialog on top of it doesn't bring it back. Only once
  // the windows are gone is the scene drawn again.
  EXPECT_FALSE(scene.visible());
  the<ModuleManager>().disposeAllModules();
  EXPECT_TRUE(scene.visible());
}

TEST_F(WindowTest, APopupEndsInManyWays) {
  auto owner = std::make_unique<engine::Owner>();
  const auto show = [&](Close close) {
    popup(*owner, "chooser", engine::make<engine::Fill>(engine::Size{200, 100}, engine::Color{}),
          close);
    play(0.3);
  };
  // Compares the list of popups with the nodes in the layer, so a popup that is closed in one but
  // left in the other fails. It also limits the layer to one popup.
  const auto isOpen = [&] {
    pass();
    const bool listed = the<Popups>().isOpen("chooser");
    EXPECT_EQ(the<LayerManager>().getLayer(ALERT_LAYER)->children().size(), listed ? 1u : 0u);
    return listed;
  };
  show(Close::OutsideTap);
  // Showing the same name again must not stack a second popup, which isOpen() would notice as an
  // extra child.
  show(Close::OutsideTap);
  // This tap lands on the popup itself and so doesn't close it. The tap at {10, 10} lies outside,
  // which closes an OutsideTap popup but not a ByButton one.
  tap({320, 568});
  EXPECT_TRUE(isOpen());
  tap({10, 10});
  EXPECT_FALSE(isOpen());
  show(Close::ByButton);
  tap({10, 10});
  EXPECT_TRUE(isOpen());
  closePopup("chooser");
  EXPECT_FALSE(isOpen());
  show(Close::ByButton);
  game.reinitAll();
  EXPECT_FALSE(isOpen());
  show(Close::ByButton);
  // A popup ends with its owner, whatever its way of closing.
  owner = nullptr;
  EXPECT_FALSE(isOpen());
}

TEST(Entrances, EndInPlaceEvenWhenTheyAreStartedAgainHalfway) {
  using namespace engine;
  Client client;
  auto list = column({.gap = 10}, {make<Node>(Size{50, 50}), make<Node>(Size{50, 50})});
  the<LayerManager>().getLayer(FRAME_LAYER)->add(list);
  // The home places are read after this pass, when the column has laid out its children.
  client.pass();
  const auto& first = *list->children()[0];
  const auto& second = *list->children()[1];
  const auto places = [&] {
    return std::array{list->position(), first.position(), second.position()};
  };
  const auto home = places();
  // The second round starts while the first is still moving. An entrance that took the current
  // place for its goal would leave the nodes off their home, so both rounds must start from the
  // same offsets.
  for (int start = 0; start < 2; ++start) {
    showEffect(*list, OpenEffect::FromLeft);
    showObjListAction(list->children(), {.delayTime = 0.1, .hdirection = Entrance::Left});
    EXPECT_EQ(list->position().x, home[0].x - 320);
    client.play(0.15);
    EXPECT_LT(first.position().x, home[1].x + 60);
    // After 0.15 seconds the first child is on its way, while the second still waits for its turn,
    // 60 to the right and fully transparent.
    EXPECT_EQ(std::pair(second.position().x, second.opacity()), std::pair(home[2].x + 60, 0));
  }
  openEffect(*the<LayerManager>().getLayer(ALERT_LAYER));
  client.play(0.6);
  EXPECT_EQ(places(), home);
  EXPECT_EQ(second.opacity(), 255);
  // The effect's own node must have removed itself by now.
  EXPECT_FALSE(client.stage.root().find("openEffect"));
}

}  // namespace
}  // namespace kite
