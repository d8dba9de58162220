/*
 * Runs the chat connection and carries lines between it and the lists. A connection starts with
 * the server's address and ticket, then registers the player, whereupon the history arrives. New
 * lines go through receive, which counts them as unread and queues them; a timer moves them from
 * the queue into the lists one at a time. History goes into the lists directly at login, while
 * after a reconnection only its missed lines take the path of new ones. The highest line id seen
 * so far tells the two kinds apart, so each path has to keep it up to date.
 */
#include "kite/manager/chat/chat_manager.h"

#include "kite/config/chat/chat.h"
#include "kite/event/event_name.h"
#include "kite/event/role/identity.h"
#include "kite/event/role/role.h"
#include "kite/kit/edition.h"
#include "kite/kit/text/typed_text.h"
#include "kite/manager/chat/chat_text.h"
#include "kite/manager/login/login_manager.h"
#include "kite/manager/main/main_manager.h"
#include "kite/manager/role/install_manager.h"
#include "kite/manager/role/role_manager.h"
#include "kite/manager/service/friends_manager.h"
#include "kite/manager/service/mail_texts.h"
#include "kite/message/error.h"
#include "sdk/sdk_manager.h"

namespace kite {
namespace {

constexpr auto queueTimer = "Chat_Update_Add_List", reconnectTimer = "Chat_Reconnect",
               warTimer = "Chat_War";
constexpr double queueSeconds = 0.1, reconnectSeconds = 3, barragePauseSeconds = 3;
constexpr std::size_t longestQueue = 100;  // a flood beyond it enters the lists at once

// Several features may open the chat of the same map, hence a multimap. It is built on first use
// because rows may be constructed before this file's statics.
std::multimap<std::int32_t, std::function<bool()>>& kuaFuChats() {
  static std::multimap<std::int32_t, std::function<bool()>> all;
  return all;
}

bool isKuaFuChatOpen(std::int32_t mapId) {
  const auto [first, last] = kuaFuChats().equal_range(mapId);
  // One open row is enough; a map without rows is closed.
  return std::any_of(first, last, [](const auto& row) { return row.second(); });
}

bool isBlocked(const ChatData& data) {
  return the<FriendsManager>().isBlack(data.senderInfo.playerId);
}

// The system speaks in a conversation under the peer's name.
ChatRef messageOf(ChatData data) {
  auto message = std::make_shared<ChatMessage>(ChatMessage{std::move(data)});
  if (message->channel == PrivateChannel && message->senderInfo.playerId == 0) {
    message->isSys = true;
    message->senderInfo.playerId = message->toId;
    message->senderInfo.name = message->toName;
  }
  return message;
}

// The warning that follows a stranger's private message about money or passwords, or nothing.
ChatRef checkIsGoldOrYuanBao(const ChatMessage& message) {
  const auto& sender = message.senderInfo;
  if (message.channel != PrivateChannel || sender.playerId == the<RoleManager>().getRoleId() ||
      !checkLegalContent(message.contentInfo.msg))
    return nullptr;
  // Carries the sender's id, so it is filed in the same conversation, and a time one second later,
  // so it stays below the message. The sum is made in double and fitted back, because adding 1 to
  // the largest 64-bit time would overflow.
  const ChatData warning{
      .channel = PrivateChannel,
      .toId = message.toId,
      .toName = message.toName,
      .senderInfo = {.playerId = sender.playerId, .name = sender.name},
      .contentInfo = {.msg = markupSpan('s', {getLang("mail_1109"), "0xfeda6e"}),
                      .sendTime = fitted<std::int64_t>(double(message.contentInfo.sendTime) + 1)}};
  return std::make_shared<ChatMessage>(ChatMessage{warning, true});
}

// Texts and clips in the order in which they were sent.
std::vector<ChatData> inOrder(std::vector<ChatData> texts, const std::vector<ChatData>& clips) {
  texts.insert(texts.end(), clips.begin(), clips.end());
  // A stable sort keeps a text ahead of a clip that has the same time.
  std::ranges::stable_sort(texts, {}, [](auto& data) { return data.contentInfo.sendTime; });
  return texts;
}

}  // namespace

KuaFuChatRow::KuaFuChatRow(std::int32_t mapId, std::function<bool()> isOpen) {
  kuaFuChats().emplace(mapId, std::move(isOpen));
}

bool ChatManager::isKuaFu1Open() { return isKuaFuChatOpen(1); }
bool ChatManager::isKuaFu2Open() { return isKuaFuChatOpen(2); }

void ChatManager::registerAll() {
  registerConnection();
  on<ChatNotify>([this](auto& push) { receive(push.chatData); });
  on<ChatVoiceNotify>([this](auto& push) { receive(push.chatData); });
  on<ChatOfflineNotify>(&ChatManager::onChatOfflineNotify);
  on<PrivateChatDataNotify>(&ChatManager::onPrivateChatDataNotify);
  on<ChatTransOrgRsp>(&ChatManager::onChatTransOrgRsp);
  on<ErrCodeArgNotify>([this](auto& refusal) {
    if (refusal.code == Code::ChatPeerBlocks || refusal.code == Code::ChatPeerUnknown ||
        refusal.code == Code::OnOwnBlacklist)
      markUndelivered(std::atoll(refusal.arg1.c_str()));
  });
  on<EventName::TEAM_CHANGE>(&ChatManager::onCorpsChange);
  on<EventName::Chat_AddToList>(&ChatManager::showOnMainScreen);
  on<EventName::Chat_Update_Unread>(&ChatManager::showOnMainScreen);
  on<EventName::APP_ENTER_FOREGROUND_EVENT>(
      [this] { _session->danmuPausedUntil = getTimerS() + barragePauseSeconds; });
}

void ChatManager::registerConnection() {
  on<ChatServerInfoRsp>([this](auto& info) {
    _session->ticket = info.ticket;
    the<ChatNet>().doConnect(the<LoginManager>().serverAddress().first, info.port);
  });
  // Restricts the handlers below to the chat connection; the game's own connection raises the same
  // events.
  const Hearing chat{.channel = ChatNet::channel};
  addEvent<EventName::NET_CONNECT_OK>(
      [this] {
        // Must be read before registerPlayer, which sets hasRegistered and brings the history that
        // raises the last line. On a reconnection the id marks where the missed lines begin; on
        // the first connection it marks where the former one ended.
        if (_session->hasRegistered)
          _session->missedAfter = *_lastLine;
        else
          _session->formerLine = *_lastLine;
        registerPlayer();
      },
      chat);
  addEvent<EventName::NET_CONNECT_ERROR>(&ChatManager::reconnectLater, chat);
  addEvent<EventName::NET_CONNECT_CLOSED>(&ChatManager::reconnectLater, chat);
}

// Also runs after a change of corps, on a connection that is already registered. With no
// connection it stops early, and the next successful connect calls it again.
void ChatManager::registerPlayer() {
  removeCaller(reconnectTimer);
  if (!the<ChatNet>().isConnected()) return;
  // The chat between servers opens and closes with the hours of their wars.
  const auto followWars = [wasOpen = isKuaFu1Open()]() mutable {
    const bool isOpen = isKuaFu1Open();
    // The state is swapped on each run, so the event goes out only when the chat opens or closes.
    // The total of unread lines depends on that state.
    if (std::exchange(wasOpen, isOpen) != isOpen) dispatchEvent(EventName::Chat_Update_Unread{});
  };
  addCaller(warTimer, followWars, 0, 1);
  // isFirst is true once per login: exchange returns the old false on the first registration and
  // true on later ones.
  the<ChatNet>().send(
      ChatRegisterReq{.isFirst = !std::exchange(_session->hasRegistered, true),
                      .lggId = languageCode(),
                      .playerInfo = createChatPlayerInfo(),
                      .transAuto = the<InstallManager>().isOn(PlayerOption::Translation),
                      .deviceId = the<sdk::SDKManager>().getDeviceInfo()["deviceId"],
                      .ticket = _session->ticket});
}

// Asks for the server info again instead of reusing the old address, which brings a new ticket
// with it. That request goes over the game's connection, so it is skipped while that is down.
void ChatManager::reconnectLater() {
  const auto askAgain = [this] {
    if (the<Net>().isConnected()) reqChatServerInfo();
  };
  addCaller(reconnectTimer, askAgain, 1, reconnectSeconds);
}

bool ChatManager::checkConnection() {
  if (the<ChatNet>().isConnected()) return true;
  showTip("chat_offline");
  reconnectLater();
  return false;
}

void ChatManager::onCorpsChange() {
  // Without this mark catchUp leaves the history to its caller, which files it without counting it
  // as unread.
  _session->missedAfter.reset();  // what the new corps has written before is no news
  forgetCorpsLines();
  registerPlayer();
}

void ChatManager::forgetCorpsLines() {
  // Lines still waiting in the queue have to go too, or the timer would put them into the emptied
  // list.
  std::erase_if(_session->queue, [](auto& line) { return line->channel == CorpsChannel; });
  lists.setChatList(CorpsList, {});
}

ChatPlayerInfo ChatManager::createChatPlayerInfo() {
  const auto& player = the<RoleManager>();
  auto info = chatPlayerInfo(player.getRoleId(), role());
  info.name = player.getRoleName();
  info.isInstructor = player.getInstr();
  info.isLeader = player.getLeader();
  EventName::SITTING_PUB pub;
  // The event serves as a question: a listener can write the city into it, and it is read right
  // after the dispatch.
  dispatchEvent(pub);
  info.pubCityId = pub.cityId;
  return info;
}

bool ChatManager::sendWordMsg(WordMsg params) {
  const auto tab = params.to.channel;
  const auto text = nl2Str(trimmed(params.message));
  if (text.empty()) showTip("chat_0028");
  // The connection is checked last, so its tip and the reconnection come only for a message that
  // could otherwise be sent. The interval of checkWorldMsg isn't applied here; that is up to the
  // caller.
  if (text.empty() || listOfTab(tab) == 0 || !checkConnection()) return false;

  // Chat between servers travels on the world channel and is told apart by mapId: the first such
  // tab gives 1 and the next one 2, while 0 stands for the ordinary channels.
  ChatData data{.channel = isKuaFuTab(tab) ? WorldChannel : tab,
                .mapId = isKuaFuTab(tab) ? tab - KuaFu1Tab + 1 : 0,
                .isNormalChat = params.type == TypedContent,
                .senderInfo = createChatPlayerInfo(),
                .contentInfo = {.type = params.type,
                                .msg = text,
                                .sendTime = std::int64_t(getServerTime()),
                                .atName = std::move(params.atName)}};
  if (data.mapId == 0) data.senderInfo.isBackPlayer = the<RoleManager>().isBackPlayer();
  if (tab == PrivateTab) {
    data.toId = params.to.roleId;
    data.toName = std::move(params.to.roleName);
  }
  if (!the<ChatNet>().send(ChatReq{data})) return false;
  if (data.channel == WorldChannel && params.type == TypedContent) {
    // Stores the text as it was passed in, not the trimmed one, because checkWorldMsg compares it
    // with its own argument. A message that couldn't be sent has already returned and doesn't
    // start the interval.
    _session->lastWorldMsg = params.message;
    _session->lastWorldMsgTime = getTimerS();
  }
  // The server sends it only to the peer.
  if (tab == PrivateTab) receive(std::move(data));
  return true;
}

bool ChatManager::isInQuestionActivity() {
  const double now = getServerTime();
  return isQuizTime(getDayOfWeek(now) == 0, now - double(getZeroTime(now)));
}

bool ChatManager::checkWorldMsg(const std::string& message) const {
  const bool isQuiz = isInQuestionActivity();
  // During the quiz the same text may be sent twice in a row; the interval applies at all times.
  if (!isQuiz && message == _session->lastWorldMsg) {
    showTip("chat_0029");
    return false;
  }
  if (!_session->lastWorldMsgTime) return true;
  const int interval = worldChatInterval(isQuiz);
  const double passed = getTimerS() - *_session->lastWorldMsgTime;
  // Cutting off the fraction rounds the rest up: with an interval of 10 and 3.4 seconds passed the
  // tip says 7, and it never says 0.
  if (passed < interval) showTip("chat_0030", interval - int(passed));
  return passed >= interval;
}

// Every new connection brings the history. After a reconnection, the lines in it that were missed
// arrive like new ones. Returns false for the history of the login, which the caller adds.
bool ChatManager::catchUp(const ChatData& line) {
  *_lastLine = std::max(*_lastLine, line.contentInfo.transId);
  if (!_session->missedAfter) return false;
  // The player's own private lines and voice clips were already in the chat when they were sent,
  // and would appear twice.
  const bool wasShownAtOnce = line.senderInfo.playerId == the<RoleManager>().getRoleId() &&
                              (line.channel == PrivateChannel || line.contentInfo.voiceId != 0);
  if (line.contentInfo.transId > *_session->missedAfter && !wasShownAtOnce) receive(line);
  return true;
}

// The player's own private lines are shown before the server has accepted them. A peer who refuses
// one refuses all that follow, so the refusals mark these lines from the last one back.
void ChatManager::markUndelivered(std::int64_t peer) {
  // Copies the references, not the messages, so the mark below reaches the kept line. The queue is
  // added at the end because the refused line may not have entered the lists yet.
  auto lines = lists.getSiLiao(peer);
  lines.insert(lines.end(), _session->queue.begin(), _session->queue.end());
  // An empty newMsg means not yet marked, so a second refusal skips the last line and marks the
  // one before it.
  const auto refused = std::find_if(lines.rbegin(), lines.rend(), [&](const ChatRef& line) {
    return line->channel == PrivateChannel && line->toId == peer && line->newMsg.empty();
  });
  if (refused == lines.rend()) return;
  ChatMessage& line = **refused;
  line.isTran = true;
  line.newMsg = (line.isVoice() ? "" : line.contentInfo.msg + "\n") +
                markupSpan('s', {getLang("chat_undelivered"), "0xf0524a"});
  dispatchEvent(EventName::CHAT_CHANGE_TRANSLATION{*refused});
}

ChatRef ChatManager::receive(ChatData data) {
  *_lastLine = std::max(*_lastLine, data.contentInfo.transId);
  // Blocked lines are dropped only after their id has been noted, so a reconnection doesn't treat
  // them as missed.
  if (isBlocked(data)) return nullptr;
  const auto message = messageOf(std::move(data));
  const auto sender = message->senderInfo.playerId;
  if (message->channel == PrivateChannel) {
    lists.addUnRead(ChatLists::getReceiverPlayerId(*message), sender);
  } else if (message->channel == WorldChannel || message->channel == CorpsChannel) {
    lists.addUnRead(chatListOf(*message), sender);
  }
  // Made before the message is queued, from the text as it was sent. It follows directly behind
  // its message and adds nothing to the unread count.
  const auto warning = checkIsGoldOrYuanBao(*message);
  enqueue(message);
  if (warning) enqueue(warning);
  return message;
}

void ChatManager::enqueue(ChatRef message) {
  _session->queue.push_back(std::move(message));
  addCaller(queueTimer, [this] { onUpdateChatList(); }, 0, queueSeconds);
  // Each line over the limit pushes the oldest one out at once, so the queue stays at 100 during a
  // flood.
  if (_session->queue.size() > longestQueue) onUpdateChatList();
}

void ChatManager::onUpdateChatList() {
  auto& queue = _session->queue;
  // With one line left this run empties the queue, so the timer ends here and the next enqueue
  // starts it again.
  if (queue.size() <= 1) removeCaller(queueTimer);
  if (queue.empty()) return;
  const auto message = std::move(queue.front());
  // Taken out before the lists raise their events, so a listener that queues another line finds
  // the queue in order.
  queue.pop_front();
  lists.addChatData(message);
}

void ChatManager::onChatOfflineNotify(ChatOfflineNotify& missed) {
  auto all = inOrder(missed.messageList, missed.voiceMessageList);
  // The history of a new corps also has what was written since the player joined.
  if (missed.channel == CorpsChannel && !_session->missedAfter) forgetCorpsLines();
  // Collected first so that the last line is known: it alone is announced with Notify::Yes, and
  // the views refresh once instead of once per line.
  std::vector<ChatRef> shown;
  for (auto& data : all) {
    // The channel and the addressee come from the envelope and must be set before catchUp and
    // messageOf, which both look at the channel.
    data.channel = missed.channel;
    data.toId = missed.toId;
    data.mapId = missed.mapId;
    if (!catchUp(data) && !isBlocked(data)) shown.push_back(messageOf(data));
  }
  for (const auto& line : shown)
    lists.addChatData(line, ChatLists::Notify(line == shown.back()), ChatLists::Missed::Yes);
}

void ChatManager::onPrivateChatDataNotify(PrivateChatDataNotify& history) {
  for (const auto& peer : history.chatDataList) {
    if (peer.peer.playerId != 0) lists.setPlayerInfo(peer.peer);
    std::vector<ChatData> lost;  // with the connection on which the server had sent them
    for (auto& data : inOrder(peer.messageList, peer.voiceMessageList)) {
      data.channel = PrivateChannel;
      data.mapId = 0;
      data.toId = peer.toId;
      data.toName = peer.toName;
      if (catchUp(data)) continue;
      if (_session->formerLine != 0 && data.contentInfo.transId > _session->formerLine &&
          data.senderInfo.playerId == peer.toId) {
        lost.push_back(std::move(data));
        continue;
      }
      const auto message = messageOf(std::move(data));
      if (isBlocked(*message)) continue;
      // The list builds the warning before the loop starts, so it is judged by the original text
      // and not by the one that addChatData has completed.
      for (const auto& line : {message, checkIsGoldOrYuanBao(*message)})
        if (line) lists.addChatData(line, ChatLists::Notify::No, ChatLists::Missed::Yes);
    }
    // The stored count has to come back before the lost lines are received, since restoring
    // replaces the count and receiving adds to it.
    if (!lists.getSiLiao(peer.toId).empty()) lists.restoreUnRead(peer.toId);
    for (auto& line : lost) receive(std::move(line));
  }
}

void ChatManager::reqTranslation(const ChatMessage& message) {
  const auto& content = message.contentInfo;
  if (checkConnection())
    the<ChatNet>().send(ChatTransOrgReq{content.transId, getCurChannel(), content.transAuto == 0});
}

void ChatManager::onChatTransOrgRsp(ChatTransOrgRsp& answer) {
  // A conversation may reach further back than the list of all private messages.
  auto messages = lists.getChatList(listOfTab(getCurChannel()));
  if (getCurChannel() == PrivateTab) {
    for (const auto& [peer, conversation] : lists.conversations())
      messages.insert(messages.end(), conversation.begin(), conversation.end());
  }
  // The answer names only the line's id and the search covers the tab shown now, so an answer that
  // comes after a change of tab may find nothing and is dropped.
  const auto found = std::ranges::find(messages, answer.transId,
                                       [](auto& message) { return message->contentInfo.transId; });
  if (found == messages.end()) return;
  // Fields count from 1 and languages from 0, so language 0 takes the first field.
  const auto language = SpanFields(getLang("chat_0033"), '|').text(std::size_t(answer.lggId) + 1);
  const auto note = answer.lggId == ChatTransOrgRsp::noTranslator ? getLang("chat_no_translator")
                                                                  : getLang("chat_0032", language);
  (*found)->isTran = true;
  (*found)->newMsg = answer.text + "\n" + markupSpan('s', {note, "0x00ff00"});
  dispatchEvent(EventName::CHAT_CHANGE_TRANSLATION{*found});
}

void ChatManager::PrivateChat(std::int64_t roleId, std::string roleName) {
  ChatMod conversation{PrivateTab, roleId, std::move(roleName)};
  // An open chat window is switched to the conversation instead of being opened a second time.
  if (isOpen<ChatMod>()) return dispatchEvent(EventName::Chat_Show_Tab{std::move(conversation)});
  open(std::move(conversation));
}

bool ChatManager::getDanmuIsOpen() const {
  return the<InstallManager>().isDanmuOpen() && getTimerS() >= _session->danmuPausedUntil;
}

// Hears both events because the last line and the unread total change independently. Without a
// last line, for example after its sender was blocked, it shows an empty one.
void ChatManager::showOnMainScreen() {
  const auto& last = lists.getLoginLastChat();
  auto line = last ? generateSimpleChatInfo(*last) : RichPieces();
  for (auto& piece : line) piece.underline = piece.touchable = false;  // a tap opens the chat
  the<MainManager>().showChatLine(std::move(line), lists.getAllUnRead());
}

const ManagerRow<ChatManager> chatManagerRow;

}  // namespace kite
