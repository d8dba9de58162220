/*
 * Names the ids under which the recharge and gift activities are described, and groups those that
 * share one description.
 */
#pragma once
#include <cstdint>

// The recharge and gift activities that have rules or pages of their own.
namespace kite::GameDef {

// Unscoped with a fixed 32-bit type, so a name can be given as an `.id` without a cast.
enum RechargeActivityId : std::int32_t {
  YYHD_SHARE_GIFT_ID = 12010,
  YYHD_COUPON_PACK_ID = 12011,
  YYHD_VIP_CHEST_ID = 12015,
  YYHD_VIP_ZDY_ID = 12016,
  YYHD_CHONGZHI_GIFT_ID = 12021,
  YYHD_KAIFU_CHARGE_ID = 12023,
  YYHD_HONGBAO_CHARGE = 12024,
  YYHD_CONTINUOUS_CHARGE = 12025,
  YYHD_RECHARGE_REBATE = 12030,
  YYHD_MONTHLY_GENERAL = 12038,
  YYHD_PREPARE_FOR_WAR = 12057,
  YYHD_LEIJI_RECHARGE = 12060,
  YYHD_RECHARGE_SPREE = 12061,
  YYHD_LARGESSE = 12069,
  YYHD_ACT_12088_ID = 12088,
  YYHD_OPENING_PACKS = 12092,
  YYHD_SPENDING_GIFTS = 12099,
  YYHD_WEEK_CARDS = 12101,
  YYHD_FIVE_DAYS = 12112,
  YYHD_LUCK_GIFTS = 12116,
  YYHD_RETURN_PACKS = 12131,
  YYHD_RECHARGE_DAYS = 12134,
  YYHD_THREE_DAYS = 12152,
  YYHD_DAILY_RECHARGE = 12158,
  YYHD_ACT_12167_ID = 12167,  // crystals
  YYHD_ACT_12168_ID = 12168,  // promotion of officers
  YYHD_SMALL_GIFTS = 12174,
  YYHD_ACT_12178_ID = 12178,  // research
  YYHD_WINTER_RECHARGE = 12183,
  YYHD_LEVEL_PACKS = 12191,
  YYHD_ACT_12198_ID = 12198,  // experience for those below the world level
  YYHD_FREE_RECHARGE = 12202,
  YYHD_OFFICER_PACKS = 12208,
  YYHD_CONVERSION_PACKS = 12211,
};

// The limited gifts are walked in a loop, so an id added here gets its row by itself. The
// envelopes and the grids are picked by position, 0 and 1, so a further id there needs a row of
// its own.
inline constexpr std::int32_t limitedGiftActivities[] = {12078, 12079, 12080, 12081, 12082};
inline constexpr std::int32_t envelopeActivities[] = {12136, 12197};
inline constexpr std::int32_t rechargeGridActivities[] = {12172, 12189};

}  // namespace kite::GameDef
