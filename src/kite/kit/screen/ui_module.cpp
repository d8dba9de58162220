/*
 * Runs the opening and closing of a module and announces both by events. load stores the load data
 * and lets doLoad show the screen; UIModule's doLoad builds the content, puts the root on its
 * layer, refreshes it and starts the opening effect. unload sends one event before doUnLoad and
 * one after it, and UIModule's doUnLoad detaches the root.
 */
#include "kite/kit/screen/ui_module.h"

#include "engine/log.h"
#include "engine/settings.h"
#include "kite/event/event_name.h"
#include "kite/kit/audio_manager.h"
#include "kite/kit/screen/cover.h"
#include "kite/kit/screen/module_manager.h"
#include "kite/kit/screen/ui_manager.h"

namespace kite {

void Modulable::load(std::any loadData) {
  _loadData = std::move(loadData);
  Processable::load();
  dispatchEvent(EventName::Modulable_Load{getModuleName()});
  const auto began = getTimer();
  if (const int sound = getModuleCfg().audioId) the<AudioManager>().playAudio(sound);
  doLoad();
  if (the<engine::Settings>().DEBUG > 0) {
    engine::logLine("Open module " + std::string(getModuleName()) +
                    " duration = " + std::to_string(getTimer() - began));
  }
  if (isLoaded()) loadedEvent();  // it may have closed itself
}

void Modulable::unload(Reopen reopen) {
  Processable::unload();
  dispatchEvent(EventName::Modulable_Unload{getModuleName()});
  doUnLoad(reopen);
  dispatchEvent(EventName::Modulable_Unloaded{getModuleName()});
}

void Modulable::loadedEvent() { dispatchEvent(EventName::Modulable_Loaded{getModuleName()}); }

void Modulable::close() { the<ModuleManager>().close(getModuleName()); }

void UIModule::doLoad() {
  build();
  // The root needs its layer before showEffect, which lays out the whole tree to find the root's
  // place.
  toAdd();
  refresh();
  showEffect(getRoot(), getModuleCfg().openEffect);
}

void UIModule::toAdd() {
  // A root that already has a parent stays where it is.
  if (getRoot().parent()) return;
  if (auto* layer = the<LayerManager>().getLayer(layerToOpenOn(getModuleCfg().onLayer)))
    layer->add(&getRoot(), getRoot().order());
}

void UIModule::doUnLoad(Reopen) { getRoot().detach(); }

}  // namespace kite
