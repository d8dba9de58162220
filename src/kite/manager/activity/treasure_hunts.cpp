/*
 * Links the hunts of activities with the map and answers what the treasure window asks.
 * hearHunts() stores the monsters in the session and writes draw answers into the activity's icon
 * info, which getFreeTreasureCount() and getLevelUpBool() read back. Costs and prizes come from
 * one of two tables, chosen by kind.
 */
#include "kite/config/service/shop.h"
#include "kite/event/world/map.h"
#include "kite/kit/screen/gain.h"
#include "kite/manager/activity/activity_manager.h"
#include "kite/manager/activity/activity_services.h"
#include "kite/rule/activity/game/hunts.h"
#include "kite/rule/activity/game/ids.h"
#include "kite/rule/activity/ids.h"
#include "kite/rule/activity/special/ids.h"

// The monsters and treasures that activities let the player hunt.
namespace kite {
namespace {

using namespace GameDef;

ActivityManager& activities() { return the<ActivityManager>(); }

activity::Cell treasureTable(int kind) {
  return activity::activityTable(kind == 1 ? "TanBaoputongCfg" : "TanBaogaojiCfg");
}

// The icon's param selects the row. Without icon info the result is a default cell, so callers
// need no check of their own.
activity::Cell treasureRow(int kind) {
  const auto* hunt = activities().getActIconInfo(ACTIVITY_TRES_ID);
  return hunt ? treasureTable(kind)[hunt->param] : activity::Cell();
}

// The hunt that the monster belongs to; 0: none that is on.
std::int32_t huntOf(std::int64_t monster) {
  constexpr std::int32_t hunts[] = {YYHD_QQXH_ACT, YYHD_ACT_12090_ID, YYHD_ACT_12093_ID,
                                    YYHD_ACT_12150_ID};
  // The first running hunt that claims the monster wins, so the order of the array matters if two
  // would claim it.
  for (const auto hunt : hunts)
    if (activities().isRunning(hunt) &&
        activity::belongsTo(activities().stateOf(hunt), fitted<std::int32_t>(double(monster))))
      return hunt;
  return 0;
}

}  // namespace

void ActivityServices::hearHunts() {
  on<ActMonsterListNotify>([this](auto& list) {
    // Only an empty list clears the store. Any other list is merged by position: with 5 and 9
    // stored, a list that holds just 9 renews 9 and keeps 5.
    if (list.monterList.empty()) _session->monsters.clear();
    for (const auto& monster : list.monterList) _session->monsters[monster.pos] = monster;
  });
  on<ActMonsterTimesRsp>(set(_session->monsterRewardsLeft, &ActMonsterTimesRsp::times));
  on<EventName::MAP_RING_OPENED>([](auto& thing) {
    // An id is looked up only for a monster; anything else on the map counts as hunt 0 and sends
    // no request.
    const auto hunt = thing.type == TROOP_MONSTER ? huntOf(thing.id) : 0;
    if (hunt != 0) activities().reqActInfoReq(hunt);
  });
  on<EventName::HUNT_FACTS>([](auto& hunts) {
    hunts.hunt = huntOf(hunts.monster);
    // The answer is written into the event itself. Without details of the hunt, rewardsLeft keeps
    // the value it came with.
    if (const auto* hunt = activities().getActivityDetailInfo(hunts.hunt))
      hunts.rewardsLeft = hunt->id == YYHD_ACT_12150_ID ? hunt->param2 : hunt->param1;
  });
  on<ActTresWeaponDrawRsp>(
      [](auto& draw) {
        auto* hunt = activities().changeIcon(ACTIVITY_TRES_ID);
        // Only a draw of type 0 carries over the number of free draws.
        if (hunt && draw.drawType == 0) hunt->num = draw.freeTimes;
      },
      received());
  on<ActTresWeaponStatusRsp>([](auto& answer) {
    if (auto* hunt = activities().changeIcon(ACTIVITY_TRES_ID)) hunt->status = answer.status;
  });
}

std::vector<ActMonster> ActivityServices::getMonsterList() const {
  std::vector<ActMonster> list;
  for (const auto& [pos, monster] : _session->monsters) list.push_back(monster);
  // Highest id first; monsters with equal ids keep the order they have in the session.
  std::ranges::stable_sort(list, std::greater(), &ActMonster::id);
  return list;
}

std::int32_t ActivityServices::getFreeTreasureCount() {
  return activities().stateOf(ACTIVITY_TRES_ID).icon.num;
}

bool ActivityServices::getLevelUpBool() {
  return activities().stateOf(ACTIVITY_TRES_ID).icon.status == 2;
}

ActivityServices::TreasureCost ActivityServices::getTreasureCost(int kind) {
  constexpr std::int64_t usualPrice = 15;
  // The cost is read from row 0, not from the row that the icon's param selects for the prizes. If
  // the shop has no row for the coin, the usual price applies: 10 coins then give {150, 10}.
  const auto coins = treasureTable(kind)[0]["xingyungbi"].number();
  const auto* sold = config<ShopCfg>().find(ITEM_LUCKY_COIN);
  return {coins * (sold ? sold->price : usualPrice), coins};
}

std::vector<ItemCount> ActivityServices::getRewardByDayAndIndex(int kind) {
  return treasureRow(kind)["show"].items();
}

std::set<std::int32_t> ActivityServices::getShowEffectByIndex(int kind) {
  std::set<std::int32_t> ids;
  for (const auto& item : treasureRow(kind)["award_chuanwen"].items()) ids.insert(item.id);
  return ids;
}

}  // namespace kite
