#include "engine/sprite.h"
#include "kite/event/event_name.h"
#include "kite/event/login/login.h"
#include "kite/event/main/main.h"
#include "kite/kit/screen/ui_module.h"
#include "kite/kit/text/lang.h"
#include "look/icons.h"
#include "look/texts.h"
#include "look/widgets/panel.h"
#include "look/widgets/window.h"

namespace kite {
namespace {

using namespace engine;

constexpr double longestWait =
    10;  // seconds; an answer that never comes must not lock the player in

// Covers everything while an answer is awaited, or while the connection is in doubt. It is open
// from the start of the program and shows itself only when asked.
class WaitModule final : public UIModule {
  void registerAll() override {
    addEvent<EventName::OPEN_WAITING_LAYER>([this](EventName::OPEN_WAITING_LAYER& wish) {
      _text->setText(getLang(wish.showReconn ? "login_reconnecting" : "common_oneMoment"));
      show();
      removeCaller("longestWait");
      if (!wish.showReconn)
        addCaller("longestWait", [this] { setRootVisible(false); }, 1, longestWait);
    });
    addEvent<EventName::CLOSE_WAITING_LAYER>([this] { setRootVisible(false); });
    // A refusal is an answer too.
    addEvent<EventName::REQUEST_REFUSED>([this] { setRootVisible(false); });
  }

  // It keeps touches away at once, but most answers come before anybody could read it.
  void show() {
    if (!getRoot().visible())
      getRoot().setOpacity(0)->run(sequence({wait(0.4), fadeIn(0.2)}), "appear");
    setRootVisible(true);
  }
  NodeRef initUI() override {
    auto wheel = make<Sprite>(look::icon("ship-wheel", 72));
    wheel->run(forever(rotateBy(2, 360)));
    setRootVisible(false);
    return stack({grow(make<look::Backdrop>()),
                  look::panel({.gap = 12, .padding = {40, 24}}, {wheel, _text})});
  }

  const Ref<Label> _text = make<Label>("", look::bodyText(20));
};

const ModuleRow<WaitModule, WaitMod> row{
    {.onLayer = PLOT_LAYER, .aliveTime = -1, .exitClose = false}};

}  // namespace
}  // namespace kite
