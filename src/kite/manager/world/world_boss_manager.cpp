/*
 * Keeps what the player sees of the world boss: his own fight, the leaders, tactics, rankings,
 * boss levels and formation. A full answer sets the fight, narrower answers and pushes edit parts
 * of it, and an activity notice with status 1 resets it together with the leaders. The lookups for
 * levels have defaults, so screens can ask before an answer has come.
 */
#include "kite/manager/world/world_boss_manager.h"

#include "kite/core/find.h"
#include "kite/event/world/map_events.h"
#include "kite/manager/activity/activity_manager.h"
#include "kite/manager/role/role_manager.h"
#include "kite/manager/world/world_manager.h"
#include "kite/rule/common.h"
#include "kite/rule/world/map_events.h"

namespace kite {

using namespace GameDef;

static const ManagerRow<WorldBossManager> worldBossManagerRow;

void WorldBossManager::registerAll() {
  // Handlers below hold this reference, so the fight must be assigned to in place and not replaced
  // by another object.
  auto& fight = _session->fight;
  on<WorldBossInfoRsp>(
      keep(fight), merge(_session->top, &WorldBossInfoRsp::topList), [this](auto& info) {
        // Stored under the kind in the answer and under the one the activity shows now, so
        // getBossLv finds the level by either, even when they differ.
        _session->levels[getBossKind()] = _session->levels[info.kind] = info.bossLv;
      });
  on<WorldBossAutoFightRsp>(set(fight.autoFight, &WorldBossAutoFightRsp::state));
  on<WorldBossAccRsp>(
      set(fight.speedNum, &WorldBossAccRsp::speedNum), [&fight] { fight.time = {}; },
      tip("build_speed"));
  on<WorldBossTroopNotify>([&fight](auto& push) {
    fight.time = push.info.remainTime;
    fight.btId = push.info.btId;
  });
  on<WorldBossTechInfoRsp>(replace(_session->tactics, &WorldBossTechInfoRsp::techList));
  on<WorldBossTechLvRsp>([this](auto& raised) {
    // Only result 1 carries a level to store; otherwise the old one stays and just the tip
    // differs.
    if (raised.result == 1) _session->tactics.merge({{raised.id, raised.lv}});
    showTip(raised.result == 1 ? "team_1124" : "commander_10046");
  });
  on<WorldBossRankRsp>([this](auto& ranking) {
    // One ranking is kept for each pair of rankType and type, and a newer answer for the same pair
    // replaces it.
    _session->rankings[{ranking.rankType, ranking.type}] = ranking;
    // rankType uses the same keys here as the boss kind above, so both answers update one level.
    _session->levels[ranking.rankType] = ranking.bossLv;
  });
  const auto store = [this](auto& answer) { _session->formation = answer.formationInfo; };
  on<WorldBossFormationRsp>(store);
  on<WorldBossFormationSetRsp>(store, tip("install_person_setSuc"),
                               [] { closeModule<WorldBossRankMod>(); });
  on<WorldBossRankNotity>(merge(_session->top, &WorldBossRankNotity::rankList),
                          [&fight](auto& push) {
                            for (const auto& entry : push.rankList) {
                              // The list may lack the player; his stored rank and damage then stay
                              // as they were.
                              if (entry.id != the<RoleManager>().getRoleId()) continue;
                              fight.myRank = entry.rank;
                              fight.myHurt = entry.value1;
                            }
                          });
  on<ActStateNotify>([this, &fight](auto& push) {
    if (push.info.id != ACTIVITY_WORLDBOSS_ID) return;
    // With another status the event goes out and the results stay readable; they are wiped below
    // when status 1 comes.
    if (push.info.status != 1) return dispatchEvent(EventName::WORLD_BOSS_OVER{});
    _session->top.replace({});
    // Time and speedNum are carried over, while the fields not named, such as myRank, myHurt and
    // autoFight, return to their defaults.
    fight = {.time = fight.time, .speedNum = fight.speedNum};
  });
  on<EventName::WORLD_BOSS_ACT_CHANGE>([] { the<WorldManager>().bossLines.reqWorldBossTroop(); });
}

const RankData* WorldBossManager::getTopThreeInfo(std::int32_t rank) const {
  return _session->top.find(rank);
}

std::int32_t WorldBossManager::getTechLevel(std::int32_t id) const {
  const auto* tactic = _session->tactics.find(id);
  return tactic ? tactic->value : 0;
}

const WorldBossRankRsp* WorldBossManager::getBossRanking(std::int32_t type,
                                                         std::int32_t rankType) const {
  // The key has rankType first, the reverse of the parameters. Both are plain integers, so a swap
  // would compile and look up the wrong ranking.
  return findIn(_session->rankings, {rankType, type});
}

std::int32_t WorldBossManager::getBossLv(std::int32_t rankType) const {
  // An unknown kind counts as level 1; contains is asked first because at throws on a missing key.
  return _session->levels.contains(rankType) ? _session->levels.at(rankType) : 1;
}

std::int32_t WorldBossManager::getBossKind() {
  const auto* icon = the<ActivityManager>().getActIconInfo(ACTIVITY_WORLDBOSS_ID);
  // A missing icon also means the ordinary boss, so callers get a valid kind without the activity.
  return icon && icon->param == SuperBoss ? SuperBoss : OrdinaryBoss;
}

std::int64_t WorldBossManager::getSpeedCostValue() const {
  return bossSpeedUpPrice(getBossKind(), getSpeedNum());
}

void WorldBossManager::gotoWorldBoss(std::int32_t actType) {
  const auto [x, y] = WorldUtil::numToTile(WORLD_BOSS_POS);
  // Shows the tile one step off the boss position: (10, 20) becomes (11, 19). This happens before
  // the level check, so a player of too low a level still sees the place and gets a tip instead of
  // the window.
  the<WorldManager>().showTile(WORLD_SCENE, WorldUtil::tileToNum(x + 1, y - 1));
  if (the<RoleManager>().getLevel() >= commonCfg("boss_level")) return open(WorldBossMod{actType});
  showTip("common_10082", commonCfg("boss_level"));
}

}  // namespace kite
