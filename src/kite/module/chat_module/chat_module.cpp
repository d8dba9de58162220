/*
 * Runs the chat window: channel bar, reminders, input bar and a room in which one page is visible.
 * Tab changes, whether tapped, requested by an event or forced by a closing channel, go through
 * setTab, which makes the page if needed, hides the former one and tells the chat manager and the
 * input bar about the new target. Refreshing then derives the rest, such as badges, reminders and
 * the input bar's visibility, from that target and the managers. Pages are cached by tab and peer,
 * and closing the window hides the shown one without destroying it.
 */
#include "kite/event/bag/red_packet.h"
#include "kite/event/role/role.h"
#include "kite/kit/screen/popup.h"
#include "kite/manager/bag/red_packet_manager.h"
#include "kite/manager/chat/chat_manager.h"
#include "kite/manager/chat/recorder_manager.h"
#include "kite/manager/role/role_manager.h"
#include "kite/module/base_window.h"
#include "kite/module/chat_module/channel_bar.h"
#include "kite/module/chat_module/chat_entries.h"
#include "kite/module/chat_module/chat_page.h"
#include "kite/module/chat_module/input_bar.h"
#include "kite/module/chat_module/private_pages.h"
#include "look/chat.h"

namespace kite {
namespace {

using namespace engine;

ChatManager& chat() { return the<ChatManager>(); }

// Only the two cross-server tabs can be closed; any other tab counts as open.
bool isOpenTab(std::int32_t tab) {
  return tab == KuaFu1Tab ? ChatManager::isKuaFu1Open()
                          : tab != KuaFu2Tab || ChatManager::isKuaFu2Open();
}

// Private messages come first, then the corps, then the first cross-server chat while it is open.
// Without news in these it is the world channel.
std::int32_t tabWithNews() {
  const auto& lists = chat().lists;
  if (lists.getUnRead(PrivateList) > 0) return ConversationsTab;
  if (lists.getUnRead(CorpsList) > 0) return CorpsTab;
  return lists.getUnRead(KuaFu1List) > 0 && isOpenTab(KuaFu1Tab) ? KuaFu1Tab : WorldTab;
}

NodeRef reminderBar(const ChatReminder& reminder) {
  using namespace look::chat;
  auto bar = stack({.padding = {16, 9}}, {grow(bubble(hornBubble, Pointer::None)),
                                          make<Label>(reminder.text, look::brassText(18))});
  onTap(*bar, reminder.tapped);
  bar->setOpacity(0)->run(fadeIn(0.2));
  return bar;
}

// The chat window. It keeps its pages while it is closed, and shows one of them at a time.
class ChatModule final : public BaseWindow {
  using PageKey = std::pair<std::int32_t, std::int64_t>;  // tab and peer

  void registerAll() override {
    refreshOn<EventName::Chat_Update_Unread, EventName::SOMEBODY_AT_ME,
              EventName::CHECK_IS_CURR_AT_INFO, EventName::TEAM_CHANGE, RedpacketNotify>();
    on<EventName::Chat_Show_Tab>([this](auto& asked) {
      getRoot().detach();  // the request may come from a window that lies above this one
      toAdd();
      setTab({asked.tab.tabId, asked.tab.playerId, asked.tab.playerName});
    });
    on<EventName::CLICK_SOMEBODY_HEAD>([this](auto& sender) { showSenderActions(*this, sender); });
    // If this very conversation is on screen, release leaves it alone.
    on<EventName::DEL_SILIAO>([this](auto& deleted) { release({PrivateTab, deleted.playerId}); });
  }

  NodeRef initUI() override {
    setTitle(getLang("chat_title"));
    _input.setContainer(_inputRoom);
    _packets->setName("redPackets");

    return grow(column({.across = Align::Fill}, {_reminders, grow(_room), _inputRoom, _channels}));
  }

  NodeRef frame(NodeRef content) override {
    auto corner =
        column({.padding = {14, 11}, .along = Align::Start, .across = Align::Start}, {_packets});
    return grow(stack({}, {BaseWindow::frame(std::move(content)), grow(corner)}));
  }

  void doLoad() override {
    BaseWindow::doLoad();
    _input.load();
    grow(&_input.getRoot(), 0);  // unlike other pages it is only as high as its content
    const auto& asked = loadData<ChatMod>();
    // What others say about the player's own posts comes before the tab that was asked for, but not
    // before a person.
    if (asked.tabId != 0 && asked.playerId == 0 && circleChatTab().reminder()) setTab({CircleTab});
    // setTab may refuse, for example a private tab without a player id or a closed cross-server
    // tab. Then _shown is still null, and the world channel below serves as the fallback.
    if (!_shown)
      setTab({asked.tabId != 0 ? asked.tabId : tabWithNews(), asked.playerId, asked.playerName});
    if (!_shown) setTab({WorldTab});
    // The cross-server chats open and close with the hours of their wars.
    addCaller("checkKuaFuBtn", [this] { refresh(); }, 0, 1);
    the<RedPacketManager>().reqRedpacketListReq(RedpacketListReq::onlyRefresh);
  }

  void doUnLoad(Reopen reopen) override {
    removeCaller("checkKuaFuBtn");
    hideShownPage();
    // The pages outlive the closing, so each message list is moved to its end now. The cast skips
    // pages that aren't message lists.
    for (const auto& [key, page] : _pages)
      if (auto* messages = dynamic_cast<ChatPage*>(page.get())) messages->onGotoLast();
    chat().setCurChannel(NoChatTab);
    the<RecorderManager>().stopPlaying();
    the<Popups>().closeAll(*this);
    _input.unload();
    BaseWindow::doUnLoad(reopen);
  }

  void doRefresh() override {
    // Without a shown page there is no valid target yet. setTab refreshes again once it has one.
    if (!_shown) return;
    // This is how a cross-server tab is left when its hours end. setTab refreshes in turn, but the
    // world tab is always open, so that second pass doesn't come back here.
    if (!isOpenTab(_target.channel)) return setTab({WorldTab});
    const bool isOutsider = _target.channel == CorpsTab && !the<RoleManager>().isInGroup();
    // The bar needs a tab with a message list, and in the corps tab also a corps to write to.
    _inputRoom->setVisible(listOfTab(_target.channel) != 0 && !isOutsider);
    _packets->badge().setDot(the<RedPacketManager>().getRedPacketIconState() != 0);
    _channels->show(channels());
    showReminders();
  }

  // The cross-server tab that its button leads to.
  static std::int32_t kuaFuTab() {
    const auto last = chat().getCurKfChannel();
    // The sum of both tabs minus one of them is the other, so a closed last tab gives way to its
    // counterpart.
    return isOpenTab(last) ? last : KuaFu1Tab + KuaFu2Tab - last;
  }

  std::vector<ChannelBar::Channel> channels() const {
    const auto& lists = chat().lists;
    const auto tab = _target.channel;
    // A single conversation, the list of conversations and the friends all light the same button.
    const bool isPrivate = tab == PrivateTab || tab == ConversationsTab || tab == FriendsTab;
    std::vector<ChannelBar::Channel> all{{WorldTab, getLang("chat_tab_world"), "earth-asia-oceania",
                                          tab == WorldTab, lists.getUnRead(WorldList)},
                                         {CorpsTab, getLang("chat_tab_corps"), "allied-star",
                                          tab == CorpsTab, lists.getUnRead(CorpsList)},
                                         {ConversationsTab, getLang("chat_tab_private"),
                                          "chat-bubble", isPrivate, lists.getUnRead(PrivateList)}};
    const auto& circle = circleChatTab();
    all.push_back({CircleTab, getLang(circle.name), circle.icon, tab == CircleTab, circle.badge()});
    if (ChatManager::isKuaFuOpen())
      all.push_back({kuaFuTab(), getLang("chat_tab_servers"), "radar-dish", isKuaFuTab(tab),
                     lists.getUnRead(KuaFu1List) + lists.getUnRead(KuaFu2List)});
    return all;
  }

  void onChannelTapped(std::int32_t tab) {
    // On a cross-server tab the button switches to the other map, if that is open too.
    const auto otherMap = KuaFu1Tab + KuaFu2Tab - tab;
    // otherMap means something just for a cross-server tab, hence isKuaFuTab is tested first. A
    // tap coming from another tab doesn't switch maps.
    if (isKuaFuTab(tab) && tab == _target.channel && isOpenTab(otherMap)) tab = otherMap;
    setTab({tab});
    goToNewest();
  }

  void goToNewest() {
    if (auto* messages = dynamic_cast<ChatPage*>(_shown)) messages->onGotoLast();
  }

  static std::unique_ptr<BasePage> makePage(const ChatTarget& target) {
    switch (target.channel) {
      case PrivateTab:
        return target.roleId == 0 ? nullptr : singleChatPage(target.roleId, target.roleName);
      case WorldTab:
        return worldChatPage();
      case CorpsTab:
        return groupChatPage();
      case ConversationsTab:
        return singleChatListPage();
      case FriendsTab:
        return friendListPage();
      case CircleTab:
        return circleChatTab().page();
    }
    // Tabs without a page class of their own get a plain message list. Null for a tab that has no
    // list makes setTab give up.
    const auto list = listOfTab(target.channel);
    return list != 0 ? std::make_unique<ChatPage>(list) : nullptr;
  }

  void setTab(ChatTarget target) {
    // Everything that can refuse comes before the former page is hidden, so after a refusal the
    // window still shows what it did.
    if (!isOpenTab(target.channel)) return showTip("cityBattle_1121");
    if (target.channel == CircleTab && !circleChatTab().gate()) return;
    // Drops a player id that came along with another tab. Otherwise the world channel could be
    // cached twice, under (WorldTab, 0) and (WorldTab, 5).
    if (target.channel != PrivateTab) target = {target.channel};
    const PageKey key{target.channel, target.roleId};
    if (!_pages.contains(key)) {
      auto page = makePage(target);
      if (!page) return;
      page->setContainer(_room);
      _pages[key] = std::move(page);
    }

    // Must come before the release below, which spares the shown page. In the other order, leaving
    // the friends' page would never release it.
    hideShownPage();
    if (target.channel != FriendsTab) release({FriendsTab, 0});  // it asks anew at each visit
    the<Popups>().closeAll(*this);
    _target = target;
    chat().setCurChannel(target.channel);
    if (isKuaFuTab(target.channel)) chat().setCurKfChannel(target.channel);
    _input.setTarget(target);
    BasePage& page = *_pages.at(key);
    // A cached page is loaded once, but showPage runs at each visit.
    if (!page.isLoaded()) page.load();
    page.showPage();
    // Set before the refresh, which returns early while this is null.
    _shown = &page;
    refresh();
  }

  // The pointer is cleared before the page is told, so a second call does nothing.
  void hideShownPage() {
    if (auto* page = std::exchange(_shown, nullptr)) page->hidePage();
  }

  void release(PageKey key) {
    const auto found = _pages.find(key);
    if (found == _pages.end() || found->second.get() == _shown) return;
    // The page is unloaded while the map still owns it. Extracting then removes the entry and
    // hands the ownership to retire in one step.
    found->second->unload();
    retire(std::move(_pages.extract(found).mapped()));
  }

  void showReminders() {
    std::vector<ChatReminder> all;
    if (const auto& mention = chat().lists.getCurrAtMsg())
      all.push_back(
          {"@ " + getLang("codeWord_25", mention->senderInfo.name), [this] { clickAtMe(); }});
    if (const auto reminder = circleChatTab().reminder())
      all.push_back({reminder->text, [this] {
                       setTab({CircleTab});
                       // Asked again, as the reminder may have changed or gone since the bar was
                       // made.
                       if (const auto current = circleChatTab().reminder()) current->tapped();
                     }});
    _reminders->setVisible(!all.empty());
    std::string texts;
    for (const auto& reminder : all) texts += reminder.text + "\n";
    // Refreshes come every second, and rebuilding each time would restart the fade-in. Comparing
    // texts is enough, because the tap handlers look up the current mention and reminder
    // themselves instead of keeping the old ones.
    if (std::exchange(_reminderTexts, texts) == texts) return;
    _reminders->removeChildren();
    for (const auto& reminder : all) _reminders->add(reminderBar(reminder));
  }

  void clickAtMe() {
    // Holds its own reference to the message, since handling the event below may change the
    // current mention while this one is still needed for the jump.
    const ChatRef mention = chat().lists.getCurrAtMsg();
    if (!mention) return;
    dispatchEvent(EventName::CHECK_IS_CURR_AT_INFO{mention});
    // The tab is changed first, so that the jump below reaches the page which holds the message.
    if (chatTabOf(*mention) != _target.channel) setTab({chatTabOf(*mention)});
    if (auto* messages = dynamic_cast<ChatPage*>(_shown)) messages->onGotoOneMsg(mention);
  }

  const BoxRef _room = stack({}), _inputRoom = stack({});
  const BoxRef _reminders =
      column({.gap = 10, .padding = {10, 14, 10, 4}, .across = Align::End, .width = 640}, {});
  const Ref<ChannelBar> _channels =
      make<ChannelBar>([this](std::int32_t tab) { onChannelTapped(tab); });
  const Ref<look::Button> _packets = look::roundButton(
      "envelope", [] { the<RedPacketManager>().reqRedpacketListReq(RedpacketListReq::openList); },
      look::ButtonKind::Red, 48);
  ChatInputBar _input{[this] { goToNewest(); }};
  std::map<PageKey, std::unique_ptr<BasePage>> _pages;
  // Points into _pages and owns nothing, so a page must not leave the map while it is set here.
  BasePage* _shown = nullptr;
  ChatTarget _target;
  std::string _reminderTexts;
};
const ModuleRow<ChatModule, ChatMod> chatRow{
    {.number = 1402, .aliveTime = -1, .closeWhenOpen = {"QuickChatMod"}}};

}  // namespace
}  // namespace kite
