/*
 * Sets up exchange activities in which players collect tokens and trade them in. The shared rules
 * drop tokens from play at each update and show those held before the goals and offers are read.
 * The holiday and salvage activities start from these rules and change one step each.
 */
#include "kite/rule/activity/shop/exchanges.h"

#include "server/activity/game/hunts.h"
#include "server/activity/tokens.h"
#include "server/answer.h"

namespace server {
namespace {

// The lambdas keep only the pointer, so the pool name must live as long as the program, as a
// string literal does.
ActivityRules exchangeRules(const char* pool) {
  return {.update = [pool](Run& run) { dropFromPlay(run, pool); },
          .prepare = [pool](Run& run) { showTokens(run, run.state.cell(pool).prizes()); }};
}

ActivityRules holidayRules() {
  auto rules = exchangeRules("sdreward");
  rules.detail = [](Run& run) {
    run.state.setParam(2, tokensHeld(run, run.state.cell("wazi").id()));
  };
  return rules;
}

// Salvage comes from the wreckers near the player's base, and from pirates.
void findSalvage(Run& run) {
  bringWave(run);
  dropTokens(run,
             {{own("kills")}, {during(Deed::MonsterBeaten), run.state.cell("hdgailv").number()}},
             run.state.cell("gailvchoose").prizes());
}

ActivityRules salvageRules() {
  auto rules = exchangeRules("gailvchoose");
  // This replaces the drops from play; the tokens shown still come from the same pool.
  rules.update = findSalvage;
  return rules;
}

const RulesRow festivalFood(12049, exchangeRules("gailvchoose"));
const RulesRow worldDrops(salvageTrade, salvageRules());
const RulesRow holidayTokens(12115, holidayRules());

}  // namespace
}  // namespace server
