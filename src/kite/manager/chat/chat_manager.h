#pragma once
#include "kite/manager/chat/chat_lists.h"

namespace kite {

// A text to send. The channel is a tab of the chat window: 1, 2, 3, 10 or 11.
struct WordMsg {
  ChatTarget to;
  std::string message;  // markup, or a share payload
  std::int32_t type = GeneratedContent;
  std::string atName = {};
};

// Opens the chat of cross-server map 1 or 2 for as long as a war needs it. In the war's own file:
//   const KuaFuChatRow chatRow{CrossServerMap, [] { return KfWarlordManager::isWarlordOpen(); }};
struct KuaFuChatRow {
  KuaFuChatRow(std::int32_t mapId, std::function<bool()> isOpen);
};

// The connection to the chat server, which comes back by itself when it is lost. It sends texts and
// feeds what arrives into the lists.
class ChatManager final : public BaseManager {
 public:
  ChatLists lists;

  void reqChatServerInfo() { request(ChatServerInfoReq{}); }
  // False when nothing was sent; the player has then been told why.
  bool sendWordMsg(WordMsg params);
  // False, after a tip, while the chat server can't be reached.
  bool checkConnection();
  // Takes a message in as if the server had pushed it.
  ChatRef receive(ChatData data);  // nothing from a player on the blacklist
  static ChatPlayerInfo createChatPlayerInfo();
  void reqTranslation(const ChatMessage& message);
  static void PrivateChat(std::int64_t roleId, std::string roleName);

  // The tab that the chat window shows; 0 while it is closed.
  std::int32_t getCurChannel() const { return _session->curChannel; }
  void setCurChannel(std::int32_t tab) { _session->curChannel = tab; }
  std::int32_t getCurKfChannel() const { return _session->curKfChannel; }
  void setCurKfChannel(std::int32_t tab) { _session->curKfChannel = tab; }

  static bool isKuaFu1Open();
  static bool isKuaFu2Open();
  static bool isKuaFuOpen() { return isKuaFu1Open() || isKuaFu2Open(); }
  static bool isInQuestionActivity();
  // Whether a typed text may go to the world or a cross-server list now. A refusal tells why.
  bool checkWorldMsg(const std::string& message) const;

  // The barrage follows the player's option, and pauses after a return to the game.
  bool getDanmuIsOpen() const;

 private:
  struct Session {
    bool hasRegistered = false;
    std::int64_t ticket = 0;
    std::optional<std::int64_t> missedAfter;  // the last line before the connection broke
    std::int64_t formerLine = 0;              // the last one of the former login; 0: none
    std::deque<ChatRef> queue;
    std::int32_t curChannel = NoChatTab, curKfChannel = KuaFu1Tab;
    std::string lastWorldMsg;
    std::optional<double> lastWorldMsgTime;
    double danmuPausedUntil = 0;
  };

  void registerAll() override;
  void registerConnection();
  void registerPlayer();
  void reconnectLater();
  bool catchUp(const ChatData& line);
  void enqueue(ChatRef message);
  void onUpdateChatList();
  void onChatOfflineNotify(ChatOfflineNotify& missed);
  void onPrivateChatDataNotify(PrivateChatDataNotify& history);
  void onChatTransOrgRsp(ChatTransOrgRsp& answer);
  void markUndelivered(std::int64_t peer);
  void onCorpsChange();
  void forgetCorpsLines();
  void showOnMainScreen();

  PerLogin<Session> _session{this};
  PerRole<std::int64_t> _lastLine{this};  // the server numbers all lines in one sequence
};

}  // namespace kite
