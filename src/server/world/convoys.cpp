/*
 * Registers how trading convoys and their raiders behave at each step of a march, and lets
 * neighbors send convoys too. A convoy goes out as TROOP_TRADE, turns into TROOP_IN_TRADE when
 * beginLoading() reserves goods at the market, and goes home as TROOP_TRADE_BACK once endLoading()
 * has settled tax and cargo. A raid is checked against the convoy's course at the start and
 * against its state again on arrival. Daily uses are counted at departure and may be given back if
 * the trip comes to nothing.
 */
#include "kite/core/random.h"
#include "kite/rule/build/build.h"
#include "kite/rule/rates.h"
#include "kite/rule/role/role.h"
#include "server/deeds.h"
#include "server/service/reports.h"
#include "server/stand_ins.h"
#include "server/topics.h"
#include "server/troop/formations.h"
#include "server/world/harbors.h"
#include "server/world/map.h"
#include "server/world/map_events.h"
#include "server/world/site.h"

// A convoy sails to a market, loads goods and pays the tax on them. From then on it can be
// plundered. Its march keeps the goods in `tradeId`, the agreed tax in `tradeAmount`, and what it
// has reserved in `progress`.
namespace server {
namespace {

using namespace GameDef;

bool isConvoy(std::int32_t kind) {
  return kind == TROOP_TRADE || kind == TROOP_IN_TRADE || kind == TROOP_TRADE_BACK;
}

// The same goods number can mean another item in a city, and a target id below the first human's
// marks a city.
std::int32_t cargoItemOf(const MarchingTroop& convoy) {
  return itemOfGoods({.isCity = convoy.targetId < firstHumanId}, std::int32_t(convoy.tradeId));
}

// Rounding the tax down leaves any fraction to the convoy. Forecast and final cargo both come from
// here, so they agree.
std::int64_t afterTax(const MarchingTroop& convoy, std::int64_t amount) {
  return amount - part(amount, convoy.tradeAmount, Round::Down);
}

// Loading is linear in time: of 1000 reserved between 100 and 200, 500 are aboard at 150. An empty
// time span counts as fully loaded, which also avoids a division by zero.
std::int64_t loadedBy(const World& world, const MarchingTroop& convoy) {
  const double share =
      convoy.until > convoy.since ? (world.now - convoy.since) / (convoy.until - convoy.since) : 1;
  return std::int64_t(convoy.progress * std::clamp(share, 0.0, 1.0));
}

// The pointer to member picks trades or attacks. The change is made first and tested after, as a
// refusal reverts it; neighbors that stand in for players have no limit.
void countUse(Player& p, std::int32_t TradeDay::* uses, std::int32_t change) {
  if (isStandIn(p)) return;
  ofToday<TradeDay>(p).*uses += change;
  if (tradesLeft(p).tradeTimeLeft < 0 || tradesLeft(p).attackTimeLeft < 0)
    refuse(Code::MapLimitReached);
  p.push(tradesLeft(p));
}

// For a troop that has turned back with nothing done. It counts for the day on which it set out.
void giveUseBack(Player& p, std::int32_t TradeDay::* uses, const MarchingTroop& march) {
  // A march that left yesterday was counted yesterday, so giving it back now would grant today one
  // use too many.
  if (dayOf(march.departed) == dayOf(p.world)) countUse(p, uses, -1);
}

void checkTrade(Player& p, MarchingTroop& march, const AddTaskTroopReq& m) {
  requireHarbor(p);
  const auto target = objectAt(p.world, WorldMap, march.target);
  // The goods number is cast to 32 bits from here on. One that does not fit must be refused, or
  // 4294967297 would pass for goods 1.
  if (!target || march.mapId != WorldMap || target->playerId == p.id ||
      m.tradeId != std::int32_t(m.tradeId))
    refuse(Code::TargetGone);
  const auto goods = goodsAt(p.world, marketOf(p.world, target->playerId), std::int32_t(m.tradeId));
  // The player must have agreed to the tax that holds now; a changed one has to be confirmed by a
  // new request.
  if (goods.tax != m.tradeAmount) refuse(Code::TradeTaxChanged);
  if (goods.amount <= 0) refuse(Code::TradeSoldOut);
  countUse(p, &TradeDay::trades, 1);
  march.targetId = target->playerId;
  march.targetName = target->playerName;
  march.targetLv = target->lv;
  march.defends = false;
}

void beginLoading(Player& p, MarchingTroop& march) {
  const auto market = marketOf(p.world, march.targetId);
  auto& goods = changeGoods(p.world, market, std::int32_t(march.tradeId));
  auto offer = tradeOfferOf(market.place, goods, isRunning(p.world, ACT_TRADE_DAY_ID));
  // Stock and conditions are those on arrival, but the tax stays as agreed at departure.
  offer.tax = march.tradeAmount;
  const auto [loaded, seconds] = tradeForecast(loadOf(p.world, march), offer);
  // The harbor may have moved during the voyage, or others may have emptied the stock.
  if (market.pos != march.target || loaded <= 0) {
    giveUseBack(p, &TradeDay::trades, march);
    return tellCalledOff(p, march);
  }
  // The whole load leaves the stock at once, so two convoys cannot reserve the same goods.
  goods.amount -= loaded;
  march.progress = double(loaded);
  march.rate = offer.perMinute;
  station(p.world, march, TROOP_IN_TRADE, double(std::max<std::int64_t>(seconds, 1)));
}

// A convoy that leaves early puts back what it has not loaded.
void endLoading(World& world, MarchingTroop& convoy) {
  const auto market = marketOf(world, convoy.targetId);
  const auto loaded = loadedBy(world, convoy), kept = afterTax(convoy, loaded);
  // Of 1000 reserved with 500 loaded, 500 return to the stock. If the tax on the rest is 50, the
  // market gets 50 and the convoy carries 450.
  changeGoods(world, market, std::int32_t(convoy.tradeId)).amount +=
      std::int64_t(convoy.progress) - loaded;
  payTax(world, market, convoy.roleId, {cargoItemOf(convoy), loaded - kept});
  if (kept > 0) convoy.carried.push_back({cargoItemOf(convoy), kept});
  // The bonus is for convoys that stay until everything is loaded.
  if (loaded == std::int64_t(convoy.progress))
    convoy.carried.push_back(settingsOf<MaoYiCfg>().bonus);
}

void describeLoading(const World&, const MarchingTroop& convoy, TaskTroopInfo& info) {
  info.valueSpeed = std::int64_t(convoy.rate);
  info.valueMax = afterTax(convoy, std::int64_t(convoy.progress));
}

// A raider's march uses the trade fields differently: `tradeAmount` holds the id of the convoy's
// march and `tradeId` its owner. An outbound convoy is no prey, as it has no cargo yet.
const MarchingTroop* preyOf(const World& world, const MarchingTroop& raider) {
  const auto* convoy = world.all<MarchingTroop>().find(raider.tradeAmount);
  const bool hasCargo =
      convoy && (convoy->kind == TROOP_IN_TRADE || convoy->kind == TROOP_TRADE_BACK);
  return hasCargo && convoy->roleId == raider.tradeId ? convoy : nullptr;
}

// The server works out the meeting itself, whatever the request predicts.
void checkPlunder(Player& p, MarchingTroop& march, const AddTaskTroopReq&) {
  requireHarbor(p);
  const auto* convoy = preyOf(p.world, march);
  if (!convoy || march.mapId != WorldMap) refuse(Code::TargetGone);
  const auto& owner = roleAt(p.world, convoy->roleId);
  if (convoy->roleId == p.id || convoy->targetId == p.id) refuse(Code::Impossible);
  if (areAllies(p.role, owner)) refuse(Code::TargetIsAlly);
  // A convoy that is still loading may be at sea by the time that the raiders arrive.
  const double sails = convoy->isMoving ? convoy->since : convoy->until;
  // The share of the way home that is sailed by a given time: having left at 1000 for a voyage of
  // 600 seconds, the convoy has covered a quarter at 1150.
  const auto tileAt = [convoy, sails](double time) {
    return tileOnTheWay(convoy->target, convoy->home, (time - sails) / convoy->travel);
  };
  // The travel time is measured to where the convoy is now, and the raiders then head for where it
  // will be after that time. Both minimums keep distance and time above zero.
  march.travel = std::max(1, getTimeByDistance(std::max(
                                 1, WorldUtil::getTileDistance(march.home, tileAt(p.world.now)))));
  // In the same example, raiders needing 450 seconds at 1150 just make it at 1600, while 500 would
  // be too late.
  if (p.world.now + march.travel > sails + convoy->travel) refuse(Code::ConvoyTooFar);
  march.target = tileAt(p.world.now + march.travel);
  march.targetId = convoy->roleId;
  march.targetName = owner.jueSeMing;
  march.targetLv = std::int32_t(levelOf(owner));
  march.endsShield = true;
  countUse(p, &TradeDay::attacks, 1);
}

// The owner of the convoy, unless the raider has become an ally.
std::vector<RoleId> ownersInDanger(const World& world, const MarchingTroop& raider) {
  if (areOnOneSide(world, raider.roleId, raider.targetId)) return {};
  return {raider.targetId};
}

void tellConvoys(World& world, RoleId id, std::int64_t gone = 0) {
  if (gone != 0) tell(world, id, InTradeListNotify{InTradeListNotify::Gone, {{.id = gone}}});
  tell(world, id, InTradeListNotify{InTradeListNotify::All, convoysWhere(world, [id](auto& march) {
                                      return march.roleId == id;
                                    })});
}

void plunder(Player& p, MarchingTroop& march) {
  const auto* prey = preyOf(p.world, march);
  // Since departure the convoy may have come home, or its owner may have become an ally.
  if (!prey || areAllies(p.role, roleAt(p.world, prey->roleId))) {
    giveUseBack(p, &TradeDay::attacks, march);
    return tellCalledOff(p, march);
  }
  auto& convoy = p.world.all<MarchingTroop>().change(march.tradeAmount);
  auto fought = clashWithTroop(p, march, convoy);
  // Goods still being loaded are merely reserved. Leaving the market moves them into `carried`, so
  // this must come before the loop that takes from there.
  if (fought.won && !convoy.isMoving) sendHome(p.world, convoy);
  for (auto& cargo : convoy.carried) {
    if (!fought.won || cargo.id != cargoItemOf(convoy)) continue;
    // Loot is limited by the plunder rate and by the raiders' hold: if the rate allows 90 of 450
    // but the hold takes 60, 390 stay. The loading bonus is not touched when it is another item.
    const auto taken = std::min(part(cargo.count, settingsOf<MaoYiCfg>().plunderRate, Round::Down),
                                loadOf(p.world, march));
    cargo.count -= taken;
    addSpoils(march, fought, {{cargo.id, taken}});
    describeLoot({{cargo.id, taken}}, fought.report);
    did(p, Deed::Looted, taken, cargo.id);
  }
  showTroop(p.world, convoy);
  tellConvoys(p.world, convoy.roleId);
  conclude(p, fought);
}

// A neighbor sends a convoy: to the player's harbor, or to another neighbor's.
void tradeNearby(Player& human) {
  if (buildingLevelOf(human.state(), Harbour) == 0) return;
  auto traders = harborsNear(human);
  std::erase_if(traders, [&](auto id) { return !canMarch(human.world, id); });
  if (traders.empty()) return;
  const auto anyOf = [&] { return traders[std::size_t(random(0, std::ssize(traders) - 1))]; };
  Player trader(human.world, anyOf());
  const auto other = anyOf();
  // Drawing the same neighbor twice also means the human's harbor, so with two traders it is
  // chosen three times in four, and with one every time.
  const auto market =
      marketOf(human.world, other == trader.id || random(0, 1) == 0 ? human.id : other);
  const auto goods = goodsAt(human.world, market,
                             std::int32_t(random(1, std::int64_t(config<GoodsKucunCfg>().size()))));
  if (goods.amount <= 0) return;
  auto request = marchRequest(TROOP_TRADE, market.pos, strongestLineUp(trader.state()));
  request.tradeId = goods.key;
  // Passing the current tax satisfies checkTrade(), which this request meets like any player's.
  request.tradeAmount = goods.tax;
  act(trader, request);
}

const Feature convoys([] {
  marchKind(
      TROOP_TRADE,
      {.check = checkTrade, .arrive = beginLoading, .pace = MarchTo::Trade, .canHurry = false});
  marchKind(TROOP_IN_TRADE,
            {.leave = endLoading, .describe = describeLoading, .returnsAs = TROOP_TRADE_BACK});
  // The march still exists while its arrival is handled, so the notice that it is gone waits for a
  // deadline of its own.
  marchKind(TROOP_TRADE_BACK,
            {.arrive = [](Player& p, auto& march) { p.later(0, "convoyUnloaded", march.id); },
             .canHurry = false});
  marchKind(
      TROOP_TRADE_ATTACK,
      {.check = checkPlunder, .arrive = plunder, .threatens = ownersInDanger, .canHurry = false});
  watchesMarches([](World& world, const MarchingTroop& march, std::int32_t formerKind) {
    // A march that stops being a convoy is reported as gone by its id; one that is or becomes a
    // convoy just renews the list.
    if (isConvoy(march.kind) || isConvoy(formerKind))
      tellConvoys(world, march.roleId, isConvoy(march.kind) ? 0 : march.id);
  });
  due("convoyUnloaded", [](Player& p, auto id) { tellConvoys(p.world, p.id, id); });
  habit("trade", 600, tradeNearby);
});

}  // namespace

std::vector<ConvoyInfo> convoysWhere(const World& world,
                                     const std::function<bool(const MarchingTroop&)>& isWanted) {
  std::vector<ConvoyInfo> list;
  for (const auto& march : world.all<MarchingTroop>()) {
    if (!isConvoy(march.kind) || !isWanted(march)) continue;
    const auto& owner = roleAt(world, march.roleId);
    // A loading convoy shows what its full reserve will be worth after tax. Once it moves, the
    // goods are in `carried`, and counting `progress` as well would double them.
    ItemCount cargo{cargoItemOf(march),
                    march.isMoving ? 0 : afterTax(march, std::int64_t(march.progress))};
    for (const auto& item : march.carried) cargo.count += item.id == cargo.id ? item.count : 0;
    // The remaining time is rounded up, so 12.3 seconds go out as 13 and the client does not
    // finish early.
    list.push_back({march.id,
                    march.roleId,
                    owner.junTuanId,
                    owner.jueSeMing,
                    std::int32_t(levelOf(owner)),
                    march.kind,
                    march.target,
                    cargo,
                    {std::int64_t(std::ceil(march.until - world.now))}});
  }
  return list;
}

}  // namespace server
