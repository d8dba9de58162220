#pragma once
#include "kite/message/war/conquest.h"
#include "kite/rule/war/conquest.h"
#include "server/calendar.h"
#include "server/tournament.h"

// The battles of the conquest tournament: score rounds in four groups, then a bracket in each of
// them, and the finals between their winners.
namespace server {

struct ListedReport {
  std::int32_t list = 0;  // ConquestReports, but not of a player's own battles
  kite::ConquestReport info;
};
// One tournament, kept until the next one begins.
struct ConquestRun {
  std::map<std::int32_t, Tournament> rounds, cups;  // by group
  Tournament thirdPlace;
  std::vector<ListedReport> reports;  // the newest last
  std::map<RoleId, std::int64_t> merit;
};
const ConquestRun& conquestRun(const World& world);

// A match of the knockout.
struct Knockout {
  std::int32_t groupId = 0;
  const Tournament* cup = nullptr;
  const Match* match = nullptr;

  bool isOpenForBets() const { return match->winner == 0 && match->second != 0; }
};
std::vector<Knockout> knockoutMatches(const ConquestRun& run);
Knockout knockoutWith(const ConquestRun& run, std::int32_t groupId);  // refuses an unknown one
kite::ConquestMatch viewOf(const Knockout& knockout);
std::vector<kite::ConquestWinner> conquestWinners(const ConquestRun& run);
std::vector<std::int64_t> conquestOrder(const ConquestRun& run);  // by final place, as far as known

std::int64_t conquestPower(const World& world, RoleId id);
bool hasSignedUp(const World& world, RoleId id);
bool isInKnockout(const ConquestRun& run, RoleId id);  // and has not been beaten

void settleConquest(World& world);
void payConquestBets(World& world);  // the winnings that nobody has claimed

}  // namespace server
