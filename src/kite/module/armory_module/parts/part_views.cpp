/*
 * Draws a part as an icon, as a row with a button, or as lines that set its values beside those
 * after a step. The rows reuse the icon, and all of it is built from the ItemData handed in, so a
 * changed copy can be drawn like a real part.
 */
#include "kite/module/armory_module/parts/part_views.h"

#include "kite/kit/parts/item_compoment.h"

namespace kite {

using namespace engine;

NodeRef partIcon(const ItemData& part, float side, std::function<void()> tapped) {
  auto icon = itemIcon({part.itemId, 0}, side);
  icon->setCount(getLang("codeWord_132", part.level));
  if (part.diy > 0) icon->setLevel("+" + std::to_string(part.diy));
  icon->onIconClickCallBack(std::move(tapped));
  return icon;
}

NodeRef partRow(const ItemData& part, NodeRef button) {
  std::string properties;
  for (const auto& piece : EquipManager::getEquipPropertyStr(part)) properties += piece + "  ";
  return infoRow(
      {.left = partIcon(part, look::measure::itemInRow),
       .title = getQualityRGB(itemQuality(part.itemId)) + EquipManager::getEquipName(part),
       .text = properties,
       .right = std::move(button)});
}

Nodes partLines(const ItemData& part, const std::optional<ItemData>& next) {
  const auto valueOf = [](const ItemData& of, std::int32_t property) {
    const auto values = partValues(of);
    // A property that the part lacks counts as 0.
    const auto found = std::ranges::find(values, property, &PartValue::property);
    return found == values.end() ? 0 : found->value;
  };
  Nodes lines;
  for (const std::int32_t property : {136, 135, 71, 72, 299, 300}) {
    const auto now = valueOf(part, property);
    const auto then = next ? std::optional(valueOf(*next, property)) : std::nullopt;
    // A line is left out only if the value is 0 both now and then: 0 to 15 is shown, 0 to 0 is
    // not.
    if (now != 0 || then.value_or(0) != 0) lines.push_back(propertyLine(property, now, then));
  }
  // Rounded down first, so 99.9 is shown as 99.
  const auto score = [](const ItemData& of) { return formatNumber(std::floor(partScore(of))); };
  lines.push_back(
      attributeLine(getLang("part_score"), score(part), next ? score(*next) : "", "", "laurels"));
  return lines;
}

}  // namespace kite
