#pragma once
#include "kite/event/chat/chat.h"
#include "kite/kit/screen/base_page.h"

// What other features add to the chat window. Each entry stands in its feature's own file:
//   const ChatButtonEntry pub{{.name = "cityExpand_pub", .icon = "beer-stein", .pressed =
//   openPub}};
namespace kite {

// A bar at the upper right of the window.
struct ChatReminder {
  std::string text;
  std::function<void()> tapped;
};

// A tab with a page of its own and no input bar. Raise Chat_Update_Unread when its badge or its
// reminder has changed.
struct ChatWindowTab {
  std::int32_t tabId = 0;
  std::string name, icon;  // a text key, and a drawn icon
  std::function<std::unique_ptr<BasePage>()> page;
  std::function<bool()> gate = {};  // false, after a tip of its own: the former tab stays
  std::function<int()> badge = {};
  // While there is one, a tap on it enters this tab first.
  std::function<std::optional<ChatReminder>()> reminder = {};
};

// A button in the row that "+" opens.
struct ChatButton {
  std::string name, icon;
  int order = 50;  // share is 10, mention 20, red packet 30, horn 40
  std::function<void(const ChatTarget& shown)> pressed;
  std::function<bool(const ChatTarget& shown)> isOffered = {};  // absent: on every tab
};

// A button in the menu of a tapped player. The menu closes before it acts.
struct SenderAction {
  using Sender = EventName::CLICK_SOMEBODY_HEAD;
  std::function<std::string(const Sender&)> name;  // a text key; empty: it is not offered
  int order = 50;                                  // profile is 10, follow 30, mention 40
  std::function<void(const Sender&)> pressed;
  std::function<bool()> gate = {};  // false, after a tip of its own: the menu stays open
};

template <class Entry>
std::vector<Entry>& chatEntries() {
  static std::vector<Entry> all;
  return all;
}

template <class Entry>
struct ChatEntry {
  ChatEntry(Entry entry) {
    auto& all = chatEntries<Entry>();
    all.push_back(std::move(entry));
    if constexpr (requires { entry.order; }) std::ranges::stable_sort(all, {}, &Entry::order);
  }
};
using ChatTabEntry = ChatEntry<ChatWindowTab>;
using ChatButtonEntry = ChatEntry<ChatButton>;
using SenderActionEntry = ChatEntry<SenderAction>;

void showSenderActions(const engine::Owner& owner, const SenderAction::Sender& sender);
// Asks what kind of thing to share, and opens its chooser with this load data.
void showShareList(const engine::Owner& owner, ChatShareMod share);

}  // namespace kite
