/*
 * Sends requests from one player's phone to a local server and checks the answers together with
 * the state they leave behind. The drills feature adds requests that exist only here: they equip
 * the player or call fight and swept against an enemy of chosen size, so the tests need no chapter
 * progress. Every test starts from the same outfit, but what it asks afterwards adds up on the
 * server, so losses, morale and ammunition carry over from one step to the next.
 */
#include "server/campaign/fight.h"

#include "kite/core/random.h"
#include "kite/data/layout.h"
#include "kite/message/armory/armory.h"
#include "kite/message/service/cheat.h"
#include "kite/rule/commander/commander.h"
#include "samples.h"
#include "server/answer.h"
#include "server/armory/armory.h"
#include "server/commander/commander.h"
#include "server/officer/officers.h"
#include "server/phone.h"

namespace server {
namespace {

// The outfit makes the first two available and sends the third away. Id 104 is left out on
// purpose, so that a test can name an officer whom the player does not have.
constexpr std::int32_t combatOfficer = 101, logisticsOfficer = 102, absentOfficer = 103;
constexpr std::int32_t shells = 26000101, warheads = 26000401;

struct OutfitReq {
  // The default morale is the full value, so a victory cannot raise it further.
  std::int64_t gold = 5000, morale = 10000;
};
struct BoostReq {};
struct LearnReq {
  ChipSkill skill;
};
// A kind of fight of the test's own, against one squad.
struct DrillReq {
  FightReq fight;
  // The enemy stands in place 1 alone, and its amount decides the fight: 1 is a sure victory for
  // the tests' troops and 2000 a sure defeat.
  std::int64_t amount = 60;
  std::int32_t unit = tank;
};
struct DrillSweepReq {
  FightSweepReq sweep;
};

// Constructed at namespace scope, before the tests run, so the handlers are there when a fixture
// builds its server.
const Feature drills([] {
  answer<OutfitReq>([](Player& p, auto& m) {
    p.role.jinBi = m.gold, p.role.shiQi = m.morale;
    // Exactly the 100 and 50 tanks that the tests field, so one tank more must be refused and a
    // lost battle empties the stock.
    p.get<Armory>().stock[tank] = 150;
    p.get<Officers>().serving = {{combatOfficer, {.id = combatOfficer}},
                                 {logisticsOfficer, {.id = logisticsOfficer}},
                                 {absentOfficer, {.id = absentOfficer, .status = 1}}};
    // Each piece serves twice. Piece 1 holds shells and piece 2 warheads, so a request for shells
    // with piece 2 does not match.
    p.get<Ammunition>().pieces = {{1, {1, shells, 2}}, {2, {2, warheads, 2}}};
  });
  answer<BoostReq>([](Player& p, auto&) { addBuff(p, 20101); });
  answer<LearnReq>([](Player& p, auto& m) { p.get<Commander>().skills[m.skill.id] = m.skill; });
  // The rate is in ten-thousandths: at full morale 8000 turns 120 of 150 fallen into injured and
  // loses 30 for good.
  answer<DrillReq>(
      [](Player& p, auto& m) { return fight(p, m.fight, {"", {{1, m.unit, m.amount}}}, 8000); });
  answer<DrillSweepReq>([](Player& p, auto& m) {
    return swept(p, m.sweep, fight(p, m.sweep.fight, {"", {{1, tank, 120}}}, 10000));
  });
});

struct Fights : testing::Test {
  Fights() { anna.ask(OutfitReq{}); }
  // Joins the units and the ammunition into one string, so a single comparison notices a change in
  // either.
  std::string belongings() {
    return frame(anna.ask(WeaponInfoReq{}).get<WeaponInfoRsp>()) +
           frame(anna.ask(AmmoInfoReq{}).get<AmmoInfoRsp>());
  }
  std::int64_t power(const TroopPowerReq& request) {
    return anna.ask(request).get<TroopPowerRsp>().power;
  }

  LocalServer server;
  // Uses the server and therefore has to be declared after it, which also means that it is
  // destroyed first.
  Phone anna{server, "anna"};
  const std::vector<FightUnit> tanks{{1, tank, 100}, {2, tank, 50}};
};

TEST_F(Fights, RefuseATroopThatThePlayerCannotFieldAndChangeNothing) {
  // Each request breaks a single rule, so its code shows which check refused it. In the second,
  // 100 and 51 tanks each stay out of the capacity check's way or come after the stock check, and
  // only 151 of 150 owned is reported.
  const struct {
    const char* what;
    FightReq request;
    std::int32_t code = Code::Impossible;
  } cases[] = {
      {"no units", {}, Code::NoTroop},
      {"more than owned", {.fightUnit = {{1, tank, 100}, {2, tank, 51}}}, Code::TooFewUnits},
      {"over capacity", {.fightUnit = {{1, tank, 101}}}, Code::OverCapacity},
      {"a place twice", {.fightUnit = {{1, tank, 5}, {1, tank, 5}}}},
      {"no such place", {.fightUnit = {{7, tank, 5}}}},
      {"less than none", {.fightUnit = {{1, tank, -5}}}},
      {"no such unit", {.fightUnit = {{1, 99, 5}}}},
      {"an officer twice",
       {.fightUnit = tanks, .generalUnitList = {{1, combatOfficer}, {2, combatOfficer}}}},
      {"a stranger", {.fightUnit = tanks, .generalUnitList = {{1, 104}}}},
      {"no fighter", {.fightUnit = tanks, .generalUnitList = {{1, logisticsOfficer}}}},
      {"an officer away", {.fightUnit = tanks, .generalUnitList = {{1, absentOfficer}}}},
      {"no such carrier", {.shipIndex = 2, .fightUnit = tanks}},
      {"another piece", {.fightUnit = tanks, .ammoInfo = {shells, 2}}},
  };
  const auto before = belongings();
  for (const auto& [what, request, code] : cases) {
    EXPECT_EQ(anna.ask(DrillReq{request}).refusal(), code) << what;
    EXPECT_EQ(belongings(), before) << what;
  }
  // One place takes 100 tanks at most, as the 101 above show, but a combat officer raises the
  // limit even from place 6. Acceptance also proves that the refusals left the troop usable.
  const FightReq led{.fightUnit = {{1, tank, 120}}, .generalUnitList = {{6, combatOfficer}}};
  EXPECT_EQ(anna.ask(DrillReq{led}).refusal(), 0);
}

// All 150 tanks fall, of which 30 are gone and 120 injured. The stock drops to 0, and the 5000
// gold of the outfit are enough to bring all 120 back.
TEST_F(Fights, BookTheFallenAsInjuredAtTheRateAndANewPlayerCanRepairThem) {
  const auto heard = anna.ask(DrillReq{{.fightUnit = tanks}, 2000});
  const auto result = heard.get<FightResV2>();
  EXPECT_EQ(result.result, 0);
  ASSERT_EQ(result.lossList.size(), 1);
  EXPECT_EQ(result.lossList[0].lost, 30);
  EXPECT_EQ(result.lossList[0].injured, 120);
  EXPECT_EQ(heard.get<WeaponInfoNotify>().weaponList.at(0).amount, 0);
  EXPECT_EQ(heard.get<WeaponInjuredNotify>().injuredList.at(0).amount, 120);
  EXPECT_EQ(anna.ask(FixInjuredReq{0, 2}).get<WeaponInfoNotify>().weaponList.at(0).amount, 120);
}

TEST_F(Fights, RepairAsManyUnitsAsTheGemsSufficeFor) {
  anna.ask(DrillReq{{.fightUnit = tanks}, 2000});
  const auto gems = [&](std::int64_t count) {
    server.change(anna.id, [&](Player& p) { p.role.baoShi = count; });
  };
  gems(0);
  EXPECT_NE(anna.ask(FixInjuredReq{0, 1}).refusal(), 0);
  const auto price = config<WuQiCfg>().find(tank)->baoshi;
  // Gems for fifty and a half repairs mend 50 of the 120 injured. That leaves 70, and the half
  // price stays with the player.
  gems(50 * price + price / 2);
  const auto heard = anna.ask(FixInjuredReq{0, 1});
  EXPECT_EQ(heard.get<WeaponInjuredNotify>().injuredList.at(0).amount, 70);
  EXPECT_EQ(roleAt(server.world(), anna.id).baoShi, price / 2);
}

TEST_F(Fights, RepairForFreeThreeTimes) {
  // The times left are read before each repair. When they reach 0 the request must bring no repair
  // answer, which the comparison with left > 0 expresses. New tanks and a new defeat in each round
  // make sure that there is something to repair.
  for (const std::int32_t left : {3, 2, 1, 0}) {
    anna.ask(CheatReq{"addItem 11010001 150"});
    anna.ask(DrillReq{{.fightUnit = tanks}, 2000});
    EXPECT_EQ(anna.ask(InjuredWeaponFreeFixReq{}).get<InjuredWeaponFreeFixRsp>().freeFixWeaponTimes,
              left);
    EXPECT_EQ(anna.ask(GetInjuredPaybackReq{}).all<FixInjuredRsp>().size(), left > 0);
  }
}

TEST_F(Fights, LoseMoreUnitsForGoodAtBadMorale) {
  // With the same 150 fallen, full morale costs 30 tanks for good and a morale of 2000 costs 45.
  anna.ask(OutfitReq{.morale = 2000});
  const auto result = anna.ask(DrillReq{{.fightUnit = tanks}, 2000}).get<FightResV2>();
  EXPECT_EQ(result.lossList.at(0).lost, 45);
}

TEST_F(Fights, ChangeTheMoraleUntilTheNextDay) {
  constexpr std::int32_t morale = 139;  // in ShuXingBiaoCfg
  // Returns the morale named in the answer, or nothing when the answer does not mention it because
  // it did not change.
  const auto after = [&](std::int64_t enemies) {
    anna.ask(CheatReq{"addItem 11010001 150"});
    return anna.ask(DrillReq{{.fightUnit = tanks}, enemies}).attribute(morale);
  };
  EXPECT_EQ(after(1), std::nullopt) << "it is full";
  // A defeat costs 1000 and a victory brings 200, so the value goes from 10000 to 9000, 8000 and
  // 8200. A day later it is full again.
  EXPECT_EQ(after(2000), 9000);
  EXPECT_EQ(after(2000), 8000);
  EXPECT_EQ(after(1), 8200);
  server.pass(86400);
  EXPECT_EQ(anna.ask(MarkReq{}).attribute(morale), 10000);
}

TEST_F(Fights, HitHarderWithACompleteCounterSkillOnlyWhomTheyRestrain) {
  const auto firstSalvo = [&](std::int32_t chip, std::int32_t enemy) {
    // Replaces the tanks lost in the previous drill, so that both sides of a ratio start from the
    // same stock.
    anna.ask(OutfitReq{});
    anna.ask(LearnReq{
        {.id = skillThatOpens(Opens::Counter, TankKind), .p1 = 1, .p2 = 1, .p3 = 1, .p4 = chip}});
    // The same seed before both fights makes them draw the same numbers, so the ratio shows the
    // skill and not chance.
    seedRandom(1);
    const auto record =
        anna.ask(DrillReq{{.fightUnit = {{1, tank, 100}}}, 100, enemy}).get<FightResV2>().record;
    const auto own = std::ranges::find(record.salvoList, 0, &FightSalvo::side);
    // Dividing by the power removes what the chip adds to the troop in general. What remains is
    // the restraint, which grows from 1.5 to 1.75 against infantry and stays the same against
    // missiles.
    return double(own->hitList.at(0).damage) / double(record.attacker.power);
  };
  EXPECT_NEAR(firstSalvo(1, rifles) / firstSalvo(0, rifles), 1.75 / 1.5, 0.02);
  EXPECT_NEAR(firstSalvo(1, missiles) / firstSalvo(0, missiles), 1, 0.02);
}

// Warheads do nothing for a troop of tanks, so they add no power and are not used up. The shells
// serve twice: the first fight leaves 1, the second reports 0 and the third is refused.
TEST_F(Fights, WearOnlyAmmunitionThatServed) {
  const auto with = [&](KeyInt64 piece) {
    return anna.ask(DrillReq{{.fightUnit = {{1, tank, 100}}, .ammoInfo = piece}, 1});
  };
  const auto told = [&](KeyInt64 piece) {
    return power({.roleId = anna.id, .unitList = {{1, tank, 100}}, .ammoInfo = piece});
  };
  const auto idlePower = told({warheads, 2}), power = told({shells, 1});
  const auto idle = with({warheads, 2}), first = with({shells, 1});
  EXPECT_TRUE(idle.all<AmmoInfoNotify>().empty());
  EXPECT_GT(power, idlePower);
  EXPECT_EQ(first.get<FightResV2>().record.attacker.power, power);
  EXPECT_EQ(idle.get<FightResV2>().record.attacker.power, idlePower);
  EXPECT_EQ(with({shells, 1}).get<AmmoInfoNotify>().list.at(0).value1, 0);
  EXPECT_EQ(with({shells, 1}).refusal(), Code::Impossible);
}

TEST_F(Fights, CountOfficersCarrierAndCommanderAsThePowerThatWasTold) {
  TroopPowerReq troop{.roleId = 7, .unitList = {{1, tank, 100}, {2, tank, 50}}};
  auto last = power(troop);
  EXPECT_EQ(last, 150 * 56);  // a line-up has no bonuses
  const auto grows = [&] {
    const auto before = std::exchange(last, power(troop));
    return before < last;
  };
  troop.roleId = anna.id;
  // Taken again for the player's own id, because this may already count bonuses that a bare
  // line-up lacks. Each step below must then raise it further.
  last = power(troop);
  troop.generalUnitList = {{3, combatOfficer}};
  EXPECT_TRUE(grows());
  troop.shipIndex = 1;
  EXPECT_TRUE(grows());
  anna.ask(BoostReq{});
  EXPECT_TRUE(grows());
  const FightReq same{.shipIndex = 1, .fightUnit = tanks, .generalUnitList = troop.generalUnitList};
  // The fight must use the very power that was told before it, with officer, carrier and buff
  // included.
  EXPECT_EQ(anna.ask(DrillReq{same}).get<FightResV2>().record.attacker.power, last);
}

TEST_F(Fights, CountTheFleetOfTheCarrierForATenthOfTheTroopAtMost) {
  constexpr std::int64_t halfOfFleetAttack = 250;
  const auto with = [&](std::int64_t tanks) {
    return double(power({.shipIndex = 1, .roleId = anna.id, .unitList = {{1, tank, tanks}}}));
  };
  // With ten tanks the fleet is cut to a tenth of the troop, so the total is 1.1 times the tanks
  // alone. Dividing by 1.1 and by 10 gives one tank. A hundred tanks are strong enough for the
  // fleet to count in full.
  const auto tankAlone = with(10) / 1.1 / 10;
  EXPECT_NEAR(with(100), 100 * tankAlone + halfOfFleetAttack, 10);
}

TEST_F(Fights, RepairAfterASweepOnlyWhenAskedAndAffordable) {
  for (const auto& [asked, gold, repaired] :
       {std::tuple{0, 5000, false}, {1, 0, false}, {1, 5000, true}}) {
    // Refills the stock and sets the gold but leaves the injured as they are, so the last round
    // also has to clear those of the first two.
    anna.ask(OutfitReq{gold});
    const auto run = anna.ask(DrillSweepReq{{{.fightUnit = tanks}, asked}}).get<FightSweepRsp>();
    EXPECT_EQ(run.repairGold > 0, repaired);
    EXPECT_EQ(anna.ask(WeaponInfoReq{}).get<WeaponInfoRsp>().injuredList.empty(), repaired);
  }
}

}  // namespace
}  // namespace server
