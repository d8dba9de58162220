#pragma once
#include <map>
#include <optional>

#include "kite/game/base_manager.h"
#include "kite/game/paged_list.h"
#include "kite/message/service/rank.h"

namespace kite {

// The server's rankings by type (RankType), as far as their pages have come.
class RankManager final : public BaseManager {
 public:
  // The player's place in the race of the corps board game.
  struct Race {
    std::int64_t power = 0, distance = 0;
    bool hasArrived = false;
    std::int32_t rewardStatus = 0;  // Claim
  };

  // Asks for the next page unless one is given.
  void reqRankInfo(std::int32_t type, std::optional<std::int32_t> page = {});
  std::int32_t getPage(std::int32_t type) const;
  static std::int32_t getTypeByIndex(std::int32_t tab);  // of the ranking window; 0: no such tab

  const std::vector<RankData>& getRankInfoByType(std::int32_t type) const;
  bool hasMore(std::int32_t type) const;
  const RankData* getSelfRank(std::int32_t type) const;
  std::vector<FameInfo> getMingRenInfo(std::int32_t page) const;
  const Race& getRace() const { return _session->race; }
  void clearAll();  // all but the race values

  void reqShipRankData(std::int64_t roleId, std::int32_t shipIndex) {
    request(ShipRankDataReq{roleId, shipIndex});
  }
  void reqShipRankSetState(std::int32_t state) { request(ShipRankSetStateReq{state}); }

 private:
  struct Ranking {
    PagedList<RankData> rows{{.pageSize = rankPageSize, .limit = rankedAtMost}};
    std::optional<RankData> own;
    std::int64_t sortTime = 0;
  };
  struct Session {
    std::map<std::int32_t, Ranking> rankings;
    std::map<std::int32_t, std::vector<FameInfo>> famePages;
    Race race;
  };
  void registerAll() override;
  void onPage(RankInfoRsp& page);
  void onRace(RankInfoRsp& page);
  const Ranking& ranking(std::int32_t type) const;

  PerLogin<Session> _session{this};
};

}  // namespace kite
