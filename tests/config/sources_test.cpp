/*
 * Follows items through the raw text of the tables and fails if a price asks for one that nothing
 * gives, or that the player is shown no way to get. Flow sorts each number by the name of its
 * column into asked or given, whichever of the two text forms the table is written in. The test
 * fills Flow from a new bag and the tables first and compares afterwards, since a source may stand
 * in a later table than the price.
 */
#include <gtest/gtest.h>

#include <filesystem>
#include <iterator>
#include <sstream>

#include "kite/config/bag/item.h"
#include "kite/config/ship/device.h"
#include "kite/core/number.h"
#include "kite/data/literal.h"
#include "kite/data/resources.h"
#include "kite/kit/text/lang.h"
#include "kite/rule/bag/item.h"
#include "kite/rule/service/ways.h"
#include "server/bag/bag.h"

// Walks the text of all tables, so it also knows those that will be added.
namespace kite {
namespace {

// Looks for parts of the name and minds upper and lower case, which is why both cost and Cost are
// listed.
bool hasAny(std::string_view column, std::initializer_list<std::string_view> words) {
  return std::ranges::any_of(words, [&](auto word) { return column.find(word) != column.npos; });
}
bool isPrice(std::string_view column) {
  return hasAny(column, {"cost", "Cost", "xiaohao", "price", "cailiao", "xilian", "pieces",
                         "suiPian", "shengpin_item", "xunzhang", "daojExp"});
}
bool isPrize(std::string_view column) {
  // A price wins over a prize: shengpin_item contains item, but it is listed as a price and so
  // gives nothing.
  return !isPrice(column) && hasAny(column, {"reward", "award", "jiangli", "item", "prize", "bonus",
                                             "goods", "first", "quanzhong"});
}

struct Flow {
  std::map<std::int32_t, std::string> asked;  // and by which column
  std::set<std::int32_t> given;

  void note(const std::string& table, std::string_view column, double number) {
    // Amounts and ids arrive alike. Of {20000001, 5} both numbers come here, and the 5 drops out
    // unless an item has that id.
    const auto id = fitted<std::int32_t>(number);  // some columns hold amounts
    if (!config<DaoJbiaoCfg>().find(id)) return;
    const bool isMadeOrSold =
        column == "id" && (table == "ShopCfg" || table == "ZhiZGCgongnengCfg");
    // The first column that asks for an item is kept for the message; emplace ignores later ones.
    if (isPrice(column)) asked.emplace(id, table + '.' + std::string(column));
    if (isPrize(column) || isMadeOrSold) given.insert(id);
  }
  // Lists within a column belong to it; the fields of a record are columns themselves.
  void read(LiteralReader& text, const std::string& table, std::string_view column) {
    if (text.kind() == LiteralReader::Kind::Number) return note(table, column, text.number());
    if (text.kind() != LiteralReader::Kind::Table || !text.enter()) return text.skip();
    // In reward = {{7, 3}, {id = 8}} the 7 and the 3 are noted under reward, the 8 under id.
    for (LiteralReader::Entry entry; text.next(entry);)
      read(text, table, entry.named ? entry.name : column);
  }
  void readColumns(const std::string& text, const std::string& table) {
    std::istringstream lines(text);
    std::vector<std::string> columns;
    for (std::string line; std::getline(lines, line);) {
      if (line.empty() || line.starts_with("--")) continue;
      // The first line that is neither empty nor a remark names the columns; the lines after it
      // are rows, one on each line.
      if (columns.empty()) {
        std::istringstream names(line);
        columns.assign(std::istream_iterator<std::string>(names), {});
        continue;
      }
      LiteralReader row(line, LiteralReader::Form::Configuration);
      for (const auto& column : columns)
        if (!row.take("-")) read(row, table, column);
    }
  }
};

TEST(Items, ThatAnythingCostsAreGivenOutsideOfEventsToo) {
  Flow flow;
  // What a new bag holds counts as given, though no table may mention it.
  for (const auto& [place, item] : server::Bag().base) flow.given.insert(item.itemId);
  for (const auto& entry : std::filesystem::directory_iterator("res/config")) {
    // A table with both a file and a folder comes up twice under the same stem. Reading it again
    // adds nothing, since ids are kept once.
    const auto table = entry.path().stem().string();
    // Events come and go, so an item that only they give still counts as missing.
    if (table == "activity") continue;
    for (const auto& file : textFiles("config/" + table)) {
      LiteralReader text(file.text, LiteralReader::Form::Configuration);
      text.kind() == LiteralReader::Kind::Table ? flow.read(text, table, "")
                                                : flow.readColumns(file.text, table);
    }
  }
  // Without this the loops below would pass over an empty list, for instance if the words of
  // isPrice no longer matched the columns.
  EXPECT_GT(flow.asked.size(), 50);
  for (const auto& [id, column] : flow.asked)
    EXPECT_TRUE(flow.given.contains(id))
        << "Nothing gives " << getLang(config<DaoJbiaoCfg>().find(id)->name) << " (" << id
        << "), which " << column << " asks for";
  for (const auto& [id, column] : flow.asked)
    EXPECT_TRUE(id == GameDef::ITEM_GOLD || config<DeviceZhushouCfg>().find(id) ||
                !waysToGet(id).empty())
        << "A player who is short of " << getLang(config<DaoJbiaoCfg>().find(id)->name) << " ("
        << id << ") is shown no way to get it: add a row to DaoJuBuZuCfg";
}

}  // namespace
}  // namespace kite
