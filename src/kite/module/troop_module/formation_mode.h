#pragma once
#include <memory>

#include "engine/node.h"
#include "kite/event/troop/army.h"
#include "kite/game/processable.h"
#include "kite/manager/troop/roster.h"
#include "kite/rule/troop/purpose.h"

namespace kite {

class ArmySettingPage;
struct Committed;

// What a battle mode adds to the editor: what stands above the troop, and what is done with the
// troop. It listens while the editor is on the screen.
class ModeView : public Processable {
 public:
  explicit ModeView(ArmySettingPage& editor) : _editor(editor) {}

  // Each is made once.
  virtual engine::NodeRef initTop() = 0;
  virtual engine::NodeRef initNotes() { return nullptr; }  // a line above the buttons
  virtual std::vector<engine::NodeRef> initButtons() = 0;  // right of the auto-fill
  // Writes the present state into them.
  virtual void doRefresh() = 0;

 protected:
  ArmySettingPage& _editor;
};

// Parts of the editor that a mode does without.
struct HiddenParts {
  bool plans = false;
  bool autoFill = false;
  bool gather = false;
  bool figures = false;  // capacity and load
  bool ammunition = false;
  bool power = false;      // the server is not asked for it
  bool bottomBar = false;  // the host screen has buttons of its own
  bool officerGuide = false;
};

// What the player does while filling a slot.
enum class EditorStep : std::uint8_t { EmptySlotTapped, UnitChosen, ChoiceConfirmed };

// All that the editor knows of what a troop is set up for. Every question may be absent.
struct FormationMode {
  template <class Answer>
  using Question = Answer (*)(const ArmyMod&);

  std::int32_t enemyType = 0;
  PageType page = PageType::Attack;
  AttackType carrier = AttackType::Fight;
  Formation officers = Formation::Attack;
  std::unique_ptr<ModeView> (*view)(ArmySettingPage&) = nullptr;  // makeView<ArenaView>
  // The line-up that the server keeps, with its ammunition. Absent: an attack begins with the troop
  // of the last one and the ammunition that is chosen; any other page begins empty.
  Question<WeaponFormation> stored = nullptr;
  Placing placing = Placing::Available;  // of that line-up
  Question<Committed> committed = nullptr;
  Question<bool> isLocked = nullptr;  // the troop can only be looked at, until modify()
  const Roster& (*roster)() = ownRoster;
  std::int64_t (*capacity)(const ArmyMod&, std::int64_t usual) = nullptr;
  // In place of "ShipFightMod". The window answers with ARMY_SELECT_SHIP.
  void (*chooseCarrier)(const ArmySettingPage&) = nullptr;
  void (*onStep)(EditorStep) = [](EditorStep) {};  // for a mode that has a guide
  HiddenParts hidden = {};
};

template <class View>
std::unique_ptr<ModeView> makeView(ArmySettingPage& editor) {
  return std::make_unique<View>(editor);
}

// Lets "ArmyMod" open a mode by its enemy type. It stands in the source file of the mode's view:
//   const FormationModeRow towerMode{{.enemyType = Tower, .view = makeView<TowerView>}};
struct FormationModeRow {
  FormationModeRow(const FormationMode& mode,
                   std::source_location where = std::source_location::current());
};
const FormationMode* formationMode(std::int32_t enemyType);  // none of a type without a row

}  // namespace kite
