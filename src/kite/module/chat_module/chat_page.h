#pragma once
#include "kite/event/chat/chat.h"
#include "kite/kit/screen/base_page.h"
#include "kite/module/chat_module/chat_cell.h"
#include "look/widgets/button.h"

namespace kite {

// The messages of one kept list, or of one private conversation. The page follows new messages
// unless the player has scrolled back, and it builds the older cells a few at a time.
class ChatPage : public BasePage {
 public:
  using Cell = engine::NodeRef (*)(const ChatRef&);
  explicit ChatPage(std::int32_t list, std::int64_t peer = 0, Cell cell = chatCell);
  ~ChatPage() override;

  void showPage() override;
  void hidePage() override;
  void onGotoLast();
  virtual void onGotoOneMsg(const ChatRef& message);

 protected:
  void registerAll() override;
  engine::NodeRef initUI() override;
  void doRefresh() override;
  // A page may show only some messages of its list. When it changes its mind it fills itself anew.
  virtual bool shows(const ChatMessage&) const { return true; }
  virtual void leaveOut(const ChatMessage&) {}  // a new message that it does not show
  void fill();

 private:
  class Lines;

  void loadOlder(int count);
  void addItem(const ChatRef& message);
  void showNewCount(int count);

  const std::int32_t _list;
  const std::int64_t _peer;
  const engine::Ref<Lines> _lines;
  const engine::Ref<look::Button> _newMessages;
  std::vector<ChatRef> _older;  // messages without a cell so far
  int _unReadCount = 0;
};

// The world chat, with tabs for what players say and for what the system says.
std::unique_ptr<ChatPage> worldChatPage();
// The corps chat, which invites a player without a corps to find one.
std::unique_ptr<ChatPage> groupChatPage();
// The world or the corps list in small cells.
std::unique_ptr<ChatPage> quickChatPage(std::int32_t list);
// A private conversation below the peer's name.
std::unique_ptr<ChatPage> singleChatPage(std::int64_t playerId, std::string playerName);

// The bar above a page that leads back to the list of conversations.
engine::NodeRef privateHeader(const std::string& title);

}  // namespace kite
