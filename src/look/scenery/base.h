#pragma once
#include "look/scenery/iso.h"

// The land on which a base is built: a wooded headland with quays around a harbor basin. It is
// larger than the screen. All places are points from the bottom left corner of the whole land;
// what has the lower y stands nearer and covers what has the higher.
namespace look {

inline constexpr Size baseSize{1920, 1536};

// The ground in tiles that fit any texture, each with its bottom left corner.
struct GroundTile {
  engine::PictureRef picture;
  Point at;
};
std::vector<GroundTile> baseGround();

// Where buildings stand: the command center's place first, then the others from the middle
// outward. `reach` is that of a building's concrete.
struct BasePlot {
  Point at;
  float reach;
};
const std::vector<BasePlot>& basePlots();

// Ships at their moorings.
struct MooredShip {
  Art art;
  Point at;
  bool mirrored;
};
std::vector<MooredShip> mooredShips();

// Where the player's carriers lie, the best first, and from where one comes in.
struct CarrierBerth {
  Point at, from;
  bool mirrored;
};
const std::vector<CarrierBerth>& carrierBerths();
Art mooredCarrier(int quality);

// Boats that pass by, each from one edge of the land to another.
struct Course {
  Art ship, wake;
  Point bow;  // from the ship's place: there the wake begins
  Point from, to;
  double seconds;
  bool mirrored;
};
std::vector<Course> passingShips();

// The shadow of a cloud, to drift over the land.
engine::PictureRef cloudShadow();

}  // namespace look
