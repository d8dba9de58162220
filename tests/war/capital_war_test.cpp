/*
 * Plays sieges of the capital on a local server, with phones for the players, and checks who holds
 * the city, who is paid and when troops come home. march() sends a troop and lets enough time pass
 * for it to arrive, stage(1) begins a siege and stage(0) ends it, and the results are read from
 * what the phones have heard. Before a march that is meant to take the city beatMilitia() clears
 * the way; without it, a troop of the side inside joins the garrison.
 */
#include "kite/rule/war/capital_war.h"

#include "kite/message/chat/chat.h"
#include "kite/message/war/rewards.h"
#include "kite/message/world/world.h"
#include "kite/rule/item_sum.h"
#include "server/armory/armory.h"
#include "server/city/cities.h"
#include "server/deeds.h"
#include "server/login/ticket.h"
#include "server/phone.h"
#include "server/troop/formations.h"

namespace server {
namespace {

using namespace GameDef;

constexpr std::int32_t heavyTank = 11010004;
constexpr double wholeWay = 400;  // seconds, longer than any march here

// Anna and Boris lead a corps each. Anna has few units and Boris many, and the militia is beaten.
struct CapitalWar : testing::Test {
  LocalServer server;
  Phone anna{server, "anna"}, boris{server, "boris"};

  CapitalWar() {
    lead(anna, "Anna", 30);
    lead(boris, "Boris", 600);
    server.pass(60);
    stage(1);
    beatMilitia();
  }
  // May be called again for the same player: the stock is replaced, and a corps is founded only if
  // there is none. That is how a test gives Anna new units.
  void lead(Phone& phone, const char* name, std::int64_t units) {
    server.change(phone.id, [&](Player& p) {
      p.role.jueSeMing = name;
      runCommand(p, "setLevel 30");
      p.get<Armory>().stock = {{heavyTank, units}};
      if (p.role.junTuanId == 0) foundCorps(p, name);
    });
  }
  void beatMilitia() {
    // The record belongs to the world. Anna is just the player through whom it is reached, as in
    // stage().
    server.change(anna.id, [](Player& p) {
      auto& record = changeCity(p.world, CITY_CAPITAL_ID);
      record.hasMilitiaFought = true;
      record.militia.clear();
    });
  }
  void stage(int state) {
    server.change(anna.id,
                  [&](Player& p) { runCommand(p, "stage capitalWar " + std::to_string(state)); });
  }
  std::int32_t setOut(Phone& phone, std::int32_t kind = TROOP_CITY) {
    // Older messages are taken out first, so that a later check sees what has come in since the
    // departure.
    phone.heard();
    return phone
        .ask(marchRequest(kind, tileOf(*config<ChengShiCfg>().find(CITY_CAPITAL_ID)),
                          strongestLineUp(look(server.world(), phone.id))))
        .refusal();
  }
  // The result is the answer to the departure, 0 if it was accepted. It says nothing about how the
  // battle went.
  std::int32_t march(Phone& phone, std::int32_t kind = TROOP_CITY) {
    const auto refusal = setOut(phone, kind);
    server.pass(wholeWay);
    return refusal;
  }
  std::int64_t corpsOf(const Phone& phone) { return roleAt(server.world(), phone.id).junTuanId; }
  // Counts what is at home. Units on the way or inside the capital are missing from the stock, and
  // the tests use this to tell where they are.
  std::int64_t unitsOf(const Phone& phone) {
    return look(server.world(), phone.id).get<Armory>().stock.at(heavyTank);
  }
  // What the map shows. During a siege this can be besiegersId, which stands for the whole
  // attacking side, while the city record names a corps once the siege is over.
  std::int64_t holderOnTile() {
    return tileInfoOf(server.world(), *config<ChengShiCfg>().find(CITY_CAPITAL_ID)).corpsId;
  }
};

TEST_F(CapitalWar, TheSideThatHoldsTheCapitalAtTheEndWinsIt) {
  EXPECT_EQ(march(anna), 0);  // the first to beat the militia defends it from then on
  EXPECT_EQ(holderOnTile(), corpsOf(anna));
  EXPECT_EQ(unitsOf(anna), 0);
  beatMilitia();
  EXPECT_EQ(march(boris), 0);
  EXPECT_EQ(holderOnTile(), besiegersId);
  EXPECT_EQ(anna.heard().last<CityCapitalInfoRsp>().holderId, besiegersId) << "all are told";

  // World chat comes over a line of its own, so a separate phone registers there with Anna's
  // ticket.
  Phone chat(server);
  chat.ask(ChatRegisterReq{.playerInfo = {anna.id}, .ticket = lineTicket(anna.id)});
  stage(0);
  EXPECT_EQ(cityRecord(server.world(), CITY_CAPITAL_ID).holder, corpsOf(boris));
  EXPECT_EQ(chat.heard().get<ChatNotify>().chatData.channel, WorldChannel) << "all hear of it";
  const auto won = boris.heard().get<CityCapitalSettlementRsp>();
  const auto lost = anna.heard().get<CityCapitalSettlementRsp>();
  EXPECT_EQ(std::tuple(won.camp, won.result, won.pointRank), std::tuple(AttackSide, 1, 1));
  EXPECT_EQ(std::tuple(lost.camp, lost.result), std::tuple(DefenceSide, 0));
  // The same item can be in more than one of the three lists, so the counts are added up by item.
  std::map<std::int32_t, std::int64_t> promised;
  for (const auto& items :
       {fromRewardList(won.gxWpList), fromRewardList(won.gjWpList), siegeGift(won)}) {
    EXPECT_FALSE(items.empty());
    for (const auto& [id, count] : items) promised[id] += count;
  }
  const auto gained = [&](std::int32_t item) {
    return counted(look(server.world(), boris.id), measure(Deed::Gained, item));
  };
  // What Boris had gained before is added in, so the totals can be compared after collecting. One
  // request has to pay all three lists.
  for (auto& [id, count] : promised) count += gained(id);
  EXPECT_EQ(boris.ask(CityCapitalGiftCollectReq{}).refusal(), 0);
  for (const auto& [id, count] : promised) EXPECT_EQ(gained(id), count) << id;
  server.pass(wholeWay);
  EXPECT_GT(unitsOf(boris), 500) << "the troops inside have come home";
}

TEST_F(CapitalWar, OnlyTheOtherSideAlarmsThoseInside) {
  ASSERT_EQ(march(anna), 0);
  beatMilitia();
  ASSERT_EQ(march(boris), 0);
  Phone clara(server, "clara");
  lead(clara, "Clara", 30);
  // Anna's first troop is no longer at home, so she needs a new one to march again.
  lead(anna, "Anna", 30);
  server.pass(wholeWay);
  boris.heard();
  // Once Boris has taken the city from Anna, her corps is the defending side and Clara's belongs
  // to the attackers like his. Clara's march is therefore friendly and raises no alarm.
  ASSERT_EQ(setOut(clara), 0);
  EXPECT_TRUE(boris.heard().all<AtkAlarmNotify>().empty());
  ASSERT_EQ(setOut(anna), 0);
  EXPECT_EQ(boris.heard().get<AtkAlarmNotify>().alarmInfo.at(0).atkerName, "Anna");
}

TEST_F(CapitalWar, WhoeverIsStillOnTheWayWhenTheSiegeEndsGoesHomeWithoutAFight) {
  const auto units = unitsOf(boris);
  ASSERT_EQ(setOut(boris), 0);
  ASSERT_LT(unitsOf(boris), units);
  stage(0);
  // Twice the time, for the way there and the way back.
  server.pass(2 * wholeWay);
  EXPECT_EQ(unitsOf(boris), units);
  EXPECT_EQ(cityRecord(server.world(), CITY_CAPITAL_ID).robbed, 0);
}

TEST_F(CapitalWar, WhoeverLeavesTheCorpsHasTheTroopsBack) {
  EXPECT_EQ(march(boris), 0);
  // Most of the 600 must be inside the city; otherwise their return below would prove nothing.
  ASSERT_LT(unitsOf(boris), 100);
  server.change(boris.id, leaveCorps);
  server.pass(wholeWay);
  EXPECT_GT(unitsOf(boris), 500);
}

TEST_F(CapitalWar, AScoreStaysWithTheCorpsForWhichItWasEarned) {
  march(boris);
  const auto ranked = [&] {
    return anna.ask(CityCapitalRankInfoReq{1}).get<CityCapitalRankInfoRsp>().list;
  };
  const auto before = ranked();
  ASSERT_EQ(before.size(), 1);
  Phone clara(server, "clara");
  // Clara joins before Boris leaves. A corps whose last member leaves is disbanded, and its score
  // could not be followed any further.
  server.change(clara.id, [&](Player& p) { enterCorps(p, corpsOf(boris)); });
  server.change(boris.id, [&](Player& p) {
    leaveCorps(p);
    enterCorps(p, corpsOf(anna));
  });
  server.pass(wholeWay);
  beatMilitia();
  EXPECT_EQ(march(boris), 0);
  // Anna's corps now comes first, and the one Boris left is second, with the points it had before
  // he changed sides.
  EXPECT_EQ(ranked().at(1).id, before[0].id);
  EXPECT_EQ(ranked().at(1).value1, before[0].value1);
  stage(0);
  // His first corps beat the militia and so became the defender, and his second took the city from
  // it. He is still settled with the first, as a defender who lost.
  const auto lost = boris.heard().get<CityCapitalSettlementRsp>();
  EXPECT_EQ(std::tuple(lost.camp, lost.result), std::tuple(DefenceSide, 0)) << "like that corps";
}

TEST_F(CapitalWar, AGarrisonWithoutABattleHasItsShareUnlessItJoinedDuringTheSiege) {
  march(anna);
  server.change(boris.id, [&](Player& p) {
    leaveCorps(p);
    enterCorps(p, corpsOf(anna));
  });
  // Boris joined while the siege was on, so he gets no settlement for it. By the next siege he is
  // a member from the start, and then he has his share though he meets no enemy.
  EXPECT_EQ(march(boris), 0);
  stage(0);
  EXPECT_TRUE(boris.heard().all<CityCapitalSettlementRsp>().empty());
  server.pass(wholeWay);
  stage(1);
  EXPECT_EQ(march(boris), 0);
  stage(0);
  const auto held = boris.heard().get<CityCapitalSettlementRsp>();
  EXPECT_EQ(std::tuple(held.camp, held.result, held.gj), std::tuple(DefenceSide, 1, 0));
  EXPECT_FALSE(held.gxWpList.empty());
}

TEST_F(CapitalWar, AGarrisonStaysAfterASiegeAndHasOneShareWithoutABattle) {
  march(anna);
  stage(0);
  server.pass(wholeWay);
  ASSERT_EQ(march(anna, TROOP_GUARD), 0);
  // The first siege pays the garrison without a battle, the second pays nothing because Anna has
  // not marched again. Her units stay inside through both.
  for (const std::size_t shares : {1, 0}) {
    anna.heard();
    stage(1);
    stage(0);
    EXPECT_EQ(anna.heard().all<CityCapitalSettlementRsp>().size(), shares);
    server.pass(wholeWay);
    EXPECT_EQ(unitsOf(anna), 0);
  }
}

TEST_F(CapitalWar, AGarrisonOfTheAttackersSharesInTheirVictory) {
  Phone clara(server, "clara");
  lead(clara, "Clara", 30);
  // Clara founded her corps during the first siege. A new one is begun so that she belongs to a
  // corps from its start and may have a share.
  stage(0);
  stage(1);
  beatMilitia();
  ASSERT_EQ(march(anna), 0);
  beatMilitia();
  ASSERT_EQ(march(boris), 0);
  ASSERT_EQ(march(clara), 0);
  const auto corps = anna.ask(CityCapitalCampListReq{AttackSide}).get<CityCapitalCampListRsp>();
  EXPECT_EQ(corps.list.size(), 2);
  stage(0);
  const auto won = clara.heard().get<CityCapitalSettlementRsp>();
  EXPECT_EQ(std::tuple(won.camp, won.result, won.gj), std::tuple(AttackSide, 1, 0));
  EXPECT_FALSE(siegeGift(won).empty());
}

TEST_F(CapitalWar, WhoeverFoughtForACorpsThatHasDisbandedIsPaidByItsScore) {
  ASSERT_EQ(march(anna), 0);
  beatMilitia();
  ASSERT_EQ(march(boris), 0);
  // Boris is the only member, so his corps is gone when he leaves, and the result has to come from
  // the score he has earned.
  server.change(boris.id, leaveCorps);
  stage(0);
  const auto won = boris.heard().get<CityCapitalSettlementRsp>();
  EXPECT_EQ(std::tuple(won.camp, won.result, won.pointRank), std::tuple(AttackSide, 1, 1));
}

TEST_F(CapitalWar, TheCapitalIsFreeAgainWhenItsDefenderDisbands) {
  march(anna);
  // With Anna's corps disbanded, the notice names corps 0 as the defender. Boris is then again the
  // first to beat the militia, so the tile shows his own corps and not besiegersId.
  server.change(anna.id, leaveCorps);
  EXPECT_EQ(boris.heard().last<CityCapitalDefendCorpsNotify>().corpsId, 0);
  beatMilitia();
  march(boris);
  EXPECT_EQ(holderOnTile(), corpsOf(boris));
  stage(0);
  EXPECT_EQ(anna.heard().get<CityCapitalSettlementRsp>().result, 0);
}

TEST_F(CapitalWar, NoCorpsHasTheIdOfTheBesiegers) {
  server.change(anna.id, [](Player& p) {
    // A corps is put directly below the reserved id, so the next free number would be besiegersId
    // itself. The new corps must skip it and get the one after. Anna leaves her corps first,
    // because she is to found another.
    p.world.all<Corps>().put(besiegersId - 1).members.push_back({p.id});
    leaveCorps(p);
    EXPECT_EQ(foundCorps(p, "Hundred").id, besiegersId + 1);
  });
}

TEST_F(CapitalWar, RewardsCountOnceAndTheNextSiegeBeginsAtZero) {
  march(boris);
  const auto target = [&](std::int32_t index) {
    return boris.ask(CityCapitalTaskCollectReq{index}).refusal();
  };
  const auto gained = [&] { return counted(look(server.world(), boris.id), Deed::Gained); };
  const auto before = gained();
  EXPECT_EQ(target(1), 0);
  const auto paid = gained();
  EXPECT_GT(paid, before);
  EXPECT_EQ(target(1), Code::WarRewardClaimed);
  EXPECT_EQ(gained(), paid);
  EXPECT_EQ(target(6), Code::WarTargetUnmet);
  stage(0);
  // When the siege ends, open rewards are sent by mail, so a target that was not collected before
  // now counts as claimed.
  EXPECT_EQ(target(2), Code::WarRewardClaimed) << "it has come by mail";
  // The settlement and the gift that is still open must survive a restart, and the gift can be
  // collected just once after it.
  server.restart();
  Phone again(server, "boris");
  EXPECT_EQ(again.ask(CityCapitalSettlementReq{}).get<CityCapitalSettlementRsp>().state, 1);
  EXPECT_EQ(again.ask(CityCapitalGiftCollectReq{}).get<CityCapitalGiftCollectRsp>().result, 1);
  EXPECT_EQ(again.ask(CityCapitalGiftCollectReq{}).refusal(), Code::WarRewardClaimed);

  server.change(again.id, [](Player& p) { runCommand(p, "stage capitalWar 1"); });
  const auto targets = again.ask(CityCapitalTaskInfoReq{}).get<CityCapitalTaskInfoRsp>().list;
  EXPECT_EQ(std::pair(targets.at(0).curVal, targets.at(0).state), std::pair(0L, 0));
}

}  // namespace
}  // namespace server
