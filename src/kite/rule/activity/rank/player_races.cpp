/*
 * Declares the merit, firepower and gathering races and supplies the pieces of the last one. The
 * first two are complete as data, with goals and a ranking that count the same deed. The gathering
 * row only names its own parts for leaders and goals, because their content depends on a resource:
 * gatheringGoals and gatheringRanks build it for one resource at a time, and resourceName gives
 * its text key.
 */
#include "kite/rule/activity/rank/gathering.h"

// Races between players that list their leaders themselves.
namespace kite::activity {
namespace {

constexpr int topTen = 10;

const ActivityRow meritRace({
    .id = 12033,
    .period = Period::Phases,
    .parts = {Goals{.tab = "activity_1157",
                    .need = "ownaim_",
                    .reward = "ownreward_",
                    .title = "activity_1160",
                    .rule = GoalRule::RowStatus,
                    .counts = during(Deed::MeritEarned),
                    .counterIn = 2,
                    .heading = "activity_1158"},
              Link{"activity_1157", {.scene = WORLD_SCENE, .label = "activity_1159"}},
              Ranks{.bandsTab = "",
                    .counts = during(Deed::MeritEarned),
                    .pace = 6000,
                    .claimKey = 11,
                    .scoreIn = 1,
                    .scoreTitle = "commander_10044",
                    .ownScore = "activity_1158",
                    .hint = "activity_1163",
                    .places = topTen}},
});

const ActivityRow firepowerRace({
    .id = 12037,
    .period = Period::Phases,
    .parts = {Goals{.tab = "activity_1307",
                    .reward = "conreward_",
                    .title = "activity_1308",
                    .keyBase = 10,
                    .counts = during(Deed::CorpsDonated),
                    .counterIn = 3,
                    .go = {.screen = "TeamDonateMod"},
                    .heading = "activity_1583"},
              Ranks{.bandsTab = "",
                    .counts = during(Deed::CorpsDonated),
                    .pace = 20,
                    .scoreIn = 1,
                    .ownScore = "activity_1583",
                    .hint = "activity_1146",
                    .places = topTen}},
});

const ActivityRow gathering({
    .id = gatheringRace,
    .period = Period::Phases,
    .parts = {OwnPart{"activity_1096", "leaders"},
              Showing{"activity_1096", "activity_top_rewards", "show_1"},
              OwnPart{"activity_tab_goals", "goals"},
              Showing{"activity_tab_goals", "activity_goal_rewards", "show_2"},
              Link{.way = {.scene = WORLD_SCENE, .label = "activity_go_gather"}}},
});

}  // namespace

// The names follow the numbering of gatheredItem: resource 1 is ITEM_GEM and common_gem. If
// gatheredResources grows without a new name here, the array ends in null pointers. Numbers out of
// range take the nearest name, so 0 gives the first and 9 the fifth.
const char* resourceName(std::int32_t resource) {
  constexpr const char* names[gatheredResources] = {"common_gem", "common_iron", "common_petroleum",
                                                    "common_copper", "common_silicon"};
  return names[std::clamp(resource, 1, gatheredResources) - 1];
}

// Makes one goal for each need in selfmubiao_. Needs and rewards are the same for each resource;
// only the value, the status and the keys depend on it. The value is shared by all tiers, so one
// amount gathered advances them together.
std::vector<Goal> gatheringGoals(const ActivityState& state, std::int32_t resource) {
  const auto* row = state.find(resource);
  std::vector<Goal> goals;
  for (Cell need : state.series("selfmubiao_")) {
    const auto at = goals.size();
    const auto tier = std::int32_t(at) + 1;
    // Resource 3 and tier 2 give 32. Keys stay distinct between resources up to ten tiers: an
    // eleventh tier of resource 1 would be 21, the first of resource 2.
    goals.push_back({.key = resource * 10 + tier,
                     .need = need.number(),
                     .reward = state.row().at("selfreward_", tier).items(),
                     .title = "activity_1099",
                     .claimIndex = resource,
                     .subIndex = tier,
                     .value = state.value(resource)});
    // Tiers count from 1 but subStatus from 0, hence the index taken before the push. Without a
    // row for the resource, or with a shorter list, the goal keeps its default status.
    if (row && at < row->subStatus.size()) goals.back().status = std::int32_t(row->subStatus[at]);
  }
  return goals;
}

// Expects a resource from 1 to 5 and doesn't clamp it: 2 counts ITEM_GEM + 1, but 0 would count
// the item before the gem. The resource is also the claimKey, which tells apart the rankings of
// this one race.
Ranks gatheringRanks(std::int32_t resource) {
  return {.counts = during(Deed::Gathered, gatheredItem(resource)),
          .pace = 3000000,
          .paceIsOfTroops = true,
          .claimKey = resource,
          .isInRankRows = true,
          .cap = 30,
          .scoreTitle = "activity_1107",
          .claimType = rankRewardClaim};
}

}  // namespace kite::activity
