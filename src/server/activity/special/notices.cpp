#include "kite/rule/activity/special/ids.h"
#include "server/activity/task/steps.h"
#include "server/answer.h"

// Goals of the activities that otherwise only change the rules of other features.
namespace server {
namespace {

using namespace GameDef;

constexpr std::int32_t battleGoal = 1, numberGoal = 2;
constexpr auto hasPresentBattles = "presentBattles";  // since the first claim

// Writes the battle behind its step. An earlier version asked for others, and whoever had claimed
// the first step there goes on with those until the event ends.
void showBattle(Run& run) {
  constexpr std::int64_t formerBattles[] = {1310, 1410, 1512};
  auto& status = run.state.put(battleGoal).subStatus;
  const auto step = status.front();
  const bool isFormer = step > 1 && run.number(hasPresentBattles) == 0;
  status.push_back(isFormer ? formerBattles[std::min(step, std::ssize(formerBattles)) - 1]
                            : run.state.cell("guanqia")[step].number());
}

// Whether that battle has been won since the start.
std::optional<std::int64_t> battleIsWon(Run& run, const std::string&) {
  const auto battle = std::int32_t(run.state.find(battleGoal)->subStatus.back());
  return run.count(during(Deed::BattleWon, battle)) > 0;
}

void beginNextStep(Run& run, const ActRewardDrawReq& request, ActRewardDrawRsp&) {
  if (request.index == battleGoal && request.subIndex == 1) run.set(hasPresentBattles, 1);
  nextStep(run, request.index, "tiaozhan");
}

const RulesRow marchForward(YYHD_MARCH_FORWARD, {.count = battleIsWon,
                                                 .prepare =
                                                     [](Run& run) {
                                                       showSteps(run, battleGoal);
                                                       showSteps(run, numberGoal);
                                                       showBattle(run);
                                                     },
                                                 .claimed = beginNextStep});

}  // namespace
}  // namespace server
