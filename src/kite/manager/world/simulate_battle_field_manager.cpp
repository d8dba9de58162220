/*
 * Keeps the battlefield's state for one login and two tab counts in step with it. Answers about
 * the info, a claim or a challenge change the stored values first and then run showDots, which
 * works out both counts anew. The info is optional, so handlers that edit it skip that step until
 * a full answer has come.
 */
#include "kite/manager/world/simulate_battle_field_manager.h"

#include "kite/core/sum.h"
#include "kite/event/event_name.h"
#include "kite/event/world/map_events.h"
#include "kite/kit/screen/gain.h"

namespace kite {

static const ManagerRow<SimulateBattleFieldManager> simulateBattleFieldManagerRow;

void SimulateBattleFieldManager::registerAll() {
  auto& info = _session->info;
  const auto showDots = [this] {
    dispatchEvent(EventName::TAB_MODULE_SET_UNREAD{"SimulateBattleFieldMod", 1, getChallengeDot()});
    dispatchEvent(EventName::TAB_MODULE_SET_UNREAD{"SimulateBattleFieldMod", 2, getScoreDot()});
  };
  on<MoniZcInfoRsp>(keep(info), showDots);
  on<MoniZcBuyTimesRsp>(tip("store_buy_suc"), [&info](auto& bought) {
    // The dots do not depend on buyNum, so showDots is not needed here.
    if (info) info->buyNum = bought.buyNum;
  });
  const auto markClaimed = [this, &info](auto& claimed) {
    // Index 0 is the rank reward, whose state lies in the info; other indexes are keys of score
    // rewards. Claiming one of those takes 1 off dotNum, which stops at 0.
    if (claimed.index == 0) {
      if (info) info->rewardState = 1;
    } else if (auto* reward = _session->rewards.find(claimed.index)) {
      reward->value = 2;
      if (info) info->dotNum = std::max(0, info->dotNum - 1);
    }
  };
  on<MoniZcGetRewardRsp>(markClaimed, showDots, tip("common_10009"), received());
  on<MoniZcRankRsp>(set(_session->ranking, &MoniZcRankRsp::ranking));
  on<MoniZcScoreInfoRsp>(merge(_session->rewards, &MoniZcScoreInfoRsp::rewardList));
  on<MoniZcChallengeRsp>([&info, showDots] {
    // Counted here before showDots, so that the challenge dot already falls by this attempt.
    if (info) addFitted(info->tzNum, 1);
    showDots();
    open(SBFPlayMod{});
  });
}

std::int32_t SimulateBattleFieldManager::getScoreRewardInfo(std::int32_t id) const {
  const auto* reward = _session->rewards.find(id);
  return reward ? reward->value : 0;
}

// While rank rewards are due, this is 1 for a ranked player who has not claimed. During challenges
// it is the free attempts left: freeNum 5 with tzNum 2 gives 3, with tzNum 7 it gives 0.
int SimulateBattleFieldManager::getChallengeDot() const {
  const auto info = _session->info.value_or(MoniZcInfoRsp());
  if (info.status == info.RankRewards) return info.rewardState == 0 && info.selfRank != 0;
  return info.status == info.Challenges
             ? std::max(0, fitted<int>(double(info.freeNum) - info.tzNum))
             : 0;
}

}  // namespace kite
