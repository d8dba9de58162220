/*
 * Holds the player's carriers as the server reports them, and picks one of them by strength, by
 * rate or by what was last chosen for a type of attack. Answers patch the records in the session,
 * while requests leave those records alone. Speed, rate and power are not stored: `carrier` joins
 * a record with its warships from BattleShipManager, and the figures are worked out from that view
 * on each call. An index of 0 stands for no carrier throughout, and the lookups answer it with
 * null, an empty optional or 0.
 */
#include "kite/manager/ship/ship_manager.h"

#include "kite/event/main/guide.h"
#include "kite/event/ship/ship.h"
#include "kite/kit/colors.h"
#include "kite/kit/edition.h"
#include "kite/kit/screen/module_manager.h"
#include "kite/kit/screen/tips_word_manager.h"
#include "kite/kit/screen/visits.h"
#include "kite/kit/text/lang.h"
#include "kite/kit/text/lexicon.h"
#include "kite/kit/text/typed_text.h"
#include "kite/kit/things.h"
#include "kite/kit/unit_properties.h"
#include "kite/manager/bag/bag_manager.h"
#include "kite/manager/role/role_manager.h"
#include "kite/manager/service/vip_manager.h"
#include "kite/manager/ship/battle_ship_manager.h"
#include "kite/rule/world/raid.h"

namespace kite {
namespace {

// The index of the best that fits; the first of equals, 0 without any.
template <class Fits, class Score>
std::int32_t best(const std::vector<ShipData>& ships, Fits fits, Score score) {
  std::int32_t index = 0;
  // The type follows the score, so that a fractional rate is not cut to a whole number; ships[0]
  // is not evaluated here, so an empty list does no harm. Starting at -1 lets a carrier with a
  // score of 0 still win over none.
  decltype(score(ships[0])) highest = -1;
  for (const auto& ship : ships) {
    if (!fits(ship)) continue;
    const auto reached = score(ship);
    if (reached > highest) highest = reached, index = ship.index;
  }
  return index;
}

// Names come from other players as well.
std::string cleanName(std::string_view name) {
  // The cut to the longest length comes after line breaks and colours have been dealt with, so it
  // measures what is left of the name. The word check sees the text as it will be shown.
  return checkSensitiveWord(getStringByNum(subColorStr(nl2Str(name)), longestShipName));
}

bool isAtHome(const ShipData& ship) { return ship.status == 0; }

}  // namespace

void ShipManager::registerAll() {
  auto& ships = _session->ships;
  on<ShipInfoRsp>(merge(ships, &ShipInfoRsp::infoList),
                  merge(_session->changes, &ShipInfoRsp::changeList),
                  set(_session->openSlotNum, &ShipInfoRsp::openSlotNum));
  on<ShipDataNotify>(merge(ships, &ShipDataNotify::infoList));
  on<ShipInfoNotify>(patch(ships, &ShipInfoNotify::index,
                           [](auto& ship, auto& told) { ship.status = told.status; }));
  on<ShipBuyRsp>(&ShipManager::rspShipBuyRsp);
  on<ShipUpgradeRsp>(patch(ships, &ShipUpgradeRsp::index,
                           [](auto& ship, auto& raised) { ship.level = raised.level; }));
  // Slots count from 1, and a weapon may replace one or follow directly after the last. With two
  // weapons, slots 1 to 3 are accepted; slot 4 would leave a gap and is ignored. A negative slot
  // turns into a huge number in the cast and is ignored too.
  on<ShipAddWeaponRsp>(patch(ships, &ShipAddWeaponRsp::index, [](auto& ship, auto& added) {
    const auto slot = std::size_t(added.weaponIndex);
    if (slot < 1 || slot > ship.weaponList.size() + 1) return;
    // The larger of the two sizes is used, because a plain resize to the slot would drop the
    // weapons behind it.
    ship.weaponList.resize(std::max(slot, ship.weaponList.size()));
    ship.weaponList[slot - 1] = added.id;
  }));
  on<ShipRenameRsp>(patch(ships, &ShipRenameRsp::index,
                          [](auto& ship, auto& renamed) { ship.name = renamed.name; }));
  // An offer of new qualities must go together with its carrier. BattleShipManager drops the
  // warships on the same answer.
  on<ShipDismantleRsp>(
      [this](auto& gone) {
        _session->ships.erase(gone.index);
        _session->changes.erase(gone.index);
      },
      tip("ship_dismantled"));
  // The offered qualities are kept apart from the carrier's own, which stay in force until the
  // player has decided.
  on<ShipQualityChangeRsp>(
      [this](auto& offer) { _session->changes.merge({{offer.index, offer.qualityList}}); },
      patch(ships, &ShipQualityChangeRsp::index,
            [](auto& ship, auto& offer) { ship.resetExp = offer.resetExp; }));
  // The offer is used up by either decision. Only type 1 makes the qualities from the answer the
  // carrier's own.
  on<ShipQualityRecoverRsp>(
      [this](auto& answer) { _session->changes.erase(answer.index); },
      patch(ships, &ShipQualityRecoverRsp::index, [](auto& ship, auto& answer) {
        if (answer.recoverType == 1) ship.qualityList = answer.qualityList;
      }));
  on<ShipGaiZaoRsp>(patch(ships, &ShipGaiZaoRsp::index, [](auto& ship, auto& refit) {
    for (auto& quality : ship.qualityList) {
      if (quality.proId != refit.proId) continue;
      quality.gaizaoValue = refit.curValue;
      return;
    }
  }));
  on<ShipOpenSlotRsp>([this] { ++_session->openSlotNum; });
  on<ShipChangeGenerationRsp>(&ShipManager::rspShipChangeGenerationRsp);
  the<UnitProperties>().add([this](PropertySum& sum) {
    // Only one carrier adds its bonuses, the strongest. Without any, the index is 0, no view is
    // found and nothing is added.
    if (const auto strongest = carrier(getMaxPowerShipIndex())) addBonuses(sum, *strongest);
  });
}

void ShipManager::rspShipBuyRsp(ShipBuyRsp& bought) {
  const auto* offer = config<HMshangchengCfg>().find(bought.info.id);
  if (offer && offer->guide != 0)
    dispatchEvent(EventName::ADD_GUIDE{.id = offer->guide, .checkComplete = true});
  // The carrier has to be in the list before the ranking below, which looks for its place there.
  _session->ships.merge({bought.info});

  const auto inOrder = getShipDatasInOrder(Order::Power);
  const auto place = std::find_if(inOrder.begin(), inOrder.end(),
                                  [&](auto& ship) { return ship.index == bought.info.index; });
  // Places count from 1. The third strongest carrier gets 3, and with four marching places it has
  // to move, while with two it does not. Both results are written into the answer, which is handed
  // on below.
  bought.newOrder = std::int32_t(place - inOrder.begin()) + 1;
  bought.needMove = bought.newOrder <= getTotalXingJunNum();
  dispatchEvent(EventName::UPDATE_SHIP_BUILDING{});
  // For type 2 the records and the building are up to date by now, but no tip is shown and no
  // window closed.
  if (bought.buyType == 2) return;

  showTip(bought.buyType == 0 ? "ship_buy_success" : "ship_change_success");
  closes<ShipExchangeMod, ShipBuildMod>()(bought);
  // A carrier beyond the marching places stays where it is, so the ship window may remain open.
  if (!bought.needMove) return;
  closes<ShipMod>()(bought);
  dispatchEvent(EventName::NEW_SHIP_MOVE{bought.newOrder, bought.info});
}

// The new generation comes with the record, which is asked for: it must not hang on an effect.
void ShipManager::rspShipChangeGenerationRsp(ShipChangeGenerationRsp& change) {
  auto* ship = _session->ships.find(change.index);
  if (!ship) return;
  // This is cleared after a failed attempt as well as after a successful one.
  ship->resetExp = 0;
  // The window gets a copy with the new grade next to the old one. The stored record keeps its old
  // grade until the requested data arrives.
  ShipHuanDaiSuccessMod success{*ship, ship->grade};
  success.shipData.grade = change.grade;
  const bool worked = change.result != 0;
  if (worked) reqShipInfo();
  // Everything is captured by value, because the effect may call this after the handler has
  // returned.
  const auto tell = [=] { worked ? open(success) : showTip("ship_108"); };
  dispatchEvent(EventName::SHIP_HUANDAI_EFFECT{change.index, tell});
}

std::vector<ShipData> ShipManager::getLeisureShipDatas() const {
  return _session->ships.view(isAtHome);
}

// Empty if there is no such carrier. The view is put together anew each time, so it shows the
// warships as they are now.
std::optional<Carrier> ShipManager::carrier(std::int32_t index) const {
  const auto* ship = getShipDataByIndex(index);
  if (!ship) return {};
  return carrierOf(*ship, the<BattleShipManager>().getShipIndexInfos(index));
}

double ShipManager::getShipSudu(std::int32_t index) const {
  const auto ship = carrier(index);
  // The namespace is needed, since the method of the same name hides the free function.
  return ship ? kite::getShipSudu(*ship) : 0;
}

double ShipManager::getFightShipRate(std::int32_t index) const {
  const auto ship = carrier(index);
  return ship ? getShipRate(*ship) : 0;
}

std::int64_t ShipManager::power(const ShipData& ship) const {
  // Only the index of `ship` is used. An old copy therefore gives the present power, and one of a
  // dismantled carrier gives 0.
  const auto view = carrier(ship.index);
  return view ? getShipPower(*view) : 0;
}

void ShipManager::setSelectedIndex(std::int32_t index, AttackType type) {
  _session->selected[type] = index;
}

std::int32_t ShipManager::getSelectedIndex(AttackType type) const {
  const auto found = _session->selected.find(type);
  return found == _session->selected.end() ? 0 : found->second;
}

// The fallback is remembered like a choice of the player, so later calls keep to the same carrier
// even if another has grown stronger. A choice that was dismantled is replaced here. If no carrier
// fits, 0 is stored, which finds nothing, and the next call searches again.
std::int32_t ShipManager::getFightShipIndex(AttackType type) {
  const auto chosen = getSelectedIndex(type);
  if (getShipDataByIndex(chosen)) return chosen;
  const auto strongest =
      getMaxPowerShipIndex(type == AttackType::March ? Which::AtHome : Which::All);
  setSelectedIndex(strongest, type);
  return strongest;
}

std::int32_t ShipManager::getFreeShip(std::int32_t index, AttackType type) {
  const auto* ship = getShipDataByIndex(index);  // none: it was dismantled since
  // For Fight it is enough that the carrier exists; other types need it at home as well.
  const bool canLead = ship && (type == AttackType::Fight || isAtHome(*ship));
  return canLead ? index : getFightShipIndex(type);
}

std::int32_t ShipManager::getMaxPowerShipIndex(Which which,
                                               const std::set<std::int32_t>& except) const {
  // This ranks by strengthUnder, while getShipDatasInOrder sorts by getShipPower, so the result
  // need not be the first of that list. Passing earlier picks in `except` gives the next best.
  return best(
      getShipDatas(),
      [&](auto& ship) {
        return (which == Which::All || isAtHome(ship)) && !except.contains(ship.index);
      },
      [this](auto& ship) {
        const auto view = carrier(ship.index);
        return view ? strengthUnder(*view) : 0;
      });
}

std::int32_t ShipManager::getMaxRateShipIndex(AttackType type) const {
  return best(
      getShipDatas(), [&](auto& ship) { return type == AttackType::Fight || isAtHome(ship); },
      [this](auto& ship) { return getFightShipRate(ship.index); });
}

std::vector<ShipData> ShipManager::getShipDatasInOrder(Order order) const {
  return _session->ships.view([](auto&) { return true; },
                              [=, this](auto& ship) {
                                const bool last = order == Order::HomeFirst && !isAtHome(ship);
                                // False sorts before true, so with HomeFirst a carrier at home
                                // with power 500 comes before one with 900 that is out; otherwise
                                // the 900 leads. Equal power is settled by the earlier time, then
                                // by the lower index.
                                return std::tuple(last, -power(ship), ship.time, ship.index);
                              });
}

std::int64_t ShipManager::getTotalXingJunNum() const { return marchPlaces(role()); }

std::int64_t ShipManager::getTotalShipNum() const {
  return shipPlaces(the<RoleManager>().getVipLevel());
}

bool ShipManager::canGetMoreXingJun() { return VipManager::getNextVipOpen(MarchPlaces) != 0; }

std::string ShipManager::getShipName(const HangMuCfg& row, std::string_view customName,
                                     std::int32_t grade, Tag tag) {
  std::string name = customName.empty() ? getLang(row.name) : cleanName(customName);
  name += findLang("ship_8");
  // The tag is left out in editions abroad, except in Japan.
  const bool shown = !isAbroad() || isJapan();
  if (tag == Tag::No || !shown) return name;
  // Grade 0 uses the row's own tag, and later grades count from 1 into the list. With two entries,
  // grade 2 takes the second, while grade 3 has none and falls back to the row's own.
  const bool later = grade >= 1 && std::size_t(grade) <= row.carrier2.size();
  return getLang("ship_tag", name,
                 getLang(later ? row.carrier2[std::size_t(grade) - 1] : row.carrier));
}

std::vector<const HMshangchengCfg*> ShipManager::getShipShopCfgByType(std::int32_t type) {
  // The filter works on a copy, so the list kept in the shop stays whole. Type 0 keeps all offers.
  auto offers = _shop[{}];
  std::erase_if(offers, [=](auto* offer) { return type != 0 && offer->type != type; });
  return offers;
}

int ShipManager::getBetterShipCount(std::int32_t color) {
  // Each offer is checked on its own against all that is owned. Two offers that cost 100 each both
  // count for a player who has 100, though only one can be bought.
  return int(std::ranges::count_if(getShipShopCfgByType(0), [color](const auto* offer) {
    const auto* ship = getShipCfgById(offer->id);
    return ship && ship->color > color && the<RoleManager>().getLevel() >= offer->zhihui_lv &&
           missing(needsOf(offer->cost_item), ownedAmount).empty();
  }));
}

// The level is a part of the key, so that the next one can follow at once.
void ShipManager::reqUpgradeShip(std::int32_t index) {
  const auto* ship = getShipDataByIndex(index);
  // Carrier 2 at level 15 has the key 2015, and 2016 after the upgrade. Keys of different carriers
  // stay apart as long as levels are below 1000.
  requestOnce<ShipUpgradeRsp>(ShipUpgradeReq{index}, index * 1000 + (ship ? ship->level : 0));
}
void ShipManager::reqBuyShip(std::int32_t index, std::int32_t id, std::int32_t buyType) {
  requestOnce<ShipBuyRsp>(ShipBuyReq{index, id, buyType});
}
void ShipManager::reqAddShipWeapon(std::int32_t index, std::int32_t weaponId,
                                   std::vector<std::int32_t> lockList, std::int32_t useGold) {
  requestOnce<ShipAddWeaponRsp>(ShipAddWeaponReq{index, weaponId, std::move(lockList), useGold},
                                index);
}
void ShipManager::reqChangeShipName(std::int32_t index, std::string name) {
  requestOnce<ShipRenameRsp>(ShipRenameReq{index, std::move(name)}, index);
}
void ShipManager::reqDismantleShip(std::int32_t index) {
  requestOnce<ShipDismantleRsp>(ShipDismantleReq{index}, index);
}
void ShipManager::reqTransferShip(std::int32_t from, std::int32_t to) {
  // This waits for the notice that also updates the carriers, so the wait ends with the new
  // records.
  requestOnce<ShipDataNotify>(ShipTransferReq{from, to});
}
void ShipManager::reqComposeShipEquip(std::vector<std::int32_t> itemList, std::int32_t composeType,
                                      std::int32_t useGold) {
  // The change of the bag serves as the answer to composing.
  requestOnce<BagChangeNotify>(ShipEquipComposeReq{std::move(itemList), composeType, useGold});
}
void ShipManager::reqShipQualityChange(std::int32_t index, std::int32_t type) {
  requestOnce<ShipQualityChangeRsp>(ShipQualityChangeReq{index, type}, index);
}
void ShipManager::reqShipQualityRecover(std::int32_t index, Recover what) {
  requestOnce<ShipQualityRecoverRsp>(ShipQualityRecoverReq{index, std::int32_t(what)}, index);
}
void ShipManager::reqShipGaiZao(std::int32_t index, std::int32_t proId, std::int32_t itemIndex) {
  requestOnce<ShipGaiZaoRsp>(ShipGaiZaoReq{index, proId, itemIndex}, index);
}
void ShipManager::reqShipOpenSlotReq(std::int32_t index) {
  requestOnce<ShipOpenSlotRsp>(ShipOpenSlotReq{index});
}
void ShipManager::reqShipChangeGenerationReq(std::int32_t index) {
  requestOnce<ShipChangeGenerationRsp>(ShipChangeGenerationReq{index}, index);
}

const HangMuCfg* ShipManager::getShipCfgById(std::int32_t id) {
  return config<HangMuCfg>().find(id);
}

const ManagerRow<ShipManager> shipManagerRow;

}  // namespace kite
