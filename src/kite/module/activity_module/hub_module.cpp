/*
 * Shows the core activities as a list of banners, and puts that list beside a host for the
 * operating activities in a window with two tabs. A tap on a banner leaves the list through
 * openActivity(), while the second tab shows its activities in place. The numbers on the tabs and
 * on the main screen come from the activity manager, so nothing is counted here.
 */
#include "kite/manager/activity/activity_manager.h"
#include "kite/module/activity_module/host.h"
#include "kite/module/activity_module/pieces.h"
#include "kite/module/data_window.h"

namespace kite::activity {
namespace {

using namespace engine;

ActivityManager& activities() { return the<ActivityManager>(); }

// The order of the tests matters, as each rules out a case for those below. With times 100, 200
// and 300, an open activity shows 100 to 200, and a closed one 200 to 300 as the time for rewards.
// If time2 is 0, an open one shows 100 to 300.
std::string timesText(const ActivityState& state) {
  if (!activities().isRunning(state.id())) return getLang("common_10086");
  if (state.activity().period == Period::None || !state.hasEnd()) return getLang("activity_1569");
  const auto& icon = state.icon;
  if (!activities().whyClosed(state.id()).empty())
    return periodText(state, icon.time2, icon.time3, "activity_rewards_period");
  return periodText(state, icon.time1, icon.time2 > 0 ? icon.time2 : icon.time3);
}

NodeRef coreRow(std::int32_t actId) {
  const auto state = activities().stateOf(actId);
  auto period = look::festive::timeTag(make<Label>(timesText(state), look::bodyText(15)));
  auto row =
      withMarks(look::festive::banner(recipeOf(state), {612, 148},
                                      {.title = getLang(state.nameKey()), .below = {period}}),
                actId);
  row->setName("activity" + std::to_string(actId));
  onEntryTap(*row, [actId] {
    openActivity(actId);
    activities().updateHuodongClickMap(actId);
  });
  return row;
}

// A banner for each core activity. One that ends keeps its place until the page is shown again, and
// one that begins meanwhile is added at the end.
class CoreListPage final : public BasePage {
 public:
  void load() override {
    // Starts anew from the running ones and so drops those that doRefresh() has kept. If 5 ends
    // and 9 begins while [3, 5] is shown, a refresh gives [3, 5, 9], and the next load() leaves 5
    // out.
    _ids = activities().getActList(ActCore);
    BasePage::load();
  }

 private:
  void registerAll() override {
    refreshOn<ActStateListRsp, ActStateNotify, ActRewardDrawRsp,
              EventName::CHECK_CORE_ACT_RED_POINT, EventName::ACTIVITY_TABLES_REPLACED>();
  }

  NodeRef initUI() override {
    _list->setPlaceholder(make<Label>(getLang("activity_1526"), look::quietText(24)));
    _list->setName("coreList");
    return grow(_list);
  }

  void doRefresh() override {
    for (const auto id : activities().getActList(ActCore))
      if (!std::ranges::count(_ids, id)) _ids.push_back(id);
    _list->show(_ids);
  }

  ActivityManager::Ids _ids;
  const Ref<List<std::int32_t>> _list =
      make<List<std::int32_t>>(ListStyle{.gap = 10, .padding = 14}, coreRow);
};

// Makes a new page at each call, as both the hub and the window of CoreActivityMod use it.
std::unique_ptr<BasePage> coreList() { return std::make_unique<CoreListPage>(); }

class ActivityAllModule final : public TabUIModule {
  std::vector<Tab> getTabs() override {
    setTitle(getLang("activity_1761"));
    // Only the name is given, so the host takes the defaults of Hosting: operating activities and
    // a menu on the left.
    const auto operating = []() -> std::unique_ptr<BasePage> {
      return std::make_unique<ActivityHost>(Hosting{std::string(typeName<ActivityAllMod>())});
    };
    return {{.label = "activity_1203", .page = coreList},
            {.label = "activity_1457", .page = operating}};
  }

  // Tabs count from 1, here and in count(). An index of 0 or 1 opens the core list, and a higher
  // one the operating activities.
  int firstTab() const override { return loadData<ActivityAllMod>().index <= 1 ? 1 : 2; }

  void registerAll() override {
    on<ActStateNotify>([this] { count(); });
    on<ActStateListRsp>([this] { count(); });
  }

  void doLoad() override {
    TabUIModule::doLoad();
    // The handlers count only when a message comes, so the first numbers are set here.
    count();
  }

  void count() {
    tabs().setUnread(1, activities().countWithRewards(ActCore));
    tabs().setUnread(2, activities().countWithRewards(ActOperating));
  }
};

const ModuleRow<ActivityAllModule, ActivityAllMod> hubRow{{.number = 2201}};
// The icon counts what the first tab counts. While something there is only new, it shows a 1.
int hubBadge() {
  // With 3 that have rewards it shows 3. With none of them, a getRewardsNum() of 4 is cut to 1,
  // and 0 stays 0.
  return std::max(activities().countWithRewards(ActCore),
                  std::min(activities().getRewardsNum(ActCore), 1));
}
const MainEntry<ActivityAllMod> hubEntry{{.name = "activity_1761",
                                          .icon = "present",
                                          .place = MainPlace::Side,
                                          .order = 10,
                                          .badge = hubBadge,
                                          .light = Color::hex(0xFF7A66)}};

const auto coreWindow =
    dataWindow<CoreActivityMod>({.title = "activity_1203", .tabs = {{"activity_1203", coreList}}});

}  // namespace
}  // namespace kite::activity
