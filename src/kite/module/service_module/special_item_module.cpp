/*
 * Turns a won item's index and count into the celebration that presents it.
 */
#include "engine/box.h"
#include "kite/event/service/helper.h"
#include "kite/kit/parts/item_compoment.h"
#include "kite/kit/text/lang.h"
#include "kite/module/celebration.h"

namespace kite {

// An item that was won, in all its glory.
const auto specialItem = celebration<SpecialItemMod>([](auto& won) -> std::optional<Celebration> {
  const Thing thing = itemThing(won.index);
  // An item without a name gives an empty result, so there is no celebration to show for it.
  if (thing.name.empty()) return {};
  auto icon = itemIcon({won.index, won.num}, 200);
  // The icon is only a picture here, so its click callback is set to an empty one.
  icon->onIconClickCallBack({});
  return Celebration{.quality = thing.quality,
                     .picture = engine::column({.padding = {0, 0, 0, 70}}, {icon}),
                     .title = getLang("special_title"),
                     .name = thing.name,
                     .text = thing.text};
});

}  // namespace kite
