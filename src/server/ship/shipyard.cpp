/*
 * Sells berths, renames carriers, swaps level and weapons between two of them, scraps them and
 * composes weapon pieces. It shares the Fleet record with the code for buying and upgrading.
 * Transfer and scrapping go through carrierAtHome, so a carrier that is away keeps its state.
 */
#include "kite/rule/bag/item.h"
#include "kite/rule/role/name.h"
#include "server/answer.h"
#include "server/bag/bag.h"
#include "server/pay.h"
#include "server/rows.h"
#include "server/ship/ship.h"

// What the shipyard does besides building carriers: berths, names, transfers, the scrap heap.
namespace server {
namespace {

// Others see it in chat, where signs could pass for markup.
bool fitsAsShipName(std::string_view name) {
  // The first test turns down an empty name as well as one of spaces only.
  return name.find_first_not_of(' ') != name.npos && name.find_first_of("#|&<>") == name.npos &&
         fitsOnLine(name, longestShipName);
}

// Pieces for which it has no slot go into the bag.
ShipData takeOver(Player& p, const Carrier& heir, const ShipData& from) {
  auto& ship = p.get<Fleet>().ships.at(heir.data.index);
  ship.level = from.level;
  ship.weaponList = from.weaponList;
  // Pieces are cut from the end: with five pieces and a jinengshangxian of 3, the last two go into
  // the bag.
  for (; std::ssize(ship.weaponList) > heir.row->jinengshangxian; ship.weaponList.pop_back())
    give(p, ship.weaponList.back(), 1);
  return ship;
}

}  // namespace

const Feature shipyard([] {
  answer<ShipOpenSlotReq>([](Player& p, auto& m) {
    auto& berths = p.get<Fleet>().berths;
    const auto price = berthPrice(berths);
    // Berths are bought one at a time, and the client names the one it expects. A request sent
    // twice therefore does not buy a second one, as berths has moved on.
    if (!price || m.index != berths + 1) refuse(Code::Impossible);
    pay(p, needsOf({{GameDef::ITEM_GOLD, *price}}));
    ++berths;
    return ShipOpenSlotRsp{};
  });
  answer<ShipRenameReq>([](Player& p, auto& m) {
    if (!fitsAsShipName(m.name)) refuse(Code::ShipNameUnfit);
    return ShipRenameRsp{m.index, required(p.get<Fleet>().ships, m.index).name = m.name};
  });
  answer<ShipTransferReq>([](Player& p, auto& m) {
    // Both carriers are fetched and checked before either record changes.
    const auto one = carrierAtHome(p, m.index1), other = carrierAtHome(p, m.index2);
    if (!canTransfer(one, other)) refuse(Code::Impossible);
    return ShipDataNotify{{takeOver(p, one, other.data), takeOver(p, other, one.data)}};
  });
  answer<ShipDismantleReq>([](Player& p, auto& m) {
    const auto ship = carrierAtHome(p, m.index);
    if (p.read<Fleet>().ships.size() == 1) refuse(Code::LastShip);
    // The refund is worked out from the carrier as it was fetched, and its warships go into the
    // depot before its record is erased, so none is left naming a carrier that is gone.
    giveBack(p, leftOfDismantling(ship));
    takeOffWarships(p, m.index);
    p.get<Fleet>().ships.erase(m.index);
    // An offer left behind would still be sent with the ship info.
    p.get<Fleet>().offers.erase(m.index);
    return ShipDismantleRsp{m.index};
  });
  answer<ShipEquipComposeReq>([](Player& p, auto& m) {
    for (const auto& piece : config<HangMuSkillCfg>()) {
      const auto [id, count] = piece.hecheng;
      // The list has to name the ingredient exactly as often as the recipe needs it: for three of
      // item 7 it is 7, 7, 7.
      if (count == 0 || m.itemList != std::vector(std::size_t(count), id)) continue;
      take(p, id, count);
      return give(p, piece.id, 1);
    }
    refuse(Code::Impossible);
  });
});

}  // namespace server
