#include <gtest/gtest.h>

#include "client.h"
#include "kite/message/corps/corps.h"
#include "kite/message/login/login.h"

namespace kite {
namespace {

TEST(FirstAnswers, AnEarlierAnswerDoesNotEndTheWaitOfTheNextWindow) {
  Client client;
  client.listener.silence();             // here windows wait
  request(FetchServerTimeReq{});         // a first window waits
  request(FetchServerTimeReq{});         // a second one waits
  client.receive(FetchServerTimeRsp{});  // the answer to the first
  client.clock.advance(0.1);
  const double since = getTimerS();
  request(CorpsMemberListReq{});  // a third one opens
  request(FetchServerTimeReq{});
  client.receive(FetchServerTimeRsp{});  // the answer to the second
  EXPECT_TRUE(the<FirstAnswers>().areAwaited(since));
  client.receive(FetchServerTimeRsp{});
  EXPECT_FALSE(the<FirstAnswers>().areAwaited(since));
}

}  // namespace
}  // namespace kite
