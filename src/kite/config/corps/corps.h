#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "kite/config/table_check.h"
#include "kite/core/item_count.h"

// The tables of a corps: its levels, donations, technologies, shops, emblems and news.
namespace kite {

inline void checkCorpsItems(TableCheck& check, const std::vector<ItemCount>& items) {
  for (const auto& [id, count] : items) {
    check.exists("DaoJbiaoCfg", id);
    check.that(count > 0, "an amount is not above 0");
  }
}

// A level of the corps's buildings.
struct JianzhuShengjiCfg {
  std::int32_t id = 0;
  std::int32_t renshuxianzhi = 0;  // the most members
  // The construction points that raise each hall to this level.
  std::int64_t dating = 0, keji = 0, fuliyuan = 0, wuqi = 0;
  std::vector<ItemCount> fuli;  // the daily welfare

  void check(TableCheck& check) const { checkCorpsItems(check, fuli); }
};

// The n-th donation of a type on one day.
struct JuanXianCfg {
  std::int32_t id = 0;
  std::int32_t leixing = 0;  // type
  std::int32_t cishu = 0;    // n
  ItemCount cost;
  std::int64_t gongxian = 0;  // contribution for the donor
  std::int64_t points = 0;    // construction for the corps, or progress for a technology

  void check(TableCheck& check) const { checkCorpsItems(check, {cost}); }
};

// Donations for technologies.
struct KeJiJuanXianCfg : JuanXianCfg {};
template <>
inline constexpr detail::LiteralRecord detail::literalRecord<KeJiJuanXianCfg> =
    detail::literalRecord<JuanXianCfg>;

// A level of a technology; level 0 has no row.
struct KeJiCfg {
  std::int32_t id = 0;  // technology * 1000 + level
  std::string name, desc, icon;
  std::int32_t biaoqian = 1;  // tab
  std::int32_t paixu = 0;     // order
  std::int64_t shuzhi = 0;    // the bonus, in 1/10000
  std::int64_t points = 0;    // the progress that reaches this level

  std::int32_t tech() const { return id / 1000; }
  std::int32_t lvl() const { return id % 1000; }
  std::int32_t nameInNews() const { return 2000 + tech(); }  // a row of ServercontentCfg
  void check(TableCheck& check) const {
    check.that(points > 0, "it takes no progress");
    check.exists("ServercontentCfg", nameInNews());
    if (lvl() > 1) check.exists("KeJiCfg", id - 1);
  }
};

struct JunTuanShangdianCfg {
  enum Shop : std::int32_t { Ordinary = 1, Gifts, Wages };
  std::int32_t id = 0;
  std::int32_t biaoqian = Ordinary;
  std::int32_t leixing = 0;  // 1: a frame for the corps's title
  std::int32_t order = 0;
  std::int32_t item_id = 0;
  std::int64_t count = 1;
  std::int64_t price = 0;  // contribution, or wage
  std::int32_t limit = 1;  // for each member, until the store is restocked
  std::int32_t level = 1;  // of the corps
  std::int32_t stock = 0;  // of gift goods: what a cleared chapter adds

  void check(TableCheck& check) const {
    checkCorpsItems(check, {{item_id, count}});
    check.that(price > 0 && limit > 0, "it has no price or no limit");
  }
};

// A level of the corps's daily activity.
struct HuoYueDuCfg {
  std::int32_t id = 0;
  std::int64_t huoyuedu = 0;  // the points that it takes
  std::int64_t wage = 0;      // what it adds to each member's wage
};

// The weekly reward for the members down to a rank in honor.
struct TeamHonorJiangliCfg {
  std::int32_t id = 0;
  std::int32_t lastRank = 0;
  std::vector<ItemCount> reward;

  void check(TableCheck& check) const { checkCorpsItems(check, reward); }
};

struct TeamLogoCfg {
  enum Kind : std::int32_t { Icon = 1, Border };
  std::int32_t id = 0;
  std::int32_t leixing = Icon;
  std::int32_t juntuan = 1;    // the corps level that it takes
  std::int64_t youxiaoqi = 0;  // above 0: it is won, and lasts so many seconds
  std::string name;
  std::string lujin;       // an icon, or "plain", "laurels" or "wings"
  std::int32_t color = 0;  // of an icon's field, or a border's metal
  std::int64_t price = 0;  // gold
};

// The templates of the corps's news.
struct QingBaoCfg {
  std::int32_t id = 0;
  std::string neirong;  // text key
};

// Where a corps says that it is from, and what is spoken there.
struct GuoJiaCfg {
  std::int32_t id = 0;
  std::string name;
  std::int32_t paixu = 0;
  std::int32_t yuyan = 0;

  void check(TableCheck& check) const { check.exists("GuoJiaYuYanCfg", yuyan); }
};
struct GuoJiaYuYanCfg {
  std::int32_t id = 0;
  std::string name;
};

}  // namespace kite
