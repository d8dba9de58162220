#pragma once
#include <optional>

#include "kite/config/officer/draw.h"
#include "kite/core/item_count.h"
#include "kite/message/officer/draw.h"

// Prices of the officer draw and of the adjutant draw.
namespace kite {

constexpr std::int32_t officerDrawAcademyLevel = 18;

constexpr int drawsOf(StaffDraw type) { return type == StaffDraw::FiveGold ? 5 : 1; }

// The currency and the amount, after so many gem draws and paid gold draws today.
ItemCount officerDrawPrice(StaffDraw type, std::int32_t gemDraws, std::int32_t goldDraws);
ItemCount adjutantDrawPrice(StaffDraw type, std::int32_t gemDraws, std::int32_t goldDraws);

// The gold for the next new board; none when the VIP level allows no more today.
std::optional<std::int64_t> boardResetPrice(std::int32_t resets, std::int64_t vip);

}  // namespace kite
