#include "kite/rule/activity/special/ids.h"
#include "server/activity/task/steps.h"
#include "server/answer.h"

// Goals of the activities that otherwise only change the rules of other features.
namespace server {
namespace {

using namespace GameDef;

constexpr std::int32_t battleGoal = 1, numberGoal = 2;

// Whether the battle of the present step has been won since the start.
std::optional<std::int64_t> battleIsWon(Run& run, const std::string&) {
  const auto step = run.state.find(battleGoal)->subStatus.front();
  const auto battle = run.state.cell("guanqia")[step].id();
  return run.count(during(Deed::BattleWon, battle)) > 0;
}

const RulesRow marchForward(YYHD_MARCH_FORWARD,
                            {.count = battleIsWon,
                             .prepare =
                                 [](Run& run) {
                                   showSteps(run, battleGoal);
                                   showSteps(run, numberGoal);
                                 },
                             .claimed = [](Run& run, const ActRewardDrawReq& request,
                                           auto&) { nextStep(run, request.index, "tiaozhan"); }});

}  // namespace
}  // namespace server
