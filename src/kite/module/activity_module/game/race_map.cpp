/*
 * Draws the race from a RaceView, which it keeps by reference and which must outlive it. refresh()
 * makes the boat nodes match the view's boats and ends in follow(), which makes no boats and only
 * moves and updates those that stand. follow() looks up each shown lane in the view, so refresh()
 * has to run before the next follow() once a boat has left. Sea, strip and boats hang on one node
 * that is shifted by the view's offset, and a touch changes that offset only through the view.
 */
#include "kite/module/activity_module/game/race_map.h"

#include "kite/kit/parts/people.h"
#include "kite/kit/screen/player_card.h"
#include "look/festive/race.h"
#include "look/widgets/panel.h"

namespace kite::activity {

using namespace engine;
namespace festive = look::festive;

// The bonus is a fraction: 0.125 becomes 12.5 and is rounded to 13 before it is formatted.
std::string speedText(double bonus) { return propertyValueText(2, std::round(bonus * 100)); }

const char* skillIcon(std::int32_t skill) {
  return skill == Frost  ? "snowflake-2"
         : skill == Stun ? "knocked-out-stars"
                         : "fast-forward-button";
}
int skillQuality(std::int32_t skill) { return skill == Frost ? 3 : skill == Stun ? 4 : 5; }

// A boat's position is that of its stern. The name goes before it, and the effects lie over the
// deck.
class RaceMap::Boat final : public Node {
 public:
  Boat(int lane, const RaceView::Boat& boat, bool isOwn) {
    const auto& [width, tall] = festive::raceBoatSize;
    constexpr float wake = 190, plateHeight = 28, headSide = 34;
    auto foam = make<Sprite>(festive::raceWake(wake));
    foam->setAnchor(1, 0.5f)->setPosition(26, -14);
    add(foam);
    auto hull = make<Sprite>(festive::raceBoat(lane));
    hull->setPosition(width / 2, 0);
    // Only the hull bobs. The boat node itself stays free for follow() to place, and the two moves
    // cancel out, so the hull doesn't drift.
    hull->run(forever(sequence({moveBy(0.7, {0, 2}), moveBy(0.7, {0, -2})})));
    add(hull, 1);
    auto number = stack({make<Sprite>(festive::laneNumber(lane, 26)),
                         make<Label>(std::to_string(lane), look::outlinedText(16))});
    constexpr float longestName = 74;
    const auto style = look::fitted(
        boat.name, look::bodyText(15, isOwn ? look::palette::brass3 : look::palette::ice),
        longestName);
    auto plate = look::pill(
        {number, make<Label>(boat.name, style), playerHead({.head = boat.head}, headSide)},
        plateHeight);
    plate->giveSize(plate->wantedSize(unlimited));
    plate->setAnchor(1, 0.5f)->setPosition(-4, 2);
    add(plate, 2);
    _effects->setPosition(width * 0.55f, tall * 0.4f);
    add(_effects, 3);
    setSize({width, tall});
    setAnchor(0, 0);
    // The id is copied, as a tap may come long after the view's boat has changed or gone. A boat
    // with an id of 0 or below ignores taps.
    const auto look = [id = boat.roleId] {
      if (id > 0) lookAtPlayer(id);
    };
    onTap(*hull, look, {.look = TapStyle::Look::None});
    onTap(*plate, look, {.look = TapStyle::Look::None});
  }

  void showEffects(const std::vector<std::int32_t>& skills) {
    // follow() calls this for each boat every time. Without the comparison the signs would be
    // rebuilt at once and their pulse would never get past its start.
    if (_skills == skills) return;
    _skills = skills;
    _effects->removeChildren();
    for (float x = 0; auto skill : skills) {
      auto sign = make<Sprite>(
          look::icon(skillIcon(skill), 30,
                     {look::shades(look::qualityColors(skillQuality(skill)).light), 2, 1}));
      sign->setPosition(x, 0);
      sign->run(forever(sequence({scaleTo(0.5, 1.15f), scaleTo(0.5, 1)})));
      _effects->add(sign);
      x += 32;
    }
  }

 private:
  const NodeRef _effects = make<Node>();
  std::vector<std::int32_t> _skills;
};

RaceMap::RaceMap(RaceView& view, const RaceRules& rules, Size size)
    : Node(size), _view(view), _rules(rules) {
  setClipped(true);
  _map->setAnchor(0, 0);
  for (auto& sea : _sea) {
    sea = make<Sprite>();
    sea->setAnchor(0, 0);
    _map->add(sea);
  }
  add(_map);
  constexpr float laneHeight = 62;
  _ownLane = make<Fill>(Size{size.width, laneHeight}, Color::hex(0xFFC93F, 0.16));
  _ownLane->setAnchor(0, 0.5f)->setVisible(false);
  _map->add(_ownLane, 1);
  // Ending and cancelling both let go, so a touch that is broken off doesn't leave the view
  // grabbed.
  listen({.began =
              [this](auto&) {
                _view.grab();
                return true;
              },
          .moved = [this](const Touch& touch) { _view.drag(touch.moved().x); },
          .ended = [this](auto&) { _view.letGo(); },
          .cancelled = [this](auto&) { _view.letGo(); }});
  follow();
}

// Boat is only declared in the header. The map of references to it is destroyed here, where the
// type is complete.
RaceMap::~RaceMap() = default;

void RaceMap::refresh(std::int64_t ownId) {
  _ownLane->setVisible(false);
  std::erase_if(_boats, [this](auto& shown) {
    const bool isGone = !_view.boats().contains(shown.first);
    // The parent node holds the boat too, so erasing the map entry alone would leave it on the
    // screen.
    if (isGone) shown.second->remove();
    return isGone;
  });
  for (const auto& [lane, boat] : _view.boats()) {
    const bool isOwn = boat.roleId == ownId;
    auto& shown = _boats[lane];
    // The node's name carries the role id. When another player takes over the lane, the old boat
    // goes and a new one is made with the right name, head and colour.
    if (shown && shown->name() != "boat" + std::to_string(boat.roleId)) {
      shown->remove();
      shown = nullptr;
    }
    if (!shown) {
      shown = make<Boat>(lane, boat, isOwn);
      shown->setName("boat" + std::to_string(boat.roleId));
      // The strip of the player's lane has order 1, so a boat in lane 1, with order 2, already
      // lies over it.
      _map->add(shown, 1 + lane);  // the nearer lanes lie on top
    }
    shown->setVisible(boat.isShown);
    if (isOwn && boat.isShown)
      _ownLane->setVisible(true)->setPosition(-_view.offset(), laneAt(lane));
  }
  follow();
}

void RaceMap::follow() {
  showSea();
  _map->setPosition(_view.offset(), 0);
  // The strip is one screen wide and moves with the map, so it takes the opposite shift: at an
  // offset of -300 it stands at 300 in the map and thus at 0 on the screen.
  _ownLane->setPosition(-_view.offset(), _ownLane->position().y);
  for (auto& [lane, shown] : _boats) {
    const auto& boat = _view.boats().at(lane);
    shown->setPosition(boat.x, laneAt(lane));
    shown->showEffects(boat.effects);
  }
}

// Two sprites take turns: one shows the screen that is scrolled to, the other the next one.
void RaceMap::showSea() {
  const float width = size().width;
  // With a width of 640 and an offset of -1500 the first tile is 2, so tiles 2 and 3 lie in
  // sprites 0 and 1. On reaching tile 3, sprite 1 stays as it is and only sprite 0 is redrawn, as
  // tile 4.
  const int first = int(std::floor(-_view.offset() / width));
  for (int tile : {first, first + 1}) {
    const auto at = std::size_t(tile % 2);
    if (_tiles[at] == tile) continue;
    _tiles[at] = tile;
    const auto [start, finish, y] = raceLane(1, _rules);
    festive::RaceSea sea{.size = size(), .slant = start - raceLane(raceLanes, _rules).start};
    const float height = size().height;
    // Half the distance between two lanes. With four lanes from 400 down to 100 the distance is
    // 100 and the half 50. At a height of 575 the buoy lines then lie at 125, 225, 325 and 425,
    // measured from the other edge, and the extra one closes the last lane at 525.
    const float half = (laneAt(1) - laneAt(raceLanes)) / float(raceLanes - 1) / 2;
    for (int lane = 1; lane <= raceLanes; ++lane) sea.buoys.push_back(height - laneAt(lane) - half);
    sea.buoys.push_back(height - laneAt(raceLanes) + half);
    const float bow = festive::raceBoatSize.width;
    const auto kind = seaTile(tile, _rules.screens);
    sea.shore = kind == SeaTile::Start  ? festive::Shore::Start
                : kind == SeaTile::Open ? festive::Shore::Open
                                        : festive::Shore::Beach;
    // The bow touches the line at the start, and the sand at the finish.
    sea.lineAt = kind == SeaTile::Start ? start + bow : finish + bow / 2 - width * float(tile);
    _sea[at]->setPicture(festive::raceSea(sea));
    _sea[at]->setPosition(width * float(tile), 0);
  }
}

}  // namespace kite::activity
