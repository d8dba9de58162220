#pragma once
#include "engine/sprite.h"
#include "kite/module/campaign_module/fight_script.h"
#include "kite/module/campaign_module/fight_sprites.h"
#include "look/scenery/units.h"
#include "look/widgets/bar.h"

namespace kite {

// Both formations on land or at sea, the attacker's below, and all that flies and bursts between
// them.
class FightField final : public engine::Node {
 public:
  static constexpr double longestFlight = 0.7;  // seconds

  FightField(const FightScript& script, engine::Size size, look::Afloat afloat, OwnSide ownSide);

  // Fires so that all shots strike after `longestFlight`.
  void launch(const FightScript::Beat& beat);
  void strike(const FightScript::Beat& beat);
  std::int64_t unitsLeft(std::int32_t side) const;

 private:
  struct Position {
    FightScript::Place units;  // `left` is what is shown now
    engine::Point at;
    engine::NodeRef figure, plate;
    engine::Ref<engine::Label> count;
    engine::Ref<look::Bar> bar;
  };
  void deploy(std::int32_t side, std::int32_t place);
  void fire(const FightScript::Shot& shot);
  void fireMissile(engine::Point from, engine::Point to);
  void explode(engine::Point at, float scale, double delay);
  void tellDamage(const FightScript::Shot& shot, engine::Point at);
  void tellLoss(std::int32_t side, std::int32_t unitId);
  void sink(Position& position);

  const look::Afloat _afloat;
  const OwnSide _ownSide;
  const engine::Ref<MessageStack> _messages = engine::make<MessageStack>();
  std::array<std::array<Position, troopPlaces>, 2> _positions;
};

}  // namespace kite
