/*
 * Tests how table text becomes typed rows, and what is built on those rows: problem reports,
 * replacement at run time, indexes and row checks. The fixture gives each test an empty resource
 * folder; a test writes text there and reads it back through config. The row types at the top
 * exist for these tests and between them cover plain fields, records, numbered columns and text
 * keys. Changes to a table have to go through write or replaceConfig, or config may still hold
 * rows read earlier.
 */
#include "kite/config/table.h"

#include <gtest/gtest.h>

#include "engine/files.h"
#include "engine/temporary_folder.h"
#include "kite/config/table_check.h"
#include "kite/config/table_index.h"
#include "kite/data/resources.h"

namespace kite {

// Unnamed values fill the fields in this order, named ones by name: {20000001, 5} and {count = 7,
// item = 2} both work. Swapping the fields would change what the first form means.
struct Cost {
  std::int32_t item = 0;
  std::int64_t count = 0;
};
// The field names are the column names, and a column that a row leaves out keeps the default given
// here.
struct WorkCfg {
  std::int32_t id = 0;
  std::string name;
  double rate = 1;
  bool open = false;
  std::vector<Cost> cost;
  // Filled from condition_1, condition_2 and so on up to the first one left out. Row 12 below has
  // 1, 2, 3 and 5 and gets three entries; row 3 has only condition_2 and gets none. A written {}
  // counts as present and gives an empty entry.
  std::vector<std::vector<std::int32_t>> condition;
  std::int32_t next = 0;

  void check(TableCheck& check) const {
    // A next of 0 stands for no row and passes.
    check.exists("WorkCfg", next);
    check.that(rate > 0, "rate is not above 0");
  }
};
struct BonusCfg {
  std::int32_t id = 0;
  // The number behind the underscore becomes the key, so unlike in a vector, gaps do no harm.
  std::map<std::int32_t, std::int32_t> rate;  // by property
};
struct NamedCfg {
  std::string id;
  std::int32_t value = 0;
};

namespace {

class Tables : public testing::Test {
 protected:
  Tables() { useResources(_folder.path); }
  // Tests after this one expect the real resources. The body runs before _folder is destroyed, so
  // the resources point elsewhere by the time the folder goes.
  ~Tables() override { useResources("res"); }
  void write(const std::string& name, std::string_view text) {
    // Names such as config/WorkCfg/bank.txt need a folder of their own.
    std::filesystem::create_directories(
        std::filesystem::path(_folder.path + '/' + name).parent_path());
    engine::writeFile(_folder.path + '/' + name, text);
    // Setting the same folder again makes config read the new text; tests that write one table
    // several times depend on it.
    useResources(_folder.path);
  }
  template <class Row>
  std::string rows() {
    std::string all;
    for (const Row& row : config<Row>()) all += describe(row) + '\n';
    return all;
  }

 private:
  TemporaryFolder _folder;
};

// Mixes what the reader has to cope with: rows out of order, two spellings of keys, records with
// and without names, and a column that WorkCfg lacks.
constexpr const char* literal = R"(
-- Works, as other tools write them.
local WorkCfg = {
  [12] = {["name"] = "dock", condition_2 = {}, condition_1 = {5, 6}, condition_3 = {7}, open = true,
          condition_5 = {8}, unread = {{}, {a = "x"}}, cost = {{20000001, 5}, {count = 7, item = 2}}},
  [3] = {rate = 0.5, next = 12, condition_2 = {9}},  -- no first condition, so none
}
return WorkCfg
)";
// A dash leaves the default in place, so row 12 gets a rate of 1 and a next of 0.
constexpr const char* lines = R"(
-- The same by hand.
id  name    rate  open   cost                                unread  next  condition_1  condition_2  condition_3
12  "dock"  -     true   {{20000001, 5}, {2, 7}}  -       -     {5, 6}       {}           {7}
3   -       0.5   false  -                                   77      12    -            {9}          -
)";

TEST_F(Tables, ReadBothFormsIntoTheSameRows) {
  write("config/WorkCfg.txt", literal);
  // Kept as text, so that the second form is compared with what the first one gave. Row 3 comes
  // before row 12, though it is written after it.
  std::string read = rows<WorkCfg>();
  EXPECT_EQ(read,
            "WorkCfg{id=3, name=\"\", rate=0.500000, open=false, cost=[], condition=[], next=12}\n"
            "WorkCfg{id=12, name=\"dock\", rate=1.000000, open=true, cost=[Cost{item=20000001, "
            "count=5}, Cost{item=2, count=7}], condition=[[5, 6], [], [7]], next=0}\n");
  write("config/WorkCfg.txt", lines);
  EXPECT_EQ(rows<WorkCfg>(), read);
  // The column unread has no field, which is not a problem.
  EXPECT_EQ(config<WorkCfg>().problems(), std::vector<std::string>());
  EXPECT_EQ(config<WorkCfg>().find(12)->name, "dock");
  EXPECT_EQ(config<WorkCfg>().find(4), nullptr);
}

TEST_F(Tables, ReadNumberedColumnsIntoAMapWithGaps) {
  // Row 2 has a dash for rate_136, so its map has no such key, rather than a key with 0.
  write("config/BonusCfg.txt", "id rate_136 rate_38\n1 10 6\n2 - 5");
  EXPECT_EQ(config<BonusCfg>().find(1)->rate, (std::map<int, int>{{38, 6}, {136, 10}}));
  EXPECT_EQ(config<BonusCfg>().find(2)->rate, (std::map<int, int>{{38, 5}}));
}

TEST_F(Tables, JoinTheFilesOfSeveralFeatures) {
  // One table may mix both forms, one in each file, and the joined rows are sorted by their key.
  write("config/NamedCfg.txt", "{b = {value = 2}, [\"a b\"] = {value = 3}}");
  write("config/NamedCfg/chat.txt", "id value\n\"c\" 4");
  EXPECT_EQ(
      rows<NamedCfg>(),
      "NamedCfg{id=\"a b\", value=3}\nNamedCfg{id=\"b\", value=2}\nNamedCfg{id=\"c\", value=4}\n");
}

TEST_F(Tables, NameFileRowAndColumnOfEveryProblem) {
  // Each text holds a single mistake. 3000000000 is a whole number but exceeds the 2147483647 of a
  // 32-bit field, and a text key cannot become a number, so its row is reported as 0.
  const std::pair<const char*, const char*> cases[] = {
      {"{[1] = {rate = \"x\"}}", "row 1: rate wants a number"},
      {"{[1] = {next = 1.5}}", "row 1: next wants a number that fits"},
      {"{[1] = {next = 3000000000}}", "row 1: next wants a number that fits"},
      {"{[1] = {cost = 5}}", "row 1: cost wants a table"},
      {"{[1] = {condition_1 = {\"x\"}}}", "row 1: condition_1 wants a number"},
      {"{[1] = 5}", "row 1: it wants a table"},
      {"{a = {}}", "row 0: its key wants a number that fits"},
      {"{[1] = {}, [1] = {}}", "row 1 stands there twice"},
      {"{[1] = {\n\nnext = x}}", "not well formed in or before line 3"},
      {"id next name\n5 -", "row 5: it wants a value for every column"},
      {"id next\n5 6 7", "row 5: it wants one value for every column"},
      {"id next\n5 x", "row 5: next wants a number, a \"text\" or a {table}"},
      {"", "not well formed in or before line 1"},
  };
  for (auto [text, problem] : cases) {
    write("config/WorkCfg.txt", text);
    // Stops here if the count is off, since the next line reads the first problem.
    ASSERT_EQ(config<WorkCfg>().problems().size(), 1u) << text;
    EXPECT_EQ(config<WorkCfg>().problems()[0], std::string("config/WorkCfg.txt: ") + problem);
  }
  // Row 1 stands in two files, and the message names both. Rows 2 and 3 stand in files of their
  // own and cause no report.
  write("config/WorkCfg.txt", "id next\n1 1");
  write("config/WorkCfg/bank.txt", "id next\n2 1\n1 1");
  write("config/WorkCfg/dock.txt", "id next\n3 1");
  EXPECT_EQ(config<WorkCfg>().problems(),
            std::vector<std::string>{
                "config/WorkCfg/bank.txt: row 1 stands in config/WorkCfg.txt as well"});
}

TEST_F(Tables, AreReplacedWhileTheGameRuns) {
  write("config/WorkCfg.txt", lines);
  TableIndex<WorkCfg> byNext{{.group = &WorkCfg::next}};
  // Held across the replacement on purpose: the last line reads it once row 12 has left the table,
  // so replaced rows have to stay in memory.
  const WorkCfg* dock = config<WorkCfg>().find(12);
  ASSERT_EQ(byNext[12].size(), 1u);

  // Text that is more than data is refused as a whole, and the old rows stay.
  EXPECT_FALSE(replaceConfig("WorkCfg", "{[1] = os.exit()}"));
  EXPECT_NE(config<WorkCfg>().find(3), nullptr);
  // The new text takes the place of the whole table and is not merged into it, so row 3 is gone.
  EXPECT_TRUE(replaceConfig("WorkCfg", "return {[7] = {next = 12}, [6] = {next = 12}}"));
  EXPECT_EQ(config<WorkCfg>().find(3), nullptr);
  // The index was made and used before the replacement and still finds the new rows, in order of
  // id and not as written.
  ASSERT_EQ(byNext[12].size(), 2u);
  EXPECT_EQ(byNext[12][0]->id, 6);
  EXPECT_EQ(dock->name, "dock");
}

TEST_F(Tables, AreIndexedByGroupAndOrder) {
  write("config/WorkCfg.txt", "id next rate\n1 1 3\n2 1 2\n3 2 1\n4 1 2\n5 1 0");
  // The key has two parts, next and whether the id is above 2. The negative rate puts high rates
  // first, so {1, 0} gives row 1 with 3 before row 2 with 2. Row 5 would belong to {1, 1}, but its
  // rate of 0 keeps it out.
  TableIndex<WorkCfg> index{{.group = [](auto& row) { return Keys(row.next, row.id > 2); },
                             .order = [](auto& row) { return -row.rate; },
                             .only = [](auto& row) { return row.rate > 0; }}};
  auto ids = [&](const Keys& group) {
    std::string all;
    for (const WorkCfg* row : index[group]) all += std::to_string(row->id) + ' ';
    return all;
  };
  EXPECT_EQ(ids({1, 0}), "1 2 ");
  EXPECT_EQ(ids({1, 1}), "4 ");
  EXPECT_EQ(ids({2, 1}), "3 ");
  // A group without rows gives an empty list, not an error.
  EXPECT_EQ(ids({9}), "");
}

TEST_F(Tables, CheckWhatIsWrittenBesideTheRow) {
  // Row 1 points to row 2 and passes. Row 2 has a rate of 0, and row 3 points to a row 4 that is
  // not there.
  write("config/WorkCfg.txt", "id next rate\n1 2 1\n2 0 0\n3 4 1");
  TableCheck check;
  check.run<WorkCfg>();
  EXPECT_EQ(check.problems(), (std::vector<std::string>{"WorkCfg 2: rate is not above 0",
                                                        "WorkCfg 3: WorkCfg has no row 4"}));
}

}  // namespace
}  // namespace kite
