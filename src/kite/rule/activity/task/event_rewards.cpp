#include "kite/rule/activity/task/goals.h"

// Rewards for results in events that run elsewhere. `paixu` orders their rows, and `kind_` tells
// the server what each row asks for.
namespace kite::activity {
namespace {

using namespace GameDef;

std::vector<Goal> resultRows(const ActivityState& state) {
  std::vector<Goal> goals;
  for (Cell place : state.cell("paixu").entries()) {
    const Cell row = state.row(), condition = row.at("condition_", place.id());
    goals.push_back({.key = place.id(),
                     .need = condition.isList() ? 1 : condition.number(),
                     .reward = row.at("reward_", place.id()).items(),
                     .title = row.at("des_", place.id()).text(),
                     .counts = own(std::to_string(place.id()))});
  }
  return goals;
}

// The ranking has no tab and no claim of its own; the rows read it.
Activity eventRewards(std::int32_t id, Ranks ranks, std::string heading, Way way) {
  ranks.tab = ranks.bandsTab = "";
  ranks.claimKey = 0;
  return {.id = id,
          .period = Period::Phases,
          .parts = {OwnPart{"activity_tab_goals", "standing"},
                    Goals{.rule = GoalRule::RowStatus,
                          .showsProgress = false,
                          .read = resultRows,
                          .heading = std::move(heading)},
                    std::move(ranks), Link{.way = std::move(way)}}};
}

const ActivityRow worldBoss(eventRewards(
    YYHD_BOSS_REWARDS,
    {.counts = during(Deed::BossDamaged), .pace = 120000000, .paceIsOfTroops = true, .rankIn = 1},
    "activity_1440", {.screen = "WorldBossMod", .label = "act1210_name"}));
const ActivityRow corpsWar(eventRewards(
    YYHD_CORPS_WAR_REWARDS,
    {.counts = during(Deed::CorpsWarScored), .isOfCorps = true, .pace = 10, .scoreIn = 1},
    "activity_1447", {.screen = "WarCenterMod", .label = "activity_1312"}));
const ActivityRow cityWar(eventRewards(YYHD_MERIT_REWARDS,
                                       {.counts = during(Deed::CityMeritEarned), .scoreIn = 1}, "",
                                       {.screen = "CityWarMapMod", .label = "cityWarMap_1"}));

}  // namespace
}  // namespace kite::activity
