/*
 * Handles a commander's equipment: wearing, buying, dismantling and raising pieces, their stones,
 * saved loadouts and the collected suits. Worn pieces and those in the bag share one map by place,
 * where a worn piece lies at the number of its body part, so putting on and taking off are moves
 * within that map. The request handlers only change the Equipment state; the watcher registered
 * with changed() compares it with the state before and pushes what differs. bonuses() turns what
 * is worn and collected into the values that feed power and units.
 */
#include "server/equip/equipment.h"

#include <set>

#include "kite/core/random.h"
#include "kite/message/bag/bag.h"
#include "kite/message/role/naming.h"
#include "kite/rule/commander/commander.h"
#include "kite/rule/equip/equipment.h"
#include "kite/rule/role/gates.h"
#include "kite/rule/role/name.h"
#include "kite/rule/role/role.h"
#include "server/answer.h"
#include "server/armory/unit_bonus.h"
#include "server/bag/bag.h"
#include "server/command.h"
#include "server/deeds.h"
#include "server/pay.h"
#include "server/role/safe_lock.h"
#include "server/rows.h"

namespace server {
namespace {

// Only for pieces whose item has a row in the table.
const EquipTableCfg& rowOf(const ItemData& piece) {
  return *config<EquipTableCfg>().find(piece.itemId);
}

ItemData& pieceAt(Player& p, std::int32_t pos) { return required(p.get<Equipment>().places, pos); }

// The lowest free number wins, so gaps are filled first: with the first, second and fourth bag
// places taken, it is the third.
std::int32_t freePlace(const Equipment& own) {
  std::int32_t pos = firstEquipBagPlace;
  while (own.places.contains(pos)) ++pos;
  return pos;
}

// The target must be free: insert() does not replace a piece that is there, and the moved one
// would be lost with its node.
void move(Equipment& own, std::int32_t from, std::int32_t to) {
  auto moved = own.places.extract(from);
  // The piece carries its own place, which has to agree with its key in the map.
  moved.key() = moved.mapped().pos = to;
  own.places.insert(std::move(moved));
  // Loadouts know their pieces by place alone, so each of them has to follow the move.
  for (auto& [id, loadout] : own.loadouts) std::ranges::replace(loadout.places, from, to);
}

void takeOff(Equipment& own, std::int32_t part) {
  if (own.places.contains(part)) move(own, part, freePlace(own));
}

// Stones move along only if there is an open, empty hole for each.
bool moveStones(ItemData& from, ItemData& to) {
  // All holes are checked before the first stone moves, so a failure leaves both pieces as they
  // were.
  for (std::int32_t hole = 1; hole <= equipHoles; ++hole)
    if (holeOf(from, hole) > Empty && holeOf(to, hole) != Empty) return false;
  for (std::size_t at = 0; at < from.extList2.size(); ++at)
    if (from.extList2[at] > Empty) to.extList2[at] = std::exchange(from.extList2[at], Empty);
  return true;
}

CmderEquipOnOffRsp putOn(Player& p, const CmderEquipOnOffReq& m) {
  auto& own = p.get<Equipment>();
  auto& piece = pieceAt(p, m.pos);
  const std::int32_t part = rowOf(piece).buwei;
  if (isWorn(piece)) refuse(Code::Impossible);
  if (rowOf(piece).level > levelOf(p.role)) refuse(Code::LevelTooLow);
  // 0: not asked for, or nothing was worn there; 1: the stones moved along; 2: they did not fit
  // and stay in the old piece.
  std::int32_t stones = 0;
  if (m.autoTrans == 1 && own.places.contains(part))
    stones = moveStones(own.places.at(part), piece) ? 1 : 2;
  // The part must be empty before the new piece moves in. The old one cannot land on m.pos, as the
  // new piece still lies there. Its stones had to be moved earlier, while it could still be found
  // by its part.
  takeOff(own, part);
  move(own, m.pos, part);
  did(p, Deed::EquipmentWorn);
  return {m.opType, stones};
}

void answerPieces() {
  answer<CmderEquipBagReq>([](Player& p, auto&) {
    CmderEquipBagRsp all;
    for (const auto& [pos, piece] : p.read<Equipment>().places) all.bagList.push_back(piece);
    return all;
  });
  answer<CmderEquipOnOffReq>([](Player& p, auto& m) {
    if (m.opType == 1) return putOn(p, m);
    if (!isWorn(pieceAt(p, m.pos))) refuse(Code::Impossible);
    // A worn piece lies at its part, so its place can be passed as the part.
    takeOff(p.get<Equipment>(), m.pos);
    return CmderEquipOnOffRsp{m.opType};
  });
  answer<CmderEquipBuyReq>([](Player& p, auto& m) {
    const auto* row = config<EquipTableCfg>().find(m.id);
    if (!row || row->shop != 1) refuse(Code::Impossible);
    // The higher of the two gates counts: an item open from level 20 in a suit open from 35 needs
    // level 35.
    const auto gate = std::max(gateOf(LevelGate::Item, m.id), gateOf(LevelGate::Suit, row->tztype));
    if (levelOf(p.role) < gate) refuse(Code::LevelTooLow);
    pay(p, needsOf(row->buy_cost));
    giveEquipment(p, m.id);
    return CmderEquipBuyRsp{};
  });
  answer<CmderEquipDecomposeReq>([](Player& p, auto& m) {
    auto& own = p.get<Equipment>();
    // A copy, since the place is overwritten or erased below, before the returns are worked out
    // from the piece as it was.
    const ItemData piece = pieceAt(p, m.pos);
    if (isWorn(piece)) refuse(Code::Impossible);
    passSafeLock(p);
    // A raised piece is only set back to a new one in the same place, so loadouts keep it. One
    // that is not raised disappears, and each loadout that had it counts the loss.
    if (isRaised(piece)) {
      own.places[m.pos] = newPiece(piece.itemId, m.pos);
    } else {
      own.places.erase(m.pos);
      for (auto& [id, loadout] : own.loadouts)
        loadout.dismantled += std::int32_t(std::erase(loadout.places, m.pos));
    }
    giveBack(p, returnsOf(piece));
    return CmderEquipDecomposeRsp{isRaised(piece)};
  });
  answer<CmderEquipExchangeReq>([](Player& p, auto& m) {
    if (levelOf(p.role) < gateOf(LevelGate::Item, m.id)) refuse(Code::LevelTooLow);
    // The first row that trades this material for this item at a price is used. A count below 1
    // skips every row and so ends in the refusal.
    for (const auto& row : config<EquipCailiaoCfg>()) {
      const auto price = exchangePrice(row, m.id, m.count);
      if (row.daojuID != m.itemId || price.empty() || m.count < 1) continue;
      pay(p, price);
      give(p, m.itemId, m.count);
      return CmderEquipExchangeRsp{};
    }
    refuse(Code::Impossible);
  });
}

void answerSteps() {
  answer<CmderEquipStrengthReq>([](Player& p, auto& m) {
    auto& piece = pieceAt(p, m.pos);
    // The level before the step picks the price: going from 3 to 4 costs entry 3 of the list.
    pay(p, needsOf(required(rowOf(piece).qianghua_cost, std::size_t(piece.level))));
    ++piece.level;
    did(p, Deed::EquipmentStrengthened);
    return CmderEquipStrengthRsp{1};
  });
  answer<CmderEquipUpgradeReq>([](Player& p, auto& m) {
    auto& piece = pieceAt(p, m.pos);
    const auto& next = requiredRow<EquipQianghuaCfg>(piece.diy + 1);
    // Quality counts from 1 but the lists from 0: quality 3 reads entry 2 of both costs and
    // probabilities.
    const auto quality = std::size_t(rowOf(piece).pinzhi) - 1;
    pay(p, needsOf(required(next.cost, quality)));
    // Probabilities are in ten-thousandths: 2500 succeeds on rolls up to 2500, one in four. The
    // price is paid before the roll, and a failed attempt counts as a deed too.
    const bool worked = random(1, 10000) <= required(next.probability, quality);
    piece.diy += worked;
    did(p, Deed::EquipmentUpgraded);
    return CmderEquipUpgradeRsp{worked};
  });
  answer<CmderEquipUpQualityReq>([](Player& p, auto& m) {
    auto& piece = pieceAt(p, m.pos);
    if (!mayRaiseQuality(piece)) refuse(Code::Impossible);
    pay(p, needsOf(rowOf(piece).shengpin_cost1));
    // The new quality is noted on the piece, as the table row is shared by all pieces of the item:
    // 4 in the table gives {5} here.
    piece.extList1 = {rowOf(piece).pinzhi + 1};
    return CmderEquipUpQualityRsp{};
  });
}

// The hole that a request means, if it holds what it has to.
template <class Request>
std::int32_t& holeAt(Player& p, const Request& m) {
  auto& piece = pieceAt(p, m.pos);
  // The request also names the item that it expects at this place; a different one there is
  // refused.
  if (piece.itemId != m.weaponId) refuse(Code::Impossible);
  // Holes count from 1, so hole 3 is entry 2. An index of 0 wraps round to the largest size_t,
  // which lies beyond the list.
  return required(piece.extList2, std::size_t(m.index) - 1);
}

void answerStones() {
  answer<CmderEquipMagnetOnOffReq>([](Player& p, auto& m) {
    auto& hole = holeAt(p, m);
    if (hole == Closed) refuse(Code::Impossible);
    // A stone that is in the hole returns to the bag first, whether it is to be replaced or just
    // taken out; for taking out, this is all.
    if (hole > Empty) give(p, std::exchange(hole, Empty), 1);
    if (m.opType == 1) {
      if (!stoneFits(m.itemId, rowOf(pieceAt(p, m.pos)).buwei, m.index)) refuse(Code::Impossible);
      take(p, m.itemId, 1);
      hole = m.itemId;
    }
    return CmderEquipMagnetOnOffRsp{m.opType};
  });
  answer<CmderEquipMagnetUpgradeReq>([](Player& p, auto& m) {
    auto& hole = holeAt(p, m);
    const auto next = nextStone(hole);
    if (next == 0) refuse(Code::Impossible);
    // The price depends on the stone that is still in the hole, so it is paid before the next one
    // takes its place.
    pay(p, stonePrice(hole));
    hole = next;
    return CmderEquipMagnetUpgradeRsp{};
  });
  answer<CmderEquipMagnetOpenHoleReq>([](Player& p, auto& m) {
    auto& hole = holeAt(p, m);
    const auto* price = config<EquipStoneOpenCfg>().find(m.index);
    if (hole != Closed || !price) refuse(Code::Impossible);
    pay(p, needsOf(price->Cost));
    hole = Empty;
    return CmderEquipMagnetOpenHoleRsp{};
  });
}

Equipment::Loadout& loadoutOf(Player& p, std::int32_t id) {
  if (id < 1 || id > loadouts) refuse(Code::Impossible);
  // The first use of an id creates an empty loadout, which is why the range is checked before.
  return p.get<Equipment>().loadouts[id];
}

// Signs could pass for the markup of texts.
bool fitsAsLoadoutName(std::string_view name) {
  return !name.empty() && name.find_first_of("#<>") == name.npos &&
         fitsOnLine(name, longestLoadoutName);
}

void answerLoadouts() {
  answer<CmderEquipFormationListReq>([](Player& p, auto&) {
    const auto& own = p.read<Equipment>();
    CmderEquipFormationListRsp all;
    for (const auto& [id, loadout] : own.loadouts) {
      all.formationList.push_back({id, loadout.name});
      if (loadout.places.empty()) all.emptyList.push_back(id);
      if (id == own.curLoadout) all.curFormationName = loadout.name;
    }
    return all;
  });
  answer<CmderEquipFormationSettingReq>([](Player& p, auto& m) {
    auto& [name, places, dismantled] = loadoutOf(p, m.id);
    // Saving again replaces the pieces and restarts the count of dismantled ones; the name stays.
    places.clear(), dismantled = 0;
    for (const auto& [pos, piece] : p.get<Equipment>().places)
      if (isWorn(piece)) places.push_back(pos);
    if (places.empty()) refuse(Code::EmptyLoadout);
    return CmderEquipFormationSettingRsp{m.id};
  });
  answer<CmderEquipFormationRenameReq>([](Player& p, auto& m) {
    if (!fitsAsLoadoutName(m.name)) refuse(Code::NameUnfit);
    return CmderEquipFormationRenameRsp{m.id, loadoutOf(p, m.id).name = m.name};
  });
  answer<CmderEquipFormationUseReq>([](Player& p, auto& m) {
    const auto& [name, places, dismantled] = loadoutOf(p, m.id);
    if (places.empty()) refuse(Code::EmptyLoadout);
    auto& own = p.get<Equipment>();
    // Everything worn goes to the bag first, so that all parts are free. The list in places is the
    // live one and follows: a piece worn at part 2 that moves to bag place 105 is listed as 105,
    // and the next loop brings it back to 2.
    for (std::int32_t part = 1; part <= bodyParts; ++part) takeOff(own, part);
    for (const std::int32_t pos : places) move(own, pos, rowOf(own.places.at(pos)).buwei);
    own.curLoadout = m.id;
    return CmderEquipFormationUseRsp{m.id, dismantled};
  });
}

CmderEquipCollectRsp collectionOf(const Equipment& own) {
  CmderEquipCollectRsp all;
  for (const auto& [suit, collection] : own.collections) all.collectList.push_back(collection);
  return all;
}

// Tiers are named by what they need, not by their position, and m.index in the activation request
// is matched against the same number. A suit without a row has none.
std::set<std::int32_t> readyTiers(const EquipCollect& collection) {
  std::set<std::int32_t> tiers;
  if (const auto* suit = config<TaozhuangCfg>().find(collection.suitType))
    for (const auto& bonus : suit->collectshuxing)
      if (tierOf(collection, bonus.needs) == Tier::Ready) tiers.insert(bonus.needs);
  return tiers;
}

CmderEquipCollNotify tiersWaiting(const Equipment& own) {
  CmderEquipCollNotify ready;
  for (const auto& [suit, collection] : own.collections)
    ready.count += int(readyTiers(collection).size());
  return ready;
}

void answerCollection() {
  answer<CmderEquipCollectReq>([](Player& p, auto&) {
    const auto& own = p.get<Equipment>();
    // Nothing is pushed here when no tier waits, while the watcher below also reports a count of 0
    // after a change.
    if (const auto ready = tiersWaiting(own); ready.count > 0) p.push(ready);
    return collectionOf(own);
  });
  answer<CmderEquipActivateReq>([](Player& p, auto& m) {
    auto& collection = required(p.get<Equipment>().collections, m.type);
    if (!readyTiers(collection).contains(m.index)) refuse(Code::Impossible);
    collection.suitState.push_back({m.index, 1});
    return CmderEquipActivateRsp{};
  });
}

}  // namespace

void giveEquipment(Player& p, std::int32_t itemId, std::int64_t count) {
  auto& own = p.get<Equipment>();
  for (; count > 0; --count) {
    // Pieces do not stack: each gets a place of its own, searched anew after the last was filled.
    const auto pos = freePlace(own);
    own.places[pos] = newPiece(itemId, pos);
  }
  const auto suit = config<EquipTableCfg>().find(itemId)->tztype;
  if (suit == 0) return;
  auto& collection = own.collections[suit];
  collection.suitType = suit;
  // Each item enters the collection once, however many are given. Dismantling does not take it out
  // again.
  if (std::ranges::count(collection.suitList, itemId) == 0) collection.suitList.push_back(itemId);
}

std::vector<ItemCount> Equipment::bonuses() const {
  Worn worn;
  for (const auto& [pos, piece] : places)
    if (isWorn(piece)) worn[pos] = piece;
  return equipmentBonuses(worn, collectionOf(*this).collectList);
}

const Feature equipment([] {
  addsPower([](const State& role) { return powerOf(role.get<Equipment>().bonuses()); });
  addsToUnits(
      [](const State& role, auto&, auto& sum) { sum.add(role.get<Equipment>().bonuses()); });
  changed<Equipment>([](Player& p, const Equipment& before) {
    const auto& own = p.get<Equipment>();
    const auto pieces = changes(before.places, own.places);
    if (!pieces.empty()) p.push(CmderEquipBagNotify{pieces});
    // Raising or moving a piece leaves the collections alone, so they are sent only when they
    // differ.
    if (sameFields(collectionOf(before), collectionOf(own))) return;
    p.push(collectionOf(own));
    p.push(tiersWaiting(own));
  });
  answerPieces();
  answerSteps();
  answerStones();
  answerLoadouts();
  answerCollection();
  command("addPiece", [](Player& p, const Words& words) {  // item, stars, upgrades
    // The place is noted beforehand because giveEquipment() will pick the same one. It puts a
    // plain piece there and books the collection; the raised piece then replaces the plain one.
    const auto pos = freePlace(p.read<Equipment>());
    ItemData wanted = newPiece(words.number(0), pos);
    wanted.level = words.number(1);
    wanted.diy = words.number(2);
    const auto piece = checkedPiece(wanted);
    if (!piece) refuse(Code::Impossible);
    giveEquipment(p, piece->itemId);
    pieceAt(p, pos) = *piece;
  });
});

}  // namespace server
