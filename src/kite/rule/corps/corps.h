#pragma once
#include <map>
#include <optional>

#include "kite/config/corps/corps.h"
#include "kite/message/corps/growth.h"
#include "kite/message/corps/joining.h"

// The rules of a corps that client and server share.
namespace kite {

class PropertySum;

namespace GameDef {
constexpr std::int32_t DEF_TEAM_TEAMLOGO_ID = 1, DEF_TEAM_BORDERICON_ID = 101;
}  // namespace GameDef

constexpr std::size_t corpsPageSize = 20;
constexpr std::size_t longestCorpsName = 16, longestCorpsNotice = 120, longestCorpsContact = 40;
constexpr int mostDeputies = 2;
constexpr int alarmPauseSeconds = 300;
// Corps recruit players from this level on who have this building.
constexpr std::int64_t recruitLevel = 8;
constexpr std::int32_t corpsBuilding = 109;
constexpr std::int64_t impeachAfterSeconds = 7 * 86400;
constexpr std::int64_t dailyWelfarePrice = 5;  // contribution

constexpr bool isCorpsOfficial(std::int64_t post) {
  return post == GameDef::CORPS_POS_1 || post == GameDef::CORPS_POS_2;
}
// Officials may remove those below them.
constexpr bool outranks(std::int64_t post, std::int64_t other) {
  return isCorpsOfficial(post) && post < other;
}

std::vector<ItemCount> foundingPrice(std::int32_t costType);  // none of an unknown type
std::int32_t memberLimit(std::int32_t corpsLevel);
// The construction points for the step from this level; none at the top.
std::optional<std::int64_t> corpsUpgradeCost(std::int32_t building, std::int32_t level);

// The next donation of a type after so many today; none when the day has no more.
enum class DonateFor : bool { Level, Tech };
const JuanXianCfg* nextDonation(DonateFor purpose, std::int32_t type, std::int32_t done);
std::vector<std::int32_t> donationTypes(DonateFor purpose);

enum CorpsTech : std::int32_t {
  TechHit = 1,
  TechDodge,
  TechCritical,
  TechResistance,
  TechLoad = 10,
  TechExperience = 12,
};
using CorpsTechs = std::map<std::int32_t, IdLvValue>;
const KeJiCfg* techLevelCfg(std::int32_t tech, std::int32_t level);
std::int64_t techBonus(const CorpsTechs& techs, std::int32_t tech);  // in 1/10000
void addCorpsTechs(PropertySum& sum, const CorpsTechs& techs);

// How many activity levels these points reach, and the wage of the levels above `paidLevel`.
std::int32_t activityLevel(std::int64_t liveness);
std::int64_t wageDue(std::int64_t liveness, std::int32_t paidLevel);
const TeamHonorJiangliCfg* honorReward(std::int32_t rank);

}  // namespace kite
