/*
 * Answers the client's requests about a commander's equipment: listing it, putting it on or off,
 * buying, improving it and setting stones into its holes. Worn pieces and those in the bag share
 * one map, Equipment::places: a worn piece has its part of the body as key, one in the bag a
 * number from firstEquipBagPlace up. Wearing is therefore a change of key by way of move. The
 * handlers alter the map in place, and the changed<Equipment> rule pushes the difference to the
 * client. What is worn adds to the role's power.
 */
#include "server/equipment.h"

#include "kite/core/random.h"
#include "kite/message/bag.h"
#include "kite/rule/commander.h"
#include "kite/rule/equipment.h"
#include "kite/rule/role.h"
#include "server/answer.h"
#include "server/bag.h"
#include "server/pay.h"

namespace server {
namespace {

const EquipTableCfg& rowOf(const ItemData& piece) {
  return *config<EquipTableCfg>().find(piece.itemId);
}

ItemData& pieceAt(Player& p, std::int32_t pos) { return p.get<Equipment>().places.at(pos); }

// Takes the lowest free number, so gaps left by pieces that were put on are filled before the bag
// grows.
std::int32_t freePlace(const Equipment& own) {
  std::int32_t pos = firstEquipBagPlace;
  while (own.places.contains(pos)) ++pos;
  return pos;
}

// Key and pos have to change together. The place at to must be free: insert leaves an existing
// entry alone, and the piece would be lost with the discarded node. References to the piece stay
// valid, because the node itself moves.
void move(Equipment& own, std::int32_t from, std::int32_t to) {
  auto moved = own.places.extract(from);
  moved.key() = moved.mapped().pos = to;
  own.places.insert(std::move(moved));
}

// Stones move along only if there is an open, empty hole for each.
bool moveStones(ItemData& from, ItemData& to) {
  // A value above Empty is the id of the stone in that hole. All holes are checked before the
  // first stone moves, so a false leaves both pieces as they were.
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
  // 0 if no transfer was tried, 1 if the stones moved along, 2 if they did not fit. The pieces are
  // swapped even then.
  std::int32_t stones = 0;
  if (own.places.contains(part)) {
    if (m.autoTrans == 1) stones = moveStones(own.places.at(part), piece) ? 1 : 2;
    // The worn piece has to leave first, since move needs a free target. The new piece still holds
    // its bag place here, so with only the first bag place taken, the old one goes to the second.
    const auto aside = freePlace(own);
    move(own, part, aside);
  }
  move(own, m.pos, part);
  return {m.opType, stones};
}

void answerPieces() {
  answer<CmderEquipBagReq>([](Player& p, auto&) {
    CmderEquipBagRsp all;
    for (const auto& [pos, piece] : p.get<Equipment>().places) all.bagList.push_back(piece);
    return all;
  });
  changed<Equipment>([](Player& p, const Equipment& before) {
    p.push(CmderEquipBagNotify{changes(before.places, p.get<Equipment>().places)});
  });
  answer<CmderEquipOnOffReq>([](Player& p, auto& m) {
    if (m.opType == 1) return putOn(p, m);
    if (!isWorn(pieceAt(p, m.pos))) refuse(Code::Impossible);
    auto& own = p.get<Equipment>();
    move(own, m.pos, freePlace(own));
    return CmderEquipOnOffRsp{m.opType};
  });
  answer<CmderEquipBuyReq>([](Player& p, auto& m) {
    const auto* row = config<EquipTableCfg>().find(m.id);
    if (!row || row->shop != 1) refuse(Code::Impossible);
    pay(p, needsOf(row->buy_cost));
    giveEquipment(p, m.id);
    return CmderEquipBuyRsp{};
  });
}

void answerSteps() {
  answer<CmderEquipStrengthReq>([](Player& p, auto& m) {
    auto& piece = pieceAt(p, m.pos);
    // The present level is the index of the next step's cost: level 0 pays entry 0. Past the last
    // entry at() throws, so the length of the list limits the level.
    pay(p, needsOf(rowOf(piece).qianghua_cost.at(std::size_t(piece.level))));
    ++piece.level;
    return CmderEquipStrengthRsp{1};
  });
  answer<CmderEquipUpgradeReq>([](Player& p, auto& m) {
    auto& piece = pieceAt(p, m.pos);
    const auto* next = config<EquipQianghuaCfg>().find(piece.diy + 1);
    if (!next) refuse(Code::Impossible);
    // Quality counts from 1 and the lists from 0, so a pinzhi of 3 reads entry 2.
    const auto quality = std::size_t(rowOf(piece).pinzhi) - 1;
    pay(p, needsOf(next->cost.at(quality)));
    // The price is paid whether or not this works. With a probability of 2500, a roll of 2500
    // succeeds and one of 2501 does not.
    const bool worked = random(1, 10000) <= next->probability.at(quality);
    piece.diy += worked;
    return CmderEquipUpgradeRsp{worked};
  });
  answer<CmderEquipUpQualityReq>([](Player& p, auto& m) {
    auto& piece = pieceAt(p, m.pos);
    if (!mayRaiseQuality(piece) || rowOf(piece).shengpin_cost1.empty()) refuse(Code::Impossible);
    pay(p, needsOf(rowOf(piece).shengpin_cost1));
    piece.extList1 = {rowOf(piece).pinzhi + 1};
    return CmderEquipUpQualityRsp{};
  });
}

// The hole that a request means, if it holds what it has to.
template <class Request>
std::int32_t& holeAt(Player& p, const Request& m) {
  // The piece at a position may have changed since the client looked, hence the comparison of ids.
  // Holes count from 1; an index of 0 wraps round to a huge number, which at() rejects.
  auto& piece = pieceAt(p, m.pos);
  if (piece.itemId != m.weaponId) refuse(Code::Impossible);
  return piece.extList2.at(std::size_t(m.index) - 1);
}

void answerStones() {
  answer<CmderEquipMagnetOnOffReq>([](Player& p, auto& m) {
    auto& hole = holeAt(p, m);
    if (hole == Closed) refuse(Code::Impossible);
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
    // The price depends on the stone that is still in the hole, so it has to be paid before the
    // hole changes.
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

}  // namespace

void giveEquipment(Player& p, std::int32_t itemId) {
  auto& own = p.get<Equipment>();
  const auto pos = freePlace(own);
  // Pieces do not stack: a second one of the same itemId gets a place of its own. Two holes are
  // open from the start, the other two must be opened by request.
  own.places[pos] = {
      .pos = pos, .itemId = itemId, .count = 1, .extList2 = {Empty, Empty, Closed, Closed}};
}

std::vector<ItemCount> Equipment::bonuses() const {
  Worn worn;
  for (const auto& [pos, piece] : places)
    if (isWorn(piece)) worn[pos] = piece;
  return equipmentBonuses(worn, {});
}

const Feature equipment([] {
  addsPower([](const State& role) { return powerOf(role.get<Equipment>().bonuses()); });
  answerPieces();
  answerSteps();
  answerStones();
});

}  // namespace server
