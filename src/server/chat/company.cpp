// What keeps the chat alive for a player who is alone: stand-ins who talk, answer and send red
// packets, and the quiz master.
#include "kite/config/chat/chat.h"
#include "kite/core/random.h"
#include "kite/message/bag/red_packet.h"
#include "server/bag/bag.h"
#include "server/bag/red_packets.h"
#include "server/chat/chat.h"
#include "server/chat/small_talk.h"
#include "server/corps/corps.h"
#include "server/days.h"
#include "server/stand_ins.h"

namespace server {

// How much of each list has been said.
struct SaidSoFar {
  // Running counts, not positions: next() takes them modulo the length of the list. They live in
  // world.shared, so players who listen at the same time move through the same lists together.
  std::size_t inWorld = 0, inCorps = 0, inReply = 0;
};

struct ChatQuiz {
  // checkAnswer puts this back to 0 once somebody wins.
  std::int32_t openQuestion = 0;  // 0: none waits for an answer
  std::int32_t asked = 0;
  double askedAt = 0;
};

namespace {

constexpr std::int32_t smallPacket = 71400002, winnerRemark = 1;
// An answer counts for twice this long, 200 seconds, unless a newer question has replaced the old
// one by then.
constexpr double secondsBetweenQuestions = 100;

template <class Choices>
auto anyOf(const Choices& choices) {
  return choices[std::size_t(random(0, std::ssize(choices) - 1))];
}

// The count is raised after use. With the 14 lines of corpsTalk, counts 0 to 13 give each line
// once, and 14 % 14 = 0 starts over.
template <class Lines>
const char* next(const Lines& lines, std::size_t& said) {
  return lines[said++ % std::size(lines)];
}

void type(World& world, RoleId speaker, std::int32_t channel, const char* text, RoleId to = 0) {
  Player standIn(world, speaker);
  act(standIn, ChatReq{{.channel = channel, .toId = to, .contentInfo = {TypedContent, text}}});
}

void askQuestion(World& world) {
  std::vector<std::int32_t> questions;
  // Questions without answers are passed over, since nobody could win them.
  for (const auto& row : config<qiangdaCfg>())
    if (row.leixing == qiangdaCfg::withAnswers) questions.push_back(row.id);
  if (questions.empty()) return;
  auto& quiz = world.shared.get<ChatQuiz>();
  // Takes the questions in the order of the table and starts over at its end. A question still
  // open is replaced here, and its answer no longer wins.
  quiz.openQuestion = questions[std::size_t(quiz.asked++) % questions.size()];
  quiz.askedAt = world.now;
  sayAsSystem(world, {TopicKind::Server, homeServer}, markupSpan('a', {quiz.openQuestion}));
}

// The first right letter in the world channel wins a packet for everybody.
void checkAnswer(Player& p, const ChatData& line) {
  const auto& quiz = p.world.read<ChatQuiz>();
  const auto* question = config<qiangdaCfg>().find(quiz.openQuestion);
  const auto& text = line.contentInfo.msg;
  // Clearing bit 0x20 turns a small letter into its capital: 'b' is 0x62 and becomes 0x42, 'B'. So
  // either case matches daan.
  if (!question || line.channel != WorldChannel || line.mapId != 0 || text.size() != 1 ||
      std::string(1, char(text[0] & ~0x20)) != question->daan ||
      p.world.now > quiz.askedAt + 2 * secondsBetweenQuestions)
    return;
  // Closed before the winner is announced, so that a later right letter finds no open question and
  // no second packet goes out.
  p.world.shared.get<ChatQuiz>().openQuestion = 0;
  sayAsSystem(p.world, {TopicKind::Server, homeServer},
              markupSpan('a', {winnerRemark, p.id, p.role.jueSeMing, question->daan}));
  sendSystemPacket(p.world, homeServer, 5000, fewestPacketShares);
}

const Feature company([] {
  habit("chat", 120, [](Player& human) {
    auto& said = human.world.shared.get<SaidSoFar>();
    // In a corps, about one time in three a comrade speaks there. If someStandIn finds nobody, the
    // line goes to the world channel instead.
    const RoleId comrade = human.role.junTuanId != 0 && random(0, 2) == 0 ? someStandIn(human) : 0;
    if (comrade != 0)
      return type(human.world, comrade, CorpsChannel, next(corpsTalk, said.inCorps));
    if (const auto all = standIns(human.world); !all.empty())
      type(human.world, anyOf(all), WorldChannel, next(smallTalk, said.inWorld));
  });
  serverHabit("redPacket", 3 * secondsOfHour, [](World& world) {
    const auto all = standIns(world);
    if (all.empty()) return;
    Player donor(world, anyOf(all));
    give(donor, smallPacket, 1);
    act(donor, RedpacketSendReq{WorldPacket, smallPacket, 1, mostPacketShares});
  });
  // The question's age is checked as well as the habit's own pace, and an unanswered question
  // doesn't hold up the next.
  serverHabit("quiz", 120, [](World& world) {
    if (isQuizRunning(world) &&
        world.now >= world.read<ChatQuiz>().askedAt + secondsBetweenQuestions)
      askQuestion(world);
  });

  onChat(checkAnswer);
  onChat([](Player& p, const ChatData& line) {
    if (line.channel == PrivateChannel && isStandIn(line.toId) && !isStandIn(p))
      p.later(replyDelay(), "chatReply", line.toId);
  });
  due("chatReply", [](Player& p, std::int64_t standIn) {
    type(p.world, standIn, PrivateChannel, next(replies, p.world.shared.get<SaidSoFar>().inReply),
         p.id);
  });
});

}  // namespace
}  // namespace server
