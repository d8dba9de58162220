#pragma once
#include "kite/message/records.h"
#include "kite/message/role/looks.h"
#include "kite/message/service/report.h"

// The tournament of small squads from all servers.
namespace kite {

namespace Code {
constexpr std::int32_t SquadStageOver = 22800;
constexpr std::int32_t AlreadyInSquad = 22801;
constexpr std::int32_t SquadGone = 22802;
constexpr std::int32_t SquadFull = 22803;
constexpr std::int32_t SquadLimitsUnmet = 22804;
constexpr std::int32_t NotInSquad = 22805;
constexpr std::int32_t NotSquadLeader = 22806;
constexpr std::int32_t MayNotLeadSquad = 22807;
constexpr std::int32_t ApplicationGone = 22808;
constexpr std::int32_t LineUpLocked = 22809;
constexpr std::int32_t BettingClosed = 22810;
constexpr std::int32_t NoBetsLeft = 22811;
constexpr std::int32_t NoSquadReward = 22812;
constexpr std::int32_t SquadRewardClaimed = 22813;
constexpr std::int32_t SquadNameTaken = 22814;
constexpr std::int32_t BattleForgotten = 22815;
}  // namespace Code

namespace GameDef {
constexpr std::int32_t ACT_ARMYWAR_ID = 2006;
}  // namespace GameDef

// A row of most lists. The comment beside a list says what the numbers mean there.
struct ArmyWarRankRow {
  std::int64_t id = 0;
  std::int32_t rank = 0;
  std::string name;
  std::int64_t value = 0, value1 = 0;
  std::string value2;
  std::int64_t value3 = 0;
  std::string value4;
  std::int64_t level = 0;
};

struct ArmyWarServerListReq {};
struct ArmyWarServerListRsp {
  std::vector<std::string> list;
};

// Squads.

struct ArmyWarZuDuiInfoReq {};
struct ArmyWarZuDuiInfoRsp {
  std::int64_t id = 0;      // of the player's squad; 0: none
  std::int32_t isIn = 0;    // 1: the player is in one
  std::int32_t leader = 0;  // 1: the player leads it, or may lead one
  std::string teamName, leaderName;
  std::int64_t power = 0;
  std::int32_t index = 0;  // the segment that it plays in; 0: none yet
  // id: the member; rank: the portrait; value3: the glasses; level, value, value1: the power of
  // the member's three troops.
  std::vector<ArmyWarRankRow> memberList;
  // The squads of the player's server. value: members; value1: 1 once the player has applied;
  // value2: the leader; value3: 1 if the player can join without approval.
  std::vector<ArmyWarRankRow> list;
};
struct ArmyWarJoinReq {
  std::int64_t id = 0;  // 0: every squad of the list
};
struct ArmyWarJoinRsp {
  std::int64_t id = 0;
};
// The player leads a squad of their own.
struct ArmyWarBackTeamReq {};
struct ArmyWarBackTeamRsp {};
struct ArmyWarTeamInfoReq {
  std::int64_t id = 0;
};
struct ArmyWarTeamInfoRsp {
  std::string name;
  std::int64_t power = 0;
  std::string leaderName;
  std::vector<NameInt64> list;  // the members, with their role ids
};
struct ArmyWarKickOutReq {
  std::int64_t id = 0;  // a member
};
struct ArmyWarKickOutRsp {
  std::int64_t id = 0;
};
struct ArmyWarExitReq {};
struct ArmyWarExitRsp {};
struct ArmyWarTeamRenameReq {
  std::int64_t id = 0;
  std::string teamName;
};
struct ArmyWarTeamRenameRsp {
  std::int64_t id = 0;
  std::string teamName;
};

struct ArmyWarApplicant {
  std::int64_t roleId = 0;
  std::string name;
  std::int32_t lv = 0;
  std::int64_t power = 0;
  Looks looks;
};
struct ArmyWarApplyListReq {};
struct ArmyWarApplyListRsp {
  std::vector<ArmyWarApplicant> list;
};
enum ArmyWarVerdict : std::int32_t { RefuseSquadApplicant, AcceptSquadApplicant, RefuseAllOfSquad };
struct ArmyWarProcessApplyReq {
  std::int64_t roleId = 0;  // 0: everybody
  std::int32_t isPass = RefuseSquadApplicant;
};
struct ArmyWarProcessApplyRsp {
  std::int64_t roleId = 0;
  std::int32_t isPass = RefuseSquadApplicant;
};
// How players join. A request sends the number of the choice, an answer whether it is the second.
enum ArmyWarJoinChoice : std::int32_t { SquadByApproval = 1, SquadByLimits };
struct ArmyWarApplyLimitReq {};
struct ArmyWarApplyLimitRsp {
  std::int32_t joinType = 0;  // 0: the leader decides; 1: whoever meets the limits joins at once
  std::int32_t lvLimit = 0;
  std::int64_t powerLimit = 0;
};
struct ArmyWarSettingLimitReq {
  std::int64_t id = 0;
  std::int32_t joinType = SquadByApproval;
  std::int32_t lvLimit = 0;
  std::int64_t powerLimit = 0;
};
struct ArmyWarSettingLimitRsp {
  std::int64_t id = 0;
  std::int32_t joinType = 0;
  std::int32_t lvLimit = 0;
  std::int64_t powerLimit = 0;
};
struct ArmyWarInviteTeamReq {
  std::int32_t type = 0;
  std::int64_t roleId = 0;
  std::string comment;
};
struct ArmyWarInviteTeamRsp {};

// The order in which the troops of the squad fight.

struct ArmyWarLineUpSlot {
  std::int64_t time = 0;    // its key
  std::int64_t roleId = 0;  // 0: empty
  std::string name;
  std::int64_t num = 0;  // power
};
struct ArmyWarDuiLieReq {
  std::int64_t id = 0;
};
struct ArmyWarDuiLieRsp {
  std::vector<ArmyWarLineUpSlot> list;
};
struct ArmyWarSaveFormationReq {
  std::vector<std::int64_t> list;  // keys
};
struct ArmyWarSaveFormationRsp {};
struct ArmyWarFormationInfoReq {
  std::int64_t batId = 0;  // the key of a slot
  std::int64_t id = 0;     // the squad
};
struct ArmyWarUnitPlace {
  std::int32_t location = 0;
  std::int32_t id = 0;
  std::int64_t amount = 0;
};
struct ArmyWarFormationInfoRsp {
  std::int32_t shipId = 0;
  std::vector<ReportOfficer> generList;
  std::vector<ArmyWarUnitPlace> armyList;
};

// Segments, battles and rankings.

enum ArmyWarRanking : std::int32_t { RankingOfSegment, RankingOfScore, RankingOfFinals };
struct ArmyWarRankInfoReq {
  std::int32_t type = RankingOfSegment;
  std::int32_t index = 1;
};
struct ArmyWarRankInfoRsp {
  std::int32_t type = RankingOfSegment;
  std::int32_t index = 1;
  // Squads. value: power; value1: score; value2: the leader; value4: the server.
  std::vector<ArmyWarRankRow> rankList;
  ArmyWarRankRow myRank;
};
struct ArmyWarSegmentInfoReq {
  std::int32_t index = 1;
};
struct ArmyWarSegmentInfoRsp {
  std::vector<ArmyWarRankRow> rankList;
  std::int32_t duiWu = 0;  // squads in the segment
  std::string name;        // of the strongest squad
  std::int64_t duiWuPower = 0;
  std::int32_t srvNum = 0;   // the place of the player's squad; 0: none
  std::int64_t teamNum = 0;  // and its score
};

// A battle between two squads, or a duel between two members in one.
struct ArmyWarReportRow {
  std::int64_t time = 0;
  std::int64_t atkId = 0, defId = 0;  // squads or roles; 0: nobody
  std::string atkName, defName;
  std::string atkJTName, defJTName;       // of squads: their servers
  std::int32_t result = 0;                // 0: still to be decided; 1: the attacker has won
  std::int32_t winNum1 = 0, winNum2 = 0;  // in a duel: which of the member's troops
  std::int64_t battleId = 0;
  std::int64_t battleId2 = 0;  // the report of a duel
  std::int32_t groupId = 0;    // the segment; 0 in the selection battles
  std::int32_t type = 0;       // ArmyWarBattleType
};
enum ArmyWarBattleType : std::int32_t { SelectionBattle, ScoreBattle, FinalsBattle };

// While the battles of a segment are on view, their results are pushed.
struct ArmyWarModOpenReq {
  std::int32_t type = 0;  // 1: no longer
  std::int32_t index = 0;
};
struct ArmyWarBattleListReq {
  std::int32_t index = 1;
};
struct ArmyWarBattleListRsp {
  std::vector<ArmyWarReportRow> infoList;
};
struct ArmyWarReportReq {
  std::int32_t index = 0;
  std::int64_t batId = 0;  // 0: the last selection battle of the player's squad
  std::int32_t type = SelectionBattle;
};
struct ArmyWarReportRsp {
  std::vector<std::string> atkName, defName;  // members
  std::int32_t state = 0;                     // 0: to be decided, 1, 2: who has won, 3: nobody
  std::vector<ArmyWarReportRow> infoList;
};
struct ArmyWarReportNotify {
  std::int32_t type = 0;  // 0: the battles of the segment; 1: the duels of the battle on view
  std::vector<ArmyWarReportRow> infoList;
};

// Finals and bets.

struct ArmyWarMatchPair {
  std::int64_t btlId = 0;
  std::int64_t corps1Id = 0;
  std::string corps1Name, corps1SrvName;
  std::int32_t corps1Rank = 0;
  std::int64_t corps2Id = 0;
  std::string corps2Name, corps2SrvName;
  std::int32_t corps2Rank = 0;
  std::int32_t state = 0;  // 1, 2: who has won
  std::int32_t istoday = 0;
};
struct ArmyWarMatchDay {
  std::int32_t roudId = 0;  // 1 to 4
  std::vector<ArmyWarMatchPair> matchingPairs;
};
struct ArmyWarMatchListReq {
  std::int32_t index = 1;
};
struct ArmyWarMatchListRsp {
  std::vector<ArmyWarMatchDay> list;
};
struct ArmyWarFinalsBatInfoReq {
  std::int32_t index = 1;
  std::int64_t batId = 0;
};
struct ArmyWarFinalsBatInfoRsp {
  std::int64_t batId = 0;
  std::int32_t index = 0;
  std::int32_t state = 0;   // as in ArmyWarReportRsp
  std::int32_t flower = 0;  // 1: bets are taken
  std::string atkName, atkSrvName, defName, defSrvName;
  std::vector<std::string> atkMember, defMember;
};

struct ArmyWarFlowerRow {
  std::int32_t groupId = 0;  // the number of the match
  std::string name1, jtName1, name2, jtName2;
  std::int32_t status = 0;  // 0: closed; 1: open; 2: all bets are placed
  std::int64_t result = 0;  // the battle's id
};
struct ArmyWarFlowerListReq {
  std::int32_t index = 1;
};
struct ArmyWarFlowerListRsp {
  std::int32_t index = 1;
  std::vector<ArmyWarFlowerRow> infoList;
};
struct ArmyWarFlowerInfoReq {
  std::int32_t index = 1;
  std::int64_t batId = 0;
};
struct ArmyWarFlowerInfoRsp {
  std::int32_t index = 0;
  std::int64_t batId = 0;
  std::int32_t day = 0;
  std::int64_t time = 0;
  std::int64_t atkId = 0;
  std::string atkName, atkSrvName;
  std::int64_t atkPower = 0, atkBetNum = 0;
  std::int64_t defId = 0;
  std::string defName, defSrvName;
  std::int64_t defPower = 0, defBetNum = 0;
  std::int32_t freeNum = 0, goldNum = 0;  // the player's bets on this battle
};
enum ArmyWarBetCost : std::int32_t { FreeBet, GoldBet };
struct ArmyWarBetReq {
  std::int32_t index = 1;
  std::int64_t batId = 0;
  std::int64_t teamId = 0;
  std::int32_t costType = FreeBet;
};
struct ArmyWarBetRsp {
  std::int32_t index = 0;
  std::int64_t teamId = 0;
  std::int32_t costType = FreeBet;
  std::int32_t betNum = 0;
  std::int64_t totalNum = 0;
};
struct ArmyWarBetInfoReq {};
struct ArmyWarBetInfoRsp {
  std::int32_t state = 0;  // 1: something can be claimed; 2: everything is claimed
  // id: the segment; level: the number of the match; name, value2: the squad and its server;
  // value: flowers; value1: what they won; rank: 0 lost, 1 won, 2 to be decided; value3: 2 once
  // claimed.
  std::vector<ArmyWarRankRow> betList;
};
struct ArmyWarBetRewardReq {};
struct ArmyWarBetRewardRsp {
  std::int32_t state = 0;
};
struct ArmyWarBetStatusNotify {
  std::int32_t status = 0;  // 1: a won bet waits
};

// The settlement.

struct ArmyWarJieSuanInfoReq {};
struct ArmyWarJieSuanInfoRsp {
  std::int32_t state = 0;  // 0: nothing, 1: can be claimed, 2: claimed
  std::string winName, winSrv;
  std::int32_t index = 0;  // the segment of the player's squad; 0: none
  std::int32_t rank = 0;
  std::int32_t top = 0;    // 1: the squad was in the finals
  std::int32_t canyu = 0;  // 1: the player has taken part
};
struct ArmyWarJieSuanCollectReq {};
struct ArmyWarJieSuanCollectRsp {
  std::int32_t state = 0;
};

}  // namespace kite
