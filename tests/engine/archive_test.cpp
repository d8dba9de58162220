/*
 * Checks that unpacking an archive either replaces a folder as a whole or leaves the older one as
 * it was. Unpacking prepares that older folder, steps the Unpacker to its end and hands back the
 * error, which is empty on success. The tests then list the folder and its parent to see what was
 * replaced, kept or left behind.
 */
#include "engine/archive.h"

#include <gtest/gtest.h>

#include <random>

#include "engine/files.h"
#include "engine/temporary_folder.h"
#include "engine/zip.h"

namespace {

using engine::Unpacker;
using Names = std::vector<std::string>;

struct Unpacking {
  // Unpacks into "own/new", which holds an older file, and returns the error.
  std::string unpack(const std::string& archive, Unpacker::Limits limits = {}) {
    files.write("new/old", "old");
    // The package lies outside "own", so a listing of "own" shows only what the unpacking itself
    // left there.
    engine::writeFile(base / "package.zip", archive);
    auto unpacker = Unpacker::open(base / "package.zip", base / "own/new", limits);
    while (unpacker->step() == Unpacker::State::Working)
      EXPECT_LE(unpacker->position(), unpacker->size());
    return unpacker->error();
  }

  // The base comes first because the path of files is built from it.
  TemporaryFolder base;
  engine::Files files{"", base / "own"};
};

TEST(Unpacker, PutsAWholeArchiveInThePlaceOfTheOlderFolder) {
  Unpacking unpacking;
  auto& files = unpacking.files;
  const std::string large(3'000'000, 'x');
  auto archive = zipOf({{"res/", "", ZipEntry::Folder},
                        {"res/animation/a.png", large},
                        {"empty", ""},
                        {"größe.txt", "ü"}});
  EXPECT_EQ(unpacking.unpack(archive), "");
  EXPECT_EQ(files.list(""), Names{"new"});
  // The file "old" is gone, so the new folder takes the place of the older one and is not merged
  // into it.
  EXPECT_EQ(files.list("new"), (Names{"empty", "größe.txt", "res"}));
  EXPECT_EQ(files.readWritable("new/res/animation/a.png"), large);
  EXPECT_EQ(files.readWritable("new/empty"), "");
}

TEST(Unpacker, RefusesAWholeArchiveForOneBadEntry) {
  const std::string forbidden = "the archive holds a forbidden entry";
  const std::string damaged = "the archive is damaged";
  std::string mixed(10'000, ' ');  // so that every byte of the archive counts
  // The generator has its default seed, so the bytes are the same in each run. Random bytes hardly
  // compress, which puts the middle of the archive, where one byte is flipped below, inside the
  // data of "a".
  std::ranges::generate(mixed, [random = std::mt19937()]() mutable { return char(random()); });
  const std::string good = zipOf({{"a", mixed}, {"b", "y"}});
  std::string flipped = good;
  flipped[good.size() / 2] ^= 0x55;
  struct Case {
    std::string archive, error;
  };
  std::vector<Case> cases = {
      {zipOf({{"a", "x"}, {"../evil", "x"}}), forbidden},
      {zipOf({{"a/../../evil", "x"}}), forbidden},
      {zipOf({{"/tmp/evil", "x"}}), forbidden},
      {zipOf({{"C:/evil", "x"}}), forbidden},
      {zipOf({{"..\\evil", "x"}}), forbidden},
      {zipOf({{"link", "..", ZipEntry::Link}, {"link/evil", "x"}}), forbidden},
      {zipOf({{"1", ""}, {"2", ""}, {"3", ""}, {"4", ""}}), "the archive has too many entries"},
      {zipOf({{"a", std::string(900'000, 'x')}, {"b", std::string(200'000, 'x')}}),
       "the archive is too large"},
      {zipOf({{"a", "x"}, {"a/b", "x"}}), "a file cannot be written"},
      {good.substr(0, good.size() / 2), damaged},
      {flipped, damaged},
      {"<html>not found</html>", damaged},
      {zipOf({}), damaged},
      {"", damaged},
  };
  for (auto& [archive, error] : cases) {
    Unpacking unpacking;
    // Both limits apply to the archive as a whole: four entries exceed 3, and 900,000 and 200,000
    // bytes exceed 1,000,000 only together.
    EXPECT_EQ(unpacking.unpack(archive, {.entries = 3, .bytes = 1'000'000}), error);
    EXPECT_EQ(unpacking.files.list(""), Names{"new"}) << "something is left beside the folder";
    EXPECT_EQ(unpacking.files.list("new"), Names{"old"});
  }
}

}  // namespace
