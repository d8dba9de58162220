/*
 * Draws nine army buildings out of blocks, faces and lines in an isometric view. armyBuildings()
 * hands out a table that pairs a name with a painter, and a painter draws its building on the Iso
 * it is given. The painters share no state; each works in coordinates around the middle of its
 * plot, with the ground at z 5. Later strokes cover earlier ones, so calls run roughly from the
 * back, where x and y are small, to the front, and details follow the wall they lie on.
 */
#include "look/scenery/buildings.h"
#include "look/scenery/props.h"
#include "look/scenery/vehicles.h"

namespace look {

namespace {

// A hall with a round roof, its gable and gates to the right.
void hangar(Iso& iso, const Block& hall, float rise, Color color, Color roof) {
  iso.box(hall, color);
  iso.barrelRoof(hall, rise, roof);
  // The gates reach 28 percent of the depth to either side of the middle, and 30 percent of the
  // rise up into the gable. The air base's hall is 36 deep from y -50, so its middle is -32 and
  // its gates span about -42 to -22; with its top at 17 and a rise of 17 they end at z 22.1. They
  // overlap the gable and so must follow the roof.
  float gate = hall.depth * 0.28f, middle = hall.y + hall.depth / 2;
  iso.wallRight(hall.right(), middle - gate, middle + gate, hall.z, hall.top() + rise * 0.3f,
                rgb(0xFFD58A), rgb(0xB97429));
  iso.edge({{hall.right(), middle, hall.z}, {hall.right(), middle, hall.top() + rise * 0.3f}},
           rgb(0x06101C, 0.4));
}

// Takes a Grandeur to fit the table below, but leaves it unnamed because the drawing does not
// depend on it. The same holds for the other painters here.
void barracks(Iso& iso, Grandeur) {
  iso.shadow({-46, -46, 5, 92, 46, 28});
  const Block house{-44, -44, 5, 86, 40, 26};
  iso.box(house, rgb(0xA58E6C));
  iso.windows(house, 9, 2);
  // The front wall lies at y -4: the house's y of -44 plus its depth of 40. The door follows the
  // windows so that it covers what is in its place.
  iso.wallLeft(-4, -8, 4, 5, 16, rgb(0xFFE6A0), rgb(0xC9812B));
  // The eaves stand out by 2 on each side of the house, and z 31 is its top, 5 + 26. Whoever
  // resizes the house has to move the roof and the door along with it.
  iso.gableRoof({-46, -46, 31, 90, 44, 0}, 15, rgb(0x8A5A46));
  for (float x : {-40.0f, -12.0f, 16.0f}) parkedTank(iso, x, 18, tone::army);
  iso.edge({{-46, 12, 5}, {44, 12, 5}}, rgb(0xFFE6A0, 0.6), 1.2f, {6, 5});
  flagPole(iso, {47, 8, 5}, 36, tone::redCloth);
}

void tankFactory(Iso& iso, Grandeur) {
  iso.shadow({-44, -40, 5, 80, 80, 40});
  const Block hall{-44, -40, 5, 80, 80, 24};
  iso.box(hall, tone::steel);
  iso.wallLeft(40, -32, -10, 5, 23, rgb(0x26384A), rgb(0x0F1C2A));
  iso.wallLeft(40, 2, 26, 5, 23, rgb(0xFFD58A), rgb(0xC9812B));
  for (float z : {9.0f, 13.0f, 17.0f}) iso.edge({{-32, 40, z}, {-10, 40, z}}, rgb(0x93ADC0, 0.3));
  for (int i = 0; i < 7; ++i) {
    // The last strip runs from -36 + 6 * 10.7 = 28.2 to 34.2, short of the hall's end at 40.
    float y = -36 + i * 10.7f;
    iso.wallRight(36, y, y + 6, 13, 21, rgb(0xE8B65E), rgb(0xC98A35));
  }
  // The saw-tooth roof lets light in from one side.
  for (int i = 0; i < 4; ++i) {
    // Four teeth of 20 fill the hall's depth of 80, from y -40 to 40, and `low` is the hall's top,
    // 5 + 24. Going up in y lets each tooth cover the foot of the one behind it.
    float y = -40 + i * 20.0f, low = 29, high = 43;
    iso.face({{-44, y, low}, {36, y, low}, {36, y, high}, {-44, y, high}}, rgb(0xA9E6F5),
             rgb(0x4F9DBB));
    iso.face({{-44, y, high}, {36, y, high}, {36, y + 20, low}, {-44, y + 20, low}}, rgb(0x7D97AB),
             rgb(0x9FB8C9));
    for (float x : {-24.0f, -4.0f, 16.0f})
      iso.edge({{x, y, high}, {x, y + 20, low}}, rgb(0x06101C, 0.15));
    iso.face({{36, y, low}, {36, y, high}, {36, y + 20, low}}, rgb(0x3F566B));
    iso.edge({{-44, y, high}, {36, y, high}, {36, y + 20, low}}, rgb(0xEAF5FF, 0.45));
  }
  chimney(iso, {-34, -30, 29}, 6, 38);
  chimney(iso, {-14, -34, 29}, 6, 31);
  parkedTank(iso, 8, 42, tone::army, 0.85f);
  iso.glow(Iso::at(14, 44, 12), 26, rgb(0xFFB95A), 0.4);
}

void airBase(Iso& iso, Grandeur) {
  iso.shadow({-50, -50, 5, 100, 38, 26});
  hangar(iso, {-50, -50, 5, 66, 36, 12}, 17, rgb(0x7D93A6), rgb(0x5C8D9E));
  iso.wallLeft(-14, -42, -18, 5, 16, rgb(0xFFD58A), rgb(0xB97429));
  iso.wallLeft(-14, -12, 10, 5, 16, rgb(0x23384C), rgb(0x0F1C2A));
  // Control tower
  iso.box({28, -42, 5, 15, 15, 34}, rgb(0xA9BCCB));
  // A block lower than the shaft, from z 8 to 36, keeps the windows clear of the ground and of the
  // platform at 39.
  iso.windows({28, -42, 8, 15, 15, 28}, 1, 2);
  // From here each part stands on the one before: 39 + 3 = 42, + 8 = 50, + 3 = 53, where the mast
  // begins, and + 16 = 69, where its light sits. A change to one height shifts all that follow.
  iso.box({24, -46, 39, 23, 23, 3}, rgb(0x8EA4B7));
  iso.box({25, -45, 42, 21, 21, 8}, rgb(0x57B4D8));
  iso.wallLeft(-24, 26, 45, 43, 49, rgb(0xD8F6FF), rgb(0x4FA8D0));
  iso.box({24, -46, 50, 23, 23, 3}, rgb(0xE4EDF4));
  mast(iso, {35, -35, 53}, 16);
  beacon(iso, {35, -35, 69}, tone::redLight);
  // Landing ground
  Point spot = Iso::at(12, 18, 5);
  iso.ellipse(spot, 40, 20, rgb(0x4A5F73), {rgb(0xFFE6A0, 0.95), 2.4f});
  iso.ellipse(spot, 31, 15.5f, {}, {rgb(0xF2F8FC, 0.6), 1.4f});
  // The shadow stays on the ground while the helicopter is drawn 15 higher on the screen, which
  // makes it seem to hover.
  iso.ellipse({spot.x + 4, spot.y + 2}, 27, 9, rgb(0x06101C, 0.4));
  helicopter(iso, {spot.x - 3, spot.y - 15}, 62, rgb(0x8FA46A));
  // The first pair names its type, from which that of the whole list is deduced; the bare braces
  // after it would not compile alone.
  for (auto [x, y] : {std::pair{47.0f, 47.0f}, {-47.0f, 47.0f}, {47.0f, 0.0f}, {-47.0f, 0.0f}})
    beacon(iso, {x, y, 6}, tone::greenLight);
}

void missilePlant(Iso& iso, Grandeur) {
  iso.shadow({-46, -46, 5, 50, 86, 24});
  const Block hall{-48, -46, 5, 50, 88, 20};
  iso.box(hall, rgb(0x7B8FA0));
  iso.windows(hall, 4, 1);
  iso.flatRoof(hall, rgb(0xC2503F));
  // The gear is set 4 above the hall's top, here 25 + 4. The other flat roofs in these painters
  // keep the same distance.
  roofGear(iso, {-46, -42, 29, 46, 80, 0}, 9);
  // The missiles stand 30 apart and are painted from the back, so that a nearer one covers the one
  // behind.
  for (float y : {-32.0f, -2.0f, 28.0f}) {
    float x = 26;
    iso.shadow({x - 8, y - 8, 5, 16, 16, 40}, 0.25);
    iso.box({x - 11, y - 11, 5, 22, 22, 4}, rgb(0x4C6074));
    // The arms run to the missile's axis; the body, painted after them, hides their ends.
    for (float z : {20.0f, 34.0f}) iso.edge({{x - 11, y - 11, z}, {x, y, z}}, rgb(0xD98C3B), 2.2f);
    mast(iso, {x - 11, y - 11, 9}, 32, 2.6f, rgb(0xD98C3B));
    iso.cylinder({x, y, 9}, 5.2f, 34, rgb(0xE6EDF2), {{0.3f, 0.78f}, rgb(0xD93631), 3});
    // The body starts at z 9 and is 34 high, so the nose sits at 43. Nose and fins are flat shapes
    // in screen points, where a smaller y is higher up.
    Point tip = Iso::at(x, y, 43);
    iso.polygon({{tip.x - 6.5f, tip.y + 1},
                 {tip.x - 4.5f, tip.y - 9},
                 {tip.x, tip.y - 18},
                 {tip.x + 4.5f, tip.y - 9},
                 {tip.x + 6.5f, tip.y + 1},
                 {tip.x, tip.y + 3.5f}},
                linear({tip.x - 6, 0}, {tip.x + 6, 0}, {{0, rgb(0xFF8C78)}, {1, rgb(0xA32528)}}));
    Point foot = Iso::at(x, y, 10);
    iso.polygon({{foot.x - 6, foot.y - 6}, {foot.x - 11, foot.y + 4}, {foot.x - 4, foot.y + 2}},
                rgb(0xD93631));
    iso.polygon({{foot.x + 6, foot.y - 6}, {foot.x + 11, foot.y + 4}, {foot.x + 4, foot.y + 2}},
                rgb(0x96242A));
  }
}

void shipyard(Iso& iso, Grandeur) {
  // The dock, with water below the level of the ground
  iso.face({{-10, -42, 5}, {46, -42, 5}, {46, 50, 5}, {-10, 50, 5}}, rgb(0x0F3A58), rgb(0x1E6C8C));
  iso.edge({{-10, 50, 5}, {-10, -42, 5}, {46, -42, 5}, {46, 50, 5}}, rgb(0x2A3F52), 4);
  // The line leaves out the near side at y 50, as it follows only three sides of the dock.
  iso.edge({{-10, 50, 6}, {-10, -42, 6}, {46, -42, 6}}, palette::brass3.fade(0.6), 1.2f, {6, 5});
  for (float y : {-30.0f, 0.0f, 34.0f})
    iso.edge({{34, y, 5}, {42, y, 5}}, rgb(0x8FE3EE, 0.5), 1.2f);
  patrolBoat(iso, {-7, -14, 5}, rgb(0x5E7488));
  const Block hall{-48, -48, 5, 34, 92, 20};
  iso.shadow(hall, 0.3);
  iso.box(hall, rgb(0x7E8FA0));
  iso.windows(hall, 3, 1);
  iso.flatRoof(hall, rgb(0x8FA3B5));
  roofGear(iso, {-46, -44, 29, 30, 84, 0}, 21);
  // The gantry crane spans the dock.
  Color beam = tone::crane;
  for (float y : {-34.0f, 30.0f}) {
    // The legs stand 2 outside the dock, whose sides are at x -10 and 46. The braces lean inward
    // by 12, from -12 to 0 and from 48 to 36, and meet the beam's height at 60.
    for (float x : {-12.0f, 48.0f}) {
      iso.edge({{x, y, 5}, {x, y, 60}}, x < 0 ? rgb(0xE2A63B) : rgb(0xC98521), 4);
      iso.edge({{x, y, 46}, {x + (x < 0 ? 12 : -12), y, 60}}, rgb(0xC98521), 2);
    }
    iso.edge({{-18, y, 58}, {54, y, 58}}, rgb(0xA9701C), 4);
    iso.edge({{-18, y, 61}, {54, y, 61}}, beam, 4);
  }
  iso.edge({{18, -34, 60}, {18, 30, 60}}, rgb(0xA9701C), 4);
  iso.edge({{18, -34, 63}, {18, 30, 63}}, beam, 4);
  iso.box({14, -6, 60, 9, 10, 6}, rgb(0xE4EDF4));
  iso.mark(Mark::Kind::Hook, {18, 0, 60});
  beacon(iso, {-12, 30, 64}, tone::redLight);
  beacon(iso, {48, -34, 64}, tone::redLight);
  // Somebody welds.
  Point spark = Iso::at(26, -4, 16);
  // The Dice is made here with a fixed number rather than shared, so the sparks do not depend on
  // what else was painted before.
  Dice dice(3);
  for (int i = 0; i < 10; ++i) {
    Point end{spark.x + dice(-13, 13), spark.y + dice(-10, 7)};
    iso.line({spark, end}, {rgb(0xFFF1B0, 0.8), 1});
  }
  iso.glow(spark, 24, rgb(0x9BE8FF), 0.9);
}

void harbour(Iso& iso, Grandeur) {
  const Block office{-48, -48, 5, 40, 34, 26};
  iso.shadow(office, 0.3);
  iso.box(office, rgb(0xB59A72));
  iso.windows(office, 5, 2);
  iso.gableRoof({-50, -50, 31, 44, 38, 0}, 15, rgb(0x2F6E8F));
  constexpr Color colors[] = {rgb(0xC2503F), rgb(0x2F7FCB), rgb(0xD99A3B), rgb(0x3E9B6B),
                              rgb(0x7E93A6)};
  // Rows hold 2, 3 and 2 layers. The color index moves by 3 from layer to layer, modulo 5, so a
  // container never has the color of the one below it: the middle row gets 2, 0 and 3.
  for (int row = 0; row < 3; ++row)
    for (int layer = 0; layer < 2 + row % 2; ++layer)
      container(iso, {4, -44 + row * 17.0f, 5 + layer * 11.0f, 30, 14, 11},
                colors[(row * 2 + layer * 3) % 5]);
  for (int i = 0; i < 2; ++i)
    container(iso, {-46 + i * 3.0f, 12, 5 + i * 11.0f, 30, 14, 11}, colors[i + 1]);
  // Harbor crane
  Color beam = rgb(0xE2533F);
  // The four legs lean together at one point, 20, 30, 44. The cabin, from z 40 to 51, is painted
  // next and hides the joint.
  for (auto [x, y] : {std::pair{8.0f, 18.0f}, {32.0f, 18.0f}, {8.0f, 42.0f}, {32.0f, 42.0f}})
    iso.edge({{x, y, 5}, {20, 30, 44}}, x == 8 ? beam : darker(beam, 0.3), 3.2f);
  iso.box({12, 22, 40, 16, 16, 11}, rgb(0xF0E6DA));
  iso.wallLeft(38, 15, 25, 43, 49, rgb(0xA8EEFF), rgb(0x58C4E0));
  iso.edge({{20, 26, 51}, {52, -6, 84}}, beam, 4);
  iso.edge({{16, 28, 56}, {10, 34, 66}, {52, -6, 84}}, darker(beam, 0.3), 1.6f);
  iso.mark(Mark::Kind::Hook, {52, -6, 84});
  beacon(iso, {52, -6, 86}, tone::redLight);
  truck(iso, -34, 38, rgb(0x2F7FCB));
}

void ammunition(Iso& iso, Grandeur) {
  // Halls with earth heaped against them
  for (float y : {-46.0f, -6.0f}) {
    // The bank leans toward the hall, from y - 2 on the ground to y + 4 at z 18. It comes before
    // the hall, which covers its middle and leaves the rest showing.
    iso.face({{-48, y - 2, 5}, {30, y - 2, 5}, {24, y + 4, 18}, {-42, y + 4, 18}}, rgb(0x5E8A58));
    hangar(iso, {-44, y, 5, 70, 32, 8}, 13, rgb(0x8A8F7A), rgb(0x6E8A5E));
  }
  constexpr Color brass = rgb(0xD9A441);
  for (int i = 0; i < 6; ++i) {
    float x = -42 + i * 10.0f, y = 42;
    iso.cylinder({x, y, 5}, 3.2f, 13, brass, {{0.2f}, rgb(0x8A5512), 1.5f});
    Point tip = Iso::at(x, y, 18);
    iso.polygon({{tip.x - 4, tip.y}, {tip.x, tip.y - 11}, {tip.x + 4, tip.y}, {tip.x, tip.y + 2}},
                linear({tip.x - 4, 0}, {tip.x + 4, 0}, {{0, rgb(0xFF8C78)}, {1, rgb(0xA32528)}}));
  }
  stack(iso, 34, -36, 5, tone::army);
  stack(iso, 34, -20, 5, tone::army);
  // Stands on the stack before it, 10 higher at the same place, and so must follow it.
  stack(iso, 34, -20, 15, tone::army);
  stack(iso, 34, 6, 5, tone::army);
  truck(iso, 22, 34, tone::army);
}

void refit(Iso& iso, Grandeur) {
  const Block hall{-46, -46, 5, 92, 42, 26};
  iso.shadow(hall);
  iso.box(hall, rgb(0x6E8CA6));
  // This block starts at z 17, where the doors end, so windows and doors share the wall without
  // overlapping.
  iso.windows({-46, -46, 17, 92, 42, 14}, 10, 1, Glass::Cold);
  for (float x : {-40.0f, -12.0f, 16.0f})
    iso.wallLeft(-4, x, x + 22, 5, 17, rgb(0xFFD58A), rgb(0xC9812B));
  iso.flatRoof(hall, rgb(0xE0A63E));
  roofGear(iso, {-42, -42, 35, 84, 34, 0}, 12);
  parkedTank(iso, -40, 14, rgb(0x8A9560), 1.15f);
  parkedTank(iso, 8, 14, rgb(0x5E86A8), 1.15f);
  // A crane lifts a turret.
  iso.edge({{-46, 44, 5}, {-46, 44, 44}}, tone::crane, 3);
  iso.edge({{-46, 44, 44}, {-12, 30, 44}}, tone::crane, 3);
  iso.mark(Mark::Kind::Hook, {-14, 31, 44});
  iso.box({22, 36, 5, 18, 10, 6}, rgb(0xC2503F));
  iso.cylinder({8, 43, 5}, 4, 8, rgb(0x2F7FCB));
}

void prison(Iso& iso, Grandeur) {
  // Draws a watchtower around its middle: shaft to z 29, cabin to 37, then the roof. The cabin is
  // 14 wide, which puts its lit front at y + 7.
  auto tower = [&](float x, float y) {
    iso.box({x - 5, y - 5, 5, 10, 10, 24}, rgb(0x7E8588));
    iso.box({x - 7, y - 7, 29, 14, 14, 8}, rgb(0x4F5F6B));
    iso.wallLeft(y + 7, x - 5, x + 5, 31, 35, rgb(0xFFE6A0), rgb(0xE8A94E));
    iso.box({x - 8, y - 8, 37, 16, 16, 2}, rgb(0xC2503F));
  };
  auto fence = [&](float x0, float y0, float x1, float y1) {
    for (float z : {8.0f, 12.0f, 16.0f}) iso.edge({{x0, y0, z}, {x1, y1, z}}, rgb(0xC3D0DB, 0.7));
    // Thirteen posts make twelve gaps, so that both ends of the fence get one.
    for (int i = 0; i <= 12; ++i) {
      float t = i / 12.0f, x = x0 + (x1 - x0) * t, y = y0 + (y1 - y0) * t;
      iso.edge({{x, y, 5}, {x, y, 17}}, rgb(0xC3D0DB, 0.8), 1.2f);
    }
  };
  iso.face({{-42, -42, 5}, {42, -42, 5}, {42, 42, 5}, {-42, 42, 5}}, rgb(0xA8987A), rgb(0xB8A27C));
  iso.box({-46, -44, 5, 4, 88, 12}, rgb(0x8A9093));
  iso.box({-44, -46, 5, 88, 4, 12}, rgb(0x8A9093));
  // The towers are spread over the painter by depth: this one behind the cells, the two at the
  // sides after them, and the nearest last, over the ends of both fences.
  tower(-42, -42);
  const Block cells{-28, -30, 5, 60, 34, 22};
  iso.shadow(cells);
  iso.box(cells, rgb(0x9AA0A2));
  iso.windows(cells, 9, 2);
  iso.flatRoof(cells, rgb(0xAEB5B8));
  roofGear(iso, {-26, -28, 31, 56, 30, 0}, 3);
  groundRing(iso, {2, 24, 5}, 9, rgb(0xFFFFFF, 0.5), 1.2f);
  tower(-42, 42);
  tower(42, -42);
  fence(-36, 44, 38, 44);
  fence(44, -36, 44, 38);
  tower(42, 42);
}

constexpr BuildingKind kinds[] = {
    {"barracks", barracks},     {"tank-factory", tankFactory},
    {"air-base", airBase},      {"missile-plant", missilePlant},
    {"shipyard", shipyard},     {"harbour", harbour},
    {"ammunition", ammunition}, {"refit", refit},
    {"prison", prison},
};

}  // namespace

// The span only points to the table, which is constant and lives as long as the program, so
// callers may keep it.
std::span<const BuildingKind> armyBuildings() { return kinds; }

}  // namespace look
