#pragma once
#include "kite/kit/screen/ui_module.h"
#include "kite/module/share_chooser.h"

// Windows that present what the player has just won. They open on the server's answer.
//
//   const auto welcome =
//       celebration<NewCommanderMod>([](auto& mod) { return welcomed(mod.index); });
namespace kite {

struct Celebration {
  int quality = 1;  // colors of the light
  engine::NodeRef picture;
  std::string title, name;  // texts
  std::string text = {};    // below the name
  // Text key. With a button, only that closes the window, and then `confirmed` is called.
  std::string button = {};
  std::function<void()> confirmed = {};
  std::vector<int> sounds = {};
  // A second button beside the first, and what it calls after closing the window.
  std::string otherButton = {};
  std::function<void()> declined = {};
  engine::NodeRef details = {};     // below the light: what has changed
  double seconds = 0.8;             // it stays at least this long, whatever is tapped meanwhile
  std::optional<Share> share = {};  // offered by a button, once those seconds are over
};

class CelebrationModule : public UIModule {
 protected:
  virtual std::optional<Celebration> celebration() const = 0;  // none: nobody knows the thing

 private:
  engine::NodeRef initUI() override;
  void doLoad() override;
  void doRefresh() override;

  engine::BoxRef _room;
  engine::NodeRef _hint;  // how to go on; it shows as soon as that is possible
  bool _canClose = false, _hasButton = false;
};

// Puts the window into the module table.
template <class Mod>
auto celebration(std::function<std::optional<Celebration>(const Mod&)> make, ModuleCfg row = {},
                 std::source_location where = std::source_location::current()) {
  struct Module final : CelebrationModule {
    explicit Module(std::function<std::optional<Celebration>(const Mod&)> of)
        : make(std::move(of)) {}
    std::optional<Celebration> celebration() const override { return make(loadData<Mod>()); }
    const std::function<std::optional<Celebration>(const Mod&)> make;
  };
  row.onLayer = ALERT_LAYER;
  row.create = [make = std::move(make)] { return std::make_unique<Module>(make); };
  return ModuleRow<CelebrationModule, Mod>(std::move(row), where);
}

}  // namespace kite
