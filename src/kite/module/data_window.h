#pragma once
#include "engine/list.h"
#include "engine/sprite.h"
#include "kite/kit/text/lang.h"
#include "kite/module/tab_ui_module.h"
#include "look/texts.h"

// Windows that show lists and need no class of their own:
//
//   const auto friends = dataWindow<FriendsMod>({
//       .title = "friend_title",
//       .tabs = {{"friend_tab1",
//                 listPage(&FriendsManager::getFriendsInfo, friendRow, "friend_none")},
//                {"friend_tab2", listPage(&FriendsManager::getWishInfo, wishRow)}},
//       .refreshOn = messages<FriendsInfoRsp, FriendsAddRsp>()});
namespace kite {

using Header = std::function<engine::NodeRef()>;  // made anew at each refresh

// A page with one list, perhaps below something else. A refresh keeps the place that the list is
// scrolled to.
template <class Record>
class ListPage final : public BasePage {
 public:
  using Records = std::function<std::vector<Record>()>;
  using Row = std::function<engine::NodeRef(const Record&)>;
  ListPage(Records records, Row row, const std::string& none, engine::ListStyle style,
           Header header)
      : _header(std::move(header)),
        _records(std::move(records)),
        _list(engine::make<engine::List<Record>>(style, std::move(row))) {
    if (!none.empty())
      _list->setPlaceholder(engine::make<engine::Label>(getLang(none), look::quietText()));
    _list->setBar(engine::make<engine::Fill>(engine::Size{4, 0}, look::palette::brass4));
  }

 private:
  engine::NodeRef initUI() override {
    return engine::grow(
        engine::column({.across = engine::Align::Fill}, {_top, engine::grow(_list)}));
  }
  void doRefresh() override {
    _top->removeChildren();
    if (auto top = _header ? _header() : nullptr) _top->add(std::move(top));
    _list->show(_records());
  }

  const Header _header;
  const engine::BoxRef _top = engine::stack({});
  const Records _records;
  const engine::Ref<engine::List<Record>> _list;
};

// For a tab: the records of a function or of a manager, a row for each, and what an empty list
// says.
template <class Get, class Row>
std::function<std::unique_ptr<BasePage>()> listPage(Get get, Row row, std::string none = {},
                                                    engine::ListStyle style = {.gap = 8,
                                                                               .padding = 14},
                                                    Header header = {}) {
  using Records = std::remove_cvref_t<std::invoke_result_t<Get>>;
  using Record = typename Records::value_type;
  return [=] { return std::make_unique<ListPage<Record>>(get, row, none, style, header); };
}
template <class Manager, class Records, class Row>
auto listPage(Records (Manager::*get)() const, Row row, std::string none = {},
              engine::ListStyle style = {.gap = 8, .padding = 14}) {
  return listPage([get]() -> Records { return (the<Manager>().*get)(); }, row, none, style);
}

template <class... Events>
std::function<void(View&)> messages() {
  return [](View& view) { view.refreshOn<Events...>(); };
}

struct DataWindow {
  std::string title;
  Header header = {};     // above the tabs
  std::vector<Tab> tabs;  // a single one shows no tab
  std::function<void(View&)> refreshOn = {};
};

class DataModule : public TabUIModule {
 public:
  explicit DataModule(DataWindow data) : _data(std::move(data)) { setTitle(getLang(_data.title)); }

 protected:
  std::vector<Tab> getTabs() override { return _data.tabs; }
  void registerAll() override {
    if (_data.refreshOn) _data.refreshOn(*this);
  }
  engine::NodeRef initUI() override;
  void doRefresh() override;

 private:
  const DataWindow _data;
  const engine::BoxRef _header = engine::stack({});
};

// Puts the window into the module table. Load data with an `index` chooses the tab.
template <class LoadData>
auto dataWindow(DataWindow data, ModuleCfg row = {},
                std::source_location where = std::source_location::current()) {
  struct Module final : DataModule {
    using DataModule::DataModule;
    int firstTab() const override {
      if constexpr (requires(LoadData mod) { mod.index; }) return loadData<LoadData>().index;
      return 1;
    }
  };
  row.create = [data = std::make_shared<DataWindow>(std::move(data))] {
    return std::make_unique<Module>(*data);
  };
  return ModuleRow<DataModule, LoadData>(std::move(row), where);
}

}  // namespace kite
