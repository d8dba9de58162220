/*
 * Holds the player's cards, pieces and materials as the server reports them, and answers which
 * cards can be mounted, decomposed, composed or fostered. Info answers replace the three lists and
 * change notices update them; after either, the red icon is worked out again. The card list holds
 * stored cards, mounted cards and rows for slots that are unlocked but empty, so many methods
 * check cardRow before they treat a row as a card. The better-card search builds on the sorted
 * list from getCanMosaicXiKaDatas, whose first entry is the best.
 */
#include "kite/manager/armory/xika_manager.h"

#include "kite/config/role/role.h"
#include "kite/core/find.h"
#include "kite/event/armory/add_ons.h"
#include "kite/event/event_name.h"
#include "kite/kit/screen/gain.h"
#include "kite/kit/unit_properties.h"
#include "kite/manager/bag/bag_manager.h"
#include "kite/manager/build/build_manager.h"
#include "kite/manager/build/repack_manager.h"
#include "kite/message/build/build.h"
#include "kite/rule/item_sum.h"

namespace kite {
namespace {

const xikaCfg* cardRow(const ItemData& card) { return config<xikaCfg>().find(card.itemId); }
const xikasuipianCfg* pieceRow(const ItemData& piece) {
  return config<xikasuipianCfg>().find(piece.itemId);
}
// A weaponId of 0 marks a card that is mounted nowhere. The table lookup keeps out rows that have
// no card.
bool isStored(const ItemData& card) { return card.weaponId == 0 && cardRow(card); }

// Compares quality first, then level, then diy, so quality 4 at level 1 is worth more than quality
// 3 at level 50. The card must have a table row.
auto worthOf(const ItemData& card) {
  return std::tuple(cardRow(card)->pinzhi, card.level, card.diy);
}

bool matchesKinds(const xikaCfg* card, const std::vector<std::int32_t>& kinds) {
  if (!card) return false;
  // A card for all kinds is chosen only through the allKinds entry, although it would fit each
  // single kind.
  if (handbookOf(*card) == allKinds) return contains(kinds, allKinds);
  return std::ranges::any_of(kinds, [&](std::int32_t kind) { return fitsKind(*card, kind); });
}

}  // namespace

void XiKaManager::registerAll() {
  // The unread count is 1 or 0 here, not the number of better cards.
  const auto tellBetter = [this] {
    dispatchEvent(
        EventName::TAB_MODULE_SET_UNREAD{typeName<XiKaOverviewMod>(), 1, int(isShowRedIcon())});
  };
  // A building can open the slots of more units.
  addEvent<BuildUpgrateNotify>(tellBetter, {.priority = NORMAL_LEVEL});
  // tellBetter stands last because it has to search the lists after they were replaced.
  on<EneCardInfoRsp>(replace(_session->cards, &EneCardInfoRsp::eneCardList),
                     replace(_session->pieces, &EneCardInfoRsp::pieceList),
                     replace(_session->materials, &EneCardInfoRsp::materialList), tellBetter);
  const auto gainingIn = [](auto& list, auto rows) { return gaining(apply(list, rows), list); };
  on<EneCardChangeNotify>(gainingIn(_session->cards, &EneCardChangeNotify::eneCardList),
                          gainingIn(_session->pieces, &EneCardChangeNotify::pieceList),
                          gainingIn(_session->materials, &EneCardChangeNotify::materialList),
                          tellBetter);
  on<SlotDeblockRsp>(&XiKaManager::onSlotDeblock);
  on<EneCardOnOffRsp>([](auto& answer) {
    if (answer.opType == MountCard) showTip("xiKa_52");
    if (answer.opType == RemoveCard) showTip("yuanJingFactory_18");
  });
  on<EneCardDecomposeRsp>([](auto& answer) {
    showTip(answer.eneType == StoredPieces ? "xiKa_32" : "xiKa_31");
    showGain(fromRewardList(answer.rewardList));
  });
  on<EneComposeRsp>(tip("yuanJingFactory_26"),
                    [](auto& answer) { showGain(fromRewardList(answer.rewardList)); });
  on<EneCardLevelRsp>(ifOk(&EneCardLevelRsp::result, tip("xiKa_36")));
  on<EneCardFosterRsp>(ifOk(&EneCardFosterRsp::result, tip("xiKa_38")));
  the<Things>().count(NeedKind::Item, [this](std::int32_t id) -> std::optional<std::int64_t> {
    const auto* item = BagManager::getItemConfig(id);
    // An item that does not belong to the card bag gets no amount at all, which differs from
    // owning 0 of it.
    if (!item || item->bag_type != cardBagType) return {};
    const auto* piece = getXiKaSuiPianInfo(id);
    // Mounted cards count too, since the rows are matched by item id alone.
    return (piece ? piece->count : 0) + getMaterialItemCount(id) +
           std::ranges::count(_session->cards.rows(), id, &ItemData::itemId);
  });
  the<UnitProperties>().add([this](PropertySum& sum) {
    for (std::int32_t slot = 1; slot <= cardSlots; ++slot)
      if (const auto* card = getXiKaBodyInfo(sum.unit(), slot)) addCard(sum, *card);
  });
}

// Records an unlocked slot without waiting for a new card list. A slot that already has a row gets
// one more entry in extList1; otherwise a row without an item is merged in, which betterCard then
// takes as an open slot.
void XiKaManager::onSlotDeblock(SlotDeblockRsp& unlocked) {
  if (unlocked.result != 1) return;
  if (auto* held = _session->cards.find(Session::keyOf(unlocked.wpId, unlocked.pos))) {
    held->extList1.push_back(1);
  } else {
    _session->cards.merge({{.pos = unlocked.pos,
                            .count = 1,
                            .extList1 = {1},
                            .weaponId = unlocked.wpId,
                            .slot = unlocked.pos}});
  }
  showTip("xiKa_7");
}

bool XiKaManager::isOpen() {
  const bool isBuilt = the<BuildManager>().isBuilt(GameDef::BUILDING_XIKA);
  // The question has a side effect: if the building is missing, the player is told so.
  if (!isBuilt) the<BuildManager>().showNotOpenTip(GameDef::BUILDING_XIKA);
  return isBuilt;
}

std::string XiKaManager::getWeaponCondition(const xikawuqiCfg& unit) {
  // An empty text means that the unit is open, and callers use it as that test. With lv_2 at 12,
  // level 11 gives the message and level 12 gives nothing.
  if (ownedAmount(NeedKind::Level, unit.type_2) >= unit.lv_2) return {};
  return colorCode(COLOR_6) +
         getLang("xiKa_25", the<BuildManager>().getBuildName(unit.type_2), unit.lv_2);
}

std::string XiKaManager::getXiKaName(std::int32_t itemId) {
  const auto nameOf = [](auto& row) {
    return getLang(row.name) + (row.postfix.empty() ? "" : "[" + getLang(row.postfix) + "]");
  };
  // Cards are looked up before pieces, and an id found in neither table gives an empty name.
  if (const auto* card = config<xikaCfg>().find(itemId)) return nameOf(*card);
  const auto* piece = config<xikasuipianCfg>().find(itemId);
  return piece ? nameOf(*piece) : "";
}

const ItemData* XiKaManager::getXiKaBodyInfo(std::int32_t weaponId, std::int32_t slot) const {
  // The result can be the row of an unlocked but empty slot; null means that there is no row at
  // all.
  return _session->cards.find(Session::keyOf(weaponId, slot));
}

const ItemData* XiKaManager::getCard(std::int32_t pos) const {
  for (const auto& card : _session->cards.rows())
    if (card.pos == pos && cardRow(card)) return &card;
  return nullptr;
}

std::int64_t XiKaManager::getMaterialItemCount(std::int32_t itemId) const {
  const auto* material = _session->materials.find(itemId);
  // The same material can lie in the ordinary bag and in the card material list, so both amounts
  // are added.
  return the<BagManager>().getBaseItemAmount(itemId) + (material ? material->count : 0);
}

bool XiKaManager::getHaveXiKa(std::int32_t weaponId) const {
  // Without the test for 0, the stored cards would count as mounted on a unit with that id.
  return weaponId != 0 &&
         std::ranges::count(_session->cards.rows(), weaponId, &ItemData::weaponId) > 0;
}

std::int64_t XiKaManager::getKezhiAndGuanHuanValue(std::int32_t weaponId,
                                                   std::int32_t property) const {
  std::int64_t sum = 0;
  for (std::int32_t slot = 1; slot <= cardSlots; ++slot)
    if (const auto* card = getXiKaBodyInfo(weaponId, slot)) sum += cardValue(*card, property);
  return sum;
}

std::vector<const xikawuqiCfg*> XiKaManager::getWuQiCfg(std::int32_t troopKind) {
  // This is a copy, so the filter below leaves the shared table list whole.
  auto units = _tables->units[troopKind];
  std::erase_if(units, [this](const xikawuqiCfg* unit) {
    // Units with ziwuqi 1 are listed only once they hold a card row or their repack state is
    // Active.
    return unit->ziwuqi == 1 && !getHaveXiKa(unit->id) &&
           the<RepackManager>().getArmsActiveState(unit->id) != Activation::Active;
  });
  return units;
}

XiKaManager::Cards XiKaManager::getCanMosaicXiKaDatas(std::int32_t cardKind, std::int32_t troopKind,
                                                      Mounted mounted) const {
  return _session->cards.view(
      [&](const ItemData& card) {
        const auto* row = cardRow(card);
        return row && row->type == cardKind && fitsKind(*row, troopKind) &&
               (card.weaponId == 0 || mounted == Mounted::Too);
      },
      [](const ItemData& card) {
        // Mounted cards come first, since false sorts before true; the minus signs put higher
        // quality, level and diy ahead, and paixu settles ties. With Mounted::No the front is
        // therefore the best stored card.
        return std::tuple(card.weaponId == 0, -cardRow(card)->pinzhi, -card.level, -card.diy,
                          cardRow(card)->paixu);
      });
}

XiKaManager::Cards XiKaManager::getStoreXiKaData(CardStore store) const {
  // Any store other than StoredCards is answered from the pieces.
  if (store != StoredCards) {
    return _session->pieces.view(pieceRow, [](const ItemData& piece) {
      return std::pair(-pieceRow(piece)->pinzhi, pieceRow(piece)->paixu);
    });
  }
  return _session->cards.view(isStored, [](const ItemData& card) {
    const auto& row = *cardRow(card);
    // The remainder turns allKinds into 0, so within one quality the cards for all kinds lead.
    return std::tuple(-row.pinzhi, handbookOf(row) % allKinds, -card.level, -card.diy, row.paixu);
  });
}

std::map<std::int32_t, std::vector<const xikaCfg*>> XiKaManager::getTuJianData(std::int32_t kind) {
  // The index is static and shared by later calls. Its order by paixu carries over into each
  // group, because the cards are appended in turn.
  static TableIndex<xikaCfg> handbook{{.group = handbookOf, .order = &xikaCfg::paixu}};
  std::map<std::int32_t, std::vector<const xikaCfg*>> groups;
  for (const auto* card : handbook[kind]) groups[card->tujiantype].push_back(card);
  return groups;
}

XiKaManager::Cards XiKaManager::getDecomposeData(CardStore store,
                                                 const std::vector<std::int32_t>& qualities,
                                                 const std::vector<std::int32_t>& kinds) const {
  // getStoreXiKaData returns only entries with a table row, which is why the rows can be used
  // below without a null check.
  auto chosen = getStoreXiKaData(store);
  std::erase_if(chosen, [&](const ItemData& entry) {
    if (store == StoredCards)
      return !contains(qualities, cardRow(entry)->pinzhi) || !matchesKinds(cardRow(entry), kinds);
    // Common pieces are never offered. The kind of another piece is that of the card it makes, and
    // a piece whose card has no row is left out.
    return entry.itemId == GameDef::XIKA_COMMON || !contains(qualities, pieceRow(entry)->pinzhi) ||
           !matchesKinds(config<xikaCfg>().find(pieceRow(entry)->xika_id), kinds);
  });
  return chosen;
}

std::vector<ItemCount> XiKaManager::getComposeData(
    const std::vector<std::int32_t>& qualities) const {
  std::vector<ItemCount> made;
  for (const auto& piece : getStoreXiKaData(StoredPieces)) {
    const auto& row = *pieceRow(piece);
    // The test of num also guards the division below. With num 10, 25 pieces make 2 cards and the
    // other 5 are not counted.
    if (row.id != GameDef::XIKA_COMMON && row.num != 0 && contains(qualities, row.pinzhi))
      addItems(made, {{row.xika_id, piece.count / row.num}});
  }
  return made;
}

XiKaManager::Cards XiKaManager::getAdvanceData(const ItemData& card) const {
  // Sorted by rising level, so the least developed matching cards come first.
  return _session->cards.view([&](auto& other) { return matchesForFostering(card, other); },
                              &ItemData::level);
}

bool XiKaManager::isShowRedIcon() {
  return std::ranges::any_of(std::array{1, 2, 3, 4},
                             [this](int kind) { return isShowRedIconByWeaponType(kind); });
}

bool XiKaManager::isShowRedIconByWeaponType(std::int32_t troopKind) {
  return std::ranges::any_of(getWuQiCfg(troopKind), [&](const xikawuqiCfg* unit) {
    // A better card alone is not enough; the unit's building condition has to be met as well.
    return getWeaponCondition(*unit).empty() && isBestXiKaByWeaponId(unit->id, troopKind);
  });
}

bool XiKaManager::isBestXiKaByWeaponId(std::int32_t weaponId, std::int32_t troopKind) const {
  for (std::int32_t slot = 1; slot <= cardSlots; ++slot)
    if (isBestXiKaByPos(weaponId, slot, troopKind)) return true;
  return false;
}

// Collects the positions of stored cards that would improve a slot, each card for one slot only.
// Kinds, units and slots are visited in a fixed order, so if one card suits two slots, the earlier
// one gets it and the later one has to do with the next best.
std::set<std::int32_t> XiKaManager::getBetterCards() {
  std::set<std::int32_t> positions;
  for (const std::int32_t kind : {1, 2, 3, 4})
    for (const auto* unit : getWuQiCfg(kind)) {
      if (!getWeaponCondition(*unit).empty()) continue;
      for (std::int32_t slot = 1; slot <= cardSlots; ++slot)
        if (const auto card = betterCard(unit->id, slot, kind, positions))
          positions.insert(card->pos);
    }
  return positions;
}

std::optional<ItemData> XiKaManager::betterCard(std::int32_t weaponId, std::int32_t slot,
                                                std::int32_t troopKind,
                                                const std::set<std::int32_t>& taken) const {
  const auto* held = getXiKaBodyInfo(weaponId, slot);
  // Without a row the slot was never unlocked. Slots that need no unlocking can take a card even
  // so.
  if (!held && slotNeedsUnlock(slot)) return {};
  auto stored = getCanMosaicXiKaDatas(cardKindOfSlot(slot), troopKind, Mounted::No);
  // Cards already promised to other slots are removed before the best is chosen, so the next best
  // moves to the front.
  std::erase_if(stored, [&](auto& card) { return taken.contains(card.pos); });
  if (stored.empty()) return {};
  // Only a strictly better card counts: against a held card of quality 4 and level 10, level 12 is
  // offered, but an equal card is not. In an open slot without a card, any fitting card will do.
  if (held && cardRow(*held) && worthOf(stored.front()) <= worthOf(*held)) return {};
  // Returned as a copy, because `stored` ends with this call.
  return stored.front();
}

void XiKaManager::reqSlotDeblockReq(std::int32_t weaponId, std::int32_t slot) {
  requestOnce<SlotDeblockRsp>(SlotDeblockReq{weaponId, slot});
}
void XiKaManager::reqEneCardOnOffReq(std::int32_t pos, CardOperation operation,
                                     std::int32_t weaponId, std::int32_t slot) {
  // Mounting and removing share this request, told apart by the operation; the answer's opType
  // picks the tip.
  requestOnce<EneCardOnOffRsp>(EneCardOnOffReq{pos, operation, weaponId, slot}, pos);
}
void XiKaManager::reqEneCardDecomposeReq(const EneCardDecomposeReq& decompose) {
  requestOnce<EneCardDecomposeRsp>(decompose);
}
void XiKaManager::reqEneComposeReq(const EneComposeReq& compose) {
  requestOnce<EneComposeRsp>(compose);
}
void XiKaManager::reqEneCardLevelReq(std::int32_t pos) {
  requestOnce<EneCardLevelRsp>(EneCardLevelReq{pos});
}
void XiKaManager::reqEneCardFosterReq(std::int32_t pos, std::vector<std::int32_t> itemList) {
  requestOnce<EneCardFosterRsp>(EneCardFosterReq{pos, std::move(itemList)});
}

const ManagerRow<XiKaManager> xiKaManagerRow;

}  // namespace kite
