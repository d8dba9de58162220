/*
 * Turns the things a player owns into rows for the share choosers. Each chooser in the table at
 * the end has a function that walks one manager and returns offers: a picture, a name, a line of
 * text and a way to build what is shared. Pictures are made on demand by closures that hold their
 * own copies of the data, so they don't lean on the lists they were made from. Payloads are either
 * built in advance and captured or put together when asked for. Reports carry ready markup instead
 * of a payload. The order and number of fields in a payload matter, since whoever reads the link
 * finds values by position.
 */
#include "kite/module/chat_module/share_offers.h"

#include "kite/kit/names.h"
#include "kite/kit/parts/item_compoment.h"
#include "kite/kit/unit_kinds.h"
#include "kite/kit/unit_properties.h"
#include "kite/manager/armory/armory_manager.h"
#include "kite/manager/armory/equip_manager.h"
#include "kite/manager/bag/bag_manager.h"
#include "kite/manager/commander/commander_manager.h"
#include "kite/manager/equip/commander_equip_manager.h"
#include "kite/manager/officer/commander_list_manager.h"
#include "kite/manager/role/role_manager.h"
#include "kite/manager/service/mail_manager.h"
#include "kite/manager/ship/ship_manager.h"
#include "kite/module/armory_module/parts/part_views.h"
#include "kite/module/equip_module/piece_share.h"
#include "kite/module/equip_module/piece_view.h"
#include "kite/module/mail_module/report_spans.h"
#include "kite/module/officer_module/officer_card.h"
#include "kite/module/officer_module/officer_share.h"
#include "kite/module/ship_module/ship_cards.h"
#include "kite/rule/campaign/fight.h"

namespace kite {
namespace {

using namespace GameDef;
using Offers = std::vector<ShareOffer>;
using Values = std::vector<SpanValue>;

constexpr float side = look::measure::itemInRow;
constexpr auto raw = SpanValue::raw;

// Fields to be appended to a span, each behind its separator.
SpanValue appended(const Values& fields, char separator = '#') {
  // The separator leads, so the result can follow another field directly: 7 and 8 become "#7#8".
  // An empty list adds nothing, not even a separator.
  return raw(fields.empty() ? "" : separator + joinFields(fields, separator));
}

std::string inQuality(const std::string& name, int quality) {
  return colored(name, getQualityColor3b(quality));
}

// The id must belong to a configured unit, because the row is dereferenced without a test.
// Properties 3 with 50 and 4 with 20 end up as "&3*50&4*20" behind the id and the amount.
SharePayload unitPayload(std::int32_t id) {
  Values properties;
  for (const auto& property : the<UnitProperties>().of(*ArmoryManager::getWeaponCfgById(id)))
    properties.push_back(joinFields({property.id, property.value}, '*'));
  return {SHARE_TYPE_6, {id, the<ArmoryManager>().getWeaponAmount(id), appended(properties, '&')}};
}

// With what it does to the kind of units that it counters, and with its aura, while that works.
SharePayload unitWithCounter(std::int32_t id) {
  const auto& commander = the<CommanderManager>();
  const auto kind = ArmoryManager::getWeaponCfgById(id)->leixing;
  // The bonus depends on whether the commander's chips counter this kind of unit: counterBonus if
  // so, restraintBonus if not.
  const auto counter = commander.chips.getWeaponKeZhi(kind) ? counterBonus : restraintBonus;
  const auto auras = commander.auras.getTroopAuras({id});
  // Built on the short payload, so both forms begin with the same fields; only the type changes
  // and two numbers follow.
  auto payload = unitPayload(id);
  payload.type = SHARE_TYPE_14;
  // Both numbers are written even without an aura, which then counts as 0, so the end of the
  // payload keeps its shape. Only the first aura found is used.
  payload.fields.insert(payload.fields.end(), {counter, auras.empty() ? 0 : auras[0]->shuzhi});
  return payload;
}

// The units that the player owns come first.
Offers units(int) {
  auto all = the<ArmoryManager>().getWeaponArrByOrder(0);
  // A stable partition keeps the manager's order within the owned units and within the others.
  std::ranges::stable_partition(
      all, [](auto* unit) { return the<ArmoryManager>().getWeaponAmount(unit->id) > 0; });
  Offers offers;
  for (const auto* unit : all) {
    const auto id = unit->id;
    // The closures keep the id and not the pointer. The amount in the row's text is fixed here,
    // while the one in the payload is read when it is built.
    offers.push_back({[id] { return itemIcon({id, 0}); },
                      inQuality(getLang(unit->name), unit->pinzhi),
                      getLang("chat_owned", the<ArmoryManager>().getWeaponAmount(id)),
                      [id] { return unitPayload(id); }, [id] { return unitWithCounter(id); }});
  }
  return offers;
}

SharePayload carrierPayload(const Carrier& carrier) {
  constexpr std::size_t sharedSlots = 15, sharedAptitudes = 6;
  // A copy, because the two lists are resized below and the carrier itself must stay as it is.
  auto ship = carrier.data;
  // Shorter lists are padded and longer ones cut, so the fields behind them have fixed places.
  // Four weapons, for instance, give four ids and eleven zeros.
  ship.weaponList.resize(sharedSlots);
  ship.qualityList.resize(sharedAptitudes);
  Values aptitudes, warships;
  for (const auto& [proId, value, refit] : ship.qualityList)
    aptitudes.push_back(joinFields({proId, value, refit}, '_'));
  for (const auto& warship : carrier.warships)
    warships.push_back(joinFields({warship.index, warship.id, warship.lv, warship.shipIdx}, '_'));
  return {SHARE_TYPE_1,
          {ship.id, ship.level, ship.name, ship.time,
           appended({ship.weaponList.begin(), ship.weaponList.end()}), appended(aptitudes),
           ship.resetExp, ship.grade, raw(joinFields(warships))}};
}

Offers carriers(int) {
  Offers offers;
  for (const auto& ship : the<ShipManager>().getShipDatasInOrder(ShipManager::Order::Power)) {
    const auto carrier = the<ShipManager>().carrier(ship.index);
    // A ship without a carrier has nothing to describe and is left out of the list.
    if (!carrier) continue;
    // This payload is built now and captured, so it shows the carrier as it was when the list was
    // made.
    offers.push_back({[ship] { return shipCard(ship, side); }, shipName(*carrier),
                      getLang("common_role_level", ship.level),
                      [payload = carrierPayload(*carrier)] { return payload; }});
  }
  return offers;
}

Offers weaponParts(int) {
  constexpr int kinds = 4, sharedProperties = 4;
  Offers offers;
  for (int kind = 1; kind <= kinds; ++kind) {
    for (int slot = 1; slot <= partSlots; ++slot) {
      // The position joins kind and slot: kind 3 with slot 2 is 302. Places with nothing in them
      // yield no offer.
      const auto* worn = the<BagManager>().getEquipDataByPos(kind * 100 + slot);
      if (!worn) continue;
      auto properties = worn->extList1;
      // Four properties follow the three leading fields whatever the part has, which makes seven
      // fields in all.
      properties.resize(sharedProperties);
      SharePayload payload{SHARE_TYPE_8, {worn->itemId, worn->diy, worn->level}};
      payload.fields.insert(payload.fields.end(), properties.begin(), properties.end());
      offers.push_back({[part = *worn] { return partIcon(part, side); },
                        EquipManager::getEquipName(*worn), kindName(kind),
                        [payload] { return payload; }});
    }
  }
  return offers;
}

Offers officers(int) {
  Offers offers;
  for (const auto& officer :
       the<CommanderListManager>().getRecruited(OfficerKind::All, OfficerOrder::Share)) {
    // Each closure owns its copy of the officer or of its info, so the row outlives the loop
    // variable.
    offers.push_back({[officer] { return officerHead(officer, side); },
                      inQuality(starredName(officer), officer.info.qual),
                      getLang("common_role_level", officer.info.lv),
                      [info = officer.info] { return officerPayload(info); }});
  }
  return offers;
}

// A report that was never opened is known only by its brief, which is enough for a short link.
Offers reports(int) {
  auto& box = the<MailManager>().reports;
  Offers offers;
  for (const auto& brief : box.getReportBriefInfo(Reports::Battles)) {
    const bool hasWon = brief.result == 1;
    const auto title = getLang(hasWon ? "chat_report_won" : "chat_report_lost",
                               nameOf(brief.otherId, brief.otherName));
    // Null as long as the detail is not at hand. The span is then a 'z' one, made from the own
    // role id, the report's id and the title.
    const auto* detail = box.getReportDetailObj(brief.id);
    offers.push_back({.picture = [hasWon] { return look::item(hasWon ? 2 : 6, "crossed-swords"); },
                      .name = title,
                      .text = formatDateTime(double(brief.sendTime)),
                      .markup = detail ? reportSpan(*detail)
                                       : markupSpan('z', {0, the<RoleManager>().getRoleId(),
                                                          brief.id, title, ""}),
                      .details = [&box, id = brief.id] { box.reqGetReportDetailInfo(id); }});
  }
  return offers;
}

Offers equipment(int part) {
  const auto& manager = the<CommanderEquipManager>();
  auto pieces = manager.getBagEquipInfo(CommanderEquipManager::Kind::All, part);
  // The worn piece goes to the front, so it heads its tab, ahead of those in the bag.
  if (const auto* worn = manager.getBodyEquipInfo(part)) pieces.insert(pieces.begin(), *worn);
  Offers offers;
  for (const auto& piece : pieces) {
    // What is worn is looked up when the payload is built, so a change of equipment after the list
    // was made still counts.
    offers.push_back(
        {[piece, part] { return pieceIcon(&piece, part, side); }, pieceName(piece),
         isWorn(piece) ? getLang("commander_10199") : manager.getPartName(part),
         [piece] { return piecePayload(piece, the<CommanderEquipManager>().getWorn()); }});
  }
  return offers;
}

// The list of offers can't answer this, because it also shows units of which the player has none.
bool ownsUnits() { return !the<ArmoryManager>().getWeaponList().empty(); }

// Tabs are numbered from 1 to bodyParts. The search ends at the first part that has a piece, worn
// or in the bag.
bool ownsEquipment() {
  for (int part = 1; part <= bodyParts; ++part)
    if (!equipment(part).empty()) return true;
  return false;
}

}  // namespace

const std::vector<ShareChooser>& shareChoosers() {
  // Built once, at the first call, so references to the choosers stay valid. Only units and
  // equipment need a test of their own: the former list unowned things, the latter are split over
  // tabs.
  static const std::vector<ShareChooser> all{
      {CHAT_SHARE_4, "chat_0004", "chat_report_1047", "chat_0013", 2, units, ownsUnits},
      {CHAT_SHARE_1, "chat_0005", "chat_report_1044", "chat_0010", 1, carriers},
      {CHAT_SHARE_3, "chat_0006", "chat_report_1046", "chat_0012", 5, weaponParts},
      {CHAT_SHARE_2, "chat_0007", "chat_report_1045", "chat_0009", 9, officers},
      {CHAT_SHARE_5, "chat_0008", "chat_report_1048", "chat_0011", 3, reports},
      {CHAT_SHARE_6, "chat_0017", "chat_0017", "chat_0018", 9, equipment, ownsEquipment}};
  return all;
}

}  // namespace kite
