/*
 * Shows the battle reports of a corps war as rows for fights and for final placings. reportTab
 * makes each list from a ReportList, which says whose reports to ask for, how to lay out the sides
 * and what the column heads are. Choosing a list clears the model's rows and asks for them again;
 * a marker row among them leads to further ones. warReportsTab puts three lists on one page above
 * a footer, while warBattlefieldTabs returns three as separate tabs.
 */
#include "kite/game/answers.h"
#include "kite/kit/colors.h"
#include "kite/manager/chat/share_manager.h"
#include "kite/manager/service/mail_manager.h"
#include "kite/module/corps_module/corps_parts.h"
#include "kite/module/corps_module/war/war_lists_page.h"
#include "kite/module/corps_module/war/war_pages.h"
#include "kite/module/data_window.h"
#include "kite/module/share_chooser.h"

namespace kite {
namespace {

using namespace engine;

// Rows and heads share these widths, which keeps them aligned. Together the columns take 84 + 140
// + 30 + 140 + 88 + 98 = 580.
constexpr float rowHeight = 108, timeWidth = 84, sideWidth = 140, versusWidth = 30,
                resultWidth = 88, buttonsWidth = 98;

// The whole war names the corps. Otherwise the player's corps stands on the left.
enum class Layout : bool { OwnSide, WholeWar };

bool involvesOwnCorps(const CorpsWarBattlePair& pair) {
  return TeamManager::checkIsSameTeam(pair.atkCorpsId) ||
         TeamManager::checkIsSameTeam(pair.defCorpsId);
}

// Puts the time in front of the given parts, so callers pass their columns without it.
NodeRef recordRow(const CorpsWarBattlePair& pair, Nodes parts, bool isHighlighted) {
  using enum look::picture::RowKind;
  parts.insert(parts.begin(),
               stack({.width = timeWidth}, {make<Label>(timeFormat("%H:%M:%S", double(pair.time)),
                                                        look::quietText(16))}));
  return look::listRow({grow(row({}, std::move(parts)))}, isHighlighted ? New : Normal, rowHeight);
}

NodeRef placingRow(const CorpsWarBattlePair& pair) {
  const auto line = [](std::string text, Color color) {
    return make<Label>(text, look::bodyText(20, color));
  };
  // For a placing, `result` is the rank and the attacker's fields name the corps. Rank 1 gets a
  // second line; ranks past 3 have no medal, but the empty stack keeps its width.
  auto words =
      pair.result == 1
          ? column({.gap = 2}, {line(getLang("teamBattle_1090", pair.atkJTName), COLOR_5),
                                line(getLang("teamBattle_1091", 1), COLOR_1)})
          : column({line(getLang("teamBattle_1089", pair.atkJTName, pair.result), COLOR_1)});
  return recordRow(pair,
                   {grow(words), stack({.width = buttonsWidth},
                                       {pair.result <= 3 ? medal(pair.result) : nullptr})},
                   involvesOwnCorps(pair));
}

void shareFight(const CorpsWarBattlePair& pair) {
  constexpr int cooldownOfWarReports = 7;
  // The sides are shared as attacker and defender, even where the row that was pressed shows them
  // swapped.
  auto share = shareOf({pair.result == 1 ? GameDef::SHARE_TYPE_3 : GameDef::SHARE_TYPE_4,
                        {pair.battleId, getLang("cityBattle_1030"), pair.atkName, pair.atkJTName,
                         pair.defName, pair.defJTName}});
  share.cooldown = cooldownOfWarReports;
  showShareChooser(corpsPopups(), std::move(share));
}

NodeRef fightRow(const CorpsWarBattlePair& pair, Layout layout) {
  const auto side = [&](const std::string& name, const std::string& corps, std::int64_t corpsId) {
    const auto fitted = [](const std::string& text, TextStyle style) {
      return make<Label>(text, look::fitted(text, style, sideWidth - 4));
    };
    // Green is the player's own corps, red its opponent.
    const Color color = TeamManager::checkIsSameTeam(corpsId) ? COLOR_2
                        : involvesOwnCorps(pair)              ? COLOR_6
                                                              : COLOR_1;
    return column({.gap = 2, .width = sideWidth},
                  {layout == Layout::WholeWar ? fitted(corps, look::quietText(15)) : nullptr,
                   fitted(name, look::bodyText(19, color))});
  };
  auto left = side(pair.atkName, pair.atkJTName, pair.atkCorpsId),
       right = side(pair.defName, pair.defJTName, pair.defCorpsId);
  // The player's corps belongs on the left, and it is there already when it attacked. So the sides
  // are swapped just when it defended.
  const bool isSwapped = layout == Layout::OwnSide && TeamManager::checkIsSameTeam(pair.defCorpsId);
  if (isSwapped) std::swap(left, right);
  // Result 1 means that the attacker won, and a swap turns the meaning round. If the player's
  // corps defended and the result is 1, true != true gives false: the left side lost. With another
  // result the left side won.
  const bool leftWon = (pair.result == 1) != isSwapped;
  auto result = make<Label>(getLang(leftWon ? "teamBattle_win1" : "teamBattle_win2"),
                            look::bodyText(19, leftWon ? COLOR_5 : COLOR_7));
  const auto button = [](const char* key, look::ButtonKind kind, std::function<void()> pressed) {
    return look::button(
        getLang(key), std::move(pressed),
        {.kind = kind, .height = look::measure::touch, .width = buttonsWidth - 4, .textSize = 16});
  };
  // The handlers copy the id or the whole pair, since the reference does not outlast the making of
  // the row.
  auto buttons =
      column({.gap = 8, .width = buttonsWidth},
             {button("teamBattle_1049", look::ButtonKind::Blue,
                     [id = pair.battleId] { the<MailManager>().reports.reqFightReportReq(id); }),
              button("teamBattle_1048", look::ButtonKind::Blue, [pair] { shareFight(pair); })});
  // Own fights stand out just among those of the whole war; placingRow marks the own corps in
  // either layout.
  return recordRow(pair,
                   {left,
                    stack({.width = versusWidth},
                          {make<Label>(getLang("teamBattle_versus"), look::titleText(18))}),
                    right, stack({.width = resultWidth}, {result}), buttons},
                   layout == Layout::WholeWar && involvesOwnCorps(pair));
}

// The defaults suit a list with the player's corps on the left and general column heads.
// warBattlefieldTabs relies on them even for the reports of all, so its fights show no corps
// names.
struct ReportList {
  const char* label;
  CorpsWarReportType type;
  Layout layout = Layout::OwnSide;
  const char *left = "teamBattle_1023", *right = "teamBattle_1024";  // column heads
};

Tab reportTab(CorpsWarKind war, ReportList list) {
  const auto rowOf = [=](const CorpsWarBattlePair& pair) {
    // Step -1 marks the row that asks for more and is no battle, so it is tested before the type
    // is read.
    if (pair.step == -1) return moreRow([=] { corpsWar(war).reqReports(list.type); }, rowHeight);
    return pair.type == CorpsWarBattlePair::Placing ? placingRow(pair)
                                                    : fightRow(pair, list.layout);
  };
  const auto head = [list] {
    return warTableHead({{"teamBattle_1022", timeWidth},
                         {list.left, sideWidth},
                         {"", versusWidth},
                         {list.right, sideWidth},
                         {"teamBattle_1025", resultWidth},
                         {"teamBattle_report", buttonsWidth}});
  };
  return {.label = list.label,
          .page = listPage([=] { return corpsWar(war).getReportInfo(list.type).rows(); }, rowOf,
                           "teamBattle_1084", {.gap = 4, .padding = {14, 4}}, head),
          .chosen = [=] {
            // reqReports also fetches further rows, so the old ones are cleared first and the list
            // starts anew.
            corpsWar(war).cleanReportListInfo(list.type);
            corpsWar(war).reqReports(list.type);
            the<Answers>().forgetAskedNow();
          }};
}

NodeRef reportsFooter() {
  return row({.gap = 12, .padding = {18, 8}},
             {grow(richText(getLang("teamBattle_report_hint"))),
              helpButton("TeamBattleReportPanel:InfoClick", "jthztips")});
}

}  // namespace

Tab warReportsTab(CorpsWarKind war) {
  const std::vector<Tab> lists{reportTab(war, {"teamBattle_1065", ReportsOfAll, Layout::WholeWar}),
                               reportTab(war, {"teamBattle_1066", ReportsOfCorps, Layout::OwnSide,
                                               "teamBattle_1098", "teamBattle_1099"}),
                               reportTab(war, {"teamBattle_1067", ReportsOfMine, Layout::OwnSide,
                                               "teamBattle_1100", "teamBattle_1101"})};
  // The factory keeps the lists and copies them into each page it makes, so it can be called
  // again. This outer tab has no `chosen`, because the inner tabs send their own requests.
  return {"chat_report_1048",
          [=] { return std::make_unique<WarListsPage>(war, lists, reportsFooter); }};
}

std::vector<Tab> warBattlefieldTabs(CorpsWarKind war) {
  return {reportTab(war, {"teamBattle_1065", ReportsOfAll}),
          reportTab(war, {"teamBattle_1066", ReportsOfCorps}),
          reportTab(war, {"teamBattle_1067", ReportsOfMine})};
}

}  // namespace kite
