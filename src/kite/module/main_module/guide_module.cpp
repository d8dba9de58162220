#include "kite/event/main/guide.h"
#include "kite/event/main/main.h"
#include "kite/kit/screen/module_manager.h"
#include "kite/kit/screen/ui_module.h"
#include "kite/manager/main/guide_manager.h"

namespace kite {
namespace {

// Leads newcomers. It knows no guide yet, and one that is left running would lock the player out of
// the main screen; so it ends whatever runs.
class GuideModule final : public UIModule {
  void registerAll() override {
    on<EventName::CLEAR_GUIDE>([] { the<GuideManager>().saveCurGuideId(GuideManager::none); });
  }
  void doLoad() override {
    UIModule::doLoad();
    auto& guides = the<GuideManager>();
    guides.saveCurGuideId(GuideManager::none);
    if (!guides.isOut()) guides.reqOut();
    if (auto* main = the<ModuleManager>().getModule(typeName<MainMod>()))
      main->setRootVisible(true);
  }
};

const ModuleRow<GuideModule, GuideMod> row{{.onLayer = PLOT_LAYER, .exitClose = false}};

}  // namespace
}  // namespace kite
