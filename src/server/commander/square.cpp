#include "kite/config/commander/city.h"
#include "kite/message/commander/commander.h"
#include "server/answer.h"
#include "server/bag/bag.h"
#include "server/deeds.h"

// The square of the base: its decoration, and a question each day.
namespace server {

struct Square {
  std::int32_t decoration = 0;
  std::int32_t question = 1;  // the last that was put
  bool waits = true;          // no other comes before it is answered
};

namespace {

AskAnswerInfoNotify notice(const Square& square) { return {square.waits ? square.question : 0}; }

}  // namespace

const Feature square([] {
  answer<PlayerDecorateInfoReq>(
      [](Player& p, auto&) { return PlayerDecorateNotify{p.get<Square>().decoration}; });
  answer<PlayerDecorateReq>([](Player& p, auto& m) {
    const auto* row = config<ZhuangShiCfg>().find(m.type);
    if (!row || row->lv > p.role.fanRongLv) refuse(Code::Impossible);
    return PlayerDecorateNotify{p.get<Square>().decoration = m.type};
  });

  answer<AskAnswerInfoReq>([](Player& p, auto&) { return notice(p.get<Square>()); });
  answer<AskAnswerOpenReq>([](Player&, auto&) {});  // a notice would close the window again
  // The first reply counts; later ones are passed over.
  answer<AskAnswerReplyReq>([](Player& p, auto& m) {
    auto& square = p.get<Square>();
    const auto* row = config<zhuchengwendaCfg>().find(square.question);
    if (!std::exchange(square.waits, false) || !row || m.answerId == 0) return;
    const bool isRight = m.answerId == row->right;
    if (isRight)
      for (const auto& [item, count] : row->reward) give(p, item, count);
    did(p, Deed::QuizAnswered);
    p.push(AskAnswerReplyRsp{isRight, m.answerId});
  });
  due("day", [](Player& p, auto) {
    auto& square = p.get<Square>();
    if (square.waits) return;
    square.question =
        config<zhuchengwendaCfg>().find(square.question + 1) ? square.question + 1 : 1;
    square.waits = true;
    p.push(notice(square));
  });
});

}  // namespace server
