/*
 * Builds the windows for one energy card, one kind of piece or one slot of a unit: details,
 * mounting, levelling and fostering. Windows for the player's own cards are opened with a position
 * or a slot, and their content looks the card up afresh, so a refresh after EneCardChangeNotify
 * shows the new state, or yields nothing once the card is gone. The slot window leads to the
 * details, and these lead on to levelling and fostering. A shared card is different, as its data
 * come with the request to open the window.
 */
#include "kite/event/armory/add_ons.h"
#include "kite/kit/parts/item_compoment.h"
#include "kite/kit/screen/alert_manager.h"
#include "kite/manager/armory/xika_manager.h"
#include "kite/manager/chat/share_manager.h"
#include "kite/module/armory_module/fragments.h"
#include "kite/module/data_window.h"
#include "kite/module/share_chooser.h"
#include "kite/module/sheet_window.h"
#include "kite/module/showcase.h"
#include "kite/module/step_window.h"

// The small windows of one energy card or slot.
namespace kite {
namespace {

using namespace engine;
using look::ButtonKind;

XiKaManager& cards() { return the<XiKaManager>(); }

NodeRef cardIcon(const ItemData& card, float side = look::measure::itemInRow) {
  auto icon = itemIcon({card.itemId, 0}, side);
  icon->setCount(getLang("codeWord_132", card.level));
  if (card.diy > 0) icon->setLevel("+" + std::to_string(card.diy));
  icon->onIconClickCallBack({});
  return icon;
}

// Goes through the properties of the present card, so one that only the next card has would not be
// listed. Without a next card the lines show a single value.
Nodes cardLines(const ItemData& card, const std::optional<ItemData>& next = {}) {
  Nodes lines;
  for (const auto& [property, value] : cardValues(card))
    lines.push_back(
        propertyLine(property, double(value),
                     next ? std::optional(double(cardValue(*next, property))) : std::nullopt));
  return lines;
}

// An item without a row gives null. The buttons may be null too, as for a shared card.
NodeRef cardSheet(const ItemData& card, NodeRef buttons) {
  const auto* row = config<xikaCfg>().find(card.itemId);
  if (!row) return nullptr;
  return sheet(
      {presented(row->pinzhi, cardIcon(card, 130), XiKaManager::getXiKaName(card.itemId)),
       note(card.weaponId != 0 ? getLang("xiKa_mounted_on", itemThing(card.weaponId).name)
                               : itemThing(card.itemId).text),
       look::inset({.gap = 6, .padding = {16, 10}, .across = Align::Fill}, cardLines(card)),
       std::move(buttons)});
}

// Another player's card may carry any numbers.
NodeRef sharedSheet(const XiKaInfoShareMod& mod) {
  // The limits are applied to a copy. With 60 level rows a level of 999 becomes 60 and one of -1
  // becomes 0.
  ItemData card = mod.itemData;
  card.diy = std::clamp(card.diy, 0, highestFosterLevel(card.itemId));
  card.level = std::clamp(card.level, 0, std::int32_t(config<xikashengjiCfg>().size()));
  // Unit 0 counts as not mounted, so cardSheet() shows the item's own text and does not look for
  // the name of an unknown unit.
  if (!config<xikawuqiCfg>().find(card.weaponId)) card.weaponId = 0;
  return cardSheet(card, nullptr);
}

NodeRef decomposeButton(std::int32_t pos, CardStore store, float width) {
  // Looks the entry up again at each call. One that is gone or mounted on a unit gives an empty
  // list, so there is nothing to decompose.
  const auto current = [=] {
    const auto* entry =
        store == StoredCards ? cards().getCard(pos) : cards().getXiKaSuiPianInfo(pos);
    return entry && entry->weaponId == 0 ? std::vector{*entry} : std::vector<ItemData>{};
  };
  // The position needs the store beside it, since cards and pieces are looked up separately. The
  // count is that of the entry handed in, so a stack of 12 goes out as 12.
  const auto send = [=](auto& entries) {
    cards().reqEneCardDecomposeReq(
        {.pos = pos, .eneType = store, .count = std::int32_t(entries.front().count)});
  };
  return wideButton(
      "fragment_decompose", [=] { askToDecompose({current, cardYield, send}); }, ButtonKind::Red,
      width);
}

NodeRef detailSheet(const XiKaDetailMod& mod) {
  const auto pos = mod.pos;
  // The number in pos is an item id for a piece and a place in the store for a card. Pieces are
  // tried first and need both a stored entry and a row in their table; otherwise the number is
  // read as a card's position.
  if (const auto* piece =
          cards().getXiKaSuiPianInfo(pos) ? config<xikasuipianCfg>().find(pos) : nullptr) {
    const auto send = [pos](bool withUniversal) {
      cards().reqEneComposeReq({.pos = pos, .useType = withUniversal});
    };
    return composeSheet({pos, piece->xika_id, piece->num, GameDef::XIKA_COMMON, send},
                        decomposeButton(pos, StoredPieces, 260));
  }
  const auto* card = cards().getCard(pos);
  if (!card) return nullptr;
  constexpr float width = 180;
  auto raise = wideButton(
      "common_upgrade_text", [pos] { open(XiKaLevelMod{pos}); }, ButtonKind::Yellow, width);
  auto foster =
      wideButton("xiKa_foster", [pos] { open(XiKaFosterMod{pos}); }, ButtonKind::Blue, width);
  // Grey when the table has no row for the next level. With rows up to 60, that is a card at 60.
  raise->setGray(!config<xikashengjiCfg>().find(card->level + 1));
  foster->setGray(card->diy >= highestFosterLevel(card->itemId));
  // Holds a copy of the card instead of the pointer, so the button does not depend on the stored
  // entry staying where it is.
  const auto share = [card = *card] {
    showShareChooser(cards(), shareOf({GameDef::SHARE_TYPE_23,
                                       {card.itemId, card.level, card.diy, card.weaponId,
                                        itemThing(card.itemId).quality}}));
  };
  // A mounted card gets null in place of the decompose button, in line with the check in
  // decomposeButton().
  return cardSheet(
      *card, column({.gap = 10},
                    {row({.gap = 10},
                         {card->weaponId == 0 ? decomposeButton(pos, StoredCards, width) : nullptr,
                          foster, raise}),
                     wideButton("common_10024", share, ButtonKind::Blue, width)}));
}

NodeRef slotSheet(const XiKaSlotMod& mod) {
  const auto* unit = config<xikawuqiCfg>().find(mod.weaponId);
  if (!unit) return nullptr;
  Nodes rows;
  // Cards mounted on other units are listed as well, and their row names that unit where the
  // others show their values.
  for (const auto& card : cards().getCanMosaicXiKaDatas(cardKindOfSlot(mod.slot), unit->type,
                                                        XiKaManager::Mounted::Too)) {
    // Unit and slot must both match, as a card in another slot of the same unit is not the one
    // held here.
    const bool isHere = card.weaponId == mod.weaponId && card.slot == mod.slot;
    // The press happens long after the loop has ended, so everything it needs is copied.
    const auto press = [=, pos = card.pos] {
      cards().reqEneCardOnOffReq(pos, isHere ? RemoveCard : MountCard, mod.weaponId, mod.slot);
      closeModule<XiKaSlotMod>();
    };
    // The card that sits in this slot goes to the top, and the others keep their order below it.
    rows.insert(
        isHere ? rows.begin() : rows.end(),
        infoRow({.left = cardIcon(card),
                 .title = getQualityRGB(itemThing(card.itemId).quality) +
                          XiKaManager::getXiKaName(card.itemId),
                 .text = card.weaponId == 0 || isHere
                             ? propertyText(cardValues(card))
                             : getLang("xiKa_mounted_on", itemThing(card.weaponId).name),
                 .right = look::button(
                     getLang(isHere ? "equip_take_off" : "xiKa_mount"), press,
                     {.kind = isHere ? ButtonKind::Blue : ButtonKind::Yellow, .width = 140}),
                 .tapped = [pos = card.pos] { open(XiKaDetailMod{pos}); }}));
  }
  if (rows.empty()) return sheet({note(getLang("xiKa_none_fits"))});
  return sheet({scrollBeyond(700, column({.gap = 8, .across = Align::Fill}, std::move(rows)))});
}

std::optional<Step> levelStep(const XiKaLevelMod& mod) {
  const auto* card = cards().getCard(mod.pos);
  if (!card || !config<xikashengjiCfg>().find(card->level + 1)) return {};
  ItemData next = *card;
  ++next.level;
  // At the level limit the step is still shown, but with a reason that blocks it; an empty text
  // leaves it free. With a limit of 20, a card at 20 is blocked and one at 19 is not.
  return Step{cardIcon(*card), cardIcon(next), cardLines(*card, next), cardLevelCost(*card),
              card->level >= cardLevelLimit(*card) ? getLang("error_21570") : ""};
}

std::optional<Step> fosterStep(const XiKaFosterMod& mod) {
  const auto* card = cards().getCard(mod.pos);
  if (!card || card->diy >= highestFosterLevel(card->itemId)) return {};
  ItemData next = *card;
  ++next.diy;
  Step step{cardIcon(*card), cardIcon(next), cardLines(*card, next), cardFosterCost(*card)};
  // The two cards differ only in their foster level, so this line shows what fostering does to the
  // level limit.
  step.lines.push_back(attributeLine(getLang("xiKa_level_limit"),
                                     std::to_string(cardLevelLimit(*card)),
                                     std::to_string(cardLevelLimit(next)), "", "upgrade"));
  if (cards().getAdvanceData(*card).empty()) step.blocked = getLang("xiKa_needs_match");
  // Comes second on purpose of order: it replaces the reason above, so a card at level 12 of 20
  // that also lacks a match is told about the level.
  if (card->level < cardLevelLimit(*card))
    step.blocked = getLang("xiKa_needs_level", cardLevelLimit(*card));
  return step;
}

// Fostering uses up the matching card with the lowest level, so it asks first.
void askToFoster(const XiKaFosterMod& mod) {
  // Serves twice, once to name the card in the question and again to check it later, so it looks
  // up the card and its matches at each call.
  const auto spare = [pos = mod.pos]() -> std::optional<ItemData> {
    const auto* card = cards().getCard(pos);
    const auto matches = card ? cards().getAdvanceData(*card) : XiKaManager::Cards{};
    return matches.empty() ? std::nullopt : std::optional(matches.front());
  };
  const auto used = spare();
  if (!used) return;
  // The matches can change while the question is open. The check compares the first match of that
  // moment with the card named in the text, and the request carries the position of the named
  // card.
  ask({.name = "XiKaFosterModule:onFosterClick",
       .text = getLang("xiKa_foster_ask", XiKaManager::getXiKaName(used->itemId), used->level),
       .still = [=] { return spare() && sameFields(*spare(), *used); },
       .yes = [=, pos = mod.pos] { cards().reqEneCardFosterReq(pos, {used->pos}); }});
}

// Shared by the four windows for the player's own cards. It has to stand above them, because the
// objects of a file are initialised from top to bottom.
const auto changes = messages<EneCardChangeNotify>();
const auto shared = sheetWindow<XiKaInfoShareMod>({.title = "xiKa_card", .content = sharedSheet});
const auto detail = sheetWindow<XiKaDetailMod>(
    {.title = "xiKa_card", .content = detailSheet, .refreshOn = changes});
const auto slot =
    sheetWindow<XiKaSlotMod>({.title = "xiKa_choose", .content = slotSheet, .refreshOn = changes});
const auto level =
    stepWindow<XiKaLevelMod>({.title = "common_upgrade_text",
                              .button = "common_upgrade_text",
                              .step = levelStep,
                              .send = [](auto& mod) { cards().reqEneCardLevelReq(mod.pos); },
                              .refreshOn = changes,
                              .isOneOfMany = true});
const auto foster = stepWindow<XiKaFosterMod>({.title = "xiKa_foster",
                                               .button = "xiKa_foster",
                                               .step = fosterStep,
                                               .send = askToFoster,
                                               .refreshOn = changes});

}  // namespace
}  // namespace kite
