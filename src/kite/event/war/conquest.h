#pragma once
#include "kite/message/war/conquest.h"

namespace kite {

// The conquest tournament.
struct ConquestMod {
  std::int32_t index = 1;  // tab
};
// A battle of a list of reports, or else the one of this match.
struct ConquestBattleMod {
  std::int32_t groupId = 0;
  ConquestReport report = {};
};
struct ConquestBetsMod {
  std::int32_t index = 1;  // group
};
struct ConquestBetMod {
  std::int32_t groupId = 0;
};
struct ConquestBetRecordMod {};
struct ConquestRewardsMod {
  std::int32_t index = 1;
};

// The three troops for the cross-server tournaments.
struct ConquestArmyMod {
  std::int32_t actId = 0;  // for which of them it is opened
};

}  // namespace kite
