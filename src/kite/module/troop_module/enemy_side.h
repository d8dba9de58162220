#pragma once
#include <functional>
#include <string>

#include "engine/text.h"
#include "kite/message/troop/formation.h"
#include "kite/module/troop_module/spot.h"

namespace kite {

struct EnemyFacts {
  std::string name, where;
  int face = 0;  // look::officerPortrait
  std::vector<WeaponUnit> unitList;
  std::string note = {};  // what else a victory takes
  int head = 0;           // a player's; 0: an officer's face
};

constexpr std::int64_t unknownPower = -1;   // until the server tells it
std::string powerText(std::int64_t power);  // empty while it is unknown

// Whom the troop will fight: the enemy's name and six places, and how the two compare in power.
class EnemySide final : public engine::Box {
 public:
  EnemySide(const EnemyFacts& enemy, std::vector<engine::NodeRef> buttons);
  void showPower(std::int64_t own, std::int64_t enemy);

  // Adds lines from a node to these places.
  void showReach(engine::Node& lines, const engine::Node& from,
                 const std::vector<std::int32_t>& places) const;

 private:
  std::vector<engine::NodeRef> _cells;
  const engine::Ref<Spot> _verdict = engine::make<Spot>(), _bar = engine::make<Spot>();
};

constexpr float signSide = 46;  // of the small buttons beside the enemy's name

// Shows what a victory brings. Experience stands on the button itself; 0: there is none.
engine::NodeRef rewardsButton(std::int64_t experience, std::function<void()> show);

}  // namespace kite
