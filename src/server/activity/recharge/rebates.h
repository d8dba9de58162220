#pragma once
#include "server/activity/run.h"

namespace server {

// When the activity ends, players get by mail the gold that `owed` still finds in their progress.
// They have paid for it, so nobody loses a rebate by forgetting to claim it.
void mailsForgottenRebates(std::int32_t actId,
                           std::function<std::int64_t(const ActivityProgress&)> owed);

}  // namespace server
