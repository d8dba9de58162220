#include "kite/event/commander.h"
#include "kite/kit/alert_manager.h"
#include "kite/kit/colors.h"
#include "kite/kit/costs.h"
#include "kite/kit/module_manager.h"
#include "kite/kit/rows.h"
#include "kite/manager/commander_manager.h"
#include "kite/message/bag.h"
#include "kite/module/commander_module/skill_icon.h"
#include "kite/module/data_window.h"
#include "look/widgets/button.h"
#include "look/widgets/item.h"

namespace kite {
namespace {

using namespace engine;

// The first position without its chip; 0 when nothing is missing.
std::int32_t emptyPosition(const ChipSkill& skill) {
  if (chipGroup(skill.id) == ChipGroup::General) return 0;
  for (std::int32_t position = 1; position <= 4; ++position)
    if (!hasChip(skill, position)) return position;
  return 0;
}

// The four chips, those that are missing in grey, and what the next one costs.
NodeRef chips(const ChipSkill& skill) {
  const auto* row = config<XinPianSkillCfg>().find(skill.id);
  const auto next = emptyPosition(skill);
  if (next == 0) return nullptr;
  std::vector<NodeRef> all;
  for (std::int32_t position = 1; position <= 4; ++position) {
    const Thing chip = itemThing(row->newcost[std::size_t(position) - 1].id);
    auto icon = look::item(chip.quality, chip.icon, {}, 40);
    setGray(*icon, !hasChip(skill, position));
    all.push_back(icon);
  }
  const auto& cost = row->newcost[std::size_t(next) - 1];
  auto price = make<Label>("", look::bodyText(17));
  price->setRich(costText(itemThing(cost.id).owned, cost.count));
  all.push_back(price);
  return engine::row({.gap = 6}, std::move(all));
}

void addChip(std::int32_t skillId, std::int32_t position) {
  const auto& cost = config<XinPianSkillCfg>().find(skillId)->newcost[std::size_t(position) - 1];
  if (itemThing(cost.id).owned < cost.count) return doNotEnoughItem(cost.id);
  the<CommanderManager>().reqChipSkillActivateReq(skillId, position);
}

NodeRef skillRow(std::int32_t id) {
  const auto* known = the<CommanderManager>().getChipSkillInfo(id);
  const ChipSkill skill = known ? *known : ChipSkill{id};
  const auto position = emptyPosition(skill);
  NodeRef button;
  if (position > 0) {
    button = look::button(getLang("commander_activate"), [=] { addChip(id, position); },
                          {.kind = look::ButtonKind::Blue, .width = 150});
  } else if (!nextLevelOf(skill).empty()) {
    button = look::button(getLang("equip_raise"), [id] { open(SkillChipUpgradeMod{id}); },
                          {.width = 150});
  }
  return infoRow({.left = skillIcon(skill, 80),
                  .title = skillTitle(id),
                  .text = skillText(id, levelOf(skill)),
                  .under = chips(skill),
                  .right = button});
}

Tab tab(std::string label, std::int32_t list) {
  return {std::move(label),
          listPage([=] { return the<CommanderManager>().getZhuDongSkillsList(list); }, skillRow, {},
                   {.heights = ListStyle::Heights::Own, .gap = 8, .padding = 14})};
}

}  // namespace

const auto skills = dataWindow<SkillChipMod>(
    {.title = "commander_skillList",
     .tabs = {tab("commander_tab_used", CommanderManager::usedSkills),
              tab("commander_tab_lasting", 4)},
     .refreshOn = messages<ChipSkillInfoRsp, ChipSkillActivateRsp, ChipSkillUpgradeRsp,
                           PlayerSkillResetRsp, BagChangeNotify>()});

}  // namespace kite
