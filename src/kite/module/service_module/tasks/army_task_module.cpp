/*
 * Shows the military tasks with their weekly chests, and the merit tiers, which one function draws
 * both for a tab and for a window of their own. The page keeps only the order of the task rows;
 * records, chests and tiers are read from the MilitaryTasks inside TaskManager at each draw. Taps
 * send requests through that same object, and the answers come back as messages that redraw the
 * page or collect the rows again. A locked chest or tier opens a preview of its contents instead.
 */
#include "kite/event/commander/honors.h"
#include "kite/event/service/task.h"
#include "kite/kit/edition.h"
#include "kite/kit/parts/chest_track.h"
#include "kite/kit/screen/main_icon.h"
#include "kite/manager/role/role_manager.h"
#include "kite/manager/service/task_jump.h"
#include "kite/manager/service/task_manager.h"
#include "kite/manager/service/vip_manager.h"
#include "kite/module/data_window.h"
#include "kite/module/node_page.h"
#include "kite/module/service_module/tasks/task_row.h"
#include "kite/module/sheet_window.h"
#include "look/scenery/spotlight.h"

namespace kite {
namespace {

using namespace engine;

MilitaryTasks& military() { return the<TaskManager>().military; }

NodeRef militaryRow(std::int32_t id) {
  // An id without a held record is drawn from a new TaskRecord that carries just the id, so the
  // row shows default progress instead of vanishing.
  const auto* held = military().getArmyTask(id);
  const TaskRecord task = held ? *held : TaskRecord{id};
  // The window closes even if the id has no configured row and there is nowhere to go.
  const auto leave = [id] {
    if (const auto* row = TaskManager::getTaskCfg(id)) gotoHandler(*row);
    closeModule<ArmyTaskMod>();
  };
  const Claim status = MilitaryTasks::claimOf(task);
  const auto claim = [id] { military().reqGetArmyTaskReward(id); };
  // An unmet task has nothing to claim, so its button leads to the place where it is done. The
  // other states share the claim button.
  NodeRef button = status == Claim::Unmet
                       ? look::button(getLang("bag_btn_goto"), leave,
                                      {.kind = look::ButtonKind::Blue, .width = 116})
                       : claimButton(status, claim);
  return taskRow(
      {.id = id, .progress = task.curVal, .status = status, .claim = claim, .button = button});
}

void tapWeekChest(int chest) {
  switch (military().getWeekChests().state(chest)) {
    case Chest::Claimed:
      return showTip("armyTask_1026");
    case Chest::Waiting:
      return military().reqGetArmyTaskWeekReward(chest);
    case Chest::Locked:
      // The preview is not opened from here: ArmyTaskModule listens for this event and calls
      // previewWeekChest with the chest's index.
      dispatchEvent(EventName::OPEN_ARMY_TASK_WEEK_REWARD{chest});
  }
}

// The contents depend on the player's level and on the open days from VipManager, so they are
// worked out anew at each opening. A chest without a row opens nothing.
void previewWeekChest(std::int32_t chest) {
  const auto* row = config<weekjiangliCfg>().find(chest);
  if (!row) return;
  rewardSheet(
      getLang("warCenter_1031"),
      {{"", weekReward(*row, the<RoleManager>().getLevel(), the<VipManager>().getOpenDays())}});
}

NodeRef weekPanel() {
  const ChestTrack track = military().getWeekChests();
  // The goal is taken from the last mark: if that stands at 100 and the value is 40, the label
  // gets 40 and 100. An empty track needs its own case, because back() on an empty vector is
  // undefined.
  const auto goal = track.marks.empty() ? 0 : track.marks.back().at;
  return headPanel(
      {row({grow(make<Label>(getLang("armyTask_1024", track.value, goal), look::titleText(22))),
            helpButton("ArmyTaskPage:onTips", "junwutips")}),
       row({chestTrack(track, tapWeekChest, {.width = 520, .fromFirst = true})})});
}

// Tiers count from 1, so tier 3 reads marks[2], and the threshold found there is also the key of
// the tier's row. Past the locked case, tiers are claimed in order: only the row that follows
// lastMeritTier() sends a request, and a waiting tier further on gets the tip
// "militaryExploit_1003". The test compares row addresses, so both lookups must point into the
// same table.
void tapMeritTier(int tier) {
  const ChestTrack track = military().getMeritTiers();
  const auto threshold = std::int32_t(track.marks[std::size_t(tier) - 1].at);
  const auto* row = config<meirijungongCfg>().find(threshold);
  if (!row) return;
  if (track.state(tier) == Chest::Locked) return open(MilitaryRewardMod{row->jiangli, threshold});
  if (row == nextTier<meirijungongCfg>(military().lastMeritTier()))
    return military().claimMeritTier(threshold);
  showTip(track.state(tier) == Chest::Claimed ? "militaryExploit_1004" : "militaryExploit_1003");
}

// Used by the second tab and by meritWindow alike, so it relies on nothing from ArmyTaskModule and
// reads the tiers at each call.
NodeRef meritContent() {
  const ChestTrack track = military().getMeritTiers();
  const auto merit = getLang("armyTask_1006", formatNumber(double(track.value)));
  auto medal =
      column({.gap = 8}, {brassIcon("star-medal", 180), make<Label>(merit, look::titleText(30))});
  Nodes parts{look::panel({.gap = 16, .padding = {8, 8, 8, 16}},
                          {stack({make<Sprite>(look::spotlight(5, {560, 290})), medal}),
                           chestTrack(track, tapMeritTier, {.width = 500, .fromFirst = true})})};
  const std::pair<const char*, const char*> lines[] = {{"crossed-swords", "armyTask_1012"},
                                                       {"locked-chest", "armyTask_1013"},
                                                       {"rank-3", "armyTask_1014"}};
  for (const auto& [icon, key] : lines) {
    parts.push_back(
        look::listRow({brassIcon(icon, 44), grow(make<Label>(getLang(key), look::quietText(18)))},
                      look::picture::RowKind::Normal, 84));
  }
  parts.push_back(dialogButton("armyTask_1011", [] { open(GradeMod{}); }));
  parts.push_back(note(getLang("armyTask_1015")));
  return section(std::move(parts));
}

// The military tasks, and the merit tiers. Progress does not move the rows under the player's
// finger: they are put in order only when the list itself changes.
class ArmyTaskModule final : public TabUIModule {
  std::vector<Tab> getTabs() override {
    setTitle(getLang("armyTask_title"));
    // Choosing the first tab runs sortRows, which fills the _order that the list page reads. Until
    // it has run once, that list is empty.
    return {{.label = getLang("armyTask_1021", 1),
             .page = listPage([this] { return _order; }, militaryRow, "task_none",
                              {.gap = 8, .padding = 14}, weekPanel),
             .chosen = [this] { sortRows(); },
             .badge = [] { return int(military().hasArmyTaskReward()); },
             .dotOnly = true},
            {.label = "militaryExploit_title", .page = scrollPage(meritContent), .badge = [] {
               return military().getMeritTiers().waiting();
             }}};
  }
  int firstTab() const override { return loadData<ArmyTaskMod>().index; }
  void registerAll() override {
    const auto reload = [this] { sortRows(); };
    on<DailyMTaskListRsp>(reload);
    on<DailyMTaskRewardRsp>(reload);
    on<TimeTriggerNotify>(reload);
    // Progress needs no more than a redraw, since militaryRow looks each record up again by id.
    // Other kinds of push may add or remove tasks, so the ids are collected anew.
    on<DailyMTaskNotify>(
        [this](auto& push) { push.type == DailyMTaskNotify::progress ? refresh() : sortRows(); });
    on<EventName::OPEN_ARMY_TASK_WEEK_REWARD>([](auto& chest) { previewWeekChest(chest.index); });
    refreshOn<WeekMTaskRewardRsp, JungongRewardRsp, PlayerAttrNotify>();
  }
  // The order is that of getArmyTaskList(); nothing is sorted here. The refresh must come last,
  // since the page draws from _order.
  void sortRows() {
    _order.clear();
    for (const auto& task : military().getArmyTaskList()) _order.push_back(task.id);
    refresh();
  }

  // Holds ids, not records, so that a redraw shows new progress while the rows keep their places.
  std::vector<std::int32_t> _order;
};

const ModuleRow<ArmyTaskModule, ArmyTaskMod> table{{.number = 702}};
// The badge is a sum of tasks ready to claim, waiting weekly chests and waiting merit tiers: 2, 1
// and 1 show as 4.
const MainEntry<ArmyTaskMod> entry{
    {.name = "armyTask_icon", .icon = "star-medal", .order = 19, .badge = [] {
       return int(std::ranges::count(military().getArmyTaskList(), Claim::Ready,
                                     MilitaryTasks::claimOf)) +
              military().getWeekChests().waiting() + military().getMeritTiers().waiting();
     }}};

const auto meritWindow = sheetWindow<MilitaryExploitMod>(
    {.title = "militaryExploit_title",
     .content = [](auto&) { return meritContent(); },
     .refreshOn = messages<JungongRewardRsp, TimeTriggerNotify, PlayerAttrNotify>()},
    {.number = 708});

// What a merit tier holds. Any tap closes it.
class MilitaryRewardModule final : public UIModule {
  NodeRef initUI() override {
    // The binding copies the loaded data, so dropping the entries with id 0 leaves the stored
    // reward as it was.
    auto [items, threshold] = loadData<MilitaryRewardMod>();
    std::erase_if(items, [](const ItemCount& item) { return item.id == 0; });
    auto box =
        look::dialog({.title = getLang("militaryExploit_1001", threshold), .width = 560},
                     sheet({rewards(items, {.side = 88, .columns = 5, .names = !isAbroad()})}));
    // The veil comes last in the stack and so lies above the dialog; that is how taps on the box
    // itself also reach it.
    auto veil = make<Node>();
    onTap(*veil, [this] { close(); }, {.look = TapStyle::Look::None});
    veil->setName("veil");
    return grow(stack({grow(look::dimmed(box)), grow(veil)}));
  }
};
const ModuleRow<MilitaryRewardModule, MilitaryRewardMod> preview{{.onLayer = ALERT_LAYER}};

}  // namespace
}  // namespace kite
