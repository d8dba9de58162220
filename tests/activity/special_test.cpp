/*
 * Checks rules for special activities at two depths. The first tests call the rule functions on
 * states built by hand, with no server behind them. The rest use a fixture that owns a local
 * server and one player: cheats set the stage, real requests are sent as a client would send them,
 * and the refusal code or the state that comes back is compared. Time moves only where a test
 * passes it, so the order of staging, passing time and asking is part of each scenario.
 */
#include "kite/config/campaign/chapter.h"
#include "kite/message/activity/services.h"
#include "kite/message/armory/weapon_part.h"
#include "kite/message/campaign/chapter.h"
#include "kite/message/commander/commander.h"
#include "kite/message/role/naming.h"
#include "kite/message/service/friends.h"
#include "kite/rule/activity/bonuses.h"
#include "kite/rule/activity/ids.h"
#include "kite/rule/activity/special/account.h"
#include "kite/rule/activity/special/anniversary.h"
#include "kite/rule/activity/special/contest.h"
#include "kite/rule/activity/special/friends.h"
#include "kite/rule/activity/special/ids.h"
#include "kite/rule/activity/special/retrieval.h"
#include "kite/rule/commander/commander.h"
#include "server/activity/run.h"
#include "server/activity/special/benefits.h"
#include "server/bag/bag.h"
#include "server/days.h"
#include "server/phone.h"
#include "server/stand_ins.h"

// Activities of merged servers, the contest, the anniversary, and bonuses for other features.
namespace server {
namespace {

using namespace kite::activity;
using namespace GameDef;

TEST(SpecialActivities, ReadTheSameFiguresOnBothSides) {
  std::string figures;
  // From 1000 upwards, in either direction, a bonus is hundredths of a percent: 1205 reads
  // +12.05%, while 999 stays a plain number. The second argument in the next check moves that
  // limit to 0, so 300 becomes +3%.
  for (std::int64_t bonus : {999, 1000, 1250, 1205, -5000, 5}) figures += bonusFigure(bonus) + " ";
  EXPECT_EQ(figures + bonusFigure(300, 0), "+999 +10% +12.5% +12.05% -50% +5 +3%");
  // The count is of periods begun, not completed. No time or a negative span gives 0, one second
  // already gives 1, and 3601 seconds in periods of 3600 give 2.
  EXPECT_EQ(begunSince(100, 100, 86400) + begunSince(200, 100, 86400), 0);
  EXPECT_EQ(begunSince(99, 100, 86400), 1);
  EXPECT_EQ(begunSince(0, 3601, 3600), 2);
  const std::vector<RankData> ranking = {{.value = 2000}, {.value = 900}, {.value = 850}};
  // Passing takes one point more than the next better row has: 900 - 850 + 1 = 51. No rank, the
  // first rank and a rank beyond the list all give 0.
  EXPECT_EQ(pointsToNext(ranking, 3, 850), 51);
  for (int rank : {0, 1, 57}) EXPECT_EQ(pointsToNext(ranking, rank, 5), 0) << rank;
  EXPECT_EQ(pointsToNext({{.value = 900}, {.value = 5, .value3 = 1}}, 3, 5), 0) << "the own row";
}

// The rows of their details tell nothing, or only the present step.
TEST(MergeEvents, FollowTheCountersAndTheStepsOfTheirDetail) {
  const auto state = [](std::int32_t id) {
    return ActivityState{{.id = id, .status = 1, .dangCi = 1}, {.id = id}, true};
  };
  std::string recharge;
  // Each pair is the gold recharged and the claims already taken. 499 gold is not enough for one
  // claim and 1200 is enough for two, so the status is claimable after one claim and unmet after
  // two. The seventh claim is the last and turns it to claimed.
  for (auto [gold, claims] : {std::pair(0, 0), {499, 0}, {1200, 1}, {1200, 2}, {9000, 7}}) {
    auto now = state(YYHD_ACT_12123_ID);
    now.setParam(1, gold);
    now.setParam(2, claims);
    recharge += std::to_string(goalsOf(now, *now.activity().parts[1].goals)[0].status);
  }
  EXPECT_EQ(recharge, "00102");

  // The third pack gets no row on purpose: a pack the server says nothing about must still be on
  // sale. The fourth is sold out with its count told, the first without one.
  auto sale = state(YYHD_ACT_12124_ID);
  const Offers& offers = *sale.activity().parts[0].offers;
  sale.put(1) = {1, ActClaimed};  // a server may tell only that it is sold out
  sale.put(2) = {2, ActClaimable, 3};
  sale.put(4) = {4, ActClaimed, 4};
  std::string packs;
  for (const Pack& pack : packsOf(sale, offers))
    packs += std::to_string(pack.price[0].count) + (pack.isSoldOut() ? "- " : " ");
  EXPECT_EQ(packs, "128- 998 128 1988- ");
}

// For no row and the statuses 0, 1 and 2. A "+" stands for the button that asks the server.
TEST(AccountReward, LeadsWhereTheEditionVerifiesAccounts) {
  using enum AccountEdition;
  // Each expected string holds four answers, in the order of the loop over the statuses below.
  const struct {
    AccountEdition edition;
    bool hasScreen, isKnown;
    std::string expected;
  } cases[] = {
      {Domestic, false, false, "G+ G+ C+ D+ "}, {Domestic, true, false, "V V V V "},
      {Domestic, true, true, "V V C D "},       {Traditional, false, false, "G+ G+ C+ D+ "},
      {Traditional, false, true, "S S C D "},   {Publisher, false, false, "S S S S "},
      {Publisher, false, true, "S S C D "}};
  for (const auto& [edition, hasScreen, isKnown, expected] : cases) {
    std::string shown;
    for (int status = -1; status <= 2; ++status) {
      // With status -1 the field stays unset, which is how a missing row reaches the rule.
      AccountFacts facts{edition, hasScreen, isKnown};
      if (status >= 0) facts.status = status;
      const auto [step, hasCheck] = accountButtons(facts);
      // The letter is picked by the numeric value of the step, so this string must keep the order
      // of that enum.
      shown += std::string(1, "GVSCD"[int(step)]) + (hasCheck ? "+ " : " ");
    }
    EXPECT_EQ(shown, expected) << int(edition) << hasScreen << isKnown;
  }
}

struct SpecialServer : testing::Test {
  // Noon is far enough away from here that short passes of time stay within the day. The server is
  // declared before the phone because the phone is built on it and must be destroyed first.
  LocalServer server{timeOn(20822, 10 * secondsOfHour)};
  Phone anna{server, "anna"};

  void stage(std::int32_t id, int state = 1) {
    anna.cheat("stage " + std::to_string(id) + " " + std::to_string(state));
  }
  std::int32_t claim(std::int32_t id, std::int32_t index, std::int32_t type = 0) {
    return anna.ask(ActRewardDrawReq{id, index, 0, type}).refusal();
  }
  // Asks the server for the detail but fills in the icon by hand, so only the id and dangCi of the
  // icon can be relied on.
  ActivityState stateOf(std::int32_t id) {
    anna.heard();
    return {{.id = id, .dangCi = 1}, anna.ask(ActInfoReq{id}).get<ActInfoRsp>(), true};
  }
  std::int32_t attempts() {
    std::int32_t sum = 0;
    anna.heard();
    for (const auto& counter : anna.ask(ChapterCountReq{}).get<ChapterCountRsp>().chapterCountList)
      sum += counter.curCount;
    return sum;
  }
  // Reads the bag in the world directly and adds up all positions, since one item may lie in
  // several.
  std::int64_t held(std::int32_t itemId) {
    std::int64_t sum = 0;
    for (const auto& [pos, item] : look(server.world(), anna.id).get<Bag>().base)
      sum += item.itemId == itemId ? item.count : 0;
    return sum;
  }
};

// Both events add up: 5 attempts from the first, then 5 more for each row of the table. Ending
// them must restore the exact starting sum.
TEST_F(SpecialServer, AddsAttemptsToTheRunningDayAndTakesThemBack) {
  const auto usual = attempts();
  stage(YYHD_OFFICER_SUPPLY);
  EXPECT_EQ(attempts(), usual + 5);
  stage(YYHD_ACT_12126_ID);
  EXPECT_EQ(attempts(), usual + 5 + 5 * std::int32_t(config<ZhanYiCishuCfg>().size()));
  stage(YYHD_OFFICER_SUPPLY, 0);
  stage(YYHD_ACT_12126_ID, 0);
  EXPECT_EQ(attempts(), usual);
}

TEST_F(SpecialServer, WarSuppliesStrengthenTroopsWhereverABattleTakesAnAttempt) {
  enum : std::int32_t { Campaign = 1, Expedition = 1003, FogBeyondIt = 1053 };
  stage(YYHD_WAR_SUPPLY);
  EXPECT_EQ(attackBonusIn(server.world(), Campaign), 0);
  EXPECT_EQ(attackBonusIn(server.world(), Expedition), 3000);
  EXPECT_EQ(attackBonusIn(server.world(), FogBeyondIt), 3000);
}

TEST_F(SpecialServer, AMarchThatBeganInAnEarlierVersionGoesOnWithItsBattles) {
  // Hides the fixture's claim, because the step travels in the sub-index, which that one fixes at
  // 0.
  const auto claim = [&](int step) {
    return anna.ask(ActRewardDrawReq{YYHD_MARCH_FORWARD, 1, step}).refusal();
  };
  for (const bool isOld : {false, true}) {
    // Ending the activity before staging it again keeps the first pass from leaving progress to
    // the second.
    stage(YYHD_MARCH_FORWARD, 0);
    stage(YYHD_MARCH_FORWARD);
    anna.cheat("deed BattleWon 1 1310");
    // The old march has its counter for step 1 written directly in place of a claim. The same
    // later victory then completes step 2 for the old march only.
    if (isOld)
      anna.cheat("activityCount 12044 step1 1");
    else
      EXPECT_EQ(claim(1), 0);
    anna.cheat("deed BattleWon 1 1410");
    EXPECT_EQ(claim(2) == 0, isOld);
  }
}

TEST_F(SpecialServer, KeepsAPriceForTheTapsThatAreOnTheirWayWhenASaleEnds) {
  constexpr std::int64_t books = 1000;
  const auto usual = nextCommandLevel(40).back().count;
  anna.cheat("setLevel 60");
  // Measures what an upgrade really costs. Each call first puts the level back to 40 and fills the
  // books up to 1000, so the prices of different moments can be compared; what is missing
  // afterwards was paid.
  const auto price = [&] {
    server.change(anna.id, [&](Player& p) { p.role.tongShuai = 40; });
    anna.cheat("addItem 24300010 " + std::to_string(books - held(ITEM_TONGSHUAI_BOOK)));
    EXPECT_EQ(anna.ask(CaptainUpgradeReq{}).get<CaptainUpgradeRsp>().result, 1);
    return books - held(ITEM_TONGSHUAI_BOOK);
  };
  EXPECT_EQ(price(), usual);
  stage(YYHD_COMMANDER_UPGRADE);
  const auto reduced = price();
  EXPECT_LT(reduced, usual);
  // The reduced price outlives the sale briefly: it still holds at once after the end and is gone
  // three seconds later.
  stage(YYHD_COMMANDER_UPGRADE, 0);
  EXPECT_EQ(price(), reduced);
  server.pass(3);
  EXPECT_EQ(price(), usual);
}

TEST_F(SpecialServer, GivesReturningPlayersTheirBonusesForSoManyUses) {
  // Asking for the bonus spends one use, so it runs inside a change of the player. Ten calls after
  // the return give 4000 each and the eleventh gives 0; an extra call added here would shift the
  // count.
  const auto bonus = [&] {
    std::int64_t rate = 0;
    server.change(anna.id, [&](Player& p) { rate = gatheredLoadBonus(p); });
    return rate;
  };
  EXPECT_EQ(bonus(), 0);
  anna.cheat("comeBack");
  for (int use = 0; use < 10; ++use) EXPECT_EQ(bonus(), 4000) << use;
  EXPECT_EQ(bonus(), 0);
}

TEST_F(SpecialServer, SellsWhatWasMissedYesterdayOnce) {
  enum : std::int32_t { OfficerBattles = 1, DeviceBattles = 3 };
  stage(YYHD_ACT_12135_ID);
  EXPECT_TRUE(stateOf(YYHD_ACT_12135_ID).detail.detailList.empty()) << "there was no yesterday";
  server.pass(secondsOfDay);
  anna.cheat("addItem 20000001 1000");
  anna.cheat("addItem 20000002 1000000");
  // Taken after the day has passed, so that the new day's attempts are the base for the purchase.
  const auto before = attempts();
  EXPECT_EQ(claim(YYHD_ACT_12135_ID, OfficerBattles, 1), Code::ActivityGoalUnmet) << "locked";
  anna.cheat("tongguan 201");
  anna.cheat("setLevel 10");
  EXPECT_EQ(claim(YYHD_ACT_12135_ID, OfficerBattles, 1), 0);
  EXPECT_EQ(attempts(), before + 3) << "half of five, rounded up";
  // The purchase was made with type 1, yet type 0 is refused too: both share the one sale of a
  // row.
  EXPECT_EQ(claim(YYHD_ACT_12135_ID, OfficerBattles), Code::ActivityClaimed);
  EXPECT_EQ(claim(YYHD_ACT_12135_ID, DeviceBattles), Code::ActivityGoalUnmet);
  anna.cheat("setLevel 22");
  EXPECT_EQ(claim(YYHD_ACT_12135_ID, DeviceBattles), 0);
}

TEST_F(SpecialServer, CountsAsMissedWhatTheEventsOfYesterdayAdded) {
  const auto missed = [&] { return stateOf(YYHD_ACT_12135_ID).value(MissedPirates); };
  anna.cheat("setLevel 10");
  stage(YYHD_ACT_12126_ID);
  server.pass(secondsOfDay);
  stage(YYHD_ACT_12135_ID);
  const auto withEvent = missed();
  // Yesterday is what counts. Ending the event today changes nothing, the next day the figure
  // drops by one, and starting the event again does not raise it on that same day.
  stage(YYHD_ACT_12126_ID, 0);
  EXPECT_EQ(missed(), withEvent) << "the day after it";
  server.pass(secondsOfDay);
  EXPECT_EQ(missed(), withEvent - 1);
  stage(YYHD_ACT_12126_ID);
  EXPECT_EQ(missed(), withEvent - 1) << "its first day";
}

TEST_F(SpecialServer, RepeatsTheRechargeRewardSevenTimes) {
  stage(YYHD_ACT_12123_ID);
  anna.cheat("deed Recharged 1200");
  // Claims until the first refusal and counts the successes. 1200 gold yields 2; the further 9000
  // would pay for more, but only 5 of the seven are left.
  const auto claims = [&] {
    int count = 0;
    while (claim(YYHD_ACT_12123_ID, 1) == 0) ++count;
    return count;
  };
  EXPECT_EQ(claims(), 2);
  anna.cheat("deed Recharged 9000");
  EXPECT_EQ(claims(), 5);
  EXPECT_EQ(claim(YYHD_ACT_12123_ID, 1), Code::ActivityClaimed);
}

TEST_F(SpecialServer, PaysForFriendsOnceAndOnlyForThoseWhoFollowBack) {
  constexpr auto friends = YYHD_ACT_12128_ID;
  Phone boris(server, "boris"), carla(server, "carla");
  for (auto id : {boris.id, carla.id}) anna.ask(FriendsAddReq{id});
  boris.ask(FriendsAddReq{anna.id});
  stage(friends);
  // The tens of the index choose the friend and the units the goal, so 21 is the first goal of a
  // second friend, whom Anna does not have until Carla follows back.
  EXPECT_EQ(claim(friends, 11), 0);
  EXPECT_EQ(claim(friends, 11), Code::ActivityClaimed);
  EXPECT_EQ(claim(friends, 12), Code::ActivityGoalUnmet);
  EXPECT_EQ(claim(friends, 21), Code::ActivityLocked) << "Carla does not follow back";

  // The three cheers bring the 30 points that are checked at the end; a fourth is refused.
  for (int cheer = 0; cheer < 3; ++cheer) EXPECT_EQ(claim(friends, 1), 0);
  EXPECT_EQ(claim(friends, 1), Code::ActivityClaimed);
  EXPECT_EQ(claim(friends, 2), Code::Impossible);
  EXPECT_EQ(claim(friends, 101), Code::ActivityGoalUnmet) << "30 points are too few";
  anna.cheat("deed MeritEarned 2000");
  EXPECT_EQ(claim(friends, 101), 0);
  EXPECT_EQ(claim(friends, 101), Code::ActivityClaimed);
  EXPECT_EQ(stateOf(friends).param(1), 30);
}

TEST_F(SpecialServer, NeighborsWhoFollowBackTakeNoFriendsPlaceUnlessTheFriendIsGone) {
  anna.cheat("populate");
  auto neighbors = standIns(server.world());
  // Takes as many neighbors as there are places, so a real friend gets in only by displacing one.
  neighbors.resize(mostBoundFriends);
  for (const auto id : neighbors) anna.ask(FriendsAddReq{id});
  server.pass(15);
  const auto befriend = [&](const std::string& name) {
    // The phone lives only as long as this call, so each friend goes offline right after the bond
    // is made.
    Phone phone(server, name);
    phone.ask(NamingReq{name});
    anna.ask(FriendsAddReq{phone.id});
    phone.ask(FriendsAddReq{anna.id});
  };
  befriend("Clara");
  server.pass(1);  // she leaves
  server.pass(8 * secondsOfDay);
  befriend("Boris");
  stage(YYHD_ACT_12128_ID);
  std::set<std::string> names;
  for (const auto& bound : boundFriends(stateOf(YYHD_ACT_12128_ID))) names.insert(bound.name);
  // Names are gathered in a set, so the full size also proves that no friend is listed twice.
  EXPECT_EQ(std::ssize(names), mostBoundFriends);
  EXPECT_TRUE(names.contains("Boris"));
  EXPECT_FALSE(names.contains("Clara")) << "she has not been seen for a week";
}

TEST_F(SpecialServer, ANewcomerChangesNothingOnceTheContestIsDecided) {
  anna.cheat("populate");
  stage(YYHD_ACT_12154_ID);
  server.pass(secondsOfHour);
  stage(YYHD_ACT_12154_ID, ClaimStage);
  const auto pointsOfServers = [&] {
    std::vector<std::int64_t> points;
    for (const auto& each :
         anna.ask(ActTopRankFormSyncReq{}).last<ActTopRankFormSyncRsp>().scoreList)
      points.push_back(each.key);
    return points;
  };
  const auto decided = pointsOfServers();
  // Guards the comparison below: an empty list makes at() throw, and the points must be real ones
  // before they can be shown to stay fixed.
  EXPECT_GT(decided.at(0), 1000);
  Phone{server, "boris"}.ask(NamingReq{"Boris"});
  EXPECT_EQ(pointsOfServers(), decided);
}

TEST_F(SpecialServer, TakesTurnsWithTheTasksOfTheMergeRace) {
  stage(YYHD_ACT_12125_ID);
  std::string sizes;
  for (int day = 1; day <= 7; ++day) {
    // One row of the detail is not counted. The string has one digit per day, from 7 on the first
    // day to 5 on the seventh.
    sizes += std::to_string(stateOf(YYHD_ACT_12125_ID).detail.detailList.size() - 1);
    server.pass(secondsOfDay);
  }
  EXPECT_EQ(sizes, "7676765");
}

}  // namespace
}  // namespace server
