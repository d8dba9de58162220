#include "kite/config/login/login.h"
#include "kite/event/login/login.h"
#include "kite/kit/parts/page_parts.h"
#include "kite/kit/screen/tips_word_manager.h"
#include "kite/kit/screen/ui_module.h"
#include "kite/kit/text/lang.h"
#include "kite/kit/text/typed_text.h"
#include "kite/manager/login/login_manager.h"
#include "kite/module/login_module/backdrop.h"
#include "look/widgets/button.h"
#include "look/widgets/edit_field.h"
#include "look/widgets/panel.h"

namespace kite {
namespace {

using namespace engine;

// The first screen: who plays, and on which server. It stays until the main screen comes.
class LoginModule final : public UIModule {
  void registerAll() override {
    addEvent<EventName::CLOSE_WAITING_LAYER>([this] { _start->setGray(false); });
  }

  NodeRef initUI() override {
    // The list may be newer than what is stored of the server that was chosen last.
    const auto& servers = config<ServerCfg>();
    const auto* known = servers.find(the<LoginManager>().getCurServer().id);
    if (servers.size() > 0) the<LoginManager>().setCurServer(known ? *known : *servers.begin());
    auto title = make<Label>(getLang("login_title"), look::titleText(64));
    auto motto = make<Label>(getLang("login_motto"), look::outlinedText(20, look::palette::ice));
    return stack({fleetAtEvening(),
                  grow(column({.gap = 12, .padding = {64, 90, 64, 60}, .across = Align::Fill},
                              {row({title}), row({motto}), space(), card()}))});
  }

  NodeRef card() {
    if (!loadData<LoginMod>().isSwitch) _account->setValue(the<LoginManager>().getRoleAccount());
    return look::panel(
        {.gap = 14, .padding = 22, .across = Align::Fill},
        {make<Label>(getLang("login_account"), look::bodyText(22)), _account, server(), _start});
  }

  // With a single server there is nothing to choose.
  NodeRef server() {
    const auto name = getLang(the<LoginManager>().getCurServer().name);
    if (config<ServerCfg>().size() < 2)
      return row({.gap = 10}, {brassIcon("radar-dish", 28), make<Label>(name, look::bodyText(22))});
    return _server = look::button(name, [this] { nextServer(); },
                                  {.kind = look::ButtonKind::Blue, .icon = "radar-dish"});
  }

  void doRefresh() override {
    if (_server) _server->setText(getLang(the<LoginManager>().getCurServer().name));
    _start->setGray(false);
  }

  // A handful of servers at most: one button walks through them.
  void nextServer() {
    const auto& servers = config<ServerCfg>();
    if (servers.size() == 0) return;
    const std::int32_t current = the<LoginManager>().getCurServer().id;
    const ServerCfg* next = &*servers.begin();
    for (const ServerCfg& server : servers)
      if (next->id <= current && server.id > current) next = &server;
    the<LoginManager>().setCurServer(*next);
    refresh();
  }

  void start() {
    // Phones put a blank after a word that they complete. With it, it would be another account.
    const std::string account(trimmed(_account->value()));
    if (account.empty()) {
      showTip("login_needAccount");
      return _account->begin();
    }
    _start->setGray(true);
    the<LoginManager>().login(account);
  }

  const Ref<look::EditField> _account = look::editField(
      {.hint = getLang("login_accountHint"), .focused = true, .longest = 32, .enter = [this] {
         _start->press();
       }});
  const Ref<look::Button> _start = look::button(getLang("login_start"), [this] { start(); },
                                                {.height = look::measure::hugeButton});
  Ref<look::Button> _server;
};

const ModuleRow<LoginModule, LoginMod> row{{.exitClose = false}};

}  // namespace
}  // namespace kite
