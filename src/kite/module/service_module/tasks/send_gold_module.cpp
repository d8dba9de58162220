/*
 * Shows goals day by day, each day with inner tabs, beneath a panel for the final reward.
 * OpeningEventManager holds the info, the goals and the counts, and each draw reads them from
 * there. Loading sends a request for the info; its answer, a task push or a goal's claim answer
 * redraws the tabs and the panel together. The answer to a final claim made from this window
 * closes it.
 */
#include "kite/event/service/mall.h"
#include "kite/game/answers.h"
#include "kite/kit/screen/alert_manager.h"
#include "kite/manager/service/opening_event_manager.h"
#include "kite/module/data_window.h"
#include "kite/module/service_module/tasks/task_row.h"

namespace kite {
namespace {

using namespace engine;

OpeningEventManager& opening() { return the<OpeningEventManager>(); }

// States other than Claimable and Claimed count as unmet. The claim copies the goal's id, because
// the goal is only a reference and may be gone by the time of the tap.
NodeRef goalRow(const OpeningEventManager::Goal& goal) {
  const auto state = goal.task.state;
  return taskRow({.id = goal.row.renwu,
                  .progress = goal.task.curVal,
                  .status = state == OpeningState::Claimable ? Claim::Ready
                            : state == OpeningState::Claimed ? Claim::Done
                                                             : Claim::Unmet,
                  .claim = [id = goal.row.renwu] { opening().openSrvReceiveRewardReq(id); },
                  .award = goal.row.reward,
                  .left = closeModule<SendGoldMod>});
}

// Counts over the same list that the inner tab shows, so the badge agrees with its rows.
int claimableIn(std::int32_t day, std::int32_t tab) {
  return int(std::ranges::count_if(opening().getKFInfoBydayAndIdx(day, tab), [](auto& goal) {
    return goal.task.state == OpeningState::Claimable;
  }));
}

Tab dayTab(std::int32_t day) {
  // The inner tabs are made when this runs, from the count known at that moment. A day with a
  // count of 0 still gets one tab, whose list can then say "task_none".
  const auto page = [day]() -> std::unique_ptr<BasePage> {
    std::vector<Tab> tabs;
    for (std::int32_t tab = 1; tab <= std::max(opening().getKFCountByday(day), 1); ++tab) {
      tabs.push_back(
          {"opening_tab" + std::to_string(tab),
           listPage([=] { return opening().getKFInfoBydayAndIdx(day, tab); }, goalRow, "task_none"),
           {},
           {},
           [=] { return claimableIn(day, tab); }});
    }
    return std::make_unique<TabHost>(std::move(tabs), look::TabsStyle{.height = 44});
  };
  // Day 1 opens even before the info has arrived. Later days need it: with info->days at 3, day 3
  // opens, while day 4 shows a tip and stays shut.
  const auto hasCome = [day] {
    const auto& info = opening().getSendGoldInfo();
    if (day == 1 || (info && day <= info->days)) return true;
    showTip("opening_notYet", day);
    return false;
  };
  return {.label = getLang("opening_day", day), .page = page, .gate = hasCome, .badge = [day] {
            return opening().getClaimableOfDay(day);
          }};
}

NodeRef finalPanel() {
  // Before the info has arrived a default record is used, so that the panel can be drawn at once.
  const auto info = opening().getSendGoldInfo().value_or(OpenSrvJinBiInfoRsp());
  const int finished = opening().getFinishedGoals();
  Nodes tiers;
  for (const auto& tier : config<ZZjiangliCfg>()) {
    // A tier's id is also the number of goals it needs: with 12 finished, tier 10 is coloured as
    // reached and tier 20 is not.
    const bool isReached = finished >= tier.id;
    tiers.push_back(
        column({.gap = 4}, {rewards(tier.reward, {.side = 64}),
                            make<Label>(getLang("opening_goals", tier.id),
                                        look::bodyText(16, isReached ? COLOR_2 : COLOR_7))}));
  }
  NodeRef when = make<Label>(getLang("opening_finalHelp"), look::quietText(16));
  // The countdown replaces the help text only if there is time to count. When it ends, the info is
  // requested again, and the answer redraws the panel.
  if (info.finalRewardSecs.sent > 0) {
    when = countdownLabel(
        info.finalRewardSecs,
        [](double left) { return getLang("opening_finalIn", formatTime(left)); },
        [] { opening().openSrvJinBiInfoReq(); });
  }
  // The goals are counted again at the tap. With 40 configured, 40 finished sends the request at
  // once, while 30 finished asks first and sends it only on a yes.
  const auto claim = [] {
    const bool areAllFinished = opening().getFinishedGoals() >= int(config<KfsjbCfg>().size());
    if (areAllFinished) return opening().reqFinalReward();
    ask({.name = "SendGoldModule:final", .text = getLang("opening_finalAsk"), .yes = [] {
           opening().reqFinalReward();
         }});
  };
  auto words =
      column({.gap = 2, .across = Align::Start},
             {make<Label>(getLang("opening_reached", finished), look::titleText(22)), when});
  return headPanel({row({.gap = 8}, {grow(words), claimButton(opening().getFinalClaim(), claim)}),
                    row({.padding = {12, 0}, .along = Align::Fill}, std::move(tiers))});
}

// The goals of the server's first days, below the gold that they lead to.
class SendGoldModule final : public TabUIModule {
  std::vector<Tab> getTabs() override {
    std::vector<Tab> tabs;
    for (std::int32_t day = 1; day <= std::max(opening().getLastDay(), 1); ++day)
      tabs.push_back(dayTab(day));
    return tabs;
  }
  // The first day with something to claim, or else today.
  int firstTab() const override {
    const auto& info = opening().getSendGoldInfo();
    // The inner max keeps the upper bound at 1 or above, since std::clamp is undefined when its
    // bounds are reversed. With a last day of 7, info at day 9 gives 7; without info it is 1.
    const auto today = info ? std::clamp(info->days, 1, std::max(opening().getLastDay(), 1)) : 1;
    // Today needs no check of its own, being the result when no earlier day has a claim.
    for (std::int32_t day = 1; day < today; ++day)
      if (opening().getClaimableOfDay(day) > 0) return day;
    return today;
  }
  NodeRef initUI() override {
    setTitle(getLang("opening_title"));
    return column({.across = Align::Fill}, {_top, grow(TabUIModule::initUI())});
  }
  void doLoad() override {
    opening().openSrvJinBiInfoReq();
    TabUIModule::doLoad();
  }
  // Refills the box that initUI placed above the tabs. Without the removal, each refresh would add
  // another panel below the last.
  void doRefresh() override {
    _top->removeChildren();
    _top->add(finalPanel());
    TabUIModule::doRefresh();
  }
  void registerAll() override {
    refreshOn<OpenSrvJinBiInfoRsp, OpenSrvTaskNotify, OpenSrvReceiveRewardRsp>();
    on<OpenSrvFinalRewardRsp>(ifAskedHere([this] { close(); }));
  }

  const BoxRef _top = column({.across = Align::Fill}, {});
};
const ModuleRow<SendGoldModule, SendGoldMod> table;

}  // namespace
}  // namespace kite
