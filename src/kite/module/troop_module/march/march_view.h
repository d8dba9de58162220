#pragma once
#include "kite/manager/armory/scout_cache.h"
#include "kite/module/troop_module/enemy_side.h"
#include "kite/module/troop_module/formation_mode.h"
#include "kite/rule/troop/march.h"
#include "look/widgets/button.h"

namespace kite {

namespace EventName {

// Questions of the editor to the feature that owns a target.
struct MARCH_PACE {  // war office, convoys, drills, the capital war
  const ArmyMod& target;
  March march;
};
struct MARCH_REWARDS {
  const ArmyMod& target;
  std::vector<ItemCount> items = {};
};
struct MARCH_ENERGY {  // a kind of march that has an energy of its own
  const ArmyMod& target;
  std::int64_t left = 0;                 // the ordinary energy is needed only at 0
  const char* text = "city_war_energy";  // the text key that names it
};
// The last step before sending. A listener that stops it tells why, or sends the request itself.
struct MARCH_CHECK {
  const ArmyMod& target;
  AddTaskTroopReq request;
  bool isStopped = false;
};

}  // namespace EventName

// What a march is for, where it is no attack.
struct MarchStyle {
  MarchTo to = MarchTo::Target;
  const char* label = "ship_fight";  // of the button that sends it
  const char* icon = "crosshair";
  std::int32_t kind = 0;  // of the march; 0: the target decides
  bool isAttack = true;
  bool losesUnits = true;
  // What stands above the troop if it attacks nobody.
  const char* banner = "ocean city checked-shield";
  const char* purpose = "army_garrison";  // the key of a text
};
// For a place that the player's side holds (ArmyMod::isFriendly).
inline constexpr MarchStyle joinsDefenders{
    .label = "main_1015", .icon = "shield", .isAttack = false};

// The editor's side of a march: the target as scouts saw it, the time of the way, and the button
// that sends the troop. It serves map targets and pirates as it is; the others derive from it.
class MarchView : public ModeView {
 public:
  explicit MarchView(ArmySettingPage& editor, MarchStyle style = {})
      : ModeView(editor), _style(style) {}
  engine::NodeRef initTop() override;
  engine::NodeRef initNotes() override;
  std::vector<engine::NodeRef> initButtons() override;
  void doRefresh() override;

 protected:
  virtual std::int32_t marchKind() const;  // one of the TROOP_ constants
  virtual bool needsEnergy() const;        // the ordinary one
  virtual bool canScout() const;
  const ArmyMod& target() const;
  double marchSeconds() const;
  // For a march without an enemy: what it is for, and what the troop will achieve.
  engine::NodeRef peacefulTop(const char* recipe, std::string title, engine::NodeRef forecast);
  void registerAll() override;

  engine::Ref<engine::Label> _losses;  // the share that can't be repaired; null for friends

 private:
  enum class Offer : bool { No, Yes };
  const CachedScout* getScoutReport() const;  // while it is fresh
  std::int32_t targetLevel() const;
  void showTarget();
  engine::NodeRef unscoutedTarget();
  engine::NodeRef ownPower();  // where no enemy is shown
  engine::NodeRef rewardButton() const;
  void onClickBtnZhencha() const;
  void addTaskTroop(Offer offer);

  const MarchStyle _style;
  engine::Ref<Spot> _top;  // none where a view shows something else there
  engine::Ref<EnemySide> _enemy;
  engine::Ref<engine::Label> _moveTime, _energy, _ownPower;
  engine::Ref<look::Button> _go;
  bool _awaitsEnergy = false;
  std::int32_t _levelInHarbor = 0;  // of a convoy's owner, while it loads goods
};

// Tells the corps chat where help is wanted.
void shareTarget(std::int32_t pos, const std::string& name, std::int32_t level, std::int64_t id);
// Sends a march and closes the screens that led to it.
void sendMarch(const AddTaskTroopReq& request);

}  // namespace kite
