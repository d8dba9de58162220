#include "kite/manager/service/helper_manager.h"

#include "kite/event/bag/item.h"
#include "kite/event/bag/recharge.h"
#include "kite/event/service/helper.h"
#include "kite/kit/screen/module_manager.h"
#include "kite/rule/bag/item.h"

namespace kite {

void HelperManager::registerAll() {
  on<EventName::ITEM_SHORT>([](auto& missing) {
    const auto topic = getOperateCfgByKey(missing.itemId);
    const bool isGold = missing.itemId == GameDef::ITEM_GOLD;
    if (isGold) open(NoGoldMod{missing.code});
    if (topic != 0) open(HelperMod{topic, 0, missing.itemId, missing.needed});
    missing.handled = isGold || topic != 0;
  });
}

std::int32_t HelperManager::getOperateCfgByKey(std::int32_t itemId) {
  const auto* row = config<DaoJuBuZuCfg>().find(itemId);
  return row ? row->caozuo_id : 0;
}

const ManagerRow<HelperManager> helperManagerRow;

}  // namespace kite
