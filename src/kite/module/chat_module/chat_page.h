#pragma once
#include "kite/event/chat/chat.h"
#include "kite/kit/screen/base_page.h"
#include "look/widgets/button.h"

namespace kite {

// The messages of one kept list, or of one private conversation. The page follows new messages
// unless the player has scrolled back, and it builds the older cells a few at a time.
class ChatPage : public BasePage {
 public:
  explicit ChatPage(std::int32_t list, std::int64_t peer = 0);
  ~ChatPage() override;

  void showPage() override;
  void hidePage() override;
  void onGotoLast();
  void onGotoOneMsg(const ChatRef& message);

 protected:
  void registerAll() override;
  engine::NodeRef initUI() override;

 private:
  class Lines;

  void fill();
  void loadOlder(int count);
  void addItem(const ChatRef& message);
  void showNewCount(int count);

  const std::int32_t _list;
  const std::int64_t _peer;
  const engine::Ref<Lines> _lines;
  const engine::Ref<look::Button> _newMessages;
  std::vector<ChatRef> _older;  // those that have no cell yet
  int _unReadCount = 0;
};

// The corps chat, which invites a player without a corps to find one.
std::unique_ptr<ChatPage> groupChatPage();
// A private conversation below the peer's name.
std::unique_ptr<ChatPage> singleChatPage(std::int64_t playerId, std::string playerName);

// The bar above a page that leads back to the list of conversations.
engine::NodeRef privateHeader(const std::string& title);

}  // namespace kite
