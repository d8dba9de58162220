/*
 * Lets the player edit the attacking and defending troops of fair play and choose and equip the
 * carriers that lead them. FairPlayManager holds the stored armies; the army window requests both
 * on opening, and its tabs hand them to the shared troop editor, whose buttons send the edited
 * troop back. The carrier dialog opens from that editor and returns its choice as an
 * ARMY_SELECT_SHIP event, while equipment goes straight to the server. The same army window can
 * end in a save or in an attack, depending on how it was opened.
 */
#include "kite/event/arena/fair_play.h"
#include "kite/game/answers.h"
#include "kite/kit/parts/item_compoment.h"
#include "kite/kit/parts/press_unless.h"
#include "kite/kit/screen/popup.h"
#include "kite/manager/arena/fair_play_manager.h"
#include "kite/manager/ship/ship_manager.h"
#include "kite/module/arena_module/arena_parts.h"
#include "kite/module/data_window.h"
#include "kite/module/dialog_module.h"
#include "kite/module/troop_module/army_cells.h"
#include "kite/module/troop_module/army_setting_page.h"
#include "kite/module/troop_module/banner_view.h"
#include "kite/rule/arena/fair_play.h"
#include "look/scenery/units.h"
#include "look/widgets/item.h"
#include "look/widgets/panel.h"
#include "look/widgets/window.h"

// The two troops of fair play, and the season's carriers that lead them.
namespace kite {
namespace {

using namespace engine;
using look::ButtonKind;

FairPlayManager& fairPlay() { return the<FairPlayManager>(); }

// Until the manager has the army, an empty one is returned, so callers can read troop and shipList
// without a null check.
FairPlayManager::Army armyOfType(std::int32_t armyType) {
  const auto* army = fairPlay().getFairPlayArmyInfo(armyType);
  return army ? *army : FairPlayManager::Army();
}

enum class FinalStep : bool { Save, Attack };

// The buttons and banner around the editor, for one side. Both parameters are fixed at compile
// time: armyType decides which army is read and saved, finalStep whether the button saves or
// starts the fight.
template <FairArmyType armyType, FinalStep finalStep>
class FairTroopView final : public BannerView {
 public:
  explicit FairTroopView(ArmySettingPage& editor) : BannerView(editor) {}

 private:
  static constexpr bool attacks = armyType == FairAttack;

  void registerAll() override {
    on<FairPlayArmySetRsp>([this] { _editor.follow(); });
  }
  NodeRef initTop() override {
    return banner(attacks ? "royal radar crossed-swords" : "royal radar checked-shield",
                  attacks ? "fair_attack_hint" : "fair_defense_hint");
  }
  std::vector<NodeRef> initButtons() override {
    // The reason is worked out when asked for, not when the button is built, so it follows the
    // troop as it is being edited. Empty text means there is no objection.
    const auto whyNot = [this] { return _editor.troop().canAttack() ? "" : "army_50"; };
    if (finalStep == FinalStep::Attack)
      return {pressUnless(whyNot,
                          barButton("property_gongji", look::ButtonKind::Red, "crossed-swords", {}),
                          [this] { onFairPlayAttack(); })};
    return storeButton(
        "troop_1007", "save", [this] { onFairPlaySave(FairPlayManager::Tip::Shown); }, whyNot);
  }
  void doRefresh() override { show(getLang("army_73"), armyOfType(armyType).troop); }

  // Shared by both buttons. The guide event is the fourth step, after the three that tellGuide()
  // sends while the troop is being put together.
  void onFairPlaySave(FairPlayManager::Tip tip) {
    dispatchEvent(EventName::FAIR_PLAY_GUIDE_4{});
    fairPlay().reqFairPlayArmySet(_editor.getTroopInfo(), armyType, tip);
  }
  // The fight request names the side but carries no troop, so the edited troop has to be sent
  // before it. Tip::None is passed because here saving is just a step on the way to the fight.
  void onFairPlayAttack() {
    onFairPlaySave(FairPlayManager::Tip::None);
    fairPlay().reqFairPlayFight(FairAttack);
  }
};

// Passes the editor's steps on to the player's guide: tapping an empty slot, choosing a unit and
// confirming it are steps 1, 2 and 3.
void tellGuide(EditorStep step) {
  switch (step) {
    case EditorStep::EmptySlotTapped:
      return dispatchEvent(EventName::FAIR_PLAY_GUIDE_1{});
    case EditorStep::UnitChosen:
      return dispatchEvent(EventName::FAIR_PLAY_GUIDE_2{});
    case EditorStep::ChoiceConfirmed:
      return dispatchEvent(EventName::FAIR_PLAY_GUIDE_3{});
  }
}

// Sets up the shared troop editor for one side. Since armyType is a template parameter, the
// callbacks below can use it without capturing anything.
template <FairArmyType armyType, FinalStep finalStep = FinalStep::Save>
Tab troopTab(const char* label, std::function<bool()> hasArrived) {
  const FormationMode mode{
      .enemyType = FairPlay,
      .page = PageType::Stored,
      .view = makeView<FairTroopView<armyType, finalStep>>,
      .stored = [](const ArmyMod&) { return armyOfType(armyType).troop; },
      .placing = Placing::Whole,
      .roster = []() -> const Roster& { return FairPlayManager::roster(armyType); },
      .chooseCarrier =
          [](const ArmySettingPage& editor) {
            // The dialog needs the present leader to mark its row, the editor's number to address
            // its answer, and the side to read the right army.
            open(FairPlayShipSetMod{editor.troop().getShipIndex(), editor.number(), armyType});
          },
      .onStep = tellGuide,
      .hidden = {.plans = true,
                 .autoFill = true,
                 .gather = true,
                 .figures = true,
                 .ammunition = true,
                 .power = true,
                 .officerGuide = true}};
  return {label, storedTroopPage({mode, std::move(hasArrived), true})};
}

class FairPlayArmyModule final : public TabUIModule {
 public:
  FairPlayArmyModule() { setTitle(getLang("fair_troops")); }

 private:
  std::vector<Tab> getTabs() override {
    // Both answers must be in, not just that of the tab being shown, before either tab counts as
    // loaded.
    const auto hasArrived = [this] { return _arrived.size() == 2; };
    // With btnType 1 the window was opened to fight, so the attack tab ends in the attack button.
    // Otherwise both tabs just save.
    const bool attacks = loadData<FairPlayArmyMod>().btnType == 1;
    return {attacks ? troopTab<FairAttack, FinalStep::Attack>("fair_attack_troop", hasArrived)
                    : troopTab<FairAttack>("fair_attack_troop", hasArrived),
            troopTab<FairDefense>("fair_defense_troop", hasArrived)};
  }
  void doLoad() override {
    TabUIModule::doLoad();
    // The answers come back separately, and hasArrived stays false until the one for each side is
    // here.
    for (const auto type : {FairAttack, FairDefense}) fairPlay().reqFairPlayArmyInfo(type);
  }
  void registerAll() override {
    refreshOn<FairPlayArmySetRsp, FairPlayShipEquipRsp>();
    on<FairPlayFightRsp>(ifAskedHere([this] { close(); }));
    on<FairPlayArmyInfoRsp>([this](auto& army) {
      // Stores true for the attacking army and false for the other. A second answer for the same
      // side adds nothing, so a size of 2 does mean both sides.
      _arrived.insert(army.armyType == FairAttack);
      refresh();
    });
  }

  // The sides whose army has arrived since this window was made.
  std::set<bool> _arrived;
};
const ModuleRow<FairPlayArmyModule, FairPlayArmyMod> armyWindow;

// Lists the carriers in the roster of one side, each with a button to lead the troop and its
// equipment slots. It does not change the troop itself: the choice goes to the editor that opened
// the dialog.
class FairPlayShipSetModule final : public DialogModule {
  static constexpr auto pickerName = "FairPlayEquipment";
  static constexpr float slotSide = 52;

  const FairPlayShipSetMod& wanted() const { return loadData<FairPlayShipSetMod>(); }

  void registerAll() override { refreshOn<FairPlayShipEquipRsp, FairPlayArmyInfoRsp>(); }
  NodeRef initUI() override {
    setTitle(getLang("army_carriers"));
    return sheet({note(getLang("fair_carrier_hint")), _rows});
  }
  void doRefresh() override {
    // _rows stays in the sheet for as long as the dialog lives and is emptied before it is filled
    // again; otherwise each refresh would repeat the carriers.
    _rows->removeChildren();
    for (const auto& carrier :
         FairPlayManager::roster(wanted().armyType).carriers(AttackType::Fight))
      _rows->add(carrierRow(carrier));
  }

  NodeRef carrierRow(const Carrier& carrier) {
    const auto index = carrier.data.index;
    const int quality = carrier.row->color;
    const bool leads = index == wanted().shipIndex;
    // Index 0 stands for no carrier. If carrier 3 leads, its button passes 0 and takes it off,
    // while the button of carrier 2 passes 2 and puts that one in its place.
    auto button =
        look::button(getLang(leads ? "army_take_off" : "ship_fight"),
                     [this, chosen = leads ? 0 : index] { choose(chosen); },
                     {.kind = leads ? ButtonKind::Blue : ButtonKind::Yellow, .width = 104});
    button->setName("lead" + std::to_string(index));
    auto slots = row({.gap = 4, .along = Align::Start}, {});
    // Slots are numbered from 1, and the limit itself is included: a jinengshangxian of 3 gives
    // slots 1, 2 and 3.
    for (std::int32_t slot = 1; slot <= carrier.row->jinengshangxian; ++slot)
      slots->add(slotOf(index, slot));
    const auto name = ShipManager::getShipName(*carrier.row);
    auto middle = column({.gap = 4, .padding = {0, 10}, .across = Align::Fill},
                         {make<Label>(name, look::bodyText(20, getQualityColor3b(quality))),
                          richText(carrierBonusText(carrier), look::quietText(16)), slots});
    using look::picture::RowKind;
    return look::listRow({make<Sprite>(look::shipPicture(look::UnitKind::Carrier, quality, 104)),
                          grow(middle), button},
                         leads ? RowKind::New : RowKind::Normal, 0);
  }

  NodeRef slotOf(std::int32_t shipIndex, std::int32_t slot) {
    // The indexes are copied into the callback, as it runs long after this call has returned.
    const auto pick = [=, this] { pickPiece(shipIndex, slot); };
    NodeRef cell;
    // The piece is looked up in the stored army, so a newly worn one appears after the server's
    // answer. An empty slot gives a plus button; in both cases a tap opens the same list.
    if (const auto piece = pieceInSlot(armyOfType(wanted().armyType).shipList, shipIndex, slot)) {
      auto icon = itemIcon({piece}, slotSide);
      icon->onIconClickCallBack(pick);
      cell = icon;
    } else {
      cell = look::button("+", pick,
                          {.kind = ButtonKind::Gray, .height = slotSide, .width = slotSide});
    }
    // The name tells the slots apart: slot 2 of carrier 3 is slot3_2.
    cell->setName(formatText("slot%d_%d", shipIndex, slot));
    return cell;
  }

  void pickPiece(std::int32_t shipIndex, std::int32_t slot) {
    Nodes rows;
    for (const auto piece : seasonEquipment()) {
      InfoRow line = itemRow({piece});
      // The side is read now and kept by value together with ship, slot and piece, so the button
      // needs nothing from the dialog later. The list closes without waiting for the answer;
      // FairPlayShipEquipRsp then redraws the carriers behind it.
      line.right = look::button(getLang("equip_wear"), [=, armyType = wanted().armyType] {
        fairPlay().reqFairPlayShipEquip(shipIndex, slot, piece, armyType);
        closePopup(pickerName);
      });
      rows.push_back(infoRow(std::move(line)));
    }
    popup(
        *this, pickerName,
        look::dialog({.title = getLang("fair_equipment"), .closed = [] { closePopup(pickerName); }},
                     sheet(std::move(rows))));
  }

  void choose(std::int32_t index) {
    // wanted().editor says which editor the choice is meant for. The event goes out before
    // close(), while the data this dialog was opened with is still in use.
    dispatchEvent(EventName::ARMY_SELECT_SHIP{wanted().editor, index});
    close();
  }

  // Made together with the dialog, so it exists before initUI() places it and doRefresh() fills
  // it.
  const BoxRef _rows = column({.gap = 8, .across = Align::Fill}, {});
};
const ModuleRow<FairPlayShipSetModule, FairPlayShipSetMod> carrierWindow;

}  // namespace
}  // namespace kite
