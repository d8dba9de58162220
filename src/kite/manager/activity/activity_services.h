#pragma once
#include <map>
#include <optional>

#include "kite/game/base_manager.h"
#include "kite/message/activity/services.h"
#include "kite/message/ship/ship.h"

namespace kite {

// Keeps the answers that single activities have to themselves. Their requests have no conditions,
// so pages send them with request(), and purchases with requestOnce().
class ActivityServices final : public BaseManager {
 public:
  const ActTopRankFormSyncRsp& getActTopRankFormSyncInfo() const { return _session->standings; }
  bool getIsMergeState() const { return _session->mergeState == 1; }

  const std::optional<ActFestivalRsp>& getFestivalInfo() const { return _session->festival; }
  std::int32_t getFestivalOpenType() const { return _session->festivalOpenType; }

  std::vector<ActMonster> getMonsterList() const;  // the highest id first
  std::int64_t getMonsterLeftNum() const { return _session->monsterRewardsLeft; }

  // The cards of the card flip that lie face up.
  const std::set<std::int32_t>& getZsytDrawList() const { return _session->turnedCards; }

  // The weapon treasure hunt; kind 1 is the normal one, any other the advanced.
  static std::int32_t getFreeTreasureCount();
  static bool getLevelUpBool();
  struct TreasureCost {
    std::int64_t price, coins;
  };
  static TreasureCost getTreasureCost(int kind);
  static std::vector<ItemCount> getRewardByDayAndIndex(int kind);
  static std::set<std::int32_t> getShowEffectByIndex(int kind);

  // The boat race. Its page changes this too, as the race goes on.
  struct BoatRace {
    std::int32_t applyStatus = 0, phase = 0, shipIndex = 0;
  };
  BoatRace& boatRace() { return _session->boatRace; }
  static std::vector<ShipData> getAct12156ShipDatas();  // those at home, the fastest first

  // Opens the seven-day sign-in where a reward of today waits.
  static void openSevenDaysSginModule();

 private:
  struct Session {
    ActTopRankFormSyncRsp standings;
    std::int32_t mergeState = 0;
    std::map<std::int32_t, std::map<std::int32_t, std::int64_t>> shopCounts;  // by activity
    std::optional<ActFestivalRsp> festival;
    std::int32_t festivalOpenType = 0;
    std::map<std::int32_t, ActMonster> monsters;  // by place
    std::int64_t monsterRewardsLeft = 0;
    std::set<std::int32_t> turnedCards;
    BoatRace boatRace;
  };

  void registerAll() override;
  void hearShops();
  void showShopCounts(std::int32_t actId);
  void hearFestival();
  void hearHunts();
  void onDetail(const ActInfoRsp& detail);
  void onDraw(const ActLotteryRsp& draw);

  PerLogin<Session> _session{this};
};

}  // namespace kite
