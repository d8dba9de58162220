/*
 * Builds the window that sells gold out of plain functions instead of a module class. dataWindow
 * joins header(), which shows the player's VIP progress, with one tab whose page takes its records
 * from offers() and draws each with offerRow(). PlayerAttrNotify refreshes the window, so header()
 * reads the role's level and points again.
 */
#include "kite/config/bag/recharge.h"
#include "kite/event/bag/recharge.h"
#include "kite/kit/colors.h"
#include "kite/kit/parts/costs.h"
#include "kite/kit/parts/rows.h"
#include "kite/manager/bag/payment.h"
#include "kite/manager/role/role_manager.h"
#include "kite/manager/service/vip_manager.h"
#include "kite/module/data_window.h"
#include "kite/rule/bag/item.h"
#include "look/widgets/bar.h"
#include "look/widgets/button.h"
#include "look/widgets/item.h"

namespace kite {
namespace {

using namespace engine;

std::vector<ChongZhiCfg> offers() {
  std::vector<ChongZhiCfg> offers;
  // Without a way to pay the list stays empty, which leaves the page with its recharge_noStore
  // text.
  if (payment() == Payment::None) return offers;
  for (const auto& offer : config<ChongZhiCfg>()) offers.push_back(offer);
  return offers;
}

NodeRef offerRow(const ChongZhiCfg& offer) {
  // The handler copies the id because offer is only borrowed for this call, while the button lives
  // on.
  auto buy = look::button(priceText(offer.id), [price = offer.id] { payMoney(price, "1", 1); },
                          {.kind = look::ButtonKind::Green, .width = 170});
  buy->guard(1);
  InfoRow row = itemRow({GameDef::ITEM_GOLD, offer.jinBi});
  row.title = colored(getLang("recharge_amount", offer.jinBi), COLOR_5);
  row.right = buy;
  return infoRow(std::move(row));
}

// What the player has, and how far it is to his next VIP level.
NodeRef header() {
  // Null at the highest level, where the bar is left out. The bar starts from zero points and not
  // from the last level: 300 points with 500 needed fill it to 300 of 500, and the text names the
  // missing 200.
  const auto* next = VipManager::getVipCfg(role().vip + 1);
  InfoRow vip{.left = look::item(5, "crown"), .title = getLang("common_Vip_level", role().vip)};
  vip.text = next ? getLang("recharge_nextVip", next->vipExp - role().vipExp, next->id)
                  : getLang("recharge_topVip");
  if (next)
    vip.under =
        look::bar({.kind = look::BarKind::Yellow}, double(role().vipExp), double(next->vipExp));
  return column({.across = Lie::Fill},
                {resourceStrip(),
                 column({.padding = {14, 6}, .across = Lie::Fill}, {infoRow(std::move(vip))})});
}

}  // namespace

const auto recharge = dataWindow<RechargeMod>(
    {.title = "recharge_title",
     .header = header,
     .tabs = {{"recharge_gold", listPage(offers, offerRow, "recharge_noStore")}},
     .refreshOn = messages<PlayerAttrNotify>()},
    {.number = 7});

}  // namespace kite
