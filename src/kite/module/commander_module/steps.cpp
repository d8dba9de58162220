#include "kite/event/commander/commander.h"
#include "kite/kit/colors.h"
#include "kite/kit/parts/item_compoment.h"
#include "kite/kit/parts/page_parts.h"
#include "kite/kit/parts/rows.h"
#include "kite/kit/things.h"
#include "kite/manager/commander/commander_manager.h"
#include "kite/manager/equip/commander_equip_manager.h"
#include "kite/manager/role/role_manager.h"
#include "kite/message/bag/bag.h"
#include "kite/module/commander_module/skill_icon.h"
#include "kite/module/data_window.h"
#include "kite/module/equip_module/piece_view.h"
#include "kite/module/step_window.h"
#include "look/widgets/item.h"

// The windows in which the commander's skills, chips and equipment rise.
namespace kite {
namespace {

using namespace engine;

// Each bonus beside what it was before.
Nodes compared(const std::vector<ItemCount>& now, const std::vector<ItemCount>& next) {
  Nodes lines;
  for (std::size_t at = 0; at < next.size(); ++at)
    lines.push_back(propertyLine(next[at].id, at < now.size() ? double(now[at].count) : 0,
                                 double(next[at].count)));
  return lines;
}

// Gold may make up for missing books, but not for the player's level.
Step withBooks(Needs needs, std::string buyAlert) {
  Step step{.needs = std::move(needs), .buyAlert = std::move(buyAlert)};
  for (const auto& [kind, id, count] : step.needs)
    if (kind == NeedKind::Level && ownedAmount(kind, id) < count)
      step.blocked = getLang("commander_10176", count);
  return step;
}

std::optional<Step> nextSkillLevel(const SkillChipUpgradeMod& mod) {
  auto skill = the<CommanderManager>().chips.getChipSkill(mod.skillId);
  Step step = withBooks(nextLevelOf(skill), "SkillChipUpgradeModule:buy");
  const auto* row = config<SkillCfg>().find(skill.id);
  if (!row || step.needs.empty() || needsChips(skill)) return {};
  step.lines = {centred(getLang(row->name), look::bodyText(22, getQualityColor3b(row->pinzhi))),
                note(getLang(row->dec))};
  for (const auto& [property, value] : row->xiaoguo)
    step.lines.push_back(
        propertyLine(property, double(value * skill.lv), double(value * (skill.lv + 1))));
  step.now = skillIcon(skill, 104);
  ++skill.lv;
  step.next = skillIcon(skill, 104);
  return step;
}

NodeRef atLevel(int quality, const std::string& icon, std::int64_t level) {
  auto frame = look::item(quality, icon, {}, 104);
  frame->setLevel(getLang("codeWord_132", level));
  return frame;
}

std::optional<Step> nextCommand(const CaptainUpgradeMod&) {
  const auto level = role().tongShuai;
  Step step = withBooks(nextCommandLevel(level), "CommanderCell:buy");
  if (step.needs.empty()) return {};
  const auto gain = commandTroops(level + 1) - commandTroops(level);
  step.now = atLevel(5, "rally-the-troops", level);
  step.next = atLevel(5, "rally-the-troops", level + 1);
  step.lines = {attributeLine(getLang("talent_8"), grouped(role().daiBing),
                              grouped(role().daiBing + gain), "+" + grouped(gain), "minions")};
  return step;
}

std::optional<Step> nextModificationLevel(const ChipExUpgradeMod& mod) {
  const auto& manager = the<CommanderManager>();
  const auto level = manager.modifications.getGZXinPianLv(mod.id);
  const auto needs = nextModification(mod.id, level);
  if (needs.empty() || !manager.modifications.getGZXinPianIsActive(mod.id)) return {};
  const auto unitAt = [&](std::int64_t shown) {
    auto frame = itemIcon({mod.id, 0}, 104);
    frame->setLevel(getLang("codeWord_132", shown));
    return frame;
  };
  return Step{unitAt(level), unitAt(level + 1),
              compared(modificationBonus(mod.id, level), modificationBonus(mod.id, level + 1)),
              needs};
}

// A piece beside what it would become.
Step between(const ItemData& piece, const ItemData& raised, const std::vector<ItemCount>& price) {
  const auto part = config<EquipTableCfg>().find(piece.itemId)->buwei;
  return {pieceIcon(&piece, part, 104), pieceIcon(&raised, part, 104),
          compared(pieceBonuses(piece), pieceBonuses(raised)), needsOf(price)};
}

std::optional<Step> nextStar(const CommanderEquipStrengthMod& mod) {
  const auto* piece = the<CommanderEquipManager>().getEquipInfo(mod.pos);
  const auto* row = piece ? config<EquipTableCfg>().find(piece->itemId) : nullptr;
  if (!row || std::size_t(piece->level) >= row->qianghua_cost.size()) return {};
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
     .send = [](auto& mod) { the<CommanderManager>().chips.reqChipSkillUpgradeReq(mod.skillId); },
     .refreshOn = messages<ChipSkillUpgradeRsp, BagChangeNotify, PlayerAttrNotify>(),
     .buy =
         [](auto& mod) {
           the<CommanderManager>().chips.reqChipSkillUpgradeReq(mod.skillId, Pay::GoldForMissing);
         }});

const auto command = stepWindow<CaptainUpgradeMod>(
    {.title = "commander_command_title",
     .button = "equip_upgrade",
     .step = nextCommand,
     .send = [](auto&) { the<CommanderManager>().reqCaptainUpgradeReq(); },
     .refreshOn = messages<BagChangeNotify, PlayerAttrNotify>(),
     .buy = [](auto&) { the<CommanderManager>().reqCaptainUpgradeReq(Pay::GoldForMissing); }});

const auto modification = stepWindow<ChipExUpgradeMod>(
    {.title = "modification_title",
     .button = "equip_raise",
     .step = nextModificationLevel,
     .send =
         [](auto& mod) {
           auto& manager = the<CommanderManager>();
           manager.modifications.reqChipExUpgradeReq(
               mod.id, manager.modifications.getGZXinPianLv(mod.id) + 1);
         },
     .refreshOn = messages<ChipExUpgradeRsp, BagChangeNotify>()});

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
