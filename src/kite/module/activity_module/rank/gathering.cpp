/*
 * Fills the page parts of the gathering race and a window for the goals of one resource. Each part
 * makes a row per resource from a list in the activity's detail, and the row's button carries the
 * resource id on: from the leaders to the ranking window, from the goals to the window defined
 * here. The badge is counted from the same two lists, so a change to what a status means touches
 * both the rows' dots and the badge.
 */
#include "kite/rule/activity/rank/gathering.h"

#include "kite/event/activity/rank.h"
#include "kite/kit/parts/costs.h"
#include "kite/kit/parts/item_compoment.h"
#include "kite/manager/activity/activity_manager.h"
#include "kite/module/activity_module/recharge/parts.h"
#include "kite/module/dialog_module.h"

namespace kite::activity {
namespace {

using namespace engine;

NodeRef resourceRow(std::int32_t resource, const std::string& text, NodeRef button, bool waits) {
  const auto item = gatheredItem(resource);
  auto texts = column({.gap = 4, .across = Align::Start},
                      {make<Label>(getLang(resourceName(resource)), look::bodyText(20, COLOR_5)),
                       make<Label>(text, look::quietText(17))});
  return look::listRow({itemIcon({item}, 64), grow(texts), withDot(std::move(button), waits)});
}

// `label` is a language key, while `name` is set on the node as it stands. Callers end it with the
// resource id, so that the buttons of different rows can be told apart.
NodeRef buttonFor(const char* label, std::string name, std::function<void()> tapped) {
  auto button = look::button(getLang(label), std::move(tapped),
                             {.kind = look::ButtonKind::Blue, .width = 116});
  button->setName(std::move(name));
  return button;
}

NodeRef leaders(const Context& context) {
  Nodes rows;
  for (const auto& row : context.state.detail.rankDetailList) {
    const auto resource = row.index;
    // In this list value1 is text, the leader's name, and an empty one means that there is no
    // leader to show.
    const auto leader =
        row.value1.empty() ? getLang("cityBattle_1070") : getLang("activity_leader", row.value1);
    rows.push_back(
        resourceRow(resource, leader,
                    buttonFor("activity_1009", "ranking" + std::to_string(resource),
                              [resource] { open(DailyDrawRankMod{gatheringRace, resource}); }),
                    context.state.icon.num > 0 && row.status == ActClaimable));
  }
  return below(std::move(rows));
}

NodeRef goals(const Context& context) {
  Nodes rows;
  for (const auto& row : context.state.detail.detailList) {
    const auto resource = row.index;
    // Whatever is not unmet counts as reached, claimed goals included: five statuses with two
    // unmet give 3 of 5.
    const auto reached = std::ssize(row.subStatus) - std::ranges::count(row.subStatus, ActUnmet);
    rows.push_back(resourceRow(resource,
                               getLang("activity_1100", reached, std::ssize(row.subStatus)),
                               buttonFor("activity_tab_goals", "goals" + std::to_string(resource),
                                         [resource] { open(QinLaoGiftAlertMod{resource}); }),
                               context.state.icon.num > 0 && row.status > 0));
  }
  return below(std::move(rows));
}

// The lists count differently. A leader's row adds one if it is claimable, but a goals row adds
// its status as a number, so statuses 2, 0 and 1 give 3. Other tabs get 0.
int waitingOn(const ActivityState& state, const std::string& tab) {
  int waiting = 0;
  if (tab == "activity_1096")
    for (const auto& row : state.detail.rankDetailList) waiting += row.status == ActClaimable;
  if (tab == "activity_tab_goals")
    for (const auto& row : state.detail.detailList) waiting += row.status;
  return waiting;
}

const ViewRow view(gatheringRace,
                   {.parts = {{"leaders", leaders}, {"goals", goals}}, .badge = waitingOn});

class QinLaoGiftAlert final : public DialogModule {
  void registerAll() override { refreshOn<ActRewardDrawRsp, ActInfoRsp, ActStateNotify>(); }

  NodeRef initUI() override {
    setTitle(getLang("activity_resource_goals", getLang(resourceName(resource()))));
    _rows = column({.gap = 9, .padding = 14, .across = Align::Fill}, {});
    return _rows;
  }

  void doRefresh() override {
    // When the race ends, the window keeps what it last showed.
    if (the<ActivityManager>().isRunning(gatheringRace))
      _context.state = the<ActivityManager>().stateOf(gatheringRace);
    // The rows are built from the context, so its state and width must be set before the loop.
    _context.width = width();
    // The column stays from one refresh to the next, and without this the rows would pile up.
    _rows->removeChildren();
    for (Goal& goal : gatheringGoals(_context.state, resource())) {
      // The title comes as a language key and is overwritten with the finished text. The list must
      // therefore be a new one at each refresh, or that text would be looked up as a key.
      goal.title = getLang(goal.title, amountText(goal.need), nameInText(gatheredItem(resource())));
      _rows->add(goalRow(_context, goal));
    }
  }

  std::int32_t resource() const { return loadData<QinLaoGiftAlertMod>().index; }

  // A member, so that the last state is still there to draw from when the race is over.
  Context _context;
  BoxRef _rows;
};

const ModuleRow<QinLaoGiftAlert, QinLaoGiftAlertMod> goalsRow{{.onLayer = ALERT_LAYER}};

}  // namespace
}  // namespace kite::activity
