/*
 * Listens to windows loading and unloading and notes when each one last opened. A change on the
 * two window layers also counts as the player turning elsewhere, unless it happens while a push is
 * being heard.
 */
#include "kite/kit/screen/visits.h"

#include "kite/event/event_name.h"
#include "kite/kit/screen/module_manager.h"

namespace kite {

void Visits::registerAll() {
  const auto moved = [this](std::string_view moduleName) {
    if (the<Answers>().isHearingPush()) return;
    // Masks, guides and parts of the main screen come and go by themselves.
    const auto* row = the<ModuleManager>().getModuleCfg(moduleName);
    if (row && (row->onLayer == FRAME_LAYER || row->onLayer == ALERT_LAYER)) turn();
  };
  on<EventName::Modulable_Load>([=, this](auto& opened) {
    (*_openSince)[opened.moduleName] = getTimerS();
    moved(opened.moduleName);
  });
  on<EventName::Modulable_Unload>([=](auto& closed) { moved(closed.moduleName); });
}

void Visits::close(std::string_view moduleName, double openAt) const {
  const auto since = _openSince->find(moduleName);
  // A window reopened at 12 survives an answer to a request made at 10.
  if (since != _openSince->end() && since->second <= openAt) the<ModuleManager>().close(moduleName);
}

const ManagerRow<Visits> visitsRow;

}  // namespace kite
