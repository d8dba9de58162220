/*
 * Shows a chat history as a scrolling list and adapts it to the world, corps and private chats.
 * fill() puts the messages that a page shows into _older, and loadOlder() moves them from its back
 * into cells, first a batch and then more by timer or pull. New messages come through the
 * Chat_AddToList handler and addItem() to the end of the list. Lines decides where the view rests
 * after a layout, and its _isAtEnd flag tells the page whether to count a new message as unread.
 * The subclasses filter the messages or change what surrounds the list.
 */
#include "kite/module/chat_module/chat_page.h"

#include "kite/event/role/role.h"
#include "kite/kit/screen/jump.h"
#include "kite/manager/chat/chat_manager.h"
#include "kite/manager/role/role_manager.h"
#include "look/widgets/tabs.h"

namespace kite {

using namespace engine;

namespace {

constexpr int mostCells = 51, cellsInBatch = 8, mostCounted = 99;
constexpr float cellGap = 14;
constexpr auto loaderTimer = "BaseChatPage_one_by_one";

ChatLists& lists() { return the<ChatManager>().lists; }

}  // namespace

// A list that stays at its end as it grows, and otherwise keeps the same messages in view.
class ChatPage::Lines final : public List<ChatRef> {
 public:
  Lines(Cell cell, std::function<void()> reachedEnd)
      : List({.heights = ListStyle::Heights::Own, .gap = cellGap, .padding = {0, 16}}, cell),
        _reachedEnd(std::move(reachedEnd)) {}

  bool isAtEnd() const { return _isAtEnd; }

  // Only sets the flag. The move itself waits for layout(), when the heights of new rows are
  // known.
  void goToEnd() {
    stopScrolling();
    _isAtEnd = true;
    askLayout();
  }

  // Makes the row the lowest one in view.
  void goToRow(int at) {
    layoutNow();
    // Going to the end also sets _isAtEnd, so the page follows new messages again.
    if (at + 1 >= count()) return goToEnd();
    scrollTo({0, top(at + 1) + cellGap - size().height});
  }

  void prepend(ChatRef message) {
    // Taken before the first insertion, so that several prepends between two layouts share one
    // distance. With the end at 1000 and the offset at 700 it is 300, and if the new rows move the
    // end to 1200, layout() puts the offset at 900.
    if (!_fromEnd) _fromEnd = end() - offset().y;
    insert(0, std::move(message));
  }

  void dropFirst() {
    // The height has to be read before the row is erased. At the end no correction is needed,
    // since layout() moves there anyway.
    if (!_isAtEnd && row(0)) _dropped += row(0)->size().height + cellGap;
    erase(0);
  }

  void layout() override {
    // scrolled() ignores the moves made in here. Otherwise an end that moves away as the list
    // grows would look like the player scrolling back, and the page would stop following.
    _isInLayout = true;
    // A dropped row of 60 with its gap of 14 turns an offset of 500 into 426, which keeps the same
    // messages in view.
    const float before = offset().y - std::exchange(_dropped, 0);
    const auto fromEnd = std::exchange(_fromEnd, std::nullopt);
    // fromEnd is tested for having a value, so a distance of 0 counts as a shift too.
    const bool hasShifted = fromEnd || before != offset().y;
    List::layout();
    if (_isAtEnd && offset().y < end()) {
      moveTo({0, end()});
    } else if (!_isAtEnd && hasShifted) {
      moveTo(within({0, fromEnd ? end() - *fromEnd : before}));
    }
    _isInLayout = false;
  }

 private:
  // The largest offset that within() allows, found by asking for an unlimited one.
  float end() const { return within({0, unlimited}).y; }

  void scrolled() override {
    List::scrolled();
    if (_isInLayout) return;
    // Within 1 of the end counts as the end. The callback runs on arrival there, not on each
    // further scroll step.
    const bool wasAtEnd = std::exchange(_isAtEnd, offset().y >= end() - 1);
    if (_isAtEnd && !wasAtEnd) _reachedEnd();
  }

  const std::function<void()> _reachedEnd;
  bool _isAtEnd = true, _isInLayout = false;
  std::optional<float> _fromEnd;  // kept through the next layout
  float _dropped = 0;             // the height that has left the top since the last layout
};

ChatPage::ChatPage(std::int32_t list, std::int64_t peer, Cell cell)
    : _list(list),
      _peer(peer),
      _lines(make<Lines>(cell, guard([this] { showNewCount(0); }))),
      _newMessages(look::button("", [this] { onGotoLast(); },
                                {.kind = look::ButtonKind::Green, .height = 44, .width = 150})) {}

// Defined here because the header only declares Lines, and here the type is complete.
ChatPage::~ChatPage() = default;

void ChatPage::registerAll() {
  // An empty page is filled from the kept list instead of getting the one message. leaveOut() runs
  // before that check because it may refill the page itself.
  on<EventName::Chat_AddToList>([this](auto& added) {
    const auto& message = added.chatData;
    if (added.list != _list) return;
    if (_list == PrivateList && ChatLists::getReceiverPlayerId(*message) != _peer) return;
    if (!shows(*message))
      leaveOut(*message);
    else if (_lines->count() > 0)
      addItem(message);
    if (_lines->count() == 0) fill();  // only the last message of a history is announced
  });
  on<EventName::CHAT_LIST_CLEARED>([this](auto& cleared) {
    if (cleared.list == _list) fill();
  });
  on<EventName::CHAT_CHANGE_TRANSLATION>([this](auto& changed) {
    const auto& shown = _lines->records();
    if (const auto found = std::ranges::find(shown, changed.chatData); found != shown.end())
      _lines->replace(int(found - shown.begin()), changed.chatData);
  });
}

NodeRef ChatPage::initUI() {
  _lines->setPlaceholder(make<Label>(getLang("chat_empty"), look::quietText()));
  _lines->onPull([this](Point beyond) {
    if (beyond.y < 0) loadOlder(cellsInBatch);
  });
  fill();
  auto corner = column({.padding = 14, .along = Align::End, .across = Align::End}, {_newMessages});
  return grow(stack({}, {grow(_lines), grow(corner)}));
}

void ChatPage::doRefresh() {
  if (_lines->count() == 0) fill();  // the history may have come since
}

void ChatPage::fill() {
  _older = _list == PrivateList ? lists().getSiLiao(_peer) : lists().getChatList(_list);
  std::erase_if(_older, [this](const ChatRef& message) { return !shows(*message); });
  _lines->show({});
  // Done before any cell is added, so the view rests on the newest message while older ones go in
  // above it.
  onGotoLast();
  loadOlder(cellsInBatch);
  // If nothing is left, loadOlder() has already removed the timer, even one from an earlier fill.
  if (!_older.empty()) addCaller(loaderTimer, [this] { loadOlder(1); }, 0, 0.1, 1);
}

// Takes from the back because each message goes above the one before it. Of 60 messages, 8 get
// cells at once, the timer brings the cells to 51, and the 9 at the front of _older are discarded.
void ChatPage::loadOlder(int count) {
  for (; count > 0 && !_older.empty() && _lines->count() < mostCells; --count) {
    _lines->prepend(std::move(_older.back()));
    _older.pop_back();
  }
  // At the cap the rest is given up, so neither the timer nor a pull finds anything more to load.
  if (_lines->count() >= mostCells) _older.clear();
  if (_older.empty()) removeCaller(loaderTimer);
}

void ChatPage::addItem(const ChatRef& message) {
  if (_lines->count() >= mostCells) {
    // Names the first message while it is still in the list, just before its cell goes.
    dispatchEvent(EventName::CHECK_IS_CURR_AT_INFO{_lines->records().front()});
    _lines->dropFirst();
  }
  _lines->insert(_lines->count(), message);
  // At the end the new message comes into view by itself, so it counts as unread only further up.
  if (!_lines->isAtEnd()) showNewCount(_unReadCount + 1);
}

// Zero hides the button and leaves its old text. A count of 99 is shown as it is, and 100 becomes
// "99+".
void ChatPage::showNewCount(int count) {
  _unReadCount = count;
  _newMessages->setVisible(count > 0);
  if (count > 0)
    _newMessages->setText(
        getLang("chat_new_messages", count > mostCounted ? "99+" : grouped(count)));
}

// Resets the count itself, because goToEnd() sets _isAtEnd directly and scrolled() then sees no
// arrival to report.
void ChatPage::onGotoLast() {
  _lines->goToEnd();
  showNewCount(0);
}

void ChatPage::onGotoOneMsg(const ChatRef& message) {
  // A message still waiting in _older needs a cell first, so everything up to the cap is loaded.
  // One beyond the cap is not found below, and the view stays where it is.
  if (std::ranges::count(_older, message) > 0) loadOlder(mostCells);
  const auto& shown = _lines->records();
  const auto found = std::ranges::find(shown, message);
  if (found == shown.end()) return;
  const int at = int(found - shown.begin());
  // New cells need their sizes before goToRow() can measure where the next row starts.
  the<Stage>().layout();
  _lines->goToRow(at);
  if (auto* cell = _lines->row(at))
    cell->run(sequence({scaleTo(0.2, 0.95f), wait(0.1), scaleTo(0.3, 1)}));
}

void ChatPage::showPage() {
  BasePage::showPage();
  // The same call takes the peer's id for a private conversation and the list's number otherwise.
  // hidePage() passes 0 in their place.
  lists().stopUnRead(_list == PrivateList ? _peer : _list);
}

void ChatPage::hidePage() {
  BasePage::hidePage();
  lists().stopUnRead(0);
}

namespace {

class WorldChatPage final : public ChatPage {
 public:
  WorldChatPage() : ChatPage(WorldList) {}

 private:
  enum Sort : int { Everything = 1, Players, System };

  NodeRef initUI() override {
    auto messages = ChatPage::initUI();
    _sorts = look::tabs(
        {getLang("chat_sort_all"), getLang("chat_sort_players"), getLang("chat_sort_system")},
        [this](int sort) {
          // Choosing the current tab again does not refill the page.
          if (std::exchange(_sort, sort) != sort) fill();
        },
        {.height = 44});
    _sorts->setSelectedIndex(_sort);
    return grow(column({.across = Align::Fill}, {_sorts, messages}));
  }

  bool shows(const ChatMessage& message) const override {
    // Notice type 1 belongs to the system tab, and every other type to the players' tab.
    return _sort == Everything || (message.noticeType == 1) == (_sort == System);
  }
  // What players have just said themselves is always shown to them.
  void leaveOut(const ChatMessage& message) override {
    // The change of tab refills the page from the kept list, which is how the message gets its
    // cell.
    if (message.senderInfo.playerId == the<RoleManager>().getRoleId())
      _sorts->setSelectedIndex(Everything);
  }

  void onGotoOneMsg(const ChatRef& message) override {
    // A message that the current tab filters out has no cell to go to, so the filter is lifted
    // first.
    _sorts->setSelectedIndex(Everything);
    ChatPage::onGotoOneMsg(message);
  }

  int _sort = Everything;
  Ref<look::Tabs> _sorts;
};

// In its small form it only names the way to a corps.
class GroupChatPage final : public ChatPage {
 public:
  enum class Form : std::uint8_t { Full, Small };
  explicit GroupChatPage(Form form)
      : ChatPage(CorpsList, 0, form == Form::Small ? quickChatCell : chatCell), _form(form) {}

 private:
  void registerAll() override {
    ChatPage::registerAll();
    refreshOn<EventName::TEAM_CHANGE>();
  }

  NodeRef initUI() override {
    // Both are built once and stacked. doRefresh(), which also runs on TEAM_CHANGE, shows exactly
    // one of them.
    _messages = ChatPage::initUI();
    _invitation = invitation();
    return grow(stack({}, {_messages, _invitation}));
  }

  void doRefresh() override {
    ChatPage::doRefresh();
    const bool isMember = the<RoleManager>().isInGroup();
    _messages->setVisible(isMember);
    _invitation->setVisible(!isMember);
  }

  NodeRef invitation() const {
    auto join = dialogButton("team_1152", [] {
      constexpr int corpsModule = 38;
      go({.module = corpsModule});
    });
    if (_form == Form::Small) return column({.gap = 14}, {note(getLang("codeWord_22")), join});
    const auto benefit = [](const char* icon, const char* key) -> NodeRef {
      return look::inset({.gap = 8, .padding = 18},
                         {brassIcon(icon, 64), make<Label>(getLang(key), look::bodyText(19))});
    };
    return look::panel(
        {.gap = 18, .padding = 24, .across = Align::Fill, .width = 560},
        {centred(getLang("chat_join_title"), look::headlineText()),
         inColumns({benefit("hammer-drop", "team_1029"), benefit("microscope", "PowerUp_name_4"),
                    benefit("shopping-cart", "team_1031"), benefit("crossed-swords", "team_1032")},
                   2),
         note(getLang("codeWord_22")), join},
        look::picture::PanelKind::Brackets);
  }

  const Form _form;
  NodeRef _messages, _invitation;
};

class SingleChatPage final : public ChatPage {
 public:
  SingleChatPage(std::int64_t playerId, std::string playerName)
      : ChatPage(PrivateList, playerId), _playerId(playerId), _playerName(std::move(playerName)) {}

 private:
  void registerAll() override {
    ChatPage::registerAll();
    refreshOn<PrivateChatDataNotify>();  // the history, or the peer's new name
  }

  NodeRef initUI() override {
    // The header box stays empty until doRefresh() fills it.
    return grow(column({.across = Align::Fill}, {_header, ChatPage::initUI()}));
  }

  void doRefresh() override {
    ChatPage::doRefresh();
    const auto* peer = lists().getPlayerInfo(_playerId);
    // Built anew on each refresh because the name may have changed. The name given at construction
    // serves while the lists have no entry for the peer.
    _header->removeChildren();
    _header->add(privateHeader(peer ? peer->name : _playerName));
  }

  const std::int64_t _playerId;
  const std::string _playerName;
  const BoxRef _header = column({.across = Align::Fill}, {});
};

}  // namespace

std::unique_ptr<ChatPage> worldChatPage() { return std::make_unique<WorldChatPage>(); }

std::unique_ptr<ChatPage> groupChatPage() {
  return std::make_unique<GroupChatPage>(GroupChatPage::Form::Full);
}

std::unique_ptr<ChatPage> quickChatPage(std::int32_t list) {
  if (list == CorpsList) return std::make_unique<GroupChatPage>(GroupChatPage::Form::Small);
  // Other lists use the plain page, so the small world chat has no tabs and filters nothing.
  return std::make_unique<ChatPage>(list, 0, quickChatCell);
}

std::unique_ptr<ChatPage> singleChatPage(std::int64_t playerId, std::string playerName) {
  return std::make_unique<SingleChatPage>(playerId, std::move(playerName));
}

NodeRef privateHeader(const std::string& title) {
  auto back = look::roundButton(
      "return-arrow", [] { dispatchEvent(EventName::Chat_Show_Tab{{ConversationsTab}}); });
  back->setName("chatBack");
  return stack({.height = 60}, {grow(make<Fill>(Size{}, look::palette::abyss.fade(0.6))),
                                make<Label>(title, look::bodyText(24)),
                                grow(row({.padding = {14, 0}, .along = Align::Start}, {back}))});
}

}  // namespace kite
