/*
 * Keeps single energy cards, which are levelled, fostered and mounted in the slots of units, and
 * the stacks of pieces and materials beside them. A card is mounted while its `weaponId` is not 0;
 * it stays in the same map, so mounting changes only its two slot fields. The request handlers
 * just change EnergyCards, and the change hook at the end tells the client what differs.
 */
#include "server/armory/energy_cards.h"

#include "kite/message/armory/energy_card.h"
#include "kite/message/build/build.h"
#include "kite/message/build/research.h"
#include "kite/rule/armory/energy_card.h"
#include "kite/rule/bag/item.h"
#include "kite/rule/common.h"
#include "kite/rule/item_sum.h"
#include "server/answer.h"
#include "server/armory/fragments.h"
#include "server/armory/unit_bonus.h"
#include "server/build/base.h"
#include "server/deeds.h"
#include "server/pay.h"
#include "server/rows.h"

namespace server {
namespace {

// Items in the fragment table belong to `pieces`, and whatever else comes here to `materials`.
Bag::Places& stacksOf(Player& p, const DaoJbiaoCfg& item) {
  auto& own = p.get<EnergyCards>();
  return config<xikasuipianCfg>().find(item.id) ? own.pieces : own.materials;
}

// A card gets an entry and a fresh position of its own, as it carries its own level and slot.
// Other items are stacked, with the item id as their position.
void giveCardItem(Player& p, const DaoJbiaoCfg& item, std::int64_t count) {
  if (!config<xikaCfg>().find(item.id))
    return addToStack(stacksOf(p, item), item.id, count, item.id);
  auto& own = p.get<EnergyCards>();
  for (; count > 0; --count) {
    const auto pos = ++own.last;
    own.cards[pos] = {.pos = pos, .itemId = item.id, .count = 1};
  }
}

// The cards as the client keeps them: stored ones by position, mounted ones and open slots by slot.
Bag::Places recordsOf(const EnergyCards& own) {
  // A slot key is the unit id times ten plus the slot: 110100013 is slot 3 of unit 11010001. The
  // open slots go in first, so that a mounted card replaces the empty record of its slot.
  Bag::Places records;
  for (const auto key : own.open)
    records[key] = {.count = 1, .extList1 = {1}, .weaponId = key / 10, .slot = key % 10};
  for (const auto& [pos, card] : own.cards)
    records[card.weaponId != 0 ? slotKey(card.weaponId, card.slot) : pos] = card;
  return records;
}

// The unit's row, if the player may change the cards in that slot.
const xikawuqiCfg& unitWithSlot(Player& p, std::int32_t unit, std::int32_t slot) {
  const auto& row = requiredRow<xikawuqiCfg>(unit);
  if (slot < 1 || slot > cardSlots) refuse(Code::Impossible);
  if (buildingLevel(p, GameDef::BUILDING_XIKA) == 0 || buildingLevel(p, row.type_2) < row.lv_2)
    refuse(Code::NotAllowed);
  return row;
}

// A card already in the slot is released to the store, not lost. If the new card was mounted
// elsewhere, overwriting its two fields empties the old slot. The checks come before the first
// change.
void mount(Player& p, ItemData& card, std::int32_t unit, std::int32_t slot) {
  auto& own = p.get<EnergyCards>();
  const auto& row = requiredRow<xikaCfg>(card.itemId);
  const auto kind = unitWithSlot(p, unit, slot).type;
  const bool isOpen =
      !slotNeedsUnlock(slot) || std::ranges::count(own.open, slotKey(unit, slot)) > 0;
  if (!isOpen || row.type != cardKindOfSlot(slot) || !fitsKind(row, kind)) refuse(Code::Impossible);
  for (auto& [pos, other] : own.cards)
    if (other.weaponId == unit && other.slot == slot) other.weaponId = other.slot = 0;
  card.weaponId = unit, card.slot = slot;
  did(p, Deed::CardMounted);
}

SlotDeblockRsp openSlot(Player& p, const SlotDeblockReq& m) {
  unitWithSlot(p, m.wpId, m.pos);
  auto& open = p.get<EnergyCards>().open;
  // A slot that is already open is refused before the charge, so it is not paid for twice.
  if (!slotNeedsUnlock(m.pos) || std::ranges::count(open, slotKey(m.wpId, m.pos)) > 0)
    refuse(Code::Impossible);
  take(p, GameDef::ITEM_GOLD, commonCfg("xika_slot_cost"));
  open.push_back(slotKey(m.wpId, m.pos));
  return {1, m.wpId, m.pos};
}

EneCardOnOffRsp mountOrRemove(Player& p, const EneCardOnOffReq& m) {
  ItemData& card = required(p.get<EnergyCards>().cards, m.pos);
  if (m.opType == MountCard) {
    mount(p, card, m.weaponId, m.slot);
  } else {
    if (m.opType != RemoveCard || card.weaponId == 0) refuse(Code::Impossible);
    card.weaponId = card.slot = 0;
  }
  return {m.opType};
}

// At its level limit, a card with `diy` 1 of a highest 3 is told to foster first, and one with 3
// that it can rise no further. The price is worked out from the level before the raise.
EneCardLevelRsp upgradeCard(Player& p, const EneCardLevelReq& m) {
  ItemData& card = required(p.get<EnergyCards>().cards, m.pos);
  if (card.level >= cardLevelLimit(card))
    refuse(card.diy < highestFosterLevel(card.itemId) ? Code::CardNeedsFostering
                                                      : Code::AtHighestLevel);
  pay(p, cardLevelCost(card));
  ++card.level;
  did(p, Deed::CardUpgraded);
  return {1};
}

// Needs a card at its level limit, so levelling and fostering take turns, and uses up a second
// card. `used` is a copy, so it outlasts the erasing of its entry.
EneCardFosterRsp fosterCard(Player& p, const EneCardFosterReq& m) {
  auto& cards = p.get<EnergyCards>().cards;
  ItemData& card = required(cards, m.pos);
  const ItemData used = required(cards, required(m.itemList, 0));
  if (card.diy >= highestFosterLevel(card.itemId)) refuse(Code::AtHighestLevel);
  if (card.level < cardLevelLimit(card)) refuse(Code::CardNeedsLevels);
  if (!matchesForFostering(card, used)) refuse(Code::Impossible);
  pay(p, cardFosterCost(card));
  cards.erase(used.pos);
  ++card.diy;
  return {1};
}

// An item outside the fragment table gets a recipe of 0 fragments, which compose() passes over.
// Only a `useType` of 1 lets the common piece fill a gap.
EneComposeRsp composeCards(Player& p, const EneComposeReq& m) {
  const auto recipe = [](std::int32_t piece) {
    const auto* row = config<xikasuipianCfg>().find(piece);
    return row ? FragmentRecipe{row->xika_id, row->num} : FragmentRecipe{};
  };
  const ComposeChoice choice{m.pos, m.batchList, m.useType == 1 ? GameDef::XIKA_COMMON : 0};
  return {asRewardList(compose(p, p.get<EnergyCards>().pieces, choice, recipe))};
}

EneCardDecomposeRsp dismantleCards(Player& p, const EneCardDecomposeReq& m) {
  auto& own = p.get<EnergyCards>();
  // decompose() asks for the yield before it reduces the entry, so a mounted card is refused while
  // still whole.
  const auto yield = [](const ItemData& entry, std::int64_t count) {
    if (entry.weaponId != 0) refuse(Code::Impossible);
    return cardYield(entry, count);
  };
  const auto got = decompose(p, m.eneType == StoredPieces ? own.pieces : own.cards,
                             {m.pos, m.count, m.indexList, m.batchList}, yield);
  return {m.eneType, asRewardList(got)};
}

}  // namespace

// Stored cards have a `weaponId` of 0 and so do not count for a unit.
std::int64_t EnergyCards::of(std::int32_t unit, std::int32_t property) const {
  std::int64_t sum = 0;
  for (const auto& [pos, card] : cards)
    if (card.weaponId == unit) sum += cardValue(card, property);
  return sum;
}

const Feature energyCards([] {
  itemStore(cardBagType, {giveCardItem, stacksOf});
  addsToUnits([](const State& role, auto&, auto& sum) {
    for (const auto& [pos, card] : role.get<EnergyCards>().cards)
      if (card.weaponId == sum.unit()) addCard(sum, card);
  });
  answer<EneCardInfoReq>([](Player& p, auto&) {
    const auto& own = p.read<EnergyCards>();
    return EneCardInfoRsp{listOf(recordsOf(own)), listOf(own.pieces), listOf(own.materials)};
  });
  // Compares the records in the client's form, so a newly mounted card shows as gone from its
  // position and present at its slot key.
  changed<EnergyCards>([](Player& p, const EnergyCards& before) {
    const auto& own = p.read<EnergyCards>();
    p.push(EneCardChangeNotify{changes(recordsOf(before), recordsOf(own)),
                               changes(before.pieces, own.pieces),
                               changes(before.materials, own.materials)});
  });
  answer<SlotDeblockReq>(openSlot);
  answer<EneCardOnOffReq>(mountOrRemove);
  answer<EneCardLevelReq>(upgradeCard);
  answer<EneCardFosterReq>(fosterCard);
  answer<EneComposeReq>(composeCards);
  answer<EneCardDecomposeReq>(dismantleCards);
});

}  // namespace server
