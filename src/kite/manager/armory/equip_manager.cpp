/*
 * Turns server answers about weapon parts into tips, gains and session values, and works out which
 * loose parts would improve a slot. The parts are read from BagManager each time; only the hints,
 * capacity, proficiency and last automatic recast settings are kept here. checkBetterEquip
 * rebuilds the hints whenever the bag arrives or the worn parts are refreshed, and the query
 * methods read its result, so between those moments they answer from the last check.
 */
#include "kite/manager/armory/equip_manager.h"

#include "kite/event/bag/bag.h"
#include "kite/event/event_name.h"
#include "kite/kit/screen/gain.h"
#include "kite/kit/unit_properties.h"
#include "kite/manager/bag/bag_manager.h"
#include "kite/rule/item_sum.h"

namespace kite {

void EquipManager::registerAll() {
  // The capacity is set first, then the hints are rebuilt from the bag.
  on<BagInfoRsp>(set(_session->capacity, &BagInfoRsp::equipCap), [this] { checkBetterEquip(); });
  on<EventName::EQUIP_REFREH_EQUIPED>([this] { checkBetterEquip(); });
  on<BagAddEquipCapRsp>(
      ifOk(&BagAddEquipCapRsp::result, set(_session->capacity, &BagAddEquipCapRsp::equipCap)));
  on<EquipRecastEgInfoNotify>(set(_session->proficiency, &EquipRecastEgInfoNotify::score));
  on<EquipStrengthRsp>([](auto& answer) {
    showTip(answer.result == 1 ? "part_strengthened" : "part_strengthen_failed");
  });
  on<EquipDiyRsp>(tip("part_modified"));
  on<EquipAdvanceRsp>(tip("part_advanced"));
  on<EquipAttrShiftRsp>(tip("part_shifted"));
  on<EquipComposeRsp>([](auto& answer) { showGain(fromRewardList(answer.rewardList)); });
  on<EquipDecomposeRsp>([](auto& answer) { showGain(fromRewardList(answer.rewardList)); });
  // The lookup goes to the bag by position at the time of the sum, so no copy of the worn parts
  // has to be kept up to date.
  the<UnitProperties>().add([](PropertySum& sum) {
    addWornParts(sum, [](std::int32_t pos) { return the<BagManager>().getEquipDataByPos(pos); });
  });
}

// Finds the best part for each pair of kind and slot among worn and loose parts alike, then
// records only those that are not worn. If a worn part and a stronger loose one share a slot, the
// loose one's position is recorded; once it is worn, the next check leaves that slot out.
void EquipManager::checkBetterEquip() {
  std::map<std::pair<std::int32_t, std::int32_t>, ItemData> best;
  for (const auto& part : the<BagManager>().getEquipBagData(EquipTab::Parts)) {
    const auto* row = config<PeiJianCfg>().find(part.itemId);
    if (!row) continue;
    // The first part of a slot is inserted and then compared with itself, which changes nothing;
    // later ones replace it only if they are better, so the earlier of two equals stays.
    auto& held = best.try_emplace({row->postfix, row->type_1}, part).first->second;
    if (isBetterPart(part, held)) held = part;
  }
  // Slots whose best part has since been worn must lose their hint, so the map is rebuilt from
  // nothing.
  _session->better.clear();
  for (const auto& [slot, part] : best)
    if (!isPartWorn(part)) _session->better[slot] = part.pos;
  dispatchEvent(EventName::EQUIP_MAIN_ICON_NUM_CHANGE{});
  dispatchEvent(EventName::TAB_MODULE_SET_UNREAD{typeName<EquipMod>(), 1, getBetterNum()});
}

bool EquipManager::isBetter(const ItemData& part) const {
  // Only the position is compared, so the part has to come from the bag as it was at the last
  // check.
  return std::ranges::any_of(_session->better, [&](auto& slot) { return slot.second == part.pos; });
}

int EquipManager::getBetterEquips(std::int32_t kind) const {
  return int(std::ranges::count_if(_session->better,
                                   [=](auto& slot) { return slot.first.first == kind; }));
}

const ItemData* EquipManager::find(PartRef part) {
  const auto* entry = the<BagManager>().getEquipDataByPos(part.pos);
  // The item id is compared because a position can be filled by another item after the reference
  // was made.
  return entry && entry->itemId == part.itemId ? entry : nullptr;
}

std::string EquipManager::getEquipName(const ItemData& entry) {
  const auto* item = BagManager::getItemConfig(entry.itemId);
  // Items that are not parts get their plain name, without modification or level.
  if (!item || item->type != int(EquipTab::Parts))
    return BagManager::getItemName(entry.itemId, NeedColor::No);
  // A diy of 2 adds \" +2\" after the name, and 0 adds nothing.
  const auto modified = entry.diy > 0 ? " +" + std::to_string(entry.diy) : "";
  return getLang(item->name) + modified + " " + getLang("codeWord_132", entry.level);
}

std::vector<std::string> EquipManager::getEquipPropertyStr(const ItemData& part) {
  static const std::map<std::int32_t, const char*> names = {
      {136, "property_gongji"}, {135, "property_hp"},      {71, "property_chuanci"},
      {72, "property_fanghu"},  {299, "property_atomAtk"}, {300, "property_atomDef"}};
  std::vector<std::string> pieces;
  // at() throws for an unknown id, so a new property in partValues needs an entry in the map
  // above.
  for (const auto& [property, value] : partValues(part))
    pieces.push_back(getLang(names.at(property)) + " +" + propertyText(property, value));
  return pieces;
}

std::vector<ItemData> EquipManager::getEquipsByType(std::int32_t slot, std::int32_t kind) {
  auto parts = the<BagManager>().getEquipBagData(EquipTab::Parts);
  std::erase_if(parts, [=](const ItemData& part) {
    const auto* row = config<PeiJianCfg>().find(part.itemId);
    // type_1 is the slot and postfix the kind, the same pair that keys the hints, there in the
    // order kind, slot.
    return !row || row->type_1 != slot || row->postfix != kind;
  });
  std::ranges::sort(parts, isBetterPart);
  return parts;
}

void EquipManager::reqStrengthEquip(std::int32_t pos, std::int32_t costNum) {
  requestOnce<EquipStrengthRsp>(EquipStrengthReq{pos, costNum});
}
void EquipManager::reqDiyEquip(std::int32_t pos, Blueprint blueprint) {
  requestOnce<EquipDiyRsp>(EquipDiyReq{pos, std::int32_t(blueprint)});
}
void EquipManager::reqAdvanceEquip(std::int32_t pos) {
  requestOnce<EquipAdvanceRsp>(EquipAdvanceReq{pos});
}
void EquipManager::reqComposeEquip(const EquipComposeReq& compose) {
  requestOnce<EquipComposeRsp>(compose);
}
void EquipManager::reqDecomposeEquip(const EquipDecomposeReq& decompose) {
  requestOnce<EquipDecomposeRsp>(decompose);
}
void EquipManager::reqWearEquip(std::int32_t pos) {
  requestOnce<EquipWearRsp>(EquipWearReq{pos}, pos);
}
void EquipManager::reqExpandEquipBag() { requestOnce<BagAddEquipCapRsp>(BagAddEquipCapReq{}); }
void EquipManager::reqEquipAttrShiftReq(Positions list) {
  requestOnce<EquipAttrShiftRsp>(EquipAttrShiftReq{std::move(list)});
}
void EquipManager::reqEquipRecastReq(std::int32_t pos, RecastType type) {
  requestOnce<EquipRecastRsp>(EquipRecastReq{pos, type});
}
void EquipManager::reqEquipRecastSaveReq(std::int32_t pos) {
  requestOnce<EquipRecastSaveRsp>(EquipRecastSaveReq{pos});
}
void EquipManager::reqEquipRecastAutoStartReq(const EquipRecastAutoStartReq& settings) {
  // Stored before sending, so getAutoRecastInfo gives these settings without waiting for an
  // answer.
  _session->autoRecast = settings;
  requestOnce<EquipRecastAutoRsp>(settings);
}

const ManagerRow<EquipManager> equipManagerRow;

}  // namespace kite
