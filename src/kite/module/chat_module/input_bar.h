#pragma once
#include "kite/event/chat/chat.h"
#include "kite/kit/screen/base_page.h"
#include "look/widgets/button.h"

namespace kite {

class ComposeBox;

// Where the player writes or speaks a message, with the row of extra buttons and the tag of the
// player to mention. What is written for one channel or peer waits there, also while the window is
// closed, and never stands before other readers.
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

  struct Draft {
    std::string typed;
    std::optional<EventName::AT_SOMEBODY> mention;
  };
  Draft& draftFor(const ChatTarget& target) { return _drafts[{target.channel, target.roleId}]; }

  const std::function<void()> _sent;
  ChatTarget _target;
  std::map<std::pair<std::int32_t, std::int64_t>, Draft> _drafts;  // by tab and peer
  std::optional<EventName::AT_SOMEBODY> _currAtRoleInfo;
  bool _isVoiceMode = false, _isShowExBtn = false;

  engine::Ref<ComposeBox> _compose;
  engine::Ref<look::Button> _toVoice, _toKeyboard, _send;
  engine::NodeRef _writing, _talking;
  const engine::BoxRef _above = engine::column({.gap = 8, .across = engine::Align::Fill}, {});
};

}  // namespace kite
