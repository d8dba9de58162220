#pragma once
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/picture.h"
#include "look/shapes.h"

// Drawn icons by name ("battle-tank"). Without the icon package each is a plain tile.
namespace look {

struct IconStyle {
  std::vector<Color> shades{palette::white};  // from top to bottom
  float outline = 0;                          // points of dark edge around it
  float shadow = 2;                           // how far down it lies
};

// Light at the top, darker at the bottom, from one color.
std::vector<Color> shades(Color color);
inline const std::vector<Color> brassShades{palette::brass1, palette::brass3, palette::brass4};

// Gold, gems and the four raw materials have their own color wherever their icon stands.
std::optional<Color> resourceIconColor(std::string_view name);

// A picture of size × size points, outline and shadow included.
engine::PictureRef icon(std::string_view name, float size, IconStyle style = {});
// Paints the icon within a bigger picture; here outline and shadow reach beyond the size.
void paintIcon(Canvas& canvas, std::string_view name, Point centre, float size,
               const IconStyle& style = {});

}  // namespace look
