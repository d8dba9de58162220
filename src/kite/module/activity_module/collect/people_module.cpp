/*
 * Lets the player pick a corps member or a friend and reports the choice as a REPLY_TO_ACT_CARDS
 * event. Both lists are requested on loading, and the answer to either redraws the window. The
 * selected tab decides which source is turned into Choosable entries, so that one sorting and one
 * kind of line serve both.
 */
#include "kite/event/activity/collect.h"
#include "kite/kit/parts/people.h"
#include "kite/kit/text/lang.h"
#include "kite/manager/corps/team_manager.h"
#include "kite/manager/role/role_manager.h"
#include "kite/manager/service/friends_manager.h"
#include "kite/module/dialog_module.h"
#include "look/widgets/tabs.h"

namespace kite {
namespace {

using namespace engine;

// The text in person already holds the power in written form; the plain number is kept beside it
// for sorting.
struct Choosable {
  PersonInfo person;
  std::int64_t power = 0;
};

// Id and level are passed separately because friends and members name them differently: id and
// level against roleId and lv.
template <class Entry>
Choosable choosable(std::int64_t id, std::int32_t level, const Entry& entry) {
  return {{.id = id,
           .name = entry.name,
           .looks = entry.looks,
           .level = level,
           .text = getLang("team_power_line", formatNumber(double(entry.power)))},
          entry.power};
}

// Corps members and friends, the strongest first.
class ActCardsManListModule final : public DialogModule {
  NodeRef initUI() override {
    setTitle(getLang("bag_1005"));
    _list->setPlaceholder(make<Label>(getLang("gift_no_people"), look::quietText()));
    return column({.across = Align::Fill, .height = 640}, {_tabs, grow(_list)});
  }

  void registerAll() override { refreshOn<CorpsMemberListRsp, FriendsInfoRsp>(); }

  void doLoad() override {
    // Only a player in a corps has members to ask for; friends are requested in any case.
    if (the<RoleManager>().isInGroup()) request(CorpsMemberListReq{});
    the<FriendsManager>().reqGetFriendsInfo();
    DialogModule::doLoad();
    // The opener's index is used as the tab's index without conversion, so the constants of
    // ActCardsManListMod have to follow the order in which _tabs is built.
    _tabs->setSelectedIndex(loadData<ActCardsManListMod>().index);
  }

  void doRefresh() override {
    std::vector<Choosable> people;
    if (_tabs->getSelectedIndex() == ActCardsManListMod::friends) {
      for (const auto& friendly : the<FriendsManager>().getFriendsInfo())
        people.push_back(choosable(friendly.id, friendly.level, friendly));
    } else {
      for (const auto& member : the<TeamManager>().members.getMemberListNotMe())
        people.push_back(choosable(member.roleId, member.lv, member));
    }
    // Equal powers keep the order of their source, so lines do not swap places on a refresh.
    std::ranges::stable_sort(people, std::greater(), &Choosable::power);
    _list->show(std::move(people));
  }

  NodeRef personLine(const Choosable& entry) {
    // The person is copied into the handler, since a refresh may replace the entries while the
    // line is still in use.
    const auto choose = [this, person = entry.person] {
      dispatchEvent(EventName::REPLY_TO_ACT_CARDS{person.id, person.name, person.looks});
      close();
    };
    auto button = look::button(getLang("gift_choose"), choose, {.width = 130});
    button->setName("choose" + std::to_string(entry.person.id));
    return personRow(entry.person, {button});
  }

  const Ref<look::Tabs> _tabs =
      look::tabs({getLang("team_1250"), getLang("friend_1002")}, [this](int) { refresh(); });
  const Ref<List<Choosable>> _list =
      make<List<Choosable>>(ListStyle{.gap = 8, .padding = 14},
                            [this](const Choosable& entry) { return personLine(entry); });
};

const ModuleRow<ActCardsManListModule, ActCardsManListMod> row{{.onLayer = ALERT_LAYER}};

}  // namespace
}  // namespace kite
