#pragma once

#include "kite/game/base_manager.h"
#include "kite/message/world/map_event.h"

// The two zones of the world map. Their rankings go straight to the screens; for their rewards see
// zonePrizes().
namespace kite {

struct NoManLandManager {
  static void reqLordlessLandPlayerRank() { request(LordlessLandPlayerRankReq{}); }
  static void reqLordlessLandCorpsRank() { request(LordlessLandCorpsRankReq{}); }
};

// Also tells the map when either zone may be entered.
class SafeMineManager final : public BaseManager {
 public:
  static void reqSafeMinePlayerRankReq() { request(SafeMinePlayerRankReq{}); }
  static void reqSafeMineCorpsRankReq() { request(SafeMineCorpsRankReq{}); }
  static std::int32_t getZXZDOpenSerDay();

 private:
  void registerAll() override;
};

}  // namespace kite
