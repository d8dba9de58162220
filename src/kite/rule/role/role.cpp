/*
 * Finds a role's fields by name and derives levels, queue places and bonuses from the tables.
 * levelOf feeds upLevelCfg, whose row tells gainExperience what a level costs and which places it
 * brings; rankBonus cuts the rank's values by the row that moraleRow finds.
 */
#include "kite/rule/role/role.h"

#include <algorithm>

#include "kite/config/service/vip.h"
#include "kite/config/table_index.h"

namespace kite {
namespace {

template <class Value, class AnyRole>
Value* field(AnyRole& role, std::string_view attrName) {
  Value* found = nullptr;
  forEachField(role, [&](std::string_view name, auto& value) {
    // Fields of another type are skipped, so asking for a number by the name of a text gives null,
    // like an unknown name.
    if constexpr (std::is_same_v<decltype(value), Value&>) {
      if (name == attrName) found = &value;
    }
  });
  return found;
}

}  // namespace

std::int64_t* numberOf(Role& role, std::string_view attrName) {
  return field<std::int64_t>(role, attrName);
}
const std::int64_t* numberOf(const Role& role, std::string_view attrName) {
  return field<const std::int64_t>(role, attrName);
}
std::string* textOf(Role& role, std::string_view attrName) {
  return field<std::string>(role, attrName);
}

std::string_view attributeName(std::int32_t id) {
  const auto* row = config<ShuXingBiaoCfg>().find(id);
  return row ? row->attrName : std::string_view();
}

std::int64_t levelOf(const Role& role) { return role.dengJi + role.SilingDengJi; }

const ShengJiCfg& upLevelCfg(std::int64_t level) {
  // Static, so that the returned reference stays valid when the table is empty.
  static const ShengJiCfg none;
  const auto table = config<ShengJiCfg>();
  const auto* row = table.find(fitted<std::int32_t>(double(level)));
  if (!row) row = table.last();
  return row ? *row : none;
}

void gainExperience(Role& role, std::int64_t amount) {
  const auto& before = upLevelCfg(levelOf(role));
  const auto* highest = config<ShengJiCfg>().last();
  role.jingYan += amount;
  // With 90 of 100 and 150 for the next level, a gain of 200 makes 290, then 190, then 40, two
  // levels up. Each round sets jingYanMax anew, so it fits the level reached.
  for (;;) {
    role.jingYanMax = upLevelCfg(levelOf(role)).jingYan;
    if (!highest || levelOf(role) >= highest->id || role.jingYan < role.jingYanMax) break;
    role.jingYan -= role.jingYanMax;
    ++role.dengJi;
  }
  // The highest level fills up, but saves nothing beyond that.
  if (highest && levelOf(role) >= highest->id)
    role.jingYan = std::min(role.jingYan, role.jingYanMax);
  // Places in queues come with levels; those that were bought stay.
  const auto& now = upLevelCfg(levelOf(role));
  // Only the difference between the rows is added: if 2 places become 3, a role that holds 4 gets
  // 5.
  role.jianZaoDL += now.jianZaoDL - before.jianZaoDL;
  role.keJiDL += now.keJiDL - before.keJiDL;
  role.shengChanDL += now.shengChanDL - before.shengChanDL;
}

std::int32_t prosperityLevel(std::int64_t fanRong, std::int64_t activated) {
  std::int32_t level = 0;
  for (const auto& row : config<FanRongDuLvLCfg>()) {
    // The last row that passes wins, so rows must rise. With prosperity enough for level 4 but
    // only 3 activated, the result is 3.
    if (row.fanrongdu <= fanRong && row.id <= activated) level = row.id;
  }
  return level;
}

const ShiQiCfg* moraleRow(std::int64_t shiQi) {
  const ShiQiCfg* last = nullptr;
  for (const auto& row : config<ShiQiCfg>()) {
    last = &row;
    // Stops at the first row whose bili is reached, so rows must run from high to low; a morale
    // below them all gets the last.
    if (shiQi >= row.bili) break;
  }
  return last;
}

RankBonus rankBonus(const Role& role) {
  const auto* rank =
      config<JunXianCfg>().find(std::int32_t(std::max<std::int64_t>(role.junXian, 1)));
  if (!rank) return {};
  const auto* morale = moraleRow(role.shiQi);
  // The loss is in 1/10000: 2000 keeps 0.8, so a rank's hp of 500 adds 4 percent.
  const double kept = (10000 - (morale ? morale->shuxing : 0)) / 10000.0;
  return {rank->hp / 100.0 * kept, rank->gongji / 100.0 * kept};
}

}  // namespace kite
