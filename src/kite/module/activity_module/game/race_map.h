#pragma once
#include "engine/sprite.h"
#include "kite/rule/activity/game/boat_race.h"
#include "look/texts.h"

namespace kite::activity {

// The sea of the boat race with its boats, as a RaceView tells. It can be dragged.
class RaceMap final : public engine::Node {
 public:
  static constexpr float usualHeight = 575;  // a higher one has more room between the lanes
  RaceMap(RaceView& view, const RaceRules& rules, engine::Size size);
  ~RaceMap() override;

  void refresh(std::int64_t ownId);  // after a notice: names, effects and the player's lane
  void follow();                     // each frame: places only

 private:
  class Boat;
  void showSea();
  float laneAt(int lane) const { return raceLane(lane, _rules).y * size().height / usualHeight; }

  RaceView& _view;
  const RaceRules _rules;
  const engine::NodeRef _map = engine::make<engine::Node>();
  std::array<engine::Ref<engine::Sprite>, 2> _sea;
  std::array<int, 2> _tiles{-1, -1};
  engine::Ref<engine::Fill> _ownLane;
  std::map<int, engine::Ref<Boat>> _boats;
};

std::string speedText(double bonus);  // of a carrier, in percent
const char* skillIcon(std::int32_t skill);
int skillQuality(std::int32_t skill);

}  // namespace kite::activity
