/*
 * Keeps the record of injured units in step with the server's messages and works out what their
 * repair costs. Injury notices fill `_session->injured`, repair answers empty it, and both cost
 * methods share the same price and discount helpers. Beside this runs the free-repair offer: it is
 * asked for on entry, after injuries and after repairs, and its answer stores or removes the
 * KONA_REPAIR notice.
 */
#include "engine/storage.h"
#include "kite/event/armory/armory.h"
#include "kite/game/role_key.h"
#include "kite/kit/audio_manager.h"
#include "kite/kit/screen/tips_word_manager.h"
#include "kite/manager/armory/armory_manager.h"
#include "kite/manager/build/build_manager.h"
#include "kite/manager/role/role_manager.h"
#include "kite/rule/rates.h"

// Injured units.
namespace kite {

// The offer names the injured units, so it changes with every repair.
static void renewFreeRepair() {
  // Without a stored notice there is no offer to renew, so a repair then sends nothing.
  if (the<RoleManager>().getKonaInfo().contains(Notice::KONA_REPAIR))
    request(InjuredWeaponFreeFixReq{});
}

void ArmoryManager::registerRepair() {
  on<WeaponInjuredNotify>([this](auto& push) {
    constexpr std::int32_t lastFree = 10;  // level of the control center
    setInjured(push.injuredList);
    if (the<BuildManager>().getControlCenterLv() <= lastFree) request(InjuredWeaponFreeFixReq{});
    const auto everInjured = keyOfRole("WEAPON_INJURE");
    auto& storage = the<engine::Storage>();
    if (storage.number(everInjured) == 0) storage.setNumber(everInjured, 1);
  });
  on<FixInjuredRsp>([this](auto& fixed) {
    constexpr int repaired = 3052;
    // Id 0 stands for a repair of everything; another id drops just that unit.
    fixed.id == 0 ? _session->injured.clear() : void(_session->injured.erase(fixed.id));
    showTip("codeWord_46");
    the<AudioManager>().playAudio(repaired);
    renewFreeRepair();
  });
  on<SweepFixInjuredRsp>(ifOk(&SweepFixInjuredRsp::result, [this] {
    _session->injured.clear();
    renewFreeRepair();
  }));
  // The first injuries of a newcomer are repaired for nothing, once they have read of it.
  on<InjuredWeaponFreeFixRsp>([](auto& offer) {
    if (offer.freeFixWeaponTimes == 0 || offer.resourceList.empty())
      return the<RoleManager>().removeKonaInfo(Notice::KONA_REPAIR);
    the<RoleManager>().storeKonaInfo(Notice::KONA_REPAIR, offer.resourceList);
  });
  on<GetInjuredPaybackRsp>([] { the<RoleManager>().removeKonaInfo(Notice::KONA_REPAIR); });
  askAt(When::Entry, InjuredWeaponFreeFixReq{});
}

void ArmoryManager::setInjured(const std::vector<WeaponRecord>& records) {
  // An amount replaces the earlier one instead of adding to it, and units absent from the list
  // keep theirs.
  for (const auto& [id, amount] : records) _session->injured[id] = amount;
}

namespace {

std::int64_t fullPrice(std::int32_t id, std::int64_t amount, ArmoryManager::Money money) {
  const auto* weapon = ArmoryManager::getWeaponCfgById(id);
  if (!weapon) return 0;
  // The handlers set isOn during the dispatch, so it has to come before the price column is
  // chosen.
  EventName::MERGE_STATE merge;
  dispatchEvent(merge);
  if (money == ArmoryManager::Money::Gold)
    return amount * (merge.isOn ? weapon->hfjinbi : weapon->jinbi);
  return amount * (merge.isOn ? weapon->hfbaoshi : weapon->baoshi);
}

std::int64_t discounted(std::int64_t price, ArmoryManager::Money money) {
  EventName::REPAIR_DISCOUNT event;
  // Gold sends no event, so event.rate keeps its initial value there.
  if (money == ArmoryManager::Money::Gems) dispatchEvent(event);
  // The cuts follow one another instead of being added: rates of 1000 and 2000 leave 9000 and then
  // 8000 of 10000, so 72% and not 70%.
  return part(part(price, 10000 - role().xiuli, Round::Up), 10000 - event.rate, Round::Up);
}

}  // namespace

std::int64_t ArmoryManager::getWeaponRepairCost(std::int32_t id, std::int64_t amount,
                                                Money money) const {
  return discounted(fullPrice(id, amount, money), money);
}

std::int64_t ArmoryManager::getInjureCost(Money money) const {
  std::int64_t sum = 0;
  // The discount comes after the sum, so rounding up happens on the total and not once for each
  // unit.
  for (const auto& [id, amount] : _session->injured) sum += fullPrice(id, amount, money);
  return discounted(sum, money);
}

}  // namespace kite
