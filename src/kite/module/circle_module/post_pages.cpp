/*
 * Runs the lists of posts and the page with the comments on one post. A derived page sends its
 * first request from begin and may add a head and a foot; ask remembers the request, and onPage
 * accepts only the answer that matches it, so a late answer cannot replace a newer list. Between
 * answers, likes, comments and state notices are applied to the records already shown. The comment
 * page sits in the same _room as the list, works on its own copy of the post and listens for the
 * same events.
 */
#include "kite/module/circle_module/post_pages.h"

#include "kite/event/circle/circle.h"
#include "kite/event/event_name.h"
#include "kite/module/circle_module/post_cell.h"
#include "kite/rule/circle/posts.h"

namespace kite {
namespace {

using namespace engine;

const ListStyle cardList{.heights = ListStyle::Heights::Own, .gap = 8, .padding = {16, 8}};

// The addition is made in double, so the largest 32-bit count does not overflow before fitted
// converts it back.
void countComment(CircleReportData& post) {
  post.commCount = fitted<std::int32_t>(post.commCount + 1.0);
}

bool applyState(CircleReportData& post, const CirclePostStateNotify& state) {
  // A record with a step other than 0 is a page marker and not a post, so it must never take over
  // counts.
  if (post.step != 0 || post.id != state.id) return false;
  post.likeCount = state.likeCount;
  post.commCount = state.commCount;
  return true;
}

class ReportCommentPanel final : public BasePage {
 public:
  ReportCommentPanel(CircleReportData post, std::function<void()> closed)
      : _post(std::move(post)), _closed(std::move(closed)) {}
  void load() override {
    BasePage::load();
    // The same callback serves the page's registration here, the back button and a post that has
    // gone, so the owner closes the page in one way for all of them.
    the<ModuleManager>().addPage("ReportCommentPanel", *this, _closed);
    ask(1);
  }

 private:
  // A comment, or with a marker the way to another page.
  struct Line {
    BoardMessage comment = {};
    std::int32_t marker = 0;
  };

  void registerAll() override {
    addEvent<EventName::NET_CONNECT_OK>(
        [this] {
          // Only an unanswered request is repeated after a reconnect, with the same page and the
          // same choice of scroll position.
          if (_isWaiting) ask(_asked, _from);
        },
        {.channel = ChatReportNet::channel});
    on<CircleReportCommentRsp>([this](auto& answer) {
      // Only the last request counts. If page 3 is asked for while page 2 is still under way, the
      // answer for page 2 is dropped and the wait goes on.
      if (answer.id != _post.id || answer.page != _asked) return;
      _page = _asked;
      _isWaiting = false;
      show(answer.commentList);
    });
    on<CircleLikeRsp>([this](auto& like) {
      if (applyLike(_post, like)) showPost(like.opType == LikePost ? 1 : -1);
    });
    on<CirclePostStateNotify>([this](auto& state) {
      if (state.id != _post.id) return;
      if (state.isGone == 1) {
        // The window for writing belongs to the post that has gone, so it closes together with
        // this page.
        closeModule<ReportDoCommentMod>();
        showTip("error_23001");
        const auto closed = _closed;  // this page ends with it
        return closed();
      }
      // This must come before applyState, which overwrites the old count compared here. A
      // different count means the comments have changed, so the page is read again at the same
      // position unless an answer is already awaited.
      if (_post.commCount != state.commCount && !_isWaiting) ask(_page, Rows::From::Here);
      applyState(_post, state);
      showPost(0);
    });
    on<CircleReportMessagePublishRsp>([this](auto& published) {
      if (published.id != _post.id) return;
      // The count is raised at once, so a later state notice with the same number causes no second
      // request. Page 1 is then asked for from the top.
      countComment(_post);
      showPost(0);
      ask(1);
    });
  }
  NodeRef initUI() override {
    showPost(0);
    _list->setPlaceholder(make<Label>(getLang("circle_noComments"), look::quietText()));
    auto back = look::roundButton("return-arrow", _closed);
    back->setName("closeComments");
    return grow(
        column({.across = Align::Fill},
               {row({.gap = 12, .padding = {16, 8}},
                    {back, grow(look::sectionHead(getLang("codeWord_13")))}),
                _head, grow(_list),
                row({.padding = {0, 8}}, {wideButton("circle_comment", [this] { write(); })})}));
  }

  void ask(std::int32_t page, Rows::From from = Rows::From::Top) {
    _asked = page;
    _from = from;
    _isWaiting = true;
    ChatReportManager::sendToChatReport(CircleReportCommentReq{_post.id, page});
  }
  void write() const { open(ReportDoCommentMod{_post.id}); }
  // The post's card is built anew each time. Redraws that do not come from a like must pass 0, or
  // a number would float up again.
  void showPost(int likeChange) {
    _head->removeChildren();
    _head->add(postCell(
        _post, {.hasFullDate = true, .likeChange = likeChange, .comment = [this] { write(); }}));
  }
  void show(const std::vector<BoardMessage>& comments) {
    std::vector<Line> lines;
    if (_page > 1) lines.push_back({.marker = PreviousPageMarker});
    for (const auto& comment : comments) lines.push_back({comment});
    // A full page is taken as a sign that more may follow. If the last page happens to be exactly
    // full, the next one has no comments and holds only the way back.
    if (comments.size() == circlePageSize) lines.push_back({.marker = NextPageMarker});
    _list->show(std::move(lines), _from);
  }
  // The page number is fixed when the row is built. Two quick presses on the next-page row of page
  // 2 therefore both ask for page 3, not for 3 and then 4.
  NodeRef rowOf(const Line& line) {
    return line.marker == 0 ? commentCell(line.comment)
                            : pageMarkerCell(line.marker, [this, shown = _page](int step) {
                                ask(shown + step);
                              });
  }

  CircleReportData _post;
  const std::function<void()> _closed;
  std::int32_t _asked = 1, _page = 1;  // they differ while a request is unanswered or lost
  Rows::From _from = Rows::From::Top;
  bool _isWaiting = false;
  const BoxRef _head = column({.padding = {16, 0}, .across = Align::Fill}, {});
  const Ref<List<Line>> _list = make<List<Line>>(
      ListStyle{.heights = ListStyle::Heights::Own, .gap = 8, .padding = {40, 8, 16, 8}},
      [this](const Line& line) { return rowOf(line); });
};

}  // namespace

std::unique_ptr<BasePage> commentPage(CircleReportData post, std::function<void()> closed) {
  return std::make_unique<ReportCommentPanel>(std::move(post), std::move(closed));
}

void ChatReportBasePage::load() {
  BasePage::load();
  begin();
}

void ChatReportBasePage::unload() {
  // The comment page lives in this page's _room and calls back into it, so it has to go first.
  closeComments();
  BasePage::unload();
}

NodeRef ChatReportBasePage::initUI() {
  _list = make<List<CircleReportData>>(
      cardList, [this](const CircleReportData& post) { return rowOf(post); });
  _list->setPlaceholder(make<Label>(getLang("circle_noPosts"), look::quietText()));
  // Head, list and foot form one node apart from _room, so the comment page can take their place
  // by hiding it while the list keeps its records.
  _content = grow(column({.across = Align::Fill}, {head(), grow(_list), foot()}));
  _room->add(_content);
  return grow(_room);
}

void ChatReportBasePage::registerAll() {
  // What was asked while the connection was down is lost.
  addEvent<EventName::NET_CONNECT_OK>(
      [this] {
        // An empty list may also mean that something asked for before the list was lost, such as
        // the brief of the classics, so the page starts over. With rows on screen only the
        // unanswered list request is repeated.
        if (_list && _list->count() == 0) return begin();
        if (_isWaiting) ChatReportManager::sendToChatReport(_asked);
      },
      {.channel = ChatReportNet::channel});
  on<CircleGetReportRsp>([this](auto& answer) { onPage(answer); });
  on<CircleLikeRsp>([this](auto& like) {
    change([&](auto& post) {
      const bool isNew = applyLike(post, like);
      // The like is stored before change replaces the row, because rowOf reads _lastLike to decide
      // whether a number floats up.
      if (isNew) _lastLike = {like, getTimerS()};
      return isNew;
    });
  });
  on<CircleReportMessagePublishRsp>([this](auto& published) {
    change([&](auto& post) {
      if (post.id == published.id) countComment(post);
      return post.id == published.id;
    });
  });
  const auto drop = [this](std::int64_t id) {
    // A list that does not hold the post is left alone, so deletions elsewhere do not touch this
    // page or its counts.
    if (_list && std::ranges::count(_list->records(), id, &CircleReportData::id) > 0) removeOne();
  };
  on<CircleReportDeleteRsp>([drop](auto& deleted) { drop(deleted.id); });
  on<CirclePostStateNotify>([this, drop](auto& state) {
    if (state.isGone == 1) return drop(state.id);
    change([&](auto& post) { return applyState(post, state); });
  });
}

// The request is stored for three uses: onPage compares the answer with it, a reconnect repeats
// it, and _isWaiting holds back renew. A list asked for this way starts at the top.
void ChatReportBasePage::ask(CircleGetReportReq list) {
  _asked = list;
  _isWaiting = true;
  _keepsPosition = false;
  ChatReportManager::sendToChatReport(list);
}

void ChatReportBasePage::renew() {
  if (_isWaiting) return;  // for another list, or for this one
  ask(_listed);
  // Set after ask, which resets it to false.
  _keepsPosition = true;
}

void ChatReportBasePage::onPage(const CircleGetReportRsp& answer) {
  // The answer brings its four fields separately, so a request is put together from them and
  // compared with the last one sent.
  if (!_list ||
      !sameFields(CircleGetReportReq{answer.circleType, answer.arg1, answer.arg2, answer.arg3},
                  _asked))
    return;
  // Set before the list is shown, because rowOf reads _listed for the page markers and the style
  // of each post.
  _listed = _asked;
  _isWaiting = false;
  _list->show(the<ChatReportManager>().getCurrListData(),
              _keepsPosition ? Rows::From::Here : Rows::From::Top);
}

// Hands a copy of each record to apply and writes it back only if apply returns true, so untouched
// rows are not replaced. Page markers are passed in too, and apply has to leave them alone.
void ChatReportBasePage::change(const std::function<bool(CircleReportData&)>& apply) {
  for (int at = 0; _list && at < _list->count(); ++at)
    if (auto post = _list->records()[std::size_t(at)]; apply(post))
      _list->replace(at, std::move(post));
}

NodeRef ChatReportBasePage::rowOf(const CircleReportData& post) {
  if (post.step != 0) {
    // arg2 is the page number here: from page 2 a step of +1 asks for 3 and -1 for 1, while the
    // other values stay. The copy of _listed ties the row to the list it was built for.
    return pageMarkerCell(post.step, [this, shown = _listed](int step) {
      ask({shown.circleType, shown.arg1, shown.arg2 + step, shown.arg3});
    });
  }
  const auto& [like, likedAt] = _lastLike;
  // A row can be built again long after the like. The limit of 0.5 lets the number float up only
  // right after the answer: at 0.3 it does, at 0.6 it no longer does.
  const bool isJustLiked = like.reportId == post.id && getTimerS() - likedAt < 0.5;
  const bool isOfPlayer = _listed.circleType == OwnPosts || _listed.circleType == OtherPosts;
  // The hot label goes to the whole classics list and to the best posts on a player's page.
  // Deleting is offered only in the player's own list of every post. The comment action keeps its
  // own copy of the post.
  return postCell(
      post,
      {.isHot = _listed.circleType == ClassicPosts || (isOfPlayer && _listed.arg3 == BestPostsTab),
       .canDelete = _listed.circleType == OwnPosts && _listed.arg3 == EveryPostTab,
       .likeChange = !isJustLiked              ? 0
                     : like.opType == LikePost ? 1
                                               : -1,
       .comment = [this, post] { showComments(post); }});
}

void ChatReportBasePage::showComments(const CircleReportData& post) {
  // Closing the earlier page first keeps it to one comment page at a time. It also makes the list
  // visible, so hiding _content has to come after it.
  closeComments();
  _comments = commentPage(post, [this] { closeComments(); });
  _comments->setContainer(_room);
  _comments->load();
  _content->setVisible(false);
}

// Does nothing without an open comment page, so unload and showComments can call it at any time.
void ChatReportBasePage::closeComments() {
  if (!_comments) return;
  _comments->unload();
  // This can run inside a callback of the comment page itself, such as its back button, so the
  // object must not vanish while that callback is still running. It is passed to retire instead of
  // being reset here.
  retire(std::move(_comments));
  _content->setVisible(true);
}

}  // namespace kite
