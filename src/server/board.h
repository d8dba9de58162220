#pragma once
#include <functional>
#include <span>

#include "server/calendar.h"

// Rankings. A board is sorted when it is asked for, so nothing has to keep it up to date.
//
//   const Board power = board(world, onServer(), [](const State& role) { return ...; });
//   for (const auto& [id, score, rank] : power.page(m.page, 20)) ...
namespace server {

struct Ranked {
  std::int64_t id = 0;  // of a role, a corps or a squad
  std::int64_t score = 0;
  std::int32_t rank = 0;  // from 1
};

struct Board {
  std::vector<Ranked> entries;  // the best first

  std::span<const Ranked> page(std::int64_t number, std::int64_t size) const;  // from 1
  std::int32_t rankOf(std::int64_t id) const;                                  // 0: not ranked
  std::int64_t scoreOf(std::int64_t id) const;
};

// The place of an id in a list, from 1; 0: it is not there.
std::int32_t placeIn(const std::vector<std::int64_t>& ids, std::int64_t id);

// Higher scores first, equal ones in the given order. A score below `least` is not ranked.
Board boardOf(std::vector<Ranked> entries, std::int64_t least = 1);

using Who = std::function<bool(const State& role)>;
using Score = std::function<std::int64_t(const State& role)>;
Who onServer(std::int32_t server = homeServer);  // 0: on any
// Ranks the roles that have a name. The role's id is role.roleId.
Board board(const World& world, const Who& who, const Score& score, std::int64_t least = 1);

// Of two players with the same score, the one who had it first leads. Stand-ins come after them.
Board firstComeFirst(Board players, const std::function<double(RoleId id)>& reachedAt);

// Freezes the final ranks until the event's next run begins. `kind` tells its boards apart.
void award(World& world, EventId event, Board final, std::int32_t kind = 0);
const Board* awarded(const World& world, EventId event, std::int32_t kind = 0);  // null: not yet
bool hasFinalRank(const World& world, EventId event, std::int64_t id);           // of any kind
bool hasClaimed(const World& world, RoleId id, EventId event, std::int32_t kind = 0);
// Returns the frozen rank, whose prize the caller gives (see bandOf). Refuses a player who has no
// rank or has claimed before. On a board of corps or squads, `rankedId` is the player's own.
std::int32_t claimRank(Player& p, EventId event, std::int32_t kind = 0, std::int64_t rankedId = 0);

}  // namespace server
