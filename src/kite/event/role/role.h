#pragma once
#include <cstdint>

// What becomes known of the player's record (RoleManager).
namespace kite {

struct RoleLevelChangeMod {};  // shows the level that the commander has just reached

}  // namespace kite

namespace kite::EventName {

// Question: whether a fight is being shown whose result the player must not learn yet.
struct FIGHT_PENDING {
  bool isPending = false;
};

struct ROLE_ID_INIT {};  // the role list has named the role

// Heard while the record still holds the old value, and only when the new one differs.
struct ROLE_LEVEL_CHANGE {
  std::int64_t level;  // with the breakthroughs
};
struct PRESTIGE_LEVEL_CHANGE {
  std::int64_t level;
};
struct JUNXIAN_LEVEL_CHANGE {
  std::int64_t level;
};
struct FRD_CHANGE_LEVEL {  // prosperity
  int level;
};
struct MONEY_AMOUNT_ADD {  // only when it grows
  std::int64_t amount;
};

// Heard with the new value in the record, each time the server sends it.
struct MAIN_ROLELEVEL_CHANGE {
  std::int64_t level;  // with the breakthroughs
};
struct PRESTIGE_EXP_CHANGE {
  std::int64_t exp;
};
struct FRD_MAX_CHANGE {
  std::int64_t max;
};
struct FRD_ACTIVE_LEVEL {
  std::int64_t level;
};
struct MONEY_AMOUNT_CHANGE {
  std::int64_t amount;
};
struct VIP_LEVEL_CHANGE {
  std::int64_t level;
};
struct ROLE_MORALE_CHANGE {
  std::int64_t morale;
};
struct TEAM_CHANGE {};           // the corps
struct BASE_RESOURCE_CHANGE {};  // once for all that changed together

struct UPDATE_KONA_ICON {};  // the offers that wait for the player have changed

}  // namespace kite::EventName
