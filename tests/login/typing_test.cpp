#include <gtest/gtest.h>

#include "app/program.h"
#include "app/tour.h"
#include "engine/temporary_folder.h"

namespace app {
namespace {

// The text box then tells its window that typing has ended.
TEST(Program, EndsWhileThePlayerIsTyping) {
  const TemporaryFolder folder;
  Program program({.settings = {.writable = folder.path}, .headless = true, .tour = "typing"});
  ASSERT_EQ(program.start(), "");
  std::string error;
  EXPECT_TRUE(program.guide()->play("wait START\nopen CheatMod\ntap #console\ntype fps", error))
      << error;
}

}  // namespace
}  // namespace app
