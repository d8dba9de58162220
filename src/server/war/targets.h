#pragma once
#include "kite/core/item_count.h"
#include "server/player.h"

// The personal targets of a war. Each pays once: to a player who claims it, or by mail when the war
// has ended.
namespace server {

struct WarTarget {
  std::int32_t id = 0;
  std::int64_t score = 0, needed = 0;
  std::vector<kite::ItemCount> reward;
};
using WarTargets = std::vector<WarTarget>;
using ClaimedTargets = std::vector<std::int32_t>;

// The targets that a player can claim.
WarTargets waitingTargets(WarTargets targets, const ClaimedTargets& claimed);
// Refuses unless the target's reward waits to be claimed.
void claimTarget(Player& p, const WarTargets& targets, ClaimedTargets& claimed, std::int32_t id);
void mailTargets(Player& p, const WarTargets& targets, ClaimedTargets& claimed,
                 std::int32_t mailId);

}  // namespace server
