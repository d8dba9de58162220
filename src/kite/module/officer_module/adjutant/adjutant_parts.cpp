/*
 * Builds the shared look of adjutants from their records and configuration rows, the smaller
 * pieces going into the larger ones: an icon and a skill line into a cell, cells into the
 * officer's page, icons into the lines of a list. Texts, marks and taps are bound while a node is
 * built, and no adjutant is remembered here, so a window shows a change only after it has built
 * its nodes again.
 */
#include "kite/module/officer_module/adjutant/adjutant_parts.h"

#include "kite/config/role/role.h"
#include "kite/kit/edition.h"
#include "kite/kit/screen/alert_manager.h"
#include "kite/manager/officer/commander_list_manager.h"
#include "kite/module/officer_module/officer_card.h"
#include "kite/module/showcase.h"

namespace kite {

using namespace engine;

namespace {

constexpr float cellIcon = 124;

// An id without a row does not fail: the callers get one shared default row and tell it by its id
// of 0. It is static, so the reference stays valid.
const FuguanCfg& rowOf(std::int32_t itemId) {
  static const FuguanCfg unknown;
  const auto* row = config<FuguanCfg>().find(itemId);
  return row ? *row : unknown;
}

NodeRef vacantSlot(NodeRef icon, const char* key, Color color) {
  return column({.gap = 12},
                {std::move(icon), make<Label>(getLang(key), look::bodyText(19, color))});
}

NodeRef slotContent(const OfficerView& officer, std::int32_t slot) {
  // The first slot has no quality bound; a later one stays locked while the officer's quality is
  // below that of the slot.
  if (slot > 1 && officer.info.qual < adjutantSlotQuality(slot))
    return vacantSlot(look::item(1, "padlock", {}, cellIcon), "commanderList_1165", COLOR_6);
  const auto choose = [id = officer.info.id, slot] { open(AdjutantStorageMod{id, slot}); };
  const auto* worn =
      the<CommanderListManager>().adjutants.getAdjutantData(adjutantIn(officer.info, slot));
  if (!worn) {
    auto place = look::freePlace(cellIcon);
    place->setName("adjutantSlot" + std::to_string(slot));
    onTap(*place, choose, adjutantTap);
    return vacantSlot(place, "commanderList_1105", COLOR_7);
  }
  auto cell = adjutantCell(*worn, officer.info.id, choose);
  // Without a price the button is left out. It keeps the position and not the record, which may
  // have been replaced by the time of the tap.
  if (adjutantUpgradePrice(*worn)) {
    auto upgrade = look::button(getLang("common_upgrade_text"),
                                [pos = worn->pos] { open(AdjutantUpgradeMod{pos}); },
                                {.kind = look::ButtonKind::Blue, .width = 180});
    cell->add(grow(column({.along = Align::End}, {upgrade})));
  }
  return grow(cell);
}

}  // namespace

Ref<look::ItemFrame> adjutantIcon(const ItemData& adjutant, float side) {
  const auto& row = rowOf(adjutant.itemId);
  auto icon = look::item(row.quality, {}, {}, side);
  if (row.id != 0) showFace(*icon, row.touxiang);
  if (row.type_tujian == FuguanCfg::personalGroup && !isAbroad())
    icon->setRibbon(getLang("commanderList_1146"));
  // Level 0 and a count of 1 add nothing. Level 3 with a count of 2 gives the star, the numeral
  // for 3, and ×2.
  std::string corner = adjutant.level > 0 ? "★" + numToChineseNum(adjutant.level) : "";
  if (adjutant.count > 1) corner += " ×" + std::to_string(adjutant.count);
  icon->setCount(corner);
  return icon;
}

std::string adjutantName(std::int32_t itemId) {
  // A kind without a row is shown by its bare id, in the color of the default row.
  const auto& row = rowOf(itemId);
  return colored(row.id != 0 ? getLang(row.name) : std::to_string(itemId),
                 getQualityColor3b(row.quality));
}

std::string adjutantQualityName(std::int32_t quality) {
  constexpr std::array keys{"commanderList_1119", "commanderList_1120", "commanderList_1121",
                            "commanderList_1122"};
  // Qualities start at 1 and the keys at 0, so quality 2 takes commanderList_1120. The clamp also
  // serves the handbook, whose groups can go beyond the best quality and then share its name.
  return getLang(keys[std::size_t(std::clamp(quality, 1, bestAdjutantQuality) - 1)]);
}

NodeRef adjutantSkillLine(const FuguanCfg& adjutant, std::int32_t officerId,
                          const std::string& inactive) {
  const auto* skill = config<SkillCfg>().find(adjutant.skill1);
  // Callers either test for this null or hand it straight to a container.
  if (!skill) return nullptr;
  const bool works = adjutantSkillWorks(adjutant, officerId);
  auto text = getLang(skill->name) + " " + getLang("codeWord_132", 1);
  if (!works && !inactive.empty()) text += " " + inactive;
  auto style = look::bodyText(18, works ? COLOR_5 : COLOR_7);
  style.underline = true;
  auto line = make<Label>(text, style);

  auto tip = colored(getLang(skill->name), COLOR_5) + "\n" + getLang(skill->dec) + "\n" +
             skillText({skill, 0, 1, 1});
  for (const auto id : adjutant.junguan) {
    if (const auto* officer = config<JunguanCfg>().find(id))
      tip += "\n" + getLang("adjutant_only_for", getLang(officer->name));
  }
  onTap(*line,
        [tip] { the<AlertManager>().showPureTextTipsAlert({"AdjutantCell.onSkillClick", tip}); });
  return line;
}

BoxRef adjutantCell(const ItemData& adjutant, std::int32_t officerId,
                    std::function<void()> iconTapped) {
  const auto& kind = rowOf(adjutant.itemId);
  auto icon = adjutantIcon(adjutant, cellIcon);
  if (iconTapped) onTap(*icon, std::move(iconTapped), adjutantTap);
  auto cell = column({.gap = 8, .along = Align::Start, .width = 244},
                     {icon, richText(adjutantName(adjutant.itemId), look::bodyText(20))});
  // The values belong to the level in the given record, so the upgrade window can show the next
  // level by passing a raised copy. Properties without a row are passed over.
  for (const auto& [id, value] : adjutantProperties(kind, adjutant.level)) {
    const auto* property = config<ShuXingBiaoCfg>().find(id);
    if (!property) continue;
    cell->add(
        row({.width = 230},
            {make<Label>(getLang(property->attrDes), look::bodyText(17, COLOR_7)), space(),
             make<Label>("+" + propertyText(id, double(value)), look::bodyText(17, COLOR_2))}));
  }
  if (auto skill = adjutantSkillLine(kind, officerId, getLang("commanderList_1148")))
    cell->add(skill);
  return cell;
}

std::vector<AdjutantRow> adjutantRows(const std::vector<ItemData>& adjutants) {
  std::vector<AdjutantRow> rows;
  for (const auto& adjutant : adjutants) {
    // Opens a line at the start and after each full one: 12 adjutants give lines of 5, 5 and 2,
    // and an empty list gives none. The storage window relies on no line being empty.
    if (rows.empty() || rows.back().size() == adjutantsInRow) rows.emplace_back();
    rows.back().push_back(adjutant);
  }
  return rows;
}

NodeRef adjutantRow(const AdjutantRow& adjutants,
                    const std::function<bool(std::int32_t pos)>& isSelected,
                    const std::function<void(std::int32_t pos)>& tapped, float height) {
  auto line = row({.gap = 12, .padding = {6, 0}, .along = Align::Start, .height = height}, {});
  for (const auto& adjutant : adjutants) {
    auto icon = adjutantIcon(adjutant);
    icon->setName("adjutant" + std::to_string(adjutant.pos));
    icon->setSelected(isSelected(adjutant.pos));
    if (the<CommanderListManager>().adjutants.isAdjutantUsed(adjutant.pos))
      icon->setRibbon(getLang("adjutant_worn"));
    // The callback is copied into the tap, because the reference may end before the tap comes.
    // isSelected is asked only while the row is built, so a new selection needs a new row.
    onTap(*icon, [tapped, pos = adjutant.pos] { tapped(pos); }, adjutantTap);
    auto tick = isSelected(adjutant.pos) ? brassIcon("check-mark", 32) : nullptr;
    line->add(stack(
        {icon, grow(column({.padding = 4, .along = Align::End, .across = Align::Start}, {tick}))}));
  }
  line->add(space());
  return line;
}

void openAdjutantDraw() {
  // Closed first, so that the window opens anew on the draw tab even if it was showing another
  // one.
  closeModule<CommanderListMod>();
  open(CommanderListMod{CommanderListMod::adjutantDrawTab});
}

NodeRef adjutantsPage(const OfficerView& officer) {
  auto slots = row({.gap = 10, .across = Align::Fill}, {});
  // Slots are counted from 1, as slotContent expects.
  for (std::int32_t slot = 1; slot <= adjutantSlots; ++slot)
    slots->add(grow(look::inset({.padding = {10, 22}}, {slotContent(officer, slot)})));
  const auto* text = officer.isLogistics() ? "adjutant_slots_logistics" : "adjutant_slots_combat";
  return showcasePage({grow(slots), note(getLang(text))});
}

}  // namespace kite
