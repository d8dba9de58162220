/*
 * Registers three collecting events and reads the recipes of the camp food. The deep-sea and camp
 * events each bring their own check for leftovers, and the one of the camp goes through campFoods
 * to learn which materials to look for. The world collection sets no check, so hasLeftovers goes
 * by the prices of its offers.
 */
#include "kite/rule/activity/collect/treasures.h"

#include "kite/rule/activity/shop/exchanges.h"

namespace kite::activity {
namespace {

using namespace GameDef;

constexpr auto collectTab = "act12184_collect";

// The detail tells of nothing but these.
bool hasFinds(const ActivityState& state) {
  return std::ranges::any_of(state.detail.detailList, [](auto& row) { return row.value > 0; });
}

const ActivityRow deepSeaTreasure({
    .id = YYHD_DEEP_SEA_GIFT,
    .period = Period::Whole,
    .parts = {OwnPart{"activity_tab_goals", "treasure"}},
    .leftovers = {"leftover_finds", hasFinds},
});

bool hasIngredients(const ActivityState& state) {
  // A material's item id is also the index of its detail row, so a positive value in one of these
  // rows is enough.
  for (const CampFood& food : campFoods(state))
    for (const auto& material : food.materials)
      if (state.value(material.id) > 0) return true;
  return false;
}

const ActivityRow campFood({
    .id = YYHD_CAMP_FOOD,
    .period = Period::Whole,
    .parts = {OwnPart{"activity_tab_goals", "camp"}},
    .leftovers = {"leftover_ingredients", hasIngredients},
});

const ActivityRow worldCollection({
    .id = YYHD_ACT_12184_ID,
    .periodTexts = {"activity_1032"},
    .parts = {OwnPart{collectTab, "ways"}, TextLine{"activity_1979", "activity_1983", 2},
              tokenExchange("activity_1979", OfferLayout::Rows),
              Ranks{.tab = "activity_1759",
                    .bandsTab = {},
                    .band = "paiming_",
                    .reward = "jiangli_",
                    .counts = own("collected"),
                    .pace = 25,
                    .claimKey = 0,
                    .scoreTitle = "activity_1981",
                    .ownScore = "activity_1982",
                    .oneRank = "activity_1984",
                    .someRanks = "activity_1985",
                    .preview = "rank_1",
                    .places = 10}},
    .params = {{1, own("collected")}},
    .leftovers = {"leftover_logs"},
});

}  // namespace

std::vector<CampFood> campFoods(const ActivityState& state) {
  std::vector<CampFood> foods;
  for (Cell food : state.series("zongzi_")) {
    // The columns belong together by number: the third food takes time_3 and zzcailiao_3. The
    // number comes from the foods added so far, so skipping one in this loop would shift all that
    // follow.
    const auto number = std::int64_t(foods.size()) + 1;
    foods.push_back({food.id(), state.row().at("time_", number).number(),
                     state.row().at("zzcailiao_", number).items()});
  }
  return foods;
}

}  // namespace kite::activity
