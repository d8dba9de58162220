/*
 * Offers the carriers of a roster that suit one attack type and reports the choice to the editor
 * that asked. ShipFightMod brings the request in, the answer leaves as ARMY_SELECT_SHIP with that
 * editor's number, and ship messages refill the list in the meantime.
 */
#include "engine/list.h"
#include "kite/event/troop/army.h"
#include "kite/kit/colors.h"
#include "kite/kit/parts/rows.h"
#include "kite/kit/text/lang.h"
#include "kite/manager/ship/ship_manager.h"
#include "kite/module/dialog_module.h"
#include "kite/module/troop_module/army_cells.h"
#include "look/scenery/units.h"
#include "look/widgets/button.h"

namespace kite {
namespace {

using namespace engine;

// The player's carriers, for one of them to lead the troop in the editor.
class ShipFightModule final : public DialogModule {
  const ShipFightMod& wanted() const { return loadData<ShipFightMod>(); }
  AttackType attackType() const { return AttackType(wanted().atkType); }
  const Roster& roster() const { return wanted().roster ? *wanted().roster : ownRoster(); }

  void registerAll() override { refreshOn<ShipInfoRsp, ShipDataNotify, ShipInfoNotify>(); }
  NodeRef initUI() override {
    constexpr std::size_t fewest = 1, most = 6;
    setTitle(getLang("army_carriers"));
    _list->setPlaceholder(make<Label>(getLang("army_no_carriers"), look::quietText()));
    // With 0 carriers there is still one row of room for the placeholder, and 9 get the height of
    // 6. For n rows the list takes n - 1 gaps of 8 and a padding of 16 at both ends, which comes
    // to n * (row + 8) + 24.
    const auto rows = std::clamp(roster().carriers(attackType()).size(), fewest, most);
    return stack({.height = float(rows) * (look::measure::row + 8) + 24}, {grow(_list)});
  }
  void doRefresh() override { _list->show(roster().carriers(attackType())); }

  NodeRef shipRow(const Carrier& carrier) {
    const auto& ship = carrier.data;
    const int quality = carrier.row->color;
    const bool leads = ship.index == wanted().shipIndex;
    // A ship status other than 0 counts for a march alone, while taken counts for any attack type.
    const bool isBusy = wanted().taken.contains(ship.index) ||
                        (attackType() == AttackType::March && ship.status != 0);
    // Leading is tested before busy, so the present carrier can be taken off even when it is busy;
    // its button sends index 0, for no carrier.
    auto button = look::button(
        getLang(leads    ? "army_take_off"
                : isBusy ? "ship_97"
                         : "ship_fight"),
        [this, index = leads ? 0 : ship.index] { choose(index); },
        {.kind = leads ? look::ButtonKind::Blue : look::ButtonKind::Yellow, .width = 112});
    button->setGray(isBusy && !leads);
    const auto name = ShipManager::getShipName(*carrier.row, ship.name, ship.grade);
    return infoRow({.left = make<Sprite>(look::shipPicture(look::UnitKind::Carrier, quality, 112)),
                    .title = colored(name, getQualityColor3b(quality)) + "  " +
                             getLang("codeWord_132", ship.level),
                    .text = carrierBonusText(carrier),
                    .right = button,
                    .isNew = leads});
  }

  // The event goes out before close(), while the dialog still holds the data that wanted() reads.
  void choose(std::int32_t index) {
    dispatchEvent(EventName::ARMY_SELECT_SHIP{wanted().editor, index});
    close();
  }

  const Ref<List<Carrier>> _list = make<List<Carrier>>(
      ListStyle{.gap = 8, .padding = 16}, [this](const Carrier& ship) { return shipRow(ship); });
};
const ModuleRow<ShipFightModule, ShipFightMod> table;

}  // namespace
}  // namespace kite
