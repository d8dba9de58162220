/*
 * Checks how ModuleManager opens, covers, keeps, refreshes and closes screens. Told, the base of
 * the test screens, appends to the global story when a screen is made, refreshed, unloaded or
 * destroyed, and told() ends the frame and hands that text out. The ModuleRow constants tie a Mod,
 * the data that a screen is opened with, to its screen class and options. A test opens and closes
 * screens, sends events or lets time pass and then compares the story, where "A+ A5" means that
 * alpha was made and refreshed with index 5.
 */
#include <gtest/gtest.h>

#include "client.h"
#include "kite/event/event_name.h"
#include "kite/kit/screen/base_page.h"
#include "kite/kit/screen/module_manager.h"
#include "kite/kit/screen/popup.h"
#include "kite/kit/screen/ui_manager.h"
#include "kite/kit/screen/ui_module.h"
#include "kite/message/role/role.h"

namespace kite {
namespace {

std::string story;  // what the screens of a test did

template <class Mod>
struct Told : UIModule {
  // The first letter of the Mod's type name marks the screen in the story, so the Mods of these
  // tests need different initials.
  std::string name{typeName<Mod>().substr(0, 1)};
  Told() { story += name + "+ "; }
  ~Told() override { story += name + "- "; }
  engine::NodeRef initUI() override {
    auto content = engine::make<engine::Node>(engine::Size{100, 100});
    content->listen({});
    return content;
  }
  void doRefresh() override { story += name + std::to_string(loadData<Mod>().index) + " "; }
  void doUnLoad(Reopen reopen) override {
    UIModule::doUnLoad(reopen);
    // "again" stands for a screen that gives way to a new one of its kind, "shut" for a plain
    // closing.
    story += reopen == Reopen::Yes ? "again " : "shut ";
  }
};

struct AlphaMod {
  int index = 1;
};
struct BetaMod {
  int index = 1;
};
struct CircleMod {
  int index = 1;
};
struct DelicateMod {  // closes itself while it opens
  int index = 1;
};
struct EverMod {
  int index = 1;
};
struct OuterMod {  // opens another while it opens
  int index = 1;
};
struct MainIconsMod {
  int index = 1;
};

struct DelicateModule : Told<DelicateMod> {
  void doLoad() override {
    Told::doLoad();
    close();
    // The rest of a load may go on using the root after close(), because the screen is freed
    // later, with the frame.
    getRoot().add(engine::make<engine::Node>());
  }
};
struct OuterModule : Told<OuterMod> {
  void doLoad() override {
    Told::doLoad();
    open(AlphaMod{});
  }
};

// Constructing a row is what makes its Mod known: the constant is not used again, yet the Mod can
// be opened afterwards, alpha also by the number 7.
const ModuleRow<Told<AlphaMod>, AlphaMod> alpha{{.number = 7}};
// A closed beta is kept for 1000 milliseconds, and opening it closes alpha.
const ModuleRow<Told<BetaMod>, BetaMod> beta{
    {.onLayer = ALERT_LAYER, .aliveTime = 1000, .closeWhenOpen = {"AlphaMod"}}};
// Opening circle closes ever, and the closing of ever asks for circle again. This must not run in
// a loop.
const ModuleRow<Told<CircleMod>, CircleMod> circle{
    {.closeWhenOpen = {"EverMod"}, .openWhenClose = {"EverMod"}}};
const ModuleRow<DelicateModule, DelicateMod> delicate;
// With an aliveTime of -1 a closed ever is not freed with the frame, so no "E-" is told in the
// circle test. exitClose = false makes the back key pass it over.
const ModuleRow<Told<EverMod>, EverMod> ever{
    {.aliveTime = -1, .openWhenClose = {"CircleMod"}, .exitClose = false}};
const ModuleRow<OuterModule, OuterMod> outer;
const ModuleRow<Told<MainIconsMod>, MainIconsMod> mainIcons{
    {.onLayer = MAIN_LAYER, .exitClose = false}};

struct ModuleTest : testing::Test, Client {
  ModuleManager& modules = the<ModuleManager>();
  // The story is global and outlives a test, so what the last one left has to go.
  ModuleTest() { story.clear(); }
  std::string told() {
    pass();  // what was closed is freed with the frame
    // Empties the story as it is read, so the next call tells what happened since this one.
    std::string text = std::exchange(story, {});
    if (!text.empty()) text.pop_back();
    return text;
  }
};

TEST_F(ModuleTest, AScreenOpensOnceAndIsMadeAnewAfterClosing) {
  open(AlphaMod{.index = 5});
  EXPECT_EQ(told(), "A+ A5");
  EXPECT_EQ(the<LayerManager>().getLayer(FRAME_LAYER)->children().size(), 1u);
  open(AlphaMod{.index = 6});
  EXPECT_EQ(told(), "");
  open(AlphaMod{.index = 6}, Reopen::Yes);
  // The new screen is made and loaded before the old one is freed, hence "A-" comes last.
  EXPECT_EQ(told(), "again A+ A6 A-");
  closeModule<AlphaMod>();
  EXPECT_EQ(told(), "shut A-");
  EXPECT_EQ(modules.getModuleState("AlphaMod"), std::nullopt);
  modules.open(7);
  modules.open(8);
  modules.open("NoSuchMod");
  EXPECT_EQ(told(), "A+ A1");
}

TEST_F(ModuleTest, AnOpenScreenThatOthersCoverComesToTheTop) {
  open(AlphaMod{});
  open(EverMod{});
  told();
  // Ever lies on top, so opening alpha again replaces it, with the new data. The next opening
  // finds alpha on top and does nothing, whatever its index.
  open(AlphaMod{.index = 2});
  EXPECT_EQ(told(), "again A+ A2 A-");
  open(AlphaMod{.index = 3});
  EXPECT_EQ(told(), "");
  engine::Owner asker;
  // A popup covers a screen just as another module does.
  popup(asker, "question", engine::make<engine::Node>(engine::Size{100, 100}));
  open(AlphaMod{.index = 4});
  EXPECT_EQ(told(), "again A+ A4 A-");
  open(AlphaMod{.index = 5});
  EXPECT_EQ(told(), "");
}

TEST_F(ModuleTest, AClosedScreenStaysForItsTime) {
  open(BetaMod{});
  closeModule<BetaMod>();
  play(0.9);
  open(BetaMod{});
  // Beta is reopened after 0.9 of its 1 second, so the same object is refreshed and there is no
  // second "B+". The reopening also ends the countdown: the 2 seconds that follow do not free it,
  // but 1.2 seconds after the next closing do.
  EXPECT_EQ(told(), "B+ B1 shut B1");
  play(2);
  closeModule<BetaMod>();
  play(1.2);
  EXPECT_EQ(told(), "shut B-");
}

TEST_F(ModuleTest, ANewDayShowsInWhatIsOpen) {
  open(AlphaMod{});
  open(BetaMod{});
  closeModule<AlphaMod>();
  told();
  receive(TimeTriggerNotify{0});
  receive(TimeTriggerNotify{7});
  play(5);
  // Both notices together bring a single refresh, and alpha, already closed and freed, tells
  // nothing.
  EXPECT_EQ(told(), "B1");
}

TEST_F(ModuleTest, ARefusedOpeningClosesNothing) {
  engine::Owner gate;
  the<EventManager>().addEventListener<EventName::MODULE_OPEN_CHECK>(
      gate, [](auto& check) { check.refused = check.moduleName == "BetaMod"; });
  open(AlphaMod{});
  // The check comes before closeWhenOpen takes effect, so a refused beta leaves alpha open. Once
  // the gate is silent, the same call closes alpha.
  open(BetaMod{});
  EXPECT_TRUE(isOpen<AlphaMod>());
  gate.silence();
  open(BetaMod{});
  EXPECT_FALSE(isOpen<AlphaMod>());
}

TEST_F(ModuleTest, ScreensMayOpenEachOtherInACircleAndCloseInTheirOwnLoad) {
  open(EverMod{});
  open(CircleMod{});
  EXPECT_EQ(told(), "E+ E1 shut C+ C1");
  open(DelicateMod{});
  EXPECT_EQ(told(), "D+ D1 shut D-");
  EXPECT_FALSE(isOpen<DelicateMod>());
}

TEST_F(ModuleTest, TheBackKeyClosesWhatCameLastAndMayClose) {
  const auto toPhone = [&] {
    return std::count_if(sdk.calls.begin(), sdk.calls.end(),
                         [](auto& call) { return call.name == "clickBackButton"; });
  };
  const auto back = [&] {
    modules.closeAllModule();
    return told();
  };
  open(AlphaMod{});
  back();
  EXPECT_EQ(toPhone(), 1);  // before the main screen the key is the phone's
  open(MainIconsMod{});
  modules.closeAllModuleOnLayers({FRAME_LAYER});

  struct ClosingPage : BasePage {
    using BasePage::BasePage;
    void hidePage() override {
      story += "page ";
      // Takes the page off the manager's list, so that the next back key goes on to alpha.
      the<ModuleManager>().disposePage("page");
    }
  } page;
  open(OuterMod{});  // lies below the one that it opened
  modules.addPage("page", page, [&] { page.hidePage(); });
  // Opened last, but not closable by the back key, which therefore reaches the page first.
  open(EverMod{});
  told();
  EXPECT_EQ(back(), "page");
  EXPECT_EQ(back(), "shut A-");
  EXPECT_EQ(back(), "shut O-");
  EXPECT_EQ(toPhone(), 1);
  // Ever and the main icons are still open, but neither may be closed by this key, so it goes to
  // the phone.
  back();
  EXPECT_EQ(toPhone(), 2);

  open(AlphaMod{});
  engine::Owner ear;
  the<EventManager>().addEventListener<EventName::BACK_KEY>(ear,
                                                            [](auto& key) { key.ignored = true; });
  // An ignored key neither closes alpha nor reaches the phone.
  back();
  EXPECT_TRUE(isOpen<AlphaMod>());
  EXPECT_EQ(toPhone(), 2);
}

TEST_F(ModuleTest, ABackdropKeepsTouchesFromWhatLiesBelow) {
  int below = 0, tapped = 0;
  auto target = add({0, 0, 640, 1136}, -1);
  engine::onTap(*target, [&] { ++below; });
  open(AlphaMod{});
  addUIShowEffect(modules.getModule("AlphaMod")->getRoot(), [&] {
    ++tapped;
    closeModule<AlphaMod>();
  });
  pass();
  // The first tap stops at the backdrop and closes alpha; the second, at the same point, then
  // reaches the target below. That makes one for each counter.
  tap({5, 5});
  tap({5, 5});
  EXPECT_EQ(tapped, 1);
  EXPECT_EQ(below, 1);
}

TEST_F(ModuleTest, APageListensWhileItIsLoadedAndIsBuiltOnce) {
  struct Page : BasePage {
    using BasePage::BasePage;
    engine::NodeRef initUI() override {
      story += "built ";
      return engine::make<engine::Node>();
    }
    void doRefresh() override { story += "fresh "; }
    void registerAll() override { refreshOn<EventName::LOW_FPS>(); }
  };
  Page page(&stage.root());
  // Before load() neither a refresh nor an event has an effect, since the page is not built and
  // does not listen yet.
  page.refresh();
  dispatchEvent(EventName::LOW_FPS{});
  EXPECT_EQ(told(), "");
  page.load();
  dispatchEvent(EventName::LOW_FPS{});
  EXPECT_EQ(told(), "built fresh fresh");
  page.unload();
  dispatchEvent(EventName::LOW_FPS{});
  EXPECT_FALSE(page.isPageShow());
  EXPECT_EQ(told(), "");
  // What initUI built outlives unload(), so the second load refreshes without building again.
  page.load();
  EXPECT_EQ(told(), "fresh");
}

}  // namespace
}  // namespace kite
