#pragma once
#include "engine/picture.h"
#include "look/shapes.h"

// What the result of a fight is presented with: brass and red, or dull steel.
namespace look {

enum class Verdict { Victory, Defeat };

// Rays from a point `centre` below the upper edge.
engine::PictureRef verdictSky(Verdict verdict, Size size, float centre);
// Laurels and a shield above a ribbon. Its text stands `verdictRibbon` above the lower edge.
inline constexpr float verdictRibbon = 58;
engine::PictureRef verdictEmblem(Verdict verdict);

}  // namespace look
