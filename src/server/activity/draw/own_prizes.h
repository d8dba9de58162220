#pragma once
#include "server/activity/run.h"

// In some draws players choose a prize that is added to each pool.
namespace server {

// Keeps the player's choice for the pool `subIndex`. `lists` are the columns with the choices of
// each pool. False: the request is another kind of claim.
bool keepChoice(Run& run, const kite::ActRewardDrawReq& request, const std::string& lists);
// A pool together with what was chosen for it. Without a choice it refuses.
std::vector<Prize> withChoice(const Run& run, const std::string& pools, const std::string& lists,
                              int pool);

}  // namespace server
