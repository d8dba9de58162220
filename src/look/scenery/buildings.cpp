/*
 * Looks up a building's drawing function by its name and paints it on a concrete pad. `find`
 * searches the tables of `groups`, and `drawn` wraps the result in a named `art` at a whole
 * percentage of full size. Three basic kinds are drawn here: the empty plot, the locked ground and
 * the building site. `scaffold` takes only the reach from a kind and shares the tower crane with
 * the site.
 */
#include "look/scenery/buildings.h"

#include <array>

#include "look/scenery/props.h"

namespace look {

namespace {

// The size goes unused, but the signature must match `BuildingKind::draw`.
void plot(Iso& iso, Grandeur) {
  iso.face({{-40, -40, 5}, {40, -40, 5}, {40, 40, 5}, {-40, 40, 5}}, rgb(0x6F9468), rgb(0x5F8660));
  iso.edge({{-40, 40, 5}, {-40, -40, 5}, {40, -40, 5}}, rgb(0x06101C, 0.3));
  iso.edge({{-30, -30, 5}, {30, -30, 5}, {30, 30, 5}, {-30, 30, 5}, {-30, -30, 5}},
           rgb(0xFFFFFF, 0.35), 2, {7, 6});
  // The plus sign is one long bar and two stubs that only touch it. Overlapping translucent white
  // would show a brighter square in the middle.
  iso.face({{-4, -15, 5}, {4, -15, 5}, {4, 15, 5}, {-4, 15, 5}}, rgb(0xFFFFFF, 0.22));
  iso.face({{-15, -4, 5}, {-4, -4, 5}, {-4, 4, 5}, {-15, 4, 5}}, rgb(0xFFFFFF, 0.22));
  iso.face({{4, -4, 5}, {15, -4, 5}, {15, 4, 5}, {4, 4, 5}}, rgb(0xFFFFFF, 0.22));
  for (auto [x, y] : {std::pair{-40, -40}, {40, -40}, {-40, 40}, {40, 40}})
    iso.box({x - 2.0f, y - 2.0f, 5, 4, 4, 9}, rgb(0xE08A3B));
}

// Fallow ground behind a fence, with a padlock.
void locked(Iso& iso, Grandeur) {
  constexpr float r = 46;
  iso.face({{-r, -r, 5}, {r, -r, 5}, {r, r, 5}, {-r, r, 5}}, rgb(0x5E8A62), rgb(0x4F7A58));
  const auto fence = [&](Place from, Place to) {
    for (float z : {10.0f, 15.0f})
      iso.edge({{from.x, from.y, z}, {to.x, to.y, z}}, rgb(0xC4D0DA, 0.8), 1.2f);
    // Six posts, a fifth of the side apart. The limit lies a little above 1 because adding 0.2
    // five times may not give exactly 1.
    for (float part = 0; part < 1.01f; part += 0.2f) {
      const float x = from.x + (to.x - from.x) * part, y = from.y + (to.y - from.y) * part;
      iso.edge({{x, y, 5}, {x, y, 17}}, rgb(0x3A4C5E), 1.8f);
    }
  };
  // The two sides that meet at (-r, -r) come before the trees and the other two after them, so the
  // trees stand inside the fence.
  fence({-r, r}, {-r, -r});
  fence({-r, -r}, {r, -r});
  tree(iso, Iso::at(-26, 28, 5), 1.1f, 3);
  tree(iso, Iso::at(26, -28, 5), 1.2f, 1);
  stack(iso, 16, 20, 5, rgb(0xB3A58E));
  fence({-r, r}, {r, r});
  fence({r, r}, {r, -r});
  // The padlock is placed once in the scene and then drawn with plain canvas offsets, so it faces
  // the viewer instead of lying on the ground.
  const Point at = Iso::at(0, 0, 16);
  const Stroke edge{palette::abyss, 1.5f};
  iso.ellipse(at, 17, 17, palette::navy8.fade(0.85), {palette::steel4, 1.5f});
  // The shackle is a whole ellipse whose lower part disappears behind the body, painted next.
  iso.ellipse(at - Point{0, 4}, 5, 6, {}, {palette::steel3, 2.5f});
  iso.polygon({at + Point{-8, -2}, at + Point{8, -2}, at + Point{8, 10}, at + Point{-8, 10}},
              palette::steel3, edge);
  iso.line({at + Point{0, 2}, at + Point{0, 6}}, {palette::abyss, 2.5f});
}

// `height` is the top of the mast; the cab sits on it, the arm runs 9 higher and the stays peak 12
// above that.
void towerCrane(Iso& iso, float x, float y, float height) {
  Color dark = darker(tone::crane, 0.35);
  iso.box({x - 7, y - 7, 5, 14, 14, 4}, tone::steel);
  iso.edge({{x - 2.5f, y, 9}, {x - 2.5f, y, height}}, tone::crane, 2);
  iso.edge({{x + 2.5f, y, 9}, {x + 2.5f, y, height}}, dark, 2);
  // Braces climb in steps of 7. At a height of 82 the last one starts at 72 and ends at 79, just
  // under the cab.
  for (float z = 9; z < height - 6; z += 7)
    iso.edge({{x - 2.5f, y, z}, {x + 2.5f, y, z + 7}}, tone::crane);
  iso.box({x - 4, y - 4, height, 8, 8, 7}, rgb(0xE4EDF4));
  // The arm reaches along y, over the building.
  float arm = height + 9, back = y - 20, tip = y + 66;
  iso.edge({{x, back, arm}, {x, tip, arm}}, tone::crane, 3);
  iso.edge({{x, back, arm}, {x, y, arm + 12}, {x, tip, arm}}, dark, 1.2f);
  // The struts shrink towards the tip, from nearly 5 high beside the mast to about 1 at the last.
  for (float at = y + 8; at < tip - 12; at += 9)
    iso.edge({{x, at, arm}, {x, at + 5, arm + 5 * (tip - at) / 60}}, dark);
  iso.box({x - 4, back - 2, arm - 9, 8, 8, 8}, rgb(0x5C7082));
  iso.mark(Mark::Kind::Hook, {x, y + 46, arm});
  beacon(iso, {x, tip, arm + 2}, tone::redLight);
}

void site(Iso& iso, Grandeur) {
  iso.face({{-44, -44, 5}, {44, -44, 5}, {44, 44, 5}, {-44, 44, 5}}, rgb(0xA98F66), rgb(0x8C7450));
  iso.face({{-34, -34, 5}, {30, -34, 5}, {30, 30, 5}, {-34, 30, 5}}, rgb(0x4C5B69), rgb(0x5F7080));
  towerCrane(iso, -36, -36, 82);
  const Block shell{-30, -30, 5, 56, 56, 16};
  // Two storeys: columns of 14, then a slab. The lower slab spans the full 56, the upper one only
  // 30, so the building looks half finished.
  for (float z : {5.0f, 21.0f}) {
    for (float x : {-30.0f, -12.0f, 6.0f, 22.0f})
      for (float y : {-30.0f, -12.0f, 6.0f, 22.0f}) iso.box({x, y, z, 4, 4, 14}, rgb(0xB3A58E));
    iso.box({shell.x, shell.y, z + 14, shell.width, z < 10 ? 56.0f : 30.0f, 2.5f}, rgb(0xC4B79F));
  }
  stack(iso, 32, -6, 5, rgb(0xC2503F));
  stack(iso, 32, 12, 5, rgb(0xC2503F));
  heap(iso, -20, 46, 9, rgb(0xCDB68A), 4);
  truck(iso, 8, 36, rgb(0xE08A3B));
}

// The plot must stay first, because `find` falls back on it.
constexpr BuildingKind basics[] = {{"plot", plot}, {"locked", locked}, {"site", site}};

std::array<std::span<const BuildingKind>, 4> groups() {
  return {townBuildings(), armyBuildings(), industryBuildings(), basics};
}

// The first match wins, so a name used twice would hide the later kind.
const BuildingKind& find(std::string_view name) {
  for (auto group : groups())
    for (const BuildingKind& kind : group)
      if (kind.name == name) return kind;
  return basics[0];
}

Art drawn(const BuildingKind& kind, Grandeur size, int percent) {
  const std::string key = "building/" + std::string(kind.name) + "/" + std::to_string(int(size)) +
                          "/" + std::to_string(percent);
  // The kind is captured by reference, so the tables must outlive the drawing; entries in static
  // tables do.
  const auto draw = [&kind, size](Iso& iso) {
    pad(iso, kind.reach, int(size));
    kind.draw(iso, size);
  };
  return art(key, draw, float(percent) / 100);
}

}  // namespace

Grandeur grandeur(int level) {
  return level < 10 ? Grandeur::Small : level < 20 ? Grandeur::Middle : Grandeur::Great;
}

Art building(std::string_view name, Grandeur size) { return drawn(find(name), size, 100); }

// Measures the building at full size, then takes the tighter of the two ratios. A 200 by 160
// picture in a 100 by 100 room gives 0.5 and 0.625, so 50 percent. Cutting off the fraction rounds
// down, which keeps it within the room.
engine::PictureRef buildingPicture(std::string_view name, Grandeur size, Size room) {
  const Size whole = building(name, size).picture->size;
  const float scale = std::min(room.width / whole.width, room.height / whole.height);
  return drawn(find(name), size, int(scale * 100)).picture;
}

std::vector<std::string_view> buildingKinds() {
  std::vector<std::string_view> names;
  for (auto group : groups())
    for (const BuildingKind& kind : group) names.push_back(kind.name);
  return names;
}

Art scaffold(std::string_view name) {
  float r = find(name).reach - 8;
  // Only `r` shapes the drawing, so kinds with the same reach share one picture.
  return art("scaffold/" + std::to_string(int(r)), [r](Iso& iso) {
    Color tube = rgb(0xE2A63B), plank = rgb(0xC9A26B);
    float height = 5 + r * 0.75f;

    // With the default reach, r is 46 and the height 39.5, which gives floors at 18 and 31. Planks
    // and tubes are laid only along the two sides that meet at (r, r).
    for (float z = 5 + 13; z <= height; z += 13) {
      iso.face({{-r, r - 6, z}, {r, r - 6, z}, {r, r, z}, {-r, r, z}}, plank);
      iso.face({{r - 6, -r, z}, {r, -r, z}, {r, r, z}, {r - 6, r, z}}, darker(plank, 0.15));
      iso.edge({{-r, r, z - 1}, {r, r, z - 1}, {r, -r, z - 1}}, darker(plank, 0.45), 1.6f);
      iso.edge({{-r, r, z + 5}, {r, r, z + 5}, {r, -r, z + 5}}, tube);
    }
    // Four poles on each side; the extra 0.1 keeps rounding from dropping the last.
    for (float at = -r; at <= r + 0.1f; at += r / 3) {
      iso.edge({{at, r, 5}, {at, r, height + 4}}, tube, 1.8f);
      iso.edge({{r, at, 5}, {r, at, height + 4}}, darker(tube, 0.25), 1.8f);
    }
    iso.edge({{-r, r, 5}, {-r / 3, r, height}}, tube);
    iso.edge({{r, r, 5}, {r, r / 3, height}}, darker(tube, 0.25));
    towerCrane(iso, r, -r, height * 1.4f + 24);
  });
}

}  // namespace look
