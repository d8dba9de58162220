/*
 * Registers three activities that pair a draw with offers, and builds those offers from the
 * tables. The read functions make their packs anew from the state: two weapons of parts, one
 * weapon of several materials, or articles priced in timePoint. assemblyOf finds such a pack by
 * its key through the parts of the activity, whatever layout the offers have. For the ship, the
 * answer to a draw also updates the rows of its parts, and tradedFor carries a former ship's
 * progress over to a new kind.
 */
#include "kite/rule/activity/draw/assembly.h"

#include "kite/core/sum.h"
#include "kite/rule/activity/descriptor.h"

namespace kite::activity {
namespace {

constexpr std::int64_t unlimited = 0;

// Two weapons, each of many parts of one kind.
std::vector<Pack> lionAssemblies(const ActivityState& state) {
  std::vector<Pack> all;
  // The key picks a weapon and its part together, wuqi_1 with bujian_1, while both weapons take
  // the same number of parts from zuzhuang.
  for (std::int32_t key : {1, 2}) {
    all.push_back(
        {.key = key,
         .goods = {{state.row().at("wuqi_", key).id(), 1}},
         .price = {{state.row().at("bujian_", key).id(), state.cell("zuzhuang").number()}},
         .limit = unlimited,
         .number = key});
  }
  return all;
}

void titleLionGoal(const ActivityState&, Goal& goal) {
  goal.title = goal.number == 1   ? "activity_1179"
               : goal.number == 2 ? "activity_1335"
                                  : "activity_1336";
  // Goals 1 and 2 get counters of their own here; the others keep the one for draws that the
  // descriptor sets.
  if (goal.number == 1) goal.counts = during(Deed::MeritEarned);
  if (goal.number == 2) goal.counts = during(Deed::MonsterBeaten);
}

const ActivityRow lions({
    .id = warLions,
    .parts = {Draw{.tab = "activity_1214",
                   .pool = "jiangli",
                   .freeIn = 4,
                   .ending = Ending::None,
                   .stagesMany = true},
              TextLine{"activity_1214", "activity_1008"},
              Offers{.layout = OfferLayout::Hidden, .read = lionAssemblies},
              Goals{.tab = "activity_1415",
                    .keyBase = 10,
                    .rule = GoalRule::RowValue,
                    .counts = own("draws"),
                    .adjust = titleLionGoal}},
});

// One weapon of four different materials.
std::vector<Pack> missileAssembly(const ActivityState& state) {
  Pack missile{.key = 1,
               .goods = {{state.cell("wuqiid").id(), state.cell("shuliang").number()}},
               .limit = unlimited,
               .number = 1};
  // Each material column adds one piece of its item to the price, so the columns alone decide how
  // many materials are needed.
  for (Cell material : state.series("cailiao_")) missile.price.push_back({material.id(), 1});
  return {missile};
}

// Each pool favors other materials than the rest; the server takes turns between them.
const ActivityRow missile({
    .id = missileProgram,
    .parts = {Draw{.tab = "activity_1246",
                   .pool = "cjreward_1",
                   .freeIn = 2,
                   .ending = Ending::Blink,
                   .stagesMany = true},
              TextLine{"activity_1246", "activity_1008"},
              Offers{.layout = OfferLayout::Hidden, .read = missileAssembly},
              Goals{.tab = "activity_1467",
                    .title = "quest",
                    .keyBase = 10,
                    .rule = GoalRule::RowValue,
                    .counts = own("draws"),
                    .layout = GoalLayout::Featured}},
});

// The place of an article in the whole table is its key, whatever the grade lists.
std::vector<Pack> timeExchange(const ActivityState& state) {
  std::vector<std::pair<std::int64_t, Pack>> ordered;
  std::int32_t key = 0;
  for (Cell row : activityTable("Act_12039_ExchangeCfg").entries()) {
    // Counted before the grade is checked, so rows of other grades use up their keys: if the first
    // two rows belong to another grade, the first article here has key 3. The bought count is read
    // from the row with that key.
    ++key;
    if (row["dangci"].id() != state.grade()) continue;
    // paixu only sorts the packs and does not touch their keys. The points held come from
    // parameter 3, which `counters` of the ship keeps up to date after a draw.
    ordered.push_back({row["paixu"].number(),
                       {.key = key,
                        .goods = {{row["purchase"].step(1).id(), 1}},
                        .price = {{timePoint, row["price"].number()}},
                        .limit = row["purnum"].number(),
                        .bought = state.value(key),
                        .note = row["isreset"].number() == 0 ? "activity_1277" : "",
                        .number = key,
                        .isDaily = row["isreset"].number() == 1,
                        .held = {state.param(3)}}});
  }
  // Only the paixu number is compared, and articles that share one stay in the order of the table.
  std::ranges::stable_sort(ordered, {}, &std::pair<std::int64_t, Pack>::first);
  std::vector<Pack> packs;
  for (auto& [order, pack] : ordered) packs.push_back(std::move(pack));
  return packs;
}

const ActivityRow ship({
    .id = timeShip,
    .period = Period::Whole,
    .parts = {Draw{.tab = "activity_1185", .freeIn = 2, .pointsEach = 10},
              TextLine{"activity_1186", "activity_1189", 3},
              Offers{.tab = "activity_1186",
                     .question = "activity_1192",
                     .read = timeExchange,
                     .isExchange = true}},
    .counters = {.param1 = 2, .param2 = 3},
    .drawn =
        [](auto& draw, auto& state) {  // each part has a row
          // Adds each drawn count to the row whose index is the item's id. An item without such a
          // row changes nothing, as no row is made for it.
          for (const auto& [itemId, count] : draw.itemList)
            for (auto& row : state.detail.detailList)
              if (row.index == itemId) addFitted(row.value, double(count));
        },
    .leftovers = {"leftover_points"},
});

}  // namespace

// The first pack with the key wins, in the order of the parts, so keys should differ between all
// offers of an activity. It is returned as a copy, because the list from packsOf ends with the
// loop. Without a match the result is a default Pack.
Pack assemblyOf(const ActivityState& state, std::int32_t key) {
  for (const Part& part : state.activity().parts) {
    for (const Pack& pack : part.offers ? packsOf(state, *part.offers) : std::vector<Pack>())
      if (pack.key == key) return pack;
  }
  return {};
}

std::int32_t timeCarrier(const ActivityState& state) { return state.cell("hangmuID").id(); }

std::vector<ItemCount> timeShipParts(const ActivityState& state) {
  std::vector<ItemCount> parts;
  for (const auto part : state.common().lbtubiao) parts.push_back({part, 1});
  return parts;
}

// Starts from the former ship and replaces only what depends on the kind, so fields that are not
// assigned here carry over. The ship is taken by value, and the caller's own stays as it was.
ShipData tradedFor(const HangMuCfg& row, ShipData ship) {
  ShipData fresh = newShip(row);
  // Qualities are matched by proId. One that only the new kind has keeps its value from newShip,
  // and one that only the former ship had is dropped.
  for (auto& quality : fresh.qualityList)
    for (const auto& former : ship.qualityList)
      if (former.proId == quality.proId) quality.gaizaoValue = former.gaizaoValue;
  ship.id = fresh.id;
  ship.grade = fresh.grade;
  ship.resetExp = 0;
  ship.qualityList = std::move(fresh.qualityList);
  // A level above the new kind's maximum is lowered to it, so level 12 becomes 10 if gaijin_max is
  // 10. std::clamp requires gaijin_max to be at least 1.
  ship.level = std::clamp(ship.level, 1, row.gaijin_max);
  // Weapons beyond the new kind's limit are cut from the end of the list; a shorter list is not
  // filled up.
  if (std::ssize(ship.weaponList) > row.jinengshangxian)
    ship.weaponList.resize(std::size_t(row.jinengshangxian));
  return ship;
}

}  // namespace kite::activity
