#pragma once
#include <any>
#include <set>
#include <string>

#include "kite/game/processable.h"
#include "kite/kit/screen/module_cfg.h"

namespace kite {

// Opens and closes every screen, keeps or frees the closed ones, and knows what the back key
// closes. Screens are known by module name, which is the name of their load data: "BagMod".
class ModuleManager final : public Processable {
 public:
  enum State { MODULE_CLOSED, MODULE_OPENNING, MODULE_OPENED };
  ModuleManager();
  ~ModuleManager() override;

  // Unknown names and numbers open nothing. An open screen is loaded again only if another one
  // covers it, or with Reopen::Yes.
  void open(std::string_view moduleName, std::any loadData = {}, Reopen reopen = Reopen::No);
  void open(int number, const LoadValues& loadData = {}, Reopen reopen = Reopen::No);
  void close(std::string_view moduleName);
  void closeAllModuleOnLayers(const std::set<int>& layers);
  void disposeModule(std::string_view moduleName);
  void disposeAllModules(const std::set<std::string_view>& exceptModule = {});

  bool isOpen(std::string_view moduleName) const;
  std::optional<State> getModuleState(std::string_view moduleName) const;  // none: not in memory
  Modulable* getModule(std::string_view moduleName) const;
  const ModuleCfg* getModuleCfg(std::string_view moduleName) const;
  std::string_view nameOf(int number) const;  // empty: no such screen

  // Pages, pop-ups and alerts that the back key closes while `owner` lives. A name that is listed
  // already keeps its place.
  void addPage(std::string pageName, const engine::Owner& owner, std::function<void()> close);
  void disposePage(std::string_view pageName);
  // The back key: closes what was opened last and may be closed, else the phone gets the key.
  void closeAllModule();

 private:
  struct Entry {
    std::unique_ptr<Modulable> module;
    State state = MODULE_CLOSED;
    std::int64_t closedAt = 0;
    bool reopening = false;
  };
  struct BackEntry {
    int order;
    std::weak_ptr<char> owner;
    std::function<bool()> close;  // false: it may not be closed
  };

  void registerAll() override;
  void openModule(const ModuleCfg& row, std::any loadData, Reopen reopen);
  void closeModule(std::string_view moduleName);
  void onModuleLoadedHandler(std::string_view moduleName);
  void onModuleUnloadedHandler(std::string_view moduleName);
  void onAutoDisposeModule();
  std::vector<std::string_view> moduleNames() const;

  std::map<std::string_view, Entry> _modules;
  std::map<std::string, BackEntry, std::less<>> _moduleIndexList;
  int _moduleIndex = 0;
  std::set<std::string_view> _opening, _closing;
};

// open(BagMod{.index = 2})
template <class Mod>
  requires std::is_class_v<Mod>
void open(Mod loadData, Reopen reopen = Reopen::No) {
  the<ModuleManager>().open(typeName<Mod>(), std::any(std::move(loadData)), reopen);
}
template <class Mod>
void closeModule() {
  the<ModuleManager>().close(typeName<Mod>());
}
template <class Mod>
bool isOpen() {
  return the<ModuleManager>().isOpen(typeName<Mod>());
}

}  // namespace kite
