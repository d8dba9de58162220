/*
 * Fills an item's frame with the looks that belong to its id, and can lay a pulsing glow and a
 * tick over it. Both sprites are made when first needed and afterwards only shown or hidden, so
 * the same icon can be given another item. Their sizes and places are set in layout(), as they
 * depend on the side.
 */
#include "kite/kit/parts/item_compoment.h"

#include "kite/kit/colors.h"
#include "kite/kit/screen/alert_manager.h"
#include "kite/kit/text/lang.h"

namespace kite {

using namespace engine;

ItemCompoment::ItemCompoment(float side) : ItemFrame(side) {
  // Reads _item at the tap, so the details are those of the item set last.
  onIconClickCallBack([this] { the<AlertManager>().showItemTipsAlert(_item.id, _item.count); });
}

void ItemCompoment::setItemDatas(std::int32_t itemId, std::int64_t count) {
  _item = {itemId, count};
  const Thing thing = itemThing(itemId);
  setQuality(thing.quality);
  setIcon(thing.icon, thing.color);
  if (thing.figure) setPicture(thing.figure(std::round(size().width * 0.9f)));
  setCount(count > 0 ? "×" + formatNumber(double(count)) : "");

  if (!_glow && thing.glows) {
    add(_glow = make<Sprite>(look::picture::glow()).get());
    _glow->setBlend(Blend::Additive);
    _glow->run(forever(sequence({fadeTo(0.8, 90), fadeTo(0.8, 220)})));
  }
  if (!_glow) return;
  _glow->setVisible(thing.glows);
  _glow->setTint(look::qualityColors(thing.quality).mid);
}

void ItemCompoment::onIconClickCallBack(std::function<void()> clicked) {
  clicked ? onTap(*this, std::move(clicked)) : ignoreTouches();
}

void ItemCompoment::setGot(bool got) {
  // Only ground and icon turn gray, so the tick keeps its color.
  kite::setGray(ground(), got);
  kite::setGray(icon(), got);
  if (!_tick) add(_tick = make<Sprite>().get(), 2);
  _tick->setVisible(got);
  // A new tick has no picture until layout() gives it one.
  askLayout();
}

void ItemCompoment::layout() {
  ItemFrame::layout();
  const float side = size().width;
  // With a side of 100 the glow is 130 wide and centered, so it reaches 15 beyond each edge.
  if (_glow) _glow->setSize({side * 1.3f, side * 1.3f})->setPosition(side / 2, side / 2);
  if (!_tick) return;
  _tick->setPicture(
      look::icon("check-mark", std::round(side * 0.7f),
                 {{Color::hex(0xD3FFD2), look::palette::green, Color::hex(0x2FA64F)}, 2, 3}));
  _tick->setPosition(side / 2, side / 2);
}

Ref<ItemCompoment> itemIcon(ItemCount item, float side) {
  auto icon = make<ItemCompoment>(side);
  icon->setItemDatas(item.id, item.count);
  return icon;
}

}  // namespace kite
