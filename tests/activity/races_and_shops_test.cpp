/*
 * Plays races, rankings, flash sales, exchanges and gift codes with several phones on one local
 * server, from the first deed to the claimed or mailed prize. The cheat "stage" opens an event,
 * "deed" earns scores, stage 2 closes a race so that its ranking prizes can be claimed, and stage
 * 0 ends the event. Claims return a refusal code, with 0 for success. Tests move the clock by
 * server.pass, so the place of those calls decides ties and opening hours.
 */
#include "kite/message/activity/services.h"
#include "kite/message/activity/shop.h"
#include "kite/message/corps/corps.h"
#include "kite/message/corps/joining.h"
#include "kite/message/role/naming.h"
#include "kite/message/service/mail.h"
#include "kite/rule/activity/rank/races.h"
#include "server/activity/ranks.h"
#include "server/activity/run.h"
#include "server/armory/armory.h"
#include "server/corps/corps.h"
#include "server/phone.h"
#include "server/troop/formations.h"
#include "server/world/map.h"
#include "server/world/marches.h"

namespace server {
namespace {

struct RacesAndShops : testing::Test {
  LocalServer server{timeOn(20822, 10 * secondsOfHour)};
  Phone anna{server, "anna"}, boris{server, "boris"};

  RacesAndShops() {
    anna.ask(NamingReq{"Anna"});
    boris.ask(NamingReq{"Boris"});
  }

  // The hour must still lie ahead on the same day, or the difference is negative. From 10:00,
  // passUntil(12.5) passes 9000 seconds.
  void passUntil(double hour) { server.pass(hour * secondsOfHour - timeOfDay(server.world().now)); }
  std::int64_t gold(const Phone& who) { return roleAt(server.world(), who.id).jinBi; }
  static std::int32_t claim(Phone& who, std::int32_t id, std::int32_t index,
                            std::int32_t subIndex = 0, std::int32_t type = 0) {
    return who.ask(ActRewardDrawReq{id, index, subIndex, type}).refusal();
  }
  static ActivityState detail(Phone& who, std::int32_t id) {
    return {{.id = id}, who.ask(ActInfoReq{id}).last<ActInfoRsp>(), true};
  }
};

TEST_F(RacesAndShops, ACorpsRacePaysByTheSeatsAtItsEnd) {
  Phone clara{server, "clara"};
  anna.cheat("stage 12008");
  anna.cheat("corps 1 6");
  boris.cheat("corps 3");
  // The race closes here. Clara's entry and Boris's new seat come later, so she gets nothing and
  // he is paid 500 for the seat he had, not 1500.
  anna.cheat("stage 12008 2");
  clara.cheat("corps 3");
  boris.cheat("corps 1");
  EXPECT_EQ(claim(clara, 12008, 1), Code::ActivityGoalUnmet) << "she joined too late";
  for (auto [who, reward] : {std::pair{&anna, 1500}, {&boris, 500}}) {
    const auto before = gold(*who);
    EXPECT_EQ(claim(*who, 12008, 1), 0);
    EXPECT_EQ(gold(*who) - before, reward);
  }
}

TEST_F(RacesAndShops, OfTwoPlayersWithTheSameScoreTheOneWhoHadItFirstLeads) {
  constexpr std::int32_t iron = 2;
  const struct {
    std::int32_t event, ranking;
    const char* deed;
  } cases[] = {{12033, 0, "deed MeritEarned 50000"},
               {12154, 0, "deed MeritEarned 50000"},
               {12020, iron, "deed Gathered 5000000 20000003"}};
  for (const auto& [event, ranking, deed] : cases) {
    const auto standing = [&](Phone& who) {
      return who.ask(ActTopRankReq{event, ranking}).last<ActTopRankRsp>().selfRank;
    };
    anna.cheat("stage " + std::to_string(event));
    // Both score at the same moment, so time cannot settle the tie, and Anna's rank must not
    // depend on who asks.
    for (Phone* player : {&anna, &boris}) player->cheat(deed);
    for (Phone* player : {&anna, &boris}) {
      player->ask(ActStateListReq{});
      EXPECT_EQ(standing(anna).rank, 1) << "nobody knows who was first";
    }
    // Each round adds the same deed to both, a minute apart, so only the order differs. Boris
    // leads after the second deed and Anna after the third, which shows that an earlier lead does
    // not decide.
    for (auto [first, second] : {std::pair{&boris, &anna}, {&anna, &boris}}) {
      for (Phone* player : {first, second}) {
        player->cheat(deed);
        server.pass(60);
      }
      EXPECT_EQ(standing(*first).value1, standing(*second).value1);
      EXPECT_EQ(standing(*first).rank, 1) << event;
    }
  }
}

TEST_F(RacesAndShops, ComradesSeeAGoalOfTheCorpsAsSoonAsItIsReached) {
  anna.cheat("corps 1 1");
  boris.cheat("corps 3");
  anna.cheat("stage 12008");
  const auto level = detail(boris, 12008).param(1);
  server.change(anna.id, [](Player& p) { changeCorps(p).construction = 1'000'000'000; });
  // Empties what Boris has received so far, so that the count below covers the upgrade alone.
  boris.heard();
  EXPECT_EQ(anna.ask(CorpsLvUpReq{CorpsHall, std::int32_t(level) + 1}).refusal(), 0);
  // No time passes, but the server gets a turn to deliver, and Boris must hear of the goal once
  // without asking.
  server.pass(0);
  EXPECT_EQ(boris.heard().all<ActInfoRsp>().size(), 1);
}

TEST_F(RacesAndShops, OfTwoCorpsWithTheSameScoreTheStrongerLeads) {
  constexpr std::int32_t byLevel = 12008, byWars = 12071;
  for (auto race : {byLevel, byWars}) anna.cheat("stage " + std::to_string(race));
  for (Phone* chief : {&anna, &boris}) {
    for (const char* line : {"setLevel 30", "addItem 20000001 10000"}) chief->cheat(line);
    chief->ask(CorpsCreateReq{.name = "Crew of " + roleAt(server.world(), chief->id).jueSeMing})
        .get<CorpsCreateRsp>();
    chief->cheat("deed CorpsWarFought 1");
  }
  std::int64_t units = 0;
  // Only the strength changes, in turn: Boris leads with 10000 tanks, then Anna gets 20000 and
  // passes him while the scores stay equal. An order by id or age would fail one of the rounds.
  for (const Phone* stronger : {&boris, &anna}) {
    units += 10000;
    server.change(stronger->id,
                  [&](Player& p) { p.get<Armory>().stock[Armory::firstTank] = units; });
    for (auto race : {byLevel, byWars}) {
      const Board all = standingsOf(server.world(), race);
      ASSERT_EQ(all.entries.size(), 2);
      EXPECT_EQ(all.entries[0].score, all.entries[1].score);
      EXPECT_EQ(all.entries[0].id, roleAt(server.world(), stronger->id).junTuanId) << race;
    }
  }
}

TEST_F(RacesAndShops, ACorpsRacePaysWhoeverWasThereFromTheBeginningOrHasScoredForTheCorps) {
  Phone clara{server, "clara"}, dora{server, "dora"}, emil{server, "emil"};
  for (const auto& [who, name] : {std::pair{&clara, "Clara"}, {&dora, "Dora"}, {&emil, "Emil"}})
    who->ask(NamingReq{name});
  const auto leave = [](Phone& who) { who.ask(CorpsQuitReq{1}).get<CorpsQuitRsp>(); };
  const auto gather = [](Phone& who) { who.cheat("deed Gathered 5000000 20000003"); };
  anna.cheat("corps 1");
  anna.cheat("stage 12073");
  for (Phone* who : {&boris, &clara}) {
    who->cheat("corps 3");
    gather(*who);
  }
  // Boris has scored for this corps and keeps that when he returns below. Emil gathers as much
  // while in no corps, and joining later does not bring it along.
  leave(boris);
  gather(emil);
  for (Phone* who : {&boris, &dora, &emil}) who->cheat("corps 3");
  anna.cheat("stage 12073 2");
  const std::tuple<const char*, Phone&, std::int32_t> members[] = {
      {"a member since before the race", anna, 0},
      {"who scored, left and came back", boris, 0},
      {"who joined and scored", clara, 0},
      {"who joined and scored nothing", dora, Code::ActivityGoalUnmet},
      {"who joined after scoring alone", emil, Code::ActivityGoalUnmet}};
  for (const auto& [name, who, refusal] : members) EXPECT_EQ(claim(who, 12073, 1), refusal) << name;
}

// As by troops that were out when the race began.
TEST_F(RacesAndShops, APrizeReachesAWinnerWhoIsAwayAllTheTime) {
  // The phone lives only for this line and just the id is kept, so Clara is not connected while
  // the races run.
  const auto clara = Phone(server, "clara").id;
  server.change(clara, [](Player& p) {
    p.role.jueSeMing = "Clara";
    foundCorps(p, "Crew of Clara");
  });
  server.pass(1);
  server.pass(4 * secondsOfDay);
  const std::string races[] = {"12033", "12020", "12073"};  // the last one is between corps
  // Clara scores without opening the event or claiming. Stage 0 ends each race outright, so her
  // prize has to come by mail.
  for (const auto& race : races) {
    Phone{server, "anna"}.cheat("stage " + race);
    server.change(clara, [](Player& p) {
      did(p, Deed::MeritEarned, 50000);
      did(p, Deed::Gathered, 5000000, 20000003);
    });
    Phone{server, "anna"}.cheat("stage " + race + " 0");
  }
  constexpr std::int32_t eventMail = 2102;
  const auto mails = Phone(server, "clara").ask(MailInfoReq{}).get<MailInfoRsp>().mailList;
  for (const auto& race : races)
    EXPECT_TRUE(std::ranges::any_of(mails, [&](const MailRecord& mail) {
      return mail.cfgId == eventMail && mail.contentBrief == "b#" + race;
    })) << race;
}

TEST_F(RacesAndShops, EachResourceHasItsOwnGoalsAndRanking) {
  anna.cheat("stage 12020");
  anna.cheat("deed Gathered 50000 20000003");
  // The rows run in order: the second repeats the first and must find it claimed. Only resource 2
  // was gathered, so resource 1 is unmet, and 6 is no choice at all. Type 1 asks for the ranking
  // prize, which must wait for stage 2.
  const struct {
    std::int32_t resource, tier, type, refusal;
  } cases[] = {{2, 1, 0, 0},
               {2, 1, 0, Code::ActivityClaimed},
               {2, 2, 0, Code::ActivityGoalUnmet},
               {1, 1, 0, Code::ActivityGoalUnmet},
               {6, 1, 0, Code::Impossible},
               {2, 0, 1, Code::ActivityGoalUnmet}};
  for (const auto& [resource, tier, type, refusal] : cases)
    EXPECT_EQ(claim(anna, 12020, resource, tier, type), refusal) << resource << " " << tier;
  anna.cheat("stage 12020 2");
  EXPECT_EQ(claim(anna, 12020, 1, 0, 1), Code::ActivityGoalUnmet);
  EXPECT_EQ(claim(anna, 12020, 2, 0, 1), 0);
  EXPECT_EQ(claim(anna, 12020, 2, 0, 1), Code::ActivityClaimed);
}

TEST(RaceHints, NameTheNextRankAndWhatItStillTakes) {
  std::vector<RankData> three, fifty;
  for (int rank = 1; rank <= 50; ++rank) fifty.push_back({.rank = rank, .value1 = 1000 - rank});
  for (int rank = 1; rank <= 3; ++rank) three.push_back({.rank = rank, .value1 = 500 - 100 * rank});
  // ~least is the greatest value. The gap from a score of least to the next rank would overflow,
  // so the expected answer is capped there.
  constexpr auto least = std::numeric_limits<std::int64_t>::min(), most = ~least;
  const struct {
    const std::vector<RankData>& ranking;
    std::int32_t rank;
    std::int64_t score;
    NextRank expected;
    std::int64_t lastRewarded = 100;
  } cases[] = {{three, 1, 400, {}},          {three, 3, 200, {2, 101}},
               {three, 0, 30, {4, 20}},      {three, 0, 50, {}},
               {{}, 0, 0, {1, 50}},          {fifty, 51, 900, {50, 51}},
               {fifty, 70, 100, {50, 851}},  {fifty, 0, 0, {50, 951}},
               {three, 3, least, {2, most}}, {fifty, 70, 100, {5, 896}, 5},
               {fifty, 0, 100, {5, 896}, 5}, {fifty, 4, 996, {3, 2}, 5}};
  for (const auto& [ranking, rank, score, expected, lastRewarded] : cases) {
    // Passing someone takes one point more than he has: from 200 to rank 2 with 300 it is 101. A
    // free place needs just the entry score of 50, so 30 points lack 20 for rank 4. Whoever stands
    // below the last rewarded rank is pointed at that rank, if the list reaches so far: with a
    // limit of 5 and 100 points, 995 - 100 + 1 = 896.
    const auto next = nextRank({1, ranking, {.rank = rank, .value1 = score}}, 50, lastRewarded);
    EXPECT_EQ(next.rank, expected.rank) << rank << " " << score;
    EXPECT_EQ(next.missing, expected.missing) << rank << " " << score;
  }
}

TEST_F(RacesAndShops, TheRacesOfANewServerTellTheirLeadersAndPayByMail) {
  anna.cheat("corps 1");
  const auto race = detail(anna, 12204);
  EXPECT_EQ(race.detail.playerInfo.at(0).maoziId, 1);
  EXPECT_EQ(race.findRankRow(1)->subStatus.at(0), 1) << "the members of the leading corps";
  EXPECT_FALSE(race.findRankRow(2));
  boris.heard();
  // Closing the race mails the prize at once: the cheat's own answer carries Anna's notice, while
  // Boris, who is in no corps, hears nothing.
  EXPECT_EQ(anna.cheat("stage 12204 2").all<MailInfoNotify>().size(), 1);
  EXPECT_TRUE(boris.heard().all<MailInfoNotify>().empty());
}

TEST_F(RacesAndShops, VouchersPayTheirShareAndEachFlashSlotHasItsOwnLimit) {
  anna.cheat("stage 12111");
  anna.cheat("addItem 20000001 10000");
  anna.cheat("addItem 24700155 83");
  EXPECT_EQ(claim(anna, 12111, 1, 1), Code::ActivityLocked);
  passUntil(12.5);
  auto before = gold(anna);
  // Vouchers may pay only a share of the price, so 83 - 72 = 11 remain for the next slot although
  // 83 would cover all 81.
  EXPECT_EQ(claim(anna, 12111, 1, 1), 0);
  EXPECT_EQ(before - gold(anna), 9) << "vouchers pay 72 of 81";
  EXPECT_EQ(claim(anna, 12111, 1, 1), Code::ActivitySoldOut);
  passUntil(15.5);
  before = gold(anna);
  EXPECT_EQ(claim(anna, 12111, 1, 1), 0);
  EXPECT_EQ(before - gold(anna), 79) << "the last 11 vouchers pay a part of 90";
}

TEST_F(RacesAndShops, AllPlayersShareTheStockOfAFlashSale) {
  anna.cheat("stage 12074");
  for (Phone* who : {&anna, &boris}) who->cheat("addItem 20000001 100000");
  passUntil(12.01);
  EXPECT_EQ(claim(anna, 12074, 101, 1), 0);
  // Boris bought nothing, yet his page counts Anna's piece, because the stock is common.
  EXPECT_EQ(detail(boris, 12074).status(101), 1);
  EXPECT_EQ(claim(anna, 12074, 109, 1), Code::ActivityLocked) << "it belongs to the evening";
  passUntil(15.99);
  int soldOut = 0;
  // Late in the slot some offers are gone, though the players have bought only one piece. Which
  // ones is left open, so the page is read first and the claim must agree with it.
  for (std::int32_t key = 101; key <= 108; ++key) {
    const bool isGone = detail(boris, 12074).status(key) == 50;
    EXPECT_EQ(claim(boris, 12074, key, 1), isGone ? Code::ActivitySoldOut : 0) << key;
    soldOut += isGone;
  }
  EXPECT_GT(soldOut, 0);
}

TEST_F(RacesAndShops, ABoxCostsMoreAtEachStepUntilItIsSoldOut) {
  anna.cheat("stage 12098");
  anna.cheat("addItem 20000001 10000");
  // The same request buys each step, and earlier purchases set the price. All four take 3272 of
  // the 10000 gold, so the fifth is not refused for want of gold.
  for (const auto price : {128, 328, 828, 1988}) {
    const auto before = gold(anna);
    EXPECT_EQ(claim(anna, 12098, 2), 0);
    EXPECT_EQ(before - gold(anna), price);
  }
  EXPECT_EQ(claim(anna, 12098, 2), Code::ActivitySoldOut);
}

TEST_F(RacesAndShops, TheHolidayStepsAreClaimedInTheirOrder) {
  anna.cheat("stage 12117");
  anna.cheat("deed MeritEarned 10000");
  EXPECT_EQ(claim(anna, 12117, 1), Code::ActivityGoalUnmet);
  // These 61 minutes meet the first step. The merit earned before could not help, as no step can
  // be skipped.
  for (int minute = 0; minute <= 60; ++minute) {
    server.pass(60);
    detail(anna, 12117);
  }
  // The first claim takes the step of waiting and the second the merit step, which was met long
  // ago. The third needs the recharge.
  EXPECT_EQ(claim(anna, 12117, 1), 0);
  EXPECT_EQ(claim(anna, 12117, 1), 0);
  EXPECT_EQ(claim(anna, 12117, 1), Code::ActivityGoalUnmet);
  anna.cheat("deed Recharged 60");
  EXPECT_EQ(claim(anna, 12117, 1), 0);
  EXPECT_EQ(claim(anna, 12117, 1), Code::ActivityClaimed);
}

TEST_F(RacesAndShops, AnExchangeTakesTheTokensOfTheActivityAndNotThoseOfTheBag) {
  anna.cheat("stage 12095");
  anna.cheat("addItem 73100007 10");
  EXPECT_EQ(claim(anna, 12095, 1), Code::ActivityTokensShort);
  // These tokens are a count kept by the activity. The refused claim takes none and the good one
  // 2, so 1 of 3 is left.
  anna.cheat("activityCount 12095 token73100007 3");
  EXPECT_EQ(claim(anna, 12095, 2), Code::ActivityTokensShort) << "a chart is missing";
  EXPECT_EQ(claim(anna, 12095, 1), 0);
  EXPECT_EQ(detail(anna, 12095).value(73100007), 1);
}

TEST_F(RacesAndShops, WreckersLeaveSalvageAndGoWithTheEvent) {
  server.change(anna.id, [](Player& p) { p.get<Armory>().stock = {{Armory::firstTank, 30000}}; });
  anna.cheat("stage 12095");
  const auto salvage = [&] {
    const auto now = detail(anna, 12095);
    return now.value(73100007) + now.value(73100008) + now.value(73100009);
  };
  EXPECT_EQ(salvage(), 0);
  const auto near = anna.ask(ActMonsterTimesReq{}).last<ActMonsterListNotify>().monterList;
  ASSERT_EQ(near.size(), 3u);
  ASSERT_EQ(anna.ask(marchRequest(GameDef::TROOP_MONSTER, near[0].pos,
                                  strongestLineUp(look(server.world(), anna.id))))
                .refusal(),
            0);
  for (int leg = 0; leg < 40; ++leg) server.pass(60);
  EXPECT_EQ(salvage(), 1);
  anna.cheat("stage 12095 0");
  // near[0] was attacked, so the untouched near[1] shows that the event's end itself clears the
  // map.
  EXPECT_FALSE(objectAt(server.world(), WorldMap, near[1].pos));
}

TEST_F(RacesAndShops, AGiftCodeIsRedeemedOnceByEachPlayer) {
  // The order matters: " welcome " passes despite its spaces and small letters, and the same code
  // in capitals is then used up. Boris runs through the same rows after Anna, so her use does not
  // spend the code for him.
  const std::pair<const char*, std::int32_t> cases[] = {{"", Code::GiftCodeUnknown},
                                                        {"WELCOM", Code::GiftCodeUnknown},
                                                        {" welcome ", 0},
                                                        {"WELCOME", Code::GiftCodeUsed}};
  for (Phone* who : {&anna, &boris})
    for (const auto& [code, refusal] : cases)
      EXPECT_EQ(who->ask(PackageCodeReq{code}).refusal(), refusal) << code;
}

}  // namespace
}  // namespace server
