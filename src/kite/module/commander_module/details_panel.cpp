#include "kite/module/commander_module/details_panel.h"

#include "engine/sprite.h"
#include "kite/core/number.h"
#include "kite/event/commander.h"
#include "kite/event/role.h"
#include "kite/kit/colors.h"
#include "kite/kit/lang.h"
#include "kite/kit/module_manager.h"
#include "kite/kit/rows.h"
#include "kite/manager/commander_manager.h"
#include "kite/manager/role_manager.h"
#include "kite/module/commander_module/skill_icon.h"
#include "look/scenery/officer.h"
#include "look/scenery/spotlight.h"
#include "look/widgets/badge.h"
#include "look/widgets/item.h"
#include "look/widgets/panel.h"

namespace kite {

using namespace engine;

namespace {

constexpr float heroHeight = 430;

// A number with what it means, on a pill.
NodeRef figure(const char* icon, std::string text) {
  return look::pill({make<Sprite>(look::icon(icon, 24, {look::brassShades, 1.4f, 0})),
                     make<Label>(std::move(text), look::titleText(20))},
                    38);
}

NodeRef caption(std::string text, Color color = look::palette::ice) {
  return make<Label>(std::move(text), look::outlinedText(15, color));
}

// A way on: what lies there, and how it stands.
NodeRef card(const std::string& icon, const char* title, std::string text, int waiting,
             std::function<void()> tapped) {
  auto name = make<Label>(getLang(title), look::bodyText(look::type::rowTitle, COLOR_5));
  auto badge = make<look::Badge>(waiting);
  auto card =
      look::listRow({look::item(3, icon, {}, 64),
                     grow(column({.gap = 4, .across = Lie::Start},
                                 {name, make<Label>(std::move(text), look::quietText(16))})),
                     badge},
                    look::picture::RowKind::Normal, 88);
  onTap(*card, std::move(tapped));
  return grow(card);
}

// Below a skill: its name, or when it can be used again.
NodeRef skillState(std::int32_t id, std::function<void()> ready) {
  const auto& manager = the<CommanderManager>();
  if (manager.checkZhuDongSkillIsUse(id) != CommanderManager::SkillState::Cooling)
    return caption(getLang(config<SkillCfg>().find(id)->name));
  auto left = countdownTo(manager.getSkillCdEnd(id), formatTime, std::move(ready));
  left->setStyle(look::outlinedText(15, look::palette::amber));
  return left;
}

NodeRef effectRow(const PlayerBuff& buff) {
  const auto* coverage = config<ZengYixianshiCfg>().find(coverageOf(buff.id));
  if (!coverage) return nullptr;
  auto left = countdownTo(double(buff.time));
  left->setColor(look::palette::green);
  return look::pill({make<Sprite>(look::icon(coverage->icon, 28, {look::brassShades, 1.4f, 0})),
                     grow(make<Label>(getLang(coverage->name), look::bodyText())), left},
                    44);
}

}  // namespace

void DetailsPanel::registerAll() {
  refreshOn<PlayerAttrNotify, PlayerSkillUseRsp, PlayerSkillResetRsp, PlayerBuffAddNotify,
            PlayerBuffRemoveNotify, PlayerBuffChangeNotify, ChipSkillActivateRsp,
            ChipSkillUpgradeRsp, TalentInfoRsp, TalentAddPointRsp, TalentResetRsp,
            TalentStatusNotify>();
}

void DetailsPanel::doRefresh() {
  _room->removeChildren();
  _room->add(
      column({.gap = 12, .along = Lie::Start, .across = Lie::Fill}, {hero(), effects(), ways()}));
}

NodeRef DetailsPanel::hero() {
  auto bust = make<Sprite>(look::officerBust(int(role().touXiang), 420));
  auto figures =
      column({.gap = 8, .across = Lie::Start},
             {figure("rank-3", getLang("commander_roleLv_text", the<RoleManager>().getLevel())),
              figure("power-lightning", grouped(role().zhanDouLi)),
              figure("minions", getLang("commander_troops", role().daiBing))});
  return stack(
      {.height = heroHeight},
      {make<Sprite>(look::spotlight(5, {640, heroHeight})),
       grow(column({.along = Lie::End}, {bust})),
       grow(row({.padding = {14, 14}, .across = Lie::Start}, {figures, space(), skills()})),
       grow(column({.padding = {0, 0, 0, 12}, .along = Lie::End},
                   {look::honour(role().jueSeMing)}))});
}

NodeRef DetailsPanel::skills() {
  std::vector<NodeRef> icons;
  for (auto id : the<CommanderManager>().getZhuDongSkillsList(CommanderManager::usedSkills)) {
    auto skill = column({.gap = 4}, {skillIcon(id, 76), skillState(id, [this] { refresh(); })});
    onTap(*skill, [id] { open(SkillUseMod{id}); });
    icons.push_back(skill);
  }
  return column({.gap = 10}, std::move(icons));
}

NodeRef DetailsPanel::effects() {
  auto& manager = the<CommanderManager>();
  std::vector<NodeRef> rows{look::sectionHead(getLang("commander_effects"))};
  for (auto weapons : {CommanderManager::Weapons::Normal, CommanderManager::Weapons::Super})
    for (auto type : manager.getBuffTypeList(weapons))
      if (const auto* buff = manager.getBuffInfoByType(type)) rows.push_back(effectRow(*buff));
  if (rows.size() == 1)
    rows.push_back(make<Label>(getLang("commander_noEffects"), look::quietText()));
  return column({.gap = 8, .padding = {14, 0}, .across = Lie::Fill}, std::move(rows));
}

NodeRef DetailsPanel::ways() {
  auto& manager = the<CommanderManager>();
  const int points = manager.getTalentPoint(TroopPoints) + manager.getTalentPoint(UnitPoints);
  const auto prosperity = std::int32_t(role().fanRongLv);
  return column(
      {.gap = 8, .padding = {14, 4}, .across = Lie::Fill},
      {row({.gap = 8},
           {card("skills", "commander_skills", getLang("commander_learned", manager.countSkills()),
                 0, [] { open(SkillChipMod{}); }),
            card("tree-branch", "commander_talents", getLang("talent_left", points), points,
                 [] { open(TalentMod{}); })}),
       row({.gap = 8},
           {card("modern-city", "commander_prosperity", getLang("common_role_level", prosperity),
                 manager.checkNextCanActivate(prosperity + 1), [] { open(ProsperityMod{}); }),
            card("battery-75", "commander_energy",
                 getLang("prosperity_value", role().nengLiang, role().nengLiangMax), 0,
                 [] { the<CommanderManager>().checkBuyEnergy(); })})});
}

}  // namespace kite
