/*
 * Keeps the state of the world boss fight in `_session` and gives the screens read access to it.
 * The getters defined here read the stored record directly, so calling one sends nothing. The req
 * methods only send a message and leave `_session` as it is. A screen that needs fresh numbers
 * therefore sends the request first and reads the getter after the answer has come in.
 */
#pragma once

#include "kite/game/base_manager.h"
#include "kite/message/world/world_boss.h"

namespace kite {

// The fight against the world boss: the leaders, the player's troop and tactics, and the rankings.
class WorldBossManager final : public BaseManager {
 public:
  const RankData* getTopThreeInfo(std::int32_t rank) const;
  std::pair<std::int32_t, std::int64_t> getMyRankHurt() const {
    return {_session->fight.myRank, _session->fight.myHurt};
  }
  std::int32_t getAutoStatus() const { return _session->fight.autoFight; }
  const Countdown& getLeftTime() const { return _session->fight.time; }
  std::int32_t getSpeedNum() const { return _session->fight.speedNum; }
  std::int64_t getWarId() const { return _session->fight.btId; }
  std::int32_t getTechLevel(std::int32_t id) const;
  const WorldBossRankRsp* getBossRanking(std::int32_t type, std::int32_t rankType) const;
  std::int32_t getBossLv(std::int32_t rankType) const;
  const WeaponFormation& getFormationInfo() const { return _session->formation; }
  // Static, so it cannot look at `_session`. getRankedKind() takes the larger of this number and
  // the stored one: 0 here and 3 in `fight.kind` give 3.
  static std::int32_t getBossKind();
  // Of the boss whose ranking stands: the one who is here, or else the last one.
  std::int32_t getRankedKind() const { return std::max(getBossKind(), _session->fight.kind); }
  std::int64_t getSpeedCostValue() const;
  static void gotoWorldBoss(std::int32_t actType = 0);

  void reqWorldBossInfoReq() { request(WorldBossInfoReq{}); }
  void reqWorldBossAutoFightReq(std::int32_t state) { request(WorldBossAutoFightReq{state}); }
  void reqWorldBossAccReq() { requestOnce<WorldBossAccRsp>(WorldBossAccReq{}); }
  void reqWorldBossFightReq() { request(WorldBossFightReq{}); }
  void reqWorldBossTechInfoReq() { request(WorldBossTechInfoReq{}); }
  void reqWorldBossTechLvReq(std::int32_t id) {
    requestOnce<WorldBossTechLvRsp>(WorldBossTechLvReq{id}, id);
  }
  void reqWorldBossRankReq(std::int32_t type, std::int32_t rankType = 0) {
    request(WorldBossRankReq{type, rankType});
  }
  void reqWorldBossFormationReq() { request(WorldBossFormationReq{}); }
  // Leaves `_session->formation` untouched; getFormationInfo() keeps returning the former troop
  // after this call.
  void reqWorldBossFormationSetReq(WeaponFormation info) {
    requestOnce<WorldBossFormationSetRsp>(WorldBossFormationSetReq{std::move(info)});
  }
  void reqWorldBossCloseModReq() { request(WorldBossCloseModReq{}); }

 private:
  struct Session {
    WorldBossInfoRsp fight;
    KeyedList<RankData> top{{.key = &RankData::rank}};
    KeyedList<KeyInt32> tactics{{.key = &KeyInt32::key}};
    // The key has rankType first, while getBossRanking() and reqWorldBossRankReq() take type
    // first. Type 1 with rankType 2 is stored under {2, 1}; both are plain integers, so a swapped
    // pair still compiles.
    std::map<std::pair<std::int32_t, std::int32_t>, WorldBossRankRsp>
        rankings;  // by rankType and type
    std::map<std::int32_t, std::int32_t> levels;
    WeaponFormation formation;
  };
  void registerAll() override;

  PerLogin<Session> _session{this};
};

}  // namespace kite
