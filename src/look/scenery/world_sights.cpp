/*
 * Draws the landmarks of map events as stacks of simple solids, each block starting at the height
 * where the one below ends. A flag or colour that changes the picture also changes the name given
 * to art, so the variants stay apart. Parts are painted in the order written, with glows before
 * the things they surround and the fortress's nearest turret last.
 */
#include "look/scenery/world_sights.h"

#include <string>

#include "look/scenery/props.h"
#include "look/scenery/vehicles.h"

namespace look {

Art worldBoss(bool isAwake) {
  return art(isAwake ? "world/boss-awake" : "world/boss-asleep", [isAwake](Iso& iso) {
    constexpr Color hull = rgb(0x4A4F5C), plate = rgb(0x656C7C), trim = rgb(0x8E2F33);
    const Color eye = isAwake ? rgb(0xFF4A32) : rgb(0x3A2A2C);
    // The barrels run towards higher x and y, so towards the viewer, and rise from 52 to 66.
    // Adding side to x and taking it from y sets the two next to each other.
    const auto turret = [&](float x, float y) {
      iso.cylinder({x, y, 22}, 17, 22, plate, {{0.7f}, trim, 4});
      iso.dome({x, y, 44}, 15, hull);
      for (const float side : {-4.f, 4.f})
        iso.edge({{x + 8 + side, y + 8 - side, 52}, {x + 32 + side, y + 32 - side, 66}},
                 rgb(0x22252C), 4);
    };
    iso.shadow({-84, -84, 0, 168, 168, 40});
    iso.box({-84, -84, 0, 168, 168, 8}, rgb(0x343842));
    iso.box({-74, -74, 8, 148, 148, 14}, hull);
    turret(-56, -56);
    turret(56, -56);
    turret(-56, 56);
    // Heights add up from here: 22 + 40 = 62 for the cap, 68 for the drum and 94 for the dome.
    // Raising the keep means moving them all.
    const Block keep{-36, -36, 22, 72, 72, 40};
    iso.box(keep, plate);
    iso.windows(keep, 5, 2, isAwake ? Glass::Warm : Glass::Cold);
    iso.box({-40, -40, 62, 80, 80, 6}, trim);
    iso.cylinder({0, 0, 68}, 26, 26, hull, {{0.5f}, eye, 6});
    iso.dome({0, 0, 94}, 24, eye);
    if (isAwake) iso.glow(Iso::at(0, 0, 104), 70, eye, 0.7);
    // The nearest turret must cover the keep and its glow.
    turret(56, 56);
  });
}

Art territoryTower(Color owner) {
  // The dashes keep colours apart: without them 1, 23, 4 and 12, 3, 4 would both read 1234.
  const auto name = "world/tower-" + std::to_string(owner.r) + "-" + std::to_string(owner.g) + "-" +
                    std::to_string(owner.b);
  return art(name, [owner](Iso& iso) {
    constexpr Color stone = rgb(0xA9B0BA);
    iso.shadow({-28, -28, 0, 56, 56, 30});
    iso.box({-28, -28, 0, 56, 56, 10}, rgb(0x7C838F));
    iso.box({-13, -13, 10, 26, 26, 52}, stone);
    const Block cabin{-20, -20, 62, 40, 40, 18};
    iso.box(cabin, stone);
    iso.windows(cabin, 3, 1);
    iso.box({-23, -23, 80, 46, 46, 5}, owner);
    iso.edge({{0, 0, 85}, {0, 0, 122}}, rgb(0xE4E8EE), 2);
    iso.face({{0, 0, 122}, {18, -12, 115}, {0, 0, 106}}, owner);
  });
}

Art treasureDig(bool hasChest) {
  return art(hasChest ? "world/treasure" : "world/dig", [hasChest](Iso& iso) {
    iso.ellipse({0, 0}, 54, 27, rgb(0xB89A62, 0.8));
    iso.shadow({-34, -22, 0, 30, 26, 12}, 0.3);
    iso.gableRoof({-34, -22, 0, 30, 26, 0}, 24, rgb(0xD9CBA0));
    iso.ellipse(Iso::at(14, 12), 24, 12, rgb(0x4A3A26));
    iso.dome({14, -22, 0}, 11, rgb(0x8A6238));
    // Without a chest the drawing ends here, with a pale shaft standing in the pit.
    if (!hasChest) return iso.edge({{14, 12, 0}, {20, 6, 30}}, rgb(0xE4E8EE), 3);
    iso.glow(Iso::at(14, 12, 12), 44, rgb(0xFFD45A), 0.8);
    // The chest is centred on the pit, at 0 + 14 and 3 + 9, and its lid gets the same block.
    iso.box({0, 3, 0, 28, 18, 13}, rgb(0x8A5228));
    iso.barrelRoof({0, 3, 0, 28, 18, 13}, 8, rgb(0xF0BC3C));
  });
}

Art robberCamp(bool hasChest) {
  return art(hasChest ? "world/robbers-chest" : "world/robbers", [hasChest](Iso& iso) {
    constexpr Color canvas = rgb(0x6B7350), truckGreen = rgb(0x4F5B3C);
    for (const float r : {58.f, 50.f}) iso.ellipse({0, 2}, r, r * 0.5f, rgb(0x3A2E1E, 0.3));
    truck(iso, -30, -26, truckGreen);
    iso.shadow({-40, 4, 0, 30, 28, 12}, 0.3);
    iso.gableRoof({-40, 4, 0, 30, 28, 0}, 22, canvas);
    // The dark entrance lies on the tent's near side, at x = -40 + 30, around the middle of its
    // depth, 4 + 14. Move both together.
    iso.face({{-10, 13, 0}, {-10, 23, 0}, {-10, 18, 14}}, rgb(0x14160F));
    stack(iso, 14, -20, 0, rgb(0xA67C48));
    container(iso, {22, -2, 0, 24, 12, 12}, rgb(0x9C3B34));
    const Point fire = Iso::at(4, 30, 2);
    iso.glow({fire.x, fire.y - 4}, 26, rgb(0xFF9A3B), 0.8);
    iso.polygon(smooth({{fire.x - 5, fire.y},
                        {fire.x - 2, fire.y - 9},
                        {fire.x + 1, fire.y - 15},
                        {fire.x + 5, fire.y}}),
                rgb(0xFFB347));
    rifleman(iso, {-2, 42, 0}, 1, rgb(0x5A4636));
    rifleman(iso, {34, 24, 0}, 1, rgb(0x5A4636));
    flagPole(iso, {-40, 0, 0}, 54, rgb(0x1E2026));
    // The chest is an addition on top of the finished camp, so both variants agree in the rest.
    if (!hasChest) return;
    iso.glow(Iso::at(18, 26, 10), 40, rgb(0xFFD45A), 0.8);
    iso.box({8, 18, 0, 24, 16, 11}, rgb(0x8A5228));
    iso.barrelRoof({8, 18, 0, 24, 16, 11}, 8, rgb(0xF0BC3C));
  });
}

}  // namespace look
