#include <gtest/gtest.h>

#include "all_tables.h"

TEST(AllTables, AreWellFormedAndKeepWhatTheirRowsPromise) {
  kite::TableCheck check;
  runAll(check);
  for (const std::string& problem : check.problems()) ADD_FAILURE() << problem;
}
