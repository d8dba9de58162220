#pragma once

#include "kite/message/world/port_trade.h"

namespace kite {

struct PortTradeMod {
  std::int64_t roleId = 0;
  TradeInfoRsp infoData;
};

namespace EventName {

// Question: how many trades of the player are under way.
struct TRADES_UNDER_WAY {
  int count = 0;
};

}  // namespace EventName
}  // namespace kite
