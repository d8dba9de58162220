/*
 * Keeps the march lines of the viewed map and the player's own troops, and works out from server
 * time how far each troop has got. Troop messages pass through store, which fills either the
 * garrison slot or the troop map, and then showQueues rebuilds the bars on the main screen. The
 * troop list also starts a watch that announces gatherers once they are done. March lines come
 * with other messages and never mix with the troops. Bars and the test for finished troops both
 * rest on getTroopValue, so a change there reaches both.
 */
#include "kite/manager/world/marches.h"

#include "kite/config/armory/armory.h"
#include "kite/core/number.h"
#include "kite/event/bag/item.h"
#include "kite/event/login/login.h"
#include "kite/event/main/main.h"
#include "kite/event/troop/army.h"
#include "kite/event/world/map.h"
#include "kite/kit/audio_manager.h"
#include "kite/kit/edition.h"
#include "kite/kit/names.h"
#include "kite/kit/screen/tips_word_manager.h"
#include "kite/kit/things.h"
#include "kite/manager/activity/greetings.h"
#include "kite/manager/main/guide_manager.h"
#include "kite/manager/main/main_manager.h"
#include "kite/manager/role/role_manager.h"
#include "kite/message/world/world.h"
#include "kite/rule/world/raid.h"
#include "sdk/sdk_manager.h"

namespace kite {

using namespace GameDef;

namespace {

constexpr int speedUpSound = 20008, homeSound = 20021;

int winSound(std::int32_t kind) {
  constexpr int pirates = 20022, mine = 20023, other = 20024;
  if (getInviteType(kind) == InviteToPirate) return pirates;
  return kind == TROOP_RES || kind == TROOP_MANOR_KUANG ? mine : other;
}

// Only gathering troops can be finished; one on the march is not, whatever its values say. A manor
// mine that is over counts at once, before any amounts are compared.
bool isFinished(const TaskTroopInfo& troop) {
  if (troop.type == TROOP_MANOR_KUANG_GATHER && troop.isGatherOver == 1) return true;
  // Servers round its time up, so what is full seems to gather for up to a second more.
  const bool isFull = troop.valueCur >= troop.valueMax;
  return isGathering(troop) && (isFull || getTroopValue(troop).left <= 0);
}

bool isGuard(const TaskTroopInfo& troop) {
  return troop.type == TROOP_GUARD || troop.type == TROOP_GUARDING;
}

// Turns amounts into seconds by dividing by the speed. A gatherer with valueSpeed 600 gets 10 a
// second; with 1000 of 6000 gathered at its start time and 100 seconds gone, 4000 are left, so the
// bar shows 400 of 600 seconds.
MainQueue queueOf(const TaskTroopInfo& troop) {
  const auto [speed, total, left] = getTroopValue(troop);
  // A speed of 0 would otherwise divide by zero.
  const double perSecond = speed > 0 ? speed : 1;
  MainQueue queue{.icon = isGathering(troop)           ? "mining"
                          : troop.type == TROOP_RETURN ? "return-arrow"
                                                       : "crossed-swords",
                  .leftTime = {fitted<std::int64_t>(std::ceil(std::max(0.0, left) / perSecond))},
                  .totalTime = std::max<std::int64_t>(1, fitted<std::int64_t>(total / perSecond)),
                  .color = look::BarKind::Green,
                  .tapped = [] { open(ArmyMod{.tabId = marchesTab}); }};
  // The finished test goes first: a gatherer with a total of 1 and nothing left would otherwise
  // pass for a stationed troop, which getTroopValue marks with just that pair.
  if (isFinished(troop)) {
    queue.ready = getLang(troop.isGatherOver == 1 ? "world_queue_exhausted" : "world_queue_loaded");
  } else if (total == 1 && left == 0) {
    queue.ready = getLang("world_queue_stationed");
  }
  return queue;
}

}  // namespace

bool isGathering(const TaskTroopInfo& troop) {
  return troop.type == TROOP_GATHER || troop.type == TROOP_IN_TRADE ||
         troop.type == TROOP_MANOR_KUANG_GATHER;
}

TroopValue getTroopValue(const TaskTroopInfo& troop) {
  // Gathering speeds are per minute, the others per second.
  const double speed = double(troop.valueSpeed) / (isGathering(troop) ? 60 : 1);
  // A time of 0 means that no clock is running, so nothing has elapsed.
  const double elapsed = troop.time == 0 ? 0 : getServerTime() - double(troop.time);
  const double total = double(troop.valueMax), rest = total - double(troop.valueCur);
  if (troop.isFake) return {speed, total, rest - elapsed};
  switch (troop.type) {
    case TROOP_MANOR_KUANG_GATHER:
      // A mine that is over no longer follows the clock, and `left` carries the amount gathered
      // instead of the amount missing. That is why isFinished looks at the flag before it looks at
      // `left`. A mine still worked falls through to the other gatherers.
      if (troop.isGatherOver == 1) return {speed, total, double(troop.valueCur)};
      [[fallthrough]];
    case TROOP_FIGHT:
    case TROOP_ATTACK:
    case TROOP_ROBBER_FIGHT:
    case TROOP_ROBBER_ATTACK:
    case TROOP_IN_TRADE:
    case TROOP_GATHER:
      return {speed, total, rest - elapsed * speed};
    case TROOP_GUARDING:
    case TROOP_FIGHT_CITY:
    case TROOP_MANOR_FIGHT:
    case TROOP_JUDIAN_ATTACK:
      // Total 1 with 0 left marks a troop that stays where it is; queueOf recognizes this pair.
      return {speed, 1, 0};
    case TROOP_WORLD_BOSS:
      return {1, double(troop.totalTime), troop.remainTime.left()};
    default:
      if (troop.isGarrison == 1 && troop.id == 0) return {speed, 1, 0};
      // Here the values are seconds. They are multiplied by the speed because queueOf divides by
      // it again: total 300, speed 2 and 100 seconds gone give 600 and 400, which become 200 of
      // 300 seconds.
      return {speed, total * speed, (rest - elapsed) * speed};
  }
}

void Marches::registerAll() {
  on<MapViewPlayerRsp>([this](auto& view) { replaceLines(view.xingJunList); });
  on<XingJunNotify>([this](auto& push) { mergeLines(push.xingJunList); });
  on<TaskTroopRsp>(&Marches::onTroops, [this] { showQueues(); });
  on<TaskTroopNotify>(&Marches::onTroopsChange, [this] { showQueues(); });
  // Bars are computed from server time, so a corrected clock makes the shown ones wrong until they
  // are rebuilt.
  on<EventName::SERVER_TIME_CORRECTED>([this] { showQueues(); });
  on<TaskTroopSpeedUpRsp>([] { the<AudioManager>().playAudio(speedUpSound); });
  on<ArmyBattleResultNotify>([](auto& fight) {
    if (fight.result == 1) the<AudioManager>().playAudio(winSound(fight.type));
  });
  // Explains a shortage of units by those out with troops. If 500 are needed and 300 owned, the
  // tip names 200. With no troop out, or an item that is no unit, the event stays unhandled for
  // others to answer.
  on<EventName::ITEM_SHORT>([this](auto& missing) {
    const bool areAllHome = _session->troops.empty() && (!*_garrison || (*_garrison)->id == 0);
    if (missing.handled || areAllHome || !config<WuQiCfg>().find(missing.itemId)) return;
    const Thing unit = itemThing(missing.itemId);
    if (missing.needed <= unit.owned) return;
    showTip("army_unitsAway", unit.name, grouped(missing.needed - unit.owned));
    missing.handled = true;
  });
  askAt(When::Entry, TaskTroopReq{});
}

// Finds ended lines by elimination: all former lines start as ended, and each one received again
// is taken off. If A and B were held and B and C arrive, DELETE_XING_JUN carries A. A received
// line without time left is skipped, so it ends too if it was held.
void Marches::replaceLines(const std::vector<XingJunInfo>& lines) {
  auto former = std::exchange(_session->lines, {});
  for (const auto& line : lines) {
    if (line.remainTime.sent <= 0 || line.type == TROOP_WORLD_BOSS) continue;
    _session->lines[{line.playerId, line.teamId}] = line;
    former.erase({line.playerId, line.teamId});
  }
  EventName::DELETE_XING_JUN ended;
  for (auto& [key, line] : former) ended.lines.push_back(std::move(line));
  if (!ended.lines.empty()) dispatchEvent(ended);
}

// Unlike replaceLines, lines not named here stay. A sent time of 0 ends a line, which is reported
// even if it was not held.
void Marches::mergeLines(const std::vector<XingJunInfo>& lines) {
  EventName::DELETE_XING_JUN ended;
  for (const auto& line : lines) {
    if (line.type == TROOP_WORLD_BOSS) continue;  // BossLines chooses among these
    if (line.remainTime.sent != 0) {
      _session->lines[{line.playerId, line.teamId}] = line;
    } else {
      _session->lines.erase({line.playerId, line.teamId});
      ended.lines.push_back(line);
    }
  }
  if (!ended.lines.empty()) dispatchEvent(ended);
}

// The garrison troop never enters the troop map, so lists and counts of troops leave it out. The
// name is set on the message's own record before it is copied.
void Marches::store(TaskTroopInfo& troop) {
  troop.targetName = nameOf(troop.targetId, troop.targetName);
  if (troop.isGarrison == 1) {
    *_garrison = troop;
  } else {
    if (!isFinished(troop)) _session->announced.erase(troop.id);  // repairs can make room for more
    _session->troops[troop.id] = troop;
  }
}

void Marches::onTroops(TaskTroopRsp& answer) {
  constexpr double watchInterval = 3;
  for (auto& troop : answer.troopList) store(troop);
  // store picks the slot by this flag, so it is set here whatever the server sent.
  answer.garrisonTroop.isGarrison = 1;
  store(answer.garrisonTroop);
  // The watch starts only when the troops are known, so that its first look finds those that
  // finished before this login.
  addCaller(
      "WorldManager:autoCheckHasGatherComplete", [this] { announceGathered(); }, 0, watchInterval,
      0);
}

// Deletions come before the stores, so a troop named in both lists ends up held. Removed records
// are moved into deleteInfo, with isSpeed telling whether the player sped them up.
void Marches::onTroopsChange(TaskTroopNotify& push) {
  bool cameHome = false;
  for (const auto id : push.deleteList) {
    const bool wasSpedUp = _session->spedUp.erase(id) > 0;
    _session->announced.erase(id);
    // The slot is emptied by zeroing the id and not by resetting the optional, because
    // hasFreeGarrisonTroop takes an id of 0 as free and a missing value as not yet known.
    if (auto& garrison = *_garrison; garrison && garrison->id == id)
      garrison->id = garrison->type = 0;
    auto held = _session->troops.extract(id);
    if (!held) continue;
    held.mapped().isSpeed = wasSpedUp;
    cameHome |= held.mapped().type == TROOP_RETURN;
    push.deleteInfo->push_back(std::move(held.mapped()));
  }
  // Played once, however many troops return in one push.
  if (cameHome) the<AudioManager>().playAudio(homeSound);
  for (auto& troop : push.troopList) store(troop);
}

std::vector<TaskTroopInfo> Marches::getTroopsByDeparture() const {
  std::vector<TaskTroopInfo> troops;
  for (const auto& [id, troop] : _session->troops) troops.push_back(troop);
  // Troops that left at the same moment keep the order of their ids, so their bars don't swap
  // places.
  std::ranges::stable_sort(troops, {}, &TaskTroopInfo::departureTime);
  return troops;
}

const TaskTroopInfo* Marches::findTroop(std::int64_t id) const {
  if (const auto found = _session->troops.find(id); found != _session->troops.end())
    return &found->second;
  const auto& garrison = *_garrison;
  // A free garrison slot has id 0, so a search for 0 must not find it.
  return id != 0 && garrison && garrison->id == id ? &*garrison : nullptr;
}

bool Marches::hasFreeGarrisonTroop() const {
  return the<RoleManager>().getLevel() >= garrisonSlotLevel && *_garrison && (*_garrison)->id == 0;
}

int Marches::getSelfGarrisonCount() const {
  int count = *_garrison && isGuard(**_garrison);
  for (const auto& [id, troop] : _session->troops) count += isGuard(troop);
  return count;
}

bool Marches::isAttackingPirate(std::int32_t pos) const {
  return std::ranges::any_of(_session->troops, [pos](auto& each) {
    const auto kind = each.second.type;
    return each.second.targetPos == pos &&
           (getInviteType(kind) == InviteToPirate || kind == TROOP_MONSTER);
  });
}

bool Marches::isMarchingToMine(std::int32_t pos, std::int32_t mapId) const {
  return std::ranges::any_of(_session->troops, [=](auto& each) {
    const auto& troop = each.second;
    return troop.targetPos == pos && troop.mapId == mapId &&
           (troop.type == TROOP_RES || troop.type == TROOP_MANOR_KUANG);
  });
}

bool Marches::isAttackingJTYanxiBoss() const {
  return std::ranges::any_of(_session->troops,
                             [](auto& each) { return each.second.type == TROOP_YANXI; });
}

// If troops 3, 5 and 8 are finished and 3 was announced, this returns 5; once all were announced
// it returns 8, the last. announceGathered depends on this order.
std::optional<std::int64_t> Marches::hasGatherComplete() const {
  std::optional<std::int64_t> finished;
  for (const auto& [id, troop] : _session->troops) {
    if (!isFinished(troop)) continue;
    if (!_session->announced.contains(id)) return id;
    finished = id;
  }
  return finished;
}

void Marches::announceGathered() {
  constexpr std::int64_t lastBeginnerLevel = 20;
  int finished = 0;
  // Each pass marks one new troop. When none is left, an announced id comes back, the insert fails
  // and the loop ends: with 3 and 5 newly finished it stops at the third look with a count of 2.
  for (auto id = hasGatherComplete(); id && _session->announced.insert(*id).second;
       id = hasGatherComplete())
    ++finished;
  // The offline report has told of those that finished while the player was away.
  const bool wasOnline = std::exchange(_session->hasLooked, true);
  // hasLooked is already set here, so a first look that finds nothing still counts as the first.
  if (finished == 0) return;
  showQueues();
  if (wasOnline && the<GuideManager>().getCurGuideId() == -1 &&
      the<RoleManager>().getLevel() <= lastBeginnerLevel && !isAbroad() &&
      !the<sdk::SDKManager>().isIosReviewServer())
    openWhenFree(typeName<AssistantInfoMod>(), [] { open(AssistantInfoMod{.tipType = 1}); });
  while (finished-- > 0) dispatchEvent(EventName::GATHER_COMPLETE{});
}

// The id is remembered only if the request really went out; onTroopsChange uses it up when the
// troop is removed.
void Marches::reqSpeedUpTroop(std::int64_t id) {
  const auto* troop = findTroop(id);
  if (requestOnce<TaskTroopSpeedUpRsp>(TaskTroopSpeedUpReq{id, troop ? troop->type : 0}, id))
    _session->spedUp.insert(id);
}

// Hands over the complete list each time, even an empty one, so that bars of troops that are gone
// don't linger.
void Marches::showQueues() const {
  constexpr int placeOfMarches = 9;
  std::vector<MainQueue> queues;
  for (const auto& troop : getTroopsByDeparture()) queues.push_back(queueOf(troop));
  the<MainManager>().showQueues(placeOfMarches, std::move(queues));
}

}  // namespace kite
