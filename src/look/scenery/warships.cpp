/*
 * Draws the two large warships on top of hull, with positions laid out as if the bow pointed near.
 * Deck mirrors them along x for a far bow; y stays as it is, so the carrier's island keeps to the
 * far side of the deck with either heading. Shapes are painted from back to front, and for the
 * destroyer that order changes with the heading.
 */
#include "look/scenery/props.h"
#include "look/scenery/vehicles.h"

namespace look {

namespace {

// Things are laid out for a near bow; with a far one they change ends.
struct Deck {
  float way;
  explicit Deck(Bow heading) : way(heading == Bow::Near ? 1.0f : -1.0f) {}
  float x(float along) const { return along * way; }
  Block place(Block b) const {
    // The mirrored right end becomes the new start: a block from -10 to 16 turns into one from -16
    // to 10, its width still positive.
    if (way < 0) b.x = -b.right();
    return b;
  }
};

}  // namespace

void destroyer(Iso& iso, Color color, Bow heading) {
  Deck deck(heading);
  Color house = lighter(color, 0.3);
  hull(iso, {{-76, -17, 0, 152, 34, 14}, 52, color, lighter(color, 0.2), heading});
  auto gun = [&](float x, float facing) {
    iso.cylinder({deck.x(x), 0, 14}, 7, 6, lighter(color, 0.12));
    for (float y : {-2.0f, 2.0f})
      iso.edge({{deck.x(x + facing * 5), y, 18}, {deck.x(x + facing * 24), y, 20}},
               darker(color, 0.5), 2.4f);
  };
  // Its foot at 25 is the roof of deckHouse, 14 + 11, so it must be drawn after that. It stands
  // behind the bridge with a near bow and in front of it with a far one, hence the two places for
  // the call.
  auto funnel = [&] {
    iso.cylinder({deck.x(-26), 0, 25}, 6, 12, darker(color, 0.1), {{0.8f}, palette::red, 2.5f});
  };
  const Block deckHouse = deck.place({-40, -11, 14, 62, 22, 11}),
              bridge = deck.place({-10, -9, 25, 26, 18, 12});
  bool near = heading == Bow::Near;
  // The gun farther from the viewer goes first and the other one last; which is which depends on
  // the heading.
  near ? gun(-58, -1) : gun(36, 1);
  iso.shadow(deckHouse, 0.25);
  iso.box(deckHouse, house);
  iso.windows(deckHouse, 9, 1, Glass::Cold);
  if (near) funnel();
  iso.box(bridge, lighter(house, 0.15));
  iso.wallLeft(bridge.left(), bridge.x + 1, bridge.right() - 1, 30, 34, rgb(0xD8F6FF),
               rgb(0x4FA8D0));
  iso.wallRight(bridge.right(), -8, 8, 30, 34, rgb(0x8DDCF0), rgb(0x2C86A8));
  float middle = deck.x(0);
  // The foot is the bridge's roof, 25 + 12, and 30 more make the 67 of the beacon.
  mast(iso, {middle, 0, 37}, 30, 2.2f, rgb(0xD8E3EC));
  iso.edge({{middle - 7, 0, 56}, {middle + 7, 0, 56}}, rgb(0xD8E3EC), 2);
  iso.edge({{middle - 4, 0, 50}, {middle + 4, 0, 50}}, rgb(0xD8E3EC), 1.5f);
  beacon(iso, {middle, 0, 67}, tone::redLight);
  if (!near) funnel();
  near ? gun(36, 1) : gun(-58, -1);
}

void carrier(Iso& iso, Color color, Bow heading) {
  Deck deck(heading);
  hull(iso, {{-125, -28, 0, 250, 56, 20}, 46, color, rgb(0x55697D), heading});
  // Must equal the height of the hull above, since everything below stands on it.
  float z = 20;
  auto at = [&](float x, float y) { return Place{deck.x(x), y, z}; };
  // The runway slants over the deck; island and lifts stand on its far side.
  iso.face({at(-123, 2), at(88, -12), at(96, 8), at(-123, 24)}, rgb(0x45586B));
  iso.edge({at(-120, 2), at(88, -12)}, rgb(0xF2F8FC, 0.7), 1.3f);
  iso.edge({at(-120, 24), at(96, 8)}, rgb(0xF2F8FC, 0.7), 1.3f);
  iso.edge({at(-116, 13), at(104, -2)}, palette::brass3.fade(0.9), 1.6f, {9, 7});
  for (float x : {-80.0f, 30.0f})
    iso.face({at(x, -25), at(x + 24, -25), at(x + 24, -13), at(x, -13)}, rgb(0x6F879B));
  const Block island = deck.place({-30, -25, z, 46, 13, 17}),
              bridge = deck.place({-20, -24, z + 17, 24, 11, 10});
  // Turns are in radians: half a turn points the jets toward a far bow.
  float facing = deck.way > 0 ? 0 : 3.14159f;
  for (float x : {-100.0f, -84.0f, -68.0f}) jet(iso, at(x, -16), 15, facing + 0.5f, rgb(0xA9BCCB));
  iso.shadow(island, 0.3);
  iso.box(island, rgb(0x8EA4B7));
  iso.windows(island, 7, 1, Glass::Cold);
  iso.box(bridge, rgb(0xA8BCCB));
  iso.windows(bridge, 5, 1, Glass::Cold);
  Place top{deck.x(-8), -19, z + 27};
  mast(iso, top, 24, 2);
  iso.edge({{top.x - 6, top.y, z + 44}, {top.x + 6, top.y, z + 44}}, rgb(0xB9C9D8), 1.6f);
  beacon(iso, {top.x, top.y, z + 51}, tone::redLight);
  // These stand nearer to the viewer than the island and so come after it.
  for (float x : {28.0f, 46.0f}) jet(iso, at(x, 18), 15, facing - 0.4f, rgb(0xA9BCCB));
  jet(iso, at(62, -3), 16, facing - 0.07f, rgb(0xC3D2DF));
  for (float x = -110; x < 90; x += 25) iso.ellipse(Iso::at(at(x, 27.5f)), 1, 0.8f, rgb(0xFFE9A0));
}

}  // namespace look
