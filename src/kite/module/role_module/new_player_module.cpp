#include "engine/sprite.h"
#include "engine/storage.h"
#include "kite/event/event_name.h"
#include "kite/event/login/login.h"
#include "kite/event/main/main.h"
#include "kite/kit/screen/module_manager.h"
#include "kite/kit/screen/name_box.h"
#include "kite/kit/screen/tips_word_manager.h"
#include "kite/kit/screen/ui_module.h"
#include "kite/kit/text/lang.h"
#include "kite/kit/text/typed_text.h"
#include "kite/manager/login/login_manager.h"
#include "kite/manager/role/role_manager.h"
#include "kite/message/role/naming.h"
#include "kite/module/login_module/backdrop.h"
#include "kite/rule/role/looks.h"
#include "kite/rule/role/name.h"
#include "look/scenery/officer.h"
#include "look/widgets/button.h"
#include "look/widgets/edit_field.h"
#include "look/widgets/panel.h"

namespace kite {
namespace {

using namespace engine;

constexpr int faces = 6;  // the portraits that everybody may wear have the ids from 1 on

// A new role gets its name and its face here, and the game begins.
class NewPlayerModule final : public UIModule {
  void registerAll() override {
    addEvent<RandomNameRsp>([this](RandomNameRsp& answer) {
      _isSuggesting = false;
      const bool isAccepted = std::exchange(_acceptsSuggestion, false);
      if (_name->value() != _replaceable) return;  // the player has typed meanwhile
      _name->setValue(_replaceable = answer.name);
      if (_name->editing()) _name->selectAll();
      if (isAccepted) confirm();
    });
    addEvent<EventName::REQUEST_REFUSED>([this] { _name->begin(); });  // somebody has that name
    addEvent<NamingRsp>([this] {
      _name->setValue("");
      kite::open(World{});
      kite::open(MainMod{});
      close();
    });
  }

  NodeRef initUI() override {
    auto ask = make<Label>(getLang("newPlayer_name"), look::bodyText(22));
    auto dice = look::roundButton(
        "dice-six-faces-five", [this] { suggestName(); }, look::ButtonKind::Blue, 48);
    dice->setName("newPlayer_random");
    _name->spare(dice);
    auto other = [this](const char* icon, int step) {
      auto arrow = look::roundButton(
          icon, [this, step] { choose(_face + step); }, look::ButtonKind::Blue, 52);
      arrow->setName(step < 0 ? "previousFace" : "nextFace");
      _name->spare(arrow);
      return arrow;
    };
    _start->guard(1);
    // A mistyped account name leads here as well.
    auto back = look::button(getLang("login_back"), [] { the<LoginManager>().backToLogin(false); },
                             {.kind = look::ButtonKind::Blue});
    return stack(
        {fleetAtEvening(),
         grow(column(
             {.gap = 24, .padding = {64, 110, 64, 60}, .across = Align::Fill},
             {row({make<Label>(getLang("newPlayer_title"), look::headlineText(40))}),
              row({.gap = 24}, {other("previous-button", -1), _portrait, other("next-button", 1)}),
              space(),
              look::panel({.gap = 16, .padding = 22, .across = Align::Fill},
                          {ask, row({.gap = 10}, {grow(_name), dice}), _start, back})}))});
  }

  // A login after a broken line makes this screen anew, and the player goes on with the same name.
  static std::string nameKey() { return "newPlayerName/" + the<LoginManager>().getRoleAccount(); }
  void doUnLoad(Reopen reopen) override {
    the<Storage>().setText(nameKey(), _name->value());
    UIModule::doUnLoad(reopen);
  }

  void doRefresh() override {
    choose(_face);
    if (_name->value().empty()) _name->setValue(the<Storage>().text(nameKey()));
    if (_name->value().empty()) suggestName();
  }
  void suggestName() {
    _replaceable = _name->value();
    _isSuggesting = true;
    request(RandomNameReq{});
  }

  void choose(int face) {
    _face = (face - 1 + faces) % faces + 1;
    _portrait->setPicture(look::officerPortrait(headPicture(_face), 5, {260, 300}));
  }

  void confirm() {
    // Phones put a blank after a word that they complete.
    const std::string name(trimmed(_name->value()));
    if (name.empty() && _isSuggesting && _name->value() == _replaceable) {
      _acceptsSuggestion = true;
      return;
    }
    if (const char* fault = faultOfName(name)) {
      showTip(fault);
      return _name->begin();
    }
    request(NamingReq{.name = name, .head = _face});
  }

  int _face = 1;
  std::string _replaceable;         // the name for which another was asked
  bool _isSuggesting = false;       // a name is on its way
  bool _acceptsSuggestion = false;  // the player has tapped the button before it came
  const Ref<Sprite> _portrait = make<Sprite>();
  const Ref<look::EditField> _name = look::editField({.hint = getLang("newPlayer_nameHint"),
                                                      .focused = true,
                                                      .longest = longestName,
                                                      .enter = [this] { _start->press(); }});
  const Ref<look::Button> _start = look::button(getLang("newPlayer_start"), [this] { confirm(); },
                                                {.height = look::measure::hugeButton});
};

const ModuleRow<NewPlayerModule, NewPlayerMod> domestic{{.exitClose = false}};
const ModuleRow<NewPlayerModule, NewPlayerMod1> review{{.exitClose = false}};
const ModuleRow<NewPlayerModule, NewPlayerAbroadMod> abroad{{.exitClose = false}};
const ModuleRow<NewPlayerModule, CreatePlayerMod> create{{.exitClose = false}};

}  // namespace
}  // namespace kite
