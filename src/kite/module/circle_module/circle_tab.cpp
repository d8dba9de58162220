// The circle as a tab of the chat window: the feed, the classics and the player's own posts.
#include "kite/event/circle/circle.h"
#include "kite/kit/edition.h"
#include "kite/kit/screen/popup.h"
#include "kite/manager/role/role_manager.h"
#include "kite/manager/service/vip_manager.h"
#include "kite/module/chat_module/chat_entries.h"
#include "kite/module/circle_module/post_pages.h"
#include "kite/module/tab_host.h"
#include "kite/rule/chat/chat.h"
#include "kite/rule/circle/posts.h"

namespace kite {
namespace {

using namespace engine;

// Builds the chat window's circle tab and guards the way into it. circleChatTab hands out a
// description whose page is a ReportShowPage; that page holds at most one sub-page in _room and
// replaces it when another tab or feed is chosen. The level of the player and the days since the
// server was opened decide who may read, and the gate, the badge and writePost share that check.
// When a notice of a new post comes in, the feed reloads itself and the outer page sets the new
// count back to 0.
constexpr auto filterName = "ReportShaixuanPanel";
constexpr int circleDays = 15, fantiCircleDays = 7;

ChatReportManager& circle() { return the<ChatReportManager>(); }
std::string feedName(std::int32_t type) {
  return getLang(type == FollowedPosts ? "circle_followed" : "chat_report_1001");
}

struct Terms {
  int level = circleLevel;
  int days = circleDays;  // since the server was opened

  bool areMet() const {
    return the<RoleManager>().getLevel() >= level && the<VipManager>().getOpenDays() >= days;
  }
};

// The Japanese edition has no waiting time: its days are 0, so in effect the level decides alone.
// Elsewhere the level is circleLevel and the wait is 7 days where isFanti() holds, otherwise 15.
Terms termsToRead() {
  return isJapan() ? Terms{japaneseCircleLevel, 0}
                   : Terms{circleLevel, isFanti() ? fantiCircleDays : circleDays};
}

// What is missing; empty: nothing.
std::string whyNot(const Terms& terms) {
  // The level is reported before the days. A player who lacks both sees the text about the level
  // first, and the one about the days only after reaching that level.
  if (terms.areMet()) return "";
  return the<RoleManager>().getLevel() < terms.level ? getLang("chat_report_1064", terms.level)
                                                     : getLang("chat_report_1067", terms.days);
}

// Shows the reason itself, so a caller only has to stop on false.
bool checkReading() {
  const auto why = whyNot(termsToRead());
  if (!why.empty()) showTip(why);
  return why.empty();
}

class ReportMainPanel final : public ChatReportBasePage {
 public:
  explicit ReportMainPanel(std::int32_t type) : _type(type) {}

 private:
  // The third value is the page number, which the page marker rows later raise or lower.
  void begin() override { ask({_type, role().junTuanId, 1, 0}); }
  void registerAll() override {
    ChatReportBasePage::registerAll();
    // The player's own new post restarts the feed at page 1 from the top. A notice only renews the
    // page already listed and keeps the scroll position.
    on<CirclePostReportRsp>([this] { begin(); });
    on<CircleReportPostNotify>([this] { renew(); });
  }
  NodeRef foot() override {
    return row(
        {.gap = 16, .padding = {0, 8}},
        {wideButton(
             "circle_news", [] { request(CircleReportHeadlineReq{}); }, look::ButtonKind::Blue),
         wideButton("chat_report_1023", [] { writePost(); })});
  }

  const std::int32_t _type;
};

class ReportShowPage final : public BasePage {
  // Counted from 1 in the order of the labels in _tabs, because these numbers go to
  // setSelectedIndex and getButtonAtIndex and come back in onTab.
  enum TabIndex { FeedTab = 1, ClassicTab, OwnTab };

  NodeRef initUI() override {
    return grow(column({.across = Align::Fill}, {tabBar(_tabs), grow(_room)}));
  }
  void registerAll() override {
    // A single post, such as the one the reminder asks for, opens with its comments over the
    // current sub-page. While another player's window is open the answer is left alone here.
    on<CircleReportSingleReportRsp>([this](auto& answer) {
      if (_shown && !isOpen<ChatReportOtherMod>()) _shown->showComments(answer.circleReportData);
    });
    on<CircleReportPostNotify>([this] {
      if (_shown) circle().setNewCount(0);
    });
  }
  void showPage() override {
    BasePage::showPage();
    // A sub-page that still exists is kept as it is. Otherwise selecting the feed tab below has to
    // reach onTab, since nothing here calls show directly.
    if (_shown) return;
    _mainType = AllPosts;
    _tabs->setSelectedIndex(FeedTab);
    circle().setNewCount(0);
  }
  void hidePage() override {
    dropPage();
    BasePage::hidePage();
  }
  void unload() override {
    dropPage();
    BasePage::unload();
  }

  void onTab(int index) {
    // Pressing the feed tab while the feed is shown opens the choice of feed. _index starts as
    // FeedTab, so without the test of _shown the very first selection would open the popup instead
    // of creating the page.
    if (_shown && index == FeedTab && _index == FeedTab) return chooseFeed();
    show(index);
  }
  void show(int index) {
    dropPage();
    _index = index;
    // The feed tab is created with an empty label and gets its text here, so it names the chosen
    // feed even while another tab is shown.
    _tabs->getButtonAtIndex(FeedTab)->setText(feedName(_mainType) + " ▼");
    _shown = index == FeedTab      ? std::make_unique<ReportMainPanel>(_mainType)
             : index == ClassicTab ? classicPostsPage()
                                   : playerPostsPage(0);
    _shown->setContainer(_room);
    _shown->load();
  }
  // The popup closes first because its buttons call back into this page. hidePage and unload may
  // both come here, and showPage takes an empty _shown as the sign that a new sub-page is needed.
  void dropPage() {
    closePopup(filterName);
    if (_shown) _shown->unload();
    retire(std::move(_shown));
  }
  void chooseFeed() {
    const auto choice = [this](std::int32_t type) {
      const auto choose = [this, type] {
        // _mainType must change before show, which reads it for both the tab label and the new
        // page. show also closes this popup through dropPage.
        _mainType = type;
        show(FeedTab);
      };
      return row({look::button(
          feedName(type), choose,
          {.kind = type == _mainType ? look::ButtonKind::Yellow : look::ButtonKind::Blue,
           .width = 260})});
    };
    popup(*this, filterName,
          look::dialog({.title = getLang("circle_filter"),
                        .width = 380,
                        .closed = [] { closePopup(filterName); }},
                       sheet({choice(AllPosts), choice(FollowedPosts)})));
  }

  int _index = FeedTab;
  std::int32_t _mainType = AllPosts;
  std::unique_ptr<ChatReportBasePage> _shown;
  const BoxRef _room = stack({});
  const Ref<look::Tabs> _tabs =
      look::tabs({"", getLang("chat_report_1003"), getLang("chat_report_1004")},
                 [this](int index) { onTab(index); });
};

std::optional<ChatReminder> reactionBar() {
  const auto reaction = circle().getPLReportId();
  // Report id 0 means there is no reaction to tell of, so no reminder appears.
  if (reaction.reportId == 0) return {};
  const auto& commenter = circle().getCommenter();
  const auto text = reaction.opType != reaction.commented ? getLang("codeWord_24")
                    : commenter.empty()                   ? getLang("codeWord_23")
                                                          : getLang("circle_commented", commenter);
  return ChatReminder{text, [id = reaction.reportId] {
                        // The id is cleared only after sendOrTell reports success, so a request
                        // that could not be sent leaves the reminder in place for another try.
                        if (ChatReportManager::sendOrTell(CircleReportSingleReportReq{id}))
                          circle().setPLReportId(0);
                      }};
}

}  // namespace

// The description is built once, on the first call, while its functions work out the badge and the
// reminder anew each time they run. The badge stays 0 until the terms for reading are met.
const CircleChatTab& circleChatTab() {
  static const CircleChatTab tab{
      .name = "circle_tab",
      .icon = "newspaper",
      .page = [] { return std::make_unique<ReportShowPage>(); },
      .gate = checkReading,
      .badge = [] { return termsToRead().areMet() ? circle().getNewCount() : 0; },
      .reminder = reactionBar};
  return tab;
}

// Empty braces give the default Terms, circleLevel and 15 days, whatever the edition.
std::string whyNoPlayerPosts() { return whyNot({}); }

// Two checks run in turn, each with its own tip: the posting level for the language, then the
// terms for reading. The window opens only if both pass, and it receives the post handed in.
void writePost(ReportSendMod post) {
  const int level = circlePostLevel(languageCode());
  if (the<RoleManager>().getLevel() < level) return showTip("chat_report_1063", level);
  if (checkReading()) open(std::move(post));
}

}  // namespace kite
