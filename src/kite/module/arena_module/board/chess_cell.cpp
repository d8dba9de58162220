/*
 * Draws one grid of the road and the piece that stands on it. A cell keeps the same two children
 * throughout: the ground, which is rebuilt when the item is shown, and the occupant, which is
 * hidden rather than removed when the grid is empty. One grid record feeds both, first the item
 * and then the member. The piece asks ChessManager for the member's skin while it draws, so a
 * changed skin needs no new record, just another redraw.
 */
#include "kite/module/arena_module/board/chess_cell.h"

#include "kite/config/armory/armory.h"
#include "kite/kit/unit_figure.h"
#include "kite/manager/arena/chess_manager.h"
#include "kite/manager/role/role_manager.h"
#include "look/scenery/board_game.h"

namespace kite {

using namespace engine;

namespace {

// The anchor is a fraction of the picture, so the centre in pixels is divided by the size. Stone
// and flag thus meet at the same point of the ground.
NodeRef onStone(PictureRef picture) {
  using namespace look::board;
  auto sprite = make<Sprite>(std::move(picture));
  sprite->setAnchor(stoneCentre.x / stoneSize.width, stoneCentre.y / stoneSize.height);
  return sprite;
}

NodeRef plateOf(const ChessPiece::Member& member, bool isOwn) {
  auto name = make<Label>(member.name, isOwn ? look::brassText(15) : look::bodyText(15));
  auto plate = stack({.padding = {10, 0}, .height = 26},
                     {grow(make<Sprite>(look::board::namePlate(isOwn))), name});
  auto head = member.head ? portrait(*member.head, 0, 34) : brassIcon("three-friends", 34);
  // The gap of -3 makes head and plate overlap; the higher order keeps the head on top.
  head->setOrder(1);
  auto whole = row({.gap = -3}, {head, plate});
  whole->setSize(whole->wantedSize(Node::unlimited));
  return whole;
}

}  // namespace

// With members {7, 9, 4}, player 9 sees himself, under the name and head that his own role has
// now. Another player sees 4, the last, with no head and a text made from the count 3. The
// record's own name and head are used just for a single member. The check for an empty list must
// come before back().
std::optional<ChessPiece::Member> shownOn(const BfGridInfo& record) {
  const auto& members = record.pList;
  const auto own = the<RoleManager>().getRoleId();
  if (members.empty()) return {};
  if (std::ranges::count(members, own) > 0)
    return {{own, role().jueSeMing, std::int32_t(role().touXiang)}};
  if (members.size() == 1) return {{members.back(), record.bName, record.iconId}};
  return {{members.back(), getLang("chess_0007", members.size())}};
}

int qualityOfBoardItem(const DaFuWengItemCfg& item) {
  switch (item.type) {
    case RewardItem:
      return 5;
    case PowerGainItem:
      return 3;
    case SetbackItem:
    case PowerLossItem:
      return 6;
  }
  // Types not named above share this value. The start, the finish and grids without an item get
  // theirs in showItem.
  return 4;
}

void ChessPiece::show(Member member, PieceFacing facing) {
  _member = std::move(member);
  // A fade from startFadeAction may still be running and would make the new member vanish too.
  // Opacity is reset for the same reason: a finished fade leaves it at 0.
  stopActions();
  setVisible(true)->setOpacity(255);
  face(facing);
}

void ChessPiece::face(PieceFacing facing) {
  _facing = facing;
  redraw();
}

void ChessPiece::redraw() {
  removeChildren();
  // This points to a child that has just been removed. It has to be null before the early return
  // below, since recoil tests it.
  _figure = nullptr;
  const auto skin = the<ChessManager>().getRoleSkin(_member.roleId);
  const auto* unit = config<WuQiCfg>().find(skin);
  if (_member.roleId == 0 || !unit) return;

  const bool isOwn = _member.roleId == the<RoleManager>().getRoleId();
  const auto art =
      look::board::piece(unitModel(unit->leixing, unit->pinzhi), isOwn, _facing.index == 1);
  auto figure = make<Sprite>(art.picture);
  // The painted figures head the other way than an unmirrored facing does.
  figure->setAnchor(art.anchor.x, art.anchor.y)->setScale(float(-_facing.mirror), 1);
  _figure = figure.get();
  add(figure);

  const auto* row = config<DaFuWengMoXingCfg>().find(skin);
  auto plate = plateOf(_member, isOwn);
  // The plate hangs at 72 if the skin has a row whose tag is not TankSkin; a tank, or a skin
  // without a row, gets 58.
  plate->setPosition(0, row && row->tag != TankSkin ? 72 : 58);
  add(plate);
}

void ChessPiece::recoil() {
  if (_figure) _figure->run(repeat(2, sequence({moveBy(0.08, {0, 7}), moveBy(0.12, {0, -7})})));
}

ChessCell::ChessCell(std::int32_t grid, std::function<void()> itemTapped)
    : _grid(grid), _itemTapped(std::move(itemTapped)) {
  setName("grid" + std::to_string(grid));
  add(_ground);
  add(_occupant, 1);
  _occupant->setVisible(false);
  // Shows what is fixed on this grid until the first record comes in.
  showItem(fixedItemOf(grid));
}

void ChessCell::updateCell(const BfGridInfo& record) {
  const auto fixed = fixedItemOf(_grid);
  // A fixed item hides whatever trap the record names.
  showItem(fixed != 0 ? fixed : record.trap());
  if (auto member = shownOn(record))
    _occupant->show(std::move(*member), facingFrom(_grid));
  else
    _occupant->setVisible(false);
}

void ChessCell::showItem(std::int32_t itemId) {
  using namespace look::board;
  const auto* item = config<DaFuWengItemCfg>().find(itemId);
  const bool isStart = _grid == 0, isFinish = _grid == finishGrid();
  // Start and finish win over an item, so a stone there keeps its colour whatever itemId says.
  const int quality = isStart ? 2 : isFinish ? 5 : item ? qualityOfBoardItem(*item) : 1;
  _ground->removeChildren();
  _ground->add(onStone(stone(quality)));
  if (isStart) return _ground->add(onStone(startFlag()));
  if (isFinish) {
    auto chest = make<Sprite>(finishChest());
    chest->setPosition(0, 32);
    return _ground->add(chest);
  }
  if (!item || item->path.empty()) {
    auto style = look::bodyText(17, look::qualityColors(1).dark);
    style.edge = TextStyle::Edge::None;
    return _ground->add(make<Label>(std::to_string(_grid), style));
  }
  auto sign = onStone(stoneSign(item->path, quality));
  auto area = make<Node>(Size{64, 64});
  area->setName("item" + std::to_string(_grid))->setPosition(0, 10);
  sign->setPosition(32, 22);
  area->add(sign);
  // The tap belongs to the sign, so a grid that shows its number, the start or the finish does not
  // react.
  onTap(*area, _itemTapped, {.look = TapStyle::Look::Bright});
  _ground->add(area);
}

void ChessCell::startFadeAction() { _occupant->run(fadeOut(1)); }

// Four rounds of 0.2 seconds; the last action is a fade in, so the cell ends up visible.
void ChessCell::blink() { run(repeat(4, sequence({fadeOut(0.1), fadeIn(0.1)}))); }

}  // namespace kite
