/*
 * Paints the map of a theatre: its ground in vertical slices, and the strongholds, rings and
 * plates that go with it. Ground flips the sites to y downward, then derives one height function
 * from the climate and the sites. That function shapes the coast and also decides where trees and
 * peaks may grow. Roads, growth, tinted light and fog follow on top in this order. Shapes and dice
 * are tied to theatre coordinates, so a slice continues what its neighbor began.
 */
#include "look/scenery/theatre.h"

#include <algorithm>
#include <cmath>

#include "look/pictures.h"
#include "look/scenery/buildings.h"
#include "look/scenery/props.h"
#include "look/scenery/terrain.h"
#include "look/scenery/vehicles.h"
#include "look/scenery/world.h"

namespace look {

namespace {

// The look of one landscape. For rock, leaves and light a zero means that the feature is absent,
// so black can't be chosen for them.
struct Climate {
  std::array<std::uint32_t, 5> land;  // from the beach to the heights
  std::uint32_t road;
  float level;               // of the ground where nothing stands; the lower, the more sea
  float woods;               // 0 to 1
  std::uint32_t rock = 0;    // of boulders, where there are no green mountains
  std::uint32_t leaves = 0;  // where they are not green
  std::uint32_t light = 0;   // over land and sea, where it is not day
};
const Climate& climateOf(Landscape landscape) {
  static constexpr Climate all[] = {
      {{0xE2CE9B, 0x8FB06C, 0x6C9E62, 0x5B8F5A, 0x4F8253}, 0xC9B484, 0.02f, 0.55f},
      {{0xF3E3B5, 0xE6CB8E, 0xDCB877, 0xCFA465, 0xBD8E54}, 0x9C7646, 0.06f, 0.05f, 0xB9794A},
      {{0xAFC9D6, 0xD3E3EC, 0xE4EEF4, 0xF1F7FA, 0xFCFEFF}, 0x93A9B8, 0.02f, 0.45f, 0xA9C4D8},
      {{0xD8C9A0, 0xA3AC7E, 0x879C72, 0x768C6A, 0x687D63}, 0xB9A67C, -0.16f, 0.3f},
      {{0xE2CE9B, 0xA9BC6E, 0x93B064, 0x82A25B, 0x729353}, 0xD3BD88, 0.2f, 0.35f},
      {{0xA9A995, 0x74897A, 0x5E786E, 0x516B65, 0x465E5C}, 0x8F9384, 0, 0.5f, 0, 0, 0x22324A},
      {{0xC9B98A, 0x5F9A52, 0x458545, 0x36733D, 0x2A6136}, 0xA9895C, -0.04f, 0.95f},
      {{0x6F6464, 0x574D50, 0x4A4145, 0x40383D, 0x352E33},
       0x8A7468,
       -0.1f,
       0.02f,
       0x3A3034,
       0x6B5A4A},
      {{0xDCC48E, 0xC2A75C, 0xB08F4C, 0x9E7C42, 0x8A6A3A}, 0x8F7A5E, 0.16f, 0.6f, 0, 0xC8692C},
      {{0xE9E2D6, 0xF2EEE6, 0xEAE2D8, 0xE2D6CC, 0xD4C4BA},
       0xB3A08E,
       0.2f,
       0.02f,
       0xC9A99A,
       0x9A8A5A},
      {{0xB9BFB2, 0x7F9488, 0x6C8278, 0x5D736C, 0x50655F}, 0x9AA398, -0.18f, 0.25f, 0, 0, 0x1B2C4A},
      {{0xB9AE98, 0xA0A083, 0x8F8E7C, 0xA3A09A, 0xEEF2F5}, 0xCBB894, 0.3f, 0.4f},
      {{0xC9A98A, 0x8A7F5E, 0x746C54, 0x645E4C, 0x565144},
       0xB08F6C,
       0.06f,
       0.3f,
       0x6E5A50,
       0x5F6B3C,
       0x3A1E4E}};
  // Landscapes count from 1, so the first entry belongs to 1 and the table's order must follow the
  // enum. Values outside are clamped to the first or last entry.
  return all[std::size_t(std::clamp(int(landscape), 1, int(std::size(all))) - 1)];
}

// A theater as a canvas sees it, with y downward.
class Ground {
 public:
  explicit Ground(Theatre theatre)
      : _theatre(std::move(theatre)),
        _climate(climateOf(_theatre.landscape)),
        _seed(std::uint32_t(_theatre.landscape)) {
    // Flips each site once, for good: in a theatre 600 high, a site at 100 moves to 500. The other
    // methods rely on it and must not flip again.
    for (auto& site : _theatre.sites) site.at.y = _theatre.size.height - site.at.y;
  }

  void paint(Canvas& canvas, Rect area) const {
    // Pairs with the five land colors of the climate by position. The size of the list before each
    // addition is the index of the next color, so both need the same length.
    constexpr float heights[] = {0, 0.05f, 0.09f, 0.26f, 0.42f};
    std::vector<Contour> land;
    for (float above : heights) land.push_back({above, rgb(_climate.land[land.size()])});
    paintTerrain(canvas, area, _seed, [this](Point p) { return height(p); }, land);
    // The terrain was painted at the canvas's origin; what follows uses theatre coordinates.
    // Shifting x is enough because slices start at y 0.
    canvas.translate(-area.x, 0);
    paintRoads(canvas);
    paintGrowth(canvas, area);
    // The tint comes after roads and growth so that they darken along with the land.
    if (_climate.light != 0) canvas.rect(area, rgb(_climate.light, 0.3));
    if (_theatre.landscape == Landscape::Fog) paintFog(canvas, area);
  }

 private:
  using Site = Theatre::Site;

  // A negative from means that no way leads here. The site is then its own origin, and its way has
  // no length.
  Point origin(const Site& site) const {
    return site.from < 0 ? site.at : _theatre.sites[std::size_t(site.from)].at;
  }
  bool overLand(const Site& site) const {
    return site.from >= 0 && !isAfloat(site.kind) &&
           !isAfloat(_theatre.sites[std::size_t(site.from)].kind);
  }
  // The view is slanted, so what is round on the ground is flat in the picture.
  static float distance(Point a, Point b) { return std::hypot(a.x - b.x, (a.y - b.y) * 1.4f); }
  // Projects the point onto the way and clamps the result to its ends. For a way from (0, 0) to
  // (100, 0) and the point (130, 20), the share 1.3 becomes 1, and the distance is about 41, since
  // y counts 1.4 times. The lower limit of 1 avoids a division by zero when the way has no length.
  float distanceToWay(Point p, const Site& site) const {
    const Point from = origin(site), way = site.at - from;
    const float along = ((p.x - from.x) * way.x + (p.y - from.y) * way.y) /
                        std::max(1.0f, way.x * way.x + way.y * way.y);
    return distance(p, from + way * std::clamp(along, 0.0f, 1.0f));
  }

  float height(Point p) const {
    // The seed shifts the waves below, so each landscape gets a coast of its own.
    const float x = p.x + float(_seed) * 731, y = p.y * 1.5f + float(_seed) * 377;
    const float bays = std::sin(x * 0.0151f + y * 0.0083f) * 0.07f +
                       std::cos(y * 0.0173f - x * 0.0091f) * 0.06f +
                       std::sin(x * 0.037f + 3) * std::cos(y * 0.033f) * 0.03f;
    float level = _climate.level + std::sin(x * 0.0047f) * std::cos(y * 0.0043f) * 0.4f +
                  std::sin(x * 0.0083f - y * 0.0061f) * 0.16f;
    // Falls smoothly from 1 at the spot to about 0.37 at reach, without a hard edge.
    const auto near = [](float away, float reach) {
      return std::exp(-away * away / reach / reach);
    };
    float dry = 0, wet = 0, berth = 0;
    for (const Site& site : _theatre.sites) {
      if (isAfloat(site.kind)) {
        // The water around a ship is open toward the nearer edge.
        const bool low = site.at.y > _theatre.size.height / 2;
        // For a ship in the lower half, points below it are measured straight across, as if it lay
        // at their height. The water thus stays open down to the edge; in the upper half the same
        // holds upward.
        const float channel = low ? std::max(p.y, site.at.y) : std::min(p.y, site.at.y);
        wet = std::max(wet, near(distance(p, {site.at.x, channel}), 240));
        berth = std::max(berth, near(distance(p, {site.at.x, channel}), 100));
      } else {
        dry = std::max(dry, near(distance(p, site.at), 190));
      }
      // Ways count a little less than sites, so they become narrower bridges of land.
      if (overLand(site)) dry = std::max(dry, 0.9f * near(distanceToWay(p, site), 110));
    }
    // Draws the level toward -0.3, completely once wet reaches 0.8.
    level += (-0.3f - level) * std::min(1.0f, wet * 1.25f);
    // Lifts low ground toward 0.3 but never lowers what is higher. It must follow the step for
    // water, so that a site on land near a ship still gets its ground.
    level += std::max(0.0f, 0.3f - level) * dry * (1 - berth);  // ships never lie on land
    // The bays come last to keep the coast ragged everywhere. They add or take at most 0.16, too
    // little to drown a site lifted to 0.3.
    return level + bays;
  }

  void paintRoads(Canvas& canvas) const {
    const Color dust = rgb(_climate.road);
    // All dark borders are drawn before the first light strip; otherwise one road's border would
    // cut across another where they meet.
    for (auto [color, width] : {std::pair{darker(dust, 0.4).fade(0.3), 27.0f}, {dust, 21.0f}})
      for (const Site& site : _theatre.sites)
        if (overLand(site) && !site.secret)
          canvas.line({origin(site), site.at}, {color, width, true});
  }

  // Woods and mountains keep clear of the sites, their plates and the ways.
  void paintGrowth(Canvas& canvas, Rect area) const {
    // The margin takes in plants rooted outside the slice whose crowns reach into it. Their other
    // part appears in the neighboring slice.
    constexpr float grid = 15, margin = 90;
    Iso iso(&canvas);
    for (int row = 0; float(row) * grid < area.height + margin; ++row)
      for (int column = int(std::floor((area.x - margin) / grid));
           float(column) * grid < area.x + area.width + margin; ++column) {
        // Each cell has its own dice, so skipping one doesn't change the next, and both slices at
        // a border roll the same.
        Dice dice = diceAt(_seed, column, row);
        const Point foot{(float(column) + dice()) * grid, (float(row) + dice()) * grid};
        const bool peak = dice() < 0.016f;
        const bool wooded = std::sin(foot.x * 0.019f) * std::cos(foot.y * 0.026f) > 0.25f;
        // Outside the wooded patches the chance drops to a twenty-fifth: with woods at 0.55, from
        // 55 percent to 2.2.
        if (!peak && dice() > _climate.woods * (wooded ? 1 : 0.04f)) continue;
        const float room = peak ? 70 : 0, level = height(foot);
        // The clearing is centred 40 below the site to leave room for its plate. Peaks are wider
        // and keep 70 more away.
        const bool free = std::ranges::all_of(_theatre.sites, [&](const Site& site) {
          return distance(foot, site.at + Point{0, 40}) > 140 + room &&
                 distanceToWay(foot, site) > 36 + room;
        });
        // Peaks need higher ground than trees, which keeps both off the beach.
        if (free && peak && level > 0.24f) paintPeak(iso, foot, dice);
        if (free && !peak && level > 0.11f) {
          const float size = dice(0.75f, 1.2f);
          const auto kind = std::uint32_t(dice() * 16);
          _climate.leaves != 0 ? tree(iso, foot, size, kind, rgb(_climate.leaves))
                               : tree(iso, foot, size, kind);
        }
      }
  }

  void paintPeak(Iso& iso, Point foot, Dice& dice) const {
    if (_climate.rock == 0) return mountain(iso, foot, dice(0.6f, 1));
    // Turns the point of the picture back into a place on the ground, because heap takes ground
    // coordinates while mountain takes points. The point (180, 90) becomes x 200 and y 0.
    const float x = foot.x / 1.8f + foot.y / 0.9f, y = foot.y / 0.9f - foot.x / 1.8f;
    const float size = dice(22, 34);
    heap(iso, x, y, size, rgb(_climate.rock), std::uint32_t(dice() * 100));
  }

  void paintFog(Canvas& canvas, Rect area) const {
    Dice dice(_seed);
    for (float x = 0; x < _theatre.size.width; x += 40) {
      const Point at{x, dice(0, area.height)};
      const float radius = dice(110, 220);
      // The dice are rolled for clouds out of sight too. Skipping those rolls would move the later
      // clouds and break the fog at the borders of slices.
      if (x + radius > area.x && x - radius < area.x + area.width)
        haze(canvas, at, radius, rgb(0xD5DFE8), 0.7);
    }
  }

  // The climate and the seed are read from the theatre, so it must stay declared before them.
  Theatre _theatre;
  const Climate& _climate;
  std::uint32_t _seed;
};

// Mixes the owner's color into grey paint. A kind that is neither carrier nor destroyer becomes a
// group of three patrol boats.
Art ships(Stronghold kind, Color owner) {
  const Color paint = mix(rgb(0x6C7C8C), owner, 0.35);
  const auto draw = [=](Iso& iso) {
    if (kind == Stronghold::Carrier) return carrier(iso, paint);
    if (kind == Stronghold::Destroyer) return destroyer(iso, paint);
    for (Place stern : {Place{-50, -34}, {-54, 24}, {4, -4}}) patrolBoat(iso, stern, paint);
  };
  return art("theatre/ships/" + std::to_string(int(kind)) + "/" + std::to_string(owner.r), draw,
             kind == Stronghold::Carrier ? 0.85f : 1.2f);
}

}  // namespace

// Ships are sorted out first, so the switch deals with sites on land. Kinds without a case get the
// smallest effort: the owner's base with 0.
Art stronghold(Stronghold kind, Color owner) {
  if (isAfloat(kind)) return ships(kind, owner);
  switch (kind) {
    case Stronghold::Camp:
      return pirateCamp();
    case Stronghold::Radar:
      return building("radar");
    case Stronghold::Depot:
      return building("refinery");
    case Stronghold::Battery:
      return building("missile-plant");
    case Stronghold::Airfield:
      return building("air-base");
    case Stronghold::Works:
      return building("tank-factory");
    case Stronghold::Fort:
      return worldBase(owner, 2);
    case Stronghold::Citadel:
      return worldCity(owner, 0);
    default:
      return worldBase(owner, 0);
  }
}

engine::PictureRef theatreGround(const Theatre& theatre, float left, float width) {
  std::string name = "theatre";
  // Appends numbers as whole ones, each after a slash. Theatres that differ just in fractions
  // therefore get the same name.
  const auto note = [&](auto... numbers) { ((name += '/' + std::to_string(int(numbers))), ...); };
  note(theatre.landscape, theatre.size.height, left, width);
  for (const auto& site : theatre.sites)
    note(site.at.x, site.at.y, site.kind, site.from, site.secret);
  const Rect area{left, 0, width, theatre.size.height};
  return engine::painted(name, {area.width, area.height},
                         [=](Canvas& canvas) { Ground(theatre).paint(canvas, area); });
}

engine::PictureRef siteRing() {
  return engine::painted("theatre/ring", {212, 112}, [](Canvas& canvas) {
    // With half its 7 wide outline the ellipse reaches 104.5 and 54.5 from the middle, just inside
    // the picture's 106 and 56.
    canvas.ellipse({106, 56}, 101, 51, palette::white.fade(0.16), {palette::abyss.fade(0.35), 7});
    canvas.ellipse({106, 56}, 101, 51, {}, {palette::white, 4});
  });
}

engine::PictureRef sitePlate(Color edge) {
  constexpr Rect area{0, 0, 64, 28};
  return picture::part(
      "theatre/plate/" + std::to_string(edge.r * 65536 + edge.g * 256 + edge.b),
      {area.width, area.height},
      [=](Canvas& canvas) {
        plate(canvas, {0, 2, area.width, area.height}, 6, palette::shadow.fade(0.45));
        plate(canvas, area, 6, vertical(0, area.height, {darker(edge, 0.5), darker(edge, 0.78)}),
              {palette::abyss, 2.5f});
        // The frame is inset and drawn last, so it stays visible over the filling and inside the
        // dark outline.
        plate(canvas, inner(area, 1.2f), 5, {}, {edge, 1.5f});
      },
      {10, 0, 10, 0});
}

}  // namespace look
