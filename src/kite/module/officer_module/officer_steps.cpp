#include "kite/event/officer.h"
#include "kite/kit/rows.h"
#include "kite/manager/commander_list_manager.h"
#include "kite/message/bag.h"
#include "kite/module/data_window.h"
#include "kite/module/officer_module/officer_card.h"
#include "kite/module/step_window.h"

// The windows in which an officer rises: his level, his quality, his skills.
namespace kite {
namespace {

std::optional<OfficerView> serving(std::int32_t id) {
  auto officer = the<CommanderListManager>().getCommanderDetailInfo(id);
  return officer && officer->recruit ? officer : std::nullopt;
}

Step between(const OfficerView& officer, const OfficerView& raised, Needs needs) {
  Step step{.now = officerCard(officer), .next = officerCard(raised), .needs = std::move(needs)};
  const auto now = propertiesOf(officer), next = propertiesOf(raised);
  for (std::size_t i = 0; i < now.size(); ++i) {
    if (now[i].base > 0)
      step.lines.push_back(
          propertyLine(now[i].propId, double(now[i].bonus), double(next[i].bonus)));
  }
  return step;
}

std::optional<Step> nextLevel(const NewCommanderUpgradeMod& mod) {
  const auto officer = serving(mod.id);
  if (!officer || officer->info.lv >= highestOfficerLevel()) return {};
  const auto lv = officer->info.lv + 1;
  return between(*officer, atLevel(*officer, lv), levelPrice(lv));
}

std::optional<Step> nextQuality(const NewCommanderAdvanceMod& mod) {
  const auto officer = serving(mod.id);
  if (!officer || officer->info.qual >= GENERAL_MAX_QUALITY) return {};
  const auto qual = officer->info.qual + 1;
  return between(*officer, atQuality(*officer, qual), qualityPrice(qual));
}

std::optional<Step> nextSkillLevel(const SkillLvUpMod& mod) {
  const auto officer = serving(mod.id);
  if (!officer) return {};
  for (auto skill : skillsOf(*officer)) {
    if (skill.pos != mod.pos || skill.lv >= skill.top) continue;
    Step step{.needs = skillPrice(skill)};
    if (skill.lv >= skillLimit(officer->info.qual)) step.blocked = getLang("commanderList_1033");
    const auto icon = [&] { return skillIcon(skill, look::measure::itemAsReward); };
    const auto text = [&] {
      return engine::make<engine::Label>(skillText(skill), look::bodyText());
    };
    step.now = icon();
    if (skill.lv > 0) step.lines.push_back(engine::row({text()}));
    ++skill.lv;
    step.next = icon();
    auto raised = text();
    raised->setColor(look::palette::green);
    step.lines.push_back(engine::row({raised}));
    return step;
  }
  return {};
}

const auto level = stepWindow<NewCommanderUpgradeMod>(
    {.title = "commanderList_1009",
     .button = "commanderList_1009",
     .step = nextLevel,
     .send = [](auto& mod) { the<CommanderListManager>().reqUpgrade(mod.id); },
     .refreshOn = messages<GeneralInfoRsp, GeneralUpgradeRsp, BagChangeNotify>()});

const auto quality = stepWindow<NewCommanderAdvanceMod>(
    {.title = "commanderList_1087",
     .button = "equip_advance",
     .step = nextQuality,
     .send = [](auto& mod) { the<CommanderListManager>().reqUpQual(mod.id); },
     .refreshOn = messages<GeneralInfoRsp, GeneralUpQualRsp, BagChangeNotify>()});

const auto skill = stepWindow<SkillLvUpMod>(
    {.title = "commander_10020",
     .button = "commander_10020",
     .step = nextSkillLevel,
     .send = [](auto& mod) { the<CommanderListManager>().reqUpSkill(mod.id, mod.pos); },
     .refreshOn = messages<GeneralInfoRsp, GeneralUpSkillRsp, BagChangeNotify>()});

}  // namespace
}  // namespace kite
