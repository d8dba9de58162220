/*
 * Keeps a separate connection, ChatReportNet, to the battle-report circle and remembers what came
 * over it. A request made while it is down asks the main connection for an address; connect()
 * dials it, and once it is up the player registers with the ticket from that address. Answers and
 * notices then fill the session with the current page, the last commented and liked posts and the
 * commenter. Changes to what is new are announced through Chat_Update_Unread.
 */
#include "kite/manager/circle/chat_report_manager.h"

#include "engine/log.h"
#include "kite/event/circle/circle.h"
#include "kite/event/event_name.h"
#include "kite/game/paged_list.h"
#include "kite/kit/screen/visits.h"
#include "kite/manager/chat/chat_links.h"
#include "kite/manager/chat/share_manager.h"
#include "kite/manager/login/login_manager.h"
#include "kite/manager/role/role_manager.h"
#include "kite/rule/circle/posts.h"

namespace kite {
namespace {

// Posts from overseas editions carry a share as its payload.
void expandAttachment(CircleReportData& post) {
  // A comment that is not the payload of a thing gives empty markup and stays as it was written.
  if (auto markup = expandShareComment(post.comment); !markup.empty())
    post.comment = std::move(markup);
}

void tellChat() { dispatchEvent(EventName::Chat_Update_Unread{}); }

const ChatLinkRow postedReport{
    'r', [](const ChatLink& link) {
      ChatReportManager::sendOrTell(CircleGetFightReportDetailReq{link.id(3), link.id(2)});
    }};

}  // namespace

bool applyLike(CircleReportData& post, const CircleLikeRsp& like) {
  const bool likes = like.opType == LikePost;
  // Page markers have a step other than 0 and are passed over. A repeated like changes nothing, so
  // the count moves once per change of state.
  if (post.step != 0 || post.id != like.reportId || (post.isLike == 1) == likes) return false;
  post.isLike = likes;
  // Reckoned in double, so adding one at the int32 limit can't overflow before fitted() converts
  // it. A withdrawal at 0 stays at 0.
  post.likeCount = fitted<std::int32_t>(std::max(0.0, double(post.likeCount) + (likes ? 1 : -1)));
  return true;
}

void ChatReportManager::registerAll() {
  on<CircleServerInfoRsp>(&ChatReportManager::connect);
  const Hearing circle{.channel = ChatReportNet::channel};
  const auto lost = [this] {
    engine::logLine("The connection to the circle is down");
    // Port 0 makes the next address count as new, so connect() dials again even if the port is the
    // one used before.
    _session->port = 0;
  };
  addEvent<EventName::NET_CONNECT_OK>(
      [this] {
        // The ticket is the one connect() stored before it dialled.
        sendToChatReport(CircleRegisterReq{the<RoleManager>().getRoleId(), 1, _session->ticket});
      },
      circle);
  addEvent<EventName::NET_CONNECT_ERROR>(lost, circle);
  addEvent<EventName::NET_CONNECT_CLOSED>(lost, circle);

  on<CircleGetReportRsp>(&ChatReportManager::onPage);
  on<CircleReportSingleReportRsp>([](auto& answer) { expandAttachment(answer.circleReportData); });
  on<CircleReportMilitaryNewsRsp>(
      [](auto& news) { std::ranges::for_each(news.newsList, expandAttachment); });
  on<CircleReportHeadlineRsp>(
      ifStillWanted([](auto& headline) { open(QuickReportMod{headline}, Reopen::Yes); }));
  on<CirclePostReportRsp>(tip("chat_report_1025"));
  on<CircleReportDeleteRsp>(
      [this](auto& gone) {
        // Otherwise getPLReportId would go on naming a post that is gone.
        for (auto* post : {&_session->commented, &_session->liked})
          if (*post == gone.id) *post = 0;
        tellChat();
      },
      tip("chat_report_1038"));
  // Only the tip is shown here. A stored post changes through applyLike.
  on<CircleLikeRsp>([](auto& like) {
    showTip(like.opType == LikePost ? "chat_report_1029" : "chat_report_1030");
  });
  on<CircleReportNewCommentNotify>([this](auto& reaction) {
    const bool isComment = reaction.opType == reaction.commented;
    (isComment ? _session->commented : _session->liked) = reaction.reportId;
    // The message doesn't name the author, but the post's comments do, the newest first.
    if (isComment) {
      // The old name belongs to an earlier comment, so it is emptied first and stays empty until
      // the list of comments arrives.
      _session->commenter.clear();
      sendToChatReport(CircleReportCommentReq{reaction.reportId});
    }
    tellChat();
  });
  on<CircleReportCommentRsp>([this](auto& answer) {
    // Only page 1 of the remembered post starts with its newest comment; answers for other posts
    // or later pages would give a wrong name.
    if (answer.id != _session->commented || answer.page != 1) return;
    // The player's own comments are skipped, so the first one left names somebody else. If there
    // is none, the name stays as it is.
    const auto newest = std::ranges::find_if(answer.commentList, [](auto& comment) {
      return comment.publisherId != the<RoleManager>().getRoleId();
    });
    if (newest == answer.commentList.end()) return;
    _session->commenter = newest->publisherName;
    tellChat();
  });
  on<CircleReportPostNotify>([this] {
    // A flag more than a tally: further posts leave it at 1, and setNewCount tells the chat only
    // when the value changes.
    if (the<RoleManager>().getLevel() >= circleLevel) setNewCount(1);
  });
}

// Each request made while the connection is on its way asks for the address again. Those answers
// must not start it anew.
void ChatReportManager::connect(const CircleServerInfoRsp& address) {
  // Stored even if the port is unchanged, so a later registration uses the newest ticket. If 7001
  // arrives twice, only the first dials, because the exchange has already put 7001 in place.
  _session->ticket = address.ticket;
  if (std::exchange(_session->port, address.port) != address.port)
    the<ChatReportNet>().doConnect(the<LoginManager>().serverAddress().first, address.port);
}

bool ChatReportManager::checkConnection() {
  if (the<ChatReportNet>().isConnected()) return true;
  // The address comes over the main connection, so without that nothing is asked. The caller gets
  // false either way and has to send again later.
  if (the<Net>().isConnected()) request(CircleServerInfoReq{});
  return false;
}

bool ChatReportManager::tellOffline() {
  showTip("circle_offline");
  return false;
}

bool ChatReportManager::publishComment(std::int64_t postId, std::string message) {
  const Role& own = role();
  return sendOrTell(CircleReportMessagePublishReq{postId, std::move(message), own.jueSeMing,
                                                  std::int32_t(own.touXiang), own.junTuan});
}

void ChatReportManager::onPage(CircleGetReportRsp& answer) {
  std::ranges::for_each(answer.reportList, expandAttachment);
  _session->page = answer.reportList;
  if (answer.circleType == ClassicPosts) return;  // here `arg2` is a year
  PagedList<CircleReportData> page{{.pageSize = circlePageSize,
                                    .more = {{.step = NextPageMarker}},
                                    .previous = {{.step = PreviousPageMarker}}}};
  // For the other lists arg2 is the page number. The rows with their markers then replace the bare
  // page stored above.
  page.onPage(answer.arg2, answer.reportList);
  _session->page = page.rows();
}

void ChatReportManager::setNewCount(int count) {
  if (std::exchange(_session->newCount, count) != count) tellChat();
}

CircleReportNewCommentNotify ChatReportManager::getPLReportId() const {
  using Reaction = CircleReportNewCommentNotify;
  // A comment goes before a like, even a later one. With neither, the result is a like with id 0.
  return _session->commented > 0 ? Reaction{_session->commented, Reaction::commented}
                                 : Reaction{_session->liked, Reaction::liked};
}

void ChatReportManager::setPLReportId(std::int64_t id) {
  // Both are set, so passing 0 clears the comment and the like together.
  _session->commented = _session->liked = id;
  tellChat();
}

const ManagerRow<ChatReportManager> chatReportManagerRow;

}  // namespace kite
