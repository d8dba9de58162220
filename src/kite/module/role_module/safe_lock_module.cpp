#include "engine/sprite.h"
#include "kite/kit/parts/inputs.h"
#include "kite/kit/screen/tips_word_manager.h"
#include "kite/kit/text/lang.h"
#include "kite/manager/role/safe_lock_manager.h"
#include "kite/module/dialog_module.h"
#include "kite/rule/role/safe_lock.h"
#include "look/widgets/button.h"

namespace kite {
namespace {

using namespace engine;

// Asks for the second password, or lets the player choose one.
class SafeLockModule final : public DialogModule {
  bool isNew() const { return loadData<SafeLockMod>().mode == SafeLockMod::SetUp; }
  float width() const override { return 560; }

  // Who has just chosen it need not type it a third time.
  void registerAll() override {
    on<SetSafeLockRsp>(ifOk(&SetSafeLockRsp::isSucc,
                            [this] { the<SafeLockManager>().reqUnlockSafeLockReq(_password); }));
  }

  NodeRef initUI() override {
    setTitle(getLang("safelock_title"));
    const auto field = [this](std::string& typed, const char* hint) {
      return editField(
          typed, {atMost(longestPassword)},
          {.hint = getLang(hint), .height = 52, .secret = true, .focused = &typed == &_password});
    };
    auto text = make<Label>(getLang(isNew() ? "safelock_choose" : "safelock_enter"),
                            look::quietText(look::type::body, look::palette::ice));
    auto icon = make<Sprite>(look::icon("padlock", 84, {look::brassShades, 2, 3}));
    auto button =
        look::button(getLang(isNew() ? "safelock_set" : "safelock_open"), [this] { confirm(); },
                     {.height = look::measure::largeButton, .width = 236});
    return column({.gap = 16, .padding = 24, .across = Lie::Fill},
                  {row({.gap = 18}, {icon, grow(text)}), field(_password, "safelock_password"),
                   isNew() ? field(_repeated, "safelock_again") : nullptr, row({button})});
  }

  void confirm() {
    auto& tips = the<TipsWordManager>();
    if (!isPassword(_password)) return tips.showKey("safelock_13");
    if (!isNew()) return the<SafeLockManager>().reqUnlockSafeLockReq(_password);
    if (_password != _repeated) return tips.showKey("safelock_differ");
    the<SafeLockManager>().reqSetSafeLockReq(_password);
  }

  std::string _password, _repeated;
};
const ModuleRow<SafeLockModule, SafeLockMod> table;

}  // namespace
}  // namespace kite
