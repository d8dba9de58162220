/*
 * Builds the pieces that the windows of the army war share: segment names, a page with a tab per
 * segment, squad rankings and two short reads of the manager's state. A ranking passes the list
 * and the player's own row through the same line function, so both get the same cells in the same
 * order.
 */
#include "kite/module/army_war_module/army_war_parts.h"

#include "kite/kit/parts/page_parts.h"
#include "kite/kit/text/lang.h"

namespace kite {

using namespace engine;

std::string segmentName(std::int32_t segment) {
  static constexpr const char* names[] = {"armyWar_3", "armyWar_4", "armyWar_5"};
  // Clamping first keeps the index inside the table: segment 0 gives armyWar_3, and 7 gives
  // armyWar_5.
  return getLang(names[std::size_t(std::clamp(segment, 1, armyWarSegments) - 1)]);
}

std::function<std::unique_ptr<BasePage>()> segmentPages(
    std::function<Tab(std::int32_t segment)> tabOf) {
  return [tabOf = std::move(tabOf)] {
    std::vector<Tab> tabs;
    for (std::int32_t segment = 1; segment <= armyWarSegments; ++segment) {
      tabs.push_back(tabOf(segment));
      tabs.back().label = segmentName(segment);
    }
    return std::make_unique<TabHost>(tabs, look::TabsStyle{.height = 46});
  };
}

RankLine squadLine(const ArmyWarRankRow& row, std::vector<std::string> cells) {
  return {.rank = row.rank,
          .name = row.name,
          .cells = std::move(cells),
          .below = row.value2 + "  " + row.value4,
          .isOwn = armyWar().isOwnSquad(row.id),
          .tapped = [id = row.id] { armyWar().reqArmyWarTeamInfoReq(id); }};
}

RankView squadRanking(const ArmyWarRankInfoRsp* ranks, bool withScore) {
  RankView view{.nameTitle = "armyWar_15",
                .columns = {{"army_45", 110}},
                .ownRank = "rank_my_squad",
                .rowHeight = 72,
                .none = "cityBattle_1070"};
  if (withScore) view.columns.push_back({"common_score", 100});
  // Before the answer is there, the view has its titles and columns but no lines.
  if (!ranks) return view;
  const auto line = [withScore](const ArmyWarRankRow& row) {
    std::vector<std::string> cells{formatNumber(double(row.value))};
    if (withScore) cells.push_back(grouped(row.value1));
    return squadLine(row, std::move(cells));
  };
  view.lines = rankLines(ranks->rankList, line);
  // A rank of 0 means unranked, so no own row is set.
  if (ranks->myRank.rank > 0) view.own = line(ranks->myRank);
  return view;
}

const ArmyWarZuDuiInfoRsp& squad() {
  // Static, because the function returns a reference that must outlive the call.
  static const ArmyWarZuDuiInfoRsp none;
  return armyWar().getBaseInfo() ? *armyWar().getBaseInfo() : none;
}

bool areSquadsForming() { return armyWar().getActInfo().stage == ArmyWarForming; }

}  // namespace kite
