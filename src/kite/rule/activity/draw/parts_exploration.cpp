/*
 * Describes a draw over several sites, each with its own prizes and points. sitesOf reads them
 * from the activity's table for the player's grade, and siteHeads reduces each site to a single
 * prize for the draw. Goals and a ranking by points complete the activity, and the ranking takes
 * its bands and rewards from a separate table.
 */
#include "kite/rule/activity/draw/parts_exploration.h"

#include "kite/rule/activity/descriptor.h"

namespace kite::activity {
namespace {

// One prize for each site, with the weight of all that lies there.
std::vector<Prize> siteHeads(const ActivityState& state, int) {
  std::vector<Prize> heads;
  for (const Site& site : sitesOf(state)) {
    // The first prize lends its item, and its weight is cleared before the sum so that it does not
    // count twice: weights of 5, 10 and 15 give 30, not 35. A site without prizes still gets a
    // blank entry of weight 0, which keeps the places in step with the sites.
    Prize& head = heads.emplace_back(site.prizes.empty() ? Prize() : site.prizes.front());
    head.weight = 0;
    for (const Prize& prize : site.prizes) head.weight += prize.weight;
  }
  return heads;
}

// The first two goals stop counting draws and count merit earned and monsters beaten during the
// activity instead. The others keep the counter from the row, and their title changes from grade 7
// on.
void titleGoal(const ActivityState& state, Goal& goal) {
  constexpr std::int32_t lastOldGrade = 6;
  goal.title = goal.number == 1               ? "activity_1337"
               : goal.number == 2             ? "activity_1338"
               : state.grade() > lastOldGrade ? "activity_2028"
                                              : "activity_1339";
  if (goal.number == 1) goal.counts = during(Deed::MeritEarned);
  if (goal.number == 2) goal.counts = during(Deed::MonsterBeaten);
}

const ActivityRow exploration({
    .id = partsExploration,
    .period = Period::Phases,
    .gradesIn = "wuzi_",
    .parts = {Draw{.tab = "activity_1092",
                   .freeIn = 2,
                   .oneLabel = "draw_search",
                   .manyLabel = "draw_search_ten",
                   .prizes = siteHeads},
              TextLine{"activity_1092", "activity_1008"},
              Goals{.tab = "activity_1340",
                    .keyBase = 10,
                    .rule = GoalRule::RowValue,
                    .counts = own("draws"),
                    .adjust = titleGoal},
              Ranks{.tab = "rank_title",
                    .bandsTab = "activity_1207",
                    .band = "Act_12018_RankCfg:rank_",
                    .reward = "Act_12018_RankCfg:rankreward_",
                    .counts = own("points"),
                    .pace = 160,
                    .rankIn = 3,
                    .scoreIn = 1}},
    .counters = {.param2 = 2},
});

}  // namespace

// The sites keep the order of the table. At grade 7 each row is read from number 7 of `iconid_`,
// `iconshow_` and `wuzi_`, so a new grade needs all three columns. The list is built anew on each
// call.
std::vector<Site> sitesOf(const ActivityState& state) {
  std::vector<Site> sites;
  const auto grade = state.grade();
  for (Cell row : state.table().entries()) {
    const Cell points = row.at("wuzi_", grade);
    sites.push_back({row.at("iconid_", grade).id(), row.at("iconshow_", grade).prizes(),
                     points.step(1).number(), points.step(2).number()});
  }
  return sites;
}

}  // namespace kite::activity
