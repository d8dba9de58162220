/*
 * Draws what stands on map tiles from fixed lists of blocks, edges and faces, each handed to art
 * under a name. The name holds the values the drawing depends on, such as size, owner colour, ore
 * or tiles, so a new parameter must go into it as well. Apart from the city's homes nothing is
 * sorted by depth: the order of the statements decides what covers what, which is why near walls
 * and towers come late. Base and city share ground and house, and what they build on the slab
 * starts at its top, 5 above the tile.
 */
#include <algorithm>

#include "look/scenery/props.h"
#include "look/scenery/world.h"

namespace look {

namespace {

// Packs red, green and blue into one number for the names: 255, 128, 0 gives 16711680 + 32768 + 0
// = 16744448. With channels from 0 to 255, different triples give different numbers.
std::string key(Color color) { return std::to_string(color.r * 65536 + color.g * 256 + color.b); }

// The slab is centred on the anchor and half is half its side. Its bright top is set in by 4, so
// half must be more than 4.
void ground(Iso& iso, float half, Color owner) {
  iso.box({-half, -half, 0, 2 * half, 2 * half, 5}, rgb(0x6E8496));
  iso.face({{4 - half, 4 - half, 5},
            {half - 4, 4 - half, 5},
            {half - 4, half - 4, 5},
            {4 - half, half - 4, 5}},
           rgb(0x7B8FA2), rgb(0x64788C));
  // The first corner comes again at the end to close the line.
  iso.edge({{4 - half, 4 - half, 5},
            {half - 4, 4 - half, 5},
            {half - 4, half - 4, 5},
            {4 - half, half - 4, 5},
            {4 - half, 4 - half, 5}},
           owner, 2.4f);
}

// Windows come about one to 13 units, with at least two across and one down: a tower 17 wide and
// 20 high gets 2 by 1, the upper storey of a base, 54 by 26, gets 4 by 2.
void house(Iso& iso, const Block& block, Color color, Color roof) {
  iso.box(block, color);
  iso.windows(block, std::max(2, int(block.width / 13)), std::max(1, int(block.height / 13)));
  iso.flatRoof(block, roof);
}

}  // namespace

Art worldBase(Color owner, int size) {
  return art(
      "world/base/" + std::to_string(size) + "/" + key(owner),
      [=](Iso& iso) {
        ground(iso, 66, owner);
        iso.shadow({-34, -34, 5, 70, 70, 50});
        auto tower = [&](float x, float y) {
          house(iso, {x, y, 5, 17, 17, 20}, rgb(0x7E93A6), owner);
        };
        // These three towers stand behind or beside the main house and must be painted before it.
        // The fourth, at 38, 38, is nearest and waits until after the flag.
        tower(-56, -56);
        tower(38, -56);
        tower(-56, 38);
        house(iso, {-38, -38, 5, 76, 76, 22}, rgb(0x8297AA), rgb(0x9DB1C2));
        // Storeys are stacked with 4 units between a block's top and what stands on it: 5 + 22 + 4
        // = 31 here, and 31 + 26 + 4 = 61 for the top below.
        if (size > 0) house(iso, {-27, -27, 31, 54, 54, 26}, rgb(0x9DB1C2), owner);
        float top = size > 0 ? 61 : 31;
        if (size > 1) {
          iso.cylinder({0, 0, top}, 16, 8, rgb(0xB7C8D6));
          iso.dome({0, 0, top + 8}, 14, lighter(owner, 0.15));
          // Puts the foot of the pole at 81, which is 12 above the foot of the dome and less than
          // its radius of 14.
          top += 20;
        }
        flagPole(iso, {0, 0, top}, 26, owner);
        tower(38, 38);
      },
      0.52f + size * 0.05f);
}

// The slab is 272 units wide; times the last argument, 0.68 to 0.98, that is about 185 to 267
// units, or 2 to 3 tiles of 96. Painting runs from the far walls over homes and keep to the near
// walls and towers.
Art worldCity(Color owner, int size) {
  return art(
      "world/city/" + std::to_string(size) + "/" + key(owner),
      [=](Iso& iso) {
        constexpr Color stone = rgb(0xB09A76);
        ground(iso, 136, owner);
        auto wall = [&](float x, float y, float width, float depth) {
          iso.box({x, y, 5, width, depth, 22}, stone);
          bool alongX = width > depth;
          // Battlements are 6 long and repeat every 12. Stopping 6 before the end keeps the last
          // one on the wall: a length of 100 gets eight, the last from 88 to 94.
          for (float at = 4; at < std::max(width, depth) - 6; at += 12)
            iso.box(alongX ? Block{x + at, y, 27, 6, depth, 4} : Block{x, y + at, 27, width, 6, 4},
                    stone);
        };
        auto tower = [&](float x, float y) {
          iso.box({x - 10, y - 10, 5, 20, 20, 36}, lighter(stone, 0.08));
          iso.box({x - 12, y - 12, 41, 24, 24, 5}, owner);
        };
        wall(-130, -130, 260, 10);
        wall(-130, -130, 10, 260);
        tower(-125, -125);
        // A fixed seed gives the same skyline for each owner, and size then raises the homes by 8
        // a step.
        Dice dice(12);
        constexpr Color walls[] = {rgb(0x8FA3B5), rgb(0xA9BCCB), rgb(0x7E93A6), rgb(0xC9B48C)};
        const Color roofs[] = {owner, lighter(owner, 0.2), darker(owner, 0.15),
                               mix(owner, rgb(0xB5C4D0), 0.35)};
        struct Home {
          Block block;
          int kind;
        };
        std::vector<Home> homes;
        for (int i = 0; i < 4; ++i)
          for (int j = 0; j < 4; ++j) {
            bool centre = (i == 1 || i == 2) && (j == 1 || j == 2);
            // The dice are thrown for the four centre cells too, so the heights of the other homes
            // don't depend on which cells stay empty.
            float tall = dice(20, 34) + size * 8;
            if (!centre)
              homes.push_back(
                  {{-108 + i * 56.0f, -108 + j * 56.0f, 5, 38, 38, tall}, (i + j * 3) % 4});
          }
        // Stands for the keep in the sort. Its kind of -1 must never be used as an index, and its
        // block serves for the order alone; the keep is drawn below with numbers of its own.
        homes.push_back({{-46, -46, 5, 92, 92, 0}, -1});
        // The keep has homes both behind and before it, so they must be painted in one common
        // order, the farther ones first.
        std::sort(homes.begin(), homes.end(), [](const Home& a, const Home& b) {
          return a.block.right() + a.block.left() < b.block.right() + b.block.left();
        });
        for (const Home& home : homes) {
          if (home.kind >= 0) {
            house(iso, home.block, walls[home.kind], roofs[home.kind]);
            continue;
          }
          // The keep is 36, 48 or 60 high, which gives 3, 4 or 5 rows of windows. The parts above
          // it hang on keep.top(), so they rise with it.
          float tall = 36 + size * 12.0f;
          iso.shadow({-50, -50, 5, 100, 100, 60}, 0.3);
          iso.box({-50, -50, 5, 100, 100, 16}, rgb(0xC9B48C));
          const Block keep{-38, -38, 21, 76, 76, tall};
          iso.box(keep, rgb(0xA9BCCB));
          iso.windows(keep, 6, int(tall / 12));
          iso.box({-42, -42, keep.top(), 84, 84, 6}, rgb(0xDFB04F));
          iso.cylinder({0, 0, keep.top() + 6}, 22, 10, rgb(0xB7C8D6), {{0.5f}, palette::brass4, 2});
          iso.dome({0, 0, keep.top() + 16}, 20, rgb(0xDFB04F));
          flagPole(iso, {0, 0, keep.top() + 34}, 34, owner);
        }
        // The near walls leave a gap from -30 to 30 on both sides, and the towers at -26 and 26
        // flank these gates.
        wall(-130, 120, 100, 10);
        wall(30, 120, 100, 10);
        wall(120, -130, 10, 100);
        wall(120, 30, 10, 100);
        // Listed by rising x + y, from 0 to 250, so that nearer towers cover farther ones. Keep
        // that order when adding one.
        for (auto [x, y] : {std::pair{-125, 125},
                            {125, -125},
                            {-26, 125},
                            {125, -26},
                            {26, 125},
                            {125, 26},
                            {125, 125}})
          tower(x, y);
      },
      0.68f + size * 0.15f);
}

Art resourceField(Ore ore) {
  return art("world/field/" + std::to_string(int(ore)), [ore](Iso& iso) {
    // Indexed by the value of Ore, so the colours must stay in the order of the enum.
    constexpr Color colors[] = {rgb(0xFFD35A), rgb(0x7FE7FF), rgb(0xB4C6D4),
                                rgb(0xF08A4B), rgb(0xF0A277), rgb(0x9BE58B)};
    Color color = colors[int(ore)];
    // Two faint ellipses overlap, which makes the middle darker and the rim soft.
    for (float r : {52.0f, 44.0f}) iso.ellipse({0, 0}, r, r * 0.5f, rgb(0x3A4632, 0.25));
    if (ore == Ore::Oil) {
      for (auto [x, y] : {std::pair{-18.0f, -14.0f}, {18.0f, 10.0f}}) {
        iso.box({x - 12, y - 9, 0, 26, 18, 5}, rgb(0x5C7082));
        for (float foot : {-7.0f, 9.0f}) iso.edge({{x + foot, y, 5}, {x, y, 32}}, rgb(0xB06A26), 3);
        iso.edge({{x - 18, y, 26}, {x + 20, y, 36}}, rgb(0x8A4F1C), 6);
        // The same beam again, 1.5 higher and half as thick, as a light upper side on the dark
        // one.
        iso.edge({{x - 18, y, 27.5f}, {x + 20, y, 37.5f}}, rgb(0xF0A05A), 3);
        iso.face({{x + 18, y, 42}, {x + 24, y, 39}, {x + 25, y, 28}, {x + 19, y, 29}},
                 rgb(0xE2533F));
        iso.edge({{x + 23, y, 29}, {x + 23, y, 3}}, rgb(0xE4EDF4), 1.4f);
      }
      iso.cylinder({-20, 24, 0}, 9, 14, rgb(0xC9D4DB), {{0.4f}, color, 2.5f});
      return;
    }
    // Each ore gets its own seed, and each heap an offset to it, so the three heaps differ: gold
    // uses 3, 8 and 12.
    std::uint32_t seed = std::uint32_t(ore) + 3;
    heap(iso, -22, -22, 17, color, seed);
    heap(iso, 16, -12, 14, color, seed + 5);
    heap(iso, -4, 16, 20, color, seed + 9);
    if (ore == Ore::Gem || ore == Ore::Gold) iso.glow(Iso::at(0, 0, 12), 46, color, 0.3);
  });
}

Art pirateCamp() {
  return art(
      "world/pirates",
      [](Iso& iso) {
        for (float r : {62.0f, 54.0f}) iso.ellipse({0, 0}, r, r * 0.5f, rgb(0x4A3A26, 0.3));
        constexpr Color wood = rgb(0x8A6238), cloth = rgb(0x8E2F33);
        auto palisade = [&](float x0, float y0, float x1, float y1) {
          // Ten posts share the line whatever its length, so they stand 80 / 9 = 8.9 apart at the
          // back and 42 / 9 = 4.7 at the front. Odd posts are 18 high, even ones 15 and darker.
          for (int i = 0; i <= 9; ++i) {
            float t = i / 9.0f, x = x0 + (x1 - x0) * t, y = y0 + (y1 - y0) * t;
            iso.edge({{x, y, 0}, {x, y, 15.0f + i % 2 * 3}}, i % 2 ? wood : darker(wood, 0.25),
                     4.6f);
          }
        };
        auto tent = [&](float x, float y, Color color) {
          const Block floor{x - 13, y - 12, 0, 26, 24, 0};
          iso.shadow({x - 13, y - 12, 0, 26, 24, 12}, 0.3);
          iso.gableRoof(floor, 20, color);
          iso.face({{x + 13, y - 4, 0}, {x + 13, y + 4, 0}, {x + 13, y, 13}}, rgb(0x1A1216));
        };
        palisade(-40, -40, 40, -40);
        palisade(-40, -40, -40, 40);
        tent(-18, -18, cloth);
        for (float x : {14.0f, 28.0f})
          for (float y : {-30.0f, -16.0f}) iso.edge({{x, y, 0}, {x, y, 34}}, darker(wood, 0.2), 3);
        iso.box({11, -33, 34, 20, 20, 4}, wood);
        iso.gableRoof({8, -36, 44, 26, 26, 0}, 11, darker(cloth, 0.25));
        tent(-16, 20, rgb(0x4A4038));
        // The flame is drawn flat in picture points, where y runs downward, so its tip is at
        // fire.y - 17. The glow comes first and stays behind it.
        Point fire = Iso::at(18, 18, 2);
        iso.glow({fire.x, fire.y - 4}, 30, rgb(0xFF9A3B), 0.8);
        iso.polygon(smooth({{fire.x - 6, fire.y},
                            {fire.x - 3, fire.y - 9},
                            {fire.x + 1, fire.y - 17},
                            {fire.x + 4, fire.y - 8},
                            {fire.x + 6, fire.y}}),
                    vertical(fire.y - 16, fire.y, {rgb(0xFFF1B0), rgb(0xFF9A3B), rgb(0xE2542B)}));
        flagPole(iso, {-34, -34, 0}, 62, rgb(0x1E2026));
        // The near sides end at 2, which leaves the corner at 40, 40 open as the way in.
        palisade(-40, 40, 2, 40);
        palisade(40, -40, 40, 2);
      },
      0.9f);
}

Art worldMountains(int tiles) {
  return art("world/mountains/" + std::to_string(tiles), [=](Iso& iso) {
    const float size = float(tiles);
    // The biggest comes first, so the two smaller ones lie over it where they meet.
    mountain(iso, {14 * size, -4 * size}, 0.85f * size);
    mountain(iso, {-30 * size, 8 * size}, 0.55f * size);
    mountain(iso, {38 * size, 14 * size}, 0.4f * size);
  });
}

Art worldIslet(int tiles) {
  return art("world/islet/" + std::to_string(tiles), [=](Iso& iso) {
    const float reach = 56.0f * float(tiles);
    const std::pair<float, Color> shores[] = {
        {1.15f, rgb(0x43A9B4)}, {1.03f, rgb(0xD9F3EF)}, {1, rgb(0xE2CE9B)}, {0.8f, rgb(0x6C9E62)}};
    // Both ellipses of a colour are painted before the next, smaller share. Finishing one ellipse
    // first would put the water of the second over the sand of the first.
    for (const auto& [share, color] : shores) {
      iso.ellipse({-0.15f * reach, 0}, 0.85f * reach * share, 0.42f * reach * share, color);
      iso.ellipse({0.35f * reach, 0.1f * reach}, 0.6f * reach * share, 0.3f * reach * share, color);
    }
    for (int i = 0; i < 4; ++i)
      tree(iso, {reach * (-0.5f + 0.14f * float(i)), float(i % 2 * 10 - 8)}, 0.8f,
           std::uint32_t(i));
  });
}

Art worldShield() {
  return art("world/shield", [](Iso& iso) {
    iso.ellipse({0, -12}, 74, 52, palette::cyan.fade(0.2), {palette::cyan.fade(0.8), 2});
  });
}

Art worldRing(Color color, int tiles) {
  return art("world/ring/" + std::to_string(tiles) + "/" + key(color), [=](Iso& iso) {
    // A tile is 96 wide and the ring stays 2 inside its border: 46 for one tile, 94 for two.
    float half = tiles * 48.0f - 2;
    iso.polygon(
        {Iso::at(-half, -half), Iso::at(half, -half), Iso::at(half, half), Iso::at(-half, half)},
        color.fade(0.2), {color.fade(0.85), 2});
  });
}

}  // namespace look
