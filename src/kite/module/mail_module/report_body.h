#pragma once
#include "engine/node.h"
#include "kite/message/service/report.h"

// The parts of a fight report, for the mail, the arena and fair play. `openType` is a ReportView.
namespace kite {

// Why it was lost, what it brought, and the two sides next to each other. It does not scroll.
// `mapId` is the map of the battle, since each has a defense of its own.
engine::NodeRef reportBody(const ArenaReportDetail& report, std::int32_t openType,
                           std::int32_t mapId = 0);
// The two sides' heads and names with the verdict between them, as seen from `reportType`. A report
// from somebody else's mail says below each head who has won.
engine::NodeRef reportHeader(const ArenaReportDetail& report, std::int32_t openType);
// A side can be a player, or a monster that the client names and draws itself.
std::string fighterName(std::int64_t id, const std::string& sentName);
engine::NodeRef fighterHead(std::int64_t id, const Looks& looks, float size);
engine::NodeRef outcomeLabel(bool hasWon);

// The text keys above the attacker's and the defender's losses; empty: none.
std::pair<std::string, std::string> resultRemarks(const ArenaReportDetail& report,
                                                  std::int32_t openType);
double lossPercent(const std::vector<WeaponUnit>& brought, const std::vector<UnitLoss>& lost);
// The link is "module|index|building type|sub-index".
void followRemedy(const std::string& link, std::int32_t mapId);

}  // namespace kite
