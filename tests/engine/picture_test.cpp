/*
 * Asks for pictures from a folder written by the test and checks size, pixels and log. What cannot
 * be drawn becomes a visible tile, whose size comes from a list in that folder or falls back to
 * 100 by 100. A last test bounds the memory for a huge picture.
 */
#include "engine/picture.h"

#include <gtest/gtest.h>

#include <filesystem>

#include "engine/canvas.h"
#include "engine/files.h"
#include "engine/log.h"
#include "engine/pixels.h"
#include "engine/snapshot.h"

using namespace engine;

TEST(Picture, FilesAreDrawnAndWhatIsMissingIsATile) {
  std::string folder = testing::TempDir() + "pictures/";
  std::filesystem::create_directories(folder + "icon");
  // An entry ending in a slash serves the whole folder, and one for a single file, without its
  // extension, goes before it. The line without numbers must be passed over.
  writeFile(folder + "picture-sizes.txt", "icon/ 60 70\nicon/gone 50 40\nno size\n");
  writeFile(folder + "icon/broken.png", "no picture");
  writeFile(folder + "icon/drawn.svg",
            "<svg width='20' height='10'><rect width='20' height='10' fill='#ff0000'/></svg>");
  auto red = [](Canvas& canvas) { canvas.rect({0, 0, 30, 20}, Color::hex(0xFF0000)); };
  savePicture(painted("red", {30, 20}, red), 1, folder + "icon/red.png");
  setPictureFolder(folder);

  struct Case {
    const char* path;
    Size size;
    bool drawn;
  };
  for (const Case& each :
       std::initializer_list<Case>{{"icon/red.png", {30, 20}, true},
                                   {"icon/drawn.svg", {20, 10}, true},
                                   {"icon/broken.png", {60, 70}, false},
                                   {"icon/gone.png", {50, 40}, false},
                                   {"gone.png", {100, 100}, false},
                                   {"../pictures/icon/red.png", {100, 100}, false}}) {
    PictureRef picture = pictureFile(each.path);
    EXPECT_EQ(picture->size, each.size) << each.path;
    Pixels pixels = paintPixels(*picture, 2);
    // A point in the middle row, five pixels from the left, as alpha, red, green and blue. A drawn
    // picture is opaque red there; a tile is another colour but not fully transparent.
    std::uint32_t middle = pixels.data[std::size_t(pixels.height / 2 * pixels.width + 5)];
    EXPECT_EQ(middle == 0xFFFF0000, each.drawn) << each.path;
    EXPECT_NE(middle >> 24, 0) << each.path;
    // The second request must not log the missing picture again.
    pictureFile(each.path);
    EXPECT_EQ(logCount(std::string("No picture ") + each.path), each.drawn ? 0 : 1) << each.path;
  }
  // The folder is shared by the whole process, so it is set back for other tests.
  setPictureFolder("res");
}

TEST(Picture, OneTooLargeForAPhoneGetsCoarser) {
  // At full scale this would take 16000 by 16000, or 256 million pixels; the bound of 1 << 24
  // allows 4096 by 4096.
  const Pixels pixels = paintPixels(*painted("large", {8000, 8000}, {}), 2);
  EXPECT_EQ(pixels.width, pixels.height);
  EXPECT_LE(pixels.data.size(), 1u << 24);
}
