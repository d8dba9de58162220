#include "kite/message/campaign/fight.h"
#include "kite/message/service/cheat.h"
#include "server/armory/armory.h"
#include "server/campaign/fight.h"
#include "server/phone.h"
#include "server/stand_ins.h"
#include "server/troop/formations.h"

namespace server {
namespace {

TEST(LineUps, AreKeptOnlyWithWhatThePlayerOwns) {
  LocalServer server;
  Phone anna(server, "anna");
  constexpr auto tank = Armory::firstTank;  // 20 of them
  const WeaponFormation good{.id = 2, .unitList = {{1, tank, 15}, {6, tank, 5}}, .shipIndex = 1};
  const struct {
    WeaponFormation lineUp;
    std::int32_t refusal;
  } cases[] = {
      {{.id = 2}, 0},
      {good, 0},
      {{.id = 2, .unitList = {{1, tank, 15}, {2, tank, 6}}}, Code::TooFewUnits},
      {{.id = 2, .unitList = {{1, tank, 1}, {1, tank, 1}}}, Code::Impossible},
      {{.id = 2, .unitList = {{1, tank, -1}}}, Code::Impossible},
      {{.id = 2, .shipIndex = 9}, Code::Impossible},
      {{.id = 2, .generalUnitList = {{1, 101}}}, Code::Impossible},
      {{.id = 2, .ammoInfo = {1, 1}}, Code::Impossible},
  };
  for (const auto& [lineUp, refusal] : cases) {
    SCOPED_TRACE(describe(lineUp));
    EXPECT_EQ(anna.ask(FormatWeaponReq{lineUp}).refusal(), refusal);
    const SetDefWeaponReq defence{0, lineUp.unitList, lineUp.generalUnitList, lineUp.shipIndex,
                                  lineUp.ammoInfo};
    EXPECT_EQ(anna.ask(defence).refusal(), refusal);
  }
  EXPECT_EQ(anna.ask(FormatWeaponReq{{.id = 6}}).refusal(), Code::Impossible) << "of five troops";
  EXPECT_EQ(describe(anna.ask(WeaponFormationReq{}).get<WeaponFormationRsp>().formationList),
            describe(std::vector{good}));
  EXPECT_EQ(describe(anna.ask(WeaponDefInfoReq{}).get<WeaponDefInfoRsp>().unitList),
            describe(good.unitList));
}

TEST(LineUps, TheStrongestIsOneThatCanBeKeptAndHasItsPower) {
  LocalServer server;
  Phone anna(server, "anna");
  anna.ask(CheatReq{"addItem 11010002 650"});
  const auto best = anna.ask(MaxPowerTroopReq{}).get<MaxPowerTroopRsp>();
  ASSERT_EQ(best.unitList.size(), 6);
  EXPECT_EQ(describe(best.unitList.back()), describe(WeaponUnit{6, 11010002, 100}));
  EXPECT_EQ(best.shipIndex, 1);
  EXPECT_GT(best.power, 600 * 100);
  EXPECT_EQ(
      anna.ask(SetDefWeaponReq{0, best.unitList, best.generalUnitList, best.shipIndex}).refusal(),
      0);
}

TEST(LineUps, GrowWithTheArmyUnlessTheyWerePlacedByHand) {
  LocalServer server;
  Phone anna(server, "anna");
  const auto best = anna.ask(MaxPowerTroopReq{}).get<MaxPowerTroopRsp>();
  for (const auto& [map, growth] : {std::pair{0, GrowsWithArmy}, {1, PlacedByHand}})
    anna.ask(SetDefWeaponReq{map, best.unitList, best.generalUnitList, best.shipIndex, {}, growth});
  const auto defence = [&](std::int32_t map) {
    return anna.ask(WeaponDefInfoReq{map}).get<WeaponDefInfoRsp>();
  };
  EXPECT_EQ(defence(1).growth, PlacedByHand);
  server.change(anna.id, [](Player& p) { p.get<Armory>().stock[11010003] = 500; });
  EXPECT_EQ(defence(0).unitList.at(0).id, 11010003);
  EXPECT_EQ(defence(0).growth, GrowsWithArmy);
  EXPECT_EQ(describe(defence(1).unitList), describe(best.unitList));
  EXPECT_EQ(defence(1).growth, Outgrown);
  const auto again = anna.ask(SetDefWeaponReq{1, best.unitList, best.generalUnitList});
  EXPECT_EQ(again.get<SetDefWeaponRsp>().growth, Outgrown);
}

// Rankings, opponents and limits go by the total.
TEST(Power, OfAPlayerIsNeverBelowThatOfHisBestTroop) {
  LocalServer server;
  const Phone anna(server, "anna");
  server->change(populate);
  const auto check = [&](const std::string& when) {
    for (const auto& [id, role] : server.world().roles)
      for (const auto muster : {Muster::AtHome, Muster::Well})
        EXPECT_GE(role.get<Role>().zhanDouLi, powerOf(ownArmy(role, strongestLineUp(role, muster))))
            << id << " at level " << role.get<Role>().dengJi << when;
  };
  check(" at first");
  for (const RoleId id : standIns(server.world(), 0))
    server.change(id, [](Player& p) {
      auto& armory = p.get<Armory>();
      for (auto& [unit, amount] : armory.stock) {
        armory.away[unit] = amount / 2;
        amount -= amount / 2;
      }
    });
  check(" with units away");

  const auto total = [&] { return roleAt(server.world(), anna.id).zhanDouLi; };
  const auto before = total();
  server.change(anna.id, [](Player& p) { p.get<Armory>().stock[Armory::firstTank] += 1000; });
  EXPECT_GT(total(), before + 600 * config<WuQiCfg>().find(Armory::firstTank)->zhanli)
      << "units count beside the troop too";
}

std::int64_t newInThisVersion = 0;
const Feature newVersion([] { addsPower([](const State&) { return newInThisVersion; }); });

TEST(Power, IsCountedAnewForEverybodyWhenTheServerStarts) {
  LocalServer server;
  const Phone anna(server, "anna");
  const auto total = [&] { return roleAt(server.world(), anna.id).zhanDouLi; };
  const auto before = total();
  newInThisVersion = 500;
  server.restart();
  EXPECT_EQ(total(), before + std::exchange(newInThisVersion, 0));
}

}  // namespace
}  // namespace server
