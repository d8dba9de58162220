/*
 * Works out what each city of a corps yields to one member in the current clock hour, lets the
 * member collect it, and carries out repairs of damaged cities. The rows of taxesOf are both what
 * the player sees and what collect pays out, so the two agree. Their state is not stored but
 * follows from the clock, from sharesIn and from the hour in which the player last collected.
 * Collected tax is also added up by corps, and summaryOf reports that sum beside the tax still
 * waiting.
 */
#include <algorithm>
#include <cmath>

#include "kite/message/corps/growth.h"
#include "kite/message/main/main.h"
#include "kite/rule/item_sum.h"
#include "server/bag/bag.h"
#include "server/city/cities.h"
#include "server/rows.h"
#include "server/service/unclaimed.h"
#include "server/topics.h"

// What a corps gets out of its cities, and what it puts into them: tax and repairs.
namespace server {
namespace {

using namespace GameDef;

constexpr std::int64_t leaderRate = 2000;  // more tax from a trade city for whoever took it

// Every member collects an hour's output of each city, once in each of its tax hours.
struct CityTaxes {
  std::map<std::int32_t, std::int64_t> collectedIn;  // the hour, by city
};
struct CityRevenue {
  std::int64_t id = 0;  // a corps
  std::vector<ItemCount> total;
};
struct CityRepairs {
  std::int32_t day = 0, used = 0;
};

std::int32_t clockHour(const World& world) {
  return std::int32_t(timeOfDay(world.now) / secondsOfHour);
}
double hourBegan(const World& world) {
  return world.now - std::fmod(timeOfDay(world.now), secondsOfHour);
}

CityBonusRow taxOf(const Player& p, const ChengShiCfg& city) {
  const auto& record = cityRecord(p.world, city.id);
  const auto& collected = p.read<CityTaxes>().collectedIn;
  const auto office = officeTaxRate(p.world, p.id);
  const bool leads = record.leader == p.id && hasStyle(city.id, ZhuChengShuXingCfg::TradePort);
  const auto leader = leads ? leaderRate : 0;
  // Closed covers two cases: the current clock hour is no tax hour of the city, or sharesIn denies
  // the player a share as of the start of this hour.
  const bool isOpen = !nextTaxHour(city.id, clockHour(p.world)) && sharesIn(p, hourBegan(p.world));
  const auto state = !isOpen ? CityBonusRow::Closed
                     : collected.contains(city.id) && collected.at(city.id) == hourOf(p.world)
                         ? CityBonusRow::Collected
                         : CityBonusRow::Ready;
  // The extra rates add up instead of multiplying: an office rate of 500 and the leader's 2000
  // give 12500, and the row shows them as 5 and 20. A collected city is scaled by 0, while a
  // closed one still lists its output.
  const auto rate = state == CityBonusRow::Collected ? 0 : 10000 + office + leader;
  return {.cityId = city.id,
          .officeRate = std::int32_t(office / 100),
          .fangRongRate = getCityShuaiJian(prosperityOf(p.world, city), city.prosperity) / 100,
          .leaderRate = std::int32_t(leader / 100),
          .ttlRob = record.robbed,
          .state = state,
          .itemList = asRewardList(scaledItems(lootOf(p.world, city), rate))};
}

std::vector<CityBonusRow> taxesOf(const Player& p) {
  std::vector<CityBonusRow> rows;
  for (const auto* city : citiesOf(p.world, p.role.junTuanId))
    if (!cityOutput(*city).empty()) rows.push_back(taxOf(p, *city));
  return rows;
}

// Fields are matched to cityOutputIds by position alone, so callers must pass them in that order
// and no more of them than there are ids. An item that is absent sets its field to 0.
void spread(const std::vector<ItemCount>& items, std::initializer_list<std::int64_t*> fields) {
  const auto* id = cityOutputIds;
  for (auto* field : fields) {
    const auto item = std::ranges::find(items, *id++, &ItemCount::id);
    *field = item == items.end() ? 0 : item->count;
  }
}

CityOwnBonusRsp summaryOf(const Player& p) {
  CityOwnBonusRsp sum{.rate1 = std::int32_t(officeTaxRate(p.world, p.id) / 100)};
  std::vector<ItemCount> waiting;
  const auto rows = taxesOf(p);
  for (const auto& row : rows) {
    if (row.state == CityBonusRow::Ready) addItems(waiting, fromRewardList(row.itemList));
    sum.ttlRob += row.ttlRob;
    sum.rate2 += row.fangRongRate;
  }
  // The mean drops its fraction: rates of 100 and 95 give 97. Without any row the division would
  // be by zero.
  if (!rows.empty()) sum.rate2 /= std::int32_t(rows.size());
  spread(waiting, {&sum.jing, &sum.tie, &sum.you, &sum.dian, &sum.gui, &sum.jsmz});
  if (const auto* revenue = p.world.all<CityRevenue>().find(p.role.junTuanId)) {
    spread(revenue->total,
           {&sum.tjJing, &sum.tjTie, &sum.tjYou, &sum.tjDian, &sum.tjGui, &sum.tjJsmz});
  }
  return sum;
}

CityTaxRsp collect(Player& p, std::int32_t cityId) {
  const auto corpsId = corpsOf(p).id;
  if (cityId != 0) ownCity(p, cityId, CORPS_POS_3);
  std::vector<ItemCount> items;
  for (const auto& row : taxesOf(p)) {
    // City 0 takes every ready row. The rows were built before the loop, so marking a city as
    // collected does not change those still to come.
    if (row.state != CityBonusRow::Ready || (cityId != 0 && row.cityId != cityId)) continue;
    addItems(items, fromRewardList(row.itemList));
    p.get<CityTaxes>().collectedIn[row.cityId] = hourOf(p.world);
  }
  if (items.empty()) refuse(Code::CityNoTax);
  giveAll(p, items);
  addItems(p.world.all<CityRevenue>().put(corpsId).total, items);
  p.push(CityBonusRsp{taxesOf(p)});
  p.push(summaryOf(p));
  tellWaitingTax(p);
  return {cityId, 1};
}

std::int32_t repairsLeft(const Player& p) {
  return cityRepairsPerDay - readToday<CityRepairs>(p).used;
}

CityRecoveryRsp repair(Player& p, const CityRecoveryReq& m) {
  const auto& city = ownCity(p, m.id, CORPS_POS_2);
  const auto& option = requiredRow<CsFanRongduCfg>(m.type);
  auto& damage = changeCity(p.world, city.id).damage;
  if (damage <= 0) refuse(Code::CityUndamaged);
  // frCur is the prosperity the player saw. A higher one now means that the city recovered in
  // between, and the player would pay for points already restored.
  if (m.frCur < prosperityOf(p.world, city)) refuse(Code::SomebodyWasFaster);
  if (m.type != unlimitedCityRepair && ++ofToday<CityRepairs>(p).used > cityRepairsPerDay)
    refuse(Code::CityNoRepairsLeft);
  const auto cost = cityRepairCost(option, city.prosperity);
  take(p, cost.id, cost.count);
  damage = std::max<std::int64_t>(0, damage - repairedPoints(option, city.prosperity));
  showCity(p.world, city);
  tell(p.world, {TopicKind::Corps, p.role.junTuanId},
       MapCityInfoNotify{city.kuafu, {tileInfoOf(p.world, city)}});
  p.push(CityBonusRsp{taxesOf(p)});
  return {city.id, prosperityOf(p.world, city), repairsLeft(p)};
}

const Feature cityTaxes([] {
  atLogin([](Player& p, PlayerLoginRes& record) { record.cityRec = repairsLeft(p); });
  answer<CityBonusReq>([](Player& p, auto&) { return CityBonusRsp{taxesOf(p)}; });
  answer<CityOwnBonusRep>([](Player& p, auto&) { return summaryOf(p); });
  answer<CityTaxReq>([](Player& p, auto& m) { return collect(p, m.cityId); });
  answer<CityRecoveryReq>([](Player& p, auto& m) { return repair(p, m); });
  answer<ModuleRewardsReq>([](Player& p, auto&) { tellWaitingTax(p); });
  lastsUntil(Lasting::Corps, [](Player& p, auto) { collect(p, 0); });
  due("cityTaxHour", [](Player& p, auto) { tellWaitingTax(p); });
});

}  // namespace

void tellWaitingTax(Player& p) {
  if (!isOnline(p.world, p.id)) return;
  const auto rows = taxesOf(p);
  const auto waiting = std::ranges::count(rows, CityBonusRow::Ready, &CityBonusRow::state);
  p.push(ModuleRewardsAddNotify{{{MOD_CITYWAR, std::int32_t(waiting)}}});
  // At 14:20 this waits 2400 seconds, until 15:00, when a new tax hour may have opened. The chain
  // ends once the player is offline or the corps has no productive city, and a later call starts
  // it again.
  if (!rows.empty()) p.later(hourBegan(p.world) + secondsOfHour - p.world.now, "cityTaxHour");
}

}  // namespace server
