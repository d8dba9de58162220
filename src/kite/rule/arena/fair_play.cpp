/*
 * Works out prices and remaining battles for fair play, and builds the officers and carriers that
 * a season lends. The season's row gives the ids, and each id is turned into a full officer or
 * carrier with its values raised to the top. Equipment is kept apart as a list of ships with
 * slots: putInSlot writes it, pieceInSlot reads it, and seasonCarriers mounts it on the carrier
 * with the same index.
 */
#include "kite/rule/arena/fair_play.h"

#include "kite/config/bag/item.h"
#include "kite/core/find.h"
#include "kite/rule/bands.h"

namespace kite {
namespace {

// Seasons beyond the table repeat its last row: with 5 rows, season 8 uses row 5. Comparing with
// the row count relies on ids that run from 1 without gaps. An unknown season, such as 0, gets an
// empty row and lends nothing.
GPsaijiCfg seasonRow(std::int32_t season) {
  const auto seasons = config<GPsaijiCfg>();
  const auto* row = season > std::int32_t(seasons.size()) ? seasons.last() : seasons.find(season);
  return row ? *row : GPsaijiCfg{};
}

}  // namespace

GPcommonCfg fairPlaySettings() {
  const auto* row = config<GPcommonCfg>().find(1);
  return row ? *row : GPcommonCfg{};
}

// Prices the coming purchase, hence bought + 1. The sum is made in 64 bits so that the largest
// count cannot overflow.
std::optional<std::int64_t> fairBattlePrice(std::int32_t bought) {
  const auto prices = fairPlaySettings().buyPrices;
  if (bought >= std::ssize(prices)) return {};
  return editionOf(prices, bought + std::int64_t(1));
}

// Unlike extra battles, rematches have no limit here, so a price is looked up for any count.
std::int64_t rematchPrice(std::int32_t rematches) {
  return editionOf(fairPlaySettings().rematchPrices, rematches + std::int64_t(1));
}

// With 5 battles allowed, 2 bought and 4 fought, 3 are left; with 9 fought the result is 0 rather
// than -2.
std::int32_t fairBattlesLeft(std::int32_t fought, std::int32_t bought) {
  const auto left = std::int64_t(fairPlaySettings().tiaozhantime) + bought - fought;
  return std::int32_t(std::clamp<std::int64_t>(left, 0, INT32_MAX));
}

std::vector<OfficerView> seasonOfficers(std::int32_t season, const WeaponFormation& saved) {
  auto ids = seasonRow(season).junguan;
  // Saved officers that the season no longer lists are appended, so the season's own order stays
  // in front and no id is added twice.
  for (const auto& placed : saved.generalUnitList)
    if (!contains(ids, placed.id)) ids.push_back(std::int32_t(placed.id));
  std::vector<OfficerView> officers;
  for (const auto id : ids) {
    auto officer = officerView({.id = id, .lv = levelCap(), .qual = GENERAL_MAX_QUALITY});
    // An id that yields no officer is left out, so the result can be shorter than the list of ids.
    if (!officer) continue;
    for (const auto& skill : skillsOf(*officer)) learn(officer->info, skill.pos, skill.top);
    officer->recruit = true;
    officers.push_back(std::move(*officer));
  }
  return officers;
}

std::vector<Carrier> seasonCarriers(std::int32_t season,
                                    const std::vector<FairShipInfo>& equipment) {
  std::vector<Carrier> carriers;
  std::int32_t index = 0;
  for (const auto id : seasonRow(season).hangmu) {
    // Counted before the lookup, so an unknown id leaves a gap instead of shifting the carriers
    // after it. If the second of three ids is unknown, the others keep indexes 1 and 3 and still
    // find their own equipment.
    ++index;
    const auto* row = config<HangMuCfg>().find(id);
    if (!row) continue;
    ShipData ship{.index = index, .id = id, .level = row->gaijin_max};
    for (const auto& [aptitude, span] : row->inte)
      ship.qualityList.push_back({aptitude, span.highest});
    const auto equipped = std::ranges::find(equipment, index, &FairShipInfo::index);
    if (equipped != equipment.end()) ship.weaponList = equipped->weaponList;
    if (auto carrier = carrierOf(std::move(ship))) carriers.push_back(std::move(*carrier));
  }
  return carriers;
}

// A piece needs a row in both the skill and the item table, and the item must have the lent
// quality.
std::vector<std::int32_t> seasonEquipment() {
  constexpr std::int32_t lentQuality = 4, neverLent = 24423004;
  std::vector<std::int32_t> pieces;
  for (const auto& row : config<HangMuSkillCfg>()) {
    const auto* item = config<DaoJbiaoCfg>().find(row.id);
    if (item && item->color == lentQuality && row.id != neverLent) pieces.push_back(row.id);
  }
  return pieces;
}

void putInSlot(std::vector<FairShipInfo>& equipment, std::int32_t shipIndex, std::int32_t slot,
               std::int32_t itemId) {
  if (slot < 1 || slot > mostEquipmentSlots) return;
  const auto found = std::ranges::find(equipment, shipIndex, &FairShipInfo::index);
  // The reference points into the vector, so nothing may be added to `equipment` while it is in
  // use.
  auto& ship = found != equipment.end() ? *found : equipment.emplace_back(FairShipInfo{shipIndex});
  // Slots count from 1, and skipped ones are filled with 0: putting an item in slot 3 of an empty
  // list gives 0, 0, item.
  if (std::ssize(ship.weaponList) < slot) ship.weaponList.resize(std::size_t(slot));
  ship.weaponList[std::size_t(slot - 1)] = itemId;
}

// A ship without an entry and a slot beyond its list both read as 0, just like a slot that was
// emptied.
std::int32_t pieceInSlot(const std::vector<FairShipInfo>& equipment, std::int32_t shipIndex,
                         std::int32_t slot) {
  const auto ship = std::ranges::find(equipment, shipIndex, &FairShipInfo::index);
  const bool isListed =
      ship != equipment.end() && slot >= 1 && slot <= std::ssize(ship->weaponList);
  return isListed ? ship->weaponList[std::size_t(slot - 1)] : 0;
}

}  // namespace kite
