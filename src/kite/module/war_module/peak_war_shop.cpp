/*
 * Builds the shop tab, where points won in the peak war are exchanged for items. The offers join
 * the config rows with the number already bought, while the points and the closing time come from
 * the shop's state, which is requested when the tab is chosen. The lambdas hold no data of their
 * own, so a redraw shows the current points and counts.
 */
#include "kite/kit/parts/costs.h"
#include "kite/module/arena_module/arena_parts.h"
#include "kite/module/data_window.h"
#include "kite/module/war_module/peak_war_parts.h"

namespace kite {

constexpr auto meritIcon = "ribbon-medal";

Tab peakShopTab() {
  const auto points = [] { return ShopPoints{meritIcon, topWar().getShop().score}; };
  const auto offers = [] {
    std::vector<ShopOffer> all;
    // Rows are listed in the order of the table. The button's callback copies the id, since it
    // runs long after the loop, and each press exchanges one item.
    for (const auto& row : config<DFDJshangdianCfg>())
      all.push_back({{row.id, row.count},
                     row.price,
                     topWar().getShopItemBuyTimes(row.id),
                     row.limit,
                     [id = row.id] { topWar().reqPeakWarItemExchangeReq(id, 1); }});
    return all;
  };
  const auto header = [=] {
    // A time of 0 means that no closing time is known or set, so the header shows the closed note
    // instead of a countdown.
    const auto closes = double(topWar().getShop().timeStamp);
    auto clock =
        closes > 0
            ? engine::NodeRef(engine::row({countdownTo(
                  closes,
                  [](double left) { return getLang("topWar_shop_closes", formatTime(left)); })}))
            : note(getLang("topWar_shop_closed"));
    return engine::column({.gap = 6, .across = engine::Align::Fill},
                          {shopHeader(points(), "topWar_points", "topWar_points_note"), clock});
  };
  return {.label = "topWar_shop",
          .page = listPage(
              offers, [=](const ShopOffer& offer) { return shopOfferRow(offer, points()); }, "",
              {.gap = 8, .padding = 14}, header),
          .chosen = [] { topWar().reqPeakWarShopInfoReq(); }};
}

}  // namespace kite
