#pragma once
#include "engine/sprite.h"
#include "kite/rule/arena/board.h"

namespace kite {

// A member's figure below a plate with head and name. It stands on its position.
class ChessPiece final : public engine::Node {
 public:
  struct Member {
    std::int64_t roleId = 0;
    std::string name;
    std::optional<std::int32_t> head;  // none: the plate stands for several members
  };
  void show(Member member, PieceFacing facing);
  void face(PieceFacing facing);
  void redraw();  // with the skin that is worn now
  void recoil();  // as it fires

 private:
  Member _member;
  PieceFacing _facing;
  engine::Node* _figure = nullptr;
};

// One grid of the road: its stone, its item or trap, and whoever stands on it.
class ChessCell final : public engine::Node {
 public:
  ChessCell(std::int32_t grid, std::function<void()> itemTapped);

  void updateCell(const BfGridInfo& record);
  ChessPiece& occupant() const { return *_occupant; }
  void startFadeAction();
  void blink();

 private:
  void showItem(std::int32_t itemId);

  const std::int32_t _grid;
  const std::function<void()> _itemTapped;
  const engine::NodeRef _ground = engine::make<engine::Node>();
  const engine::Ref<ChessPiece> _occupant = engine::make<ChessPiece>();
};

// Whom a grid shows: the player, or else the last member to arrive there. None if it is empty.
std::optional<ChessPiece::Member> shownOn(const BfGridInfo& record);
int qualityOfBoardItem(const DaFuWengItemCfg& item);  // the color of its stone

}  // namespace kite
