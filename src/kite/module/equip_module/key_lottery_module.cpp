/*
 * Draws the lottery window and sends its requests; the state itself lives in the KeyLottery of
 * CommanderEquipManager. A round goes from the prizes on show, through the shuffle, to closed
 * chests that are opened one by one, and ends in a reset once none is left. content() and bar()
 * derive the whole view from that state on each build. Choosing the tab requests the state, and
 * each answer in the refreshOn list draws the page again.
 */
#include "kite/event/commander/commander.h"
#include "kite/kit/colors.h"
#include "kite/kit/parts/chest_track.h"
#include "kite/kit/parts/costs.h"
#include "kite/kit/parts/dialog_parts.h"
#include "kite/kit/parts/item_compoment.h"
#include "kite/kit/parts/page_parts.h"
#include "kite/kit/parts/rows.h"
#include "kite/kit/screen/alert_manager.h"
#include "kite/kit/things.h"
#include "kite/manager/equip/commander_equip_manager.h"
#include "kite/manager/role/role_manager.h"
#include "kite/message/bag/bag.h"
#include "kite/module/data_window.h"
#include "kite/module/equip_module/piece_view.h"
#include "kite/module/node_page.h"
#include "kite/module/step_window.h"
#include "kite/rule/bag/item.h"

// The equipment lottery: prizes are shown, shuffled into chests, and drawn with keys.
namespace kite {
namespace {

using namespace engine;
using GameDef::ITEM_GOLD;
using GameDef::ITEM_LOTTERY_KEY;

// Returns a reference to the shared state, not a copy, so each caller sees the latest answer of
// the server.
KeyLottery& lottery() { return the<CommanderEquipManager>().lottery; }

void openChest(std::int32_t place) {
  // Null means that there is no further draw to pay for, and the tap does nothing.
  const auto* price = lottery().getNextPrice();
  if (!price) return;
  // Enough keys open the chest at once, without a question. With a price of 3 keys, a player with
  // 3 draws directly, while one with 2 is asked to pay gold.
  if (itemThing(ITEM_LOTTERY_KEY).owned >= price->keys)
    return lottery().reqCmderEquipLotteryDrawReq(place, PayKeys);
  // The question quotes the price of the next draw, so it holds only while the number of opened
  // chests stays as it was. If that goes from 4 to 5 while the question is open, the still check
  // fails and the old price can't be accepted.
  ask({.name = "EquipLotteryModule:payGold",
       .text = getLang("lottery_askGold", price->gold),
       .still = [opened =
                     lottery().getHasRewardNum()] { return lottery().getHasRewardNum() == opened; },
       .yes = [place] { lottery().reqCmderEquipLotteryDrawReq(place, PayGoldForKeys); }});
}

NodeRef prizeCell(const LotteryPrize& prize) {
  // Some prizes are multipliers and not goods. A result above 1, say 5, is drawn as coins with
  // "×5"; 0 and 1 fall through to the ordinary icon and name.
  const int multiplier = prizeMultiplier(prize.itemId, 0);
  const auto name =
      multiplier > 1 ? getLang("lottery_multiplier", multiplier) : itemThing(prize.itemId).name;
  const NodeRef icon = multiplier > 1
                           ? NodeRef(look::item(6, "coins-pile", "×" + grouped(multiplier), 124))
                           : itemIcon({prize.itemId, prize.count}, 124);
  return look::panel({.gap = 8, .height = 224},
                     {icon, make<Label>(name, look::fitted(name, look::bodyText(17), 180))});
}

// Before the shuffle the prize of the board is shown. Afterwards a place shows the prize that was
// drawn there, found by the same sortType, and not the one the board lists for it. A place without
// a draw is a chest that can be tapped.
NodeRef cell(const LotteryPrize& onBoard) {
  if (lottery().getDrawState() == LotteryOnShow) return prizeCell(onBoard);
  for (const auto& [order, drawn] : lottery().getHasRewardList())
    if (drawn.sortType == onBoard.sortType) return prizeCell(drawn);
  auto chest = look::inset({.height = 224}, {brassIcon("locked-chest", 124)});
  chest->setName("chest" + std::to_string(onBoard.sortType));
  onTap(*chest, [place = onBoard.sortType] { openChest(place); });
  return chest;
}

NodeRef keyOffer(const KeyPurchaseCfg& offer) {
  // Holds a copy of the offer, because the table row comes in by reference and the tap happens
  // later. The question states keys and gold before the request goes out with the id alone.
  const auto askToBuy = [offer] {
    ask({.name = "EquipLotteryModule:buyKeys",
         .text = getLang("lottery_askKeys", priceText(needsOf({{ITEM_LOTTERY_KEY, offer.keys}})),
                         offer.gold),
         .yes = [id = offer.id] { lottery().reqCmderEquipLotteryBuyKeyReq(id); }});
  };
  auto buy = wideButton("equip_buy", askToBuy, look::ButtonKind::Yellow, 104);
  setPrice(*buy, {ITEM_GOLD, offer.gold});
  return look::inset({.padding = 8},
                     {row({.gap = 8}, {itemIcon({ITEM_LOTTERY_KEY, offer.keys}, 64), buy})});
}

// ssize() gives a signed size, which keeps the comparison free of unsigned conversion. With 9
// prizes it is true up to 8 opened chests; an empty board gives false.
bool hasChestsLeft() {
  return lottery().getHasRewardNum() < std::ssize(lottery().getShowRewardList());
}

std::string hint() {
  if (lottery().getDrawState() == LotteryOnShow) return getLang("lottery_preview");
  const auto* price = lottery().getNextPrice();
  // Both a missing price and a board without chests lead to the text for an empty board, and the
  // price is read only after it was tested.
  return price && hasChestsLeft() ? getLang("lottery_choose", price->keys)
                                  : getLang("lottery_empty");
}

NodeRef content() {
  // Until the first answer has arrived there is no board, and so no page content.
  if (lottery().getShowRewardList().empty()) return nullptr;
  Nodes cells, offers;
  for (const auto& [place, prize] : lottery().getShowRewardList()) cells.push_back(cell(prize));
  for (const auto& offer : config<KeyPurchaseCfg>()) offers.push_back(keyOffer(offer));
  // A server that is a moment late is asked once a second.
  Countdown left = lottery().getLeftTime();
  // Raises the value to at least 1 and leaves larger ones alone: 0 becomes 1, 300 stays 300. With
  // 0 the countdown would be over at once, and the request at its end would be repeated without a
  // pause.
  left.sent = std::max<std::int64_t>(left.sent, 1);
  auto untilReset = countdownLabel(
      left, [](double left) { return getLang("lottery_resetsIn", formatTime(left)); },
      [] { lottery().reqCmderEquipLotteryInfoReq(); });
  return section(
      {row({.gap = 8, .height = 44}, {helpButton("EquipLotteryModule:help", "lottery_rules"),
                                      untilReset, space(), balance({ITEM_LOTTERY_KEY, ITEM_GOLD})}),
       centred(hint(), look::bodyText(18, COLOR_5)), inColumns(std::move(cells), 3),
       look::sectionHead(getLang("lottery_keys")), inColumns(std::move(offers), 3)},
      14);
}

NodeRef bar() {
  auto renew = wideButton(
      "lottery_reset", [] { lottery().reqCmderEquipLotteryResetReq(); }, look::ButtonKind::Blue);
  // The two buttons belong to different stages. A new round is greyed while chests are left, and
  // shuffling is greyed unless the prizes are still on show.
  renew->setGray(hasChestsLeft());
  auto shuffle = wideButton("lottery_shuffle", [] { lottery().reqCmderEquipLotteryRelocateReq(); });
  shuffle->setGray(lottery().getDrawState() != LotteryOnShow);
  return look::bottomBar({renew, shuffle});
}

// Choosing the tab sends the first request, and the answers to all four kinds of request redraw
// the page. Buying keys has no message of its own in this list.
const auto window = dataWindow<EquipLotteryMod>(
    {.title = "lottery_title",
     .tabs = {{.label = "lottery_title",
               .page = scrollPage(content, bar),
               .chosen = [] { lottery().reqCmderEquipLotteryInfoReq(); }}},
     .refreshOn = messages<CmderEquipLotteryInfoRsp, CmderEquipLotteryResetRsp,
                           CmderEquipLotteryRelocateRsp, CmderEquipLotteryDrawRsp>()},
    {.number = 712});

}  // namespace
}  // namespace kite
