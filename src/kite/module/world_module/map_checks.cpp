/*
 * Guards that map actions ask before they go on, and the question about the price of scouting. A
 * check returns true to let the action proceed; refusals with a reason go through refused, which
 * shows the tip and yields false in one expression. Nothing is stored here: scene, open days and
 * the state of war or zone are asked for afresh on each call.
 */
#include "kite/module/world_module/map_checks.h"

#include "kite/core/number.h"
#include "kite/kit/screen/alert_manager.h"
#include "kite/manager/build/build_manager.h"
#include "kite/manager/commander/commander_manager.h"
#include "kite/manager/service/vip_manager.h"
#include "kite/manager/world/scene_manager.h"
#include "kite/manager/world/world_manager.h"
#include "kite/rule/bag/item.h"
#include "kite/rule/world/raid.h"

namespace kite {

template <class... Args>
static bool refused(std::string_view tipKey, const Args&... args) {
  showTip(tipKey, args...);
  return false;
}

bool checkWarlordOperate(WarlordTest test) {
  constexpr std::int32_t fighting = 4, over = 5;
  const int sceneId = the<SceneManager>().getSceneId();
  if (sceneId == DFDJ_SCENE) return refused("cityBattle_1123");
  if (sceneId != KUAF_SCENE) return true;
  const auto war = answerTo<EventName::WARLORD_FACTS>();
  if (!war.isOpen()) return refused(war.state == over ? "kf_warlord_55" : "kf_warlord_30");
  // hasJoined is itself a callback and may be empty; an empty one counts as not having joined.
  if (!war.hasJoined || !war.hasJoined()) return false;
  if (test.hasStarted && war.state != fighting)
    return refused("kf_warlord_49", transformTime(war.startTime));
  if (!war.hasRecord) return false;
  if (war.isOut) return refused("kf_warlord_33");
  return !test.other || test.other->view.outState != 1 || refused("kf_warlord_52");
}

bool checkZone(std::int32_t wzzd, ZoneVisit visit) {
  if (wzzd != NoMansLand && wzzd != SafeMineZone) return true;
  const bool isWild = wzzd == NoMansLand, scouts = visit == ZoneVisit::Scouting;
  const auto zone = answerTo(EventName::MAP_ZONE_FACTS{wzzd});
  // Opening on day 10 with getOpenDays at 7 leaves 3, which goes into the tip. At 0 or below the
  // zone's day has come and isRunning decides.
  if (const auto days = zone.opensOnDay - the<VipManager>().getOpenDays(); days > 0)
    return refused(isWild ? "noManLand_005" : "safeMine_2", days);
  if (zone.isRunning) return true;
  if (isWild) return refused(scouts ? "noManLand_006" : "noManLand_007");
  return refused(scouts ? "safeMine_3" : "safeMine_4");
}

bool checkHarbor(const char* tipKey) {
  return CommanderProsperity::getHighestBuilding(Harbour) > 0 || refused(tipKey);
}

void askToScout(std::string alertName, std::int32_t level, const std::string& name,
                const std::function<void(std::int64_t price)>& send) {
  // Worked out once and captured by value, so the price sent is the one the player agreed to.
  const auto price = scoutPrice(level);
  ask({.name = std::move(alertName),
       .text = getLang("world_detect", grouped(price), subColorStr(name)),
       .yes = [=] { send(price); },
       .noShowTip = AlertNoShowTips::NO_TIP_TODAY,
       .price = {GameDef::ITEM_GEM, price}});
}

}  // namespace kite
