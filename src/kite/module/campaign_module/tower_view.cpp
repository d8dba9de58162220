/*
 * Fits the formation editor with an enemy side, a note on losses and an attack button for tower
 * floors and trial bosses. The editor's mode decides which of the two it is, and its battle id
 * names the floor or the trial stage. initTop and initButtons create the parts that doRefresh then
 * updates, so they have to run first. An attack hands the editor's troop to FightManager.
 */
#include "kite/kit/parts/rewards.h"
#include "kite/manager/campaign/chapter_manager.h"
#include "kite/manager/campaign/fight_manager.h"
#include "kite/manager/campaign/tower_manager.h"
#include "kite/manager/troop/troop_manager.h"
#include "kite/module/troop_module/army_setting_page.h"
#include "kite/module/troop_module/enemy_side.h"
#include "kite/module/troop_module/loss_text.h"
#include "kite/rule/campaign/fight.h"

// The formation editor before a floor of the tower, and before a boss of the trial field.
namespace kite {
namespace {

using namespace engine;

struct Opponent {
  EnemyFacts facts;
  std::vector<ItemCount> prizes = {};
  std::optional<std::int32_t> repairRate = {};
};

// Prizes and repair rate keep their empty defaults here, so the prize preview stays hidden for a
// tower floor. A floor without configuration gets an empty name.
Opponent towerOpponent(std::int32_t floor) {
  const auto* row = TowerManager::getTowerCfg(floor);
  const auto* enemy = row ? ChapterManager::getGuaiWuCfg(row->monster_id) : nullptr;
  return {{.name = enemy ? getLang(enemy->name) : "",
           .where = getLang("tower_floor", floor),
           .face = floor,
           .unitList = TowerManager::getTowerMonster(floor)}};
}

Opponent trialOpponent(std::int32_t stageId) {
  const auto& trial = the<TowerManager>();
  const auto* stage = TowerManager::getSLCGuanQiaCfg(stageId);
  // The id names only the stage; the boss is the one at the current fight index.
  const auto* boss = trial.getBoss(trial.getCurFightIndex());
  if (!stage || !boss) return {};
  auto units = trial.getTestFieldUnitList();
  // The manager's unit list comes first, and the boss's configured monsters stand in when it is
  // empty.
  if (units.empty()) units = TowerManager::getTestFieldMonster(boss->id);
  return {{getLang(boss->name), getLang(stage->name), boss->touxiang, std::move(units)},
          boss->jiangli,
          stage->repairrate};
}

// These fights take no energy, and can't be swept from here.
class TowerView final : public ModeView {
 public:
  explicit TowerView(ArmySettingPage& editor) : ModeView(editor) {}

 private:
  bool isTrial() const { return _editor.mode().enemyType == Trial; }
  std::int32_t target() const { return _editor.loadData().battleId; }
  Opponent opponent() const {
    return isTrial() ? trialOpponent(target()) : towerOpponent(target());
  }

  NodeRef initTop() override {
    const auto [facts, prizes, repairRate] = opponent();
    // Worked out once with the enemy side; a refresh measures the player's changing power against
    // this stored value.
    _enemyPower = powerOf(armyOf(facts.unitList));
    auto preview = rewardsButton(0, [name = facts.name, prizes = prizes] {
      rewardSheet(name, {{getLang("chapter_1079"), prizes}});
    });
    preview->setVisible(!prizes.empty());
    return _enemy = make<EnemySide>(facts, std::vector<NodeRef>{preview});
  }

  NodeRef initNotes() override {
    return row({.along = Align::End, .height = 36},
               {make<Label>(lossText(opponent().repairRate), look::quietText())});
  }

  std::vector<NodeRef> initButtons() override {
    _go = barButton("property_gongji", look::ButtonKind::Red, "crosshair", [this] { attack(); });
    return {_go};
  }

  void doRefresh() override {
    _enemy->showPower(_editor.getPower(), _enemyPower);
    _go->setGrayLook(!_editor.troop().canAttack());
  }

  void attack() const {
    auto& fights = the<FightManager>();
    if (!_editor.troop().canAttack()) return showTip("army_50");
    if (!fights.isCanFight()) return;
    // Cleared before the request goes out, so that a second tap stops at the test above and sends
    // no second fight. Nothing in this class sets it again.
    fights.setIsCanFight(false);
    fights.reqFight({.id = target(), .type = isTrial() ? TrialFight : TowerFight},
                    _editor.getTroopInfo());
  }

  std::int64_t _enemyPower = 0;
  Ref<EnemySide> _enemy;
  Ref<look::Button> _go;
};

// Both modes share one view, which tells them apart through isTrial.
const FormationModeRow towerMode{{.enemyType = Tower, .view = makeView<TowerView>}};
const FormationModeRow trialMode{{.enemyType = Trial, .view = makeView<TowerView>}};

}  // namespace
}  // namespace kite
