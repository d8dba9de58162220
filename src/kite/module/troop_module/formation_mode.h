#pragma once
#include <memory>

#include "engine/node.h"
#include "kite/event/troop/army.h"
#include "kite/manager/ship/ship_manager.h"
#include "kite/manager/troop/troop_manager.h"

namespace kite {

class ArmySettingPage;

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

// A row of the mode table: all that the editor knows of what a troop is set up for.
struct FormationMode {
  template <class Answer>
  using Question = Answer (*)(const ArmyMod&);

  std::int32_t enemyType = 0;
  PageType page = PageType::Attack;
  AttackType carrier = AttackType::Fight;
  Formation officers = Formation::Attack;
  std::unique_ptr<ModeView> (*view)(ArmySettingPage&) = nullptr;  // absent: the mode is not open
  // The line-up that the server keeps, with its ammunition. Absent: the troop that this type of
  // page had last, and the ammunition that is chosen.
  Question<WeaponFormation> stored = nullptr;
  Question<Committed> committed = nullptr;
  Question<bool> isLocked = nullptr;  // the troop can only be looked at
};

// None of a type that is unknown or not open.
const FormationMode* formationMode(std::int32_t enemyType);

}  // namespace kite
