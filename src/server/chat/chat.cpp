/*
 * Carries chat lines from players and the system to their readers and keeps the latest ones for
 * those who connect later. A client's request is rebuilt by checkedContent, then goes to say,
 * which sets the speaker, stamps the line and hands it to sayPrivately or publish. Public lines
 * are stored once per channel, private ones once for each human partner. The stamp's transId comes
 * from one shared counter, and so gives the order of lines across channels and conversations.
 * Registering a chat connection sends the stored lines through sendHistory.
 */
#include "server/chat/chat.h"

#include "kite/message/bag/bag.h"
#include "kite/rule/role/name.h"
#include "kite/rule/role/role.h"
#include "server/command.h"
#include "server/days.h"
#include "server/deeds.h"
#include "server/login/language.h"
#include "server/login/ticket.h"
#include "server/open_days.h"
#include "server/servers.h"
#include "server/service/friends.h"
#include "server/shares.h"
#include "server/stand_ins.h"
#include "server/topics.h"

namespace server {

// The last lines of one channel.
struct ChatHistory {
  std::int64_t id = 0;
  std::vector<ChatData> lines;
};

// A human's private conversations, by peer.
struct PrivateChats {
  std::map<RoleId, std::vector<ChatData>> withPeer;
  std::int64_t missedFrom = 0;  // the first line written while the player was away; 0: none
};

struct ChatHabits {
  // At most three, oldest first; see checkInterval.
  std::vector<double> worldLines;  // when the last ones were written
};

struct ChatCounter {
  // Raised by stamp for lines of every channel, so a higher transId means a later line.
  std::int64_t lastLine = 0;
};

namespace {

constexpr std::size_t longestShare = 2000;  // bytes
constexpr std::size_t mostConversations = 30;

// The static is inside the function so that the list exists as soon as the first handler is added,
// even if that happens before this file's globals are set up.
std::vector<std::function<void(Player&, const ChatData&)>>& listeners() {
  static std::vector<std::function<void(Player&, const ChatData&)>> all;
  return all;
}

std::vector<std::function<void(const World&, const State&, ChatPlayerInfo&)>>& describers() {
  static std::vector<std::function<void(const World&, const State&, ChatPlayerInfo&)>> all;
  return all;
}

// Servers come first, then the two cross-server maps, then the corps.
std::int64_t historyOf(Topic topic, std::int32_t mapId = 0) {
  // Gives one number per history: server 7 is 7, map 2 is 52 and corps 7 is 107. Server ids must
  // keep clear of 51, 52 and the numbers from 101 up, or two channels would share their lines.
  if (topic.kind == TopicKind::Corps) return 100 + topic.id;
  return mapId > 0 ? 50 + mapId : topic.id;
}

Topic topicOf(const State& role, std::int32_t channel, std::int32_t mapId) {
  if (channel == CorpsChannel) return {TopicKind::Corps, role.get<Role>().junTuanId};
  // A cross-server map gets the default topic, and its history is told apart by mapId alone. That
  // is why callers pass the same mapId to historyOf as well.
  return mapId > 0 ? Topic{} : Topic{TopicKind::Server, serverOf(role)};
}

void keep(std::vector<ChatData>& lines, const ChatData& line) {
  lines.push_back(line);
  // Lines come in one at a time, so dropping the oldest one is enough to keep the limit.
  if (lines.size() > keptChatMessages) lines.erase(lines.begin());
}

// Has to run before a line is stored, since missed lines, eviction and findLine go by transId.
void stamp(World& world, ChatData& line) {
  line.contentInfo.sendTime = std::int64_t(world.now);
  line.contentInfo.transId = ++world.shared.get<ChatCounter>().lastLine;
}

// Across servers a name begins with its server's.
std::string chatName(const State& role, std::int32_t mapId) {
  const auto& name = role.get<Role>().jueSeMing;
  return mapId > 0 ? serverName(serverOf(role)) + " " + name : name;
}

ChatPlayerInfo speakerInfo(const World& world, const State& role, std::int32_t mapId = 0) {
  auto info = chatPlayerInfo(role.roleId, role.get<Role>());
  info.name = chatName(role, mapId);
  // Runs after the name is set, so a describer sees it and can still change it.
  for (const auto& describe : describers()) describe(world, role, info);
  return info;
}

void deliver(World& world, RoleId to, const ChatData& line) {
  if (line.contentInfo.voiceId != 0) return tell(world, to, ChatVoiceNotify{line}, Line::Chat);
  tell(world, to, ChatNotify{line}, Line::Chat);
}

void publish(World& world, Topic topic, const ChatData& line, RoleId except = 0) {
  // Kept even if nobody is online, and also when the sender is left out of the delivery below.
  keep(world.all<ChatHistory>().put(historyOf(topic, line.mapId)).lines, line);
  const World::Letter letter{.roleId = 0, .topic = topic};
  for (const auto& [id, presence] : world.online)
    if (id != except && reaches(world, letter, id)) deliver(world, id, line);
}

void keepPrivately(World& world, RoleId owner, RoleId peer, const ChatData& line) {
  if (!isHuman(owner)) return;
  auto& chats = Player(world, owner).get<PrivateChats>();
  // Set by the first line that arrives while the owner is away and left alone by later ones, until
  // sendPrivateLines has delivered them.
  if (chats.missedFrom == 0 && !isOnline(world, owner)) chats.missedFrom = line.contentInfo.transId;
  auto& all = chats.withPeer;
  keep(all[peer], line);
  if (all.size() <= mostConversations) return;
  // Drops the conversation whose last line is oldest. The one just written to has the highest
  // transId, so it isn't the one to go. Each list holds at least one line here, which back()
  // needs.
  all.erase(std::ranges::min_element(
      all, {}, [](const auto& entry) { return entry.second.back().contentInfo.transId; }));
}

PrivateChatData conversationWith(const World& world, RoleId peer) {
  const State& role = look(world, peer);
  return {peer, role.get<Role>().jueSeMing, speakerInfo(world, role)};
}

// Tells with whom a conversation is, when it begins and when the other player has a new name.
void introduce(World& world, RoleId reader, RoleId peer) {
  tell(world, reader, PrivateChatDataNotify{{conversationWith(world, peer)}}, Line::Chat);
}

// Why a private line can't reach its reader; 0: it can.
std::int32_t obstacleTo(const Player& p, RoleId reader) {
  // Writing to oneself is answered like writing to an unknown role. If both players block each
  // other, the writer's own blacklist is reported.
  const State* peer = reader == p.id ? nullptr : findRole(p.world, reader);
  if (!peer) return Code::ChatPeerUnknown;
  if (blocks(p.state(), reader)) return Code::OnOwnBlacklist;
  return blocks(*peer, p.id) ? Code::ChatPeerBlocks : 0;
}

void sayPrivately(Player& p, ChatData& line, Echo echo) {
  if (const auto obstacle = obstacleTo(p, line.toId)) refuse(obstacle);
  line.toName = roleAt(p.world, line.toId).jueSeMing;
  // Must come before keepPrivately, which creates the entry that this looks for.
  if (!p.read<PrivateChats>().withPeer.contains(line.toId)) introduce(p.world, p.id, line.toId);
  // Both partners have their own copy, so one who deletes the conversation leaves the other's as
  // it is.
  keepPrivately(p.world, p.id, line.toId, line);
  keepPrivately(p.world, line.toId, p.id, line);
  deliver(p.world, line.toId, line);
  if (echo == Echo::ToSender) deliver(p.world, p.id, line);
}

// Splits lines into the texts and clips of a history message.
template <class History>
History withLines(History history, const std::vector<ChatData>& lines) {
  // `history` comes with its other fields already filled in; only the two lists are added to, in
  // the order of the lines.
  for (const auto& line : lines)
    (line.contentInfo.voiceId != 0 ? history.voiceMessageList : history.messageList)
        .push_back(line);
  return history;
}

void sendLines(World& world, RoleId id, std::int32_t channel, std::int32_t mapId = 0) {
  const auto topic = topicOf(look(world, id), channel, mapId);
  const auto* kept = world.all<ChatHistory>().find(historyOf(topic, mapId));
  if (kept)
    tell(world, id, withLines(ChatOfflineNotify{channel, 0, mapId}, kept->lines), Line::Chat);
}

// What was written while the player was away comes as if it had just been written, so that it
// counts as unread.
void sendPrivateLines(World& world, RoleId id) {
  const auto& chats = look(world, id).get<PrivateChats>();
  PrivateChatDataNotify conversations;
  std::vector<ChatData> missed;
  // Copies the conversation, so that the peer's present name and looks replace the old ones in
  // what is sent but not in what is stored.
  for (auto [peer, lines] : chats.withPeer) {
    const auto today = speakerInfo(world, look(world, peer));
    for (auto& line : lines)
      if (line.senderInfo.playerId == peer) line.senderInfo = today;
    const auto isMissed = [&](const ChatData& line) {
      return chats.missedFrom != 0 && line.contentInfo.transId >= chats.missedFrom;
    };
    const auto firstMissed = std::ranges::find_if(lines, isMissed);
    conversations.chatDataList.push_back(
        withLines(conversationWith(world, peer), {lines.begin(), firstMissed}));
    missed.insert(missed.end(), firstMissed, lines.end());
  }
  if (!conversations.chatDataList.empty()) tell(world, id, conversations, Line::Chat);
  if (missed.empty()) return;
  // The loop above went by peer, so this restores the order of writing across conversations. They
  // were sent first, so a missed line arrives after its conversation.
  std::ranges::sort(missed, {}, [](auto& line) { return line.contentInfo.transId; });
  for (const auto& line : missed) deliver(world, id, line);
  Player(world, id).get<PrivateChats>().missedFrom = 0;
}

void sendHistory(World& world, RoleId id) {
  for (const auto mapId : {1, 2}) sendLines(world, id, WorldChannel, mapId);
  sendLines(world, id, CorpsChannel);
  sendLines(world, id, WorldChannel);
  sendPrivateLines(world, id);
}

// A slow connection may bring lines together that were written one after the other.
void checkInterval(Player& p) {
  constexpr std::size_t atOnce = 3;
  const double interval = worldChatInterval(isQuizRunning(p.world));
  auto& lines = p.get<ChatHabits>().worldLines;
  // Limits the average pace instead of each gap. With an interval of 10, three lines at time 100
  // pass and a fourth is refused before 120. Refused lines are not recorded, so trying again
  // doesn't lengthen the wait.
  if (lines.size() == atOnce) {
    if (p.world.now < lines.front() + interval * (atOnce - 1)) refuse(Code::ChatTooFast);
    lines.erase(lines.begin());
  }
  lines.push_back(p.world.now);
}

// Takes from a request only what a player may decide.
ChatContentInfo checkedContent(const World& world, const ChatData& asked) {
  const auto& [type, text] = std::tie(asked.contentInfo.type, asked.contentInfo.msg);
  const bool hasLink = std::ranges::any_of(
      splitMarkup(text), [](auto& piece) { return piece.isClosed && piece.tag != 'e'; });
  // The one text without a link that a client writes itself greets a newcomer of the corps.
  const bool isWritten = hasLink || asked.channel == CorpsChannel || type == PayloadContent;
  // The client's claim alone doesn't make a line generated. One without a link on the world
  // channel counts as typed, and so gets the typed length limit and the level check in ChatReq.
  const bool isTyped = type == TypedContent || asked.isNormalChat != 0 || !isWritten;
  const bool isShort = isTyped ? fitsAsText(text, longestChatMessage) : text.size() <= longestShare;
  if (text.empty() || !isShort) refuse(Code::ChatUnfit);

  // Starts empty, so whatever else the client put into its content is left behind.
  ChatContentInfo content;
  content.type = isTyped                  ? TypedContent
                 : type == PayloadContent ? PayloadContent
                                          : GeneratedContent;
  content.msg = content.type == PayloadContent
                    ? withoutMarkup(text)
                    : playerMarkup(text, isTyped ? Written::Typed : Written::Shared);
  // Turns control characters such as line breaks into spaces. The c >= 0 spares bytes above ASCII,
  // as in UTF-8 text, which are negative where char is signed.
  std::ranges::replace_if(content.msg, [](char c) { return c >= 0 && c < ' '; }, ' ');
  // Only the role's id is used from the client's mention. The name is written anew, and a mention
  // of an unknown role leaves atName empty.
  const auto mentioned = mentionIn(asked.contentInfo.atName).id;
  if (const State* role = findRole(world, mentioned))
    content.atName = mentionPrefix(mentioned, chatName(*role, asked.mapId));
  return content;
}

// A line that this role may have read.
const ChatData* findLine(const Player& p, std::int32_t tab, std::int64_t transId) {
  const auto search = [&](const std::vector<ChatData>& lines) {
    // The pointer leads into the stored list, so it holds only until that list changes.
    const auto found = std::ranges::find(lines, transId,
                                         [](const auto& line) { return line.contentInfo.transId; });
    return found == lines.end() ? nullptr : &*found;
  };
  if (tab == PrivateTab) {
    for (const auto& [peer, lines] : p.read<PrivateChats>().withPeer)
      if (const auto* line = search(lines)) return line;
    return nullptr;
  }
  // Turns a tab into its map: KuaFu1Tab gives 1 and the tab after it 2. Other tabs get 0, for no
  // map.
  const auto mapId = isKuaFuTab(tab) ? tab - KuaFu1Tab + 1 : 0;
  const auto* kept =
      p.world.all<ChatHistory>().find(historyOf(topicOf(p.state(), tab, mapId), mapId));
  return kept ? search(kept->lines) : nullptr;
}

const Feature chat([] {
  answer<ChatServerInfoReq>(
      [](Player& p, auto&) { return ChatServerInfoRsp{p.world.port, lineTicket(p.id)}; });
  answer<ChatRegisterReq>([](World& world, Guest& guest, auto& m) {
    const RoleId id = m.playerInfo.playerId;
    if (guest.roleId != 0 && (guest.roleId != id || guest.line != Line::Chat))
      refuse(Code::Impossible);  // a connection speaks for one role
    // Read before the guest is handed to joinLine, because afterwards it may already carry the
    // role.
    const bool isNewConnection = guest.roleId == 0;
    checkLineTicket(id, m.ticket);
    joinLine(world, guest, id, Line::Chat);
    // A connection that registers again without isFirst has its history already and gets only the
    // corps lines.
    if (m.isFirst == 1 || isNewConnection) return sendHistory(world, id);
    sendLines(world, id, CorpsChannel);  // the player may have another corps now
  });

  answer<ChatReq>([](Player& p, auto& m) {
    const ChatData& asked = m.chatData;
    const auto content = checkedContent(p.world, asked);
    // Generated lines and payloads need no level.
    if (content.type == TypedContent) checkChatLevel(p, asked.channel);
    if (asked.channel == WorldChannel && !isStandIn(p)) checkInterval(p);
    // Tells the client which peer can't be reached and ends quietly, where sayPrivately would
    // refuse.
    if (!checkPeer(p, asked.channel, asked.toId)) return;
    // Builds a new line from the checked parts. The sender of a private line gets no echo, while
    // on the other channels the line comes back to the sender too.
    say(p,
        {.channel = asked.channel,
         .mapId = asked.mapId,
         .toId = asked.toId,
         .isNormalChat = content.type == TypedContent,
         .contentInfo = content},
        asked.channel == PrivateChannel ? Echo::None : Echo::ToSender);
    did(p, Deed::Chatted, 1, asked.channel);
  });

  changed<Role>([](Player& p, const Role& was) {
    if (was.jueSeMing == p.role.jueSeMing) return;
    // Peers who are offline get the new name later, when sendPrivateLines looks it up.
    for (const auto& [peer, lines] : p.read<PrivateChats>().withPeer)
      if (isOnline(p.world, peer)) introduce(p.world, peer, p.id);
  });

  answer<DelPrivateChatItemReq>(
      [](Player& p, auto& m) { p.get<PrivateChats>().withPeer.erase(m.chatObjId); });

  // There is no translator here, and the answer says so.
  answer<ChatTransOrgReq>([](Player& p, auto& m) {
    const auto* line = findLine(p, m.type, m.transId);
    if (!line) refuse(Code::ChatLineGone);
    return ChatTransOrgRsp{m.transId, line->contentInfo.atName + line->contentInfo.msg,
                           ChatTransOrgRsp::noTranslator};
  });

  command("notice", [](Player& p, const Words& words) {
    std::string text;
    for (std::size_t at = 0; at < words.size(); ++at) text += (at > 0 ? " " : "") + words.text(at);
    announce(p.world, topicOf(p.state(), WorldChannel, 0), 99, {"", text});
  });
});

}  // namespace

bool checkPeer(Player& p, std::int32_t channel, RoleId peer) {
  const auto obstacle = channel == PrivateChannel ? obstacleTo(p, peer) : 0;
  if (obstacle != 0) p.push(ErrCodeArgNotify{obstacle, std::to_string(peer)}, Line::Chat);
  return obstacle == 0;
}

bool isQuizRunning(const World& world) {
  constexpr std::int32_t sunday = 7;
  return isQuizTime(weekdayOf(dayOf(world.now)) == sunday, timeOfDay(world.now));
}

void checkChatLevel(const Player& p, std::int32_t channel) {
  const auto level = chatLevel(channel, languageOf(p.state()), openDays(p.world));
  if (!isStandIn(p) && levelOf(p.role) < level) refuse(Code::LevelTooLow);
}

void announce(World& world, Topic topic, std::int32_t noticeId, std::vector<SpanValue> values) {
  // The notice's number goes first in the span, ahead of its values.
  values.insert(values.begin(), noticeId);
  sayAsSystem(world, topic, markupSpan('g', values));
}

// Skips say, so there is no speaker, and neither posted nor the listeners hear of it.
void sayAsSystem(World& world, Topic topic, std::string markup) {
  ChatData line{.channel = topic.kind == TopicKind::Corps ? CorpsChannel : WorldChannel,
                .noticeType = 1,
                .contentInfo = {.msg = std::move(markup)}};
  stamp(world, line);
  publish(world, topic, line);
}

void say(Player& p, ChatData line, Echo echo) {
  // Only the world channel has cross-server maps, 1 and 2. A corps or private line with a mapId
  // above 0 is refused.
  const auto highestMap = line.channel == WorldChannel ? 2 : 0;
  if (line.channel < PrivateChannel || line.channel > CorpsChannel || line.mapId < 0 ||
      line.mapId > highestMap)
    refuse(Code::Impossible);
  if (line.channel == CorpsChannel && p.role.junTuanId == 0) refuse(Code::ChatNeedsCorps);

  // Replaces any sender that the caller filled in.
  line.senderInfo = speakerInfo(p.world, p.state(), line.mapId);
  stamp(p.world, line);
  if (line.channel == PrivateChannel) {
    sayPrivately(p, line, echo);
    posted(p, line.contentInfo.msg, {.role = line.toId});
  } else {
    // A public line has no addressee, so one that the client named isn't passed on.
    line.toId = 0;
    const auto topic = topicOf(p.state(), line.channel, line.mapId);
    publish(p.world, topic, line, echo == Echo::None ? p.id : 0);
    posted(p, line.contentInfo.msg, Audience::of(topic));
  }
  // Listeners come last and get the line as it was stamped and sent. They must not call onChat
  // from here, as adding to the vector can move it under this loop.
  for (const auto& listener : listeners()) listener(p, line);
}

void onChat(std::function<void(Player&, const ChatData&)> handler) {
  listeners().push_back(std::move(handler));
}

void describesSpeaker(std::function<void(const World&, const State&, ChatPlayerInfo&)> add) {
  describers().push_back(std::move(add));
}

}  // namespace server
