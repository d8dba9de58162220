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

// From above, lying flat; turned clockwise from x.
void jet(Iso& iso, Place middle, float length, float turn, Color color);
// Three quarters from the side, with a standing rotor; `middle` is that of the cabin.
void helicopter(Iso& iso, Point middle, float length, Color color);
// The air that a turning rotor blurs, to lay over it.
void rotorBlur(Iso& iso, Point hub, float radius);

void patrolBoat(Iso& iso, Place stern, Color color);
void destroyer(Iso& iso, Color color);  // about 150 long, with its middle at the origin
void carrier(Iso& iso, Color color);    // about 250 long, with its middle at the origin

}  // namespace look
