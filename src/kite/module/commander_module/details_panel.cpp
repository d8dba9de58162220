/*
 * Builds the commander's page: his picture with figures and skills, the gauges, the command row,
 * the cards that lead to other modules, and the effects now at work. The helpers read role() and
 * the managers anew each time, so what they return is a picture of that moment and a refresh
 * builds it again. The small tests at the top decide both the dots on the page and the answer of
 * hasWaiting(). The one thing kept between refreshes is _isExplained, which load() clears and
 * levelPlate() sets.
 */
#include "kite/module/commander_module/details_panel.h"

#include "engine/sprite.h"
#include "kite/config/commander/breakthrough.h"
#include "kite/core/number.h"
#include "kite/event/build/research.h"
#include "kite/event/commander/commander.h"
#include "kite/event/commander/honors.h"
#include "kite/event/main/guide.h"
#include "kite/kit/colors.h"
#include "kite/kit/edition.h"
#include "kite/kit/parts/costs.h"
#include "kite/kit/parts/honors.h"
#include "kite/kit/parts/rows.h"
#include "kite/kit/screen/gain.h"
#include "kite/kit/screen/module_manager.h"
#include "kite/kit/screen/tips_word_manager.h"
#include "kite/kit/text/lang.h"
#include "kite/kit/things.h"
#include "kite/manager/build/research_manager.h"
#include "kite/manager/commander/commander_manager.h"
#include "kite/manager/commander/commander_tupo_manager.h"
#include "kite/manager/commander/fashion_manager.h"
#include "kite/manager/role/role_manager.h"
#include "kite/message/bag/bag.h"
#include "kite/message/role/naming.h"
#include "kite/module/commander_module/profile.h"
#include "kite/module/commander_module/skill_icon.h"
#include "kite/module/showcase.h"
#include "kite/rule/build/build.h"
#include "look/scenery/board_game.h"
#include "look/scenery/officer.h"
#include "look/widgets/bar.h"
#include "look/widgets/item.h"
#include "look/widgets/panel.h"

namespace kite {

using namespace engine;

namespace {

// A number with what it means, on a pill.
NodeRef figure(const char* icon, std::string text) {
  return look::pill({brassIcon(icon), make<Label>(std::move(text), look::titleText(20))}, 40);
}

// What waits behind the dots of the page.
bool breakthroughWaits() {
  const auto& chains = the<CommanderTuPoManager>();
  return chains.isCanFinish() || chains.canBeginAny();
}
// No needs means there is no further level to pay for, as in commandRow(). That is ruled out
// first, because an empty list has nothing missing either and would light the dot for good.
bool commandWaits() {
  const auto needs = commandNeeds();
  return !needs.empty() && missing(needs, ownedAmount).empty();
}
// The active index counts as waiting for any value but 0.
bool skillsWait() {
  const auto& chips = the<CommanderManager>().chips;
  return chips.checkChipIsLevel() || chips.checkChipActiveIndex() != 0 ||
         chips.checkChipAuraActive();
}
// Asks about the level after the present one: at level 4 the question is whether 5 can be
// activated.
bool prosperityWaits() {
  return the<CommanderManager>().prosperity.checkNextCanActivate(std::int32_t(role().fanRongLv) +
                                                                 1);
}
// An id of 0 means no question is waiting. The card's text, its dot and toQuiz() all rest on this
// one test.
bool quizWaits() { return the<CommanderManager>().square.getTuMuId() != 0; }
// Where isFanti() holds the boxes are not counted at all and the dot stays off.
bool honorsWait() { return !isFanti() && the<FashionManager>().getPlayerBoxRedNum() > 0; }

// A commander already beyond goes straight to the details. Otherwise the guide event is sent first
// and the task page of his chain is opened after it.
void toBreakthroughs() {
  if (CommanderTuPoManager::getIsCommanderTuPo()) return open(TuPoDetailTaskMod{});
  dispatchEvent(EventName::COMMANDER_TUPO_GUIDE_1{});
  open(TuPoTaskMod{std::int32_t(Chain::Commander)});
}

// From the highest level on it leads beyond, which is explained once while the page is open: a
// player who waves the lesson aside is not asked again by the next refresh.
NodeRef levelPlate(bool& isExplained) {
  constexpr int breakthroughGuide = 35001;
  const auto level = the<RoleManager>().getLevel();
  const bool isBeyond = CommanderTuPoManager::getIsCommanderTuPo();
  // The exchange stands last on purpose: it is reached only at the highest level and before the
  // breakthrough, so lower levels leave the flag alone. The first time it returns false and the
  // guide is sent; from then on it returns true and nothing happens.
  if (!isBeyond && isAtTheTop(role()) && !std::exchange(isExplained, true))
    dispatchEvent(EventName::ADD_GUIDE{.id = breakthroughGuide, .checkComplete = true});
  // Beyond the top only the levels above MaxLv are counted: if MaxLv were 100, level 103 would be
  // shown as 3.
  auto plate = isBeyond ? figure("star-medal", getLang("commander_10240", level - MaxLv))
                        : figure("rank-3", getLang("common_lv_zhihuiguan") + " " +
                                               getLang("commander_roleLv_text", level));
  plate->setName("level");
  if (isBeyond || isAtTheTop(role())) onTap(*plate, toBreakthroughs);
  return withDot(plate, breakthroughWaits());
}

// Below a skill: its name, or when it can be used again.
NodeRef skillState(std::int32_t id, std::function<void()> ready) {
  // Every state but Cooling shows the name. While cooling, the countdown takes its place, and the
  // caller hands in its refresh as ready, so that the skill is drawn anew with its name once the
  // time is up.
  const auto& manager = the<CommanderManager>();
  if (manager.skills.checkZhuDongSkillIsUse(id) != CommanderSkills::SkillState::Cooling)
    return make<Label>(getLang(config<SkillCfg>().find(id)->name), look::outlinedText(15));
  auto left = countdownTo(manager.skills.getSkillCdEnd(id), formatTime, std::move(ready));
  left->setStyle(look::outlinedText(15, look::palette::amber));
  return left;
}

// The tap belongs to the inner line of title and bar, while the button stands beside it in the
// outer row, so pressing the button does not also open the tips. The fixed width of the title lets
// the bars of all gauges begin at the same place. The button may be null.
NodeRef gauge(const char* icon, const char* name, NodeRef bar, std::function<void()> tapped,
              NodeRef button = nullptr) {
  auto title = row({.gap = 8, .along = Align::Start, .width = 138},
                   {brassIcon(icon), make<Label>(getLang(name), look::bodyText(17, COLOR_7))});
  auto line = row({.gap = 8, .height = look::measure::touch}, {title, grow(std::move(bar))});
  onTap(*line, std::move(tapped), {.look = TapStyle::Look::Bright});
  return row({.gap = 8}, {grow(line), std::move(button)});
}

NodeRef filled(look::BarKind kind, std::int64_t value, std::int64_t most) {
  return look::bar({.kind = kind, .height = 24}, double(value), double(most),
                   grouped(value) + " / " + grouped(most));
}

// Both kinds of weapons go into one list before it is tested, so the pill for "no effects" appears
// only when neither kind has anything to show.
NodeRef effects() {
  auto& manager = the<CommanderManager>();
  Nodes held;
  for (auto weapons : {CommanderBuffs::Weapons::Normal, CommanderBuffs::Weapons::Super})
    std::ranges::move(buffPills(manager.buffs.getBuffTypeList(weapons), Dormant::Shown),
                      std::back_inserter(held));
  if (held.empty()) held.push_back(look::pill({richText(getLang("commander_noEffects"))}, 40));
  return inColumns(std::move(held), 2);
}

// The row has two forms. Without needs it tells what the present level gives in all, and has no
// button. With needs the text is replaced by what the next level adds: if level 5 gave 1000 troops
// and level 6 gave 1200, it would say 200.
NodeRef commandRow() {
  const auto level = role().tongShuai;
  const auto needs = commandNeeds();
  InfoRow row{.left = look::item(5, "rally-the-troops", {}, 72),
              .title = colored(getLang("commander_command", level), COLOR_5),
              .text = getLang("commander_commandGives", commandTroops(level))};
  if (needs.empty()) return infoRow(std::move(row));
  // One price is shown, the last of the list, though the dot on the button looks at the whole
  // list.
  const Need& price = needs.back();
  const Thing books = itemThing(price.id);
  row.text = getLang("commander_commandNext", commandTroops(level + 1) - commandTroops(level));
  row.under = richText(books.name + " " + costText(books.owned, price.count), look::bodyText(16));
  auto raise =
      look::button(getLang("equip_upgrade"), [] { open(CaptainUpgradeMod{}); }, {.width = 140});
  raise->badge().setDot(commandWaits());
  row.right = raise;
  return infoRow(std::move(row));
}

// A way on: what lies there, and how it stands.
NodeRef card(int quality, const std::string& icon, const char* title, std::string text, bool waits,
             std::function<void()> tapped) {
  auto name = make<Label>(getLang(title), look::bodyText(look::type::rowTitle, COLOR_5));
  auto card =
      look::listRow({withDot(look::item(quality, icon, {}, 56), waits),
                     grow(column({.gap = 4, .across = Align::Start},
                                 {name, make<Label>(std::move(text), look::quietText(16))}))},
                    look::picture::RowKind::Normal, 74);
  onTap(*card, std::move(tapped));
  return card;
}

// Asked again at the tap instead of being remembered from when the card was built, so a question
// answered in between leads to the tip and not to the quiz.
void toQuiz() {
  if (quizWaits()) return open(HoldAnswerMod{});
  showTip("quiz_tomorrow");
}

NodeRef ways() {
  auto& manager = the<CommanderManager>();
  // The card shows one number, the points left over all three kinds together.
  int points = 0;
  for (auto kind : {TroopPoints, UnitPoints, TreePoints})
    points += manager.talents.getTalentPoint(kind);
  const int agents = the<ResearchManager>().getAgentBadge();
  // May be null when there is no row for the rank; the card then falls back to the "private" icon
  // and the text for none.
  const auto* rank = RoleManager::getJunXianCfg(role().junXian);
  return inColumns(
      {card(4, "skills", "commander_skills",
            getLang("commander_learned", manager.chips.countSkills()), skillsWait(),
            [] { open(SkillChipMod{}); }),
       card(4, "tree-branch", "commander_talents", getLang("talent_left", points),
            manager.talents.hasTalentPoints(), [] { open(TalentMod{}); }),
       card(3, "modern-city", "commander_prosperity",
            getLang("common_role_level", manager.prosperity.getProsperityLevel()),
            prosperityWaits(), [] { open(ProsperityMod{}); }),
       card(5, rank ? rank->tubiao : "private", "commander_10008",
            getLang(rank ? rank->name : "common_none"), false, [] { open(ExploitMod{}); }),
       card(2, "erlenmeyer", "commander_technology", getLang("commander_agents", agents),
            agents > 0,
            [agents] {
              // The page follows the count taken when the card was built: with 2 agents it opens
              // on Agents, with 0 on Technologies. A change of the agent list is among the refresh
              // events, which builds the card with the new count.
              open(ResearchMod{.page =
                                   agents > 0 ? ResearchMod::Agents : ResearchMod::Technologies});
            }),
       card(3, "help", "quiz_name", getLang(quizWaits() ? "quiz_waits" : "quiz_done"), quizWaits(),
            toQuiz)},
      2);
}

}  // namespace

// Static, so it can be asked without a page. It repeats the tests behind the dots set here; a card
// or button that gets a new dot needs its test added, or this would answer false while that dot is
// lit.
bool DetailsPanel::hasWaiting() {
  return breakthroughWaits() || honorsWait() || commandWaits() || skillsWait() ||
         the<CommanderManager>().talents.hasTalentPoints() || prosperityWaits() ||
         the<ResearchManager>().getAgentBadge() > 0 || quizWaits();
}

void DetailsPanel::load() {
  // Cleared before the base class loads, so that content built during the load already counts as a
  // new visit.
  _isExplained = false;
  ScrollPage::load();
}

void DetailsPanel::registerAll() {
  // Whatever the page shows must have its message here, since nothing on it updates itself apart
  // from the cooldown of a skill.
  refreshOn<PlayerAttrNotify, BagChangeNotify, PlayerSkillUseRsp, PlayerSkillResetRsp,
            PlayerBuffAddNotify, PlayerBuffRemoveNotify, PlayerBuffChangeNotify,
            ChipSkillActivateRsp, ChipSkillUpgradeRsp, ChipAuraActivateRsp, TalentInfoRsp,
            TalentAddPointRsp, TalentResetRsp, TalentStatusNotify, CommandTuPoTaskRsp,
            CommandTuPoTaskCompletedRsp, AskAnswerInfoNotify, EventName::ZHU_CHENG_ANSWER_OVER,
            NamingRsp, EventName::PIMO_ON_BIND, FashionInfoRsp, FashionUseRsp, PlayerNameBoxNotify,
            PlayerChatBoxRedNotify, ResearchReceiveRsp, EventName::RESEARCH_AGENT_LIST_CHANGE>();
  on<CaptainUpgradeRsp>([](auto& tried) {
    // Only a result of 1 is a success; any other ends here without a plate.
    if (tried.result != 1) return;
    // Takes role() to hold the new level already: at level 6 it is the troops of 6 less those of
    // 5, the same difference commandRow() offered before the upgrade.
    const auto gained = commandTroops(role().tongShuai) - commandTroops(role().tongShuai - 1);
    // Each level takes the place of the one before: there may be many in a row.
    the<TipsWordManager>().show("command",
                                gainPlate({.title = getLang("commander_commandRisen"),
                                           .picture = stack({make<Sprite>(look::board::burst(130)),
                                                             brassIcon("rally-the-troops", 72)}),
                                           .text = getLang("commander_commandGives", gained)}));
  });
}

NodeRef DetailsPanel::content() {
  return column({.padding = {0, 3, 0, 0}, .across = Align::Fill},
                {hero(), section({gauges(), commandRow(), ways(),
                                  look::sectionHead(getLang("commander_effects")), effects()})});
}

// Three layers lie over the bust: figures and skills along the upper edge, the name at the bottom,
// and the buttons at the bottom corners. The spaces between push left and right groups apart.
NodeRef DetailsPanel::hero() {
  const Size stage = heroSize(376);
  auto bust = commanderFigure(stage.height - 6);
  auto figures =
      column({.gap = 8, .across = Align::Start},
             {levelPlate(_isExplained), figure("power-lightning", grouped(role().zhanDouLi)),
              figure("minions", grouped(role().daiBing))});
  auto name = column(
      {.gap = 4},
      {titleIcon(std::int32_t(role().chengHao)),
       role().mingZiKuang > plainBox
           ? framedName(role().jueSeMing, std::int32_t(role().mingZiKuang), look::bodyText(28))
           : look::honour(role().jueSeMing)});
  auto fashion =
      withDot(sideButton("clothes", "fashion_title", [] { open(FashionMod{}); }), honorsWait());
  auto rename = look::roundButton("quill-ink", [this] { showRoleChangeInfo(*this); });
  rename->setName("name");
  // Help is offered only while a step remains. The last row is taken as the highest: if its id
  // were 12, a value of 11 would still show the button and 12 would not.
  const bool hasNextStep = role().SilingDengJi < config<RenwuTupoCfg>().last()->id;
  auto help = hasNextStep ? helpButton("CommanderEquipPanel:onClickTips", "zhgtupotips") : nullptr;
  return showcase(5, stage, column({.along = Align::End}, {bust}),
                  {row({.padding = 14, .across = Align::Start}, {figures, space(), skills()}),
                   column({.padding = {0, 0, 0, 10}, .along = Align::End}, {name}),
                   row({.gap = 8, .padding = 14, .across = Align::End},
                       {fashion, accountButton(), space(), help, rename})});
}

NodeRef DetailsPanel::skills() {
  Nodes icons;
  for (auto id : the<CommanderManager>().skills.getZhuDongSkillsList(CommanderSkills::usedSkills)) {
    // The id is copied into the tap handler, as the loop variable is gone by the time anyone taps.
    // The end of a cooldown refreshes the whole page.
    auto skill = column({.gap = 4}, {skillIcon(id, 68), skillState(id, [this] { refresh(); })});
    onTap(*skill, [id] { open(SkillUseMod{id}); });
    icons.push_back(skill);
  }
  return column({.gap = 10}, std::move(icons));
}

NodeRef DetailsPanel::gauges() {
  using look::BarKind;
  const auto& own = role();
  auto more =
      look::button("+", [] { the<CommanderManager>().energy.checkBuyEnergy(); },
                   {.kind = look::ButtonKind::Green, .height = 40, .width = 56, .textSize = 26});
  more->setName("energy");
  const auto morale = double(own.shiQi);
  // Experience is cut at its maximum, so 1500 of 1200 reads as 1200 of 1200. Energy is passed as
  // it is, and its text can show more than the maximum. Morale is measured against 10000, so 7500
  // fills three quarters of the bar.
  return look::panel(
      {.padding = {14, 8}, .across = Align::Fill},
      {gauge("upgrade", "commander_experience",
             filled(BarKind::Blue, std::min(own.jingYan, own.jingYanMax), own.jingYanMax),
             CommanderManager::showRoleExpTips),
       gauge("battery-75", "commander_energy",
             filled(BarKind::Yellow, own.nengLiang, own.nengLiangMax),
             CommanderEnergy::showRoleEnergyTips, more),
       gauge("flying-flag", "attr_shiQi",
             look::bar({.height = 24}, morale, 10000, propertyValueText(2, morale)),
             [this] { showMorale(*this); })});
}

}  // namespace kite
