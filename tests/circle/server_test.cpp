/*
 * Lets players post, like, comment and block each other on a local server and checks answers,
 * refusals and pushed messages. Anna is the usual author and Boris the usual reader, through whose
 * eyes the feed is read. A third phone registers with a ticket where a test needs the separate
 * connection of somebody who is looking at the circle. Time is passed by hand to reach the next
 * day or week.
 */
#include <gtest/gtest.h>

#include "kite/message/bag/bag.h"
#include "kite/message/circle/circle.h"
#include "kite/message/service/cheat.h"
#include "kite/message/service/friends.h"
#include "kite/message/service/mail.h"
#include "kite/rule/chat/markup.h"
#include "server/attempts.h"
#include "server/circle/posts.h"
#include "server/duel.h"
#include "server/login/ticket.h"
#include "server/phone.h"
#include "server/service/reports.h"

namespace server {
namespace {

struct CircleServerTest : testing::Test {
  // Posting needs a level that a new player lacks, as the refusal to Boris in the first test
  // shows.
  CircleServerTest() { anna.ask(CheatReq{"setLevel 35"}); }
  std::vector<CircleReportData> feed(CircleGetReportReq list = {}) {
    return boris.ask(list).get<CircleGetReportRsp>().reportList;
  }
  // Returns the id of the first entry in the feed of Boris, which is the new post only while the
  // list starts with the newest and Boris can see what Anna writes.
  std::int64_t post(std::string words, std::string attachment = {}) {
    anna.ask(CirclePostReportReq{std::move(words), std::move(attachment)})
        .get<CirclePostReportRsp>();
    return feed().at(0).id;
  }

  // The server is declared before the phones because they are constructed with it and destroyed
  // before it.
  LocalServer server;
  Phone anna{server, "anna"}, boris{server, "boris"};
};

TEST_F(CircleServerTest, PostsAreLimitedAndOnlyTheirAuthorDeletesThem) {
  EXPECT_EQ(boris.ask(CirclePostReportReq{"Hello"}).refusal(), Code::LevelTooLow);
  for (const auto& words : {std::string(), std::string(71, 'x')})
    EXPECT_EQ(anna.ask(CirclePostReportReq{words}).refusal(), Code::Impossible);
  std::int64_t id = 0;
  for (int i = 0; i < 5; ++i) id = post("Hello");
  EXPECT_EQ(anna.ask(CirclePostReportReq{"One more"}).refusal(), Code::NoPostsLeft);
  EXPECT_EQ(boris.ask(CircleReportDeleteReq{id}).refusal(), Code::NotYourPost);
  anna.ask(CircleReportDeleteReq{id}).get<CircleReportDeleteRsp>();
  EXPECT_EQ(boris.ask(CircleLikeReq{id}).refusal(), Code::PostGone);
  // 86400 seconds are a whole day, so the date changes at whatever hour the test began, and all
  // five posts are available again.
  server.pass(86400);
  EXPECT_EQ(
      anna.ask(CircleReportPostCountLeftReq{}).get<CircleReportPostCountLeftRsp>().postCountLeft,
      5);
}

TEST_F(CircleServerTest, ALikeCountsOnceAndACommentIsTextFromItsRealAuthor) {
  const auto id = post("Hello");
  for (int i = 0; i < 2; ++i) boris.ask(CircleLikeReq{id});
  EXPECT_EQ(feed().at(0).likeCount, 1);
  // The request carries markup and a false name. The checks at the end want the name replaced by
  // that of the sender and the markup gone from the text.
  const CircleReportMessagePublishReq link{id, "<u>gold#https://example.org</u>", "Admin"};
  boris.ask(link);
  // Who looks at the circle sees what others do there.
  Phone circle{server};
  circle.ask(CircleRegisterReq{.roleId = boris.id, .ticket = lineTicket(boris.id)});
  circle.ask(CircleGetReportReq{});
  anna.ask(CircleLikeReq{id});
  EXPECT_EQ(circle.heard().get<CirclePostStateNotify>().likeCount, 2);
  // The author hears of it with the next connection, and no more after looking at the post or at
  // the list of all own posts.
  const auto reactions = [&] {
    // Each call connects a new phone as Anna, since the waiting reactions are told on entering.
    const CircleRegisterReq enter{.roleId = anna.id, .ticket = lineTicket(anna.id)};
    return Phone{server}.ask(enter).all<CircleReportNewCommentNotify>().size();
  };
  // One comment counts as one reaction, as the second comment below shows, so the three likes
  // before this line, two by Boris and one by Anna herself, add only one.
  EXPECT_EQ(reactions(), 2);
  anna.ask(CircleReportSingleReportReq{id});
  EXPECT_EQ(reactions(), 0);
  boris.ask(link);
  EXPECT_EQ(reactions(), 1);
  anna.ask(CircleReportCommentReq{id});
  EXPECT_EQ(reactions(), 1) << "clients ask by themselves, to name who has written";
  anna.ask(CircleGetReportReq{OwnPosts, anna.id});
  EXPECT_EQ(reactions(), 0);
  const auto comment =
      anna.ask(CircleReportCommentReq{id}).get<CircleReportCommentRsp>().commentList.at(0);
  EXPECT_EQ(comment.publisherId, boris.id);
  EXPECT_NE(comment.publisherName, "Admin");
  EXPECT_EQ(comment.content.find("<u>"), std::string::npos);
}

TEST_F(CircleServerTest, PostsAreOnlyForTheirOwnServer) {
  const auto id = post("Hello");
  // Boris moves away only after the post exists, because post() finds its id through his feed.
  server.change(boris.id, [](Player& p) { p.get<Residence>().server = 2; });
  expectRefusals({{boris, frame(CircleReportSingleReportReq{id}), Code::PostGone},
                  {boris, frame(CircleReportCommentReq{id}), Code::PostGone},
                  {boris, frame(CircleReportMessagePublishReq{id, "Hi"}), Code::PostGone},
                  {boris, frame(CircleLikeReq{id}), Code::PostGone}});
}

TEST_F(CircleServerTest, NothingPassesABlacklist) {
  const auto id = post("Hello");
  boris.ask(CheatReq{"setLevel 35"});
  boris.ask(CirclePostReportReq{"Good morning"});
  Phone clara(server, "clara");
  clara.ask(CircleReportMessagePublishReq{id, "Hi"});
  // Clara has commented before she is blocked, so the later checks show that the blacklist also
  // hides what was written earlier.
  boris.ask(FriendsAddBlackListReq{{anna.id, clara.id}});
  EXPECT_EQ(feed().size(), 1) << "his own";
  const auto own = feed().at(0).id;
  // The refusal depends on the direction: Anna is told that the other player blocks her, while
  // Boris, who made the list, is told of his own blacklist.
  EXPECT_EQ(anna.ask(CircleReportMessagePublishReq{own, "Hi"}).refusal(), Code::BlockedByPlayer);
  EXPECT_EQ(anna.ask(CircleLikeReq{own}).refusal(), Code::BlockedByPlayer);
  EXPECT_EQ(boris.ask(CircleReportMessagePublishReq{id, "Hi"}).refusal(), Code::OnOwnBlacklist);
  Phone circle{server};
  circle.ask(CircleRegisterReq{.roleId = boris.id, .ticket = lineTicket(boris.id)});
  anna.ask(CirclePostReportReq{"Anybody here?"});
  EXPECT_TRUE(circle.heard().all<CircleReportPostNotify>().empty());

  // Only Anna is taken off the list. Clara stays on it, so her comment remains hidden and
  // uncounted under a post that is visible again.
  boris.ask(FriendsDelBlackListReq{0, {anna.id}});
  anna.ask(CirclePostReportReq{"Hello again"});
  EXPECT_EQ(circle.heard().all<CircleReportPostNotify>().size(), 1);
  EXPECT_EQ(feed().back().commCount, 0) << "the only comment is from somebody whom he blocks";
  EXPECT_TRUE(
      boris.ask(CircleReportCommentReq{id}).get<CircleReportCommentRsp>().commentList.empty());
}

TEST_F(CircleServerTest, APostedReportOutlastsTheMailAndStillReplays) {
  const auto fight = [this] {
    server.change(anna.id, [this](Player& p) {
      const auto own = strongestTroopOf(p.state()),
                 other = strongestTroopOf(*findRole(p.world, boris.id));
      fileFightReport(p.world,
                      {.atkId = p.id,
                       .defId = boris.id,
                       .fight = describeDuel(p.world, own, other, duel(p.world, own, other))});
    });
    return anna.heard().get<ReportBriefNotify>().reportBriefList.at(0).id;
  };
  const auto id = post("Look", markupSpan('z', {0, anna.id, fight(), "A victory", ""}));
  // The 51 further reports are meant to push the posted one out of the mail, so that the link has
  // to work without it.
  for (int i = 0; i < 51; ++i) fight();
  // Field 3 now holds the id of the post, which cannot have been in the attachment as it was sent.
  // Together with the report id in field 2 it asks for the report.
  const auto link = SpanFields::ofSpan(splitMarkup(feed().at(0).comment).at(0).text);
  EXPECT_EQ(link.id(3), id);
  const auto report = boris.ask(CircleGetFightReportDetailReq{link.id(3), link.id(2)})
                          .get<ReportShareFightInfoRsp>()
                          .report;
  EXPECT_FALSE(boris.ask(FightReportReq{report.fight.battleId}).all<FightReportRsp>().empty());
}

TEST_F(CircleServerTest, TheMostLikedPostOfEachAuthorBecomesAClassicAndIsPaidOnce) {
  boris.ask(CheatReq{"setLevel 35"});
  boris.ask(CirclePostReportReq{"Nobody likes this one"});
  for (int i = 0; i < 4; ++i) boris.ask(CircleLikeReq{post("Hello")});
  // Eight days go past the end of a week on whatever weekday the test starts.
  server.pass(8 * 86400);
  const auto brief = boris.ask(CircleReportBestBriefReq{}).get<CircleReportBestBriefRsp>();
  // Four liked posts by one author make one classic, and the post without likes makes none.
  EXPECT_EQ(brief.amountTtl, 1);
  const auto [year, month, week] = brief.bestReportDateList.at(0);
  // The date comes as year, month, week, but the list request takes the month before the year.
  EXPECT_EQ(feed({ClassicPosts, month, year, week}).size(), 1u);
  // A second week ends without new posts, and the mails of both weeks together may hold just one
  // reward.
  server.pass(8 * 86400);
  std::size_t rewards = 0;
  for (const auto& push : anna.heard().all<MailInfoNotify>())
    rewards += std::size_t(std::ranges::count(push.mailList, 2001, &MailRecord::cfgId));
  EXPECT_EQ(rewards, 1u);
}

}  // namespace
}  // namespace server
