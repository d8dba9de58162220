/*
 * Plays the server's part for the guides by filling its message types on the device and
 * dispatching them as events. A march of the player takes two messages, one for the troop list and
 * one for the line on the map, and removal withdraws both. The enemy's march has a line alone. The
 * messages that add something carry isFake, which tells it from the real thing.
 */
#include "kite/manager/main/guide_map.h"

#include "kite/manager/role/role_manager.h"
#include "kite/message/world/map.h"

namespace kite {
namespace {

constexpr std::int64_t enemyId = 999999;
constexpr std::int32_t enemyTile = 7008;

// Total and remaining time share the unit of valueMax. The default march, at 3 of 10, shows 7 left
// of 10, and a remaining time of 0 is how removeSelfXingJun ends a line.
void showLine(std::int64_t playerId, const GuideMarch& march, std::int64_t remainTime) {
  dispatchEvent(XingJunNotify{{{.playerId = playerId,
                                .teamId = march.id,
                                .startPos = march.startPos,
                                .targetPos = march.targetPos,
                                .type = GameDef::TROOP_PLAYER,
                                .remainTime = {remainTime},
                                .totalTime = march.valueMax,
                                .hangMuLv = 1,
                                .pause = !march.moves,
                                .isFake = 1}}});
}

constexpr GuideMarch enemyMarch{
    .targetPos = GameDef::NEW_SELF_POS, .startPos = enemyTile, .valueMax = 100};

}  // namespace

void addSelfXingJun(const GuideMarch& march) {
  // A target of 0 means that there is no march to show.
  if (march.targetPos == 0) return;
  // valueSpeed takes the flag as a number: 1 for a moving march, 0 for a standing one.
  TaskTroopInfo troop{.id = march.id,
                      .type = GameDef::TROOP_PLAYER,
                      .targetPos = march.targetPos,
                      .time = std::int64_t(getServerTime()),
                      .valueSpeed = march.moves,
                      .valueMax = march.valueMax};
  troop.valueCur = march.valueCur, troop.isFake = 1;
  dispatchEvent(TaskTroopNotify{.troopList = {troop}});
  showLine(the<RoleManager>().getRoleId(), march, march.valueMax - march.valueCur);
}

// The march built here has the default id 1, and the same id is deleted from the troop list. It
// therefore fits marches that were added without an id of their own.
void removeSelfXingJun(std::int32_t targetPos) {
  showLine(the<RoleManager>().getRoleId(), {targetPos}, 0);
  dispatchEvent(TaskTroopNotify{.deleteList = {GuideMarch{}.id}});
}

// With 1 left of 100, the march appears almost at the player's base.
void addEnemyXingJun() { showLine(enemyId, enemyMarch, 1); }

// Level, power and the like are the role's real ones, while position, name and corps are set for
// the guide.
void changePosToSelf() {
  const Role& own = role();
  MapViewData base{.pos = GameDef::NEW_SELF_POS,
                   .playerId = the<RoleManager>().getRoleId(),
                   .playerName = getLang("guide_16"),
                   .type = GameDef::TROOP_PLAYER,
                   .vip = std::int32_t(own.vip),
                   .lv = std::int32_t(levelOf(own)),
                   .power = own.zhanDouLi,
                   .head = std::int32_t(own.touXiang),
                   .fanRong = own.fanRong};
  base.fanRongMax = own.fanRongMax;
  base.junTuan = getLang("guide_30"), base.junTuanID = 2, base.junXian = 1;
  base.isFake = 1;  // keeps it off the real map
  dispatchEvent(MapViewPlayerNotify{.mapViewDataList = {base}});
}

}  // namespace kite
