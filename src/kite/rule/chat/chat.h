#pragma once
#include <cstddef>

#include "kite/message/chat/chat.h"
#include "kite/message/role/looks.h"
#include "kite/message/role/role.h"

// Rules of the chat that client and server share.
namespace kite {

constexpr std::size_t keptChatMessages = 30;     // in each list and conversation
constexpr std::size_t longestChatMessage = 100;  // typed characters, markup included
constexpr std::int32_t longestClipSeconds = 15;

// The kept lists. The first three have the numbers of their channels.
enum ChatList : std::int32_t { PrivateList = 1, WorldList, CorpsList, KuaFu1List, KuaFu2List };
// The tabs of the chat window. The first three have the numbers of their channels too.
enum ChatTab : std::int32_t {
  NoChatTab,
  PrivateTab,
  WorldTab,
  CorpsTab,
  ConversationsTab,
  FriendsTab,
  CircleTab,
  KuaFu1Tab = 10,
  KuaFu2Tab,
};

constexpr std::int32_t chatListOf(const ChatData& message) {
  return message.mapId == 1 ? KuaFu1List : message.mapId == 2 ? KuaFu2List : message.channel;
}
constexpr std::int32_t chatTabOf(const ChatData& message) {
  return message.mapId == 1 ? KuaFu1Tab : message.mapId == 2 ? KuaFu2Tab : message.channel;
}
constexpr bool isKuaFuTab(std::int32_t tab) { return tab == KuaFu1Tab || tab == KuaFu2Tab; }
// 0 for a tab that shows no list.
constexpr std::int32_t listOfTab(std::int32_t tab) {
  if (isKuaFuTab(tab)) return tab == KuaFu1Tab ? KuaFu1List : KuaFu2List;
  return tab >= PrivateTab && tab <= CorpsTab ? tab : 0;
}

// What a role's attributes tell about it as a sender.
ChatPlayerInfo chatPlayerInfo(std::int64_t roleId, const Role& role);
Looks looksOf(const ChatPlayerInfo& sender);

// Whether the quiz runs at this time of a day. There is none on Sundays.
bool isQuizTime(bool isSunday, double secondOfDay);
// Seconds between two messages of a player to the world and cross-server lists.
std::int32_t worldChatInterval(bool isQuiz);

// The level that it takes to write in a channel, by the language code of the player's edition. Of
// the overseas editions only the traditional Chinese one asks for a level.
std::int32_t chatLevel(std::int32_t channel, std::int32_t language, std::int32_t openDays);

}  // namespace kite
