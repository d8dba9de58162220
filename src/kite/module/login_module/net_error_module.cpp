#include "engine/sprite.h"
#include "kite/event/event_name.h"
#include "kite/event/login/login.h"
#include "kite/kit/screen/ui_module.h"
#include "kite/kit/text/lang.h"
#include "kite/manager/login/login_manager.h"
#include "look/icons.h"
#include "look/widgets/button.h"
#include "look/widgets/window.h"

namespace kite {
namespace {

using namespace engine;

// The connection is lost for good. It says why, and leads back into the game.
class NetErrorModule final : public UIModule {
  void registerAll() override {
    // Nothing else is closed, and the key is not the phone's either, before the player has chosen.
    addEvent<EventName::BACK_KEY>([](EventName::BACK_KEY& key) { key.ignored = true; });
  }

  NodeRef initUI() override {
    auto retry =
        look::button(getLang("login_retry"), [] { the<LoginManager>().relogin(); }, {.width = 236});
    auto back = look::button(getLang("login_back"), [] { the<LoginManager>().backToLogin(false); },
                             {.kind = look::ButtonKind::Blue, .width = 236});
    return look::dimmed(look::alertBox({.title = getLang("login_lost")},
                                       {make<Sprite>(look::icon("ship-wreck", 110)), _reason},
                                       {back, retry}));
  }

  void doRefresh() override {
    const auto type = loadData<NetErrorMod>().type;
    _reason->setText(
        getLang(type == NetError::NoLogin ? "login_noServer" : "login_connectionLost"));
  }

  const Ref<Label> _reason =
      make<Label>("", TextStyle{.size = 20, .width = 480, .align = TextAlign::Centre});
};

const ModuleRow<NetErrorModule, NetErrorMod> row{{.onLayer = PLOT_LAYER, .exitClose = false}};

}  // namespace
}  // namespace kite
