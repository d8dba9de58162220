#pragma once
#include "kite/kit/parts/page_parts.h"
#include "kite/kit/screen/ui_module.h"

namespace kite {

// A window in the shape of a red envelope. It is made anew at each refresh.
class EnvelopeModule : public UIModule {
 protected:
  virtual float height() const = 0;
  virtual Nodes onFlap() = 0;
  virtual Nodes below() = 0;

 private:
  engine::NodeRef initUI() override;
  void doRefresh() override;

  const engine::BoxRef _window = engine::stack({});
};

}  // namespace kite
