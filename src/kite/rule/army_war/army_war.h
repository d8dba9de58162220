#pragma once
#include <array>
#include <span>

#include "kite/config/army_war/army_war.h"

// The rules of the army war that both sides apply.
namespace kite {

inline constexpr std::int32_t armyWarEvent = 181;  // in CalendarCfg
enum ArmyWarStage : std::int32_t {
  ArmyWarOff,
  ArmyWarArena,      // a rank in the arena allows to lead a squad
  ArmyWarForming,    // squads are formed
  ArmyWarSelection,  // battles on each server, which decide the segments
  ArmyWarScore,      // three rounds in each segment
  ArmyWarFinals,     // eight squads of each segment, who are out after two defeats
  ArmyWarOver,       // the rewards are paid
};
// A battle is fought with the troops and the order of that moment.
constexpr bool isLineUpOpen(std::int32_t stage) {
  return stage == ArmyWarForming || stage == ArmyWarScore || stage == ArmyWarFinals;
}
inline constexpr std::int32_t lastArmyWarStage = ArmyWarOver;
inline constexpr std::int32_t armyWarSegments = 3, squadSize = 5, troopsOfMember = 3;

// The matches of the finals, by their cell in the bracket. Each day has two sessions.
struct FinalsFeed {
  enum From : std::uint8_t { Nobody, Seed, WinnerOf, LoserOf } from = Nobody;
  std::int32_t of = 0;  // a seed or a cell
};
struct FinalsMatch {
  std::int32_t cell = 0, day = 0, session = 0;  // session 0: it only shows who waits there
  FinalsFeed first, second;
};
inline constexpr std::int32_t finalsDays = 4, finalsSquads = 8, championCell = 16;
std::span<const FinalsMatch> finalsMatches();  // by cell
constexpr std::int32_t finalsDayOf(std::int32_t session) { return (session + 1) / 2; }
// Counted through all days, from 1.
constexpr std::int32_t sessionOf(const FinalsMatch& match) {
  return (match.day - 1) * 2 + match.session;
}

QJZCcommonCfg armyWarSettings();
// The n-th paid bet on a match, from 0; the last price goes on.
QJZCcommonCfg::Flowers paidBet(std::int64_t placed);

// The rewards of a type for servers of that age. None: an empty list.
std::vector<QJZCpaimingCfg> armyWarRewards(std::int32_t type, std::int32_t openDay);
std::vector<ItemCount> armyWarReward(std::int32_t type, std::int32_t rank, std::int32_t openDay);

}  // namespace kite
