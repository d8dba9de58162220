// What keeps the chat alive for a player who is alone: stand-ins who talk, answer and send red
// packets, and the quiz master.
#include "kite/config/chat/chat.h"
#include "kite/core/random.h"
#include "kite/message/bag/red_packet.h"
#include "server/bag/bag.h"
#include "server/bag/red_packets.h"
#include "server/chat/chat.h"
#include "server/corps/corps.h"
#include "server/days.h"
#include "server/stand_ins.h"

namespace server {

struct ChatQuiz {
  std::int32_t openQuestion = 0;  // 0: none waits for an answer
  std::int32_t asked = 0;
  double askedAt = 0;
};

namespace {

constexpr const char* smallTalk[] = {"Good morning, everyone! <e>1</e>",
                                     "Fair winds, all. <e>27</e>",
                                     "Keep your queues busy before you go to bed.",
                                     "Scout first, always. I learned that the hard way. <e>11</e>",
                                     "The pirates are out in force today. <e>34</e>",
                                     "Finally! That took me all week. <e>2</e>",
                                     "Anyone else short of everything? <e>4</e>",
                                     "Brb, coffee. <e>40</e>"};
constexpr const char* corpsTalk[] = {
    "Thanks for the help, all! <e>15</e>", "Remember your donations today.",
    "Shout if anyone knocks on your door. <e>26</e>", "Good work out there yesterday. <e>20</e>"};
constexpr auto reply =
    "Hello! I'm a stand-in run by the local server, so I'm not much of a talker. <e>5</e>";
constexpr std::int32_t smallPacket = 71400002, winnerRemark = 1;
constexpr double secondsBetweenQuestions = 100;

template <class Choices>
auto anyOf(const Choices& choices) {
  return choices[std::size_t(random(0, std::ssize(choices) - 1))];
}

void type(World& world, RoleId speaker, std::int32_t channel, const char* text, RoleId to = 0) {
  Player standIn(world, speaker);
  act(standIn, ChatReq{{.channel = channel, .toId = to, .contentInfo = {TypedContent, text}}});
}

void askQuestion(World& world) {
  std::vector<std::int32_t> questions;
  for (const auto& row : config<qiangdaCfg>())
    if (row.leixing == qiangdaCfg::withAnswers) questions.push_back(row.id);
  if (questions.empty()) return;
  auto& quiz = world.shared.get<ChatQuiz>();
  quiz.openQuestion = questions[std::size_t(quiz.asked++) % questions.size()];
  quiz.askedAt = world.now;
  sayAsSystem(world, {TopicKind::Server, homeServer}, markupSpan('a', {quiz.openQuestion}));
}

// The first right letter in the world channel wins a packet for everybody.
void checkAnswer(Player& p, const ChatData& line) {
  const auto& quiz = p.world.read<ChatQuiz>();
  const auto* question = config<qiangdaCfg>().find(quiz.openQuestion);
  const auto& text = line.contentInfo.msg;
  if (!question || line.channel != WorldChannel || line.mapId != 0 || text.size() != 1 ||
      std::string(1, char(text[0] & ~0x20)) != question->daan ||
      p.world.now > quiz.askedAt + 2 * secondsBetweenQuestions)
    return;
  p.world.shared.get<ChatQuiz>().openQuestion = 0;
  sayAsSystem(p.world, {TopicKind::Server, homeServer},
              markupSpan('a', {winnerRemark, p.id, p.role.jueSeMing, question->daan}));
  sendSystemPacket(p.world, homeServer, 5000, fewestPacketShares);
}

const Feature company([] {
  habit("chat", 120, [](Player& human) {
    const RoleId comrade = human.role.junTuanId != 0 && random(0, 2) == 0 ? someStandIn(human) : 0;
    if (comrade != 0) return type(human.world, comrade, CorpsChannel, anyOf(corpsTalk));
    if (const auto all = standIns(human.world); !all.empty())
      type(human.world, anyOf(all), WorldChannel, anyOf(smallTalk));
  });
  habit("redPacket", 3 * secondsOfHour, [](Player& human) {
    const auto all = standIns(human.world);
    if (all.empty()) return;
    Player donor(human.world, anyOf(all));
    give(donor, smallPacket, 1);
    act(donor, RedpacketSendReq{WorldPacket, smallPacket, 1, mostPacketShares});
  });
  habit("quiz", 120, [](Player& human) {
    World& world = human.world;
    if (isQuizRunning(world) &&
        world.now >= world.read<ChatQuiz>().askedAt + secondsBetweenQuestions)
      askQuestion(world);
  });

  onChat(checkAnswer);
  onChat([](Player& p, const ChatData& line) {
    if (line.channel == PrivateChannel && isStandIn(line.toId) && !isStandIn(p))
      p.later(replyDelay(), "chatReply", line.toId);
  });
  due("chatReply",
      [](Player& p, std::int64_t standIn) { type(p.world, standIn, PrivateChannel, reply, p.id); });
});

}  // namespace
}  // namespace server
