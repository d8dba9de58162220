/*
 * Registers the windows that hold activities, finds the window for an activity and opens it there.
 * The list of activityWindows is shared: the icons, the lookup by id and the windows themselves
 * work from its rows. openActivity asks windowOf for a module name and opens that module, and
 * HostModule then loads the activity into its host. Meanwhile ActivityIcons compares the list with
 * the running activities at each state message and adds or removes icons.
 */
#include "kite/manager/activity/activity_manager.h"
#include "kite/manager/main/main_icons_manager.h"
#include "kite/module/activity_module/host.h"

namespace kite::activity {
namespace {

ActivityManager& activities() { return the<ActivityManager>(); }

// Core activities whose windows belong to the wars and the map.
const std::map<std::int32_t, std::string> foreignWindows = {{12119, "KfWarlordMod"},
                                                            {12145, "ManorActMod"},
                                                            {12147, "PirateSiegeMod"},
                                                            {12166, "SimulateBattleFieldMod"}};

// A window made for just this activity wins at once, wherever it stands in the list. Otherwise the
// last window of the activity's type is taken, and nullptr is given if there is none. The pointer
// leads into the list, so it must not be kept while windows are still being added.
const ActivityWindow* hostOf(std::int32_t actId) {
  const auto* row = ActivityManager::getActivityCfg(actId);
  const ActivityWindow* found = nullptr;
  for (const auto& window : activityWindows()) {
    if (window.only == actId) return &window;
    if (row && window.only == 0 && window.actType == row->actType) found = &window;
  }
  return found;
}

// A window without a title of its own bears the name of the activity it opens with.
std::string titleOf(const ActivityWindow& window, std::int32_t actId) {
  return window.title.empty() ? activities().stateOf(actId).nameKey() : window.title;
}

// Keeps the icons of the activity windows on the main screen while they have something to show.
class ActivityIcons final : public BaseManager {
  void registerAll() override {
    on<ActStateListRsp>([this] { showIcons(); });
    on<ActStateNotify>([this] { showIcons(); });
  }

  void showIcons() {
    for (const auto& window : activityWindows()) {
      if (window.icon.empty()) continue;
      // A window for one activity follows that activity; one for a type has an icon as long as the
      // list for that type is not empty.
      const bool runs = window.only != 0 ? activities().isRunning(window.only)
                                         : !activities().getActList(window.actType).empty();
      // Nothing is done unless the state has changed, so repeated messages neither add an icon
      // twice nor remove one that is not there.
      if (runs == _shown->contains(window.moduleName)) continue;
      if (runs) {
        _shown->insert(window.moduleName);
        the<MainIconsManager>().addIcon(iconOf(window));
      } else {
        _shown->erase(window.moduleName);
        the<MainIconsManager>().cleanIcon(window.moduleName);
      }
    }
  }

  static MainIcon iconOf(const ActivityWindow& window) {
    // The badge is counted later, after this function has returned, so both values are copied
    // instead of holding the window. For one activity it is the number on its icon, for a type the
    // number of activities with rewards.
    const auto waiting = [only = window.only, actType = window.actType] {
      return only != 0 ? activities().stateOf(only).icon.num
                       : activities().countWithRewards(actType);
    };
    // A window for a whole type that has an icon needs a title or an iconName: without both,
    // titleOf would look for the name of activity 0.
    return {.name = window.iconName.empty() ? titleOf(window, window.only) : window.iconName,
            .icon = window.icon,
            .place = MainPlace::Side,
            .order = window.order,
            .badge = waiting,
            .moduleName = window.moduleName};
  }

  // The modules whose icons were added and not yet removed.
  PerLogin<std::set<std::string>> _shown{this};
};

// showIcons reads what ActivityManager knows, so it has to hear a message after that manager has
// taken it in.
const ManagerRow<ActivityIcons> activityIconsRow{Hears::Late};

// Without an icon it is passed over by showIcons, and without a title it takes the name of the
// activity it opens with.
const auto core = activityWindow<CoreOperationsMod>({.actType = ActCore}, {.number = 149});
const auto operating = activityWindow<ActivityMod>({.title = "activity_1457",
                                                    .actType = ActOperating,
                                                    .menu = Menu::Left,
                                                    .icon = "calendar",
                                                    .iconName = "activity_daily",
                                                    .order = 11},
                                                   {.aliveTime = 60000});
const auto merge = activityWindow<MergeActivityMod>({.title = "activity_window_merge",
                                                     .actType = ActMerge,
                                                     .menu = Menu::Top,
                                                     .icon = "linked-rings"});
const auto opening = activityWindow<OpenServerActMod>({.title = "activity_2067",
                                                       .actType = ActOpenServer,
                                                       .menu = Menu::Top,
                                                       .icon = "podium-winner"},
                                                      {.aliveTime = 60000});
const auto conversion = activityWindow<ActWeaponConverMod>({.title = "activity_2104",
                                                            .actType = ActWeaponConver,
                                                            .menu = Menu::Top,
                                                            .icon = "gear-hammer"},
                                                           {.aliveTime = 60000});
const auto returning = activityWindow<PlayerBackMod>({.title = "activity_window_return",
                                                      .actType = ActPlayerBack,
                                                      .menu = Menu::Left,
                                                      .icon = "anchor"});

}  // namespace

// Made at the first call, because windows are registered from several files before main, in an
// order that is not fixed between them.
std::vector<ActivityWindow>& activityWindows() {
  static std::vector<ActivityWindow> all;
  return all;
}

HostModule::HostModule(const ActivityWindow& window)
    : _window(window), _host({window.moduleName, window.actType, window.menu}) {
  _host.setContainer(_room);
}

void HostModule::registerAll() {
  // Only a window with its menu on top closes when the last activity of its type is gone; the
  // others stay open.
  on<ActStateNotify>([this] {
    if (_window.menu == Menu::Top && activities().getActList(_window.actType).empty()) close();
  });
}

void HostModule::doLoad() {
  // A window for one activity opens with that one, any other with what first() gives. The id is
  // needed before the base loads, as the title can depend on it.
  const auto actId = _window.only != 0 ? _window.only : first();
  setTitle(getLang(titleOf(_window, actId)));
  BaseWindow::doLoad();
  // The host must know the first activity and who asked for it before it loads.
  _host.setFirst(actId, requester());
  _host.load();
}

void HostModule::doUnLoad(Reopen reopen) {
  // In the reverse order of doLoad: the host goes before the window that holds it.
  _host.unload();
  BaseWindow::doUnLoad(reopen);
}

// Three sources are asked in turn: the activity's own screen, then foreignWindows, then the host.
// So 12119 gives KfWarlordMod, unless its activity names a screen, even if a window for its type
// exists. An empty string means that no window was found.
std::string windowOf(std::int32_t actId) {
  if (const auto* activity = findActivity(actId); activity && !activity->screen.empty())
    return activity->screen;
  if (foreignWindows.contains(actId)) return foreignWindows.at(actId);
  const auto* host = hostOf(actId);
  return host ? host->moduleName : "";
}

void openActivity(std::int32_t actId) {
  if (!activities().isRunning(actId)) return showTip("common_10054");
  const auto name = windowOf(actId);
  // Where the name leads to no module the player gets a tip and nothing is opened.
  const auto* screen = the<ModuleManager>().getModuleCfg(name);
  if (!screen) return showTip("common_not_open");
  const auto* host = hostOf(actId);
  LoadValues values;
  // The index tells a window of many activities which one to show first. It is passed only when
  // the module being opened is that host itself: an own screen, a foreign window or a window for a
  // single activity is opened without it.
  if (host && host->moduleName == name && host->only == 0) values.emplace_back("index", actId);
  the<ModuleManager>().open(name, screen->loadData(values), Reopen::Yes);
}

}  // namespace kite::activity
