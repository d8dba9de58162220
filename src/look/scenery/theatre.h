#pragma once
#include "look/scenery/iso.h"

// Where the campaign is fought: land and sea around the enemy's strongholds.
namespace look {

enum class Stronghold {
  Camp = 801,
  Outpost,
  Radar,
  Depot,
  Battery,
  Airfield,
  Works,
  Fort,
  Citadel,
  Boats = 813,
  Destroyer,
  Carrier,
};
constexpr bool isAfloat(Stronghold kind) {
  return kind >= Stronghold::Boats && kind <= Stronghold::Carrier;
}
inline constexpr Color heldColor = rgb(0x3A93EA);  // of those that the player has taken
// With its anchor in the middle of its ground. An unknown kind is an outpost.
Art stronghold(Stronghold kind, Color owner);

enum class Landscape {
  Green = 1,
  Desert,
  Snow,
  Isles,
  Plains,
  Fog,
  Jungle,
  Ash,
  Autumn,
  Salt,
  Storm,
  Heights,
  Dusk
};

// The land follows the strongholds: it lies below those that stand and the roads between them, and
// leaves room for those that float. Points count from the bottom left corner.
struct Theatre {
  struct Site {
    Point at;
    Stronghold kind;
    int from = -1;        // the site from which the way leads here
    bool secret = false;  // no road gives it away
  };
  Landscape landscape = Landscape::Green;
  Size size;
  std::vector<Site> sites;
};
// A strip of its ground, as high as the theater.
engine::PictureRef theatreGround(const Theatre& theatre, float left, float width);

engine::PictureRef siteRing();             // white: tint it; lies around a stronghold
engine::PictureRef sitePlate(Color edge);  // below its name and stars; stretches

}  // namespace look
