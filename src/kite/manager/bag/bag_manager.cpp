/*
 * Keeps the player's three bags, for base items, equipment and parts, in line with the server, and
 * tells the rest of the program what an item is and how many are owned. Full lists are merged in;
 * a change is applied place by place, with the amounts counted before and after it so that growth
 * can be noted. Views filter and sort the bags by the items' config rows. The order inside an
 * update matters, since the marks for new items and the check for changed parts compare with what
 * a place held before.
 */
#include "kite/manager/bag/bag_manager.h"

#include "kite/config/equip/commander_equip.h"
#include "kite/event/bag/bag.h"
#include "kite/event/service/helper.h"
#include "kite/kit/colors.h"
#include "kite/kit/edition.h"
#include "kite/kit/screen/gain.h"
#include "kite/kit/screen/module_manager.h"
#include "kite/kit/text/lang.h"
#include "kite/manager/role/role_manager.h"
#include "kite/rule/bag/item.h"
#include "sdk/sdk_manager.h"

namespace kite {
namespace {

// An item without a row belongs to no tab and comes last.
const DaoJbiaoCfg& rowOf(const ItemData& item) {
  // Static because a reference to it is returned. The sorting of the base bag looks at stick
  // first, so the huge value puts such items behind the others.
  static const DaoJbiaoCfg none{.stick = 1 << 30};
  const auto* row = BagManager::getItemConfig(item.itemId);
  return row ? *row : none;
}

template <class Where>
std::int64_t sum(const KeyedList<ItemData>& bag, Where where) {
  // Adds up counts, not places: an item with 3 in one place and 5 in another gives 8.
  std::int64_t count = 0;
  for (const auto& item : bag.rows()) count += where(item) ? item.count : 0;
  return count;
}

// What the bags hold of the items that a change names: they can have thousands of places.
Possessions heldOf(const BagChangeNotify& change,
                   std::initializer_list<const KeyedList<ItemData>*> bags) {
  Possessions held;
  // Starting each named item at 0 gives it an entry even if the bags hold none, so that the counts
  // before and after a change cover the same items. An item that just moves to another place has
  // the same total both times.
  for (const auto* named : {&change.baseBagList, &change.equipBagList, &change.partBagList})
    for (const auto& item : *named) held[item.itemId] = 0;
  for (const auto* bag : bags)
    for (const auto& item : bag->rows())
      if (const auto found = held.find(item.itemId); found != held.end())
        found->second += item.count;
  return held;
}

// The position of a formation that owns a hole; 0 for loose crystals.
int holeOwner(const ItemData& part) {
  // A hole's place is 1000 plus ten times the position plus the hole, which starts at 1. So 1023
  // belongs to position 2, while 1020 has no hole, 1075 would be position 7 and 5 gives a negative
  // position: these three yield 0.
  const int position = (part.pos - 1000) / 10;
  return part.pos % 10 != 0 && position >= 1 && position <= 6 ? position : 0;
}

}  // namespace

void BagManager::registerAll() {
  on<BagInfoRsp>(merge(_session->base, &BagInfoRsp::baseBagList),
                 merge(_session->equip, &BagInfoRsp::equipBagList),
                 merge(_session->parts, &BagInfoRsp::partBagList),
                 set(_session->equipCap, &BagInfoRsp::equipCap),
                 [this](auto& info) { reportUnknown(info.baseBagList); });
  on<BagChangeNotify>([this](auto& change) {
    const auto held = [&] {
      return heldOf(change, {&_session->base, &_session->equip, &_session->parts});
    };
    // Has to be counted before the update, because afterwards the bags hold only the new amounts.
    const auto before = held();
    updateBagDatasInfo(change);
    noteGrowth(before, held());
  });
  // Both kinds get the same two functions, since thing and amountOf tell items and resources apart
  // by their id.
  for (const auto kind : {NeedKind::Item, NeedKind::Resource}) {
    the<Things>().answer(kind, [this](std::int32_t itemId) { return thing(itemId); });
    the<Things>().count(kind, [this](std::int32_t itemId) { return amountOf(itemId); });
  }
  registerUse();
}

void BagManager::updateBagDatasInfo(BagChangeNotify& change) {
  // Must run before the change is applied, because mark compares the new count with the one still
  // held.
  for (const auto& item : change.baseBagList) mark(item);
  reportUnknown(change.baseBagList);
  for (const auto& gone : _session->base.apply(change.baseBagList))
    dispatchEvent(EventName::BAG_REMOVE_BAGCELL{gone.pos});
  _session->parts.apply(change.partBagList);
  if (change.equipBagList.empty()) return;

  // A place counts as changed if the new item or the one held there before is a part, so that a
  // part that is taken away or replaced is noticed too. That needs the old contents, hence the
  // loop before apply.
  const auto isPart = [](const ItemData& item) { return rowOf(item).type == int(EquipTab::Parts); };
  bool partsChanged = false;
  for (const auto& item : change.equipBagList) {
    const auto* held = getEquipDataByPos(item.pos);
    partsChanged |= isPart(item) || (held && isPart(*held));
  }
  _session->equip.apply(change.equipBagList);
  // Both events go out after the equipment is applied, so that listeners read the new contents.
  if (partsChanged) dispatchEvent(EventName::EQUIP_REFREH_EQUIPED{});
  dispatchEvent(EventName::EQUIP_BAG_UPDATE{});
}

// A place that grows shows as new; one that then shrinks is only counted.
void BagManager::mark(const ItemData& change) {
  // A place going from 2 to 5 is marked true, and from 5 to 4 it turns false but stays in the map.
  // One that shrinks without having a mark gets none, and one that runs empty loses its mark.
  auto& marks = _session->marks;
  const auto* held = _session->base.find(change.pos);
  if (change.count <= 0) {
    marks.erase(change.pos);
  } else if (!held || change.count > held->count) {
    marks[change.pos] = true;
  } else if (marks.contains(change.pos)) {
    marks[change.pos] = false;
  }
}

void BagManager::reportUnknown(const Items& items) {
  // The insert succeeds only the first time, so an unknown item is reported once, however many
  // places or changes name it.
  for (const auto& item : items)
    if (!getItemConfig(item.itemId) && _session->unknown.insert(item.itemId).second)
      the<sdk::SDKManager>().sendTraceErrMsg("Unknown item " + std::to_string(item.itemId));
}

bool BagManager::isNewItem(std::int32_t pos) const {
  const auto mark = _session->marks.find(pos);
  // A mark alone is not enough: false stands for a place that has shrunk since it grew.
  return mark != _session->marks.end() && mark->second;
}

const DaoJbiaoCfg* BagManager::getItemConfig(std::int32_t itemId) {
  return config<DaoJbiaoCfg>().find(itemId);
}

const DaoJlibaoCfg* BagManager::getItemPackage(std::int32_t itemId) {
  return config<DaoJlibaoCfg>().find(itemId);
}

const ShengChanJiaSuCfg* BagManager::getSpeedUpItemCfg(std::int32_t itemId) {
  return config<ShengChanJiaSuCfg>().find(itemId);
}

std::string BagManager::getItemName(std::int32_t itemId, NeedColor needColor) {
  const auto* row = getItemConfig(itemId);
  // An unknown item has an empty name.
  if (!row) return {};
  std::string name = getLang(row->name);
  // The postfix follows in brackets: a name A with the postfix B gives A[B], or A [B] where
  // isFanti(2) holds.
  if (!row->postfix.empty()) name += (isFanti(2) ? " [" : "[") + getLang(row->postfix) + "]";
  return needColor == NeedColor::Yes ? getQualityRGB(row->color) + name : name;
}

Thing BagManager::thing(std::int32_t itemId) const {
  const auto* row = getItemConfig(itemId);
  if (!row) return the<Things>().find(NeedKind::Weapon, itemId);  // units can be won as well
  Thing thing{.name = getItemName(itemId, NeedColor::No),
              .text = getLang(row->descStr),
              .icon = row->icon,
              .quality = row->color,
              .color = resourceColor(itemId),
              .glows = row->effect > 0};
  // A box tells what is inside.
  const auto* package = getItemPackage(itemId);
  // A package with a single entry gets no list of contents, nor does one whose itemType is neither
  // 0 nor a choice box.
  if (package && package->item_list.size() > 1 &&
      (row->itemType == 0 || row->itemType == ITEM_TYPE_CHOICE_BOX)) {
    // Takes the id by value, because the function is called after this method has returned.
    thing.showDetails = [itemId](std::int64_t) {
      closeModule<ShowItemListMod>();  // it may lie in another one
      open(ShowItemListMod{itemId});
    };
  }
  return thing;
}

BagManager::Items BagManager::getBaseBagItemsBySort(BagTab tab) const {
  // Tab values run one ahead of the types in the config: the tab with value 3 shows type 2. For
  // BagTab::All the type is not looked at, so items without a row show up there as well.
  const int type = int(tab) - 1;
  return _session->base.view(
      [=](auto& item) { return tab == BagTab::All || rowOf(item).type == type; },
      [](auto& item) {
        // The item and its place come last in the key, so that several stacks of one item keep a
        // fixed order.
        const auto& row = rowOf(item);
        return std::tuple(row.stick, row.type, row.rankID, item.itemId, item.pos);
      });
}

const ItemData* BagManager::getItemData(std::int32_t itemId) const {
  // Gives the first place that holds the item. Its count is not the total if the item lies in
  // several places; getBaseItemAmount adds those up. The pointer leads into the bag and should not
  // be kept past the next change.
  const auto& items = _session->base.rows();
  const auto found =
      std::find_if(items.begin(), items.end(), [=](auto& item) { return item.itemId == itemId; });
  return found == items.end() ? nullptr : &*found;
}

std::int64_t BagManager::getBaseItemAmount(std::int32_t itemId) const {
  // Resources and the contribution are not in the bag but belong to the role, so they are looked
  // up there before the places are counted.
  if (const auto* resource = resourceItem(itemId)) return role().*resource->attribute;
  if (itemId == GameDef::ITEM_JUNTUAN_GONGXIAN) return the<RoleManager>().getPersonalContribute();
  return sum(_session->base, [=](auto& item) { return item.itemId == itemId; });
}

// In whichever bag holds it. Units can be won and paid like items.
std::int64_t BagManager::amountOf(std::int32_t itemId) const {
  // A row whose bag_type is not 1 sends the count to the equipment. An id without a row may be a
  // unit: with none in the base bag and 4 units owned the result is 4.
  const auto* row = getItemConfig(itemId);
  if (row && row->bag_type != 1) return getEquipAmount(itemId);
  const auto amount = getBaseItemAmount(itemId);
  return row ? amount : amount + ownedAmount(NeedKind::Weapon, itemId);
}

BagManager::Items BagManager::getMagnetList() const {
  // Magnets are told by having a row in EquipStoneCfg, not by a type of their own.
  return _session->base.view(
      [](auto& item) { return config<EquipStoneCfg>().find(item.itemId) != nullptr; });
}

std::int64_t BagManager::getPirateItemNum() const {
  return sum(_session->base, [](auto& item) { return rowOf(item).itemType == ITEM_TYPE_PIRATE; });
}

bool BagManager::hasEnergyItem() const {
  using namespace GameDef;
  return getItemData(ITEM_ENERGY_1) || getItemData(ITEM_ENERGY_2) || getItemData(ITEM_ENERGY_3);
}

std::vector<std::int32_t> BagManager::getItemSpeedUpList(std::int32_t type) {
  // Ids in the order of the speed-up table, without their amounts; those that the player has run
  // out of are left out.
  std::vector<std::int32_t> owned;
  for (const auto* row : _speedUps[type])
    if (getBaseItemAmount(row->id) > 0) owned.push_back(row->id);
  return owned;
}

std::vector<std::int32_t> BagManager::getSpeedUpItemList(std::int32_t type) {
  constexpr std::int32_t anyTimer = 1;
  // The speed-ups that fit any timer come first, followed by those for the given type.
  auto owned = getItemSpeedUpList(anyTimer);
  const auto fitting = getItemSpeedUpList(type);
  owned.insert(owned.end(), fitting.begin(), fitting.end());
  return owned;
}

BagManager::Items BagManager::getEquipBagData(EquipTab tab) const {
  // The colour is negated to put the highest quality first: 5 becomes -5 and sorts before -3.
  return _session->equip.view(
      [=](auto& item) { return rowOf(item).type == int(tab); },
      [](auto& item) { return std::tuple(-rowOf(item).color, item.itemId, item.pos); });
}

BagManager::Items BagManager::getEquipBagArr(EquipTab tab) const {
  auto items = getEquipBagData(tab);
  // On the parts tab places up to 1000 are left out: 1000 goes, 1001 stays. Other tabs are
  // returned as getEquipBagData gives them.
  if (tab == EquipTab::Parts) std::erase_if(items, [](auto& item) { return item.pos <= 1000; });
  return items;
}

std::int64_t BagManager::getEquipAmount(std::int32_t itemId) const {
  return sum(_session->equip, [=](auto& item) { return item.itemId == itemId; });
}

BagManager::Items BagManager::getZWBagDataByZWPos(int position) const {
  // Position 0 has to be refused, because holeOwner gives 0 for loose crystals and they would all
  // match.
  return _session->parts.view(
      [=](auto& part) { return position != 0 && holeOwner(part) == position; }, &ItemData::pos);
}

BagManager::Items BagManager::getZWBagAllData() const {
  // Sorting by place puts the positions in order and the holes in order within each.
  return _session->parts.view([](auto& part) { return holeOwner(part) != 0; }, &ItemData::pos);
}

BagManager::Items BagManager::getYuanJingBagData() const {
  // The exact rest of getZWBagAllData: a part is in one of the two lists and not in both.
  return _session->parts.view([](auto& part) { return holeOwner(part) == 0; }, &ItemData::pos);
}

const ManagerRow<BagManager> bagManagerRow{Hears::Early};

}  // namespace kite
