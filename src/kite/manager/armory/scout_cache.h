#pragma once
#include <map>

#include "kite/game/base_manager.h"
#include "kite/message/service/report.h"

namespace kite {

// What the formation editor shows of a scouted target.
struct CachedScout {
  std::int32_t targetXY = 0;
  std::int64_t sendTime = 0;
  std::int32_t type = 0;
  std::string name;
  std::vector<ReportOfficer> generalList;
  std::int64_t targetPower = 0;
  std::vector<WeaponUnit> unitList;
  std::int64_t baoshi = 0;
  std::int32_t mapId = 0;
  std::int32_t head = 0;       // of the player who was scouted
  std::int32_t garrisons = 0;  // other troops there; the power includes theirs
  std::int64_t scoutedBy = 0;  // several roles may share a device
  std::int64_t seenId = 0;     // who stood there

  static constexpr double lifetime = 600;
  double age() const { return getServerTime() - double(sendTime); }
};

// Remembers on the device what the last scouting showed of each tile and each convoy.
class ScoutCache final : public BaseManager {
 public:
  void saveScoutReportInfo(const ScoutReportDetail& report);
  void loadScoutReportInfo();  // drops what has expired, and what other roles saw
  // However old it is.
  const CachedScout* getScoutReportInfo(std::int32_t pos) const;
  const CachedScout* getScoutTradeReportInfo(std::int64_t playerId, std::int64_t teamId) const;

 private:
  using ById = std::map<std::int64_t, CachedScout>;
  struct Session {
    ById tiles;
    std::map<std::int64_t, ById> convoys;  // by player
  };
  void registerAll() override;

  PerLogin<Session> _session{this};
};

}  // namespace kite
