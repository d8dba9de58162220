#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "kite/config/table_check.h"
#include "kite/core/item_count.h"

// The campaign: chapters, their battles, and who defends those. What must hold across these tables
// stands in rule/campaign/chapter_checks.cpp.
namespace kite {

// On the map of a chapter, from its bottom left corner.
struct MapPoint {
  float x = 0, y = 0;
};
inline constexpr MapPoint chapterMapSize{2280, 1079};

struct ZhangJieCfg {
  std::int32_t id = 0;
  std::string name, desc;       // text keys; a subtitle may be missing
  std::int32_t tupian = 0;      // its landscape
  std::int32_t leixing = 1;     // type: 1 common, 2 to 49 explore, 50 to 99 corps, 101 foggy
  std::int32_t kaiqi_lvl = 0;   // the player's level that opens it
  std::int32_t qianzhi_id = 0;  // the chapters before and after it
  std::int32_t houzhi_id = 0;
  std::int32_t zizhangjie = 0;  // of a foggy chapter: whose stars open it, whose attempts it spends
  std::int32_t repairrate = 0;  // of a common one: the fallen that can be repaired, in 1/10000
  std::vector<std::int32_t> zhanyi;  // its battles with the branches, and where each lies
  std::vector<MapPoint> zhanyi_pos;

  // Three boxes: the stars that each takes, what it holds, and what it holds in one edition.
  std::int32_t xing1 = 0, xing2 = 0, xing3 = 0;
  std::vector<ItemCount> xing1jiangli, xing2jiangli, xing3jiangli;
  std::vector<ItemCount> xing1jianglivorqa, xing2jianglivorqa, xing3jianglivorqa;

  void check(TableCheck& check) const;
};

struct BattleReward {
  std::int32_t id = 0;
  std::int64_t count = 0;
  std::int32_t rate = 10000;  // its chance, in 1/10000
};

// What a foggy battle asks for beside the victory.
struct FoggyCondition {
  enum Kind : std::int32_t { FewLosses = 1, QuickWithFewLosses, Victory };
  std::int32_t id = Victory;
  std::int32_t value = 0;  // the most that may be lost, in 1/10000
  std::int32_t extra = 0;  // the most rounds
};

struct ZhanYiCfg {
  std::int32_t id = 0;
  std::string name, name_desc;  // text keys: on the map, above its rewards
  std::int32_t zhangjie_id = 0;
  std::int32_t monster_id = 0;
  std::int32_t moxing_id = 0;   // what stands there (look::Stronghold)
  std::int32_t qianzhi_id = 0;  // the battles before and after it
  std::int32_t houzhi_id = 0;
  std::int32_t is_zhixian = 0;     // above 0: a branch
  std::int32_t zhixian_id = 0;     // the branch that hangs from it
  std::int64_t zhanli = 0;         // the power that is recommended
  std::int32_t zhanli_yindao = 0;  // 1: the formation editor points out its auto-fill
  std::vector<MapPoint> buduiPos;  // where troops stand guard, from the middle of its ground
  std::vector<BattleReward> jiangli2;
  std::int64_t gongxian_xiaohao = 0;  // in a corps chapter: the contribution that they cost
  std::vector<BattleReward>
      jiangli2vorqa;         // shown in its place in the isvorqa16 edition, if it has any
  std::int32_t icon_id = 0;  // a reward that the map shows, with a text key
  std::string icon_desc;

  // From a day of the server and a level on: more rewards, and another one to show.
  std::int32_t kaifu_day = 0, level_limit = 0;
  std::vector<BattleReward> extra_reward;
  std::int32_t icon_id1 = 0;
  std::string icon_desc1;

  // Only in the fog, where a battle has up to three parts, and a star for each.
  std::vector<std::int32_t> ziguanqia_id;
  std::int32_t muguanqia_id = 0;  // of a part: its battle
  std::int32_t openday = 0;       // the day of the server from which it is open; -1: never
  std::int32_t saodangfuzhu = 0;  // the stars that open its sweep
  std::vector<FoggyCondition> condition;

  void check(TableCheck& check) const;
};

// The battles of foggy chapters and their parts, with the columns of the others.
struct MiWuZhanYiCfg : ZhanYiCfg {};
template <>
inline constexpr detail::LiteralRecord detail::literalRecord<MiWuZhanYiCfg> =
    detail::literalRecord<ZhanYiCfg>;

struct MiWuConditionCfg {
  std::int32_t id = 0;  // FoggyCondition::Kind
  std::string desc;     // text key
};

// An enemy's line-up: which units stand in each place, and how many.
struct GuaiWuCfg {
  std::int32_t id = 0;
  std::string name;  // text key
  std::int32_t weizhi1_ID = 0, weizhi2_ID = 0, weizhi3_ID = 0;
  std::int32_t weizhi4_ID = 0, weizhi5_ID = 0, weizhi6_ID = 0;
  std::int64_t weizhi1_num = 0, weizhi2_num = 0, weizhi3_num = 0;
  std::int64_t weizhi4_num = 0, weizhi5_num = 0, weizhi6_num = 0;

  void check(TableCheck& check) const;
};

// Attempts at the chapters of a type.
struct ZhanYiCishuCfg {
  std::int32_t id = 0;
  std::int32_t cishu = 0;              // in a day, and in a purchase
  std::vector<ItemCount> xiaohao;      // the price of each purchase of a day
  std::vector<std::int32_t> vipCiShu;  // purchases in a day, from VIP level 0 on

  void check(TableCheck& check) const {
    check.that(cishu > 0 && !xiaohao.empty(), "it has no attempts, or no price for more");
  }
};

// While war supplies are handed out, attempts are cheaper by this rate.
struct Act_12036Cfg {
  std::int32_t id = 0;
  std::int32_t xiaoguo_1 = 0;
};

}  // namespace kite
