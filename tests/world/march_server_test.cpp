/*
 * Checks the rules of marches on a whole local server, to which players speak through phones as
 * clients do. The fixture gives two players the same small army; a test then sends troops, changes
 * players directly where a request would be too slow or impossible, and lets time run, either with
 * the server on or across a restart. Results are read from the server's state, from answers and
 * from notices. Since notices pile up, a call of heard() whose result is dropped clears those of
 * the preparation. Most rules concern what happens when the target, the corps or a shield changes
 * while a troop is on its way.
 */
#include "kite/message/main/notices.h"
#include "kite/message/service/cheat.h"
#include "kite/message/service/mail.h"
#include "kite/message/service/mall.h"
#include "kite/message/world/world.h"
#include "kite/rule/activity/task/ids.h"
#include "kite/rule/bag/item.h"
#include "kite/rule/build/build.h"
#include "kite/rule/officer/officer.h"
#include "kite/rule/role/role.h"
#include "kite/rule/world/raid.h"
#include "server/answer.h"
#include "server/armory/armory.h"
#include "server/attempts.h"
#include "server/build/base.h"
#include "server/commander/commander.h"
#include "server/corps/corps.h"
#include "server/deeds.h"
#include "server/officer/officers.h"
#include "server/phone.h"
#include "server/service/mail.h"
#include "server/ship/ship.h"
#include "server/stand_ins.h"
#include "server/troop/formations.h"
#include "server/world/map.h"
#include "server/world/marches.h"
#include "server/world/site.h"

namespace server {
namespace {

using namespace GameDef;

constexpr std::int32_t tank = Armory::firstTank, ironMine = 50048;
// One such wait brings a troop to its target, a second one brings it home again if it does not
// stay there.
constexpr double wholeWay = 400;  // seconds, longer than any march here

// Takes the first officer in the configuration that can be created and is not for logistics, so
// each call gives the same id; 0 if there is none. The fixture relies on finding one.
std::int32_t combatOfficer() {
  for (const auto& row : config<JunguanCfg>())
    if (const auto officer = newOfficer(row.id); officer && !officer->isLogistics()) return row.id;
  return 0;
}

// Registers an action under a name, by which a test can schedule it. It recalls every march, as
// the condition is true for each.
const Feature closing([] {
  due("everybodyLeaves", [](World& world, auto) { recall(world, [](auto&) { return true; }); });
});

struct Marching : testing::Test {
  LocalServer server;
  Phone anna{server, "anna"}, boris{server, "boris"};

  Marching() {
    for (auto* phone : {&anna, &boris}) {
      server.change(phone->id, [&](Player& p) {
        p.role.jueSeMing = phone == &anna ? "Anna" : "Boris";
        // Exactly what send takes by default, so a usual march empties the base and a second one
        // of that size would lack units.
        p.get<Armory>().stock = {{tank, 100}};
        // Without mines of its own a base gains only what troops bring.
        std::erase_if(p.get<Base>().buildings, [](auto& each) { return isMine(each.second.type); });
        p.get<Officers>().serving[combatOfficer()] = newOfficer(combatOfficer())->info;
      });
      // Drops the notices that the preparation has caused.
      phone->heard();
    }
  }
  // The reference leads into the server's world and shows later changes, so tests copy a value
  // before they act and compare afterwards.
  const State& stateOf(const Phone& phone) { return look(server.world(), phone.id); }
  const Role& roleOf(const Phone& phone) { return stateOf(phone).get<Role>(); }
  std::int32_t homeOf(const Phone& phone) { return std::int32_t(roleOf(phone).zuoBiao); }

  // Sends tanks with ship 1 and the one combat officer. The seenId names whom the sender saw at
  // the target; the default accepts whoever is there. Nothing is checked here: the caller reads
  // the refusal from the answer, where 0 means that the troop has left.
  static Heard send(Phone& phone, std::int32_t kind, std::int32_t target, std::int64_t tanks = 100,
                    std::int64_t seenId = anybody) {
    auto march = marchRequest(kind, target,
                              {.unitList = {{1, tank, tanks}},
                               .shipIndex = 1,
                               .generalUnitList = {{1, combatOfficer()}}});
    march.seenId = seenId;
    return phone.ask(march);
  }
  // Gives the first troop that the server lists for the player, or an empty one with id 0. Its
  // valueMax depends on the type: the seconds of the way while it marches, the load once it
  // gathers.
  static TaskTroopInfo troopOf(Phone& phone) {
    const auto troops = phone.ask(TaskTroopReq{}).get<TaskTroopRsp>().troopList;
    return troops.empty() ? TaskTroopInfo{} : troops[0];
  }
  // Sets only the corps number in both roles, which makes them allies; the corps itself is not
  // founded here.
  void joinOneCorps() {
    for (auto* phone : {&anna, &boris})
      server.change(phone->id, [](Player& p) { p.role.junTuanId = 7; });
  }
  // A troop is home only when units, officer and ship are all free again; one of them left behind
  // would block the next march. Pass the expected number after losses, such as 70 when 30 of 100
  // fell.
  void expectAllAtHome(const Phone& phone, std::int64_t tanks = 100) {
    const State& state = stateOf(phone);
    EXPECT_EQ(state.get<Armory>().stock.at(tank), tanks);
    EXPECT_TRUE(state.get<Armory>().away.empty());
    EXPECT_EQ(state.get<Officers>().serving.at(combatOfficer()).status, 0);
    EXPECT_EQ(state.get<Fleet>().ships.at(1).status, 0);
  }
  // Finds the mine nearest to tile 50050 that several members of a corps can share, of level 2 at
  // most. It is computed anew on each call but depends on the map alone, so a test may call it
  // repeatedly.
  static std::int32_t sharedMine() {
    // Tile 0 serves as the first candidate to beat and is also the result if no mine fits.
    std::int32_t nearest = 0;
    for (const auto& [pos, id] : tileMap().objects()) {
      const auto* mine = tileMap().mineAt(pos);
      const auto far = [](std::int32_t tile) {
        // The tile number settles equal distances, so the order in which the map lists its objects
        // does not matter.
        return std::pair(WorldUtil::squaredDistance(tile, 50050), tile);
      };
      if (mine && mine->zudui == mine->shared && mine->lvl <= 2 && far(pos) < far(nearest))
        nearest = pos;
    }
    return nearest;
  }
};

TEST_F(Marching, AGathererBringsHomeWhatItHadTimeForAndNoMoreThanItsLoad) {
  const auto& mine = *tileMap().mineAt(ironMine);
  // Two minutes test the limit by time, 600 the limit by load.
  for (const double minutes : {2, 600}) {
    const auto iron = roleOf(anna).tie, power = roleOf(anna).zhanDouLi;
    send(anna, TROOP_RES, ironMine);
    EXPECT_EQ(roleOf(anna).zhanDouLi, power);
    // The way takes no part in gathering, so its seconds are added to the stay.
    server.pass(double(troopOf(anna).valueMax) + minutes * 60);
    const auto gathering = troopOf(anna);
    ASSERT_EQ(gathering.type, TROOP_GATHER);
    server.change(anna.id,
                  [](Player& p) { p.role.fanRong /= 2; });  // which makes new loads smaller
    anna.ask(TaskTroopReturnReq{gathering.id});
    // The first recall has already turned the troop round, so the same request again must find
    // nothing to recall.
    EXPECT_EQ(anna.ask(TaskTroopReturnReq{gathering.id}).refusal(), Code::TroopMovedOn);
    server.pass(wholeWay);
    // The load counts as it was before prosperity was halved: a troop keeps what it set out with.
    // The speed is per minute, so two minutes give twice the speed unless the load is smaller.
    const auto gathered = std::min(gathering.valueMax, std::int64_t(minutes) * mine.speed);
    EXPECT_EQ(roleOf(anna).tie - iron, gathered + mine.item[1].count);
    expectAllAtHome(anna);
  }
}

TEST_F(Marching, ATroopThatIsSentHomeWhileTheServerIsStoppedFindsTheStoreFull) {
  constexpr std::int64_t store = 500000;
  send(anna, TROOP_RES, ironMine);
  server.pass(wholeWay);
  // The base has 480000 iron, 20000 below a full store, and a mine that fills the rest. The recall
  // falls due 1500 seconds later, within the hour for which the server is stopped.
  server.change(anna.id, [](Player& p) {
    p.get<Base>().buildings[208] = {.id = 208, .type = IronMine, .lv = 10};
    p.role.tie = store - 20000;
    p.world.later(1500, "everybodyLeaves");
  });
  server.restart(secondsOfHour);
  const auto gathered = counted(stateOf(anna), measure(Deed::Gathered, ITEM_IRON));
  EXPECT_GT(gathered, 0);
  // Production up to the arrival must be counted before the load is added. Then the store is full
  // at 500000 and the load comes on top; in the other order the load would use up room that
  // production could have filled.
  EXPECT_GE(roleOf(anna).tie, store + gathered);
}

TEST_F(Marching, RepairsOfTheBaseHelpATroopThatIsAwayAndFurtherAttacksDoNotHarmIt) {
  const auto loadAt = [&](std::int64_t prosperity) {
    server.change(anna.id, [=](Player& p) { p.role.fanRong = prosperity; });
    return troopOf(anna).valueMax;
  };
  // There is no troop yet, so the result means nothing; the call only lowers prosperity before the
  // departure.
  loadAt(0);
  send(anna, TROOP_RES, ironMine);
  server.pass(wholeWay);
  // The order matters: the load is first read at no prosperity, then after full repair. The
  // variables of one declaration are set from left to right.
  const auto cut = loadAt(0), whole = loadAt(roleOf(anna).fanRongMax);
  EXPECT_LT(cut, whole);
  // Prosperity is back at 0, yet the load stays at its highest value so far.
  EXPECT_EQ(loadAt(0), whole);
}

TEST_F(Marching, ATroopKeepsItsLoadWhenItsOwnerLeavesTheCorps) {
  // The corps is founded for its load technology, which has to be in force at the departure to
  // raise the load.
  server.change(anna.id, [](Player& p) {
    foundCorps(p, "Corps");
    p.get<CorpsLife>().techs[TechLoad] = {TechLoad, 10};
  });
  send(anna, TROOP_RES, ironMine);
  server.pass(wholeWay);
  const auto load = troopOf(anna).valueMax;
  server.change(anna.id, leaveCorps);
  EXPECT_EQ(troopOf(anna).valueMax, load);
}

TEST_F(Marching, WhoeverComesBackReadsThatALoadIsFull) {
  send(anna, TROOP_RES, ironMine);
  // A day covers both the way and the filling of the load, all without a phone that could be told
  // of it.
  server.restart(86400);
  Phone back(server, "anna");
  EXPECT_EQ(back.ask(OfflineStatDataReq{}).get<OfflineStatDataRsp>().fullMinedNum, 1);
}

TEST_F(Marching, WhoeverComesBackReadsOfUnitsThatWereLostInAMine) {
  send(boris, TROOP_RES, ironMine, 30);
  server.pass(wholeWay);
  send(anna, TROOP_RES, ironMine);
  // The fight falls into the time when the server is off, so Boris can learn of it only from the
  // summary he asks for on his return.
  server.restart(wholeWay);
  Phone back(server, "boris");
  const auto away = back.ask(OfflineStatDataReq{}).get<OfflineStatDataRsp>();
  EXPECT_EQ(away.enemys, std::vector<std::string>{"Anna"});
  EXPECT_EQ(away.wpLostList.size(), 1);
}

TEST_F(Marching, NothingLeavesTwiceOrOnAMarchThatIsRefused) {
  // One row for each reason: an empty tile, a number outside the map, one tank too many, a kind
  // that describes a troop already in a mine, the own base, and a guard for somebody who is no
  // ally.
  const struct {
    std::int32_t kind, target;
    std::int64_t tanks;
    std::int32_t refusal;
  } cases[] = {{TROOP_RES, 50051, 100, Code::TargetGone},
               {TROOP_RES, -5, 100, Code::TargetGone},
               {TROOP_RES, ironMine, 101, Code::TooFewUnits},
               {TROOP_GATHER, ironMine, 100, Code::Impossible},
               {TROOP_PLAYER, homeOf(anna), 100, Code::TargetGone},
               {TROOP_GUARD, homeOf(boris), 100, Code::TargetNoAlly}};
  for (const auto& [kind, target, tanks, refusal] : cases) {
    EXPECT_EQ(send(anna, kind, target, tanks).refusal(), refusal) << kind << " to " << target;
    // A refusal must come before anything is taken from the base, else units, officer or ship
    // would be missing here.
    expectAllAtHome(anna);
  }
  const auto energy = roleOf(anna).nengLiang;
  server.change(anna.id, [](Player& p) { p.role.nengLiang = 0; });
  EXPECT_EQ(send(anna, TROOP_RES, ironMine).refusal(), Code::NoEnergy);
  expectAllAtHome(anna);
  server.change(anna.id, [=](Player& p) { p.role.nengLiang = energy; });
  // Half the tanks each time, so that the second march has units enough and fails for want of a
  // slot.
  EXPECT_EQ(send(anna, TROOP_RES, ironMine, 50).refusal(), 0);
  EXPECT_EQ(send(anna, TROOP_RES, ironMine, 50).refusal(), Code::NoMarchSlot);
  // Another player's troop is treated like one that no longer exists.
  EXPECT_EQ(boris.ask(TaskTroopSpeedUpReq{troopOf(anna).id}).refusal(), Code::TroopMovedOn);
}

TEST_F(Marching, ASpeedUpThatComesAfterTheArrivalDoesNotPayForTheWayHome) {
  send(anna, TROOP_PLAYER, homeOf(boris));
  const auto troop = troopOf(anna);
  // Exactly the time of the way: the troop has arrived, and the same id now belongs to a troop
  // going home. The type in the request tells which of the two ways the player meant to shorten.
  server.pass(double(troop.valueMax));
  const auto gold = roleOf(anna).jinBi;
  EXPECT_EQ(anna.ask(TaskTroopSpeedUpReq{troop.id, troop.type}).refusal(), Code::TroopMovedOn);
  EXPECT_EQ(roleOf(anna).jinBi, gold);
}

TEST_F(Marching, TheWayHomeIsAsLongAsItIsByNow) {
  // Moves the base while the troop is in the mine, recalls it and gives the seconds of the way
  // home. These are read right after the request, before time moves.
  const auto recallTo = [&](const char* base) {
    send(anna, TROOP_RES, ironMine);
    server.pass(wholeWay);
    anna.cheat(base);
    anna.ask(TaskTroopReturnReq{troopOf(anna).id});
    // The first march is Anna's, as nobody else has sent one.
    const auto& march = *server.world().all<MarchingTroop>().begin();
    const auto left = march.until - server.world().now;
    server.pass(wholeWay);
    expectAllAtHome(anna);
    return left;
  };
  const auto far = recallTo("moveBase 60 60"), near = recallTo("moveBase 50 50");
  EXPECT_GT(far, 2 * near);
}

TEST_F(Marching, AnAttackTurnsBackUnharmedWhenItsTargetIsNoLongerThere) {
  // Two ways to get out of an attack that is already coming: moving the base and raising a shield.
  const std::function<void(Player&)> escapes[] = {
      [](Player& p) { p.role.zuoBiao = freeTileNear(p.world, WorldMap, 56056); },
      [](Player& p) { addBuff(p, shieldBuff); }};
  for (const auto& escape : escapes) {
    const auto iron = roleOf(boris).tie;
    ASSERT_EQ(send(anna, TROOP_PLAYER, homeOf(boris)).refusal(), 0);
    server.change(boris.id, escape);
    // A remaining time of 0 takes the alarm off the victim's screen.
    EXPECT_EQ(boris.heard().last<AtkAlarmNotify>().alarmInfo[0].timeLeft.sent, 0);
    // The loop variable refers to the element itself, so its address tells whether it is the
    // first.
    const bool hasMoved = &escape == escapes;
    if (!hasMoved) {
      // Dropping the shield brings the alarm back, as the attack is still on its way; then the
      // shield is raised again for the arrival.
      server.change(boris.id, [](Player& p) { dropShield(p); });
      EXPECT_GT(boris.heard().last<AtkAlarmNotify>().alarmInfo[0].timeLeft.sent, 0);
      server.change(boris.id, escape);
    }
    server.pass(wholeWay);
    constexpr std::int32_t movedAway = 7, shielded = 13;
    EXPECT_EQ(anna.heard().get<MailInfoNotify>().mailList.at(0).cfgId,
              hasMoved ? movedAway : shielded);
    EXPECT_EQ(roleOf(boris).tie, iron);
    expectAllAtHome(anna);
  }
  // Boris still has the shield from the second round, so a new attack is refused at the start.
  EXPECT_EQ(send(anna, TROOP_PLAYER, homeOf(boris)).refusal(), Code::TargetShielded);
  // His own attack on a base costs him that shield at the departure.
  send(boris, TROOP_PLAYER, homeOf(anna));
  EXPECT_FALSE(isShielded(stateOf(boris), WorldMap));
}

TEST_F(Marching, AShieldEndsOnlyWithTheAttackOnAPlayerInAMine) {
  send(boris, TROOP_RES, ironMine, 30);
  server.pass(wholeWay);
  server.change(anna.id, [](Player& p) { addBuff(p, shieldBuff); });
  // Nobody is in this mine, so marching there is no attack and the shield stays.
  send(anna, TROOP_RES, sharedMine());
  EXPECT_TRUE(isShielded(stateOf(anna), WorldMap));
  anna.ask(TaskTroopSpeedUpReq{troopOf(anna).id});
  // No time passes, but the server handles what has become due, here the arrival after the
  // speed-up.
  server.pass(0);
  anna.ask(TaskTroopReturnReq{troopOf(anna).id});
  server.pass(wholeWay);
  // Boris gathers in this mine, so the march is an attack and ends the shield at once.
  send(anna, TROOP_RES, ironMine);
  EXPECT_FALSE(isShielded(stateOf(anna), WorldMap));
}

TEST_F(Marching, NoShieldIsUsedOnTheWayToAFightAndAnyOtherEndsWithIt) {
  // Buys one shield and uses it at once; 0 means that it now protects the base.
  const auto buyAndUse = [&] { return anna.ask(MallBuyItemReq{71200003, 1, 1}).refusal(); };
  send(boris, TROOP_RES, ironMine, 30);
  server.pass(wholeWay);
  for (const auto& [kind, target] :
       {std::pair{TROOP_PLAYER, homeOf(boris)}, std::pair{TROOP_RES, ironMine}}) {
    ASSERT_EQ(send(anna, kind, target, 50).refusal(), 0);
    EXPECT_EQ(buyAndUse(), Code::AttackOnItsWay) << kind;
    // Sets the shield past the check that has just refused it, to show that the fight ends even a
    // shield gained in another way.
    server.change(anna.id, [](Player& p) { addBuff(p, shieldBuff); });
    server.pass(wholeWay);
    EXPECT_FALSE(isShielded(stateOf(anna), WorldMap)) << kind;
    // Once the troop is home, no attack is under way and the purchase goes through. The next
    // round's departure then ends that shield.
    server.pass(wholeWay);
    EXPECT_EQ(buyAndUse(), 0) << kind;
  }
}

TEST_F(Marching, AShieldCanBeUsedAgainstWhoeverArrivesBeforeTheOwnAttack) {
  const auto buyAndUse = [](Phone& phone) {
    return phone.ask(MallBuyItemReq{71200003, 1, 1}).refusal();
  };
  // Whoever sets out five seconds earlier also arrives earlier, since both ways are equally long.
  // Anna may use a shield when Boris went first, because his attack arrives before hers would end
  // it; when she went first it would be gone before he comes.
  for (auto* first : {&boris, &anna}) {
    auto* second = first == &anna ? &boris : &anna;
    // Lets the troops of the round before get home, as each player needs the tanks and the slot
    // again.
    server.pass(2 * wholeWay);
    ASSERT_EQ(send(*first, TROOP_PLAYER, homeOf(*second), 10).refusal(), 0);
    server.pass(5);
    ASSERT_EQ(send(*second, TROOP_PLAYER, homeOf(*first), 10).refusal(), 0);
    EXPECT_EQ(buyAndUse(anna), first == &boris ? 0 : Code::AttackOnItsWay);
  }
  // In the last round Anna went first, so her attack reaches Boris before his own ends his shield.
  EXPECT_EQ(buyAndUse(boris), 0);
  EXPECT_EQ(buyAndUse(anna), 0) << "her own attack will turn back from his shield";
}

TEST_F(Marching, AShieldEndsNoAlarmForWhoeverArrivesAfterTheOwnAttack) {
  Phone clara(server, "clara");
  // Clara lives next to Anna and leaves first, so her attack comes before Anna's own one arrives,
  // while that of Boris comes after it.
  server.change(clara.id,
                [&](Player& p) { p.role.zuoBiao = freeTileNear(p.world, WorldMap, homeOf(anna)); });
  clara.ask(marchRequest(TROOP_PLAYER, homeOf(anna), {.unitList = {{1, tank, 5}}, .shipIndex = 1}));
  server.pass(5);
  ASSERT_EQ(send(anna, TROOP_PLAYER, homeOf(boris), 10).refusal(), 0);
  server.pass(5);
  ASSERT_EQ(send(boris, TROOP_PLAYER, homeOf(anna), 10).refusal(), 0);
  const auto alarms = [&] { return anna.ask(AtkAlarmReq{}).get<AtkAlarmRsp>().alarmList; };
  ASSERT_EQ(alarms().size(), 2);
  ASSERT_EQ(anna.ask(MallBuyItemReq{71200003, 1, 1}).refusal(), 0);
  // The shield covers the time until Anna's attack lands. Clara falls into that time and her alarm
  // ends; Boris arrives when the shield will be gone, so his alarm stays.
  ASSERT_EQ(alarms().size(), 1);
  EXPECT_EQ(alarms()[0].atkerId, boris.id);
  // Now Anna's attack will find a shield and turn back without a fight. Nothing ends her own
  // shield any more, and the alarm of Boris goes too.
  server.change(boris.id, raiseShield);
  anna.ask(TaskTroopSpeedUpReq{troopOf(anna).id});
  server.pass(0);
  EXPECT_TRUE(alarms().empty()) << "her attack has turned back, so her shield stays";
}

TEST_F(Marching, ARaidIsFoughtAndBroughtHomeOnceThoughTheServerWasOff) {
  server.change(boris.id, [](Player& p) { p.get<Armory>().stock = {{tank, 40}}; });
  // Copies, not references: they keep the values from before the raid.
  const Role attacker = roleOf(anna), victim = roleOf(boris);
  send(anna, TROOP_PLAYER, homeOf(boris));
  // The first stop covers the fight, the second the way home. Whatever was done in the first must
  // be stored as done, or the restart would fight or pay again.
  server.restart(wholeWay);
  server.restart(wholeWay);

  Phone back(server, "anna");
  const auto briefs = back.ask(ReportBriefReq{}).get<ReportBriefRsp>().reportList;
  ASSERT_EQ(briefs.size(), 1);
  const auto report = back.ask(ReportInfoReq{briefs[0].id}).get<ReportFightInfoRsp>().report;
  EXPECT_GT(report.tie, 0);
  // The same amount must appear three times: in the report, as Anna's gain and as the loss of
  // Boris.
  EXPECT_EQ(roleOf(anna).tie - attacker.tie, report.tie);
  EXPECT_EQ(victim.tie - roleOf(boris).tie, report.tie);
  EXPECT_EQ(victim.fanRong - roleOf(boris).fanRong, report.fanRong);
  // All 40 tanks were destroyed, and 32 of them, four fifths, can be repaired. The count of
  // destroyed units below still takes in all 40.
  EXPECT_EQ(stateOf(boris).get<Armory>().injured.at(tank), 32);
  EXPECT_EQ(counted(stateOf(anna), Deed::DestroyedOnMap), 40);
  expectAllAtHome(anna, 100 - report.fight.atkerLoseList.at(0).num);
  EXPECT_EQ(back.ask(FightReportReq{report.fight.battleId}).get<FightReportRsp>().data.result, 1);
  Phone raided(server, "boris");
  // A report belongs to the player for whom it was written, even though Boris took part in the
  // fight.
  EXPECT_EQ(raided.ask(ReportInfoReq{briefs[0].id}).refusal(), Code::ReportGone);
  const auto lost = raided.ask(OfflineStatDataReq{}).get<OfflineStatDataRsp>().wpLostList;
  ASSERT_EQ(lost.size(), 1);
  EXPECT_EQ(lost[0].value, 40);
}

TEST_F(Marching, AmmunitionDefendsABaseUntilItIsUsedUp) {
  constexpr std::int32_t shells = 26000101;
  const auto prepare = [&](Player& p) { p.get<Armory>().stock = {{tank, 100}}; };
  // A single piece, so that one defence uses it up.
  server.change(boris.id, [&](Player& p) { p.get<Ammunition>().pieces = {{1, {1, shells, 1}}}; });
  boris.ask(SetDefWeaponReq{.unitList = {{1, tank, 100}}, .ammoInfo = {shells, 1}});
  // The power with ammunition, against which both rounds are compared: equal in the first,
  // different in the second.
  const auto armed = defenceOf(stateOf(boris)).power();
  for (const auto* state : {"armed", "used up"}) {
    const bool isArmed = state == std::string_view("armed");
    EXPECT_EQ(defenceOf(stateOf(boris)).power() == armed, isArmed) << state;
    ASSERT_EQ(send(anna, TROOP_PLAYER, homeOf(boris)).refusal(), 0);
    server.pass(wholeWay);
    const auto brief = anna.heard().last<ReportBriefNotify>().reportBriefList.at(0);
    const auto report = anna.ask(ReportInfoReq{brief.id}).get<ReportFightInfoRsp>().report;
    EXPECT_EQ(report.fight.defAmmo.key, isArmed ? shells : 0);
    EXPECT_TRUE(stateOf(boris).get<Ammunition>().pieces.empty());
    server.pass(wholeWay);
    // Both get their full stock back, so that the lower power in the second round comes from the
    // missing ammunition and not from lost tanks.
    for (auto* phone : {&anna, &boris}) server.change(phone->id, prepare);
  }
}

TEST_F(Marching, AStrongerTroopDrivesAGathererOutOfItsMine) {
  send(boris, TROOP_RES, ironMine, 30);
  server.pass(wholeWay);
  boris.heard();
  send(anna, TROOP_RES, ironMine);
  EXPECT_EQ(boris.heard().get<AtkAlarmNotify>().alarmInfo.at(0).atkerName, "Anna");
  server.pass(wholeWay);
  EXPECT_EQ(troopOf(anna).type, TROOP_GATHER);
  server.pass(wholeWay);
  // The 30 tanks in the mine are lost for good and leave 70, but officer and ship still come home.
  expectAllAtHome(boris, 70);
}

TEST_F(Marching, NobodyIsAttackedInPlaceOfWhoeverWasThereBefore) {
  constexpr std::int64_t nobody = 0;
  send(boris, TROOP_RES, ironMine, 30);
  server.pass(wholeWay);
  const struct {
    std::int32_t kind, target;
    std::int64_t seenId;
    // Boris is in the mine and nobody in the shared one. A wrong name gives TargetChanged, and so
    // does an empty mine that is now taken; a gatherer who is no longer there gives TargetGone.
    // The row that succeeds stands last, because its march uses Anna's units.
    std::int32_t refusal;
  } cases[] = {{TROOP_PLAYER, homeOf(boris), anna.id, Code::TargetChanged},
               {TROOP_RES, ironMine, nobody, Code::TargetChanged},
               {TROOP_RES, sharedMine(), boris.id, Code::TargetGone},
               {TROOP_RES, ironMine, boris.id, 0}};
  for (const auto& [kind, target, seenId, refusal] : cases) {
    const auto gems = roleOf(anna).baoShi;
    const auto now = std::int64_t(server.world().now);
    const ScoutReq scouts{.pos = target, .time = now, .key = scoutKey(now), .seenId = seenId};
    EXPECT_EQ(anna.ask(scouts).refusal(), refusal) << "scouting " << target;
    // Gems are paid only for scouts that are really sent.
    EXPECT_EQ(roleOf(anna).baoShi < gems, refusal == 0);
    EXPECT_EQ(send(anna, kind, target, 100, seenId).refusal(), refusal) << "to " << target;
  }
}

TEST_F(Marching, WhoCameToGatherTurnsBackFromAMineThatAnotherHasTakenMeanwhile) {
  server.change(anna.id,
                [](Player& p) { p.role.zuoBiao = freeTileNear(p.world, WorldMap, 60060); });
  server.change(boris.id,
                [](Player& p) { p.role.zuoBiao = freeTileNear(p.world, WorldMap, ironMine); });
  // The last argument says that the mine was seen empty, so both come to gather and not to fight.
  // Anna starts far away and Boris next to the mine, so he arrives first.
  send(anna, TROOP_RES, ironMine, 100, 0);
  send(boris, TROOP_RES, ironMine, 30, 0);
  boris.heard();
  server.pass(double(troopOf(boris).valueMax));
  ASSERT_EQ(troopOf(boris).type, TROOP_GATHER);
  server.pass(wholeWay);
  EXPECT_EQ(troopOf(boris).type, TROOP_GATHER);
  // Anna's troop was never an attack, so Boris must not be alarmed, though her troop is stronger
  // than his.
  EXPECT_TRUE(boris.heard().all<AtkAlarmNotify>().empty());
  EXPECT_EQ(anna.heard().all<MailInfoNotify>().size(), 1) << "why her troop comes home";
  server.pass(wholeWay);
  expectAllAtHome(anna);
}

TEST_F(Marching, AnAttackOnACorpsInAMineIsNotOverWhenOneOfItsMembersLeaves) {
  joinOneCorps();
  Phone clara(server, "clara");
  for (auto* phone : {&anna, &boris}) send(*phone, TROOP_RES, sharedMine());
  server.pass(wholeWay);
  // Boris may have been there alone when Clara looked, though Anna set out before him.
  const auto now = std::int64_t(server.world().now);
  const ScoutReq scouts{.pos = sharedMine(), .time = now, .key = scoutKey(now), .seenId = boris.id};
  // The scouts must name the member who was asked for, not the one who set out first; otherwise
  // the attack that follows would carry an id that Clara never saw.
  EXPECT_EQ(clara.ask(scouts).get<ReportScoutInfoRsp>().report.seenId, boris.id);
  auto attack = marchRequest(TROOP_RES, sharedMine(), {.unitList = {{1, tank, 5}}, .shipIndex = 1});
  attack.seenId = boris.id;
  ASSERT_EQ(clara.ask(attack).refusal(), 0);
  // The one named in the attack goes home while it is on its way. It still meets Anna, his
  // comrade, whose report shows that the fight took place.
  boris.ask(TaskTroopReturnReq{troopOf(boris).id});
  anna.heard();
  server.pass(wholeWay);
  EXPECT_EQ(anna.heard().all<ReportBriefNotify>().size(), 1);
}

TEST_F(Marching, AShieldKeepsScoutsOut) {
  const auto scout = [&](std::int32_t pos) {
    const auto now = std::int64_t(server.world().now);
    return anna.ask(ScoutReq{.pos = pos, .time = now, .key = scoutKey(now)}).refusal();
  };
  // Nobody scouts the own base, with or without a shield.
  EXPECT_EQ(scout(homeOf(anna)), Code::Impossible);
  server.change(boris.id, raiseShield);
  EXPECT_EQ(scout(homeOf(boris)), Code::TargetShielded);
  server.change(boris.id, [](Player& p) { dropShield(p, WorldMap); });
  EXPECT_EQ(scout(homeOf(boris)), 0);
}

TEST_F(Marching, NobodyPaysToScoutTheirOwnTroopInAMineOrThatOfAComrade) {
  send(boris, TROOP_RES, sharedMine());
  server.pass(wholeWay);
  const auto now = std::int64_t(server.world().now);
  const auto scouts = frame(ScoutReq{.pos = sharedMine(), .time = now, .key = scoutKey(now)});
  // Asked before the two share a corps, so this refusal concerns the own troop; the one after
  // joining concerns a comrade's.
  expectRefusals({{boris, scouts, Code::TargetIsAlly}});
  joinOneCorps();
  expectRefusals({{anna, scouts, Code::TargetIsAlly}});
}

TEST_F(Marching, ScoutsCostNoMoreThanThePlayerHasRead) {
  server.change(anna.id, [](Player& p) { p.role.baoShi = 1'000'000; });
  const auto price = scoutPrice(std::int32_t(levelOf(roleOf(boris))));
  const auto now = std::int64_t(server.world().now);
  // The price in the request is the one the player has read. If it is one gem too low the request
  // is refused and nothing is paid; at the exact price just that is paid.
  for (const auto& [told, refusal] :
       {std::pair(price - 1, Code::ScoutingDearer), std::pair(price, 0)}) {
    const auto gems = roleOf(anna).baoShi;
    const ScoutReq scouts{.pos = homeOf(boris), .time = now, .key = scoutKey(now), .price = told};
    EXPECT_EQ(anna.ask(scouts).refusal(), refusal);
    EXPECT_EQ(gems - roleOf(anna).baoShi, refusal == 0 ? price : 0);
  }
}

TEST_F(Marching, AStandInHidesBehindAShieldForAsLongAsNobodyDefendsHisBase) {
  server->change([](World& world) { populate(world); });
  const auto id = standIns(server.world()).front();
  // A copy, as the stock is about to be emptied and must be put back.
  const auto full = look(server.world(), id).get<Armory>().stock;
  // First an empty stock, which must raise the shield, then the full one, which must end it.
  for (const auto& stock : {decltype(full){}, full}) {
    server.change(id, [&](Player& p) { p.get<Armory>().stock = stock; });
    EXPECT_EQ(isShielded(look(server.world(), id), WorldMap), stock.empty());
  }
}

TEST_F(Marching, NeighborsTakeNoMineToWhichSomebodyIsMarching) {
  constexpr std::int32_t mine = 54043, beside = 55045;
  // The first neighbor is set next to the mine, so that distance alone would not keep it away.
  server->change([](World& world) {
    populate(world);
    Player(world, firstStandInId).role.zuoBiao = beside;
  });
  anna.ask(MapViewPlayerReq{homeOf(anna)});
  ASSERT_EQ(send(boris, TROOP_RES, mine).refusal(), 0);
  // Many runs, so that a choice which falls on this mine only now and then would still show as a
  // second march.
  for (int i = 0; i < 100; ++i) anna.cheat("habit gather");
  EXPECT_EQ(std::ranges::count(server.world().all<MarchingTroop>(), mine, &MarchingTroop::target),
            1);
}

TEST_F(Marching, WhoFindsAnAllyInAMineIsToldWhyHeTurnsBack) {
  joinOneCorps();
  for (auto* phone : {&anna, &boris}) EXPECT_EQ(send(*phone, TROOP_RES, ironMine).refusal(), 0);
  server.pass(wholeWay);
  const auto letters = [](Phone& phone) { return phone.heard().all<MailInfoNotify>().size(); };
  // Either of them may arrive first, so only the sum is certain: the one who turns back gets the
  // letter.
  EXPECT_EQ(letters(anna) + letters(boris), 1);
  server.pass(wholeWay);
  // Two conditions that differ mean that exactly one player has no troop left.
  EXPECT_NE(troopOf(anna).id == 0, troopOf(boris).id == 0) << "one of them gathers";
}

TEST_F(Marching, WhoHasLeftTheCorpsOnTheWayToAComradeInAMineAttacksNobody) {
  joinOneCorps();
  send(boris, TROOP_RES, sharedMine(), 30);
  server.pass(wholeWay);
  ASSERT_EQ(send(anna, TROOP_RES, sharedMine()).refusal(), 0);
  // The march began as help for a comrade. Without the common corps it must turn back with a
  // letter instead of becoming an attack that she never ordered.
  server.change(anna.id, [](Player& p) { p.role.junTuanId = 0; });
  boris.heard();
  server.pass(wholeWay);
  EXPECT_TRUE(boris.heard().all<ReportBriefNotify>().empty());
  EXPECT_EQ(anna.heard().all<MailInfoNotify>().size(), 1) << "why her troop comes home";
}

TEST_F(Marching, WhoeverCameForGatherersWhoHaveLeftMeetsNoStrongerGuardsAndMayUseAShield) {
  for (const bool areAllies : {false, true}) {
    if (areAllies) joinOneCorps();
    // With 100 tanks she fights the guards of the mine and gets a report; with one tank she is
    // spared a fight she would lose.
    for (const std::int64_t tanks : {1, 100}) {
      send(boris, TROOP_RES, sharedMine());
      server.pass(wholeWay);
      ASSERT_EQ(send(anna, TROOP_RES, sharedMine(), tanks).refusal(), 0);
      // With Boris gone her march no longer leads to a fight with a player, so the purchase of a
      // shield is allowed, and the fight with the guards leaves it in force.
      boris.ask(TaskTroopReturnReq{troopOf(boris).id});
      EXPECT_EQ(anna.ask(MallBuyItemReq{71200003, 1, 1}).refusal(), 0);
      server.pass(wholeWay);
      EXPECT_EQ(anna.heard().all<ReportBriefNotify>().size(), tanks == 100) << areAllies;
      EXPECT_TRUE(isShielded(stateOf(anna), WorldMap));
      anna.ask(TaskTroopReturnReq{troopOf(anna).id});
      server.pass(wholeWay);
    }
  }
}

TEST_F(Marching, AGarrisonThatIsDismissedOnItsWayHasOnlyAsFarToGoAsItHasCome) {
  joinOneCorps();
  server.change(anna.id,
                [](Player& p) { p.role.zuoBiao = freeTileNear(p.world, WorldMap, 60060); });
  ASSERT_EQ(send(anna, TROOP_GUARD, homeOf(boris)).refusal(), 0);
  // Of a way of 200 seconds the troop would go 50, be dismissed, and need 50 more to get back. The
  // extra second below covers the arrival itself.
  const double quarter = double(troopOf(anna).valueMax) / 4;
  server.pass(quarter);
  ASSERT_EQ(boris.ask(RepatriateGarrisonReq{anna.id}).refusal(), 0);
  server.pass(quarter + 1);
  expectAllAtHome(anna);
}

TEST_F(Marching, AGarrisonFightsForItsHostAndLeavesWithTheCorps) {
  joinOneCorps();
  EXPECT_EQ(send(anna, TROOP_PLAYER, homeOf(boris)).refusal(), Code::TargetIsAlly);
  send(anna, TROOP_GUARD, homeOf(boris));
  server.pass(wholeWay);
  EXPECT_EQ(boris.ask(GarrisonListReq{}).get<GarrisonListRsp>().garrisonList.at(0).id, anna.id);

  // The garrison waits while Clara sets out and is told to defend only afterwards, so the alarm
  // for Anna has to follow from the change of state and not from the departure.
  boris.ask(SetGarrisonStateReq{anna.id, GarrisonWaits});
  Phone clara(server, "clara");
  clara.ask(
      marchRequest(TROOP_PLAYER, homeOf(boris), {.unitList = {{1, tank, 5}}, .shipIndex = 1}));
  boris.ask(SetGarrisonStateReq{anna.id, GarrisonDefends});
  EXPECT_EQ(anna.ask(AtkAlarmReq{}).get<AtkAlarmRsp>().alarmList.size(), 1)
      << "her troop will fight";
  server.pass(wholeWay);
  for (auto* phone : {&anna, &boris}) {
    const auto heard = phone->heard();
    const auto brief = heard.get<ReportBriefNotify>().reportBriefList.at(0);
    EXPECT_EQ(brief.result, 1);
    // Only the host is told of the garrison's new power: one notice for Boris, none for Anna.
    EXPECT_EQ(heard.all<GarrisonStateNotify>().size(), phone == &boris) << "its power has changed";
    const auto report = phone->ask(ReportInfoReq{brief.id}).get<ReportFightInfoRsp>().report;
    // The report names the owner of the troop that fought, not the owner of the base, and both may
    // read it and replay the battle.
    EXPECT_EQ(report.defId, anna.id);
    EXPECT_EQ(phone->ask(FightReportReq{report.fight.battleId}).refusal(), 0);
  }

  // The host leaves the corps, not the guest, and the troop has to go home all the same.
  server.change(boris.id, [](Player& p) { p.role.junTuanId = 0; });
  EXPECT_EQ(boris.heard().get<GarrisonStateNotify>().garrisonList.at(0).state, GarrisonGone);
  EXPECT_EQ(anna.heard().all<MailInfoNotify>().size(), 1) << "why her troop comes home";
  EXPECT_EQ(troopOf(anna).type, TROOP_RETURN);
}

TEST_F(Marching, ABaseTakesInOneGarrisonOfEachAllyAndFiveInAll) {
  Phone clara(server, "clara"), dora(server, "dora");
  joinOneCorps();
  for (auto* phone : {&clara, &dora})
    server.change(phone->id, [](Player& p) { p.role.junTuanId = 7; });
  // Four troops of Clara are put straight into the world, since one player could not send more
  // than one there. They take four of the five places.
  server.change(boris.id, [&](Player& p) {
    for (int i = 0; i < 4; ++i) {
      auto& guard = p.world.all<MarchingTroop>().add();
      guard.roleId = clara.id;
      guard.kind = TROOP_GUARDING;
      guard.target = std::int32_t(p.role.zuoBiao);
      guard.targetId = p.id;
      guard.hasGarrisonSlot = true;
    }
  });
  const auto garrison =
      frame(marchRequest(TROOP_GUARD, homeOf(boris), {.unitList = {{1, tank, 5}}, .shipIndex = 1}));
  // The order of the rows counts: Clara is already there, Anna takes the fifth place, and only
  // then is the garrison full for Dora.
  expectRefusals({{clara, garrison, Code::AlreadyThere},
                  {anna, garrison, 0},
                  {dora, garrison, Code::GarrisonFull}});
}

TEST_F(Marching, AnInvitedMemberMakesASharedMineFasterForBoth) {
  joinOneCorps();
  const auto pos = sharedMine();
  send(anna, TROOP_RES, pos);
  anna.ask(TeamInviteReq{{}, InviteToMine, pos});
  EXPECT_EQ(boris.heard().get<TeamInviteNotify>().info.num, 1);
  server.pass(wholeWay);
  const auto alone = troopOf(anna);
  // Joining answers the invitation: it disappears for Boris, and Anna reads who has accepted.
  EXPECT_EQ(send(boris, TROOP_RES, pos).get<TeamInviteDelNotify>().minePos, pos);
  EXPECT_EQ(anna.heard().get<TeamInviteReplyNotify>().replyName, "Boris");
  server.pass(wholeWay);
  // The bonus for two is a percentage on the speed of one alone, worked out in whole numbers.
  EXPECT_EQ(troopOf(anna).valueSpeed, alone.valueSpeed * (100 + gatherBonus(2)) / 100);
  EXPECT_EQ(troopOf(anna).corpsMembers.at(0).name, "Boris");

  // Whoever leaves the corps has to leave the shared mine. Boris stays and falls back to the speed
  // of one.
  server.change(anna.id, [](Player& p) { p.role.junTuanId = 8; });
  EXPECT_EQ(troopOf(anna).type, TROOP_RETURN);
  EXPECT_EQ(troopOf(boris).valueSpeed, alone.valueSpeed);
  boris.heard();
  // Boris is now alone there, so he may change corps without being driven out, and the mine
  // appears in the list of his new corps.
  server.change(boris.id, [](Player& p) { p.role.junTuanId = 8; });
  EXPECT_EQ(boris.heard().get<CorpsMineListNotify>().infoList.at(0).pos, pos);
  const auto last = boris.ask(TaskTroopReturnReq{troopOf(boris).id});
  // When the last gatherer goes, the mine is reported once more with status 0.
  EXPECT_EQ(last.get<CorpsMineListNotify>().infoList.at(0).status, 0);
}

TEST_F(Marching, AnInvitationEndsWithWhomItIsAgainst) {
  joinOneCorps();
  Phone clara(server, "clara");
  // Noted before Clara moves, because the first case needs the tile that she leaves.
  const auto former = homeOf(clara);
  const auto moveTo = [&](std::int32_t pos) {
    server.change(clara.id,
                  [=](Player& p) { p.role.zuoBiao = freeTileNear(p.world, WorldMap, pos); });
  };
  const auto takeMine = [&] {
    moveTo(ironMine);
    clara.ask(marchRequest(TROOP_RES, ironMine, {.unitList = {{1, tank, 5}}, .shipIndex = 1}));
    // Only the time of Clara's short way passes, so that Anna is still marching when the mine is
    // taken.
    server.pass(double(troopOf(clara).valueMax));
  };
  const struct {
    std::int32_t kind, target, type;
    // What makes the target vanish: Clara moves away, or she is the first to reach the mine.
    std::function<void()> change;
  } cases[] = {{TROOP_PLAYER, former, InviteToPlayer, [&] { moveTo(56056); }},
               {TROOP_RES, ironMine, InviteToMine, takeMine}};
  // A long way keeps Anna's troop on the march until the change has happened.
  server.change(anna.id,
                [](Player& p) { p.role.zuoBiao = freeTileNear(p.world, WorldMap, 70070); });
  for (const auto& [kind, target, type, change] : cases) {
    ASSERT_EQ(send(anna, kind, target).refusal(), 0);
    anna.ask(TeamInviteReq{{}, type, target});
    EXPECT_EQ(boris.heard().get<TeamInviteNotify>().info.minePos, target);
    change();
    ASSERT_TRUE(troopOf(anna).type == kind) << "she is still on her way";
    EXPECT_EQ(boris.heard().get<TeamInviteDelNotify>().minePos, target);
    EXPECT_EQ(anna.ask(TeamInviteReq{{}, type, target}).refusal(), Code::TargetGone);
    server.pass(2 * wholeWay);
  }
}

TEST_F(Marching, TheStrongestMateJoinsAnAttackAndTheNearestAMine) {
  joinOneCorps();
  const Phone clara(server, "clara");
  server->change([](World& world) { populateBy(world, 8); });
  // The first and the last of the eight; the names give their order of strength.
  constexpr RoleId weak = firstStandInId, strong = firstStandInId + 7;
  const struct {
    std::int32_t kind, target, type, strongAt;
    RoleId helper;
  } cases[] = {{TROOP_PLAYER, homeOf(clara), InviteToPlayer, 90090, strong},
               {TROOP_PLAYER, homeOf(clara), InviteToPlayer, homeOf(clara), strong},
               {TROOP_RES, sharedMine(), InviteToMine, 90090, weak}};
  for (const auto& [kind, target, type, strongAt, helper] : cases) {
    // The weak one lives next to the target in each case, while the strong one lives far away
    // except in the second. So strength decides for an attack on a player and distance for a mine.
    for (const auto& [id, pos] : {std::pair(weak, target), std::pair(strong, strongAt)})
      server.change(id, [=](Player& p) {
        p.role.junTuanId = 7;
        p.role.zuoBiao = freeTileNear(p.world, WorldMap, pos);
      });
    ASSERT_EQ(send(anna, kind, target, 50).refusal(), 0);
    const double arrival = server.world().now + double(troopOf(anna).valueMax);
    anna.ask(TeamInviteReq{{}, type, target});
    server.pass(60);
    std::set<RoleId> helpers;
    for (const auto& march : server.world().all<MarchingTroop>()) {
      if (march.target != target || !isStandIn(march.roleId)) continue;
      helpers.insert(march.roleId);
      // In an attack the helper must arrive after the troop that invited him, or he would have
      // fought before Anna came. In a mine the order does not matter.
      EXPECT_TRUE(type == InviteToMine || march.departed + march.travel > arrival)
          << "the victory is not for him alone";
    }
    EXPECT_EQ(helpers, std::set{helper});
    server.pass(1000);  // until all are home
  }
}

TEST_F(Marching, NoStandInTakesTheLastPlaceInAMineFromAnInvitedPlayer) {
  joinOneCorps();
  server->change([](World& world) { populateBy(world, 8); });
  const auto mine = sharedMine();
  for (const RoleId id : {firstStandInId, firstStandInId + 7})
    server.change(id, [=](Player& p) {
      p.role.junTuanId = 7;
      p.role.zuoBiao = freeTileNear(p.world, WorldMap, mine);
    });
  ASSERT_EQ(send(anna, TROOP_RES, mine, 50).refusal(), 0);
  for (const double seconds : {12, 30}) {
    anna.ask(TeamInviteReq{{}, InviteToMine, mine});
    server.pass(seconds);
  }
  ASSERT_EQ(send(boris, TROOP_RES, mine, 50).refusal(), 0);
  server.pass(60);
  std::set<RoleId> gatherers;
  for (const auto& march : server.world().all<MarchingTroop>()) gatherers.insert(march.roleId);
  // A set of owners, so a player with several marches would count once.
  EXPECT_EQ(gatherers.size(), 3) << "the players and one stand-in";
}

TEST_F(Marching, ThePlaceThatAQuickPlayerLeavesInAMineIsForTheOtherInvitedPlayers) {
  Phone clara(server, "clara");
  server->change([](World& world) { populateBy(world, 8); });
  const auto mine = sharedMine();
  for (const RoleId id : {anna.id, boris.id, clara.id, RoleId(firstStandInId)})
    server.change(id, [](Player& p) { p.role.junTuanId = 7; });
  ASSERT_EQ(send(anna, TROOP_RES, mine, 50).refusal(), 0);
  anna.ask(TeamInviteReq{{}, InviteToMine, mine});
  ASSERT_EQ(send(boris, TROOP_RES, mine, 50).refusal(), 0);
  const auto gatherers = [&] { return std::ranges::distance(server.world().all<MarchingTroop>()); };
  server.pass(50);
  EXPECT_EQ(gatherers(), 2);
  anna.ask(TeamInviteReq{{}, InviteToMine, mine});  // which only reminds Clara
  // 70 seconds after the first invitation the wait is over. The reminder at 50 seconds must not
  // start it anew, or the third gatherer would still be missing.
  server.pass(20);
  EXPECT_EQ(gatherers(), 3) << "Clara had her time";
}

TEST_F(Marching, AComradeGuardsABaseWhoseTroopsLeaveWhileItIsAttacked) {
  joinOneCorps();
  server->change([](World& world) { populateBy(world, 8); });
  constexpr RoleId comrade = firstStandInId + 7;
  server.change(comrade, [](Player& p) { p.role.junTuanId = 7; });
  server.change(anna.id, [](Player& p) {
    // Here the corps itself is needed with its list of members, not just the number in the roles.
    p.world.all<Corps>().put(7).members = {{p.id}, {comrade}};
    p.get<Armory>().stock[tank] = 5000;
  });
  // True once the comrade's troop stands in Anna's base; one that is still marching there has
  // another kind.
  const auto isGuarded = [&] {
    return std::ranges::any_of(server.world().all<MarchingTroop>(), [&](auto& march) {
      return march.roleId == comrade && march.kind == TROOP_GUARDING && march.targetId == anna.id;
    });
  };
  // In the first round the tanks stay and nobody needs to help; in the second they are gone while
  // the attack is coming. The flag also picks a different attacker each time.
  for (const bool leaves : {false, true}) {
    server.change(firstStandInId + leaves, [&](Player& p) {
      act(p, marchRequest(TROOP_PLAYER, homeOf(anna), strongestLineUp(p.state())));
    });
    server.pass(15);
    EXPECT_FALSE(isGuarded());
    // Done after the attack has set out, so the comrade has to notice a change during the march
    // and not only the start of an attack.
    if (leaves) server.change(anna.id, [](Player& p) { p.get<Armory>().stock.clear(); });
    server.pass(wholeWay);
    EXPECT_EQ(isGuarded(), leaves);
    server.pass(wholeWay);
  }
}

TEST_F(Marching, ABaseMovesOnlyToAFreeTileAndThoseWhoLookSeeIt) {
  const auto former = homeOf(anna);
  boris.ask(MapViewPlayerReq{former});
  // Among the refused tiles are a mine, another base, a tile beside the world boss, the sea and a
  // number outside the map.
  for (const auto pos : {ironMine, homeOf(boris), WORLD_BOSS_POS + 1, 44045, 0, 50100, 80020, -1})
    EXPECT_EQ(anna.ask(BaseRelocateReq{pos}).refusal(), Code::TileTaken) << pos;
  anna.ask(BaseRelocateReq{50051}).get<BaseRelocateRsp>();
  const auto pushes = boris.heard().all<MapViewPlayerNotify>();
  // Boris looks at the region and gets two notices in this order: the old tile becomes empty, then
  // the base appears on the new one.
  ASSERT_EQ(pushes.size(), 2);
  EXPECT_EQ(pushes[0].mapViewDataList[0].pos, former);
  EXPECT_EQ(pushes[0].mapViewDataList[0].type, TILE_EMPTY);
  EXPECT_EQ(pushes[1].mapViewDataList[0].playerId, anna.id);
}

TEST_F(Marching, ABaseThatStandsInTheSeaSinceTheMapsHaveChangedIsBroughtAshore) {
  constexpr std::int32_t sea = 50100;
  const auto onLand = homeOf(boris);
  // Writes the tile directly, as a request to move there would be refused.
  server.change(anna.id, [](Player& p) { p.role.zuoBiao = sea; });
  server.restart();
  EXPECT_TRUE(tileMap().admitsBase(homeOf(anna)));
  // The base goes to land nearby, while the base of Boris, which stood well, must keep its place.
  EXPECT_LT(WorldUtil::getTileDistance(homeOf(anna), sea), 20);
  EXPECT_EQ(homeOf(boris), onLand);
}

TEST_F(Marching, ARewardInTheMailIsPaidOnceAndSurvivesAFullBox) {
  server.change(anna.id, [](Player& p) {
    sendMail(p, {.cfgId = 2, .items = {{ITEM_GOLD, 7}}});
    // Together with the reward these are more letters than the box keeps. The reward is the oldest
    // and would be the first to go if age alone decided.
    for (int i = 0; i < 120; ++i) sendMail(p, {.cfgId = 3, .args = {"b"}});
  });
  const auto id = anna.heard().all<MailInfoNotify>().at(0).mailList.at(0).id;
  const auto gold = roleOf(anna).jinBi;
  anna.ask(ReadMailReq{AllMail});
  EXPECT_EQ(anna.ask(DelMailReq{id}).refusal(), Code::MailHasAttachment);
  // The deletion names 100 letters and leaves out the one whose reward has not been fetched, as
  // the next request still pays it.
  EXPECT_EQ(anna.ask(DelMailReq{0, AllMail}).get<DelMailRsp>().delIdList.size(), 100);
  anna.ask(GetMailRewardReq{id});
  EXPECT_EQ(anna.ask(GetAllAttachmentReq{}).refusal(), Code::NothingAttached);
  EXPECT_EQ(roleOf(anna).jinBi - gold, 7);
}

TEST_F(Marching, RobbersCampNearWhoeverLooksAtTheMapAndLoseWhatTheyHave) {
  constexpr std::int32_t withBox = 430011;
  // Looking at the map is itself part of the test: camps appear near players who look, so some
  // calls drop the result.
  const auto camps = [&] {
    auto seen = anna.ask(MapViewPlayerReq{homeOf(anna), 0, WorldMap}).get<MapViewPlayerRsp>();
    std::erase_if(seen.mapViewDataList, [](auto& each) { return each.type != TROOP_ROBBER; });
    return seen.mapViewDataList;
  };
  // Level 9 gets no camp after an hour, level 10 gets one.
  server.change(anna.id, [](Player& p) { p.role.dengJi = 9; });
  camps();
  server.pass(3600);
  EXPECT_TRUE(camps().empty()) << "he is too young";
  server.change(anna.id, [](Player& p) { p.role.dengJi = 10; });
  camps();
  server.pass(3600);
  ASSERT_EQ(camps().size(), 1U);
  EXPECT_EQ(send(boris, TROOP_ROBBER, homeOf(boris)).refusal(), Code::TargetGone);

  anna.ask(CheatReq{"robbers box"});
  const auto camp = camps().at(0);
  ASSERT_EQ(camp.playerId, withBox);
  const auto gems = roleOf(anna).baoShi;
  server.change(anna.id, [](Player& p) { p.get<Armory>().stock = {{tank, 600}}; });
  // The strongest line-up from 600 tanks, as this camp has to be beaten for its gems.
  const auto everybody = strongestLineUp(stateOf(anna));
  ASSERT_EQ(anna.ask(marchRequest(TROOP_ROBBER, camp.pos, everybody)).refusal(), 0);
  server.pass(2 * wholeWay);
  EXPECT_GT(roleOf(anna).baoShi, gems);
  EXPECT_TRUE(camps().empty());
  // A beaten camp is not replaced at once, but a new one stands there five hours later.
  server.pass(5 * 3600);
  EXPECT_EQ(camps().size(), 1U) << "others come";
}

TEST_F(Marching, RobbersWaitForTheTroopsThatMarchToThem) {
  anna.ask(MapViewPlayerReq{homeOf(anna), 0, WorldMap});
  const auto camp = anna.cheat("robbers").last<MapViewPlayerNotify>().mapViewDataList.at(0).pos;
  // One second before the camp's time of twelve hours is up. Anna sets out in that second, and her
  // march keeps the camp there.
  server.pass(12 * 3600 - 1);
  ASSERT_EQ(send(anna, TROOP_ROBBER, camp, 1).refusal(), 0);
  server.pass(2);
  // The time is over by now, but while the camp waits for Anna others may still march to it.
  ASSERT_EQ(send(boris, TROOP_ROBBER, camp, 1).refusal(), 0);
  server.restart(wholeWay);
  for (const char* account : {"anna", "boris"}) {
    Phone back(server, account);
    EXPECT_EQ(back.ask(ReportBriefReq{}).get<ReportBriefRsp>().reportList.size(), 1) << account;
  }
  // A single tank cannot win, so the camp was not beaten; it goes because no further troop is on
  // its way to it.
  EXPECT_FALSE(objectAt(server.world(), WorldMap, camp)) << "both were beaten, nobody else comes";
}

}  // namespace
}  // namespace server
