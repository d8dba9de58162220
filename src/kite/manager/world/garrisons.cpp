/*
 * Keeps the stationed troops by place and the attack alarms in two lists, one for map 0 and one
 * for the other maps. Full answers replace a list, while notices change single entries and may
 * raise a bulletin. The alarm lists can hold several reports of one attack; getPendingAlarms()
 * reduces them to the latest when asked. Both kinds of data are requested on entry.
 */
#include "kite/manager/world/garrisons.h"

#include "kite/kit/colors.h"
#include "kite/kit/names.h"
#include "kite/kit/screen/bulletin.h"
#include "kite/manager/world/world_manager.h"

namespace kite {
namespace {

// Guards the index into the garrison array, so a place added to this range needs a larger array
// too.
bool isPlace(std::int32_t type) { return type >= InWorldBase && type <= InCrossServerBase; }

// Attacker, troop and type identify an attack. The time left is not compared, so a corrected
// arrival still matches.
void eraseSameAttack(std::vector<AlarmInfo>& alarms, const AlarmInfo& alarm) {
  std::erase_if(alarms, [&](auto& held) {
    return held.atkerId == alarm.atkerId && held.troopId == alarm.troopId &&
           held.type == alarm.type;
  });
}

}  // namespace

// Expects an alarm that went through addAlarm(), which fills in the names and the map. The map
// matters just for attacks on the player's own base.
std::string alarmText(const AlarmInfo& alarm) {
  const auto attacker = colored(subColorStr(alarm.atkerName), COLOR_6);
  if (alarm.type == GameDef::TROOP_CITY) return getLang("world_alarm_city", attacker, alarm.name);
  const bool isOnOwnBase =
      alarm.type == GameDef::TROOP_PLAYER && alarm.nameId == Game::current().roleId();
  return getLang(!isOnOwnBase              ? "world_alarm_troops"
                 : alarm.mapId == WorldMap ? "world_alarm_base"
                                           : "world_alarm_war_base",
                 attacker);
}

void Garrisons::registerAll() {
  on<GarrisonListRsp>([this](auto& answer) {
    if (isPlace(answer.type)) _session->garrisons[std::size_t(answer.type)] = answer.garrisonList;
  });
  on<GarrisonStateNotify>([this](auto& push) { mergeGarrisons(push.type, push.garrisonList); });
  on<AtkAlarmRsp>([this](auto& answer) {
    // The comparison yields index 0 or 1, so maps other than 0 share the second list and an answer
    // for one of them clears it.
    _session->alarms[answer.mapId != 0].clear();
    for (const auto& alarm : answer.alarmList) addAlarm(answer.mapId, alarm);
    if (!answer.alarmList.empty()) *_alarmMapId = answer.mapId;
  });
  on<AtkAlarmNotify>([this](auto& push) {
    auto& alarms = _session->alarms[push.mapId != 0];
    for (const auto& alarm : push.alarmInfo) {
      // No time left means that the attack is over: its reports go, without a bulletin.
      if (alarm.timeLeft.sent == 0) {
        eraseSameAttack(alarms, alarm);
      } else {
        addAlarm(push.mapId, alarm);
        // Reads the stored alarm, not the pushed one, because only the stored copy has its names
        // and map filled in.
        showBulletin(alarmText(alarms.back()), Bulletin::Danger);
      }
    }
    *_alarmMapId = push.mapId;
  });
  askAt(When::Entry, GarrisonListReq{InWorldBase}, GarrisonListReq{InCrossServerBase},
        AtkAlarmReq{WorldMap}, AtkAlarmReq{CrossServerMap});
}

// A player has one garrison in a base at most, but may have several in a city.
void Garrisons::mergeGarrisons(std::int32_t place, const std::vector<GarrisonInfo>& records) {
  // Records for a place outside the range replace the city list outright instead of being merged.
  if (!isPlace(place)) {
    _session->garrisons[InCity] = records;
    return;
  }
  auto& held = _session->garrisons[std::size_t(place)];
  for (const auto& record : records) {
    // In a city, one player with troops 1 and 2 has two entries; in a base, the second record
    // would replace the first.
    const auto same = std::ranges::find_if(held, [&](auto& each) {
      return each.id == record.id && (place != InCity || each.troopId == record.troopId);
    });
    if (same == held.end()) {
      // Nothing is held that could be removed, and adding it would list a garrison that has left.
      if (record.state == GarrisonGone) continue;
      held.push_back(record);
      if (place != InCity)
        showBulletin(getLang("world_garrison_heard", subColorStr(record.roleName)), Bulletin::News,
                     typeName<MapRadarMod>());
    } else if (record.state == GarrisonGone) {
      held.erase(same);
    } else {
      *same = record;
    }
  }
}

void Garrisons::addAlarm(std::int32_t mapId, AlarmInfo alarm) {
  alarm.name = nameOf(alarm.nameId, alarm.name);
  alarm.atkerName = nameOf(alarm.atkerId, alarm.atkerName);
  alarm.mapId = mapId;
  _session->alarms[mapId != 0].push_back(std::move(alarm));
}

std::vector<AlarmInfo> Garrisons::getPendingAlarms() const {
  std::vector<AlarmInfo> newest;
  for (const auto& alarms : _session->alarms) {
    for (const auto& alarm : alarms) {
      // Dropping the earlier report before appending makes the last one win, also across the two
      // lists.
      eraseSameAttack(newest, alarm);
      newest.push_back(alarm);
    }
  }
  std::ranges::stable_sort(newest, {}, [](auto& alarm) {
    // False sorts before true, so the player's own come first. One of those arriving at 100 + 60 =
    // 160 precedes another's at 100 + 20 = 120.
    return std::pair(alarm.nameId != Game::current().roleId(),
                     alarm.timeLeft.at + double(alarm.timeLeft.sent));
  });
  return newest;
}

bool Garrisons::isKFGarrisonOpen() {
  return answerTo<EventName::WARLORD_FACTS>().isOpen() ||
         answerTo<EventName::PEAK_WAR_FACTS>().isOpen();
}

}  // namespace kite
