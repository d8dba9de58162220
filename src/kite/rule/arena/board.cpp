/*
 * Turns the report of a dice move into a flat list of timed playback steps, and answers small
 * questions about the board from its config tables. planMove hands the report to a MovePlanner,
 * which replays it leg by leg while keeping the mover's current grid, so each step is built from
 * the position that the steps before it have reached. The table readers return a default, zero or
 * nothing when a row is missing. Piece facings come from the angle between the coordinates of two
 * neighbouring grids.
 */
#include "kite/rule/arena/board.h"

#include <cmath>
#include <numbers>

#include "kite/rule/bands.h"

namespace kite {
namespace {

// The first and the last island are reached over long bridges.
double secondsOfStepTo(std::int32_t grid) { return grid == 1 || grid == 61 ? 1.2 : 0.5; }

// A planner serves one move only: plan() moves the step list out, and _leg and _at are left where
// the move ended. The finish must not be negative, because std::clamp needs its lower bound to be
// no higher than its upper one.
class MovePlanner {
 public:
  MovePlanner(std::int32_t start, std::int32_t finish)
      : _at(std::clamp(start, 0, finish)), _finish(finish) {}

  std::vector<MoveStep> plan(const BfDiceNotify& move, std::int64_t viewerId) {
    add(MoveStep::Wait, _at, 2);
    for (; _leg < move.roundList.size(); ++_leg) {
      const auto& leg = move.roundList[_leg];
      planLeg(leg, viewerId == move.roleId || viewerId == leg.bActId);
      // Reaching the finish ends the move, so legs that follow in the list are not played.
      if (_at == _finish) break;
    }
    return std::move(_steps);
  }

 private:
  // Stamps the step with the current leg. Steps without a direction also get the following grid as
  // `next`; walkTo alone passes -1, for moving back.
  void add(MoveStep::Kind kind, std::int32_t grid, double seconds = 0, int toNext = 1) {
    _steps.push_back({kind, _leg, grid, grid + toNext, seconds});
  }

  // Emits one Walk per grid in either direction. From 3 to 5 that is 3 to 4, then 4 to 5, each
  // timed by the grid stepped onto. A mover on the finish does not leave it.
  void walkTo(std::int32_t stop) {
    while (_at != stop && _at != _finish) {
      const int step = stop > _at ? 1 : -1;
      add(MoveStep::Walk, _at, secondsOfStepTo(_at + step), step);
      _at += step;
    }
  }

  // diceNum is used as the grid to reach, not as a distance. With an opponent there, the mover
  // halts one grid short and duels. From 4 to 7 it walks to 6; a win or a draw takes it on to 7, a
  // loss leaves it on 6, where the item then plays.
  void planLeg(const BfRoundInfo& leg, bool viewerIsInIt) {
    const auto target = std::clamp(leg.diceNum, 0, _finish);
    const bool hasDuel = leg.bActId != 0 && target > 0;
    const bool duelsInPlace = hasDuel && target == _at + 1;
    add(MoveStep::Mark, target);
    // If the opponent is on the very next grid there is no walk before the duel, so the mover
    // pauses instead, and its grid is redrawn only once it really leaves.
    duelsInPlace ? add(MoveStep::Wait, _at, 2.5) : add(MoveStep::Leave, _at);
    walkTo(hasDuel ? target - 1 : target);

    // Kept because walking on after the duel changes _at, while the blink belongs to the grid
    // where the duel was fought.
    const auto duelGrid = _at;
    if (hasDuel && _at != _finish) {
      planDuel(leg, viewerIsInIt);
      if (leg.aResult >= leg.bResult) {
        if (duelsInPlace) add(MoveStep::Leave, _at);
        walkTo(target);
      }
    }
    if (_at == _finish) {
      add(MoveStep::Settle, _at);
      return add(MoveStep::Arrive, _at);
    }
    add(MoveStep::Item, _at);
    add(MoveStep::Settle, _at);
    if (hasDuel && leg.aResult != leg.bResult) add(MoveStep::Blink, duelGrid);
    add(MoveStep::Wait, _at, 1);
  }

  // With the mover on 6 and the opponent on 7, a win explodes and fades 7, one second each. A draw
  // waits one second before the opponent turns away for another. A loss explodes 6, and the
  // opponent turns away in no time.
  void planDuel(const BfRoundInfo& leg, bool showsDice) {
    add(MoveStep::FaceOff, _at);
    if (showsDice) add(MoveStep::DuelDice, _at, dieRollSeconds + dieShownSeconds);
    const bool wins = leg.aResult > leg.bResult, draws = leg.aResult == leg.bResult;
    add(draws ? MoveStep::Wait : MoveStep::Explode, wins ? _at + 1 : _at, 1);
    add(wins ? MoveStep::Defeat : MoveStep::StandDown, _at + 1, wins || draws ? 1 : 0);
  }

  std::vector<MoveStep> _steps;
  std::size_t _leg = 0;
  std::int32_t _at;
  const std::int32_t _finish;
};

}  // namespace

DaFuWengCommonCfg boardSettings() {
  const auto* row = config<DaFuWengCommonCfg>().find(1);
  return row ? *row : DaFuWengCommonCfg{};
}

std::int32_t finishGrid() {
  const auto* last = config<DaFuWengCfg>().last();
  return last ? last->id : 0;
}

std::int32_t fixedItemOf(std::int32_t grid) {
  const auto* row = config<DaFuWengCfg>().find(grid);
  return row ? row->daojuid : 0;
}

std::int32_t defaultSkin() {
  const auto skins = config<DaFuWengMoXingCfg>();
  return skins.size() > 0 ? (*skins.begin()).id : 0;
}

// Weeks that fall in no band get grade 1, the same as the first band.
std::int32_t boardGrade(std::int32_t openWeeks) {
  return std::int32_t(bandIndex(boardSettings().dangci, openWeeks).value_or(0)) + 1;
}

std::vector<ItemCount> finishRewards(std::int32_t rank, std::int32_t grade) {
  const auto* row = bandOf(config<DaFuWengRewardCfg>(), rank, &DaFuWengRewardCfg::mingci);
  return row ? editionOf(row->jiangli, grade) : std::vector<ItemCount>();
}

// `bought` is the index of the next price: with three prices, 2 gives the last one and 3 gives
// nothing.
std::optional<std::int64_t> actionPowerPrice(std::int32_t bought) {
  const auto prices = boardSettings().tiligoumai;
  if (bought < 0 || bought >= std::ssize(prices)) return {};
  return prices[std::size_t(bought)];
}

// Takes the -180 to 180 degrees of atan2. Zero and below are shifted by 360 first, so -45 becomes
// 315 and gives index 2 flipped, while 135 gives index 1 flipped.
PieceFacing getFleetIndex(double degrees) {
  if (degrees <= 0) degrees += 360;
  if (degrees <= 180) return {1, degrees <= 90 ? 1 : -1};
  return {2, degrees <= 270 ? 1 : -1};
}

PieceFacing facingFrom(std::int32_t grid, int step) {
  // Past the finish there is no grid to look at, so the last stretch is used and a piece on the
  // finish keeps the facing it arrived with.
  if (grid + step > finishGrid()) grid -= step;
  const auto road = config<DaFuWengCfg>();
  const auto *from = road.find(grid), *to = road.find(grid + step);
  if (!from || !to) return {};
  const double angle = std::atan2(to->zuobiao.y - from->zuobiao.y, to->zuobiao.x - from->zuobiao.x);
  return getFleetIndex(angle * 180 / std::numbers::pi);
}

std::vector<MoveStep> planMove(const BfDiceNotify& move, std::int32_t start, std::int32_t finish,
                               std::int64_t viewerId) {
  return MovePlanner(start, finish).plan(move, viewerId);
}

}  // namespace kite
