/*
 * Runs a tower whose floors are fought strictly in order, along with its sweep and its shop. The
 * Expedition record holds two positions: currIndex, the floor to fight next, and maxIndex, the
 * highest floor ever won. A victory moves both, a sweep brings currIndex past maxIndex, and the
 * daily reset takes back currIndex alone. Shop goods unlock by maxIndex and are limited by the
 * day's purchases.
 */
#include "kite/rule/campaign/tower.h"

#include "kite/config/troop/march.h"
#include "kite/message/bag/bag.h"
#include "kite/message/campaign/chapter.h"
#include "kite/rule/role/role.h"
#include "server/answer.h"
#include "server/bag/bag.h"
#include "server/campaign/fight.h"
#include "server/deeds.h"
#include "server/rows.h"

// The expedition tower. Every day starts at the first floor; those cleared before can be swept.
namespace server {

struct Expedition {
  ExpeditionInfoRsp floors;
  std::map<std::int32_t, std::int32_t> bought;  // today, by goods
};

namespace {

// The share of fallen units that end up injured, in 10000. A loss rate of 3000 gives 7000; without
// the row, it is the full 10000.
std::int64_t towerRepairRate() {
  const auto* losses = config<SunBingLvCfg>().find(1);
  return 10000 - (losses ? losses->sunbinglv : 0);
}

void fightFloor(Player& p, const FightReq& request) {
  // The server does not know the client's edition, so it admits the lowest level of any.
  if (levelOf(p.role) < earlyTowerLevel) refuse(Code::LevelTooLow);
  auto& floors = p.get<Expedition>().floors;
  const auto* floor = config<YuanzhengCfg>().find(request.id);
  if (floor && floor->id < floors.currIndex) refuse(Code::BattleWon);
  if (!floor || floor->id != floors.currIndex) refuse(Code::BattleClosed);

  auto result = fight(p, request, monsterEnemy(floor->monster_id), towerRepairRate());
  if (result.result == 1) {
    // `won` refers to the list inside the result, so the first-clear items added below are also
    // shown to the client.
    auto& won = result.fightReward.itemList = floor->reward;
    // Has to be compared before maxIndex is raised below, or the first-clear reward would never be
    // given.
    if (floor->id > floors.maxIndex)
      won.insert(won.end(), floor->first.begin(), floor->first.end());
    giveAll(p, won);
    // maxIndex gets the floor just won, because the postfix ++ yields the old value: from
    // currIndex 5 and maxIndex 4 to 6 and 5.
    floors.maxIndex = std::max(floors.maxIndex, floors.currIndex++);
  }
  p.push(result);
  p.push(floors);
}

ExpeditionSweepRsp sweep(Player& p, const ExpeditionSweepReq&) {
  auto& floors = p.get<Expedition>().floors;
  if (floorsToSweep(floors) == 0) refuse(Code::NothingToSweep);
  // Gives the ordinary rewards only and ends with currIndex one above maxIndex, so the next floor
  // must be fought. Floors without a row are skipped.
  for (; floors.currIndex <= floors.maxIndex; ++floors.currIndex)
    if (const auto* floor = config<YuanzhengCfg>().find(floors.currIndex))
      giveAll(p, floor->reward);
  return {floors.maxIndex};
}

ExpeditionStoreBuyRsp buy(Player& p, const ExpeditionStoreBuyReq& request) {
  const auto& goods = requiredRow<YZShopCfg>(request.key);
  auto& own = p.get<Expedition>();
  if (own.floors.maxIndex < goods.tongguan_limit) refuse(Code::TowerGoodsLocked);
  // The [] starts goods not bought today at 0. With a limit of 3, a count of 2 still passes and
  // the answer reports 3.
  if (own.bought[goods.id] >= goods.limit) refuse(Code::TowerGoodsSoldOut);
  take(p, GameDef::ITEM_ID_30000001, goods.price);
  give(p, goods.item.id, goods.item.count);
  return {{goods.id, ++own.bought[goods.id]}};
}

const Feature tower([] {
  fightKind(TowerFight, fightFloor);
  answer<ExpeditionInfoReq>([](Player& p, auto&) { return p.read<Expedition>().floors; });
  answer<ExpeditionSweepReq>(sweep);
  answer<ExpeditionStoreInfoReq>([](Player& p, auto&) {
    ExpeditionStoreInfoRsp all;
    const auto& bought = p.read<Expedition>().bought;
    for (const auto& goods : config<YZShopCfg>())
      all.buyList.push_back({goods.id, bought.contains(goods.id) ? bought.at(goods.id) : 0});
    return all;
  });
  answer<ExpeditionStoreBuyReq>(buy);
  due("day", [](Player& p, auto) {
    auto& own = p.get<Expedition>();
    // maxIndex stays, which keeps first-clear rewards from coming again, shop goods unlocked and
    // the floors open to a sweep.
    own.floors.currIndex = 1;
    own.bought.clear();
  });
  measures(Deed::TowerFloor, [](const State& role, auto) -> std::int64_t {
    return role.get<Expedition>().floors.maxIndex;
  });
});

}  // namespace
}  // namespace server
