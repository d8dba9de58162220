/*
 * Copies the lists and private conversations of ChatLists into text storage and rebuilds them
 * later as fresh message objects. Loading replaces what the lists hold. Private conversations have
 * two layouts, one key per peer with an index of peers, or a single key for all, and both pass
 * through Base64. Server and role must be known first, since the keys are built from them.
 */
#include "kite/manager/chat/chat_store.h"

#include "engine/storage.h"
#include "kite/data/digest.h"
#include "kite/manager/chat/chat_manager.h"
#include "kite/manager/login/login_manager.h"
#include "kite/manager/role/role_manager.h"

namespace kite {
namespace {

using Stored = std::vector<ChatData>;
using StoredPeers = std::map<std::int64_t, std::int64_t>;
constexpr std::size_t mostStoredPeers = 10;

ChatLists& lists() { return the<ChatManager>().lists; }

Stored stored(const ChatLists::Messages& messages) {
  Stored all;
  for (const auto& message : messages) all.push_back(*message);
  return all;
}

ChatLists::Messages loaded(const Stored& all) {
  ChatLists::Messages messages;
  for (const auto& data : all) messages.push_back(std::make_shared<ChatMessage>(ChatMessage{data}));
  return messages;
}

// Writes nothing while the role id is 0, as the key would then belong to no role.
template <class Record>
void writeEncoded(const std::string& suffix, const Record& record) {
  if (the<RoleManager>().getRoleId() == 0) return;
  the<engine::Storage>().setText(chatStorageKey(suffix), encodeBase64(storedText(record)));
}

template <class Record>
bool readEncoded(const std::string& suffix, Record& record) {
  const auto text = decodeBase64(the<engine::Storage>().text(chatStorageKey(suffix)));
  return text && readStored(*text, record);
}

// The peer that has been silent longest, once there are too many; else 0.
std::int64_t peerToDrop() {
  const auto& all = lists().conversations();
  if (all.size() <= mostStoredPeers) return 0;
  // The last message dates the conversation, so back() needs at least one message in each.
  const auto newest = [](const auto& entry) { return entry.second.back()->contentInfo.sendTime; };
  return std::ranges::min_element(all, {}, newest)->first;
}

}  // namespace

std::string chatStorageKey(std::string_view suffix) {
  return the<LoginManager>().getCurServer().server +
         std::to_string(the<RoleManager>().getRoleId()) + std::string(suffix);
}

void saveChatList() {
  std::map<std::int32_t, Stored> all;
  for (std::int32_t list = PrivateList; list <= KuaFu2List; ++list)
    all[list] = stored(lists().getChatList(list));
  the<engine::Storage>().setText(chatStorageKey("ChatListData"), storedText(all));
}

void getLocalChatList() {
  std::map<std::int32_t, Stored> all;
  readStored(the<engine::Storage>().text(chatStorageKey("ChatListData")), all);
  // all[list] creates an absent entry, so a list that was not stored is set to empty.
  for (std::int32_t list = PrivateList; list <= KuaFu2List; ++list)
    lists().setChatList(list, loaded(all[list]));
}

// The conversation is read from the lists, so the new message must be there before this call. The
// index is rewritten only for a peer it lacks; if that makes eleven conversations, the one silent
// longest leaves it.
void dumpSiliao(const ChatData& chatData) {
  const auto peer = ChatLists::getReceiverPlayerId(chatData);
  StoredPeers peers;
  readEncoded("SiliaoIdList", peers);
  if (peers.emplace(peer, peer).second) {
    peers.erase(peerToDrop());
    writeEncoded("SiliaoIdList", peers);
  }
  writeEncoded("Siliao" + std::to_string(peer), stored(lists().getSiLiao(peer)));
}

void loadSiliao() {
  StoredPeers peers;
  if (!readEncoded("SiliaoIdList", peers)) return;
  ChatLists::Conversations all;
  for (const auto& [peer, same] : peers) {
    // A peer whose text is absent or unreadable is passed over, and the others still load.
    if (Stored messages; readEncoded("Siliao" + std::to_string(peer), messages))
      all[peer] = loaded(messages);
  }
  lists().setConversations(all);
}

void dumpSiliaoOld() {
  std::map<std::int64_t, Stored> all;
  for (const auto& [peer, messages] : lists().conversations()) all[peer] = stored(messages);
  all.erase(peerToDrop());
  writeEncoded("Siliao", all);
}

void loadSiliaoOld() {
  std::map<std::int64_t, Stored> read;
  if (!readEncoded("Siliao", read)) return;
  ChatLists::Conversations all;
  for (const auto& [peer, messages] : read) all[peer] = loaded(messages);
  lists().setConversations(all);
}

}  // namespace kite
