/*
 * Gives two card draws the same board, a CardStage set up with flopCards; both rows share one
 * view, so changes reach both.
 */
#include "kite/rule/activity/draw/flop_cards.h"

#include "kite/module/activity_module/draw/card_stage.h"

namespace kite::activity {
namespace {

struct FlopBoard final : CardStage {
  explicit FlopBoard(const Context& context)
      : CardStage(context, {flopCards, 5, 104, "Draw12077Panel:onClickCellFun"}) {}
};

const OwnView cards{.stage = stageOf<FlopBoard>};
const ViewRow refit(refitCards, cards);
const ViewRow supply(supplyCards, cards);

}  // namespace
}  // namespace kite::activity
