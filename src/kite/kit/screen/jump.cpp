/*
 * Follows links to a scene, a guide or a window, and opens windows by name. Listeners of
 * JUMP_CHECK may refuse a link before anything happens. If a link names several targets, the scene
 * goes before the guide, and the guide before the window.
 */
#include "kite/kit/screen/jump.h"

#include "kite/event/main/guide.h"
#include "kite/kit/screen/module_manager.h"
#include "kite/kit/screen/tips_word_manager.h"

namespace kite {

bool go(const Jump& jump) {
  EventName::JUMP_CHECK check{jump};
  dispatchEvent(check);
  if (check.refused) return false;
  if (jump.scene != 0) {
    dispatchEvent(EventName::JUMP_TO_SCENE{jump.scene, jump.place});
    the<ModuleManager>().closeAllModuleOnLayers({FRAME_LAYER});
  } else if (jump.guide != 0) {
    dispatchEvent(EventName::ADD_GUIDE{jump.guide});
  } else if (the<ModuleManager>().nameOf(jump.module).empty()) {
    showTip("common_not_open");
    return false;
  } else {
    // A window that is open already may lie below others, or show another tab.
    the<ModuleManager>().open(jump.module, jump.loadData, Reopen::Yes);
  }
  return true;
}

void openByName(std::string_view moduleName, const LoadValues& loadData, Reopen reopen) {
  auto& modules = the<ModuleManager>();
  // The row turns named values into the window's own load data type; without a row, open() only
  // logs the unknown name.
  const auto* row = modules.getModuleCfg(moduleName);
  modules.open(moduleName, row ? row->loadData(loadData) : std::any(), reopen);
}

}  // namespace kite
