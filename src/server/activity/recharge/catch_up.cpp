/*
 * Works out two figures for players who lag behind: once a day per player it averages the levels
 * at the top of the world's board, and it turns a player's distance from a level into an
 * experience bonus.
 */
#include "server/activity/recharge/catch_up.h"

#include "kite/rule/activity/recharge/tiers.h"
#include "kite/rule/role/role.h"
#include "server/board.h"

namespace server {

using namespace GameDef;

void measureWorldLevel(Run& run) {
  if (run.numberToday("measured") > 0) return;
  const Board levels = board(
      run.p.world, onServer(), [](const State& role) { return levelOf(role.get<Role>()); }, 1);
  const auto best = levels.page(1, run.state.cell("worldlevelRank").number());
  std::int64_t sum = 0;
  for (const Ranked& entry : best) sum += entry.score;
  run.add("measured");
  // An empty page would mean a division by zero, so the player's own level stands in. Otherwise
  // the fraction is dropped: 50, 49 and 49 give 49.
  run.set("worldLevel", best.empty() ? levelOf(run.p.role) : sum / std::ssize(best));
}

const RulesRow catchUpRow(YYHD_ACT_12198_ID, {.update = measureWorldLevel});

std::int64_t catchUpBonus(Player& p) {
  if (!runsFor(p, YYHD_ACT_12198_ID)) return 0;
  const Run run(p, YYHD_ACT_12198_ID);
  return getExpBonusValue(run.state, levelOf(p.role) - run.state.param(3));
}

}  // namespace server
