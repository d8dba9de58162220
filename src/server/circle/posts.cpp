/*
 * Takes in posts, likes, comments and deletions, and picks the weekly classics. A request is
 * checked first, then the stored post is changed, then its author and those who are watching the
 * circle are told. addPost also copies an attached battle report into the post and holds the
 * original; erasePost releases it again, so posts have to be removed through that function. Each
 * new post also sets a timer for the end of its week, which runs chooseClassics.
 */
#include "server/circle/posts.h"

#include "kite/message/bag/bag.h"
#include "kite/rule/chat/markup.h"
#include "kite/rule/circle/posts.h"
#include "kite/rule/common.h"
#include "kite/rule/role/looks.h"
#include "kite/rule/role/name.h"
#include "kite/rule/role/role.h"
#include "server/answer.h"
#include "server/chat/chat.h"
#include "server/days.h"
#include "server/duel.h"
#include "server/full_list.h"
#include "server/login/language.h"
#include "server/service/friends.h"
#include "server/service/mail.h"
#include "server/service/reports.h"
#include "server/stand_ins.h"
#include "server/topics.h"

// Writing in the circle: posts, likes and comments, and the weekly choice of classics.
namespace server {

struct PostsToday {
  std::int32_t day = 0, count = 0;
};

// The posts with the latest reactions that their author has yet to look at. 0: none.
struct UnreadReactions {
  // One post of each kind is remembered, so a newer comment on another post takes the place of the
  // earlier one.
  std::int64_t commented = 0, liked = 0;
};

namespace {

constexpr auto weekEnds = "circleWeek";
// mostPosts counts the ordinary posts of all servers together. Classics are not counted and are
// never dropped for age.
constexpr std::size_t mostPosts = 300, mostComments = 200, classicsOfWeek = 3,
                      longestAttachment = 1000;
constexpr std::int32_t classicMail = 2001;

std::int32_t postsLeft(const Player& p) {
  return std::int32_t(commonCfg("circlePostsPerDay")) - readToday<PostsToday>(p).count;
}

// Typed text, in which only emoji count as markup.
std::string checkedWords(const std::string& text, std::size_t longest) {
  if (text.empty() || !fitsAsText(text, longest)) refuse(Code::Impossible);
  const auto typed = playerMarkup(text, Written::Typed);
  std::string words;
  // An emoji keeps its tag and gets its closing one back, while other pieces are reduced to their
  // plain text.
  for (const auto& piece : splitMarkup(typed))
    words += piece.tag == 'e' ? std::string(piece.text) + "</e>" : withoutMarkup(piece.text);
  // Control characters, line breaks among them, become spaces. The byte is taken as unsigned
  // because the bytes of non-ASCII letters could otherwise be negative, count as less than a space
  // and be wiped out.
  std::ranges::replace_if(words, [](unsigned char byte) { return byte < ' '; }, ' ');
  return words;
}

// Nobody reacts to a post across a blacklist.
void checkAuthor(const Player& p, const CirclePost& post) {
  checkBlocks(p.state(), look(p.world, post.author));
}

// Looks the post up before asking for a changeable one, so an id that is gone or belongs to
// another server is refused first.
CirclePost& postToChange(Player& p, std::int64_t id) {
  const auto* post = p.world.all<CirclePost>().find(id);
  if (!post || post->server != serverOf(p.state())) refuse(Code::PostGone);
  return p.world.all<CirclePost>().change(id);
}

// The reports are released while the post still exists, since their battle ids are read from it.
// This is the counterpart of holdReport in addPost.
void erasePost(World& world, std::int64_t id) {
  for (const auto& report : world.all<CirclePost>().at(id).report)
    releaseReport(world, report.fight.battleId);
  world.all<CirclePost>().erase(id);
}

// Makes room for one post. With 300 ordinary posts the first, which is the oldest, goes, and the
// new one brings the number back to 300.
void dropOldest(World& world) {
  std::vector<std::int64_t> ordinary;
  for (const auto& post : world.all<CirclePost>())
    if (post.classicWeek == 0) ordinary.push_back(post.id);
  if (ordinary.size() >= mostPosts) erasePost(world, ordinary.front());
}

void tellAuthor(Player& p, const CirclePost& post, std::int32_t reaction) {
  if (post.author == p.id || !isHuman(post.author)) return;
  auto& unread = Player(p.world, post.author).get<UnreadReactions>();
  (reaction == CircleReportNewCommentNotify::liked ? unread.liked : unread.commented) = post.id;
  tell(p.world, post.author, CircleReportNewCommentNotify{post.id, reaction}, Line::Circle);
}

// Tells everybody else who reads there. The player learns it from the answer.
void tellReaders(const Player& p, const CirclePost& post, bool isGone = false) {
  for (const auto id : watching(p.world, circleWindow(post.server))) {
    // Counted anew for each reader, because each may block other commenters.
    const auto comments = std::ssize(commentsFor(look(p.world, id), post));
    if (id != p.id)
      tell(p.world, id,
           CirclePostStateNotify{post.id, std::int32_t(post.likes.size()), std::int32_t(comments),
                                 isGone},
           Line::Circle);
  }
}

void onPost(Player& p, const CirclePostReportReq& m) {
  // These checks come before the day's count is raised, so a post refused here doesn't use up one
  // of the day's posts.
  if (levelOf(p.role) < circlePostLevel(languageOf(p.state()))) refuse(Code::LevelTooLow);
  if (postsLeft(p) <= 0) refuse(Code::NoPostsLeft);
  if (m.comment.size() > longestAttachment) refuse(Code::Impossible);
  ++ofToday<PostsToday>(p).count;

  const auto attachment = playerMarkup(m.comment, Written::Shared);
  const auto pieces = splitMarkup(attachment);
  const auto links = reportLinksIn(attachment);
  // The attachment has to be a single z span and nothing else, with one link that has no readType.
  // Anything else is posted as it is, without a copy of a report.
  const bool isReport = pieces.size() == 1 && pieces.front().tag == 'z' && links.size() == 1 &&
                        !links.front().readType;
  const auto* report = isReport ? findFightReport(p.world, p.id, links.front().report) : nullptr;
  const auto id = addPost(p, checkedWords(m.title, longestPost), attachment, report).id;
  if (isHuman(p.id)) p.later(replyDelay(), "circleReaction", id);
}

const Feature writing([] {
  answer<CircleReportPostCountLeftReq>(
      [](Player& p, auto&) { return CircleReportPostCountLeftRsp{postsLeft(p)}; });
  answer<CirclePostReportReq>([](Player& p, auto& m) {
    onPost(p, m);
    return CirclePostReportRsp{};
  });
  answer<CircleReportDeleteReq>([](Player& p, auto& m) {
    const auto& post = postToChange(p, m.id);
    if (post.author != p.id) refuse(Code::NotYourPost);
    // Readers are told before the post is erased, since the message is built from the post and the
    // reference is dead afterwards.
    tellReaders(p, post, true);
    erasePost(p.world, m.id);
    return CircleReportDeleteRsp{m.id};
  });
  answer<CircleLikeReq>([](Player& p, auto& m) {
    auto& post = postToChange(p, m.reportId);
    if (m.opType == LikePost) checkAuthor(p, post);
    // The player's like is taken out in either case and put back only for LikePost. Liking twice
    // therefore leaves one like, and wasLiked keeps the author from being told again.
    const bool wasLiked = std::erase(post.likes, p.id) > 0;
    if (m.opType == LikePost) post.likes.push_back(p.id);
    if (m.opType == LikePost && !wasLiked) tellAuthor(p, post, CircleReportNewCommentNotify::liked);
    tellReaders(p, post);
    return CircleLikeRsp{m.reportId, m.opType};
  });
  answer<CircleReportMessagePublishReq>([](Player& p, auto& m) {
    auto& post = postToChange(p, m.id);
    checkAuthor(p, post);
    // At 200 comments, the one that toGiveWay picks is removed, so the list is back at 200 after
    // the new one.
    if (post.comments.size() >= mostComments)
      post.comments.erase(toGiveWay(post.comments, &PostComment::author));
    post.comments.push_back(
        {p.id, checkedWords(m.message, longestPostComment), std::int64_t(p.world.now)});
    tellAuthor(p, post, CircleReportNewCommentNotify::commented);
    tellReaders(p, post);
    return CircleReportMessagePublishRsp{m.id};
  });
  due(weekEnds,
      [](World& world, std::int64_t monday) { chooseClassics(world, std::int32_t(monday)); });
});

}  // namespace

// An id of 0 or of a post erased since then finds nothing and is passed over. The marks stay as
// they are; readReactions clears them.
void tellOfReactions(World& world, RoleId author) {
  const auto [commented, liked] = look(world, author).get<UnreadReactions>();
  for (const auto& reaction :
       {CircleReportNewCommentNotify{commented, CircleReportNewCommentNotify::commented},
        CircleReportNewCommentNotify{liked, CircleReportNewCommentNotify::liked}})
    if (world.all<CirclePost>().find(reaction.reportId))
      tell(world, author, reaction, Line::Circle);
}

// Clears comments and likes together, whichever of the author's posts was looked at.
void readReactions(Player& author) { author.get<UnreadReactions>() = {}; }

// Works on a copy, so the stored comments stay complete for other readers.
std::vector<PostComment> commentsFor(const State& reader, const CirclePost& post) {
  auto comments = post.comments;
  std::erase_if(comments, [&](auto& comment) { return blocks(reader, comment.author); });
  return comments;
}

CirclePost& addPost(Player& author, std::string words, std::string attachment,
                    const FightReportDetail* report) {
  World& world = author.world;
  dropOldest(world);
  const auto readers = Audience::of({TopicKind::Server, serverOf(author.state())});
  // Has to come before the attachment is moved into the post below.
  posted(author, attachment, readers);
  auto& post = world.all<CirclePost>().add();
  // The whole record is overwritten, so the id that add() gave is passed back in. The values
  // follow the order of the fields in CirclePost.
  post = {post.id,
          author.id,
          serverOf(author.state()),
          std::move(words),
          std::move(attachment),
          std::int64_t(world.now)};
  if (report) {
    // The link now leads to the copy in the post: its third field is the post's id.
    const auto given = SpanFields::ofSpan(splitMarkup(post.attachment).at(0).text);
    // Fields count from 0: field 1 becomes the author and field 2 the post, and the rest are kept.
    // The tag changes from z to r.
    std::vector<SpanValue> fields(given.all().begin(), given.all().end());
    fields.at(1) = author.id;
    fields.at(2) = post.id;
    post.attachment = markupSpan('r', fields);
    post.report = {*report};
    // Paired with releaseReport in erasePost.
    holdReport(world, report->fight.battleId);
    openReport(world, report->fight.battleId, readers);
  }
  // The Monday that began this week. The timer is set for seven days later but carries this
  // Monday, which tells chooseClassics whose posts to weigh.
  const auto monday = weekOf(world.now);
  world.later(timeOn(monday + 7) - world.now, weekEnds, monday);
  for (const auto& [id, presence] : world.online)
    if (const auto& reader = look(world, id);
        serverOf(reader) == post.server && !blocks(reader, author.id))
      tell(world, id, CircleReportPostNotify{}, Line::Circle);
  return post;
}

// The posts with the most likes, one of each author.
void chooseClassics(World& world, std::int32_t monday) {
  std::vector<const CirclePost*> liked;
  for (const auto& post : world.all<CirclePost>())
    if (weekOf(double(post.time)) == monday && !post.likes.empty()) liked.push_back(&post);
  // Likes are negated so that the most come first, and among equals the lower id, the earlier
  // post, wins: with 5 likes each, post 9 goes before post 12.
  std::ranges::sort(liked, {},
                    [](auto* post) { return std::pair(-std::ssize(post->likes), post->id); });
  std::map<std::int32_t, std::size_t> chosen;  // by server
  std::set<RoleId> authors;
  for (const auto* post : liked) {
    // Posts are met from the most liked down, so an author's best one is kept and the others take
    // no place.
    if (!authors.insert(post->author).second) continue;
    // The place is counted before the post is skipped as already chosen. If this runs again for
    // the same week with the likes unchanged, the three classics fill their places again, a fourth
    // post gives 4 > 3, and nobody is paid twice.
    if (++chosen[post->server] > classicsOfWeek || post->classicWeek != 0) continue;
    world.all<CirclePost>().change(post->id).classicWeek = monday;
    sendMail(world, post->author, {.cfgId = classicMail, .items = commonItems("remen_jiangli")});
  }
}

}  // namespace server
