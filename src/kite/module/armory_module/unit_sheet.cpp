/*
 * Shows what a unit is and what it can do: a dialog with its facts and properties, the celebration
 * of a new one, and the pictures, bars and cells that other windows can use. The dialog draws from
 * the tables and managers at once, asks the server for the power list while loading and redraws
 * when that answer comes. propertyBars uses the bare properties of a unit, while the dialog takes
 * those from UnitProperties::of and adds what was gained. setIconFilter recolours the rows of
 * propertyBars and finds their icons by the name "icon", so that name ties the two together.
 */
#include "kite/module/armory_module/unit_sheet.h"

#include "engine/sprite.h"
#include "kite/event/armory/armory.h"
#include "kite/kit/colors.h"
#include "kite/kit/parts/page_parts.h"
#include "kite/kit/parts/rows.h"
#include "kite/kit/screen/alert_manager.h"
#include "kite/kit/text/lang.h"
#include "kite/kit/things.h"
#include "kite/kit/unit_figure.h"
#include "kite/kit/unit_kinds.h"
#include "kite/kit/unit_properties.h"
#include "kite/manager/armory/armory_manager.h"
#include "kite/manager/build/build_manager.h"
#include "kite/module/celebration.h"
#include "kite/module/dialog_module.h"
#include "kite/rule/build/refit.h"
#include "look/scenery/spotlight.h"
#include "look/widgets/bar.h"
#include "look/widgets/panel.h"

namespace kite {

using namespace engine;

namespace {

// An animated bar shows the first step at once and the other nine 0.05 seconds apart, so it takes
// 0.45 seconds to grow.
constexpr int steps = 10;

std::string iconOf(const std::string& key) {
  static const std::map<std::string, std::string> icons = {
      {"gongji", "sword-wound"},   {"hp", "shield"},         {"mingzhong", "on-target"},
      {"shanbi", "run"},           {"baoji", "crosshair"},   {"kangbao", "checked-shield"},
      {"zaizhong", "weight"},      {"atomRate", "nuclear"},  {"chuanci", "arrow-dunk"},
      {"fanghu", "armor-vest"},    {"baolie", "burst-blob"}, {"jianren", "anvil"},
      {"atomAtk", "nuclear-bomb"}, {"atomDef", "bunker"}};
  // A property without a picture of its own gets the gears.
  return icons.contains(key) ? icons.at(key) : "gears";
}

// A value on its way: percentages keep one decimal, so that the text does not jump.
std::string roughText(UnitProperty property, int step) {
  // The property came by value, so the caller's stays whole. Percentages are held in hundredths:
  // 1234 at step 5 becomes 617 and reads 6.2%.
  property.value = property.value * step / steps;
  return property.isPer ? formatText("%.1f%%", double(property.value) / 100) : valueText(property);
}

NodeRef propertyBar(const UnitProperty& property, std::int32_t length, Growth growth) {
  auto bar = make<look::Bar>(look::BarStyle{.kind = look::BarKind::Blue, .height = 16});
  auto value = make<Label>(
      "", TextStyle{.size = 17, .color = COLOR_1, .width = 62, .align = TextAlign::Right});
  // The closure refers to the two nodes without owning them. It runs as an action of the bar
  // itself, and an owning reference would let the bar keep itself alive through that action.
  const auto show = [=, &bar = *bar, &value = *value](int step) {
    // Both sides are scaled by the number of steps instead of dividing the length. A length of 80
    // at step 5 is 400 against ten times the longest bar, the same share as 40 against one.
    bar.setProgress(length * step, WuQiCfg::longestBar * steps, look::Bar::Motion::Jump);
    // The last step uses the exact text, so a rounded value never remains.
    value.setText(step == steps ? valueText(property) : roughText(property, step));
  };
  // Without animation the first step is already the last: the loop below adds nothing and the bar
  // stands at its full length from the start.
  const int first = growth == Growth::Animated ? 1 : steps;
  show(first);
  std::vector<Action> growing;
  for (int step = first + 1; step <= steps; ++step)
    growing.push_back(sequence({wait(0.05), call([=] { show(step); })}));
  bar->run(sequence(std::move(growing)));

  auto icon = make<Sprite>(look::icon(iconOf(property.key), 24, {look::brassShades, 1, 2}));
  // setIconFilter looks the icon up by this name.
  icon->setName("icon");
  auto name = look::quietText();
  name.width = 132;
  auto line = row({.gap = 8, .height = 26},
                  {icon, make<Label>(getLang("property_" + property.key), name), grow(bar), value});
  onTap(*line, [key = property.key] { explainProperty(key); });
  return line;
}

// leixing counts from 1, so type 1 is made in factoryIds[0]. It must be a valid type when index is
// above 0; otherwise it is not used and the maker is BUILDING_PEPACK.
std::string makerOf(const WuQiCfg& unit) {
  return the<BuildManager>().getBuildName(unit.index > 0 ? factoryIds[unit.leixing - 1]
                                                         : GameDef::BUILDING_PEPACK);
}

// A unit with all that the player's bonuses add to it.
class WeaponTipsModule final : public DialogModule {
  void registerAll() override { refreshOn<WeaponPowerListRsp>(); }
  void doLoad() override {
    DialogModule::doLoad();
    // By itself the server tells only what changes the player's power.
    request(WeaponPowerListReq{});
  }
  NodeRef initUI() override { return _room; }
  void doRefresh() override {
    // The unit is looked up afresh at each refresh. An unknown id leaves the dialog as it was,
    // which is empty at first.
    const auto* unit = ArmoryManager::getWeaponCfgById(loadData<WeaponTipsMod>().weaponId);
    if (!unit) return;
    const auto& armory = the<ArmoryManager>();
    constexpr float side = 190;
    setTitle(getLang(unit->name));
    auto picture = stack(
        {.width = side, .height = side},
        {make<Sprite>(look::spotlight(unit->pinzhi, {side, side})), productPicture(unit->id, 130)});
    auto facts = column(
        {.gap = 6, .across = Align::Fill},
        {make<Label>(getLang(unit->name + "_text"), look::quietText()),
         attributeLine(getLang("armory_kind"), kindName(unit->leixing)),
         attributeLine(getLang("armory_power"),
                       formatNumber(double(armory.getWeaponPower(unit->id)))),
         attributeLine(getLang("chat_own_count"),
                       formatNumber(double(armory.getWeaponAmount(unit->id)))),
         attributeLine(getLang("armory_made_in"),
                       unit->shifoutupo == 1 ? getLang("armory_after_breakthrough", makerOf(*unit))
                                             : makerOf(*unit))});
    std::vector<NodeRef> lines{
        row({.gap = 16}, {look::inset({.padding = 3}, {picture}), grow(facts)})};
    // Not every unit needs an entry here; without one the description is left out.
    if (const auto* details = ArmoryManager::getWeaponDetailCfgById(unit->id))
      lines.push_back(make<Label>(getLang(details->desc), look::quietText(look::type::body)));
    lines.push_back(look::sectionHead(getLang("armory_withBonuses")));
    Nodes cells;
    for (const auto& property : the<UnitProperties>().of(*unit)) {
      auto value = valueText(property);
      // Only a gain above zero is added, in its own colour. It takes over isPer, so a percentage
      // gets a percentage as its bonus.
      if (property.gained > 0)
        value +=
            colored(" +" + valueText({.value = property.gained, .isPer = property.isPer}), COLOR_2);
      cells.push_back(armoryPropertyCell(property.key, value, explainProperty));
    }
    lines.push_back(inColumns(std::move(cells), 2));
    // The room outlives each refresh, so the old contents must go first, or the answer to the
    // request would add a second copy below them.
    _room->removeChildren();
    _room->add(column({.gap = 8, .padding = 20, .across = Align::Fill}, std::move(lines)));
  }
  void outsideClick() override { close(); }

  // Handed out once by initUI and refilled by doRefresh.
  const BoxRef _room = column({.across = Align::Fill}, {});
};
const ModuleRow<WeaponTipsModule, WeaponTipsMod> tips{{.onLayer = ALERT_LAYER}};

// A unit that a factory, or the refit plant, can make from now on.
const auto newWeapon = celebration<NewWeaponMod>([](auto& mod) -> std::optional<Celebration> {
  // An unknown unit gives an empty result, so there is no celebration to show.
  const auto* unit = ArmoryManager::getWeaponCfgById(mod.index);
  if (!unit) return {};
  return Celebration{.quality = unit->pinzhi,
                     .picture = column({.padding = {0, 0, 0, 60}}, {productPicture(unit->id, 300)}),
                     .title = getLang("armory_new"),
                     .name = getLang(unit->name),
                     .text = getLang("armory_new_text", makerOf(*unit))};
});

}  // namespace

// The key leads to two texts: "hp" takes its heading from property_hp and its explanation from
// property_hp_text.
void explainProperty(const std::string& key) {
  the<AlertManager>().showPureTextTipsAlert(
      {"ArmoryPropertyMovie:InfoClick",
       colored(getLang("property_" + key), COLOR_5) + "\n" + getLang("property_" + key + "_text")});
}

// The frame keeps the size that was asked for even when a figure is larger: at a side of 130 the
// figure is given 175.5 and reaches over the edge, while the layout still counts 130.
NodeRef productPicture(std::int32_t id, float side) {
  const Thing thing = itemThing(id);
  // A figure is wider than high, so it may take a larger square than an icon.
  return stack({.width = side, .height = side},
               {thingPicture(thing, thing.figure ? side * 1.35f : side)});
}

NodeRef propertyBars(const WuQiCfg& unit, Growth growth) {
  constexpr std::size_t most = 5;
  std::vector<NodeRef> bars;
  for (const auto& property : UnitProperties::bare(unit)) {
    // The number of bars made so far is the index of the next property. A unit with six properties
    // loses the sixth, and one with fewer lengths than properties gets a bar of length 0 for the
    // remainder, with its value still written beside it.
    const auto at = bars.size();
    if (at == most) break;
    bars.push_back(
        propertyBar(property, at < unit.shuxingzhu.size() ? unit.shuxingzhu[at] : 0, growth));
  }
  return column({.gap = 4, .across = Align::Fill}, std::move(bars));
}

// `index` counts from 1, and 0 means all bars; a number beyond the last changes nothing. Without a
// colour the filter is white, which becomes 1, 1, 1 and gives the icons back their own colours.
// Every child of `bars` must have an icon by that name, as the rows of propertyBars do.
void setIconFilter(Node& bars, std::optional<Color> rgb, int index) {
  int place = 0;
  for (const auto& bar : bars.children()) {
    // `place` goes up for every child, even when 0 selects them all, because the increment stands
    // first in the test. With index 2 the first bar is passed over, the second coloured and the
    // third passed over.
    if (++place != index && index != 0) continue;
    const auto& [r, g, b, a] = rgb.value_or(look::palette::white);
    bar->child("icon")->setFilter({float(r) / 255, float(g) / 255, float(b) / 255});
  }
}

NodeRef armoryPropertyCell(const std::string& key, const std::string& value,
                           std::function<void(const std::string& key)> info, float size) {
  // Stays null without `info`, and the cell then has no mark to tap.
  NodeRef button;
  if (info) {
    // The mark is drawn at 22, but the area that takes the tap has the full touch size.
    button = stack({.width = look::measure::touch, .height = look::measure::touch},
                   {make<Sprite>(look::icon("info", 22, {{look::palette::steel3}, 1, 1}))});
    button->setName("info_" + key);
    // Copies `info` and the key, since the tap comes long after this call has returned.
    onTap(*button, [=] { info(key); });
  }
  auto texts =
      column({.across = Align::Start}, {make<Label>(getLang("property_" + key), look::quietText()),
                                        richText(value, look::bodyText(20))});
  auto icon = make<Sprite>(look::icon(iconOf(key), size, {look::brassShades, 1, 2}));
  return look::inset({.padding = {12, 6, 0, 6}, .across = Align::Fill},
                     {row({.gap = 12}, {icon, grow(texts), button})});
}

}  // namespace kite
