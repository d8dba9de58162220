#include "kite/core/random.h"
#include "kite/rule/activity/draw/bombing_run.h"
#include "kite/rule/activity/draw/ids.h"
#include "server/activity/draws.h"
#include "server/answer.h"

namespace server {
namespace {

// The bombing run. The run keeps the damage of each island.

void showIslands(Run& run) {
  const auto damage = run.list("damage");
  const auto islands = raidIslandsOf(run.state);
  for (std::size_t i = 0; i < islands.size(); ++i)
    run.state.put(std::int32_t(i) + 1).value =
        islands[i].full - (i < damage.size() ? damage[i] : 0);
}

// Each sortie hits one island. Whoever destroys the last one wins the extra prize, and the enemy
// builds new ones, which the sorties that are left attack.
void bomb(Run& run, const ActLotteryReq& request, ActLotteryRsp& answer) {
  constexpr std::int64_t leastDamage = 9, mostDamage = 16;
  auto islands = raidIslandsOf(run.state);
  const auto isUp = [&](std::size_t island) { return islands[island].left > 0; };
  bool isOver = false;
  for (int sortie = 0; sortie < request.num; ++sortie) {
    std::vector<std::size_t> up;
    for (std::size_t i = 0; i < islands.size(); ++i)
      if (isUp(i)) up.push_back(i);
    const auto target = up[std::size_t(random(0, std::ssize(up) - 1))];
    islands[target].left =
        std::max<std::int64_t>(islands[target].left - random(leastDamage, mostDamage), 0);
    answer.index = std::int32_t(target) + 1;
    if (up.size() > 1 || isUp(target)) continue;
    isOver = true;
    for (auto& island : islands) island.left = island.full;
  }
  std::vector<std::int64_t> damage;
  for (const auto& island : islands) damage.push_back(island.full - island.left);
  if (isOver) run.give(run.state.cell("rewardshow_2").items());
  run.set("extraPrize", isOver);
  run.setList("damage", damage);
}

const RulesRow bombingRun(YYHD_BOMBING_RUN,
                          {.prepare = showIslands,
                           .detail =
                               [](Run& run) { run.state.detail.param3 = run.number("extraPrize"); },
                           .drawn = bomb});

// The voyage. The run keeps the site from which the carrier goes on, less one.

std::int64_t siteOf(const Run& run) { return run.number("site") + 1; }

// The last site ends the voyage with a prize of its own.
void land(Run& run, ActLotteryRsp& answer) {
  const auto prizes = run.state.cell("rewardshow").items();
  for (const auto& prize : run.state.cell("endreward").items()) {
    run.give({prize});
    answer.itemList.push_back({prize.id, prize.count});
    const auto shown = std::ranges::find(prizes, prize.id, &ItemCount::id);
    if (shown != prizes.end()) answer.param1 = shown - prizes.begin() + 1;
  }
}

// Each attack may take the next site. Those that are left after the last one begin the next voyage.
void sail(Run& run, const ActLotteryReq& request, ActLotteryRsp& answer) {
  const auto last = run.state.cell("site").size();
  auto site = siteOf(run), farthest = site;
  for (int attack = 0; attack < request.num; ++attack) {
    site += random(1, 1000) <= run.state.cell("gailv")[site].number();
    farthest = std::max(farthest, site);
    if (site < last) continue;
    land(run, answer);
    site = 1;
  }
  run.set("site", site - 1);
  answer.index = std::int32_t(farthest);
}

const RulesRow voyage(YYHD_VOYAGE,
                      {.detail = [](Run& run) { run.state.detail.param3 = siteOf(run); },
                       .drawn = sail});

}  // namespace
}  // namespace server
