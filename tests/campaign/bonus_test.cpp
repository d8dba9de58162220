/*
 * Checks that client and server arrive at the same unit bonuses. A request known only to these
 * tests endows the player with something for each source of bonuses and keeps a copy of the
 * server's state. The client then logs in and adds up its own view, while the test runs the
 * server's sources over the copy, and the two sums must agree for each unit. Further tests cover a
 * change during play and the routing of talents by kind of unit.
 */
#include <set>

#include "kite/data/resources.h"
#include "kite/kit/unit_properties.h"
#include "kite/manager/armory/armory_manager.h"
#include "kite/rule/armory/army_tech.h"
#include "kite/rule/armory/unit_bonus.h"
#include "kite/rule/campaign/fight.h"
#include "kite/rule/commander/commander.h"
#include "kite/rule/commander/talent.h"
#include "kite/rule/officer/officer.h"
#include "road.h"
#include "samples.h"
#include "server/armory/energy_cards.h"
#include "server/armory/unit_bonus.h"
#include "server/build/refit.h"
#include "server/build/research.h"
#include "server/commander/commander.h"
#include "server/commander/honors.h"
#include "server/corps/corps.h"
#include "server/equip/equipment.h"
#include "server/officer/adjutants.h"
#include "server/officer/officers.h"
#include "server/ship/device.h"

namespace server {
namespace {

// Carries the state out of the request handler into the test body, so it holds nothing useful
// before an EndowReq has been answered.
State endowed;  // as the server has left the player

struct EndowReq {};
// A new source of bonuses needs an entry here as well, or the count of felt sources in the first
// test falls short.
const Feature endow([] {
  answer<EndowReq>([](Player& p, auto&) {
    p.role.junXian = 4, p.role.shiQi = 5000, p.role.fanRongLv = 3;
    auto& commander = p.get<Commander>();
    const auto counter = skillThatOpens(Opens::Counter, TankKind);
    commander.skills[counter] = {.id = counter, .lv = 2, .p1 = 1, .p2 = 1, .p3 = 1, .p4 = 1};
    commander.talents = {{TankTalent, 3}, {MissileTalent, 2}, {62000001, 1}};
    commander.auras = {11, 21};
    commander.modifications = {{tank, 2}};
    addBuff(p, 20101);
    p.get<Devices>().owned[101] = {101, 12, 0, 2, 3, {{1011, 4}}};
    p.get<Uniforms>().inUse = 2;
    p.get<Research>().levels = {{63000006, 3}, {63000030, 2}};
    p.get<RemodelSkills>().levels = {{64000011, 2}};
    p.get<Bag>().equip[101] = {101, 70511013, 1, 0, 7, 1, {400, 0, 3, 0}};
    p.get<EnergyCards>().cards[1] = {1, 70531013, 1, 0, 5, 1, {}, {}, tank, 1};
    p.get<EnergyCards>().cards[2] = {2, 70531025, 1, 0, 5, 1, {}, {}, tank, 3};
    p.get<ArmyTechState>() = {{{1101, 5}}, {{111, 1101}}};
    p.get<Equipment>().places[1] = {.pos = 1, .itemId = 25000001, .count = 1};
    p.get<Equipment>().collections[1] = {1, {}, {{2, 1}}};
    // Takes in every officer of the table and teaches each of his skills, so officers whose
    // bonuses touch only some units are covered too.
    for (const auto& row : config<JunguanCfg>()) {
      auto& info = p.get<Officers>().serving[row.id] = newOfficer(row.id)->info;
      for (const auto& skill : skillsOf(*officerView(info))) learn(info, skill.pos, 1);
    }
    // Has to follow the loop, which assigns a whole new record to each officer and would wipe the
    // adjutants.
    p.get<Officers>().serving[117].adjutantList = {giveAdjutants(p, 70600313, 1)};
    auto& corps = foundCorps(p, "Testers");
    corps.techs = {{TechHit, {TechHit, 2}}, {TechCritical, {TechCritical, 1}}};
    refreshMembers(p.world, corps);
    runCommand(p, "takeCity 310102");
    // Must stay last: it copies the state, and anything given afterwards would reach the client
    // but not the server's side of the comparison.
    endowed = p.world.roles.at(p.id);
  });
});

struct Bonuses : testing::Test, Road {};

TEST_F(Bonuses, ThatTheClientShowsAreThoseThatTheServerFightsWith) {
  // Sent before the client logs in, so that the client learns all of it from the login. The next
  // test covers the other way, with the change arriving during play.
  Phone(server, "anna").ask(EndowReq{});
  the<LoginManager>().login("anna");
  ASSERT_TRUE(until([&] { return inGame(); }));
  play(1);

  // Drops entries of zero, since one side may list a property without effect that the other leaves
  // out.
  const auto gains = [](const PropertySum& sum) {
    auto all = sum.byName();
    std::erase_if(all, [](auto& one) { return one.second == 0; });
    return all;
  };
  std::set<const BonusSource*> felt;
  for (const auto& unit : config<WuQiCfg>()) {
    const WeaponFormation alone{.unitList = {{1, unit.id, 1}}, .shipIndex = 1};
    PropertySum sum(unit);
    for (const auto& source : bonusSources()) {
      // A source counts as felt if it changes the sum for at least one unit. Sources are told
      // apart by address, which relies on bonusSources() giving the same container on each call.
      const auto before = gains(sum);
      source(endowed, alone, sum);
      if (gains(sum) != before) felt.insert(&source);
    }
    EXPECT_EQ(gains(the<UnitProperties>().bonuses(unit)), gains(sum)) << unit.id;
  }
  EXPECT_EQ(felt.size(), bonusSources().size()) << "the player needs something of every source";
}

TEST_F(Bonuses, RaiseThePowerOfEachUnitWhileThePlayerLooksOn) {
  the<LoginManager>().login("anna");
  ASSERT_TRUE(until([&] { return inGame(); }));
  // The power from the table, before any bonus. The client must show just this first, so that the
  // later rise can only come from the request.
  const auto bare = config<WuQiCfg>().find(tank)->zhanli;
  EXPECT_EQ(the<ArmoryManager>().getWeaponPower(tank), bare);
  request(EndowReq{});
  play(1);
  EXPECT_GT(the<ArmoryManager>().getWeaponPower(tank), bare);
}

TEST(BonusRouting, FollowsTheKindOfATalentAndCountsPiercing) {
  const auto& tank = *config<WuQiCfg>().find(11010001);
  const auto& rifles = *config<WuQiCfg>().find(11020001);
  // Replaces the talent table by a single entry that speaks of tanks only. The tank's strength
  // must then rise by 5.5 percent, and the rifles, given the same talent, must stay at their plain
  // zhanli.
  replaceConfig("TianFuShuXingCfg", "{[1] = {tankeTF = {{136, 100}, {71, 10}}}}");
  for (const auto& [unit, rate] : {std::pair{&tank, 1.055}, {&rifles, 1.0}}) {
    PropertySum sum(*unit);
    addTalents(sum, {{TankTalent, 1}});
    EXPECT_NEAR(squadOf({}, *unit, sum).strength, double(unit->zhanli) * rate, 1e-6);
  }
  // Loads the real tables again for the tests that follow. The checks above don't leave the test
  // when they fail, so this line is reached all the same.
  useResources("res");
}

}  // namespace
}  // namespace server
