/*
 * Tests how the calendar moves events through their stages: in steps, over long jumps, by cheat,
 * and over 35 days of the real table. The regatta's handlers are registered once for the whole
 * program and write to heardOf, so a test that reads it first sets up OwnCalendar, which clears it
 * and puts in rows of its own. Most checks then compare the stage, or the text in heardOf, with
 * the time on the server's clock.
 */
#include "server/calendar.h"

#include <set>

#include "kite/config/activity/activity.h"
#include "kite/config/calendar.h"
#include "kite/data/resources.h"
#include "kite/message/login/local_server.h"
#include "kite/message/service/cheat.h"
#include "server/board.h"
#include "server/days.h"
#include "server/phone.h"

namespace server {
namespace {

constexpr EventId regatta = 990;
constexpr double hour = secondsOfHour, day = secondsOfDay;

struct RegattaEntry {
  std::int32_t boats = 0;
};

std::string heardOf;  // run.state, as the handlers were called
const Feature regattas([] {
  onStage(regatta, [](World&, const Stage& stage) {
    // State 0 marks the end of a run, so a whole run of this event reads "1.1 1.2 1.0 ".
    heardOf += std::to_string(stage.run) + "." + std::to_string(stage.state) + " ";
  });
  onSkippedRun(regatta, [](World& world, const Stage& stage) {
    EXPECT_GT(stage.until, world.now);
    heardOf += "skipped ";
  });
  enrolls(regatta, 1, [](Player& p) { ++ofRun<RegattaEntry>(p, regatta).boats; });
});

struct OwnCalendar {
  explicit OwnCalendar(const std::string& rows) {
    EXPECT_TRUE(replaceConfig("CalendarCfg", rows));
    heardOf.clear();
  }
  // The replaced rows belong to the whole program, so the resources are loaded again for the tests
  // that follow.
  ~OwnCalendar() { useResources("res"); }
};

// Every day: signing up from 1:00, racing from 2:00 to 3:00. It is midnight before the first run.
struct Calendar : testing::Test {
  // Members are built in this order and destroyed in reverse, so the rows are in place before the
  // server starts and stay until it is gone.
  OwnCalendar table{R"({[990] = {name = "regatta", stages = {{1, 3600}, {2, 3600}}, start = 3600,
                                 turn = 86400}})"};
  LocalServer server{timeOn(20822)};
  Stage stage() const { return stageOf(server.world(), regatta); }
};

TEST_F(Calendar, FinishesTheRunThatHadBegunAndSkipsThoseBetween) {
  server.pass(hour - 1);
  EXPECT_EQ(heardOf, "");
  server.pass(1);
  EXPECT_EQ(stage().until, server.clock.seconds() + hour);
  EXPECT_EQ(stageEnds(server.world(), regatta, 2), stage().runUntil);
  server.restart(5 * day + 1.5 * hour);
  // The clock went from 1:00 to 2:30 five days later. The first run gets its missing 1.2 and 1.0,
  // the four runs between leave no trace, and the one in progress becomes run 2 and catches up to
  // its second stage.
  EXPECT_EQ(heardOf, "1.1 1.2 1.0 2.1 2.2 ");
  EXPECT_EQ(stage().until, server.clock.seconds() + hour / 2);
  server.pass(hour);
  server.pass(3 * day);
  // The runs of the next three days began and ended within one jump, and the handler hears of them
  // once, not three times.
  EXPECT_EQ(heardOf, "1.1 1.2 1.0 2.1 2.2 2.0 skipped ") << "it slept through three runs";
  EXPECT_EQ(timeOfDay(stage().runFrom), hour);
}

TEST_F(Calendar, PlaysEveryStageUpToTheOneThatIsAskedFor) {
  Phone anna(server, "anna");
  const auto boats = [&] { return readRun<RegattaEntry>(server.world(), anna.id, regatta).boats; };
  // This line ends in "in" and leaves anna with one boat; the later "stage regatta" has no such
  // word and leaves her none in the new run.
  EXPECT_EQ(anna.ask(CheatReq{"stage regatta 2 in"}).refusal(), 0);
  EXPECT_EQ(stage().from, server.clock.seconds());
  anna.ask(CheatReq{"stage 990 0"});
  server.restart();
  EXPECT_EQ(boats(), 1) << "until the next run begins";
  Phone again(server, "anna");
  again.ask(CheatReq{"stage regatta"});
  EXPECT_EQ(boats(), 0);
  EXPECT_EQ(heardOf, "1.1 1.2 1.0 2.1 ");
  for (const char* line : {"stage", "stage nothing", "stage regatta 7", "stage regatta x"})
    EXPECT_EQ(again.ask(CheatReq{line}).refusal(), Code::Impossible) << line;
  EXPECT_EQ(stage().run, 2);
}

TEST_F(Calendar, LetsEachRankBeClaimedOnce) {
  const Phone anna(server, "anna"), boris(server, "boris");
  // Gives the refusal if there was one, else the rank, so one number tells both outcomes.
  const auto claim = [&](const Phone& phone) {
    std::int32_t rank = 0;
    const auto refusal = server->change([&](World& world) {
      Player p(world, phone.id);
      rank = claimRank(p, regatta);
    });
    return refusal != 0 ? refusal : rank;
  };
  server.pass(hour);
  EXPECT_EQ(claim(anna), Code::NotRanked);
  server->change([&](World& world) {
    // By points this is 7 with 9, then anna and 8 with 5 each, then boris with 0. Anna stands
    // before 8 and so is second; no points means no rank.
    award(world, regatta, boardOf({{anna.id, 5}, {7, 9}, {boris.id, 0}, {8, 5}}));
  });
  EXPECT_EQ(claim(anna), 2);
  EXPECT_EQ(claim(anna), Code::RankClaimed);
  EXPECT_EQ(claim(boris), Code::NotRanked);
  const Board& final = *awarded(server.world(), regatta);
  EXPECT_EQ(final.page(2, 2).front().id, 8);
  // The largest possible page must come out empty instead of overflowing into a valid position.
  EXPECT_TRUE(final.page(INT64_MAX, 2).empty());
}

// The whole calendar, for as long as all of its events take to come round.
TEST(WholeCalendar, BringsEveryWarWithinAWeekEveryActivityWithinFiveAndNeverTooMany) {
  const std::set<EventId> oneAtATime[] = {{154, 171, 181}, {132, 133, 152, 12119}};
  LocalServer server(timeOn(20822));
  std::map<EventId, int> seen;
  // 35 days of 48 half hours make 1680 steps, and halfHours / 48 is the day, counted from 0.
  for (int halfHours = 0; halfHours < 35 * 48; ++halfHours) {
    const auto running = runningEvents(server.world());
    // A later emplace of the same event changes nothing, so seen keeps the first day on which it
    // ran.
    for (const EventId event : running) seen.emplace(event, halfHours / 48);
    for (const auto& group : oneAtATime)
      ASSERT_LE(std::ranges::count_if(running, [&](auto id) { return group.contains(id); }), 1);
    const auto ofKind = [&](std::int32_t kind) {
      // Running events without a row in ActivityCommonCfg, and those without stages, are not
      // counted.
      return std::ranges::count_if(running, [&](auto id) {
        const auto* row = config<ActivityCommonCfg>().find(id);
        return row && row->actType == kind && !config<CalendarCfg>().find(id)->stages.empty();
      });
    };
    for (const auto kind : {ActOperating, ActCore}) {
      EXPECT_GE(ofKind(kind), 3) << "day " << halfHours / 48;
      EXPECT_LE(ofKind(kind), 16) << "day " << halfHours / 48;
    }
    server.pass(secondsOfHour / 2);
  }
  for (const auto& event : config<CalendarCfg>()) {
    // An event must have run exactly if it is not started by hand. The at() below relies on this,
    // as it would throw for an event that was never seen.
    ASSERT_NE(seen.contains(event.id), event.byHand == 1) << event.id;
    if (event.byHand) continue;
    // Ids from 1000 up have all 35 days to appear, the others just the first seven.
    EXPECT_TRUE(event.id >= 1000 || seen.at(event.id) < 7) << event.name;
  }
}

TEST(WholeCalendar, HoldsTheTradeDayOnSaturdaysOnWhateverDayTheServerOpened) {
  constexpr EventId tradeDay = 1213;
  // The nine days hold one Saturday each time: day 5 from the Monday, day 3 from the Wednesday and
  // day 6 from the Sunday.
  for (const std::int32_t opening : {20822, 20824, 20828}) {  // a Monday, a Wednesday, a Sunday
    LocalServer server(timeOn(opening, secondsOfHour));
    for (int days = 0; days < 9; ++days, server.pass(day))
      EXPECT_EQ(isRunning(server.world(), tradeDay), weekdayOf(dayOf(server.world())) == 6)
          << "day " << days << " after " << opening;
  }
}

}  // namespace
}  // namespace server
