/*
 * Draws an officer's tactics: icon, name, properties and training progress, and the page with a
 * row for each slot. A tap on a row opens the details of the tactic in it, or the choice of one if
 * the slot is free. The drawing functions work from a tactic's table row and its level or held
 * record alone.
 */
#include "kite/module/officer_module/tactic/tactic_parts.h"

#include "kite/config/commander/breakthrough.h"
#include "kite/kit/parts/rows.h"
#include "kite/kit/text/list_text.h"
#include "kite/module/showcase.h"
#include "look/widgets/bar.h"

namespace kite {

using namespace engine;

namespace {

// One slot, as a row that a tap leads on from: to the tactic, or to those that the officer can
// learn.
NodeRef slotRow(const GeneralInfo& officer, std::int32_t slot) {
  constexpr float icon = look::measure::itemAsReward;
  const auto* held = tacticInSlot(officer, slot);
  // A held tactic whose id has no row in the table is treated like a free slot.
  const auto* tactic = held ? config<JGzhanshuCfg>().find(held->id) : nullptr;
  if (!tactic) {
    return infoRow({.left = look::freePlace(icon),
                    .title = getLang("commanderList_1131"),
                    .text = colored(getLang("commanderList_1150"), COLOR_2),
                    .tapped = [mod = TacticMod{officer.id, slot}] { open(mod); }});
  }
  // The dot marks a finished training only, while the bar below appears in any state but Idle, so
  // a trained tactic has both.
  const bool isTrained = held->state == int(TacticState::Trained);
  return infoRow(
      {.left = withDot(tacticIcon(*tactic, held->lv, icon), isTrained),
       .title = colored(tacticName(*tactic, held), COLOR_5),
       .text = held->lv == 0 ? getLang("commanderList_1151")
                             : getTacticPropertyDes(*tactic, held->lv, ", "),
       .under = held->state != int(TacticState::Idle) ? trainingBar(*tactic, *held, 320) : nullptr,
       .tapped = [mod = TacticDetailMod{officer.id, tactic->id, slot}] { open(mod); }});
}

}  // namespace

std::optional<Node::Filter> getTacticBorderColor(std::int32_t lv) {
  // Six filters for levels 0 to 5. Level -1 or 6 gives nothing, and tacticIcon then draws the
  // ground gray.
  constexpr Node::Filter colors[] = {{1, 1, 1},          {0.6f, 1.2f, 0.5f}, {0.5f, 1, 1.5f},
                                     {1.1f, 0.7f, 1.4f}, {1.5f, 0.83f, 0},   {1, 0.2f, 0.2f}};
  return lv >= 0 && lv < std::ssize(colors) ? std::optional(colors[lv]) : std::nullopt;
}

NodeRef tacticIcon(const JGzhanshuCfg& tactic, std::int32_t lv, float side) {
  auto icon = look::item(1, {}, {}, side);
  icon->setIcon(tactic.icon, look::palette::brass3);
  icon->ground().setFilter(getTacticBorderColor(lv).value_or(Node::Filter{.gray = true}));
  return icon;
}

std::string tacticName(const JGzhanshuCfg& tactic, const TacticInfo* held) {
  // Without a held record there is no level to tell, so the name stands alone.
  return getLang(tactic.name) + (held ? " " + getLang("codeWord_132", held->lv) : "");
}

std::string getTacticPropertyDes(const JGzhanshuCfg& tactic, std::int32_t lv,
                                 std::string separator) {
  // An empty separator asks for the one of the current language, followed by a space.
  if (separator.empty()) separator = getLang("common_10034") + " ";
  std::string text;
  const auto addTalent = [&](const std::string& key, std::int64_t each) {
    // A bonus of zero or less adds no text. The others grow with the level: 3 at level 4 is
    // written as +12.
    if (each <= 0) return;
    text += getLang(key) + " " + uncapitalized(getLang("commanderList_1069")) + " +" +
            std::to_string(each * lv) + separator;
  };
  for (const auto& property : CHECK_PRO)
    addTalent("property_" + std::string(property.name), tactic.*property.bonus);
  addTalent("property_daibing", tactic.daibing);
  for (const auto& [id, each] : tactic.shuxing) text += propertyText({{id, each * lv}}) + separator;
  // With a line break as separator and no entries in shuxing, the last break stays at the end of
  // the text.
  const bool keepsLineBreak = separator == "\n" && tactic.shuxing.empty();
  // Each part was appended with the separator behind it, so exactly that much is cut off; an empty
  // text has nothing to cut.
  if (!text.empty() && !keepsLineBreak) text.resize(text.size() - separator.size());
  return text;
}

NodeRef trainingBar(const JGzhanshuCfg& tactic, const TacticInfo& held, float width) {
  const auto* task = tacticTask(tactic, held.lv);
  // No bar without a task or with a target of zero or less, so callers must be ready for a null
  // node.
  if (!task || task->canshu <= 0) return nullptr;
  const auto value = double(held.value), target = double(task->canshu);
  return look::bar({.width = width, .height = 26}, value, target,
                   formatNumber(value) + " / " + formatNumber(target));
}

NodeRef tacticsPage(const OfficerView& officer) {
  Nodes lines;
  // Slots are counted from 1, and the same number goes to tacticInSlot and to the windows that a
  // row opens.
  for (std::int32_t slot = 1; slot <= tacticSlots; ++slot)
    lines.push_back(grow(slotRow(officer.info, slot)));
  lines.push_back(note(getLang("tactic_slots_text")));
  return showcasePage(std::move(lines));
}

}  // namespace kite
