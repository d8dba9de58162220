/*
 * Draws small props by layering boxes, faces, edges and ellipses on an Iso, where what is drawn
 * later covers what came before, so the order inside each function runs from back to front and
 * from bottom to top. Most functions take places on the ground and let Iso project them, while the
 * tree and the mountain take points of the picture and scale their offsets by a size. Several
 * props rest at z 5, the top of the pad, and therefore expect that a pad or a similar surface lies
 * there. The flag, the beacon and the chimney also leave a mark at their tip, besides the shapes
 * they paint. Where chance is involved, a seed or a kind decides, so the same arguments give the
 * same picture.
 */
#include "look/scenery/props.h"

#include <algorithm>
#include <cmath>

namespace look {

namespace {

constexpr float pi = 3.14159265f;

}  // namespace

// The stage indexes both color tables unchecked, so it must be 0, 1 or 2. The height of 5 is
// repeated as a plain number in streetLamp, heap, parkedTank and truck; changing it here alone
// would leave them floating or sunk.
void pad(Iso& iso, float half, int stage) {
  constexpr Color kerbs[] = {rgb(0x6E8496), rgb(0x8FA9C0), rgb(0xC99A45)};
  constexpr Color lines[] = {rgb(0xFFD36A, 0.55), rgb(0xDFF2FF, 0.7), rgb(0xFFE9A6, 0.9)};
  float height = 5, inner = half - 4;
  iso.box({-half, -half, 0, 2 * half, 2 * half, height}, kerbs[stage]);
  iso.face({{-inner, -inner, height},
            {inner, -inner, height},
            {inner, inner, height},
            {-inner, inner, height}},
           rgb(0x7B8FA2), rgb(0x64788C));
  // Joints between the slabs, 20 apart in both directions. With a half of 54, inner is 50 and the
  // joints lie at -30, -10, 10 and 30.
  for (float x = -inner + 20; x < inner; x += 20) {
    iso.edge({{x, -inner, height}, {x, inner, height}}, rgb(0x06101C, 0.07));
    iso.edge({{-inner, x, height}, {inner, x, height}}, rgb(0x06101C, 0.07));
  }
  // The first corner is repeated at the end because an edge is an open line; without it one side
  // would lack its stripe.
  iso.edge({{-inner, -inner, height},
            {inner, -inner, height},
            {inner, inner, height},
            {-inner, inner, height},
            {-inner, -inner, height}},
           lines[stage], 1.3f);
  // The two lamps stand at the left and right corners of the picture, where neither hides a
  // building in the middle.
  streetLamp(iso, inner - 3, 3 - inner);
  streetLamp(iso, 3 - inner, inner - 3);
}

void mast(Iso& iso, Place foot, float height, float width, Color color) {
  iso.edge({foot, {foot.x, foot.y, foot.z + height}}, color, width);
}

// Paints just the pole and its brass knob. The cloth is handed on as a mark at the tip, so its
// color doesn't show in what is drawn here.
void flagPole(Iso& iso, Place foot, float height, Color cloth) {
  mast(iso, foot, height, 1.6f, rgb(0xD8E3EC));
  Place top{foot.x, foot.y, foot.z + height};
  Point p = Iso::at(top);
  iso.ellipse(p, 1.6f, 1.6f, palette::brass3);
  iso.mark(Mark::Kind::Flag, top, cloth);
}

// The glow comes first so that the small bright bulb stays crisp on top of it.
void lamp(Iso& iso, Place place, Color light, float radius) {
  Point p = Iso::at(place);
  iso.glow(p, radius, light, 0.7);
  iso.ellipse(p, 1.6f, 1.6f, rgb(0xFFF6DC));
}

void beacon(Iso& iso, Place place, Color light, float radius) {
  lamp(iso, place, light, radius);
  iso.mark(Mark::Kind::Lamp, place, light);
}

// Runs from z 5 to z 17, so it needs ground at the height of a pad.
void streetLamp(Iso& iso, float x, float y) {
  iso.edge({{x, y, 5}, {x, y, 17}}, rgb(0x3A4C5E), 1.6f);
  lamp(iso, {x, y, 17}, tone::warmLight, 14);
}

// The dark ellipse on top is the mouth. It is narrower than the shaft, which leaves a rim, and
// about half as high as wide to match the slanted view. The smoke mark has to sit at the same
// height as the mouth.
void chimney(Iso& iso, Place foot, float radius, float height, Color color) {
  iso.cylinder(foot, radius, height, color, {{0.72f, 0.88f}, rgb(0xF2E6D8), 3});
  Point top = Iso::at(foot.x, foot.y, foot.z + height);
  iso.ellipse(top, radius * 0.85f, radius * 0.42f, rgb(0x1A1F29));
  iso.mark(Mark::Kind::Smoke, {foot.x, foot.y, foot.z + height}, rgb(0xDDE8F0));
}

// Two strokes make the pipe look round: a dark one at full width, then a light one that is thinner
// and slightly raised. At a width of 4 the light stroke is 1.8 wide and lies 0.8 higher.
void pipe(Iso& iso, std::initializer_list<Place> points, Color color, float width) {
  iso.edge(points, darker(color, 0.35), width);
  std::vector<Place> raised(points);
  std::vector<Point> light;
  for (Place p : raised) light.push_back(Iso::at(p.x, p.y, p.z + width * 0.2f));
  iso.line(light, {lighter(color, 0.3), width * 0.45f});
}

// Walks a grid over the roof and rolls once per spot: below 0.3 gives an air conditioner, from
// there to 0.5 a skylight, and the other half stays bare. Stopping 12 before the far edges keeps
// the 12 wide skylights on the roof, so a roof no wider than 18 gets nothing.
void roofGear(Iso& iso, const Block& roof, std::uint32_t seed) {
  Dice dice(seed);
  for (float y = roof.y + 6; y < roof.left() - 12; y += 18)
    for (float x = roof.x + 6; x < roof.right() - 12; x += 20) {
      float kind = dice();
      if (kind < 0.3f) {
        iso.box({x, y, roof.top(), 10, 8, 5}, rgb(0x9DB1C2));
        iso.ellipse(Iso::at(x + 5, y + 4, roof.top() + 5), 3.4f, 1.7f, rgb(0x3A4C5E));
      } else if (kind < 0.5f) {
        iso.face({{x, y, roof.top()},
                  {x + 12, y, roof.top()},
                  {x + 12, y + 7, roof.top() + 1},
                  {x, y + 7, roof.top() + 1}},
                 rgb(0xA9E6F5), rgb(0x4F9DBB));
      }
    }
}

// The remainder of kind by 4 picks both the shade and the shape: 3 is a leafy tree, the others are
// firs. Given leaves replace the greens but keep some variety, as they are lightened by 0, 0.12,
// 0.24 or 0.36.
void tree(Iso& iso, Point p, float size, std::uint32_t kind, std::optional<Color> leaves) {
  constexpr Color greens[] = {rgb(0x2F7A55), rgb(0x3B8A58), rgb(0x2A6E5A), rgb(0x4D9455)};
  const Color green = leaves ? lighter(*leaves, 0.12 * double(kind % 4)) : greens[kind % 4];
  iso.ellipse({p.x + 4 * size, p.y + size}, 9 * size, 3.6f * size, rgb(0x06101C, 0.28));
  if (kind % 4 == 3) {  // a leafy one among the firs
    iso.line({p, {p.x, p.y - 7 * size}}, {rgb(0x5B4632), 2.2f * size});
    // Each ball of leaves is an offset and a radius in units of size. The gradient starts up and
    // to the left of the ball's middle, so the light falls from the same side on the three of
    // them.
    for (auto [dx, dy, r] :
         {std::array{0.0f, -12.0f, 7.5f}, {-4.5f, -9.0f, 5.0f}, {4.5f, -9.5f, 5.2f}})
      iso.ellipse({p.x + dx * size, p.y + dy * size}, r * size, r * size * 0.92f,
                  radial({p.x + (dx - 3) * size, p.y + (dy - 4) * size}, r * size * 1.8f,
                         {{0, lighter(green, 0.35)}, {0.5, green}, {1, darker(green, 0.4)}}));
    return;
  }
  struct Tier {
    float up, width;
    double light;
  };
  // The tiers go from the ground up, and each starts below the tip of the one before: the second
  // has its foot at 6 while the first ends at 13. Drawn in reverse, the lower tips would stick out
  // over the upper tiers.
  for (auto [up, width, light] : {Tier{0, 9, 0}, {6, 7.5f, 0.12}, {12, 5.5f, 0.25}}) {
    float foot = p.y - up * size, half = width * size;
    iso.polygon(
        {{p.x - half, foot}, {p.x, foot - 13 * size}, {p.x + half, foot}, {p.x, foot + 3 * size}},
        linear({p.x - half, 0}, {p.x + half, 0},
               {{0, lighter(green, light + 0.08)},
                {0.5, green},
                {1, darker(green, 0.3 - light * 0.5)}}));
  }
}

// Two side peaks come first and the highest last, with its foot 5 sizes lower, so that it stands
// in front of them.
void mountain(Iso& iso, Point foot, float size) {
  iso.ellipse({foot.x + 8 * size, foot.y + 1}, 66 * size, 15 * size, rgb(0x143C28, 0.35));
  struct Peak {
    float x, height, half;
  };
  for (auto [dx, height, half] : {Peak{-28, 44, 34}, {26, 38, 32}, {0, 68, 44}}) {
    float x = foot.x + dx * size, y = foot.y + (dx == 0 ? 5 : 0) * size;
    // Turns shares of a peak into points: across runs from -1 to 1 over its half width, up from 0
    // at the foot to 1 at the tip. One set of outlines thus fits all three peaks.
    auto at = [&](float across, float up) {
      return Point{x + across * half * size, y - up * height * size};
    };
    const Paint light = vertical(at(0, 1).y, y, {rgb(0xC3CFCD), rgb(0x8A9F8C), rgb(0x5E8A62)});
    const Paint dark = vertical(at(0, 1).y, y, {rgb(0x7A8C94), rgb(0x56706A), rgb(0x3F6B52)});
    iso.polygon({at(-1, 0), at(-0.7f, 0.24f), at(-0.45f, 0.52f), at(-0.2f, 0.72f), at(0, 1),
                 at(0.05f, 0.6f), at(0.16f, 0.3f), at(0.1f, -0.1f), at(-0.5f, -0.08f)},
                light);
    // Shares the ridge from the tip down to (0.1, -0.1) with the light side. Points on that line
    // must be changed in both polygons, or a gap opens between them.
    iso.polygon({at(0, 1), at(0.18f, 0.78f), at(0.4f, 0.5f), at(0.72f, 0.26f), at(1, 0),
                 at(0.5f, -0.08f), at(0.1f, -0.1f), at(0.16f, 0.3f), at(0.05f, 0.6f)},
                dark);
    iso.polygon({at(-0.45f, 0.52f), at(-0.3f, 0.3f), at(-0.36f, 0.05f), at(-0.6f, 0.2f)},
                rgb(0x3F6B52, 0.25));
    // The snow is laid over both sides, and its right part is then darkened to follow the ridge.
    iso.polygon({at(-0.29f, 0.66f), at(0, 1), at(0.27f, 0.68f), at(0.14f, 0.74f), at(0.06f, 0.6f),
                 at(-0.06f, 0.72f), at(-0.16f, 0.6f)},
                rgb(0xF2F8FC));
    iso.polygon({at(0, 1), at(0.27f, 0.68f), at(0.14f, 0.74f), at(0.05f, 0.62f)}, rgb(0xB7C9D6));
  }
}

void container(Iso& iso, const Block& b, Color color) {
  iso.box(b, color);
  // Five ribs split the left front wall into six equal parts, 4.5 apart on a container 27 wide.
  for (int i = 1; i < 6; ++i) {
    float x = b.x + b.width * i / 6;
    iso.edge({{x, b.left(), b.z}, {x, b.left(), b.top()}}, rgb(0x06101C, 0.22));
  }
  float middle = b.y + b.depth / 2;
  iso.edge({{b.right(), middle, b.z}, {b.right(), middle, b.top()}}, rgb(0x06101C, 0.4));
}

void stack(Iso& iso, float x, float y, float z, Color color) {
  iso.box({x, y, z, 14, 12, 2}, rgb(0xA07A4C));
  iso.box({x + 1, y + 1, z + 2, 12, 10, 8}, color);
  // A strap that climbs the front of the load and runs back over its top, which is why it bends at
  // z + 10.
  iso.edge({{x + 7, y + 11, z + 2}, {x + 7, y + 11, z + 10}, {x + 7, y + 1, z + 10}},
           lighter(color, 0.4), 1.2f);
}

void heap(Iso& iso, float x, float y, float size, Color color, std::uint32_t seed) {
  Dice dice(seed);
  Point foot = Iso::at(x, y, 5);
  iso.ellipse({foot.x + size * 0.2f, foot.y + 1}, size * 1.35f, size * 0.6f, rgb(0x06101C, 0.3));
  struct Stone {
    float x, y, size;
  };
  std::vector<Stone> stones;
  for (int i = 0; i < 11; ++i) {
    // Picks a spot by angle and distance, flattened by 0.45 for the slanted view. Stones shrink
    // toward the rim: the factor falls from 1.2 near the middle to about 0.78 at the edge, so the
    // heap rises in its middle.
    float turn = dice(0, 2 * pi), away = dice(0.1f, 0.95f) * size;
    stones.push_back({foot.x + std::cos(turn) * away, foot.y + std::sin(turn) * away * 0.45f,
                      size * dice(0.28f, 0.5f) * (1.25f - away / size * 0.5f)});
  }
  // Stones lower in the picture are nearer, so they must be drawn later to cover those behind.
  std::sort(stones.begin(), stones.end(), [](Stone a, Stone b) { return a.y < b.y; });
  for (auto [px, py, s] : stones) {
    std::initializer_list<Point> outline = {{px - s, py},
                                            {px - s * 0.5f, py - s * 0.9f},
                                            {px + s * 0.25f, py - s * 1.15f},
                                            {px + s, py - s * 0.2f},
                                            {px + s * 0.7f, py + s * 0.25f},
                                            {px - s * 0.7f, py + s * 0.25f}};
    iso.polygon(outline,
                vertical(py - s, py + s * 0.3f, {lighter(color, 0.5), color, darker(color, 0.4)}),
                {palette::abyss.fade(0.45), 0.8f});
    iso.polygon({{px + s * 0.25f, py - s * 1.15f},
                 {px + s, py - s * 0.2f},
                 {px + s * 0.7f, py + s * 0.25f},
                 {px + s * 0.1f, py + s * 0.1f}},
                rgb(0x030810, 0.28));
  }
}

// The scale applies to the tank but not to the 5 it stands on. The barrel starts at 14 * s, where
// the turret ends, and reaches 7 * s beyond the hull.
void parkedTank(Iso& iso, float x, float y, Color color, float s) {
  iso.shadow({x, y, 5, 20 * s, 12 * s, 8 * s}, 0.3);
  iso.box({x, y, 5, 20 * s, 12 * s, 4 * s}, darker(color, 0.5));
  iso.box({x + s, y + s, 5 + 4 * s, 18 * s, 10 * s, 3 * s}, color);
  iso.box({x + 5 * s, y + 3 * s, 5 + 7 * s, 9 * s, 6 * s, 3.5f * s}, lighter(color, 0.1));
  iso.edge({{x + 14 * s, y + 6 * s, 5 + 9 * s}, {x + 27 * s, y + 6 * s, 5 + 10 * s}},
           darker(color, 0.35), 2.4f * s);
}

void truck(Iso& iso, float x, float y, Color color) {
  iso.shadow({x, y, 5, 26, 10, 9}, 0.3);
  iso.box({x, y, 5, 26, 10, 3}, rgb(0x26384A));
  iso.box({x, y, 8, 17, 10, 8}, color);
  iso.box({x + 18.5f, y + 0.5f, 8, 7, 9, 6}, rgb(0xE4EDF4));
  // The window lies on the cab's right wall, so 25.5 has to equal the cab's start of 18.5 plus its
  // length of 7.
  iso.wallRight(x + 25.5f, y + 1.5f, y + 8.5f, 11, 13.5f, rgb(0x57C0DB), rgb(0x2C86A8));
}

// Ten points, 36 degrees apart, alternate between the full radius and 0.42 of it. The quarter turn
// taken off puts the first tip at the top, since y runs downward.
std::vector<Point> star(Point centre, float radius) {
  std::vector<Point> points;
  for (int i = 0; i < 10; ++i) {
    float turn = i * pi / 5 - pi / 2, r = i % 2 ? radius * 0.42f : radius;
    points.push_back({centre.x + std::cos(turn) * r, centre.y + std::sin(turn) * r});
  }
  return points;
}

// Treats the star's points as offsets on the ground and projects each one, which makes it lie flat
// instead of facing the viewer.
void groundStar(Iso& iso, Place middle, float radius, Color color) {
  std::vector<Point> points;
  for (Point p : star({0, 0}, radius))
    points.push_back(Iso::at(middle.x + p.x, middle.y + p.y, middle.z));
  iso.polygon(points, color);
}

// A circle on the ground shows as an ellipse twice as wide as high. A radius of 36 becomes about
// 45.7 across and 22.9 down from the middle.
void groundRing(Iso& iso, Place middle, float radius, Color color, float width) {
  iso.ellipse(Iso::at(middle), radius * 1.27f, radius * 0.636f, {}, {color, width});
}

}  // namespace look
