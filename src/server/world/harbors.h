#pragma once

#include "kite/message/world/trade.h"
#include "kite/rule/world/trade.h"
#include "server/world/marches.h"

// The goods of harbors and trade cities, for the convoys that load them.
namespace server {

// A player's harbor, or a trade city by the id of its row.
struct Market {
  std::int64_t id = 0;
  std::int32_t pos = 0;
  kite::TradePlace place;
};

Market marketOf(const World& world, std::int64_t id);  // refuses where nothing is traded
// The goods as they are today. Both functions refuse what is not offered there.
kite::TradeGoods goodsAt(const World& world, const Market& market, std::int32_t key);
kite::TradeGoods& changeGoods(World& world, const Market& market, std::int32_t key);
void requireHarbor(const Player& p);
// The stand-ins around the player's base who have a harbor.
std::vector<RoleId> harborsNear(const Player& human);
// The tax goes to the owner of the harbor, or to the corps that holds the city.
void payTax(World& world, const Market& market, RoleId trader, kite::ItemCount tax);

struct TradeDay {
  std::int32_t day = 0;
  std::int32_t trades = 0, attacks = 0;
  std::map<std::int32_t, std::int32_t> exchanged;
  std::int32_t goldOffers = 0, goldBought = 0;
  std::map<std::int32_t, std::int64_t> earned;  // from visitors, by item
};

kite::TradeTimeNotify tradesLeft(const Player& p);
std::vector<kite::ConvoyInfo> convoysWhere(
    const World& world, const std::function<bool(const MarchingTroop&)>& isWanted);

}  // namespace server
