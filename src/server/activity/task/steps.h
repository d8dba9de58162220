#pragma once
#include "server/activity/run.h"

// For goals that move on to their next step with each claim (stepGoal).
namespace server {

// For `prepare`: writes the present step into the goal's row.
void showSteps(Run& run, std::int32_t key);
// For `claimed`: the goal is open again, unless that was the last step in the column `needs`.
void nextStep(Run& run, std::int32_t key, const std::string& needs);

}  // namespace server
