/*
 * Lets the player spin three reels once and claims the prize when they have come to rest. The
 * button only asks the server, whose answer names the places where the reels stop; start sets them
 * going. The spin then ends in finish, whether by the timer, by a tap or by leaving the page.
 * _places is the state they share: it is filled while a spin runs and empty otherwise.
 */
#include "kite/kit/parts/item_compoment.h"
#include "kite/manager/activity/activity_manager.h"
#include "kite/message/activity/services.h"
#include "kite/module/activity_module/pieces.h"
#include "kite/module/activity_module/reel.h"
#include "kite/rule/activity/ids.h"

namespace kite::activity {
namespace {

using namespace engine;

// The daily spin, which follows the calendar. The prizes are claimed when the reels have stopped.
class SlotMachinePanel final : public ActivityPage {
 public:
  using ActivityPage::ActivityPage;

  void unload() override {
    // Leaving in the middle of a spin still claims it. This comes before the base class unloads,
    // while the reels and the root are in place.
    finish();
    ActivityPage::unload();
  }

 private:
  void registerAll() override {
    on<ActDayLoginLoteryRsp>(
        [this](auto& spin) { start({spin.index1, spin.index2, spin.index3}); });
  }

  NodeRef initUI() override {
    std::vector<Nodes> symbols;
    for (Cell prizes : activityTable("MeiRiDengLuCfg")[0].series("award_")) {
      // Each award_ column becomes the symbols of one reel. The reference is taken afresh in each
      // round, since growing the outer vector can move its elements.
      auto& icons = symbols.emplace_back();
      for (const auto& item : prizes.items()) icons.push_back(itemIcon(item, 104));
    }
    _machine = slotMachine(recipeOf(state()), context().width - 24, std::move(symbols),
                           [this] { finish(); });
    _button = wideButton("activity_1004", [] { request(ActDayLoginLoteryReq{}); });
    auto ground =
        make<Sprite>(look::festive::stageGround(recipeOf(state()), {context().width, 600}));
    auto stage = fittedIn(column({.gap = 20}, {_machine.node, _hint}));
    return grow(column({.gap = 0, .across = Align::Fill},
                       {activityBanner(context()), make<Node>(Size{1, 8}),
                        grow(stack({grow(ground), grow(stage)})), look::bottomBar({_button})}));
  }

  void doRefresh() override {
    const bool isUsed = state().status(1) == ActClaimed;
    // _places keeps the button grey while the reels run, when the server may not yet count the
    // spin as used.
    _button->setGray(!state().hasDetail || isUsed || !_places.empty() || _machine.reels.empty());
    _hint->setText(getLang(isUsed ? "signin_spin_used" : "signin_spin_ready"));
  }

  void start(std::vector<int> places) {
    // Must be set before the refresh, which greys the button by it.
    _places = std::move(places);
    _machine.tapZone->setVisible(true);
    refresh();
    // The reels stop one after another, at 1.8, 2.4 and 3.0 seconds. The loop ends at the shorter
    // of the two lists.
    for (std::size_t i = 0; i < _machine.reels.size() && i < _places.size(); ++i)
      _machine.reels[i]->spin(_places[i], 1.8 + 0.6 * double(i));
    // Has to match the time of the third reel above; with the pause, finish runs after 4 seconds.
    constexpr double lastReel = 3, pause = 1;
    getRoot().run(sequence({wait(lastReel + pause), call([this] { finish(); })}), "spin");
  }

  // Whether the reels run out, are tapped or are left, the spin is claimed once.
  void finish() {
    // Emptying the member first is what makes a second call harmless: it finds no places and
    // returns before it touches the reels or sends a claim.
    const auto places = std::exchange(_places, {});
    if (places.empty()) return;
    // After a tap or on leaving, the timer is still pending and has to go, or it could cut short a
    // later spin.
    getRoot().stop("spin");
    _machine.tapZone->setVisible(false);
    for (std::size_t i = 0; i < _machine.reels.size() && i < places.size(); ++i)
      _machine.reels[i]->rest(places[i]);
    the<ActivityManager>().reqActRewardDrawReq(id(), 1);
    ActivityManager::toFlyResourceEffect();
  }

  SlotMachine _machine;
  std::vector<int> _places;  // where the running reels will stop
  Ref<look::Button> _button;
  const Ref<Label> _hint = make<Label>("", look::outlinedText(20));
};

// The status of the icon decides which panel is built: 1 gives the standard one, anything else the
// slot machine.
const ViewRow signIn(GameDef::ACTIVITY_SIGNIN_ID, {.panel = [](const Context& context) {
                       const bool hasCalendar = context.state.icon.status == 1;
                       return hasCalendar ? standardPanel(context)
                                          : pageOf<SlotMachinePanel>(context);
                     }});

}  // namespace
}  // namespace kite::activity
