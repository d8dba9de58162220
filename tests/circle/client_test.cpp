/*
 * Feeds server messages to the client and checks which list entries, texts and requests follow
 * from them. A page of posts is built as the answer to a given list request, so a test decides
 * whether the answer matches the list that is open. The later tests go through the steps of
 * connecting: address request, address answer, accepted connection, and a drop in between.
 */
#include "client.h"

#include <gtest/gtest.h>

#include "kite/event/circle/circle.h"
#include "kite/manager/circle/chat_report_manager.h"

namespace kite {
namespace {

struct CircleClientTest : testing::Test, Client {
  static CircleGetReportRsp page(CircleGetReportReq list, int posts,
                                 const std::string& words = "Hello") {
    CircleGetReportRsp answer{list.circleType, list.arg1, list.arg2, list.arg3};
    // Ids count from 1, so a page of one post holds post 1, the one that the tests like and play.
    for (int id = 1; id <= posts; ++id)
      answer.reportList.push_back({.id = id, .roleId = 7, .title = words, .likeCount = 40});
    return answer;
  }
};

TEST_F(CircleClientTest, PagesGetTheirMarkers) {
  const struct {
    CircleGetReportReq list;
    int posts;
    std::vector<std::int32_t> markers;
  } cases[] = {{{AllPosts, 0, 1}, 7, {}},
               {{AllPosts, 0, 3}, 20, {-2, -1}},
               {{AllPosts, 0, 2}, 0, {-2}},
               {{ClassicPosts, 1, 2021, 1}, 20, {}}};
  // Page 3 with 20 posts gets both markers and an empty page 2 only -2, while 7 posts on page 1
  // and a full classic list get none.
  for (const auto& [list, posts, markers] : cases) {
    receive(page(list, posts));
    std::vector<std::int32_t> found;
    for (const auto& entry : the<ChatReportManager>().getCurrListData())
      if (entry.step != 0) found.push_back(entry.step);
    EXPECT_EQ(found, markers) << list.arg2;
  }
}

TEST_F(CircleClientTest, AListTakesOnlyItsOwnPageAndCountsALikeOnce) {
  open(ChatReportOtherMod{7});
  receive(page({OtherPosts, 7, 1, EveryPostTab}, 1));
  // The open list is page 1 of player 7, so page 2 and the page of player 8 must both be dropped.
  receive(page({OtherPosts, 7, 2, EveryPostTab}, 1, "Late"));
  receive(page({OtherPosts, 8, 1, EveryPostTab}, 1, "Late"));
  for (int taps = 0; taps < 2; ++taps) receive(CircleLikeRsp{1});
  play(1);
  EXPECT_TRUE(showing("Hello"));
  EXPECT_FALSE(showing("Late"));
  EXPECT_TRUE(stage.root().find("like")->children().back()->text().ends_with("41"));
}

TEST_F(CircleClientTest, NothingLeadsToReactionsToADeletedPost) {
  const auto reaction = [] { return the<ChatReportManager>().getPLReportId().reportId; };
  receive(CircleReportNewCommentNotify{5, CircleReportNewCommentNotify::commented});
  receive(CircleReportDeleteRsp{4});
  EXPECT_EQ(reaction(), 5);
  receive(CircleReportDeleteRsp{5});
  EXPECT_EQ(reaction(), 0);
}

TEST_F(CircleClientTest, WithoutItsConnectionARequestOnlyAsksForTheAddress) {
  EXPECT_FALSE(ChatReportManager::publishComment(1, "Hello"));
  EXPECT_EQ(sent<CircleServerInfoReq>().size(), 1u);
  EXPECT_TRUE(sent<CircleReportMessagePublishReq>().empty());
  receive(CircleServerInfoRsp{99});
  // With the address emptied, a second start of the connection would show, because it would fill
  // the address again.
  server.address.clear();
  dispatchEvent(CircleServerInfoRsp{99});
  EXPECT_EQ(server.address, "") << "the connection that is on its way is not started anew";
}

TEST_F(CircleClientTest, AListThatWasAskedForTooEarlyIsAskedForAgain) {
  open(ChatReportOtherMod{7});
  EXPECT_TRUE(sent<CircleGetReportReq>().empty());
  receive(CircleServerInfoRsp{99});
  server.accept();
  EXPECT_EQ(sent<CircleGetReportReq>().size(), 1u);
}

TEST_F(CircleClientTest, CommentsThatWereAskedForWithoutAConnectionComeWithTheNextOne) {
  open(ChatReportOtherMod{7});
  receive(CircleServerInfoRsp{99});
  server.accept();
  receive(page({OtherPosts, 7, 1, EveryPostTab}, 1));
  play(1);
  // Takes out the requests sent so far, so that the last check sees only those made after the
  // drop.
  sent<CircleGetReportReq>();
  server.drop("");
  auto* button = stage.root().find("comments");
  ASSERT_TRUE(button);
  tap(button->toScreen({button->size().width / 2, button->size().height / 2}));
  EXPECT_TRUE(sent<CircleReportCommentReq>().empty());
  dispatchEvent(CircleServerInfoRsp{99});
  server.accept();
  EXPECT_EQ(sent<CircleReportCommentReq>().size(), 1u);
  EXPECT_TRUE(sent<CircleGetReportReq>().empty()) << "the list is there already";
}

}  // namespace
}  // namespace kite
