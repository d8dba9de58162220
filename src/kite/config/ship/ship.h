#pragma once
#include <map>

#include "kite/config/table_check.h"
#include "kite/core/item_count.h"

// Carriers, which lead every march and every fight.
namespace kite {

struct Span {
  std::int32_t lowest = 0, highest = 0;
};

// Kinds of carriers. Maps have an aptitude's id as key (SHIP_PROPERTY): the columns inte_136 and so
// on.
struct HangMuCfg {
  std::int32_t id = 0;
  std::string name;        // text key
  std::int32_t color = 1;  // quality
  std::string carrier;     // its tag, and that of each later generation
  std::vector<std::string> carrier2;
  std::int32_t generation = 0;  // the last one
  // Chance of the change to each, in parts that add up, in 1/10000.
  std::vector<std::vector<std::int32_t>> generation_tax;
  std::int32_t gaijin_max = 1;              // the highest level
  std::int32_t jinengshangxian = 1;         // slots for equipment
  std::vector<std::int32_t> bianduijineng;  // the equipment that suits it, as previews show it

  std::int32_t zizhi = 1;                     // class of its aptitudes: its columns in HMzizhiCfg
  std::map<std::int32_t, Span> inte;          // aptitudes as rerolls find them
  std::map<std::int32_t, std::int32_t> zzjc;  // as it is bought
  std::map<std::int32_t, std::vector<std::int32_t>> gene;  // what a generation adds to the highest
  std::int64_t jianduigongji = 0;                          // attack of its fleet

  // What fills the bar of each listed stat, and that of the fleet: at least, and for each level.
  std::vector<std::int64_t> shuxingzhu, shuxingzhu_lv, jianduizhu, jianduizhu_lv;

  std::vector<std::int32_t> add_skill;          // the first is its skill
  std::int32_t x_skill = 1;                     // carrier levels for each level of the skill
  std::vector<std::int32_t> yincang_skill;      // one more works from each generation on
  std::vector<std::int32_t> zuhe;               // combinations of warships that it makes use of
  std::int32_t qtdlSkill1 = 0, qtdlSkill2 = 0;  // what it can do in the boat race

  void check(TableCheck& check) const {
    check.that(x_skill > 0, "x_skill is not above 0");
    check.that(int(carrier2.size()) >= generation && int(generation_tax.size()) >= generation,
               "a generation has no tag or no chance");
    check.that(
        shuxingzhu.size() == shuxingzhu_lv.size() && jianduizhu.size() == jianduizhu_lv.size(),
        "a bar has only one of its two scales");
    check.that(!add_skill.empty(), "it has no skill");
    check.that(int(bianduijineng.size()) <= jinengshangxian, "it has too few slots");
    for (auto piece : bianduijineng) check.exists("HangMuSkillCfg", piece);
    for (auto skill : add_skill) check.exists("SkillCfg", skill);
    for (auto skill : yincang_skill) check.exists("SkillCfg", skill);
    for (auto combination : zuhe) check.exists("JianduiCfg", combination);
    check.exists("HMgzcailiaoCfg", id);
    check.exists("HMzizhiCfg", gaijin_max);
    for (const auto& [aptitude, span] : inte) {
      const auto bought = zzjc.find(aptitude);
      check.that(
          bought != zzjc.end() && bought->second >= span.lowest && bought->second <= span.highest,
          "it is bought with an aptitude that no reroll finds");
    }
  }
};

// Levels of carriers. A stat is that of the level and of the carrier's class, times its aptitude in
// 1/10000.
struct HMzizhiCfg {
  std::int32_t id = 0;
  std::vector<std::int64_t> gongji, hp, sudu, mingzhong, shanbi, jdgongji;
  std::int64_t zhanli = 0;      // power of the level
  std::vector<ItemCount> cost;  // of the step to it
};

// Carriers on sale.
struct HMshangchengCfg {
  std::int32_t id = 0;
  std::int32_t zhihui_lv = 1;  // the player's level
  std::int32_t show = 1;       // anything but 1 hides it
  std::vector<ItemCount> cost_item;
  std::int32_t order = 0;  // the best has the highest
  std::int32_t type = 1;
  std::int32_t guide = 0;  // begins after the purchase

  void check(TableCheck& check) const {
    check.exists("HangMuCfg", id);
    check.exists("YinDaozongCfg", guide);
    for (const auto& item : cost_item) check.exists("DaoJbiaoCfg", item.id);
  }
};

// Equipment of carriers. Of the pieces of one kind that a carrier has only the best works.
struct HangMuSkillCfg {
  std::int32_t id = 0;        // of an item
  std::int32_t leixing2 = 1;  // kind
  std::int32_t pinzhi = 1;    // quality
  std::int32_t pingfen = 0;   // rating
  std::vector<ItemCount> shuxing;
  ItemCount hecheng;  // the lesser pieces of which it can be composed

  void check(TableCheck& check) const {
    check.exists("HangMuSkillCfg", hecheng.id);
    check.exists("DaoJbiaoCfg", id);
    for (const auto& property : shuxing) check.exists("ShuXingBiaoCfg", property.id);
  }
};

// What refits of a carrier take, and what each adds to an aptitude.
struct HMgzcailiaoCfg {
  struct Material {
    std::vector<ItemCount> cost;
    std::int32_t adds = 0;
  };
  std::int32_t id = 0;
  std::vector<Material> cailiao;
  std::vector<ItemCount> xilian;  // price of a reroll

  void check(TableCheck& check) const {
    check.that(!cailiao.empty() && !cailiao[0].cost.empty(), "a refit costs nothing");
  }
};

// Stages of what refits have added to an aptitude. Nothing goes beyond the last one.
struct HMgaizhuangCfg {
  std::int32_t id = 0;  // quality
  std::map<std::int32_t, Span> range;
};

// What a carrier's rating counts: points for each point of an aptitude or property, and for skills.
struct HMxishuCfg {
  std::int32_t id = 0;
  std::map<std::int32_t, std::int64_t> rate;
};
struct HMpingfenCfg {
  std::int32_t id = 0;
  std::int64_t value = 0;

  void check(TableCheck& check) const { check.exists("SkillCfg", id); }
};

}  // namespace kite
