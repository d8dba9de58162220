// A player's page in the circle. The player's own is a tab, another player's is a window.
#include "kite/event/circle/circle.h"
#include "kite/kit/edition.h"
#include "kite/kit/parts/people.h"
#include "kite/kit/text/typed_text.h"
#include "kite/manager/city/city_war_manager.h"
#include "kite/manager/role/role_manager.h"
#include "kite/manager/service/friends_manager.h"
#include "kite/module/base_window.h"
#include "kite/module/circle_module/post_pages.h"
#include "kite/module/corps_module/corps_parts.h"
#include "kite/module/tab_host.h"

namespace kite {
namespace {

using namespace engine;

// Shows one player's posts below a header with profile, offices and followers, either as a tab for
// the player's own or inside a window for somebody else's. Offices, profile and counts are
// requested separately and each answer redraws the header and the tab labels, so they may arrive
// in any order. Selecting a tab is what asks for the posts themselves. Following or unfollowing
// the owner adjusts the shown number without a new profile request.
std::string officesOf(std::int64_t roleId) {
  const auto names = cityWar().offices.namesOf(roleId);
  return names.empty() ? getLang("common_none") : names;
}

class ReportMyListPanel final : public ChatReportBasePage {
 public:
  // Role id 0 stands for the player. _owner still gets the real id, because the answers are
  // matched against it. Passing the player's own id instead of 0 gives OtherPosts, a list in which
  // posts have no delete button.
  explicit ReportMyListPanel(std::int64_t roleId)
      : _type(roleId == 0 ? OwnPosts : OtherPosts),
        _owner(roleId == 0 ? the<RoleManager>().getRoleId() : roleId) {}

 private:
  void begin() override {
    the<CityWarManager>().offices.reqCityAllOfficeListReq();
    request(CircleReportPlayerInfoReq{_owner});
    ChatReportManager::sendToChatReport(CircleReportCountReq{_owner});
    // Selecting the tab runs the callback of _tabs, which asks for page 1. Without this line the
    // header would fill but no posts would be requested.
    _tabs->setSelectedIndex(EveryPostTab);
  }
  void registerAll() override {
    ChatReportBasePage::registerAll();
    refreshOn<CityAllOfficeListRsp>();
    on<CircleReportCountRsp>([this](auto& counts) {
      // The player's own tab and another player's window can be listening at the same time, so an
      // answer about a different role is dropped.
      if (counts.roleId != _owner) return;
      _counts = counts;
      refresh();
    });
    on<CircleReportPlayerInfoRsp>([this](auto& profile) {
      if (profile.info.id != _owner) return;
      _profile = profile;
      refresh();
    });
    on<FriendsAddRsp>([this](auto& added) { countFollower(added.info.id, 1); });
    on<FriendsDeleteRsp>([this](auto& removed) { countFollower(removed.id, -1); });
  }
  void removeOne() override {
    ChatReportBasePage::removeOne();
    // The total is counted down here, without a new request, and stops at 0: 5 becomes 4, while 0
    // is first raised to 1 and ends as 0 again.
    _counts.playerCount = std::max(_counts.playerCount, 1) - 1;
    refresh();
  }
  void countFollower(std::int64_t followed, int change) {
    // Until the profile has arrived there is no number to change. Following somebody other than
    // the owner of this page does not concern it.
    if (!_profile || followed != _owner) return;
    // The sum is made in double, so adding 1 to the largest 32-bit number does not overflow before
    // fitted converts it back. Taking 1 from 0 stays at 0.
    _profile->beFollowedCount =
        fitted<std::int32_t>(std::max(0.0, double(_profile->beFollowedCount) + change));
    refresh();
  }

  NodeRef head() override { return column({.across = Align::Fill}, {_header, tabBar(_tabs)}); }
  // The tabs are created without texts because the counts come later. The header is rebuilt whole
  // and stays empty until there is a profile.
  void doRefresh() override {
    _tabs->getButtonAtIndex(EveryPostTab)->setText(getLang("codeWord_15", _counts.playerCount));
    _tabs->getButtonAtIndex(BestPostsTab)->setText(getLang("codeWord_16", _counts.bestCount));
    _header->removeChildren();
    if (_profile) _header->add(header(*_profile));
  }
  NodeRef header(const CircleReportPlayerInfoRsp& profile) const {
    const auto& info = profile.info;
    auto post = postName(profile.corpsPost);
    if (profile.isLeader != 0) post = getLang("team_post_leader", post);
    const auto corps =
        info.corpsName.empty() ? getLang("mail_1014") : info.corpsName + " (" + post + ")";
    const auto name = row({.gap = 6, .along = Align::Start},
                          {personName({.name = info.name, .vip = isJapan() ? 0 : info.vipLevel}),
                           profile.isLeader != 0 ? brassIcon("flying-flag", 20) : nullptr});
    // An empty text gives no label at all, so a missing signature or personal line leaves no blank
    // row.
    const auto line = [](const std::string& text) {
      return text.empty() ? nullptr : make<Label>(text, look::quietText(17));
    };
    // The line has up to two parts: info.old if it is above 0, and the sex if it is 1 or 2. The
    // three spaces go between them only when both are there.
    std::string person = info.old > 0 ? getLang("common_10060", info.old) : "";
    if (info.sex == 1 || info.sex == 2)
      person += (person.empty() ? "" : "   ") +
                getLang("common_10057", getLang(info.sex == 1 ? "common_10058" : "common_10059"));
    return look::panel(
        {.gap = 8, .padding = 12, .across = Align::Fill},
        {row({.gap = 12},
             {playerHead(info.looks, 88),
              grow(column({.gap = 3, .across = Align::Start},
                          {name,
                           line(getLang("chat_report_1055", corps, info.level,
                                        formatNumber(double(info.power)))),
                           line(getLang("circle_offices", officesOf(info.id))), line(person)})),
              followButton(profile.beFollowedCount)}),
         line(nl2Str(info.content))});
  }
  // The colour and the action both follow the state of the friendship at the time the button is
  // built. An answer that follows or unfollows the owner refreshes the header and so builds a
  // button with the opposite action. On the player's own page the button only shows the number.
  NodeRef followButton(std::int32_t followers) const {
    const bool isSelf = _owner == the<RoleManager>().getRoleId(),
               isFollowed = the<FriendsManager>().isMyFriends(_owner);
    const auto toggle = [id = _owner, isFollowed] {
      isFollowed ? the<FriendsManager>().reqFriendsDeleteReq(id)
                 : the<FriendsManager>().reqFriendsAddReq(id);
    };
    auto button = look::button(
        formatNumber(followers), toggle,
        {.kind = isSelf || isFollowed ? look::ButtonKind::Yellow : look::ButtonKind::Blue,
         .height = 46,
         .width = 112,
         .icon = "hearts"});
    button->setEnabled(!isSelf);
    button->setName("follow");
    return column({.gap = 2},
                  {button, make<Label>(getLang("circle_followers"), look::quietText(15))});
  }

  const std::int32_t _type;
  const std::int64_t _owner;
  CircleReportCountRsp _counts;
  std::optional<CircleReportPlayerInfoRsp> _profile;
  const BoxRef _header = column({.padding = {16, 8, 16, 0}, .across = Align::Fill}, {});
  // The tab index goes out as the last value of the request, and each change of tab starts again
  // at page 1.
  const Ref<look::Tabs> _tabs =
      look::tabs({"", ""}, [this](int tab) { ask({_type, _owner, 1, tab}); }, {.height = 46});
};

class ChatReportOtherModule final : public BaseWindow {
  NodeRef initUI() override {
    setTitle(getLang("chat_report_1065"));
    return grow(_room);
  }
  void doLoad() override {
    BaseWindow::doLoad();
    _page = playerPostsPage(loadData<ChatReportOtherMod>().roleId);
    _page->setContainer(_room);
    _page->load();
  }
  // The page is unloaded before the window that contains it. The check covers a window that ends
  // without having created its page.
  void doUnLoad(Reopen reopen) override {
    if (_page) _page->unload();
    retire(std::move(_page));
    BaseWindow::doUnLoad(reopen);
  }

  const BoxRef _room = stack({});
  std::unique_ptr<BasePage> _page;
};
// Nothing refers to this object by name, yet it is not idle: its type pairs the window with the
// ChatReportOtherMod data that opens it.
const ModuleRow<ChatReportOtherModule, ChatReportOtherMod> otherPlayer;

}  // namespace

std::unique_ptr<ChatReportBasePage> playerPostsPage(std::int64_t roleId) {
  return std::make_unique<ReportMyListPanel>(roleId);
}

}  // namespace kite
