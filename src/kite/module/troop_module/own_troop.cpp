/*
 * Shows the troop being edited as places for units and officers, a carrier strip and an ammunition
 * box, and turns taps and drags on them into edits. The troop itself stays with the
 * ArmySettingPage: handlers change it through _editor, and refresh() reads it back into the Spots.
 * The constructor makes the Spots empty, so refresh() has to run before they show anything. Places
 * count from 1, the arrays behind them from 0.
 */
#include "kite/module/troop_module/own_troop.h"

#include "engine/drag.h"
#include "kite/core/clock.h"
#include "kite/kit/audio_manager.h"
#include "kite/kit/colors.h"
#include "kite/kit/edition.h"
#include "kite/kit/screen/module_manager.h"
#include "kite/kit/screen/tips_word_manager.h"
#include "kite/manager/armory/armory_manager.h"
#include "kite/manager/officer/commander_list_manager.h"
#include "kite/manager/ship/ship_manager.h"
#include "kite/manager/troop/troop_manager.h"
#include "kite/module/troop_module/army_cells.h"
#include "kite/module/troop_module/army_setting_page.h"
#include "kite/module/troop_module/side_page.h"
#include "look/widgets/panel.h"

namespace kite {

using namespace engine;

namespace {

Ref<look::Button> sideButton(const char* textKey, std::function<void()> pressed) {
  return look::button(getLang(textKey), std::move(pressed),
                      {.kind = look::ButtonKind::Blue,
                       .height = look::measure::touch,
                       .width = 116,
                       .textSize = 18});
}

}  // namespace

OwnTroop::OwnTroop(ArmySettingPage& editor)
    : Box(Flow::Column, {.gap = look::measure::gap, .across = Align::Fill}, {}), _editor(editor) {
  _fillOfficers = sideButton("army_31", [this] { fillOfficers(); });
  _fillOfficers->setName("fillOfficers");
  // The taps hang on the Spots and not on their content, so they outlast the rebuilding in
  // refresh().
  onTap(*_carrier, [this] { openShipModule(); }, {.look = TapStyle::Look::Bright});
  onTap(*_ammo, [this] { onClickAddAmmo(); }, {.limit = 20, .look = TapStyle::Look::Bright});
  _carrier->setName("carrier");
  _ammo->setName("ammo")->setVisible(hasAmmunition(languageCode()) &&
                                     !editor.mode().hidden.ammunition);

  add(initUnits());
  add(row({.gap = 8}, {grow(look::sectionHead(getLang("army_officers"))), _fillOfficers}));
  add(initOfficers());
  add(_carrier);
  add(_ammo);
}

NodeRef OwnTroop::initUnits() {
  const auto carried = [this](int loc) -> NodeRef {
    const auto& slot = _editor.troop().getWeaponInfoByLoc(loc);
    return slot.num > 0 ? figureOf(slot.weaponId, 104) : nullptr;
  };
  return arrange(_slots, "slot", 3,
                 {[this](int loc) { onClickGoutWeapon(loc); }, carried, &TroopManager::switchLoc});
}

NodeRef OwnTroop::initOfficers() {
  const auto carried = [this](int loc) {
    return officerAt(loc) ? officerIcon(officerAt(loc)) : nullptr;
  };
  return arrange(
      _officers, "officer", troopPlaces,
      {[this](int loc) { onClickOfficer(loc); }, carried, &TroopManager::switchJiangLing});
}

// Builds rows of tappable Spots with a DragLayer stacked on them. The array passed as places has
// to outlive this call, since the drag handlers go on reading it through locOf.
NodeRef OwnTroop::arrange(Places& places, const std::string& name, int across, Handling handling) {
  constexpr int faint = 90;
  // Turns a cell back into its place number: array position 2 gives 1 + 2 = 3. A node that is not
  // in places would give troopPlaces + 1, which is no valid place.
  const auto locOf = [&places](const Node& cell) {
    return 1 + int(std::ranges::find(places, &cell, &Ref<Spot>::get) - places.begin());
  };
  auto drag = make<DragLayer>(
      [=, this](Node& cell) {
        if (_editor.isLocked()) return NodeRef();
        auto carried = handling.carried(locOf(cell));
        if (carried) cell.setOpacity(faint);
        return carried;
      },
      [=, this](Node& cell, Node* onto) {
        // Undoes the fading from the pick-up. It comes before the check of onto, or a cell dropped
        // beside the places would stay faint.
        cell.setOpacity(255);
        if (!onto) return;
        _editor.swapPlaces(handling.swap, locOf(cell), locOf(*onto));
        the<AudioManager>().playAudio(placingSound);
      });

  auto lines = column({.gap = look::measure::gap, .across = Align::Fill}, {});
  for (int loc = 1; loc <= troopPlaces; ++loc) {
    // With three across, loc 1 and loc 4 leave remainder 0 and begin a row; the cells after them
    // join the row added last.
    if ((loc - 1) % across == 0) lines->add(row({.along = Align::Fill}, {}));
    const auto cell = places[loc - 1] = make<Spot>();
    cell->setName(name + std::to_string(loc));
    onTap(*cell, [loc, &cell = *cell, tapped = handling.tapped] {
      cell.run(sequence({scaleTo(0.1, 1.1f), scaleTo(0.1, 1)}), "pulse");
      tapped(loc);
    });
    lines->children().back()->add(cell);
    drag->addItem(cell);
  }
  return stack({.across = Align::Fill}, {lines, grow(drag)});
}

std::optional<OfficerView> OwnTroop::officerAt(int loc) const {
  return _editor.troop().roster().officer(_editor.troop().getJiangLingByLoc(loc));
}

// Hands each Spot the numbers that its content depends on; the Spot rebuilds when they differ from
// the last ones. Anything variable that a content lambda reads has to show in these numbers, or
// the old picture stays. Moving the selection from place 2 to 5 changes the numbers of those two
// units and no others. The lambdas may capture locals by reference, because show() calls them
// before it returns.
void OwnTroop::refresh() {
  const auto& troop = _editor.troop();
  const bool isLocked = _editor.isLocked();
  const auto empty = isLocked ? EmptyPlace::Plain : EmptyPlace::Inviting;
  _fillOfficers->setVisible(!isLocked);
  for (int loc = 1; loc <= troopPlaces; ++loc) {
    const auto& slot = troop.getWeaponInfoByLoc(loc);
    _slots[loc - 1]->show(
        {slot.weaponId, slot.num, troop.getDaiBing(),
         the<ArmoryManager>().getWeaponPower(slot.weaponId), loc == _selectedLoc, isLocked},
        [&] {
          auto cell = kite::slotCell(loc, slot, troop.getDaiBing(), empty);
          return loc == _selectedLoc ? withFocus(cell) : cell;
        });
    const auto officer = officerAt(loc);
    const auto info = officer ? officer->info : GeneralInfo{};
    const bool isAway = troop.isAway(info.id);
    _officers[loc - 1]->show({info.id, info.lv, info.qual, isLocked, isAway}, [&]() -> NodeRef {
      auto icon = officerIcon(officer, empty);
      if (!isAway) return icon;
      setGray(*icon, true);
      return stack({icon, make<Label>(getLang("ship_97"), look::outlinedText(18))});
    });
  }

  const auto index = troop.getShipIndex();
  const auto carrier = troop.roster().carrier(index);
  _carrier->show({index, carrier ? getShipPower(*carrier) : 0, isLocked}, [&] {
    auto button = sideButton(index ? "army_change" : "army_choose", [this] { openShipModule(); });
    return carrierStrip(carrier, isLocked ? nullptr : button);
  });
  const auto piece = _editor.ammo();
  _ammo->show({piece.index, piece.value1, isLocked}, [&] {
    auto button =
        sideButton(piece.id ? "army_take_off" : "army_choose", [this] { onClickAddAmmo(); });
    return ammoBox(piece, isLocked ? nullptr : button);
  });
}

// Starts 300 ms of protection from now: set at 10000, it still holds at 10299 and has ended at
// 10300, since isShielded() compares with <.
void OwnTroop::shield() {
  constexpr std::int64_t doubleTap = 300;  // milliseconds
  _shieldEnds = getTimer() + doubleTap;
}

bool OwnTroop::isShielded() const { return getTimer() < _shieldEnds; }

// The officers are looked at after the edit, so the tip comes when filling has left the troop
// without one.
void OwnTroop::fillOfficers() {
  _editor.edit(&TroopManager::maxJiangling);
  if (_editor.troop().getTroopInfo().generalUnitList.empty())
    showTip(whyNoOfficers(_editor.troop()));
}

// The selection moves first, even if the shield then stops the removal. An empty place does not
// ask for the shield, since opening a picker takes nothing out.
void OwnTroop::onClickGoutWeapon(int loc) {
  if (_editor.isLocked()) return;
  _selectedLoc = loc;
  refresh();
  if (_editor.troop().getWeaponInfoByLoc(loc).num == 0) {
    _editor.mode().onStep(EditorStep::EmptySlotTapped);
    return _editor.openSide(unitPicker(_editor, loc));
  }
  if (!isShielded()) _editor.edit([=](auto& model) { model.returnToTroop(loc); });
}

void OwnTroop::onClickOfficer(int loc) {
  if (!officerAt(loc)) return _editor.openSide(officerPicker(_editor, loc));
  if (!isShielded()) _editor.onSelectCommandar(0, loc);
}

// The button inside the strip is gone while the editor is locked, but the Spot around it still
// takes taps, hence the check. A mode with its own chooseCarrier replaces the dialog. The roster
// is lent by pointer, so it has to outlive the dialog, which reads it again on refresh.
void OwnTroop::openShipModule() {
  if (_editor.isLocked()) return;
  if (const auto choose = _editor.mode().chooseCarrier) return choose(_editor);
  open(ShipFightMod{.shipIndex = _editor.troop().getShipIndex(),
                    .editor = _editor.number(),
                    .atkType = std::int32_t(_editor.mode().carrier),
                    .taken = _editor.troop().getCommitted().ships,
                    .roster = &_editor.troop().roster()});
}

void OwnTroop::onClickAddAmmo() {
  if (_editor.ammo().id == 0) return _editor.openSide(ammoPicker(_editor));
  if (isShielded()) return;
  if (_editor.isLocked()) return;
  _editor.setAmmo(0);
  showTip("ammunition_16");
}

}  // namespace kite
