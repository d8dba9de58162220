/*
 * Builds the pieces that the device windows share: cells, titles, property lines, the row of the
 * served unit, and the look and check of a button that costs items. The functions keep no state of
 * their own. For a payment, a window dresses its button with showUpgradeOrGet while drawing and
 * calls hasOrGet when it is tapped; sending the request is left to the window.
 */
#include "kite/module/ship_module/device/device_parts.h"

#include "kite/kit/colors.h"
#include "kite/kit/parts/item_compoment.h"
#include "kite/kit/parts/rows.h"
#include "kite/kit/things.h"
#include "kite/manager/armory/armory_manager.h"
#include "kite/module/showcase.h"
#include "look/widgets/item.h"

namespace kite {

using namespace engine;

NodeRef deviceCell(const DeviceRecord& device, float side) {
  const auto* row = ArmsDeviceManager::getDeviceCfg(device.podid);
  // Sides above 126 take icon2, so the cell of 150 on a card gets it, while those of 110 and 100
  // get icon1. Without a config row the icon name is empty, but the frame and the stars are still
  // built. The stars are a fifth of the side: 30 for 150.
  const auto icon = !row ? "" : side > 126 ? row->icon2 : row->icon1;
  return column({.gap = 6}, {look::item(device.jinjie, icon, {}, side),
                             look::stars(device.star, mostDeviceStars(device.podid), side / 5)});
}

std::string deviceTitle(const DeviceRecord& device) {
  const auto* row = ArmsDeviceManager::getDeviceCfg(device.podid);
  return colored(getLang("common_role_level", device.level) + " " + (row ? getLang(row->name) : ""),
                 getQualityColor3b(device.jinjie));
}

NodeRef deviceShowcase(const DeviceRecord& device, Size size, Nodes above) {
  // Put in front of the caller's nodes, so that theirs are the later ones and lie on top. For a
  // height of 270 the cell's side is 140.4, enough for the larger icon.
  above.insert(above.begin(),
               column({.gap = 8}, {deviceCell(device, size.height * 0.52f),
                                   richText(deviceTitle(device), look::outlinedText(24))}));
  return row({showcase(device.jinjie, size, stack({}), std::move(above))});
}

NodeRef deviceUnitRow(const DeviceCfg& row, std::function<void()> leaving) {
  const auto* unit = ArmoryManager::getWeaponCfgById(row.firstUnit());
  // A null row tells the caller that the unit has no config.
  if (!unit) return nullptr;
  const auto amount = the<ArmoryManager>().getWeaponAmount(unit->id);
  // `leaving` also runs when the device's config row is not found. It is called without a check,
  // so it must not be an empty function.
  const auto produce = [id = row.id, leaving = std::move(leaving)] {
    const auto leave = leaving;  // it may remove this button
    if (const auto* device = ArmsDeviceManager::getDeviceCfg(id))
      ArmsDeviceManager::onClickProduce(*device);
    leave();
  };
  auto link = look::button(getLang("armsDevice_12"), produce,
                           {.kind = look::ButtonKind::Blue, .width = 140});
  // A unit with index 0 or less keeps its row and amount but loses the link.
  link->setVisible(unit->index > 0);
  return infoRow({.left = itemIcon({unit->id, amount}),
                  .title = colored(getLang(unit->name), getQualityColor3b(unit->pinzhi)),
                  .text = getLang("armsDevice_25", amount),
                  .right = link});
}

NodeRef componentCell(std::int32_t componentId, std::int32_t level, float side) {
  const auto* row = config<DeviceZujianCfg>().find(componentId);
  const auto& rank = componentLook(level);
  // One level number stands for a quality and a number of stars, which componentLook separates.
  // The stack has a fixed height, so the cell is equally tall whatever the stars need.
  return column({.gap = 4},
                {look::item(rank.pinzhi, row ? row->icon : "", {}, side),
                 stack({.height = side / 4}, {look::stars(rank.xingji, rank.max, side / 4)})});
}

NodeRef propertyLines(const std::vector<ItemCount>& now, const std::vector<ItemCount>& next) {
  Nodes lines;
  for (std::size_t at = 0; at < now.size(); ++at) {
    // The lists are paired by index and not by id, so both must hold the same properties in the
    // same order. If `next` is shorter, the lines beyond its end show the present value alone.
    const auto then = at < next.size() ? std::optional(double(next[at].count)) : std::nullopt;
    lines.push_back(propertyLine(now[at].id, double(now[at].count), then));
  }
  return column({.gap = 4, .across = Align::Fill}, std::move(lines));
}

std::vector<ItemCount> propertiesOf(const DeviceRecord& device) {
  return getDeviceTotalProperity(device.podid, device.level, device.star);
}

void showUpgradeOrGet(look::Button& button, const std::string& textKey, ItemCount cost) {
  // This settles only the look. The amount can change before the tap, so the button's handler has
  // to ask hasOrGet again.
  const bool isEnough = ownedAmount(NeedKind::Item, cost.id) >= cost.count;
  button.setText(getLang(isEnough ? textKey : "armsDevice_27"));
  button.setKind(isEnough ? look::ButtonKind::Yellow : look::ButtonKind::Blue);
}

bool hasOrGet(ItemCount cost) {
  // With a cost of 10 and 7 owned, 3 are missing and the sources open for 3. With 12 owned the
  // result is -2, which counts as enough.
  const auto missing = cost.count - ownedAmount(NeedKind::Item, cost.id);
  if (missing > 0) ArmsDeviceManager::onClickGet(cost.id, missing);
  return missing <= 0;
}

Share deviceShare(std::int32_t id, ArmsDeviceManager::ShareFrom from) {
  // Copies the id and the origin, so the share can be used after this function has returned.
  return {[=](ShareTo channel) {
    return the<ArmsDeviceManager>().toShareDevice(int(channel), id, from);
  }};
}

}  // namespace kite
