#pragma once
#include "engine/scroll.h"
#include "kite/module/arena_module/board/chess_cell.h"

namespace kite {

// The board with all its cells. It is scaled to the height of its room and scrolls sideways.
class ChessRoad final : public engine::Scroll {
 public:
  explicit ChessRoad(const std::function<void(std::int32_t grid)>& itemTapped);

  void redraw(const BfGridInfo& record);
  void redrawFigures();
  ChessCell* cell(std::int32_t grid) const;  // null for a grid that is not on the road
  void scrollToGrid(std::int32_t grid, double seconds = 0);
  void keepInView(std::int32_t grid, double seconds);  // scrolls only if it is near an edge

  // The piece that is moving. It is hidden while none is.
  ChessPiece& walker() const { return *_walker; }
  void walk(const ChessPiece::Member& member, std::int32_t from, std::int32_t to, double seconds);
  void markTarget(std::optional<std::int32_t> grid);
  // "blast" is an explosion; any other name a burst of light.
  static constexpr double effectSeconds = 0.5;
  void playEffect(std::string_view name, std::int32_t grid, BoardPoint offset = {});

 private:
  engine::Size contentSize(float widest) override;
  void layout() override;
  float boardScale() const;

  const engine::NodeRef _board;
  std::map<std::int32_t, engine::Ref<ChessCell>> _cells;
  const engine::Ref<ChessPiece> _walker = engine::make<ChessPiece>();
  const engine::Ref<engine::Sprite> _marker;
  std::optional<std::int32_t> _firstShown;  // it is scrolled to once the road has a size
};

}  // namespace kite
