/*
 * Keeps the queues of refits and remodels and the levels of the remodel skills, and tells which
 * units can be made. Messages fill the session: a refit changes by single orders, while the
 * remodels arrive as a whole list. The state functions join the skills and the config tables with
 * what the armory and the commander know. The requests leave the queues alone until an answer
 * comes, and the two timer rows lead to the requests that finish or cancel an order.
 */
#include "kite/manager/build/repack_manager.h"

#include "kite/kit/screen/gain.h"
#include "kite/kit/unit_properties.h"
#include "kite/manager/armory/armory_manager.h"
#include "kite/manager/build/timed_work.h"
#include "kite/manager/commander/commander_manager.h"

namespace kite {
namespace {

using namespace GameDef;

void announceRefit(const ReformNotify& push) {
  const ProduceUnit& order = push.updateUnit;
  // A push also comes for other changes of an order; only a completed one is told to the player.
  if (!isOver(order) || push.type != ReformNotify::completed) return;
  const auto name = itemThing(order.weaponId).name;
  // A speed of 0 for the unit's chip counts as a refit without waiting, which has a text of its
  // own.
  const bool wasInstant =
      the<CommanderManager>().modifications.getGZWQSpeed(chipOfUnit(order.weaponId)) == 0;
  showTip(wasInstant ? "repack_1" : "armory_1002_Tips", name, order.amount);
}

// A timer knows its order by index only, so the search still works after a message has replaced
// the queue.
bool holds(const std::vector<ProduceUnit>& queue, const Timer& timer) {
  return std::ranges::count(queue, timer.index, &ProduceUnit::index) > 0;
}

}  // namespace

void RepackManager::registerAll() {
  on<ReformInfoRsp>(replace(_session->refits, &ReformInfoRsp::unitArray));
  // The announcement works from the push itself and needs no entry in the queue.
  on<ReformNotify>(apply(_session->refits, &ReformNotify::updateUnit), announceRefit);
  on<RemodelInfoRsp>(set(_session->remodels, &RemodelInfoRsp::unitArray));
  on<RemodelRsp>([](auto& order) {
    const Thing unit = itemThing(order.weaponId);
    showTip("refit_20", colored(unit.name, getQualityColor3b(unit.quality)), order.amount);
  });
  // Overwrites the skills in the list and leaves others as they are.
  on<RemodelSkillInfoRsp>([this](auto& info) {
    for (const auto& [skill, level] : info.skillList) _session->skills[skill] = level;
  });
  on<RemodelSkillUpgradeRsp>(
      [this](auto& raised) { _session->skills[raised.skillId] = raised.skillLv; });
  // A reset skill is erased and not set to 0, because getArmsSkillLv reads an absent one as 0.
  on<RemodelSkillResetRsp>(tip("install_person_reset"), received(), [this](auto& reset) {
    for (const auto skill : reset.skillList) _session->skills.erase(skill);
  });
  askAt(When::Entry, RemodelSkillInfoReq{});
  // A function is handed over and not a sum, so the skills are read anew whenever it is called.
  the<UnitProperties>().add([this](PropertySum& sum) { addRemodelSkills(sum, _session->skills); });
}

Activation RepackManager::getWeaponOpenState(std::int32_t weaponId) const {
  const auto* refit = config<GZGCshengchanCfg>().find(weaponId);
  // Without a row for a refit there is nothing to activate, so the unit counts as active.
  if (!refit) return Activation::Active;
  // A talent can be taken back, but a level only falls short when an update asks for more.
  const auto& [talent, level] = refit->jihuo_skillidlv;
  // This comes before the test for active units on purpose: if level 3 of the talent is asked and
  // 2 is left, even an activated refit is locked.
  if (the<CommanderManager>().talents.getTalentInfo(talent) < level) return Activation::Locked;
  if (the<ArmoryManager>().getCurSelectWpState(weaponId, BUILDING_PEPACK))
    return Activation::Active;
  // Unlocked means that nothing is missing for the activation, which is still to be done.
  return missing(conditionsOf(*refit), ownedAmount).empty() ? Activation::Unlocked
                                                            : Activation::Locked;
}

// Counts from 1 and gives the place of the last active refit, or 0 if none is. With the first and
// third of four active the result is 3; the gap doesn't matter.
int RepackManager::getMaxWeaponIndex(std::int32_t line) {
  int place = 0, best = 0;
  for (const auto* refit : _lines[line]) {
    ++place;
    if (the<ArmoryManager>().getCurSelectWpState(refit->id, BUILDING_PEPACK)) best = place;
  }
  return best;
}

// The refits are searched first, then the variants. An id found in neither table gets empty terms.
OrderTerms RepackManager::getOrderTerms(std::int32_t weaponId) const {
  const auto chip = the<CommanderManager>().modifications.chipLevel(chipOfUnit(weaponId));
  if (const auto* refit = config<GZGCshengchanCfg>().find(weaponId))
    return termsOf(*refit, ownedAmount, chip);
  const auto* variant = config<WQGZCfg>().find(weaponId);
  return variant ? termsOf(*variant, ownedAmount, chip) : OrderTerms{};
}

std::int32_t RepackManager::getArmsSkillLv(std::int32_t id) const {
  return _session->skills.contains(id) ? _session->skills.at(id) : 0;
}

// A skill never raised counts as 0, so a variant that asks for level 0 is open from the start.
bool RepackManager::getAdvancedState(const WQGZCfg& variant) const {
  return getArmsSkillLv(variant.openjineng.id) >= variant.openjineng.count;
}

Activation RepackManager::getArmsActiveState(std::int32_t weaponId) const {
  const auto* row = config<WQGZCfg>().find(weaponId);
  // An unknown id is locked here, whereas getWeaponOpenState calls it active.
  if (!row) return Activation::Locked;
  // Tested before the skills, so a reset of them doesn't lock a unit that is already active.
  if (the<ArmoryManager>().getCurSelectWpState(weaponId, BUILDING_ARMS_REFIT))
    return Activation::Active;
  // Building level and skill must both suffice: with lv_2 at 10, level 9 stays locked whatever the
  // skill.
  const bool isOpen = ownedAmount(NeedKind::Level, BUILDING_PEPACK) >= row->lv_2;
  return isOpen && getAdvancedState(*row) ? Activation::Unlocked : Activation::Locked;
}

// The three refit requests name ReformNotify as their answer, the same message that updates the
// queue.
void RepackManager::reqRepackWeapon(std::int32_t buildId, std::int32_t weaponId, std::int32_t num) {
  requestOnce<ReformNotify>(ReformReq{buildId, {weaponId, num}});
}
void RepackManager::reqCancelRepackList(std::int32_t buildId, std::int32_t index) {
  requestOnce<ReformNotify>(DereformReq{buildId, index}, index);
}
void RepackManager::reqSpeedUpRepack(std::int32_t buildId, std::int32_t index) {
  requestOnce<ReformNotify>(ReformSpeedUpReq{buildId, index}, index);
}
void RepackManager::reqRemodelReq(std::int32_t id, std::int32_t num) {
  requestOnce<RemodelRsp>(RemodelReq{id, num});
}
// Finishing and canceling a remodel are both answered by the whole list, which then replaces the
// old one.
void RepackManager::reqRemodelSPeedUpReq(std::int32_t index) {
  requestOnce<RemodelInfoRsp>(RemodelSPeedUpReq{index}, index);
}
void RepackManager::reqDeremodelReq(std::int32_t index) {
  requestOnce<RemodelInfoRsp>(DeremodelReq{index}, index);
}
void RepackManager::reqRemodelSkillUpgradeReq(std::int32_t id) {
  requestOnce<RemodelSkillUpgradeRsp>(RemodelSkillUpgradeReq{id}, id);
}
void RepackManager::reqRemodelSkillResetReq(std::int32_t weaponId) {
  requestOnce<RemodelSkillResetRsp>(RemodelSkillResetReq{weaponId});
}

const std::vector<const GZGCshengchanCfg*>& RepackManager::getWeaponCfgByLeiXingAndSort(
    std::int32_t line) {
  return _lines[line];
}

const std::vector<const WQGZCfg*>& RepackManager::getArmsIdList(std::int32_t kind) {
  return _bases[kind];
}

// A refit is addressed by building and index, so the timer's id has to be that of the building.
const TimerRow refitTimerRow{
    TimerKind::Refit,
    {.finishText = "armory_buy_time",
     .cancelText = "refit_cancel_ask",
     .sale = 4,
     .runs = [](auto& timer) { return holds(the<RepackManager>().getRepackList(), timer); },
     .finish = [](auto& timer) { the<RepackManager>().reqSpeedUpRepack(timer.id, timer.index); },
     .cancel =
         [](auto& timer) { the<RepackManager>().reqCancelRepackList(timer.id, timer.index); }}};
// A remodel is addressed by its index alone; the timer's id plays no part.
const TimerRow remodelTimerRow{
    TimerKind::Remodel,
    {.finishText = "armory_buy_time",
     .cancelText = "refit_cancel_ask",
     .runs = [](auto& timer) { return holds(the<RepackManager>().getRemodelList(), timer); },
     .finish = [](auto& timer) { the<RepackManager>().reqRemodelSPeedUpReq(timer.index); },
     .cancel = [](auto& timer) { the<RepackManager>().reqDeremodelReq(timer.index); }}};
const ManagerRow<RepackManager> repackManagerRow;

}  // namespace kite
