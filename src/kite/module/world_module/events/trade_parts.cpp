/*
 * Builds the header, the rows and the tax button that windows of harbors and markets share. The
 * functions keep no state of their own: they read the managers and settings when called, and hand
 * each choice to a callback from the caller. A TradePlace tells them whether a city or a harbor is
 * meant, and with it the item, the stock limit and the hint.
 */
#include "kite/module/world_module/events/trade_parts.h"

#include "kite/kit/parts/inputs.h"
#include "kite/module/world_module/events/event_window.h"
#include "kite/module/world_module/map_kinds.h"
#include "kite/module/world_module/map_rows.h"
#include "kite/rule/world/trade.h"

namespace kite {

using namespace engine;
using namespace GameDef;
using look::ButtonKind;

NodeRef tradeHeader(const char* caption, std::string value, NodeRef right) {
  const auto& left = trade().getRemainCount();
  return withFigures(featureBanner("ocean sea cargo-ship", "trade_title",
                                   isEventRunning(ACT_TRADE_DAY_ID) ? "act1213_desc" : "trade_text",
                                   "trade_rules"),
                     {{caption, std::move(value)},
                      {"trade_trades_left", grouped(left.tradeTimeLeft)},
                      {"trade_raids_left", grouped(left.attackTimeLeft)}},
                     std::move(right));
}

NodeRef goodsRow(TradePlace place, const TradeGoods& goods, Nodes buttons) {
  // The goods' key alone doesn't name an item: the place is needed too, both for the item and for
  // the capacity that the bar is measured against.
  const auto item = itemOfGoods(place, goods.key);
  const auto capacity = stockCapacity(place, goods.key);
  return infoRow(
      {.left = itemIcon({item, 0}),
       .title = itemThing(item).name,
       .text = getLang("trade_tax", goods.tax / 100),
       .under = look::bar({.kind = look::BarKind::Blue, .width = 210}, double(goods.amount),
                          double(capacity), formatNumber(double(goods.amount))),
       .right = row({.gap = 8}, std::move(buttons))});
}

NodeRef taxButton(const engine::Owner& owner, TradePlace place, std::int32_t tax,
                  std::function<void(std::int32_t)> send) {
  // The button holds the owner by reference, so the owner must outlive it. The place, the tax and
  // the callback are copies, and the picker starts from the tax as it was when the button was
  // drawn.
  return look::button(
      getLang("trade_set_tax"),
      [&owner, place, tax, send] {
        // Whole percents are picked, while taxes are kept in hundredths: a tax of 1250 starts the
        // picker at 12, and confirming that sends 1200. The picker's own callback is empty, as the
        // value is read just once, on confirming.
        auto picker =
            amountPicker(0, settingsOf<MaoYiCfg>().highestTax / 100, tax / 100, [](int) {});
        picker->setCaption("trade_tax_percent");
        choiceSheet(
            owner, "trade_set_tax",
            {note(getLang(place.isCity ? "trade_city_tax_hint" : "trade_tax_hint")), picker},
            "common_sure", [picker, send] { send(picker->value() * 100); });
      },
      {.kind = ButtonKind::Blue,
       .height = look::measure::largeButton,
       .width = 110,
       .textSize = 18});
}

NodeRef convoyRow(const ConvoyInfo& convoy, NodeRef right, std::function<void()> atZero) {
  // Two types have a text of their own, and every other type falls to the last one.
  const auto state = getLang(convoy.type == TROOP_TRADE      ? "trade_outbound"
                             : convoy.type == TROOP_IN_TRADE ? "trade_39"
                                                             : "trade_40");
  // A copy, so that raising the time below leaves the convoy's record as it is. With a callback, a
  // time of 0 becomes 1 before the label starts, and atZero waits for that to pass. Without one, 0
  // is shown as it stands.
  Countdown left = convoy.leftTime;
  if (atZero)
    left.sent = std::max<std::int64_t>(left.sent, 1);  // a late server isn't asked at once
  return infoRow({.left = itemIcon(convoy.cargo),
                  .title = subColorStr(convoy.name),
                  .text = state + "  " + tileText(convoy.pos),
                  .under = countdownLabel(left, formatTime, std::move(atZero)),
                  .right = std::move(right)});
}

}  // namespace kite
