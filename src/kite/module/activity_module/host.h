#pragma once
#include "engine/list.h"
#include "kite/kit/screen/main_icon.h"
#include "kite/module/activity_module/view.h"
#include "kite/module/base_window.h"

namespace kite::activity {

// Brings what a page shows up to date. Once the activity has ended, the page keeps what it last
// showed, with nothing left to claim.
void keepUp(ActivityState& shown);

enum class Menu : std::uint8_t { None, Left, Top };

struct Hosting {
  std::string moduleName;  // of the window in which it stands
  std::int32_t actType = ActOperating;
  Menu menu = Menu::Left;  // without one it shows the activity that it is told
};

// Shows the running activities of one kind: a menu, and the panel of the selected one. It asks for
// the detail, keeps the panel up to date and hands it the results of draws.
class ActivityHost final : public BasePage {
 public:
  explicit ActivityHost(Hosting hosting) : _hosting(std::move(hosting)) {}

  // What the next load() selects; 0 is the first of the menu.
  void setFirst(std::int32_t actId, ActRequester requester = {});
  void load() override;
  void unload() override;

 private:
  struct Shown {
    Context context;
    std::unique_ptr<ActivityPage> panel;
  };

  void registerAll() override;
  NodeRef initUI() override;
  void doRefresh() override;
  void refreshSoon();
  void followRunning();
  void showMenu();
  NodeRef entry(std::int32_t actId, engine::Size size);
  void select(std::int32_t actId);
  void leave();
  void onDraw(const ActLotteryRsp& answer);

  const Hosting _hosting;
  std::vector<std::int32_t> _ids;  // in a side menu, as they were when the host was loaded
  std::int32_t _first = 0, _selected = 0, _left = 0;
  int _tables = 0;  // the updates of tables that the panels know of
  ActRequester _requester;
  std::map<std::int32_t, std::unique_ptr<Shown>> _panels;
  Shown* _shown = nullptr;
  std::string _menuLook;  // what the menu showed last
  engine::Ref<engine::List<std::int32_t>> _list;
  engine::BoxRef _strip;
  const engine::BoxRef _room = engine::stack({}), _winners = engine::stack({});
  NodeRef _none;
};

// Windows that are nothing but a host:
//
//   const auto merge = activityWindow<MergeActivityMod>(
//       {.title = "activity_merge", .actType = ActMerge, .menu = Menu::Top, .icon = "rings"});
//   const auto season = activityWindow<SakuraSeasonMod>({.only = 12203, .icon = "flowers"});
struct ActivityWindow {
  std::string title = {};  // text key; empty: the name of the activity
  std::int32_t actType = ActOwnWindow;
  Menu menu = Menu::None;
  std::int32_t only = 0;  // the one activity that it shows
  // With an icon it stands on the main screen while it has something to show.
  std::string icon = {};
  std::string iconName = {};  // text key; empty: the title
  int order = 60;
  std::string moduleName = {};  // filled by activityWindow()
};
std::vector<ActivityWindow>& activityWindows();

class HostModule : public BaseWindow {
 protected:
  explicit HostModule(const ActivityWindow& window);
  virtual std::int32_t first() const = 0;
  virtual ActRequester requester() const = 0;

 private:
  void registerAll() override;
  NodeRef initUI() override { return engine::grow(_room); }
  void doLoad() override;
  void doUnLoad(Reopen reopen) override;

  const ActivityWindow _window;
  const engine::BoxRef _room = engine::stack({});
  ActivityHost _host;
};

// Puts the window into the module table. Load data with an `index` names the first activity.
template <class Mod>
auto activityWindow(ActivityWindow window, ModuleCfg row = {},
                    std::source_location where = std::source_location::current()) {
  struct Module final : HostModule {
    explicit Module(const ActivityWindow& made) : HostModule(made) {}
    std::int32_t first() const override {
      if constexpr (requires(Mod mod) { mod.index; }) return loadData<Mod>().index;
      return 0;
    }
    ActRequester requester() const override {
      if constexpr (requires(Mod mod) { mod.roleInfo; }) return loadData<Mod>().roleInfo;
      return {};
    }
  };
  window.moduleName = typeName<Mod>();
  activityWindows().push_back(window);
  row.create = [window] { return std::make_unique<Module>(window); };
  return ModuleRow<HostModule, Mod>(std::move(row), where);
}

// Opens an activity in whichever window shows it, or tells that it is over.
void openActivity(std::int32_t actId);
// The name of that window; empty if there is none.
std::string windowOf(std::int32_t actId);

// "HOT" or "NEW" in the top left corner of an entry, and the red dot in the other.
NodeRef withMarks(NodeRef entry, std::int32_t actId);
// Taps on an entry sound alike in all lists of activities.
void onEntryTap(engine::Node& entry, std::function<void()> tapped);

}  // namespace kite::activity
