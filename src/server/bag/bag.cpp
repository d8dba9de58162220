/*
 * Moves goods in and out of a player's possession. Giving and taking each test the kinds of goods
 * in turn: contribution, units and resources have their own counters, some bag types have a
 * registered store, and the rest lies in the base bag. Around this, deeds are counted, refunds are
 * remembered so that they are not counted as spent twice, and limited items get an expiry. Using
 * an item takes it from the base bag first and then applies a card or gives its contents.
 */
#include "server/bag/bag.h"

#include "kite/config/armory/armory.h"
#include "kite/config/bag/expiry.h"
#include "kite/core/clashes.h"
#include "kite/message/bag/bag.h"
#include "kite/message/commander/breakthrough.h"
#include "kite/message/service/vip.h"
#include "kite/rule/bag/item.h"
#include "kite/rule/commander/breakthrough.h"
#include "kite/rule/role/role.h"
#include "kite/rule/service/vip.h"
#include "server/answer.h"
#include "server/armory/armory.h"
#include "server/bag/cards.h"
#include "server/bag/parcel.h"
#include "server/deeds.h"
#include "server/equip/equipment.h"
#include "server/officer/officers.h"
#include "server/open_days.h"
#include "server/rows.h"

namespace server {
namespace {

constexpr auto expiry = "itemExpires";

// Built on the first call, so a store can be registered while other globals are still being
// constructed.
std::map<std::int32_t, ItemStore>& stores() {
  static std::map<std::int32_t, ItemStore> all;
  return all;
}

// A count below 1 is refused, as a negative one would add items. No entry stays behind with a
// count of 0.
void takeFrom(Bag::Places& places, std::int32_t pos, std::int64_t count) {
  ItemData& item = required(places, pos);
  if (count < 1 || item.count < count) refuse(Code::TooFew);
  item.count -= count;
  if (item.count == 0) places.erase(pos);
}

// What one of an item holds: everything, or the thing that was chosen.
std::vector<DaoJlibaoCfg::Entry> contents(const Player& p, const DaoJbiaoCfg& item,
                                          std::int32_t choice) {
  const auto& package = requiredRow<DaoJlibaoCfg>(item.id);
  const auto gated = boxChoices(item, levelOf(p.role), openDays(p.world)).choices;
  // Without choices that depend on level or open days, and unless it is a choice box, the item
  // gives all it holds.
  if (gated.empty() && item.itemType != ITEM_TYPE_CHOICE_BOX) return package.item_list;
  // Choices count from 1, so choice 2 is index 1. A choice of 0 wraps round to the largest index,
  // which no list reaches.
  const auto& chosen = required(package.item_list, std::size_t(choice) - 1);
  // The same index is used for both lists, so the gated choices have to be in the order of the
  // package.
  if (!gated.empty() && !required(gated, std::size_t(choice) - 1).open) refuse(Code::LevelTooLow);
  if (chosen.vip > earnedVipLevel(p.role.vipExp)) refuse(Code::VipNotEarned);
  return {chosen};
}

// The player's older ones of that kind keep as long as the new ones.
void limitTime(Player& p, std::int32_t itemId) {
  const auto* limit = config<DaoJuXianShiCfg>().find(itemId);
  if (!limit) return;
  // Every entry of the item gets the new deadline, not just what was added. With a limit of 3600
  // seconds at time 1000, all of them expire at 4600.
  for (auto& [pos, item] : p.get<Bag>().base)
    if (item.itemId == itemId) item.exp = std::int64_t(p.world.now) + limit->seconds;
  p.later(double(limit->seconds), expiry, itemId);
}

// What has come back and was not spent again, by item.
struct Returned {
  // Holds only what is left: noteReturned() adds positive counts alone, and noteSpent() erases an
  // item that reaches 0.
  std::map<std::int32_t, std::int64_t> counts;
};

// Uses up what came back before it counts anything as spent. With 30 returned, a price of 50
// counts as 20 and clears the entry, while a price of 10 counts as 0 and leaves 20 for the next
// one.
void noteSpent(Player& p, std::int32_t itemId, std::int64_t count) {
  if (const auto& all = p.read<Returned>().counts; count > 0 && all.contains(itemId)) {
    auto& counts = p.get<Returned>().counts;
    const auto again = std::min(counts[itemId], count);
    if ((counts[itemId] -= again) == 0) counts.erase(itemId);
    count -= again;
  }
  did(p, Deed::Spent, count, itemId);
}

}  // namespace

// Compares by place, not by item. A place whose item was replaced is sent once, with its new
// content, and unchanged places are not sent.
std::vector<ItemData> changes(const Bag::Places& before, const Bag::Places& now) {
  std::vector<ItemData> list;
  for (const auto& [pos, item] : before) {
    if (now.contains(pos)) continue;
    list.push_back(item);
    list.back().count = 0;
  }
  for (const auto& [pos, item] : now) {
    const auto was = before.find(pos);
    if (was == before.end() || !sameFields(was->second, item)) list.push_back(item);
  }
  return list;
}

std::vector<ItemData> listOf(const Bag::Places& places) {
  std::vector<ItemData> list;
  for (const auto& [pos, item] : places) list.push_back(item);
  return list;
}

void itemStore(std::int32_t bagType, ItemStore store, std::source_location where) {
  // The name is claimed first, because the assignment below would silently replace an earlier
  // store of the same bag type.
  claimName("store of bag " + std::to_string(bagType), placeText(where));
  stores()[bagType] = store;
}

// Items without a row in the table, or whose bag type has no store, lie in the base bag. The
// result is the live container, so take() changes the store itself.
Bag::Places& placesOf(Player& p, std::int32_t itemId) {
  const auto* item = config<DaoJbiaoCfg>().find(itemId);
  const bool isElsewhere = item && stores().contains(item->bag_type);
  return isElsewhere ? stores().at(item->bag_type).stacks(p, *item) : p.get<Bag>().base;
}

// Looks upwards from `first`: with 1, 2 and 4 taken it gives 3 from 1, and 5 from 5.
std::int32_t freePosition(const Bag::Places& places, std::int32_t first) {
  while (places.contains(first)) ++first;
  return first;
}

// `first` matters only for a new entry. An item already held grows where it lies, even at a
// position before `first`.
void addToStack(Bag::Places& places, std::int32_t itemId, std::int64_t count, std::int32_t first) {
  const auto held =
      std::ranges::find(places, itemId, [](auto& place) { return place.second.itemId; });
  if (held != places.end()) {
    held->second.count += count;
  } else {
    const auto pos = freePosition(places, first);
    // The position is both the key and a field of the item, and the two must agree, since the
    // lists sent to the player carry only the items.
    places[pos] = {.pos = pos, .itemId = itemId, .count = count};
  }
}

void giveAll(Player& p, const std::vector<ItemCount>& items) {
  for (const auto& [id, count] : items) give(p, id, count);
}

// The first kind that fits gets the goods, and the base bag is what remains. Neither deeds nor an
// open parcel are considered here, which is what lets giveBack() use it without recording a gain.
static void add(Player& p, std::int32_t itemId, std::int64_t count) {
  if (itemId == GameDef::ITEM_EXPERIENCE) return gainExperience(p.role, count);
  if (const auto* resource = resourceItem(itemId)) {
    p.role.*resource->attribute += count;
    return;
  }
  if (itemId == GameDef::ITEM_JUNTUAN_GONGXIAN) {
    p.get<Contribution>().points += count;
    return;
  }
  if (config<WuQiCfg>().find(itemId)) {  // units go to the stock
    p.get<Armory>().stock[itemId] += count;
    return;
  }
  if (config<EquipTableCfg>().find(itemId)) return giveEquipment(p, itemId, count);
  if (giveStaff(p, itemId, count)) return;
  const auto* item = config<DaoJbiaoCfg>().find(itemId);
  if (item && stores().contains(item->bag_type))
    return stores().at(item->bag_type).give(p, *item, count);
  addToStack(p.get<Bag>().base, itemId, count);
  // Comes after the stacking, so that a newly made entry gets its deadline too.
  limitTime(p, itemId);
}

void give(Player& p, std::int32_t itemId, std::int64_t count) {
  // An open parcel collects the goods instead, so nothing is added or counted as gained at this
  // point.
  if (auto* parcel = Parcel::openFor(p)) return parcel->add(itemId, count);
  did(p, Deed::Gained, count, itemId);
  add(p, itemId, count);
}

void noteReturned(Player& p, std::int32_t itemId, std::int64_t count) {
  if (count > 0) p.get<Returned>().counts[itemId] += count;
}

// Goes past give(), so a refund reaches the player even while a parcel is open and is not counted
// as gained.
void giveBack(Player& p, const std::vector<ItemCount>& items) {
  for (const auto& [id, count] : items) {
    add(p, id, count);
    noteReturned(p, id, count);
  }
}

void giveContents(Player& p, std::int32_t itemId) {
  if (const auto* package = config<DaoJlibaoCfg>().find(itemId))
    for (const auto& entry : package->item_list) give(p, entry.id, entry.count);
}

// Tests the same kinds as add(), so a price is paid from where the goods were put. It is refused
// while a parcel is open.
void take(Player& p, std::int32_t itemId, std::int64_t count) {
  if (Parcel::openFor(p)) refuse(Code::Impossible);
  noteSpent(p, itemId, count);
  if (itemId == GameDef::ITEM_JUNTUAN_GONGXIAN) {
    if (count < 0 || (p.get<Contribution>().points -= count) < 0) refuse(Code::NoContribution);
    return;
  }
  if (config<WuQiCfg>().find(itemId)) {
    auto& units = p.get<Armory>().stock[itemId];
    // A negative count has to be refused here, because subtracting it would add units.
    if (count < 0 || units < count) refuse(Code::TooFew);
    units -= count;
    return;
  }
  if (const auto* resource = resourceItem(itemId)) {
    auto& held = p.role.*resource->attribute;
    if (count < 0 || held < count) refuse(resource->shortage);
    held -= count;
    return;
  }
  auto& places = placesOf(p, itemId);
  // One entry has to cover the whole price, counts are not summed over several. This fits
  // addToStack(), which keeps an item in one entry. Unlike resources and units, a price of 0 is
  // refused here, by takeFrom().
  const auto place = std::find_if(places.begin(), places.end(),
                                  [&](auto& held) { return held.second.itemId == itemId; });
  if (place == places.end()) refuse(Code::TooFew);
  takeFrom(places, place->first, count);
}

const Feature bag([] {
  // Older saved games keep corps contribution under the id that is now experience.
  atLogin([](Player& p, auto&) {
    const auto isOld = [](auto& place) { return place.second.itemId == GameDef::ITEM_EXPERIENCE; };
    if (std::ranges::none_of(p.read<Bag>().base, isOld)) return;
    auto& places = p.get<Bag>().base;
    // The entry is lifted out before its count is given, so the next login finds nothing left to
    // convert.
    const auto old = places.extract(std::ranges::find_if(places, isOld));
    give(p, GameDef::ITEM_JUNTUAN_GONGXIAN, old.mapped().count);
  });
  atLogin([](Player& p, auto& record) { record.donate = p.read<Contribution>().points; });
  due(expiry, [](Player& p, std::int64_t itemId) {
    std::erase_if(p.get<Bag>().base, [&](auto& place) { return place.second.itemId == itemId; });
  });
  answer<BagInfoReq>([](Player& p, auto&) {
    const auto& bag = p.read<Bag>();
    return BagInfoRsp{listOf(bag.base), listOf(bag.equip), listOf(bag.part), bag.equipCap};
  });
  changed<Contribution>(
      [](Player& p, const auto&) { p.push(DonateChangeNotify{p.read<Contribution>().points}); });
  changed<Bag>([](Player& p, const Bag& before) {
    const auto& bag = p.read<Bag>();
    p.push(BagChangeNotify{changes(before.base, bag.base), changes(before.equip, bag.equip),
                           changes(before.part, bag.part)});
  });
  answer<BagUseItemReq>([](Player& p, auto& m) {
    auto& places = p.get<Bag>().base;
    // A copy, because takeFrom() may erase the entry while the id is still needed afterwards.
    const auto itemId = required(places, m.pos).itemId;
    const auto* item = config<DaoJbiaoCfg>().find(itemId);
    if (!item || (item->use != 1 && !hasOwnUse(itemId))) refuse(Code::Impossible);
    if (levelOf(p.role) < item->lv) refuse(Code::LevelTooLow);
    // May be lower than what was asked for. Only this many are taken, and the rest stays in the
    // bag.
    const auto count = usefulCount(p.role, itemId, m.count);
    if (m.count > 0 && count == 0) refuse(Code::ExperienceFull);
    takeFrom(places, m.pos, count);
    did(p, Deed::ItemUsed, count, itemId);
    // Whatever is no card is opened as a package, with m.index as the choice. An entry of 5 from 3
    // opened items gives 15.
    if (!useCard(p, *item, count))
      for (const auto& entry : contents(p, *item, m.index)) give(p, entry.id, entry.count * count);
    return BagUseItemRsp{itemId, 1};
  });

  // addItem ITEM COUNT, delItem ITEM COUNT
  command("addItem", [](Player& p, auto& words) { give(p, words.number(0), words.number(1, 1)); });
  command("delItem", [](Player& p, auto& words) { take(p, words.number(0), words.number(1)); });
});

}  // namespace server
