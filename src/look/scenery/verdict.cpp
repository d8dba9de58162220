/*
 * Paints the sky and the emblem that go with the result of a fight. Both functions keep one layout
 * for victory and defeat and let `won` choose the name, the colors and the icon. Layers go on from
 * back to front, so their order matters.
 */
#include "look/scenery/verdict.h"

#include <numbers>

#include "look/icons.h"
#include "look/scenery/iso.h"

namespace look {

engine::PictureRef verdictSky(Verdict verdict, Size size, float centre) {
  const bool won = verdict == Verdict::Victory;
  const auto name =
      std::string(won ? "verdict/sky/won/" : "verdict/sky/lost/") + std::to_string(int(centre));
  return engine::painted(name, size, [=](Canvas& canvas) {
    constexpr int rays = 24;
    const Point middle{size.width / 2, centre};
    // Rays end 1.2 heights from the middle. In a sky of 400 by 800 with `centre` at 300 that is
    // 960, well past the farthest corner, about 539 away.
    const auto far = [&](float angle) {
      return middle + Point{std::cos(angle), std::sin(angle)} * (size.height * 1.2f);
    };
    const Color light = won ? rgb(0xF2BE4C) : palette::steel4;
    canvas.rect({0, 0, size.width, size.height},
                vertical(0, size.height,
                         {won ? rgb(0x1A2340) : rgb(0x1C1A26), won ? rgb(0x173A5C) : rgb(0x1C2838),
                          won ? rgb(0x0E2A47) : palette::navy9, rgb(0x07111F)}));
    for (int i = 0; i < rays; ++i) {
      // Rays start about 0.26 apart and are 0.13 wide, so light and gap are nearly equal.
      const float angle = 2 * std::numbers::pi_v<float> * float(i) / rays + 0.06f;
      canvas.polygon({middle, far(angle), far(angle + 0.13f)}, light.fade(won ? 0.075 : 0.04));
    }
    glow(canvas, middle, 460, won ? rgb(0xEDAA2C) : rgb(0x8E1B20), 0.5);
  });
}

engine::PictureRef verdictEmblem(Verdict verdict) {
  using namespace palette;
  const bool won = verdict == Verdict::Victory;
  const auto paint = [won](Canvas& canvas) {
    const std::vector<Color> metal = won ? std::vector{brass3, brass4, brass5, brass7}
                                         : std::vector{rgb(0xC3D0DB), rgb(0x8798A8), rgb(0x42505F)};
    const auto cloth = buttonColors(won ? ButtonKind::Red : ButtonKind::Gray);
    const Stroke rim{abyss, 3};
    paintIcon(canvas, "laurels", {320, 166}, 330, {metal, 2, 5});
    plate(canvas, {232, 70, 176, 190}, {60, 60, 70, 70}, vertical(70, 260, metal), {abyss, 4});
    // Inset by 10 on each side, which leaves a rim of metal around the shield.
    plate(canvas, {242, 80, 156, 170}, {54, 54, 62, 62},
          vertical(80, 250, {won ? rgb(0x2F6594) : rgb(0x3A4656), rgb(0x0B1F38)}), {abyss, 2});
    paintIcon(canvas, won ? "anchor" : "sinking-ship", {320, 162}, 124,
              {won ? brassShades : metal, 2, 4});
    for (const float side : {-1.f, 1.f}) {
      // Mirrors the ribbon's tail about 320, the middle of the width. The inner ends, 200 from it,
      // are hidden by the ribbon, which must therefore come later.
      const auto at = [&](float x, float y) { return Point{320 + side * x, y}; };
      canvas.polygon({at(300, 270), at(200, 254), at(200, 326), at(300, 340), at(272, 305)},
                     vertical(254, 340, {cloth.face[2], cloth.lip}), rim);
    }
    // The ribbon's middle is at 288, which is 58 above the lower edge at 346; verdictRibbon has to
    // follow if it moves.
    canvas.polygon({{72, 244}, {568, 244}, {552, 332}, {88, 332}}, vertical(244, 332, cloth.face),
                   {abyss, 4});
    canvas.line({{78, 251}, {562, 251}}, {cloth.edge.fade(0.6), 2});
    canvas.line({{92, 325}, {548, 325}}, {metal[0].fade(0.8), 2});
  };
  return engine::painted(won ? "verdict/emblem/won" : "verdict/emblem/lost", {640, 346}, paint);
}

}  // namespace look
