#include "kite/config/commander/city.h"
#include "kite/message/commander/commander.h"
#include "server/answer.h"
#include "server/bag/bag.h"
#include "server/deeds.h"
#include "server/rows.h"

// The square of the base: its decoration, and a question each day.
namespace server {

struct Square {
  std::int32_t decoration = 0;
  std::int32_t question = 1;  // the last that was put
  bool waits = true;          // no other comes before it is answered
  double openedAt = 0;        // 0: not yet
};

namespace {

// Once it is open there is little time, also for a player who leaves and comes back.
double secondsLeft(const Player& p) {
  return p.read<Square>().openedAt + requiredRow<wendacommonCfg>(1).WentiTime - p.world.now;
}
constexpr double grace = 5;  // seconds, for a slow connection
bool waits(const Player& p) {
  const auto& square = p.read<Square>();
  return square.waits && (square.openedAt == 0 || secondsLeft(p) > -grace);
}

AskAnswerInfoNotify notice(const Player& p) {
  if (!waits(p)) return {};
  const auto& square = p.read<Square>();
  if (square.openedAt == 0) return {square.question};
  return {square.question, {std::max<std::int64_t>(1, std::int64_t(secondsLeft(p)))}};
}

// The day's question follows one that is open at midnight as soon as its time is over.
void putNextQuestion(Player& p) {
  if (waits(p)) {
    if (p.read<Square>().openedAt != 0) p.later(secondsLeft(p) + grace + 1, "cityQuestion");
    return;
  }
  auto& square = p.get<Square>();
  square.question = config<zhuchengwendaCfg>().find(square.question + 1) ? square.question + 1 : 1;
  square.waits = true;
  square.openedAt = 0;
  p.push(notice(p));
}

}  // namespace

const Feature square([] {
  answer<PlayerDecorateInfoReq>(
      [](Player& p, auto&) { return PlayerDecorateNotify{p.read<Square>().decoration}; });
  answer<PlayerDecorateReq>([](Player& p, auto& m) {
    const auto* row = config<ZhuangShiCfg>().find(m.type);
    if (!row || row->lv > p.role.fanRongLv) refuse(Code::Impossible);
    return PlayerDecorateNotify{p.get<Square>().decoration = m.type};
  });

  answer<AskAnswerInfoReq>([](Player& p, auto&) { return notice(p); });
  // A notice would close the window again.
  answer<AskAnswerOpenReq>([](Player& p, auto&) {
    if (p.read<Square>().openedAt == 0) p.get<Square>().openedAt = p.world.now;
  });
  // The first reply counts; later ones are passed over. One that comes too late closes the window.
  answer<AskAnswerReplyReq>([](Player& p, auto& m) {
    auto& square = p.get<Square>();
    const auto* row = config<zhuchengwendaCfg>().find(square.question);
    const bool isInTime = waits(p);
    const bool isFirst = std::exchange(square.waits, false);
    if (isFirst && !isInTime && m.answerId != 0) p.push(notice(p));
    if (!isInTime || !row || m.answerId == 0) return;
    const bool isRight = m.answerId == row->right;
    if (isRight)
      for (const auto& [item, count] : row->reward) give(p, item, count);
    did(p, Deed::QuizAnswered);
    p.push(AskAnswerReplyRsp{isRight, m.answerId});
  });
  for (const auto* when : {"day", "cityQuestion"})
    due(when, [](Player& p, auto) { putNextQuestion(p); });
});

}  // namespace server
