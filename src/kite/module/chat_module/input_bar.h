#pragma once
#include "kite/event/chat/chat.h"
#include "kite/kit/screen/base_page.h"
#include "kite/rule/chat/chat.h"
#include "look/widgets/button.h"

namespace kite {

class ComposeBox;

// Where the player writes or speaks a message, with the row of extra buttons and the tag of the
// player to mention. What is written for one channel or peer waits there, also while the window is
// closed or the connection is lost, and never stands before other readers.
class ChatInputBar final : public BasePage {
 public:
  explicit ChatInputBar(std::function<void()> sent);
  ~ChatInputBar() override;

  void setTarget(ChatTarget target);
  void unload() override;

 private:
  void registerAll() override;
  engine::NodeRef initUI() override;
  void doRefresh() override;
  engine::NodeRef talkButton();
  engine::NodeRef extraButtons();
  engine::NodeRef mentionTag();
  bool takesVoice() const;
  void toggleVoice();
  void onSendMsg();

  const std::function<void()> _sent;
  ChatTarget _target{NoChatTab};
  std::string _addressee;  // the channel, and the peer or corps that reads it
  std::optional<EventName::AT_SOMEBODY> _currAtRoleInfo;
  std::map<std::string, std::optional<EventName::AT_SOMEBODY>> _mentions;  // by addressee
  bool _isVoiceMode = false, _isShowExBtn = false;

  engine::Ref<ComposeBox> _compose;
  engine::Ref<look::Button> _toVoice, _toKeyboard, _send;
  engine::NodeRef _writing, _talking;
  const engine::BoxRef _above = engine::column({.gap = 8, .across = engine::Align::Fill}, {});
};

}  // namespace kite
