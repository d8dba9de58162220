#include "kite/core/number.h"
#include "kite/event/officer/officer.h"
#include "kite/kit/audio_manager.h"
#include "kite/kit/parts/page_parts.h"
#include "kite/kit/parts/rows.h"
#include "kite/kit/screen/module_manager.h"
#include "kite/kit/screen/tips_word_manager.h"
#include "kite/manager/officer/commander_list_manager.h"
#include "kite/message/bag/bag.h"
#include "kite/module/data_window.h"
#include "kite/module/officer_module/officer_card.h"
#include "kite/module/officer_module/officer_pages.h"
#include "kite/module/step_window.h"
#include "look/widgets/panel.h"

// The windows in which an officer rises: his level, his quality, his skills.
namespace kite {
namespace {

std::optional<OfficerView> serving(std::int32_t id) {
  return the<CommanderListManager>().serving(id);
}

Step between(const OfficerView& officer, const OfficerView& raised, Needs needs) {
  Step step{.now = officerCard(officer), .next = officerCard(raised), .needs = std::move(needs)};
  const auto now = propertiesOf(officer), next = propertiesOf(raised);
  for (std::size_t i = 0; i < now.size(); ++i) {
    if (now[i].isOwn)
      step.lines.push_back(
          propertyLine(now[i].propId, double(now[i].bonus), double(next[i].bonus)));
  }
  return step;
}

std::optional<Step> nextLevel(const NewCommanderUpgradeMod& mod) {
  const auto officer = serving(mod.id);
  if (!officer) return {};
  const auto cap = levelCap(officer->info.tuPoNum), lv = std::min(officer->info.lv + 1, cap);
  auto step = between(*officer, atLevel(*officer, lv), levelPrice(lv));
  if (officer->info.lv < cap) return step;
  step.blocked = getLang(cap < highestOfficerLevel() ? "officer_at_cap" : "officer_top");
  step.serverRefuses = true;
  return step;
}

void celebrateLevels(const engine::Owner& window, const NewCommanderUpgradeMod& mod) {
  the<EventManager>().addEventListener<GeneralUpgradeRsp>(window, [id = mod.id](auto& answer) {
    constexpr std::int32_t raisedSound = 3036;
    the<TipsWordManager>().showKey("team_1124");
    the<AudioManager>().playAudio(raisedSound);
    const auto own = serving(id);
    if (own && answer.lv >= levelCap(own->info.tuPoNum)) closeModule<NewCommanderUpgradeMod>();
  });
}

std::optional<Step> higherCap(const JuGuanTuPoMod& mod) {
  const auto officer = serving(mod.id);
  if (!officer || !CommanderListManager::canBreakLevelCap(*officer)) return {};
  const auto* next = levelBreakthrough(officer->info.tuPoNum + 1);
  if (!next) return {};
  auto step = between(*officer, atLevel(*officer, next->tupomax), needsOf(next->tupocost));
  const auto cap = levelCap(officer->info.tuPoNum);
  step.lines.insert(
      step.lines.begin(),
      attributeLine(getLang("officer_level_cap"), grouped(cap), grouped(next->tupomax),
                    "+" + grouped(next->tupomax - cap), "upgrade"));
  step.lines.push_back(note(getLang("officer_cap_text", next->tupomax)));
  return step;
}

Step promotion(const OfficerView& officer) {
  const auto raised = atQuality(officer, officer.info.qual + 1);
  auto step = between(officer, raised, qualityPrice(raised.info.qual));
  for (auto& line : qualityLines(officer, raised)) step.lines.push_back(std::move(line));
  return step;
}

std::optional<Step> nextQuality(const NewCommanderAdvanceMod& mod) {
  const auto officer = serving(mod.id);
  if (!officer || officer->info.qual >= GENERAL_MAX_QUALITY) return {};
  auto step = promotion(*officer);
  step.buyAlert = "NewCommanderAdvanceModule:onAdvanceBtnClick";
  return step;
}

// Only its start; the merit is followed in his own window.
std::optional<Step> lastQuality(const NewCommanderTuPoMod& mod) {
  const auto officer = serving(mod.id);
  const auto collector = the<CommanderListManager>().getTuPoInfo().id;
  if (!officer || officer->info.qual != GENERAL_MAX_QUALITY || collector == mod.id) return {};
  auto step = promotion(*officer);
  step.lines.push_back(note(
      getLang("commanderList_1104", getLang(officer->cfg->name), grouped(officer->cfg->jungong))));
  if (collector != 0) step.blocked = getLang("commanderList_1096");
  return step;
}

std::optional<Step> nextSkillLevel(const SkillLvUpMod& mod) {
  const auto officer = serving(mod.id);
  if (!officer) return {};
  for (auto skill : skillsOf(*officer)) {
    if (skill.pos != mod.pos || skill.lv >= skill.top) continue;
    Step step{.needs = skillPrice(skill), .buyAlert = "SkillLvUpModule:onClickBtnSkillLvUp"};
    if (skill.lv >= skillLimit(officer->info.qual)) step.blocked = getLang("commanderList_1033");
    const auto icon = [&] { return skillIcon(skill, look::measure::itemAsReward); };
    const auto text = [&] {
      return engine::make<engine::Label>(skillText(skill), look::bodyText());
    };
    step.now = icon();
    step.lines.push_back(engine::row({look::honour(getLang(skill.cfg->name), skill.cfg->pinzhi)}));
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
     .button = "common_upgrade_text",
     .step = nextLevel,
     .send = [](auto& mod) { the<CommanderListManager>().reqUpgrade(mod.id); },
     .refreshOn = messages<GeneralInfoRsp, GeneralUpgradeRsp, BagChangeNotify>(),
     .tapped = [] { dispatchEvent(EventName::JUNGUAN_GUIDE_1{}); },
     .listen = celebrateLevels});

const auto cap = stepWindow<JuGuanTuPoMod>(
    {.title = "commanderList_1097",
     .button = "commanderList_1156",
     .step = higherCap,
     .send = [](auto& mod) { the<CommanderListManager>().reqJuGuanTuPoReq(mod.id); },
     .refreshOn = messages<GeneralInfoRsp, JuGuanTuPoRsp, BagChangeNotify>()});

const auto merit = stepWindow<NewCommanderTuPoMod>(
    {.title = "commanderList_1097",
     .button = "commanderList_1094",
     .step = lastQuality,
     .send =
         [](auto& mod) { the<CommanderListManager>().reqGeneralTuPo(mod.id, MeritStep::Start); },
     .refreshOn = messages<GeneralInfoRsp, GeneralTuPoInfoNotify, BagChangeNotify>()});

const auto quality = stepWindow<NewCommanderAdvanceMod>(
    {.title = "commanderList_1087",
     .button = "equip_advance",
     .step = nextQuality,
     .send = [](auto& mod) { the<CommanderListManager>().reqUpQual(mod.id); },
     .refreshOn = messages<GeneralInfoRsp, GeneralUpQualRsp, BagChangeNotify>()});

const auto skill = stepWindow<SkillLvUpMod>(
    {.title = "officer_skill_title",
     .button = "commander_10020",
     .step = nextSkillLevel,
     .send = [](auto& mod) { the<CommanderListManager>().reqUpSkill(mod.id, mod.pos); },
     .refreshOn = messages<GeneralInfoRsp, GeneralUpSkillRsp, BagChangeNotify>()});

}  // namespace
}  // namespace kite
