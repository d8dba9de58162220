/*
 * Checks the activities that a player works through over time: sign-in, online time, weekly goals,
 * point tracks, boat tasks and returns. A few tests call the rules on states built by hand. The
 * others share a fixture whose player can disconnect and come back under the same name, which lets
 * them separate time spent online from time spent away. Cheats supply the deeds, requests claim
 * the rewards, and the refusal codes tell an unmet goal from a locked, expired or claimed one.
 */
#include "kite/message/activity/services.h"
#include "kite/message/activity/sign_in.h"
#include "kite/message/role/naming.h"
#include "kite/message/service/mail.h"
#include "kite/rule/activity/sign_in/days.h"
#include "kite/rule/activity/task/goals.h"
#include "server/activity/run.h"
#include "server/phone.h"

namespace server {
namespace {

using namespace GameDef;

TEST(DragonBoat, ReachesALevelAtItsThreshold) {
  const ActivityState state{.icon = {.id = YYHD_DRAGON_BOAT}};
  // Each row is points, level and the threshold shown as target. 100 points already reach level 1
  // and aim at 280; from 3650 on the level stays at 10 and the target stays at the last threshold.
  const std::int64_t cases[][3] = {
      {0, 0, 100}, {100, 1, 280}, {3649, 9, 3650}, {3650, 10, 3650}, {5000, 10, 3650}};
  for (const auto& [points, level, target] : cases) {
    EXPECT_EQ(boatLevelOf(state, points).level, level) << points;
    EXPECT_EQ(boatLevelOf(state, points).target, target) << points;
  }
}

TEST(DragonBoat, ListsWhatCanBeClaimedFirstAndOffersLast) {
  ActivityState state;
  // Pairs of row and status. Rows 4 and 5 have status 1 and come first by number, then statuses 3,
  // 2 and 0 follow. Row 11 is left out although its status is 1 as well.
  state.detail.detailList = {{2, 0}, {5, 1}, {1, 3}, {11, 1}, {3, 2}, {4, 1}};
  std::vector<std::int32_t> order;
  for (const auto& row : boatTasksOf(state)) order.push_back(row.index);
  EXPECT_EQ(order, (std::vector{4, 5, 1, 3, 2}));
}

TEST(SevenDays, BeginsWithTheDayThatWaits) {
  const struct {
    int today;
    std::vector<int> due;
    int first;
  } cases[] = {{3, {2, 3}, 3}, {0, {}, 1}, {5, {2, 4}, 2}, {9, {}, 7}};
  // Today wins if it is due, otherwise the earliest due day. With nothing due, today is held
  // within 1 to 7, so 0 gives 1 and 9 gives 7.
  for (const auto& [today, due, first] : cases) {
    ActivityState state{.detail = {.param2 = today}};
    for (int day : due) state.put(keyOfDay(2, day)).status = ActClaimable;
    EXPECT_EQ(firstSignInDay(state, 2), first) << today;
  }
}

TEST(GoalTabs, KeepTheNumbersOfGoalsBehindAnEmptyOne) {
  // The table of the spending goals has the numbered form, which most tabs read.
  const ActivityState state{.icon = {.id = 12179}};
  const std::pair<int, int> thirdKeys[] = {{12151, 3}, {12163, 103}, {12164, 3}, {12207, 3}};
  for (const auto& [actId, key] : thirdKeys) {
    const auto part =
        std::ranges::find_if(findActivity(actId)->parts, [](auto& each) { return !!each.goals; });
    // A copy, so that the adjustment does not touch the goals of the activity itself.
    Goals tab = *part->goals;
    // The comparison becomes a size of 0 or 1: goal 2 loses its reward and drops out, the others
    // keep one. The second entry left is therefore goal 3, and its key must still say so, for
    // example 103 and not 102.
    tab.adjust = [](auto&, Goal& goal) { goal.reward.resize(goal.number != 2); };
    EXPECT_EQ(goalsOf(state, tab).at(1).key, key) << actId;
  }
}

struct TaskServer : testing::Test {
  LocalServer server{timeOn(20822, 10 * secondsOfHour)};
  // Optional so that the player can leave: resetting it closes the phone, and emplacing it again
  // brings the same player back. Between the two it must not be used.
  std::optional<Phone> anna{std::in_place, server, "anna"};

  void stay(double seconds) {
    server.pass(seconds);
    anna->ask(FetchServerTimeReq{});
  }
  // The pass of 0 seconds lets the server notice the departure before the clock moves; otherwise
  // the absence could count as time online.
  void leaveFor(double seconds) {
    anna.reset();
    server.pass(0);
    server.pass(seconds);
    anna.emplace(server, "anna");
  }
  const Role& role() { return roleAt(server.world(), anna->id); }
  std::int32_t claim(std::int32_t id, std::int32_t index, std::int32_t subIndex = 0,
                     std::string text = {}) {
    return anna->ask(ActRewardDrawReq{id, index, subIndex, 0, std::move(text)}).refusal();
  }
  ActivityState stateOf(std::int32_t id) {
    anna->heard();
    return {{.id = id}, anna->ask(ActInfoReq{id}).get<ActInfoRsp>(), true};
  }
};

TEST_F(TaskServer, CountsOnlineTimeOnlyWhileThePlayerIsThereAndAnewEachDay) {
  stay(200);
  leaveFor(5000);
  EXPECT_EQ(stateOf(YYHD_ONLINE_GIFT).param(1), 200);
  EXPECT_EQ(claim(YYHD_ONLINE_GIFT, 1), Code::ActivityGoalUnmet);
  stay(100);
  EXPECT_EQ(claim(YYHD_ONLINE_GIFT, 1), 0);
  EXPECT_EQ(claim(YYHD_ONLINE_GIFT, 1), Code::ActivityClaimed);
  // Goes to 299 seconds after the next midnight. The count begins again there, so the goal of 300
  // seconds is one second short, whatever was online before.
  stay(timeOn(20823, 299) - server.world().now);
  EXPECT_EQ(claim(YYHD_ONLINE_GIFT, 1), Code::ActivityGoalUnmet);
  stay(1);
  EXPECT_EQ(claim(YYHD_ONLINE_GIFT, 1), 0);
}

TEST_F(TaskServer, KeepsWhatADayHasEarnedAndLetsTheRestExpire) {
  stay(3600);
  leaveFor(secondsOfDay);
  anna->cheat("deed Recharged 60");
  anna->cheat("addItem 20000001 1000");
  const auto gold = role().jinBi;
  // The tens of a key are the day and the units the row. On the second day 12 can no longer be
  // met, 21 and 32 are not met yet, and the gift 33 belongs to a day still to come.
  const std::pair<std::int32_t, std::int32_t> refused[] = {{12, Code::ActivityGoalUnmet},
                                                           {21, Code::ActivityGoalUnmet},
                                                           {32, Code::ActivityGoalUnmet},
                                                           {33, Code::ActivityLocked}};
  for (const auto& [key, code] : refused) EXPECT_EQ(claim(YYHD_WEEK_WELFARE, key), code) << key;
  EXPECT_EQ(stateOf(YYHD_WEEK_WELFARE).status(12), ActExpired);
  // The first day's gift can still be bought on the second day, twice in all; both together cost
  // the 150 gold checked next.
  for (auto code : {0, 0, Code::ActivitySoldOut}) EXPECT_EQ(claim(YYHD_WEEK_WELFARE, 13), code);
  EXPECT_EQ(role().jinBi, gold - 150);
  for (auto key : {11, 22}) EXPECT_EQ(claim(YYHD_WEEK_WELFARE, key), 0) << key;
}

TEST_F(TaskServer, SellsTheGiftsOfAWeekUntilItsCountdownEnds) {
  constexpr std::int32_t giftOfFirstDay = 13;
  anna->cheat("addItem 20000001 1000");
  anna->cheat("stage 12185");
  leaveFor(7 * secondsOfDay);
  for (auto id : {YYHD_WEEK_WELFARE, YYHD_WEEK_GIFTS}) {
    const auto icons = anna->ask(ActStateListReq{}).get<ActStateListRsp>().infoList;
    const auto icon = std::ranges::find(icons, id, &ActIconInfo::id);
    // Must stop the test here, since the lines below read through the iterator.
    ASSERT_NE(icon, icons.end()) << id;
    EXPECT_EQ(icon->time2, icon->time3) << "the client sells nothing once play is over";
    EXPECT_EQ(claim(id, giftOfFirstDay), 0) << id;
  }
}

TEST_F(TaskServer, KeepsWhatADayHasEarnedAlsoForThoseWhoBeginLater) {
  // Ten days go by before Boris exists, so key 11 proves that the week is counted from his own
  // first day and not from the server's.
  leaveFor(10 * secondsOfDay);
  std::optional<Phone> boris{std::in_place, server, "boris"};
  server.pass(3600);
  boris->ask(FetchServerTimeReq{});
  boris.reset();
  server.pass(secondsOfDay);
  boris.emplace(server, "boris");
  EXPECT_EQ(boris->ask(ActRewardDrawReq{YYHD_WEEK_WELFARE, 11}).refusal(), 0);
}

TEST_F(TaskServer, PaysTheBoxesBeforeTheOneThatIsClaimed) {
  anna->cheat("stage 12195");
  anna->cheat("deed DestroyedOnMap 1000");
  EXPECT_EQ(claim(YYHD_POINT_TRACKS, 2, 4), Code::ActivityGoalUnmet);
  EXPECT_EQ(claim(YYHD_POINT_TRACKS, 2, 7), Code::Impossible);
  EXPECT_EQ(claim(YYHD_POINT_TRACKS, 2, 3), 0);
  // The row keeps the highest box paid, as text. Claiming box 3 has paid 1 and 2 along with it,
  // which is why box 1 is refused next.
  EXPECT_EQ(stateOf(YYHD_POINT_TRACKS).find(2)->value1, "3");
  EXPECT_EQ(claim(YYHD_POINT_TRACKS, 2, 1), Code::ActivityClaimed);
}

TEST_F(TaskServer, CountsABoatTaskFromTheMomentItIsTakenAndNeverLosesAFinishedOne) {
  anna->cheat("stage 12050");
  // Reads the task offered in a row, performs exactly the deed it asks for and returns its points.
  // It must run before the offers change, as the row then holds another task.
  const auto doTaskIn = [this](std::int32_t row) {
    const Cell task = boatTask(stateOf(YYHD_DRAGON_BOAT).find(row)->subStatus.at(0));
    anna->cheat("deed " + task["deed"].text() + " " + std::to_string(task["canshu"].number()) +
                " " + std::to_string(task["subject"].number()));
    return task["jifen"].number();
  };
  const auto request = [this](std::int32_t row) {
    return anna->ask(ActLotteryReq{YYHD_DRAGON_BOAT, 0, row}).refusal();
  };
  // Done before the task is taken, so it must not count: the claim after the request is still
  // unmet.
  doTaskIn(10);
  EXPECT_EQ(request(10), 0);
  EXPECT_EQ(claim(YYHD_DRAGON_BOAT, 10), Code::ActivityGoalUnmet);
  // Finished but never claimed. Asking for new offers, and then for another task, must still
  // credit its points.
  auto points = doTaskIn(10);
  EXPECT_EQ(request(0), 0) << "new offers";
  EXPECT_EQ(request(1), 0) << "another task";
  EXPECT_EQ(stateOf(YYHD_DRAGON_BOAT).param(1), points);
  points += doTaskIn(1);
  anna->cheat("activityCount 12050 done 18");
  EXPECT_EQ(request(0), Code::BoatNoTasksLeft) << "the finished one was the last for today";
  anna->cheat("stage 12050 2");
  EXPECT_EQ(stateOf(YYHD_DRAGON_BOAT).param(1), points) << "it counts with the end of play";
  EXPECT_EQ(claim(YYHD_DRAGON_BOAT, 1), Code::ActivityClaimed);
  EXPECT_NE(request(10), 0);
}

TEST_F(TaskServer, WelcomesEachReturnOnce) {
  Phone boris{server, "boris"};
  const std::string name = "Boris";
  boris.ask(NamingReq{name});
  anna->ask(NamingReq{"Anna"});
  EXPECT_EQ(claim(YYHD_ACT_12129_ID, 1), Code::ActivityOver);
  for (int days : {10, 20}) {
    leaveFor(days * secondsOfDay);
    EXPECT_EQ(stateOf(YYHD_ACT_12129_ID).param(1), days);
    EXPECT_EQ(claim(YYHD_ACT_12129_ID, 1), 0);
    EXPECT_EQ(claim(YYHD_ACT_12129_ID, 2), Code::ActivityGoalUnmet);
    // The order matters: the two refused names must leave the form unused, so that the valid one
    // still succeeds, and only its repetition finds it claimed.
    const std::pair<std::string, std::int32_t> names[] = {{"", Code::WelcomeUnknownName},
                                                          {role().jueSeMing, Code::WelcomeOwnName},
                                                          {name, 0},
                                                          {name, Code::ActivityClaimed}};
    for (const auto& [given, code] : names)
      EXPECT_EQ(claim(YYHD_ACT_12129_ID, welcomeFormRow, 0, given), code) << given;
  }
}

TEST_F(TaskServer, MailsTheChestsThatAReturningPlayerHasLeft) {
  leaveFor(10 * secondsOfDay);
  stay(1000);
  const auto running = anna->ask(ActStateListReq{}).get<ActStateListRsp>().infoList;
  // Copied while the first return is still running, so that the chests expected below are read
  // from the row of that return and not of the next.
  const auto icon = *std::ranges::find(running, YYHD_ACT_12129_ID, &ActIconInfo::id);
  leaveFor(8 * secondsOfDay);
  std::map<std::int32_t, std::int64_t> mailed;
  for (const auto& mail : anna->ask(MailInfoReq{}).get<MailInfoRsp>().mailList)
    for (const auto& [id, count] : mail.itemList) mailed[id] += count;
  for (const char* chest : {"olaward_1", "olaward_2"})
    for (const auto& [id, count] : ActivityState{.icon = icon}.row()[chest].items())
      EXPECT_GE(mailed[id], count) << chest << " " << id;
}

}  // namespace
}  // namespace server
