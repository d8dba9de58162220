// One segment: its score rounds and its finals.
#include "kite/game/answers.h"
#include "kite/kit/parts/page_parts.h"
#include "kite/module/army_war_module/army_war_parts.h"
#include "kite/module/corps_module/corps_parts.h"
#include "kite/module/data_window.h"
#include "look/widgets/panel.h"

namespace kite {
namespace {

using namespace engine;

// Shows one segment of the war, with its score rounds on one tab and its finals on another, each
// holding tabs of its own. The segment's number lives in the army war manager: doLoad stores it
// there first, and the pages and requests read it through this function. Choosing a tab sends its
// requests, the answers land in the manager, and the window then redraws from there. The finals
// bracket combines a fixed table of cells, the planned matches and the pairs received for each
// day.
std::int32_t segment() { return armyWar().getSegment(); }

// Overview.

NodeRef overviewHead() {
  // The overview may not have arrived yet. The text is then empty, the team number 0 and the rank
  // "--"; a srvNum of 0 also shows as "--".
  const auto& info = armyWar().getOverviewInfo();
  const auto rank = info && info->srvNum > 0 ? std::to_string(info->srvNum) : "--";
  const auto about = info ? getLang("armyWar_50", segmentName(segment()), info->duiWu, info->name,
                                    formatNumber(double(info->duiWuPower)))
                          : "";
  return look::panel(
      {.gap = 8, .padding = 14, .across = Align::Fill},
      {note(about),
       figureLine({{"armyWar_52", rank}, {"armyWar_109", grouped(info ? info->teamNum : 0)}})});
}

RankView overviewRanks() {
  // squadRanking takes a whole rank answer, so the overview's list is wrapped in one. Without an
  // overview it gets an empty list, not a null pointer.
  ArmyWarRankInfoRsp ranks;
  if (const auto& info = armyWar().getOverviewInfo()) ranks.rankList = info->rankList;
  return squadRanking(&ranks, false);
}

// The finals, as a bracket. Places are those of the cells' centers.
struct CellPlace {
  Point centre;
  int next;  // the cell that the winner goes to; 0: none
};
// Cell numbers count from 1, so cell n is at index n - 1, and next holds a cell number, not an
// index. The winner of cell 1 goes on to 5, 9, 14 and 16, where 0 ends the path. Where two cells
// meet in the next column, the next one lies halfway: 664 and 856 lead to 760. Moving a cell means
// moving those after it.
constexpr std::array<CellPlace, 16> cells{{{{118, 150}, 5},
                                           {{118, 262}, 5},
                                           {{118, 384}, 6},
                                           {{118, 496}, 6},
                                           {{356, 206}, 9},
                                           {{356, 440}, 9},
                                           {{356, 664}, 10},
                                           {{356, 856}, 11},
                                           {{594, 323}, 14},
                                           {{594, 664}, 12},
                                           {{594, 856}, 12},
                                           {{832, 760}, 13},
                                           {{1070, 760}, 15},
                                           {{1070, 323}, 16},
                                           {{1308, 760}, 16},
                                           {{1308, 480}, 0}}};

VersusSide sideOf(std::int64_t id, const std::string& name, const std::string& server,
                  std::int32_t seed) {
  return {name, server, armyWar().isOwnSquad(id), seed};
}

// Joins a planned match with the pair received for it; the plan gives the place and the session,
// the pair gives the squads and the result.
BracketMatch matchOf(const FinalsMatch& planned, const ArmyWarMatchPair& pair) {
  BracketMatch match{.centre = cells[std::size_t(planned.cell - 1)].centre};
  match.sides.push_back(
      sideOf(pair.corps1Id, pair.corps1Name, pair.corps1SrvName, pair.corps1Rank));
  // Session 0 means that no match is played in this cell: it shows one squad and gets no outcome,
  // letter or link to a battle.
  if (planned.session == 0) return match;
  match.sides.push_back(
      sideOf(pair.corps2Id, pair.corps2Name, pair.corps2SrvName, pair.corps2Rank));
  match.outcome = pair.state == 0   ? Outcome::Open
                  : pair.state == 1 ? Outcome::First
                                    : Outcome::Second;
  constexpr int firstLetter = 10120;
  // The letter's text key is the base plus the cell number: cell 1 gives "common_10121" and cell 3
  // "common_10123". The champion's cell has no letter.
  if (planned.cell != championCell)
    match.letter = getLang("common_" + std::to_string(firstLetter + planned.cell));
  if (pair.istoday == 1) match.today = getLang(planned.session == 1 ? "armyWar_69" : "armyWar_70");
  // Without a battle id the match can't be tapped. The id is copied because the pair is gone by
  // the time of a tap.
  if (pair.btlId != 0) match.tapped = [id = pair.btlId] { open(ArmyWarBattleDetailsMod{id}); };
  return match;
}

Bracket bracketNow() {
  Bracket bracket{.size = {1440, 960},
                  .split = 572,
                  .tags = {{{88, 66}, getLang("topWar_38")},
                           {{88, 606}, getLang("armyWar_54"), true},
                           {{1308, 388}, getLang("conquest_26")}},
                  .cup = {1308, 160}};
  std::map<std::int32_t, int> shown;  // matches by day
  for (const auto& planned : finalsMatches()) {
    const auto* day = armyWar().getMatchInfo(planned.day);
    // Pairs carry no cell number here, so order alone links them: a day's first planned match
    // takes pair 0, its second pair 1. The count must go up even when the day's list is missing.
    // Reordering finalsMatches() would put squads into wrong cells.
    const auto at = std::size_t(shown[planned.day]++);
    // If the day hasn't arrived or has too few pairs, a default pair keeps the cell in the bracket
    // without names.
    const auto pair = day && at < day->size() ? (*day)[at] : ArmyWarMatchPair{};
    bracket.matches.push_back(matchOf(planned, pair));
    // Planned days count from 1, the bracket's from 0.
    if (pair.istoday == 1) bracket.today = planned.day - 1;
    // Ways join indexes, so both numbers go down by one: cell 1 with next 5 gives the way from 0
    // to 4.
    if (const auto next = cells[std::size_t(planned.cell - 1)].next; next != 0)
      bracket.ways.emplace_back(planned.cell - 1, next - 1);
  }
  // Labels days 1 to 4 from left to right, at the middle of their columns.
  for (int day = 1; const float x : {118.f, 356.f, 713.f, 1190.f})
    bracket.days.emplace_back(x, getLang("topWar_37", day++));
  const auto* last = armyWar().getMatchInfo(finalsDays);
  // The champion is the first squad of the last day's fifth pair, so the list needs at least five
  // entries before index 4 may be read.
  if (last && last->size() > 4)
    bracket.champion = {(*last)[4].corps1Name, (*last)[4].corps1SrvName};
  return bracket;
}

class FinalsMatchPanel final : public BasePage {
  NodeRef initUI() override {
    return grow(column({.across = Align::Fill},
                       {helpLine(getLang("armyWar_finals"), "qjzctips12"), grow(_view)}));
  }
  // Builds the bracket anew from the manager's data each time, so no state of an earlier segment
  // or day is left in the view.
  void doRefresh() override { _view->show(bracketNow()); }

  const Ref<BracketView> _view = make<BracketView>();
};

NodeRef scoreLine(const char* helpKey) {
  const auto now = armyWar().getActInfo();
  // The notice is read just in the score stage; at other stages the line has no round time.
  const auto round = now.stage == ArmyWarScore
                         ? "  " + getLang("activity_1909", now.notice->subTime1)
                         : std::string();
  return helpLine(getLang("armyWar_24") + round, helpKey);
}

class ArmyWarGroupModule final : public TabUIModule {
  // Starts at 1 to match getSelectedIndex, and must keep the order of getTabs, because registerAll
  // compares the two.
  enum Page { ScorePage = 1, FinalsPage };

  static std::unique_ptr<BasePage> scorePage() {
    // Tells the server whether the battle list is on show. Just the battles tab sends
    // BattlesShown; the tabs beside it send BattlesLeft, so switching away ends the watching.
    const auto watch = [](ArmyWarManager::Watching type) {
      armyWar().reqArmyWarModOpenReq(type, segment());
    };
    const auto battles = [] {
      return armyWar().getTeamBattleReport().value_or(std::vector<ArmyWarReportRow>());
    };
    std::vector<Tab> tabs{
        {.label = "armyWar_47",
         .page = rankPage(overviewRanks,
                          [] {
                            return column({.across = Align::Fill},
                                          {scoreLine("qjzctips9"),
                                           row({.padding = {14, 0}}, {grow(overviewHead())})});
                          }),
         .chosen = [=] { watch(ArmyWarManager::BattlesLeft); },
         .again = Again::Run},
        {.label = "simulateBattleField_1",
         .page = listPage(
             battles,
             [](const ArmyWarReportRow& line) { return battleRow(line, BattleView::Squads); },
             "armyWar_110", {.gap = 10, .padding = 14}, [] { return scoreLine("qjzctips10"); }),
         .chosen =
             [=] {
               armyWar().reqArmyWarBattleListReq(segment());
               watch(ArmyWarManager::BattlesShown);
             },
         .again = Again::Run},
        {.label = "conquest_39",
         .page = rankPage(
             [] { return squadRanking(armyWar().getRankInfo(RankingOfScore, segment()), true); },
             [] { return scoreLine("qjzctips11"); }),
         .chosen =
             [=] {
               watch(ArmyWarManager::BattlesLeft);
               armyWar().reqArmyWarRankInfoReq(RankingOfScore, segment());
             },
         .again = Again::Run}};
    return std::make_unique<TabHost>(std::move(tabs), look::TabsStyle{.height = 46});
  }

  static std::unique_ptr<BasePage> finalsPage() {
    std::vector<Tab> tabs{
        {.label = "conquest_8",
         .page = [] { return std::make_unique<FinalsMatchPanel>(); },
         .chosen = [] { armyWar().reqArmyWarMatchListReq(segment()); },
         .again = Again::Run},
        {.label = "rank_title",
         .page = rankPage(
             [] { return squadRanking(armyWar().getRankInfo(RankingOfFinals, segment()), false); },
             [] { return helpLine(getLang("armyWar_finals"), "qjzctips14"); }),
         .chosen = [] { armyWar().reqArmyWarRankInfoReq(RankingOfFinals, segment()); },
         .again = Again::Run}};
    return std::make_unique<TabHost>(std::move(tabs), look::TabsStyle{.height = 46});
  }

  std::vector<Tab> getTabs() override {
    // Going to the finals also leaves the battle list, and the score page's own tabs don't run
    // then, so this tab sends BattlesLeft itself.
    return {{"conquest_2", scorePage}, {.label = "conquest_13", .page = finalsPage, .chosen = [] {
                                          armyWar().reqArmyWarModOpenReq(
                                              ArmyWarManager::BattlesLeft, segment());
                                        }}};
  }
  int firstTab() const override { return loadData<ArmyWarGroupMod>().index; }

  void doLoad() override {
    // Must come before the title and the base class's loading, as both the title and the requests
    // of the tabs read the segment from the manager.
    armyWar().setSegment(loadData<ArmyWarGroupMod>().id);
    setTitle(segmentName(segment()));
    TabUIModule::doLoad();
    armyWar().reqArmyWarSegmentInfoReq(segment());
    the<Answers>().forgetAskedNow();  // only one league is kept
  }
  void doUnLoad(Reopen reopen) override {
    // Closing the window may happen with the battle list still on show, so the watching is ended
    // here too.
    armyWar().reqArmyWarModOpenReq(ArmyWarManager::BattlesLeft, segment());
    armyWar().reqArmyWarZuDuiInfoReq();  // the window below tells how the player's squad stands
    TabUIModule::doUnLoad(reopen);
  }
  void registerAll() override {
    refreshOn<ArmyWarSegmentInfoRsp, ArmyWarBattleListRsp, ArmyWarRankInfoRsp,
              ArmyWarMatchListRsp>();
    on<ArmyWarReportNotify>([this](auto& push) {
      // Pushes of other types don't redraw this window.
      if (push.type == 0) refresh();
    });
    // Another stage or round has begun.
    on<KfzStateNotify>([this](auto& notice) {
      if (notice.id != KfzEvent::ArmyWar) return;
      armyWar().reqArmyWarSegmentInfoReq(segment());
      // Asks for the data of the outer tab now open: the match list on the finals, the battle list
      // otherwise.
      tabs().getSelectedIndex() == FinalsPage ? armyWar().reqArmyWarMatchListReq(segment())
                                              : armyWar().reqArmyWarBattleListReq(segment());
      for (const auto ranking : {RankingOfScore, RankingOfFinals})
        if (armyWar().getRankInfo(ranking, segment()))
          armyWar().reqArmyWarRankInfoReq(ranking, segment());
    });
  }
};
const ModuleRow<ArmyWarGroupModule, ArmyWarGroupMod> window;

}  // namespace
}  // namespace kite
