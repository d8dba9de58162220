#pragma once
#include "kite/config/arena/board.h"
#include "kite/message/arena/board.h"
#include "kite/rule/deed.h"

// What client and server read from the board game's tables, and how a move is played back.
namespace kite {

namespace Deed {
constexpr DeedName BoardRolled = "BoardRolled";
constexpr DeedName BoardSteps = "BoardSteps";
constexpr DeedName BoardDuelWon = "BoardDuelWon";
constexpr DeedName BoardFinished = "BoardFinished";
}  // namespace Deed

DaFuWengCommonCfg boardSettings();
std::int32_t finishGrid();
std::int32_t fixedItemOf(std::int32_t grid);  // 0: none
std::int32_t defaultSkin();
std::int32_t boardGrade(std::int32_t openWeeks);
std::vector<ItemCount> finishRewards(std::int32_t rank, std::int32_t grade);
std::optional<std::int64_t> actionPowerPrice(std::int32_t bought);  // none: no more are sold

// How a piece is drawn that travels at this angle: index 1 heads up the board, 2 down.
struct PieceFacing {
  int index = 1;
  int mirror = 1;  // -1: flipped

  bool operator==(const PieceFacing&) const = default;
};
PieceFacing getFleetIndex(double degrees);
PieceFacing facingFrom(std::int32_t grid, int step = 1);  // toward the next or the former grid

struct MoveStep {
  enum Kind : std::uint8_t {
    Wait,
    Mark,       // the target marker stands on the grid
    Leave,      // the grid that the mover leaves is redrawn
    Walk,       // from `grid` to `next`
    FaceOff,    // the mover on `grid` and the opponent on `next` turn to each other
    DuelDice,   // both dice are shown
    Explode,    // on the loser's grid
    Defeat,     // the opponent on the grid fades
    StandDown,  // the opponent on the grid turns away
    Item,       // the grid's item plays, if it has one
    Settle,     // the leg's grids are stored and redrawn
    Blink,
    Arrive,  // at the finish
  };
  Kind kind = Wait;
  std::size_t leg = 0;
  std::int32_t grid = 0, next = 0;
  double seconds = 0;
};
inline constexpr double dieRollSeconds = 0.8, dieShownSeconds = 1;

// The playback of a move that starts on a grid, as the player with `viewerId` sees it.
std::vector<MoveStep> planMove(const BfDiceNotify& move, std::int32_t start, std::int32_t finish,
                               std::int64_t viewerId);

}  // namespace kite
