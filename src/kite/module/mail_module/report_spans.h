#pragma once
#include <string>

#include "kite/message/service/report.h"

// The links to reports that chat and the report circle carry.
namespace kite {

// From the point of view of the player, or of another role. Empty if that one is neither side.
std::string reportSpan(const FightReportDetail& report, std::int64_t viewer = 0);
std::string reportSpan(const ScoutReportDetail& report);

}  // namespace kite
