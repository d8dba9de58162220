#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>

#include "kite/kit/screen/module_cfg.h"

// Every tour, and the loop over all activities, notes the screens that it reached as a player
// would. This test runs after them and names the screens that none of them reached.
namespace kite {
namespace {

// Screens that no tour can reach, and why.
const std::map<std::string_view, const char*> unreachable{};

TEST(EveryScreen, IsReachedInSomeTour) {
  std::set<std::string> reached;
  std::size_t tours = 0;
  for (const auto& entry : std::filesystem::recursive_directory_iterator(PICTURES)) {
    if (entry.path().filename() != "screens.txt") continue;
    ++tours;
    std::ifstream file(entry.path());
    for (std::string name; std::getline(file, name);) reached.insert(name);
  }
  if (tours < TOURS) GTEST_SKIP() << "Only " << tours << " of " << TOURS << " tours were played.";
  for (const auto& [name, row] : moduleTable())
    EXPECT_NE(reached.contains(std::string(name)), unreachable.contains(name))
        << name << (unreachable.contains(name) ? " can be reached after all" : " is never reached");
}

}  // namespace
}  // namespace kite
