// Greetings for a player who has just joined the corps. The link stands below the news in the chat.
#include "kite/manager/chat/chat_links.h"
#include "kite/manager/chat/chat_manager.h"
#include "kite/manager/role/role_manager.h"
#include "kite/module/corps_module/corps_parts.h"
#include "kite/module/sheet_window.h"

namespace kite {
namespace {

// Players who greet on their own arrival don't mention themselves. The window closes only if
// sendWordMsg() reports success, so after a failure another press is possible.
void greet(const WelcomeBodyMod& mod, const char* key) {
  const bool isOwnArrival = mod.roleId == the<RoleManager>().getRoleId();
  const auto mention = isOwnArrival ? "" : mentionPrefix(mod.roleId, mod.roleName);
  if (the<ChatManager>().sendWordMsg({{CorpsChannel}, getLang(key), GeneratedContent, mention}))
    closeModule<WelcomeBodyMod>();
}

engine::NodeRef greetings(const WelcomeBodyMod& mod) {
  const bool isOwnArrival = mod.roleId == the<RoleManager>().getRoleId();
  const std::initializer_list<const char*> guests{"welcome_1", "welcome_2", "welcome_3"},
      own{"welcome_own_1", "welcome_own_2", "welcome_own_3"};
  Nodes parts{
      note(isOwnArrival ? getLang("welcome_own_text") : getLang("welcome_text", mod.roleName))};
  // The button's label and the message that greet() sends come from the same key. The press comes
  // after this function has returned, so mod is copied into the callback.
  for (const char* key : isOwnArrival ? own : guests)
    parts.push_back(
        engine::row({wideButton(key, [=] { greet(mod, key); }, look::ButtonKind::Blue, 460)}));
  return sheet(std::move(parts));
}

const auto window = sheetWindow<WelcomeBodyMod>({.title = "welcome_title", .content = greetings});

// Membership is checked at the press, since the player may have left the corps by then. Arguments
// 3 and 4 of the link have to be the newcomer's id and name.
const ChatLinkRow link{'l', 501, [](const ChatLink& newcomer) {
                         if (!the<RoleManager>().isInGroup()) return showTip("teamBattle_1085");
                         open(WelcomeBodyMod{newcomer.id(3), newcomer.text(4)}, Reopen::Yes);
                       }};

}  // namespace
}  // namespace kite
