/*
 * Runs three activities whose finds come from deeds on the world map. Their updates turn
 * gathering, and in one case beaten monsters, into tokens, which the player then spends. In the
 * first, pieces become a map and the map a chest; in the second, materials become food that needs
 * time at a fire; the third counts the plans found. Leftovers of the first two are turned into
 * goods when the activity closes.
 */
#include "kite/rule/activity/collect/treasures.h"

#include "kite/message/activity/collect.h"
#include "kite/rule/activity/shop/exchanges.h"
#include "server/activity/claims.h"
#include "server/activity/ranks.h"
#include "server/activity/tokens.h"
#include "server/answer.h"

// What is found on the world map: treasure maps, food for the camp, and plans to exchange.
namespace server {
namespace {

using namespace GameDef;

constexpr std::int64_t gatheredForADrop = 20000;

void dropFromMines(Run& run) {
  dropTokens(run, {{during(Deed::Gathered), run.state.cell("kdgailv").number(), gatheredForADrop}},
             run.state.cell("gailvchoose").prizes());
}

// The deep-sea treasure: four pieces make a map, and a map leads to a chest.

bool openTreasure(Run& run, const ActRewardDrawReq& request, ActRewardDrawRsp&) {
  if (!run.isPlayed()) refuse(Code::ActivityPlayOver);
  // The map is a token between two steps: CombineMap pays the pieces for one, and AppraiseMap pays
  // it together with one yaoshui for the goods.
  const ItemCount map{run.state.cell("lanbaotu").id(), 1};
  if (request.index == CombineMap) {
    spendTokens(run, run.state.cell("cailiao").items(), 1);
    addTokens(run, map.id);
    return true;
  }
  if (request.index != AppraiseMap) return false;
  spendTokens(run, {map, {run.state.cell("yaoshui").id(), 1}}, 1);
  run.give({{run.state.cell("baotu").id(), 1}});
  return true;
}

void showTreasures(Run& run) {
  auto held = run.state.cell("cailiao").items();
  // The order of these two matters: canOpen below finds the map as the last but one entry and the
  // yaoshui as the last.
  held.push_back({run.state.cell("lanbaotu").id(), 1});
  held.push_back({run.state.cell("yaoshui").id(), 1});
  for (const auto& item : held) run.state.put(item.id).value = tokensHeld(run, item.id);
  const bool hasAll = std::ranges::all_of(run.state.cell("cailiao").items(), [&](auto& piece) {
    return tokensHeld(run, piece.id) >= piece.count;
  });
  const bool canOpen =
      tokensHeld(run, held[held.size() - 2].id) > 0 && tokensHeld(run, held.back().id) > 0;
  // Adds one for each step that is possible, so 0 to 2, however many maps the pieces would make.
  if (run.isPlayed()) run.state.icon.num += hasAll + canOpen;
}

// When play ends, the pieces are combined until that is refused, and then the maps are appraised.
// The order lets the maps made last be opened too.
const RulesRow deepSea(YYHD_DEEP_SEA_GIFT, {.update = dropFromMines,
                                            .detail = showTreasures,
                                            .claim = openTreasure,
                                            .playEnds = byClaims({{CombineMap}, {AppraiseMap}})});

// The camp: a place at the fire keeps its food and the time at which that is ready.

std::string foodAt(std::int32_t place) { return "food" + std::to_string(place); }
std::string readyAt(std::int32_t place) { return "ready" + std::to_string(place); }

// A food number of 0 marks a free place, and the first free one is taken. The search comes before
// the payment, so full fires cost no materials.
void cook(Run& run, const CampFood& food) {
  if (!run.isPlayed()) refuse(Code::ActivityPlayOver);
  std::int32_t place = 1;
  while (place <= cookingPlaces && run.number(foodAt(place)) != 0) ++place;
  if (place > cookingPlaces) refuse(Code::CookingPlacesFull);
  spendTokens(run, food.materials, 1);
  run.set(foodAt(place), food.item);
  // Stores the moment at which the food is ready, not the time left, so nothing has to count down.
  run.set(readyAt(place), std::int64_t(run.p.world.now) + food.seconds);
  run.remindAt(run.p.world.now + double(food.seconds));
}

void collectFood(Run& run, std::int32_t place) {
  const auto food = std::int32_t(run.number(foodAt(place)));
  if (food == 0) refuse(Code::Impossible);
  if (double(run.number(readyAt(place))) > run.p.world.now) refuse(Code::FoodNotReady);
  // Clearing the food is enough to free the place. The old time stays behind, but it is ignored
  // while the food is 0, and the next cooking overwrites it.
  run.set(foodAt(place), 0);
  run.give({{food, 1}});
}

bool useCamp(Run& run, const ActRewardDrawReq& request, ActRewardDrawRsp&) {
  if (request.index >= 1 && request.index <= cookingPlaces)
    return collectFood(run, request.index), true;
  const auto foods = campFoods(run.state);
  // Low indexes collect from a place, while those after cookingClaim start a dish: cookingClaim +
  // 1 is the first food in the list, at position 0.
  const auto number = request.index - cookingClaim;
  if (number < 1 || number > std::ssize(foods)) return false;
  cook(run, foods[std::size_t(number) - 1]);
  return true;
}

void showCamp(Run& run) {
  showTokens(run, run.state.cell("gailvchoose").prizes());
  for (std::int32_t place = 1; place <= cookingPlaces; ++place) {
    const auto food = run.number(foodAt(place));
    if (food == 0) continue;
    auto& row = run.state.put(place);
    row.value = run.number(readyAt(place));
    row.value1 = std::to_string(food);
    // Adds one for each dish that is ready to collect.
    run.state.icon.num += double(row.value) <= run.p.world.now;
  }
}

// The fires burn down with the camp, and nothing stays raw.
void serveAll(Run& run) {
  // Unlike collectFood, this does not look at the time, so a dish still cooking is handed out as
  // well.
  for (std::int32_t place = 1; place <= cookingPlaces; ++place) {
    const auto food = std::int32_t(run.number(foodAt(place)));
    run.set(foodAt(place), 0);
    if (food != 0) run.give({{food, 1}});
  }
}

const RulesRow camp(YYHD_CAMP_FOOD, {.update = dropFromMines,
                                     .detail = showCamp,
                                     .claim = useCamp,
                                     .ends = serveAll});

// The collection on the map, with limits for what the mines and the pirates give in a day.

void findPlans(Run& run) {
  const auto limit = [&](const char* column) { return run.state.cell(column).number(); };
  // Mining and looting share the odds but have separate counters and limits, so a full day of one
  // leaves the other open.
  const auto found =
      newDropsToday(run, {during(Deed::Gathered), limit("hdgailv"), gatheredForADrop}, "mined",
                    limit("dadituLimit")) +
      newDropsToday(run, {during(Deed::MonsterBeaten), limit("hdgailv")}, "looted",
                    limit("haidaoLimit"));
  addTokens(run, run.state.cell("damoID").id(), found);
  // Counts what was ever found, apart from the tokens: 3 mined and 2 looted add 5 to both, and
  // spending tokens later does not lower this number.
  run.add("collected", found);
}

void showPlans(Run& run) {
  const auto plans = run.state.cell("damoID").id();
  run.state.put(plans).value = tokensHeld(run, plans);
  run.state.setParam(2, tokensHeld(run, plans));
}

const RulesRow worldCollection(YYHD_ACT_12184_ID, {.update = findPlans, .prepare = showPlans});

}  // namespace
}  // namespace server
