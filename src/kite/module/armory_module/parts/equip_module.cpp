/*
 * Builds the windows of the parts works: a page with tabs for worn parts, spare parts, chips and
 * materials, a sheet to fill one slot, and a sheet for what can be done with one part or chip.
 * Taps open the sheets with small Mod records, and the buttons send requests through EquipManager;
 * the code here doesn't change the bag itself. The page and both sheets refresh on
 * EQUIP_BAG_UPDATE. Functions that run later hold a PartRef and look the entry up again, because
 * it may have moved or gone by then.
 */
#include "kite/event/bag/bag.h"
#include "kite/kit/screen/alert_manager.h"
#include "kite/kit/text/quality_name.h"
#include "kite/kit/unit_kinds.h"
#include "kite/manager/bag/bag_manager.h"
#include "kite/module/armory_module/fragments.h"
#include "kite/module/armory_module/parts/part_views.h"
#include "kite/module/armory_module/produce_page.h"
#include "kite/module/card_page.h"
#include "kite/module/data_window.h"
#include "kite/module/sheet_window.h"
#include "kite/module/showcase.h"
#include "kite/rule/item_sum.h"

// The parts works: what each kind of units wears, and the bag of parts, chips and materials.
namespace kite {
namespace {

using namespace engine;
using look::ButtonKind;

EquipManager& parts() { return the<EquipManager>(); }
BagManager::Items loose(EquipTab tab) { return the<BagManager>().getEquipBagArr(tab); }
bool among(const Qualities& qualities, const ItemData& entry) {
  return std::ranges::count(qualities, itemQuality(entry.itemId)) > 0;
}

// The slots that the tables have parts for.
std::set<std::int32_t> slotsOf(std::int32_t kind) {
  // A set, as many parts can share a slot; it also puts the rows in rising order of slots.
  std::set<std::int32_t> slots;
  for (const auto& row : config<PeiJianCfg>())
    if (row.postfix == kind) slots.insert(row.type_1);
  return slots;
}

// The button opens the same sheet for an empty and a filled slot and differs only in text and
// colour. A tap on the rest of a filled row opens the details of the worn part.
NodeRef slotRow(std::int32_t kind, std::int32_t slot) {
  const auto choose = [=] { open(EquipSlotMod{kind, slot}); };
  const auto* worn = the<BagManager>().getEquipDataByPos(wornPosition(kind, slot));
  auto button = look::button(getLang(worn ? "part_change" : "equip_wear"), choose,
                             {.kind = worn ? ButtonKind::Blue : ButtonKind::Yellow, .width = 130});
  button->setName("slot" + std::to_string(slot));
  auto hinted = withDot(button, parts().hasBetter(kind, slot));
  if (!worn)
    return infoRow({.left = look::freePlace(),
                    .title = getLang("part_slot_" + std::to_string(slot)),
                    .text = getLang("part_slot_empty"),
                    .right = hinted});
  auto row = partRow(*worn, hinted);
  // Captures a reference record and not `worn`, since the pointer need not stay valid until the
  // tap.
  onTap(*row, [part = refTo(*worn)] { open(EquipDetailMod{part}); });
  return row;
}

// Goes through the slots once, adding a row for each and summing up the values of the worn parts
// for the list below.
NodeRef wornPage(std::int32_t kind) {
  Nodes rows;
  std::map<std::int32_t, double> sums;
  // Starts these properties at 0, so that they are listed even if no part is worn.
  for (const auto property : recastProperties) sums[property] = 0;
  for (const auto slot : slotsOf(kind)) {
    rows.push_back(slotRow(kind, slot));
    if (const auto* worn = the<BagManager>().getEquipDataByPos(wornPosition(kind, slot))) {
      for (const auto& [property, value] : partValues(*worn)) sums[property] += value;
      // A halo counts into the same sum as the part's own values. Its count is in hundredths: 250
      // adds 2.5.
      for (const auto* halo : halosOf(*worn))
        sums[halo->jineng.id] += double(halo->jineng.count) / 100;
    }
  }
  Nodes lines;
  // Backwards through the map, so the highest property number comes first.
  for (auto sum = sums.rbegin(); sum != sums.rend(); ++sum)
    lines.push_back(propertyLine(sum->first, sum->second));
  rows.push_back(look::sectionHead(getLang("part_total", kindName(kind))));
  rows.push_back(
      look::panel({.gap = 8, .padding = {18, 12}, .across = Align::Fill}, std::move(lines)));
  return section(std::move(rows));
}

// The units that a part fits, also for the chips that it is made of; 0: any.
std::int32_t kindOf(const ItemData& entry) {
  // A chip has no kind of its own, so it is first led to the part that it makes. An item in
  // neither table gives 0.
  const auto* chips = config<PJsuipianCfg>().find(entry.itemId);
  const auto* part = config<PeiJianCfg>().find(chips ? chips->part : entry.itemId);
  return part ? part->postfix : 0;
}

constexpr std::size_t cardsInLine = 4;

// A line for each kind of units, filled up with empty slots.
std::vector<CardSection<ItemData>> sectionsOf(EquipTab tab, const char* none) {
  auto entries = loose(tab);
  // Materials belong to no kind and stay in one section. An empty bag also gives one section,
  // which carries the text key `none`.
  if (entries.empty() || tab == EquipTab::Materials) return {{.none = none, .cards = entries}};
  std::vector<CardSection<ItemData>> sections;
  // Kind 0 holds what fits any units; it has no title and comes first.
  for (std::int32_t kind = 0; kind <= MissileKind; ++kind) {
    CardSection<ItemData> section{.title = kind > 0 ? unitKind(kind).name : ""};
    std::ranges::copy_if(entries, std::back_inserter(section.cards),
                         [kind](auto& entry) { return kindOf(entry) == kind; });
    // Dropped when empty, while the other kinds stay with a line of empty slots.
    if (kind == 0 && section.cards.empty()) continue;
    // Fills up to whole lines: 5 cards become 8, none become 4, and 4 stay 4. The fillers are
    // default entries, which bagCard knows by their itemId of 0.
    while (section.cards.empty() || section.cards.size() % cardsInLine != 0)
      section.cards.push_back({});
    sections.push_back(std::move(section));
  }
  return sections;
}

NodeRef bagCard(const ItemData& entry) {
  if (entry.itemId == 0) {
    auto slot = look::item(0, "", "", 100);
    slot->setOpacity(90);
    // The blank label keeps an empty slot as high as a card with a name.
    return column({.gap = 4, .padding = {0, 4}}, {slot, make<Label>(" ", look::bodyText(17))});
  }
  // A part shows its level, anything else its count, because entryCard takes an empty level as a
  // sign to show the count.
  const bool isPart = config<PeiJianCfg>().find(entry.itemId);
  // Parts and chips have a detail sheet; other items only get the general item tip.
  return entryCard(entry, isPart ? getLang("codeWord_132", entry.level) : "", [entry, isPart] {
    if (isPart || config<PJsuipianCfg>().find(entry.itemId))
      return open(EquipDetailMod{refTo(entry)});
    the<AlertManager>().showItemTipsAlert(entry.itemId, entry.count);
  });
}

void askToExpand() {
  const auto capacity = parts().getMaxCapacity();
  // The capacity from the moment of asking is compared again, so a question that was left open
  // can't buy a second expansion after the first went through.
  ask({.name = "EquipModule:onExpandClick",
       .text = getLang("part_expand_ask", partSettings().addgezi, partSettings().addgezi_cost),
       .still = [=] { return parts().getMaxCapacity() == capacity; },
       .yes = [] { parts().reqExpandEquipBag(); }});
}

// The main window. `_kind` is its only own state: the bar of kinds sets it and refreshes, and the
// page of worn parts reads it when it is drawn.
class EquipModule final : public TabUIModule {
  std::vector<Tab> getTabs() override {
    const auto kinds = [this] {
      return kindBar(
          _kind,
          [this](int kind) {
            _kind = kind;
            refresh();
          },
          [](int kind) { return parts().getBetterEquips(kind); });
    };
    return {
        {.label = "part_tab_worn",
         .page = scrollPage([this] { return wornPage(_kind); }, kinds),
         .badge = [] { return parts().getBetterNum(); }},
        {"part_tab_parts", bagPage(EquipTab::Parts, "part_none", [this] { return partsBar(); })},
        {"part_tab_chips",
         bagPage(EquipTab::Chips, "part_no_chips", [this] { return chipsBar(); })},
        {"part_tab_materials", bagPage(EquipTab::Materials, "part_no_materials", {})}};
  }
  // An index into the list of getTabs: 0 is worn, 1 parts, 2 chips, 3 materials. Reordering the
  // tabs changes what callers of EquipMod open.
  int firstTab() const override { return loadData<EquipMod>().index; }
  void registerAll() override {
    setTitle(getLang("build_parts"));
    // The second message covers an expansion, which changes the capacity shown in the parts bar.
    refreshOn<EventName::EQUIP_BAG_UPDATE, BagAddEquipCapRsp>();
  }

  // Returns a maker of pages and not a page. The sections are passed as a function too, so the
  // page can read the bag anew instead of keeping old entries.
  static std::function<std::unique_ptr<BasePage>()> bagPage(EquipTab tab, const char* none,
                                                            NodePage::Make bar) {
    const auto sections = [=] { return sectionsOf(tab, none); };
    return
        [=] { return std::make_unique<CardPage<ItemData>>(cardsInLine, sections, bagCard, bar); };
  }
  NodeRef partsBar() {
    auto expand = look::button(getLang("part_expand"), askToExpand, {.kind = ButtonKind::Blue});
    expand->setGray(parts().isMax());
    return look::bottomBar({make<Label>(getLang("part_capacity", loose(EquipTab::Parts).size(),
                                                parts().getMaxCapacity()),
                                        look::bodyText()),
                            expand, decomposeButton(EquipTab::Parts)});
  }
  NodeRef chipsBar() {
    // Each stack is counted for itself in whole parts: 25 chips at 10 a part give 2, and 5 are
    // left over. The check of `num` comes before the division and keeps out rows with 0.
    const auto preview = [](const Qualities& qualities) {
      std::vector<ItemCount> made;
      for (const auto& chips : loose(EquipTab::Chips))
        if (const auto* row = config<PJsuipianCfg>().find(chips.itemId);
            row && row->num > 0 && among(qualities, chips))
          addItems(made, {{row->part, chips.count / row->num}});
      return made;
    };
    // Sends only the qualities, unlike decomposing, which also names positions; the preview above
    // isn't part of the request.
    const auto send = [](const Qualities& qualities) {
      parts().reqComposeEquip({.batchList = qualities});
    };
    return look::bottomBar(
        {decomposeButton(EquipTab::Chips), look::button(getLang("fragment_compose_all"), [=, this] {
           showBatch(*this, {"fragment_compose", preview, send});
         })});
  }
  NodeRef decomposeButton(EquipTab tab) {
    // Leaves out entries of other qualities, parts better than what is worn, and whatever would
    // yield nothing. The pop-up uses this for the preview, for the question and for the check
    // before sending, so all three follow the same rule.
    const auto chosen = [tab](const Qualities& qualities) {
      auto entries = loose(tab);
      std::erase_if(entries, [&](auto& entry) {
        return !among(qualities, entry) || parts().isBetter(entry) ||
               decomposeYield(entry, 1).empty();
      });
      return entries;
    };
    const auto send = [tab](const Qualities& qualities, std::vector<std::int32_t> positions) {
      parts().reqDecomposeEquip(
          {.batchList = qualities, .indexList = std::move(positions), .equipType = int(tab)});
    };
    return look::button(getLang("fragment_decompose_all"),
                        [=, this] { showBatchDecompose(*this, chosen, decomposeYield, send); },
                        {.kind = ButtonKind::Blue});
  }

  // Begins with the first real kind, as 0 stands for parts that fit any.
  int _kind = 1;
};

NodeRef slotSheet(const EquipSlotMod& mod) {
  Nodes rows;
  for (const auto& part : EquipManager::getEquipsByType(mod.slot, mod.kind)) {
    const auto wear = [ref = refTo(part)] {
      // The part is looked up again at the press, and the sheet closes even if it is gone. The
      // same request puts a part on and takes it off.
      if (EquipManager::find(ref)) parts().reqWearEquip(ref.pos);
      closeModule<EquipSlotMod>();
    };
    rows.push_back(partRow(
        part, look::button(getLang(isPartWorn(part) ? "equip_take_off" : "equip_wear"), wear,
                           {.kind = isPartWorn(part) ? ButtonKind::Blue : ButtonKind::Yellow,
                            .width = 140})));
  }
  if (rows.empty()) return sheet({note(getLang("part_none_fits"))});
  return sheet({scrollBeyond(700, column({.gap = 8, .across = Align::Fill}, std::move(rows)))});
}

// Brings a single entry into the form that askToDecompose expects: a list of one, or an empty list
// if the entry is gone, in which case no question appears.
NodeRef decomposeOne(PartRef ref, EquipTab tab, float width) {
  const auto current = [ref] {
    const auto* entry = EquipManager::find(ref);
    return entry ? std::vector{*entry} : std::vector<ItemData>{};
  };
  const auto send = [tab](auto& entries) {
    // front() is valid here, because askToDecompose never sends an empty list. The whole stack
    // goes, not one piece of it.
    parts().reqDecomposeEquip({.pos = entries.front().pos,
                               .equipType = int(tab),
                               .count = std::int32_t(entries.front().count)});
  };
  return wideButton(
      "fragment_decompose", [=] { askToDecompose({current, decomposeYield, send}); },
      ButtonKind::Red, width);
}

NodeRef detailSheet(const EquipDetailMod& mod) {
  const PartRef ref = mod.part;
  const auto* entry = EquipManager::find(ref);
  // The entry can vanish while the sheet is open, for instance after it was decomposed, and then
  // there is nothing to show.
  if (!entry) return nullptr;
  // Chips leave here with the composing sheet; everything below is for finished parts. The values
  // for Composing go by position: fragment, product, number needed, universal fragment.
  if (const auto* chip = config<PJsuipianCfg>().find(ref.itemId)) {
    const auto send = [ref](bool withUniversal) {
      parts().reqComposeEquip({.pos = ref.pos, .useType = withUniversal});
    };
    return composeSheet({chip->id, chip->part, chip->num, partSettings().item_3, send},
                        decomposeOne(ref, EquipTab::Chips, 260));
  }
  constexpr float width = 180;
  // A button that leads to another window. It stays in its place when the way is closed and only
  // turns gray, so the rows keep their layout.
  const auto way = [&](const char* key, auto mod, bool isOpen, ButtonKind kind = ButtonKind::Blue) {
    auto button = wideButton(key, [mod] { open(mod); }, kind, width);
    button->setGray(!isOpen);
    return button;
  };
  Nodes lines = partLines(*entry);
  lines.insert(lines.begin(),
               attributeLine(getLang("commanderList_1074"), qualityName(itemQuality(ref.itemId)),
                             "", "", "cut-diamond"));
  for (const auto* halo : halosOf(*entry))
    lines.push_back(propertyLine(halo->jineng.id, double(halo->jineng.count) / 100));
  // A worn part must come off before it can be taken apart, so the last button offers one or the
  // other.
  const auto last =
      isPartWorn(*entry)
          ? wideButton(
                "equip_take_off", [ref] { parts().reqWearEquip(ref.pos); }, ButtonKind::Blue, width)
          : decomposeOne(ref, EquipTab::Parts, width);
  // Strengthening and modifying are open only if the tables have a row for the next step: a part
  // of level 10 needs a row 11. Advancing depends on the item itself, while recasting and shifting
  // are open to any part.
  return sheet(
      {presented(itemQuality(ref.itemId), partIcon(*entry, 130),
                 EquipManager::getEquipName(*entry)),
       look::inset({.gap = 6, .padding = {16, 10}, .across = Align::Fill}, std::move(lines)),
       row({.gap = 10},
           {way("part_strengthen", EquipStrengthMod{ref},
                config<PJqianghuaCfg>().find(entry->level + 1), ButtonKind::Yellow),
            way("part_modify", EquipDiyMod{ref}, config<PJgaizaoCfg>().find(entry->diy + 1)),
            way("part_advance", EquipAdvanceMod{ref}, config<PJjinjieCfg>().find(ref.itemId))}),
       row({.gap = 10}, {way("part_recast", EquipRecastMod{ref}, true),
                         way("part_shift", EquipShiftMod{ref}, true), last})});
}

const ModuleRow<EquipModule, EquipMod> equip{{.number = 404}};
// The content is given as a function of the Mod record, so a refresh can build the sheet again
// from the same slot and kind.
const auto slot = sheetWindow<EquipSlotMod>({.title = "part_choose",
                                             .content = slotSheet,
                                             .refreshOn = messages<EventName::EQUIP_BAG_UPDATE>()});
const auto detail =
    sheetWindow<EquipDetailMod>({.title = "part_title",
                                 .content = detailSheet,
                                 .refreshOn = messages<EventName::EQUIP_BAG_UPDATE>()});

}  // namespace
}  // namespace kite
