/*
 * Flies missiles over the world map and ends each flight with a flash. MissileLayer::advance runs
 * as an endless action and matches its flights by id with the list in SuperWeaponManager: a new id
 * gets a Flight, and an id that has left the list gets a blast and is removed. A Flight takes its
 * position from the time left, and its rocket, heading and smoke all follow the same curve from
 * placeAt.
 */
#include "kite/module/world_module/missile_layer.h"

#include <numbers>

#include "kite/kit/world_pixels.h"
#include "kite/manager/corps/super_weapon_manager.h"
#include "kite/manager/world/scene_manager.h"
#include "look/icons.h"
#include "look/pictures.h"

namespace kite {
namespace {

using namespace engine;

// A missile on its arc, with a trail of smoke and a crosshair on its target.
class Flight final : public Node {
 public:
  explicit Flight(const MissileInfo& missile)
      : _missile(missile),
        _from(WorldUtil::numToPix(missile.from)),
        _to(WorldUtil::numToPix(missile.pos)) {
    auto crosshair =
        make<Sprite>(look::icon("crosshair", 84, {look::shades(look::palette::red), 1.5f, 0}));
    crosshair->setPosition(_to)->run(forever(sequence({scaleTo(0.5, 0.8f), scaleTo(0.5, 1)})));
    add(crosshair);
    add(_rocket);
    _rocket->setName("missile");
    advance();
  }

  void advance() {
    constexpr float iconHeading = -45;  // the icon points to the lower right
    // At least one second, so that a missing total time cannot divide by zero. With 15 of 60
    // seconds left the flown share is 0.75.
    const double total = std::max(double(_missile.totalTime), 1.0);
    _flown = float(std::clamp(1 - _missile.leftTime.left() / total, 0.0, 1.0));
    // The heading comes from a point slightly further on. At the target that point lies beyond the
    // end of the curve, which still gives a direction.
    const Point way = placeAt(_flown + 0.01f) - placeAt(_flown);
    _rocket->setPosition(placeAt(_flown));
    _rocket->setRotation(iconHeading - std::atan2(way.y, way.x) * 180 / std::numbers::pi_v<float>);
  }

  void draw(Pen& pen) const override {
    constexpr int puffs = 40;
    for (int puff = 0; puff < puffs; ++puff) {
      // The puffs are spread over the flown part only, so the trail stretches with the flight.
      // They grow from 16 points at the start to about 37 behind the rocket, and get denser.
      const float share = float(puff) / puffs, side = 16 + 22 * share;
      const auto [x, y] = placeAt(_flown * share);
      pen.picture(_smoke, {x - side / 2, y - side / 2, side, side},
                  look::palette::ice.fade(0.2 + 0.7 * share));
    }
  }

  // The caller adds the flash to the layer, because the flight itself is removed at the same
  // moment. The flash removes itself after 0.8 seconds.
  NodeRef blast() const {
    auto flash = make<Sprite>(_smoke);
    flash->setTint(look::palette::amber);
    flash->setBlend(Blend::Additive);
    flash->setPosition(_to)->run(
        sequence({together({scaleTo(0.8, 4), fadeOut(0.8)}), removeSelf()}));
    return flash;
  }

 private:
  Point placeAt(float share) const {
    constexpr float height = 160;
    // A parabola on top of the straight way: nothing at either end, 120 points at a quarter and
    // the full 160 halfway.
    return _from + (_to - _from) * share + Point{0, 4 * height * share * (1 - share)};
  }

  const MissileInfo _missile;
  const Point _from, _to;
  float _flown = 0;
  const PictureRef _smoke = look::picture::glow();
  const NodeRef _rocket =
      make<Sprite>(look::icon("rocket", 56, {look::shades(look::palette::red), 2, 0}));
};

class MissileLayer final : public Node {
 public:
  MissileLayer() {
    run(forever(call([this] { advance(); })));
  }

 private:
  void advance() {
    const auto& missiles = the<SuperWeaponManager>().getMissileTargetList();
    setVisible(the<SceneManager>().getSceneId() == WORLD_SCENE);
    for (const auto& missile : missiles)
      if (!_flights.contains(missile.id)) add(_flights[missile.id] = make<Flight>(missile));
    // The list decides when a flight ends, not the countdown. A missile whose time has run out
    // waits on its target until its id is gone.
    std::erase_if(_flights, [&](auto& flight) {
      flight.second->advance();
      if (std::ranges::count(missiles, flight.first, &MissileInfo::id) > 0) return false;
      add(flight.second->blast());
      flight.second->remove();
      return true;
    });
  }

  std::map<std::int64_t, Ref<Flight>> _flights;
};

}  // namespace

NodeRef missileLayer() { return make<MissileLayer>(); }

}  // namespace kite
