#pragma once
#include "kite/event/troop/army.h"
#include "kite/manager/campaign/fight_manager.h"
#include "kite/message/campaign/fight.h"
#include "kite/module/base_window.h"
#include "kite/module/campaign_module/battle_map.h"
#include "kite/module/campaign_module/star_boxes.h"

namespace kite {

// The map of one chapter, above its stars and what its battles cost. It leads to the troops screen
// and to the fight, and then shows the victory (battle_pass.cpp).
class BattleModule final : public BaseWindow {
 public:
  // For the guides: where on the screen the next battle is, or another one, which is brought there.
  engine::Point getScreenFocusPos(std::int32_t battleId = 0);
  using BaseWindow::getCloseBtn;
  // The troops screen for a battle, or for a part of a foggy one.
  static ArmyMod troopFor(const FightTarget& target);

 private:
  static constexpr MapPoint mapStart{198, 338}, mapEnd{1860, 710};

  engine::NodeRef initUI() override;
  void registerAll() override;
  void doLoad() override;
  void doUnLoad(Reopen reopen) override;
  void doRefresh() override;
  void loadedEvent() override;

  void showMap(const ChapterInfo& chapter);
  void showCorpsChapter();
  engine::NodeRef costPanel() const;
  void clickBattle(std::int32_t battleId);
  void showParts(std::int32_t battleId);
  void fightBattle(std::int32_t battleId);
  void fightPart(std::int32_t battleId, std::int32_t partId);
  void rspFight(FightResV2& result);

  void hearVictories();
  void update(std::int32_t battleId);
  void playPass(std::int32_t battleId, std::int32_t stars);
  void handOver(std::int32_t battleId);
  void presentOnce();
  void moveGuide(double seconds);
  BattleCityCell* focusCell() const;

  std::int32_t _chapterId = 0;
  std::int32_t _partsOf = 0;                     // the foggy battle that shows its parts
  std::map<std::int32_t, std::int32_t> _nextOf;  // by won battle, until its victory is shown
  engine::Ref<BattleMap> _map;
  std::unique_ptr<BasePage> _corpsPage;  // in place of the map and the bar
  engine::NodeRef _bar;
  const engine::BoxRef _room = engine::stack({}), _boxRoom = engine::stack({});
  const engine::BoxRef _repair = engine::stack({});  // a note on the map
  const engine::BoxRef _stars = engine::stack({.width = 84}, {});
  const engine::BoxRef _cost = engine::stack({.width = 150}, {});
  StarBoxes _boxes{_boxRoom, 348};
};

}  // namespace kite
