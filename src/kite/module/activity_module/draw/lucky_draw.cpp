#include "kite/module/activity_module/draw_result.h"

// The lucky draw shows ten prizes at once under a title of their own.
namespace kite::activity {
namespace {

void tenPrizes(const ActivityState&, const ActLotteryRsp& answer, DrawResult& result) {
  if (answer.num == 1 || !result.again) return;
  result.title = "activity_1043";
  result.again = [again = result.again] {
    auto offers = again();
    for (DrawOffer& offer : offers) offer.label = "activity_1042";
    return offers;
  };
}

const ViewRow luckyDraw(12005, {.result = tenPrizes});

}  // namespace
}  // namespace kite::activity
