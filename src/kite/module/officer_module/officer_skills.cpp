/*
 * Builds the skills tab and the two windows that take one skill a level further. A tap in a row of
 * the tab passes on the officer's id and the skill's position, and the window looks both up again.
 * SkillWindow does the common work: nextLevel() makes a Step with its price and whatever blocks
 * it, and the server's answer leads to raised() and a refresh. The subclasses add where the
 * subject comes from, what a shortage leads to and which tip follows.
 */
#include "kite/config/role/role.h"
#include "kite/core/number.h"
#include "kite/event/commander/commander.h"
#include "kite/event/service/helper.h"
#include "kite/kit/edition.h"
#include "kite/manager/officer/commander_list_manager.h"
#include "kite/message/bag/bag.h"
#include "kite/module/officer_module/officer_card.h"
#include "kite/module/officer_module/officer_pages.h"
#include "kite/module/showcase.h"
#include "kite/module/step_window.h"
#include "look/widgets/bar.h"

// The skills tab of an officer, and the windows that raise a skill.
namespace kite {

using namespace engine;

namespace {

// Serves twice: as the position that is marked as the core skill, and as the number of rows that
// the page fills up to.
constexpr std::int32_t strategicPosition = 4;

bool hasHighestQuality(const OfficerView& officer) {
  // The language decides which quality counts as the last: the officer's own highest where the
  // final promotion exists, GENERAL_MAX_QUALITY elsewhere.
  const bool canGoOn = hasFinalPromotion(languageCode());
  return officer.info.qual >= (canGoOn ? highestQuality(officer) : GENERAL_MAX_QUALITY);
}

std::string coloredName(const OfficerSkill& skill) {
  return colored(getLang(skill.cfg->name), getQualityColor3b(skill.cfg->pinzhi));
}

NodeRef skillRow(const OfficerView& officer, const OfficerSkill& skill) {
  // At the top either by the skill's own limit or because his quality, which can't rise any more,
  // allows no more. If his quality can still rise, the button stays active and the window tells
  // what is missing.
  const bool isTop = skill.lv >= skill.top ||
                     (hasHighestQuality(officer) && skill.lv >= skillLimit(officer.info.qual));
  auto raise = look::button(getLang(isTop ? "common_10075" : "common_upgrade_text"),
                            [mod = SkillLvUpMod{officer.info.id, skill.pos}] { open(mod); },
                            {.kind = look::ButtonKind::Blue, .width = 124});
  raise->setGrayLook(isTop);
  const auto core = "  " + colored(getLang("officer_skill_core"), look::palette::amber);
  return infoRow({.left = skillIcon(skill, look::measure::itemInRow),
                  .title = coloredName(skill) + (skill.pos == strategicPosition ? core : ""),
                  .text = skillText(skill),
                  .under = look::bar({.kind = look::BarKind::Blue, .width = 320, .height = 12},
                                     skill.lv, skill.top),
                  .right = raise});
}

NodeRef descriptionOf(const OfficerSkill& skill, bool showsNext) {
  const auto labeled = [](const char* key, const std::string& value) {
    return richText(getLang(key) + " " + colored(value, COLOR_1), look::bodyText(20, COLOR_7));
  };
  const auto level = std::to_string(skill.lv) + "/" + std::to_string(skill.top);
  auto head = row({.gap = 18, .along = Align::Start},
                  {skillIcon(skill, look::measure::itemAsReward),
                   column({.gap = 10, .across = Align::Start},
                          {labeled("commanderList_1024", coloredName(skill)),
                           labeled("commanderList_1025", level)})});
  // Worked out even when it isn't shown. Past the last level skillEffectText falls back to default
  // values, so this needs no check here.
  const auto next = getLang("officer_skill_next", skillEffectText(*skill.cfg, skill.lv + 1));
  return column({.gap = 8, .padding = {0, 0, 0, 6}, .across = Align::Fill},
                {head, look::sectionHead(getLang("commanderList_1026")),
                 note(getLang(skill.cfg->dec)), look::sectionHead(getLang("commanderList_1027")),
                 centred(skillEffectText(*skill.cfg, skill.lv), look::bodyText(19)),
                 showsNext ? centred(next, look::bodyText(17, COLOR_2)) : nullptr});
}

// What both windows share: one skill, and the step to its next level.
class SkillWindow : public StepModule {
 protected:
  using StepModule::StepModule;
  virtual SkillLvUpMod subject() const = 0;
  // Called with the skill as it is found when the answer arrives, and with the level from the
  // answer.
  virtual void raised(const OfficerSkill& shown, std::int32_t level) = 0;

  // Empty when the officer isn't serving or has no skill at this position; nextLevel() then has no
  // step either.
  std::optional<OfficerSkill> skill() const {
    if (const auto officer = the<CommanderListManager>().serving(subject().id)) {
      for (const auto& each : skillsOf(*officer))
        if (each.pos == subject().pos) return each;
    }
    return {};
  }

  // The cases go from the least to the most: no skill gives no step, a mere look or a missing next
  // level gives the description without a button, and only the rest gets a price.
  std::optional<Step> nextLevel(const char* buyAlert) const {
    const auto skill = this->skill();
    if (!skill) return {};
    const auto* row = nextSkillLevel(*skill);
    if (subject().isCheck || !row)
      return Step{.lines = {descriptionOf(*skill, false)}, .hasButton = false};

    // Can be dereferenced without a check, because skill() has just found the same officer through
    // the same call.
    const auto officer = *the<CommanderListManager>().serving(subject().id);
    const auto quality = officer.info.qual;
    const bool isTop = skill->lv >= skill->top, hasQuality = quality >= row->pinzhi;
    // The next level takes a quality that this officer can't reach.
    if (!hasQuality && hasHighestQuality(officer))
      return Step{.lines = {descriptionOf(*skill, false)},
                  .blocked = getLang("commanderList_1034"),
                  .hasButton = false};
    Step step{.lines = {descriptionOf(*skill, !isTop),
                        condition(getLang("commanderListColor_" + std::to_string(row->pinzhi)),
                                  hasQuality)},
              .needs = skillPrice(*skill),
              .serverRefuses = true};
    // Set only if the shortage is one of skill books. The subclasses read an empty buyAlert as
    // leave to set a whenShort of their own.
    if (areSkillBooks(missing(step.needs, ownedAmount))) step.buyAlert = buyAlert;
    if (isTop || !hasQuality) step.blocked = getLang(isTop ? "common_10075" : "commanderList_1033");
    // Has to come after the line above, since it overwrites that reason and takes the button away.
    // Level 0 is exempt, so a skill that isn't active yet is never stopped by this limit.
    if (skill->lv > 0 && skill->lv >= skillLimit(quality)) {
      step.blocked =
          getLang(hasHighestQuality(officer) ? "commanderList_1034" : "commanderList_1033");
      step.hasButton = false;
    }
    return step;
  }

  void raise() const { the<CommanderListManager>().reqUpSkill(subject().id, subject().pos); }

 private:
  void send(Pay) override { raise(); }
  void registerAll() override {
    refreshOn<GeneralInfoRsp, BagChangeNotify>();
    on<GeneralUpSkillRsp>([this](auto& answer) {
      // An answer with a level below 1 brings no tip, but the window is refreshed all the same.
      if (const auto shown = skill(); shown && answer.skillLv >= 1) raised(*shown, answer.skillLv);
      refresh();
    });
  }
};

class SkillLvUpModule final : public SkillWindow {
 public:
  SkillLvUpModule() : SkillWindow("commander_10020", "common_upgrade_text") {}

 private:
  SkillLvUpMod subject() const override { return loadData<SkillLvUpMod>(); }
  void doLoad() override {
    // The title depends on the loaded data, which the constructor doesn't have yet.
    setTitle(getLang(subject().isCheck ? "commanderList_1090" : "commander_10020"));
    SkillWindow::doLoad();
  }
  std::optional<Step> step() const override {
    constexpr std::int32_t skillMaterials = 2060;  // a topic of the assistant
    auto step = nextLevel("SkillLvUpModule:onClickBtnSkillLvUp");
    // The needs are copied because the step is handed to the caller. The callback may run only
    // while something is short: back() needs a list that isn't empty.
    if (step && step->buyAlert.empty())
      step->whenShort = [needs = step->needs] {
        // The books, which can be bought, come first.
        const Need lack = missing(needs, ownedAmount).back();
        // The helper gets the whole amount, not the gap: with 3 owned and 7 lacking, needed is 10.
        open(HelperMod{.funType = skillMaterials,
                       .itemId = lack.id,
                       .needed = ownedAmount(lack.kind, lack.id) + lack.count});
      };
    return step;
  }
  void raised(const OfficerSkill& shown, std::int32_t level) override {
    constexpr std::int32_t commanderUsesIt = 3;
    showTip("team_1124");
    // Only the first level of such a skill sends the event; later levels just show the tip.
    if (shown.cfg->type == commanderUsesIt && level == 1)
      dispatchEvent(EventName::COMMANDER_SKILL_ACTIVE{});
  }
};
const ModuleRow<SkillLvUpModule, SkillLvUpMod> levelUpRow;

class SkillJiHuoModule final : public SkillWindow {
 public:
  SkillJiHuoModule() : SkillWindow("commanderList_1038", "common_upgrade_text") {}

 private:
  SkillLvUpMod subject() const override {
    // Fills in id and position only, so isCheck keeps its default.
    return {loadData<SkillJiHuoMod>().id, loadData<SkillJiHuoMod>().pos};
  }
  std::optional<Step> step() const override {
    auto step = nextLevel("SkillJiHuoModule:onClickBtnSkillLvUp");
    if (!step) return {};
    // A step exists only if skill() found something, so it can be dereferenced here.
    if (skill()->lv == 0) step->button = "commanderList_1051";
    // If nothing blocks the step and there are no books to buy, a shortage still sends the request
    // and leaves the answer to the server.
    if (step->buyAlert.empty() && step->blocked.empty()) step->whenShort = [this] { raise(); };
    return step;
  }
  void raised(const OfficerSkill&, std::int32_t level) override {
    showTip(level == 1 ? "commanderList_1041" : "team_1124");
  }
};
const ModuleRow<SkillJiHuoModule, SkillJiHuoMod> activationRow;

}  // namespace

std::string skillEffectText(const SkillCfg& skill, std::int32_t lv) {
  std::vector<TextPart> values;
  // Level 1 is the first entry of a list. In a list of five, level 5 reads index 4, while levels 0
  // and 6 give a default entry instead of reading outside it.
  const auto atLevel = [lv](const auto& list) {
    using Entry = std::decay_t<decltype(list.front())>;
    return lv >= 1 && lv <= std::ssize(list) ? list[std::size_t(lv - 1)] : Entry();
  };
  // The parts are appended in a fixed order, rate, count, effect, and the text dec_1 must expect
  // them in that order. A rate of 250 becomes 2.5.
  if (!skill.fanxianshou_rate.empty()) values.emplace_back(atLevel(skill.fanxianshou_rate) / 100.0);
  if (!skill.chanchudaoju.empty()) values.emplace_back(atLevel(skill.chanchudaoju).count);
  if (!skill.xiaoguo.empty()) {
    const auto& [effect, each] = skill.xiaoguo.front();
    const auto* property = config<ShuXingBiaoCfg>().find(effect);
    // INITIATIVE is always a plain number and FIGHT_EXPERIENCE never is. For others valueType
    // decides, and a property without a row counts as a percentage.
    const bool isPlain = effect == INITIATIVE ||
                         (effect != FIGHT_EXPERIENCE && property && property->valueType == 1);
    // The effect grows evenly with the level: 150 at level 4 makes 600, shown as 600 if plain and
    // as 6% if not.
    const double value = double(each) * lv;
    values.emplace_back(isPlain ? plainNumber(value) : plainNumber(value / 100) + "%");
  }
  return formatText(getLang(skill.dec_1), std::span<const TextPart>(values));
}

NodeRef skillsPage(const OfficerView& officer) {
  Nodes rows;
  for (const auto& skill : skillsOf(officer)) rows.push_back(skillRow(officer, skill));
  // Locked places fill the page up to four rows, so an officer with two skills gets two padlocks.
  while (rows.size() < strategicPosition) {
    rows.push_back(infoRow({.left = look::item(1, "padlock"),
                            .title = colored(getLang("commanderList_1085"), COLOR_7)}));
    rows.back()->setOpacity(110);
  }
  rows.push_back(
      note(getLang(hasHighestQuality(officer) ? "officer_skills_highest" : "officer_skills_text",
                   skillLimit(officer.info.qual))));
  return showcasePage(std::move(rows));
}

}  // namespace kite
