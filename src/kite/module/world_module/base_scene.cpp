/*
 * Draws a base that can be scrolled: the constructor lays the ground, the moored ships and the
 * looping traffic, and later calls replace just the buildings, units and carriers. show() compares
 * the new list with _shown, rebuilds what differs and then lets fillPlots() decide whether a plot
 * holds a building, a group of units or scenery. showUnits() ends in the same fillPlots(), so both
 * share one decision. A tap on a building or its plate leaves as SCENE_BUILDING_TAPPED, and
 * lightPlate() derives the look of a plate from the highlight, the work and a player option.
 */
#include "kite/module/world_module/base_scene.h"

#include "kite/kit/text/time_text.h"
#include "kite/manager/role/install_manager.h"
#include "look/scenery/base.h"
#include "look/scenery/buildings.h"
#include "look/scenery/motion.h"
#include "look/scenery/surroundings.h"
#include "look/widgets/button.h"

namespace kite {

using namespace engine;

namespace {

constexpr float plateRise = 22;  // it lies on its own ground, not on the roof of the next building

// A drawing that is touched where it shows: on its ground and the walls above it.
class Standing final : public Node {
 public:
  // The anchor is a share of the picture's height: with anchor.y 0.25 and a height of 200, _low is
  // 50 and _high is 150.
  explicit Standing(const look::Art& art)
      : _low(art.anchor.y * art.picture->size.height),
        _high((1 - art.anchor.y) * art.picture->size.height) {
    add(look::standing(art));
  }
  bool hit(Point own) const override {
    // The ground is a diamond that loses half a unit of height per unit sideways. With _low 50 and
    // _high 150 the walls add 80, so x = 0 is hit from -50 to 130, x = 40 from -30 to 110, and
    // nothing from x = 100 outwards.
    const float ground = _low - std::abs(own.x) / 2;
    const float walls = std::max(0.f, _high - _low) * 0.8f;
    return ground > 0 && own.y > -ground && own.y < ground + walls;
  }
  float low() const { return _low; }
  float high() const { return _high; }

 private:
  const float _low, _high;  // how far it reaches below and above its place
};

NodeRef sign(const std::string& icon) {
  auto button = look::roundButton(icon, {}, look::ButtonKind::Yellow, 44);
  button->ignoreTouches();
  // The two moves cancel out, so the sign does not drift however long it bobs.
  button->run(forever(
      sequence({eased(moveBy(0.6, {0, 6}), Ease::Out), eased(moveBy(0.6, {0, -6}), Ease::In)})));
  return button;
}

}  // namespace

BaseScene::BaseScene() : Scene({0, 0, look::baseSize.width, look::baseSize.height}, {0.75f, 1.5f}) {
  for (const auto& tile : look::baseGround()) {
    auto ground = make<Sprite>(tile.picture);
    ground->setAnchor(0, 0)->setPosition(tile.at);
    objects().add(ground, -aboveObjects);
  }
  for (const auto& ship : look::mooredShips()) {
    stand(ship.art, ship.at).setScale(ship.mirrored ? -1.f : 1.f, 1);
  }
  addTraffic();
  view().lookAt(look::basePlots().front().at - Point{0, 50});  // the frame below is the higher one
}

// The node is kept by objects(), so the caller may go on using the returned reference to mirror it
// or store it.
Node& BaseScene::stand(const look::Art& art, Point at) {
  auto node = look::standing(art);
  node->setPosition(at);
  objects().add(node, depth(at));
  return *node;
}

void BaseScene::addTraffic() {
  for (const auto& course : look::passingShips()) {
    auto boat = make<Node>();
    auto wake = look::standing(course.wake);
    // Wake and ship share one parent, so mirroring and moving that parent keeps them together.
    wake->setPosition(course.bow);
    boat->add(wake);
    boat->add(look::standing(course.ship));
    boat->setScale(course.mirrored ? -1.f : 1.f, 1);
    // place() jumps back to the start in each round; without it the second moveTo would have no
    // way left to go.
    boat->run(forever(sequence({place(course.from), moveTo(course.seconds, course.to)})));
    objects().add(boat, depth(course.to));
  }
  for (const float height : {400.f, 1100.f}) {
    auto shadow = make<Sprite>(look::cloudShadow());
    const Point from{-220, height}, to{look::baseSize.width + 220, height + 200};
    // The height also sets the pace: 400 takes 50 seconds and 1100 takes 137.5 for the same width,
    // so the two shadows do not move in step.
    shadow->run(forever(sequence({place(from), moveTo(height / 8, to)})));
    objects().add(shadow, aboveObjects - 1);
  }
}

void BaseScene::show(const std::vector<SceneBuilding>& buildings) {
  // Starts with all ids on show and loses those in the new list. With 1, 2 and 3 shown and a list
  // of 1, a changed 2 and 4, building 1 is left alone, 2 is rebuilt, 4 is built and 3 remains here
  // to be demolished.
  std::set<std::int32_t> gone;
  for (const auto& [id, shown] : _shown) gone.insert(id);
  // True on the first call, so that the plots get their scenery even if the list is empty.
  bool changed = _shown.empty();
  for (const auto& building : buildings) {
    gone.erase(building.id);
    const auto found = _shown.find(building.id);
    if (found != _shown.end() && found->second.building == building) continue;
    demolish(building.id);
    build(building);
    changed = true;
  }
  for (const auto id : gone) demolish(id);
  if (changed || !gone.empty()) fillPlots();
}

void BaseScene::demolish(std::int32_t id) {
  const auto found = _shown.find(id);
  if (found == _shown.end()) return;
  take(id);
  // The plate hangs in objects() beside the building, not under it, so it has to be removed
  // separately.
  if (found->second.plate) found->second.plate->remove();
  _shown.erase(found);
}

void BaseScene::build(const SceneBuilding& building) {
  // Takes the id by value, because the tap comes long after the building reference has ended. A
  // touch that was part of a pinch does not count as a tap.
  const auto tapped = [this, id = building.id] {
    if (!view().pinched()) dispatchEvent(EventName::SCENE_BUILDING_TAPPED{id});
  };
  auto node = make<Standing>(look::building(building.kind, look::grandeur(building.level)));
  const bool atWork = building.leftTime.left() > 0;
  if (atWork && building.level > 0) node->add(look::standing(look::scaffold(building.kind)));
  if (!building.sign.empty()) {
    auto bubble = sign(building.sign);
    // Low enough to stay clear of the name plate of the building behind.
    bubble->setPosition(0, building.level > 0 ? node->high() * 0.42f : 22);
    node->add(bubble, 1);
  }
  node->setPosition(building.at);
  onTap(*node, tapped, {.look = TapStyle::Look::Bright});
  put(building.id, node);

  Ref<look::NamePlate> plate;
  if (!building.name.empty()) {
    plate = make<look::NamePlate>();
    plate->setName(building.level, building.name);
    plate->setRaisable(building.raisable);
    plate->setPosition(building.at.x, building.at.y - node->low() + plateRise);
    onTap(*plate, tapped, {.look = TapStyle::Look::Bright});
    if (atWork) {
      // The action belongs to the plate, so it holds a bare pointer; a Ref would make the plate
      // keep itself alive. With a total of 600 seconds and 150 left, the plate shows 450 of 600.
      plate->run(forever(sequence(
          {call([plate = plate.get(), left = building.leftTime, total = building.totalTime] {
             const double seconds = left.left();
             plate->setWork(double(total) - seconds, double(total), formatTime(seconds));
           }),
           wait(1)})));
    }
    objects().add(plate);
  }
  // Stored first, then lit, so a plate rebuilt during a highlight gets the same dimming as the
  // others.
  lightPlate(_shown[building.id] = {building, plate});
}

void BaseScene::fillPlots() {
  const auto& plots = look::basePlots();
  _surroundings.resize(plots.size());
  // _units must be empty before the loop, since parkUnits() reads its size as the number of units
  // already placed.
  for (const auto& unit : std::exchange(_units, {})) unit->remove();
  for (std::size_t i = 0; i < plots.size(); ++i) {
    const bool isBuilt = std::any_of(_shown.begin(), _shown.end(), [&](auto& each) {
      const Point way = each.second.building.at - plots[i].at;
      return std::hypot(way.x, way.y) < plots[i].reach;
    });
    // parkUnits() runs just for plots without a building, so the units fill the free plots in the
    // order of basePlots().
    const bool taken = isBuilt || parkUnits(plots[i].at);
    auto& shown = _surroundings[i];
    // Scenery is made the first time its plot is free and afterwards merely hidden or shown again.
    if (!taken && !shown) shown = &stand(look::surroundings(plots[i].at), plots[i].at);
    if (shown) shown->setVisible(!taken);
  }
}

void BaseScene::showUnits(std::vector<PictureRef> figures) {
  const auto name = [](const PictureRef& figure) -> auto& { return figure->name; };
  // Compares the pictures by name and in order, so the same units passed again do not cause a new
  // layout.
  if (std::ranges::equal(figures, _figures, {}, name, name)) return;
  _figures = std::move(figures);
  fillPlots();
}

// False: all units stand somewhere already.
bool BaseScene::parkUnits(Point plot) {
  const auto before = _units.size();
  // The size of _units is also the index of the next figure. With six figures the first free plot
  // takes four, the second two, and the third returns false and gets scenery.
  for (const Point spot : {Point{0, 26}, Point{-44, 4}, Point{44, 4}, Point{0, -18}}) {
    if (_units.size() == _figures.size()) break;
    auto unit = make<Sprite>(_figures[_units.size()]);
    unit->setPosition(plot + spot);
    objects().add(_units.emplace_back(unit), depth(plot + spot));
  }
  return _units.size() > before;
}

void BaseScene::showCarriers(std::vector<int> qualities) {
  if (qualities == _carrierQualities) return;
  _carrierQualities = std::move(qualities);
  for (const auto& carrier : std::exchange(_carriers, {}))
    if (carrier) carrier->remove();
  for (std::size_t berth = 0; berth < _carrierQualities.size(); ++berth) {
    // An empty entry is added even where no carrier lies, so that the index in _carriers stays the
    // berth.
    auto& carrier = _carriers.emplace_back();
    if (_carrierQualities[berth] == 0) continue;
    const auto& where = look::carrierBerths().at(berth);
    carrier = &stand(look::mooredCarrier(_carrierQualities[berth]), where.at);
    carrier->setScale(where.mirrored ? -1.f : 1.f, 1);
  }
}

void BaseScene::welcomeCarrier(std::size_t berth) {
  // Does nothing for an empty or unknown berth, so showCarriers() has to come first.
  if (berth >= _carriers.size() || !_carriers[berth]) return;
  constexpr double seconds = 4;
  const auto& [at, from, mirrored] = look::carrierBerths()[berth];
  _carriers[berth]->run(sequence({place(from), eased(moveTo(seconds, at), Ease::Out)}));
  view().lookAt(at, 0.6);
}

void BaseScene::highlight(std::int32_t id) {
  _highlighted = id;
  for (const auto& [each, shown] : _shown) lightPlate(shown);
}

// Called for a single plate after a build and for all of them when the highlight changes.
void BaseScene::lightPlate(const Shown& shown) const {
  if (!shown.plate) return;
  const bool isHighlighted = shown.building.id == _highlighted;
  const bool isAtWork = shown.building.totalTime > 0;
  shown.plate->setVisible(isHighlighted || isAtWork ||
                          the<InstallManager>().isOn(PlayerOption::BuildingNames));
  shown.plate->setOpacity(_highlighted == 0 || isHighlighted ? 255 : 50);
  // The highlighted plate gets three times the base order, which lifts it over the other plates;
  // depth() sorts plates of equal standing.
  shown.plate->setOrder(aboveObjects * (isHighlighted ? 3 : 1) + depth(shown.building.at));
}

}  // namespace kite
