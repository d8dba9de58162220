#pragma once
#include <cstdint>

// Why a gift stays with its sender.
namespace kite::Code {

constexpr std::int32_t GiftNeedsSecondCopy = 24700;
constexpr std::int32_t GiftHeldAlready = 24701;
constexpr std::int32_t GiftsSentToday = 24702;
constexpr std::int32_t GiftsFullToday = 24703;
constexpr std::int32_t GiftSentAlready = 24704;
constexpr std::int32_t NoGiftLeft = 24705;
constexpr std::int32_t GiftTextUnfit = 24706;
constexpr std::int32_t GiftNotOpenToReceiver = 24707;
// At the camp fire.
constexpr std::int32_t CookingPlacesFull = 24710;
constexpr std::int32_t FoodNotReady = 24711;

}  // namespace kite::Code
