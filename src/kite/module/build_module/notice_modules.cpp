/*
 * Builds the notice for a unit that has become available. The module looks the weapon up, collects
 * a line that names its factory and one for each property, and passes them with the icon to a
 * helper that sets the glow on top and the closing button below.
 */
#include "engine/sprite.h"
#include "kite/event/armory.h"
#include "kite/kit/colors.h"
#include "kite/kit/item_compoment.h"
#include "kite/kit/lang.h"
#include "kite/kit/rows.h"
#include "kite/kit/unit_properties.h"
#include "kite/manager/armory_manager.h"
#include "kite/manager/build_manager.h"
#include "kite/module/dialog_module.h"
#include "look/widgets/button.h"
#include "look/widgets/panel.h"

// Great moments of the base.
namespace kite {

using namespace engine;

namespace {

// A thing in a glow, with a line about it and a button that closes the notice.
NodeRef celebration(NodeRef thing, std::vector<NodeRef> lines, std::function<void()> close) {
  auto glow = make<Sprite>(look::picture::glow());
  glow->setTint(look::palette::brass3);
  glow->setBlend(Blend::Additive);
  glow->setScale(2.4f);
  // The glow swells to 2.7 and shrinks to 2.3 without end; the 2.4 set above is just where the
  // first swell starts.
  glow->run(forever(sequence({scaleTo(0.9, 2.7f), scaleTo(0.9, 2.3f)})));
  // The thing and its glow go in front of the lines, so a caller passes the text lines alone.
  lines.insert(lines.begin(), stack({.height = 220}, {glow, std::move(thing)}));
  lines.push_back(row({look::button(getLang("alert_yes"), std::move(close),
                                    {.height = look::measure::largeButton, .width = 236})}));
  return column({.gap = 14, .padding = 24, .across = Lie::Fill}, std::move(lines));
}

NodeRef centred(std::string text) {
  auto style = look::quietText(look::type::body);
  style.align = Align::Centre;
  return make<Label>(std::move(text), style);
}

}  // namespace

// A unit that a factory can make from now on.
class NewWeaponModule final : public DialogModule {
  NodeRef initUI() override {
    setTitle(getLang("armory_new"));
    const auto* weapon = ArmoryManager::getWeaponCfgById(loadData<NewWeaponMod>().index);
    // This must come before the lines are built, because they read the weapon's row.
    if (!weapon) return nullptr;
    // leixing counts from 1 and the table from 0, so type 3 reads entry 2.
    std::vector<NodeRef> lines{centred(getLang(
        "armory_new_text", the<BuildManager>().getBuildName(factoryIds[weapon->leixing - 1])))};
    // The label's key is made from the property's key, so a new property needs a text named to
    // match.
    for (const auto& property : the<UnitProperties>().of(*weapon))
      lines.push_back(attributeLine(getLang("property_" + property.key), valueText(property)));
    auto icon = itemIcon({weapon->id, 0}, 132);
    auto name =
        make<Label>(getLang(weapon->name),
                    look::outlinedText(look::type::title, getQualityColor3b(weapon->pinzhi)));
    return celebration(column({.gap = 10}, {icon, name}), std::move(lines), [this] { close(); });
  }
};
const ModuleRow<NewWeaponModule, NewWeaponMod> newWeapon;

}  // namespace kite
