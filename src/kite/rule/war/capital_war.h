#pragma once
#include "kite/config/war/capital_war.h"
#include "kite/message/war/capital_war.h"

namespace kite {

namespace GameDef {
constexpr std::int32_t CITY_CAPITAL_ID = 300101;
}  // namespace GameDef

inline constexpr std::int32_t capitalWarEvent = 153;  // in CalendarCfg
inline constexpr std::int32_t besiegersId = 100;  // the capital's holder on its tile once it fell

enum SiegeSide : std::int32_t { DefenceSide, AttackSide };

// What the gift holds besides the contribution. None for attackers below the ranks of the table.
std::vector<ItemCount> siegeGift(const CityCapitalSettlementRsp& settlement);

}  // namespace kite
