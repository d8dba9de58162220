/*
 * Holds the rules of two events. In 12014 new attacks in the corps campaign are rolled for items,
 * while the count is how many battles the player's corps has won; 12144 adds the status of its
 * rank reward to the detail.
 */
#include "kite/core/random.h"
#include "kite/message/campaign/fight.h"
#include "server/activity/ranks.h"
#include "server/activity/tokens.h"
#include "server/corps/corps.h"

namespace server {
namespace {

std::optional<std::int64_t> stagesPassed(Run& run, const std::string&) {
  const World& world = run.p.world;
  const Corps* corps = world.all<Corps>().find(corpsInRace(world, run.id, run.p.id));
  return corps ? std::ssize(corps->battlesWon) : 0;
}

// Attacks in the corps campaign bring the items of the race.
void dropRaceItems(Run& run) {
  const auto attacks = newDrops(run, {during(Deed::Fought, CorpsChapterFight)});
  for (auto left = attacks; left > 0; --left) {
    // The rows are rolled independently, so one attack can bring several items or none. With gailv
    // 2500, rolls up to 2500 of 10000 win, one in four.
    for (Cell row : run.state.rows())
      if (random(1, 10000) <= row["gailv"].number()) run.give({{row["item"].id(), 1}});
  }
}

const RulesRow corpsCampaignRace(12014, {.update = dropRaceItems, .count = stagesPassed});

void showRankReward(Run& run) {
  run.state.setParam(2, rankRewardStatus(run.state, *run.activity.ranks()));
}

const RulesRow raiderRace(12144, {.detail = showRankReward});

}  // namespace
}  // namespace server
