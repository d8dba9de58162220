
/*
 * Writes a generated table to a temporary folder and times how it is read into structs, then times
 * Lua on a text from the same generator. As both get the same bytes, the ratio of the two times
 * says something about the readers alone.
 */
#include <filesystem>
#include <lua.hpp>

#include "bars.h"
#include "engine/files.h"
#include "kite/config/table.h"
#include "kite/data/resources.h"

// A configuration table of 1 MB, read into its structs. That has to take at most a third of the
// time in which Lua 5.4 merely compiles the same text.
namespace {

struct Cost {
  std::int32_t item = 0;
  std::int32_t count = 0;
};
// The generated rows have no key condition, only condition_1 and condition_2, and they have a key
// unread that no field here is named after.
struct BenchCfg {
  std::int32_t id = 0;
  std::string name;
  std::int32_t quality = 0;
  double rate = 0;
  std::vector<Cost> item_cost;
  std::vector<std::vector<std::int32_t>> condition;
};

std::string oneMegabyte() {
  std::string text = "return {\n";
  // Stops after the row that reaches 1,048,576 bytes, which takes some 5,700 rows. Row 1000, for
  // example, gets quality 4 (1000 % 6), rate 0.1000 and condition_1 = {101, 40}.
  for (int id = 1000; text.size() < 1 << 20; ++id) {
    std::string number = std::to_string(id);
    text += "  [" + number + "] = {name = \"building_" + number + "\", unread = \"picture " +
            number + "\", quality = " + std::to_string(id % 6) + ", rate = 0." + number +
            ", item_cost = {{20000003, " + number + "}, {20000005, 70}}, condition_1 = {101, " +
            std::to_string(id % 80) + "}, condition_2 = {7, 1}},\n";
  }
  return text + "}\n";
}

void tableIntoStructs(benchmark::State& state) {
  auto folder = std::filesystem::temp_directory_path() / "kite-bench";
  std::filesystem::create_directories(folder / "config");
  engine::writeFile((folder / "config/BenchCfg.txt").string(), oneMegabyte());
  for (auto _ : state) {
    // Has to be in the loop: naming the folder anew drops the rows of the round before. Without it
    // only the first round would read the file.
    kite::useResources(folder.string());
    kite::config<BenchCfg>();
  }
  kite::Table table = kite::config<BenchCfg>();
  // A table that failed to load would look very fast, so the result counts only with its rows
  // there and no problems noted.
  if (table.size() < 5000 || !table.problems().empty()) state.SkipWithError("not read");
  // The resource folder holds for the whole process, so it is set back before the temporary one is
  // deleted.
  kite::useResources("res");
  std::filesystem::remove_all(folder);
}

void luaCompilesTable(benchmark::State& state) {
  std::string text = oneMegabyte();
  lua_State* lua = luaL_newstate();
  for (auto _ : state) {
    if (luaL_loadbuffer(lua, text.data(), text.size(), "table") != LUA_OK)
      state.SkipWithError("not compiled");
    // Loading leaves one value on the stack, the compiled function or an error message. Either is
    // popped, or the stack would grow with each round.
    lua_pop(lua, 1);
  }
  lua_close(lua);
}

BENCHMARK(tableIntoStructs);
BENCHMARK(luaCompilesTable);
const Faster tables("A table of 1 MB into its structs", "tableIntoStructs",
                    "Lua 5.4 loading its text", "luaCompilesTable", 3);

}  // namespace
