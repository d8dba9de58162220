#pragma once
#include <cstdint>

#include "kite/rule/deed.h"

namespace kite::GameDef {

enum TaskActivityId : std::int32_t {
  YYHD_ROLE_LEVEL_ID = 12002,
  YYHD_FIGHTING_ID = 12009,
  YYHD_TREASURE_COUNTS = 12022,
  YYHD_JIANSHOU_ZHENDI = 12026,
  YYHD_COLLECT_ROAD = 12042,
  YYHD_DUANWU_LOGIN = 12048,
  YYHD_DRAGON_BOAT = 12050,
  YYHD_ONLINE_GIFT = 12053,
  YYHD_ARMS_RACE = 12054,
  YYHD_SNOW_WOLF = 12059,
  YYHD_CHIP_TASKS = 12086,
  YYHD_DAY_TASKS = 12102,
  YYHD_BOSS_REWARDS = 12107,
  YYHD_CORPS_WAR_REWARDS = 12108,
  YYHD_MERIT_REWARDS = 12109,
  YYHD_ACT_12110_ID = 12110,  // rewards for time online
  YYHD_WEEK_WELFARE = 12113,
  YYHD_ACT_12129_ID = 12129,  // the welcome for returning players
  YYHD_BACK_ACTIVENESS = 12130,
  YYHD_TASK_BOARD = 12146,
  YYHD_WEEK_LOGIN = 12162,
  YYHD_ACT_12173_ID = 12173,  // the seven-day sign-in
  YYHD_WEEK_GIFTS = 12185,
  YYHD_POINT_TRACKS = 12195,
  YYHD_RECOMMEND_PLAY = 12196,
};

}  // namespace kite::GameDef

namespace kite::Deed {

constexpr DeedName GatheringDone = "GatheringDone";    // counts troops that bring something home
constexpr DeedName TreasureHunted = "TreasureHunted";  // 1 ordinary, 2 advanced
constexpr DeedName BossDamaged = "BossDamaged";        // counts the damage to the world boss
constexpr DeedName CorpsWarScored = "CorpsWarScored";  // counts contribution
constexpr DeedName CityMeritEarned = "CityMeritEarned";
constexpr DeedName DestroyedOnMap = "DestroyedOnMap";  // counts enemy units

}  // namespace kite::Deed
