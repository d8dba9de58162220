/*
 * Lets two players fight in a corps war, against the world boss and for a city, and then checks
 * which rewards and ranking points they can claim. The fixture writes the players' strength
 * straight into the server, cheats move the wars and activities from stage to stage, and passing
 * time lets fights and marches finish. Rewards for taking part or for damage can be claimed while
 * an activity runs, but rewards by rank only after its stage has been set to 2.
 */
#include "kite/message/activity/services.h"
#include "kite/message/world/world_boss.h"
#include "kite/rule/activity/task/ids.h"
#include "server/activity/run.h"
#include "server/armory/armory.h"
#include "server/city/cities.h"
#include "server/corps/war/war.h"
#include "server/phone.h"
#include "server/troop/formations.h"

// Activities that reward what players do in the wars and against the boss.
namespace server {
namespace {

using namespace GameDef;

constexpr std::int32_t tank = 11010004;
constexpr std::int32_t leadingCorps = 12071, openingCityWar = 12205, openingCorpsWar = 12206;

// Anna and Boris each lead a corps, and Anna is much stronger.
struct EventScores : testing::Test {
  LocalServer server{timeOn(20822, 10 * secondsOfHour)};
  Phone anna{server, "anna"}, boris{server, "boris"};

  // The name is set before the corps is founded because the corps takes it over. Anna gets 3000
  // tanks and Boris 300, which settles who wins.
  EventScores() {
    for (Phone* phone : {&anna, &boris}) {
      server.change(phone->id, [&](Player& p) {
        p.role.jueSeMing = phone == &anna ? "Anna" : "Boris";
        runCommand(p, "setLevel 30");
        p.get<Armory>().stock = {{tank, phone == &anna ? 3000 : 300}};
        foundCorps(p, p.role.jueSeMing).halls[CorpsHall] = 9;
      });
    }
  }
  // Returns the refusal code, so 0 means that the reward was paid.
  static std::int32_t claim(Phone& who, std::int32_t id, std::int32_t row) {
    return who.ask(ActRewardDrawReq{id, row}).refusal();
  }
  // Reads the asker's own entry in the ranking, so each phone sees its own score.
  std::int64_t score(Phone& who, std::int32_t race) {
    return who.ask(ActTopRankReq{race}).get<ActTopRankRsp>().selfRank.value1;
  }
};

TEST_F(EventScores, ACorpsWarScoresForEveryoneWhoTookPart) {
  constexpr std::int32_t tookPart = 7;
  // The cast gives both entries one type, which the braced list needs.
  for (std::int32_t id : {std::int32_t(YYHD_CORPS_WAR_REWARDS), leadingCorps})
    anna.cheat("stage " + std::to_string(id));
  anna.cheat("stage corpsWar 0");
  anna.cheat("stage corpsWar " + std::to_string(WarSignUp));
  for (Phone* phone : {&anna, &boris}) {
    EXPECT_EQ(claim(*phone, YYHD_CORPS_WAR_REWARDS, tookPart), Code::ActivityGoalUnmet);
    server.change(phone->id, [&](Player& p) {
      signUp(p, LocalWar);
      setWarTroop(p, LocalWar, 1, {strongestLineUp(p.state()).unitList});
    });
  }
  anna.cheat("stage corpsWar " + std::to_string(WarResults));
  // Both score 1 although Anna is far stronger, so the point is for taking part and not for
  // winning. The race openingCorpsWar counts without having been opened here.
  for (Phone* phone : {&anna, &boris}) {
    EXPECT_EQ(score(*phone, leadingCorps), 1);
    EXPECT_EQ(score(*phone, openingCorpsWar), 1);
  }
  EXPECT_EQ(claim(anna, YYHD_CORPS_WAR_REWARDS, tookPart), 0);
  anna.cheat("stage " + std::to_string(YYHD_CORPS_WAR_REWARDS) + " 2");
  const auto winners = roleAt(server.world(), anna.id).junTuanId;
  // Boris changes corps only after the ranks are final. He has to leave his own before he can
  // enter the winners'.
  server.change(boris.id, [=](Player& p) {
    leaveCorps(p);
    enterCorps(p, winners);
  });
  EXPECT_EQ(claim(anna, YYHD_CORPS_WAR_REWARDS, 1), 0) << "hers is the strongest corps";
  EXPECT_EQ(claim(boris, YYHD_CORPS_WAR_REWARDS, 1), Code::ActivityGoalUnmet) << "he came late";
}

TEST_F(EventScores, TheBossPaysByTheDamageDoneToIt) {
  anna.cheat("stage " + std::to_string(YYHD_BOSS_REWARDS));
  anna.cheat("stage 1210");
  // Replaces the tanks from the fixture with four kinds of units. This must come before the
  // formation is chosen, since the line-up is picked from the stock.
  server.change(anna.id, [](Player& p) {
    p.get<Armory>().stock = {{11010004, 900}, {11020004, 900}, {11030004, 900}, {11040004, 900}};
  });
  for (Phone* phone : {&anna, &boris}) {
    phone->ask(WorldBossFormationSetReq{strongestLineUp(look(server.world(), phone->id))});
    EXPECT_EQ(phone->ask(WorldBossAutoFightReq{1}).refusal(), 0);
  }
  anna.cheat("addItem 20000002 1000000");
  // Raises each tactic until the server refuses, whatever the reason for the refusal.
  for (const std::int32_t tactic : {1, 2, 3, 4})
    while (anna.ask(WorldBossTechLvReq{tactic}).refusal() == 0) continue;
  // Thirty steps of 46 seconds make 23 minutes of fighting.
  for (int strike = 0; strike < 30; ++strike) server.pass(46);
  constexpr std::int32_t beatIt = 6, tookPart = 8;
  EXPECT_EQ(claim(anna, YYHD_BOSS_REWARDS, beatIt), 0);
  EXPECT_EQ(claim(boris, YYHD_BOSS_REWARDS, beatIt), Code::ActivityGoalUnmet);
  EXPECT_EQ(claim(boris, YYHD_BOSS_REWARDS, tookPart), 0);
  EXPECT_EQ(claim(anna, YYHD_BOSS_REWARDS, 1), Code::ActivityGoalUnmet) << "ranks are not final";
  anna.cheat("stage " + std::to_string(YYHD_BOSS_REWARDS) + " 2");
  EXPECT_EQ(claim(anna, YYHD_BOSS_REWARDS, 1), 0);
  // Boris missed the damage goal but still holds the second rank.
  EXPECT_EQ(claim(boris, YYHD_BOSS_REWARDS, 2), 0);
}

TEST_F(EventScores, ACityEarnsMeritForItsConquerorAndAPointForTheCorps) {
  constexpr std::int32_t millbrook = 360101;
  anna.cheat("stage " + std::to_string(YYHD_MERIT_REWARDS));
  anna.cheat("stage cityWar 1");
  ASSERT_EQ(anna.ask(marchRequest(TROOP_CITY, tileOf(*config<ChengShiCfg>().find(millbrook)),
                                  strongestLineUp(look(server.world(), anna.id))))
                .refusal(),
            0);
  // The troop is still on its way, so the goal is not met yet. After 250 seconds the same claim
  // succeeds.
  EXPECT_EQ(claim(anna, YYHD_MERIT_REWARDS, 6), Code::ActivityGoalUnmet);
  server.pass(250);
  EXPECT_EQ(claim(anna, YYHD_MERIT_REWARDS, 6), 0);
  EXPECT_GT(score(anna, openingCityWar), 0);
}

}  // namespace
}  // namespace server
