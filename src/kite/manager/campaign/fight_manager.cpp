/*
 * Sends fights, sweeps and questions for power, and pairs the answers with them purely by order.
 * Each request that brings a fight result first queues its target, and each result moves the front
 * target into `answered`, where other listeners find it. The pairing holds only if one entry is
 * queued for one expected result, which is why contests queue an empty one. Editors who ask for
 * power wait in a queue of their own.
 */
#include "kite/manager/campaign/fight_manager.h"

#include <algorithm>

#include "kite/event/campaign/fight.h"
#include "kite/event/event_name.h"
#include "kite/event/role/role.h"
#include "kite/event/troop/army.h"
#include "kite/kit/screen/gain.h"
#include "kite/kit/screen/module_manager.h"
#include "kite/kit/screen/visits.h"
#include "kite/manager/armory/ammo_manager.h"
#include "kite/manager/role/role_manager.h"

namespace kite {
namespace {

FightManager::Units filled(FightManager::Units units) {
  // The vector is a copy, so the caller's formation keeps its empty places. What remains still
  // carries its index: units at places 3 and 1, with 2 empty, go out as 1 and 3.
  std::erase_if(units, [](auto& unit) { return unit.id == 0 || unit.amount <= 0; });
  std::ranges::sort(units, {}, &WeaponUnit::index);
  return units;
}

FightManager::Officers filled(FightManager::Officers officers) {
  std::erase_if(officers, [](auto& officer) { return officer.id <= 0; });
  std::ranges::sort(officers, {}, &GeneralUnit::location);
  return officers;
}

FightReq fightReq(const FightTarget& target, const WeaponFormation& troop) {
  // Ammo that AmmoManager has no record of is left out, and a default pair is sent instead.
  const bool hasAmmo = the<AmmoManager>().getAmmoInfo(std::int32_t(troop.ammoInfo.value));
  FightReq message{.shipIndex = troop.shipIndex,
                   .type = target.type,
                   .id = target.id,
                   .foggy = target.zyId != 0,
                   .generalUnitList = filled(troop.generalUnitList),
                   .ammoInfo = hasAmmo ? troop.ammoInfo : KeyInt64{}};
  for (const auto& unit : filled(troop.unitList))
    message.fightUnit.push_back({unit.index, unit.id, unit.amount});
  return message;
}

}  // namespace

void FightManager::registerAll() {
  on<EventName::FIGHT_PENDING>([this](auto& question) { question.isPending = isFighting(); });
  on<FightResV2>(&FightManager::resFight, [this](auto& fought) {
    // The lambda owns copies of result and spoils, as it runs after the handling of this message
    // is over.
    const auto end = [this, result = fought.result, spoils = fought.fightReward.itemList] {
      endUnseen(result, spoils);
    };
    addCaller("endUnseen", end, 1, 0);
  });
  on<FightSweepRsp>(&FightManager::resFight,
                    unlessOpen<SweepMod>([](auto& run) { showGain(run.fightReward.itemList); }));
  on<TroopPowerRsp>(&FightManager::tellPower);
  on<EventName::REQUEST_REFUSED>(&FightManager::onRefusal);
}

void FightManager::reqFight(const FightTarget& target, const WeaponFormation& troop) {
  // The target is queued before the request leaves, so its result cannot find the queue without
  // it.
  await(target);
  setFighting(true);
  request(fightReq(target, troop));
}

void FightManager::reqSweep(const FightTarget& target, const WeaponFormation& troop,
                            GoldRepair repair) {
  await(target);
  // A sweep does not set the fighting flag, unlike reqFight.
  request(FightSweepReq{fightReq(target, troop), repair == GoldRepair::Yes});
}

void FightManager::reqFightPower(EditorNumber editor, const WeaponFormation& troop) {
  _session->askedForPower.push_back(editor);
  request(TroopPowerReq{troop.shipIndex, the<RoleManager>().getRoleId(), filled(troop.unitList),
                        filled(troop.generalUnitList), troop.ammoInfo});
}

void FightManager::reqFightPower(std::int64_t enemyId, const Units& units) {
  // No editor is queued for an enemy, so tellPower must leave such answers alone. It tells them by
  // the role id; otherwise they would use up an editor's turn.
  request(TroopPowerReq{.roleId = enemyId, .unitList = filled(units)});
}

void FightManager::tellPower(const TroopPowerRsp& answer) {
  auto& asked = _session->askedForPower;
  if (answer.roleId != the<RoleManager>().getRoleId() || asked.empty()) return;
  const auto editor = asked.front();
  asked.pop_front();
  dispatchEvent(EventName::ARMY_POWER{editor, answer.power});
}

void FightManager::await(std::optional<FightTarget> target) {
  // The first request after a refusal drops the older targets and clears the mark in one step.
  // With A and B waiting, a refusal and then C leave only C; without the refusal all three would
  // wait.
  if (std::exchange(_session->refused, false)) _session->awaited.clear();
  _session->awaited.push_back(std::move(target));
}

void FightManager::resFight() {
  // Clearing first keeps a result that nobody awaited from being credited to the previous target.
  _session->answered.reset();
  if (_session->awaited.empty()) return;
  _session->answered = _session->awaited.front();
  _session->awaited.pop_front();
}

// After all screens have heard a result. The player may have left those that would show it.
void FightManager::endUnseen(std::int32_t result, const std::vector<ItemCount>& spoils) {
  if (isOpen<FightMod>()) return;
  showGain(spoils);
  // While further results are due the fight is not over, so the flags and the closing event wait
  // for the last one.
  if (!_session->awaited.empty()) return;
  setFighting(false);
  setIsCanFight(true);
  dispatchEvent(EventName::CLOSE_FIGHT_RESULT{result});
}

// A refusal names no request. The target is kept until the next one, in case its result comes.
void FightManager::onRefusal() {
  // With nothing awaited, the refusal concerns some other request. Once marked, further refusals
  // change nothing until the next request.
  if (_session->awaited.empty() || _session->refused) return;
  _session->refused = true;
  setFighting(false);
  setIsCanFight(true);
}

// ChapterManager reads getAnswered while handling the same result, so this manager has to hear it
// first.
const ManagerRow<FightManager> fightManagerRow{Hears::Early};

}  // namespace kite
