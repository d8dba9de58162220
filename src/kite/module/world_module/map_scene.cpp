/*
 * Keeps nodes for the part of a tile map that is in view and sends for the data of the place
 * looked at. Each move of the view runs moved(), which lays ground and tiles cell by cell, drops
 * what has gone out of reach and, once the view has gone to another tile, dispatches
 * TO_VIEW_PLAYERS. When new data is there, showObjects() or redraw() walks the laid tiles, and
 * showTile() rebuilds only those whose summary text has changed. Taps on figures and plates go
 * straight to openTile(), taps on the ground first through ownerOf(). enter() has to run when the
 * scene comes onto the screen, for until then moved() asks for nothing.
 */
#include "kite/module/world_module/map_scene.h"

#include "engine/sprite.h"
#include "kite/kit/angles.h"
#include "kite/kit/parts/honors.h"
#include "kite/kit/text/typed_text.h"
#include "kite/kit/world_pixels.h"
#include "kite/manager/world/world_manager.h"
#include "kite/module/world_module/map_kinds.h"
#include "kite/module/world_module/march_layer.h"
#include "kite/module/world_module/missile_layer.h"
#include "look/scenery/motion.h"
#include "look/scenery/world.h"
#include "look/widgets/button.h"
#include "look/widgets/panel.h"

namespace kite {

using namespace engine;
using namespace WorldUtil;

namespace {

// Flat marks lie just above the ground and below whatever stands on the map; the node that catches
// touches lies one below the ground.
constexpr int groundOrder = -Scene::aboveObjects, marksOrder = groundOrder + 1;
constexpr Size touchedSize{116, 76};  // of an object

// The map is a diamond on the screen: a growing x leads right and down, a growing y left and down.
// Its four corner tiles therefore give the outermost points.
Rect areaOf(const TileMap& tiles) {
  const int lastX = tiles.width() - 1, lastY = tiles.height() - 1;
  const float left = look::worldPoint(0, lastY).x, right = look::worldPoint(lastX, 0).x;
  const float bottom = look::worldPoint(lastX, lastY).y, top = look::worldPoint(0, 0).y;
  constexpr float margin = 600;  // every tile can come to the middle of the screen
  return {left - margin, bottom - margin, right - left + 2 * margin, top - bottom + 2 * margin};
}

// The cells of a grid that an area touches: the first column and row, and the last ones.
Rect cellsOf(Rect area, float side, float around) {
  // Rounds down rather than towards zero, so that points left of or below the origin get cells of
  // their own: with a side of 96, -10 is in cell -1, not 0.
  const auto cell = [=](float at) { return std::floor(at / side); };
  // The width and height of this result hold the last column and row, not a size. From x = 100
  // with a width of 300, a side of 96 and 180 around, the columns run from -1 to 6.
  return {cell(area.x - around), cell(area.y - around), cell(area.x + area.width + around),
          cell(area.y + area.height + around)};
}

// Takes the touches that no object wants.
struct Everywhere final : Node {
  bool hit(Point) const override { return true; }
};

// showTile() redraws an object only when this text differs from the one before, so whatever
// figureOf() or plateOf() newly draws has to be added here as well.
std::string summaryOf(const MapObject& object, const MapLook& look) {
  return std::to_string(object.id) + '/' + std::to_string(object.lv) + '/' +
         std::to_string(look.variant * 100 + look.tiles * 2 + look.isShielded) +
         colorCode(look.color) + look.name + '/' + look.sign + '/' + look.status + '/' +
         std::to_string(look.titleId);
}

NodeRef figureOf(const MapLook& shown) {
  auto figure = make<Node>(touchedSize);
  const Point middle{touchedSize.width / 2, touchedSize.height / 2};
  // The anchor of each picture is its foot on the tile, so pictures of different sizes all meet in
  // the middle of the box. Later parts cover earlier ones: ring, figure, shield, sign, title.
  const auto stand = [&](const look::Art& art, bool moves) {
    auto part = moves ? look::standing(art) : make<Sprite>(art.picture);
    part->setAnchor(art.anchor.x, art.anchor.y)->setPosition(middle);
    figure->add(part);
  };
  if (shown.tiles > 0) stand(look::worldRing(shown.color, shown.tiles), false);
  stand(shown.art(), shown.tiles > 0);  // flags wave only on what concerns the player
  if (shown.isShielded) stand(look::worldShield(), false);
  if (!shown.sign.empty()) {
    auto sign = make<Sprite>(look::icon(shown.sign, 28, {look::shades(shown.signColor), 2, 2}));
    sign->setPosition(middle + Point{40, 28});
    figure->add(sign);
  }
  if (auto title = titleIcon(shown.titleId, TitleSize::Full, 26)) {
    title->setSize(title->wantedSize(240));
    // At 38 + 64 = 102 the title stands above the box, which is 76 high. It is named so that
    // showTile() can find it and make it answer taps of its own.
    title->setName("title")->setPosition(middle + Point{0, 64});
    figure->add(title);
  }
  return figure;
}

NodeRef plateOf(const MapObject& object, const MapLook& shown) {
  NodeRef line;
  // An object without a name is known by its level alone. One with a ring gets a plate with a
  // background, and the many others a bare line of text.
  if (shown.name.empty()) {
    line = make<Label>(getLang("codeWord_132", object.lv), look::outlinedText(16));
  } else if (shown.tiles == 0) {  // one picture, since a view may hold hundreds of them
    auto label = make<Label>("", look::outlinedText(16, shown.color));
    // A level of 0 means that there is none to show; its piece is then empty and the name stands
    // alone.
    label->setPieces(
        {{.text = object.lv > 0 ? std::to_string(object.lv) + "  " : "", .color = COLOR_5},
         {.text = getStringByNum(shown.name, 24)}});
    line = label;
  } else {
    auto level = make<Label>(std::to_string(object.lv), look::bodyText(16, COLOR_5));
    auto name = make<Label>(getStringByNum(shown.name, 24), look::bodyText(16, shown.color));
    line = look::inset(
        {}, {row({.gap = 6, .padding = {10, 3}}, {object.lv > 0 ? level : nullptr, name})});
  }
  if (shown.status.empty()) return line;
  return column({.gap = 1}, {line, make<Label>(shown.status, look::outlinedText(14, COLOR_5))});
}

NodeRef decorationOf(std::int32_t id, std::int32_t pos) {
  const auto* row = config<ZhuangShiWuCfg>().find(id);
  if (!row || row->leixing == row->Sea) return nullptr;  // the ground shows the sea
  // The ids of borders are compared before the kind of the row, so they become rings whatever
  // their row says; the rest is land or mountains by its kind.
  const auto art = id == MapEdge               ? look::worldRing(look::palette::steel3)
                   : id == NoMansLandBorder    ? look::worldRing(look::palette::red)
                   : id == SafeMineBorder      ? look::worldRing(look::palette::green)
                   : row->leixing == row->Land ? look::worldIslet(row->kuan)
                                               : look::worldMountains(row->kuan);
  const auto [x, y] = numToTile(pos);
  auto node = look::standing(art);
  // pos is the tile with the lowest coordinates, and the picture belongs in the middle of all it
  // covers: a width of 3 shifts it by 1 tile, a width of 2 by half a tile, which is why the
  // division is by 2.0.
  node->setPosition(look::worldPoint(x + (row->kuan - 1) / 2.0, y + (row->gao - 1) / 2.0));
  if (id == NoMansLandBorder) {
    // Sets the opacity from the shared frame again and again, so all these borders pulse together:
    // 130 at frame 6, 180 at frame 4 or 8.
    node->run(forever(call([&mark = *node] {
      mark.setOpacity(130 + 25 * std::abs(WorldManager::getNoManLandFrame() - 6));
    })));
  }
  // Flat things must never cover a figure, so they lie with the marks. Blocking ones are sorted by
  // depth among the objects, to hide what is behind them and be hidden by what is in front.
  const bool isFlat = row->leixing != row->Blocking || id >= SafeMineBorder;
  node->setOrder(isFlat ? marksOrder : Scene::depth(node->position()));
  return node;
}

}  // namespace

MapScene::MapScene(int sceneId)
    : Scene(areaOf(tilesOf(sceneId)), {0.6f, 1.25f}),
      _id(sceneId),
      _marches(make<MarchLayer>(view())) {
  auto ground = make<Everywhere>();
  // The tap that closes a ring opens no other one.
  ground->listen({.began = [](auto&) { return !isOpen<MapCircleMod>(); },
                  .ended =
                      [this](const Touch& touch) {
                        const Point way = touch.moved();
                        // A touch that has wandered further than 10 was a drag: (6, 8) is exactly
                        // 10 and still a tap, (8, 8) is not.
                        if (std::hypot(way.x, way.y) > 10 || view().pinched()) return;
                        // The view can look beyond the edge of the map, so the tile under the
                        // finger need not exist and is checked first.
                        const Tile tile = pixToTile(objects().fromScreen(touch.at));
                        if (tilesOf(_id).contains(tile))
                          openTile(ownerOf(tileToNum(tile.x, tile.y)));
                      }});
  objects().add(ground, groundOrder - 1);
  objects().add(_marches, aboveObjects + 1);
  objects().add(missileLayer(), aboveObjects + 2);
  objects().add(_refugees, aboveObjects);
  view().onMove([this] { moved(); });
  // Moves up to here lay ground and tiles but send no request, as _askedFor is noTile until
  // enter().
  view().lookAt(numToPix(the<WorldManager>().getHomePos(_id)));
}

// Defined here and not in the header, where MarchLayer is only declared and could not be
// destroyed.
MapScene::~MapScene() = default;

// A ring blinks where a link has led, since several things may stand close to each other.
void MapScene::goTo(Point tile, double seconds) {
  // A link may name a tile off the map; the nearest one on it is shown instead.
  const auto [x, y] = tilesOf(_id).nearestOnMap({fitted<int>(tile.x), fitted<int>(tile.y)});
  const Point middle = look::worldPoint(x, y);
  view().lookAt(middle, seconds);
  // Only one destination is marked at a time, even if the next link follows before the last ring
  // has faded.
  if (auto* former = objects().child("destination")) former->remove();
  constexpr int tiles = 2;  // what stands there would hide a smaller one
  auto ring = look::standing(look::worldRing(look::palette::brass1, tiles));
  ring->setName("destination")->setPosition(middle);
  ring->setOpacity(0);
  // Asked only half a second after the view has arrived, since before the journey the map may not
  // know what stands there. Over empty ground the ring stays invisible. ownerOf() lets a tile at
  // the edge of a city count as the city.
  const auto markOnlyThings = call([this, pos = tileToNum(x, y), &ring = *ring] {
    ring.setVisible(the<WorldManager>().view.objectAt(ownerOf(pos), _id).has_value());
  });
  // Blinks twice, stays a moment and removes itself, 3.6 seconds after the view has arrived.
  ring->run(sequence({wait(seconds + 0.5), markOnlyThings, fadeIn(0.3), fadeOut(0.4), fadeIn(0.4),
                      fadeOut(0.4), fadeIn(0.4), wait(0.8), fadeOut(0.4), removeSelf()}));
  objects().add(ring, marksOrder);
}

void MapScene::enter() {
  the<WorldManager>().marches.clearAllXingJun();  // they are those of another map, or old
  // Forgetting the tile makes askForView() ask even if the view is still where it was on the last
  // visit.
  _askedFor = noTile;
  askForView();
  redraw();
  if (_id == WORLD_SCENE) greet();
}

std::int32_t MapScene::tileAt(Point point) const {
  // The margin around the map lets the focus lie off it, and tileToNum() should get a real tile.
  const auto [x, y] = tilesOf(_id).nearestOnMap(pixToTile(point));
  return tileToNum(x, y);
}

void MapScene::moved() {
  constexpr double settling = 0.2;
  constexpr int farAway = 6;  // tiles; on a long drag the view does not wait for its end
  layGround();
  layTiles();
  // Moves within the tile last asked for need no new data.
  if (_askedFor == noTile || tileAt(view().focus()) == _askedFor) return;
  // 7 tiles from the last request a new one goes out at once; up to 6 it waits for the view to
  // settle. The focus is read again when the wait is over, so the request is for where the view is
  // by then.
  if (getTileDistance(tileAt(view().focus()), _askedFor) > farAway) return askForView();
  view().run(sequence({wait(settling), call([this] { askForView(); })}), "settle");
}

void MapScene::askForView() {
  // Stores the new tile while comparing it with the old one, so a second call for the same tile
  // dispatches nothing.
  if (std::exchange(_askedFor, tileAt(view().focus())) != tileAt(view().focus()))
    dispatchEvent(EventName::TO_VIEW_PLAYERS{view().focus()});
}

void MapScene::layGround() {
  constexpr float side = look::worldGroundSide;
  const Rect cells = cellsOf(view().seen(), side, side / 2);
  // Most moves stay within the same cells and end here, which keeps dragging cheap.
  if (std::exchange(_laidGround, cells) == cells) return;
  const int left = int(cells.x), bottom = int(cells.y);
  const int right = int(cells.width), top = int(cells.height);
  std::erase_if(_ground, [&](auto& each) {
    const auto [column, row] = each.first;
    if (column >= left && column <= right && row >= bottom && row <= top) return false;
    // The scene holds the sprite as well, so dropping the entry alone would leave it on the map.
    each.second->remove();
    return true;
  });
  const auto* scene = config<ChangJingCfg>().find(_id);
  for (int column = left; column <= right; ++column) {
    for (int row = bottom; row <= top; ++row) {
      // A new cell gets an empty entry here and is filled below; a cell that is still in reach
      // keeps its sprite.
      auto& ground = _ground[{column, row}];
      if (ground) continue;
      ground = make<Sprite>(look::worldGround(scene ? scene->seed : 1, column, row));
      ground->setAnchor(0, 0)->setPosition(float(column) * side, float(row) * side);
      objects().add(ground, groundOrder);
    }
  }
}

void MapScene::layTiles() {
  constexpr float step = 96, around = 180;  // a city reaches that far from its tile
  const Rect cells = cellsOf(view().seen(), step, around);
  if (std::exchange(_laidTiles, cells) == cells) return;
  // Back from cells to pixels. The last cell belongs to the area, hence the + 1: columns -1 to 6
  // are 8 cells, 768 wide.
  const Rect area{cells.x * step, cells.y * step, (cells.width - cells.x + 1) * step,
                  (cells.height - cells.y + 1) * step};
  for (auto each = _tiles.begin(); each != _tiles.end();) {
    if (area.contains(numToPix(each->first))) {
      ++each;
      continue;
    }
    clearTile(each->first, each->second);
    // clearTile() takes away the object only. The decoration belongs to the tile and goes when the
    // tile does.
    if (each->second.decoration) each->second.decoration->remove();
    each = _tiles.erase(each);
  }

  const auto& tiles = tilesOf(_id);
  const float right = area.x + area.width, top = area.y + area.height;
  // On the diamond the lowest x is at the top left of the area and the lowest y at the top right;
  // the highest x is at the bottom right and the highest y at the bottom left.
  const Tile first = tiles.nearestOnMap({pixToTile({area.x, top}).x, pixToTile({right, top}).y});
  const Tile last =
      tiles.nearestOnMap({pixToTile({right, area.y}).x, pixToTile({area.x, area.y}).y});
  for (int x = first.x; x <= last.x; ++x) {
    for (int y = first.y; y <= last.y; ++y) {
      const auto pos = tileToNum(x, y);
      // The range of tiles spans a diamond larger than the area, so its corners are left out one
      // by one. Tiles already laid are kept.
      if (!area.contains(numToPix(pos)) || _tiles.contains(pos)) continue;
      // The entry is made even if nothing stands there: showObjects() visits only tiles with an
      // entry, and this one may get an object when data arrives.
      auto& shown = _tiles[pos];
      if ((shown.decoration = decorationOf(tiles.decorationAt(pos), pos)))
        objects().add(shown.decoration, shown.decoration->order());
      showTile(pos, shown);
    }
  }
}

void MapScene::showObjects() {
  for (auto& [pos, shown] : _tiles) showTile(pos, shown);
  showRefugees();
}

void MapScene::redraw() {
  showObjects();
  _marches->show();
}

void MapScene::clearTile(std::int32_t pos, ShownTile& shown) {
  // The plate doubles as the sign that an object is drawn; showTile() gives one to every figure it
  // puts.
  if (!shown.plate) return;
  take(pos);
  std::exchange(shown.plate, nullptr)->remove();
  // An empty text equals no summary, so the next object on this tile is drawn in any case.
  shown.look.clear();
}

void MapScene::showTile(std::int32_t pos, ShownTile& shown) {
  const auto object = the<WorldManager>().view.objectAt(pos, _id);
  // An object that has marched off or been destroyed leaves no data, and its nodes go with it.
  if (!object) return clearTile(pos, shown);
  const MapLook wanted = mapKind(object->type).look(*object);
  auto summary = summaryOf(*object, wanted);
  if (summary == shown.look) return;
  clearTile(pos, shown);
  shown.look = std::move(summary);

  // Keeps the position, not the object, so a tap opens what stands there at that moment.
  const auto tapped = [this, pos] {
    if (!view().pinched()) openTile(pos);
  };
  auto figure = figureOf(wanted);
  figure->setName("tile" + std::to_string(pos))->setPosition(numToPix(pos));
  onTap(*figure, tapped, {.look = TapStyle::Look::Bright});
  if (auto* title = figure->child("title")) onTap(*title, tapped, {.look = TapStyle::Look::Bright});
  put(pos, figure);

  shown.plate = plateOf(*object, wanted);
  // The plate hangs by its upper edge, 28 below the middle of the tile, or 84 below for an object
  // that covers more tiles.
  shown.plate->setAnchor(0.5f, 1)->setPosition(numToPix(pos) -
                                               Point{0, wanted.tiles > 1 ? 84.f : 28.f});
  onTap(*shown.plate, tapped, {.look = TapStyle::Look::Bright});
  objects().add(shown.plate, aboveObjects);
}

// A city or a world boss also stands on the tiles around its own.
std::int32_t MapScene::ownerOf(std::int32_t pos) const {
  const auto& known = the<WorldManager>().view;
  // What stands on the tile itself comes before a large neighbour.
  if (known.objectAt(pos, _id)) return pos;
  const auto [x, y] = numToTile(pos);
  for (int besideX = x - 1; besideX <= x + 1; ++besideX) {
    for (int besideY = y - 1; besideY <= y + 1; ++besideY) {
      const auto beside = tileToNum(besideX, besideY);
      const auto object = known.objectAt(beside, _id);
      // Only objects of more than one tile reach over: with a city on (11, 9), a tap on the empty
      // tile (10, 10) gives the city, while an ordinary base there would leave the tile to itself.
      if (object && mapKind(object->type).look(*object).tiles > 1) return beside;
    }
  }
  return pos;
}

void MapScene::openTile(std::int32_t pos) {
  const auto& known = the<WorldManager>().view;
  const auto object = known.objectAt(pos, _id);
  // An empty tile is worth a ring only if a base could stand on it.
  if (!object && !tilesOf(_id).admitsBase(pos)) return;
  // A kind with a tapped function of its own handles the whole tap, and no ring opens.
  if (object && mapKind(object->type).tapped) return mapKind(object->type).tapped(*object);
  const auto* mine = known.getViewMine(pos, _id);
  if (auto* greeting = objects().child("greeting")) greeting->remove();
  open(MapCircleMod{.pos = pos, .info = object, .power = mine ? mine->left : 0}, Reopen::Yes);
}

void MapScene::showRefugees() {
  if (_id != WORLD_SCENE) return;
  auto& world = the<WorldManager>();
  // Set before the list is compared, since the base can move while the refugees stay the same.
  _refugees->setPosition(numToPix(world.getSelfPos()));
  const std::vector ids(world.getNanMingList().begin(), world.getNanMingList().end());
  if (std::exchange(_refugeeIds, ids) == ids) return;
  _refugees->removeChildren();
  for (const auto id : ids) {
    const auto* row = config<NanMinCfg>().find(id);
    // An id without a row in the config has no angle to stand at and gets no tent.
    if (!row) continue;
    auto tent = look::roundButton(
        "camping-tent", [id] { the<WorldManager>().reqRefugeeReward(id); }, look::ButtonKind::Green,
        56);
    // The tents stand on a circle of 92 around the base, each at the angle of its row.
    tent->setName("refugees")->setPosition(getPointByDistanceAndAngle({}, 92, row->angle));
    _refugees->add(tent);
  }
}

void MapScene::greet() {
  const auto words = WorldManager::getCommanderContent();
  if (words.empty()) return;
  auto bubble = look::inset({.padding = {12, 6}}, {make<Label>(words, look::bodyText(16))});
  bubble->setAnchor(0.5f, 0)->setPosition(numToPix(the<WorldManager>().getSelfPos()) +
                                          Point{0, 52});
  bubble->run(sequence({wait(2.5), fadeOut(0.4), removeSelf()}));
  // Must come before the new bubble is added, because both go by the same name.
  if (auto* former = objects().child("greeting")) former->remove();
  objects().add(bubble->setName("greeting"), aboveObjects + 2);
}

}  // namespace kite
