#include "kite/manager/service/vip_manager.h"

#include "kite/manager/role/role_manager.h"
#include "kite/rule/role/role.h"
#include "kite/rule/service/vip.h"

namespace kite {

void VipManager::registerAll() {
  on<OpenDaysRsp>(set(_session->openDays, &OpenDaysRsp::days));
  askAt(When::Midnight, OpenDaysReq{});
}

const vipDengjiCfg* VipManager::getVipCfg(std::int64_t level) {
  return config<vipDengjiCfg>().find(std::int32_t(level));
}

std::int32_t VipManager::getNextVipOpen(int function) {
  const auto vip = role().vip;
  for (const auto& row : config<vipDengjiCfg>())
    if (row.id > vip && vipGives(row.id, function) > vipGives(vip, function)) return row.id;
  return 0;
}

std::int32_t VipManager::getMaxLv() {
  const auto* highest = config<vipDengjiCfg>().last();
  return highest ? highest->id : 0;
}

const ManagerRow<VipManager> vipManagerRow{Hears::Early};

}  // namespace kite
