#include "look/scenery/units.h"

#include <gtest/gtest.h>

#include <filesystem>

#include "engine/canvas.h"
#include "engine/pixels.h"

namespace look {
namespace {

TEST(UnitFigures, NoTwoModelsLookAlike) {
  std::set<std::vector<std::uint32_t>> seen;
  for (const auto kind :
       {UnitKind::Tank, UnitKind::Infantry, UnitKind::Helicopter, UnitKind::Rockets})
    for (int grade = 1; grade <= 4; ++grade)
      for (const auto side : {Side::Own, Side::Hostile})
        for (const auto& picture : {unitFigure({kind, grade}, side, 240),
                                    fightUnit({kind, grade}, side, Afloat::No).picture}) {
          const auto pixels = engine::paintPixels(*picture, picture->size.width == 240 ? 1 : 1.6);
          engine::savePixels(pixels, "/tmp/w15u/" + std::to_string(picture->size.width == 240) +
                                         std::to_string(int(side)) + std::to_string(int(kind)) +
                                         std::to_string(grade) + ".png");
          EXPECT_TRUE(seen.insert(pixels.data).second) << picture->name;
        }
}

}  // namespace
}  // namespace look
