/*
 * Tracks the player's ammunition and its production from server messages, and describes ammunition
 * to the rest of the game. Three requests at entry fill the pieces, the activated ids and the
 * queue; later replies and notices change them in place. The queries join these lists with the
 * DanYaoCfg table and skip or refuse ids that the table lacks. Weapon ids are shared with
 * ArmoryManager, so the answers given to Things have to tell ammunition from units.
 */
#include "kite/manager/armory/ammo_manager.h"

#include "kite/kit/colors.h"
#include "kite/kit/screen/tips_word_manager.h"
#include "kite/kit/text/lang.h"
#include "kite/manager/build/build_manager.h"
#include "kite/manager/build/timed_work.h"

namespace kite {

void AmmoManager::registerAll() {
  on<AmmoInfoRsp>(merge(_session->pieces, &AmmoInfoRsp::list));
  on<AmmoInfoNotify>(apply(_session->pieces, &AmmoInfoNotify::list));
  // Ids are added to the set without clearing it, so an activation that was reported earlier
  // stays, and a repeated id changes nothing.
  on<AmmoActiveInfoRsp>(
      [this](auto& answer) { _session->active.insert(answer.list.begin(), answer.list.end()); });
  // The id is stored first; an id without a table row is still kept and only goes without its tip.
  on<AmmoActiveRsp>(insert(_session->active, &AmmoActiveRsp::id), [](auto& answer) {
    const auto* ammo = getAmmoCfg(answer.id);
    if (!ammo) return;
    showTip("ammunition_12", getQualityRGB(ammo->pinzhi) + getLang(ammo->name));
  });
  on<AmmoProduceInfoRsp>(replace(_session->queue, &AmmoProduceInfoRsp::unitList));
  on<AmmoProduceNotify>(apply(_session->queue, &AmmoProduceNotify::unitList));
  on<AmmoProduceRsp>(merge(_session->queue, &AmmoProduceRsp::unit),
                     tip("armory_produce_newProduce"));
  on<AmmoProduceSpeedUpRsp>(tip("build_speed"));
  on<AmmoDeproduceRsp>(tip("build_cancel"));
  askAt(When::Entry, AmmoInfoReq{}, AmmoActiveInfoReq{}, AmmoProduceInfoReq{});

  the<Things>().answer(NeedKind::Weapon, [this](std::int32_t id) { return thing(id); });
  // No value means that the id is not ammunition, which leaves it to ArmoryManager's count for the
  // same kind. Ammunition the player has none of gives 0, not an empty optional.
  the<Things>().count(NeedKind::Weapon, [this](std::int32_t id) {
    return getAmmoCfg(id) ? std::optional(getAmmoAmount(id)) : std::nullopt;
  });
}

Thing AmmoManager::thing(std::int32_t ammoId) const {
  const auto* ammo = getAmmoCfg(ammoId);
  if (!ammo) return {};
  return {.name = getLang(ammo->name),
          .text = getLang(ammo->name + "_text"),
          .icon = ammo->icon,
          .quality = ammo->pinzhi};
}

std::int64_t AmmoManager::getAmmoAmount(std::int32_t ammoId) const {
  const auto& pieces = _session->pieces.rows();
  // Each row is one piece under its own index, so rows are counted: three rows with id 7 make an
  // amount of 3.
  return std::count_if(pieces.begin(), pieces.end(),
                       [=](auto& piece) { return piece.id == ammoId; });
}

std::vector<AmmoEntry> AmmoManager::getAllAmmoList() const {
  // The filter is what allows the sort key to use getAmmoCfg without a null check.
  return _session->pieces.view([](auto& piece) { return getAmmoCfg(piece.id) != nullptr; },
                               [](auto& piece) {
                                 // Within one paixu the lower value1 comes first, so 40 stands
                                 // before 90; the index settles ties and keeps the order steady.
                                 return std::tuple(getAmmoCfg(piece.id)->paixu, piece.value1,
                                                   piece.index);
                               });
}

AmmoManager::State AmmoManager::getAmmoActiveState(std::int32_t ammoId) const {
  const auto* ammo = getAmmoCfg(ammoId);
  const auto level = the<BuildManager>().getArmoryBuildLevelById(ammoFactoryId);
  // The level is checked before the activated ids, so Locked wins over both other states. With
  // lv_2 at 5, level 4 gives Locked and level 5 gives Unlocked until the id is in active.
  if (!ammo || level < ammo->lv_2) return State::Locked;
  return _session->active.contains(ammoId) ? State::Active : State::Unlocked;
}

const std::vector<const DanYaoCfg*>& AmmoManager::getAmmoListByType(std::int32_t kind) {
  return _ofKind[kind];
}

// This index has no group, so its rows are all read under key 0.
const std::vector<const DanYaoCfg*>& AmmoManager::getAllAmmoListCfg() { return _all[0]; }

// The timer's index is the key of the queue, so runs turns false as soon as the order has left it.
const TimerRow ammoTimerRow{
    TimerKind::Ammo,
    {.finishText = "armory_buy_time",
     .cancelText = "armory_cancel_tip",
     .runs = [](auto& timer) { return the<AmmoManager>().getProduceUnit(timer.index) != nullptr; },
     .finish = [](auto& timer) { the<AmmoManager>().reqAmmoProduceSpeedUpReq(timer.index); },
     .cancel = [](auto& timer) { the<AmmoManager>().reqAmmoDeproduceReq(timer.index); }}};
// Early, so that its pieces are asked for before the line-ups that name them.
const ManagerRow<AmmoManager> ammoManagerRow{Hears::Early};

}  // namespace kite
