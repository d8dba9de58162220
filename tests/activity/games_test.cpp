/*
 * Checks the rules of card flipping, elimination, riddles and boat races by calling them directly,
 * without a server. The first three are plain functions whose answer is compared. RaceView keeps
 * state instead: it takes notices with the current time, moves on by step, and tells where boats
 * and map stand, so the order of calls in a race test matters.
 */
#include <gtest/gtest.h>

#include "kite/rule/activity/game/boat_race.h"
#include "kite/rule/activity/game/card_flip.h"
#include "kite/rule/activity/game/elimination.h"
#include "kite/rule/activity/game/hunts.h"
#include "kite/rule/activity/game/ids.h"
#include "kite/rule/activity/game/riddles.h"
#include "kite/rule/activity/ids.h"

namespace kite::activity {
namespace {

TEST(CardFlip, OffersWhatTheHandAllows) {
  struct Case {
    std::int64_t hand, freeStarts, reflips;
    int stars;
    const char *first, *second;
    std::int64_t firstPrice, secondPrice;
    bool asksFirst, isSecondOpen;
  };
  // Without a hand, a free start makes the first step cost 0 and ask nothing; otherwise it costs
  // 58 and asks. With a hand, the second step closes at 0 reflips, and at 6 stars even with 3
  // reflips left.
  for (const Case& c : {Case{0, 1, 5, 0, "activity_1018", "activity_1038", 0, 238, false, true},
                        Case{0, 0, 5, 0, "activity_1025", "activity_1038", 58, 238, true, true},
                        Case{2, 0, 3, 4, "activity_1168", "activity_1044", 0, 38, true, true},
                        Case{1, 0, 0, 4, "activity_1168", "activity_1044", 0, 38, false, false},
                        Case{1, 0, 3, 6, "activity_1168", "activity_1044", 0, 38, true, false}}) {
    ActivityState state{.icon = {.id = GameDef::YYHD_ZSYT_PANEL}};
    state.setParam(1, c.hand);
    state.setParam(2, c.freeStarts);
    state.setParam(4, c.reflips);
    const auto [first, second] = handSteps(state, c.stars);
    EXPECT_EQ(first.label, c.first);
    EXPECT_EQ(second.label, c.second);
    EXPECT_EQ(first.price, c.firstPrice);
    EXPECT_EQ(second.price, c.secondPrice);
    EXPECT_EQ(!first.question.empty(), c.asksFirst);
    EXPECT_EQ(second.isOpen, c.isSecondOpen);
  }
}

// Places count from 1, row by row, on a board three wide, so 10 lies outside and has an empty
// group.
TEST(EliminationBoard, GroupsAndFallsColumnByColumn) {
  const IconBoard board{1, 1, 2,  //
                        1, 2, 2,  //
                        3, 3, 1};
  const auto sorted = [&](int place) {
    auto group = groupOf(board, place);
    std::ranges::sort(group);
    return group;
  };
  EXPECT_EQ(sorted(1), (std::vector{1, 2, 4}));
  EXPECT_EQ(sorted(9), std::vector{9});  // its kind touches it only at a corner
  EXPECT_EQ(sorted(10), std::vector<int>());
  EXPECT_EQ(groupOf({2, 2, 2, 2, 2, 2, 2, 2, 2}, 5).size(), 9u);
  // Place 5 groups with 3 and 6. The icon of 2 falls to 5, so entry 5 is 2 and entry 2 is 0. The
  // right column has nothing left above 9, so entries 3 and 6 are 0.
  EXPECT_EQ(sourcesAfter(groupOf(board, 5)), (std::array{1, 0, 0, 4, 2, 0, 7, 8, 9}));
}

// The slash in daan separates answers of which one is enough. Case, extra spaces and a leading
// article are forgiven; a part of an answer, such as chart, is not.
TEST(Riddles, ForgiveHowAnAnswerIsWritten) {
  const qiangdaCfg typed{.leixing = qiangdaCfg::typedRiddle, .daan = "map/sea chart"};
  for (const char* answer : {"map", "A map", "  the MAP. ", "Sea  chart"})
    EXPECT_TRUE(isRight(typed, answer)) << answer;
  for (const char* answer : {"", " ", "maps", "chart", "map/sea chart"})
    EXPECT_FALSE(isRight(typed, answer)) << answer;
}

// The course: 8 lanes of 12405 points on 20 screens of 640.
constexpr RaceRules rules{.distance = 12405, .screens = 20, .level = 50, .speedBonus = 4};
constexpr std::int64_t own = 7;

// Lane 3 is the player's boat. The lane is added to the speed, so by default lane 1 sails at 81
// and lane 8 at 88, counted from second 990.
ActBeachInfoNotify noticeOf(std::int32_t phase, int boats, double speed = 80, double distance = 0) {
  ActBeachInfoNotify notice{.status = phase};
  for (std::int32_t lane = 1; lane <= boats; ++lane)
    notice.raceList.push_back({.raceId = lane,
                               .roleId = lane == 3 ? own : 100 + lane,
                               .curSpeed = speed + lane,
                               .curSpeedTime = 990,
                               .distance = distance,
                               .skillIdList = {Frost}});
  return notice;
}

TEST(BoatRace, ShowsTheRaceToThoseWhoComeLate) {
  RaceView view(rules, 640);
  view.notice(noticeOf(Racing, 8, 80, 5000), 1000, own, true);
  // The notice comes 10 seconds after the speed was set, so boat 1 stands 810 points beyond the
  // reported 5000.
  EXPECT_FLOAT_EQ(view.boats().at(1).x, 200 + 5000 + 81 * 10);
  EXPECT_EQ(view.followed(), 3);
  // Two seconds of frames let the map reach the followed boat, which then has to stand in the
  // middle half of the screen.
  for (int frame = 0; frame < 60; ++frame) view.step(1.0 / 30);
  const float onScreen = view.boats().at(3).x + view.offset();
  EXPECT_GT(onScreen, 160);
  EXPECT_LT(onScreen, 480);
}

TEST(BoatRace, PlacesBoatsOnlyWhenTheirNumberChanges) {
  RaceView view(rules, 640);
  view.notice(noticeOf(RaceStartPending, 8), 990, own, true);
  view.notice(noticeOf(Racing, 8), 990, own, true);
  view.step(10);
  const float sailed = view.boats().at(1).x;
  EXPECT_FLOAT_EQ(sailed, 200 + 82 * 10);  // and a point a second that every boat creeps
  // Placed by this notice, boat 1 would stand at 200 + 9000 + 11 * 10 = 9310. As there are still
  // eight boats, it keeps its place and takes only the new speed.
  view.notice(noticeOf(Racing, 8, 10, 9000), 1000, own, true);
  EXPECT_FLOAT_EQ(view.boats().at(1).x, sailed);
  EXPECT_EQ(view.boats().at(1).speed, 11);
  // The empty list changes the number of boats, so the next notice places them again, with no time
  // passed since 990.
  view.notice(noticeOf(Racing, 0), 1000, own, true);
  view.notice(noticeOf(Racing, 8, 10, 9000), 990, own, true);
  EXPECT_FLOAT_EQ(view.boats().at(1).x, 200 + 9000);
}

TEST(BoatRace, EndsForThePlayerAtTheBeach) {
  RaceView view(rules, 640);
  view.notice(noticeOf(Racing, 8, 0, rules.distance), 990, own, true);
  EXPECT_TRUE(view.hasOwnFinished());
  EXPECT_TRUE(view.boats().at(3).effects.empty());
  EXPECT_FLOAT_EQ(view.boats().at(3).x, raceLane(3, rules).finish);
  view.grab();
  view.drag(1e6);
  // The map stops at both ends of the course: at 0, and after 19 screens, because the twentieth
  // fills the view.
  EXPECT_EQ(view.offset(), 0);
  view.drag(-1e6);
  EXPECT_EQ(view.offset(), -640 * 19);
  view.letGo();
  view.step(3);
  EXPECT_EQ(view.offset(), -640 * 19);  // nothing draws the map back
  view.notice(noticeOf(RaceSignUp, 2), 990, own, false);
  EXPECT_EQ(view.offset(), 0);
  EXPECT_EQ(view.order().size(), 2u);
}

TEST(BoatRace, ShowsTheBoatsAtTheBeachBetweenTheRounds) {
  RaceView view(rules, 640);
  view.notice(noticeOf(RoundOver, 8), 990, own, false);
  const float onScreen = view.boats().at(1).x + view.offset();
  EXPECT_GT(onScreen, 0);
  EXPECT_LT(onScreen, 640);
}

TEST(BoatRace, ListsTheFirstAtTheBeachFirst) {
  RaceView view(rules, 640);
  auto notice = noticeOf(Racing, 4, 0, rules.distance);
  notice.raceList[0].distance = 12000;
  notice.raceList[1].curSpeedTime = 985;
  notice.raceList[2].curSpeedTime = 970;
  notice.raceList[3].curSpeedTime = 980;
  view.notice(notice, 990, own, true);
  // Lane 1 is still short of 12405 and comes last. The others have arrived and follow by
  // curSpeedTime: 970, 980, 985.
  EXPECT_EQ(view.order(), (std::vector{3, 4, 2, 1}));
}

TEST(BoatRace, TellsTheFirstReasonAgainstSigningUp) {
  struct Case {
    std::int64_t level, count;
    double speed;
    std::int32_t status;
    const char* problem;
  };
  // Each row clears the obstacle that the row before it reported: level, full lanes, speed,
  // status. EXPECT_STREQ takes two null pointers as equal, which the last row needs.
  for (const Case& c :
       {Case{49, 8, 1, CannotSignUp, "activity_1763"},
        Case{50, 8, 1, CannotSignUp, "activity_1764"},
        Case{50, 7, 1, CannotSignUp, "activity_1765"},
        Case{50, 7, 4, CannotSignUp, "activity_1788"}, Case{50, 7, 4, CanSignUp, nullptr}})
    EXPECT_STREQ(signUpProblem(rules, c.level, c.count, c.speed, c.status), c.problem);
}

}  // namespace
}  // namespace kite::activity
