/*
 * Runs the adjutants: drawing, composing, upgrading and wearing them, and the strength they add.
 * The bag owns them by position, and an officer only refers to those positions in its
 * adjutantList. Anything that removes an adjutant from the bag must therefore make sure first that
 * no officer wears it. Changes to the bag are pushed to the client by comparing it with its former
 * state, so the methods here don't report them one by one.
 */
#include "server/officer/adjutants.h"

#include "kite/message/officer/adjutant.h"
#include "kite/rule/commander/commander.h"
#include "kite/rule/officer/adjutant.h"
#include "kite/rule/officer/draw.h"
#include "kite/rule/officer/officer.h"
#include "server/activity/draws.h"
#include "server/answer.h"
#include "server/armory/unit_bonus.h"
#include "server/bag/bag.h"
#include "server/deeds.h"
#include "server/officer/officers.h"
#include "server/pay.h"
#include "server/rows.h"
#include "server/weighted.h"

namespace server {

// Today's counters.
struct AdjutantDrawsToday {
  // The draws made today, not those left. The gem and gold counters set the price of the next
  // draw.
  std::int32_t free = 0, gems = 0, gold = 0;
};

namespace {

bool isWorn(Player& p, std::int32_t pos) {
  return std::ranges::any_of(p.read<Officers>().serving,
                             [=](auto& officer) { return wearsAdjutant(officer.second, pos); });
}

GeneralAdjutantUseRsp use(Player& p, const GeneralAdjutantUseReq& m) {
  auto& officer = required(p.get<Officers>().serving, m.id);
  if (m.targetPos < 1 || m.targetPos > adjutantSlots || !p.read<Adjutants>().bag.contains(m.pos))
    refuse(Code::Impossible);
  if (m.type == int(AdjutantUse::Wear)) {
    // An adjutant serves in one slot at a time. To move it, even to another slot of the same
    // officer, the client must take it off first.
    if (officer.qual < adjutantSlotQuality(m.targetPos) || isWorn(p, m.pos))
      refuse(Code::Impossible);
    putAdjutant(officer, m.targetPos, m.pos);
  } else {
    // The client must name the adjutant that is really in the slot, so an outdated request can't
    // take off another one.
    if (adjutantIn(officer, m.targetPos) != m.pos) refuse(Code::Impossible);
    // Positions given out by giveAdjutants start at 1, which leaves 0 free to mean an empty slot.
    putAdjutant(officer, m.targetPos, 0);
  }
  return {m.id, m.type, m.targetPos, m.pos};
}

GeneralAdjutantComposeRsp compose(Player& p, const GeneralAdjutantComposeReq& m) {
  if (std::ssize(m.itemList) != adjutantsToCompose) refuse(Code::Impossible);
  auto& bag = p.get<Adjutants>().bag;
  // 0 until the first ingredient has set the quality that the others must share.
  std::int32_t quality = 0;
  for (const auto pos : m.itemList) {
    const auto* row = config<FuguanCfg>().find(required(bag, pos).itemId);
    if (!row || isWorn(p, pos) || (quality != 0 && row->quality != quality))
      refuse(Code::Impossible);
    quality = row->quality;
    // Erased at once, so that a position listed twice isn't found the second time.
    bag.erase(pos);
  }
  payOfficerCost(p, composePrice(quality), m.useGold == 1 ? Pay::GoldForMissing : Pay::Items);
  did(p, Deed::AdjutantComposed, 1, quality);
  // Ingredients of quality 2 give an adjutant of quality 3. Those of the best quality give another
  // of the best.
  const auto next = std::min(quality + 1, bestAdjutantQuality);
  // Rows of the wanted quality weigh 1 and the others 0, so each adjutant of that quality is
  // equally likely.
  const auto& result =
      pickByWeight(config<FuguanCfg>(), [=](auto& row) { return row.quality == next ? 1 : 0; });
  return {giveAdjutants(p, result.id, 1)};
}

constexpr std::int32_t adjutantWinners = 2;  // the id of this draw's list of winners

std::vector<activity::Prize> allPrizes() {
  std::vector<activity::Prize> prizes;
  // One list serves both kinds of draw, so the gem and gold weights of a row are added: 30 and 10
  // are shown as 40.
  for (const auto& row : config<FuguanCJCfg>())
    prizes.push_back({{row.item_id, row.num}, row.baoshi_weight + row.jinbi_weight});
  return prizes;
}

GeneralAdjutantDrawRsp draw(Player& p, const GeneralAdjutantDrawReq& m) {
  // The draw opens when some serving officer has the quality for the first slot, since an adjutant
  // would be of no use before.
  const bool isOpen = std::ranges::any_of(p.read<Officers>().serving, [](auto& officer) {
    return officer.second.qual >= adjutantSlotQuality(1);
  });
  if (!isOpen || m.drawType < int(StaffDraw::Gems) || m.drawType > int(StaffDraw::FiveGold))
    refuse(Code::Impossible);
  const auto type = StaffDraw(m.drawType);
  auto& counters = p.get<AdjutantDrawsToday>();
  // The first single gold draw of the day is free. It isn't added to the gold counter and so
  // doesn't raise the price of the next one. The draw of five has no free turn.
  if (type == StaffDraw::Gold && counters.free == 0) {
    ++counters.free;
  } else {
    // The price is taken from the counters as they were before this draw, so they may only be
    // raised afterwards.
    pay(p, needsOf({adjutantDrawPrice(type, counters.gems, counters.gold)}));
    (type == StaffDraw::Gems ? counters.gems : counters.gold) += drawsOf(type);
  }

  GeneralAdjutantDrawRsp answer{m.drawType, {}, counters.free, counters.gems, counters.gold};
  const auto weight =
      type == StaffDraw::Gems ? &FuguanCJCfg::baoshi_weight : &FuguanCJCfg::jinbi_weight;
  for (int i = 0; i < drawsOf(type); ++i) {
    const auto& result = pickByWeight(config<FuguanCJCfg>(), weight);
    give(p, result.item_id, result.num);
    noteWin(p, adjutantWinners, {{result.item_id, result.num}});
    // The client is told the row of the draw table, while the player receives the item that the
    // row names.
    answer.itemList.push_back(result.id);
  }
  did(p, Deed::AdjutantDrawn, drawsOf(type));
  return answer;
}

// Adjutants count wherever their officer does.
void addWorn(const State& role, const WeaponFormation& troop, PropertySum& sum) {
  const auto& bag = role.get<Adjutants>().bag;
  if (bag.empty()) return;
  for (const auto& [id, officer] : role.get<Officers>().serving) {
    // Only officers that strengthen this troop lend it their adjutants' bonuses.
    if (!strengthens(id, troop)) continue;
    for (const auto pos : officer.adjutantList)
      if (bag.contains(pos)) sum.add(adjutantBonuses(bag.at(pos), id));
  }
}

// Unlike addWorn this counts the adjutants of all serving officers, since power describes the
// whole role and not one troop.
std::int64_t powerOfWorn(const State& role) {
  const auto& bag = role.get<Adjutants>().bag;
  std::int64_t sum = 0;
  for (const auto& [id, officer] : role.get<Officers>().serving)
    for (const auto pos : officer.adjutantList)
      if (bag.contains(pos)) sum += powerOf(adjutantBonuses(bag.at(pos), id));
  return sum;
}

const Feature adjutants([] {
  listsWinners(adjutantWinners, allPrizes);
  changed<Adjutants>([](Player& p, const Adjutants& before) {
    p.push(GeneralAdjutantBagNotify{changes(before.bag, p.read<Adjutants>().bag)});
  });
  addsToUnits(addWorn);
  addsPower(powerOfWorn);
  due("day", [](Player& p, auto) { p.get<AdjutantDrawsToday>() = {}; });

  answer<GeneralAdjutantBagReq>([](Player& p, auto&) {
    const auto& counters = p.read<AdjutantDrawsToday>();
    GeneralAdjutantBagRsp all{counters.free, counters.gems, counters.gold};
    for (const auto& [pos, adjutant] : p.read<Adjutants>().bag) all.bagList.push_back(adjutant);
    return all;
  });
  answer<GeneralAdjutantUseReq>(use);
  answer<GeneralAdjutantComposeReq>(compose);
  answer<GeneralAdjutantDrawReq>(draw);
  answer<GeneralAdjutantUpgradeReq>([](Player& p, auto& m) {
    auto& adjutant = required(p.get<Adjutants>().bag, m.pos);
    // Computed from the level before the upgrade. Without a price there is no further level to
    // buy.
    const auto price = adjutantUpgradePrice(adjutant);
    if (!price) refuse(Code::Impossible);
    payOfficerCost(p, *price);
    did(p, Deed::AdjutantUpgraded, 1, adjutant.itemId);
    return GeneralAdjutantUpgradeRsp{m.pos, ++adjutant.level};
  });
});

}  // namespace

// With a last position of 7, a count of 3 fills positions 8, 9 and 10 and returns 10. A count of 0
// adds nothing and returns the old last position.
std::int32_t giveAdjutants(Player& p, std::int32_t itemId, std::int64_t count) {
  auto& [bag, lastPos] = p.get<Adjutants>();
  for (; count > 0; --count) {
    ++lastPos;
    bag[lastPos] = {.pos = lastPos, .itemId = itemId, .count = 1, .level = 1};
  }
  return lastPos;
}

}  // namespace server
