#pragma once
#include "engine/sprite.h"
#include "kite/rule/campaign/chapter.h"
#include "look/scenery/theatre.h"

namespace kite {

// One battle on the map: the stronghold, its name and stars, and the ring if it is the next one.
// The cell shows what it was last told, so that a victory is seen only when the player is back to
// see it. Its position is the middle of its ground.
class BattleCityCell final : public engine::Node {
 public:
  BattleCityCell(const BattleEntry& entry, std::function<void()> tapped);

  const BattleEntry& getBattleInfo() const { return _entry; }
  std::int32_t id() const { return _entry.battle.battleId; }
  look::Stronghold kind() const;
  void show(const BattleEntry& entry);
  void playPassAnm(std::int32_t stars);  // lights them one after the other
  void showIndication(bool shown);
  void zoomIndication(std::function<void()> then);
  // In a corps chapter, after show(): the chest of a destroyed enemy, or what is left of a living
  // one.
  void showShared(engine::NodeRef chest, engine::NodeRef health);
  void showHelpItem(std::int32_t itemId);

  // In the fog: the parts of the battle, of which so many are won.
  void showFoggyIcon(std::int32_t stars, std::function<void(std::int32_t partId)> chosen);
  void selectFoggyIcon(std::int32_t partId);
  void hideFoggyIcon() { _parts->removeChildren(); }

 private:
  engine::Node* put(engine::NodeRef node, float y, int order = 0);
  void addBuilding(engine::Color owner);
  void drawBuDui(engine::Color owner);
  void addRewardBadge();
  void addIndication();

  BattleEntry _entry;
  std::int32_t _selectedPart = 0;
  engine::Node *_look, *_stars = nullptr, *_ring, *_parts;
};

}  // namespace kite
