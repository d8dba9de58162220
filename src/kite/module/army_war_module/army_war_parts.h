#pragma once
#include "kite/manager/army_war/army_war_manager.h"
#include "kite/module/member_windows.h"
#include "kite/module/rank_board.h"
#include "kite/module/tab_host.h"
#include "kite/module/war_module/war_parts.h"

// What the windows of the army war have in common.
namespace kite {

inline ArmyWarManager& armyWar() { return the<ArmyWarManager>(); }
std::string segmentName(std::int32_t segment);

// A page with a tab for each segment.
std::function<std::unique_ptr<BasePage>()> segmentPages(
    std::function<Tab(std::int32_t segment)> tabOf);
// A row of a squad ranking. A tap shows the squad's card.
RankLine squadLine(const ArmyWarRankRow& row, std::vector<std::string> cells);
RankView squadRanking(const ArmyWarRankInfoRsp* ranks, bool withScore);

const ArmyWarZuDuiInfoRsp& squad();  // the player's own; empty without one
bool areSquadsForming();             // afterwards nobody joins or leaves
const MemberWindows& squadMemberWindows();

// A battle between squads, or a duel between members, with its buttons.
enum class BattleView : std::uint8_t { Squads, Members };
engine::NodeRef battleRow(const ArmyWarReportRow& line, BattleView view);
// Asks where to share it. Also for the finals, whose sheet has no such row.
void shareBattle(const ArmyWarReportRow& line, BattleView view);

}  // namespace kite
