#include "kite/module/officer_module/tactic/tactic_parts.h"

#include "kite/config/commander/breakthrough.h"
#include "kite/module/showcase.h"
#include "look/widgets/bar.h"

namespace kite {

using namespace engine;

namespace {

constexpr float slotIcon = 120, slotWidth = 176;

NodeRef slotText(const std::string& text, float size, Color color) {
  auto style = look::bodyText(size, color);
  style.width = slotWidth;
  style.align = Align::Centre;
  return make<Label>(text, style);
}

Nodes slotContent(const JGzhanshuCfg* tactic, const TacticInfo* held) {
  if (!tactic) {
    return {look::freePlace(slotIcon), slotText(getLang("commanderList_1131"), 20, COLOR_1),
            slotText(getLang("commanderList_1150"), 17, COLOR_2)};
  }
  const bool isTrained = held->state == int(TacticState::Trained);
  return {withDot(tacticIcon(*tactic, held->lv, slotIcon), isTrained),
          slotText(tacticName(*tactic, held), 20, COLOR_5),
          held->lv == 0 ? slotText(getLang("commanderList_1151"), 17, COLOR_5)
                        : slotText(getTacticPropertyDes(*tactic, held->lv, "\n"), 16, COLOR_1),
          held->state != int(TacticState::Idle) ? trainingBar(*tactic, *held, slotWidth) : nullptr};
}

NodeRef slotCell(const GeneralInfo& officer, std::int32_t slot) {
  const auto* held = tacticInSlot(officer, slot);
  const auto* tactic = held ? config<JGzhanshuCfg>().find(held->id) : nullptr;
  auto cell = look::inset({.gap = 14, .padding = {4, 100, 4, 22}, .along = Lie::Start},
                          slotContent(tactic, held));
  const auto tapped = [officerId = officer.id, id = tactic ? tactic->id : 0, slot] {
    id != 0 ? open(TacticDetailMod{officerId, id, slot}) : open(TacticMod{officerId, slot});
  };
  onTap(*cell, tapped, {.limit = 15});
  return grow(cell);
}

}  // namespace

std::optional<Node::Filter> getTacticBorderColor(std::int32_t lv) {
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
  return getLang(tactic.name) + (held ? " " + getLang("codeWord_132", held->lv) : "");
}

std::string getTacticPropertyDes(const JGzhanshuCfg& tactic, std::int32_t lv,
                                 std::string separator) {
  if (separator.empty()) separator = getLang("common_10034") + " ";
  std::string text;
  const auto addTalent = [&](const std::string& key, std::int64_t each) {
    if (each <= 0) return;
    text += getLang(key) + " " + getLang("commanderList_1069") + " +" + std::to_string(each * lv) +
            separator;
  };
  for (const auto& property : CHECK_PRO)
    addTalent("property_" + std::string(property.name), tactic.*property.bonus);
  addTalent("property_daibing", tactic.daibing);
  for (const auto& [id, each] : tactic.shuxing) text += propertyText({{id, each * lv}}) + separator;
  const bool keepsLineBreak = separator == "\n" && tactic.shuxing.empty();
  if (!text.empty() && !keepsLineBreak) text.resize(text.size() - separator.size());
  return text;
}

NodeRef trainingBar(const JGzhanshuCfg& tactic, const TacticInfo& held, float width) {
  const auto* task = tacticTask(tactic, held.lv);
  if (!task || task->canshu <= 0) return nullptr;
  const auto value = double(held.value), target = double(task->canshu);
  return look::bar({.width = width, .height = 26}, value, target,
                   formatNumber(value) + "/" + formatNumber(target));
}

NodeRef tacticsPage(const OfficerView& officer) {
  auto slots = row({.gap = 8, .across = Lie::Fill}, {});
  for (std::int32_t slot = 1; slot <= tacticSlots; ++slot) slots->add(slotCell(officer.info, slot));
  return showcasePage({grow(slots), note(getLang("tactic_slots_text"))});
}

}  // namespace kite
