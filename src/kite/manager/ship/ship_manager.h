#pragma once
#include <set>

#include "kite/config/table_index.h"
#include "kite/game/base_manager.h"
#include "kite/rule/ship/ship.h"
#include "kite/rule/troop/purpose.h"

namespace kite {

// The player's carriers, and which of them leads.
class ShipManager final : public BaseManager {
 public:
  static const HangMuCfg* getShipCfgById(std::int32_t id);

  // Each is known by its index; 0 stands for none.
  const ShipData* getShipDataByIndex(std::int32_t index) const {
    return _session->ships.find(index);
  }
  const std::vector<ShipData>& getShipDatas() const { return _session->ships.rows(); }
  std::vector<ShipData> getLeisureShipDatas() const;  // at home
  bool hasShip() const { return _session->ships.size() > 0; }
  bool hasFreeShip() const { return !getLeisureShipDatas().empty(); }
  // With its warships, as formulas take it.
  std::optional<Carrier> carrier(std::int32_t index) const;
  // What a reroll offered and waits for an answer; none: there is nothing.
  const ShipChange* getRemainQualityList(std::int32_t index) const {
    return _session->changes.find(index);
  }
  std::int32_t getSlotNum() const { return _session->openSlotNum; }

  double getShipSudu(std::int32_t index) const;       // in percent
  double getFightShipRate(std::int32_t index) const;  // 0.1: 10 % more load

  // Who leads: the player's choice, or else the best carrier. It holds until a march takes it.
  void setSelectedIndex(std::int32_t index, AttackType type = AttackType::March);
  std::int32_t getSelectedIndex(AttackType type = AttackType::March) const;
  std::int32_t getFightShipIndex(AttackType type = AttackType::March);
  // The given one if it can go, else the one that leads.
  std::int32_t getFreeShip(std::int32_t index, AttackType type = AttackType::March);
  enum class Which : std::uint8_t { All, AtHome };
  // The one that strengthens a troop most.
  std::int32_t getMaxPowerShipIndex(Which which = Which::All,
                                    const std::set<std::int32_t>& except = {}) const;
  std::int32_t getMaxRateShipIndex(AttackType type = AttackType::March) const;
  // Sorted by power. HomeFirst puts the carriers that are at home before all others.
  enum class Order : std::uint8_t { Power, HomeFirst };
  std::vector<ShipData> getShipDatasInOrder(Order order) const;

  // How many marches and carriers the player may have. VIP levels give more (getNextVipOpen).
  std::int64_t getTotalXingJunNum() const;
  std::int64_t getTotalShipNum() const;
  std::int64_t getBerths() const { return getTotalShipNum() + getSlotNum(); }  // with those bought
  static bool canGetMoreXingJun();

  // The player's name for it or that of its kind, with its generation where editions show that.
  enum class Tag : bool { No, Yes };
  static std::string getShipName(const HangMuCfg& row, std::string_view customName = {},
                                 std::int32_t grade = 0, Tag tag = Tag::Yes);

  // Carriers on sale, the best last; type 0 stands for all.
  std::vector<const HMshangchengCfg*> getShipShopCfgByType(std::int32_t type);
  // How many of them are finer than `color` and can be paid for now.
  int getBetterShipCount(std::int32_t color);

  void reqShipInfo() { request(ShipInfoReq{}); }
  void reqUpgradeShip(std::int32_t index);
  void reqBuyShip(std::int32_t index, std::int32_t id, std::int32_t buyType);
  void reqAddShipWeapon(std::int32_t index, std::int32_t weaponId,
                        std::vector<std::int32_t> lockList, std::int32_t useGold = 0);
  void reqChangeShipName(std::int32_t index, std::string name);
  void reqDismantleShip(std::int32_t index);
  void reqTransferShip(std::int32_t from, std::int32_t to);
  void reqComposeShipEquip(std::vector<std::int32_t> itemList, std::int32_t composeType,
                           std::int32_t useGold);
  void reqShipQualityChange(std::int32_t index, std::int32_t type);
  enum class Recover : std::uint8_t { Drop, Take };
  void reqShipQualityRecover(std::int32_t index, Recover what);
  void reqShipGaiZao(std::int32_t index, std::int32_t proId, std::int32_t itemIndex);
  void reqShipOpenSlotReq(std::int32_t index);
  void reqShipChangeGenerationReq(std::int32_t index);

 private:
  struct Session {
    KeyedList<ShipData> ships{{.key = &ShipData::index}};
    KeyedList<ShipChange> changes{{.key = &ShipChange::index}};
    std::map<AttackType, std::int32_t> selected;
    std::int32_t openSlotNum = 0;
  };
  void registerAll() override;
  void rspShipBuyRsp(ShipBuyRsp& bought);
  void rspShipChangeGenerationRsp(ShipChangeGenerationRsp& change);
  std::int64_t power(const ShipData& ship) const;

  PerLogin<Session> _session{this};
  TableIndex<HMshangchengCfg> _shop{
      {.order = &HMshangchengCfg::order, .only = [](auto& row) { return row.show == 1; }}};
};

}  // namespace kite
