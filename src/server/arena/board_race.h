#pragma once
#include "kite/message/arena/board.h"
#include "server/player.h"

// The daily race of a corps's board game, and the rules of a move. Action power and rewards are in
// board_game.cpp.
namespace server {

struct BoardPiece {
  RoleId roleId = 0;
  std::int32_t grid = 0;
  std::int32_t rolls = 0, steps = 0;
};

struct BoardRace {
  std::int64_t id = 0;  // of the corps
  std::int32_t day = 0;
  std::vector<BoardPiece> pieces;              // in the order in which they came to their grids
  std::map<std::int32_t, std::int32_t> traps;  // items by grid
  std::vector<kite::BfRecordInfo> records;     // the newest first

  const BoardPiece* find(RoleId roleId) const;
  void place(RoleId roleId, std::int32_t grid);
  std::vector<BoardPiece> standings() const;  // the leader first
};

// Today's race of the player's corps, with a piece for every member. Refuses without a corps.
BoardRace& raceOf(Player& p);
kite::BfGridInfo gridInfo(const World& world, const BoardRace& race, std::int32_t grid);

struct BoardMove {
  kite::BfDiceNotify notice;
  std::int32_t powerChange = 0, duelsWon = 0;
  kite::ItemCount prize;
  std::int32_t finishRank = 0;  // 0: the piece has not arrived
};
using Die = std::function<std::int32_t()>;
// Moves a piece by the number rolled, and on through duels, items and traps until it comes to rest.
BoardMove movePiece(const World& world, BoardRace& race, RoleId roleId, std::int32_t rolled,
                    const Die& duelDie);

}  // namespace server
