/*
 * Shows four rankings of the peak war as tabs within a tab: corps and players, each for the
 * qualifiers and for the finals. They differ only in a row of the table below, which names the
 * texts, the type and the methods of TopWarRanks that read, request and reset the list. Choosing a
 * tab resets its list and asks for it again, and the view then draws whatever the list holds at
 * that time.
 */
#include "kite/manager/role/role_manager.h"
#include "kite/manager/world/world_manager.h"
#include "kite/module/city_module/corps/city_pages.h"
#include "kite/module/rank_board.h"
#include "kite/module/war_module/peak_war_parts.h"

namespace kite {
namespace {

using namespace engine;

// For a corps, row.id is the id of the corps, so it is compared with the player's own corps and
// not passed on as a player id. Id 0 is excluded, because a player without a corps has that id
// too.
RankLine rankLine(const RankData& row, bool isOfCorps) {
  return {.rank = row.rank,
          .name = getCrsName(row.value2, row.name),
          .playerId = isOfCorps ? 0 : row.id,
          .cells = {formatNumber(double(row.value1)), grouped(row.value)},
          .isOwn = isOfCorps && row.id != 0 && row.id == role().junTuanId};
}

// The members are pointers to methods, not to a ranks object, so each use applies them to
// topWar().ranks anew.
struct Ranking {
  const char *label, *score;
  std::int32_t type;
  const TopWarRanks::List& (TopWarRanks::*list)(std::int32_t) const;
  void (TopWarRanks::*ask)(std::int32_t);
  void (TopWarRanks::*reset)();
};
// The tabs keep references to these rows in their callbacks, so the table must live as long as the
// program, as it does at namespace scope.
constexpr Ranking rankings[] = {
    {"topWar_qualified_corps", "common_score", PeakCorpsRanks, &TopWarRanks::getYuXuanRankList,
     &TopWarRanks::reqPeakWarPreselectRankReq, &TopWarRanks::resetYxRankList},
    {"topWar_qualified_players", "common_score", PeakPlayerRanks, &TopWarRanks::getYuXuanRankList,
     &TopWarRanks::reqPeakWarPreselectRankReq, &TopWarRanks::resetYxRankList},
    {"topWar_final_corps", "common_score", PeakCorpsRanks, &TopWarRanks::getFinalsRankList,
     &TopWarRanks::reqPeakWarFinalsRankInfoReq, &TopWarRanks::resetFinalsRankList},
    {"topWar_final_players", "cityBattle_1140", PeakPlayerRanks, &TopWarRanks::getFinalsRankList,
     &TopWarRanks::reqPeakWarFinalsRankInfoReq, &TopWarRanks::resetFinalsRankList}};

Tab rankingTab(const Ranking& ranking) {
  const bool isOfCorps = ranking.type == PeakCorpsRanks;
  const auto view = [=, &ranking] {
    const auto& ranks = topWar().ranks;
    const auto& list = (ranks.*ranking.list)(ranking.type);
    RankView shown{.nameTitle = isOfCorps ? "rank_team_name" : "rank_role_name",
                   .columns = {{"team_1006", 110}, {ranking.score, 110}},
                   .lines = rankLines(
                       list.held(), [=](const RankData& row) { return rankLine(row, isOfCorps); }),
                   .none = "cityBattle_1070"};
    // Asking again without a reset continues the list, unlike choosing the tab, which starts it
    // over.
    if (list.hasMore()) shown.more = [&ranking] { (topWar().ranks.*ranking.ask)(ranking.type); };
    if (isOfCorps) shown.ownRank = "rank_my_team";
    const auto* own = ranks.getMyRankInfo(ranking.type);
    // The own line is added for the finals only. They are recognized by their request method, so a
    // new finals ranking has to use the same one to get the line.
    if (own && ranking.ask == &TopWarRanks::reqPeakWarFinalsRankInfoReq)
      shown.own = rankLine(*own, isOfCorps);
    return shown;
  };
  // The reset must come first, or the new request would continue the old list. Rankings of the
  // same stage name the same reset method.
  return {.label = ranking.label, .page = rankPage(view), .chosen = [&ranking] {
            (topWar().ranks.*ranking.reset)();
            (topWar().ranks.*ranking.ask)(ranking.type);
          }};
}

}  // namespace

Tab peakRankingsTab() {
  std::vector<Tab> tabs;
  for (const auto& ranking : rankings) tabs.push_back(rankingTab(ranking));
  return {"rank_title", subTabs(std::move(tabs))};
}

}  // namespace kite
