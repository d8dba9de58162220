#pragma once
#include "kite/manager/chat/chat_links.h"
#include "kite/manager/chat/chat_text.h"
#include "look/texts.h"

// The small things that chat lines are made of.
namespace kite {

inline engine::TextStyle chatTextStyle(float size = chatContentSize) {
  return look::quietText(size, COLOR_NORMAL_CHAT);
}

// Markup whose links can be tapped.
engine::Ref<engine::Label> chatLabel(RichPieces pieces, engine::TextStyle style,
                                     LinkContext context = {});
engine::Ref<engine::Label> chatLabel(std::string_view markup,
                                     engine::TextStyle style = chatTextStyle(),
                                     LinkContext context = {});

// Badges behind a name. Both are nothing for 0.
engine::NodeRef createVipNode(std::int32_t level);
engine::NodeRef createJunXianNode(std::int32_t junxian);

// The content of a voice message's bubble. A tap plays the clip.
engine::NodeRef createAudioNode(const ChatMessage& message, bool isOwn);

}  // namespace kite
