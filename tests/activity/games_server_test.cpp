/*
 * Plays the games of the activities on a local server: a hand of cards, an icon board, riddles,
 * monster hunts, lured pirates and a boat race. The fixture supplies one named and equipped
 * player, and each test opens its activity by a stage command before playing. Requests are judged
 * by their refusal code, and the gold, the bag, the map or the stored progress then show what they
 * did. Marches and races need server time, which most tests pass in small steps and some in one
 * leap.
 */
#include "kite/message/activity/services.h"
#include "kite/message/bag/bag.h"
#include "kite/message/bag/red_packet.h"
#include "kite/message/chat/chat.h"
#include "kite/message/role/naming.h"
#include "kite/message/world/treasure_map.h"
#include "kite/rule/activity/game/boat_race.h"
#include "kite/rule/activity/game/elimination.h"
#include "kite/rule/activity/game/hunts.h"
#include "kite/rule/activity/game/riddles.h"
#include "kite/rule/activity/special/anniversary.h"
#include "server/activity/run.h"
#include "server/armory/armory.h"
#include "server/bag/bag.h"
#include "server/chat/chat.h"
#include "server/phone.h"
#include "server/troop/formations.h"
#include "server/world/map.h"
#include "server/world/marches.h"

namespace server {
namespace {

using namespace GameDef;

struct Games : testing::Test {
  LocalServer server{timeOn(20822, 10 * secondsOfHour)};
  Phone anna{server, "anna"};

  Games() {
    anna.ask(NamingReq{"Anna"});
    for (const char* line : {"setLevel 50", "addItem 20000001 100000"}) anna.cheat(line);
  }
  // Read from the world and not from an answer, so a wrong charge shows even if the client isn't
  // told of it.
  std::int64_t gold() { return roleAt(server.world(), anna.id).jinBi; }
  ActInfoRsp detail(std::int32_t actId) { return anna.ask(ActInfoReq{actId}).get<ActInfoRsp>(); }
};

TEST_F(Games, AHandIsPaidOnceAndItsRewardGivenOnce) {
  anna.cheat("stage 12034");
  const auto before = gold();
  // The costs are totals since the beginning. The first flip is free, the second brings them to
  // 38, the refused one leaves them there, and the last brings them to 76.
  const struct {
    std::int32_t kind;
    std::int64_t costs;
    std::int32_t refusal;
  } flips[] = {{1, 0, 0}, {1, 38, 0}, {2, 38, Code::Impossible}, {1, 76, 0}};
  for (const auto& [kind, costs, refusal] : flips) {
    EXPECT_EQ(anna.ask(ActLotteryReq{12034, 1, kind}).refusal(), refusal);
    EXPECT_EQ(before - gold(), costs);
  }
  EXPECT_EQ(anna.ask(ActRewardDrawReq{12034}).refusal(), 0);
  EXPECT_NE(anna.ask(ActRewardDrawReq{12034}).refusal(), 0);
  anna.ask(ActLotteryReq{12034, 1, 1});
  // The next hand starts with a charge of 58, which makes 134 in all.
  EXPECT_EQ(before - gold(), 76 + 58);  // only the first hand of a day is free
  anna.cheat("stage 12034 2");
  EXPECT_EQ(anna.ask(ActLotteryReq{12034, 1, 1}).refusal(), Code::ActivityPlayOver);
  // The end of play forbids new flips, but a hand already begun can still be cashed in.
  EXPECT_EQ(anna.ask(ActRewardDrawReq{12034}).refusal(), 0) << "the hand was paid for";
}

TEST_F(Games, TheBoardChargesOnlyForTheGroupThatThePlayerSaw) {
  anna.cheat("stage 12137");
  // Builds the state as a client would hold it, so that the shared rules find the same group of
  // icons that the player sees.
  const ActivityState seen{.icon = {.id = 12137}, .detail = detail(12137), .hasDetail = true};
  const auto group = groupOf(boardOf(seen), 5);
  const auto size = std::int32_t(group.size());
  const auto before = gold();
  // One icon too many stands for a player with an outdated board. Places 0 and 10 lie just outside
  // the nine places. None of the three may cost gold.
  for (const auto& [icons, place] : {std::pair{size + 1, 5}, {size, 0}, {size, 10}})
    EXPECT_EQ(anna.ask(ActLotteryReq{12137, icons, place}).refusal(), Code::Impossible);
  EXPECT_EQ(gold(), before);
  EXPECT_EQ(anna.ask(ActLotteryReq{12137, size, 5}).refusal(), 0);
  EXPECT_EQ(before - gold(), 168);
  const ActivityState after{.icon = {.id = 12137}, .detail = detail(12137), .hasDetail = true};
  // For each place in turn, the list names the place whose icon falls into it, and 0 marks a new
  // icon that can't be foretold. Places count from 1 and the board from 0, hence the subtraction.
  for (int place = 1; const int source : sourcesAfter(group)) {
    if (source != 0)
      EXPECT_EQ(boardOf(after)[std::size_t(place) - 1], boardOf(seen)[std::size_t(source) - 1]);
    ++place;
  }
  EXPECT_EQ(anna.ask(ActRewardDrawReq{12137, redChest}).refusal(), Code::ActivityGoalUnmet);
}

TEST_F(Games, ARiddleIsAnsweredOnceAndOnlyTheOpenOne) {
  anna.cheat("stage 12141");
  // The index is 1 when a riddle is opened or help is asked for, and the riddle's own number when
  // it is answered.
  const auto ask = [&](std::int32_t index, std::int32_t kind, std::int32_t type,
                       std::string text = {}) {
    return anna.ask(ActRewardDrawReq{12141, index, kind, type, std::move(text)});
  };
  // Before a riddle is open, both an answer and a call for help are refused.
  EXPECT_EQ(ask(1101, firstLantern, AnswerRiddle, "a").refusal(), Code::Impossible);
  EXPECT_EQ(ask(1, 0, AskForHelp).refusal(), Code::Impossible);
  ASSERT_EQ(ask(1, firstLantern, OpenRiddle).refusal(), 0);
  // A second lantern stays shut while the first riddle is open.
  EXPECT_NE(ask(1, firstLantern + 1, OpenRiddle).refusal(), 0);
  // Five calls for help are granted and the sixth is refused.
  for (const auto refusal : {0, 0, 0, 0, 0, Code::ActivityNoDrawsLeft})
    EXPECT_EQ(ask(1, 0, AskForHelp).refusal(), refusal);
  // The server picks the riddle, so its number comes from the detail and its right answer from the
  // configuration.
  const auto riddle = detail(12141).detailList.at(0).index;
  const auto right = config<qiangdaCfg>().find(riddle)->daan;
  EXPECT_EQ(ask(riddle + 1, firstLantern, AnswerRiddle, right).refusal(), Code::Impossible);
  EXPECT_EQ(ask(riddle, firstLantern, AnswerRiddle, right).get<ActRewardDrawRsp>().param1,
            rightAnswer);
  EXPECT_NE(ask(riddle, firstLantern, AnswerRiddle, right).refusal(), 0);
  EXPECT_EQ(detail(12141).param1, 10);
}

TEST_F(Games, AHuntedMonsterCanBeBeatenOnce) {
  for (const char* line : {"setLevel 11", "stage 12087"}) anna.cheat(line);
  server.change(anna.id, [](Player& p) { p.get<Armory>().stock = {{11010013, 30000}}; });
  // The list arrives as a notification along with the answer to the request for the remaining
  // times.
  const auto listed = [&] {
    return anna.ask(ActMonsterTimesReq{}).last<ActMonsterListNotify>().monterList;
  };
  const auto before = listed();
  ASSERT_EQ(before.size(), 9u);
  // The highest id in the list belongs to a captain. Only the position is kept, for the march and
  // for finding the same monster later.
  const auto tile = std::ranges::max(before, {}, &ActMonster::id).pos;  // a captain
  const auto send = [&] {
    return anna
        .ask(marchRequest(TROOP_MONSTER, tile, strongestLineUp(look(server.world(), anna.id))))
        .refusal();
  };
  // Ten seconds are left of the hour when the troop sets out. Twenty seconds later the hour has
  // changed and nine new monsters are listed, with the target as the tenth.
  server.pass(3590);
  ASSERT_EQ(send(), 0);
  server.pass(20);
  EXPECT_EQ(listed().size(), 10u) << "beside the new ones, the one that the troop marches to";
  // Forty minutes are enough for the march and the fight, and they end before the next full hour
  // could change the list again.
  for (int leg = 0; leg < 40; ++leg) server.pass(60);
  EXPECT_FALSE(objectAt(server.world(), WorldMap, tile));
  const auto after = listed();
  const auto found = std::ranges::find(after, tile, &ActMonster::pos);
  ASSERT_NE(found, after.end());
  // The beaten monster has left the map but stays in the list, marked by its status.
  EXPECT_EQ(found->status, 2);
  EXPECT_EQ(anna.ask(ActMonsterTimesReq{}).get<ActMonsterTimesRsp>().times, 19);
  EXPECT_EQ(anna.ask(TreasureMapInfoReq{}).get<TreasureMapHunterNotify>().countGuardTop, 3)
      << "a captain guards no treasure";
  EXPECT_EQ(send(), Code::TargetGone);
  anna.cheat("stage 12087 0");
  EXPECT_FALSE(objectAt(server.world(), WorldMap, before[1].pos));
}

TEST_F(Games, PiratesThatAFlareHasLuredLeaveAllOfTheirTreasure) {
  constexpr std::int32_t anniversary = 12150, pirateFlag = 71200010;
  const auto flare = "addItem " + std::to_string(decoyFlare);
  anna.cheat(flare + " 2");
  server.change(anna.id, [](Player& p) { p.get<Armory>().stock = {{11010013, 30000}}; });
  std::int32_t shownTile = 0;
  // Uses one flare from the first place that holds any and notes the tile that the answer points
  // to. It returns at once, so the loop doesn't go on over a bag that the request may have
  // changed. Without a flare the result is -1, which can't be taken for success.
  const auto light = [&] {
    for (const auto& [pos, item] : look(server.world(), anna.id).get<Bag>().base) {
      if (item.itemId != decoyFlare) continue;
      const auto answer = anna.ask(BagUseItemReq{1, pos, 1});
      for (const auto& place : answer.all<ActBossPosNotify>()) shownTile = place.pos;
      return answer.refusal();
    }
    return -1;
  };
  EXPECT_NE(light(), 0) << "before the anniversary";
  anna.cheat("stage 12150");
  ASSERT_EQ(light(), 0);
  const auto prey = anna.ask(ActMonsterTimesReq{}).last<ActMonsterListNotify>().monterList;
  ASSERT_EQ(prey.size(), 1u);
  EXPECT_EQ(shownTile, prey[0].pos) << "the client looks there";
  ASSERT_EQ(anna.ask(marchRequest(TROOP_MONSTER, prey[0].pos,
                                  strongestLineUp(look(server.world(), anna.id))))
                .refusal(),
            0);
  for (int leg = 0; leg < 40; ++leg) server.pass(60);
  std::int64_t flags = 0;
  // Adds up all places, since the same item may lie in more than one.
  for (const auto& [pos, item] : look(server.world(), anna.id).get<Bag>().base)
    flags += item.itemId == pirateFlag ? item.count : 0;
  EXPECT_EQ(flags, 10);
  EXPECT_EQ(detail(anniversary).param2, 9);
  EXPECT_EQ(detail(anniversary).param4, 1);
}

TEST_F(Games, FourFriendsFindALaneInTheRaceUntilItsSignUpCloses) {
  Phone boris{server, "boris"}, clara{server, "clara"}, dora{server, "dora"};
  anna.cheat("populate");
  anna.cheat("stage 12156");
  for (int wait = 0; wait < 14; ++wait) server.pass(10);
  for (Phone* friends : {&anna, &boris, &clara, &dora}) {
    friends->cheat("setLevel 60");
    const auto ship = friends->ask(ShipInfoReq{}).get<ShipInfoRsp>().infoList.at(0);
    EXPECT_EQ(friends->ask(ActBeachApplyReq{ship.id, ship.index}).refusal(), 0);
  }
}

TEST_F(Games, ARaceSkillEndsInTimeWhileThePhoneSleeps) {
  anna.cheat("stage 12156");
  const auto ship = anna.ask(ShipInfoReq{}).get<ShipInfoRsp>().infoList.at(0);
  anna.ask(ActBeachApplyReq{ship.id, ship.index}).get<ActBeachApplyRsp>();
  anna.cheat("boatRace");
  // Thirteen seconds after the command the boats are under way, so the speed read next is that of
  // a moving boat.
  for (int second = 0; second < 13; ++second) server.pass(1);
  const auto boat = [&] {
    return anna.ask(ActBeachSceneReq{1}).last<ActBeachInfoNotify>().raceList.at(0);
  };
  // Taken before the skill is used, because it is the speed that the boat must fall back to.
  const double usual = boat().curSpeed;
  EXPECT_EQ(anna.ask(ActBeachUseSkillReq{SpeedUp}).refusal(), 0);
  const auto before = boat();
  constexpr double asleep = 90;
  // One leap of 90 seconds, so the end of the skill falls inside it and not on a step of the
  // clock.
  server.pass(asleep);
  const double fast = skillRules({.icon = {.id = 12156}}, SpeedUp).seconds;
  // The way is the raised speed for as long as the skill lasts plus the usual speed for the rest.
  // If the skill ended only when the server next woke, the boat would be too far ahead.
  EXPECT_NEAR(boat().distance - before.distance, before.curSpeed * fast + usual * (asleep - fast),
              1);
}

TEST_F(Games, WhoeverComesBackToTheRaceIsToldHowItStands) {
  anna.cheat("populate");
  anna.cheat("stage 12156");
  // A scene request with 1 enters the race and is answered with its present state. With 0 the
  // player leaves it.
  const auto watch = [&] { return anna.ask(ActBeachSceneReq{1}).get<ActBeachInfoNotify>(); };
  const auto ship = anna.ask(ShipInfoReq{}).get<ShipInfoRsp>().infoList.at(0);
  EXPECT_EQ(watch().status, RaceSignUp);
  anna.ask(RedpacketListReq{});  // the chat is opened above it
  // A ship that wasn't offered is refused, and this must not spoil the valid application that
  // follows.
  EXPECT_NE(anna.ask(ActBeachApplyReq{ship.id + 1, ship.index}).refusal(), 0);
  EXPECT_EQ(anna.ask(ActBeachApplyReq{ship.id, ship.index}).get<ActBeachApplyRsp>().result, 1);
  EXPECT_NE(anna.ask(ActBeachApplyReq{ship.id, ship.index}).refusal(), 0);
  EXPECT_NE(anna.ask(ActBeachUseSkillReq{SpeedUp}).refusal(), 0);  // before the start
  anna.cheat("boatRace");
  for (int second = 0; second < 13; ++second) server.pass(1);
  EXPECT_EQ(anna.heard().last<ActBeachInfoNotify>().status, Racing);
  anna.ask(ActBeachSceneReq{0});
  // Drops what came before she left, so that the check below covers only the thirty seconds of her
  // absence.
  anna.heard();
  for (int second = 0; second < 30; ++second) server.pass(1);
  EXPECT_TRUE(anna.heard().all<ActBeachInfoNotify>().empty());
  const auto now = watch();
  EXPECT_EQ(now.status, Racing);
  ASSERT_EQ(now.raceList.size(), std::size_t(raceLanes));
  const auto own = std::ranges::find(now.raceList, anna.id, &ActBeachBoat::roleId);
  EXPECT_GT(own->distance, 400);
  const auto used = anna.ask(ActBeachUseSkillReq{SpeedUp}).get<ActBeachUseSkillRsp>();
  EXPECT_EQ(used.raceId, own->raceId);
  EXPECT_NE(anna.ask(ActBeachUseSkillReq{SpeedUp}).refusal(), 0);  // it cools
  EXPECT_NE(anna.ask(ActBeachUseSkillReq{Stun}).refusal(), 0);     // another carrier's
  anna.cheat("boatRace");
  for (int second = 0; second < 60; ++second) server.pass(1);
  EXPECT_GT(readRun<ActivityProgress>(server.world(), anna.id, 12156).numbers.at("score").count, 0);

  anna.ask(ActBeachSceneReq{0});
  // Nineteen hours after a morning that began at ten, it is a little past five on the next day.
  for (int hour = 0; hour < 19; ++hour) server.pass(3600);
  EXPECT_EQ(watch().round, 0);  // in the night the first one of the day is still to come
}

TEST_F(Games, ARaceTakesPlaceThoughTheServerIsStoppedUntilTheEventIsOver) {
  anna.cheat("populate");
  anna.cheat("stage 12156");
  const auto ship = anna.ask(ShipInfoReq{}).get<ShipInfoRsp>().infoList.at(0);
  anna.ask(ActBeachApplyReq{ship.id, ship.index}).get<ActBeachApplyRsp>();
  // The server is down for three and a half days after she has signed up. Her score must be there
  // after the restart, without any further request from her.
  server.restart(3.5 * secondsOfDay);
  EXPECT_GT(readRun<ActivityProgress>(server.world(), anna.id, 12156).numbers.at("score").count, 0);
}

}  // namespace
}  // namespace server
