#pragma once
#include "kite/message/service/rank.h"
#include "kite/message/troop/formation.h"

// The conquest tournament; and the three troops that a player sets for all tournaments between
// servers, with their shop.
namespace kite {

namespace Code {
constexpr std::int32_t TooFewWarPoints = 22730;
constexpr std::int32_t WarGoodsSoldOut = 22731;
constexpr std::int32_t ConquestSignUpOver = 22732;
constexpr std::int32_t ConquestSignedUp = 22733;
constexpr std::int32_t ConquestBetsClosed = 22734;
constexpr std::int32_t ConquestBetPlaced = 22735;
constexpr std::int32_t NoConquestReward = 22736;
}  // namespace Code

struct ConquestArmyInfoReq {};
struct ConquestArmyInfoRsp {
  std::vector<WeaponUnit> unitList1;
  std::vector<GeneralUnit> generalList1;
  std::int32_t shipIndex1 = 0;
  KeyInt64 ammoInfo1;
  std::int64_t ammoNjd1 = 0;
  std::vector<WeaponUnit> unitList2;
  std::vector<GeneralUnit> generalList2;
  std::int32_t shipIndex2 = 0;
  KeyInt64 ammoInfo2;
  std::int64_t ammoNjd2 = 0;
  std::vector<WeaponUnit> unitList3;
  std::vector<GeneralUnit> generalList3;
  std::int32_t shipIndex3 = 0;
  KeyInt64 ammoInfo3;
  std::int64_t ammoNjd3 = 0;
  std::int32_t growth1 = PlacedByHand;
  std::int32_t growth2 = PlacedByHand;
  std::int32_t growth3 = PlacedByHand;
};
struct ConquestArmyModifyReq {
  std::vector<WeaponUnit> unitList;
  std::vector<GeneralUnit> generalList;
  std::int32_t shipIndex = 0;
  std::int32_t index = 0;  // 1 to 3
  KeyInt64 ammoInfo;
  std::int32_t growth = PlacedByHand;
};
struct ConquestArmyModifyRsp {
  std::int32_t index = 0;
  std::vector<WeaponUnit> unitList;
  std::vector<GeneralUnit> generalList;
  std::int32_t shipIndex = 0;
  KeyInt64 ammoInfo;
  std::int32_t growth = PlacedByHand;
};

struct ConquestStoreInfoReq {};
struct ConquestStoreInfoRsp {
  std::int64_t score = 0;
  std::vector<KeyInt32> buyList;  // goods, and how many were bought
};
struct ConquestStoreBuyReq {
  std::int32_t key = 0;
};
struct ConquestStoreBuyRsp {
  std::int64_t score = 0;
  std::int32_t key = 0;
  std::int32_t times = 0;
};

struct ConquestInfoReq {};
struct ConquestInfoRsp {
  std::int32_t status = 0;    // 1: the player has signed up
  std::int32_t betCount = 0;  // won bets that wait to be claimed
  std::int32_t inTaoTai = 0;  // 1: the player is still in the knockout matches
};
struct ConquestSignReq {};
struct ConquestSignRsp {};

// Which battles a list of reports holds.
enum ConquestReports : std::int32_t {
  OwnScoreBattles = 1,
  ScoreBattles,
  GroupBattles,      // of the first group; the other three follow
  FinalBattles = 7,  // of the group winners
  OwnKnockoutBattles
};
struct ConquestDuel {
  std::int64_t reportId = 0;
  std::int32_t atkTroop = 1, defTroop = 1;
  std::int32_t result = 0;  // 1: the attacker has won
};
struct ConquestReport {
  enum Type : std::int32_t { Fought = 1, Walkover };  // players' own lists leave walkovers out
  std::int64_t time = 0;
  std::int64_t atkId = 0, defId = 0;  // 0: nobody
  std::string atkName, atkSrvName, defName, defSrvName;
  std::int32_t type = Fought;
  std::int32_t result = 0;   // 1: the attacker has won, 2: the defender
  std::int32_t groupId = 0;  // the match; in the score battles their round
  std::vector<ConquestDuel> duels;
};
struct ConquestReportReq {
  std::int32_t type = OwnScoreBattles;
};
struct ConquestReportRsp {
  std::int32_t type = 0;
  std::vector<ConquestReport> infoList;  // the newest first
};
struct ConquestReportNotify {
  std::int32_t type = 0;
  ConquestReport info;
  Local<bool> selfChanged = {};  // the player's own list has changed too
};
// While a list of reports is on view, its new ones are pushed.
struct ConquestPanelStateReq {
  std::int32_t state = 0;  // 1: the list of this type is on view
  std::int32_t type = 0;
};

enum ConquestRanking : std::int32_t { ConquestPlaces = 1, ConquestMerit };
struct ConquestRankReq {
  std::int32_t rankType = ConquestPlaces;
  std::int32_t page = 1;
};
struct ConquestRankRsp {
  std::int32_t rankType = 0;
  std::int32_t page = 0;  // 0: this is the whole list, or its beginning
  // value: battles won, or the merit; value1: duels won; value2: the server.
  std::vector<RankData> rankList;
  RankData selfRank;
};

// A match of the knockout. Its groupId is group * 100 + round * 10 + number.
struct ConquestMatch {
  std::int32_t groupId = 0;
  std::int32_t result = 0;  // 1, 2: who has won; 0: it is still to be fought
  std::int64_t atkId = 0;
  std::string atkName, atkSrvName;
  std::int32_t atkSeed = 0;
  std::int64_t defId = 0;  // 0: nobody
  std::string defName, defSrvName;
  std::int32_t defSeed = 0;
  std::int32_t status = 0;  // for bets: 0 closed, 1 open, 2 a bet is placed
};
struct ConquestBattleTableReq {};
struct ConquestBattleTableRsp {
  std::vector<ConquestMatch> infoList;
};
struct ConquestWinner {
  std::int32_t groupType = 0;  // 5 to 7: the first three places of the tournament
  std::int64_t id = 0;
  std::string name, srvName;
};
struct ConquestWinInfoNotify {
  std::vector<ConquestWinner> infoList;
};
struct ConquestRaceResultNotify {
  std::vector<KeyInt32> infoList;  // groupId and result
};

struct ConquestBetListReq {};
struct ConquestBetListRsp {
  std::vector<ConquestMatch> infoList;
};
struct ConquestBetInfoReq {
  std::int32_t groupId = 0;
};
struct ConquestBetInfoRsp {
  std::int64_t time = 0;  // of the battle
  ConquestMatch match;
  std::int64_t atkPower = 0, atkBetNum = 0;
  std::int64_t defPower = 0, defBetNum = 0;
};
enum ConquestBetCost : std::int32_t { FreeConquestBet, GoldConquestBet };
struct ConquestBetReq {
  std::int32_t groupId = 0;
  std::int32_t betSide = 1;  // 1 or 2
  std::int32_t costType = FreeConquestBet;
};
struct ConquestBetRsp {
  std::int32_t groupId = 0;
};
struct ConquestBetRecordReq {};
struct ConquestBetRecord {
  enum State : std::int32_t { Open, Won, Claimed, Lost };
  std::int32_t groupId = 0;
  std::int32_t state = Open;
  std::string name, srvName;  // on whom the player has bet
  std::int64_t flowers = 0;
  std::int64_t points = 0;  // what they are worth if that player wins
};
struct ConquestBetRecordRsp {
  std::vector<ConquestBetRecord> infoList;
};
struct ConquestBetRewardReq {
  std::int32_t groupId = 0;
};
struct ConquestBetRewardRsp {
  std::int32_t groupId = 0;
};

// What the player has achieved so far. The rewards for it come by mail.
struct ConquestRewardInfoReq {};
struct ConquestRewardInfoRsp {
  std::int32_t rank = 0, meritRank = 0;  // 0: none
  std::int32_t isServer = 0;             // 1: the champion is from the player's server
};

}  // namespace kite
