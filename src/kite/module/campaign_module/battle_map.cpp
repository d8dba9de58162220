/*
 * Lays out the battles of a chapter as cells on a sheet that scrolls sideways, joined by ways,
 * with landmarks and painted ground. The constructor creates the nodes without places; layout()
 * finds the scale from the height of the room, and arrange() then turns map points into screen
 * points. Cells, ways and the first sites of the theatre share one index, and the sites of the
 * landmarks come after them, so what is added must keep that order. lookAt() and openWay() move
 * the map later on.
 */
#include "kite/module/campaign_module/battle_map.h"

#include <numbers>

#include "kite/config/campaign/scenery.h"
#include "look/scenery/landmarks.h"
#include "look/scenery/motion.h"
#include "look/scenery/world.h"

namespace kite {

using namespace engine;

// Chevrons from one stronghold to the next: dull, or in color as far as the way is open.
class BattleMap::Way final : public Node {
 public:
  // The anchor is the middle of the left edge, so the way turns about the point it starts from.
  explicit Way(Color color) : _color(color) { setAnchor(0, 0.5f); }
  void span(Point from, Point to) {
    const Point way = to - from;
    setPosition(from)->setSize({std::hypot(way.x, way.y), 22});
    // The angle is given in degrees with its sign turned: a way from (0, 0) to (0, 100) has an
    // atan2 of 90 degrees and gets -90.
    setRotation(-std::atan2(way.y, way.x) * 180 / std::numbers::pi_v<float>);
  }
  void draw(Pen& pen) const override {
    // Chevrons start 52 from the first end and stop 52 short of the other, so a way of 104 or less
    // shows none. With a length of 200 they stand at 52, 74, 96, 118 and 140; with lit at 0.5
    // those below 100, the first three, have the color.
    constexpr float step = 22, clear = 52;
    const auto [length, breadth] = size();
    for (float x = clear; x < length - clear; x += step)
      pen.picture(_chevron, {x, 0, 19, breadth},
                  x < length * lit ? _color : look::palette::ice.fade(0.6));
  }
  double lit = 0;

 private:
  const PictureRef _chevron = look::marchChevron();
  const Color _color;
};

BattleMap::BattleMap(const ChapterInfo& chapter, const Taps& taps) {
  auto sheet = make<Node>(), ground = make<Node>(), lock = make<Node>();
  auto scroll = make<Scroll>(sheet, ScrollStyle{.axes = Axes::Horizontal, .bounce = false});
  _sheet = sheet.get(), _ground = ground.get(), _lock = lock.get(), _scroll = scroll.get();
  sheet->add(ground);
  sheet->listen({.began = [touched = taps.ground](auto&) { return touched(), false; }});
  lock->setVisible(false)->listen({});
  add(scroll);
  add(lock);

  if (const auto* row = config<ZhangJieCfg>().find(chapter.chapterId))
    _theatre.landscape = look::Landscape(row->tupian);
  // The index of the last battle of the main line. It is -1 for the first battle, which has no way
  // leading to it, and branches don't change it, so the main line goes on from its own battle.
  int before = -1;
  for (const auto& entry : mainLine(chapter)) {
    addCell(entry, before, taps);
    before = int(_cells.size()) - 1;
    // The branch of this battle, and the branch of that branch.
    while (const auto* row = battleCfg(_cells.back()->id())) {
      const auto branch = entryOf(chapter, row->zhixian_id);
      if (!branch || !isBranch(row->zhixian_id) || cell(row->zhixian_id)) break;
      addCell(*branch, int(_cells.size()) - 1, taps);
    }
  }
  addLandmarks(chapter.chapterId);
}

void BattleMap::addCell(const BattleEntry& entry, int from, const Taps& taps) {
  const auto id = entry.battle.battleId;
  auto city = make<BattleCityCell>(entry, [tapped = taps.battle, id] { tapped(id); });
  auto way = make<Way>(isBranch(id) ? look::palette::green : look::heldColor);
  // 1 for an open battle and 0 for a closed one; openWay() moves it from there to 1.
  way->lit = entry.open;
  way->setVisible(from >= 0 && city->visible());
  _sheet->add(way, 1);
  // A battle 100 map points lower gets an order 100 higher. The 2 keeps cells above the ways,
  // which have order 1.
  _sheet->add(city, 2 + int(chapterMapSize.y - entry.pos.y));  // the nearer ones in front
  _cells.push_back(city.get());
  _ways.push_back(way.get());
  // The place stays empty until arrange() fills it in.
  _theatre.sites.push_back({{}, city->kind(), from, isBranch(id)});
}

// Landmarks are sites for the ground, so that it rises or opens below them.
void BattleMap::addLandmarks(std::int32_t chapterId) {
  const auto* row = config<BattleMapCfg>().find(chapterId);
  if (!row) return;
  // Entries beyond the shorter of the two lists are left out. A landmark without a model or art is
  // skipped before either list grows, so _landmarks and the sites stay in step.
  for (std::size_t i = 0; i < std::min(row->zsw_list.size(), row->zsw_pos.size()); ++i) {
    const auto* model = config<MoXingCfg>().find(row->zsw_list[i]);
    const auto* landmark = model ? look::landmark(model->path) : nullptr;
    if (!landmark) continue;
    const auto& [x, y, scale, rotation] = row->zsw_pos[i];
    auto node = look::standing(look::landmarkArt(*landmark));
    node->setScale(scale)->setRotation(rotation);
    _sheet->add(node, 2 + int(chapterMapSize.y - y));
    _landmarks.push_back({node.get(), {x, y}});
    _theatre.sites.push_back(
        {{}, landmark->isAfloat ? look::Stronghold::Boats : look::Stronghold::Camp});
  }
}

BattleCityCell* BattleMap::cell(std::int32_t battleId) const {
  const auto found = std::ranges::find(_cells, battleId, &BattleCityCell::id);
  return found == _cells.end() ? nullptr : *found;
}

void BattleMap::layout() {
  const float scale = size().height / chapterMapSize.y;
  // The scale starts at 0, so the first layout with a height arranges the map. Later ones do so
  // only when the scale has changed.
  const bool resized = std::exchange(_scale, scale) != scale;
  if (resized) arrange();
  for (Node* whole : {static_cast<Node*>(_scroll), _lock}) {
    whole->giveSize(size());
    whole->setAnchor(0, 0);
  }
  // Scrolling comes last, since it needs the new scale and the sheet's new width.
  if (resized) _scroll->scrollTo({offsetOf(_middle), 0});
}

Point BattleMap::onScreen(MapPoint place) const {
  return {_fitsScreen ? place.x : std::round(place.x * _scale), std::round(place.y * _scale)};
}

// Only places are scaled, so that pictures and texts stay sharp.
void BattleMap::arrange() {
  _theatre.size = {_fitsScreen ? size().width : std::ceil(chapterMapSize.x * _scale),
                   size().height};
  _sheet->setSize(_theatre.size);
  for (std::size_t i = 0; i < _cells.size(); ++i) {
    auto& site = _theatre.sites[i];
    site.at = onScreen(_cells[i]->getBattleInfo().pos);
    _cells[i]->setPosition(site.at);
    // One pass is enough: a way starts from a cell with a lower index, whose place is already set.
    if (site.from >= 0) _ways[i]->span(_theatre.sites[std::size_t(site.from)].at, site.at);
  }
  for (std::size_t i = 0; i < _landmarks.size(); ++i) {
    const auto& [node, at] = _landmarks[i];
    _theatre.sites[_cells.size() + i].at = onScreen(at);
    node->setPosition(onScreen(at));
  }
  constexpr float strip = 256;  // each is painted when it first comes into view
  _ground->removeChildren();
  // A width of 1000 takes four strips, at 0, 256, 512 and 768.
  for (float left = 0; left < _theatre.size.width; left += strip) {
    auto piece = make<Sprite>(look::theatreGround(_theatre, left, strip));
    piece->setAnchor(0, 0)->setPosition(left, 0);
    _ground->add(piece);
  }
}

void BattleMap::lookAt(MapPoint place, double seconds, std::function<void()> then) {
  // Kept even when there is no scale yet, so that the first layout() scrolls here.
  _middle = place;
  _lock->setVisible(seconds > 0);
  if (_scale > 0) _scroll->scrollTo({offsetOf(place), 0}, seconds);
  const auto arrive = [this, then = std::move(then)] {
    _lock->setVisible(false);
    if (then) then();
  };
  // The glide before this one is stopped, so that its arrival can't unlock the map too early.
  stop("glide");
  seconds > 0 ? run(sequence({wait(seconds), call(arrive)}), "glide") : arrive();
}

void BattleMap::openWay(std::int32_t battleId, double seconds, std::function<void()> then) {
  const auto found = std::ranges::find(_cells, battleId, &BattleCityCell::id);
  // Without such a battle, then is not called.
  if (found == _cells.end()) return;
  Way* way = _ways[std::size_t(found - _cells.begin())];
  way->setVisible(true)->run(
      sequence({change(seconds, way->lit, 1, [way](double part) { way->lit = part; }),
                call(std::move(then))}));
}

}  // namespace kite
