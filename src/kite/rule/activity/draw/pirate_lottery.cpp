/*
 * Puts a lottery and its exchanges on one tab. The exchanges are offers read from numbered columns
 * of the activity's row, and `readExchange` fills in the goods, the daily reset and the amounts
 * held for each.
 */
#include "kite/rule/activity/draw/pirate_lottery.h"

#include "kite/rule/activity/descriptor.h"

namespace kite::activity {
namespace {

constexpr auto tab = "activity_tab_goals";

void readExchange(const ActivityState& state, Pack& pack) {
  const Cell row = state.row();
  pack.goods = {{row.at("daoju_", pack.number).id(), 1}};
  pack.isDaily = row.at("reset_", pack.number).number() == 1;
  pack.left = "teamBattle_1076";
  // Adds one amount for each token of the price, in the order of `price`.
  for (const auto& token : pack.price) pack.held.push_back(state.value(token.id));
}

const ActivityRow lottery({
    .id = pirateLottery,
    .period = Period::Phases,
    .parts = {OwnPart{tab, "lottery"}, OwnPart{tab, "exchanges"},
              Offers{.tab = tab,
                     .goods = "daoju_",
                     .price = "cailiao_",
                     .limit = "xiangou_",
                     .keyBase = 10,
                     .buying = Buying::AtOnce,
                     .adjust = readExchange}},
    .leftovers = {"leftover_salvage"},
});

}  // namespace
}  // namespace kite::activity
