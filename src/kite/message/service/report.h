#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "kite/message/campaign/fight.h"
#include "kite/message/role/looks.h"
#include "kite/message/world/troop_kind.h"

// Reports of fights and of scouting.
namespace kite {

namespace Code {
constexpr std::int32_t ReportGone = 22384;
constexpr std::int32_t CollectionFull = 22385;
constexpr std::int32_t ScoutingDearer = 22389;  // than the player has read
}  // namespace Code

namespace GameDef {
// Who looks at a report. The body of a fight report compares both families, so all four differ.
enum ReportView : std::int32_t {
  MAIL_REPORT_TYPE_1 = 1,    // its owner
  MAIL_REPORT_TYPE_3 = 3,    // somebody it was shared with
  ARENA_REPORT_TYPE_1 = 11,  // one of the two sides
  ARENA_REPORT_TYPE_2,       // an onlooker
};
}  // namespace GameDef

enum ReportKind : std::int32_t { ScoutReport = 1, AttackReport, DefenceReport };
enum ReportCategory : std::int32_t { ScoutReports = 1, BattleReports };

struct ReportBrief {
  std::int64_t id = 0;
  std::int32_t type = 0;        // ReportKind
  std::int32_t targetType = 0;  // ReportCategory
  std::int32_t read = 0;
  std::int32_t collected = 0;
  std::int64_t sendTime = 0;
  std::int32_t result = 0;   // 1: its owner won
  std::int64_t otherId = 0;  // the enemy, or what was scouted
  std::string otherName;
  std::int32_t otherLv = 0;
  std::int32_t pos = 0;
};

struct ReportOfficer {
  std::int32_t id = 0;
  std::int32_t qual = 0;
  std::int32_t lv = 0;
  std::int32_t location = 0;
};

struct UnitLoss {
  std::int32_t id = 0;
  std::int64_t num = 0;
};

// Both sides of a fight, in the arena or anywhere else.
struct ArenaReportDetail {
  std::int64_t id = 0;
  std::int32_t type = 0;        // 1: one of the player's own
  std::int32_t reportType = 0;  // 0: written for the attacker
  std::int32_t result = 0;      // 1: the attacker won
  std::int64_t challengeTime = 0;
  std::int64_t battleId = 0;  // for the replay; 0: no shot was fired
  std::int64_t atkerId = 0, defId = 0;
  std::string atkerName, defName;
  std::int32_t atkerLv = 0, defLv = 0;
  std::string atkerJTName, defJTName;
  std::int32_t atkVipLv = 0, defVipLv = 0;
  std::int32_t atkerHeadId = 0, defHeadId = 0;
  std::vector<WeaponUnit> atkList, defList;
  std::vector<UnitLoss> atkerLoseList, defLoseList;
  std::vector<KeyInt64> atkPjScore, defPjScore;  // ratings of weapon parts, by kind of unit
  std::vector<ReportOfficer> atkGeneral, defGeneral;
  std::int32_t atkShipId = 0, defShipId = 0;
  std::string atkShipName, defShipName;
  std::int32_t atkShipLv = 0, defShipLv = 0;
  std::int32_t atkShipGrade = 0, defShipGrade = 0;
  std::int64_t atkShipPoint = 0, defShipPoint = 0;
  KeyInt64 atkAmmo, defAmmo;
  std::vector<WeaponRecord> itemList;  // what the fight brought
  std::int32_t loseReason = 0;         // of ZhanBaoFenXiCfg
  Looks atkLooks, defLooks;            // what players wore at the time
};

struct FightReportDetail {
  std::int64_t id = 0;
  std::int32_t type = 0;  // TroopType of the attack
  std::int64_t atkId = 0;
  std::string atkName, atkJTName;
  std::int64_t defId = 0;
  std::string defName, defJTName;
  std::int64_t battleFieldId = 0;
  std::string battleFieldName;
  std::int32_t pos = 0;
  std::int32_t mapId = 0;
  std::int64_t zhansun = 0;                                      // power that its owner lost
  std::int64_t baoshi = 0, tie = 0, you = 0, tong = 0, gui = 0;  // plundered
  std::int64_t fanRong = 0;                                      // that the defender lost
  std::int64_t exploit = 0;                                      // merit won
  ArenaReportDetail fight;
};

struct ScoutReportDetail {
  std::int64_t id = 0;
  std::int32_t pos = 0;
  std::int32_t mapId = 0;
  std::int64_t sendTime = 0;
  std::int32_t type = 0;  // TroopType
  std::int64_t targetId = 0;
  std::string name;
  std::int32_t lv = 0;
  std::int32_t head = 0;
  std::int64_t targetPower = 0;
  std::vector<WeaponUnit> unitList;
  std::vector<ReportOfficer> generalList;
  std::int32_t garrisons = 0;  // troops that fight before these
  // What can be plundered. For a convoy `tong` is its owner and `tie` its troop id.
  std::int64_t baoshi = 0, tie = 0, you = 0, tong = 0, gui = 0;
  std::int64_t tradeId = 0;
  std::string tradeName;
  std::int64_t seenId = 0;  // who stood there
};

struct ReportBriefReq {};
struct ReportBriefRsp {
  std::vector<ReportBrief> reportList;
};
struct ReportBriefNotify {
  std::vector<ReportBrief> reportBriefList;
  std::vector<std::int64_t> deleteList;
};

struct ReportInfoReq {
  std::int64_t id = 0;
};
struct ReportFightInfoRsp {
  FightReportDetail report;
};
struct ReportScoutInfoRsp {
  ScoutReportDetail report;
};

struct ReportShareInfoReq {
  std::int64_t roleId = 0;
  std::int64_t reportId = 0;
};
struct ReportShareFightInfoRsp {
  FightReportDetail report;
  std::int64_t roleId = 0;
  std::string roleName;
};
struct ReportShareScoutInfoRsp {
  ScoutReportDetail report;
  std::int64_t roleId = 0;
  std::string roleName;
};

struct ReportReadAllReq {
  std::int32_t reportCate = 0;
};
struct ReportReadAllRsp {
  std::int32_t reportCate = 0;
};

struct ReportCollectReq {
  std::int64_t id = 0;
  std::int32_t type = 0;  // 1: into the collection, 0: out of it
};
struct ReportCollectRsp {
  std::int64_t id = 0;
  std::int32_t type = 0;
};

// With id 0: all of the category that are read and not collected.
struct ReportDeleteReq {
  std::int64_t id = 0;
  std::int32_t reportCate = 0;
};
struct ReportDeleteRsp {
  std::int64_t id = 0;
  std::vector<std::int64_t> idDelList;
};

// The replay of a fight, by its `battleId`.
struct FightReportReq {
  std::int64_t id = 0;
};
struct FightReportRsp {
  FightResV2 data;
  std::int32_t ownSide = NoSide;
};

struct ScoutReq {
  std::int32_t pos = 0;
  std::int64_t time = 0;
  std::int32_t mapId = 0;
  std::string key;  // scoutKey(time)
  std::int32_t extId = 0;
  std::int64_t seenId = anybody;  // who stood there when the player looked
  std::int64_t price = 0;         // in gems, as the player has read it; 0: any
};

struct ReportScoutTradeReq {
  std::int64_t roleId = 0;
  std::int64_t troopId = 0;
  std::int64_t price = 0;  // as above
};

}  // namespace kite
