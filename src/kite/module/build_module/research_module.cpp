/*
 * Builds the tabs of the lab window from what ResearchManager holds and turns presses into
 * requests to it. The row functions keep nothing between calls: they read the manager, the config
 * tables and the owned amounts whenever they run, so the messages named in registerAll are what
 * brings a row up to date. Agents and scientists are paid for straight from their rows, while a
 * technology or an exchange offer opens one of the two windows registered at the end. Those
 * windows receive just an id and look up the rest themselves.
 */
#include "kite/config/commander/breakthrough.h"
#include "kite/event/build/build.h"
#include "kite/event/build/research.h"
#include "kite/event/role/role.h"
#include "kite/kit/parts/costs.h"
#include "kite/kit/parts/item_compoment.h"
#include "kite/kit/parts/rewards.h"
#include "kite/kit/screen/badges.h"
#include "kite/kit/text/list_text.h"
#include "kite/manager/build/build_manager.h"
#include "kite/manager/build/research_manager.h"
#include "kite/manager/commander/commander_tupo_manager.h"
#include "kite/manager/role/role_manager.h"
#include "kite/message/bag/bag.h"
#include "kite/module/build_module/timed_row.h"
#include "kite/module/data_window.h"
#include "kite/module/sheet_window.h"
#include "kite/module/step_window.h"
#include "look/widgets/bar.h"

// The research lab: technologies, agents, the exchange of what they bring, and scientists.
namespace kite {
namespace {

using namespace engine;
using TechEntry = ResearchManager::TechEntry;
using TechState = ResearchManager::TechState;

ResearchManager& lab() { return the<ResearchManager>(); }
Thing techThing(std::int32_t id) { return the<Things>().find(NeedKind::Skill, id); }

NodeRef techIcon(std::int32_t id, std::int32_t level) {
  const Thing tech = techThing(id);
  return look::item(tech.quality, tech.icon, getLang("codeWord_132", level));
}

// A running timer is looked at before the state, so a technology under research shows its
// countdown whatever entry.state says. Without a timer, the state decides what stands on the
// right.
NodeRef techRow(const TechEntry& entry) {
  const auto id = entry.info.id, level = entry.info.lv;
  if (const auto timer = lab().getTimer(id)) {
    return timedRow({.timer = *timer,
                     .asker = "ResearchTechCell:onSpeedClick",
                     .cancelAsker = "ResearchTechCell:onCancelClick",
                     .left = techIcon(id, level),
                     .title = techThing(id).name,
                     .offers = {Offer::Help, Offer::Items, Offer::Gold}});
  }
  // At level 0 the effect is looked up for level 1, because std::max(0, 1) is 1, so an
  // unresearched technology shows what its first level gives. effectAt still receives the real
  // level.
  InfoRow row{.left = techIcon(id, level),
              .title = techThing(id).name,
              .text = effectAt(level, propertyText({techEffect(id, std::max(level, 1))}))};
  if (entry.state == TechState::Locked) {
    setGray(*row.left, true);
    // An opening level can be named just for technologies found in YJSjinengCfg; the others get a
    // text without a number.
    const auto* ordinary = config<YJSjinengCfg>().find(id);
    row.text = colored(ordinary ? getLang("research_opens", ordinary->lv_kaiqi)
                                : getLang("research_future_locked"),
                       COLOR_6);
  } else if (entry.state == TechState::Maxed) {
    row.right = make<Label>(getLang("common_10075"), look::bodyText(20, COLOR_5));
  } else {
    // Both colours open the same window. Yellow marks Ready and blue the states left over, for
    // which techStep then tells what is lacking.
    row.right = look::button(getLang("research_start"), [id] { open(ResearchTechMod{id}); },
                             {.kind = entry.state == TechState::Ready ? look::ButtonKind::Yellow
                                                                      : look::ButtonKind::Blue,
                              .width = 150});
  }
  return infoRow(std::move(row));
}

NodeRef banner(std::string left, std::string right, NodeRef below = {}) {
  return column(
      {.gap = 8, .padding = {18, 12, 18, 0}, .across = Align::Fill},
      {row({richText(left, look::bodyText()), space(), richText(right)}), std::move(below)});
}

NodeRef queueHeader() {
  return banner(getLang("research_queue", lab().getCurListNum(), lab().getListMax()),
                getLang("research_lab_level", ownedAmount(NeedKind::Level, Lab)));
}

// Describes the step from the present level to the next one for the window of a technology. An
// empty result means that there is no step to offer; a step with `blocked` set is still shown,
// together with its reason.
std::optional<Step> techStep(const ResearchTechMod& mod) {
  const auto level = lab().getTechLevel(mod.id);
  // This test has to stay ahead of the line that reads the time, which uses the result of techCost
  // unchecked. At level 4 it asks for the cost of level 5; if there is none, or a timer already
  // runs, the function ends here.
  if (!techCost(mod.id, level + 1) || lab().getTimer(mod.id)) return {};
  // The event carries its answer back: speed is read right after the dispatch, so a handler must
  // have written it by then, and getNeedTime must come after both lines.
  EventName::RESEARCH_BONUS bonus;
  dispatchEvent(bonus);
  const auto time = lab().getNeedTime(techCost(mod.id, level + 1)->time, level + 1, bonus.speed);
  const auto [property, next] = techEffect(mod.id, level + 1);
  Step step{.now = techIcon(mod.id, level),
            .next = techIcon(mod.id, level + 1),
            .lines = {centred(techThing(mod.id).name, look::bodyText(24)),
                      propertyLine(property, double(techEffect(mod.id, level).count), double(next)),
                      attributeLine(getLang("research_time"), formatTime(double(time)), "", "",
                                    "stopwatch")}};
  // A full queue is the weakest reason. An unmet need found in the loop below assigns `blocked`
  // again, so of several reasons the last one is shown.
  if (lab().getCurListNum() >= lab().getListMax()) step.blocked = getLang("research_queue_full");
  for (const auto& need : lab().getTechNeeds(mod.id)) {
    // Levels and skills are conditions and can't be spent, so they don't go into step.needs and
    // matter only while unmet. Everything else is listed as a cost, whether or not enough of it is
    // owned.
    if (need.kind != NeedKind::Level && need.kind != NeedKind::Skill) {
      step.needs.push_back(need);
    } else if (const auto unmet = missing({need}, ownedAmount); !unmet.empty()) {
      // Just one need was passed to missing(), so the front entry is the whole answer.
      step.blocked = BuildManager::textOf(unmet.front());
      if (need.kind == NeedKind::Level && need.id == PrestigeLevel)
        step.blocked += " " + getLang("research_earn_prestige");
    }
  }
  return step;
}

NodeRef agentHeader() {
  const auto level = std::int32_t(role().shengWangLv);
  // A need of 0 or less for the next level is read as the end of the levels, and the bar then
  // carries a fixed text in place of points.
  const auto next = ResearchManager::getLabUpgradeNeed(level + 1);
  const auto points =
      next > 0 ? getLang("research_points", role().shengWang, next) : getLang("common_10075");
  // The bar's total is kept at 1 or more: at the last level, 250 points are measured against 1 and
  // not against 0.
  return banner(getLang("research_missions", lab().getAgentRemainNum()),
                getLang("research_prestige", level),
                look::bar({.kind = look::BarKind::Blue}, double(role().shengWang),
                          double(std::max(next, std::int64_t(1))), points));
}

// Picks one of three controls from the agent's record: a claim button for Back, a countdown for
// other states except Idle, and the send button for Idle or when there is no record.
NodeRef agentAction(const TeGongCfg& agent) {
  const auto id = agent.id;
  const auto* record = lab().getAngentInfo(id);
  if (record && record->status == ResearchListInfo::Back)
    return claimButton(Claim::Ready, [id] { lab().reqReceiveAgent(id); });
  // The countdown takes the moment of the end and not a duration: begun at 1000 with a total of
  // 600, it runs to 1600.
  if (record && record->status != ResearchListInfo::Idle)
    return countdownTo(double(record->beginTime + record->totalTime));
  auto send = look::button(
      getLang("research_send"),
      [id, needs = needsOf(agent.cost)] { payFor(needs, [id] { lab().reqAgent(id); }); },
      {.height = 64, .width = 150});
  if (!agent.cost.empty()) setPrice(*send, agent.cost.front());
  // One of these conditions is enough to grey the button: an agent is current, no missions remain,
  // or the lab is too low. With the lab at 7 and lv_yjs at 8, the last one holds.
  send->setGray(lab().getCurAngentId() != 0 || lab().getAgentRemainNum() <= 0 ||
                ownedAmount(NeedKind::Level, Lab) < agent.lv_yjs);
  return send;
}

NodeRef agentRow(const TeGongCfg& agent) {
  // The table may have no row for agent.finds; the text about finds is then left blank.
  const auto* finds = config<TeShuJiangLiCfg>().find(agent.finds);
  const bool isOpen = ownedAmount(NeedKind::Level, Lab) >= agent.lv_yjs;
  // The first argument of look::item is a quality, as in techIcon, so the frame follows from the
  // id: agent 1 is drawn with quality 2.
  return look::panel(
      {.gap = 10, .padding = 14, .across = Align::Fill},
      {row({.gap = 12},
           {look::item(agent.id + 1, agent.icon),
            grow(column(
                {.gap = 4, .across = Align::Start},
                {make<Label>(getLang(agent.name), look::bodyText(24)),
                 richText(isOpen ? getLang("research_mission", formatTime(double(agent.time)),
                                           agent.kejidian)
                                 : colored(getLang("research_opens", agent.lv_yjs), COLOR_6))})),
            agentAction(agent)}),
       row({.gap = 12},
           {rewards(agent.reward, {.side = 64}),
            grow(richText(finds ? getLang("research_finds", getLang(finds->name)) : ""))})});
}

NodeRef exchangeRow(const TeShuJiangLiCfg& offer) {
  auto choose =
      look::button(getLang("research_choose"), [id = offer.id] { open(ResearchRewardMod{id}); },
                   {.height = 64, .width = 150});
  setPrice(*choose, offer.cost);
  // offer.items must have at least one entry, since the first one stands for the whole offer in
  // the icon. The text tells how many there are to choose from.
  return infoRow({.left = itemIcon({offer.items.front(), offer.count}),
                  .title = getLang(offer.name),
                  .text = getLang("research_choices", offer.items.size()),
                  .right = choose});
}

// Shows the balance of one currency, that of the last offer, so it fits the list as long as the
// offers share it. An empty table gives no header.
NodeRef exchangeHeader() {
  const auto* offer = config<TeShuJiangLiCfg>().last();
  return offer ? row({.padding = {18, 12, 18, 0}}, {balance({offer->cost.id})}) : nullptr;
}

// Lists the items of one offer, each with its own button. They share the offer's count and cost,
// so just the item id differs between requests. An unknown id gives no content.
NodeRef rewardChoice(const ResearchRewardMod& mod) {
  const auto* offer = config<TeShuJiangLiCfg>().find(mod.id);
  if (!offer) return nullptr;
  Nodes rows;
  for (const auto item : offer->items) {
    InfoRow row = itemRow({item, offer->count});
    // The ids and needs are captured by copy, because the press comes long after this loop and its
    // variables are gone.
    auto trade = look::button(getLang("research_exchange"),
                              [id = mod.id, item, needs = needsOf({offer->cost})] {
                                payFor(needs, [=] { lab().reqExchangeReward(id, item); });
                              },
                              {.height = 64, .width = 150});
    setPrice(*trade, offer->cost);
    trade->setName("trade" + std::to_string(item));
    row.right = trade;
    rows.push_back(infoRow(std::move(row)));
  }
  return sheet({row({balance({offer->cost.id})}),
                scrollBeyond(700, column({.gap = 8, .across = Align::Fill}, std::move(rows)))});
}

NodeRef scientistRow(const KeXueJiaCfg& scientist) {
  const auto id = scientist.id;
  // A speed of 500 is shown as 5. The frame's quality is again the id plus one.
  InfoRow row{.left = look::item(id + 1, scientist.icon),
              .title = getLang(scientist.name),
              .text = getLang("research_scientist", scientist.xiaoguo.speed / 100,
                              scientist.xiaoguo.level)};
  if (lab().isScientistActived(id)) {
    row.right = make<Label>(getLang("research_hired"), look::bodyText(20, COLOR_2));
    return infoRow(std::move(row));
  }
  // Scientists are hired in order of id: 3 has its turn once 2 is active, and 1 has nobody before
  // it. The ids in the table therefore have to run on without gaps.
  const bool isNext = id == 1 || lab().isScientistActived(id - 1);
  auto hire = look::button(getLang("research_hire"),
                           [id, needs = needsOf(scientist.cost)] {
                             payFor(needs, [id] { lab().reqActiveScientist(id); });
                           },
                           {.height = 64, .width = 150});
  if (!scientist.cost.empty()) setPrice(*hire, scientist.cost.front());
  hire->setGray(!isNext || !lab().isScientistCanActive(scientist.num, scientist.needLv));
  // Progress is shown just for the one whose turn it is: with num 5 and three technologies at
  // needLv, it stands at 3 of 5. Later ones get a text about the order.
  row.under =
      richText(isNext ? getLang("research_scientist_needs", scientist.needLv) + " " +
                            progressText(lab().countTechsAtLevel(scientist.needLv), scientist.num)
                      : getLang("research_scientist_next"));
  row.right = hire;
  return infoRow(std::move(row));
}

// Copies a config table, in its own order, into the vector that a list page takes.
template <class Row>
std::vector<Row> allRows() {
  std::vector<Row> rows;
  for (const auto& row : config<Row>()) rows.push_back(row);
  return rows;
}

class ResearchModule final : public TabUIModule {
  std::vector<Tab> getTabs() override {
    // Scientist rows differ in height, since those already hired have no line below; such lists
    // need heights of their own.
    const ListStyle even{.gap = 8, .padding = 14};
    const ListStyle uneven{.heights = ListStyle::Heights::Own, .gap = 8, .padding = 14};
    // firstTab answers with constants of ResearchMod as positions in this list, so a tab that is
    // moved or inserted here has to be matched there.
    return {{"research_tab_tech",
             listPage([] { return lab().getTechList(); }, techRow, {}, even, queueHeader)},
            {.page = listPage([] { return lab().getFutureList(); }, techRow, {}, even, queueHeader),
             .labelNow =
                 [] {
                   return CommanderTuPoManager::getIsCommanderTuPo()
                              ? getLang("research_tab_future")
                              : "";
                 }},
            {.label = "research_tab_agents",
             .page = listPage(allRows<TeGongCfg>, agentRow, {}, uneven, agentHeader),
             .badge = [] { return lab().getAgentBadge(); }},
            {"research_exchange",
             listPage(allRows<TeShuJiangLiCfg>, exchangeRow, {}, even, exchangeHeader)},
            {"research_tab_scientists", listPage(allRows<KeXueJiaCfg>, scientistRow, {}, uneven)}};
  }
  // The item wins over the rest: a visit that names the currency of the last offer opens the
  // exchange even if its index is 1. Otherwise index 1 means the future tab, and any other index
  // leaves the choice to mod.page.
  int firstTab() const override {
    const auto& mod = loadData<ResearchMod>();
    const auto* offer = config<TeShuJiangLiCfg>().last();
    if (offer && offer->cost.id == mod.itemId) return ResearchMod::Exchange;
    return mod.index == 1 ? ResearchMod::Future : mod.page;
  }
  void registerAll() override {
    setTitle(getLang("build_research"));
    // Bag, player and building messages are included because the rows also read owned amounts,
    // prestige and the level of the lab.
    refreshOn<EventName::RESEARCH_TECH_LIST_CHANGE, ResearchListRsp, ResearchAgentRsp,
              EventName::RESEARCH_AGENT_LIST_CHANGE, ActiveScientistRsp, BagChangeNotify,
              PlayerAttrNotify, BuildUpgrateNotify>();
  }
};

const ModuleRow<ResearchModule, ResearchMod> research{{.number = 28}};
// Once the technology has a timer, techStep yields no step, so a refresh after a successful
// request leaves nothing to start a second time.
const auto technology = stepWindow<ResearchTechMod>(
    {.title = "research_start",
     .button = "research_start",
     .step = techStep,
     .send = [](auto& mod) { lab().reqTech(mod.id); },
     .refreshOn =
         messages<EventName::RESEARCH_TECH_LIST_CHANGE, BagChangeNotify, PlayerAttrNotify>()});
const auto reward =
    sheetWindow<ResearchRewardMod>({.title = "research_exchange", .content = rewardChoice});
const Waits<ResearchMod> waits{[] { return lab().getAgentBadge(); }};

}  // namespace
}  // namespace kite
