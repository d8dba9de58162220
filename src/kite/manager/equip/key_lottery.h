/*
 * Holds the state of the equipment lottery for one login and sends its requests. The getters only
 * read the session, and the request methods leave it untouched; the handlers set up in registerAll
 * change it once answers arrive. Ask for the info first, because the prizes are empty until it has
 * come.
 */
#pragma once
#include "kite/config/equip/key_lottery.h"
#include "kite/game/base_manager.h"
#include "kite/message/equip/key_lottery.h"

namespace kite {

// The board of the equipment lottery: its prizes, and those that the player has drawn with keys.
class KeyLottery final : public BaseManager {
 public:
  using Prizes = std::map<std::int32_t, LotteryPrize>;
  const Prizes& getShowRewardList() const { return _session->board; }  // by place
  const Prizes& getHasRewardList() const { return _session->drawn; }   // in the order of drawing
  std::int32_t getHasRewardNum() const { return std::int32_t(_session->drawn.size()); }
  std::int32_t getDrawState() const { return _session->state; }
  const Countdown& getLeftTime() const { return _session->untilReset; }
  // Goes by the number of the coming draw: with three prizes drawn, it looks up chestPrice(4).
  const BaoxiangCfg* getNextPrice() const { return chestPrice(getHasRewardNum() + 1); }

  void reqCmderEquipLotteryInfoReq() { request(CmderEquipLotteryInfoReq{}); }
  void reqCmderEquipLotteryResetReq() {
    requestOnce<CmderEquipLotteryResetRsp>(CmderEquipLotteryResetReq{});
  }
  void reqCmderEquipLotteryRelocateReq() {
    requestOnce<CmderEquipLotteryRelocateRsp>(CmderEquipLotteryRelocateReq{});
  }
  void reqCmderEquipLotteryDrawReq(std::int32_t index, LotteryPayment costType) {
    requestOnce<CmderEquipLotteryDrawRsp>(CmderEquipLotteryDrawReq{index, costType});
  }
  void reqCmderEquipLotteryBuyKeyReq(std::int32_t index) {
    requestOnce<CmderEquipLotteryBuyKeyRsp>(CmderEquipLotteryBuyKeyReq{index});
  }

 private:
  void registerAll() override;
  void onDrawn(CmderEquipLotteryDrawRsp& drawn);

  struct Session {
    // board is keyed by sortType, drawn by the number of the draw from 1 on. A prize whose drawIdx
    // is 0 is on the board only.
    Prizes board, drawn;
    std::int32_t state = LotteryOnShow;
    Countdown untilReset;
    // 0 until a prize has been drawn, so the first draw has none to be compared with.
    std::int32_t lastPrize = 0;
  };
  PerLogin<Session> _session{this};
};

}  // namespace kite
