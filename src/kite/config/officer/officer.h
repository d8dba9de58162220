#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "kite/config/table_check.h"
#include "kite/core/item_count.h"

// Officers, and what their levels and qualities give. Rates are in 1/10000.
namespace kite {

struct JunguanCfg {
  std::int32_t id = 0;
  std::string name;  // text keys
  std::string mingyan;
  std::int32_t touxiang = 0;  // whose face it is (look::officerBust)
  std::string texing;         // what he knows best: an icon, and "officer_" + icon its text
  std::int32_t isshow = 1;    // 0: nobody sees him yet
  std::int32_t xuhao = 0;     // order in lists
  std::int32_t leixing = 2;   // 1: logistics, for posts in the base; else for troops
  std::int32_t pinzhi = 1;    // the quality in which he comes

  std::int32_t gongji = 0;  // base values, which levels and qualities multiply
  std::int32_t hp = 0;
  std::int32_t mingzhong = 0;
  std::int32_t shanbi = 0;
  std::int32_t baoji = 0;
  std::int32_t kangbao = 0;
  std::int32_t daibing = 0;     // units more in each place of a formation; only of combat officers
  std::int32_t fanrongdu = 0;   // prosperity; only of the others
  std::int32_t daibing_zz = 0;  // the same as talents, for comparison
  std::int32_t fanrongdu_zz = 0;

  std::vector<std::int32_t> skill;  // up to three
  std::int32_t skill_zhanlve = 0;   // the strategic one

  // What it takes to recruit him: a level of the academy, a chapter, a military rank, medals to
  // show, and a price. Gold pays in place of all that.
  std::int32_t jianzhu_lvl = 0;
  std::int32_t zhanyi_id = 0;
  std::int32_t junxian_lvl = 0;
  ItemCount xunzhang;
  std::vector<ItemCount> xiaohao;
  std::int64_t jinbicost = 0;

  std::int64_t jungong = 0;  // merit that takes him to the last quality

  std::int32_t new_leixing = 0;  // his branch, to which some tactics are limited
  std::int32_t atomAtk = 0, atomDef = 0;
  std::int32_t shengpin_item = 0;        // his own medal, for promotions and tactics
  std::int32_t card = 0;                 // the item that recruits him when it is won
  std::vector<std::int32_t> skillLevel;  // the skill level that each quality is shown to allow

  void check(TableCheck& check) const {
    check.that(!name.empty() && !mingyan.empty() && !texing.empty(), "a text is missing");
    check.that(leixing == 1 ? daibing == 0 : fanrongdu == 0, "it is of the other kind");
    check.that(leixing == 1 || jungong > 0, "its breakthrough takes no merit");
    check.that(skill.size() <= 3, "it has too many skills");
    check.exists("ShengPinCfg", pinzhi);
    for (const auto id : skill) check.exists("JinengShengjiCfg", id * 100 + 1);
    if (skill_zhanlve != 0) check.exists("JinengShengjiCfg", skill_zhanlve * 100 + 1);
    check.that(shengpin_item != 0, "it has no medal");
    for (const auto item : {xunzhang.id, shengpin_item, card}) check.exists("DaoJbiaoCfg", item);
    check.that(!xiaohao.empty(), "it costs nothing");
    for (const auto& price : xiaohao) check.exists("DaoJbiaoCfg", price.id);
  }
};

// A row for each level up to which officers rise by themselves.
struct JunGuanShengJiCfg {
  std::int32_t id = 0;
  std::int32_t gongji = 0;
  std::int32_t hp = 0;
  std::int32_t mingzhong = 0;
  std::int32_t shanbi = 0;
  std::int32_t baoji = 0;
  std::int32_t kangbao = 0;
  std::vector<ItemCount> xiaohao;  // price of reaching it

  void check(TableCheck& check) const {
    check.that(id == 1 || !xiaohao.empty(), "it costs nothing");
    for (const auto& price : xiaohao) check.exists("DaoJbiaoCfg", price.id);
  }
};

// The levels beyond those. The first of each stretch takes a breakthrough.
struct JunguanTupoCfg {
  std::int32_t id = 0;
  std::int32_t gongji = 0, hp = 0, mingzhong = 0, shanbi = 0, baoji = 0, kangbao = 0;
  std::vector<ItemCount> xiaohao;
  std::int32_t shifoutupo = 0;
  std::int32_t tupomax = 0;         // the highest level after that breakthrough
  std::vector<ItemCount> tupocost;  // its price

  void check(TableCheck& check) const {
    check.that(shifoutupo == 0 || tupomax >= id, "its breakthrough opens nothing");
    check.exists("JunguanTupoCfg", tupomax);
    for (const auto* prices : {&xiaohao, &tupocost})
      for (const auto& price : *prices) check.exists("DaoJbiaoCfg", price.id);
  }
};

struct ShengPinCfg {
  std::int32_t id = 0;
  std::int32_t gongji = 0;
  std::int32_t hp = 0;
  std::int32_t mingzhong = 0;
  std::int32_t shanbi = 0;
  std::int32_t baoji = 0;
  std::int32_t kangbao = 0;
  std::int32_t daibing = 0;
  std::int32_t fanrongdu = 0;
  std::int32_t skill = 0;       // up to this level he can learn
  std::int64_t item_num = 0;    // price of reaching it: so many of his own medals,
  std::vector<ItemCount> item;  // and these

  void check(TableCheck& check) const {
    for (const auto& price : item) check.exists("DaoJbiaoCfg", price.id);
  }
};

// A grade of the promotion event, during which the breakthrough to the last quality is cheaper.
struct Act_12168Cfg {
  std::int32_t id = 0;
  std::int64_t JianShaoXunZhangCount = 0;  // medals less
  std::int64_t JianShaoJunGongRate = 0;    // merit less
};

// Tactics. Each level adds these values to the officer's base values.
struct JGzhanshuCfg {
  std::int32_t id = 0;
  std::string name;  // text key; empty: the tactic is not open yet
  std::string icon;
  std::int32_t leixing = 1;   // type; an officer can have one tactic of each
  std::string leixingming;    // text key of the type
  std::int32_t xianding = 0;  // only for officers of this branch; 0: for all
  std::int32_t gongji = 0, hp = 0, mingzhong = 0, shanbi = 0, baoji = 0, kangbao = 0;
  std::int32_t atomAtk = 0, atomDef = 0;
  std::int32_t daibing = 0;        // in tenths
  std::vector<ItemCount> shuxing;  // {property, value}, added to the troop directly

  // For each level: the training task, the officer's own medals, and the other costs.
  std::vector<std::int32_t> renwuid;
  std::vector<std::int64_t> xunzhang;
  std::vector<std::vector<ItemCount>> xuefei;

  void check(TableCheck& check) const {
    check.that(xunzhang.size() == renwuid.size() && xuefei.size() == renwuid.size(),
               "a level has no price");
    check.that(!icon.empty(), "it has no icon");
    for (const auto task : renwuid) check.exists("Act_RenWuCfg", task);
    for (const auto& prices : xuefei)
      for (const auto& price : prices) check.exists("DaoJbiaoCfg", price.id);
  }
};

// Posts for logistics officers.
struct RenMingCfg {
  std::int32_t id = 0;  // type of the building
  std::string name;     // text key

  void check(TableCheck& check) const { check.exists("JianZhuLeiXingCfg", id); }
};

// How much each thing counts when officers are compared: the six properties, the four skills, the
// quality.
struct JGPingFenCfg {
  std::int32_t id = 0;
  std::int32_t xishu = 0;
};

}  // namespace kite
