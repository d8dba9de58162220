#include "kite/manager/war/conquest_manager.h"

#include <algorithm>

#include "kite/kit/screen/tips_word_manager.h"
#include "kite/manager/armory/ammo_manager.h"
#include "kite/manager/troop/troops_side_by_side.h"

namespace kite {

const ManagerRow<ConquestManager> conquestManagerRow;

void ConquestManager::registerAll() {
  on<ConquestArmyInfoRsp>([this](auto& m) {
    _session->troops = {{{m.unitList1, m.generalList1, m.shipIndex1, m.ammoInfo1, m.ammoNjd1},
                         {m.unitList2, m.generalList2, m.shipIndex2, m.ammoInfo2, m.ammoNjd2},
                         {m.unitList3, m.generalList3, m.shipIndex3, m.ammoInfo3, m.ammoNjd3}}};
    _session->hasTroops = true;
  });
  on<ConquestArmyModifyRsp>([this](auto& saved) {
    if (saved.index < 1 || saved.index > std::ssize(_session->troops)) return;
    auto& troop = _session->troops[std::size_t(saved.index - 1)];
    const auto durability = troop.ammoNjd;
    troop = warTroopIn(saved);
    const auto* piece = the<AmmoManager>().getAmmoInfo(std::int32_t(saved.ammoInfo.value));
    troop.ammoNjd = piece ? piece->value1 : durability;
    the<TipsWordManager>().showKey("team_setArm");
  });
  on<ConquestStoreInfoRsp>([this](auto& store) {
    _session->score = store.score;
    _session->bought.clear();
    for (const auto& [key, count] : store.buyList) _session->bought[key] = count;
  });
  on<ConquestStoreBuyRsp>([this](auto& sale) {
    _session->score = sale.score;
    _session->bought[sale.key] = sale.times;
  });
}

const CorpsWarTroop& ConquestManager::getArmyInfoByIndex(int index) const {
  return _session->troops[std::size_t(std::clamp(index, 1, 3) - 1)];
}

void ConquestManager::setCurIndex(int index) { _session->current = std::clamp(index, 1, 3); }

Committed ConquestManager::getCommitted(int index) const {
  return committedBeside(_session->troops, index);
}

std::int32_t ConquestManager::getShopBuyCount(std::int32_t key) const {
  const auto found = _session->bought.find(key);
  return found == _session->bought.end() ? 0 : found->second;
}

void ConquestManager::reqConquestArmyModify(int index, const CorpsWarTroop& troop) {
  requestOnce<ConquestArmyModifyRsp>(withWarTroop(troop, ConquestArmyModifyReq{.index = index}),
                                     index);
}

}  // namespace kite
