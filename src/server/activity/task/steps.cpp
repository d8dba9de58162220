/*
 * Keeps a counter of finished steps under each goal's key, from 0, and shows it from 1.
 */
#include "server/activity/task/steps.h"

namespace server {

void showSteps(Run& run, std::int32_t key) {
  run.state.put(key).subStatus = {run.number("step" + std::to_string(key)) + 1};
}

void nextStep(Run& run, std::int32_t key, const std::string& needs) {
  const auto name = "step" + std::to_string(key);
  // With 3 steps the counter stops at 2, and the last claim stays taken.
  if (run.number(name) + 1 >= run.state.cell(needs).size()) return;
  run.add(name);
  run.forgetTaken(key);
}

}  // namespace server
