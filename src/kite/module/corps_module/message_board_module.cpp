/*
 * Shows a corps's message board and, on a second tab, the replies to the player. Choosing a tab
 * drops its cached list and asks for a new one; the answers refresh the window, which draws the
 * rows from the board object that the team holds. Rows that only turn pages travel in the same
 * lists as messages and are told apart by their type. Notices of new messages either renew the tab
 * being read or just refresh the window.
 */
#include "kite/game/answers.h"
#include "kite/manager/role/role_manager.h"
#include "kite/message/error.h"
#include "kite/module/corps_module/corps_parts.h"
#include "kite/module/data_window.h"

namespace kite {
namespace {

using namespace engine;
using Turn = CorpsBoard::Turn;

// A parentId of 0 starts a new message; any other value answers that message. The level limit is
// checked before the text window opens, so the player doesn't type in vain.
void write(std::int64_t corpsId, std::int64_t parentId, BoardSource source) {
  const auto limit = the<RoleManager>().checkChatOrMail(LevelLimit::MessageBoard);
  if (!limit.allowed) return showTip("common_needLevel", limit.level);
  const char* title = parentId == 0 ? "team_new_message" : "team_reply";
  // Captures by value, since the text window calls it after this function has returned.
  const auto send = [=](auto& text) {
    team().board.reqCorpsMessagePublishReq({corpsId, parentId, text, source});
  };
  // The draft is kept by title and id, so texts for different places don't mix. A new message to
  // corps 7 and a reply to message 7 share the id but differ in the title.
  askForText({.title = title,
              .hint = "team_message_hint",
              .button = "team_send",
              .send = send,
              .answer = answeredBy<CorpsMessagePublishRsp>(),
              .draft = &draftOf(title, std::to_string(parentId == 0 ? corpsId : parentId))});
}

// Authors may delete their own messages, and officers any message on their own corps's board.
// Everyone else gets null instead of a button.
NodeRef deleteButton(const BoardMessage& message) {
  const bool mayDelete =
      message.publisherId == the<RoleManager>().getRoleId() ||
      (TeamManager::checkIsSameTeam(message.boardId) && TeamManager::isTeamOfficial());
  if (!mayDelete) return nullptr;
  // Keeps just the id, so it doesn't depend on the message still being in the list when the player
  // answers.
  const auto confirm = [id = message.id] {
    ask({.name = "MessageBoardModule:delete", .text = getLang("team_delete_ask"), .yes = [id] {
           team().board.reqCorpsMessageDeleteReq(id);
         }});
  };
  auto button = look::roundButton("trash-can", confirm, look::ButtonKind::Red);
  button->setName("delete");
  return button;
}

// Draws one message for either tab. On the board, a reply is indented and has no reply button;
// among the player's replies the same message stands alone and does have one.
NodeRef messageCard(const BoardMessage& message, BoardSource source) {
  const bool isReply = message.parentId != 0;
  const bool isIndented = isReply && source == FromBoard;
  // Threads are one level deep. If message 11 answers message 10, a reply to 11 is sent with
  // parent 10, not 11.
  const auto reply = [source, corpsId = message.boardId,
                      thread = isReply ? message.parentId : message.id] {
    write(corpsId, thread, source);
  };
  auto byline = formatTimeToStr(double(message.timestamp));
  if (!message.corpsName.empty()) byline = message.corpsName + " · " + byline;
  const std::string& quote = message.info;
  auto card = look::panel(
      {.gap = 8, .padding = 12, .across = Align::Fill},
      {row({.gap = 10},
           {playerHead(message.publisherHead, 52, message.publisherId),
            grow(column({.gap = 2, .across = Align::Start},
                        {make<Label>(message.publisherName,
                                     look::bodyText(19, isReply ? COLOR_1 : COLOR_5)),
                         make<Label>(byline, look::quietText(15))})),
            deleteButton(message),
            isIndented
                ? nullptr
                : look::button(getLang("team_reply"), reply,
                               {.kind = look::ButtonKind::Blue, .height = 42, .width = 100})}),
       typedText(message.content),
       quote.empty() ? nullptr
                     : look::inset({.padding = 10, .across = Align::Fill},
                                   {make<Label>(quote, look::quietText())})});
  return column({.padding = {isIndented ? 44.f : 0, 0, 0, 0}, .across = Align::Fill}, {card});
}

// The board of any corps, and the replies that the player has had on all of them.
class MessageBoardModule final : public TabUIModule {
  // The values are compared with the selected index, which counts from 1, so they must follow the
  // order of the tabs in getTabs().
  enum TabIndex { BoardTab = 1, RepliesTab };

  // An id of 0 in the window's data means the player's own corps. The result can still be 0 for a
  // player without one, which is why reload() checks it.
  std::int64_t corpsId() const {
    const auto id = loadData<MessageBoardMod>().corpsId;
    return id != 0 ? id : role().junTuanId;
  }
  bool isOwn() const { return TeamManager::checkIsSameTeam(corpsId()); }

  std::vector<Tab> getTabs() override {
    const ListStyle style{.heights = ListStyle::Heights::Own, .gap = 8, .padding = 14};
    auto& board = team().board;
    const auto writeBar = [this] {
      return row({.padding = {14, 14, 14, 0}},
                 {wideButton("team_new_message", [this] { write(corpsId(), 0, FromBoard); })});
    };
    return {{.label = "team_board",
             .page = listPage([this, &board] { return board.getMessageList(corpsId()); },
                              [this](auto& message) { return line(message, FromBoard); },
                              "team_no_messages", style, writeBar),
             .chosen = [this] { reload(); },
             .badge = [this, &board] { return isOwn() && board.getLiuYanRedIconStatus(); },
             .again = Again::Run,
             .dotOnly = true},
            {.label = "team_replies",
             .page = listPage([&board] { return board.getReplyList(); },
                              [this](auto& message) { return line(message, FromReplies); },
                              "team_no_replies", style),
             .chosen =
                 [&board] {
                   // Opening the tab counts as reading the replies, so the mark goes first. The
                   // cached list is then dropped before the request, so that the answer fills an
                   // empty list instead of adding to an old one.
                   board.setReplyRedIconStatus(false);
                   board.cleanReplyListInfo();
                   board.reqCorpsPlayerReplyReq();
                   the<Answers>().forgetAskedNow();
                 },
             .badge = [&board] { return board.getReplyRedIconStatus(); },
             .dotOnly = true}};
  }

  NodeRef line(const BoardMessage& message, BoardSource source) const {
    // Makes the press callback for a page row. The corps id is fixed here, when the row is drawn.
    const auto turn = [id = corpsId()](Turn way) {
      return [=] { team().board.reqCorpsMessageBoardReq(id, way); };
    };
    switch (message.messageType.value) {
      case BoardRow::MoreReplies:
        return moreRow([] { team().board.reqCorpsPlayerReplyReq(); }, 64);
      case BoardRow::NextPage:
        return moreRow(turn(Turn::Forward), 64, "rank_next");
      case BoardRow::PreviousPage:
        return moreRow(turn(Turn::Back), 64, "rank_previous");
      default:
        return messageCard(message, source);
    }
  }

  // Starts the board afresh, with the old list dropped before the new request. The unread mark
  // belongs to the player's own corps, so looking at another corps's board leaves it alone.
  void reload() const {
    if (corpsId() == 0) return;
    if (isOwn()) team().board.setLiuYanRedIconStatus(false);
    team().board.cleanMessageListInfo(corpsId());
    team().board.reqCorpsMessageBoardReq(corpsId());
    the<Answers>().forgetAskedNow();
  }

  // What arrives on the tab that the player is reading is no news for long. The board also shows
  // replies.
  void showNews(TabIndex tab) {
    auto& board = team().board;
    // The tab being read decides what follows. On the board, news of either kind fetches the page
    // again; on the replies tab only a reply does, while board news merely refreshes the window,
    // so its badge can appear.
    const bool isOnBoard = tabs().getSelectedIndex() == BoardTab;
    if (isOnBoard && tab == BoardTab && isOwn()) board.setLiuYanRedIconStatus(false);
    // A reply that arrives while the board is open keeps its mark, since the replies tab hasn't
    // been read.
    if (!isOnBoard && tab == RepliesTab) board.setReplyRedIconStatus(false);
    isOnBoard || tab == RepliesTab ? renew() : refresh();
  }

  // Fetches the current view again without dropping the list first, unlike reload(): Turn::Stay
  // asks for the same page of the board.
  void renew() {
    auto& board = team().board;
    tabs().getSelectedIndex() == BoardTab ? board.reqCorpsMessageBoardReq(corpsId(), Turn::Stay)
                                          : board.renewReplies();
  }

  void doLoad() override {
    const auto& name = loadData<MessageBoardMod>().corpsName;
    setTitle(name.empty() ? getLang("team_messages") : name);
    TabUIModule::doLoad();
  }

  void registerAll() override {
    refreshOn<CorpsMessageBoardRsp, CorpsPlayerReplyRsp, CorpsMessageDeleteRsp>();
    on<CorpsNewMessageNotify>([this](auto& news) {
      showNews(news.msgType == CorpsNewMessageNotify::NewReply ? RepliesTab : BoardTab);
    });
    // A new message on the player's own board starts the board afresh. A reply, or a message left
    // with another corps, just redraws what is there.
    on<CorpsMessagePublishRsp>(
        [this](auto& published) { published.parentId == 0 && isOwn() ? reload() : refresh(); });
    // The message was deleted while still on screen, so fetching the tab again brings the list up
    // to date.
    on<ErrCodeNotify>([this](auto& refusal) {
      if (refusal.code == Code::BoardMessageGone) renew();
    });
    on<EventName::CORPS_LEFT>([this] { close(); });
  }
};

const ModuleRow<MessageBoardModule, MessageBoardMod> table;
const CorpsEntry<MessageBoardMod> entry{{"team_messages", "royal speed chat-bubble", 120, [] {
                                           // Adds the marks of both tabs, so either one is enough
                                           // to show something on the entry.
                                           const auto& board = team().board;
                                           return board.getLiuYanRedIconStatus() +
                                                  board.getReplyRedIconStatus();
                                         }}};

}  // namespace
}  // namespace kite
