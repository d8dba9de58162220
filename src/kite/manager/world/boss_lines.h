#pragma once
#include <map>

#include "kite/game/base_manager.h"
#include "kite/message/world/march.h"

namespace kite {

// Chooses the marches that stream toward the world boss on the map: the player's own, those that
// the server lists, and made-up ones.
class BossLines final : public BaseManager {
 public:
  static constexpr std::size_t BOSS_LINE_COUNT = 30;  // the player's own line comes on top
  enum class Handover : bool { Changes, Whole };

  std::int32_t getBossActState() const { return _session->actState; }  // 0: none
  bool isRequestedInfo() const { return _kept->isRequested; }
  const std::vector<XingJunInfo>& getWorldBossXingJun() const { return _kept->listed; }
  // By player.
  const std::map<std::int64_t, XingJunInfo>& getUsedWorldBossXingJun() const {
    return _session->shown;
  }
  void reqWorldBossTroop() { request(WorldBossTroopReq{}); }

  void setWorldBossXingJun(std::vector<XingJunInfo> marches, Handover handover);
  static XingJunInfo getBossTroopInfo();  // a made-up line
  void createBossTroop(std::size_t count);
  enum class Replace : bool { No, Yes };
  void deleteBossTroop(std::int64_t playerId, Replace replace);

 private:
  struct Session {
    std::int32_t actState = 0;
    std::map<std::int64_t, XingJunInfo> shown;
  };
  struct Kept {
    std::vector<XingJunInfo> listed;  // the nearest first
    bool isRequested = false;
  };
  void registerAll() override;
  void onState(WorldBossMapInfoNotify& push);
  void onMarches(const std::vector<XingJunInfo>& lines, Handover handover);
  void showOwn(XingJunInfo line);
  void applyChanges(const std::vector<XingJunInfo>& marches);
  void showListed(std::size_t alreadyShown);
  void end();

  PerLogin<Session> _session{this};
  PerRole<Kept> _kept{this};
};

}  // namespace kite
