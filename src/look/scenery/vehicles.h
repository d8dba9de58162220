#pragma once
#include "look/scenery/iso.h"

// Ships and aircraft that stand about in the scenes. All lie along x.
namespace look {

enum class Bow { Near, Far };  // the end that points down right, or up left

struct Hull {
  Block body;  // z is the water line
  float bow;   // length of the pointed part
  Color side, deck;
  Bow heading = Bow::Near;
};
void hull(Iso& iso, const Hull& ship);

// A solid whose walls lean inward by `inset` at the top.
void wedge(Iso& iso, const Block& block, float inset, Color color);

// Wheels in a row on the side that looks left.
void wheels(Iso& iso, float y, float from, float to, int count, float z, float radius);
// A tube with light along its upper side.
void tube(Iso& iso, Place from, Place to, float width, Color color);
// Standing, with his rifle raised along x: `ahead` is 1 or -1.
void rifleman(Iso& iso, Place foot, float ahead, Color color);

// From above, lying flat; turned clockwise from x.
void jet(Iso& iso, Place middle, float length, float turn, Color color);
// Three quarters from the side, its nose to the left; `middle` is that of the cabin.
enum class Nose { Left, Right };
void helicopter(Iso& iso, Point middle, float length, Color color, Nose nose = Nose::Left);

void patrolBoat(Iso& iso, Place stern, Color color);
// With their middle at the origin; about 60, 60, 60, 150 and 250 long.
void riflemen(Iso& iso, Color color, Bow heading, float z = 0);
void tank(Iso& iso, Color color, Bow heading, float z = 0);
void rocketTruck(Iso& iso, Color color, Bow heading, float z = 0);
void destroyer(Iso& iso, Color color, Bow heading = Bow::Near);
void carrier(Iso& iso, Color color, Bow heading = Bow::Near);

}  // namespace look
