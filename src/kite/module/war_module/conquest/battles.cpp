// The matches of the conquest tournament as brackets, and the reports of all its battles.
#include "kite/event/war/event_state.h"
#include "kite/kit/parts/page_parts.h"
#include "kite/kit/text/time_text.h"
#include "kite/manager/role/role_manager.h"
#include "kite/manager/service/mail_manager.h"
#include "kite/module/data_window.h"
#include "kite/module/sheet_window.h"
#include "kite/module/war_module/conquest/conquest_parts.h"
#include "look/festive/banner.h"

namespace kite {
namespace {

using namespace engine;

// The columns of a group stand at 118, 356, 594 and 832, and the cup one step further at 1070,
// within the bracket's width of 1190.
constexpr float columnStep = 238, firstColumn = 118;
constexpr float aboveIt = 202;  // the title and two rows of tabs

// The report types of the groups follow one another, so group 1 has GroupBattles itself and group
// 3 GroupBattles + 2. The finals have a type of their own outside this row.
std::int32_t reportsOf(std::int32_t group) {
  return group == conquestFinalGroup ? std::int32_t(FinalBattles) : GroupBattles + group - 1;
}

void openMatch(const ConquestMatch& match) {
  // A decided match opens its battle, whatever its sides. An open one leads to the bet only when
  // both players are known; with an empty side the tap does nothing.
  if (match.result != 0)
    open(ConquestBattleMod{match.groupId});
  else if (match.atkId != 0 && match.defId != 0)
    open(ConquestBetMod{match.groupId});
}

// The round that is to be fought next, as a column from 0; -1: none of this group.
int roundNow(std::int32_t group) {
  const auto& now = ConquestManager::getActState();
  // The sub-states of the finals count from 1 and the columns from 0: sub-state 1 marks the
  // semifinals, 2 the final. Sub-state 0 gives -1 and marks nothing.
  if (group == conquestFinalGroup) return now.state == ConquestFinals ? int(now.subState) - 1 : -1;
  // Relies on the states from ConquestLast16 to ConquestGroupFinals being consecutive and in the
  // order of the rounds, as the difference is used directly as the column.
  return now.state >= ConquestLast16 && now.state <= ConquestGroupFinals
             ? now.state - ConquestLast16
             : -1;
}

// Fills one cell from the manager's table. If the table or the match isn't there yet, the cell
// comes back with two empty sides and no tap, so the bracket keeps its full shape and the indexes
// of its ways stay valid.
BracketMatch cellOf(std::int32_t groupId, Point centre) {
  const ConquestMatchId id(groupId);
  BracketMatch cell{.centre = centre, .sides = {{}, {}}};
  const auto* matches = conquest().getBattleInfoByGroup(id.group);
  if (!matches) return cell;
  const auto match = std::ranges::find(*matches, groupId, &ConquestMatch::groupId);
  if (match == matches->end()) return cell;
  const auto sides = sidesOf(*match);
  cell.sides = {sides.begin(), sides.end()};
  cell.outcome = outcomeOfMatch(match->result);
  // Copies the match into the handler, since the iterator points into the manager's list and may
  // not outlive the next answer. A tap therefore acts on the match as it was when the cell was
  // drawn.
  cell.tapped = [match = *match] { openMatch(match); };
  // The time comes from the state of the tournament and not from the match, so all undecided cells
  // carry the same one.
  if (match->result == 0)
    cell.today =
        timeFormat(getLang("conquest_104"), double(ConquestManager::getActState().subTime1));
  return cell;
}

// The number isn't always a group: finalsBracket also asks with conquestFinalGroup + 1 and + 2 for
// the second and third place. Without a winner the side is empty.
VersusSide winnerOf(std::int32_t group) {
  const auto* winner = conquest().getWinnerOfGroup(group);
  if (!winner) return {};
  return {winner->name, winner->srvName, winner->id == the<RoleManager>().getRoleId()};
}

// Builds the rounds from left to right into one flat list of matches. The ways between them are
// pairs of indexes into that list, so the order in which matches are added must not change without
// the ways.
Bracket groupBracket(std::int32_t group) {
  constexpr float top = 112, below = 92;
  constexpr int places = 8;
  // Spreads the eight matches of the first round evenly between the margins. At a height of 960
  // the step is (960 - 112 - 92) / 7 = 108, which gives rows at 112, 220 and so on down to 868.
  const float height = bracketHeight(960, aboveIt),
              step = (height - top - below) / float(places - 1);
  Bracket bracket{.size = {1190, height}, .split = height, .today = roundNow(group)};
  std::vector<float> rows;
  for (int place = 0; place < places; ++place) rows.push_back(top + step * float(place));
  int before = 0;  // the first match of the round before
  for (std::int32_t round = 1; round <= groupRounds; ++round) {
    const float x = firstColumn + columnStep * float(round - 1);
    bracket.days.emplace_back(
        x, ConquestManager::getBattleName(ConquestMatchId(group, round, 1).groupId(),
                                          ConquestManager::NameOfGroup::No));
    // Must be read before this round's matches are added. The rounds begin at the indexes 0, 8, 12
    // and 14.
    const int first = int(bracket.matches.size());
    for (std::size_t place = 0; place < rows.size(); ++place) {
      bracket.matches.push_back(cellOf(
          ConquestMatchId(group, round, std::int32_t(place) + 1).groupId(), {x, rows[place]}));
      if (round == 1) continue;
      // Each match is fed by two neighbours of the round before. Place 1 of round 2 has from = 0 +
      // 1 * 2 = 2, so the matches 2 and 3 lead to match 8 + 1 = 9.
      const int from = before + int(place) * 2;
      bracket.ways.emplace_back(from, first + int(place));
      bracket.ways.emplace_back(from + 1, first + int(place));
    }
    before = first;
    std::vector<float> next;
    // A match of the next round stands midway between its two feeders: 112 and 220 give 166. The
    // rows shrink from 8 to 4, 2 and 1. The condition adds to place rather than subtracting from
    // the unsigned size, which would wrap around for an empty list.
    for (std::size_t place = 0; place + 1 < rows.size(); place += 2)
      next.push_back((rows[place] + rows[place + 1]) / 2);
    rows = std::move(next);
  }
  // The last match added is the single one of the final column, so the cup stands level with it.
  bracket.cup = {firstColumn + columnStep * 4, bracket.matches.back().centre.y};
  bracket.champion = winnerOf(group);
  return bracket;
}

// Both semifinals, the final, and the match for the third place below them.
Bracket finalsBracket() {
  constexpr float first = 98, second = 320, third = 542;
  const float height = bracketHeight(940, aboveIt);
  // The positions are drawn for a height of 940 and only y is scaled. At a height of 1034, for
  // instance, 170 becomes 187 while x stays.
  const auto at = [height](float x, float y) { return Point{x, y * height / 940}; };
  // The order of the matches is fixed by the ways: 0 and 1 are the semifinals, both leading to the
  // final at 2, and the match for the third place is 3.
  Bracket bracket{
      .size = {640, height},
      .split = height * 0.51f,
      .matches = {cellOf(511, at(first, 170)), cellOf(512, at(first, 350)),
                  cellOf(521, at(second, 260)), cellOf(thirdPlaceMatch, at(second, 640))},
      .ways = {{0, 2}, {1, 2}},
      .days = {{first, getLang("conquest_semifinals")}, {second, getLang("topWar_round_3")}},
      .today = roundNow(conquestFinalGroup),
      .tags = {{at(92, 514), getLang("conquest_third_match"), true}},
      .cup = at(third, 190),
      .champion = winnerOf(conquestFinalGroup)};
  // The boxes of the placings go into the list of matches as well, each with a single side and no
  // tap. Second place gets index 4 and third place index 5; the latter stands at 640, level with
  // its match.
  for (std::int32_t place = 2; place <= conquestPlacings; ++place) {
    const Point centre = at(third, place == 2 ? 420 : 640);
    bracket.matches.push_back(
        {.centre = centre, .sides = {winnerOf(conquestFinalGroup + place - 1)}});
    bracket.tags.push_back(
        {centre - Point{0, 40}, getLang("conquest_place_" + std::to_string(place)), place == 3});
  }
  // Joins the match for the third place with the box of its winner. It depends on the loop above
  // having put that box at index 5.
  bracket.ways.emplace_back(3, 5);
  return bracket;
}

// The page keeps nothing but its group and the view. Each refresh builds the whole bracket anew
// from the manager and hands it to the view.
class ConquestBracketPage final : public BasePage {
 public:
  explicit ConquestBracketPage(std::int32_t group) : _group(group) {}

 private:
  NodeRef initUI() override { return grow(_view); }
  void doRefresh() override {
    _view->show(_group == conquestFinalGroup ? finalsBracket() : groupBracket(_group));
  }
  const std::int32_t _group;
  const Ref<BracketView> _view = make<BracketView>();
};

// Reports.

VersusSide sideOf(const ConquestReport& report, bool isAttacker) {
  const auto id = isAttacker ? report.atkId : report.defId;
  // An id of 0 is an empty place: it shows a fixed text and has no player id.
  if (id == 0) return {getLang("conquest_42")};
  return {.name = isAttacker ? report.atkName : report.defName,
          .text = isAttacker ? report.atkSrvName : report.defSrvName,
          .isOwn = id == the<RoleManager>().getRoleId(),
          .playerId = id};
}

std::string titleOf(const ConquestReport& report) {
  // Numbers below 100 are put into the text as they are, such as 7 for a score round. From 100 on
  // the number is a match id, like 511 of the finals, and getBattleName turns it into a name.
  if (report.groupId < 100) return getLang("activity_1909", report.groupId);
  return ConquestManager::getBattleName(report.groupId, ConquestManager::NameOfGroup::Yes);
}

NodeRef reportRow(const ConquestReport& report) {
  const bool isWalkover = report.type == ConquestReport::Walkover;
  Nodes buttons;
  // A walkover had no fight, so it gets neither a button nor an outcome. For the others the whole
  // report travels with the window, which then needs no search and no request.
  if (!isWalkover)
    buttons.push_back(battleButton("common_10003",
                                   [report] { open(ConquestBattleMod{report.groupId, report}); }));
  return battleLine({.sides = {sideOf(report, true), sideOf(report, false)},
                     .outcome = isWalkover ? Outcome::None : outcomeOfMatch(report.result)},
                    report.time, titleOf(report), std::move(buttons));
}

// A player's own battles are those of the score rounds and of the knockout.
std::vector<ConquestReport> reportsIn(std::int32_t type) {
  std::vector<ConquestReport> all;
  // The knockout follows the score rounds, so its battles are put in front. A list that hasn't
  // arrived is left out, and the other one still appears.
  if (type == OwnScoreBattles)
    if (const auto* later = conquest().getReportInfoByType(OwnKnockoutBattles)) all = *later;
  if (const auto* list = conquest().getReportInfoByType(type))
    all.insert(all.end(), list->begin(), list->end());
  return all;
}

Tab reportTab(const std::string& label, std::int32_t type) {
  return {.label = label,
          .page = listPage([type] { return reportsIn(type); }, reportRow, "conquest_no_battles",
                           {.gap = 10, .padding = 14}),
          .chosen =
              [type] {
                conquest().reqConquestPanelState(1, type);
                conquest().reqConquestReport(type);
                // The tab of the own battles is made of two lists, so it has to ask for both;
                // reportsIn joins them.
                if (type == OwnScoreBattles) conquest().reqConquestReport(OwnKnockoutBattles);
              },
          .again = Again::Run};
}

// One battle, duel by duel.

const ConquestReport* findReport(std::int32_t groupId) {
  // The group inside the match id leads to the right list. The result points into the manager's
  // list, so it is for use at once and not for keeping.
  const auto* list = conquest().getReportInfoByType(reportsOf(ConquestMatchId(groupId).group));
  if (!list) return nullptr;
  const auto found = std::ranges::find(*list, groupId, &ConquestReport::groupId);
  return found == list->end() ? nullptr : &*found;
}

NodeRef duelRow(const ConquestDuel& duel) {
  auto replay = battleButton("teamBattle_1049", [id = duel.reportId] {
    the<MailManager>().reports.reqFightReportReq(id);
  });
  return column({.gap = 2, .across = Align::Fill},
                {versus({.sides = {{{troopName(duel.atkTroop)}, {troopName(duel.defTroop)}}},
                         .outcome = duel.result == 1 ? Outcome::First : Outcome::Second,
                         .height = 56,
                         .width = 560}),
                 row({.along = Align::End}, {replay})});
}

NodeRef battleSheet(const ConquestBattleMod& shown) {
  // A report row passes the report itself, the bracket just the match id. An attacker id of 0
  // marks the second case, where the report is looked up and a note fills the sheet until it is
  // found.
  const bool isGiven = shown.report.atkId != 0;
  const auto* report = isGiven ? &shown.report : findReport(shown.groupId);
  if (!report) return sheet({note(getLang("conquest_no_battles"))});
  Nodes duels;
  for (const auto& duel : report->duels) duels.push_back(duelRow(duel));
  return sheet({note(titleOf(*report)),
                row({}, {versus({.sides = {sideOf(*report, true), sideOf(*report, false)},
                                 .outcome = report->type == ConquestReport::Walkover
                                                ? Outcome::None
                                                : outcomeOfMatch(report->result),
                                 .height = 110,
                                 .width = 560})}),
                note(getLang("armyWar_order_hint")),
                scrollBeyond(560, column({.gap = 8, .across = Align::Fill}, std::move(duels)))});
}
const auto battle = sheetWindow<ConquestBattleMod>(
    {.title = "topWar_29",
     .content = battleSheet,
     .refreshOn = messages<ConquestReportRsp>(),
     .opened = [](auto& shown) {
       // Uses the same test as battleSheet: only a window opened without a report asks for one,
       // and the answer redraws it. Both tests must change together.
       if (shown.report.atkId == 0)
         conquest().reqConquestReport(reportsOf(ConquestMatchId(shown.groupId).group));
     }});

}  // namespace

std::string conquestGroupName(std::int32_t group) {
  // The names of the groups begin at conquest_9 for group 1, hence the 8.
  return getLang(group == conquestFinalGroup ? "conquest_13"
                                             : "conquest_" + std::to_string(8 + group));
}

// The attacker comes first, as in the reports, so that Outcome::First means the attacker wherever
// these sides are shown. A defender with id 0 is an empty place and gets a text for a name.
std::array<VersusSide, 2> sidesOf(const ConquestMatch& match) {
  const auto self = the<RoleManager>().getRoleId();
  return {{{match.atkName, match.atkSrvName, match.atkId == self, match.atkSeed, {}, match.atkId},
           {match.defId == 0 ? getLang("conquest_42") : match.defName,
            match.defSrvName,
            match.defId == self,
            match.defSeed,
            {},
            match.defId}}};
}

Outcome outcomeOfMatch(std::int32_t result) {
  return result == 0 ? Outcome::Open : result == 1 ? Outcome::First : Outcome::Second;
}

Tab conquestBracketTab() {
  return {.label = "conquest_8",
          .page =
              [] {
                std::vector<Tab> groups;
                // Runs up to and including conquestFinalGroup, so the finals must be numbered
                // directly after the last group. The group is copied into the lambda because the
                // page is made after the loop has ended.
                for (std::int32_t group = 1; group <= conquestFinalGroup; ++group)
                  groups.push_back({conquestGroupName(group), [group] {
                                      return std::make_unique<ConquestBracketPage>(group);
                                    }});
                auto pages = std::make_unique<TabHost>(groups, look::TabsStyle{.height = 46});
                if (ConquestManager::getActState().state >= ConquestFinals)
                  pages->setFirst(conquestFinalGroup);
                return pages;
              },
          .chosen = [] { conquest().reqConquestBattleTable(); }};
}

Tab conquestBattlesTab() {
  return {
      .label = "simulateBattleField_1", .page = [] {
        std::vector<Tab> lists{reportTab("conquest_own", OwnScoreBattles),
                               reportTab("conquest_rounds", ScoreBattles)};
        // The labels of the groups begin at common_10121. Each tab asks for its own list when it
        // is chosen, so building the tabs here sends nothing.
        for (std::int32_t group = 1; group <= conquestGroups; ++group)
          lists.push_back(reportTab("common_" + std::to_string(10120 + group), reportsOf(group)));
        lists.push_back(reportTab("conquest_13", FinalBattles));
        return std::make_unique<TabHost>(lists, look::TabsStyle{.height = 46});
      }};
}

}  // namespace kite
