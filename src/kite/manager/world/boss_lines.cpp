/*
 * Messages about the boss and about marches are merged into one map of shown lines, keyed by
 * player, and events tell listeners to draw again. When the fight begins, made-up lines fill the
 * map up to the limit. The marches that the server lists are kept apart, sorted by distance, and
 * copied into the shown map as far as places allow. The player's own line takes a separate path
 * through showOwn(), and end() empties the shown map.
 */
#include "kite/manager/world/boss_lines.h"

#include "kite/core/random.h"
#include "kite/event/world/map.h"
#include "kite/kit/angles.h"
#include "kite/kit/world_pixels.h"
#include "kite/manager/role/role_manager.h"
#include "kite/rule/world/tile_map.h"

namespace kite {

using namespace EventName;
using namespace GameDef;

static std::int64_t ownId() { return the<RoleManager>().getRoleId(); }

void BossLines::registerAll() {
  on<WorldBossMapInfoNotify>(&BossLines::onState);
  on<MapViewPlayerRsp>([this](auto& view) {
    if (mapOf(view.mapId) == WorldMap) onMarches(view.xingJunList, Handover::Whole);
  });
  on<XingJunNotify>([this](auto& push) { onMarches(push.xingJunList, Handover::Changes); });
  on<WorldBossTroopRsp>([this](auto& answer) {
    // Erased first, so an answer without remaining time leaves no own line behind. The request
    // counts as answered either way.
    _session->shown.erase(ownId());
    if (answer.info.remainTime.sent != 0) showOwn(answer.info);
    _kept->isRequested = true;
    dispatchEvent(WORLD_BOSS_TROOP_CHANGE{});
  });
  on<WorldBossTroopNotify>([this](auto& push) {
    // Taking the entry out of the map lets the event carry the former line while listeners already
    // find it gone.
    if (auto former = _session->shown.extract(ownId()))
      dispatchEvent(WORLD_BOSS_DELETE_XING_JUN{{former.mapped()}});
    if (push.info.remainTime.sent == 0) return;
    showOwn(push.info);
    dispatchEvent(WORLD_BOSS_TROOP_CHANGE{});
  });
  on<WORLD_BOSS_OVER>(&BossLines::end);
}

void BossLines::onState(WorldBossMapInfoNotify& push) {
  constexpr std::int32_t fighting = 2;
  // The exchange stores the new state and yields the old one, so a repeated push stops here. Going
  // from 1 to 2 fills the lines once; a second 2 adds nothing.
  if (std::exchange(_session->actState, push.actState) == push.actState) return;
  dispatchEvent(WORLD_BOSS_ACT_CHANGE{push.actState});
  if (push.actState != fighting) return;
  createBossTroop(BOSS_LINE_COUNT);
  dispatchEvent(WORLD_BOSS_TROOP_CHANGE{});
}

// The player's own march comes by messages of its own.
void BossLines::onMarches(const std::vector<XingJunInfo>& lines, Handover handover) {
  std::vector<XingJunInfo> marches;
  std::ranges::copy_if(lines, std::back_inserter(marches), [](auto& line) {
    return line.type == TROOP_WORLD_BOSS && line.playerId != ownId();
  });
  // An empty set of changes must not go further, since setWorldBossXingJun() takes it as the end
  // of every line. It arises easily, when a push holds nothing but other kinds of troops. An empty
  // whole list still matters while former marches are listed.
  if (marches.empty() && (handover == Handover::Changes || _kept->listed.empty())) return;
  setWorldBossXingJun(std::move(marches), handover);
  dispatchEvent(WORLD_BOSS_TROOP_CHANGE{});
}

// Overwrites identity, corps, start and target with the player's present data, whatever the
// message held. Sends no event; the callers do that.
void BossLines::showOwn(XingJunInfo line) {
  line.playerId = ownId();
  line.teamId = 0;
  line.type = TROOP_WORLD_BOSS;
  line.startPos = std::int32_t(role().zuoBiao);
  line.targetPos = WORLD_BOSS_POS;
  line.junTuanId = role().junTuanId;
  _session->shown[ownId()] = std::move(line);
}

void BossLines::end() {
  WORLD_BOSS_DELETE_XING_JUN ended;
  // The map is emptied before the events go out, so listeners that read it find no lines.
  for (auto& [id, line] : std::exchange(_session->shown, {})) ended.lines.push_back(line);
  // Back at 0, a later push of the fighting state counts as a change and fills the lines again.
  _session->actState = 0;
  dispatchEvent(ended);
  dispatchEvent(WORLD_BOSS_TROOP_CHANGE{});
  _kept->isRequested = false;
}

XingJunInfo BossLines::getBossTroopInfo() {
  // Ten digits do not fit into 32 bits, hence the wide player id.
  const auto playerId = random(1'000'000'000, 9'999'999'999);
  const auto seconds = random(20, 70), distance = random(3000, 10000), angle = random(0, 360);
  const auto start = getPointByDistanceAndAngle(WorldUtil::numToPix(WORLD_BOSS_POS),
                                                double(distance), double(angle));
  // The random point may lie beyond the edge, so it is moved to the nearest tile on the map.
  // Distance and angle are applied in pixels before that.
  const auto [x, y] = tileMap().nearestOnMap(WorldUtil::pixToTile(start));
  return {.playerId = playerId,
          .startPos = WorldUtil::tileToNum(x, y),
          .targetPos = WORLD_BOSS_POS,
          .type = TROOP_WORLD_BOSS,
          .remainTime = {seconds},
          .totalTime = seconds};
}

void BossLines::createBossTroop(std::size_t count) {
  // Stops at whichever comes first, the count or the limit: with 28 lines shown and a count of 5,
  // two are added.
  for (; count > 0 && _session->shown.size() < BOSS_LINE_COUNT; --count) {
    const auto line = getBossTroopInfo();
    _session->shown[line.playerId] = line;
  }
}

void BossLines::deleteBossTroop(std::int64_t playerId, Replace replace) {
  _session->shown.erase(playerId);
  // Without a replacement no event is sent from here, so the caller has to announce the change
  // itself.
  if (replace == Replace::No) return;
  createBossTroop(1);
  dispatchEvent(WORLD_BOSS_TROOP_CHANGE{});
}

void BossLines::setWorldBossXingJun(std::vector<XingJunInfo> marches, Handover handover) {
  for (auto& march : marches) {
    march.remainTime = {march.remainTime.sent};
    march.type = TROOP_WORLD_BOSS;
    march.teamId = 0;
  }
  if (handover == Handover::Whole) {
    for (const auto& former : _kept->listed)
      if (former.playerId != ownId()) _session->shown.erase(former.playerId);
    _kept->listed = std::move(marches);
    // showListed() does not overwrite a line that is already shown, so the old ones have to go
    // first for new data to appear.
    for (const auto& march : _kept->listed) _session->shown.erase(march.playerId);
    // Counting from 0 gives the listed marches their places regardless of lines that are still
    // shown.
    showListed(0);
  } else if (marches.empty()) {
    _session->shown.clear();
    dispatchEvent(WORLD_BOSS_DELETE_XING_JUN{std::exchange(_kept->listed, {})});
  } else {
    applyChanges(marches);
    showListed(_session->shown.size());
  }
}

void BossLines::applyChanges(const std::vector<XingJunInfo>& marches) {
  auto& listed = _kept->listed;
  WORLD_BOSS_DELETE_XING_JUN ended;
  // Walks backward, so if a player occurs twice, the record that comes first in the message is the
  // one that stays.
  for (auto march = marches.rbegin(); march != marches.rend(); ++march) {
    const auto held = std::ranges::find(listed, march->playerId, &XingJunInfo::playerId);
    if (held != listed.end()) {
      ended.lines.push_back(*held);
      _session->shown.erase(held->playerId);
      listed.erase(held);
    }
    // A total time of 0 only removes. Otherwise the march is added anew, even if its former
    // version was just reported as ended.
    if (march->totalTime != 0) listed.push_back(*march);
  }
  dispatchEvent(ended);
}

void BossLines::showListed(std::size_t count) {
  std::ranges::stable_sort(_kept->listed, {}, [](auto& march) {
    return WorldUtil::squaredDistance(march.startPos, march.targetPos);
  });
  for (const auto& march : _kept->listed) {
    // Skips instead of stopping, because the player's own march may come later and is exempt from
    // the limit.
    if (march.playerId != ownId() && count >= BOSS_LINE_COUNT) continue;
    // Adds 1 only if the line is new: from 29, one more player fills the last place, while one
    // already shown takes none.
    count += _session->shown.emplace(march.playerId, march).second;
  }
}

}  // namespace kite
