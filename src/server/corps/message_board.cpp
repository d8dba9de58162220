// The message boards of all corps. Anybody may write on any of them.
#include "kite/message/bag/bag.h"
#include "kite/rule/common.h"
#include "kite/rule/role/looks.h"
#include "kite/rule/role/role.h"
#include "server/corps/corps.h"
#include "server/full_list.h"
#include "server/open_days.h"
#include "server/service/friends.h"
#include "server/stand_ins.h"

namespace server {
namespace {

// Keeps the posts of all boards in one table and works out threads, pages and reply lists from it
// on each request. A new post is checked, gets room made for it, is stored and is then made known
// to its readers, who are marked as having missed something until they open the board or their
// replies. Threads have two levels only, a head and its replies, and sorting, hiding and deleting
// rely on that. Names and faces are not stored but filled in on reading.
constexpr std::size_t mostMessages = 200;  // on one board
constexpr auto missedDue = "corpsBoardMissed";

struct BoardPost {
  std::int64_t id = 0;
  BoardMessage message;
};

// With the name, face and corps that its writer has today.
BoardMessage signedNow(const World& world, BoardMessage message) {
  const Role& writer = roleAt(world, message.publisherId);
  message.publisherName = writer.jueSeMing;
  message.publisherHead = looksOf(writer);
  message.corpsName = writer.junTuan;
  return message;
}

// In the order in which a client shows them: the newest thread first, its head before its replies.
std::vector<BoardMessage> boardOf(const World& world, std::int64_t corpsId) {
  std::vector<BoardMessage> messages;
  for (const auto& post : world.all<BoardPost>())
    if (post.message.boardId == corpsId) messages.push_back(signedNow(world, post.message));
  // Sorts by thread, then head before replies, then newest reply first. Heads 5 and 8 with reply 9
  // to 5 get the keys (5, 1, 5), (8, 1, 8) and (5, 0, 9), which gives 8, 5, 9. A reply doesn't
  // move its thread up.
  std::ranges::sort(messages, std::greater(), [](auto& one) {
    return std::tuple(one.parentId == 0 ? one.id : one.parentId, one.parentId == 0, one.id);
  });
  return messages;
}

// What players read there: nothing from those whom they block, and no replies to them.
std::vector<BoardMessage> boardFor(const Player& reader, std::int64_t corpsId) {
  auto messages = boardOf(reader.world, corpsId);
  std::set<std::int64_t> hidden;
  // Relies on boardOf putting a head before its replies: the head's id is in the hidden set by the
  // time they are looked at.
  std::erase_if(messages, [&](auto& message) {
    const bool isHidden =
        blocks(reader.state(), message.publisherId) || hidden.contains(message.parentId);
    if (isHidden) hidden.insert(message.id);
    return isHidden;
  });
  return messages;
}

void eraseWithReplies(World& world, std::int64_t corpsId, std::int64_t messageId) {
  // boardOf returns copies, so erasing posts doesn't disturb the loop.
  for (const auto& message : boardOf(world, corpsId))
    if (message.id == messageId || message.parentId == messageId)
      world.all<BoardPost>().erase(message.id);
}

// A message stays for as long as it has replies, and while it is being answered.
void makeRoom(World& world, std::int64_t corpsId, std::int64_t answered) {
  auto board = boardOf(world, corpsId);
  if (board.size() < mostMessages) return;
  // For a new thread the answered id is 0, which matches no message.
  std::set<std::int64_t> kept{answered};
  for (const auto& message : board) kept.insert(message.parentId);
  // Leaves replies and heads without any. On a full board something is always left, since a head
  // kept for its replies leaves those replies.
  std::erase_if(board, [&](auto& message) { return kept.contains(message.id); });
  // boardOf has the newest thread first, so this hands the oldest threads over first. One message
  // goes, enough for the one about to be added.
  std::ranges::reverse(board);
  world.all<BoardPost>().erase(toGiveWay(board, &BoardMessage::publisherId)->id);
}

const BoardMessage& messageWithId(const World& world, std::int64_t id) {
  const auto* post = world.all<BoardPost>().find(id);
  if (!post) refuse(Code::BoardMessageGone);
  return post->message;
}

// What the player hasn't read. The client is told at each login.
struct MissedPosts {
  bool message = false, reply = false;
};

// The member pointer picks the flag. It is read first, so nothing is written when it is already
// clear.
void forget(Player& p, bool MissedPosts::* kind) {
  if (p.read<MissedPosts>().*kind) p.get<MissedPosts>().*kind = false;
}

void tellOfPost(Player& writer, RoleId reader, std::int32_t kind) {
  World& world = writer.world;
  if (isStandIn(reader) || reader == writer.id || blocks(look(world, reader), writer.id)) return;
  if (isOnline(world, reader)) tell(world, reader, CorpsNewMessageNotify{kind});
  // The mark is set for online readers too, because a notice doesn't mean that the post was
  // opened.
  const auto missed =
      kind == CorpsNewMessageNotify::NewReply ? &MissedPosts::reply : &MissedPosts::message;
  if (!(look(world, reader).get<MissedPosts>().*missed))
    Player(world, reader).get<MissedPosts>().*missed = true;
}

void tellMissedPosts(Player& p) {
  const auto [message, reply] = p.read<MissedPosts>();
  // Concerns the board of the player's own corps, so it is passed over without one. Neither flag
  // is cleared here; opening the lists does that.
  if (message && p.role.junTuanId != 0)
    p.push(CorpsNewMessageNotify{CorpsNewMessageNotify::NewMessage});
  if (reply) p.push(CorpsNewMessageNotify{CorpsNewMessageNotify::NewReply});
}

void announce(Player& p, const Corps& corps, const BoardMessage& message) {
  if (message.parentId != 0) {
    const auto author = messageWithId(p.world, message.parentId).publisherId;
    return tellOfPost(p, author, CorpsNewMessageNotify::NewReply);
  }
  for (const auto& seat : corps.members)
    tellOfPost(p, seat.roleId, CorpsNewMessageNotify::NewMessage);
  const auto chief = chiefOf(p.world, corps);
  if (isHuman(p.id) && isStandIn(chief) && !blocks(p.state(), chief))
    Player(p.world, chief).later(replyDelay(), "corpsBoardReply", message.id);
}

CorpsMessagePublishRsp publish(Player& p, const CorpsMessagePublishReq& m) {
  const Corps& corps = corpsWithId(p.world, m.corpsId);
  if (isHuman(p.id) && levelOf(p.role) < levelLimit("liuyanlvlmt", openDays(p.world)))
    refuse(Code::LevelTooLow);
  if (m.message.empty()) refuse(Code::CorpsTextUnfit);
  checkCorpsText(m.message);
  if (m.parentId != 0) {
    const auto& parent = messageWithId(p.world, m.parentId);
    // The parent must be a head on the same board, which keeps threads at two levels.
    if (parent.boardId != corps.id || parent.parentId != 0) refuse(Code::BoardMessageGone);
    checkBlocks(p.state(), look(p.world, parent.publisherId));
  }
  // Before the new post is added, so it can't be the one to go. The parent's id is passed along to
  // keep the parent from being removed.
  makeRoom(p.world, corps.id, m.parentId);
  auto& post = p.world.all<BoardPost>().add();
  post.message = {.id = post.id,
                  .parentId = m.parentId,
                  .timestamp = std::int64_t(p.world.now),
                  .content = m.message,
                  .publisherId = p.id,
                  .boardId = corps.id};
  announce(p, corps, post.message);
  return {post.id, corps.id, m.parentId, m.message, m.messageType};
}

// The newest first, each behind the message of the player's that it replies to.
std::vector<BoardMessage> repliesTo(const Player& p) {
  const auto all = p.world.all<BoardPost>();
  std::vector<BoardMessage> found;
  for (const auto& post : all) {
    const auto* parent = all.find(post.message.parentId);
    const auto writer = post.message.publisherId;
    if (!parent || parent->message.publisherId != p.id || writer == p.id ||
        blocks(p.state(), writer))
      continue;
    // The reply goes in before its parent because the whole list is reversed at the end: 7, 3, 9,
    // 5 becomes 5, 9, 3, 7, with each parent ahead of its reply.
    found.push_back(signedNow(p.world, post.message));
    found.push_back(signedNow(p.world, parent->message));
  }
  std::ranges::reverse(found);
  return found;
}

const Feature messageBoard([] {
  answer<CorpsMessageBoardReq>([](Player& p, auto& m) {
    // Opening another corps's board leaves the mark for the player's own.
    if (m.corpsId == p.role.junTuanId) forget(p, &MissedPosts::message);
    return CorpsMessageBoardRsp{m.corpsId, std::max(m.page, 1),
                                corpsPage(boardFor(p, m.corpsId), m.page)};
  });
  answer<CorpsPlayerReplyReq>([](Player& p, auto& m) {
    forget(p, &MissedPosts::reply);
    return CorpsPlayerReplyRsp{std::max(m.page, 1), corpsPage(repliesTo(p), m.page)};
  });
  answer<CorpsMessagePublishReq>(publish);
  answer<CorpsMessageDeleteReq>([](Player& p, auto& m) {
    // A copy, because the post is erased before its fields go into the answer.
    const BoardMessage message = messageWithId(p.world, m.messageId);
    // Officials may delete on their own corps's board only; writers may delete their posts on any.
    const bool moderates =
        p.role.junTuanId == message.boardId && isCorpsOfficial(p.role.junTuanPos);
    if (message.publisherId != p.id && !moderates) refuse(Code::NoCorpsRight);
    eraseWithReplies(p.world, message.boardId, message.id);
    return CorpsMessageDeleteRsp{message.boardId, message.parentId, message.id};
  });
  // If the post was deleted meanwhile, messageWithId refuses and no reply is written.
  due("corpsBoardReply", [](Player& chief, std::int64_t messageId) {
    act(chief,
        CorpsMessagePublishReq{messageWithId(chief.world, messageId).boardId, messageId,
                               "Thanks for writing! I'm a stand-in run by the local server."});
  });
  atLogin([](Player& p, auto&) {
    const auto& missed = p.read<MissedPosts>();
    if (missed.message || missed.reply) p.later(0, missedDue);
  });
  due(missedDue, [](Player& p, auto) { tellMissedPosts(p); });
  // The mark belongs to the board of the corps just left. If the corps has ended, its posts go as
  // well.
  onLeavingCorps([](Player& p, std::int64_t corpsId) {
    forget(p, &MissedPosts::message);
    if (p.world.all<Corps>().find(corpsId)) return;
    for (const auto& message : boardOf(p.world, corpsId))
      p.world.all<BoardPost>().erase(message.id);
  });
});

}  // namespace
}  // namespace server
