#pragma once
#include "engine/text.h"
#include "kite/module/dialog_module.h"

namespace kite {

// Takes the place of a screen that does not exist yet: shows what it was opened with, and closes.
//   const ModuleRow<StandIn<HelperMod>, HelperMod> helper;
template <class LoadData>
class StandIn final : public DialogModule {
  engine::NodeRef initUI() override {
    setTitle(std::string(typeName<LoadData>()));
    return engine::column({.padding = 30}, {_text});
  }
  void doRefresh() override { _text->setText(describe(loadData<LoadData>())); }

  const engine::Ref<engine::Label> _text = engine::make<engine::Label>(
      "", engine::TextStyle{.width = 540, .align = engine::TextAlign::Centre});
};

}  // namespace kite
