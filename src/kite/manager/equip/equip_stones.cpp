/*
 * Picks the stones of the main bag that fit a hole, tells whether a piece could gain by one, and
 * sends the requests that change its holes. Both checks build on getMagnetListByBag, so a stone
 * counts only if it fits the part and the hole. The request methods leave the piece as it is.
 */
#include "kite/kit/things.h"
#include "kite/manager/bag/bag_manager.h"
#include "kite/manager/equip/commander_equip_manager.h"
#include "kite/manager/role/role_manager.h"

// The stones in the holes of the commander's equipment.
namespace kite {

CommanderEquipManager::Pieces CommanderEquipManager::getMagnetListByBag(std::int32_t part,
                                                                        std::int32_t hole) const {
  auto stones = the<BagManager>().getMagnetList();
  std::erase_if(stones, [=](auto& stone) { return !stoneFits(stone.itemId, part, hole); });
  // Stable, so stones with the same SortID keep the order in which the bag manager lists them.
  std::stable_sort(stones.begin(), stones.end(), [](auto& a, auto& b) {
    const auto rows = config<EquipStoneCfg>();
    return rows.find(a.itemId)->SortID > rows.find(b.itemId)->SortID;
  });
  return stones;
}

bool CommanderEquipManager::isCanMosaic(const ItemData& piece, std::int32_t hole) const {
  const auto* row = config<EquipTableCfg>().find(piece.itemId);
  const auto set = holeOf(piece, hole);
  if (!row || set == Closed) return false;
  // held is null when the hole is open but has no stone, and then one fitting stone is enough.
  // Otherwise the level must be higher: against a held Level of 3, a stone of 4 counts and another
  // 3 does not.
  const auto* held = config<EquipStoneCfg>().find(set);
  const auto stones = getMagnetListByBag(row->buwei, hole);
  return std::any_of(stones.begin(), stones.end(), [&](auto& stone) {
    return !held || config<EquipStoneCfg>().find(stone.itemId)->Level > held->Level;
  });
}

bool CommanderEquipManager::isBestMagnetCanMosaic(const ItemData& piece) const {
  for (std::int32_t hole = 1; hole <= equipHoles; ++hole)
    if (isCanMosaic(piece, hole)) return true;
  return false;
}

void CommanderEquipManager::reqSetStone(const ItemData& piece, std::int32_t hole,
                                        std::int32_t stone) {
  requestOnce<CmderEquipMagnetOnOffRsp>(
      CmderEquipMagnetOnOffReq{piece.pos, piece.itemId, 1, hole, stone});
}

void CommanderEquipManager::reqTakeStone(const ItemData& piece, std::int32_t hole) {
  // Sends 2 where reqSetStone sends 1, and names the stone that is in the hole now.
  requestOnce<CmderEquipMagnetOnOffRsp>(
      CmderEquipMagnetOnOffReq{piece.pos, piece.itemId, 2, hole, holeOf(piece, hole)});
}

void CommanderEquipManager::reqRaiseStone(const ItemData& piece, std::int32_t hole) {
  requestOnce<CmderEquipMagnetUpgradeRsp>(
      CmderEquipMagnetUpgradeReq{piece.pos, piece.itemId, hole});
}

void CommanderEquipManager::reqOpenHole(const ItemData& piece, std::int32_t hole) {
  requestOnce<CmderEquipMagnetOpenHoleRsp>(
      CmderEquipMagnetOpenHoleReq{piece.pos, piece.itemId, hole});
}

}  // namespace kite
