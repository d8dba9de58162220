/*
 * Builds the contents of the technology window's alerts: raising a skill, the slots of a tree, the
 * skills for one slot and the achievements of a tree. A sheet is drawn from the state at the
 * moment of the call and does not follow later changes, so whoever shows it must build it again
 * after an answer. The player's choices leave through requests to the manager, except that a tap
 * on a usable slot dispatches the event that opens the picker.
 */
#include "kite/config/role/role.h"
#include "kite/kit/parts/costs.h"
#include "kite/kit/parts/item_compoment.h"
#include "kite/kit/parts/press_unless.h"
#include "kite/module/armory_module/tech/tech_panels.h"
#include "kite/module/step_window.h"
#include "look/widgets/bar.h"

namespace kite {
namespace {

using namespace engine;

ArmyTechManager& manager() { return the<ArmyTechManager>(); }
const ArmyTechState& tech() { return manager().state(); }
std::string levelText(std::int64_t level) {
  return getLang("common_lv2") + " " + std::to_string(level);
}

// A property missing from the table gets an empty name.
std::string propertyName(std::int32_t property) {
  const auto* row = config<ShuXingBiaoCfg>().find(property);
  return row ? getLang(row->attrDes) : "";
}

// One or two effects stand below each other, more than two in pairs.
std::string effectText(const std::vector<ItemCount>& effects) {
  std::string text;
  for (std::size_t i = 0; i < effects.size(); ++i) {
    // Of four effects the second and fourth follow a space and the third a line break, which makes
    // two lines of two. With two effects the size test fails, so the second gets its own line.
    if (i > 0) text += effects.size() > 2 && i % 2 == 1 ? " " : "\n";
    text +=
        propertyName(effects[i].id) + " +" + propertyText(effects[i].id, double(effects[i].count));
  }
  return text;
}

// One effect of a skill as a bar: filled to its value now, marked ahead to its value at the next
// level, and measured against the top level. With 50 now, 60 next and 200 at the top, a quarter is
// filled and the mark reaches 30 percent. `index` must be valid in `top`; it is not checked here.
NodeRef effectBar(std::size_t index, const jungongKJCfg* now, const jungongKJCfg* next,
                  const jungongKJCfg& top) {
  // `now` is null when the current level has no row and `next` is null at the top. A lower level
  // may also list fewer effects. Each case counts as 0.
  const auto valueIn = [index](const jungongKJCfg* row) {
    return row && index < row->xiaoguo.size() ? double(row->xiaoguo[index].count) : 0;
  };
  // Taken from the top row, since the others may lack this effect. Values are matched by position,
  // so the rows of one skill must list their effects in the same order.
  const auto property = top.xiaoguo[index].id;
  const auto values =
      propertyText(property, valueIn(now)) + " / " + propertyText(property, valueIn(&top));
  auto bar = look::bar({}, valueIn(now), valueIn(&top));
  bar->setAhead(valueIn(next), valueIn(&top));
  auto name = look::quietText();
  name.width = 170;
  return row({.gap = 8}, {make<Label>(propertyName(property) + getLang("common_10022"), name),
                          grow(bar), make<Label>(values, look::bodyText())});
}

NodeRef skillRow(std::int32_t skill, NodeRef right, std::function<void()> tapped = {}) {
  // Without a row for the current level, the title and text stay empty and only the icon tells
  // which skill it is.
  const auto* row = techLevelRow(skill, tech().levelOf(skill));
  return infoRow({.left = techSkillIcon(skill, look::measure::itemInRow),
                  .title = row ? getLang(row->name) : "",
                  .text = row ? effectText(row->xiaoguo) : "",
                  .right = std::move(right),
                  .tapped = std::move(tapped)});
}

NodeRef achievementCell(const JG_kejishuCfg& tree, const TechAchievement& achievement,
                        std::int32_t points) {
  // Equal points are enough: 30 of 30 is reached. The same colour then marks both the progress and
  // the label at the right.
  const bool isReached = achievement.points <= points;
  const Color color = isReached ? COLOR_2 : COLOR_6;
  std::string bonus = getLang("army_tech_11"), units = getLang("army_tech_9");
  for (const auto& one : achievement.bonus) bonus += "\n" + colored(propertyText({one}), COLOR_1);
  for (const auto unit : achievement.units) units += "\n" + colored(itemThing(unit).name, COLOR_1);
  const auto progress = getLang("army_tech_12", formatText("%d/%d", points, achievement.points));
  return look::panel(
      {.gap = 8, .padding = 12, .across = Align::Fill},
      {row({.gap = 12},
           {itemIcon({tree.icon, 0}, 72),
            grow(column({.gap = 4, .across = Align::Start},
                        {make<Label>(getLang(achievement.title) + " " + getLang(tree.name),
                                     look::bodyText(21, getQualityColor3b(tree.pinzhi))),
                         richText(getLang("commander_10056") + getLang("common_10022") + " " +
                                  colored(progress, color))})),
            make<Label>(getLang(isReached ? "research_9" : "commander_10078"),
                        look::bodyText(19, color))}),
       row({.across = Align::Start}, {grow(richText(bonus)), grow(richText(units))})});
}

}  // namespace

NodeRef techUpgradeSheet(std::int32_t skill) {
  const auto* first = techLevelRow(skill, 1);
  // The first row tells how many levels there are, and the row of that last level gives the full
  // scale for the bars. If either is missing there is no sheet.
  const auto* top = first ? techLevelRow(skill, first->lvl_max) : nullptr;
  if (!top) return nullptr;
  const auto level = tech().levelOf(skill);
  // Either may be null. A missing `next` is what marks the top level from here on: it takes away
  // the costs and turns the button gray.
  const auto *now = techLevelRow(skill, level), *next = techLevelRow(skill, level + 1);
  // Before the first level is learned the notes below describe level 1.
  const auto& shown = now ? *now : *first;

  Nodes parts{infoRow(
      {.left = techSkillIcon(skill, look::measure::itemInRow),
       .title = getLang(first->name),
       .text = levelText(level) + (next ? " → " + colored(levelText(level + 1), COLOR_2) : "")})};
  // Goes by the top row, so an effect that only begins at a later level already shows, with 0 as
  // its present value.
  for (std::size_t i = 0; i < top->xiaoguo.size(); ++i)
    parts.push_back(effectBar(i, now, next, *top));
  if (!tech().placeOf(skill)) parts.push_back(note(getLang("army_tech_unequipped")));
  // Only the first entry of gz_xiaoguo is looked up, and the note is left out when the list is
  // empty or the recipe is unknown.
  if (const auto* recipe = shown.gz_xiaoguo.empty()
                               ? nullptr
                               : config<JG_gaizhuangCfg>().find(shown.gz_xiaoguo.front()))
    parts.push_back(note(getLang("army_tech_14", itemThing(recipe->weapon_id).name)));
  // The conditions are listed only while level 1 itself is barred. Later levels are checked by the
  // button.
  if (!tech().meetsPrerequisites(skill, 1)) {
    parts.push_back(look::sectionHead(getLang("army_tech_8")));
    for (const auto& [other, needed] : shown.qianzhi_keji)
      if (const auto* row = techLevelRow(other, 1))
        parts.push_back(condition(getLang(row->name) + " " + levelText(needed),
                                  tech().levelOf(other) >= needed));
  }
  const auto needs = next ? needsOf(next->xiaohao) : Needs();
  if (next) parts.push_back(costStrip(needs));
  auto raise = wideButton(next ? "common_upgrade_text" : "common_10075", {});
  // The test is for the level to be gained: at level 4 it asks for the prerequisites of level 5.
  // An empty text means no objection. The request is handed to payFor together with the costs, not
  // sent straight away.
  if (next)
    pressUnless([=] { return tech().meetsPrerequisites(skill, level + 1) ? "" : "error_21402"; },
                raise, [=] { payFor(needs, [skill] { manager().reqUpgradeSkill(skill); }); });
  else
    raise->setGray(true);
  parts.push_back(row({raise}));
  return sheet(std::move(parts));
}

NodeRef techSlotsSheet(std::int32_t treeId) {
  const auto* tree = config<JG_kejishuCfg>().find(treeId);
  if (!tree) return nullptr;
  Nodes parts{infoRow({.left = itemIcon({tree->icon, 0}),
                       .title = manager().getTreeName(*tree),
                       .under = treePointsBar(*tree)})};
  // Slots count from 1 and run to techSlots, so locked ones are shown with a padlock instead of
  // being left out. With a slot count of 2, slots 1 and 2 can be tapped and the rest cannot.
  for (std::int32_t slot = 1; slot <= techSlots; ++slot) {
    const auto skill = tech().skillIn(treeId, slot);
    // Passes on the skill now in the slot, 0 if it is empty, and the picker hands it to the
    // manager when it asks for the candidates.
    const auto pick = [=] {
      dispatchEvent(EventName::OPEN_SELECTED_ARMYEQUIP_ALERT{treeId, slot, skill});
    };
    if (slot > manager().getSlotCount(*tree)) {
      parts.push_back(look::inset(
          {.height = 56},
          {row({.gap = 8}, {brassIcon("padlock", 32),
                            make<Label>(getLang("army_tech_slot_none"), look::quietText())})}));
    } else {
      parts.push_back(skill != 0 ? skillRow(skill, nullptr, pick)
                                 : infoRow({.left = look::freePlace(),
                                            .text = getLang("army_tech_slot_empty"),
                                            .tapped = pick}));
    }
    // Each branch above adds exactly one part, so the last one is this slot's row.
    parts.back()->setName("techSlot" + std::to_string(slot));
  }
  return sheet({scrollBeyond(840, column({.gap = 8, .across = Align::Fill}, std::move(parts)))});
}

// Each candidate falls into one of three cases: in this slot, with a button to take it off; in
// another slot, with a label and no button; or in none, with a button to equip it.
NodeRef techPickerSheet(const EventName::OPEN_SELECTED_ARMYEQUIP_ALERT& slot) {
  Nodes rows;
  for (const auto skill : tech().candidates(slot.treeId, slot.curId)) {
    const auto place = tech().placeOf(skill);
    // Slots are numbered from 1 in each tree, so the position alone is not enough: a skill in slot
    // 2 of tree 7 is elsewhere when the picker serves slot 2 of tree 9.
    const bool isHere = place && place->treeId == slot.treeId && place->pos == slot.pos;
    if (place && !isHere) {
      rows.push_back(skillRow(skill, make<Label>(getLang("army_tech_13"), look::quietText())));
      continue;
    }
    rows.push_back(skillRow(
        skill,
        look::button(
            getLang(isHere ? "equip_take_off" : "common_equip"),
            [=] { manager().reqEquipArmyTech(slot.pos, isHere ? 0 : skill, slot.treeId); },
            {.kind = isHere ? look::ButtonKind::Blue : look::ButtonKind::Yellow, .width = 140})));
  }
  // An empty list gets a note, so that the alert does not open blank.
  if (rows.empty()) rows.push_back(note(getLang("army_tech_none_free")));
  return sheet({scrollBeyond(700, column({.gap = 8, .across = Align::Fill}, std::move(rows)))});
}

NodeRef techTargetSheet(const EventName::OPEN_TARGET_ALERT& target) {
  const auto* tree = config<JG_kejishuCfg>().find(target.treeId);
  if (!tree) return nullptr;
  Nodes cells;
  // Entries at 0 points are skipped. The progress uses the points carried by the event, so it
  // shows the count at the time of the tap.
  for (const auto& achievement : achievementsOf(*tree))
    if (achievement.points != 0) cells.push_back(achievementCell(*tree, achievement, target.pt));
  return sheet({scrollBeyond(800, column({.gap = 8, .across = Align::Fill}, std::move(cells)))});
}

}  // namespace kite
