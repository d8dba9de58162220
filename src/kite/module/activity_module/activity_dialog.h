#pragma once
#include "kite/module/activity_module/view.h"
#include "kite/module/dialog_module.h"

namespace kite::activity {

// A small window for one activity. It asks for the detail and makes its content anew whenever the
// activity changes.
class ActivityDialog : public DialogModule {
 protected:
  explicit ActivityDialog(std::int32_t actId) : _actId(actId) { _context.state.icon.id = actId; }
  virtual Nodes content() = 0;
  const Context& context() const { return _context; }
  const ActivityState& state() const { return _context.state; }

  void doLoad() override;
  void doRefresh() override;

 private:
  void registerAll() override;
  NodeRef initUI() override { return _room; }

  const std::int32_t _actId;
  Context _context{.width = 600};
  const engine::BoxRef _room = engine::column({.across = engine::Align::Fill}, {});
};

// Keeps an icon for such a window on the main screen while its activity runs.
struct ActivityDialogIcon {
  ActivityDialogIcon(std::int32_t actId, std::string_view moduleName, std::string icon,
                     std::string name, int order);
};

}  // namespace kite::activity
