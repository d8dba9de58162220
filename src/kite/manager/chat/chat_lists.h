#pragma once
#include "kite/event/chat/chat.h"
#include "kite/game/base_manager.h"
#include "kite/rule/chat/chat.h"

namespace kite {

// The messages that were received: the kept lists, the private conversations, the unread counts and
// the pending mention.
class ChatLists final : public BaseManager {
 public:
  using Messages = std::vector<ChatRef>;  // the oldest first
  using Conversations = std::map<std::int64_t, Messages>;
  enum class Notify : bool { No, Yes };
  enum class Missed : bool { No, Yes };  // it was sent before the login

  void addChatData(const ChatRef& message, Notify notify = Notify::Yes, Missed missed = Missed::No);
  const Messages& getChatList(std::int32_t list) const;
  void setChatList(std::int32_t list, Messages messages);
  const ChatRef& getLoginLastChat() const { return _session->lastChat; }

  struct Conversation {
    std::int64_t playerId;
    std::string name;
    ChatRef chatData;  // the newest message
    int unread;
  };
  // The conversations with the most unread messages come first, then the newest.
  std::vector<Conversation> getSiLiaoList() const;
  const Messages& getSiLiao(std::int64_t playerId) const;
  const Conversations& conversations() const { return _session->conversations; }
  void setConversations(const Conversations& conversations);
  const ChatPlayerInfo* getPlayerInfo(std::int64_t playerId) const;
  void setPlayerInfo(const ChatPlayerInfo& peer) { _session->peers[peer.playerId] = peer; }
  static std::int64_t getReceiverPlayerId(const ChatData& message);  // the other party
  void delSiLiao(std::int64_t playerId);

  // Counts are kept by list number, and by the peer's id for conversations.
  void addUnRead(std::int64_t key, std::int64_t senderId = 0);
  int getUnRead(std::int64_t key) const;  // of the private list: all conversations
  int getAllUnRead() const;
  // A conversation from before the login: what had not been read then is still unread.
  void restoreUnRead(std::int64_t playerId);
  // The player is reading this list, so nothing counts there. 0: no list is being read.
  void stopUnRead(std::int64_t key);

  const ChatRef& getCurrAtMsg() const { return _session->currAtMsg; }

 private:
  struct Session {
    std::map<std::int32_t, Messages> lists;
    Conversations conversations;
    std::map<std::int64_t, ChatPlayerInfo> peers;
    std::map<std::int64_t, int> unread;
    std::int64_t beingRead = 0;
    std::int64_t atMeLastReadTime = 0;
    ChatRef currAtMsg, lastChat;
    std::optional<double> lastRecruitment;
  };

  void registerAll() override;
  void keepUnRead(std::int64_t key) const;
  void saveSiliaoToClient(const ChatRef& message);
  bool mentionsPlayer(const ChatMessage& message) const;
  void checkIsCurrAtInfo(EventName::CHECK_IS_CURR_AT_INFO& seen);
  void announce(const ChatRef& message, Missed missed);
  void offerCorps(const class SpanFields& notice);

  PerLogin<Session> _session{this};
};

}  // namespace kite
