// Taps on shared things. Another player wrote every number, so each is checked or clamped.
#include "kite/config/officer/officer.h"
#include "kite/event/commander/commander.h"
#include "kite/event/officer/officer.h"
#include "kite/kit/parts/rewards.h"
#include "kite/kit/screen/alert_manager.h"
#include "kite/kit/screen/popup.h"
#include "kite/kit/text/typed_text.h"
#include "kite/manager/armory/armory_manager.h"
#include "kite/manager/armory/equip_manager.h"
#include "kite/manager/armory/xika_manager.h"
#include "kite/manager/bag/bag_manager.h"
#include "kite/manager/chat/chat_links.h"
#include "kite/manager/equip/commander_equip_manager.h"
#include "kite/manager/role/role_manager.h"
#include "kite/manager/ship/battle_ship_manager.h"
#include "kite/module/armory_module/parts/part_views.h"
#include "kite/module/armory_module/unit_sheet.h"
#include "kite/module/ship_module/ship_cards.h"
#include "kite/module/showcase.h"
#include "kite/rule/commander/aura.h"

namespace kite {
namespace {

using namespace engine;
using Link = const ChatLink&;

constexpr std::int32_t highestLevel = 999;
constexpr std::int64_t highestAmount = 999'999'999;
constexpr std::size_t mostListed = 24;
constexpr float pictureSide = 116;

void showSheet(Link link, const std::string& title, Nodes parts) {
  // Static, so that the closures below can use the name without capturing it.
  static constexpr auto name = "SharedThingSheet";
  // The button is there only when the context brings a way to share.
  if (link.context.share)
    parts.push_back(dialogButton("common_10024", [share = link.context.share] {
      const auto send = share;  // closing the sheet frees this function
      closePopup(name);
      send();
    }));
  popup(the<BagManager>(), name,
        look::dialog({.title = title, .closed = [] { closePopup(name); }},
                     scrollBeyond(860, sheet(std::move(parts)))));
}

// Out of range values are pulled to the nearest end: 1200 becomes 999 and -5 becomes 0.
std::int32_t levelIn(const SpanFields& fields, std::size_t at) {
  return std::clamp(fields.value(at), 0, highestLevel);
}

// Unknown properties and values of 0 or less are left out, amounts are capped, and the list stops
// at 24 lines. With no line left the result is null, which callers pass on as an absent part.
NodeRef propertyLines(const std::vector<ItemCount>& properties) {
  Nodes lines;
  for (const auto& [id, value] : properties) {
    if (RoleManager::getPropertyCfgById(id) && value > 0 && lines.size() < mostListed)
      lines.push_back(propertyLine(id, double(std::min(value, highestAmount))));
  }
  return lines.empty() ? nullptr : inColumns(std::move(lines), 2);
}

void showPart(Link link) {
  ItemData part{
      .itemId = link.value(1), .count = 1, .level = levelIn(link, 4), .diy = levelIn(link, 3)};
  part.extList1 = link.list(5, '|').values();
  // The list is brought to one value for each recast property, however many were sent, and each is
  // then held between 0 and 99,999.
  part.extList1.resize(recastProperties.size());
  for (auto& value : part.extList1) value = std::clamp(value, 0, 99'999);
  Nodes parts{presented(itemThing(part.itemId).quality, partIcon(part, pictureSide),
                        subColorStr(EquipManager::getEquipName(part)))};
  for (const auto& line : EquipManager::getEquipPropertyStr(part))
    parts.push_back(centred(line, look::bodyText(20)));
  showSheet(link, getLang("part_title"), std::move(parts));
}

void tapItem(Link link) {
  const auto id = link.value(1);
  // An id without a name belongs to nothing known, so the tap does nothing.
  if (itemThing(id).name.empty()) return;
  const auto* row = BagManager::getItemConfig(id);
  // The special sheets are tried before the general tip, which takes whatever neither of them
  // claims.
  if (row && row->bag_type == partBagType && row->type == 1) return showPart(link);
  if (config<xikaCfg>().find(id)) return open(XiKaInfoShareMod{{.itemId = id}});
  the<AlertManager>().showItemTipsAlert(id, std::clamp<std::int64_t>(link.id(2), 0, highestAmount));
}

// id, count, name, then "property*value" pairs, then counter and aura
void tapUnit(Link link) {
  const auto* unit = ArmoryManager::getWeaponCfgById(link.value(1));
  const auto count = std::clamp<std::int64_t>(link.id(2), 0, highestAmount);
  // The id may still be that of an ordinary item, which then gets its tip. If it is neither,
  // nothing opens.
  if (!unit) {
    if (!itemThing(link.value(1)).name.empty())
      the<AlertManager>().showItemTipsAlert(link.value(1), count);
    return;
  }
  std::vector<ItemCount> properties;
  std::size_t at = 4;
  // The number of pairs is not sent; the first field that doesn't split in two ends them. With
  // pairs in fields 4 and 5, the loop stops at 6, which is the counter, and the aura is in 7.
  for (; link.list(at, '*').size() == 2; ++at)
    properties.push_back({link.list(at, '*').value(1), link.list(at, '*').id(2)});
  // The counter is a part of 10,000, and the aura a value of the property that it raises.
  const auto counter = std::clamp(link.value(at), 0, 99'999) / 100;
  const auto aura = std::clamp(link.value(at + 1), 0, 99'999);
  const auto* row = auraOf(unit->id);
  // Lines with nothing to say are null. The counter was divided as a whole number, so 1550 shows
  // as 15% and anything under 100 has no line.
  showSheet(
      link, getLang("chat_unit"),
      {presented(unit->pinzhi, productPicture(unit->id, pictureSide), getLang(unit->name)),
       attributeLine(getLang(link.context.share ? "chat_own_count" : "chat_shared_count"),
                     grouped(count)),
       propertyLines(properties),
       counter > 0 ? attributeLine(getLang("chat_counter"), "+" + grouped(counter) + "%") : nullptr,
       row && aura > 0 ? attributeLine(getLang("chat_aura"),
                                       getLang(row->name) + " +" + propertyText(row->shuxing, aura))
                       : nullptr});
}

std::optional<Carrier> carrierIn(Link link) {
  constexpr std::size_t aptitudes = 6;
  // Links of 21 or 23 fields have ten weapon slots, in fields 6 to 15; the rest have fifteen, up
  // to 20. Everything behind the slots is counted from here: in the longer form the aptitudes are
  // 21 to 26, resetExp is 27, grade 28, and warships start at 29.
  const std::size_t lastSlot = link.size() == 21 || link.size() == 23 ? 15 : 20;
  ShipData ship{.id = link.value(1),
                .level = link.value(2),
                .grade = link.value(lastSlot + 8),
                .name = getStringByNum(link.text(4), 20),
                .resetExp = link.value(lastSlot + 7)};
  // Zeros only fill empty slots, as carrierPayload writes them, so they are dropped here.
  for (std::size_t at = 6; at <= lastSlot; ++at)
    if (link.value(at) != 0) ship.weaponList.push_back(link.value(at));
  for (auto at = lastSlot + 1; at <= lastSlot + aptitudes; ++at)
    if (const auto entry = link.list(at, '_'); entry.value(1) != 0)
      ship.qualityList.push_back({entry.value(1), entry.value(2), entry.value(3)});
  std::vector<WarShipInfo> warships;
  // An entry reads index, id, level and ship index, and its first value goes last or first
  // according to the order of WarShipInfo's members, so the numbers here must change together with
  // that type. The list stops at 24 warships.
  for (auto at = lastSlot + 9; at <= link.size() && warships.size() < mostListed; ++at)
    if (const auto entry = link.list(at, '_'); entry.size() > 0)
      warships.push_back({entry.value(4), entry.value(1), entry.value(2), entry.value(3)});
  return carrierOf(std::move(ship), std::move(warships));
}

void tapCarrier(Link link) {
  const auto carrier = carrierIn(link);
  // Nothing opens if the numbers don't make up a carrier.
  if (!carrier) return;
  std::vector<ItemCount> properties, equipment;
  for (const auto& stat : getKeysAndValues(*carrier))
    properties.push_back({stat.id, std::int64_t(stat.value)});
  // Only the ids were shared, so the count is given as 0.
  for (const auto id : carrier->data.weaponList) equipment.push_back({id, 0});
  Nodes escorts;
  for (const auto& warship : carrier->warships)
    escorts.push_back(warshipIcon(BattleShipManager::getZhanJianCfg(warship.id), warship.lv, 64));
  showSheet(link, getLang("ship_tab1"),
            {presented(carrier->row->color, shipCard(carrier->data, pictureSide),
                       subColorStr(shipName(*carrier))),
             attributeLine(getLang("attr_zhanDouLi"), grouped(shipStrength(*carrier)), "", "",
                           "power-lightning"),
             propertyLines(properties), equipment.empty() ? nullptr : rewards(equipment),
             escorts.empty() ? nullptr : row({.gap = 6}, std::move(escorts))});
}

// "156|player|item|count|...": nine rewards, and then the numbers of those that are taken.
void tapRewards(Link link) {
  constexpr std::size_t firstItem = 3, rewardCount = 9;
  const auto sheetFields = link.list(2, '|');
  const auto taken = sheetFields.from(firstItem + 2 * rewardCount).values();
  Nodes icons;
  for (std::size_t number = 1; number <= rewardCount; ++number) {
    // Each reward takes two fields, item and count. Number 1 is at 3 and 4, number 9 at 19 and 20,
    // which is why the taken numbers start at 21.
    const auto at = firstItem + 2 * (number - 1);
    if (itemThing(sheetFields.value(at)).name.empty()) continue;
    auto icon = itemIcon({sheetFields.value(at),
                          std::clamp<std::int64_t>(sheetFields.id(at + 1), 0, highestAmount)});
    // Compared by the reward's own number and not by its place among the icons, so a skipped
    // reward doesn't shift the gray ones.
    setGray(*icon, std::ranges::count(taken, std::int32_t(number)) > 0);
    icons.push_back(row({icon}));
  }
  if (!icons.empty())
    showSheet(link, getLang("chat_rewards_of", sheetFields.text(2)),
              {inColumns(std::move(icons), 3)});
}

void tapOfficer(Link link) {
  if (!config<JunguanCfg>().find(link.value(1))) return;
  GeneralInfo officer{.id = link.value(1), .lv = link.value(3), .qual = link.value(4)};
  // Three skills as pairs of fields: 5 and 6, 7 and 8, 9 and 10. Both values are clamped before
  // they are narrowed to 16 bits, so neither can wrap around.
  for (std::size_t at = 5; at <= 9; at += 2)
    if (link.value(at) > 0)
      officer.skill.push_back(
          {std::uint16_t(levelIn(link, at)), std::uint16_t(levelIn(link, at + 1))});
  const auto tactics = link.list(11, '&');
  // The count comes from the sender, so no more than 24 tactics are read.
  for (std::size_t at = 1; at <= std::min(tactics.size(), mostListed); ++at) {
    const auto tactic = tactics.list(at, '_');
    officer.tacticList.push_back({tactic.value(1), levelIn(tactic, 2), tactic.value(3)});
  }
  officer.adjutantList = link.list(12, '&').values();
  open(NewCommanderRecruitMod{.isShareType = 1, .shared = std::move(officer)});
}

// 100, id, name, level, quality, upgrades, then what the sharer wears
void tapPiece(Link link) {
  constexpr std::int32_t ownPlaceMarker = 10000;
  const auto* row = config<EquipTableCfg>().find(link.value(2));
  if (!row) return;
  ItemData piece{.itemId = row->id, .count = 1, .level = link.value(4), .diy = link.value(6)};
  // The quality is stored only where it differs from the configured one.
  if (link.value(5) != row->pinzhi) piece.extList1 = {link.value(5)};
  // These pieces have a sheet of their own that takes no worn pieces, so the rest of the link is
  // not read.
  if (row->sanjian == 1) return open(CommanderSZEquipShareMod{piece, 1});

  // Worn pieces take three fields in the old form and four in the new. Starting at 7, the second
  // old entry falls on field 10, so an equipment id there, or no number at all, means the old
  // form. In the new one, field 10 is the extra value of the first entry.
  const bool isOldForm = !link.number(10) || config<EquipTableCfg>().find(link.value(10));
  if (!isOldForm) piece.extList2 = {1, 1, 0, 0};
  std::vector<ItemData> worn;
  for (std::size_t at = 7; at <= link.size(); at += isOldForm ? 3 : 4) {
    // The marker stands where an id would and ends the worn pieces. Behind it come the place of
    // the shared piece and then its extList2, which replaces the one set above.
    if (link.value(at) == ownPlaceMarker) {
      piece.pos = link.value(at + 1);
      piece.extList2 = link.from(at + 2).values();
      break;
    }
    worn.push_back({.pos = link.value(at + 2),
                    .itemId = link.value(at),
                    .count = 1,
                    .level = link.value(at + 1)});
    // Only the new form has this fourth value; in the old one the field already belongs to the
    // next piece.
    if (!isOldForm) worn.back().extList1 = {link.value(at + 3)};
  }
  open(CommanderSuitEquipShareMod{piece, 1, std::move(worn)});
}

// 120, id, name, level, refits, unit, quality
void tapEnergyCard(Link link) {
  // The card must be a configured one before its sheet opens; level and refits are then clamped
  // like other levels.
  if (!config<xikaCfg>().find(link.value(2))) return;
  open(XiKaInfoShareMod{{.itemId = link.value(2),
                         .count = 1,
                         .level = levelIn(link, 4),
                         .diy = levelIn(link, 5),
                         .weaponId = link.value(6)}});
}

// Where one letter covers several things, a number tells them apart: under 'E', 100 is a piece of
// equipment and 120 an energy card.
const ChatLinkRow rows[] = {{'i', tapItem},        {'w', tapUnit},       {'h', tapCarrier},
                            {'c', tapOfficer},     {'E', 100, tapPiece}, {'E', 120, tapEnergyCard},
                            {'l', 156, tapRewards}};

}  // namespace
}  // namespace kite
