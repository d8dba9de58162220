#pragma once
#include "kite/kit/step_runner.h"
#include "kite/module/arena_module/board/chess_road.h"

namespace kite {

// Plays the manager's queue of moves on the road, one after the other.
class ChessPlayback {
 public:
  struct Listener {
    std::function<void()> changed;  // a move has begun or ended
    std::function<void(const DaFuWengItemCfg&)> ownItem;
    std::function<void(bool hasArrived)> ownMoveEnded;
  };
  // Dice are shown in `overlays`.
  ChessPlayback(ChessRoad& road, engine::Node& overlays, Listener listener);

  void start();  // unless it is playing
  void stop();
  std::int64_t moverId() const { return _runner->isPlaying() ? _move.roleId : 0; }
  bool involvesPlayer() const;  // as the mover, or as the opponent in a duel

 private:
  double perform(const MoveStep& step);
  void faceOff(const MoveStep& step);
  void playItem(std::int32_t grid);
  void settle(const BfRoundInfo& leg);
  void finish();
  bool isOwnMove() const;
  ChessPiece::Member mover() const { return {_move.roleId, _move.roleName, _move.iconId}; }

  ChessRoad& _road;
  engine::Node& _overlays;
  const Listener _listener;
  const engine::Ref<StepRunner> _runner = engine::make<StepRunner>();
  BfDiceNotify _move;  // a copy, since the queue may be emptied meanwhile
  bool _hasArrived = false;
};

}  // namespace kite
