#pragma once
#include <cstdint>

// Activities that code outside their own files knows by name.
namespace kite::GameDef {

enum ActivityId : std::int32_t {
  ACTIVITY_SIGNIN_ID = 1000,
  ACTIVITY_ONLINE_ID = 1001,
  ACTIVITY_SENTGOODS_ID = 1002,
  ACTIVITY_CITYWAR_ID = 1003,
  ACTIVITY_TRES_ID = 1004,  // the weapon treasure hunt
  ACTIVITY_JOINTEAM_ID = 1020,
  YYHD_FIRST_CHARGE_ID = 12001,
  YYHD_GROWUP_ID = 12007,  // the growth fund
  YYHD_DAILY_DRAW_ID = 12013,
  YYHD_ZSYT_PANEL = 12034,  // the card flip
  YYHD_WAR_SUPPLY = 12036,
  YYHD_TIME_SHIP = 12039,
  YYHD_REAL_IDCAR = 12051,
};

constexpr std::int32_t ITEM_LUCKY_COIN = 72200001;  // pays for the weapon treasure hunt

}  // namespace kite::GameDef
