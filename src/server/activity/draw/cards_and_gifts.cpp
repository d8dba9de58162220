#include "kite/rule/activity/draw/cards_and_gifts.h"

#include "kite/core/random.h"
#include "server/activity/draw/card_board.h"
#include "server/activity/draws.h"
#include "server/answer.h"

namespace server {
namespace {

// The prize of a card is drawn when it is turned. A board without covered cards gives way to a new
// one.
bool turnCards(Run& run, const ActLotteryReq& request, ActLotteryRsp& answer) {
  CardBoard board(run, nineCards);
  if (request.num == 0 && request.type == coverCards) {
    board.cover();
    board.keep(run);
    return true;
  }
  const Draw& draw = *run.activity.draw();
  payForDraw(run, draw, request);
  if (board.covered().empty()) board.cover();
  auto cards = board.covered();
  if (request.num == 1) {
    const int card =
        request.type != 0 ? request.type : cards[std::size_t(random(0, std::ssize(cards) - 1))];
    if (std::ranges::count(cards, card) == 0) refuse(Code::Impossible);
    cards = {card};
  }
  const auto prizes = prizesOf(run.state, draw);
  for (int card : cards) board.turn(card, drawItem(prizes, answer));
  board.keep(run);
  answer.num = std::int32_t(cards.size());  // only these count toward the goals
  awardDraw(run, draw, answer);
  answer.num = request.num;
  return true;
}

const RulesRow cards(YYHD_NINE_CARDS,
                     {.detail = [](Run& run) { showCards(run, nineCards); }, .draw = turnCards});

// Now and then a gift comes from the better pool.
void drawGift(const Run& run, ActLotteryRsp& answer) {
  const bool isBetter = random(1, 10000) <= run.state.cell("gailv").number();
  drawItem(run.state.cell(isBetter ? "creward_2" : "creward_1").prizes(), answer);
}

// The answer to a single draw also names what the other two boxes would have held.
bool openGifts(Run& run, const ActLotteryReq& request, ActLotteryRsp& answer) {
  const Draw& draw = *run.activity.draw();
  payForDraw(run, draw, request);
  for (int i = 0; i < request.num; ++i) drawGift(run, answer);
  awardDraw(run, draw, answer);
  if (request.num == 1)
    for (int other = 0; other < 2; ++other) drawGift(run, answer);
  return true;
}

// The boxes have another paper on each day.
const RulesRow gifts(YYHD_GIFT_TRIO,
                     {.detail = [](Run& run) { run.state.detail.param3 = run.day(); },
                      .draw = openGifts});

}  // namespace
}  // namespace server
