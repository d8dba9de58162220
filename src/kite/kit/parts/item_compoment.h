#pragma once
#include "kite/core/item_count.h"
#include "kite/kit/things.h"
#include "look/widgets/item.h"

namespace kite {

// The icon of an item, with all that Things knows of it. A tap tells more about it.
class ItemCompoment final : public look::ItemFrame {
 public:
  explicit ItemCompoment(float side = look::measure::itemInRow);

  void setItemDatas(std::int32_t itemId, std::int64_t count = 0);  // a count of 0 is not shown
  // Replaces the details that a tap shows. With an empty function the icon ignores taps.
  void onIconClickCallBack(std::function<void()> clicked);
  // Marks the item as claimed: gray, with a tick.
  void setGot(bool got);

  void layout() override;

 private:
  ItemCount _item;
  engine::Sprite *_glow = nullptr, *_tick = nullptr;
};

engine::Ref<ItemCompoment> itemIcon(ItemCount item, float side = look::measure::itemInRow);

}  // namespace kite
