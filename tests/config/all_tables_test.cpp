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

// The columns that differ from a new row in no row: code reads them, and nothing comes of it.
// Tables whose rows are alike count together.
class FilledColumns {
 public:
  template <class Row>
  void run() {
    if constexpr (std::is_same_v<Row, MiWuZhanYiCfg>) {
      count<ZhanYiCfg>(config<Row>());
    } else if constexpr (std::is_same_v<Row, KeJiJuanXianCfg>) {
      count<JuanXianCfg>(config<Row>());
    } else {
      count<Row>(config<Row>());
    }
  }
  template <class Row>
  void count(const auto& rows) {
    const auto& columns = fieldNames<Row>;
    auto& empty = _empty.try_emplace(typeName<Row>(), columns.begin(), columns.end()).first->second;
    const Row fresh;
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
       {"gameAudioCfg.audioType", "gameAudioCfg.group", "gameAudioCfg.loop"}},
      {"any price can ask for it; those of buildings do not",
       {"JianzhuTupoCfg.gold", "JianzhuTupoCfg.lv_shiyanshi", "JianzhuTupoCfg.skill_cost"}},
  };
  FilledColumns columns;
  runAll(columns);
  for (const auto& type : config<JianZhuShengJiCfg>())
    columns.count<BuildLevelCfg>(namedTable<BuildLevelCfg>(type.table));
  auto empty = columns.empty();
  for (const auto& [reason, names] : left)
    for (const auto& name : names) EXPECT_EQ(empty.erase(name), 1U) << name << " is filled by now";
  for (const auto& name : empty) ADD_FAILURE() << name << " is read, and no row fills it";
}

}  // namespace
}  // namespace kite
