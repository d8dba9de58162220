#pragma once
#include "engine/node.h"
#include "kite/event/chat/chat.h"

namespace kite {

// One message in a chat list: the sender's head, a title line, and a bubble with the content. The
// player's own messages stand on the right.
engine::NodeRef chatCell(const ChatRef& message);
// A message on less room: a name before a bubble.
engine::NodeRef quickChatCell(const ChatRef& message);

}  // namespace kite
