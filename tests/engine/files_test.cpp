/*
 * Exercises Files on a temporary folder with a resource part "res" and a writable part "own". The
 * tests cover the round trip of bytes, paths and links that lead out of the folder, and a write
 * that fails halfway.
 */
#include "engine/files.h"

#include <gtest/gtest.h>

#include "engine/full_disk.h"
#include "engine/temporary_folder.h"

namespace {

using Names = std::vector<std::string>;

// The order matters: files is built from base, so base has to come first.
struct Folders {
  TemporaryFolder base;
  engine::Files files{base / "res", base / "own"};
};

TEST(Files, WriteReadListAndRemoveBelowTheWritableFolder) {
  Folders folders;
  auto& files = folders.files;
  // The length is given because the text holds a zero byte, at which a plain literal would end.
  const std::string bytes("a\0\r\n\xff", 5);
  EXPECT_TRUE(files.write("record/2/self_1.mp4", bytes));
  EXPECT_TRUE(files.write("record/note..txt", ""));
  EXPECT_EQ(files.readWritable("record/2/self_1.mp4"), bytes);
  EXPECT_EQ(files.readWritable("record/note..txt"), "");
  // A folder has no content, which differs from the empty content of the file above.
  EXPECT_EQ(files.readWritable("record"), std::nullopt);
  EXPECT_EQ(files.list("record"), (Names{"2", "note..txt"}));
  EXPECT_TRUE(files.remove("record"));
  EXPECT_FALSE(files.existsWritable("record"));
  EXPECT_FALSE(files.remove("record"));
}

TEST(Files, RefusePathsThatLeaveTheirFolder) {
  Folders folders;
  auto& files = folders.files;
  ASSERT_TRUE(engine::writeFile(folders.base / "secret", "x"));
  ASSERT_TRUE(files.write("inner", "y"));
  // Links count by where they lead: "out" and "link" leave the folder, "harmless" stays within it.
  std::filesystem::create_symlink("..", folders.base / "own/out");
  std::filesystem::create_symlink("../secret", folders.base / "own/link");
  std::filesystem::create_symlink("inner", folders.base / "own/harmless");
  EXPECT_EQ(files.readWritable("harmless"), "y");
  for (std::string path : {"../secret", "a/../../secret", "..", "/etc/passwd", "C:/secret",
                           "c:secret", "..\\secret", "\\secret", "out/secret", "link", "out"}) {
    EXPECT_EQ(files.writable(path), "") << path;
    // The links exist in "own" and not in "res", so there "out", "out/secret" and "link" are
    // ordinary names that resolve.
    EXPECT_EQ(files.resource(path).empty(), !path.starts_with("out") && path != "link") << path;
    EXPECT_EQ(files.readWritable(path), std::nullopt) << path;
    EXPECT_FALSE(files.write(path, "z")) << path;
    EXPECT_FALSE(files.remove(path)) << path;
    EXPECT_EQ(files.list(path), Names()) << path;
  }
  EXPECT_FALSE(files.remove("") || files.remove(".")) << "the writable folder itself";
  EXPECT_EQ(engine::readFile(folders.base / "secret"), "x");
}

TEST(Files, KeepTheOldContentWhenTheDiskIsFull) {
  Folders folders;
  ASSERT_TRUE(folders.files.write("file", "old"));
  {
    FullDisk full;
    EXPECT_FALSE(folders.files.write("file", std::string(100'000, 'x')));
  }
  EXPECT_EQ(folders.files.readWritable("file"), "old");
  // The failed write must not leave a partial file beside the old one either.
  EXPECT_EQ(folders.files.list(""), Names{"file"});
}

}  // namespace
