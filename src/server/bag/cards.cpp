/*
 * Applies the items that do something other than hold goods: moves of the base, boosts, portraits,
 * a VIP trial, and uses that other code registers by item id. useCard() tells its caller whether
 * it handled the item, so that the rest can be opened as packages. Week cards go through their own
 * request, which gives the first day and leaves the others to a timer that calls payDays() again.
 */
#include "server/bag/cards.h"

#include "kite/core/clashes.h"
#include "kite/message/ship/ship.h"
#include "kite/rule/activity/special/ids.h"
#include "kite/rule/bag/item.h"
#include "kite/rule/role/pictures.h"
#include "server/answer.h"
#include "server/bag/bag.h"
#include "server/calendar.h"
#include "server/commander/commander.h"
#include "server/pay.h"
#include "server/role/settings.h"
#include "server/rows.h"
#include "server/service/vip.h"
#include "server/world/map.h"

namespace server {
namespace {

using namespace GameDef;

constexpr std::int32_t permitBuff = 20601;
constexpr auto weekCard = "weekCard";
constexpr double day = 86400;

struct WeekCards {
  struct Card {
    std::int32_t daysLeft = 0;
    double next = 0;  // when it brings something again
  };
  std::map<std::int32_t, Card> byItem;
};

// Pays for every day, also those on which the server was off.
void payDays(Player& p, std::int64_t itemId) {
  auto& card = p.get<WeekCards>().byItem[std::int32_t(itemId)];
  // The due time moves on by whole days from the last one, not from now, so a late payment does
  // not shift the schedule. With 3 days left, next at 100000 and now at 200000, it pays at 100000
  // and 186400, then waits for 272800 with 1 day left.
  for (; card.daysLeft > 0 && card.next <= p.world.now; --card.daysLeft, card.next += day)
    giveContents(p, std::int32_t(itemId));
  if (card.daysLeft > 0) p.later(card.next - p.world.now, weekCard, itemId);
}

std::map<std::int32_t, std::function<void(Player&)>>& ownUses() {
  static std::map<std::int32_t, std::function<void(Player&)>> all;
  return all;
}

// A portrait item needs a package whose first entry is the id of the picture.
const TouXiangCfg& portraitIn(const DaoJbiaoCfg& item) {
  return requiredRow<TouXiangCfg>(config<DaoJlibaoCfg>().find(item.id)->item_list.at(0).id);
}

std::int32_t weekCardOf(std::int32_t number) {
  for (const auto& item : config<DaoJbiaoCfg>())
    if (item.itemType == ITEM_TYPE_WEEK_CARD && item.specialType == number) return item.id;
  refuse(Code::Impossible);
}

const Feature cards([] {
  // The first day comes at once; a second card makes the week longer.
  answer<ActZkYkUseReq>([](Player& p, auto& m) {
    constexpr std::int32_t fromBag = 3;
    const auto* activity = config<Act_12101Cfg>().find(1);
    if (!activity || m.type != fromBag) refuse(Code::Impossible);
    const auto itemId = weekCardOf(m.index);
    take(p, itemId, 1);
    giveContents(p, itemId);
    auto& card = p.get<WeekCards>().byItem[itemId];
    // Only a card that has run out gets a new due time. A running one keeps its own, and just
    // gains days.
    if (card.daysLeft == 0) card.next = p.world.now + day;
    // One less, as that day was given above. A card of 7 days leaves 6, and a second one used at
    // once makes that 12.
    card.daysLeft += required(activity->day, std::size_t(m.index) - 1) - 1;
    // A new card is not due yet, so for it this only sets the timer.
    payDays(p, itemId);
    return ActZkYkUseRsp{1, m.type};
  });
  due(weekCard, payDays);
});

}  // namespace

void onItemUse(std::int32_t itemId, std::function<void(Player&)> handler,
               std::source_location where) {
  claimName("use of item " + std::to_string(itemId), placeText(where));
  ownUses()[itemId] = std::move(handler);
}

bool hasOwnUse(std::int32_t itemId) { return ownUses().contains(itemId); }

bool hasSparePortrait(Player& p, std::int32_t itemId) {
  const auto* item = config<DaoJbiaoCfg>().find(itemId);
  if (!item || item->itemType != ITEM_TYPE_PORTRAIT) return false;
  // One item is kept back as long as the picture is not owned: with the picture a single item is
  // spare, without it two are needed.
  return owned(p, NeedKind::Item, itemId) > (ownsPicture(p, portraitIn(*item).id) ? 0 : 1);
}

bool useCard(Player& p, const DaoJbiaoCfg& item, std::int64_t count) {
  const bool toCorps = item.id == ITEM_MIGRATE_TEAM || item.id == ITEM_MIGRATE_TEAM_LIMIT_LV;
  if (toCorps || item.id == ITEM_MIGRATE_RANDOM) {
    if (!basePos(p.state(), WorldMap) || (toCorps && p.role.junTuanId == 0))
      refuse(Code::Impossible);
    p.role.zuoBiao = toCorps ? freeTileByCorps(p) : randomFreeTile(p.world);
    p.push(BaseRelocateRsp{std::int32_t(p.role.zuoBiao), WorldMap});
  } else if (const auto own = ownUses().find(item.id); own != ownUses().end()) {
    // Registered uses are looked up before the item's type, so they take precedence over the
    // boosts and portraits below.
    own->second(p);
  } else if (item.id == ITEM_VIP_TIYANKA) {
    beginVipTrial(p);
  } else if (item.itemType == ITEM_TYPE_BOOST) {
    if (item.specialType == shieldBuff) checkOwnAttacks(p, WorldMap);
    if (item.specialType == permitBuff && isRunning(p.world, YYHD_ACT_12181_ID))
      refuse(Code::PermitInVain);
    addBuff(p, item.specialType);
  } else if (item.itemType == ITEM_TYPE_PORTRAIT) {
    const auto& picture = portraitIn(item);
    // The kind of picture selects the field of the role, so the portrait is put on at once as well
    // as granted.
    p.role.*pictureAttribute(picture.kind) = picture.id;
    grantPicture(p, picture.id);
  } else if (item.itemType == ITEM_TYPE_WEEK_CARD || item.id == ITEM_NEWPLAYER) {
    refuse(Code::Impossible);  // they have requests of their own
  } else {
    return false;
  }
  // Packages have left by now, so they can be opened several at a time, while a card is used
  // singly.
  if (count != 1) refuse(Code::Impossible);
  return true;
}

}  // namespace server
