#pragma once
#include <map>
#include <optional>

#include "kite/game/base_manager.h"
#include "kite/message/troop/formation.h"
#include "kite/rule/campaign/tower.h"

namespace kite {

// The two solo modes beside the story: the expedition tower with its shop, and the trial field.
// Both are unknown until a screen has asked for them.
class TowerManager final : public BaseManager {
 public:
  // The tower.
  static std::int64_t getTowerLevel();  // unlocks it
  static const YuanzhengCfg* getTowerCfg(std::int32_t floor) {
    return config<YuanzhengCfg>().find(floor);
  }
  static std::int32_t getTowerMaxPass() { return std::int32_t(config<YuanzhengCfg>().size()); }
  static std::vector<WeaponUnit> getTowerMonster(std::int32_t floor);
  const std::optional<ExpeditionInfoRsp>& getTowerInfo() const { return _tower->info; }
  std::int32_t checkTowerSweepTims() const;  // floors left to sweep
  void reqExpeditionInfoReq() { request(ExpeditionInfoReq{}); }
  void reqExpeditionSweepReq() { requestOnce<ExpeditionSweepRsp>(ExpeditionSweepReq{}); }

  // The tower's shop.
  std::int32_t getShopBuyTimes(std::int32_t key) const;
  void reqExpeditionStoreInfoReq() { request(ExpeditionStoreInfoReq{}); }
  void reqExpeditionStoreBuyReq(std::int32_t key) {
    requestOnce<ExpeditionStoreBuyRsp>(ExpeditionStoreBuyReq{key}, key);
  }

  // The trial field.
  static const SLCBossCfg* getTestFieldCfg(std::int32_t id) {
    return config<SLCBossCfg>().find(id);
  }
  static const SLCGuanqiaCfg* getSLCGuanQiaCfg(std::int32_t stage) {
    return config<SLCGuanqiaCfg>().find(stage);
  }
  static std::vector<WeaponUnit> getTestFieldMonster(std::int32_t bossId);
  std::int32_t getTestFielCurrIndex() const { return _trial->info.currIndex; }  // 0: unknown
  std::int32_t getTestFielTimesNum() const;
  std::int32_t getTrialWaiting() const;  // the attempts, and the box that can be claimed
  std::int32_t getTestFielStatusNum() const { return _trial->info.status; }  // TrialBox
  std::int32_t getTestFielBossList(std::int32_t bossId) const;  // hit points left, in percent
  std::int64_t trialAttribute(std::int32_t propertyId) const;
  std::map<std::int32_t, std::vector<ItemCount>> getTestFielRewardList() const;  // by stage
  std::int32_t getCurFightIndex() const;                 // which boss of the stage is next, from 1
  const SLCBossCfg* getBoss(std::int32_t index) const;   // of the current stage
  std::vector<WeaponUnit> getTestFieldUnitList() const;  // what is left of the next boss
  // The server has moved on by more than one stage at once.
  bool getIsJump() const { return _trial->isJump; }
  void setNotJump() { _trial->isJump = false; }
  void reqTrialFieldInfoReq() { request(TrialFieldInfoReq{}); }
  void reqTriRewardDrawReq() { requestOnce<TriRewardDrawRsp>(TriRewardDrawReq{}); }

 private:
  struct TowerState {
    std::optional<ExpeditionInfoRsp> info;
    KeyedList<KeyInt32> bought{{.key = &KeyInt32::key}};
  };
  struct TrialState {
    TrialFieldInfoRsp info;
    KeyedList<KeyInt32> bossHp{{.key = &KeyInt32::key}};
    bool isJump = false;
  };

  void registerAll() override;

  PerLogin<TowerState> _tower{this};
  PerLogin<TrialState> _trial{this};
};

}  // namespace kite
