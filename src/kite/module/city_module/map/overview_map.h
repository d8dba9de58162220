#pragma once
#include "engine/zoom_view.h"
#include "kite/module/city_module/city_view.h"

namespace kite {

// All cities of a map on one picture that is dragged and zoomed. The cities keep their size on the
// screen; only their places follow the zoom.
class CityOverviewMap final : public engine::ZoomView {
 public:
  CityOverviewMap(std::int32_t mapId, std::function<void(std::int32_t cityId)> tapped);
  void show(std::int32_t selectedId);  // draws the cities as they are now

 private:
  CityOverviewMap(engine::NodeRef scene, std::int32_t mapId,
                  std::function<void(std::int32_t)> tapped);
  engine::NodeRef cityMark(const CityView& city, const CityBattleStatus& battle, bool isSelected);
  void put(engine::NodeRef mark, engine::Point at, int lift = 0);
  void followZoom();

  const std::int32_t _mapId;
  const std::function<void(std::int32_t)> _tapped;
  const engine::NodeRef _marks;
};

}  // namespace kite
