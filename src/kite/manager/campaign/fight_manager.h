#pragma once
#include <deque>
#include <optional>

#include "kite/event/troop/editor_number.h"
#include "kite/game/base_manager.h"
#include "kite/message/campaign/fight.h"
#include "kite/message/troop/formation.h"

namespace kite {

// What a fight is about.
struct FightTarget {
  std::int32_t id = 0;  // battle, floor or stage
  std::int32_t type = ChapterFight;
  std::int32_t chapterId = 0;
  std::int32_t zyId = 0;  // only in a foggy chapter: the main battle that `id` is a part of

  // The battle on the map that the result counts for.
  std::int32_t mapBattle() const { return zyId != 0 ? zyId : id; }
};

enum class GoldRepair : std::uint8_t { No, Yes };

// Sends fights, sweeps and questions for power, and knows which fight a result belongs to.
// Places without units or without an officer are left out of every request.
class FightManager final : public BaseManager {
 public:
  using Units = std::vector<WeaponUnit>;
  using Officers = std::vector<GeneralUnit>;

  void reqFight(const FightTarget& target, const WeaponFormation& troop);
  // A battle in the arena or in fair play has been asked for. Its result has no target.
  void awaitContest() { await({}); }
  void reqSweep(const FightTarget& target, const WeaponFormation& troop, GoldRepair repair);
  // How strong the player's troop is; ARMY_POWER tells the editor that has asked.
  void reqFightPower(EditorNumber editor, const WeaponFormation& troop);
  // How strong an enemy's line-up is; TroopPowerRsp names its id again.
  void reqFightPower(std::int64_t enemyId, const Units& units);

  // For those who hear FightResV2 or FightSweepRsp: what that result answers. None in a contest.
  const std::optional<FightTarget>& getAnswered() const { return _session->answered; }

  // From the request until its result has been seen; pop-ups wait meanwhile.
  bool isFighting() const { return _session->fighting || _session->drawing; }
  void setFighting(bool fighting) { _session->fighting = fighting; }
  void setDrawing(bool drawing) { _session->drawing = drawing; }  // a draw holds them back too
  // Whether the formation editor may send the next fight.
  bool isCanFight() const { return _session->canFight; }
  void setIsCanFight(bool canFight) { _session->canFight = canFight; }
  bool isStopFightSound() const { return _session->stopSound; }
  void setStopFightSound(bool stop) { _session->stopSound = stop; }

 private:
  struct Session {
    // Results come in the order of the requests. Contests have no target.
    std::deque<std::optional<FightTarget>> awaited;
    bool refused = false;  // a refusal came, which may concern one of these requests
    std::optional<FightTarget> answered;
    std::deque<EditorNumber> askedForPower;  // answers come in this order, and name no editor
    bool fighting = false, drawing = false, canFight = true, stopSound = false;
  };
  void registerAll() override;
  void await(std::optional<FightTarget> target);
  void resFight();
  void endUnseen(std::int32_t result, const std::vector<ItemCount>& spoils);
  void onRefusal();
  void tellPower(const TroopPowerRsp& answer);

  PerLogin<Session> _session{this};
};

}  // namespace kite
