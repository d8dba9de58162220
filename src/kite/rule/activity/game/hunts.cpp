/*
 * Describes three hunts and answers from their tables which monsters belong to one, when they come
 * and what they leave. A table names the weakest monster of a kind, and isPrey matches it and the
 * five ids after it, so the lookups hold for each strength. Which columns count depends on the
 * hunt.
 */
#include "kite/rule/activity/game/hunts.h"

#include "kite/rule/activity/descriptor.h"
#include "kite/rule/activity/game/ids.h"

namespace kite::activity {
namespace {

using namespace GameDef;

const ActivityRow monsterHunt({.id = YYHD_QQXH_ACT, .parts = {OwnPart{.tab = "activity_1856"}}});

const ActivityRow bossHunt(
    {.id = YYHD_ACT_12090_ID,
     .parts = {
         OwnPart{.tab = "activity_1379"},
         Goals{.tab = "activity_1380", .title = "name_", .counts = own("kills"), .counterIn = 2},
         OwnPart{.tab = "activity_1860"}}});

const ActivityRow banditHunt(
    {.id = YYHD_ACT_12093_ID,
     .parts = {
         OwnPart{.tab = "activity_1395", .name = "bandits"},
         Goals{.tab = "activity_1157", .title = "name_", .counts = own("kills"), .counterIn = 2}}});

bool isFirstKind(const ActivityState& state, std::int32_t monster) {
  return isPrey(monster, state.cell("number_1")[1].id());
}

}  // namespace

std::vector<PreyKind> preyKinds(const ActivityState& state) {
  std::vector<PreyKind> kinds;
  // The order matters to isFirstKind, which takes number_1 for the first kind. A hunt without one
  // of these columns has fewer kinds.
  for (const char* column : {"number_1", "number_2", "number"})
    if (const Cell kind = state.cell(column)) kinds.push_back({kind[1].id(), kind[2].number()});
  return kinds;
}

// The monster of moxing_1 is tested apart, because preyKinds does not list it.
bool belongsTo(const ActivityState& state, std::int32_t monster) {
  return isPrey(monster, state.cell("moxing_1").id()) ||
         std::ranges::any_of(preyKinds(state),
                             [&](auto& kind) { return isPrey(monster, kind.weakest); });
}

std::int32_t preyFor(std::int32_t weakest, std::int64_t level) {
  constexpr std::int64_t levelsEach = 12;
  // Level 30 gives 30 / 12 = 2, the third strength. From level 60 on it stays at the sixth, so the
  // result always passes isPrey for the same `weakest`.
  return weakest + std::int32_t(std::clamp<std::int64_t>(level / levelsEach, 0, preyStrengths - 1));
}

PreyHours preyHours(const ActivityState& state) {
  const Cell ofHunt = state.cell("time_2");
  // time_2 goes before time_1. A single number makes the first and the last hour the same, and
  // none leaves the whole day, 0 to 23.
  const auto hours = (ofHunt ? ofHunt : state.cell("time_1")).numbers();
  return hours.empty() ? PreyHours() : PreyHours{int(hours.front()), int(hours.back())};
}

std::vector<ItemCount> dropsOf(const ActivityState& state, std::int32_t monster) {
  if (state.id() == YYHD_ACT_12093_ID) return state.cell("reward").items();
  if (state.id() == YYHD_QQXH_ACT)
    return state.cell(isFirstKind(state, monster) ? "reward_2" : "reward_3").items();
  // The boss is told by moxing_1, the same column that belongsTo reads.
  const bool isBoss = isPrey(monster, state.cell("moxing_1").id());
  return state.cell(isBoss ? "showreward_2" : "showreward_1").items();
}

std::string preyIcon(const ActivityState& state, std::int32_t monster) {
  // Without monicon_2 all kinds share the first icon.
  const bool isOther = state.cell("monicon_2") && !isFirstKind(state, monster);
  return state.cell(isOther ? "monicon_2" : "monicon_1").text();
}

}  // namespace kite::activity
