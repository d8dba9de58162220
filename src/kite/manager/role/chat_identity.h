#pragma once
#include "kite/message/chat/chat.h"

namespace kite {

// The player as the sender of a chat message, from the record as it is now.
ChatPlayerInfo createChatPlayerInfo();

}  // namespace kite
