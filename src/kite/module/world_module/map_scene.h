#pragma once
#include <unordered_map>

#include "kite/event/world/map.h"
#include "kite/kit/screen/scene.h"
#include "kite/rule/world/world_util.h"

namespace kite {

class MarchLayer;

// A tile map: its ground, what stands on its tiles, and the marches on it. Only what is in view,
// or close to it, has nodes.
class MapScene final : public Scene {
 public:
  explicit MapScene(int sceneId);
  ~MapScene() override;
  void goTo(engine::Point tile, double seconds) override;

  void enter();  // it has come onto the screen
  // Bring what is in view up to date; what has not changed stays as it is.
  void showObjects();
  void redraw();  // the marches too
  void openTile(std::int32_t pos);

 private:
  struct ShownTile {
    std::string look;  // all that its object was drawn from
    engine::NodeRef plate, decoration;
  };
  void moved();
  void layGround();
  void layTiles();
  void showTile(std::int32_t pos, ShownTile& shown);
  void clearTile(std::int32_t pos, ShownTile& shown);
  void showRefugees();
  void greet();
  void askForView();
  std::int32_t tileAt(engine::Point point) const;
  std::int32_t ownerOf(std::int32_t pos) const;

  const int _id;
  const engine::Ref<MarchLayer> _marches;
  std::map<std::pair<int, int>, engine::NodeRef> _ground;  // by column and row
  std::unordered_map<std::int32_t, ShownTile> _tiles;
  engine::Rect _laidGround, _laidTiles;
  const engine::NodeRef _refugees = engine::make<engine::Node>();
  std::vector<std::int32_t> _refugeeIds;
  std::int32_t _askedFor = WorldUtil::noTile;
};

}  // namespace kite
