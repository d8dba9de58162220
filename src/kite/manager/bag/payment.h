#pragma once
#include <cstdint>
#include <string>

namespace kite {

enum class Payment : std::uint8_t { None, Store, Practice };

// How things with a price in money can be had: from the phone's store, or for nothing from a server
// that ServerCfg marks as having a practice store.
Payment payment();
// Every price in money is written by this: "6 credits". It never names a currency.
std::string priceText(std::int64_t price);
// Buys what `tag` names, such as "3_12131_1": kind, activity and number of a pack. The practice
// store asks first. Without a store a tip says so and nothing is sent.
// False if the window that offers it should stay open.
bool payMoney(int price, const std::string& tag, int fromType);

}  // namespace kite
