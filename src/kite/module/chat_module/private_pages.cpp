/*
 * Shows two lists that lead into private chat: the conversations so far and the friends. Each page
 * keeps one List node, fills it again from the manager in doRefresh, and is refreshed by the
 * events or answers it registers for. A tap on a row ends in ChatManager::PrivateChat, as does the
 * button that is added to the player card. Deleting changes the shared chat lists first and then
 * sends an event, which brings the conversation page up to date.
 */
#include "kite/module/chat_module/private_pages.h"

#include "kite/kit/parts/people.h"
#include "kite/kit/parts/player_honors.h"
#include "kite/kit/screen/player_card.h"
#include "kite/manager/chat/chat_manager.h"
#include "kite/manager/service/friends_manager.h"
#include "kite/module/chat_module/chat_page.h"
#include "kite/module/chat_module/chat_parts.h"

namespace kite {
namespace {

using namespace engine;
using Conversation = ChatLists::Conversation;

ChatLists& lists() { return the<ChatManager>().lists; }

// Without a connection nothing is removed. The event comes last, because the page reads the lists
// again when it hears it.
void deleteConversation(std::int64_t playerId) {
  if (!the<ChatManager>().checkConnection()) return;
  lists().delSiLiao(playerId);
  lists().stopUnRead(playerId);  // nobody could clear its count afterwards
  lists().stopUnRead(0);
  dispatchEvent(EventName::DEL_SILIAO{playerId});
}

NodeRef conversationRow(const Conversation& entry) {
  constexpr int mostCounted = 10;
  // The peer may be unknown here; default values then stand in, so the row can still be built with
  // the name and text of the conversation.
  const auto* known = lists().getPlayerInfo(entry.playerId);
  const ChatPlayerInfo peer = known ? *known : ChatPlayerInfo{};
  auto head = playerHead(looksOf(peer));
  auto badge = make<look::Badge>();
  // 10 unread messages show as "10" and 11 as "10+"; none leaves the badge without text.
  badge->setText(entry.unread > mostCounted ? "10+"
                 : entry.unread > 0         ? grouped(entry.unread)
                                            : "");
  badge->setPosition(head->size().width - 4, head->size().height - 6);
  head->add(badge);

  auto pieces = generateSimpleChatInfo(*entry.chatData);
  // The text must have at least one piece, the channel, for this to remove.
  pieces.erase(pieces.begin());  // every row would begin with the same channel
  // Otherwise a tap on a name or link in the preview would act on that instead of opening the
  // conversation.
  for (auto& piece : pieces) piece.touchable = false;
  auto style = chatTextStyle(18);
  style.lines = 1;
  style.width = 420;
  auto title =
      row({.gap = 8}, {honoredName(entry.playerId, entry.name, look::bodyText(22)),
                       createJunXianNode(peer.junxian), createVipNode(peer.vipLevel), space(),
                       make<Label>(formatTimeToStr(double(entry.chatData->contentInfo.sendTime)),
                                   look::quietText(16))});
  // The id is copied, since the button may outlive the entry from which the row was built.
  auto remove = look::roundButton(
      "trash-can", [id = entry.playerId] { deleteConversation(id); }, look::ButtonKind::Red);
  remove->setName("deleteChat");
  auto line = look::listRow(
      {head, grow(column({.gap = 6, .across = Align::Fill}, {title, chatLabel(pieces, style)})),
       remove});
  onTap(*line, [id = entry.playerId, name = entry.name] { ChatManager::PrivateChat(id, name); });
  return line;
}

class SingleChatListPage final : public BasePage {
  void registerAll() override {
    // New messages, deletions and arriving private chat data can each change the rows or their
    // order.
    refreshOn<EventName::Chat_AddToList, EventName::DEL_SILIAO, PrivateChatDataNotify>();
  }

  NodeRef initUI() override {
    _list->setPlaceholder(make<Label>(getLang("codeWord_21"), look::quietText()));
    // The tab belongs to the chat window, so the button asks for it by an event.
    auto toFriends = look::button(
        getLang("codeWord_20"), [] { dispatchEvent(EventName::Chat_Show_Tab{{FriendsTab}}); },
        {.kind = look::ButtonKind::Blue, .width = 612, .icon = "magnifying-glass"});
    return grow(
        column({.padding = {0, 16, 0, 0}, .across = Align::Fill}, {row({toFriends}), grow(_list)}));
  }

  void doRefresh() override {
    // A hidden page skips the work of rebuilding its rows.
    if (isPageShow()) _list->show(lists().getSiLiaoList());
  }

  // Made together with the page, so that initUI can place it and doRefresh can fill it again
  // without making a new one.
  const Ref<List<Conversation>> _list =
      make<List<Conversation>>(ListStyle{.gap = 8, .padding = 14}, conversationRow);
};

// The button and the rest of the row do the same, so a tap anywhere on a friend begins the chat.
NodeRef friendRow(const FriendEntry& entry) {
  const auto talk = [id = entry.id, name = entry.name] { ChatManager::PrivateChat(id, name); };
  auto line = personRow({entry.id, entry.name, entry.looks, entry.level, entry.vipLevel},
                        {look::button(getLang("chat_title"), talk, {.width = 130})});
  onTap(*line, talk);
  return line;
}

class FriendListPage final : public BasePage {
  void registerAll() override { refreshOn<FriendsInfoRsp>(); }

  NodeRef initUI() override {
    // The answer arrives later as FriendsInfoRsp and refreshes the page; until then doRefresh
    // shows the friends that the manager already has.
    the<FriendsManager>().reqGetFriendsInfo();
    _list->setPlaceholder(make<Label>(getLang("codeWord_26"), look::quietText()));
    return grow(
        column({.across = Align::Fill}, {privateHeader(getLang("codeWord_20")), grow(_list)}));
  }

  void doRefresh() override { _list->show(the<FriendsManager>().getFriendsInfo()); }

  const Ref<List<FriendEntry>> _list =
      make<List<FriendEntry>>(ListStyle{.gap = 8, .padding = 14}, friendRow);
};

// Constructing this object registers the button with the player card, so nothing here has to call
// it.
const PlayerCardEntry cardEntry{
    {.name = "world_detial_chat", .order = 30, .pressed = [](const FriendsInfoMod& card) {
       ChatManager::PrivateChat(card.info.id, card.info.name);
     }}};

}  // namespace

// The page classes stay private to this source; a caller owns the page and handles it as a
// BasePage.
std::unique_ptr<BasePage> singleChatListPage() { return std::make_unique<SingleChatListPage>(); }
std::unique_ptr<BasePage> friendListPage() { return std::make_unique<FriendListPage>(); }

}  // namespace kite
