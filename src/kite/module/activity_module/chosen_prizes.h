#pragma once
#include <map>

#include "kite/game/base_manager.h"
#include "kite/module/activity_module/view.h"

namespace kite::activity {

// In some draws players choose one prize that is added to each pool. The choices are forgotten
// with the page, and the server is told of them before each draw.
class ChosenPrizes final : public BaseManager {
 public:
  // The place in the list of possible prizes, from 1; 0: none.
  int of(std::int32_t actId, int pool) const;
  // Forgets the present choice, and offers these.
  void ask(std::int32_t actId, int pool, const std::vector<ItemCount>& prizes);
  void forget(std::int32_t actId);  // when a page is made

  // Sends the choice and then the draw. Nothing is sent while the former draw has no answer.
  void draw(std::int32_t actId, int pool, std::int32_t num, std::int32_t type) const;

 private:
  void registerAll() override;
  PerLogin<std::map<std::pair<std::int32_t, int>, int>> _chosen{this};
};

// Shows the choice for a pool; a tap makes another. It is named "slot1" and so on.
NodeRef prizeSlot(std::int32_t actId, int pool, const std::vector<ItemCount>& prizes, float side);

}  // namespace kite::activity
