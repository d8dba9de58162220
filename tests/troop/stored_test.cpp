/*
 * Drives the client without a screen through the editors in which a troop is kept, and checks that
 * the main button does what it shows once the units and the carrier have left. keptTroops() lists
 * the editors, visit() opens one, its fill steps place units and press() saves. The one test
 * builds on its own order: it saves while the units are at home, sends them off with marchAway(),
 * then visits the same editors again. Error codes land in _refusals, which visit() empties and
 * press() expects to find empty.
 */
#include <gtest/gtest.h>

#include <set>

#include "app/program.h"
#include "app/tour.h"
#include "engine/temporary_folder.h"
#include "kite/event/campaign/fight.h"
#include "kite/event/troop/army.h"
#include "kite/kit/screen/layer_manager.h"
#include "kite/kit/screen/module_manager.h"
#include "kite/kit/text/lang.h"
#include "kite/manager/armory/armory_manager.h"
#include "kite/manager/campaign/fight_manager.h"
#include "kite/manager/troop/troop_manager.h"
#include "kite/message/corps/contest.h"
#include "kite/message/corps/cross_war.h"
#include "kite/message/corps/local_war.h"
#include "kite/message/error.h"
#include "kite/module/troop_module/formation_mode.h"
#include "kite/rule/world/tile_map.h"
#include "look/widgets/button.h"

namespace kite {
namespace {

using namespace engine;

// An editor of a troop that is kept for later.
struct Kept {
  std::string name;
  std::function<void()> open;
  const char* steps = "";  // from there to the troop
  // Auto-fill serves for the editors that name nothing else; the fair play entry replaces it with
  // taps on two places.
  const char* fill = "tap #autoFill";
};

std::vector<Kept> keptTroops() {
  std::vector<Kept> all{
      {"saved plan", [] { open(ArmyMod{.tabId = 4}); }},
      {"war base", [] { open(ArmyMod{.mapId = CrossServerMap}); }},
      {"cross-server corps war",
       [] { open(ArmyMod{.enemyType = CorpsWar, .isKfTeamBattle = true}); }},
      {"arena", [] { the<ModuleManager>().open("ArenaMod"); }, "wait 0.5\ntap \"Formation\""},
      {"fair play", [] { the<ModuleManager>().open("FairPlayArmyMod"); }, "tap Defense troop",
       "tap #slot1\ntap Titan\ntap Confirm\ntap #slot2\ntap Titan\ntap Confirm"}};
  // Both ends of the range count. A type without a mode gives null and is passed over, as is a
  // mode that is not stored. The type is captured by value, so the function still works after the
  // loop has ended.
  for (std::int32_t type = HomeDefence; type <= CorpsContest; ++type)
    if (const auto* mode = formationMode(type); mode && mode->stored)
      all.push_back({"enemy type " + std::to_string(type), [type] { open(ArmyMod{type}); }});
  return all;
}

struct KeptTroops : testing::Test {
  // A failed step is recorded but does not stop the test, so the steps after it still run. The
  // message is cut to 600 characters.
  void play(const std::string& steps) {
    std::string error;
    EXPECT_TRUE(_guide->play(steps, error)) << error.substr(0, 600);
  }
  // Whatever is open in the two layers is closed first, so that the editor is opened anew. The
  // refusals are cleared last: what was reported on the way there must not be blamed on the next
  // press().
  void visit(const Kept& troop) {
    the<ModuleManager>().closeAllModuleOnLayers({FRAME_LAYER, ALERT_LAYER});
    play("wait 0.5");
    troop.open();
    play(std::string("wait 1\n") + troop.steps + "\nwait 0.5");
    _refusals.clear();
  }
  // Unlike play(), this returns false without failing the test, so it can be used to choose a
  // branch.
  bool shows(const std::string& text) {
    std::string error;
    return _guide->play("expect " + text, error);
  }
  void press() {
    play("tap #setTroop\nwait 1");
    // The confirmation does not come up for every troop, so it is answered only if it is there.
    if (shows("\"Confirm\"")) play("tap \"Confirm\"\nwait 1");
    EXPECT_TRUE(_refusals.empty()) << testing::PrintToString(_refusals);
  }
  // Fills the troop of a first attack, and fights whoever is matched.
  void attackInFairPlay(const std::string& fill) {
    the<ModuleManager>().closeAllModuleOnLayers({FRAME_LAYER, ALERT_LAYER});
    the<ModuleManager>().open("FairPlayMod");
    play(
        "wait Battles\ntap Find opponent\ntap New opponent\nwait 1\ntap \"Challenge\"\n"
        "wait Tap a slot\n" +
        fill);
    // Errors from filling the slots are dropped here, so the check below concerns the attack
    // alone.
    _refusals.clear();
    play("tap \" Attack\"\nwait 1");
    EXPECT_TRUE(isOpen<FightMod>() && _refusals.empty()) << testing::PrintToString(_refusals);
    the<FightManager>().setFighting(false);
    play("sleep 3600");
  }
  look::ButtonKind kindOfMainButton() {
    const auto* button = dynamic_cast<const look::Button*>(the<Stage>().root().find("setTroop"));
    // Without such a button the answer is Gray, which the caller counts as not blue.
    return button ? button->kind() : look::ButtonKind::Gray;
  }
  // All units march to a mine, with the best officers and the carrier.
  void marchAway() {
    const auto& map = tileMap(WorldMap);
    // This troop belongs to the helper and to no editor: it is filled, given the strongest carrier
    // and copied into the request.
    TroopManager troop;
    troop.initTroop(Formation::Attack);
    troop.maxPower();
    troop.setShipIndex(troop.roster().strongestCarrier(AttackType::March, {}));
    const auto all = troop.getTroopInfo();
    for (const auto& [pos, id] : map.objects()) {
      const auto mine = map.getPosInfo(pos);
      // The first resource place of level 1 or lower is taken, and the loop ends there, since one
      // march carries the whole troop.
      if (!mine || mine->type != GameDef::TROOP_RES || mine->lvl > 1) continue;
      request(AddTaskTroopReq{.type = GameDef::TROOP_RES,
                              .targetXY = pos,
                              .shipIndex = all.shipIndex,
                              .fightUnit = all.unitList,
                              .generalUnitList = all.generalUnitList});
      break;
    }
    play("wait 1");
    // The second half of the test means something only if no titans are left. A failure here
    // leaves this helper, not the test that called it.
    ASSERT_EQ(the<ArmoryManager>().getWeaponAmount(titan), 0);
  }

  static constexpr std::int32_t titan = 11010003;
  // Declared before _program, which gets its path, so the folder is made first and outlives the
  // program.
  TemporaryFolder _folder;
  app::Program _program{{.settings = {.writable = _folder.path}, .headless = true, .tour = "kept"}};
  // Empty until the program has started; play() and shows() need it.
  std::unique_ptr<app::Tour> _guide;
  engine::Owner _owner;
  std::vector<int> _refusals;
};

TEST_F(KeptTroops, DoWhatTheirButtonSaysWhileTheirUnitsAndCarrierAreAway) {
  ASSERT_EQ(_program.start(), "");
  _guide = _program.guide();
  play(
      "wait START\ntap Account name\ntype falcon\ntap START\ntap TAKE COMMAND\n"
      "wait Command Center\ncheat populate\ncheat setLevel 40\ncheat corps 1 9\n"
      "cheat addItem 11010003 600\ncheat stage corpsWar 2\ncheat stage crossCorpsWar 2\n"
      "cheat stage corpsContest 2\ncheat stage conquest 1\ncheat stage warlord 1\nwait 2");
  request(CorpsWarSignUpReq{});
  request(KfCorpsWarSignUpReq{});
  request(KfCorpsWarPlusSignUpReq{});
  // The listener is added after the sign-ups are sent, and visit() clears whatever still comes in
  // before the first press().
  the<EventManager>().addEventListener<ErrCodeNotify>(
      _owner, [this](auto& refusal) { _refusals.push_back(refusal.code); });

  for (const auto& troop : keptTroops()) {
    SCOPED_TRACE(troop.name);
    visit(troop);
    play(std::string(troop.fill) + "\nwait 0.5");
    press();
  }
  // A defense that is changed by hand keeps its carrier.
  const Kept defense{"home defense", [] { open(ArmyMod{HomeDefence}); }};
  visit(defense);
  play("tap #slot1\nwait 0.5");
  press();
  attackInFairPlay("tap #slot1\nwait 0.5\ntap Titan\ntap Confirm\nwait 0.5");
  marchAway();
  for (const auto& troop : keptTroops()) {
    SCOPED_TRACE(troop.name);
    visit(troop);
    // Both answers are taken before press(), which may change the button and its text. If the
    // button was not blue, army_saved_short must be gone afterwards; a blue one is not checked for
    // that.
    const bool isBright = kindOfMainButton() != look::ButtonKind::Blue;
    const bool isRegistered = shows(getLang("teamBattle_1096"));
    press();
    if (isBright) play("no " + getLang("army_saved_short"));
    if (!isRegistered) continue;
    // The player has taken it apart, and may register the same units again.
    play(std::string(troop.fill) + "\nwait 0.5");
    press();
    play("expect " + getLang("teamBattle_1096"));
  }
  // Units that a saved troop does without are offered again only once they are at home.
  for (const auto& troop : keptTroops()) {
    // These names must match those in keptTroops(). A renamed entry would drop out of this loop
    // without any failure.
    if (troop.name != "arena" && troop.name != "fair play") continue;
    SCOPED_TRACE(troop.name);
    visit(troop);
    play("tap #slot1\nwait 0.5");
    press();
    play("tap #slot1\nwait 0.5\nno 100 ready");
  }
  attackInFairPlay("");
  // A plan stays as it was saved, even if it was auto-filled.
  visit(keptTroops().front());
  play("expect " + getLang("army_saved_short"));

  // Now only the carrier is away.
  play("cheat addItem 11010003 600\nwait 1");
  visit(defense);
  play("expect " + getLang("army_saved_short"));
  press();
  play("tap #fillOfficers\nwait 0.5\nexpect " + getLang("army_saved_short"));  // nobody to pick
  // After a change to a place, the button has to ask army_store_part_ask, and the script ends by
  // waiting for that question.
  play("tap #slot2\nwait 0.5\ntap #setTroop\nwait " + getLang("army_store_part_ask"));
}

}  // namespace
}  // namespace kite
