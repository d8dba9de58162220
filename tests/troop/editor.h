#pragma once
#include "kite/event/main/main.h"
#include "kite/event/troop/army.h"
#include "kite/kit/screen/module_manager.h"
#include "kite/kit/text/lang.h"
#include "troop/barracks.h"

namespace kite {

inline const ArmyMod firstBattle{.enemyType = 2, .battleId = 1301, .chapterId = 1};

// The troops screen, worked with a finger.
struct Editor : Barracks {
  Editor() {
    open(MainIconsMod{});  // the back key waits for it
    own({{tank, 250}, {rifles, 30}});
  }
  void show(const ArmyMod& target) {
    closeModule<ArmyMod>();
    open(target);
    play(0.5);
  }
  // That of an attack, with the units that it lacks for now.
  static WeaponFormation& troop() { return *the<LastAttack>().troop; }
  // What the editor shows of it, as it last asked for its power.
  std::string fielded() {
    play(0.2);
    for (const auto& asked : sent<TroopPowerReq>())
      if (asked.roleId == me) _fielded = placesOf(WeaponFormation{.unitList = asked.unitList});
    return _fielded;
  }

  engine::Point centreOf(std::string_view name) {
    pass();
    const auto* node = stage.root().find(name);
    if (!node) throw std::runtime_error("Nothing is named " + std::string(name));
    return node->toScreen({node->size().width / 2, node->size().height / 2});
  }
  // Windows have opened afterwards, and the next tap is no double tap.
  void touch(std::string_view name) {
    tap(centreOf(name));
    play(0.4);
  }
  // A button by the key of its text; one with an icon has a blank before that, and the auto-fill
  // of an empty troop a line below.
  void press(std::string_view textKey) {
    const auto text = getLang(textKey);
    const auto advised = " " + text + "\n" + getLang("army_start_here");
    tap(showing(text) ? text : showing(advised) ? advised : " " + text);
    play(0.4);
  }
  template <class... Parts>
  bool says(std::string_view textKey, const Parts&... parts) {
    return showing(getLang(textKey, parts...)) != nullptr;
  }
  void back() { the<ModuleManager>().closeAllModule(); }

 private:
  std::string _fielded;
};

}  // namespace kite
