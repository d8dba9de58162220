/*
 * Plays wars over cities on a local server: troops march, wars are started and ended by command,
 * and the tests compare the world's records with what three players are told. Many tests grant a
 * city, wait until its protection is over, send a troop and pass time until it arrives. The order
 * counts, because a protected city refuses attacks and the end of a war turns them back. Reading
 * what a phone has heard also empties it, so tests do that just before the step whose messages
 * they check.
 */
#include "kite/message/chat/chat.h"
#include "kite/message/city/city_expand.h"
#include "kite/message/commander/commander.h"
#include "kite/message/corps/news.h"
#include "kite/message/main/main.h"
#include "kite/message/service/mail.h"
#include "kite/message/world/world.h"
#include "kite/rule/bag/item.h"
#include "kite/rule/city/facility.h"
#include "kite/rule/item_sum.h"
#include "server/answer.h"
#include "server/armory/armory.h"
#include "server/armory/unit_bonus.h"
#include "server/attempts.h"
#include "server/bag/bag.h"
#include "server/city/cities.h"
#include "server/deeds.h"
#include "server/login/ticket.h"
#include "server/phone.h"
#include "server/service/unclaimed.h"
#include "server/ship/ship.h"
#include "server/stand_ins.h"
#include "server/troop/formations.h"
#include "server/world/map.h"
#include "server/world/marches.h"

namespace server {
namespace {

using namespace GameDef;

constexpr std::int32_t millbrook = 360101, northgate = 310101, copperMills = 370301,
                       tidewaterYards = 370201, pinewatch = 310102, freeport = 380101;
constexpr std::int32_t mayor = 10, heavyTank = 11010004;
constexpr double wholeWay = 250;  // seconds, longer than any march here

// Anna and Boris lead a corps each, and Clara is a plain member of Anna's.
struct CityWar : testing::Test {
  LocalServer server;
  Phone anna{server, "anna"}, boris{server, "boris"}, clara{server, "clara"};

  CityWar() {
    // Anna has to come before Clara, who enters the corps that Anna has founded by then.
    for (auto [phone, name] : {std::pair{&anna, "Anna"}, {&boris, "Boris"}, {&clara, "Clara"}}) {
      server.change(phone->id, [&](Player& p) {
        p.role.jueSeMing = name;
        runCommand(p, "setLevel 30");
        p.get<Armory>().stock = {{heavyTank, 2000}};
        giveAll(p, {{20000002, 900000}, {20000003, 900000}, {24000202, 50}});
        // Both branches of the conditional have to be void, hence the cast around the call that
        // founds a corps.
        phone == &clara ? enterCorps(p, corpsOf(anna)) : void(foundCorps(p, name));
      });
    }
    server.pass(60);  // a war that is due at this very second would begin again
    cheat(anna, "stage cityWar 0");
  }
  void cheat(Phone& phone, const std::string& line) {
    server.change(phone.id, [&](Player& p) { runCommand(p, line); });
  }
  void grant(Phone& phone, std::int32_t cityId) {
    cheat(phone, "takeCity " + std::to_string(cityId));
  }
  std::int64_t corpsOf(const Phone& phone) { return roleAt(server.world(), phone.id).junTuanId; }
  const CityRecord& record(std::int32_t cityId) { return cityRecord(server.world(), cityId); }
  // Returns the refusal code, 0 if the troop has left. The sender's phone is emptied first, so
  // whatever it hears later belongs to this march or to something after it. The phones of others
  // keep their messages.
  std::int32_t send(Phone& phone, std::int32_t cityId, std::int32_t kind = TROOP_CITY) {
    phone.heard();
    return phone
        .ask(marchRequest(kind, tileOf(*config<ChengShiCfg>().find(cityId)),
                          strongestLineUp(look(server.world(), phone.id))))
        .refusal();
  }
  // Passes time until one second after the arrival of the first attack on a city that is found:
  // one due at 130 means 31 seconds at time 100. Garrisons on their way are skipped, and without
  // an attack no time passes. The loop is left at once, because passing time can change the
  // marches it runs over.
  void waitForArrival() {
    for (const auto& march : server.world().all<MarchingTroop>())
      if (march.kind == TROOP_CITY) return server.pass(march.until - server.world().now + 1);
  }
  // What Clara gets for guarding Millbrook, which Boris attacks during a war.
  CityRewardInfoRsp settlementOfGarrison() {
    // Anna's corps must hold Millbrook before this is called, since Clara can guard only a city of
    // her own corps. The wait then covers both her march and the protection that came with the
    // city, or Boris would be refused.
    EXPECT_EQ(send(clara, millbrook, TROOP_GUARD), 0);
    server.pass(wholeWay + cityProtection);
    cheat(anna, "stage cityWar 1");
    EXPECT_EQ(send(boris, millbrook), 0);
    waitForArrival();
    cheat(anna, "stage cityWar 0");
    return clara.heard().last<CityRewardInfoRsp>();
  }
  // Gives the kinds of the mails pushed since the phone was last read. A bare call therefore
  // serves to drop older ones.
  static std::vector<std::int32_t> mails(Phone& phone) {
    std::vector<std::int32_t> ids;
    for (const auto& push : phone.heard().all<MailInfoNotify>())
      for (const auto& mail : push.mailList) ids.push_back(mail.cfgId);
    return ids;
  }
  // Asks for the alarms in force now. The pushed messages would also include those that have ended
  // since.
  static std::size_t alarms(Phone& phone) {
    return phone.ask(AtkAlarmReq{}).get<AtkAlarmRsp>().alarmList.size();
  }
  std::int64_t attackBonus(const Phone& phone) {
    return bonusesFor(*config<WuQiCfg>().find(heavyTank), look(server.world(), phone.id))
        .of("gongji");
  }
};

TEST_F(CityWar, ACityIsTakenOnlyInAWarAndIsThenProtected) {
  EXPECT_EQ(send(anna, millbrook), Code::CityWarNotOn);
  cheat(anna, "stage cityWar 1");
  EXPECT_EQ(send(anna, millbrook), 0);
  waitForArrival();
  EXPECT_EQ(record(millbrook).holder, corpsOf(anna));
  // The same city refuses for different reasons: Clara belongs to the corps that holds it, while
  // Boris only has to wait until the protection is over.
  EXPECT_EQ(send(clara, millbrook), Code::TargetIsAlly);
  EXPECT_EQ(send(boris, millbrook), Code::CityProtected);
  server.pass(cityProtection);
  EXPECT_EQ(send(boris, millbrook), 0);
}

TEST_F(CityWar, PrizesAreThoseOfTheCrossServerWarThatIsOnOrComesNext) {
  const auto edition = [&] { return anna.ask(HkfActInfoReq{}).last<HkfActInfoNotity>().num; };
  EXPECT_EQ(edition(), 1);
  // Starting the war must not move the number on, ending it must: 1 before, 1 during, 2 after.
  cheat(anna, "stage crossCityWar 2");
  EXPECT_EQ(edition(), 1);
  cheat(anna, "stage crossCityWar 0");
  EXPECT_EQ(edition(), 2);
}

TEST_F(CityWar, AGarrisonInAWarBaseReadsOfNoMoveWhenTheWarEnds) {
  cheat(anna, "stage crossCityWar 2");
  for (Phone* phone : {&anna, &clara}) EXPECT_EQ(phone->ask(CityJoinInterReq{}).refusal(), 0);
  auto guard = marchRequest(TROOP_GUARD, *basePos(look(server.world(), anna.id), CrossServerMap),
                            strongestLineUp(look(server.world(), clara.id)));
  // The position of Anna's base is one on the cross-server map, so the request has to name that
  // map as well.
  guard.mapId = CrossServerMap;
  EXPECT_EQ(clara.ask(guard).refusal(), 0);
  server.pass(wholeWay);
  clara.heard();
  cheat(anna, "stage crossCityWar 0");
  EXPECT_EQ(mails(clara), std::vector<std::int32_t>());
  // The garrison has been sent back in silence, and all 2000 tanks from the setup are in stock
  // again.
  EXPECT_EQ(look(server.world(), clara.id).get<Armory>().stock.at(heavyTank), 2000);
}

TEST_F(CityWar, ACorpsHearsWhoHasTakenItsCity) {
  grant(anna, pinewatch);
  Phone chat(server);
  chat.ask(ChatRegisterReq{.playerInfo = {clara.id}, .ticket = lineTicket(clara.id)});
  server->change([&](World& world) {
    populate(world);
    passCity(world, *config<ChengShiCfg>().find(pinewatch), corpsOf(boris),
             standIns(world).front());
  });
  EXPECT_EQ(chat.heard().get<ChatNotify>().chatData.channel, CorpsChannel);
}

TEST_F(CityWar, AScoutReportTellsAllThatARaidWouldTakeOnce) {
  for (const auto id : {millbrook, freeport}) {
    grant(anna, id);
    const auto& city = *config<ChengShiCfg>().find(id);
    const auto report = boris.ask(CityScoutReq{.pos = tileOf(city)}).get<CityScoutRsp>();
    // Resources have fields of their own beside the item list. Comparing the sums finds both a
    // kind that is left out and one that is told in both places.
    auto told = report.baoshi + report.tie + report.you + report.tong + report.gui;
    for (const auto& item : fromRewardList(report.itemList)) told += item.count;
    std::int64_t loot = 0;
    for (const auto& item : lootOf(server.world(), city)) loot += item.count;
    EXPECT_EQ(told, loot) << id;
  }
}

TEST_F(CityWar, NoAlarmCallsThoseWhoCannotDefendTheCity) {
  for (const auto id : {millbrook, pinewatch}) grant(anna, id);
  server.pass(cityProtection);
  cheat(clara, "setLevel 19");
  ASSERT_EQ(send(boris, millbrook), 0);
  EXPECT_TRUE(clara.heard().all<AtkAlarmNotify>().empty());
  // No march takes longer than 250 seconds, so 500 cover the way there and back, and Boris has his
  // troop again for the second attack.
  server.pass(2 * wholeWay);
  cheat(anna, "stage cityWar 1");
  anna.heard();
  ASSERT_EQ(send(boris, pinewatch), 0);
  EXPECT_TRUE(anna.heard().all<AtkAlarmNotify>().empty()) << "a branch city takes no garrisons";
}

TEST_F(CityWar, AnAlarmIsOnlyForThoseWhoHaveACityToDefend) {
  grant(anna, millbrook);
  server.pass(cityProtection);
  cheat(anna, "stage cityWar 1");
  ASSERT_EQ(send(boris, millbrook), 0);
  const auto corpsId = corpsOf(anna);
  EXPECT_EQ(alarms(clara), 1);
  // The attack stays on its way while Clara leaves and returns. Her list has to follow her present
  // membership, not who belonged to the corps when the troop set out.
  server.change(clara.id, leaveCorps);
  EXPECT_EQ(alarms(clara), 0);
  server.change(clara.id, [=](Player& p) { enterCorps(p, corpsId); });
  EXPECT_EQ(alarms(clara), 1);
  cheat(anna, "stage cityWar 0");
  EXPECT_EQ(alarms(clara), 0) << "the attack turns back";
}

TEST_F(CityWar, ARaidEndsTheAlarmForTheNextSinceItProtectsTheCity) {
  Phone dora(server, "dora");
  server.change(dora.id, [this](Player& p) {
    runCommand(p, "setLevel 30");
    p.get<Armory>().stock = {{heavyTank, 2000}};
    enterCorps(p, corpsOf(boris));
  });
  grant(anna, millbrook);
  server.pass(cityProtection);
  for (Phone* raider : {&boris, &dora}) {
    ASSERT_EQ(send(*raider, millbrook), 0);
    server.pass(20);
  }
  // Drops the alarms raised when the two raids set out. Of the two messages expected next, one is
  // for the raid that arrives and one for the raid that is still coming, which can no longer
  // succeed.
  clara.heard();
  waitForArrival();
  EXPECT_EQ(clara.heard().all<AtkAlarmNotify>().size(), 2);
}

TEST_F(CityWar, ARaidBetweenWarsTakesLootAndProsperityButNotTheCity) {
  grant(anna, millbrook);
  server.pass(cityProtection);
  // No war is on, yet the attack is accepted, because the city has a holder and can be raided. In
  // the first test the same city without a holder refuses with CityWarNotOn.
  ASSERT_EQ(send(boris, millbrook), 0);
  for (Phone* member : {&anna, &clara})
    EXPECT_EQ(member->heard().get<AtkAlarmNotify>().alarmInfo.at(0).atkerName, "Boris");
  waitForArrival();
  EXPECT_EQ(record(millbrook).holder, corpsOf(anna));
  EXPECT_GT(record(millbrook).damage, 0);
  EXPECT_GT(anna.ask(CityBonusReq{}).get<CityBonusRsp>().cityBonusList.at(0).ttlRob, 0);
  const auto news = anna.ask(CorpsMinQingReq{}).get<CorpsMinQingRsp>().infoList;
  EXPECT_EQ(news.at(0).id, NewsCityRaided) << "so that members who were away know it too";
}

// Nobody can order repairs in a trade port.
TEST_F(CityWar, OnlyCenterCitiesStayDamagedAfterTheNextWar) {
  for (const auto id : {millbrook, freeport}) {
    grant(anna, id);
    server.change(anna.id, [=](Player& p) { changeCity(p.world, id).damage = 1000; });
  }
  // The start of the next war clears the damage of Freeport, while Millbrook keeps its 1000 until
  // somebody orders repairs.
  cheat(anna, "stage cityWar 1");
  EXPECT_EQ(record(millbrook).damage, 1000);
  EXPECT_EQ(record(freeport).damage, 0);
  server.change(anna.id, [](Player& p) {
    populateBy(p.world, 1);
    Player standIn(p.world, firstStandInId);
    enterCorps(standIn, p.role.junTuanId);
    makeChief(p.world, changeCorps(p), standIn.id);
  });
  cheat(anna, "stage cityWar 0");
  EXPECT_EQ(record(millbrook).damage, 0) << "a stand-in chief orders the repairs";
}

TEST_F(CityWar, AMailTellsWhyATroopReturnsWithoutABattle) {
  cheat(anna, "stage cityWar 1");
  const auto energy = roleAt(server.world(), anna.id).csNengLiang;
  ASSERT_EQ(send(anna, millbrook), 0);
  // Boris's corps gets the city while Anna's troop is on its way, so the troop finds it newly
  // protected on arrival and turns round without a battle.
  grant(boris, millbrook);
  const auto expectMail = [this] {
    anna.heard();
    waitForArrival();
    const auto mails = anna.heard().get<MailInfoNotify>().mailList;
    ASSERT_EQ(mails.size(), 1u);
    EXPECT_EQ(mails[0].cfgId, 1502);
  };
  expectMail();
  EXPECT_EQ(roleAt(server.world(), anna.id).csNengLiang, energy) << "the attack is given back";
  server.pass(wholeWay + cityProtection);
  ASSERT_EQ(send(anna, millbrook), 0);
  // The war ends during the march. The helper drops what has been heard up to then, so the mail
  // has to come when the troop would have arrived.
  cheat(anna, "stage cityWar 0");
  expectMail();
  EXPECT_EQ(record(millbrook).damage, 0) << "an attack of the war must not become a raid";
}

TEST_F(CityWar, ACorpsMeetsAtACityWithThoseWhoseLevelAllowsIt) {
  while (weekdayOf(dayOf(server.world())) != 6) server.pass(secondsOfDay);
  cheat(anna, "stage cityWar 1");
  server.change(anna.id, [](Player& p) {
    populateBy(p.world, 3);
    for (const int number : {0, 1, 2}) {
      Player standIn(p.world, firstStandInId + number);
      // Number 1 is one level short of what an attack needs, which is why only numbers 0 and 2 are
      // among the attackers at the end.
      standIn.role.dengJi = number == 1 ? cityWarLevel - 1 : cityWarLevel;
      enterCorps(standIn, p.role.junTuanId);
    }
    makeChief(p.world, changeCorps(p), firstStandInId);
    const auto& nearest = *config<ChengShiCfg>().find(tidewaterYards);
    // Anna stands right beside Tidewater Yards, so distance alone would pick that city. Her corps
    // is about to hold another factory city, which has to rule it out.
    p.role.zuoBiao = freeTileNear(p.world, WorldMap, tileOf(nearest));
  });
  grant(anna, copperMills);
  anna.heard();
  cheat(anna, "habit cityRally");
  const auto called = anna.heard().get<CityWarArmyAssemblyNotify>().cityId;
  EXPECT_NE(called, 0);
  EXPECT_NE(called, tidewaterYards) << "it would cost the corps its own factory city";
  grant(boris, called);
  anna.heard();
  // After the first 181 seconds there is a new call but no march yet, and after the second the
  // troops are under way.
  server.pass(181);
  const auto next = anna.heard().get<CityWarArmyAssemblyNotify>().cityId;
  EXPECT_NE(next, called) << "others have just taken it";
  EXPECT_EQ(std::ranges::distance(server.world().all<MarchingTroop>()), 0);
  server.pass(181);  // the others leave Anna time to be there, too
  std::set<RoleId> attackers;
  for (const auto& march : server.world().all<MarchingTroop>()) attackers.insert(march.roleId);
  EXPECT_EQ(attackers, (std::set<RoleId>{firstStandInId, firstStandInId + 2}));
}

TEST_F(CityWar, TheStrongestAreCalledToACityEvenWhileTheChiefIsAway) {
  while (weekdayOf(dayOf(server.world())) != 6) server.pass(secondsOfDay);
  cheat(anna, "stage cityWar 1");
  server.change(anna.id, [](Player& p) {
    p.role.dengJi = 90;
    populateBy(p.world, 2);
    for (const auto id : {firstStandInId, firstStandInId + 1}) {
      Player standIn(p.world, id);
      standIn.role.dengJi = cityWarLevel;
      enterCorps(standIn, p.role.junTuanId);
    }
    makeChief(p.world, changeCorps(p), firstStandInId);
    // Without ships the chief cannot take part in an attack, and the corps must be called all the
    // same.
    Player(p.world, firstStandInId).get<Fleet>().ships.clear();
  });
  anna.heard();
  cheat(anna, "habit cityRally");
  EXPECT_NE(anna.heard().get<CityWarArmyAssemblyNotify>().cityId, 0);
}

TEST_F(CityWar, EnergyIsSoldInAWarAtARisingPrice) {
  const PlayerBuyEnergyReq purchase{cityEnergyKind(WorldMap)};
  EXPECT_EQ(anna.ask(purchase).refusal(), Code::CityWarNotOn);
  cheat(anna, "stage cityWar 1");
  // The five purchases cost 300 of this gold, so the refusal after them comes from the end of the
  // offers and not from an empty purse.
  server.change(anna.id, [](Player& p) { give(p, ITEM_GOLD, 1000); });
  anna.heard();
  // This has to be a copy. A reference would follow the purchases and make both differences below
  // zero.
  const auto before = roleAt(server.world(), anna.id);
  for (const auto& offer : config<CsNengLiangCfg>())
    EXPECT_EQ(anna.ask(purchase).get<CityWarStateNotify>().energyBought, offer.id);
  EXPECT_EQ(anna.ask(purchase).refusal(), Code::Impossible);
  const auto& after = roleAt(server.world(), anna.id);
  EXPECT_EQ(after.csNengLiang - before.csNengLiang, 25);
  EXPECT_EQ(before.jinBi - after.jinBi, 20 + 40 + 60 + 80 + 100);
}

TEST_F(CityWar, AFactoryCityFallsOnlyToATroopThatHoldsOut) {
  cheat(anna, "stage cityWar 1");
  // The recalled troop has to come first, because after the other round the city belongs to Anna's
  // corps and could not be attacked by her again.
  for (const bool isRecalled : {true, false}) {
    ASSERT_EQ(send(anna, copperMills), 0);
    waitForArrival();
    ASSERT_EQ(record(copperMills).occupier, corpsOf(anna));
    if (isRecalled) anna.ask(TaskTroopReturnReq{record(copperMills).occupyingTroop});
    server.pass(wholeWay);
    EXPECT_EQ(record(copperMills).occupier, 0);
    EXPECT_EQ(record(copperMills).holder, isRecalled ? 0 : corpsOf(anna));
  }
}

TEST_F(CityWar, WhoeverIsTakingAFactoryCityReadsOnlyWhatBecomesOfTheirOwnTroop) {
  constexpr std::int32_t notTakenMail = 1503;
  grant(anna, copperMills);
  server.pass(cityProtection);
  // The round in which the war ends comes first, since it leaves the city with Anna's corps for
  // the second one. There she gives it up while Boris is taking it, so his troop goes on
  // undisturbed, he gets no mail about it, and the city becomes his.
  for (const bool warEnds : {true, false}) {
    cheat(anna, "stage cityWar 1");
    ASSERT_EQ(send(boris, copperMills), 0);
    waitForArrival();
    ASSERT_EQ(record(copperMills).occupier, corpsOf(boris));
    mails(boris);
    warEnds ? cheat(anna, "stage cityWar 0") : void(anna.ask(CityAbandonReq{copperMills}));
    EXPECT_EQ(mails(boris), warEnds ? std::vector{notTakenMail} : std::vector<std::int32_t>{});
    server.pass(wholeWay);
    EXPECT_EQ(record(copperMills).holder, corpsOf(warEnds ? anna : boris));
  }
}

TEST_F(CityWar, AStandInCostsTheCorpsNoFactoryCity) {
  cheat(anna, "stage cityWar 1");
  server.change(anna.id, [](Player& p) {
    populateBy(p.world, 1);
    Player standIn(p.world, firstStandInId);
    standIn.role.dengJi = cityWarLevel;
    standIn.get<Armory>().stock = {{heavyTank, 20000}};
    enterCorps(standIn, p.role.junTuanId);
  });
  for (const bool isTakenOnTheWay : {false, true}) {
    server.change(firstStandInId, [](Player& p) {
      act(p, marchRequest(TROOP_CITY, tileOf(*config<ChengShiCfg>().find(tidewaterYards)),
                          strongestLineUp(p.state())));
    });
    if (isTakenOnTheWay) grant(anna, copperMills);
    // Taking the first march is enough, because the troop of the round before is home by now and
    // no other player has sent one.
    const auto& troop = *server.world().all<MarchingTroop>().begin();
    server.pass(troop.until - server.world().now + 1);
    ASSERT_EQ(record(tidewaterYards).occupier, isTakenOnTheWay ? 0 : corpsOf(anna));
    if (!isTakenOnTheWay) grant(anna, copperMills);
    server.pass(1200);  // until the troop is home
    EXPECT_EQ(record(copperMills).holder, corpsOf(anna));
    EXPECT_EQ(record(tidewaterYards).occupier, 0);
    // Gives the city up so that the second round again starts without a factory city.
    if (!isTakenOnTheWay) anna.ask(CityAbandonReq{copperMills});
    server.pass(cityProtection);
  }
}

TEST_F(CityWar, AnAlarmEndsWhenTheCorpsGivesTheFactoryCityUp) {
  grant(anna, copperMills);
  server.pass(cityProtection);
  cheat(anna, "stage cityWar 1");
  for (const bool isOccupied : {false, true}) {
    // In the second round the corps no longer holds the city, but a troop of Anna's is taking it.
    // That is enough for an alarm, and giving up has to end this claim as well.
    if (isOccupied) {
      server.pass(wholeWay + cityProtection);
      ASSERT_EQ(send(anna, copperMills), 0);
      waitForArrival();
    }
    ASSERT_EQ(send(boris, copperMills), 0);
    EXPECT_EQ(alarms(clara), 1);
    EXPECT_EQ(anna.ask(CityAbandonReq{copperMills}).refusal(), 0);
    EXPECT_EQ(alarms(clara), 0);
    // Brings the tanks back at once, so that Boris can attack again in the next round.
    server.change(boris.id, [](Player& p) { bringHome(p, WorldMap); });
  }
}

TEST_F(CityWar, TheSettlementOutlivesARestartAndIsPaidOnce) {
  cheat(anna, "stage cityWar 1");
  send(anna, millbrook);
  waitForArrival();
  cheat(anna, "stage cityWar 0");
  server.restart();
  // The phones connect anew after the restart, so the settlement can only come from what the
  // server has kept.
  Phone again(server, "anna"), idle(server, "clara");
  const auto settlement = again.ask(HkfActInfoReq{}).get<CityRewardInfoRsp>();
  EXPECT_EQ(std::tuple(settlement.rank, settlement.cityId, settlement.isLeader),
            std::tuple(1, millbrook, 1));
  const RewardReminderDrawReq claim{MOD_REWARDS_CITY_BATTLE_ID};
  const auto gold = roleAt(server.world(), again.id).jinBi;
  EXPECT_EQ(again.ask(claim).refusal(), 0);
  // A second claim finds nothing left, and Clara, who took no part in the war, never had anything
  // to claim.
  EXPECT_NE(again.ask(claim).refusal(), 0);
  EXPECT_NE(idle.ask(claim).refusal(), 0);
  EXPECT_EQ(roleAt(server.world(), again.id).jinBi - gold, 100 + 10 + 20);  // rank, city, leader

  const auto fight = [&] {
    for (const auto* stage : {"stage cityWar 1", "stage cityWar 0"})
      server.change(again.id, [&](Player& p) {
        addCityMerit(p, WorldMap, 1);  // too little for a contribution
        runCommand(p, stage);
      });
  };
  fight();
  fight();  // what wasn't claimed by then comes by mail
  auto mails = again.ask(MailInfoReq{}).get<MailInfoRsp>().mailList;
  std::erase_if(mails, [](auto& mail) { return mail.cfgId != formerWarMail; });
  ASSERT_EQ(mails.size(), 1);
  // The merit was too little for a contribution, and the mail has to leave that reward out instead
  // of listing it with a count of 0.
  EXPECT_EQ(std::ranges::count(mails[0].itemList, 0, &ItemCount::count), 0);
}

TEST_F(CityWar, GoverningRequiresTheCityAndThePost) {
  grant(anna, millbrook);
  server.change(anna.id, [](Player& p) { changeCity(p.world, millbrook).damage = 1000; });
  // Boris is from another corps and Clara has no post, so both are asked before Anna. Her success
  // changes the city, after which the same request would be refused for another reason.
  const auto expectOnlyChief = [&](auto request) {
    SCOPED_TRACE(typeName<decltype(request)>());
    EXPECT_EQ(boris.ask(request).refusal(), Code::CityNotOurs);
    EXPECT_NE(clara.ask(request).refusal(), 0);
    EXPECT_EQ(anna.ask(request).refusal(), 0);
  };
  const auto seen = prosperityOf(server.world(), *config<ChengShiCfg>().find(millbrook));
  expectOnlyChief(CityRecoveryReq{1, millbrook, seen});
  // The request still carries the prosperity from before the repair. Since that has changed, it
  // counts as outdated and does not repair twice.
  EXPECT_EQ(anna.ask(CityRecoveryReq{1, millbrook, seen}).refusal(), Code::SomebodyWasFaster);
  EXPECT_EQ(anna.ask(CityEpBuildUpLevelReq{millbrook, FacilityDefense, 1}).refusal(),
            Code::CityHallTooLow);
  const CityEpBuildUpLevelReq firstHall{millbrook, FacilityHall, 1};
  expectOnlyChief(firstHall);
  EXPECT_EQ(clara.heard().get<CityEpBuildInfoRsp>().id, millbrook);
  EXPECT_EQ(anna.ask(firstHall).refusal(), Code::SomebodyWasFaster);
  expectOnlyChief(CitySetOffcieReq{mayor, clara.id, 0});
  EXPECT_EQ(anna.ask(CitySetOffcieReq{mayor, boris.id, 0}).refusal(), Code::Impossible);
  EXPECT_EQ(boris.ask(CityTaxReq{millbrook}).refusal(), Code::CityNotOurs);
  EXPECT_EQ(anna.ask(CityNationMailReq{"Hello", mayor}).refusal(), Code::CityNotPresident);
}

TEST_F(CityWar, EachMemberCollectsOnceInEachTaxHour) {
  grant(anna, millbrook);
  const auto now = server.world().now;
  // Goes to one o'clock of the next day, whatever the time is now. The loop then asks at 1, 2, 3
  // and 4 o'clock, of which the first and the last are tax hours.
  server.pass(timeOn(dayOf(now) + 1, secondsOfHour) - now);
  const auto gained = [&] { return counted(look(server.world(), clara.id), Deed::Gained); };
  for (const auto expected : {0, Code::CityNoTax, Code::CityNoTax, 0}) {
    const auto before = gained();
    EXPECT_EQ(clara.ask(CityTaxReq{0}).refusal(), expected);
    EXPECT_EQ(gained() > before, expected == 0);
    // This is refused even in a tax hour, because the request just before it has already
    // collected.
    EXPECT_EQ(clara.ask(CityTaxReq{millbrook}).refusal(), Code::CityNoTax);
    server.pass(secondsOfHour);
  }
}

TEST_F(CityWar, ADayHasItsLimits) {
  constexpr std::int32_t capital = 300101, president = 1;
  // A repair is refused if the prosperity has changed from what the player saw. This figure is far
  // above any real one, so four requests in a row are not stopped for that reason.
  constexpr std::int64_t anyProsperity = 1'000'000'000;
  for (const auto id : {millbrook, capital}) grant(anna, id);
  // Clara visits a different pub each time, so it is the limit of the day that stops her third
  // visit and not a seat that is taken.
  for (const auto id : pubCityIds) {
    grant(boris, id);
    server.change(boris.id,
                  [=](Player& p) { changeCity(p.world, id).facilities[FacilityPub] = 1; });
  }
  server.change(anna.id, [](Player& p) {
    changeCity(p.world, millbrook).damage = config<ChengShiCfg>().find(millbrook)->prosperity;
  });
  const auto repair = [](std::int32_t type) {
    return frame(CityRecoveryReq{type, millbrook, anyProsperity});
  };
  const auto write = frame(CityNationMailReq{"Hello"});
  const auto sitDown = [](std::int32_t cityId) { return frame(CityEpJoinPubReq{cityId, 0, 1}); };
  // The requests are made in this order. Three repairs use up the day while the unlimited kind
  // still works, and Anna has to become president before her three mails.
  expectRefusals({{anna, repair(1), 0},
                  {anna, repair(1), 0},
                  {anna, repair(1), 0},
                  {anna, repair(1), Code::CityNoRepairsLeft},
                  {anna, repair(unlimitedCityRepair), 0},
                  {anna, frame(CitySetOffcieReq{president, anna.id, 0}), 0},
                  {anna, write, 0},
                  {anna, write, 0},
                  {anna, write, 0},
                  {anna, write, Code::CityNoMailsLeft},
                  {clara, sitDown(pubCityIds[0]), 0},
                  {clara, sitDown(pubCityIds[1]), 0},
                  {clara, sitDown(pubCityIds[2]), Code::CityPubVisitsUsed}});
}

TEST_F(CityWar, AnOfficeServesOneMemberAnHour) {
  grant(anna, millbrook);
  // The rate is 0 straight after every appointment, the first one included. Passing the post
  // around therefore gains nothing, and it takes an hour in office before the rate rises.
  for (Phone* holder : {&clara, &anna, &clara}) {
    anna.ask(CitySetOffcieReq{mayor, holder->id, 0});
    EXPECT_EQ(officeTaxRate(server.world(), holder->id), 0);
  }
  server.pass(secondsOfHour);
  EXPECT_GT(officeTaxRate(server.world(), clara.id), 0);
}

TEST_F(CityWar, WhoeverChangesCorpsHasNoShareInWhatHadBegunBefore) {
  grant(boris, millbrook);
  const auto now = server.world().now;
  // One minute past one lies inside a tax hour, so what stops Clara is that she joined after it
  // had begun.
  server.pass(timeOn(dayOf(now) + 1, secondsOfHour + 60) - now);
  const auto change = [this] {
    server.change(clara.id, leaveCorps);
    server.change(clara.id, [this](Player& p) { enterCorps(p, corpsOf(boris)); });
  };
  change();
  EXPECT_EQ(clara.ask(CityTaxReq{0}).refusal(), Code::CityNoTax);

  cheat(anna, "stage cityWar 1");
  // Puts the second change a second after the start of the war, so that the two times can be told
  // apart. She returns to the same corps with her 100 merit and still has no share.
  server.pass(1);
  server.change(clara.id, [](Player& p) { addCityMerit(p, WorldMap, 100); });
  change();
  cheat(anna, "stage cityWar 0");
  EXPECT_TRUE(clara.heard().last<CityRewardInfoRsp>().gxWpList.empty());
}

TEST_F(CityWar, AGarrisonThatOnlyStaysEarnsMeritOnce) {
  grant(anna, millbrook);
  ASSERT_EQ(send(clara, millbrook, TROOP_GUARD), 0);
  server.pass(wholeWay);
  // The garrison stays where it is through two wars. The first settles its merit for being there,
  // the second has nothing new to settle.
  for (const std::size_t settlements : {1, 0}) {
    clara.heard();
    cheat(anna, "stage cityWar 1");
    cheat(anna, "stage cityWar 0");
    EXPECT_EQ(clara.heard().all<CityRewardInfoRsp>().size(), settlements);
  }
}

TEST_F(CityWar, AGarrisonThatIsOverrunHasItsShareInTheOtherCities) {
  constexpr std::int32_t ranger = 11010001;
  // Millbrook falls to Boris during the war. Northgate stays with the corps, and the share that is
  // checked below comes from there.
  for (const auto id : {millbrook, northgate}) grant(anna, id);
  server.change(clara.id, [=](Player& p) { p.get<Armory>().stock = {{ranger, 1}}; });
  const auto settlement = settlementOfGarrison();
  EXPECT_EQ(settlement.gj, 0) << "it destroyed nothing";
  EXPECT_FALSE(settlement.gxWpList.empty());
}

TEST_F(CityWar, OfTwoWithTheSameMeritTheOneWhoHadItFirstLeads) {
  cheat(anna, "stage cityWar 1");
  // Boris has his merit a minute earlier although his phone was created after Anna's, so the order
  // in which the players joined cannot explain the result.
  for (Phone* player : {&boris, &anna}) {
    server.pass(60);
    server.change(player->id, [](Player& p) { addCityMerit(p, WorldMap, 100); });
  }
  cheat(anna, "stage cityWar 0");
  EXPECT_EQ(boris.heard().last<CityRewardInfoRsp>().rank, 1);
}

TEST_F(CityWar, AGarrisonEarnsMeritForThePowerThatItDestroys) {
  // This is the same course of events as with the single ranger, but Clara now guards with the
  // tanks from the setup, which destroy something before they lose.
  grant(anna, millbrook);
  const auto settlement = settlementOfGarrison();
  EXPECT_GT(settlement.jg, 0);
  EXPECT_GT(settlement.gj, 50) << "more than for having come";
}

TEST_F(CityWar, OnlyOfficialsOfItsCorpsCommandTheTroopsOfOthersInACity) {
  grant(anna, millbrook);
  ASSERT_EQ(send(anna, millbrook, TROOP_GUARD), 0);
  server.pass(wholeWay);
  const auto pos = tileOf(*config<ChengShiCfg>().find(millbrook));
  const auto dismiss = frame(RepatriateGarrisonReq{anna.id, InCity, pos}),
             rest = frame(SetGarrisonStateReq{anna.id, GarrisonWaits, InCity, pos});
  // Anna changes the state of the garrison before she dismisses it, since afterwards there would
  // be no troop left to command.
  expectRefusals({{clara, dismiss, Code::Impossible},
                  {clara, rest, Code::Impossible},
                  {boris, dismiss, Code::TroopMovedOn},
                  {boris, rest, Code::TroopMovedOn},
                  {anna, rest, 0},
                  {anna, dismiss, 0}});
}

TEST_F(CityWar, AnAttackTakesALevelAndEnergy) {
  cheat(anna, "stage cityWar 1");
  // Both kinds of energy are emptied for the refusal. After that a single point of csNengLiang is
  // enough, with the other kind still at 0.
  server.change(anna.id, [](Player& p) { p.role.csNengLiang = p.role.nengLiang = 0; });
  EXPECT_EQ(send(anna, millbrook), Code::NoEnergy);
  server.change(anna.id, [](Player& p) { p.role.csNengLiang = 1; });
  EXPECT_EQ(send(anna, millbrook), 0);
  server.change(boris.id, [](Player& p) { p.role.dengJi = cityWarLevel - 1; });
  EXPECT_EQ(send(boris, northgate), Code::CityLevelTooLow);
}

TEST_F(CityWar, BonusesAndGarrisonsGoWithTheCity) {
  const auto plain = attackBonus(clara);
  grant(anna, millbrook);
  clara.heard();
  grant(anna, pinewatch);
  EXPECT_FALSE(clara.heard().get<CityUnitBonusNotify>().list.empty());
  anna.ask(CitySetOffcieReq{mayor, clara.id, 0});
  ASSERT_EQ(send(clara, millbrook, TROOP_GUARD), 0);
  server.pass(wholeWay);
  // Millbrook with the post of mayor adds 200 and Pinewatch 150. Once Millbrook is lost only the
  // 150 remain, and they go too when Clara leaves the corps.
  EXPECT_EQ(attackBonus(clara) - plain, 200 + 150);
  constexpr std::int32_t cityLostMail = 16;
  mails(clara);
  grant(boris, millbrook);
  EXPECT_EQ(std::ranges::count(mails(clara), cityLostMail), 1) << "why her troop comes home";
  EXPECT_EQ(attackBonus(clara) - plain, 150);
  EXPECT_TRUE(server.world().all<MarchingTroop>().begin()->isHomeward);
  server.change(clara.id, leaveCorps);
  EXPECT_EQ(attackBonus(clara), plain);
  // Clara has left, so Anna is the last member. When she goes as well, the corps ends and its city
  // is without a holder.
  ASSERT_EQ(send(anna, pinewatch, TROOP_GUARD), 0);
  server.pass(wholeWay);
  mails(anna);
  server.change(anna.id, leaveCorps);
  EXPECT_EQ(record(pinewatch).holder, 0);
  EXPECT_EQ(std::ranges::count(mails(anna), cityLostMail), 0) << "she has ended the corps herself";
}

TEST_F(CityWar, UpgradedBarracksStationBetterUnitsOfTheChosenKind) {
  constexpr std::int32_t rifles = 15012, guards = 11020004;
  const auto upgrade = [&](std::int32_t level) {
    server.change(anna.id, [=](Player& p) {
      changeCity(p.world, northgate).facilities[FacilityDefense] = level;
    });
  };
  grant(anna, northgate);
  upgrade(1);
  // The kind is chosen while the barracks are at level 1 and not chosen again. At level 5 the same
  // choice has to lead to the better unit.
  EXPECT_EQ(anna.ask(CityEpSetDefendReq{northgate, rifles}).refusal(), 0);
  upgrade(5);
  const auto militia = militiaOf(server.world(), *config<ChengShiCfg>().find(northgate));
  EXPECT_EQ(describe(militia.back().units().at(0)), describe(WeaponUnit{1, guards, 85}));
}

TEST_F(CityWar, OneOfSeveralGarrisonsOfAPlayerIsSentHome) {
  grant(anna, millbrook);
  ASSERT_EQ(send(clara, millbrook, TROOP_GUARD), 0);
  server.pass(wholeWay);
  server.change(clara.id, [](Player& p) {
    // The troop is copied by value before another is added, because adding may move the stored
    // ones. The copy then takes over the new id, so that overwriting the new troop keeps its id
    // unique.
    auto copy = *p.world.all<MarchingTroop>().begin();
    auto& second = p.world.all<MarchingTroop>().add();
    copy.id = second.id;
    second = copy;
  });
  const auto pos = tileOf(*config<ChengShiCfg>().find(millbrook));
  const auto garrisons = [&] {
    return anna.ask(GarrisonListReq{InCity, pos}).get<GarrisonListRsp>().garrisonList;
  };
  ASSERT_EQ(garrisons().size(), 2u);
  const auto last = garrisons()[1].troopId;
  // The player's id alone fits both garrisons, so the troop id has to decide which one goes.
  anna.ask(RepatriateGarrisonReq{clara.id, InCity, pos, last});
  ASSERT_EQ(garrisons().size(), 1u);
  EXPECT_NE(garrisons()[0].troopId, last);
}

TEST_F(CityWar, APubSeatHasOneGuestAndPaysForAnHourAtMost) {
  grant(boris, northgate);
  server.change(boris.id,
                [](Player& p) { changeCity(p.world, northgate).facilities[FacilityPub] = 1; });
  EXPECT_EQ(anna.ask(CityEpJoinPubReq{northgate, 0, 5}).refusal(), Code::Impossible);
  EXPECT_EQ(anna.ask(CityEpJoinPubReq{northgate, 0, 1}).refusal(), 0);
  EXPECT_EQ(clara.ask(CityEpJoinPubReq{northgate, 0, 1}).refusal(), Code::CitySeatTaken);
  // Moving to another seat in the same pub is not a second visit, so the count stays at 1.
  EXPECT_EQ(anna.ask(CityEpJoinPubReq{northgate, 0, 2}).get<CityEpJoinPubRsp>().times, 1);
  server.pass(1.5 * secondsOfHour);
  const auto pub = anna.ask(CityEpPubInfoReq{northgate}).get<CityEpPubInfoRsp>();
  EXPECT_TRUE(pub.list.empty());
  // Anna was away for 90 minutes but is paid for 60: 60 * 140 is 8400, where the whole time would
  // have given 12600.
  EXPECT_EQ(pub.exp, 60 * 140);
}

}  // namespace
}  // namespace server
