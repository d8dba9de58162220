/*
 * Builds the corps' news and help window, with one tab of help requests and three of news.
 * Choosing a tab sends a request, the listed responses refresh the window, and the row functions
 * then read the lists kept by team().help and team().news. Before asking, each news tab calls
 * cleanInfomation on the news store they share. A news item can also stand for a paging row,
 * marked by a step other than 0.
 */
#include "kite/manager/role/role_manager.h"
#include "kite/module/corps_module/corps_parts.h"
#include "kite/module/data_window.h"
#include "kite/rule/common.h"

namespace kite {
namespace {

using namespace engine;

constexpr float newsHeight = 72;
const ListStyle listStyle{.gap = 8, .padding = 14};

NodeRef helpRow(const CorpsHelpInfo& request) {
  const bool isOwn = request.playerId == the<RoleManager>().getRoleId();
  const auto text =
      getLang("team_help_line", CorpsHelp::subjectOf(request), request.count, request.most);
  // The request is captured by copy, because the press comes long after the reference given to
  // helpRow has gone.
  const auto help = [request] { team().help.reqCorpsHelpOther(request); };
  return personRow(
      {.id = request.playerId, .name = request.name, .looks = request.looks, .text = text},
      {isOwn ? nullptr : rowButton("team_help", help, look::ButtonKind::Green)});
}

NodeRef helpHeader() {
  auto all = rowButton("team_help_all", [] { team().help.reqCorpsHelpAll(); });
  // The button is grey at 0 open requests, the same count that feeds the badges.
  all->setGray(team().help.getOpenRequests() == 0);
  return row({.gap = 12, .padding = {18, 14, 26, 0}},
             {grow(richText(getLang("team_help_text", commonCfg("corpsPaidHelps")))), all});
}

NodeRef newsRow(const char* icon, const std::string& text, std::int64_t time,
                Color color = COLOR_1) {
  return look::listRow({brassIcon(icon, 34), grow(make<Label>(text, look::quietText(18, color))),
                        make<Label>(formatTimeToStr(double(time)), look::quietText(15))},
                       look::picture::RowKind::Normal, newsHeight);
}

NodeRef militaryRow(const MilitaryNews& news) {
  // A step of -1 asks for the Forward turn under the "rank_next" label; any other step but 0 asks
  // for Back under "rank_previous".
  if (news.step != 0) {
    const auto turn = news.step == -1 ? CorpsNews::Turn::Forward : CorpsNews::Turn::Back;
    return moreRow([turn] { team().news.reqCorpsInformationReq(turn); }, newsHeight,
                   news.step == -1 ? "rank_next" : "rank_previous");
  }
  // The colour tells whether the news is good for the reader. A win against the reader and a
  // failed fight not against them both give COLOR_6, a win not against them gives COLOR_2, and a
  // failed fight against them gives COLOR_1.
  return newsRow(
      "crossed-swords",
      getLang(news.won ? "team_news_won" : "team_news_fought", news.roleName, news.targetName),
      news.time,
      news.won == news.againstReader ? COLOR_6
      : news.won                     ? COLOR_2
                                     : COLOR_1);
}

Tab feedTab(const char* label, CorpsNewsType type) {
  const auto rows = [type] {
    return type == CivilFeed ? team().news.getMinQingList() : team().news.getHonorList();
  };
  // The same request serves the tab's first page and its paging rows, but only choosing the tab
  // clears the store first.
  const auto more = [type] { team().news.reqCorpsMinQingReq(type); };
  const auto line = [=](const CivilNews& news) {
    if (news.step != 0) return moreRow(more, newsHeight);
    return newsRow(type == CivilFeed ? "newspaper" : "laurels-trophy", news.value, news.time);
  };
  return {.label = label, .page = listPage(rows, line, "team_no_news"), .chosen = [=] {
            team().news.cleanInfomation();
            more();
          }};
}

int openRequests() { return team().help.getOpenRequests(); }

const auto window = dataWindow<TeamInformationMod>(
    {.title = "team_intel",
     .tabs = {{.label = "team_help",
               .page = listPage([] { return team().help.getHelpList(); }, helpRow, "team_no_help",
                                listStyle, helpHeader),
               .chosen = [] { team().help.reqCorpsHelpInfo(); },
               .badge = openRequests},
              {.label = "team_military",
               .page = listPage([] { return team().news.getJunQingList(); }, militaryRow,
                                "team_no_news"),
               .chosen =
                   [] {
                     team().news.cleanInfomation();
                     team().news.reqCorpsInformationReq();
                   }},
              feedTab("team_civil", CivilFeed),
              feedTab("team_honors", HonorFeed)},
     .refreshOn = messages<CorpsHelpInfoRsp, CorpsAddHelpNotify, EventName::BUILD_HELP_OTHER,
                           CorpsInformationRsp, CorpsMinQingRsp>()},
    {.number = 92});

const MembersOnly<TeamInformationMod> membersOnly;
const CorpsEntry<TeamInformationMod> helpEntry{
    {"team_help", "ocean comb shaking-hands", 60, openRequests}};
// The badge returns 0 on purpose of the fallback in TeamModule's waitingIn: a tile without a badge
// function gets the Badges count for its module name. The tab value 3 reaches the window as its
// opening index.
const CorpsEntry<TeamInformationMod> newsEntry{{.name = "team_intel",
                                                .picture = "jade radar radar-dish",
                                                .order = 110,
                                                .badge = [] { return 0; },
                                                .tab = 3}};

}  // namespace
}  // namespace kite
