#include <gtest/gtest.h>

#include "client.h"
#include "kite/message/corps/corps.h"
#include "kite/message/error.h"
#include "kite/message/login/login.h"

namespace kite {
namespace {

TEST(Answers, AnEarlierAnswerDoesNotEndTheWaitOfTheNextWindow) {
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
  EXPECT_TRUE(the<Answers>().areAwaited(since));
  client.receive(FetchServerTimeRsp{});
  EXPECT_FALSE(the<Answers>().areAwaited(since));
}

// What happens, a second apart: a question, an answer, or x for a refusal, which names no request.
// The last answer is that to the question with the given number; nobody asked for number 0.
TEST(Answers, BelongToTheFirstQuestionThatCanStillHaveOne) {
  const std::pair<std::string_view, int> cases[] = {
      {"qa", 1}, {"qqa", 1}, {"qqaa", 2}, {"qxqa", 2}, {"qqxa", 2}, {"qaa", 0}, {"a", 0}};
  for (const auto& [events, number] : cases) {
    Client client;
    client.listener.silence();
    std::vector<double> asked{std::numeric_limits<double>::infinity()};
    for (const char event : events) {
      client.clock.advance(1);
      if (event == 'q') asked.push_back(getTimerS()), request(CorpsMemberListReq{});
      if (event == 'a') client.receive(CorpsMemberListRsp{});
      if (event == 'x') client.receive(ErrCodeNotify{Code::Impossible});
    }
    EXPECT_EQ(the<Answers>().askedAt(CorpsMemberListRsp{}), asked[std::size_t(number)]) << events;
  }
}

}  // namespace
}  // namespace kite
