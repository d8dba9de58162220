#pragma once
#include <string>

#include "kite/message/chat/chat.h"

// Keeps chat messages on the device, for servers that send no history at the login. Every key
// begins with the server's host and the role's id, so no role finds the messages of another.
namespace kite {

std::string chatStorageKey(std::string_view suffix);

// The five kept lists.
void saveChatList();
void getLocalChatList();

// One conversation at a time. The ten peers with the newest messages are loaded again.
void dumpSiliao(const ChatData& chatData);
void loadSiliao();

// All conversations under one key, as older versions stored them.
void dumpSiliaoOld();
void loadSiliaoOld();

}  // namespace kite
