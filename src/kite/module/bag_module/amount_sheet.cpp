#include "kite/module/bag_module/amount_sheet.h"

#include "kite/kit/dialog_parts.h"
#include "kite/kit/inputs.h"
#include "kite/kit/rows.h"

namespace kite {

using namespace engine;

NodeRef amountSheet(ItemCount most, std::function<void(int count)> use) {
  const auto highest = int(std::min<std::int64_t>(most.count, 1000000));
  auto picker = amountPicker(1, highest, highest, {});
  const auto pressed = [use = std::move(use), &picker = *picker] { use(picker.value()); };
  return column({.gap = 20, .padding = 20, .across = Lie::Fill},
                {infoRow(itemRow(most)), picker, dialogButton("bag_btn_useItem", pressed)});
}

}  // namespace kite
