/*
 * Turns cards on a board kept in the run, for two activities with the same rules. A draw pays,
 * loads the board, narrows the covered cards to those allowed, and gives each turned card a prize
 * before the board is stored.
 */
#include "kite/rule/activity/draw/flop_cards.h"

#include "kite/core/random.h"
#include "server/activity/draw/card_board.h"
#include "server/activity/draws.h"
#include "server/answer.h"

namespace server {
namespace {

// A draw of more cards than lie face down gets a new board.
bool turnCards(Run& run, const ActLotteryReq& request, ActLotteryRsp& answer) {
  const Draw& draw = *run.activity.draw();
  payForDraw(run, draw, request);
  CardBoard board(run, flopCards);
  auto covered = board.covered();
  // With 2 cards covered, a draw of 5 covers all again; the list is a copy and must be read anew.
  if (std::ssize(covered) < request.num) {
    board.cover();
    covered = board.covered();
  }
  if (request.type != 0) {
    if (request.num != 1 || std::ranges::count(covered, request.type) == 0)
      refuse(Code::Impossible);
    covered = {request.type};
  }
  const auto prizes = prizesOf(run.state, draw);
  for (auto left = request.num; left > 0; --left) {
    const auto picked = covered.begin() + random(0, std::ssize(covered) - 1);
    board.turn(*picked, drawItem(prizes, answer));
    // Keeps the same card from being turned twice in one draw.
    covered.erase(picked);
  }
  board.keep(run);
  awardDraw(run, draw, answer);
  return true;
}

const ActivityRules rules{.detail = [](Run& run) { showCards(run, flopCards); }, .draw = turnCards};
const RulesRow refit(refitCards, rules);
const RulesRow supply(supplyCards, rules);

}  // namespace
}  // namespace server
