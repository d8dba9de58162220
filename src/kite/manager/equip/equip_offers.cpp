#include "kite/manager/equip/commander_equip_manager.h"
#include "kite/manager/role/role_manager.h"
#include "kite/rule/role/gates.h"

// What the shop offers for the commander.
namespace kite {
namespace {

// Leaves out what the player may not see yet; what can't be worn yet comes last.
template <class Row>
std::vector<const Row*> onOffer(std::vector<const Row*> rows, LevelGate gate) {
  std::erase_if(rows, [=](const Row* row) {
    return !the<RoleManager>().checkLevelXianzhi(gate, row->id).open;
  });
  std::ranges::stable_partition(
      rows, [](const Row* row) { return row->level <= the<RoleManager>().getLevel(); });
  return rows;
}

}  // namespace

std::vector<const EquipTableCfg*> CommanderEquipManager::getEquipShopCfg(Kind kind) {
  return onOffer(_shop[int(kind)], LevelGate::Item);
}

std::vector<const TaozhuangCfg*> CommanderEquipManager::getShopEquipSuitList() {
  return onOffer(_suits[0], LevelGate::Suit);
}

}  // namespace kite
