/*
 * Follows the corps's boss drill: which bosses are unlocked, the running activity, its results,
 * and what waits for the player. Messages fill the drill state in registerArea and open or close
 * the drill windows. Windows caused by a push wait until they may open and then check again
 * whether they still make sense. The getters combine that state with the corps record of
 * TeamManager.
 */
#include "kite/manager/corps/team_yanxi_manager.h"

#include "kite/event/corps/drill.h"
#include "kite/event/event_name.h"
#include "kite/game/unread.h"
#include "kite/kit/names.h"
#include "kite/kit/screen/gain.h"
#include "kite/kit/screen/module_manager.h"
#include "kite/kit/screen/tips_word_manager.h"
#include "kite/kit/screen/visits.h"
#include "kite/manager/activity/greetings.h"
#include "kite/manager/corps/team_manager.h"
#include "kite/manager/role/role_manager.h"

namespace kite {

const ManagerRow<TeamYanxiManager> teamYanxiManagerRow;
const NameTable drillBossNames = nameTable<JunTuanYanXiCfg>(NameOrder::DrillTargets);

void TeamYanxiManager::registerArea() {
  on<CorpsBossInfoRsp>([this](auto& info) {
    _drill->info = info;
    // The levels are rebuilt as a map for lookup by boss id; clearing first drops bosses that the
    // new answer leaves out.
    _drill->levels.clear();
    for (const auto& [bossId, level] : info.bossInfo) _drill->levels[bossId] = level;
  });
  on<CorpsBossAssemblyRsp>(tip("team_yanxi_36"));
  on<CorpsBossAssemblyNotify>([this](auto& call) {
    // The notice is copied into the waiting step, since it may open after the message is gone.
    const TeamYanxiNoticeMod notice{call.bossId, call.startTime};
    if (isOpen<TeamYanxiTimeMod>()) return open(notice);  // the chief has just set it there
    openWhenFree(typeName<TeamYanxiNoticeMod>(), [this, notice] {
      // Tested when the window can open, not on arrival: by then the drill may be over, shown by
      // actBossId 0, or the player out of the corps. Missing info does not count as over.
      const bool isOver = _drill->info && _drill->info->actBossId == 0;
      if (!isOver && the<RoleManager>().isInGroup()) open(notice);
    });
  });
  on<CorpsBossActInfoRsp>(keep(_drill->activity), ifStillWanted([] { open(TeamYanxiReadyMod{}); }));
  on<CorpsBossRewardInfoRsp>([this](auto& results) {
    closeModule<TeamYanxiNoticeMod>();
    const bool isAsked = !the<Answers>().isHearingPush();
    if (!isAsked) closeModule<TeamYanxiJieSuanMod>();  // it shows those of an earlier drill
    // Stored before either path runs, because show reads the results from here.
    _drill->results = results;
    const auto show = [this] { open(TeamYanxiJieSuanMod{*_drill->results}); };
    if (isAsked) return ifStillWanted(show)(results);
    const auto window = typeName<TeamYanxiJieSuanMod>();
    openWhenFree(window, [=, this] {
      // By the time the window is free the results may be gone, or already read, as noted when the
      // window closes.
      if (_drill->results && !LastRead(window).is(*_drill->results) &&
          the<RoleManager>().isInGroup())
        show();
    });
  });
  // Closing the window marks its results as read, so that a push of the same ones does not open it
  // again.
  on<EventName::Modulable_Unloaded>([this](auto& closed) {
    if (closed.moduleName == typeName<TeamYanxiJieSuanMod>() && _drill->results)
      LastRead(closed.moduleName).note(*_drill->results);
  });
  on<CorpsBossRewardRsp>([] {
    if (!showReceived()) showTip("common_10009");
  });
  on<CorpsBossNengLiangNotify>(set(_drill->energy, &CorpsBossNengLiangNotify::amount));
  askAsMember(CorpsBossInfoReq{});
}

bool TeamYanxiManager::isBossActivity(const JunTuanYanXiCfg& boss) const {
  const auto* corps = the<TeamManager>().getMyTeamInfo();
  // Without a corps record the level is passed as -1.
  return isDrillBossUnlocked(boss, _drill->levels, corps ? corps->corpsLv : -1);
}

bool TeamYanxiManager::getLastBossIsActivity(const JunTuanYanXiCfg& boss) const {
  // A boss opened by corps level passes without a look at that level; one opened by a boss needs
  // an entry in levels for the first id in open_value.
  if (boss.open != boss.ByBossLevel) return boss.open == boss.ByCorpsLevel;
  return !boss.open_value.empty() && _drill->levels.contains(boss.open_value.front());
}

// Positions count from 1 in table order, and the last unlocked one wins even after a gap: with 1,
// 2 and 4 unlocked the result is 4. It is 1 when none is.
int TeamYanxiManager::getMaxBossPos() const {
  int position = 0, last = 1;
  for (const auto& boss : config<JunTuanYanXiCfg>()) {
    ++position;
    if (isBossActivity(boss)) last = position;
  }
  return last;
}

int TeamYanxiManager::getTeamBossNum() const {
  const auto* corps = the<TeamManager>().getMyTeamInfo();
  // Only a known corps level that is too low hides the attempts; without a record the reported
  // number stands.
  return _drill->info && !(corps && corps->corpsLv < drillCorpsLevel) ? _drill->info->corpsBossTimes
                                                                      : 0;
}

int TeamYanxiManager::getWaiting() const {
  const auto& info = _drill->info;
  if (!info) return 0;
  // Only the chief can set a drill, and only when none is running and challengeTime has passed.
  // With a reward waiting and two attempts left, the chief sees 3 and another member 1.
  const bool canBeSet = TeamManager::isChief() && info->actBossId == 0 &&
                        double(info->challengeTime) <= getServerTime();
  return info->hasReward + (canBeSet ? getTeamBossNum() : 0);
}

void TeamYanxiManager::reqCorpsBossStartReq(const CorpsBossStartReq& start) {
  // The info is asked for after the start request, and only if requestOnce returns true.
  if (requestOnce<CorpsBossStartRsp>(start)) reqCorpsBossInfoReq();
}

}  // namespace kite
