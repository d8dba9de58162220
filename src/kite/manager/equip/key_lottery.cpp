/*
 * Keeps the lottery's session in step with the server: the info answer rebuilds it whole, later
 * ones change the state or add a prize. The last prize is kept because each draw is judged against
 * the one before it.
 */
#include "kite/manager/equip/key_lottery.h"

#include "kite/kit/screen/gain.h"
#include "kite/kit/screen/tips_word_manager.h"

namespace kite {

void KeyLottery::registerAll() {
  on<CmderEquipLotteryInfoRsp>([this](auto& info) {
    *_session = {.state = info.state, .untilReset = {info.resetTimeLeft}};
    for (const auto& prize : info.itemList) {
      _session->board[prize.sortType] = prize;
      if (prize.drawIdx != 0) _session->drawn[prize.drawIdx] = prize;
    }
    // The map is sorted by draw index, so its last entry is the latest prize.
    if (!_session->drawn.empty()) _session->lastPrize = _session->drawn.rbegin()->second.itemId;
  });
  on<CmderEquipLotteryResetRsp>([this] { _session->state = LotteryOnShow; });
  on<CmderEquipLotteryRelocateRsp>([this] { _session->state = LotteryShuffled; });
  on<CmderEquipLotteryDrawRsp>(&KeyLottery::onDrawn);
  on<CmderEquipLotteryBuyKeyRsp>(tip("store_buy_suc"));
}

void KeyLottery::onDrawn(CmderEquipLotteryDrawRsp& drawn) {
  const auto& prize = drawn.item;
  // Counted before the insertion: after two draws the new prize gets key 3.
  const auto order = getHasRewardNum() + 1;
  _session->drawn[order] = prize;
  // exchange hands over the previous prize while it stores the new one.
  const int multiplier =
      prizeMultiplier(prize.itemId, std::exchange(_session->lastPrize, prize.itemId));
  if (multiplier > 1) return showTip("luckBox_20", multiplier);
  showGain(std::vector<ItemCount>{{prize.itemId, prize.count}});
}

}  // namespace kite
