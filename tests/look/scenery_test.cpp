/*
 * Paints the scenery into memory and examines the pixels, so no window is needed. Most tests go
 * through the kinds, sizes and sides of one family of pictures and hand each to expectSound, which
 * checks limits, anchor, marks and rim. The others look at what a single picture cannot show:
 * motion over time, differences between portraits, and whether plots, ships and ground tiles fit
 * the land.
 */
#include <gtest/gtest.h>

#include <set>

#include "engine/pixels.h"
#include "engine/screen.h"
#include "look/scenery/base.h"
#include "look/scenery/buildings.h"
#include "look/scenery/motion.h"
#include "look/scenery/officer.h"
#include "look/scenery/theatre.h"
#include "look/scenery/units.h"
#include "look/scenery/world.h"

namespace look {
namespace {

// Paints for real, stands within itself, and neither touches its rim nor is empty.
void expectSound(const Art& art) {
  // Adds the picture's name to each failure below, as the callers run through many pictures in
  // loops.
  SCOPED_TRACE(art.picture->name);
  Size size = art.picture->size;
  EXPECT_LE(size.width, 1024);
  EXPECT_LE(size.height, 1024);
  // The anchor is a fraction of the picture, from 0 to 1, while the marks are given in the
  // picture's own units.
  EXPECT_TRUE(Rect(0, 0, 1, 1).contains(art.anchor));
  for (const Mark& mark : art.marks)
    EXPECT_TRUE(Rect(0, 0, size.width, size.height).contains(mark.at));
  engine::Pixels pixels = engine::paintPixels(*art.picture, 1);
  int painted = 0, rim = 0;
  for (int y = 0; y < pixels.height; ++y)
    for (int x = 0; x < pixels.width; ++x) {
      // Keeps the upper seven bits of the pixel, so a top byte of 0 or 1 counts as unpainted: 1
      // becomes 0, 2 becomes 1.
      if (!(pixels.data[y * pixels.width + x] >> 25)) continue;
      ++painted;
      // Adds 1 at most for each pixel, so a corner is not counted twice.
      rim += x == 0 || y == 0 || x == pixels.width - 1 || y == pixels.height - 1;
    }
  EXPECT_GT(painted, 20);
  EXPECT_EQ(rim, 0) << "cut off";
}

TEST(Scenery, everyBuildingPaintsWithinItsPicture) {
  for (std::string_view kind : buildingKinds())
    for (Grandeur size : {Grandeur::Small, Grandeur::Middle, Grandeur::Great})
      expectSound(building(kind, size));
  expectSound(scaffold("command"));
}

TEST(Scenery, everyUnitPaintsWithinItsPicture) {
  for (UnitKind kind : {UnitKind::Tank, UnitKind::Rockets, UnitKind::Helicopter, UnitKind::Warship,
                        UnitKind::Carrier})
    for (Side side : {Side::Own, Side::Hostile}) {
      expectSound(fightUnit(kind, side));
      // Only the picture matters here; the anchor and the marks are left at their defaults.
      expectSound({unitPicture(kind, side, 160), {}, {}});
    }
  expectSound(wreck());
}

TEST(Scenery, everyPlaceOfTheWorldPaintsWithinItsPicture) {
  for (int size = 0; size < 3; ++size) {
    expectSound(worldBase(palette::cyan, size));
    expectSound(worldCity(palette::red, size));
  }
  for (int ore = 0; ore < 6; ++ore) expectSound(resourceField(Ore(ore)));
  expectSound(pirateCamp());
  expectSound(worldRing(palette::cyan, 3));
}

TEST(Scenery, everyStrongholdPaintsWithinItsPicture) {
  // Walks through the numeric values, so a kind placed before Camp or after Carrier in the enum
  // would not be tested.
  for (int kind = int(Stronghold::Camp); kind <= int(Stronghold::Carrier); ++kind)
    expectSound(stronghold(Stronghold(kind), palette::red));
}

TEST(Scenery, flagsAndSmokeOfABuildingMove) {
  for (std::string_view kind : {"academy", "tank-factory", "site"}) {
    SCOPED_TRACE(kind);
    Screen screen;
    auto node = standing(building(kind));
    screen.stage.root().add(node);
    // Has to stop the test, because look reads the first child without asking whether there is
    // one.
    ASSERT_FALSE(node->children().empty());
    auto look = [&] {
      // The cast is not checked: the first child of each of these kinds must be a sprite. A new
      // picture, height or angle counts as motion.
      auto* part = static_cast<engine::Sprite*>(node->children().front().get());
      return std::tuple(part->picture()->name, part->position().y, part->rotation());
    };
    screen.play(0.1);
    auto before = look();
    screen.play(0.5);
    EXPECT_NE(look(), before);
  }
}

TEST(Scenery, twentyOfficersDiffer) {
  std::set<std::vector<std::uint32_t>> faces;
  // The number is the only argument that changes, and equal portraits would fall together in the
  // set and leave fewer than 20.
  for (int number = 0; number < 20; ++number)
    faces.insert(engine::paintPixels(*officerPortrait(number, 3, {97, 98}), 1).data);
  EXPECT_EQ(faces.size(), 20u);
}

TEST(Scenery, theLandHoldsItsPlotsAndShips) {
  Rect land{0, 0, baseSize.width, baseSize.height};
  EXPECT_GE(basePlots().size(), 40u);
  for (const BasePlot& plot : basePlots()) EXPECT_TRUE(land.contains(plot.at));
  for (const MooredShip& ship : mooredShips()) {
    expectSound(ship.art);
    EXPECT_TRUE(land.contains(ship.at));
  }
  expectSound(mooredCarrier(3));
  for (const CarrierBerth& berth : carrierBerths()) EXPECT_TRUE(land.contains(berth.at));
  // Adds up the tiles to compare them with the land: a tile left out makes the sum too small.
  float area = 0;
  for (const GroundTile& tile : baseGround()) {
    Size size = tile.picture->size;
    EXPECT_LE(std::max(size.width, size.height), 1024);
    area += size.width * size.height;
  }
  EXPECT_EQ(area, land.width * land.height);
}

}  // namespace
}  // namespace look
