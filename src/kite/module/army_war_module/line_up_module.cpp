// The order in which the troops of the squad fight.
#include "kite/game/answers.h"
#include "kite/kit/colors.h"
#include "kite/kit/parts/page_parts.h"
#include "kite/kit/parts/player_honors.h"
#include "kite/kit/screen/tips_word_manager.h"
#include "kite/module/army_war_module/army_war_parts.h"
#include "kite/module/dialog_module.h"
#include "kite/module/troop_module/line_up.h"
#include "look/widgets/panel.h"

namespace kite {
namespace {

using namespace engine;
using look::ButtonKind;

// Shows the order in which a squad's troops fight, lets the leader change it, and opens a second
// window with one troop's line-up. The order arrives from the server into _slots. Moves change
// just that local copy, doRefresh rebuilds the rows from it, and save sends it back, after which
// the answer closes the window. The second window gets its key from the tapped row, asks for the
// line-up on loading and draws it when the answer arrives.
class ArmyWarFormationSettingModule final : public DialogModule {
 public:
  ArmyWarFormationSettingModule() { setTitle(getLang("armyWar_79")); }

 private:
  void doLoad() override {
    // Drops the order of an earlier opening, so that it isn't taken for the current one while the
    // answer is under way.
    _slots.clear();
    if (armyWar().isInSquad()) armyWar().reqArmyWarDuiLieReq(armyWar().getBaseInfo()->id);
    DialogModule::doLoad();
  }
  void registerAll() override {
    on<ArmyWarDuiLieRsp>(ifAskedHere([this](auto& answer) {
      _slots = answer.list;
      refresh();
    }));
    // The squad can change while the window is open: a new leader needs the arrows and the save
    // button, and a player without a squad has nothing to see here.
    on<ArmyWarZuDuiInfoRsp>([this] { armyWar().isInSquad() ? refresh() : close(); });
    on<KfzStateNotify>([this] {
      if (armyWar().isLineUpOpen()) return;
      showTip("armyWar_line_up_closed");
      close();
    });
    on<ArmyWarSaveFormationRsp>(tip("armyWar_18"), ifAskedHere([this] { close(); }));
  }

  // The sum is signed because the unsigned index 0 minus 1 would wrap round to a huge number. With
  // three slots, 0 and -1 give -1, and 2 and 1 give 3; both return without a change.
  void move(std::size_t at, int way) {
    const auto other = std::ptrdiff_t(at) + way;
    if (other < 0 || other >= std::ssize(_slots)) return;
    std::swap(_slots[at], _slots[std::size_t(other)]);
    refresh();
  }

  // The others only look at the order.
  static bool leadsSquad() { return armyWar().isInSquad() && armyWar().getBaseInfo()->leader == 1; }

  // Sends the keys in the order shown, so the place in the list is the new fighting place. The key
  // is slot.time, the same value that the view button passes on.
  void save() const {
    std::vector<std::int64_t> order;
    for (const auto& slot : _slots) order.push_back(slot.time);
    armyWar().reqArmyWarSaveFormationReq(std::move(order));
  }

  NodeRef slotRow(std::size_t at) {
    const auto& slot = _slots[at];
    // Captures a copy of the slot, since move and a new answer change _slots while the row's
    // button may still exist. A roleId of 0 or less marks a place without a troop, which gets a
    // tip instead of a window.
    const auto view = [slot] {
      if (slot.roleId <= 0) return showTip("armyWar_19");
      open(ArmyWarFormationLookMod{slot.time, armyWar().getBaseInfo()->id});
    };
    const auto arrow = [&](const char* sign, int way) {
      auto button = look::button(sign, guard([this, at, way] { move(at, way); }),
                                 {.kind = ButtonKind::Blue, .height = 44, .width = 48});
      // Names count from 1 as the visible numbers do: index 0 gives "up1" and "down1".
      button->setName((way < 0 ? "up" : "down") + std::to_string(at + 1));
      return button;
    };
    const auto name = slot.roleId > 0 ? slot.name : getLang("armyWar_19");
    const bool moves = leadsSquad();
    return look::listRow(
        {stack({.width = 44}, {make<Label>(std::to_string(at + 1), look::titleText(24))}),
         grow(column({.gap = 3, .across = Align::Start},
                     {honoredName(slot.roleId, name, look::bodyText(20)),
                      make<Label>(formatNumber(double(slot.num)), look::quietText(16))})),
         look::button(getLang("common_10003"), view, {.kind = ButtonKind::Blue, .width = 92}),
         moves ? arrow("▲", -1) : nullptr, moves ? arrow("▼", 1) : nullptr},
        look::picture::RowKind::Normal, 72);
  }

  NodeRef initUI() override { return _room; }
  void doRefresh() override {
    _room->removeChildren();
    Nodes rows;
    for (std::size_t at = 0; at < _slots.size(); ++at) rows.push_back(slotRow(at));
    // Chosen before the placeholder goes into rows. Afterwards rows would never be empty, and a
    // leader without any slots would be offered the save button.
    const auto foot = !leadsSquad()  ? note(getLang("armyWar_20"))
                      : rows.empty() ? nullptr
                                     : dialogButton("troop_1007", [this] { save(); });
    if (rows.empty()) rows.push_back(note(getLang("armyWar_no_line_up")));
    _room->add(sheet({note(getLang("armyWar_order_hint")),
                      scrollBeyond(640, column({.gap = 6, .across = Align::Fill}, std::move(rows))),
                      foot}));
  }

  // The working copy, including moves not yet saved; a new list from the server replaces it whole.
  std::vector<ArmyWarLineUpSlot> _slots;
  const BoxRef _room = column({.across = Align::Fill}, {});
};
const ModuleRow<ArmyWarFormationSettingModule, ArmyWarFormationSettingMod> order;

class ArmyWarFormationLookModule final : public DialogModule {
 public:
  ArmyWarFormationLookModule() { setTitle(getLang("armyWar_17")); }

 private:
  void doLoad() override {
    // Clears the box before asking, so that the troop viewed before doesn't stay on show under
    // this title.
    _room->removeChildren();
    const auto& slot = loadData<ArmyWarFormationLookMod>();
    // With an id of 0 no request goes out, and the box stays empty.
    if (slot.id != 0) armyWar().reqArmyWarFormationInfoReq(slot.batId, slot.id);
    DialogModule::doLoad();
  }
  void registerAll() override {
    on<ArmyWarFormationInfoRsp>(ifAskedHere([this](auto& info) {
      // Cleared again because a repeated answer would otherwise add a second sheet below the
      // first.
      _room->removeChildren();
      _room->add(lineUp(info));
    }));
  }
  NodeRef initUI() override { return _room; }

  static NodeRef lineUp(const ArmyWarFormationInfoRsp& info) {
    const auto* ship = config<HangMuCfg>().find(info.shipId);
    std::vector<WeaponUnit> units;
    for (const auto& [place, id, amount] : info.armyList) units.push_back({place, id, amount});
    auto name =
        ship ? make<Label>(getLang(ship->name), look::bodyText(22, getQualityColor3b(ship->color)))
             : make<Label>(getLang("army_14"), look::quietText());
    return sheet({ship ? row({}, {carrierPicture(*ship, 220)}) : nullptr, row({}, {name}),
                  officerHeads(info.generList, "armyWar_no_officers"), unitTiles(units)});
  }

  const BoxRef _room = column({.across = Align::Fill}, {});
};
const ModuleRow<ArmyWarFormationLookModule, ArmyWarFormationLookMod> lookAtTroop;

}  // namespace
}  // namespace kite
