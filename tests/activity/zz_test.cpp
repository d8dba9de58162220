/*
 * Prints the grades of each activity that has other than a single grade 1, and the problems found,
 * without asserting anything.
 */
#include <gtest/gtest.h>
#include "kite/rule/activity/tables.h"
#include "kite/data/resources.h"
namespace kite::activity {
TEST(Zz, All) {
  useResources("res");
  for (const auto& [id, a] : allActivities()) {
    const auto g = gradesOf(a);
    if (g.size() != 1 || g[0] != 1) { std::string s; for (auto x : g) s += " " + std::to_string(x); printf("%d:%s\n", id, s.c_str()); }
    for (auto& p : problemsOf(a)) printf("  %s\n", p.c_str());
  }
}
}
