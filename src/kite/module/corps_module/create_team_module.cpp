/*
 * Builds the window for finding or founding a corps: a recommended list, the full list with a
 * search, and a form. Choosing a list tab sends a request, the lists are read from team().joining,
 * and the messages in refreshOn redraw the window. For members the first and last tab have an
 * empty label. The form collects its values and sends them only after the payment steps.
 */
#include "kite/event/role/role.h"
#include "kite/game/answers.h"
#include "kite/kit/text/lexicon.h"
#include "kite/manager/role/role_manager.h"
#include "kite/module/corps_module/corps_parts.h"
#include "kite/module/data_window.h"
#include "kite/module/member_windows.h"
#include "kite/module/page_banner.h"
#include "kite/module/step_window.h"
#include "look/widgets/check_box.h"

namespace kite {
namespace {

using namespace engine;

bool isMember() { return the<RoleManager>().isInGroup(); }

NodeRef corpsRow(const CorpsSummary& corps) {
  // An entry with a step is not a corps but the place of the row that asks for more, so its other
  // fields are not read.
  if (corps.step != 0) return moreRow([] { team().joining.reqCorpsListReq(); }, look::measure::row);
  // The limit depends on the corps's level. A full corps is still listed, but canApply is false
  // for it, as it is for every corps once the player is a member.
  return corpsMemberWindows().groupRow(
      {.id = corps.corpsId,
       .name = corps.corpsName,
       .text = getLang("team_summary", corps.corpsLv, corps.memberNum, memberLimit(corps.corpsLv),
                       formatNumber(double(corps.power))),
       .picture = emblemPicture(corps.emblem, corps.border, 80),
       .applied = corps.isSend,
       .joinsAtOnce = corps.joinType == JoinFreely,
       .canApply = !isMember() && corps.memberNum < memberLimit(corps.corpsLv)});
}

NodeRef invitingBanner() {
  return pageBanner("ocean sea allied-star",
                    {getLang("team_find_banner"), getLang("team_find_text")});
}

NodeRef searchBar() {
  // The values follow the field order of TextQuestion: title, hint, button, limit, send, answer.
  // The dialog stays open until a CorpsSearchRsp asked for here arrives.
  const auto search = [] {
    askForText({"team_search", "team_name_hint", "team_search", longestCorpsName,
                [](auto& name) { team().joining.reqCorpsSearchReq(name); },
                answeredBy<CorpsSearchRsp>()});
  };
  return row({.padding = {14, 14, 14, 0}},
             {wideButton("team_search", search, look::ButtonKind::Blue)});
}

// The form for a new corps.
class FoundPage final : public BasePage {
  NodeRef initUI() override {
    std::vector<std::string> regions;
    for (const auto* region : CorpsJoining::getGuoJiaCfg())
      regions.push_back(getLang(region->name));
    // The callback is empty because the choice is read only when the player founds the corps. Tabs
    // count from 1, so the next line selects the first region.
    _regions = look::tabs(regions, [](int) {}, {.height = 46, .columns = 3});
    _regions->setSelectedIndex(1);
    return grow(make<Scroll>(section({_name, _notice, look::sectionHead(getLang("team_region")),
                                      _regions, row({.along = Align::Start}, {_approval}),
                                      look::sectionHead(getLang("team_found_cost")), _prices},
                                     12)));
  }

  // Only the price panels are rebuilt, so typed texts, region and check box survive a refresh.
  // Without the clearing, each refresh would add two more panels.
  void doRefresh() override {
    _prices->removeChildren();
    for (const auto type : {FoundWithResources, FoundWithGold}) {
      // The button captures this price, so the player is charged what the panel shows.
      const auto price = needsOf(foundingPrice(type));
      const bool isGold = type == FoundWithGold;
      auto button = wideButton(
          isGold ? "team_found_gold" : "team_found", [=, this] { found(type, price); },
          isGold ? look::ButtonKind::Blue : look::ButtonKind::Yellow);
      _prices->add(look::panel({.gap = 10, .padding = 14, .across = Align::Fill},
                               {costStrip(price), row({button})}));
    }
  }

  void found(CorpsCostType type, const Needs& price) {
    if (cleanText(*_name).empty()) return showTip("team_name_hint");
    // This judges the raw value, before cleanText has changed anything in it.
    if (!Lexicon::isLegal(_name->value()).ok) return showTip("error_22408");
    const auto regions = CorpsJoining::getGuoJiaCfg();
    // The third tab has index 3 and becomes 2, the third region. An index of 0 would wrap to a
    // huge number, which the bounds test below turns into region id 0.
    const auto region = std::size_t(_regions->getSelectedIndex()) - 1;
    // The request is filled before the payment questions, so later edits to the form don't change
    // what is sent.
    const CorpsCreateReq corps{_approval->on() ? JoinByApproval : JoinFreely, type,
                               cleanText(*_name), cleanText(*_notice),
                               region < regions.size() ? regions[region]->id : 0};
    // The request goes out from the innermost callback, after both payment steps. For gold the
    // amount is the first entry of the price, which must therefore exist; for resources spendGold
    // gets 0.
    payFor(price, [=] {
      spendGold("team_found_ask", type == FoundWithGold ? price.front().count : 0,
                [=] { team().joining.reqCorpsCreateReq(corps); });
    });
  }

  const Ref<look::EditField> _name = textField("team_name_hint", "", longestCorpsName);
  const Ref<look::EditField> _notice = textField("team_notice_hint", "", longestCorpsNotice);
  const Ref<look::CheckBox> _approval = look::checkBox(getLang("member_needs_approval"), true);
  Ref<look::Tabs> _regions;
  const BoxRef _prices = column({.gap = 10, .across = Align::Fill}, {});
};

const ListStyle listStyle{.gap = 8, .padding = 14};

const auto window = dataWindow<CreateTeamMod>(
    {.title = "team_find",
     .tabs = {{.page = listPage([] { return team().joining.getTuiJianTeamList(); }, corpsRow,
                                "team_none_found", listStyle, invitingBanner),
               .chosen = [] { team().joining.reqCorpsListReq(RecommendedCorps); },
               .labelNow = [] { return isMember() ? "" : "team_recommended"; }},
              {.label = "team_all_corps",
               .page = listPage([] { return team().joining.getTeamListArray(); }, corpsRow,
                                "team_none_found", listStyle, searchBar),
               .chosen =
                   [] {
                     // The "more" row sends the same request without arguments, so the list is
                     // emptied first to make this a fresh start.
                     team().joining.cleanTeamListInfo();
                     team().joining.reqCorpsListReq();
                     the<Answers>().forgetAskedNow();
                   }},
              {.page = [] { return std::make_unique<FoundPage>(); },
               .labelNow = [] { return isMember() ? "" : "team_found_tab"; }}},
     .refreshOn = messages<CorpsListRsp, CorpsApplyJoinRsp, EventName::TEAM_CHANGE>()});

// Tab 2 is the full list, the one tab whose label members see too.
const CorpsEntry<CreateTeamMod> entry{
    {.name = "team_all_corps", .picture = "frost peaks spyglass", .order = 130, .tab = 2}};

}  // namespace
}  // namespace kite
