#pragma once
#include <array>

#include "kite/config/war/conquest.h"

// The rules of the conquest tournament that both sides apply.
namespace kite {

inline constexpr std::int32_t conquestEvent = 171;  // in CalendarCfg
enum ConquestStage : std::int32_t {
  ConquestOff,
  ConquestSignUp,
  ConquestScoreRounds,  // every player fights in each of them, within one of four groups
  ConquestLast16,       // of each group; the matches are fought when their stage ends
  ConquestLast8,
  ConquestLast4,
  ConquestGroupFinals,
  ConquestFinals,  // between the winners of the groups
  ConquestOver,
};

// Matches are numbered by group, round and place. Group 5 is that of the four winners; 6 and 7
// only name the second and the third place.
inline constexpr std::int32_t conquestGroups = 4, conquestFinalGroup = 5, conquestPlacings = 3;
inline constexpr std::int32_t groupRounds = 4, finalRounds = 2, thirdPlaceMatch = 522;
struct ConquestMatchId {
  std::int32_t group = 0, round = 0, number = 0;

  constexpr ConquestMatchId(std::int32_t groupId)
      : group(groupId / 100), round(groupId % 100 / 10), number(groupId % 10) {}
  constexpr ConquestMatchId(std::int32_t group, std::int32_t round, std::int32_t number)
      : group(group), round(round), number(number) {}
  constexpr std::int32_t groupId() const { return group * 100 + round * 10 + number; }
};

SJZBtongyongCfg conquestSettings();

enum ConquestReward : std::int32_t {
  ConquestTakingPart = 1,
  ConquestWholeServer,
  ConquestMeritRank,
  ConquestPersonalRank
};
// Nothing when no row is for that day or that rank.
std::vector<ItemCount> conquestReward(std::int32_t kind, std::int64_t rank, std::int32_t openDay);

}  // namespace kite
