/*
 * Keeps the player's units and factory orders current and decides what can be made next. The
 * handlers write to the session lists first and then update what the player sees, because the main
 * screen's queues and the tips are worked out from those lists. The queries join the lists with
 * the unit table and give 0, false or null for what is not there. Repairs and formations register
 * their own handlers through registerRepair and registerFormations, on the same session.
 */
#include "kite/manager/armory/armory_manager.h"

#include "kite/event/armory/armory.h"
#include "kite/kit/screen/gain.h"
#include "kite/kit/screen/module_manager.h"
#include "kite/kit/screen/tips_word_manager.h"
#include "kite/kit/text/lang.h"
#include "kite/kit/things.h"
#include "kite/kit/unit_figure.h"
#include "kite/kit/unit_kinds.h"
#include "kite/manager/armory/ammo_manager.h"
#include "kite/manager/build/build_manager.h"
#include "kite/manager/build/timed_work.h"
#include "kite/manager/commander/commander_manager.h"
#include "kite/manager/main/guide_manager.h"
#include "kite/manager/main/main_manager.h"
#include "kite/manager/role/role_manager.h"
#include "kite/message/login/login.h"
#include "kite/rule/build/refit.h"
#include "kite/rule/role/gates.h"

namespace kite {

void ArmoryManager::registerAll() {
  on<PlayerLoginRes>(replace(_session->stock, &PlayerLoginRes::weaponData));
  // Besides the stock, this answer brings the injured units; the login message above fills the
  // stock alone.
  on<WeaponInfoRsp>(replace(_session->stock, &WeaponInfoRsp::weaponList),
                    [this](auto& answer) { setInjured(answer.injuredList); });
  on<WeaponInfoNotify>(
      gaining(merge(_session->stock, &WeaponInfoNotify::weaponList), _session->stock));
  on<WeaponPowerListRsp>(merge(_session->powers, &WeaponPowerListRsp::weaponPowerList));
  // showOrders reads the stored orders, so it has to run after the list has been replaced; the
  // same holds for the notice below.
  on<ProducerInfoRsp>(replace(_session->orders, &ProducerInfoRsp::unitArray),
                      [this] { showOrders(); });
  on<ProduceNotify>(&ArmoryManager::onProduceNotify, [this] { showOrders(); });
  on<ProducerActiveInfoRsp>(replace(_session->active, &ProducerActiveInfoRsp::activeList));
  on<ProducerActiveRsp>(&ArmoryManager::onProducerActiveRsp);
  on<RemodelSkillResetRsp>(&ArmoryManager::onRemodelSkillResetRsp);
  askAt(When::Entry, ProducerActiveInfoReq{});
  registerRepair();
  registerFormations();

  // Ammunition has the same kind but no row in this table, so it gets an empty Thing here and its
  // description from AmmoManager.
  the<Things>().answer(NeedKind::Weapon, [](std::int32_t id) -> Thing {
    const auto* weapon = getWeaponCfgById(id);
    if (!weapon) return {};
    return {.name = getLang(weapon->name),
            .text = getLang(weapon->name + "_text"),
            .icon = weapon->icon,
            .quality = weapon->pinzhi,
            .color = unitKind(weapon->leixing).color,
            .showDetails = [id](std::int64_t) { open(WeaponTipsMod{id}); },
            .figure = [model = unitModel(weapon->leixing, weapon->pinzhi)](
                          float side) { return look::unitFigure(model, look::Side::Own, side); }};
  });
  the<Things>().count(NeedKind::Weapon, [this](std::int32_t id) -> std::optional<std::int64_t> {
    // No value leaves ammunition to AmmoManager's count. Any other id gets a number, 0 if there is
    // no record.
    if (AmmoManager::getAmmoCfg(id)) return {};
    return getWeaponAmount(id);
  });
}

// At the edge of the main screen: each factory that works.
void ArmoryManager::showOrders() const {
  std::vector<MainQueue> factories;
  for (const auto& order : _session->orders.rows()) {
    // Orders that still wait for their turn are left out.
    if (order.status != InProduction) continue;
    const auto* weapon = getWeaponCfgById(order.weaponId);
    // The total is at least 1, so a bar never gets a length of 0. The building's id is copied into
    // the tap handler, since the tap comes long after this loop.
    factories.push_back(
        {.icon = weapon ? weapon->icon : "",
         .leftTime = order.leftTime,
         .totalTime = std::max<std::int64_t>(order.ttlTime, 1),
         .color = look::BarKind::Green,
         .tapped = [id = order.buildId] { open(ArmoryMod{.id = id, .tabIndex = 2}); }});
  }
  // Also called with an empty list, so that the screen hears when the last factory stops.
  the<MainManager>().showQueues(3, std::move(factories));
}

void ArmoryManager::onProduceNotify(ProduceNotify& push) {
  enum Type { Finished = 2, Shortened = 5 };
  const auto& order = push.updateUnit;
  // A shortened order is neither new nor finished, so it leaves before the steps for those.
  if (push.type == Shortened) {
    _session->orders.merge({order});
    return showTip("build_speed");
  }
  constexpr int toldFromLevel = 5;
  // Must be worked out before apply: afterwards the order is in the list and would no longer look
  // new.
  const bool isNew = !isOver(order) && !getProduceUnit(order.index);
  if (isNew && the<RoleManager>().getLevel() >= toldFromLevel) showTip("armory_produce_newProduce");
  _session->orders.apply({order});
  // An order that is over for a reason other than Finished leaves the list without an event or a
  // message.
  if (!isOver(order) || push.type != Finished) return;
  // Sent after the list has changed, so listeners no longer find the order there.
  dispatchEvent(EventName::ARMORY_PRODUCE_COMPLETE{order});
  // During the beginner's guide both production screens are closed before the gain is shown.
  if (the<GuideManager>().isBeginning()) {
    closeModule<ArmoryMod>();
    closeModule<ArmoryProducingMod>();
  }
  const auto* weapon = getWeaponCfgById(order.weaponId);
  if (!weapon) return;
  showGain({.title = getLang("armory_complete"),
            .picture = thingPicture(itemThing(weapon->id), 84),
            .text = getLang("armory_1001_Tips", getLang(weapon->name), order.amount)});
}

void ArmoryManager::onProducerActiveRsp(ProducerActiveRsp& answer) {
  auto* building = _session->active.find(answer.id);
  if (!building) {
    // The first activation in a building has no row to go into, so an empty one is merged in and
    // looked up again.
    _session->active.merge({{answer.id, {}}});
    building = _session->active.find(answer.id);
  }
  // An id that is already present is added again; getCurSelectWpState asks only whether there is
  // one, and std::erase removes every copy.
  building->activeList.push_back(answer.weaponId);
  open(NewWeaponMod{answer.weaponId});
}

// The variants that the skills had opened have to be activated again.
void ArmoryManager::onRemodelSkillResetRsp(RemodelSkillResetRsp& reset) {
  // The path runs from the first skill to its base unit and on to that unit's variants. Only the
  // first is looked up, so the skills of one reset are taken to belong to one unit.
  const auto* skill =
      reset.skillList.empty() ? nullptr : config<WQGZskillCfg>().find(reset.skillList.front());
  const auto* base = skill ? config<WQGZCfg>().find(skill->belongwuqi) : nullptr;
  auto* hall = _session->active.find(GameDef::BUILDING_ARMS_REFIT);
  // An empty list, an unknown skill or unit, or a refit building with nothing activated ends it
  // here without a change.
  if (!base || !hall) return;
  for (const auto variant : base->ziWuQi) std::erase(hall->activeList, variant);
}

std::int64_t ArmoryManager::getWeaponAmount(std::int32_t id) const {
  const auto* record = getWeaponDataById(id);
  return record ? record->amount : 0;
}

std::vector<WeaponRecord> ArmoryManager::getWeaponList() const {
  // Records without a table row are filtered out first, since the sort key below uses the row
  // unchecked.
  return _session->stock.view([](auto& record) { return getWeaponCfgById(record.id) != nullptr; },
                              [](auto& record) {
                                const auto* weapon = getWeaponCfgById(record.id);
                                // Negated so that high values come first: quality 5 becomes -5 and
                                // stands before -3. The id breaks ties in ascending order.
                                return std::tuple(-weapon->pinzhi, -weapon->leixing, -weapon->paixu,
                                                  record.id);
                              });
}

std::int64_t ArmoryManager::getWeaponPower(std::int32_t id) const {
  // The power told by the server wins over the table's zhanli, even when it is 0.
  if (const auto* told = _session->powers.find(id)) return told->power;
  const auto* weapon = getWeaponCfgById(id);
  return weapon ? weapon->zhanli : 0;
}

const WuQiCfg* ArmoryManager::getWeaponCfgById(std::int32_t id) {
  return config<WuQiCfg>().find(id);
}

std::vector<ProduceUnit> ArmoryManager::getProduceUnitsByBuildId(std::int32_t buildId) const {
  return _session->orders.view([=](auto& order) { return order.buildId == buildId; },
                               &ProduceUnit::index);
}

std::int64_t ArmoryManager::getListMax() const {
  return orderPlaces(role().shengChanDL, role().vip);
}

OrderTerms ArmoryManager::getOrderTerms(const WuQiCfg& weapon) const {
  return termsOf(weapon, ownedAmount,
                 the<CommanderManager>().talents.getTalentInfo(ADD_WEAPON_COUNT));
}

bool ArmoryManager::getCurSelectWpState(std::int32_t weaponId, std::int32_t buildId) const {
  // A building without a row has nothing activated, so the answer is false.
  const auto* building = _session->active.find(buildId);
  return building && std::count(building->activeList.begin(), building->activeList.end(), weaponId);
}

bool ArmoryManager::canActivate(const WuQiCfg& weapon) const {
  return missing(conditionsOf(weapon), ownedAmount).empty();
}

int ArmoryManager::getMaxWeaponIndex(int kind) {
  // Expects a kind from 1 to 4, since kind - 1 picks the factory below.
  const auto weapons = getWeaponCfgByLeiXingAndSort(kind);
  std::size_t best = 0;
  // No break, so the last activated unit in the list wins, even with gaps before it.
  for (std::size_t i = 0; i < weapons.size(); ++i)
    if (getCurSelectWpState(weapons[i]->id, factoryIds[kind - 1])) best = i;
  // Goes one further if the next unit can be activated. With places 0 to 2 active out of six, best
  // is 2; if place 3 meets its conditions the result is 4, otherwise 3. An empty list gives 1.
  if (best + 1 < weapons.size() && canActivate(*weapons[best + 1])) ++best;
  return int(best) + 1;
}

// Here the timer's id is the building and its index the order. The order alone decides whether the
// timer runs, but both requests need the building too.
const TimerRow weaponTimerRow{
    TimerKind::Weapon,
    {.finishText = "armory_buy_time",
     .cancelText = "armory_cancel_tip",
     .sale = 3,
     .runs =
         [](auto& timer) { return the<ArmoryManager>().getProduceUnit(timer.index) != nullptr; },
     .finish = [](auto& timer) { the<ArmoryManager>().reqSpeedUpProduce(timer.id, timer.index); },
     .cancel =
         [](auto& timer) { the<ArmoryManager>().reqCancelProduceList(timer.id, timer.index); }}};
const ManagerRow<ArmoryManager> armoryManagerRow;

}  // namespace kite
