#pragma once
#include "kite/module/troop_module/formation_mode.h"
#include "look/texts.h"
#include "look/widgets/button.h"

namespace kite {

// Stands above a troop that is compared with no enemy: a painted banner that tells what it is for.
engine::NodeRef troopBanner(const std::string& recipe, engine::NodeRef words,
                            engine::NodeRef below = nullptr);
// The power of the player's troop, where it is not compared with an enemy's.
engine::NodeRef powerLine(engine::Ref<look::Label> power);

// The view of a troop that has no enemy: what it is for, its power, and whether it is saved.
class BannerView : public ModeView {
 protected:
  explicit BannerView(ArmySettingPage& editor);

  // For initTop, initButtons and doRefresh.
  engine::NodeRef banner(const char* recipe, const char* textKey, engine::NodeRef below = nullptr);
  // `whyNot` names what else than missing units keeps the troop from being stored (pressUnless).
  std::vector<engine::NodeRef> storeButton(
      const char* textKey, const char* icon, std::function<void()> store,
      std::function<std::string()> whyNot = [] { return ""; });
  // `savedText` is shown for a stored troop that doesn't grow.
  void show(std::string title, const WeaponFormation& stored, const char* savedText = "army_saved");

  engine::Ref<look::Button> _store;

 private:
  const engine::Ref<look::Label> _title, _power, _state;
};

}  // namespace kite
