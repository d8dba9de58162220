#pragma once
#include <cstdint>

// The windows of the wars between corps. Each serves all three: `war` is a CorpsWarKind.
namespace kite {

struct TeamSignUpMod {
  std::int32_t war = 1;
};

// Reports, the player's troop, technology and rankings.
struct TeamBattleMod {
  std::int32_t war = 1;
  std::int32_t index = 1;
};

// Single pages of that window, for links.
struct TeamCombateMod {
  std::int32_t war = 1;
};
struct TeamArmLookMod {
  std::int32_t war = 1;
};
struct TeamWarTcgMod {
  std::int32_t war = 1;
};
struct TeamBattleRankMod {
  std::int32_t war = 1;
};

// The rewards of corps, members and chiefs.
struct TeamRewardMod {
  std::int32_t war = 1;
};
struct MyRewardMod {
  std::int32_t war = 1;
};
struct LeaderRewardMod {
  std::int32_t war = 1;
};

namespace EventName {

// The model of a war has taken in a message.
struct CORPS_WAR_NEWS {
  enum What : std::uint8_t {
    Stage,    // the war has moved on
    SignUp,   // the sign-up information
    Entered,  // the corps has just signed up
    Withdrawn,
    Members,
    Troops,
    TroopSaved,
    Tech,
    TechLearned,
    Reports,
    Ranks,
    Prize,
  };
  std::int32_t war;
  What what;
};

struct GOTO_SETUP_ARM {};

}  // namespace EventName
}  // namespace kite
