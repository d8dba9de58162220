/*
 * Paints a navy plate, set in by 4 to leave room for its brass edge, and then the anchor over its
 * middle.
 */
#include "look/app_icon.h"

#include "look/icons.h"

namespace look {

engine::PictureRef appIcon() {
  constexpr float side = 128;
  return engine::painted("app-icon", {side, side}, [](Canvas& canvas) {
    plate(canvas, inner({0, 0, side, side}, 4), 22,
          vertical(0, side, {palette::steel5, palette::navy7, palette::ink}), {palette::brass4, 6});
    paintIcon(canvas, "anchor", {side / 2, side / 2}, 88, {brassShades, 2, 3});
  });
}

}  // namespace look
