#pragma once
#include "engine/node.h"
#include "kite/kit/parts/page_parts.h"
#include "kite/manager/world/trade_manager.h"
#include "kite/rule/world/trade.h"

// What the windows of harbors and markets share.
namespace kite {

inline TradeManager& trade() { return the<TradeManager>(); }

engine::NodeRef tradeHeader(const char* caption, std::string value, engine::NodeRef right = {});
engine::NodeRef goodsRow(TradePlace place, const TradeGoods& goods, Nodes buttons);
// Asks for a tax in percent, and sends it in hundredths of a percent.
engine::NodeRef taxButton(const engine::Owner& owner, TradePlace place, std::int32_t tax,
                          std::function<void(std::int32_t)> send);
// The page about the player's own trading post.
engine::NodeRef ownTradingPost(const engine::Owner& owner);
engine::NodeRef convoyRow(const ConvoyInfo& convoy, engine::NodeRef right,
                          std::function<void()> atZero = {});
// Opens the editor for an attack on a convoy, at sea or at anchor, or says why there can be none.
void raidConvoy(const XingJunInfo& convoy);

}  // namespace kite
