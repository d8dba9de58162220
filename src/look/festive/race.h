#pragma once
#include <vector>

#include "look/pictures.h"

// The boat race, seen from the side. Lanes count from 1, and their four colors repeat.
namespace look::festive {

Color laneColor(int lane);
engine::PictureRef laneNumber(int lane, float side);

// A carrier that sails to the right, and the foam behind it.
inline constexpr Size raceBoatSize{136, 50};
engine::PictureRef raceBoat(int lane);
engine::PictureRef raceWake(float length);

// One screen of the course, with a line of buoys on either side of each lane.
enum class Shore { Start, Open, Beach };
struct RaceSea {
  Size size;
  std::vector<float> buoys;  // from the top
  Shore shore = Shore::Open;
  float lineAt = 0;  // where the line of the start or the finish crosses the upper edge
  float slant = 0;   // how far it leans back at the lower one
};
engine::PictureRef raceSea(const RaceSea& sea);

}  // namespace look::festive
