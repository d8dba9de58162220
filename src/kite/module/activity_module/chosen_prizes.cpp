/*
 * Keeps the prize that a player has picked for each pool of an activity, and sends it ahead of a
 * draw. Picks come in as ACT_SELECT_REWARDS events, which ask() also uses to clear one.
 * prizeSlot() reads the pick to show it, and starts a new one on a tap.
 */
#include "kite/module/activity_module/chosen_prizes.h"

#include "kite/kit/parts/item_compoment.h"
#include "kite/manager/activity/activity_manager.h"

namespace kite::activity {

using namespace engine;

void ChosenPrizes::registerAll() {
  on<EventName::ACT_SELECT_REWARDS>(
      [this](auto& choice) { (*_chosen)[{choice.actId, choice.index}] = choice.selsectIndex; });
}

int ChosenPrizes::of(std::int32_t actId, int pool) const {
  const auto found = _chosen->find({actId, pool});
  // No entry and a stored 0 both mean that nothing is picked.
  return found == _chosen->end() ? 0 : found->second;
}

void ChosenPrizes::ask(std::int32_t actId, int pool, const std::vector<ItemCount>& prizes) {
  // Clears before the window opens, so leaving it without a pick leaves the pool without one.
  dispatchEvent(EventName::ACT_SELECT_REWARDS{0, pool, actId});
  open(ActSelectRewardMod{prizes, actId, pool});
}

void ChosenPrizes::forget(std::int32_t actId) {
  std::erase_if(*_chosen, [actId](auto& choice) { return choice.first.first == actId; });
}

void ChosenPrizes::draw(std::int32_t actId, int pool, std::int32_t num, std::int32_t type) const {
  constexpr std::int32_t choice = 100;
  auto& activities = the<ActivityManager>();
  // The draw follows only if the request for the choice reports success. A pool without a pick
  // sends 0.
  if (activities.reqActRewardDrawReq(actId, of(actId, pool), pool, choice))
    activities.reqActLotteryReq(actId, num, type);
}

NodeRef prizeSlot(std::int32_t actId, int pool, const std::vector<ItemCount>& prizes, float side) {
  const int chosen = the<ChosenPrizes>().of(actId, pool);
  // A number beyond the present list shows as a free place, rather than reading past its end.
  const bool isFilled = chosen >= 1 && chosen <= std::ssize(prizes);
  NodeRef slot;
  if (isFilled) {
    auto icon = itemIcon(prizes[std::size_t(chosen) - 1], side);
    icon->onIconClickCallBack({});
    slot = icon;
  } else {
    slot = look::freePlace(side);
  }
  auto whole = stack({slot});
  whole->setName("slot" + std::to_string(pool));
  onTap(*whole, [=] { the<ChosenPrizes>().ask(actId, pool, prizes); });
  return whole;
}

const ManagerRow<ChosenPrizes> chosenPrizesRow;

}  // namespace kite::activity
