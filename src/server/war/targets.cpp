/*
 * Finds the targets that a player has reached and not yet been paid for, and pays them one by one
 * on request or all together in one mail. Both ways add the id to the caller's claimed list, which
 * keeps a target from paying twice.
 */
#include "server/war/targets.h"

#include <algorithm>

#include "kite/message/war/rewards.h"
#include "kite/rule/item_sum.h"
#include "server/answer.h"
#include "server/bag/bag.h"
#include "server/service/mail.h"

namespace server {

using namespace kite;

WarTargets waitingTargets(WarTargets targets, const ClaimedTargets& claimed) {
  std::erase_if(targets, [&](const WarTarget& target) {
    return target.score < target.needed || std::ranges::count(claimed, target.id) > 0;
  });
  return targets;
}

void claimTarget(Player& p, const WarTargets& targets, ClaimedTargets& claimed, std::int32_t id) {
  if (std::ranges::count(claimed, id) > 0) refuse(Code::WarRewardClaimed);
  const auto waiting = waitingTargets(targets, claimed);
  const auto target = std::ranges::find(waiting, id, &WarTarget::id);
  if (target == waiting.end()) refuse(Code::WarTargetUnmet);
  claimed.push_back(id);
  giveAll(p, target->reward);
}

void mailTargets(Player& p, const WarTargets& targets, ClaimedTargets& claimed,
                 std::int32_t mailId) {
  std::vector<ItemCount> items;
  // The waiting targets are a list of their own, made before the first round, so claimed can grow
  // inside the loop.
  for (const auto& target : waitingTargets(targets, claimed)) {
    claimed.push_back(target.id);
    addItems(items, target.reward);
  }
  if (!items.empty()) sendMail(p, {.cfgId = mailId, .items = items});
}

}  // namespace server
