#include "server/activity/tokens.h"
#include "server/answer.h"

namespace server {
namespace {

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

const RulesRow festivalFood(12049, exchangeRules("gailvchoose"));
const RulesRow worldDrops(12095, exchangeRules("gailvchoose"));
const RulesRow holidayTokens(12115, holidayRules());

}  // namespace
}  // namespace server
