/*
 * Answers questions about cities from the config tables: what they yield, cost and award, where
 * they stand and when their tax can be collected. Nothing is kept between calls. Output, prizes
 * and tax hours all go by the row that getCityShuXingCfg finds; a city without one yields no
 * output and no prize. Rates are in 1/10000, and each scaling names its own rounding.
 */
#include "kite/rule/city/city.h"

#include <algorithm>

#include "kite/config/city/facility.h"
#include "kite/config/role/role.h"
#include "kite/config/war/schedule.h"
#include "kite/rule/rates.h"

namespace kite {

const ZhuChengShuXingCfg* getCityShuXingCfg(std::int32_t cityId) {
  return config<ZhuChengShuXingCfg>().find(cityId);
}

bool hasStyle(std::int32_t cityId, ZhuChengShuXingCfg::Style style) {
  const auto* row = getCityShuXingCfg(cityId);
  return row && row->style == style;
}

std::int32_t tileOf(const ChengShiCfg& city) {
  // A city without exactly two coordinates gets tile 0.
  return city.zuobiao.size() == 2 ? WorldUtil::tileToNum(city.zuobiao[0], city.zuobiao[1]) : 0;
}

const ChengShiCfg* cityOnTile(std::int32_t mapId, std::int32_t pos) {
  for (const auto& city : config<ChengShiCfg>())
    if (city.kuafu == mapId && tileOf(city) == pos) return &city;
  return nullptr;
}

bool isCityClosed(const ChengShiCfg& city, std::int32_t openDays) {
  return city.kuafu == 0 && city.jibie == capitalGrade && openDays < 2;
}

std::int32_t getCityShuaiJian(std::int64_t cur, std::int64_t max) {
  // Multiplying before dividing keeps the fraction: 1 of 3 gives 3333. The cap holds the share at
  // 10000 when cur is above max.
  const auto share = std::min<std::int64_t>(10000, divided(cur * 10000, max, Round::Down));
  // The first row whose threshold the share reaches wins, so the rows have to run from the highest
  // prosperity down.
  for (const auto& row : config<CsFanRongSuaiJianCfg>())
    if (row.fanrong <= share) return row.chanliang;
  return 0;
}

std::vector<ItemCount> cityOutput(const ChengShiCfg& city, std::int32_t taxLevel) {
  const auto* row = getCityShuXingCfg(city.id);
  if (!row) return {};
  // A trade port yields its own goods, which neither the tax office nor the grade changes.
  if (row->style == row->TradePort) return row->city_goods;
  std::vector<ItemCount> output{row->jingkuang, row->tiekuang, row->shiyou, row->dianneng,
                                row->guikuang};
  // The office adds its bonus for the city's grade to the five resources only, since mingzhu joins
  // the list afterwards. Slots with id 0 get the bonus too, but are erased below.
  if (const auto* office = config<CityEpTaxCfg>().find(taxLevel))
    for (auto& resource : output) resource.count += entryFor(office->tax, city.jibie);
  output.push_back(row->mingzhu);
  std::erase_if(output, [](auto& item) { return item.id == 0; });
  return output;
}

std::vector<ItemCount> scaledItems(std::vector<ItemCount> items, std::int64_t rate) {
  for (auto& item : items) item.count = part(item.count, rate, Round::Nearest);
  return items;
}

std::optional<std::int32_t> nextTaxHour(std::int32_t cityId, std::int32_t hour) {
  constexpr std::int32_t homeHours = 1, crossServerHours = 6;
  // hasStyle is also false for a city without a row, so the row is tested separately; such a city
  // goes by the cross-server hours.
  const bool isAtHome =
      getCityShuXingCfg(cityId) && !hasStyle(cityId, ZhuChengShuXingCfg::CrossServer);
  const auto* row = config<HuoDongShiJianCfg>().find(isAtHome ? homeHours : crossServerHours);
  if (!row || row->fenhong.empty()) return {};
  // The search needs the hours in rising order. With 10, 16 and 22, hour 12 gives 16, hour 16
  // gives none because it is a tax hour itself, and hour 23 wraps round to 10.
  const auto next = std::ranges::lower_bound(row->fenhong, hour);
  if (next == row->fenhong.end()) return row->fenhong.front();
  return *next == hour ? std::nullopt : std::optional(*next);
}

std::int64_t repairedPoints(const CsFanRongduCfg& option, std::int64_t frMax) {
  return part(frMax, option.huifu, Round::Up);
}

ItemCount cityRepairCost(const CsFanRongduCfg& option, std::int64_t frMax) {
  // The price is per point, after the points are rounded up: with huifu 500 and frMax 1010, 50.5
  // becomes 51 points to pay for.
  return {option.xiaohao.id, repairedPoints(option, frMax) * option.xiaohao.count};
}

std::int32_t getPresidentId(std::int32_t mapId) {
  for (const auto& office : config<ChengShiGuanZhiCfg>())
    if (office.kuafu == mapId) return office.id;
  return 0;
}

std::vector<ItemCount> officeProperties(const ChengShiGuanZhiCfg& office, std::int32_t capacity) {
  const auto* level = config<GcChanNengCfg>().find(capacity);
  auto properties = office.gongji;
  if (!level || !hasStyle(office.belongto, ZhuChengShuXingCfg::Factory)) return properties;
  for (auto& [id, value] : properties) {
    // Only properties of value type 2, the percentages, are scaled; flat ones stay. An efficiency
    // of 12000 turns 500 into 600.
    const auto* property = config<ShuXingBiaoCfg>().find(id);
    if (property && property->valueType == 2)
      value = part(value, level->efficiency, Round::Nearest);
  }
  return properties;
}

std::vector<ItemCount> branchProperties(const ChengShiCfg& city) {
  const auto* type = config<ZhanLingShiJianCfg>().find(city.leix);
  return type ? entryFor(type->jiacheng, city.jibie) : std::vector<ItemCount>{};
}

std::int32_t branchSpeed(const ChengShiCfg& city) {
  const auto* type = config<ZhanLingShiJianCfg>().find(city.leix);
  return type ? type->jiasu : 0;
}

std::vector<ItemCount> cityPrize(std::int32_t cityId, CityPrize whose, std::int32_t edition) {
  const auto* row = getCityShuXingCfg(cityId);
  if (!row) return {};
  const bool isLeader = whose == CityPrize::Leader;
  // The edition matters only for cross-server cities; the others have one prize list for
  // everybody.
  if (row->style != row->CrossServer) return isLeader ? row->lingxiu_reward : row->reward;
  return entryFor(isLeader ? row->lingxiu_reward_n : row->reward_n, edition);
}

std::vector<ItemCount> getPaiHangJiangLiCfg(std::int32_t mapId, std::int32_t rank,
                                            std::int32_t edition) {
  for (const auto& row : config<PaiHangJiangLiCfg>()) {
    if (mapId == WorldMap && row.mingci.holds(rank)) return row.jiangling;
    if (mapId == CrossServerMap && row.kfmingci.holds(rank))
      return entryFor(row.kfjiangling_n, edition);
  }
  return {};
}

}  // namespace kite
