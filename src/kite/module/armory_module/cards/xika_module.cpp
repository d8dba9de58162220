/*
 * Shows all energy cards in four tabs: the slots of the units, the stored cards, the pieces with
 * the materials, and the handbook. The pages read their data from XiKaManager when they are built,
 * and the module itself keeps only the chosen kind of unit, so a refresh after a message is enough
 * to bring them up to date. Taps open the window of a card or slot, or ask to unlock one. The bars
 * below the stores start batch requests for chosen qualities.
 */
#include "kite/event/armory/add_ons.h"
#include "kite/kit/parts/costs.h"
#include "kite/kit/parts/item_compoment.h"
#include "kite/kit/screen/alert_manager.h"
#include "kite/kit/unit_kinds.h"
#include "kite/manager/armory/xika_manager.h"
#include "kite/message/build/build.h"
#include "kite/module/armory_module/fragments.h"
#include "kite/module/armory_module/produce_page.h"
#include "kite/module/card_page.h"
#include "kite/module/data_window.h"
#include "kite/rule/common.h"

// The overview of energy cards: the slots of every unit, the stores, and the handbook.
namespace kite {
namespace {

using namespace engine;

XiKaManager& cards() { return the<XiKaManager>(); }

void askToUnlock(std::int32_t unit, std::int32_t slot) {
  // The question holds only while the slot has no record. Once there is one, the slot is already
  // open and the request would be pointless.
  ask({.name = "XiKaOverviewModule:onUnlockClick",
       .text = getLang("xiKa_unlock_ask", commonCfg("xika_slot_cost")),
       .still = [=] { return !cards().getXiKaBodyInfo(unit, slot); },
       .yes = [=] { cards().reqSlotDeblockReq(unit, slot); }});
}

NodeRef slotCell(const xikawuqiCfg& unit, std::int32_t slot) {
  constexpr float side = 88;
  const auto* held = cards().getXiKaBodyInfo(unit.id, slot);
  const auto choose = [id = unit.id, slot] { open(XiKaSlotMod{id, slot}); };
  NodeRef cell;
  // A record with an item shows the card. A record with item 0, or a slot that needs no unlocking,
  // shows a free place that leads to the choice. What remains is locked and asks to be opened.
  if (held && held->itemId != 0) {
    auto icon = itemIcon({held->itemId, 0}, side);
    icon->setCount(getLang("codeWord_132", held->level));
    icon->onIconClickCallBack(choose);
    cell = icon;
  } else if (held || !slotNeedsUnlock(slot)) {
    // The assignment inside the call gives cell its node before the tap is attached to it.
    onTap(*(cell = look::freePlace(side)), choose);
  } else {
    cell = look::inset({.width = side, .height = side}, {brassIcon("padlock", 40)});
    onTap(*cell, [id = unit.id, slot] { askToUnlock(id, slot); });
  }
  // Unit and slot together make the name unique, such as card7-2 for slot 2 of unit 7.
  cell->setName("card" + std::to_string(unit.id) + "-" + std::to_string(slot));
  return withDot(cell, cards().isBestXiKaByPos(unit.id, slot, unit.type));
}

NodeRef unitRow(const xikawuqiCfg& unit) {
  const Thing thing = itemThing(unit.id);
  const auto condition = XiKaManager::getWeaponCondition(unit);
  Nodes slots;
  // An empty condition means that the unit is ready for cards. Otherwise the loop ends before its
  // first slot, and the text of the condition takes the place of the cells.
  for (std::int32_t slot = 1; slot <= cardSlots && condition.empty(); ++slot)
    slots.push_back(slotCell(unit, slot));
  if (!condition.empty()) slots.push_back(richText(condition));
  return look::listRow(
      {column(
           {.gap = 2, .width = 150},
           {itemIcon({unit.id, 0}, 84),
            make<Label>(thing.name,
                        look::fitted(thing.name,
                                     look::bodyText(17, getQualityColor3b(thing.quality)), 146))}),
       grow(row({.gap = 14}, std::move(slots)))},
      look::picture::RowKind::Normal, 132);
}

NodeRef storedCard(const ItemData& entry) {
  // Cards, pieces and materials share this cell, and the card table tells them apart. Only a card
  // shows a level.
  const bool isCard = config<xikaCfg>().find(entry.itemId);
  return entryCard(entry, isCard ? getLang("codeWord_132", entry.level) : "", [entry, isCard] {
    const auto* piece = config<xikasuipianCfg>().find(entry.itemId);
    // The detail window expects the position for a card but the item id for a piece, so the two
    // are told apart here. A piece with a count of 0 in its row, or a material, gets the plain
    // item tip instead.
    if (isCard || (piece && piece->num > 0))
      return open(XiKaDetailMod{isCard ? entry.pos : entry.itemId});
    the<AlertManager>().showItemTipsAlert(entry.itemId, entry.count);
  });
}

// A card of the handbook in all its qualities.
using CardSteps = std::vector<const xikaCfg*>;

std::vector<CardSection<CardSteps>> handbook() {
  std::vector<CardSection<CardSteps>> sections;
  // The loop includes allKinds, which has a section and a heading of its own after those of the
  // single kinds.
  for (std::int32_t kind = 1; kind <= allKinds; ++kind) {
    CardSection<CardSteps> section{kind == allKinds ? "xiKa_all_kinds" : unitKind(kind).name};
    for (auto& [group, steps] : XiKaManager::getTuJianData(kind))
      section.cards.push_back(std::move(steps));
    // Kinds without cards are left out, so no heading stands above nothing.
    if (!section.cards.empty()) sections.push_back(std::move(section));
  }
  return sections;
}

// The name comes from the first quality, so steps must hold at least one.
NodeRef handbookCard(const CardSteps& steps) {
  auto icons = row({.gap = 16}, {});
  for (const auto* step : steps) {
    auto icon = itemIcon({step->id, 0}, 84);
    icon->setName("handbook" + std::to_string(step->id));
    // Uses the window for shared cards, which takes its data from the call and so needs no card in
    // the store.
    icon->onIconClickCallBack([id = step->id] { open(XiKaInfoShareMod{{.itemId = id}}); });
    icons->add(icon);
  }
  return look::inset({.gap = 8, .padding = {12, 10}, .across = Align::Start},
                     {make<Label>(itemThing(steps.front()->id).name, look::bodyText(19)), icons});
}

class XiKaOverviewModule final : public TabUIModule {
  using Page = CardPage<ItemData>;

  std::vector<Tab> getTabs() override {
    // The stores are read inside the lambdas, so each call gives the cards as they are at that
    // time.
    const auto stored = [] {
      return std::vector<CardSection<ItemData>>{
          {.none = "xiKa_no_cards", .cards = cards().getStoreXiKaData(StoredCards)}};
    };
    const auto pieces = [] {
      return std::vector<CardSection<ItemData>>{
          {"xiKa_tab_pieces", "xiKa_no_pieces", cards().getStoreXiKaData(StoredPieces)},
          {"part_tab_materials", "part_no_materials", cards().getXiKaMaterialInfo()}};
    };
    return {{.label = "xiKa_tab_units",
             .page = scrollPage([this] { return units(); }, [this] { return kinds(); }),
             .gate = XiKaManager::isOpen,
             .badge = [] { return int(cards().isShowRedIcon()); },
             .dotOnly = true},
            {"xiKa_tab_cards",
             [=, this] {
               return std::make_unique<Page>(4, stored, storedCard, [this] {
                 return look::bottomBar({decomposeButton(StoredCards)});
               });
             }},
            {"xiKa_tab_pieces",
             [=, this] {
               return std::make_unique<Page>(4, pieces, storedCard, [this] { return piecesBar(); });
             }},
            {"xiKa_tab_handbook",
             [] { return std::make_unique<CardPage<CardSteps>>(1, handbook, handbookCard); }}};
  }
  int firstTab() const override { return loadData<XiKaOverviewMod>().index; }
  void registerAll() override {
    setTitle(getLang("xiKa_title"));
    refreshOn<EneCardInfoRsp, EneCardChangeNotify, SlotDeblockRsp, BuildUpgrateNotify>();
  }

  NodeRef units() const {
    Nodes rows;
    for (const auto* unit : cards().getWuQiCfg(_kind)) rows.push_back(unitRow(*unit));
    return section(std::move(rows));
  }
  NodeRef kinds() {
    const auto choose = [this](int kind) {
      // The rows in units() are chosen by _kind, so it has to be set before the refresh.
      _kind = kind;
      refresh();
    };
    return kindBar(_kind, choose,
                   [](int kind) { return int(cards().isShowRedIconByWeaponType(kind)); });
  }
  NodeRef piecesBar() {
    // The first function finds what the chosen qualities would yield, and the second sends the
    // qualities themselves, not the entries found.
    const Batch batch{"fragment_compose",
                      [](auto& qualities) { return cards().getComposeData(qualities); },
                      [](auto& qualities) { cards().reqEneComposeReq({.batchList = qualities}); }};
    return look::bottomBar(
        {decomposeButton(StoredPieces),
         look::button(getLang("fragment_compose_all"), [=, this] { showBatch(*this, batch); })});
  }
  NodeRef decomposeButton(CardStore store) {
    const auto chosen = [store](const Qualities& qualities) {
      // The kinds are all named here, so the one chosen in the units tab does not narrow the
      // batch.
      auto found = cards().getDecomposeData(store, qualities, {1, 2, 3, 4, allKinds});
      // Cards that getBetterCards() names are kept out of the batch; pieces pass unfiltered. If
      // positions 3, 5 and 8 are found and 5 is among the better ones, 3 and 8 remain. The capture
      // fetches the set once, not for each card.
      if (store == StoredCards)
        std::erase_if(found, [better = cards().getBetterCards()](auto& card) {
          return better.contains(card.pos);
        });
      return found;
    };
    // The positions go along with the qualities, as the qualities alone would not tell which cards
    // were held back above.
    const auto send = [store](const Qualities& qualities, std::vector<std::int32_t> positions) {
      cards().reqEneCardDecomposeReq(
          {.batchList = qualities, .eneType = store, .indexList = std::move(positions)});
    };
    return look::button(getLang("fragment_decompose_all"),
                        [=, this] { showBatchDecompose(*this, chosen, cardYield, send); },
                        {.kind = look::ButtonKind::Blue});
  }

  // Shared by units() and kinds(); the other tabs do not depend on it.
  int _kind = 1;
};
const ModuleRow<XiKaOverviewModule, XiKaOverviewMod> overview{{.number = 405}};

}  // namespace
}  // namespace kite
