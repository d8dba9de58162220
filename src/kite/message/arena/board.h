#pragma once
#include "kite/message/records.h"
#include "kite/message/service/rank.h"

// The board game of a corps. BfRewardRsp stands with the rankings, which also hear it.
namespace kite {

namespace Code {
constexpr std::int32_t BoardNeedsCorps = 22920;
constexpr std::int32_t NoActionPower = 22921;
constexpr std::int32_t AlreadyAtFinish = 22922;
constexpr std::int32_t NoMorePowerSold = 22923;
constexpr std::int32_t NoBoardReward = 22924;
constexpr std::int32_t SkinNotOwned = 22925;
}  // namespace Code

struct BfGridInfo {
  std::int32_t gid = 0;
  std::vector<std::int64_t> pList;  // the members on it, in the order of their arrival
  KeyInt32 trapDt;                  // a row of DaFuWengItemCfg, if the value is not 0 either
  std::string bName;                // name and head of a member who is alone there
  std::int32_t iconId = 0;

  std::int32_t trap() const { return trapDt.value != 0 ? trapDt.key : 0; }
};

// One leg of a move.
struct BfRoundInfo {
  std::int32_t diceNum = 0;  // the grid that it leads to
  std::int64_t bActId = 0;   // the member who is met there in a duel; 0: nobody
  std::string bActName;
  std::int32_t bIconId = 0;
  std::int32_t aResult = 0, bResult = 0;  // the duel dice of the mover and of the other
  std::vector<BfGridInfo> gridList;       // the grid that is left, then the others that change
};

struct BfnStepReq {};
enum BoardRefresh : std::int32_t { BoardAsListed, BoardHasNewRace, BoardHasNewMembers };
struct BfnStepRsp {
  std::vector<BfGridInfo> gList;
  std::int32_t powerBuyTimes = 0;
  std::int32_t refreshType = BoardAsListed;
};

enum BoardDiceType : std::int32_t { RollDie, BuyActionPower };
struct BfDiceReq {
  std::int32_t type = RollDie;
};
struct BfDiceRsp {
  std::int32_t dResult = 0;  // 0: nothing was rolled
  std::int32_t power = 0;
  WeaponRecord rewardTips;  // what a reward grid gave; id 0: nothing
  std::int32_t powerBuyTimes = 0;
};
// The action power after an item has changed it, or a point has come back.
struct BfBUffPowerRsp {
  std::int32_t power = 0;
};
// A move of any member, sent to those who are watching the board.
struct BfDiceNotify {
  std::int64_t roleId = 0;
  std::string roleName;
  std::int32_t iconId = 0;
  std::vector<BfRoundInfo> roundList;
};
struct BFUpdateGridNotify {
  BfGridInfo grid;
};
// From the client.
struct BfSceneNotify {
  std::int32_t hScene = 0;  // 1: the player is watching the board
};

enum BoardRewardType : std::int32_t { FinishReward, DailyTargetReward };
struct BfRewardReq {
  std::int32_t type = FinishReward;
  std::int32_t targetId = 0;
};

constexpr std::int32_t duelRecordType = 100;
struct BfRecordInfo {
  std::int64_t recordTime = 0;
  std::int32_t strmType = 0;  // duelRecordType, or the type of a board item
  std::string actName, bActName;
  std::int64_t eventfNum = 0, eventsNum = 0;
};
struct BfRecordReq {};
struct BfRecordRsp {
  std::vector<BfRecordInfo> rList;
};

struct BfOpenReq {};
struct BfOpenRsp {
  std::int32_t isCanOpen = 0;
};

enum BoardDotPlace : std::int32_t { DotsOutside = 1, DotsOnRankButton, DotsOnRankTabs };
struct BigRicherRedDot {
  std::int32_t iconIndex = 0;
  std::int32_t num = 0;
};
struct BigRicherRedDotReq {
  std::int32_t type = DotsOutside;
};
struct BigRicherRedDotRsp {
  std::int32_t type = DotsOutside;
  std::vector<BigRicherRedDot> dotList;
};

struct BigRicherDailyInfo {
  std::int32_t id = 0;
  std::int64_t value = 0;
  std::int32_t status = 0;  // Claim
};
struct BigRicherDailyReq {};
struct BigRicherDailyRsp {
  std::vector<BigRicherDailyInfo> dailyTargetList;
};

struct CorpsBigRicherStepRankReq {};
struct CorpsBigRicherStepRankRsp {
  std::vector<RankData> rankList;  // value: steps; value1: 1 on the player's own row
};

struct BigRicherWornSkin {
  std::int64_t roleId = 0;
  std::int32_t id = 0;
};
struct CorpsBigRicherSkinListReq {};
struct CorpsBigRicherSkinListRsp {
  std::vector<BigRicherWornSkin> skinList;
};

struct CorpsBigRicherSkinInfo {
  std::int32_t id = 0;
  std::int32_t status = 0;  // 1: owned
  std::int32_t isUsed = 0;
  std::int64_t value = 0;  // how much of its price the player has
};
struct CorpsBigRicherSkinDetailReq {};
struct CorpsBigRicherSkinDetailRsp {
  std::vector<CorpsBigRicherSkinInfo> skinDetailList;
};
// Answered by CorpsBigRicherSkinDetailRsp.
enum SkinOperation : std::int32_t { UseSkin = 1, AcquireSkin, AcquireSkinWhenShort };
struct CorpsBigRicherSkinOperReq {
  std::int32_t type = UseSkin;
  std::int32_t id = 0;
};

}  // namespace kite
