#pragma once
#include <map>

#include "kite/config/table_index.h"
#include "kite/game/base_manager.h"
#include "kite/message/armory/armory.h"
#include "kite/message/build/repack.h"
#include "kite/message/troop/formation.h"
#include "kite/rule/armory/armory.h"

namespace kite {

// The player's units, called weapons: those in stock and injured, the orders of the four factories,
// and what each may make.
class ArmoryManager final : public BaseManager {
 public:
  // Stock.
  const WeaponRecord* getWeaponDataById(std::int32_t id) const { return _session->stock.find(id); }
  std::int64_t getWeaponAmount(std::int32_t id) const;
  std::vector<WeaponRecord> getWeaponList() const;  // the best first
  std::int64_t getWeaponPower(std::int32_t id) const;

  // Tables.
  static const WuQiCfg* getWeaponCfgById(std::int32_t id);
  static const WuQZLCfg* getWeaponDetailCfgById(std::int32_t id) {
    return config<WuQZLCfg>().find(id);
  }
  // What a factory may list now, by kind; the place in it counts from 1.
  std::vector<const WuQiCfg*> getWeaponCfgByLeiXingAndSort(int kind);
  std::vector<const WuQiCfg*> getWeaponArrByOrder(int page);  // the catalog; 1, 2 or all
  // The part of the catalog that the player may see, four to a line, with the numbers owned.
  std::vector<std::vector<WeaponRecord>> getWeaponDataByOrder(int page);
  static bool boolWeaponOrder(int page, const WuQiCfg& weapon);
  int getWeaponPageIndex(std::int32_t id);  // its place in its factory's list; 0: none

  // Orders. Their numbers are unique across all factories.
  std::vector<ProduceUnit> getProduceUnitsByBuildId(std::int32_t buildId) const;
  const ProduceUnit* getProduceUnit(std::int32_t index) const {
    return _session->orders.find(index);
  }
  std::int64_t getListMax() const;
  OrderTerms getOrderTerms(const WuQiCfg& weapon) const;  // without what activities give
  void reqProduceWeapon(std::int32_t buildId, std::int32_t weaponId, std::int32_t num,
                        Pay pay = Pay::Items) {
    requestOnce<ProduceRsp>(ProduceReq{buildId, {weaponId, num}, pay == Pay::GoldForMissing},
                            buildId);
  }
  void reqCancelProduceList(std::int32_t buildId, std::int32_t index) {
    requestOnce<DeproduceRsp>(DeproduceReq{buildId, index}, index);
  }
  void reqSpeedUpProduce(std::int32_t buildId, std::int32_t index) {
    requestOnce<ProduceSpeedUpRsp>(ProduceSpeedUpReq{buildId, index}, index);
  }

  // What may be made: a unit is activated once, in its factory.
  void reqProducerActiveInfo() { request(ProducerActiveInfoReq{}); }
  void reqProducerActiveReq(std::int32_t buildId, std::int32_t weaponId) {
    requestOnce<ProducerActiveRsp>(ProducerActiveReq{buildId, weaponId}, weaponId);
  }
  bool getCurSelectWpState(std::int32_t weaponId, std::int32_t buildId) const;
  bool canActivate(const WuQiCfg& weapon) const;  // its conditions are met
  int getMaxWeaponIndex(int kind);                // the place in the factory's list to show first

  // Injured units, and what their repair costs after the player's discount.
  const std::map<std::int32_t, std::int64_t>& getInjureWeaponData() const {
    return _session->injured;
  }
  bool hasInjuredWeapon() const { return !_session->injured.empty(); }  // also with an entry of 0
  enum class Money : std::int32_t { Gems = 1, Gold };
  std::int64_t getInjureCost(Money money) const;
  std::int64_t getWeaponRepairCost(std::int32_t id, std::int64_t amount, Money money) const;
  void reqFixInjured(std::int32_t id, Money money) {  // 0: all
    requestOnce<FixInjuredRsp>(FixInjuredReq{id, std::int32_t(money)}, id);
  }
  void reqGetInjuredPayback() { request(GetInjuredPaybackReq{}); }

  // The player's saved plans, and the line-ups that defend the player's bases.
  const WeaponFormation* getFangAn(std::int32_t number) const {
    return _session->plans.find(number);
  }
  const WeaponDefInfoRsp& getDefenceInfo() const { return _session->home; }
  const WeaponDefInfoRsp& getKfDefenceInfo() const { return _session->abroad; }
  void reqFormationRename(std::int32_t number, std::string name) {
    request(FormationRenameReq{number, std::move(name)});
  }

  // Sweeps take a line-up as far as the stock reaches.
  std::vector<WeaponUnit> getSweepUnitList(const std::vector<WeaponUnit>& wanted) const;
  bool hasSweepUnits(const std::vector<WeaponUnit>& wanted) const;  // also a record of 0
  static bool isHighWeapon(std::int32_t id);  // good enough for the player's factories

 private:
  struct Session {
    KeyedList<WeaponRecord> stock{{.key = &WeaponRecord::id}};
    KeyedList<WeaponPower> powers{{.key = &WeaponPower::id}};
    KeyedList<ProduceUnit> orders{{.key = &ProduceUnit::index, .gone = isOver}};
    KeyedList<ProducerActiveInfo> active{{.key = &ProducerActiveInfo::id}};
    std::map<std::int32_t, std::int64_t> injured;
    KeyedList<WeaponFormation> plans{{.key = &WeaponFormation::id}};
    WeaponDefInfoRsp home, abroad;
  };
  void registerAll() override;
  void showOrders() const;
  void onProduceNotify(ProduceNotify& push);
  void onProducerActiveRsp(ProducerActiveRsp& answer);
  void onRemodelSkillResetRsp(RemodelSkillResetRsp& reset);
  void registerFormations();
  void registerRepair();
  void setInjured(const std::vector<WeaponRecord>& records);

  PerLogin<Session> _session{this};
  TableIndex<WuQiCfg> _made{{.group = &WuQiCfg::leixing,
                             .order = &WuQiCfg::index,
                             .only = [](auto& row) { return row.index > 0; }}};
};

}  // namespace kite
