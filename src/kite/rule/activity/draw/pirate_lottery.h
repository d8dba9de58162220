#pragma once
#include "kite/rule/activity/state.h"

namespace kite::activity {

// The first exchange gives a lottery number. Row 1 is the prize; it names the winner.
constexpr std::int32_t pirateLottery = 12070, lotteryPrizeRow = 1, lotteryTicketKey = 11;
constexpr int ownNumberIn = 1, winningNumberIn = 2;

}  // namespace kite::activity
