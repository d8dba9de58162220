/*
 * Fills both database files with rubbish, starts the program headless and lets its guide follow a
 * script of taps and waits from the first message to the Command Center.
 */
#include <gtest/gtest.h>

#include "app/program.h"
#include "app/tour.h"
#include "engine/files.h"
#include "engine/temporary_folder.h"

// The whole program on a device whose disk has damaged what it kept.
namespace app {
namespace {

TEST(BadDisk, ThePlayerReadsWhatIsLostAndPlaysOn) {
  const TemporaryFolder folder;
  const std::string damaged(5000, '?');
  const std::string script = R"(
    wait START
    expect a problem with the settings
    tap Account name
    type falcon
    tap START
    wait Your saved game is damaged
    tap Confirm
    gone Your saved game is damaged
    tap TAKE COMMAND
    wait Command Center
    wait 2
    no Your saved game is damaged
  )";
  // Both rounds share a folder, so the second finds ".damaged" taken and the file must go to
  // ".damaged2".
  for (const std::string aside : {".damaged", ".damaged2"}) {
    for (const std::string file : {"/world.db", "/storage.db"})
      ASSERT_TRUE(engine::writeFile(folder.path + file, damaged));
    Program program({.settings = {.writable = folder.path}, .headless = true, .tour = "bad disk"});
    ASSERT_EQ(program.start(), "");
    std::string error;
    EXPECT_TRUE(program.guide()->play(script, error)) << error;
    // What was set aside must still hold the damaged bytes unchanged.
    EXPECT_EQ(engine::readFile(folder / "world.db" + aside), damaged);
  }
}

}  // namespace
}  // namespace app
