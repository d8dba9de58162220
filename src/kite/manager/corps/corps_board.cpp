/*
 * Groups board messages and their replies into threads and flattens these into rows for the
 * screen. There are three sets of threads: the board of the player's corps, the board of another
 * corps, and a list of replies. A board answer replaces its board, whereas pages of replies add up
 * until page 1 comes again. Deletions, and those publications that belong on a held board, change
 * the threads directly without fetching the page again.
 */
#include "kite/manager/corps/corps_board.h"

#include "kite/manager/role/role_manager.h"
#include "kite/rule/corps/corps.h"
#include "kite/rule/role/looks.h"

namespace kite {
namespace {

// The id settles the order of messages with the same timestamp.
std::pair<std::int64_t, std::int64_t> ageOf(const BoardMessage& message) {
  return {message.timestamp, message.id};
}

// Takes its argument by value, so sorting for display leaves the thread's own order untouched.
CorpsBoard::Messages newestFirst(CorpsBoard::Messages messages) {
  std::ranges::sort(messages, std::greater(), ageOf);
  return messages;
}

BoardMessage marker(BoardRow::Kind kind) { return {.messageType = {kind}}; }

bool isOwnBoard(std::int64_t corpsId) { return corpsId == role().junTuanId; }

}  // namespace

void CorpsBoard::registerArea() {
  // Assigning {} empties the board and yields it again for take(), so that one page never mixes
  // with another.
  on<CorpsMessageBoardRsp>([this](auto& answer) {
    (boardOf(answer.corpsId) = {}).take(answer.page, answer.messageList);
  });
  // Page 1 starts the list over; later pages are added to it.
  on<CorpsPlayerReplyRsp>([this](auto& answer) {
    if (answer.page == 1) cleanReplyListInfo();
    _session->replies.take(answer.page, answer.messageList);
  });
  on<CorpsMessagePublishRsp>(&CorpsBoard::rspPublish);
  on<CorpsMessageDeleteRsp>(&CorpsBoard::rspDelete, tip("team_1283"));
  on<CorpsNewMessageNotify>([this](auto& news) {
    if (news.msgType == CorpsNewMessageNotify::NewMessage) _session->newMessage = true;
    if (news.msgType == CorpsNewMessageNotify::NewReply) _session->newReply = true;
  });
}

// A full page is the only sign that more may follow. If the last page happens to be exactly full,
// a next page is still offered.
void CorpsBoard::Board::take(std::int32_t number, const Messages& messages) {
  page = std::clamp(number, 0, 10000);
  isFull = messages.size() == corpsPageSize;
  for (const auto& message : messages) add(message);
}

// Builds threads in whatever order messages come. Reply 9 to message 4 creates thread 4 without a
// head, and message 4 fills the head when it arrives. A reply whose id is already there is
// skipped, while a head is overwritten.
void CorpsBoard::Board::add(BoardMessage message) {
  const bool isReply = message.parentId != 0;
  message.messageType = isReply ? BoardRow::Reply : BoardRow::Message;
  auto& thread = threads[isReply ? message.parentId : message.id];
  if (!isReply) {
    thread.head = std::move(message);
  } else if (std::ranges::count(thread.replies, message.id, &BoardMessage::id) == 0) {
    thread.replies.push_back(std::move(message));
  }
}

// All corps but the player's own share one board, which holds the one that answered last.
CorpsBoard::Board& CorpsBoard::boardOf(std::int64_t corpsId) {
  return isOwnBoard(corpsId) ? _session->own : _session->other;
}

const CorpsBoard::Board& CorpsBoard::boardOf(std::int64_t corpsId) const {
  return isOwnBoard(corpsId) ? _session->own : _session->other;
}

CorpsBoard::Messages CorpsBoard::getMessageList(std::int64_t corpsId) const {
  const Board& board = boardOf(corpsId);
  std::vector<const Thread*> threads;
  for (const auto& [id, thread] : board.threads) threads.push_back(&thread);
  // Replies that go on from the page before come first.
  std::ranges::stable_sort(threads, std::greater(), [](const Thread* thread) {
    // For a thread without a head the first part is true, which sorts above false under greater.
    // Such threads all get the same default age, so the stable sort keeps them in the order of the
    // container. The others follow by the age of their head, not of their replies.
    return std::pair(!thread->head, ageOf(thread->head.value_or(BoardMessage())));
  });
  Messages list;
  if (board.page > 1) list.push_back(marker(BoardRow::PreviousPage));
  for (const auto* thread : threads) {
    if (thread->head && thread->head->id != 0) list.push_back(*thread->head);
    std::ranges::copy(newestFirst(thread->replies), std::back_inserter(list));
  }
  if (board.isFull) list.push_back(marker(BoardRow::NextPage));
  return list;
}

CorpsBoard::Messages CorpsBoard::getReplyList() const {
  Messages list;
  // Only replies become rows; the message they answer travels along as text in `info`, empty if
  // its head was not sent.
  for (const auto& [id, thread] : _session->replies.threads) {
    for (const auto& reply : thread.replies)
      list.emplace_back(reply).info = thread.head ? thread.head->content : "";
  }
  // Sorts across all threads, so the marker can only be added afterwards if it is to stay last.
  list = newestFirst(std::move(list));
  if (_session->replies.isFull) list.push_back(marker(BoardRow::MoreReplies));
  return list;
}

// Counts the replies held at present, not those on other pages.
std::size_t CorpsBoard::getMessageReplyListLen(std::int64_t messageId, std::int64_t corpsId) const {
  const auto& threads = boardOf(corpsId).threads;
  const auto found = threads.find(messageId);
  return found == threads.end() ? 0 : found->second.replies.size();
}

// The turn is added to the page on show: from page 3 a turn of 1 asks for page 4. The board itself
// changes only when the answer comes.
void CorpsBoard::reqCorpsMessageBoardReq(std::int64_t corpsId, Turn turn) {
  request(CorpsMessageBoardReq{corpsId, boardOf(corpsId).page + std::int32_t(turn)});
}

void CorpsBoard::reqCorpsMessagePublishReq(const CorpsMessagePublishReq& message) {
  requestOnce<CorpsMessagePublishRsp>(message);
}

void CorpsBoard::reqCorpsMessageDeleteReq(std::int64_t messageId) {
  requestOnce<CorpsMessageDeleteRsp>(CorpsMessageDeleteReq{messageId}, messageId);
}

void CorpsBoard::rspPublish(CorpsMessagePublishRsp& answer) {
  const bool isReply = answer.parentId != 0;
  // A new message on the player's own board ends here, without a tip or a row.
  if (!isReply && isOwnBoard(answer.corpsId)) return;
  showTip(isReply ? "team_1278" : "team_1279");
  Board& board = boardOf(answer.corpsId);
  // The tip is already out; this decides about the row alone. For a parent that is not on the
  // board, add() would create a thread without a head, and getMessageList() would put that reply
  // on top.
  if (isReply && (answer.messageType == FromReplies || !board.threads.contains(answer.parentId)))
    return;
  // The author's fields come from the player's own role and the time from the server clock, cut to
  // whole seconds. add() sets the messageType.
  board.add({.id = answer.id,
             .parentId = answer.parentId,
             .timestamp = std::int64_t(getServerTime()),
             .content = answer.message,
             .publisherId = the<RoleManager>().getRoleId(),
             .publisherName = the<RoleManager>().getRoleName(),
             .publisherHead = looksOf(role()),
             .boardId = answer.corpsId,
             .corpsName = role().junTuan});
}

void CorpsBoard::rspDelete(CorpsMessageDeleteRsp& answer) {
  auto& threads = boardOf(answer.corpsId).threads;
  // Without a parent it is a message, and erasing its thread takes the replies along.
  if (answer.parentId == 0) {
    threads.erase(answer.messageId);
  } else if (const auto parent = threads.find(answer.parentId); parent != threads.end()) {
    std::erase_if(parent->second.replies, [&](auto& one) { return one.id == answer.messageId; });
  }
}

void CorpsBoard::cleanMessageListInfo(std::int64_t corpsId) { boardOf(corpsId) = {}; }

void CorpsBoard::cleanReplyListInfo() { _session->replies = {}; }

}  // namespace kite
