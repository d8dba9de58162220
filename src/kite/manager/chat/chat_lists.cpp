/*
 * Takes in each received message, finishes its text, files it and tells the rest of the game about
 * it through events. addChatData is the way in: it appends to a kept list, files private messages
 * under the other party as well, and raises barrage lines, mentions and notices. Unread counts are
 * separate: the caller adds them with addUnRead, under a list number or a peer's id in one shared
 * map. All state belongs to the login, except the conversations' unread counts and the time of the
 * last read mention, which also go to storage.
 */
#include "kite/manager/chat/chat_lists.h"

#include "engine/storage.h"
#include "kite/config/chat/chat.h"
#include "kite/core/find.h"
#include "kite/event/role/role.h"
#include "kite/kit/edition.h"
#include "kite/manager/build/build_manager.h"
#include "kite/manager/chat/chat_manager.h"
#include "kite/manager/chat/chat_store.h"
#include "kite/manager/chat/share_manager.h"
#include "kite/manager/corps/team_treasure_manager.h"
#include "kite/manager/role/role_manager.h"
#include "kite/message/service/friends.h"
#include "kite/rule/corps/corps.h"

namespace kite {
namespace {

constexpr std::int64_t highestListKey = 100;  // the keys above it are peers
constexpr int barrageLevel = 20;
const ChatLists::Messages noMessages;

std::string unreadKey(std::int64_t playerId) {
  return chatStorageKey("unread" + std::to_string(playerId));
}

// Drops the oldest message once the list is over its limit, so a list that was appended to is
// never empty.
void append(ChatLists::Messages& list, const ChatRef& message) {
  list.push_back(message);
  if (list.size() > keptChatMessages) list.erase(list.begin());
}

// Turns a share payload into markup and puts the mention in front.
void completeText(ChatMessage& message) {
  // Edits the shared message in place. It must run just once for a message, because a second pass
  // would put the mention in front again.
  auto& content = message.contentInfo;
  if (content.type == PayloadContent && isAbroad()) {
    const bool isContact = content.msg.starts_with(std::to_string(GameDef::SHARE_TYPE_20) + "|");
    if (auto text = expandShare(content.msg, message.senderInfo.name); !text.empty()) {
      content.msg = std::move(text);
      // A shared contact gets no mention in front. If the payload can't be expanded, the code goes
      // on with the raw text instead.
      if (isContact) return;
    }
  }
  content.msg = content.atName + content.msg;
  if (message.channel != CorpsChannel) return;
  TeamTreasureManager::chatDataDealWith(content.msg, [](std::int32_t id) {
    const auto* notice = config<GongGaoCfg>().find(id);
    return notice ? getLang(notice->content) : "";
  });
}

// Voice clips and lines with sender id 0 stay out, and nothing flies by while a chat window is
// open, while the barrage is switched off or paused, or below level 20.
bool goesToBarrage(const ChatMessage& message) {
  return !message.isVoice() && message.senderInfo.playerId != 0 && !isOpen<ChatMod>() &&
         !isOpen<QuickChatMod>() && the<ChatManager>().getDanmuIsOpen() &&
         the<RoleManager>().getLevel() >= barrageLevel;
}

}  // namespace

void ChatLists::registerAll() {
  on<EventName::ROLE_ID_INIT>([this] {
    _session->atMeLastReadTime = the<engine::Storage>().number(chatStorageKey("readTime"));
  });
  on<EventName::CHECK_IS_CURR_AT_INFO>(&ChatLists::checkIsCurrAtInfo);
  // Who is blocked disappears from the public lists, with what they have said so far.
  on<FriendsAddBlackListRsp>([this](auto& added) {
    // The test for null comes first because lastChat and currAtMsg, which go through the same
    // check, may be empty.
    const auto isGone = [&](const ChatRef& message) {
      return message && std::ranges::count(added.blackList, message->senderInfo.playerId,
                                           &BlacklistEntry::id) > 0;
    };
    if (isGone(_session->lastChat)) _session->lastChat = nullptr;
    if (isGone(_session->currAtMsg)) _session->currAtMsg = nullptr;
    for (auto& [list, messages] : _session->lists)
      if (list != PrivateList && std::erase_if(messages, isGone) > 0)
        dispatchEvent(EventName::CHAT_LIST_CLEARED{list});
    dispatchEvent(EventName::Chat_Update_Unread{});
  });
}

void ChatLists::addChatData(const ChatRef& message, Notify notify, Missed missed) {
  // Comes before everything else, since the lists, the listeners and the ticker all read the
  // finished text.
  completeText(*message);
  if (notify == Notify::Yes) _session->lastChat = message;
  const auto list = chatListOf(*message);
  // A message whose list lies outside this range isn't kept, but it still goes through the steps
  // below.
  if (list >= PrivateList && list <= KuaFu2List) append(_session->lists[list], message);

  if (message->channel == PrivateChannel) {
    // Private messages are kept twice: in the list of all private messages above, and in the
    // conversation with their peer.
    saveSiliaoToClient(message);
  } else if (missed == Missed::No) {
    if (goesToBarrage(*message)) dispatchEvent(EventName::CHAT_SHOW_DANMU{message});
    if (mentionsPlayer(*message)) {
      _session->currAtMsg = message;
      dispatchEvent(EventName::SOMEBODY_AT_ME{message});
    }
  }
  if (notify == Notify::Yes) dispatchEvent(EventName::Chat_AddToList{list, message});
  announce(message, missed);
}

// Hands a message that begins with a notice to the ticker.
void ChatLists::announce(const ChatRef& message, Missed missed) {
  // Lines that a player typed are sent with this flag set, so a notice tag in them does not reach
  // the ticker.
  if (message->isNormalChat == 1) return;
  const auto pieces = splitMarkup(message->contentInfo.msg);
  const auto first = std::ranges::find_if(pieces, &MarkupPiece::isClosed);
  if (first == pieces.end() || first->tag != 'g') return;
  const auto fields = SpanFields::ofSpan(first->text);
  const auto id = fields.value(1);
  if (id == GongGaoCfg::recruitment && missed == Missed::No) offerCorps(fields);
  // Free text needs no config row; any other notice needs one that has show set to 1.
  const auto* notice = config<GongGaoCfg>().find(id);
  if (id == GongGaoCfg::freeText || (notice && notice->show == 1))
    dispatchEvent(EventName::CHAT_SHOW_NOTICE{id, message});
}

void ChatLists::offerCorps(const SpanFields& notice) {
  constexpr double gapSeconds = 120;
  const auto& player = the<RoleManager>();
  const auto* building = the<BuildManager>().getBuildDataById(corpsBuilding);
  if (notice.size() < 2 || player.isInGroup() || !building || building->lv == 0) return;
  // The player has to be above the level in field 7, while the power in field 8 only has to be
  // reached: with 10 in field 7, level 10 is refused and 11 passes.
  if (player.getLevel() < recruitLevel || player.getLevel() <= notice.id(7)) return;
  if (player.getPower() < notice.id(8)) return;
  // The time is noted even if the offer is then dropped, so the gap starts again: notices at 0,
  // 100 and 200 seconds bring one offer, the first.
  const auto last = std::exchange(_session->lastRecruitment, getTimerS());
  if (last && getTimerS() - *last < gapSeconds) return;
  dispatchEvent(EventName::GOTO_TEAMHELP{notice.id(4), notice.value(6), notice.text(5),
                                         notice.text(2), notice.text(3)});
}

const ChatLists::Messages& ChatLists::getChatList(std::int32_t list) const {
  const auto found = _session->lists.find(list);
  return found == _session->lists.end() ? noMessages : found->second;
}

// Replaces a list and drops what still refers to its old messages: the unread count, the pending
// mention and the last line. For the private list the counts of the conversations remain, as they
// are kept by peer id.
void ChatLists::setChatList(std::int32_t list, Messages messages) {
  _session->lists[list] = std::move(messages);
  _session->unread.erase(list);
  if (_session->currAtMsg && chatListOf(*_session->currAtMsg) == list)
    _session->currAtMsg = nullptr;
  if (_session->lastChat && chatListOf(*_session->lastChat) == list) _session->lastChat = nullptr;
  dispatchEvent(EventName::CHAT_LIST_CLEARED{list});
  dispatchEvent(EventName::Chat_Update_Unread{});
}

void ChatLists::saveSiliaoToClient(const ChatRef& message) {
  const auto peer = getReceiverPlayerId(*message);
  // Only a line that the peer wrote carries the peer's full details. A system line just borrows
  // the peer's id and name, and would overwrite the details with less.
  if (message->senderInfo.playerId == peer && !message->isSys)
    _session->peers[peer] = message->senderInfo;
  append(_session->conversations[peer], message);
}

// Refiles message by message, so the length limit and the peer details are applied again. The
// argument must not be the map that conversations() returns, because that one is emptied first.
void ChatLists::setConversations(const Conversations& conversations) {
  _session->conversations.clear();
  for (const auto& [peer, messages] : conversations)
    for (const auto& message : messages) saveSiliaoToClient(message);
}

std::vector<ChatLists::Conversation> ChatLists::getSiLiaoList() const {
  std::vector<Conversation> all;
  for (const auto& [id, messages] : _session->conversations) {
    const auto* peer = getPlayerInfo(id);
    // Until the peer's details are known, the name comes from the address of the newest message.
    // back() is valid because a conversation is created only together with its first message.
    all.push_back(
        {id, peer ? peer->name : messages.back()->toName, messages.back(), getUnRead(id)});
  }
  std::ranges::sort(all, [](const Conversation& a, const Conversation& b) {
    // The first two fields have a and b swapped, which sorts them downwards: 3 unread come before
    // 1, and with equal counts the later time comes first. The sender's id isn't swapped and sorts
    // upwards.
    return std::tie(b.unread, b.chatData->contentInfo.sendTime, a.chatData->senderInfo.playerId) <
           std::tie(a.unread, a.chatData->contentInfo.sendTime, b.chatData->senderInfo.playerId);
  });
  return all;
}

const ChatLists::Messages& ChatLists::getSiLiao(std::int64_t playerId) const {
  const auto found = _session->conversations.find(playerId);
  return found == _session->conversations.end() ? noMessages : found->second;
}

const ChatPlayerInfo* ChatLists::getPlayerInfo(std::int64_t playerId) const {
  return findIn(_session->peers, playerId);
}

// For the player's own message the other party is the addressee, otherwise the sender. This id is
// the key of the conversation and of its unread count.
std::int64_t ChatLists::getReceiverPlayerId(const ChatData& message) {
  const auto sender = message.senderInfo.playerId;
  return sender == the<RoleManager>().getRoleId() ? message.toId : sender;
}

void ChatLists::delSiLiao(std::int64_t playerId) {
  // This is a reference to the session's field, so it turns null with the reset below and must not
  // be used after it.
  const auto& last = _session->lastChat;
  if (last && last->toId != 0 && getReceiverPlayerId(*last) == playerId) {
    _session->lastChat = nullptr;
    dispatchEvent(EventName::Chat_Update_Unread{});
  }
  _session->conversations.erase(playerId);
  _session->peers.erase(playerId);
  the<ChatNet>().send(DelPrivateChatItemReq{playerId});
}

void ChatLists::addUnRead(std::int64_t key, std::int64_t senderId) {
  const bool isOwn = senderId != 0 && senderId == the<RoleManager>().getRoleId();
  // Lines of the list being read and the player's own lines don't count. A sender of 0 is never
  // taken for the player.
  if (key == _session->beingRead || isOwn) return;
  ++_session->unread[key];
  keepUnRead(key);
  dispatchEvent(EventName::Chat_Update_Unread{});
}

void ChatLists::keepUnRead(std::int64_t key) const {
  // Only the counts of conversations are stored; those of the public lists end with the login.
  if (key > highestListKey) the<engine::Storage>().setNumber(unreadKey(key), getUnRead(key));
}

void ChatLists::restoreUnRead(std::int64_t playerId) {
  const auto count = int(the<engine::Storage>().number(unreadKey(playerId)));
  if (count <= 0 || playerId == _session->beingRead) return;
  // Replaces the count instead of adding to it, so it has to run before new lines are counted: 3
  // stored and then 2 new ones give 5.
  _session->unread[playerId] = count;
  dispatchEvent(EventName::Chat_Update_Unread{});
}

int ChatLists::getUnRead(std::int64_t key) const {
  int count = 0;
  // For the private list this sums all the peers' keys: peers 1001 with 2 and 1002 with 3 give 5.
  for (const auto& [counted, unread] : _session->unread)
    if (key == PrivateList ? counted > highestListKey : counted == key) count += unread;
  return count;
}

int ChatLists::getAllUnRead() const {
  return getUnRead(PrivateList) + getUnRead(WorldList) + getUnRead(CorpsList) +
         (ChatManager::isKuaFu1Open() ? getUnRead(KuaFu1List) : 0);
}

void ChatLists::stopUnRead(std::int64_t key) {
  _session->beingRead = key;
  if (_session->unread.erase(key) == 0) return;
  // Runs after the erase, so it stores 0 and the next login doesn't bring the read messages back
  // as unread.
  keepUnRead(key);
  dispatchEvent(EventName::Chat_Update_Unread{});
}

bool ChatLists::mentionsPlayer(const ChatMessage& message) const {
  auto name = mentionIn(message.contentInfo.atName).name;
  // In chat between servers "S12 Anna" becomes "Anna", which can then be compared with the role
  // name.
  if (const auto blank = name.find(' '); message.mapId >= 1 && blank != name.npos)
    name.erase(0, blank + 1);  // the server's name comes first there
  return !name.empty() && name == the<RoleManager>().getRoleName() &&
         message.contentInfo.sendTime > _session->atMeLastReadTime &&
         chatTabOf(message) != the<ChatManager>().getCurChannel();
}

void ChatLists::checkIsCurrAtInfo(EventName::CHECK_IS_CURR_AT_INFO& seen) {
  // Compares the message objects themselves, so seeing an older mention leaves a newer pending one
  // alone.
  if (!seen.chatData || seen.chatData != _session->currAtMsg) return;
  _session->currAtMsg = nullptr;
  // A time in the future would silence all mentions until then.
  the<engine::Storage>().setNumber(
      chatStorageKey("readTime"),
      std::min(seen.chatData->contentInfo.sendTime, std::int64_t(getServerTime())));
}

}  // namespace kite
