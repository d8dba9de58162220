#include "kite/module/armory_module/unit_sheet.h"

#include "engine/sprite.h"
#include "kite/event/armory/armory.h"
#include "kite/kit/colors.h"
#include "kite/kit/parts/rows.h"
#include "kite/kit/screen/alert_manager.h"
#include "kite/kit/text/lang.h"
#include "kite/kit/things.h"
#include "kite/kit/unit_properties.h"
#include "kite/manager/armory/armory_manager.h"
#include "kite/manager/build/build_manager.h"
#include "kite/module/celebration.h"
#include "kite/module/dialog_module.h"
#include "look/scenery/spotlight.h"
#include "look/widgets/bar.h"
#include "look/widgets/panel.h"

namespace kite {

using namespace engine;

namespace {

constexpr int steps = 10;

std::string iconOf(const UnitProperty& property) {
  static const std::map<std::string, std::string> icons = {
      {"gongji", "sword-wound"}, {"hp", "shield"},       {"mingzhong", "on-target"},
      {"shanbi", "run"},         {"baoji", "crosshair"}, {"kangbao", "checked-shield"},
      {"zaizhong", "weight"}, {"chuanci", "arrow-dunk"}, {"fanghu", "armor-vest"}, {"baolie", "burst-blob"}, {"jianren", "anvil"}, {"atomAtk", "nuclear-bomb"}, {"atomDef", "bunker"},    {"atomRate", "nuclear"}};
  return icons.at(property.key);
}

// A value on its way: percentages keep one decimal, so that the text does not jump.
std::string roughText(UnitProperty property, int step) {
  property.value = property.value * step / steps;
  return property.isPer ? formatText("%.1f%%", double(property.value) / 100) : valueText(property);
}

NodeRef propertyBar(const UnitProperty& property, std::int32_t length, Growth growth) {
  auto bar = make<look::Bar>(look::BarStyle{.kind = look::BarKind::Blue, .height = 16});
  auto value =
      make<Label>("", TextStyle{.size = 17, .color = COLOR_1, .width = 62, .align = Align::Right});
  const auto show = [=, &bar = *bar, &value = *value](int step) {
    bar.setProgress(length * step, WuQiCfg::longestBar * steps, look::Bar::Motion::Jump);
    const bool arrived = step == steps && growth == Growth::Animated;
    value.setText(arrived ? valueText(property) : roughText(property, step));
  };
  const int first = growth == Growth::Animated ? 1 : steps;
  show(first);
  std::vector<Action> growing;
  for (int step = first + 1; step <= steps; ++step)
    growing.push_back(sequence({wait(0.05), call([=] { show(step); })}));
  bar->run(sequence(std::move(growing)));

  const auto key = "property_" + property.key;
  auto name = look::quietText();
  name.width = 132;
  auto line = row({.gap = 8, .height = 26},
                  {make<Sprite>(look::icon(iconOf(property), 24, {look::brassShades, 1, 2})),
                   make<Label>(getLang(key), name), grow(bar), value});
  onTap(*line, [key] {
    the<AlertManager>().showPureTextTipsAlert(
        {"ArmoryPropertyMovie:InfoClick",
         colored(getLang(key), COLOR_5) + "\n" + getLang(key + "_text")});
  });
  return line;
}

// A unit with all that the player's bonuses add to it.
class WeaponTipsModule final : public DialogModule {
  NodeRef initUI() override {
    const auto* unit = ArmoryManager::getWeaponCfgById(loadData<WeaponTipsMod>().weaponId);
    if (!unit) return nullptr;
    const auto& armory = the<ArmoryManager>();
    constexpr float side = 190;
    setTitle(getLang(unit->name));
    auto picture = stack(
        {.width = side, .height = side},
        {make<Sprite>(look::spotlight(unit->pinzhi, {side, side})), productPicture(unit->id, 130)});
    auto facts = column({.gap = 6, .across = Lie::Fill},
                        {make<Label>(getLang(unit->name + "_text"), look::quietText()),
                         attributeLine(getLang("armory_kind"),
                                       getLang("armory_tab" + std::to_string(unit->leixing))),
                         attributeLine(getLang("armory_power"),
                                       formatNumber(double(armory.getWeaponPower(unit->id)))),
                         attributeLine(getLang("common_amount"),
                                       formatNumber(double(armory.getWeaponAmount(unit->id))))});
    std::vector<NodeRef> lines{
        row({.gap = 16}, {look::inset({.padding = 3}, {picture}), grow(facts)})};
    if (const auto* details = ArmoryManager::getWeaponDetailCfgById(unit->id))
      lines.push_back(make<Label>(getLang(details->desc), look::quietText(look::type::body)));
    lines.push_back(look::sectionHead(getLang("armory_withBonuses")));
    for (const auto& property : the<UnitProperties>().of(*unit)) {
      const auto gain = valueText({.value = property.gained, .isPer = property.isPer});
      lines.push_back(attributeLine(getLang("property_" + property.key), valueText(property), "",
                                    property.gained > 0 ? "+" + gain : " ", iconOf(property)));
    }
    return column({.gap = 8, .padding = 20, .across = Lie::Fill}, std::move(lines));
  }
  void outsideClick() override { close(); }
};
const ModuleRow<WeaponTipsModule, WeaponTipsMod> tips{{.onLayer = ALERT_LAYER}};

// A unit that a factory can make from now on.
const auto newWeapon = celebration<NewWeaponMod>([](auto& mod) -> std::optional<Celebration> {
  const auto* unit = ArmoryManager::getWeaponCfgById(mod.index);
  if (!unit) return {};
  const auto factory = the<BuildManager>().getBuildName(factoryIds[unit->leixing - 1]);
  return Celebration{.quality = unit->pinzhi,
                     .picture = column({.padding = {0, 0, 0, 60}}, {productPicture(unit->id, 300)}),
                     .title = getLang("armory_new"),
                     .name = getLang(unit->name),
                     .text = getLang("armory_new_text", factory)};
});

}  // namespace

NodeRef productPicture(std::int32_t id, float side) {
  const Thing thing = itemThing(id);
  const auto colors = look::qualityColors(thing.quality);
  const auto shades = thing.color ? look::shades(*thing.color)
                                  : std::vector{look::palette::white, colors.light, colors.mid};
  return make<Sprite>(look::icon(thing.icon, side, {shades, 3, 6}));
}

NodeRef propertyBars(const WuQiCfg& unit, Growth growth) {
  constexpr std::size_t most = 5;
  std::vector<NodeRef> bars;
  for (const auto& property : UnitProperties::bare(unit)) {
    const auto at = bars.size();
    if (at == most) break;
    bars.push_back(
        propertyBar(property, at < unit.shuxingzhu.size() ? unit.shuxingzhu[at] : 0, growth));
  }
  return column({.gap = 4, .across = Lie::Fill}, std::move(bars));
}

}  // namespace kite
