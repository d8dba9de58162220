#pragma once
#include <string>

namespace kite {

enum class Payment : std::uint8_t { None, Store, Developer };

// How things can be bought for real money. Checked builds have the developer command instead of a
// store.
Payment payment();
// Buys what `tag` names, such as "3_12131_1": kind, activity and number of a pack. Without a store
// a tip says so and nothing is sent.
void payMoney(int price, const std::string& tag, int fromType);

}  // namespace kite
