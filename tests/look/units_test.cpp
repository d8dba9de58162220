/*
 * Paints 4 kinds in 4 grades for 2 sides, each as a figure and as a fighting unit, and expects 64
 * different pictures.
 */
#include "look/scenery/units.h"

#include <gtest/gtest.h>

#include "engine/canvas.h"
#include "engine/pixels.h"

namespace look {
namespace {

TEST(UnitFigures, NoTwoModelsLookAlike) {
  // Shared by all the loops, so each picture is compared with every earlier one, whatever its
  // kind, grade or side.
  std::set<std::vector<std::uint32_t>> seen;
  for (const auto kind :
       {UnitKind::Tank, UnitKind::Infantry, UnitKind::Helicopter, UnitKind::Rockets})
    for (int grade = 1; grade <= 4; ++grade)
      for (const auto side : {Side::Own, Side::Hostile})
        for (const auto& picture : {unitFigure({kind, grade}, side, 100),
                                    fightUnit({kind, grade}, side, Afloat::No).picture}) {
          const auto pixels = engine::paintPixels(*picture, 0.5);
          EXPECT_TRUE(seen.insert(pixels.data).second) << picture->name;
        }
}

}  // namespace
}  // namespace look
