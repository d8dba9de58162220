#pragma once
#include "kite/config/table_index.h"
#include "kite/game/base_manager.h"
#include "kite/manager/equip/key_lottery.h"
#include "kite/rule/equip/equipment.h"

namespace kite {

// What the commander wears, what lies in the bag for it, the stones in its holes, his loadouts and
// the suits that he collects.
class CommanderEquipManager final : public BaseManager {
 public:
  using Pieces = std::vector<ItemData>;
  enum class Kind : std::uint8_t { All, Loose, Suit };

  KeyLottery lottery;

  static std::int32_t getFirstLevel();  // from which the commander can wear anything

  // Pieces. Those worn have the number of their part as place.
  const ItemData* getEquipInfo(std::int32_t pos) const { return _session->places.find(pos); }
  const ItemData* getBodyEquipInfo(std::int32_t part) const {
    return part >= 1 && part <= bodyParts ? getEquipInfo(part) : nullptr;
  }
  // The piece that lies where this one did, if it is still the same in all that it is worth.
  const ItemData* findAgain(const ItemData& piece) const;
  Worn getWorn() const;
  // {property, value} of everything that is worn and collected.
  std::vector<ItemCount> getBonuses() const {
    return equipmentBonuses(getWorn(), _session->collections.rows());
  }
  // In the bag, the best first; those that the player can't wear yet come last.
  Pieces getBagEquipInfo(Kind kind, std::int32_t part) const;
  // What the player gets to see in the shop, in the same order.
  std::vector<const EquipTableCfg*> getEquipShopCfg(Kind kind);
  std::vector<const TaozhuangCfg*> getShopEquipSuitList();
  // What lies in this bag and is no piece, the best first.
  Pieces getBagMaterialInfo() const;
  std::int64_t getBagMaterialCount(std::int32_t itemId) const;  // of its first stack
  bool isEnoughMaterial(std::int32_t itemId, std::int64_t count) const;
  static bool isCanUpgradeQuality(const ItemData& piece);  // its price is there as well
  std::string getPartName(std::int32_t part) const;

  // Whether the bag holds something better.
  bool isBetterEquipByPart(const ItemData& piece, std::int32_t part) const;
  bool isBetterEquipOfBagByPart(std::int32_t part) const;
  bool isBetterEquipOfAllPart() const;
  bool isBetterEquipByEquipType(Kind kind, std::int32_t part) const;

  // Takes a worn piece off and puts any other on. The stones of the one worn before may move along.
  enum class MoveStones : bool { No, Yes };
  void reqCmderEquipOnOffReq(std::int32_t pos, MoveStones autoTrans = MoveStones::No);
  bool canTakeOverStones(std::int32_t pos) const;  // it has none, and the worn piece has some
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

  // Sends nothing when its place holds something else by now.
  void reqCmderEquipDecomposeReq(const ItemData& piece);
  void reqCmderEquipExchangeReq(std::int32_t material, std::int32_t count, std::int32_t itemId) {
    requestOnce<CmderEquipExchangeRsp>(CmderEquipExchangeReq{material, count, itemId});
  }

  // Loadouts, from 1 on.
  const KeyString* getOneFananInfo(std::int32_t id) const { return _session->loadouts.find(id); }
  bool hasPieces(std::int32_t id) const;
  std::string loadoutName(std::int32_t id) const;  // one without a name has its number
  const std::string& getCurFananName() const { return *_curLoadout; }  // may be empty
  void reqCmderEquipFormationListReq() { request(CmderEquipFormationListReq{}); }
  void reqCmderEquipFormationSettingReq(std::int32_t id) {
    requestOnce<CmderEquipFormationSettingRsp>(CmderEquipFormationSettingReq{id}, id);
  }
  void reqCmderEquipFormationRenameReq(std::int32_t id, std::string name) {
    requestOnce<CmderEquipFormationRenameRsp>(CmderEquipFormationRenameReq{id, std::move(name)});
  }
  void reqCmderEquipFormationUseReq(std::int32_t id) {
    requestOnce<CmderEquipFormationUseRsp>(CmderEquipFormationUseReq{id}, id);
  }

  // The collection.
  EquipCollect getCollectListInfo(std::int32_t suit) const;  // empty before its first piece
  std::int32_t getCollectActivityNum() const { return _session->tiersReady; }
  void reqCmderEquipCollectReq() { request(CmderEquipCollectReq{}); }
  void reqCmderEquipActivateReq(std::int32_t tier, std::int32_t suit) {
    requestOnce<CmderEquipActivateRsp>(CmderEquipActivateReq{tier, suit}, suit * 100LL + tier);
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
  void registerLoadouts();

  struct Session {
    KeyedList<ItemData> places{
        {.key = &ItemData::pos, .gone = [](auto& piece) { return piece.count <= 0; }}};
    KeyedList<EquipCollect> collections{{.key = &EquipCollect::suitType}};
    std::int32_t tiersReady = 0;
    KeyedList<KeyString> loadouts{{.key = &KeyString::key}};
    std::vector<std::int32_t> emptyLoadouts;
  };
  PerLogin<Session> _session{this};
  PerRole<std::string> _curLoadout{this};
  TableIndex<TaozhuangCfg> _suits{
      {.order = [](auto& row) { return Keys(-row.pinzhi, -row.level); }}};
  TableIndex<EquipTableCfg> _shop{
      {.group = &EquipTableCfg::sanjian,
       .order = [](auto& row) { return Keys(-row.pinzhi, -row.level, -row.id); },
       .only = [](auto& row) { return row.shop == 1; }}};
};

}  // namespace kite
