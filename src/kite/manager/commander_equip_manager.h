#pragma once
#include "kite/config/table_index.h"
#include "kite/game/base_manager.h"
#include "kite/rule/equipment.h"

namespace kite {

// What the commander wears, what lies in the bag for it, and the stones in its holes.
class CommanderEquipManager final : public BaseManager {
 public:
  using Pieces = std::vector<ItemData>;
  enum class Kind : std::uint8_t { All, Loose, Suit };

  // Pieces. Those worn have the number of their part as place.
  const ItemData* getEquipInfo(std::int32_t pos) const { return _session->places.find(pos); }
  const ItemData* getBodyEquipInfo(std::int32_t part) const {
    return part >= 1 && part <= bodyParts ? getEquipInfo(part) : nullptr;
  }
  Worn getWorn() const;
  // {property, value} of everything that is worn and collected.
  std::vector<ItemCount> getBonuses() const {
    return equipmentBonuses(getWorn(), _session->collections.rows());
  }
  // In the bag, the best first; those that the player can't wear yet come last.
  Pieces getBagEquipInfo(Kind kind, std::int32_t part) const;
  std::vector<const EquipTableCfg*> getEquipShopCfg(Kind kind);  // in the same order
  std::string getPartName(std::int32_t part) const;

  // Whether the bag holds something better.
  bool isBetterEquipByPart(const ItemData& piece, std::int32_t part) const;
  bool isBetterEquipOfBagByPart(std::int32_t part) const;
  bool isBetterEquipOfAllPart() const;

  void reqCmderEquipOnOffReq(std::int32_t pos, std::int32_t autoTrans = 0) {
    const std::int32_t type = pos < firstEquipBagPlace ? 2 : 1;
    requestOnce<CmderEquipOnOffRsp>(CmderEquipOnOffReq{pos, type, autoTrans});
  }
  void reqCmderEquipStrengthReq(std::int32_t pos) {
    requestOnce<CmderEquipStrengthRsp>(CmderEquipStrengthReq{pos});
  }
  void reqCmderEquipUpgradeReq(std::int32_t pos) {
    requestOnce<CmderEquipUpgradeRsp>(CmderEquipUpgradeReq{pos});
  }
  void reqCmderEquipUpQualityReq(std::int32_t pos) {
    requestOnce<CmderEquipUpQualityRsp>(CmderEquipUpQualityReq{pos});
  }
  void reqCmderEquipBuyReq(std::int32_t itemId) {
    requestOnce<CmderEquipBuyRsp>(CmderEquipBuyReq{itemId});
  }

  // Stones of the main bag that fit into a hole, the best first.
  Pieces getMagnetListByBag(std::int32_t part, std::int32_t hole) const;
  // A hole can take a stone, or a better one than it has.
  bool isCanMosaic(const ItemData& piece, std::int32_t hole) const;
  bool isBestMagnetCanMosaic(const ItemData& piece) const;  // any hole of it
  void reqSetStone(const ItemData& piece, std::int32_t hole, std::int32_t stone);
  void reqTakeStone(const ItemData& piece, std::int32_t hole);
  void reqRaiseStone(const ItemData& piece, std::int32_t hole);
  void reqOpenHole(const ItemData& piece, std::int32_t hole);

 private:
  void registerAll() override;

  struct Session {
    KeyedList<ItemData> places{
        {.key = &ItemData::pos, .gone = [](auto& piece) { return piece.count <= 0; }}};
    KeyedList<EquipCollect> collections{{.key = &EquipCollect::suitType}};
  };
  PerLogin<Session> _session{this};
  TableIndex<EquipTableCfg> _shop{
      {.group = &EquipTableCfg::sanjian,
       .order = [](auto& row) { return Keys(-row.pinzhi, -row.level, -row.id); },
       .only = [](auto& row) { return row.shop == 1; }}};
};

}  // namespace kite
