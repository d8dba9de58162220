#pragma once
#include "kite/rule/chat/chat.h"
#include "kite/rule/chat/markup.h"
#include "server/answer.h"

// Puts lines into the chat for a feature:
//
//   announce(world, {TopicKind::Corps, corpsId}, noticeId, {winnerName, prizeCount});
//   say(p, {.channel = CorpsChannel, .contentInfo = {.msg = markupSpan('t', {...})}});
namespace server {

// A row of GongGaoCfg with the values for its text, from the system. The topic is a server or a
// corps.
void announce(World& world, Topic topic, std::int32_t noticeId, std::vector<SpanValue> values = {});
// Any markup from the system.
void sayAsSystem(World& world, Topic topic, std::string markup);

// In a role's name, with markup that the server trusts. Sender and time are filled in. A client
// shows its own private messages and clips at once, so these are not sent back to it.
enum class Echo : std::uint8_t { ToSender, None };
void say(Player& p, ChatData line, Echo echo = Echo::ToSender);

// Whether a line can reach its reader, if it is private. If not, the sender, who sees it already,
// is told in which conversation that was.
bool checkPeer(Player& p, std::int32_t channel, RoleId peer);
// Refuses a player who has not yet reached the level that it takes to write in a channel.
void checkChatLevel(const Player& p, std::int32_t channel);
bool isQuizRunning(const World& world);
bool isInstructor(const State& role);

// Called with everything that a player or stand-in has said.
void onChat(std::function<void(Player& speaker, const ChatData& line)> handler);
// Adds what the role's attributes don't tell about a sender, such as the chat frame or the pub.
void describesSpeaker(std::function<void(const World&, const State& role, ChatPlayerInfo&)> add);

}  // namespace server
