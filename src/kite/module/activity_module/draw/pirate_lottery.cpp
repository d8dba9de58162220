/*
 * Shows a number lottery: the player's own number, the winning number or the time until it is
 * known, the prizes and the claim button, with a second part for exchanges. The parts read what
 * they show from the activity state in the context. While the winning number is missing, the page
 * asks the server for the activity's info again, once when the countdown ends or after a pause if
 * the time has already passed.
 */
#include "kite/rule/activity/draw/pirate_lottery.h"

#include "kite/kit/parts/rewards.h"
#include "kite/manager/activity/activity_manager.h"
#include "kite/module/activity_module/recharge/parts.h"

namespace kite::activity {
namespace {

using namespace engine;

void askAgain() { the<ActivityManager>().reqActInfoReq(pirateLottery); }

NodeRef figure(const char* caption, NodeRef value) {
  return column({.gap = 2}, {make<Label>(getLang(caption), look::quietText(17)), std::move(value)});
}

NodeRef largeText(const std::string& text) { return make<Label>(text, look::titleText(28)); }

// The winning number, or how long it takes until it is drawn.
NodeRef drawing(const ActivityState& state) {
  // A positive number means that the draw has taken place, and this is tested before the clock, so
  // a known number is shown whatever the time says. The row may be missing, in which case the line
  // below the number stays empty.
  if (const auto number = state.param(winningNumberIn); number > 0) {
    const auto* row = state.find(lotteryPrizeRow);
    return figure("activity_1306",
                  column({.gap = 2}, {largeText(std::to_string(number)),
                                      make<Label>(row ? row->value1 : "", look::bodyText(17))}));
  }
  if (getServerTime() < double(state.icon.time2)) {
    // The countdown gets askAgain as its last argument, so that the end of the wait leads to a new
    // request instead of a clock standing at zero.
    auto left = countdownTo(
        double(state.icon.time2), [](double seconds) { return formatTime(seconds); }, askAgain);
    left->setStyle(look::titleText(28));
    return figure("activity_1303", left);
  }
  // The number is overdue, so the page asks for it now and then.
  constexpr double pause = 10;
  auto overdue = make<Label>(getLang("activity_lottery_soon"), look::bodyText(18));
  // The sequence asks once, ten seconds after this label is made. Another request needs the label
  // to be built again.
  overdue->run(sequence({wait(pause), call(askAgain)}));
  return figure("activity_1303", overdue);
}

// Each list gets a little less than half the page: a width of 700 gives floor(350 - 40) = 310.
NodeRef prizes(const Context& context, const char* caption, const char* column_) {
  return column({.gap = 6}, {make<Label>(getLang(caption), look::quietText(17)),
                             itemLine(context.state.cell(column_).items(),
                                      std::floor(context.width / 2 - 40), 72)});
}

NodeRef lottery(const Context& context) {
  const auto& state = context.state;
  const auto own = state.param(ownNumberIn);
  // The status is clamped before the cast, so a number outside 0 to ActClaimed cannot become a
  // Claim value that the button does not know.
  const auto status = std::clamp<std::int32_t>(state.status(lotteryPrizeRow), 0, ActClaimed);
  auto button = claimButton(Claim(status), [] {
    the<ActivityManager>().reqActRewardDrawReq(pirateLottery, lotteryPrizeRow);
  });
  button->setName("lotteryPrize");
  blockAfterEnd(*button, pirateLottery);
  return framed({look::sectionHead(getLang("activity_1299")),
                 row({.along = Align::Fill},
                     {figure("activity_1302",
                             largeText(own != 0 ? std::to_string(own) : getLang("common_none"))),
                      drawing(state), button}),
                 row({.along = Align::Fill}, {prizes(context, "activity_1304", "dajiang"),
                                              prizes(context, "activity_1305", "bdreward")})});
}

NodeRef exchanges(const Context& context) {
  return below({look::sectionHead(getLang("activity_1300")),
                frameText(context, getLang("activity_1301"), 17)});
}

const ViewRow view(pirateLottery, {.parts = {{"lottery", lottery}, {"exchanges", exchanges}}});

}  // namespace
}  // namespace kite::activity
