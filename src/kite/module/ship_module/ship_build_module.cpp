/*
 * Sells carriers and berths in one window. The list holds plain ids, which each cell looks up
 * again in the shop and carrier tables. Its button takes whyNotSold as the test and buy as the
 * action, and buy hands the request to payFor as a callback. The header sets carriers against
 * berths and offers the next berth by way of a question. Purchases are sent as requests, and the
 * window is drawn anew on the messages listed at the end.
 */
#include "kite/event/ship/ship.h"
#include "kite/kit/colors.h"
#include "kite/kit/parts/costs.h"
#include "kite/kit/parts/press_unless.h"
#include "kite/kit/screen/alert_manager.h"
#include "kite/kit/screen/tips_word_manager.h"
#include "kite/manager/role/role_manager.h"
#include "kite/manager/service/vip_manager.h"
#include "kite/manager/ship/ship_manager.h"
#include "kite/message/bag/bag.h"
#include "kite/message/role/role.h"
#include "kite/module/data_window.h"
#include "kite/module/showcase.h"
#include "kite/module/step_window.h"
#include "kite/rule/bag/item.h"
#include "look/scenery/units.h"
#include "look/widgets/item.h"
#include "look/widgets/panel.h"

namespace kite {
namespace {

using namespace engine;

std::vector<std::int32_t> offers() {
  std::vector<std::int32_t> ids;
  for (const auto* offer : the<ShipManager>().getShipShopCfgByType(0)) ids.push_back(offer->id);
  return ids;
}

// Berths, which are sold or come with VIP levels.
bool canHaveMore() {
  // One way is enough: a price for the next slot, or a highest VIP level with more places than the
  // present one.
  return berthPrice(the<ShipManager>().getSlotNum()).has_value() ||
         shipPlaces(VipManager::getMaxLv()) > shipPlaces(role().vip);
}

// An empty text means that nothing stands in the way. The level is checked before the berths: 3
// carriers on 4 berths give an empty text, while for 4 on 4 canHaveMore decides between the two
// messages.
std::string whyNotSold(std::int32_t id) {
  const auto& ships = the<ShipManager>();
  const auto* offer = config<HMshangchengCfg>().find(id);
  if (offer && the<RoleManager>().getLevel() < offer->zhihui_lv)
    return getLang("common_needLevel", offer->zhihui_lv);
  if (std::int64_t(ships.getShipDatas().size()) < ships.getBerths()) return "";
  return canHaveMore() ? "error_21901" : "ship_noBerth";
}

void buy(std::int32_t id) {
  const auto* offer = config<HMshangchengCfg>().find(id);
  if (offer) payFor(needsOf(offer->cost_item), [=] { the<ShipManager>().reqBuyShip(0, id, 0); });
}

NodeRef offerCell(const std::int32_t& id) {
  const auto* offer = config<HMshangchengCfg>().find(id);
  const auto* ship = config<HangMuCfg>().find(id);
  // Both tables are needed, one for price and level, the other for looks and strength. An id
  // missing from either still gets a cell, though an empty one.
  if (!offer || !ship) return make<Node>();
  auto picture = make<look::ItemFrame>(128);
  picture->setQuality(ship->color);
  picture->setPicture(look::shipPicture(look::UnitKind::Carrier, ship->color, 116));
  auto name = make<Label>(ShipManager::getShipName(*ship),
                          look::bodyText(look::type::rowTitle, getQualityColor3b(ship->color)));
  auto text = make<Label>(getLang("ship_offer", ship->gaijin_max, ship->jinengshangxian),
                          look::quietText());
  // This picks the word on the button and no more: at level 19 with 20 required it names the
  // level. The refusal comes from whyNotSold, so the two comparisons must agree.
  const bool open = the<RoleManager>().getLevel() >= offer->zhihui_lv;
  const auto word = open ? getLang("ship_buy") : getLang("main_level", offer->zhihui_lv);
  auto button = pressUnless([id] { return whyNotSold(id); }, look::button(word, {}, {.width = 130}),
                            [id] { buy(id); });
  auto head = row({.gap = 14},
                  {picture,
                   grow(column({.gap = 8, .across = Align::Start},
                               {name, text, powerFigure(shipStrength({ship, newShip(*ship)}))})),
                   button});
  return look::panel({.gap = 10, .padding = 14, .across = Align::Fill},
                     {head, costStrip(needsOf(offer->cost_item))});
}

void buyBerth() {
  // The count is kept from when the question is put. With 2 slots opened, the price is the one for
  // 2 and the request names slot 3. If the count changes meanwhile, `still` turns false, as the
  // price would no longer fit.
  const auto opened = the<ShipManager>().getSlotNum();
  const auto price = berthPrice(opened);
  if (!price) return;
  ask({.name = "ShipBuildModule:buyBerth",
       .text = getLang("ship_berth_ask", *price),
       .still = [=] { return the<ShipManager>().getSlotNum() == opened; },
       .yes =
           [=] {
             payFor(needsOf({{GameDef::ITEM_GOLD, *price}}),
                    [=] { the<ShipManager>().reqShipOpenSlotReq(opened + 1); });
           }});
}

NodeRef places() {
  auto& ships = the<ShipManager>();
  auto text =
      make<Label>(getLang("ship_places", int(ships.getShipDatas().size()), ships.getBerths()),
                  look::bodyText(look::type::rowTitle));
  auto more = look::button(getLang("ship_berth"), buyBerth, {.kind = look::ButtonKind::Blue});
  more->setVisible(berthPrice(ships.getSlotNum()).has_value());
  return row({.gap = 8, .padding = {20, 14, 14, 0}, .width = 640},
             {brassIcon("anchor", 30), text, space(), more});
}

const auto shop = dataWindow<ShipBuildMod>(
    {.title = "ship_build_title",
     .header = places,
     .tabs = {{"", listPage(offers, offerCell, {},
                            {.heights = ListStyle::Heights::Own, .gap = 10, .padding = 14})}},
     .refreshOn = messages<ShipInfoRsp, ShipOpenSlotRsp, BagChangeNotify, PlayerAttrNotify>()});

}  // namespace
}  // namespace kite
