/*
 * Answers the requests that read the circle: lists of posts, single posts, comments, counts, an
 * author's profile, attached battle reports, the headline and the news. Lists start in postsWhere,
 * which keeps to the reader's server and drops blocked authors; a filter, a sort or a page then
 * narrows them, and shown turns stored posts into what the client displays. The news, the headline
 * and the top battle share one ranking, newsFor. Reading isn't free of effects: asking for a list
 * signs the reader up for changes to posts, and looking at one's own posts clears the unread
 * reactions.
 */
#include <chrono>

#include "kite/rule/chat/markup.h"
#include "kite/rule/circle/posts.h"
#include "kite/rule/role/looks.h"
#include "server/answer.h"
#include "server/board.h"
#include "server/circle/posts.h"
#include "server/corps/corps.h"
#include "server/days.h"
#include "server/open_days.h"
#include "server/service/friends.h"

// Reading the circle: its lists, the comments, and the military news.
namespace server {
namespace {

using Posts = std::vector<const CirclePost*>;
// The ranking is made from the newest 30 posts, and the news page shows the first 10 of it.
constexpr std::size_t newsCount = 10, newsFromLast = 30;
constexpr std::int32_t strongestNotice = 2001, mostLikedNotice = 2002;

// Takes a Monday as days since 1970 and counts which Monday of its month it is: the 12th gives (12
// - 1) / 7 + 1 = 2. A week that runs into the next month belongs to the month of its Monday.
CircleWeek weekNamed(std::int32_t monday) {
  const std::chrono::year_month_day date{std::chrono::sys_days{std::chrono::days{monday}}};
  return {int(date.year()), int(unsigned(date.month())), int(unsigned(date.day()) - 1) / 7 + 1};
}

// The posts of the reader's server that `wanted` accepts, the newest first. Posts of players
// whom the reader blocks are left out.
Posts postsWhere(const Player& reader, const std::function<bool(const CirclePost&)>& wanted) {
  // The list points at the stored posts and doesn't copy them, so it is meant for use within one
  // request.
  Posts posts;
  for (const auto& post : reader.world.all<CirclePost>())
    if (post.server == serverOf(reader.state()) && !blocks(reader.state(), post.author) &&
        wanted(post))
      posts.push_back(&post);
  // The posts are met with the oldest first, and reversing them makes the newest lead.
  std::ranges::reverse(posts);
  return posts;
}

// Pages count from 1, and 0 or less is taken as 1. If a page held 10 entries, page 3 of 25 would
// be entries 20 to 24, and page 4 would start at min(25, 30) = 25 and be empty.
template <class Entry>
std::vector<Entry> pageOf(std::vector<Entry> all, std::int32_t page) {
  const auto first = std::min(all.size(), std::size_t(std::max(page, 1) - 1) * circlePageSize);
  return {all.begin() + std::ptrdiff_t(first),
          all.begin() + std::ptrdiff_t(std::min(all.size(), first + circlePageSize))};
}

// A post of another server is refused in the same way as one that doesn't exist.
const CirclePost& postAt(const Player& reader, std::int64_t id) {
  const auto* post = reader.world.all<CirclePost>().find(id);
  if (!post || post->server != serverOf(reader.state())) refuse(Code::PostGone);
  return *post;
}

// Name, looks and corps come from the author's role as it is now, so old posts follow a change of
// name. Comments are counted without those of blocked players, while likes are counted in full, so
// two readers can see different comment counts.
CircleReportData shown(const Player& reader, const CirclePost& post) {
  const auto& author = roleAt(reader.world, post.author);
  return {.id = post.id,
          .roleId = post.author,
          .name = author.jueSeMing,
          .headerId = looksOf(author),
          .corpsId = author.junTuanId,
          .corpsName = author.junTuan,
          .title = post.words,
          .comment = post.attachment,
          .postTime = post.time,
          .likeCount = std::int32_t(post.likes.size()),
          .commCount = std::int32_t(commentsFor(reader.state(), post).size()),
          .isLike = std::ranges::count(post.likes, reader.id) > 0};
}

std::vector<CircleReportData> shown(const Player& reader, const Posts& posts) {
  std::vector<CircleReportData> list;
  for (const auto* post : posts) list.push_back(shown(reader, *post));
  return list;
}

// The arguments change their meaning with the type of list. For one player's posts, arg1 is the
// author and arg3 the tab; for classics, the three are month, year and week.
bool belongsTo(const Player& reader, const CircleGetReportReq& list, const CirclePost& post) {
  switch (list.circleType) {
    case OwnPosts:
    case OtherPosts:
      return post.author == list.arg1 && (list.arg3 != BestPostsTab || post.classicWeek != 0);
    case ClassicPosts:
      return post.classicWeek != 0 && list.arg1 == weekNamed(post.classicWeek).month &&
             list.arg2 == weekNamed(post.classicWeek).year &&
             list.arg3 == weekNamed(post.classicWeek).week;
    case FollowedPosts:
      return follows(reader.state(), post.author);
    default:
      return true;
  }
}

// The latest posts: day by day, the most liked of each day first.
Posts newsFor(const Player& reader) {
  // Cut before sorting, while the newest still come first. An older post can't enter the news,
  // however many likes it has.
  auto posts = postsWhere(reader, [](auto&) { return true; });
  posts.resize(std::min(posts.size(), newsFromLast));
  // Compares day, then likes, then id, all downwards. A post of today with 2 likes comes before
  // one of today with none, and both before one of yesterday with 9.
  std::ranges::sort(posts, std::greater(), [](auto* post) {
    return std::tuple(dayOf(double(post->time)), post->likes.size(), post->id);
  });
  return posts;
}

// The first post in the order of the news that carries a report, or null if none of them does.
const CirclePost* topBattle(const Player& reader) {
  for (const auto* post : newsFor(reader))
    if (!post->report.empty()) return post;
  return nullptr;
}

// Accepts null, which is what topBattle gives when there is no battle, and refuses it like a post
// without a report.
ReportShareFightInfoRsp reportOf(const World& world, const CirclePost* post) {
  if (!post || post->report.empty()) refuse(Code::ReportGone);
  return {post->report.front(), post->author, roleAt(world, post->author).jueSeMing};
}

CircleReportHeadlineRsp headlineFor(const Player& reader) {
  const auto news = newsFor(reader);
  if (news.empty()) refuse(Code::NoHeadline);
  CircleReportHeadlineRsp page{.issue = openDays(reader.world)};
  // This part and the two below are each left at their defaults if there is nothing to show. Only
  // a complete lack of news refuses the headline.
  if (const auto* post = topBattle(reader)) {
    const auto& fight = post->report.front().fight;
    page.topBtlReprot = markupSpan('z', {0, fight.atkerName, fight.atkerId, fight.atkerHeadId, 0,
                                         fight.defName, fight.defId, fight.defHeadId});
    page.winType = fight.result;
  }
  const auto power = board(reader.world, onServer(serverOf(reader.state())),
                           [](const State& role) { return role.get<Role>().zhanDouLi; });
  if (!power.entries.empty())
    page.actTopOne = markupSpan(
        'g', {strongestNotice, roleAt(reader.world, power.entries.front().id).jueSeMing});
  // The news is ordered by day first, so this finds the most liked post of the latest day that has
  // any likes. One like today beats nine yesterday.
  const auto liked = std::ranges::find_if(news, [](auto* post) { return !post->likes.empty(); });
  if (liked != news.end())
    page.frontBrief =
        markupSpan('g', {mostLikedNotice, roleAt(reader.world, (*liked)->author).jueSeMing});
  return page;
}

const Feature reading([] {
  answer<CircleGetReportReq>([](Player& p, auto& m) {
    // Signs the reader up for the server's circle, which is where changes to likes and comments
    // and removed posts are reported.
    watch(p, circleWindow(serverOf(p.state())));
    if (m.circleType == OwnPosts) readReactions(p);
    auto posts = postsWhere(p, [&](auto& post) { return belongsTo(p, m, post); });
    // For classics arg2 is the year, not a page, so the week's posts are sent whole.
    if (m.circleType != ClassicPosts) posts = pageOf(std::move(posts), m.arg2);
    return CircleGetReportRsp{m.circleType, m.arg1, m.arg2, m.arg3, shown(p, posts)};
  });
  answer<CircleReportSingleReportReq>([](Player& p, auto& m) {
    const auto& post = postAt(p, m.id);
    if (post.author == p.id) readReactions(p);
    return CircleReportSingleReportRsp{shown(p, post)};
  });
  // No look at the post: clients also ask by themselves, to name who has written.
  answer<CircleReportCommentReq>([](Player& p, auto& m) {
    // Comments are stored with the oldest first. They are filtered for the reader, reversed and
    // only then cut, so page 1 holds the newest and blocked comments leave no gaps in a page.
    const auto all = commentsFor(p.state(), postAt(p, m.id));
    CircleReportCommentRsp page{m.id, m.page};
    for (const auto& [authorId, text, time] :
         pageOf(std::vector(all.rbegin(), all.rend()), m.page)) {
      const auto& author = roleAt(p.world, authorId);
      page.commentList.push_back({.timestamp = time,
                                  .content = text,
                                  .publisherId = authorId,
                                  .publisherName = author.jueSeMing,
                                  .publisherHead = looksOf(author),
                                  .corpsName = author.junTuan});
    }
    return page;
  });
  answer<CircleReportBestBriefReq>([](Player& p, auto&) {
    CircleReportBestBriefRsp brief;
    // The total counts posts, but a week is listed once: three classics of one week add 3 to
    // amountTtl and one entry to the list.
    for (const auto* post : postsWhere(p, [](auto& each) { return each.classicWeek != 0; })) {
      ++brief.amountTtl;
      const auto week = weekNamed(post->classicWeek);
      if (std::ranges::count(brief.bestReportDateList, week) == 0)
        brief.bestReportDateList.push_back(week);
    }
    return brief;
  });
  // Counted through postsWhere, so the posts of an author whom the reader blocks come out as 0.
  answer<CircleReportCountReq>([](Player& p, auto& m) {
    const auto posts = postsWhere(p, [&](auto& post) { return post.author == m.roleId; });
    const auto best =
        std::ranges::count_if(posts, [](auto* post) { return post->classicWeek != 0; });
    return CircleReportCountRsp{m.roleId, std::int32_t(posts.size()), std::int32_t(best)};
  });
  answer<CircleReportPlayerInfoReq>([](Player& p, auto& m) {
    const State& owner = m.roleId == p.id ? p.state() : otherPlayer(p, m.roleId);
    // Null for a player without a corps, and the leader check below then gives false.
    const auto* corps = p.world.all<Corps>().find(owner.get<Role>().junTuanId);
    return CircleReportPlayerInfoRsp{
        profileOf(owner, p.id), std::int32_t(owner.get<Role>().junTuanPos),
        owner.get<Contacts>().fans, corps && corps->leader == m.roleId};
  });
  answer<CircleGetFightReportDetailReq>(
      [](Player& p, auto& m) { return reportOf(p.world, &postAt(p, m.reportId)); });
  answer<CircleReportTopBtlReportReq>(
      [](Player& p, auto&) { return reportOf(p.world, topBattle(p)); });
  answer<CircleReportHeadlineReq>([](Player& p, auto&) { return headlineFor(p); });
  // newsFor ranks up to 30 posts, and the cut to 10 comes after, so the page shows the best of
  // that ranking.
  answer<CircleReportMilitaryNewsReq>([](Player& p, auto&) {
    auto news = newsFor(p);
    news.resize(std::min(news.size(), newsCount));
    return CircleReportMilitaryNewsRsp{shown(p, news)};
  });
});

}  // namespace
}  // namespace server
