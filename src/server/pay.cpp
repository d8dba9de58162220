/*
 * Looks up what a player has of anything a step can ask for, and takes the price of that step.
 * Both ways of paying compare the needs with owned(): pay() can put gold in place of a shortage,
 * while buyAndPay() first buys the missing things and then pays in full.
 */
#include "server/pay.h"

#include "kite/core/find.h"
#include "kite/message/bag/bag.h"
#include "kite/message/build/build.h"
#include "kite/message/campaign/fight.h"
#include "kite/rule/bag/item.h"
#include "kite/rule/commander/commander.h"
#include "kite/rule/role/role.h"
#include "kite/rule/service/mall.h"
#include "server/armory/armory.h"
#include "server/bag/bag.h"
#include "server/build/base.h"
#include "server/build/research.h"
#include "server/campaign/chapter.h"
#include "server/commander/commander.h"

namespace server {

using namespace kite;

std::int64_t owned(Player& p, NeedKind kind, std::int32_t id) {
  switch (kind) {
    case NeedKind::Level:
      if (id == PlayerLevel) return levelOf(p.role);
      if (id == MilitaryRank) return p.role.junXian;
      // An id that is none of the three named levels is taken as a building.
      return id == PrestigeLevel ? p.role.shengWangLv : buildingLevel(p, id);
    case NeedKind::Weapon: {
      const auto* amount = findIn(p.read<Armory>().stock, id);
      return amount ? *amount : 0;
    }
    case NeedKind::Chapter:
      // Gives 1 for a passed chapter and 0 otherwise.
      return isPassed(p.read<Campaign>().chapters, id);
    case NeedKind::Skill: {
      if (isTechnology(id)) return techLevel(p.state(), id);
      const auto& skills = p.read<Commander>().skills;
      return skills.contains(id) ? levelOf(skills.at(id)) : 0;
    }
    case NeedKind::Item:
    case NeedKind::Resource:
      break;
  }
  if (id == GameDef::ITEM_JUNTUAN_GONGXIAN) return p.read<Contribution>().points;
  if (const auto* resource = resourceItem(id)) return p.role.*resource->attribute;
  std::int64_t sum = 0;
  // Stacks add up: 30 and 12 make 42. Places that hold another item count as 0.
  for (const auto& [pos, item] : placesOf(p, id)) sum += item.itemId == id ? item.count : 0;
  return sum;
}

Owner ownerOf(Player& p) {
  return [&p](NeedKind kind, std::int32_t id) { return owned(p, kind, id); };
}

// What a player is told who lacks this.
static std::int32_t shortageOf(const Need& need) {
  if (const auto* resource = resourceItem(need.id)) return resource->shortage;
  return need.kind == NeedKind::Item     ? Code::TooFew
         : need.kind == NeedKind::Weapon ? Code::TooFewUnits
                                         : Code::NotAllowed;
}

std::vector<ItemCount> pay(Player& p, const Needs& needs, Pay how) {
  const auto short_ = missing(needs, ownerOf(p));
  const auto gold = goldFor(short_);
  // Nothing has been taken yet, so a refusal leaves the player's goods whole. The first shortage
  // decides the message.
  if (!short_.empty() && (how == Pay::Items || !gold)) refuse(shortageOf(short_.front()));
  std::vector<ItemCount> taken;
  if (*gold > 0) taken.push_back({GameDef::ITEM_GOLD, *gold});
  for (const auto& [kind, id, amount] : needs) {
    // Levels and skills are conditions and are not used up. The comparison relies on the order of
    // the values in NeedKind.
    if (kind < NeedKind::Weapon || kind == NeedKind::Skill) continue;
    // If 10 are needed and the player has 7, those 7 are taken and the gold covers the other 3.
    taken.push_back({id, std::min(amount, owned(p, kind, id))});
  }
  for (const auto& [id, amount] : taken) take(p, id, amount);
  return taken;
}

void buyAndPay(Player& p, const Needs& needs) {
  const auto short_ = missing(needs, ownerOf(p));
  // An empty price compares as less than 0, so nothing is bought and pay() refuses the shortage.
  if (const auto gold = mallPrice(short_); gold > 0) {
    take(p, GameDef::ITEM_GOLD, *gold);
    for (const auto& need : short_) give(p, need.id, need.count);
  }
  pay(p, needs);
}

}  // namespace server
