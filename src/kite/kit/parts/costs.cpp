#include "kite/kit/parts/costs.h"

#include "engine/sprite.h"
#include "kite/event/bag/item.h"
#include "kite/kit/colors.h"
#include "kite/kit/screen/alert_manager.h"
#include "kite/kit/screen/tips_word_manager.h"
#include "kite/rule/bag/item.h"
#include "look/widgets/item.h"
#include "look/widgets/panel.h"

namespace kite {

using namespace engine;

namespace {

constexpr int columns = 4;
constexpr float height = 124, wideHeight = 82;

Color metColor(std::int64_t owned, std::int64_t needed) {
  return owned >= needed ? COLOR_2 : COLOR_6;
}

PictureRef tilePicture(bool met) {
  constexpr float side = 48;
  return look::picture::part(
      met ? "cost/met" : "cost/short", {side, side},
      [=](Canvas& canvas) {
        using namespace look;
        const Rect area{0, 0, side, side};
        plate(canvas, {0, 3, side, side}, 8, palette::shadow.fade(0.45));
        plate(canvas, area, 8, vertical(0, side, {palette::navy6, palette::navy7, palette::navy8}),
              {palette::abyss, 2.5});
        plate(canvas, inner(area, 1.5f), 7, {},
              {met ? palette::steel4.fade(0.55) : palette::red, met ? 1.5f : 2});
      },
      {14, 14, 14, 14});
}

NodeRef tile(const Need& need, bool wide) {
  const Thing thing = the<Things>().find(need.kind, need.id);
  const bool met = thing.owned >= need.count;
  const Color color = thing.color.value_or(getQualityColor3b(thing.quality));
  auto owned = make<Label>(formatNumber(double(thing.owned)),
                           look::bodyText(look::type::rowTitle, metColor(thing.owned, need.count)));
  auto needed = make<Label>("/ " + formatNumber(double(need.count)), look::bodyText());
  NodeRef content;
  if (wide) {
    auto texts = column(
        {.gap = 4, .across = Lie::Start},
        {make<Label>(thing.name, look::bodyText(18, color)), row({.gap = 6}, {owned, needed})});
    auto frame = look::item(thing.quality, {}, {}, 66);
    frame->setIcon(thing.icon, thing.color);
    content = row({.gap = 12, .padding = {8, 0}, .along = Lie::Start}, {frame, texts});
  } else {
    auto icon = make<Sprite>(look::icon(thing.icon, 46, {look::shades(color), 1.3f, 2}));
    content = column({.gap = 2}, {icon, owned, needed});
  }
  auto made = stack({.across = Lie::Fill, .height = wide ? wideHeight : height},
                    {grow(make<look::Plate>(tilePicture(met), Size{})), content});
  onTap(*made, [=] {
    const bool isItem = need.kind == NeedKind::Item || need.kind == NeedKind::Resource;
    if (!met && isItem) return doNotEnoughItem(need.id);
    the<AlertManager>().showThingTipsAlert(need.kind, need.id);
  });
  return grow(made, 2);
}

}  // namespace

std::string costText(std::int64_t owned, std::int64_t needed) {
  return colored(formatNumber(double(owned)), metColor(owned, needed)) + "/" +
         formatNumber(double(needed));
}

std::string progressText(std::int64_t value, std::int64_t goal) {
  return "(" + colored(std::to_string(value), metColor(value, goal)) + "/" + std::to_string(goal) +
         ")";
}

NodeRef costStrip(const std::vector<Need>& needs) {
  if (needs.size() == 1) return row({space(), tile(needs.front(), true), space()});
  const bool wide = needs.size() == 2;
  std::vector<NodeRef> lines, line;
  for (const auto& need : needs) {
    line.push_back(tile(need, wide));
    if (line.size() == columns || &need == &needs.back()) {
      lines.push_back(row({.gap = look::measure::gap}, std::exchange(line, {})));
    }
  }
  return column({.gap = look::measure::gap, .across = Lie::Fill}, std::move(lines));
}

NodeRef resourceStrip() {
  std::vector<NodeRef> parts;
  for (std::int32_t id = GameDef::ITEM_GOLD; id <= GameDef::ITEM_SILICON; ++id) {
    const Thing thing = itemThing(id);
    auto icon = make<Sprite>(
        look::icon(thing.icon, 26, {look::shades(thing.color.value_or(COLOR_1)), 1.4f, 2}));
    parts.push_back(grow(row(
        {.gap = 4}, {icon, make<Label>(formatNumber(double(thing.owned)), look::bodyText(17))})));
  }
  return row(
      {.padding = {look::measure::screenMargin, 4, look::measure::screenMargin, 0}, .height = 48},
      std::move(parts));
}

void doNotEnoughItem(std::int32_t itemId, std::int32_t code) {
  EventName::ITEM_SHORT missing{itemId, code};
  dispatchEvent(missing);
  if (!missing.handled) the<TipsWordManager>().showKey("kit_notEnough", itemThing(itemId).name);
}

}  // namespace kite
