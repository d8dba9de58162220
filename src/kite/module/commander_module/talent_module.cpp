#include "kite/config/breakthrough.h"
#include "kite/event/commander.h"
#include "kite/kit/alert_manager.h"
#include "kite/kit/colors.h"
#include "kite/kit/module_manager.h"
#include "kite/kit/rows.h"
#include "kite/kit/tips_word_manager.h"
#include "kite/manager/commander_manager.h"
#include "kite/manager/commander_tupo_manager.h"
#include "kite/manager/role_manager.h"
#include "kite/module/commander_module/skill_icon.h"
#include "kite/module/data_window.h"
#include "kite/rule/build.h"
#include "look/widgets/button.h"
#include "look/widgets/item.h"
#include "look/widgets/panel.h"

namespace kite {
namespace {

using namespace engine;

void askToReset() {
  const bool costs = the<CommanderManager>().getTalentReset();
  const auto* first = config<RoleTianfuCfg>().find(TroopTalent);
  ask({.name = costs ? "ZHGTalentPanel.reset" : "ZHGTalentPanel.noCostGoldReset",
       .text = costs ? getLang("talent_3", first ? first->resetcost : 0) : getLang("talent_12"),
       .still = [costs] { return the<CommanderManager>().getTalentReset() == costs; },
       .yes = [] { the<CommanderManager>().reqTalentResetReq(); },
       .noShowTip = AlertNoShowTips::NO_TIP_TODAY});
}

NodeRef points(const char* text, Points kind) {
  return look::pill({make<Label>(getLang(text), look::quietText()),
                     make<Label>(std::to_string(the<CommanderManager>().getTalentPoint(kind)),
                                 look::titleText(22))},
                    44);
}

NodeRef header() {
  return row(
      {.gap = 10, .padding = {14, 14, 14, 0}},
      {points("talent_troopPoints", TroopPoints), points("talent_unitPoints", UnitPoints), space(),
       look::button(getLang("talent_reset"), askToReset,
                    {.kind = look::ButtonKind::Blue, .width = 120})});
}

// What a talent gives now, and one level higher.
NodeRef gives(std::int32_t talent, std::int32_t level) {
  if (talent == TroopTalent) {
    const auto now = talentTroops(level), next = talentTroops(std::min(level + 1, MaxLv));
    return attributeLine(getLang("talent_8"), std::to_string(now), std::to_string(next));
  }
  std::vector<NodeRef> lines;
  const auto now = talentBonus(talent, level);
  const auto next = talentBonus(talent, std::min(level + 1, MaxLv));
  for (std::size_t at = 0; at < next.size(); ++at)
    lines.push_back(propertyLine(next[at].id, at < now.size() ? double(now[at].count) : 0,
                                 double(next[at].count)));
  return column({.gap = 4, .across = Lie::Fill}, std::move(lines));
}

NodeRef talentRow(const RoleTianfuCfg& talent) {
  const auto level = the<CommanderManager>().getTalentInfo(talent.id);
  auto raise = look::button(
      "+1", [id = talent.id] { the<CommanderManager>().reqTalentAddPointReq(id); }, {.width = 76});
  raise->setGray(!the<CommanderManager>().canRaise(talent.id));
  auto icon = look::item(4, talent.icon);
  icon->setLevel(std::to_string(level));
  return infoRow({.left = icon,
                  .title = getLang(talent.name),
                  .under = row({.width = 390}, {grow(gives(talent.id, level))}),
                  .right = raise});
}

// One of the tree: what it gives, or what has to come first.
NodeRef nodeRow(const SilingTianfuCfg& node) {
  const auto* skill = config<SkillCfg>().find(node.id);
  if (!skill) return nullptr;
  const auto level = the<CommanderManager>().getTalentInfo(node.id);
  auto raise = look::button(
      "+1", [id = node.id] { the<CommanderManager>().reqTalentAddPointReq(id); }, {.width = 76});
  raise->setGray(!the<CommanderManager>().canRaise(node.id));
  auto icon = look::item(skill->pinzhi, skill->icon);
  icon->setLevel(getLang("common_10065", level, skill->lv_max));
  setGray(*icon, level == 0);
  std::string text = skillText(node.id, std::max(1, level));
  if (role().SilingDengJi < node.lv_kaiqi)
    text = colored(getLang("commander_10252", node.lv_kaiqi), COLOR_6);
  return infoRow({.left = icon, .title = getLang(skill->name), .text = text, .right = raise});
}

std::vector<SilingTianfuCfg> tree() {
  std::vector<SilingTianfuCfg> rows;
  for (const auto& row : config<SilingTianfuCfg>()) rows.push_back(row);
  return rows;
}

bool isTreeOpen() {
  if (the<CommanderTuPoManager>().getTaskStateByType(Chain::Talents)) return true;
  the<TipsWordManager>().showKey("talent_treeClosed");
  return false;
}

std::vector<RoleTianfuCfg> talents() {
  std::vector<RoleTianfuCfg> rows;
  for (const auto& row : config<RoleTianfuCfg>()) rows.push_back(row);
  return rows;
}

}  // namespace

const auto talentWindow = dataWindow<TalentMod>(
    {.title = "talent_1",
     .header = header,
     .tabs = {{"commander_10247",
               listPage(talents, talentRow, {},
                        {.heights = ListStyle::Heights::Own, .gap = 8, .padding = 14})},
              {.label = "commander_10248", .page = listPage(tree, nodeRow), .gate = isTreeOpen}},
     .refreshOn =
         messages<TalentInfoRsp, TalentAddPointRsp, TalentResetRsp, TalentStatusNotify>()});

}  // namespace kite
