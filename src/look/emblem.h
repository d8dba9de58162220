#pragma once
#include <string>

#include "engine/picture.h"

// The emblems of corps, and the pictures of a corps's home.
namespace look {

struct Emblem {
  std::string icon = "anchor";
  std::string border = "plain";  // or "laurels", "wings"
  int field = 0;                 // one of eight palettes
  int metal = 0;                 // gold, silver, bronze
};

// The shield is 60 % of the height. Wings make the picture wider than it is high.
engine::PictureRef emblem(const Emblem& emblem, float height);
// The emblem over the sea at sunset, between two flags, with an empty sash at `sashFromTop`.
inline constexpr float sashFromTop = 240;
engine::PictureRef emblemScene(const Emblem& emblem, engine::Size size);

}  // namespace look
