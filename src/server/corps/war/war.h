#pragma once
#include "kite/rule/corps/war.h"
#include "server/calendar.h"
#include "server/corps/corps.h"
#include "server/duel.h"

// The three wars between corps. They run by the calendar in the stages of CorpsWarStage, and differ
// in who may take part, in their prizes and in the names of their messages (protocols.cpp).
namespace server {

inline Stage stageOfWar(const World& world, CorpsWarKind war) {
  return stageOf(world, warEventOf(war));
}

// Signing up (sign_up.cpp). Corps that a stand-in leads always take part, and stand-ins field their
// strongest units, so nothing is stored for them.
bool isSignedUp(const World& world, CorpsWarKind war, const Corps& corps);
bool isOwnCorpsSignedUp(Player& p, CorpsWarKind war);  // false between two wars
void signUp(Player& p, CorpsWarKind war);
void withdraw(Player& p, CorpsWarKind war);
std::vector<SignUpCorpsRow> signedUpCorps(const World& world, CorpsWarKind war);
std::vector<MemberSignUpRow> memberSignUps(Player& p, CorpsWarKind war);
CorpsWarTroop warTroopOf(const Player& p, CorpsWarKind war, int index = 1);
CorpsWarTroop setWarTroop(Player& p, CorpsWarKind war, int index, CorpsWarTroop troop);
std::vector<std::int32_t> contestLandforms(const World& world);
std::vector<std::int32_t> warTechsOf(const World& world, CorpsWarKind war, std::int64_t corpsId);
// Takes the gold in any case. False: the attempt has failed, and the player has been told.
bool tryWarTech(Player& p, CorpsWarKind war, std::int32_t key);
// All troops of a corps with their bonuses, the weakest first.
std::vector<Troop> fieldedTroops(const World& world, CorpsWarKind war, const Corps& corps);

// The battle (battle.cpp). It is fought at once, and its results are made known one by one.
void fightWar(World& world, CorpsWarKind war);
void revealAllResults(World& world, CorpsWarKind war);
void followWar(Player& p, CorpsWarKind war, bool isFollowing);
// The newest first.
std::vector<CorpsWarBattlePair> warReports(const Player& p, CorpsWarKind war, std::int32_t type);
std::vector<CorpsWarRank> corpsRanking(const World& world, CorpsWarKind war);
struct RankedWarrior {
  CorpsWarMemberRank row;
  std::int64_t corpsId = 0;
};
std::vector<RankedWarrior> memberRanking(const World& world, CorpsWarKind war);

// Prizes (prizes.cpp).
struct HeldWarPrize {
  CorpsWarPrize prize;
  bool isClaimed = false;
};
void payWarPrizes(World& world, CorpsWarKind war);
HeldWarPrize warPrizeOf(const Player& p, CorpsWarKind war);
void claimWarPrize(Player& p, CorpsWarKind war);

// Pushes in the messages of each war (protocols.cpp).
void pushWarResult(World& world, CorpsWarKind war, RoleId to, const CorpsWarBattlePair& result);

}  // namespace server
