/*
 * Draws the board as a wide strip of ground with the cells, the target marker, the walking piece
 * and short effects on top, all children of one node. That node is laid out in config coordinates
 * and scaled as a whole to the height of the view, so children are placed unscaled while scroll
 * positions must be multiplied by boardScale(). A scroll asked for before the view has a height is
 * kept in _firstShown and done by layout().
 */
#include "kite/module/arena_module/board/chess_road.h"

#include "look/scenery/board_game.h"
#include "look/scenery/fight.h"

namespace kite {

using namespace engine;

namespace {

constexpr float boardHeight = 920, stripWidth = 480, margin = 130;
constexpr int aboveCells = 2000;

// A grid that is not in the table gives the origin instead of an error, so callers need no check.
Point positionOf(std::int32_t grid) {
  const auto* row = config<DaFuWengCfg>().find(grid);
  return row ? Point{row->zuobiao.x, row->zuobiao.y} : Point{};
}

NodeRef islands() {
  std::vector<Point> road;
  Size whole{stripWidth * 2, boardHeight};
  for (const auto& row : config<DaFuWengCfg>()) {
    // The ground picture takes y flipped, while nodes on the board use it unchanged: a cell at y
    // 200 is passed to the picture as 920 - 200 = 720.
    road.push_back({row.zuobiao.x, boardHeight - row.zuobiao.y});
    // The board reaches 130 past its furthest cell but is at least two strips wide: a last cell at
    // x 2000 gives 2130, one at 700 leaves 960.
    whole.width = std::max(whole.width, row.zuobiao.x + margin);
  }
  auto board = make<Node>(whole);
  board->setAnchor(0, 0);
  // The strips overlap a little, so that no seam shows at any scale.
  for (float left = 0; left < whole.width; left += stripWidth) {
    // A strip is 488 wide but set 480 after the one before. A board 2130 wide takes five, starting
    // at 0, 480, 960, 1440 and 1920.
    auto strip =
        make<Sprite>(look::board::ground(road, whole, {left, 0, stripWidth + 8, boardHeight}));
    strip->setAnchor(0, 0)->setPosition(left, 0);
    board->add(strip, -aboveCells);
  }
  return board;
}

}  // namespace

ChessRoad::ChessRoad(const std::function<void(std::int32_t)>& itemTapped)
    : Scroll(make<Node>(), {.axes = Axes::Horizontal, .bounce = false}),
      _board(islands()),
      _marker(make<Sprite>(look::board::targetMarker())) {
  using namespace look::board;
  content().add(_board);
  for (const auto& row : config<DaFuWengCfg>()) {
    auto& cell = _cells[row.id] =
        make<ChessCell>(row.id, [itemTapped, grid = row.id] { itemTapped(grid); });
    cell->setPosition(positionOf(row.id));
    // Cells with a smaller y are drawn over those with a larger one: y 200 gets order 800 and y
    // 700 gets 300. The ground at -2000 and the figures at 2000 must stay outside the range of
    // these orders.
    _board->add(cell, 1000 - int(row.zuobiao.y));
  }
  // The anchor is the stone's centre as a fraction of its size, so that setting the marker's
  // position puts that point on the grid.
  _marker->setAnchor(stoneCentre.x / stoneSize.width, stoneCentre.y / stoneSize.height)
      ->setVisible(false);
  _walker->setVisible(false);
  _board->add(_marker, aboveCells);
  _board->add(_walker, aboveCells);
}

// A view 460 high gives 0.5. Before the first layout the height can be 0, and so can the scale.
float ChessRoad::boardScale() const { return size().height / boardHeight; }

Size ChessRoad::contentSize(float) { return {_board->size().width * boardScale(), size().height}; }

void ChessRoad::layout() {
  _board->setScale(boardScale());
  Scroll::layout();
  // The exchange empties _firstShown before scrolling, so later layouts leave the player's own
  // scroll position alone. The height check keeps scrollToGrid from merely storing the grid again.
  if (_firstShown && size().height > 0) scrollToGrid(*std::exchange(_firstShown, std::nullopt));
}

void ChessRoad::scrollToGrid(std::int32_t grid, double seconds) {
  // Without a height the scale is 0 and no position can be worked out. The latest grid asked for
  // is kept, and its scroll later runs with the default 0 seconds.
  if (size().height <= 0) {
    _firstShown = grid;
    return;
  }
  // Aims at having the grid in the middle of the view: x 1000 at scale 0.5 in a view 400 wide
  // gives 500 - 200 = 300.
  scrollTo({positionOf(grid).x * boardScale() - size().width / 2, 0}, seconds);
}

void ChessRoad::keepInView(std::int32_t grid, double seconds) {
  // This is the grid's place within the view, and within 65 of either edge counts as too near. In
  // a view 400 wide, 65 to 335 needs no scroll.
  const float x = positionOf(grid).x * boardScale() - offset().x;
  if (x < margin / 2 || x > size().width - margin / 2) scrollToGrid(grid, seconds);
}

ChessCell* ChessRoad::cell(std::int32_t grid) const {
  const auto found = _cells.find(grid);
  return found == _cells.end() ? nullptr : found->second.get();
}

void ChessRoad::redraw(const BfGridInfo& record) {
  if (auto* changed = cell(record.gid)) changed->updateCell(record);
}

void ChessRoad::redrawFigures() {
  for (const auto& [grid, cell] : _cells) cell->occupant().redraw();
}

// The piece is put on the starting grid before the move begins, so a new walk does not start from
// where the last one ended. It faces by the difference of the grid numbers, and nothing here hides
// it on arrival.
void ChessRoad::walk(const ChessPiece::Member& member, std::int32_t from, std::int32_t to,
                     double seconds) {
  _walker->show(member, facingFrom(from, to - from));
  _walker->setPosition(positionOf(from));
  _walker->run(engine::moveTo(seconds, positionOf(to)));
}

void ChessRoad::markTarget(std::optional<std::int32_t> grid) {
  // Without a grid the marker is hidden, so the position taken from grid 0 does not show.
  _marker->setVisible(grid.has_value())->setPosition(positionOf(grid.value_or(0)));
  // The old pulse is stopped first; otherwise each new target would add another endless action to
  // the same sprite.
  _marker->stopActions();
  if (grid) _marker->run(forever(sequence({scaleTo(0.35, 1.1f), scaleTo(0.35, 1)})));
}

void ChessRoad::playEffect(std::string_view name, std::int32_t grid, BoardPoint offset) {
  const bool isBlast = name == "blast";
  auto effect = make<Sprite>(isBlast ? look::explosion(0) : look::board::burst(200));
  // The callback holds a plain pointer to the sprite, which is enough because it is the sprite's
  // own action that calls it.
  const auto showFrame = [sprite = effect.get()](double frame) {
    sprite->setPicture(look::explosion(int(frame)));
  };
  effect->setPosition(positionOf(grid) + Point{offset.x, offset.y});
  // A blast steps through its frames from 0 to the last; other effects turn by 60 and grow to 1.3.
  // Either way the sprite removes itself after effectSeconds, so the caller has nothing to clean
  // up.
  effect->run(
      sequence({isBlast ? change(effectSeconds, 0, look::explosionFrames - 1, showFrame)
                        : together({rotateBy(effectSeconds, 60), scaleTo(effectSeconds, 1.3f)}),
                removeSelf()}));
  _board->add(effect, aboveCells);
}

}  // namespace kite
