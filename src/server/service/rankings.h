#pragma once
#include <source_location>

#include "kite/message/service/rank.h"
#include "server/board.h"
#include "server/player.h"

namespace server {

// A ranking of the ranking window (RankType), as the asking player sees it.
struct RankSource {
  std::function<Board(const Player& p)> board;
  // What a row shows besides id, rank and value. Absent: name and level of the role.
  std::function<void(const World& world, kite::RankData& row)> describe = {};
  std::function<std::int64_t(const Player& p)> ownId = {};  // absent: the role's
  bool isPaged = true;                                      // false: it is sent whole
};
void ranks(std::int32_t type, RankSource source,
           std::source_location where = std::source_location::current());

// Adds a champion to a page of the hall of fame. Page 1 is the weekly one for power.
void enterHallOfFame(World& world, kite::FameInfo champion);

std::int32_t powerRankOf(const Player& p);

}  // namespace server
