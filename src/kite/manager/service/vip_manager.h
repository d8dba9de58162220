#pragma once
#include <set>

#include "kite/config/service/vip.h"
#include "kite/game/base_manager.h"
#include "kite/message/service/vip.h"

namespace kite {

enum class VipPackage : std::uint8_t { OfLevel = 1, Daily };
enum class VipPackageState : std::uint8_t { Locked, Claimable, Claimed, Bought };

// VIP levels with their packages, and the age of the server.
class VipManager final : public BaseManager {
 public:
  std::int32_t getOpenDays() const { return _session->openDays; }
  std::int32_t getOpenWeeks() const { return _session->openWeeks; }  // 0: not known yet

  static const vipDengjiCfg* getVipCfg(std::int64_t level);
  static std::int32_t getMaxLv();
  static bool isMyVipMax();
  // The level that the player has yet to earn, which may be on trial; null: none is left.
  static const vipDengjiCfg* getVipGoal();
  static std::string vipGoalText();
  // The first level above the player's at which a function gives more; 0: none.
  static std::int32_t getNextVipOpen(int function);

  VipPackageState checkVipRewardsState(std::int32_t level, VipPackage package) const;
  int getVipRewardsNum() const { return _session->waitingPackages; }
  // The reward window says what it shows; that of the daily package closes once it is drawn.
  void setRewardModIndex(VipPackage shown = VipPackage::OfLevel) { _session->shown = shown; }
  void vipPackageInfoReq() { request(VipPackageInfoReq{}); }
  void vipPackageDrawReq(std::int32_t number) {
    requestOnce<VipPackageDrawRsp>(VipPackageDrawReq{number}, number);
  }
  void vipPackageBuyReq(std::int32_t level) {
    requestOnce<VipPackageBuyRsp>(VipPackageBuyReq{level}, level);
  }

  const std::set<std::int32_t>& getFirstChargeInfoList() const { return _session->firstCharges; }
  static std::vector<ChongZhiXianZhiCfg> getRechargeLimitCfg();  // none outside Japan
  std::int32_t getRechargeLimitType() const { return _session->rechargeLimitType; }
  void vipRechargeLimitReq(std::int32_t type) { request(PlayerRechargeLimitReq{type}); }

 private:
  struct Session {
    std::int32_t openDays = 1, openWeeks = 0;
    std::set<std::int32_t> drawn, bought, firstCharges;
    int waitingPackages = 0;
    VipPackage shown = VipPackage::OfLevel;
    std::int32_t rechargeLimitType = 0;
  };
  void registerAll() override;
  void countPackages();

  PerLogin<Session> _session{this};
};

}  // namespace kite
