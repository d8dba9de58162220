/*
 * Holds the tables of the game against the rules of their rows and against each other. Each test
 * hands a visitor to runAll, which calls its run for one row type after another; the visitor
 * gathers findings, and the test turns each one into a failure of its own, so a single run lists
 * them together. FilledColumns and NamedThings reach the fields by reflection, so a column added
 * to a row comes under both without a change here.
 */
#include <gtest/gtest.h>

#include <map>
#include <set>

#include "all_tables.h"
#include "kite/config/named_table.h"
#include "kite/core/reflect.h"

namespace kite {
namespace {

TEST(AllTables, AreWellFormedAndKeepWhatTheirRowsPromise) {
  TableCheck check;
  runAll(check);
  for (const std::string& problem : check.problems()) ADD_FAILURE() << problem;
}

// Rows that take over all columns of others.
template <class Row>
struct Columns {
  using type = Row;
};
// Rows of this table are read through a reference to ZhanYiCfg, so their columns count together
// with those of the ZhanYiCfg table and not under a second name.
template <>
struct Columns<MiWuZhanYiCfg> {
  using type = ZhanYiCfg;
};
template <>
struct Columns<KeJiJuanXianCfg> {
  using type = JuanXianCfg;
};

// The columns that differ from a new row in no row: code reads them, and nothing comes of it.
// Tables with the same columns count together.
class FilledColumns {
 public:
  template <class Row>
  void run() {
    count<typename Columns<Row>::type>(config<Row>());
  }
  template <class Row>
  void count(const auto& rows) {
    const auto& columns = fieldNames<Row>;
    // The first table of a type starts with all columns in the set, and its rows strike out what
    // they fill. A later table of the same type finds the entry in place and can only shorten it.
    // A table without rows strikes out nothing.
    auto& empty = _empty.try_emplace(typeName<Row>(), columns.begin(), columns.end()).first->second;
    const Row fresh;
    // The fields come in the order of fieldNames, so name can step along with them. With a default
    // of 0, a row holding 0 leaves the column in the set, and a row holding 5 erases it.
    withFields(fresh, [&](const auto&... plain) {
      for (const Row& row : rows)
        withFields(row, [&](const auto&... fields) {
          const auto* name = columns.data();
          ((sameFields(fields, plain) ? void() : void(empty.erase(*name)), ++name), ...);
        });
    });
  }
  std::set<std::string> empty() const {
    std::set<std::string> names;
    for (const auto& [table, columns] : _empty)
      for (const auto column : columns)
        names.insert(std::string(table) + "." + std::string(column));
    return names;
  }

 private:
  std::map<std::string_view, std::set<std::string_view>> _empty;
};

TEST(AllTables, FillEveryColumnThatCodeReads) {
  const std::map<std::string, std::set<std::string>> left{
      {"other editions and languages fill them",
       {"ZhanYiCfg.jiangli2vorqa", "ZhangJieCfg.xing1jianglivorqa", "ZhangJieCfg.xing2jianglivorqa",
        "ZhangJieCfg.xing3jianglivorqa", "PZdescCfg.name", "ServercontentCfg.name",
        "ServerdescCfg.id", "ServerdescCfg.name", "ServerdescCfg.name_0"}},
      {"there is one server, and the program knows where",
       {"ServerCfg.port", "ServerCfg.ps_type", "ServerCfg.server"}},
      {"a server can hold something back; nothing is",
       {"HMshangchengCfg.show", "HMshangchengCfg.type", "JunguanCfg.isshow", "TouXiangCfg.zhengfu",
        "TupoOpenCfg.hide"}},
      {"the texts of an activity follow from its id", {"ActivityCommonCfg.actTips"}},
      {"monsters keep out of the zones", {"HunterCfg.wzzd"}},
      {"the names are clear without it",
       {"DaoJbiaoCfg.postfix", "xikaCfg.postfix", "xikasuipianCfg.postfix"}},
      {"guides are short enough to begin anew", {"YinDaoxiCfg.diaoxian", "YinDaozongCfg.loop"}},
      {"the game comes without music, and with short sounds",
       {"gameAudioCfg.group", "gameAudioCfg.loop"}},
      {"any price can ask for it; those of buildings do not",
       {"JianzhuTupoCfg.gold", "JianzhuTupoCfg.lv_shiyanshi", "JianzhuTupoCfg.skill_cost"}},
  };
  FilledColumns columns;
  runAll(columns);
  // These tables share one row type and are reached by the names in JianZhuShengJiCfg. A column
  // counts as filled as soon as one of them fills it.
  for (const auto& type : config<JianZhuShengJiCfg>())
    columns.count<BuildLevelCfg>(namedTable<BuildLevelCfg>(type.table));
  auto empty = columns.empty();
  // Erasing takes a known exception off the failures reported below. A result of 0 means that the
  // column has been filled since, or that it is listed twice.
  for (const auto& [reason, names] : left)
    for (const auto& name : names) EXPECT_EQ(empty.erase(name), 1U) << name << " is filled by now";
  for (const auto& name : empty) ADD_FAILURE() << name << " is read, but all rows have its default";
}

// Pairs of {id, count} name goods, units, ammunition, skills or attributes. Those of a few tables
// name each other's rows.
struct NamedThings {
  const std::set<std::string_view> special{"CityEpBarbackCfg", "JG_kejishuCfg", "jungongKJCfg",
                                           "KeyLotteryPrizeCfg"};
  std::set<std::string> unknown;

  template <class... Tables>
  static bool isIn(std::int32_t id) {
    return (config<Tables>().find(id) || ...);
  }
  void look(std::string_view table, const ItemCount& thing) {
    // An id of 0 names nothing, so it needs no row.
    if (thing.id == 0 || special.contains(table) ||
        isIn<DaoJbiaoCfg, WuQiCfg, DanYaoCfg, SkillCfg, ShuXingBiaoCfg>(thing.id))
      return;
    unknown.insert(std::string(table) + " names " + std::to_string(thing.id));
  }
  // Lists within lists come back here until single entries are left. An ItemCount then matches the
  // overload above, and other types end in the empty one below.
  template <class Entry>
  void look(std::string_view table, const std::vector<Entry>& list) {
    for (const auto& entry : list) look(table, entry);
  }
  void look(std::string_view, const auto&) {}

  template <class Row>
  void run() {
    // Reports carry the name of Row, not of the type it is read as, so they point to the table
    // that holds the row.
    for (const typename Columns<Row>::type& row : config<Row>())
      withFields(row, [&](const auto&... fields) { (look(typeName<Row>(), fields), ...); });
  }
};

TEST(AllTables, NameOnlyWhatIsThere) {
  NamedThings things;
  runAll(things);
  for (const auto& name : things.unknown) ADD_FAILURE() << name << ", which is not there";
}

}  // namespace
}  // namespace kite
