/*
 * Lets the plain pack reader serve packs whose rows carry a step instead of a purchase count.
 * steppedPacks() wraps the given offers: on each read it turns steps into counts in a copy of the
 * state, hands that to packsOf() and then marks the finished packs. The activities below supply
 * the columns, and one adds a goal for its free steps.
 */
#include "kite/rule/activity/shop/stepped_packs.h"

namespace kite::activity {

Offers steppedPacks(Offers offers) {
  offers.isStepped = true;
  // `plain` is copied before `read` is replaced, so packsOf() gets the offers as they were passed
  // in and not this wrapper.
  offers.read = [plain = offers](const ActivityState& state) {
    ActivityState byPurchases = state;
    // Step 3 means 2 purchases; 0 and 1 both mean none.
    for (auto& row : byPurchases.detail.detailList)
      row.value = std::max<std::int64_t>(row.value, 1) - 1;
    auto packs = packsOf(byPurchases, plain);
    // The step alone would leave a finished pack one short of its limit, so a claimed row counts
    // as bought up.
    for (Pack& pack : packs)
      if (state.status(pack.key) == ActClaimed) pack.bought = pack.limit;
    return packs;
  };
  return offers;
}

namespace {

Activity gradedBoxes(std::int32_t id) {
  return {.id = id,
          .parts = {steppedPacks({.goods = "reward_",
                                  .price = "priceoff_",
                                  .fullPrice = "price_",
                                  .title = "gift_",
                                  .question = "activity_box_question",
                                  .layout = OfferLayout::Hidden}),
                    OwnPart{"activity_tab_shop"}}};
}

const ActivityRow boxes(gradedBoxes(12098));
const ActivityRow officerBoxes(gradedBoxes(12138));

const ActivityRow resourcePacks({
    .id = 12089,
    .period = Period::Countdown,
    .periodTexts = {"activity_1376"},
    .parts = {steppedPacks({.price = "sale_",
                            .fullPrice = "price_",
                            .title = "name_",
                            .question = "recharge_pack_question",
                            .layout = OfferLayout::Hidden}),
              OwnPart{"activity_tab_shop"}},
});

// The server says which of the free steps is next, and whether it can be claimed.
std::vector<Goal> nextStep(const ActivityState& state) {
  const auto step = std::max<std::int64_t>(state.value(1), 1);
  // With 5 gifts and step 6, the task and the number in the tag stay at 5.
  const auto last = std::min(step, state.cell("renwugift").size());
  return {{.key = 1,
           .need = state.row().at("renwu_", last).number(),
           .reward = state.cell("renwugift").step(step).items(),
           .title = state.cell("desc_1").step(step).text(),
           .tag = "activity_step",
           .tagValue = last}};
}

const ActivityRow holidayGifts({
    .id = 12117,
    .parts = {Goals{.tab = "activity_tab_shop",
                    .rule = GoalRule::RowStatus,
                    .showsProgress = false,
                    .read = nextStep,
                    .heading = "activity_1483"},
              steppedPacks(
                  {.keyBase = 1,
                   .adjust =
                       [](const ActivityState& state, Pack& pack) {
                         // `bought` is a count again, so 2 purchases pick the text of step 3.
                         pack.title =
                             state.row().at("desc_", pack.key).step(pack.bought + 1).text();
                       }})},
});

}  // namespace
}  // namespace kite::activity
