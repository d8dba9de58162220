/*
 * Checks how the client watches over its connection, with the test playing the server and moving
 * the time. The fixture's diary writes down three kinds of events, and wait lets time pass and
 * returns the entries that are new since the last reading. The expectations of a test therefore
 * follow one another, each covering its own stretch of time. An unanswered request first brings up
 * the waiting layer and, if the silence goes on, a reported error.
 */
#include <gtest/gtest.h>

#include "client.h"
#include "kite/event/event_name.h"
#include "kite/event/login/login.h"
#include "kite/kit/text/time_text.h"
#include "kite/manager/login/connection_manager.h"
#include "kite/manager/login/login_manager.h"
#include "kite/manager/role/role_manager.h"
#include "login/diary.h"

namespace kite {
namespace {

constexpr auto doubt = "OPEN_WAITING_LAYER{showReconn=true} ";
constexpr auto calm = "CLOSE_WAITING_LAYER{} ";

// The waiting layer is closed before the error is reported; the space at the end matches the way
// the diary separates its entries.
std::string lost(NetError type) { return calm + describe(EventName::NET_ERROR_REPORT{type}) + ' '; }

struct WatchTest : testing::Test, Client {
  Diary diary;
  ConnectionManager& watch = the<ConnectionManager>();

  WatchTest() {
    using namespace EventName;
    the<RoleManager>().setRoleId(10000000001);
    diary.hear<OPEN_WAITING_LAYER, CLOSE_WAITING_LAYER, NET_ERROR_REPORT>();
  }
  // What was heard within so many seconds from now.
  std::string wait(double seconds) {
    play(seconds);
    return diary.read();
  }
};

TEST_F(WatchTest, ADeadConnectionIsDoubtedAndThenReportedOnce) {
  // The stretches add up: the doubt comes between 2.9 and 3.1 seconds, the report between 5.8 and
  // 6.1.
  watch.reqServerTime();
  EXPECT_EQ(wait(2.9), "");
  EXPECT_EQ(wait(0.2), doubt);
  EXPECT_EQ(wait(2.7), "");
  EXPECT_EQ(wait(0.3), lost(NetError::NoTime));
  EXPECT_FALSE(server.open());
  EXPECT_EQ(wait(30), "");
}

TEST_F(WatchTest, AnAnswerEndsTheDoubtAndTheNextRequestIsWatchedAgain) {
  for (int i = 0; i < 2; ++i) {
    the<Net>().send(PlayerGainTipsReq{});
    EXPECT_EQ(wait(4), doubt);
    receive(FetchServerTimeRsp{5000});
    EXPECT_EQ(wait(1), calm);
  }
  the<Net>().send(PlayerGainTipsReq{});
  // Seven seconds cover both steps. The error is Silence after an ordinary request, but NoTime
  // when the time request itself stays unanswered.
  EXPECT_EQ(wait(7), doubt + lost(NetError::Silence));
}

TEST_F(WatchTest, ARequestWithoutAnswerDoesNotEndAHealthyConnection) {
  the<Net>().send(PlayerGainTipsReq{});
  EXPECT_EQ(wait(3.1), doubt);
  // The doubt made the client ask for the time by itself, and the answer to that is enough to keep
  // the connection.
  ASSERT_EQ(sent<FetchServerTimeReq>().size(), 1u);
  receive(FetchServerTimeRsp{5000});
  EXPECT_EQ(wait(9), calm);
  EXPECT_NEAR(getServerTime(), 5009, 1e-3);
}

TEST_F(WatchTest, AnyMessageAfterAnUnansweredTimeRequestPreventsTheLogout) {
  watch.reqServerTime();
  EXPECT_EQ(wait(4), doubt);
  receive(PlayerInstrNotify{});
  EXPECT_EQ(wait(9), calm);
}

TEST_F(WatchTest, AnAnswerInTheSameMomentIsAnAnswer) {
  watch.reqServerTime();
  receive(FetchServerTimeRsp{5000});
  EXPECT_EQ(wait(20), "");
}

TEST_F(WatchTest, TheTimeIsAskedEveryTenSecondsWhileThereIsAConnection) {
  watch.addServerTimeSch();
  // The second call must not add a second timer, or two requests would go out in each round.
  watch.addServerTimeSch();
  for (int i = 0; i < 3; ++i) {
    // Holds in later rounds too, because sent hands over only what is new since it was last asked.
    EXPECT_TRUE(sent<FetchServerTimeReq>().empty());
    EXPECT_EQ(wait(10.1), "");
    EXPECT_EQ(sent<FetchServerTimeReq>().size(), 1u);
    receive(FetchServerTimeRsp{5000});
  }
}

TEST_F(WatchTest, AnAnswerThatTookAWhileLeavesTheClockAsItIs) {
  receive(FetchServerTimeRsp{5000});
  play(1.1);
  receive(FetchServerTimeRsp{5000});  // sent at 5000.99
  EXPECT_NEAR(getServerTime(), 5001.1, 1e-3);
  // Before this the answer was 1.1 seconds behind and was ignored. Now the clock stands at 5003.1,
  // too far from 5000 to be explained by rounding and delay, so it is set back.
  play(2);
  receive(FetchServerTimeRsp{5000});
  EXPECT_NEAR(getServerTime(), 5000, 1e-3);
}

TEST_F(WatchTest, AfterASleepTheConnectionIsDoubtedAtOnce) {
  dispatchEvent(EventName::APP_ENTER_FOREGROUND_EVENT{});
  EXPECT_EQ(wait(3.1), doubt);
}

TEST_F(WatchTest, AConnectionThatEndsByItselfIsReportedUnlessItWasExplained) {
  server.drop("reset");
  EXPECT_EQ(diary.read(), lost(NetError::Disconnected));
  the<Net>().doConnect("server", 1);
  server.accept();
  // Announces that the coming loss needs no message of its own; the drop then only closes the
  // waiting layer.
  dispatchEvent(EventName::LOGIN_IS_SHOW_LOSE_CONN{false});
  server.drop("logged in elsewhere");
  EXPECT_EQ(diary.read(), calm);
  the<LoginManager>().logout();
  EXPECT_EQ(wait(30), "");
}

TEST_F(WatchTest, DaysDoNotBeginWhenASleepingPhoneWakesUp) {
  constexpr std::int64_t midnight = 1714924800;  // 16:00 UTC
  // The notice of the new day comes once at midnight itself and once seven hours late; both times
  // the day must begin at the same moment.
  for (const double asleep : {0, 7 * 3600}) {
    receive(FetchServerTimeRsp{midnight - 5});
    stage.clock().advance(5 + asleep);
    receive(TimeTriggerNotify{0});
    EXPECT_EQ(getHour(midnight), 0) << asleep;
  }
  // The midnight is kept outside the fixture and would reach into later tests.
  useMidnight({});
}

}  // namespace
}  // namespace kite
