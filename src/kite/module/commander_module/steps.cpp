#include "kite/event/commander.h"
#include "kite/kit/colors.h"
#include "kite/kit/rows.h"
#include "kite/manager/commander_equip_manager.h"
#include "kite/manager/commander_manager.h"
#include "kite/message/bag.h"
#include "kite/module/commander_module/piece_view.h"
#include "kite/module/commander_module/skill_icon.h"
#include "kite/module/data_window.h"
#include "kite/module/step_window.h"

// The windows in which the commander's skills and equipment rise.
namespace kite {
namespace {

using namespace engine;

NodeRef centred(std::string text, Color color) {
  return row({make<Label>(std::move(text), look::bodyText(18, color))});
}

std::optional<Step> nextSkillLevel(const SkillChipUpgradeMod& mod) {
  const auto* known = the<CommanderManager>().getChipSkillInfo(mod.skillId);
  ChipSkill skill = known ? *known : ChipSkill{mod.skillId};
  Step step{.needs = nextLevelOf(skill)};
  if (step.needs.empty()) return {};
  if (skill.lv > 0) step.lines.push_back(centred(skillText(skill.id, skill.lv), COLOR_1));
  step.now = skillIcon(skill, 104);
  ++skill.lv;
  step.next = skillIcon(skill, 104);
  step.lines.push_back(centred(skillText(skill.id, skill.lv), COLOR_2));
  return step;
}

// A piece beside what it would become.
Step between(const ItemData& piece, const ItemData& raised, const std::vector<ItemCount>& price) {
  const auto part = config<EquipTableCfg>().find(piece.itemId)->buwei;
  Step step{.now = pieceIcon(&piece, part, 104),
            .next = pieceIcon(&raised, part, 104),
            .needs = needsOf(price)};
  const auto now = pieceBonuses(piece), next = pieceBonuses(raised);
  for (std::size_t at = 0; at < next.size(); ++at)
    step.lines.push_back(propertyLine(next[at].id, at < now.size() ? double(now[at].count) : 0,
                                      double(next[at].count)));
  return step;
}

std::optional<Step> nextStar(const CommanderEquipStrengthMod& mod) {
  const auto* piece = the<CommanderEquipManager>().getEquipInfo(mod.pos);
  const auto* row = piece ? config<EquipTableCfg>().find(piece->itemId) : nullptr;
  if (!row || piece->level >= row->qianghua_max) return {};
  ItemData raised = *piece;
  ++raised.level;
  return between(*piece, raised, row->qianghua_cost[std::size_t(piece->level)]);
}

std::optional<Step> nextUpgrade(const CommanderEquipUpgradeMod& mod) {
  const auto* piece = the<CommanderEquipManager>().getEquipInfo(mod.pos);
  const auto* row = piece ? config<EquipTableCfg>().find(piece->itemId) : nullptr;
  const auto* next = row ? config<EquipQianghuaCfg>().find(piece->diy + 1) : nullptr;
  if (!next) return {};
  ItemData raised = *piece;
  ++raised.diy;
  const auto quality = std::size_t(row->pinzhi) - 1;
  Step step = between(*piece, raised, next->cost.at(quality));
  step.lines.push_back(attributeLine(getLang("equip_chance"),
                                     propertyValueText(2, double(next->probability.at(quality)))));
  return step;
}

std::optional<Step> nextQuality(const CommanderEquipUpQualityMod& mod) {
  const auto* piece = the<CommanderEquipManager>().getEquipInfo(mod.pos);
  if (!piece || !mayRaiseQuality(*piece)) return {};
  const auto& row = *config<EquipTableCfg>().find(piece->itemId);
  ItemData raised = *piece;
  raised.extList1 = {row.pinzhi + 1};
  return between(*piece, raised, row.shengpin_cost1);
}

const auto skill = stepWindow<SkillChipUpgradeMod>(
    {.title = "commander_upgrade_title",
     .button = "equip_raise",
     .step = nextSkillLevel,
     .send = [](auto& mod) { the<CommanderManager>().reqChipSkillUpgradeReq(mod.skillId); },
     .refreshOn = messages<ChipSkillUpgradeRsp, BagChangeNotify>()});

const auto star = stepWindow<CommanderEquipStrengthMod>(
    {.title = "equip_strength_title",
     .button = "equip_raise",
     .step = nextStar,
     .send = [](auto& mod) { the<CommanderEquipManager>().reqCmderEquipStrengthReq(mod.pos); },
     .refreshOn = messages<CmderEquipBagNotify, BagChangeNotify>()});

const auto upgrade = stepWindow<CommanderEquipUpgradeMod>(
    {.title = "equip_upgrade_title",
     .button = "equip_raise",
     .step = nextUpgrade,
     .send = [](auto& mod) { the<CommanderEquipManager>().reqCmderEquipUpgradeReq(mod.pos); },
     .refreshOn = messages<CmderEquipBagNotify, BagChangeNotify>()});

const auto quality = stepWindow<CommanderEquipUpQualityMod>(
    {.title = "equip_quality_title",
     .button = "equip_raise",
     .step = nextQuality,
     .send = [](auto& mod) { the<CommanderEquipManager>().reqCmderEquipUpQualityReq(mod.pos); },
     .refreshOn = messages<CmderEquipBagNotify, BagChangeNotify>()});

}  // namespace
}  // namespace kite
