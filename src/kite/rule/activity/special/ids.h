#pragma once
#include <cstdint>

// Activities of merged servers, the contest between servers, the anniversary, and those that only
// change the rules of other features.
namespace kite::GameDef {

enum SpecialActivityId : std::int32_t {
  YYHD_PARTS_EVOLVE_ID = 12019,
  YYHD_FREE_FULI = 12035,
  YYHD_OFFICER_SUPPLY = 12040,
  YYHD_PARTS_SUPPLY = 12041,
  YYHD_SIEGE_ACTION = 12043,
  YYHD_MARCH_FORWARD = 12044,
  YYHD_YINLI_SHICHANG = 12052,  // the speed-up sale
  YYHD_COMMANDER_UPGRADE = 12085,
  YYHD_ACT_12094_ID = 12094,  // the guide to trade
  YYHD_ACT_12122_ID = 12122,  // these six belong to a merge
  YYHD_ACT_12123_ID = 12123,
  YYHD_ACT_12124_ID = 12124,
  YYHD_ACT_12125_ID = 12125,
  YYHD_ACT_12126_ID = 12126,
  YYHD_ACT_12127_ID = 12127,
  YYHD_ACT_12128_ID = 12128,  // friends
  YYHD_ACT_12132_ID = 12132,  // the bonuses of returning players
  YYHD_ACT_12135_ID = 12135,  // rewards that were missed
  YYHD_ACT_12142_ID = 12142,  // the notice of the peak war
  YYHD_ACT_12150_ID = 12150,  // the anniversary
  YYHD_ACT_12154_ID = 12154,  // the contest between servers
  YYHD_ACT_12165_ID = 12165,  // the world level
  YYHD_ACT_12181_ID = 12181,  // carriers
  YYHD_ACT_12209_ID = 12209,  // research and production
};

constexpr std::int32_t PARTS_CHAPTER = 1001, OFFICER_CHAPTER = 1002;
constexpr std::int32_t ITEM_MERGE_POINT = 24700168;  // holds supplies, and counts as a point

}  // namespace kite::GameDef
