#pragma once
#include "kite/core/item_count.h"
#include "kite/message/troop/formation.h"

// The records that the three wars between corps have in common.
namespace kite {

namespace Code {
constexpr std::int32_t WarSignUpClosed = 22460;
constexpr std::int32_t WarNotSignedUp = 22461;
constexpr std::int32_t WarAlreadySignedUp = 22462;
constexpr std::int32_t WarTroopEmpty = 22463;
constexpr std::int32_t WarTroopsOverlap = 22464;
constexpr std::int32_t WarTechFailed = 22465;
constexpr std::int32_t WarTechClosed = 22466;
constexpr std::int32_t WarTechChanged = 22467;
constexpr std::int32_t WarNoReward = 22468;
}  // namespace Code

namespace GameDef {
constexpr std::int32_t ACTIVITY_TEAMWAR_ID = 1013;  // runs while the local corps war does
}  // namespace GameDef

// The stages of all three wars. The cross-server wars send them as their state.
enum CorpsWarStage : std::int32_t { WarOff, WarSignUp = 2, WarMuster, WarFighting, WarResults };
enum CorpsWarReportType : std::int32_t { ReportsOfCorps = 1, ReportsOfMine, ReportsOfAll };
constexpr std::size_t warReportPageSize = 20, warRankPageSize = 10;

struct SignUpCorpsRow {
  std::int64_t corpsId = 0;
  std::int32_t lv = 0;
  std::string name;
  std::int32_t memberAmount = 0;  // those who have set a troop
  std::int64_t powerTtl = 0;
};

struct MemberSignUpRow {
  std::int32_t lv = 0;
  std::string name;
  std::int64_t power = 0;
  std::int32_t state = 0;  // 1: has set a troop
};

// A fight between two members, or the final place of the corps named as the attacker.
struct CorpsWarBattlePair {
  enum Type : std::int32_t { Fight = 1, Placing };
  std::int32_t idx = 0;  // higher is newer
  std::int32_t type = 0;
  std::int64_t time = 0;
  std::int64_t battleId = 0;
  std::int64_t atkId = 0;
  std::int64_t defId = 0;
  std::string atkName;
  std::string defName;
  std::int64_t atkCorpsId = 0;
  std::int64_t defCorpsId = 0;
  std::string atkJTName;
  std::string defJTName;
  std::int32_t result = 0;  // 1: the attacker won, 2: lost; of a placing, the place
  std::int32_t step = 0;    // -1: the marker of a further page
};

struct CorpsWarRank {
  std::int32_t rank = 0;
  std::int64_t corpsId = 0;
  std::string corpsName;
  std::int64_t leaderId = 0;
  std::string leaderName;
  std::int32_t memberAmount = 0;
  std::int64_t power = 0;
  std::int64_t score = 0;
  std::int32_t state = 0;  // 0: knocked out
};

struct CorpsWarMemberRank {
  std::int32_t rank = 0;
  std::int64_t roleId = 0;
  std::string name;
  std::int64_t score = 0;
  std::int64_t power = 0;
  std::int32_t state = 0;  // 0: the corps is knocked out
};

struct CorpsWarTroop {
  std::vector<WeaponUnit> unitList;
  std::vector<GeneralUnit> generalUnitList;
  std::int32_t shipIndex = 0;
  KeyInt64 ammoInfo;
  std::int64_t ammoNjd = 0;  // the durability of that ammunition
  std::int32_t tactId = 0;   // in the contest only
  std::int32_t growth = PlacedByHand;
};

// What a player has won in the last cross-server war.
struct CorpsWarPrize {
  std::int32_t corpsRank = 0;  // 0: the player has not taken part
  std::int32_t rank = 0;
  std::vector<ItemCount> items;
};

// The troop of a message that carries one in fields of its own.
template <class Message>
CorpsWarTroop warTroopIn(const Message& message) {
  CorpsWarTroop troop{message.unitList, message.generalList, message.shipIndex, message.ammoInfo};
  if constexpr (requires { message.ammoNjd; }) troop.ammoNjd = message.ammoNjd;
  if constexpr (requires { message.tactId; }) troop.tactId = message.tactId;
  if constexpr (requires { message.growth; }) troop.growth = message.growth;
  return troop;
}

template <class Message>
Message withWarTroop(const CorpsWarTroop& troop, Message message = {}) {
  message.unitList = troop.unitList;
  message.generalList = troop.generalUnitList;
  message.shipIndex = troop.shipIndex;
  message.ammoInfo = troop.ammoInfo;
  if constexpr (requires { message.ammoNjd; }) message.ammoNjd = troop.ammoNjd;
  if constexpr (requires { message.tactId; }) message.tactId = troop.tactId;
  if constexpr (requires { message.growth; }) message.growth = troop.growth;
  return message;
}

}  // namespace kite
