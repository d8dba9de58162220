/*
 * Registers the weapon collection and works out how far its stages and regions have come. A
 * CollectionStep is either computed from a total by stepAt or read from a detail row by stepOf,
 * and collectedFor turns it into the amount for one stage or region.
 */
#include "kite/rule/activity/collect/weapons.h"

namespace kite::activity {
namespace {

const ActivityRow weaponCollection({
    .id = GameDef::YYHD_ACT_12177_ID,
    .parts = {OwnPart{"activity_1913"}, OwnPart{"activity_1914"},
              Ranks{.tab = "rank_title",
                    .bandsTab = {},
                    .band = {},
                    .reward = "rankReward",
                    .counts = own("handedIn"),
                    .pace = 40,
                    .claimKey = 0,
                    .cap = 0,
                    .scoreTitle = "activity_1925",
                    .ownScore = "activity_1927",
                    .ownRank = "activity_1926",
                    .nameTitle = "activity_1924",
                    .oneRank = "activity_1929",
                    .preview = "activity_1918",
                    .places = 10}},
});

}  // namespace

CollectionStep stepAt(const ActivityState& state, std::string_view targets, std::int64_t parts) {
  CollectionStep step{1, parts};
  // Takes off one target after the other: targets of 100 and 200 with 250 parts give step 2 with
  // 150 collected. Reaching a target exactly completes it, and what exceeds the last one stays in
  // `collected`.
  for (const auto target : state.cell(targets).numbers()) {
    if (step.collected < target) break;
    step.collected -= target;
    ++step.number;
  }
  return step;
}

CollectionStep stepOf(const ActivityState& state, CollectionRow row) {
  return {state.status(row), state.value(row)};
}

std::int64_t collectedFor(const CollectionStep& now, std::int32_t number, std::int64_t target) {
  return number < now.number ? target : number == now.number ? now.collected : 0;
}

}  // namespace kite::activity
