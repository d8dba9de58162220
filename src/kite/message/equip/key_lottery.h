#pragma once
#include <cstdint>
#include <string>
#include <vector>

namespace kite {

struct LotteryPrize {
  std::int32_t sortType = 0;  // its place on the board, from 1
  std::int32_t drawIdx = 0;   // its place in the order of drawing; 0: not drawn yet
  std::int32_t itemId = 0;
  std::int64_t count = 0;
};

enum LotteryState : std::int32_t { LotteryOnShow, LotteryShuffled };

struct CmderEquipLotteryInfoReq {};

struct CmderEquipLotteryInfoRsp {
  std::int32_t state = LotteryOnShow;
  std::int64_t resetTimeLeft = 0;  // seconds until a new board comes by itself
  std::vector<LotteryPrize> itemList;
};

// Asks for a new board.
struct CmderEquipLotteryResetReq {};
struct CmderEquipLotteryResetRsp {};

// Hides the prizes in their chests and shuffles them.
struct CmderEquipLotteryRelocateReq {};
struct CmderEquipLotteryRelocateRsp {};

enum LotteryPayment : std::int32_t { PayKeys, PayGoldForKeys };

struct CmderEquipLotteryDrawReq {
  std::int32_t drawIdx = 0;  // the place of the chest
  std::int32_t costType = PayKeys;
};

struct CmderEquipLotteryDrawRsp {
  LotteryPrize item;
};

struct CmderEquipLotteryBuyKeyReq {
  std::int32_t id = 0;  // of KeyPurchaseCfg
};

struct CmderEquipLotteryBuyKeyRsp {};

}  // namespace kite
