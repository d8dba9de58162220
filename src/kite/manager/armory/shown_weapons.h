#pragma once
#include <optional>
#include <set>

#include "kite/game/base_manager.h"

namespace kite {

// The units that the player shows as models in the base. The device remembers it for each role.
class ShownWeapons final : public BaseManager {
 public:
  using Ids = std::set<std::int32_t>;
  static constexpr std::size_t most = 16;
  Ids getShowWeaponList() const;
  bool isWeaponShowInScene(std::int32_t id) const { return getShowWeaponList().contains(id); }
  std::vector<std::int32_t> getShowWeaponListByOrder() const;
  std::optional<std::int32_t> getShowWeaponIndex(std::int32_t id) const;  // from 501, in that order

  // The working copy of the screen in which they are chosen. Without one nothing happens.
  void setTempShowWeaponList(Ids ids) { _session->working = std::move(ids); }
  void setTempShowWeaponListById(std::int32_t id, bool isShown);
  bool isTempWeaponShow(std::int32_t id) const;
  std::size_t countTempShowWeaponList() const;
  void saveTempShowWeaponList();

  enum class Mode : std::uint8_t { View = 1, Choose };
  Mode getMyArmyMode() const { return _session->mode; }
  void setMyArmyMode(Mode mode) { _session->mode = mode; }

 private:
  struct Session {
    std::optional<Ids> working;
    Mode mode = Mode::View;
  };
  PerLogin<Session> _session{this};
};

}  // namespace kite
