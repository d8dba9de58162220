/*
 * Builds the buttons and figure lines that windows put into their rows, and the question asked
 * before gold is spent. What a press does comes in as a function. Both kinds of button have the
 * same width, so they line up in a column, and figureHeader wraps the row from figureLine in a
 * panel.
 */
#include "kite/kit/parts/window_parts.h"

#include "kite/kit/colors.h"
#include "kite/kit/parts/costs.h"
#include "kite/kit/screen/alert_manager.h"
#include "kite/kit/text/lang.h"
#include "kite/kit/things.h"
#include "kite/rule/bag/item.h"
#include "look/texts.h"
#include "look/widgets/panel.h"

namespace kite {

using namespace engine;

Ref<look::Button> rowButton(const char* textKey, std::function<void()> pressed,
                            look::ButtonKind kind) {
  return look::button(getLang(textKey), std::move(pressed), {.kind = kind, .width = 132});
}

Ref<look::Button> pricedButton(const char* textKey, ItemCount price, std::function<void()> pay) {
  // What the player owns is looked up at each press, so a change in the bag counts without a new
  // button. The price is a copy and stays as it was when the button was made.
  const auto press = [price, pay = std::move(pay)] {
    itemThing(price.id).owned >= price.count ? pay() : doNotEnoughItem(price);
  };
  auto button = look::button(getLang(textKey), press,
                             {.height = look::measure::largeButton, .width = 132, .textSize = 18});
  if (price.count > 0) setPrice(*button, price);
  return button;
}

void spendGold(const std::string& question, std::function<std::int64_t()> gold,
               std::function<void()> pay) {
  if (gold() <= 0) return pay();
  // The text calls gold() anew each time, so an open question follows a rising price, while .price
  // keeps the amount at the moment of asking.
  ask({.name = "spendGold:" + question,
       .text = [=] { return getLang(question, gold()); },
       .yes = std::move(pay),
       .noShowTip = AlertNoShowTips::NO_TIP_TODAY,
       .price = {GameDef::ITEM_GOLD, gold()}});
}

std::string outOf(std::int64_t value, std::int64_t most) {
  return grouped(value) + " / " + grouped(most);
}

NodeRef figureLine(const std::vector<CaptionedFigure>& figures) {
  Nodes parts;
  // Each value is fitted to an equal share of 560: four figures get 140 each. Without figures the
  // loop doesn't run and the quotient is not used.
  const float width = 560 / float(figures.size());
  for (const auto& [caption, value] : figures) {
    if (!parts.empty()) parts.push_back(make<Fill>(Size{1, 44}, look::palette::steel4.fade(0.5)));
    parts.push_back(grow(
        column({.gap = 3}, {make<Label>(getLang(caption), look::bodyText(16, COLOR_7)),
                            make<Label>(value, look::fitted(value, look::bodyText(21), width))})));
  }
  return row(std::move(parts));
}

NodeRef figureHeader(const std::vector<CaptionedFigure>& figures, NodeRef right) {
  return column({.padding = {14, 12, 14, 0}, .across = Align::Fill},
                {look::panel({.padding = 12, .across = Align::Fill},
                             {row({.gap = 12}, {grow(figureLine(figures)), std::move(right)})})});
}

}  // namespace kite
