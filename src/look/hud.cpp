/*
 * Paints the bars, tags and buttons that lie over the main screen. Bars are painted for a screen
 * 640 wide and go straight to the engine, without a margin, as they end at its sides. Tags and
 * round buttons go through `part`, whose margin takes their shadows and outlines. Within a picture
 * the order is from back to front: shadow, body, rim, light, then the icon. Pictures with an icon
 * have its name in theirs, so that one icon is not taken for another.
 */
#include "look/hud.h"

#include <numbers>

namespace look::hud {

using namespace palette;
using picture::part;

namespace {

const std::vector<Color> brassRun{brass1, brass3, brass4, brass5};
constexpr float screen = 640;

}  // namespace

PictureRef shade(ScreenEdge edge) {
  constexpr float height = 150;
  // The gradient runs from the edge of the screen inwards. For the lower one its ends are swapped,
  // from 150 to 0, while the colors keep their order, so the dark end is at the edge both times.
  bool upper = edge == ScreenEdge::Upper;
  return engine::painted(
      upper ? "hud/shade/upper" : "hud/shade/lower", {screen, height}, [=](Canvas& canvas) {
        canvas.rect({0, 0, screen, height}, vertical(upper ? 0 : height, upper ? height : 0,
                                                     {abyss.fade(0.55), abyss.fade(0)}));
      });
}

PictureRef topBar() {
  // The picture is 10 taller than the bar, for the shadow. What stands under the bar has to be
  // placed by topBarHeight and not by the height of the picture.
  constexpr float brassTop = 44, shade = 10;
  return engine::painted("hud/top", {screen, topBarHeight + shade}, [](Canvas& canvas) {
    canvas.rect({0, 0, screen, brassTop},
                vertical(0, brassTop, {Color::hex(0x1D3A5B), Color::hex(0x0E1F35)}));
    canvas.rect({0, 0, screen, 1}, shine.fade(0.4));
    canvas.rect({0, brassTop, screen, topBarHeight - brassTop}, brass(brassTop, topBarHeight));
    canvas.rect({0, topBarHeight, screen, shade},
                vertical(topBarHeight, topBarHeight + shade, {shadow.fade(0.5), shadow.fade(0)}));
  });
}

PictureRef nameGround(Size size) {
  return part("hud/name", size, [=](Canvas& canvas) {
    auto [width, height] = size;
    plate(canvas, {0, 0, width, height}, {0, 14, 14, 0},
          vertical(0, height, {Color::hex(0x0E1E34, 0.92), Color::hex(0x091424, 0.82)}));
    // An open line: it follows the lower edge, both cuts and the right side, and leaves out the
    // left and the upper edge. Its corners repeat the cut of 14 and must change with it.
    canvas.line(
        {{0, height}, {width - 14, height}, {width, height - 14}, {width, 14}, {width - 14, 0}},
        {brass4.fade(0.8), 1.5});
  });
}

PictureRef levelTag() {
  constexpr float width = 64, height = 20;
  return part("hud/level", {width, height}, [](Canvas& canvas) {
    canvas.polygon({{0, 0}, {width, 0}, {width - 7, height}, {7, height}},
                   vertical(0, height, {navy6, navy9}), {brass4, 2});
  });
}

PictureRef vipTag() {
  constexpr float width = 88, height = 34, middle = height / 2;
  return part("hud/vip", {width, height}, [](Canvas& canvas) {
    // A hexagon set in by `in`. The tips and the flat edges move, while the four other corners
    // keep their 10 from the side: at 2.5 the tips are at 2.5 and 85.5 and the edges at 2.5 and
    // 31.5.
    auto shape = [](float in) {
      float top = in, bottom = height - in;
      return std::array<Point, 6>{{{10, top},
                                   {width - 10, top},
                                   {width - in, middle},
                                   {width - 10, bottom},
                                   {10, bottom},
                                   {in, middle}}};
    };
    canvas.polygon(
        shape(0),
        vertical(0, height, {Color::hex(0xFFE9A6), Color::hex(0xDFA238), Color::hex(0x8C5A10)}),
        {abyss, 2.5f});
    canvas.polygon(shape(2.5f), {}, {Color::hex(0xFFF9E3, 0.7), 1.3f});
  });
}

PictureRef queue(Queue state) {
  constexpr float width = 134, height = 46;
  // Any state but Free gives the same picture, so there are just two names.
  bool free = state == Queue::Free;
  return part(free ? "hud/queue/free" : "hud/queue", {width, height}, [=](Canvas& canvas) {
    plate(canvas, {0, 2, width, height}, {0, 10, 10, 0}, shadow.fade(0.4));
    plate(canvas, {0, 0, width, height}, {0, 10, 10, 0},
          vertical(0, height, {Color::hex(0x183250, 0.95), Color::hex(0x0A1627, 0.92)}));
    // Open at the left, where the colored strip painted next closes the shape. The points at the
    // right repeat the cut of 10.
    canvas.line({{0, 0},
                 {width - 10, 0},
                 {width, 10},
                 {width, height - 10},
                 {width - 10, height},
                 {0, height}},
                {(free ? green : steel4).fade(0.8), 1.4f});
    canvas.rect({0, 0, 4, height}, free ? green : brass4);
  });
}

PictureRef taskBar(float width) {
  constexpr float height = 50;
  return part("hud/task", {width, height}, [=](Canvas& canvas) {
    Rect area{0, 0, width, height};
    plate(canvas, {0, 3, width, height}, 12, shadow.fade(0.45));
    plate(canvas, area, 12,
          vertical(0, height, {Color::hex(0x21466C, 0.96), Color::hex(0x0C1B2E, 0.95)}),
          {abyss, 2.5f});
    plate(canvas, inner(area, 1.5f), 11, {}, {brass4.fade(0.85), 1.5f});
    // The brass field stays 4 inside the bar and follows its cut corners. Its right side slants
    // from 52 to 40; the icon, 28 wide around 25, ends at 39 and so stays on it.
    canvas.polygon(
        {{4, 13}, {13, 4}, {52, 4}, {40, height - 4}, {13, height - 4}, {4, height - 13}},
        vertical(0, height, brassRun));
    paintIcon(canvas, "checklist", {25, height / 2}, 28, {{onBrass}, 0, 0});
  });
}

PictureRef chatLine() {
  return engine::painted("hud/chat", {screen, chatLineHeight}, [](Canvas& canvas) {
    canvas.rect({0, 0, screen, chatLineHeight},
                vertical(0, chatLineHeight, {Color::hex(0x0B1828), Color::hex(0x081220)}));
    canvas.rect({0, 0, screen, 1}, steel4.fade(0.5));
  });
}

PictureRef bottomBar() {
  constexpr Rect area{0, 0, screen, bottomBarHeight};
  return engine::painted("hud/bottom", {area.width, area.height}, [=](Canvas& canvas) {
    canvas.rect(area, vertical(0, area.height,
                               {Color::hex(0x21446A), Color::hex(0x132B47), Color::hex(0x0A1728)}));
    // After the ground and before the brass, so that only the ground is hatched.
    hatch(canvas, area, 0.03);
    canvas.rect({0, 0, area.width, 4}, brass(0, 4));
    canvas.rect({0, 4, area.width, 1}, shadow.fade(0.7));
  });
}

PictureRef medallion(const std::string& icon) {
  // The name plate reaches from 102 to 132, which is the full height of the picture; its outline
  // goes into the margin. The icon, 72 high around 59, ends at 95 and leaves the plate free.
  constexpr float radius = 64, middle = radius, plateTop = 102;
  return part("hud/medallion/" + icon, {2 * radius, 2 * radius + 4}, [=](Canvas& canvas) {
    Point centre{middle, middle};
    canvas.circle({middle, middle + 4}, radius + 1, shadow.fade(0.55));
    canvas.circle(centre, radius, vertical(0, 2 * radius, {brass1, brass4, brass5, brass7}),
                  {abyss, 3});
    canvas.circle(centre, radius - 8,
                  vertical(0, 2 * radius, {Color::hex(0x0A1A2E), Color::hex(0x1B4A78)}),
                  {abyss, 2});
    // The marks of a dial, one every 10 degrees. They start at 54, just inside the dark disc of
    // 56. Where i is 0, 9, 18 or 27, at the quarters, they are 9 long, otherwise 4.
    for (int i = 0; i < 36; ++i) {
      float angle = float(i) * float(std::numbers::pi) / 18, x = std::cos(angle),
            y = std::sin(angle);
      float outer = radius - 10, end = outer - (i % 9 ? 4 : 9);
      canvas.line({{middle + x * outer, middle + y * outer}, {middle + x * end, middle + y * end}},
                  {steel3.fade(0.8), 1.2f});
    }
    glow(canvas, centre, 60, Color::hex(0x3FB6F0), 0.6);
    paintIcon(canvas, icon, {middle, middle - 5}, 72,
              {{Color::hex(0xE9FBFF), Color::hex(0x8FDCF5), Color::hex(0x3E9FD0)}, 1.5f, 3});
    // Comes last, as it lies across the lower part of the rim and the dial.
    canvas.polygon({{12, plateTop}, {116, plateTop}, {106, plateTop + 30}, {22, plateTop + 30}},
                   vertical(plateTop, plateTop + 30,
                            {Color::hex(0xFFE9A6), Color::hex(0xE3AE48), Color::hex(0xA97422)}),
                   {abyss, 2.5f});
  });
}

PictureRef sideButton(const std::string& icon, Color light) {
  constexpr float side = 54, middle = side / 2;
  return part("hud/side/" + icon, {side, side}, [=](Canvas& canvas) {
    Point centre{middle, middle};
    // One larger than the button and 2 lower, so it shows mostly at the lower edge.
    canvas.circle({middle, middle + 2}, middle + 1, shadow.fade(0.45));
    canvas.circle(
        centre, middle,
        vertical(0, side, {Color::hex(0x2D5883), Color::hex(0x173453), Color::hex(0x0B1A2D)}),
        {abyss, 2.5f});
    canvas.circle(centre, middle - 2, {}, {brass4, 2});
    canvas.circle(centre, middle - 5, {}, {shine.fade(0.18), 1});
    // The light under the icon and the icon itself take their color from `light`; the disc and the
    // brass rim are the same for every button.
    glow(canvas, {middle, middle + 4}, 24, light, 0.35);
    paintIcon(canvas, icon, {middle, middle - 1}, 36,
              {{lighter(light, 0.8), lighter(light, 0.25), light}, 1.2f, 2});
  });
}

PictureRef sideName(Size size) {
  return part("hud/side-name", size, [=](Canvas& canvas) {
    plate(canvas, {0, 0, size.width, size.height}, size.height / 3, Color::hex(0x0A1627, 0.85));
  });
}

PictureRef entry(const std::string& icon) {
  constexpr float side = 72, middle = side / 2;
  return engine::painted("hud/entry/" + icon, {side, side}, [=](Canvas& canvas) {
    // No disc here: the glow alone sets the icon off from what is behind it.
    glow(canvas, {middle, middle + 4}, middle, Color::hex(0x3A93EA), 0.3);
    paintIcon(canvas, icon, {middle, middle - 2}, 56, {brassRun, 1.5f, 3});
  });
}

PictureRef ring(float radius) {
  constexpr float band = 44;
  // The band lies half inside and half outside the radius, so the picture needs 22 beyond it and 2
  // more for the outer line. A radius of 200 gives a middle at 224 and a side of 448.
  const float middle = radius + band / 2 + 2;
  return engine::painted("hud/ring", {2 * middle, 2 * middle}, [=](Canvas& canvas) {
    const Point centre{middle, middle};
    canvas.circle(centre, radius, {}, {ink.fade(0.6), band});
    // The two lines cover the edges of the band, so they have to move with its width.
    canvas.circle(centre, radius + band / 2, {}, {brass4.fade(0.9), 2});
    canvas.circle(centre, radius - band / 2, {}, {steel3.fade(0.6), 1.5f});
  });
}

}  // namespace look::hud
