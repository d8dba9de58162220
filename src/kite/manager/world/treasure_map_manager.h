#pragma once

#include "kite/game/base_manager.h"
#include "kite/message/world/treasure_map.h"

namespace kite {

// The treasure map that is in use, and today's rewarded attacks on treasure hunters and guards.
class TreasureMapManager final : public BaseManager {
 public:
  const TreasureMapInfoNotify& getTarget() const { return _session->target; }
  double getTreasureMapTime() const;  // seconds left
  const TreasureMapHunterNotify& getRemainCounts() const { return _session->counts; }
  void resetHunterCount();

  void reqTreasureMapInfo() { request(TreasureMapInfoReq{}); }
  void reqTreasureMapCompose(std::int32_t type) {
    requestOnce<TreasureMapComposeRsp>(TreasureMapComposeReq{type});
  }
  void reqTreasureMapUse(std::int32_t type = 0) {
    requestOnce<TreasureMapInfoNotify>(TreasureMapUseReq{type});
  }
  void reqTreasureMapQuitReq() { requestOnce<TreasureMapInfoNotify>(TreasureMapQuitReq{}, 1); }

 private:
  struct Session {
    TreasureMapInfoNotify target;
    TreasureMapHunterNotify counts;
  };
  void registerAll() override;

  PerLogin<Session> _session{this};
};

}  // namespace kite
