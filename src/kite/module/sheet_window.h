#pragma once
#include "kite/module/data_window.h"
#include "kite/module/dialog_module.h"

// Small windows that need no class of their own. Their content is made anew at each refresh:
//
//   const auto use = sheetWindow<SkillUseMod>({
//       .title = "commander_skillUse",
//       .content = [](auto& mod) { return skillSheet(mod.skillId); },
//       .refreshOn = messages<PlayerSkillUseRsp>()});
namespace kite {

template <class Mod>
struct SheetWindow {
  std::string title;                                   // text key
  std::function<engine::NodeRef(const Mod&)> content;  // none: its thing is gone, and it closes
  // Without it the content is made once, so that what the player types or chooses there stays.
  std::function<void(View&)> refreshOn = {};
  std::function<void(const Mod&)> opened = {};  // requests
};

// Puts the window into the module table.
template <class Mod>
auto sheetWindow(SheetWindow<Mod> window, ModuleCfg row = {},
                 std::source_location where = std::source_location::current()) {
  struct Module final : DialogModule {
    explicit Module(const SheetWindow<Mod>& made) : window(made) { setTitle(getLang(made.title)); }
    void registerAll() override {
      if (window.refreshOn) window.refreshOn(*this);
    }
    void doLoad() override {
      room->removeChildren();
      if (window.opened) window.opened(loadData<Mod>());
      DialogModule::doLoad();
    }
    void outsideClick() override { close(); }
    engine::NodeRef initUI() override { return room; }
    void doRefresh() override {
      if (!window.refreshOn && !room->children().empty()) return;
      auto content = window.content(loadData<Mod>());
      if (!content) return close();
      room->removeChildren();
      room->add(std::move(content));
    }
    const SheetWindow<Mod>& window;
    const engine::BoxRef room = engine::column({.across = engine::Align::Fill}, {});
  };
  row.create = [window = std::make_shared<SheetWindow<Mod>>(std::move(window))] {
    return std::make_unique<Module>(*window);
  };
  return ModuleRow<DialogModule, Mod>(std::move(row), where);
}

}  // namespace kite
