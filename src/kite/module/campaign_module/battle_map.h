#pragma once
#include "engine/scroll.h"
#include "kite/module/campaign_module/battle_city_cell.h"

namespace kite {

// The land of a chapter with its battles and the ways between them. It is as high as its room and
// is dragged sideways. Places are points of the chapter's map.
class BattleMap final : public engine::Node {
 public:
  struct Taps {
    std::function<void(std::int32_t battleId)> battle;
    std::function<void()> ground;
  };
  BattleMap(const ChapterInfo& chapter, const Taps& taps);

  // For a chapter whose places are laid out for the width of the screen: it can't be dragged.
  void fitToScreen() { _fitsScreen = true; }

  BattleCityCell* cell(std::int32_t battleId) const;  // none when the chapter has no such battle
  const std::vector<BattleCityCell*>& cells() const { return _cells; }

  // Brings a place to the middle, as far as the map goes. It takes no touches while it glides.
  void lookAt(MapPoint place, double seconds = 0, std::function<void()> then = {});
  // The way that leads to a battle lights up.
  void openWay(std::int32_t battleId, double seconds, std::function<void()> then);

  void layout() override;

 private:
  class Way;
  void addCell(const BattleEntry& entry, int from, const Taps& taps);
  void addLandmarks(std::int32_t chapterId);
  engine::Point onScreen(MapPoint place) const;
  void arrange();
  float offsetOf(MapPoint place) const { return place.x * _scale - size().width / 2; }

  struct Landmark {
    engine::Node* node;
    MapPoint at;
  };
  look::Theatre _theatre;  // its sites are the cells and then the landmarks, in their order
  std::vector<BattleCityCell*> _cells;
  std::vector<Landmark> _landmarks;
  std::vector<Way*> _ways;  // to each of them
  engine::Node *_sheet, *_ground, *_lock;
  engine::Scroll* _scroll;
  float _scale = 0;  // points of the screen for one of the map
  bool _fitsScreen = false;
  MapPoint _middle;  // where it looks once it has its size
};

}  // namespace kite
