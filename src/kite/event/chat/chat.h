#pragma once
#include <memory>

#include "engine/geometry.h"
#include "kite/message/chat/chat.h"

// The windows of the chat, and what its parts tell each other.
namespace kite {

// A message as the client keeps it. All lists that hold it share the one record.
struct ChatMessage : ChatData {
  bool isSys = false;       // the system speaks inside a private conversation
  bool isTran = false;      // the translation is shown
  std::string newMsg = {};  // the translation

  const std::string& shownText() const { return isTran ? newMsg : contentInfo.msg; }
  bool isVoice() const { return contentInfo.voiceId != 0; }
  bool isFromSystem() const { return isSys || senderInfo.playerId <= 1; }
  bool isHorn() const { return noticeType == 1 && senderInfo.level != 0; }
};
using ChatRef = std::shared_ptr<ChatMessage>;

// Where a message goes: a tab of the chat window, and the peer if that is a private conversation.
struct ChatTarget {
  std::int32_t channel = WorldChannel;
  std::int64_t roleId = 0;
  std::string roleName = {};
};

struct ChatMod {
  std::int32_t tabId = 0;  // 0: where unread messages wait
  std::int64_t playerId = 0;
  std::string playerName = {};
};

struct ChatNoticeMod {};  // the ticker and the barrage
struct QuickChatMod {};   // the latest lines above the main screen's lower bar

struct EmojiMod {
  static constexpr std::int32_t forReports = 1;
  std::int32_t openType = 0;
  float bottom = 175;  // of the panel, on the screen
};

// Chooses a player to mention.
struct ChatAtListMod {
  std::int32_t channel = WorldChannel;
};

// Shown while the talk button is held.
struct RecordMod {
  ChatTarget to = {};
  engine::Point pos = {};  // of the press
};

namespace GameDef {
enum ChatShareKind : std::int32_t {
  CHAT_SHARE_1 = 1,  // carriers
  CHAT_SHARE_2,      // officers
  CHAT_SHARE_3,      // weapon parts
  CHAT_SHARE_4,      // units
  CHAT_SHARE_5,      // battle reports
  CHAT_SHARE_6,      // commander equipment
};
}  // namespace GameDef

// Chooses one of the player's own things to share.
struct ChatShareMod {
  std::int32_t type = GameDef::CHAT_SHARE_1;
  ChatTarget data = {};
  bool isForPost = false;  // the choice raises REPORT_SEND_MSG and is not sent to the chat
};

// Where a player was tapped, which decides what the menu about that player offers.
enum class ChatShowType : std::uint8_t { Chat, Circle, CrossServer };

namespace EventName {

struct Chat_AddToList {
  std::int32_t list;
  ChatRef chatData;
};
struct Chat_Update_Unread {};  // some count has changed
struct Chat_Show_Tab {
  ChatMod tab;
};
struct CHAT_LIST_CLEARED {
  std::int32_t list;
};
struct DEL_SILIAO {
  std::int64_t playerId;
};
struct CHAT_CHANGE_TRANSLATION {
  ChatRef chatData;
};

// These add to the message that the player is writing.
struct Chat_SelectEmoji {
  std::int32_t emojiId;
};
struct Chat_SelectPlayer {
  std::int64_t id;
  std::string name;
};
struct Chat_SelectItem {
  std::int32_t id;
};
struct AT_SOMEBODY {
  std::int64_t id;
  std::string name;
};

struct SOMEBODY_AT_ME {
  ChatRef chatData;
};
// The player has seen this message, or it is gone. If it was the pending mention, that is now read.
struct CHECK_IS_CURR_AT_INFO {
  ChatRef chatData;
};
struct CLICK_SOMEBODY_HEAD {
  std::int64_t id;
  std::string name;
  ChatShowType showType = ChatShowType::Chat;
};

struct CHAT_SHOW_DANMU {
  ChatRef chatData;
};
struct CHAT_SHOW_NOTICE {
  std::int32_t id;
  ChatRef chatData;
};
// A corps that the player could join is recruiting.
struct GOTO_TEAMHELP {
  std::int64_t corpsId;
  std::int32_t head;
  std::string playerName, corpsName, text;
};

struct RECORD_RELEASED {
  engine::Point pos;
};

// For the post that the player is writing in the battle-report circle.
struct REPORT_SEND_MSG {
  std::string content, comment;
};
struct REPORT_SEND_EMOJI {
  std::int32_t emojiId;
};

}  // namespace EventName
}  // namespace kite
