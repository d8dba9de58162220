#pragma once
#include "kite/manager/world/scene_manager.h"
#include "look/scenery/iso.h"
#include "look/widgets/name_plate.h"

namespace kite {

// The player's base: the land with its ships, the buildings with their plates, and woods and yards
// wherever none is meant to stand.
class BaseScene final : public Scene {
 public:
  BaseScene();
  // Changes what differs from before; the rest stands and moves on.
  void show(const std::vector<SceneBuilding>& buildings);
  // Shows this building's plate above everything and dims all others; 0 ends that.
  void highlight(std::int32_t id);
  // Units stand in small groups on the free plots nearest to the middle.
  void showUnits(std::vector<engine::PictureRef> figures);
  // The qualities of the carriers in port, by berth; 0: nothing lies there.
  void showCarriers(std::vector<int> qualities);
  void welcomeCarrier(std::size_t berth);  // it comes in from the sea
  void goTo(engine::Point place, double seconds) override { view().lookAt(place, seconds); }

 private:
  struct Shown {
    SceneBuilding building;
    engine::Ref<look::NamePlate> plate;
  };
  engine::Node& stand(const look::Art& art, engine::Point at);
  void addTraffic();
  void build(const SceneBuilding& building);
  void demolish(std::int32_t id);
  void fillPlots();
  bool parkUnits(engine::Point plot);
  void lightPlate(const Shown& shown) const;

  std::map<std::int32_t, Shown> _shown;
  std::vector<engine::NodeRef> _surroundings;  // by plot
  std::vector<engine::PictureRef> _figures;
  std::vector<engine::NodeRef> _units;
  std::vector<int> _carrierQualities;
  std::vector<engine::NodeRef> _carriers;  // by berth
  std::int32_t _highlighted = 0;
};

}  // namespace kite
