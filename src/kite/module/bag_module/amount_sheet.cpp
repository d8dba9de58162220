/*
 * Builds the item row, the amount picker and the button of a dialog, and hands the button back so
 * that the caller can gray it while a request runs.
 */
#include "kite/module/bag_module/amount_sheet.h"

#include "kite/kit/parts/inputs.h"
#include "kite/kit/parts/rows.h"
#include "kite/kit/text/lang.h"

namespace kite {

using namespace engine;

AmountSheet amountSheet(ItemCount most, std::function<void(int count)> use) {
  // The limit is applied in 64 bits before narrowing: 5000000000 becomes 1000000 and can't
  // overflow an int. The count should be at least 1, the picker's lower end.
  const auto highest = int(std::min<std::int64_t>(most.count, 1000000));
  auto picker = amountPicker(1, highest, highest, {});
  picker->setCaption("bag_itemsAmount_text");
  // Holds the picker by plain reference, so the button must not outlive it; both sit in the
  // returned column.
  const auto pressed = [use = std::move(use), &picker = *picker] { use(picker.value()); };
  auto button = look::button(getLang("bag_btn_useItem"), pressed,
                             {.height = look::measure::largeButton, .width = 236});
  return {column({.gap = 20, .padding = 20, .across = Align::Fill},
                 {infoRow(itemRow(most)), picker, row({button})}),
          button};
}

}  // namespace kite
