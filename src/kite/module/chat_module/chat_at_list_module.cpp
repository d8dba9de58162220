/*
 * Lets the player pick somebody to mention and announces the choice with AT_SOMEBODY before
 * closing. Two ways lead there: a button on a listed contact, which already knows id and name, and
 * a search by name, which waits for the server's answer. Both end in the same method.
 */
#include "kite/event/chat/chat.h"
#include "kite/game/answers.h"
#include "kite/kit/parts/inputs.h"
#include "kite/kit/screen/tips_word_manager.h"
#include "kite/manager/corps/team_manager.h"
#include "kite/module/chat_module/contacts.h"
#include "kite/module/dialog_module.h"
#include "kite/rule/chat/chat.h"
#include "look/widgets/tabs.h"

namespace kite {
namespace {

using namespace engine;

// Chooses a player to mention: a corps member, a friend, or in the world channel anybody by name.
class ChatAtListModule final : public DialogModule {
  void registerAll() override {
    // The list also comes whenever a member changes.
    on<CorpsMemberListRsp>([this] {
      // The answer refills the list just while the members are shown, otherwise it would replace
      // the friends under the friends' tab.
      if (_tabs->getSelectedIndex() == MembersTab) _list->show(contactsOf(MembersTab));
    });
    on<GetRoleInfobyNameRsp>(ifAskedHere([this](auto& found) {
      // A role id of 0 means that nobody was found: the tip appears and the window stays open for
      // another try.
      if (found.info.roleId == 0) return showTip("team_1230");
      mention(found.info.roleId, found.info.name);
    }));
  }

  NodeRef initUI() override {
    setTitle(getLang("bag_1005"));
    const auto channel = loadData<ChatAtListMod>().channel;
    std::vector<std::string> names{getLang("team_1001")};
    // The tab's index goes straight into contactsOf, so the order of these names must match its
    // tab numbers.
    if (channel != CorpsTab) names.push_back(getLang("mail_btnLabel_friend"));
    _tabs = look::tabs(names, [this](int tab) { _list->show(contactsOf(tab), Rows::From::Top); });
    _list->setPlaceholder(make<Label>(getLang("people_none"), look::quietText()));
    _tabs->setSelectedIndex(MembersTab);
    askForContacts();
    return column({.gap = 10, .padding = 16, .across = Align::Fill, .height = 700},
                  {_tabs, grow(_list), channel == WorldTab ? search() : nullptr});
  }

  NodeRef search() {
    constexpr std::size_t longestName = 20;
    const auto find = [this] {
      // An empty name gives a tip and sends no request. The enter key and the button share this
      // check.
      if (_name.empty()) return showTip("guide_10");
      the<TeamManager>().joining.reqGetRoleInfobyNameReq(_name);
    };
    return row({.gap = 10}, {grow(editField(_name, {nl2Str, atMost(longestName)},
                                            {.hint = getLang("super_0011"), .enter = find})),
                             look::button(getLang("chat_0001"), find, {.width = 150})});
  }

  NodeRef personLine(const PersonInfo& person) {
    // The person is copied into the closure, because the reference belongs to the list and the tap
    // comes later.
    const auto choose = [this, person] { mention(person.id, person.name); };
    return personRow(person, {look::button(getLang("chat_0001"), choose,
                                           {.kind = look::ButtonKind::Blue, .width = 130})});
  }

  void mention(std::int64_t id, std::string name) {
    dispatchEvent(EventName::AT_SOMEBODY{id, std::move(name)});
    close();
  }

  const Ref<List<PersonInfo>> _list = make<List<PersonInfo>>(
      ListStyle{.gap = 8}, [this](const PersonInfo& person) { return personLine(person); });
  Ref<look::Tabs> _tabs;
  std::string _name;
};
const ModuleRow<ChatAtListModule, ChatAtListMod> atListRow;

}  // namespace
}  // namespace kite
