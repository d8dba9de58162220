#pragma once
#include "kite/rule/activity/descriptor.h"

// Flash sales sell other goods in each of several time slots of a day. The record's `param` names
// the slot, and two parameters of the detail hold its start and its end.
namespace kite::activity {

constexpr std::int32_t armsSale = 12074, specialSale = 12111, voucherSale = 12187;
constexpr int slotIsClosedIn = 5;

constexpr int slotStartIn(std::int32_t actId) { return actId == armsSale ? 2 : 1; }
constexpr int vouchersIn = 3;  // of the two sales with vouchers

}  // namespace kite::activity
