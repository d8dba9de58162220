#pragma once
#include <gtest/gtest.h>

#include "client.h"
#include "kite/manager/role/role_manager.h"
#include "kite/manager/troop/troop_manager.h"
#include "kite/message/armory/ammo.h"
#include "kite/message/armory/armory.h"
#include "kite/message/officer/officer.h"
#include "kite/rule/officer/officer.h"
#include "kite/rule/ship/ship.h"

namespace kite {

// With the power and the load of one: 56 and 40, 42 and 25, 50 and 30, 100 and 72.
constexpr std::int32_t tank = 11010001, rifles = 11020001, helicopter = 11030001,
                       heavyTank = 11010002;
// Lindt makes room for 20 more in each place, Reyes for 25. Okafor looks after the base.
constexpr std::int32_t lindt = 101, okafor = 102, reyes = 103, marchetti = 104;

// The places in their order: "T100 - R20 - - -".
inline std::string placesOf(const WeaponFormation& troop) {
  const std::map<std::int32_t, std::string> letters{
      {tank, "T"}, {rifles, "R"}, {helicopter, "H"}, {heavyTank, "B"}};
  std::string text;
  for (int loc = 1; loc <= troopPlaces; ++loc) {
    const auto unit = std::ranges::find(troop.unitList, loc, &WeaponUnit::index);
    text +=
        (loc > 1 ? " " : "") +
        (unit == troop.unitList.end() ? "-" : letters.at(unit->id) + std::to_string(unit->amount));
  }
  return text;
}
inline std::string placesOf(const TroopManager& troop) { return placesOf(troop.getTroopInfo()); }

// A player who leads 100 units in each place.
struct Barracks : testing::Test, Client {
  static constexpr std::int64_t me = 0;  // one with an id would miss the server's answers
  const std::int32_t shells = (*config<DanYaoCfg>().begin()).id;  // a new piece lasts 6 fights

  Barracks() {
    set("dengJi", 20);
    set("daiBing", 100);
    set("nengLiang", 5);
    set("zhanDouLi", 9000);
  }
  void set(std::string_view attribute, std::int64_t value) {
    for (const auto& row : config<ShuXingBiaoCfg>())
      if (row.attrName == attribute) return the<RoleManager>().updateProperty(row.id, value);
    ADD_FAILURE() << attribute;
  }
  void own(std::vector<WeaponRecord> units) { receive(WeaponInfoRsp{std::move(units)}); }
  void employ(std::vector<GeneralInfo> officers) { receive(GeneralInfoRsp{std::move(officers)}); }
  // Carriers 1 and 2. The second is the stronger one.
  void launch() {
    auto first = newShip(*config<HangMuCfg>().begin()), second = first;
    first.index = 1;
    second.index = 2;
    second.level = 10;
    receive(ShipDataNotify{{first, second}});
  }
};

}  // namespace kite
