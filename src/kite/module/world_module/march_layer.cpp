/*
 * Shows the marches of a map as lines, with a troop button that moves along each. MarchLayer::show
 * compares the marches in WorldManager with the lines it holds, by player and team, and keeps,
 * replaces or drops them. Between those calls MarchLayer::advance runs as an endless action and
 * moves the troops by the time that is left. Line::advance works out the visible stretch and the
 * covered way that Line::draw then uses, so a line that was never advanced draws nothing. The
 * troop is a child of the layer, not of its line, so both must be added and removed together.
 */
#include "kite/module/world_module/march_layer.h"

#include <numbers>

#include "engine/slant.h"
#include "engine/sprite.h"
#include "kite/event/troop/army.h"
#include "kite/kit/world_pixels.h"
#include "kite/manager/role/install_manager.h"
#include "kite/manager/world/scene_manager.h"
#include "kite/manager/world/world_manager.h"
#include "kite/module/world_module/map_kinds.h"
#include "kite/rule/role/ids.h"
#include "look/widgets/button.h"
#include "look/widgets/panel.h"

namespace kite {

using namespace engine;
using namespace GameDef;

namespace {

bool isConvoy(const XingJunInfo& march) {
  return march.type == TROOP_TRADE || march.type == TROOP_TRADE_BACK;
}

// Only the attack that an alarm warns of is hostile, not every march of that player.
Relation relationOf(const XingJunInfo& march) {
  const auto relation = relationTo(march.playerId, march.junTuanId);
  if (relation != Relation::Hostile) return relation;
  const auto& garrisons = the<WorldManager>().garrisons;
  const auto& alarms = garrisons.getAlarmList(toServerSceneId(the<SceneManager>().getSceneId()));
  return std::ranges::count(alarms, march.teamId, &AlarmInfo::troopId) > 0 ? relation
                                                                           : Relation::Other;
}

// The order of the checks decides: a hostile troop on its way back gets the return arrow, not the
// swords. Otherwise the first unit gives the icon, and the tank stands in when there is no unit or
// it has no icon.
std::string iconOf(const XingJunInfo& march, Relation relation) {
  if (isConvoy(march)) return "cargo-ship";
  if (march.type == TROOP_RETURN) return "return-arrow";
  if (relation == Relation::Hostile) return "crossed-swords";
  const auto& units = march.fightUnitList;
  const auto icon = units.empty() ? "" : the<Things>().find(NeedKind::Weapon, units[0].id).icon;
  return icon.empty() ? "battle-tank" : icon;
}

}  // namespace

void drawChevrons(Pen& pen, float first, float last, float covered, Color color) {
  constexpr float spacing = 17, flow = 24;  // points, and points a second
  static const PictureRef chevron = look::marchChevron();
  // The grid is anchored to the start of the march, not to first, so scrolling does not shift the
  // chevrons. With first at 40 it begins at 34 plus the shift, which wraps at 17, where each
  // chevron has reached the place of the next.
  const float shift = float(std::fmod(getTimerS() * flow, double(spacing)));
  for (float at = std::floor(first / spacing) * spacing + shift; at < last; at += spacing)
    pen.picture(chevron, {at - 7, -8, 14, 16}, color.fade(at < covered ? 0.35 : 1));
}

// Lies at the start of its march, turned toward the target, and draws only what is in view. The
// marches of strangers are thin lines, which cost far less than chevrons.
class MarchLayer::Line final : public Node {
 public:
  Line(const XingJunInfo& march, Relation relation)
      : _march(march), _relation(relation), _from(WorldUtil::numToPix(march.startPos)) {
    const Point way = WorldUtil::numToPix(march.targetPos) - _from;
    _length = std::hypot(way.x, way.y);
    // A march that ends where it starts would divide by zero here, so it gets a fixed direction.
    _direction = _length > 0 ? way * (1 / _length) : Point{1, 0};
    setPosition(_from)->setRotation(-std::atan2(way.y, way.x) * 180 / std::numbers::pi_v<float>);
    makeTroop();
  }

  // The line works on its own copy of the march, so this decides when that copy is replaced. Up to
  // two seconds of difference between the countdowns is tolerated; a larger jump in the time left
  // needs a new line.
  bool shows(const XingJunInfo& march, Relation relation) const {
    return relation == _relation && march.type == _march.type &&
           march.startPos == _march.startPos && march.targetPos == _march.targetPos &&
           march.pause == _march.pause && march.playerLv == _march.playerLv &&
           std::abs(secondsLeft(march) - secondsLeft(_march)) < 2;
  }
  const XingJunInfo& march() const { return _march; }
  Node& troop() const { return *_troop; }

  void advance(Rect seen) {
    constexpr float margin = 40;
    // The margin keeps chevrons and troops drawn whose center is just outside the view but whose
    // edge reaches into it.
    seen = {seen.x - margin, seen.y - margin, seen.width + 2 * margin, seen.height + 2 * margin};
    std::tie(_first, _last) = stretchWithin(seen, _from, _direction, _length);
    const double left = secondsLeft(_march), total = double(_march.totalTime);
    // With 25 of 100 seconds left the troop stands at 0.75 of the length. Without a total time it
    // stands at the target.
    _covered = _length * float(total > 0 ? std::clamp(1 - left / total, 0.0, 1.0) : 1);
    const bool isSeen = _covered >= _first && _covered <= _last;
    _troop->setVisible(isSeen);
    if (!isSeen) return;
    _troop->setPosition(_from + _direction * _covered);
    // Small troops have no label. The text is set only when the rounded-up second changes: 12.3
    // seconds left reads as 13 until 12 is reached.
    if (_time && std::exchange(_shownSeconds, std::ceil(left)) != std::ceil(left))
      _time->setText(formatTime(_shownSeconds));
  }

  void draw(Pen& pen) const override {
    if (_first >= _last) return;
    if (_relation == Relation::Other) {
      // Strangers get only the way still ahead, while the chevrons also show the covered part, in
      // a paler tone.
      const float start = std::max(_first, _covered);
      if (start < _last) pen.fill({start, -1, _last - start, 2}, look::palette::ice.fade(0.45));
      return;
    }
    const Color color = _relation == Relation::Own ? look::palette::green : colorOf(_relation);
    drawChevrons(pen, _first, _last, _covered, color);
  }

  // Starts as true so that a line made during show() survives the sweep at its end.
  bool wanted = true;

 private:
  // A paused march keeps the time as it was sent, so its troop and label stand still.
  static double secondsLeft(const XingJunInfo& march) {
    return march.pause == 1 ? double(march.remainTime.sent) : march.remainTime.left();
  }

  void makeTroop() {
    using enum look::ButtonKind;
    // The relation is used as an unchecked index, so the order must match the enum and a new
    // relation needs an entry.
    constexpr look::ButtonKind kinds[] = {Green, Blue, Red, Gray};  // by Relation
    const bool isLarge = _relation != Relation::Other || isConvoy(_march);
    const float side = isLarge ? 56 : 30;
    _troop = look::roundButton(
        iconOf(_march, _relation), [this] { tapped(); }, kinds[std::size_t(_relation)], side);
    _troop->setName(_relation == Relation::Hostile ? "hostileMarch" : "march");
    if (!isLarge) return _troop->ignoreTouches();
    _time = make<Label>("", look::outlinedText(16));
    _time->setPosition(side / 2, side + 12);
    // For a side of 56 the label sits at (28, 68), outside the button's square, so it needs a tap
    // handler of its own.
    onTap(*_time, [this] { tapped(); });
    _troop->add(_time);
  }

  void tapped() const {
    if (isConvoy(_march)) {
      // A convoy has no fixed tile, so the circle opens on the one that its troop is over at the
      // moment of the tap.
      const auto [x, y] = WorldUtil::pixToTile(_troop->position());
      const MapObject convoy{.pos = WorldUtil::tileToNum(x, y),
                             .sceneId = the<SceneManager>().getSceneId(),
                             .type = _march.type,
                             .id = _march.playerId,
                             .name = _march.playerName,
                             .lv = _march.playerLv,
                             .convoy = _march};
      open(MapCircleMod{convoy.pos, convoy, _troop->position()}, Reopen::Yes);
    } else if (_relation == Relation::Own) {
      open(ArmyMod{.tabId = marchesTab});
    } else if (_relation == Relation::Hostile) {
      open(MapRadarMod{});
    } else {
      // Strangers' marches other than convoys never get here, because their troops ignore touches.
      showTip("world_ally_march", _march.playerName, tileText(_march.targetPos));
    }
  }

  const XingJunInfo _march;
  const Relation _relation;
  const Point _from;
  Point _direction;
  float _length = 0, _first = 0, _last = 0, _covered = 0;
  NodeRef _troop;
  Ref<Label> _time;
  double _shownSeconds = -1;
};

MarchLayer::MarchLayer(const ZoomView& view) : _view(view) {
  run(forever(call([this] { advance(); })));
}

// Defined here because the header only declares Line, and destroying the map of lines needs the
// whole type.
MarchLayer::~MarchLayer() = default;

void MarchLayer::show() {
  for (auto& [key, line] : _lines) line->wanted = false;
  const auto& world = the<WorldManager>();
  const bool showsGarrisons = the<InstallManager>().isOn(PlayerOption::GarrisonTroops);
  for (const auto& [key, march] : world.marches.getWorldXingJun())
    if (showsGarrisons || march.type != TROOP_GUARD) showLine(march);
  if (the<SceneManager>().getSceneId() == WORLD_SCENE)
    for (const auto& [id, march] : world.bossLines.getUsedWorldBossXingJun()) showLine(march);
  std::erase_if(_lines, [](auto& each) {
    if (each.second->wanted) return false;
    each.second->troop().remove();
    each.second->remove();
    return true;
  });
}

void MarchLayer::showLine(const XingJunInfo& march) {
  const auto relation = relationOf(march);
  // A new key yields an empty reference, which the checks below rely on.
  auto& line = _lines[{march.playerId, march.teamId}];
  if (line && line->shows(march, relation)) {
    line->wanted = true;
    return;
  }
  if (line) {
    line->troop().remove();
    line->remove();
  }
  line = make<Line>(march, relation);
  // The constructor does not place the troop, so it is advanced once before it is added and does
  // not first appear at the wrong spot.
  line->advance(_view.seen());
  add(line);
  add(&line->troop(), relation == Relation::Other ? 1 : 2);
}

void MarchLayer::advance() {
  // Deletion waits until the loop is over, so that nothing it sets off can change _lines while
  // they are walked.
  std::vector<std::int64_t> arrived;  // of the made-up marches on the boss
  for (auto& [key, line] : _lines) {
    line->advance(_view.seen());
    const auto& march = line->march();
    if (march.type == TROOP_WORLD_BOSS && !isPlayerId(march.playerId) &&
        march.remainTime.left() <= 0)
      arrived.push_back(march.playerId);
  }
  for (const auto id : arrived)
    the<WorldManager>().bossLines.deleteBossTroop(id, BossLines::Replace::Yes);
}

}  // namespace kite
