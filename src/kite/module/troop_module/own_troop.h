#pragma once
#include "kite/manager/troop/troop_manager.h"
#include "kite/module/troop_module/spot.h"

namespace kite {

class ArmySettingPage;

// The own troop in the editor: units, officers, carrier and ammunition. A tap takes out what is
// there or opens the picker for what is not; dragging swaps two places.
class OwnTroop final : public engine::Box {
 public:
  explicit OwnTroop(ArmySettingPage& editor);
  void refresh();
  engine::Node& slotCell(int loc) const { return *_slots.at(loc - 1); }
  engine::Node& fillOfficersButton() const { return *_fillOfficers; }
  // A picker has just closed: the second tap of a double tap on it must not take anything out.
  void shield();

 private:
  // Six places, and what a tap and a drag do with them.
  using Places = std::array<engine::Ref<Spot>, troopPlaces>;
  struct Handling {
    std::function<void(int loc)> tapped;
    std::function<engine::NodeRef(int loc)> carried;  // nothing of an empty place
    void (TroopManager::*swap)(int, int);
  };
  engine::NodeRef arrange(Places& places, const std::string& name, int across, Handling handling);
  engine::NodeRef initUnits();
  engine::NodeRef initOfficers();
  std::optional<OfficerView> officerAt(int loc) const;

  bool isShielded() const;
  void fillOfficers();
  void onClickGoutWeapon(int loc);
  void onClickOfficer(int loc);
  void openShipModule();
  void onClickAddAmmo();

  ArmySettingPage& _editor;
  Places _slots, _officers;
  engine::NodeRef _fillOfficers;
  int _selectedLoc = 0;          // the unit place that was tapped last
  std::int64_t _shieldEnds = 0;  // getTimer
  const engine::Ref<Spot> _carrier = engine::make<Spot>(), _ammo = engine::make<Spot>();
};

}  // namespace kite
