/*
 * Checks the text form of tables in both directions, first for loose tables, then for structs.
 * sz_T2S writes a StoredTable, and unsz_S2T parses strictly and gives nothing if the text is
 * malformed. storedText and readStored do the same for structs, where the syntax stays strict but
 * the content may differ: a field whose value doesn't fit keeps its default.
 */
#include "kite/data/serialize.h"

#include <gtest/gtest.h>

#include <clocale>

namespace kite {
namespace {

TEST(Serialize, WritesTheStoredFormToTheCharacter) {
  StoredTable list, table;
  list[1.0] = 1.5;
  table[1.0] = 5.0;
  table[2.0] = list;
  table["name"] = "xy\\\n";
  table["class"] = "left out";
  table[3.0] = std::monostate();
  // Entries come in the order of insertion, not sorted, and the key "class" is skipped. Backslash
  // and line break stand unescaped.
  EXPECT_EQ(sz_T2S(table), "{[1] = 5,[2] = {[1] = 1.5,},[\"name\"] = \"xy\\\n\",[3] = nil,}");
  EXPECT_EQ(sz_T2S({}), "{}");
}

TEST(Serialize, WritesNumbersWith14DigitsInEveryLanguage) {
  // German writes 1,5 with a comma, which also separates entries here, so the point has to stay
  // whatever the locale.
  std::setlocale(LC_ALL, "de_DE.UTF-8");
  // More than 14 digits before the point switch to an exponent: 12345678901234 stays plain, 1e14
  // doesn't. Infinity becomes nil, because the reader refuses inf.
  const std::pair<double, const char*> cases[] = {
      {5, "5"},
      {-3, "-3"},
      {12345678901234, "12345678901234"},
      {1.5, "1.5"},
      {0.1, "0.1"},
      {1.0 / 3, "0.33333333333333"},
      {1e14, "1e+14"},
      {10000000012345678, "1.0000000012346e+16"},
      {0.00001, "1e-05"},
      {std::numeric_limits<double>::infinity(), "nil"},
  };
  for (auto [number, text] : cases) {
    StoredTable table;
    table[1.0] = number;
    EXPECT_EQ(sz_T2S(table), "{[1] = " + std::string(text) + ",}");
  }
  // The locale belongs to the whole process, so later tests would inherit it.
  std::setlocale(LC_ALL, "C");
}

TEST(Serialize, ReadsOnlyWellFormedTables) {
  // The text, and what it is when written again; "-" for nothing.
  const std::pair<std::string, std::string> cases[] = {
      {"{}", "{}"},
      {" {\t[1]=5 , [ \"a\" ] = \"\\\" \n} ", R"({[1] = 5,["a"] = "\",})"},
      {"{[1] = 5,[1] = 6,}", "{[1] = 6,}"},
      {R"({[1] = 5,["1"] = 6,})", R"({[1] = 5,["1"] = 6,})"},
      {"{[3] = nil,[4] = {[-1.5e1] = 2}}", "{[4] = {[-15] = 2,},}"},
      {"{[1] = 1.0000000012346e+16,}", "{[1] = 1.0000000012346e+16,}"},
      {"{[1000000000000001] = 5,[1000000000000002] = 6}", "{[1e+15] = 5,[1e+15] = 6,}"},
      {"", "-"},
      {"5", "-"},
      {"{[1] = 5", "-"},
      {"{[1] = 5,} x", "-"},
      {"{[1] = 5,,}", "-"},
      {"{,}", "-"},
      {"{5}", "-"},
      {"{a = 5}", "-"},
      {"{[1] = true}", "-"},
      {"{[1] = 5 [2] = 6}", "-"},
      {"{[1] = 1.}", "-"},
      {"{[1] = .5}", "-"},
      {"{[1] = +5}", "-"},
      {"{[1] = 0x10}", "-"},
      {"{[1] = inf}", "-"},
      {"{[1] = nill}", "-"},
      {"{} -- comment", "-"},
      {R"({[1] = "a"b"})", "-"},
      {R"({["name"] = "unended)", "-"},
  };
  // A repeated key takes the later value, nil entries vanish, and 1 and "1" are different keys.
  // 1000000000000001 and 1000000000000002 stay apart in memory, although 14 digits print both as
  // 1e+15.
  for (const auto& [text, again] : cases) {
    auto table = unsz_S2T(text);
    EXPECT_EQ(table ? sz_T2S(*table) : "-", again) << text;
  }
  // Nesting this deep would exhaust the stack of a parser that recursed without a limit.
  std::string deep;
  for (int i = 0; i < 100000; ++i) deep += "{[1] = ";
  EXPECT_FALSE(unsz_S2T(deep));
}

struct Report {
  std::int64_t id = 0;
  std::string name;
  std::vector<std::int32_t> units;
};
struct Stored {
  std::int32_t version = 1;
  bool open = false;
  std::vector<Report> reports;
  std::map<std::string, std::int32_t> read;
  std::map<std::int32_t, std::string> names;
};

TEST(Serialize, KeepsPlainStructsWithAnyText) {
  // Lists become tables counted from 1, true becomes 1, and a double quote turns into a single
  // one, since the form has no escapes.
  Stored stored{2, true, {{77, R"(Joe "The \ Boss")", {3, 4}}, {78}}, {{"a\"", 1}}, {{-5, "x"}}};
  std::string text = storedText(stored);
  EXPECT_EQ(text,
            R"({["version"] = 2,["open"] = 1,["reports"] = {)"
            R"([1] = {["id"] = 77,["name"] = "Joe 'The \ Boss'",["units"] = {[1] = 3,[2] = 4,},},)"
            R"([2] = {["id"] = 78,["name"] = "",["units"] = {},},},)"
            R"(["read"] = {["a'"] = 1,},["names"] = {[-5] = "x",},})");
  Stored read;
  ASSERT_TRUE(readStored(text, read));
  // Compared as text, because the quotes no longer match those in stored.
  EXPECT_EQ(storedText(read), text);
  EXPECT_FALSE(readStored(text + "}", read));
  // The refused text has put the defaults back: version was 2 before.
  EXPECT_EQ(read.version, 1);
  EXPECT_FALSE(readStored("", read));
}

TEST(Serialize, TakesWhatFitsFromRecordsOfOtherVersions) {
  // Unknown keys are passed over. Reports are ordered by index, not by their place in the text,
  // and end at the first gap, so 9 is lost. The id 1e300 is held at the largest int64.
  Stored read;
  ASSERT_TRUE(readStored(R"({["gone"] = {[1] = {}},["version"] = "x",["names"] = 5,["open"] = 7,)"
                         R"(["reports"] = {[3] = {["id"] = 3},[2] = {["id"] = 1e300},)"
                         R"([1] = {["id"] = 1},[9] = {["id"] = 9}}})",
                         read));
  EXPECT_EQ(read.version, 1);
  EXPECT_TRUE(read.open);
  ASSERT_EQ(read.reports.size(), 3u);
  EXPECT_EQ(read.reports[1].id, std::numeric_limits<std::int64_t>::max());
  EXPECT_EQ(read.reports[2].id, 3);
}

}  // namespace
}  // namespace kite
