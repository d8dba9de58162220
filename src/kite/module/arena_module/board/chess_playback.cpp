/*
 * Plays queued moves one at a time: the front of the manager's queue is copied, planned into steps
 * and handed to a step runner. The runner calls perform for a step and waits for the seconds it
 * returns. When the plan is through, finish takes the move off the queue, tells the listener and
 * starts the next one. The grid records go to the manager leg by leg, when a leg settles, so its
 * state follows what has been seen.
 */
#include "kite/module/arena_module/board/chess_playback.h"

#include "kite/kit/audio_manager.h"
#include "kite/manager/arena/chess_manager.h"
#include "kite/manager/role/role_manager.h"
#include "kite/module/arena_module/board/chess_overlays.h"

namespace kite {

using namespace engine;

static ChessManager& chess() { return the<ChessManager>(); }

ChessPlayback::ChessPlayback(ChessRoad& road, Node& overlays, Listener listener)
    : _road(road), _overlays(overlays), _listener(std::move(listener)) {
  overlays.add(_runner);
}

bool ChessPlayback::isOwnMove() const { return _move.roleId == the<RoleManager>().getRoleId(); }

bool ChessPlayback::involvesPlayer() const {
  const auto own = the<RoleManager>().getRoleId();
  // _move keeps the last move after it has ended, so whether something is playing has to be asked
  // first.
  return _runner->isPlaying() &&
         (isOwnMove() || std::ranges::count(_move.roundList, own, &BfRoundInfo::bActId) > 0);
}

void ChessPlayback::start() {
  if (_runner->isPlaying() || chess().getRoleData().empty()) return;
  // The move stays in the queue while it plays; finish removes it.
  _move = chess().getRoleData().front();
  _hasArrived = false;
  // Read before the first step, because the legs change the positions as they settle.
  const auto from = chess().getPositionIndex(_move.roleId);
  if (isOwnMove()) _road.scrollToGrid(from, 0.3);
  _runner->play(
      planMove(_move, from, finishGrid(), the<RoleManager>().getRoleId()),
      [this](const MoveStep& step) { return perform(step); }, [this] { finish(); });
  _listener.changed();
}

// Clears what a half-played move leaves on the road. The queue is not touched here; the board
// cleans it itself when it unloads.
void ChessPlayback::stop() {
  _runner->cancel();
  _road.markTarget({});
  _road.walker().setVisible(false);
}

void ChessPlayback::finish() {
  // The finished move must leave the queue before start looks at the front, or it would be played
  // again. The listener hears of the end of an own move first, so that the refresh after it
  // already finds the player free.
  chess().removeOneRoleData();
  if (isOwnMove()) _listener.ownMoveEnded(_hasArrived);
  _listener.changed();
  start();
}

double ChessPlayback::perform(const MoveStep& step) {
  constexpr int blastSound = 3103;
  ChessCell* cell = _road.cell(step.grid);
  // Leaves before the leg is looked up, so a waiting step needs no valid leg. A step on a grid
  // without a cell passes its time without effect.
  if (step.kind == MoveStep::Wait || !cell) return step.seconds;
  const auto& leg = _move.roundList[step.leg];
  switch (step.kind) {
    case MoveStep::Mark:
      _road.markTarget(step.grid);
      break;
    case MoveStep::Leave:
      // Just the first grid of the leg is redrawn here, so the piece disappears from it as the
      // walk begins; the rest waits for Settle.
      if (!leg.gridList.empty()) _road.redraw(leg.gridList.front());
      break;
    case MoveStep::Walk:
      _road.walk(mover(), step.grid, step.next, step.seconds);
      if (isOwnMove()) _road.keepInView(step.next, step.seconds);
      break;
    case MoveStep::FaceOff:
      faceOff(step);
      break;
    case MoveStep::DuelDice:
      _overlays.add(duelDice(leg, mover()));
      break;
    case MoveStep::Explode:
      _road.playEffect("blast", step.grid, {0, 20});
      // Other members' duels are seen but not heard.
      if (involvesPlayer()) the<AudioManager>().playAudio(blastSound);
      break;
    case MoveStep::Defeat:
      cell->startFadeAction();
      break;
    case MoveStep::StandDown:
      cell->occupant().face(facingFrom(step.grid));
      break;
    case MoveStep::Item:
      playItem(step.grid);
      break;
    case MoveStep::Settle:
      settle(leg);
      break;
    case MoveStep::Blink:
      cell->blink();
      break;
    case MoveStep::Arrive:
      _hasArrived = true;
      break;
    case MoveStep::Wait:
      break;
  }
  return step.seconds;
}

void ChessPlayback::faceOff(const MoveStep& step) {
  _road.markTarget({});
  (_road.walker().visible() ? _road.walker() : _road.cell(step.grid)->occupant())
      .face(facingFrom(step.grid));
  _road.walker().recoil();
  if (auto* opponent = _road.cell(step.next)) {
    opponent->occupant().face(facingFrom(step.next, -1));
    opponent->occupant().recoil();
  }
}

void ChessPlayback::playItem(std::int32_t grid) {
  const auto itemId = chess().getTrapId(grid);
  const auto* item = config<DaFuWengItemCfg>().find(itemId);
  if (!item) return;
  // Names and positions are paired by index, so the shorter list decides: three effects with two
  // positions play two.
  const auto effects = std::min(item->effect_path.size(), item->effect_position.size());
  for (std::size_t at = 0; at < effects; ++at)
    _road.playEffect(item->effect_path[at].name, grid, item->effect_position[at]);
  if (!isOwnMove()) return;
  // The listener is told once the effects are over, or at once if there are none. The item is
  // copied for the time in between.
  _runner->run(sequence({wait(effects > 0 ? ChessRoad::effectSeconds : 0),
                         call([this, met = *item] { _listener.ownItem(met); })}));
}

void ChessPlayback::settle(const BfRoundInfo& leg) {
  _road.markTarget({});
  _road.walker().setVisible(false);
  // The manager takes over the new records before the road is redrawn, and the walker is hidden by
  // then, so the member does not appear twice.
  chess().setGridList(leg.gridList);
  for (const auto& grid : leg.gridList) _road.redraw(grid);
}

}  // namespace kite
