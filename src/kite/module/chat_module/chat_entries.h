#pragma once
#include "kite/event/chat/chat.h"
#include "kite/kit/screen/base_page.h"

// What other features add to the chat window. A button stands in its feature's own file:
//   const ChatButtonEntry pub{
//       {.name = "cityExpand_pub", .icon = "beer-stein", .pressed = openPub}};
namespace kite {

// A bar at the upper right of the window.
struct ChatReminder {
  std::string text;
  std::function<void()> tapped;
};

// The tab of the battle reports, which has a page of its own and no input bar. Raise
// Chat_Update_Unread when its badge or its reminder has changed.
struct CircleChatTab {
  const char *name, *icon;  // a text key, and a drawn icon
  std::function<std::unique_ptr<BasePage>()> page;
  std::function<bool()> gate;  // false, after a tip of its own: the former tab stays
  std::function<int()> badge;
  std::function<std::optional<ChatReminder>()> reminder;  // a tap on it enters the tab first
};
const CircleChatTab& circleChatTab();

// A button in the row that "+" opens.
struct ChatButton {
  std::string name, icon;
  int order = 50;  // share is 10, mention 20, red packet 30, horn 40
  std::function<void(const ChatTarget& shown)> pressed;
  std::function<bool(const ChatTarget& shown)> isOffered = {};  // absent: on every tab
};

std::vector<ChatButton>& chatButtons();

struct ChatButtonEntry {
  ChatButtonEntry(ChatButton button);
};

// The menu of a tapped player.
void showSenderActions(const engine::Owner& owner, const EventName::CLICK_SOMEBODY_HEAD& sender);
// Asks what kind of thing to share, and opens its chooser with this load data.
void showShareList(const engine::Owner& owner, ChatShareMod share);

}  // namespace kite
