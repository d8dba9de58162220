#pragma once
#include "kite/core/fields.h"
#include "kite/message/records.h"
#include "kite/message/service/rank.h"

// The warlord war: players set up bases on the first cross-server map and rob each other.
namespace kite {

namespace Code {
constexpr std::int32_t WarlordClosed = 22711;       // nobody can join now
constexpr std::int32_t WarlordNotFighting = 22712;  // before and after the battle
constexpr std::int32_t WarlordNoBase = 22713;
constexpr std::int32_t WarlordOut = 22714;
constexpr std::int32_t WarlordTargetOut = 22715;
constexpr std::int32_t WarlordNoUses = 22716;  // of a skill, or of repairs
constexpr std::int32_t WarlordNoRescue = 22717;
constexpr std::int32_t WarlordUnitsDefend = 22718;  // they are set aside for the base's defense
constexpr std::int32_t WarlordNotTopTen = 22719;
}  // namespace Code

// News for everybody in a cross-server event. The values fill the text of the type.
struct KfzShowTipNotify {
  enum Type : std::int32_t {
    NewLeader = 1,  // player and resources
    KnockedOut,     // player and corps
    BaseRobbed,     // attacker and what was taken
    BaseHeld,       // attacker
    InRuins,        // player of the reader's corps
    BaseRescued,    // rescuer and the repaired percentage
    ShieldEnded
  };
  std::int32_t type = 0;
  std::vector<std::string> strList;
};

struct WarlordJoinMapReq {
  std::int32_t pos = 0;  // the base is placed on a free tile near it
};

enum WarlordSkill : std::int32_t { WarlordProtection = 1, WarlordRelocation };
struct WarlordSkillUseReq {
  std::int32_t type = 0;
  std::int32_t pos = 0;  // where the base moves
};

// The player's base in this war.
struct WarlordSelfInfoNotify {
  std::int32_t outState = 0;  // 1: knocked out
  Countdown outTime;          // until it is, unless its prosperity recovers; 0: no countdown
  Countdown buffTime;         // of its protection
  std::int32_t skill1 = 0, skill2 = 0;  // uses so far
  std::vector<KeyInt64> resList;        // resources that it holds
  std::int64_t fanRong = 0, fanRongMax = 0;
  std::int64_t robRc = 0, lostRc = 0;  // resources robbed and lost
  std::int32_t cureNum = 0;            // repairs that the player has bought
  std::int32_t rescues = 0;            // that the base has received
};

// How many bases there are, and how many of them are knocked out.
struct WarlordMemStateReq {};
struct WarlordInfoNotify {
  std::int32_t bases = 0, knockedOut = 0;
};

// Whether the player is among the ten richest (1), whose bases everybody can find.
struct WarlordPunishNotify {
  std::int32_t state = 0;
};
struct WarlordIsTopTenReq {
  std::int64_t roleId = 0;
};
struct WarlordIsTopTenRsp {
  std::int32_t pos = 0;
};

struct WarlordRankReq {
  std::int32_t rankType = 0;  // 1: corps by score, 2: players by resources
  std::int32_t page = 0;      // from 1
};
// `value` is the resources and `value1` the score; `value2` names a player's corps. Names with a
// `level` lead to a base.
struct WarlordRankRsp {
  std::int32_t rankType = 0;
  std::int32_t page = 0;  // 0: the first one
  std::vector<RankData> rankList;
  RankData selfRank;
};

struct WarlordScoreTargetReq {};
struct WarlordScoreTargetRsp {
  std::int64_t score = 0, score1 = 0;    // the score, and the resources robbed
  std::vector<std::int32_t> rewardList;  // claimed targets
};
struct WarlordScoreRewardReq {
  std::int32_t index = 0;
};
struct WarlordScoreRewardRsp {
  std::int32_t index = 0;
};
struct WarlordDrawNumNotify {
  std::int32_t num = 0;  // of rewards that can be claimed
};

}  // namespace kite
