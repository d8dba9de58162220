#pragma once
#include "kite/kit/screen/base_page.h"

// The ways into a private conversation.
namespace kite {

// A row for each conversation, those with unread messages first.
std::unique_ptr<BasePage> singleChatListPage();
// The friends with whom the player can begin one.
std::unique_ptr<BasePage> friendListPage();

}  // namespace kite
