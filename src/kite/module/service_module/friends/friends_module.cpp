/*
 * Shows the player's social lists in one window: those followed, the good wishes received, a
 * search by name and the blacklist. Three tabs are lists that read the friends manager afresh
 * whenever they are built, each with a header that counts its entries and offers one button for
 * them all. The search keeps its own result, since that belongs to no list. Buttons only send
 * requests; the answers named in the window's refresh list then bring the changed state onto the
 * screen.
 */
#include "kite/event/service/friends.h"
#include "kite/game/answers.h"
#include "kite/kit/parts/inputs.h"
#include "kite/kit/parts/people.h"
#include "kite/kit/screen/alert_manager.h"
#include "kite/kit/screen/main_icon.h"
#include "kite/kit/screen/tips_word_manager.h"
#include "kite/manager/role/role_manager.h"
#include "kite/manager/service/friends_manager.h"
#include "kite/module/data_window.h"
#include "kite/module/page_banner.h"

namespace kite {
namespace {

using namespace engine;
using For = FriendsManager::For;
using look::ButtonKind;

FriendsManager& friends() { return the<FriendsManager>(); }

// Gray when there is nothing left for it to do.
NodeRef actionButton(const char* key, std::function<void()> pressed, bool isDone = false,
                     ButtonKind kind = ButtonKind::Green, float width = 124) {
  // Being gray is set apart from the action, which stays attached; the callers work out isDone
  // anew whenever they build the button.
  auto button = look::button(getLang(key), std::move(pressed), {.kind = kind, .width = width});
  button->setGray(isDone);
  return button;
}

// A banner that says what the list is for, and below it how many there are.
Header headOf(const char* banner, const char* title, const char* help,
              std::function<std::string()> count, std::function<NodeRef()> button) {
  // The count and the button come as functions because they change: they are called each time the
  // header is built. The three texts are kept as bare pointers, so pass literals or other strings
  // that live as long as the window.
  return [=] {
    return column({.across = Align::Fill},
                  {pageBanner(banner, {getLang(title), getLang(help)}),
                   row({.gap = 12, .padding = {18, 12, 14, 0}, .width = 640},
                       {grow(make<Label>(count(), look::bodyText())), button()})});
  };
}

NodeRef friendRow(const FriendEntry& entry) {
  // Any status but 0 counts as wished, which changes the label and turns the button gray together.
  const bool isWished = entry.wishStatus != 0;
  constexpr std::int32_t inSameCorps = 1;
  auto text = getLang("friend_power", entry.power);
  // Remarks are joined to the power with a dot between them. A friend with focus 1 and corpsState
  // 1 gets the power, the mutual remark and the corps remark, in that order; one with neither gets
  // the power alone.
  if (entry.focus == 1) text += " · " + getLang("friend_mutual");
  if (entry.corpsState == inSameCorps) text += " · " + getLang("friend_sameCorps");
  return personRow({entry.id, entry.name, entry.looks, entry.level, entry.vipLevel, text},
                   {actionButton(
                       isWished ? "friend_wished" : "friend_wish",
                       [id = entry.id] { friends().reqFriendsWishReq(For::One, id); }, isWished)});
}

NodeRef wishRow(const WishEntry& wish) {
  // A collected wish stays in the list with a gray button, so the row itself shows what has been
  // done.
  const bool isCollected = wish.wishStatus != 0;
  return personRow(
      {wish.id, wish.name, {wish.head}, wish.level, 0, getLang("friend_sentWish")},
      {actionButton(
          isCollected ? "friend_collected" : "friend_collect",
          [id = wish.id] { friends().reqFriendsGetWishReq(For::One, id); }, isCollected)});
}

NodeRef blockedRow(const BlacklistEntry& entry) {
  // The id is copied, because the press comes long after the entry that was passed in may have
  // been replaced by a newer list. The other rows do the same.
  const auto unblock = [id = entry.id] {
    friends().reqDelBlackInfo(FriendsDelBlackListReq::listed, {id});
  };
  return personRow({entry.id,
                    entry.name,
                    {entry.head},
                    entry.level,
                    0,
                    getLang("friend_blockedSince", formatDateTime(double(entry.time)))},
                   {actionButton("friend_unblock", unblock, false, ButtonKind::Blue)});
}

// Finds a player by the exact name.
class FriendSearchPage final : public BasePage {
  NodeRef initUI() override {
    // Shared by Enter in the field and the button, so both turn away an empty name with a tip
    // instead of sending it.
    const auto search = [this] {
      if (_name.empty()) return showTip("guide_10");
      friends().reqFriendsSearch(_name);
    };
    auto field = editField(_name, {nl2Str, atMost(12)},
                           {.hint = getLang("friend_searchHint"), .height = 48, .enter = search});
    return grow(section({row({.gap = 12}, {grow(field), look::button(getLang("friend_search"),
                                                                     search, {.width = 140})}),
                         _result},
                        14));
  }
  void registerAll() override {
    // Stores the profile first and refreshes second, as doRefresh draws from _found. The answer
    // counts only if this page asked, so a search made elsewhere does not land here.
    on<FriendsSearchRsp>(ifAskedHere(set(_found, &FriendsSearchRsp::info), [this] { refresh(); }));
  }
  void doRefresh() override {
    _result->removeChildren();
    // Tells two empty cases apart: no answer so far gives the help text, while an answer with id 0
    // means that nobody has that name.
    if (!_found || _found->id == 0)
      return _result->add(note(getLang(_found ? "friend_notFound" : "friend_searchHelp")));
    const PlayerProfile& who = *_found;
    const bool follows = friends().isMyFriends(who.id);
    // Stays null for the player's own profile, so nobody is offered to follow themselves; the row
    // is then built without a working button.
    NodeRef button;
    if (who.id != the<RoleManager>().getRoleId())
      button = actionButton(
          follows ? "friend_following" : "friend_follow",
          [id = who.id] { friends().reqFriendsAddReq(id); }, follows);
    _result->add(personRow(
        {who.id, who.name, who.looks, who.level, who.vipLevel, getLang("friend_power", who.power)},
        {button}));
  }

  std::string _name;
  // Empty until the first answer comes; after that it holds the latest one, even one that found
  // nobody.
  std::optional<PlayerProfile> _found;
  const BoxRef _result = column({.across = Align::Fill}, {});
};

constexpr float allWidth = 170;
const ListStyle people{.gap = 8, .padding = 14};

// The header shows how many are followed against the limit, and how many follow the player.
// Choosing this tab also asks the server for the list, so it is brought up to date on the way in.
Tab followingTab() {
  const auto head = headOf(
      "ocean sea three-friends", "friend_title", "friend_followingHelp",
      [] {
        return getLang("friend_counts", friends().getFriendsNum(),
                       FriendsManager::getAddFriendsMaxNum(), friends().getFollowNum());
      },
      [] {
        // Gray once the manager counts nobody left to wish, which is worked out again with each
        // new header.
        return actionButton(
            "friend_wishAll", [] { friends().reqFriendsWishReq(For::All); },
            friends().getNotWishValue() == 0, ButtonKind::Yellow, allWidth);
      });
  return {.label = "friend_tabFollowing",
          .page = listPage([] { return friends().getFriendsInfo(); }, friendRow, "friend_none",
                           people, head),
          .chosen = [] { friends().reqGetFriendsInfo(); }};
}

// Collecting in one go depends on the wishes still to be had, not on the length of the list: with
// 5 wishes of which 5 are collected, the count says 5 and the button is gray.
Tab wishesTab() {
  const auto head = headOf(
      "jade fireworks shamrock", "friend_tabWishes", "friend_wishHelp",
      [] { return getLang("friend_wishCount", friends().getWishInfo().size()); },
      [] {
        return actionButton(
            "friend_collectAll", [] { friends().reqFriendsGetWishReq(For::All); },
            friends().getHasWishNum() == 0, ButtonKind::Green, allWidth);
      });
  return {"friend_tabWishes", listPage([] { return friends().getWishInfo(); }, wishRow,
                                       "friend_noWishes", people, head)};
}

Tab blacklistTab() {
  const auto head = headOf(
      "crimson comb halt", "friend_tabBlacklist", "friend_blacklistHelp",
      [] { return getLang("friend_blockedCount", friends().getBlacksInfo().size()); },
      [] {
        // Emptying the list cannot be taken back with one press, so it asks first; unblocking a
        // single player in a row does not.
        const auto unblockAll = [] {
          ask({.name = "FriendsModule:unblockAll",
               .text = getLang("friend_unblockAllAsk"),
               .yes = [] { friends().reqDelBlackInfo(FriendsDelBlackListReq::all); }});
        };
        return actionButton("friend_unblockAll", unblockAll, friends().getBlacksInfo().empty(),
                            ButtonKind::Blue, allWidth);
      });
  return {"friend_tabBlacklist", listPage([] { return friends().getBlacksInfo(); }, blockedRow,
                                          "friend_noneBlocked", people, head)};
}

// The tabs are made while this object is being constructed and read `people`, so `people` has to
// stay above it: objects in one source file are constructed from top to bottom. The messages
// listed here are the ones that redraw the open page, so an answer that changes a list belongs
// among them.
const auto window = dataWindow<FriendsMod>(
    {.title = "friend_title",
     .tabs = {followingTab(),
              wishesTab(),
              {"friend_tabSearch", [] { return std::make_unique<FriendSearchPage>(); }},
              blacklistTab()},
     .refreshOn = messages<FriendsInfoRsp, FriendsAddRsp, FriendsDeleteRsp, FriendsWishRsp,
                           FriendsGetWishRsp, FriendsWishNotify, FriendsZeroRefreshNotify,
                           FriendsAddBlackListRsp, FriendsDelBlackListRsp>()},
    {.number = 703});
const MainEntry<FriendsMod> entry{{.name = "friend_title", .icon = "three-friends", .order = 20}};

}  // namespace
}  // namespace kite
