/*
 * Keeps the table of screens and takes each one through opening, loading, closing and freeing.
 * open() and close() deal with the table's rules about other screens, then openModule() and
 * closeModule() change the state of the one screen. Loading and unloading report back through
 * events, whose handlers finish the change of state. `_modules` holds the screens in memory, open
 * or closed, while `_moduleIndexList` holds what the back key can close, with a rising number for
 * the order of opening. Any of these steps can open, close or free further screens, so entries are
 * looked up again by name after calls that may do so.
 */
#include "kite/kit/screen/module_manager.h"

#include "kite/core/clashes.h"
#include "kite/core/find.h"
#include "kite/event/activity/activity.h"
#include "kite/event/event_name.h"
#include "kite/event/open_effect.h"
#include "kite/kit/once.h"
#include "kite/kit/screen/cover.h"
#include "kite/kit/screen/ui_module.h"
#include "kite/message/role/role.h"
#include "sdk/sdk_manager.h"

namespace kite {
namespace {

constexpr std::int64_t longestAlive = 300000;  // ms

// The screens that have a number.
std::map<int, std::string_view>& numberedModules() {
  static std::map<int, std::string_view> names;
  return names;
}

}  // namespace

// Created at first use, because static ModuleRow objects in other source files fill it before the
// program's main part begins. Rows stay at their address in the map, which lets a screen keep a
// pointer to its row.
ModuleTable& moduleTable() {
  static ModuleTable table;
  return table;
}

void addModule(ModuleCfg row, std::source_location where) {
  const std::string name(row.moduleName);
  // A name that is already claimed leaves the table as it was.
  if (!claimName("screen " + name, placeText(where))) return;
  if (row.number != 0) {
    claimName("screen number " + std::to_string(row.number), name);
    numberedModules()[row.number] = row.moduleName;
  }
  // The key is a view, so the text of a module name must outlive the table.
  moduleTable()[row.moduleName] = std::move(row);
}

ModuleManager::ModuleManager() : Processable(BOOKKEEPING_LEVEL) { load(); }
// Defined here, where Modulable is a complete type; the header only declares it, and the
// unique_ptr in an entry needs the whole type to delete it.
ModuleManager::~ModuleManager() = default;

void ModuleManager::registerAll() {
  using namespace EventName;
  on<Modulable_Loaded>([this](auto& event) { onModuleLoadedHandler(event.moduleName); });
  on<Modulable_Unloaded>([this](auto& event) { onModuleUnloadedHandler(event.moduleName); });
  const auto refreshAll = [this] {
    // Goes through a copy of the names and asks for each state anew, since a refresh may close or
    // free another screen.
    for (const auto& name : moduleNames())
      if (isOpen(name)) getModule(name)->refresh();
  };
  // The server sends what belongs to a new day within a moment. Open windows show it then.
  on<TimeTriggerNotify>([=, this](auto& moment) {
    if (moment.hours == 0) addCaller("newDay", refreshAll, 1, 2);
  });
  // Activities change prices in many windows. Countdowns that end at the same moment act first.
  const auto refreshSoon = [=, this] { addCaller("activities", refreshAll, 1, 0.5); };
  on<ACTIVITY_BEGUN>(refreshSoon);
  on<ACTIVITY_ENDED>(refreshSoon);
  addCaller("onAutoDisposeModule", [this] { onAutoDisposeModule(); }, 0, 0.1);
  // A screen that is kept for its next opening was laid out for the former height.
  the<engine::Stage>().onResize(*this, [this] {
    // Screens kept for good, with an aliveTime below 0, are left alone, and those with 0 are freed
    // when they unload.
    for (const auto& name : moduleNames())
      if (getModuleState(name) == MODULE_CLOSED && getModuleCfg(name)->aliveTime > 0)
        disposeModule(name);
  });
}

const ModuleCfg* ModuleManager::getModuleCfg(std::string_view moduleName) const {
  return findIn(moduleTable(), moduleName);
}

std::string_view ModuleManager::nameOf(int number) const {
  const auto* name = findIn(numberedModules(), number);
  return name ? *name : std::string_view();
}

void ModuleManager::open(int number, const LoadValues& loadData, Reopen reopen) {
  const ModuleCfg* row = getModuleCfg(nameOf(number));
  if (!row) return engine::logLine("There is no screen " + std::to_string(number));
  open(row->moduleName, row->loadData(loadData), reopen);
}

void ModuleManager::open(std::string_view moduleName, std::any loadData, Reopen reopen) {
  const ModuleCfg* row = getModuleCfg(moduleName);
  if (!row) return engine::logLine("There is no screen " + std::string(moduleName));
  // The transition screen gets the target's name and load data in place of the target. Once it is
  // open, this branch is skipped and the target itself can be opened. A target still in memory
  // opens without it.
  if (row->openEffect == OpenEffect::Transition && !getModule(row->moduleName) &&
      getModuleCfg("OpenEffectMod") && !isOpen("OpenEffectMod")) {
    return open("OpenEffectMod", OpenEffectMod{row->isDelay, row->moduleName, std::move(loadData),
                                               reopen == Reopen::Yes});
  }
  // Asked before any other screen is closed, so that a refusal changes nothing.
  EventName::MODULE_OPEN_CHECK check{row->moduleName, loadData};
  dispatchEvent(check);
  if (check.refused) return;
  // Stops circles. If A closes B before opening, and B opens A before closing, the inner open(A)
  // ends here and the outer one goes on.
  const Once once(_opening, row->moduleName, row->moduleName);
  if (!once) return;
  for (const auto& other : row->closeWhenOpen) close(other);
  openModule(*row, std::move(loadData), reopen);
}

void ModuleManager::openModule(const ModuleCfg& row, std::any loadData, Reopen reopen) {
  Entry& entry = _modules[row.moduleName];
  if (!entry.module) {
    entry.module = row.create();
    entry.module->setModuleCfg(&row);
  }
  Modulable* const module = entry.module.get();
  // The first load has yet to report back, so a second request is dropped along with its load
  // data.
  if (entry.state == MODULE_OPENNING) return;
  if (entry.state == MODULE_OPENED) {
    // An open screen is left as it is if nothing covers it and no reopening was asked for.
    if (reopen == Reopen::No && !isCovered(module->getRoot())) return;
    // Tells onModuleUnloadedHandler() to ignore this unload; otherwise it would mark the screen
    // closed and might free it while it is still in use here.
    entry.reopening = true;
    module->unload(Reopen::Yes);
    entry.reopening = false;
    // Screens are written as if each opening made them anew.
    if (row.aliveTime == 0 && !row.keepsWhenReopened) {
      // This frees the entry that `entry` refers to, so neither it nor `module` may be used
      // afterwards. The second call finds no entry, makes a new screen and cannot come back to
      // this point.
      disposeModule(row.moduleName);
      return openModule(row, std::move(loadData), reopen);
    }
  }
  // Set before load(), because a screen may report within that call that it has loaded, and the
  // handler only accepts this from a screen in the opening state.
  entry.state = MODULE_OPENNING;
  const int order = ++_moduleIndex;  // what it opens while it loads lies above it
  module->load(std::move(loadData));
  // While it loaded, the screen may have been closed, freed, or replaced.
  if (getModule(row.moduleName) != module || getModuleState(row.moduleName) == MODULE_CLOSED)
    return;
  // Overwrites an earlier entry, so a reopened screen counts as opened last. If the row forbids
  // closing, the function returns false and the back key goes on to the next entry.
  _moduleIndexList[std::string(row.moduleName)] = {order, module->life(), [module, &row] {
                                                     if (row.exitClose) module->onBackKey();
                                                     return row.exitClose;
                                                   }};
}

void ModuleManager::close(std::string_view moduleName) {
  const ModuleCfg* row = getModuleCfg(moduleName);
  if (!row) return;
  // The counterpart of the guard in open(): a screen opened below may list this one in
  // closeWhenOpen, and that inner close() must not start over.
  const Once once(_closing, row->moduleName, row->moduleName);
  if (!once) return;
  for (const auto& other : row->openWhenClose) open(other);
  closeModule(row->moduleName);
}

void ModuleManager::closeModule(std::string_view moduleName) {
  const auto found = _modules.find(moduleName);
  if (found == _modules.end() || found->second.state == MODULE_CLOSED) return;
  // The state changes before unload(), so a nested call returns early, and openModule() can tell
  // that the screen was closed while it loaded. Unloading comes last because its event may erase
  // the entry behind `found`.
  found->second.state = MODULE_CLOSED;
  disposePage(moduleName);
  found->second.module->unload();
}

void ModuleManager::onModuleLoadedHandler(std::string_view moduleName) {
  const auto found = _modules.find(moduleName);
  // A screen that was closed during its loading stays closed when the report arrives late.
  if (found != _modules.end() && found->second.state == MODULE_OPENNING) {
    found->second.state = MODULE_OPENED;
  }
}

void ModuleManager::onModuleUnloadedHandler(std::string_view moduleName) {
  const auto found = _modules.find(moduleName);
  if (found == _modules.end() || found->second.reopening) return;
  found->second.state = MODULE_CLOSED;
  // onAutoDisposeModule() counts the time a kept screen has left from here.
  found->second.closedAt = getTimer();
  if (found->second.module->getModuleCfg().aliveTime == 0) disposeModule(moduleName);
}

void ModuleManager::onAutoDisposeModule() {
  const auto now = getTimer();
  const auto isOver = [&](const Entry& entry) {
    const auto aliveTime = entry.module->getModuleCfg().aliveTime;
    // With an aliveTime of 20000 a screen is freed once more than 20 s have passed; 600000 is cut
    // to 300000, which is five minutes. Values below 0 never run out.
    return entry.state == MODULE_CLOSED && aliveTime > 0 &&
           now - entry.closedAt > std::min(aliveTime, longestAlive);
  };
  for (const auto& name : moduleNames()) {
    const auto found = _modules.find(name);
    if (found != _modules.end() && isOver(found->second)) disposeModule(name);
  }
}

// Frees a screen without unloading it, so one that is open has to be closed first. The entry
// leaves the map before the screen is handed to retire(), and lookups no longer find it. The
// screen is not reset here because the call may come from within its own unload().
void ModuleManager::disposeModule(std::string_view moduleName) {
  const auto found = _modules.find(moduleName);
  if (found == _modules.end()) return;
  auto module = std::move(found->second.module);
  _modules.erase(found);
  disposePage(moduleName);
  retire(std::move(module));
}

void ModuleManager::disposeAllModules(const std::set<std::string_view>& exceptModule) {
  for (const auto& name : moduleNames()) {
    if (exceptModule.contains(name)) continue;
    // Goes past close(), so that no openWhenClose screens are opened meanwhile. A screen with an
    // aliveTime of 0 may be gone after this, and then the next call does nothing.
    closeModule(name);
    disposeModule(name);
  }
}

void ModuleManager::closeAllModuleOnLayers(const std::set<int>& layers) {
  for (const auto& name : moduleNames()) {
    // Takes in screens that are still loading. One that an earlier close() has freed has no state,
    // which compares as less than MODULE_CLOSED and is skipped.
    if (layers.contains(getModuleCfg(name)->onLayer) && getModuleState(name) > MODULE_CLOSED)
      close(name);
  }
}

// A copy, because closing one screen may open or free others.
std::vector<std::string_view> ModuleManager::moduleNames() const {
  std::vector<std::string_view> names;
  for (const auto& [name, entry] : _modules) names.push_back(name);
  return names;
}

std::optional<ModuleManager::State> ModuleManager::getModuleState(
    std::string_view moduleName) const {
  const auto found = _modules.find(moduleName);
  return found == _modules.end() ? std::nullopt : std::optional(found->second.state);
}

// False while a screen is still loading, and for one that is not in memory.
bool ModuleManager::isOpen(std::string_view moduleName) const {
  return getModuleState(moduleName) == MODULE_OPENED;
}

Modulable* ModuleManager::getModule(std::string_view moduleName) const {
  const auto found = _modules.find(moduleName);
  return found == _modules.end() ? nullptr : found->second.module.get();
}

void ModuleManager::addPage(std::string pageName, const engine::Owner& owner,
                            std::function<void()> close) {
  auto& entry = _moduleIndexList[std::move(pageName)];
  // A new name has no close function yet, and a name whose owner is gone counts as free; both get
  // a new number and so lie on top.
  if (entry.close && !entry.owner.expired()) return;
  entry = {++_moduleIndex, owner.life(), [close = std::move(close)] {
             close();
             return true;
           }};
}

void ModuleManager::disposePage(std::string_view pageName) {
  const auto found = _moduleIndexList.find(pageName);
  if (found != _moduleIndexList.end()) _moduleIndexList.erase(found);
}

void ModuleManager::closeAllModule() {
  auto& sdk = the<sdk::SDKManager>();
  if (sdk.isIosReviewServer()) return;
  // Without the main screen there is nothing to go back to here, so the phone gets the key.
  if (!isOpen("MainIconsMod")) return sdk.clickBackButton();
  EventName::BACK_KEY key;
  dispatchEvent(key);
  if (key.toPhone) return sdk.clickBackButton();
  if (key.ignored) return;
  std::erase_if(_moduleIndexList, [](auto& entry) { return entry.second.owner.expired(); });
  // Copied before sorting, because closing a screen removes its entry from the map.
  std::vector<BackEntry> entries;
  for (const auto& [name, entry] : _moduleIndexList) entries.push_back(entry);
  // The highest number was opened last. With 3, 5 and 9 in the list and 9 not allowed to close, 5
  // is closed and 3 stays.
  std::sort(entries.begin(), entries.end(), [](auto& a, auto& b) { return a.order > b.order; });
  for (const auto& entry : entries) {
    if (entry.close()) return;
  }
  sdk.clickBackButton();
}

}  // namespace kite
