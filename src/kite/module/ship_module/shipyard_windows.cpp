/*
 * Defines the windows that rename, dismantle and transfer carriers, the one that composes ship
 * equipment, and the celebration of a new generation. Each takes its subject from the data it was
 * opened with and looks up the current record or config row whenever it builds its content. The
 * buttons send requests through the ShipManager and leave the local records alone; the server's
 * messages then refresh or close the windows. Only the transfer window keeps state of its own: the
 * chosen partner, and whether a request is on its way.
 */
#include "engine/sprite.h"
#include "kite/event/event_name.h"
#include "kite/event/ship/ship.h"
#include "kite/kit/colors.h"
#include "kite/kit/parts/page_parts.h"
#include "kite/kit/parts/rewards.h"
#include "kite/kit/parts/rows.h"
#include "kite/kit/screen/name_box.h"
#include "kite/kit/screen/tips_word_manager.h"
#include "kite/kit/text/list_text.h"
#include "kite/manager/armory/armory_manager.h"
#include "kite/manager/ship/ship_manager.h"
#include "kite/message/bag/bag.h"
#include "kite/module/celebration.h"
#include "kite/module/data_window.h"
#include "kite/module/sheet_window.h"
#include "kite/module/ship_module/ship_cards.h"
#include "kite/module/step_window.h"
#include "kite/module/troop_module/stored_troops.h"
#include "look/scenery/units.h"
#include "look/widgets/panel.h"

// The small windows that do one thing to a carrier.
namespace kite {
namespace {

using namespace engine;

class ShipNameChangeModule final : public NameBox {
  void registerAll() override { closeOn<ShipRenameRsp>("ship_renamed"); }
  NameQuestion question() override {
    // Read once and captured by value, so the name goes to the carrier the window was opened for.
    // If there is no such carrier, the box starts with an empty name.
    const auto index = loadData<ShipNameChangeMod>().index;
    const auto* ship = the<ShipManager>().getShipDataByIndex(index);
    return {.title = getLang("ship_rename_title"),
            .prompt = getLang("ship_rename_text"),
            .name = ship ? ship->name : "",
            .longest = longestShipName,
            .send = [=](auto& name) { the<ShipManager>().reqChangeShipName(index, name); }};
  }
};
const ModuleRow<ShipNameChangeModule, ShipNameChangeMod> renaming;

// The stored troops that would miss a carrier. A defense that grows with the army takes another.
std::string troopsLedBy(std::int32_t index) {
  // Collects the names of the two defenses and of the saved plans whose shipIndex is this carrier.
  // The result is empty when it leads none of them, and dismantleSheet() then leaves its warning
  // out.
  const auto& armory = the<ArmoryManager>();
  std::string troops;
  const auto addDefence = [&](const WeaponDefInfoRsp& defence, const char* name) {
    if (defence.shipIndex == index && defence.growth != GrowsWithArmy)
      addToList(troops, getLang(name));
  };
  addDefence(armory.getDefenceInfo(), "army_defence");
  addDefence(armory.getKfDefenceInfo(), "army_defence_war");
  // Plans count from 1, and savedPlans itself is included. A number without a saved plan gives
  // null and is passed over.
  for (std::int32_t plan = 1; plan <= savedPlans; ++plan)
    if (const auto* saved = armory.getFangAn(plan); saved && saved->shipIndex == index)
      addToList(troops, planName(plan));
  return troops;
}

// Shows what will be left of a carrier, and asks.
NodeRef dismantleSheet(const ShipDismantleMod& mod) {
  const auto ship = the<ShipManager>().carrier(mod.index);
  // A carrier can be dismantled only at status 0. In any other status, or without a record, there
  // is no sheet.
  if (!ship || ship->data.status != 0) return nullptr;
  const auto name = colored(shipName(*ship), getQualityColor3b(ship->row->color), COLOR_7);
  // Captures the index alone, since `mod` is a reference and the tap comes after this function has
  // returned.
  const auto dismantle = [index = mod.index] { the<ShipManager>().reqDismantleShip(index); };
  const auto led = troopsLedBy(mod.index);
  return sheet(
      {row({shipCard(ship->data, 128)}), note(getLang("ship_dismantle_text", name)),
       led.empty() ? nullptr : note(colored(getLang("ship_dismantle_leads", led), COLOR_6)),
       look::sectionHead(getLang("ship_left")), rewards(leftOfDismantling(*ship)),
       row({wideButton("ship_dismantle_button", dismantle, look::ButtonKind::Red)})});
}
const auto dismantling = sheetWindow<ShipDismantleMod>(
    {.title = "ship_dismantle_title",
     .content = dismantleSheet,
     .refreshOn = messages<ShipInfoRsp, ShipDataNotify, ShipInfoNotify, ShipDismantleRsp>()});

// Lets the player choose the carrier with which one exchanges level and equipment.
class ShipTransferModule final : public DialogModule {
  NodeRef initUI() override {
    setTitle(getLang("ship_transfer_title"));
    return _body;
  }
  void registerAll() override {
    refreshOn<ShipInfoRsp, ShipInfoNotify>();
    // The same message reports changes of other origin too, so _isSent decides: before a request
    // it only refreshes, after one it counts as the success and closes the window.
    on<ShipDataNotify>([this] {
      if (!_isSent) return refresh();
      showTip("ship_transferred");
      close();
    });
    // Without this reset, the next ShipDataNotify after a refusal would announce a transfer that
    // did not happen.
    on<EventName::REQUEST_REFUSED>([this] { _isSent = false; });
  }
  void doRefresh() override {
    auto& ships = the<ShipManager>();
    const auto index = loadData<ShipTransferMod>().index;
    // Only idle carriers can be partners, and the carrier itself is taken out of the list. With
    // nobody left the window closes.
    auto others = ships.getLeisureShipDatas();
    std::erase_if(others, [=](auto& ship) { return ship.index == index; });
    if (others.empty()) return close();
    // Keeps the player's choice across refreshes while that carrier is still in the list. On the
    // first refresh, or when the chosen one drops out, the first of the list takes its place.
    if (std::ranges::count(others, _other, &ShipData::index) == 0) _other = others.front().index;
    const auto one = ships.carrier(index), other = ships.carrier(_other);
    if (!one || !other) return close();

    // Reads _other at the tap, while the index stays the one the window was opened with.
    auto button = wideButton("ship_transfer_button", [=, this] {
      _isSent = true;
      the<ShipManager>().reqTransferShip(index, _other);
    });
    const bool isPossible = canTransfer(*one, *other);
    button->setGray(!isPossible);
    _body->removeChildren();
    _body->add(note(getLang("ship_transfer_text")));
    _body->add(shipChoice(others, _other, [this](auto& chosen) {
      _other = chosen.index;
      refresh();
    }));
    // The exchange goes both ways, so each carrier has a row as heir of the other.
    _body->add(heirRow(*one, *other));
    _body->add(heirRow(*other, *one));
    if (!isPossible) _body->add(note(colored(getLang("ship_transfer_too_high"), COLOR_6)));
    _body->add(row({.padding = {0, 6}}, {button}));
  }

  // Previews one side of the exchange. The second card is a copy of the heir with only the level
  // replaced, so the record stays untouched. The number of pieces is capped by the heir's own
  // jinengshangxian: 5 pieces for a limit of 4 are shown as 4.
  static NodeRef heirRow(const Carrier& heir, const Carrier& from) {
    auto after = heir.data;
    after.level = from.data.level;
    return infoRow(
        {.left = shipCard(heir.data, look::measure::itemInRow),
         .title = colored(shipName(heir), getQualityColor3b(heir.row->color)),
         .text = getLang("ship_transfer_gets", after.level,
                         std::min(int(from.data.weaponList.size()), heir.row->jinengshangxian)),
         .right = row({.gap = 10}, {make<Sprite>(look::picture::chevrons()),
                                    shipCard(after, look::measure::itemInRow)})});
  }

  const BoxRef _body = column({.gap = 8, .padding = 20, .across = Align::Fill}, {});
  std::int32_t _other = 0;
  bool _isSent = false;
};
const ModuleRow<ShipTransferModule, ShipTransferMod> transferring;

// The step from the pieces named in `hecheng` to one piece of mod.itemId. Without a config row for
// either there is no step. No buyAlert is set, so the window never offers to buy what is short.
std::optional<Step> composing(const ShipEquipComposeMod& mod) {
  const auto* piece = config<HangMuSkillCfg>().find(mod.itemId);
  const auto* lesser = piece ? config<HangMuSkillCfg>().find(piece->hecheng.id) : nullptr;
  if (!lesser) return {};
  Step step{.now = itemIcon(piece->hecheng, look::measure::itemAsReward),
            .next = itemIcon({piece->id, 1}, look::measure::itemAsReward),
            .needs = needsOf({piece->hecheng})};
  for (const auto& [id, value] : piece->shuxing) {
    // A property that the lesser piece lacks starts from 0: with 20 before and 30 after the line
    // runs from 20 to 30, for a new one from 0 to 30.
    const auto before = std::ranges::find(lesser->shuxing, id, &ItemCount::id);
    const double was = before == lesser->shuxing.end() ? 0 : double(before->count);
    step.lines.push_back(propertyLine(id, was, double(value)));
  }
  step.lines.push_back(
      note(getLang("ship_in_bag", itemThing(piece->id).name, itemThing(piece->id).owned)));
  return step;
}

const auto compose = stepWindow<ShipEquipComposeMod>(
    {.title = "ship_compose",
     .button = "ship_compose",
     .step = composing,
     .send =
         [](auto& mod) {
           // The request names every piece singly: a count of 3 becomes a list with the same id
           // three times. The row needs no check for null, because a step from composing() comes
           // before each send.
           const auto [id, count] = config<HangMuSkillCfg>().find(mod.itemId)->hecheng;
           the<ShipManager>().reqComposeShipEquip(std::vector(std::size_t(count), id), 0, 0);
         },
     .refreshOn = messages<BagChangeNotify>()});

const auto nextMark =
    celebration<ShipHuanDaiSuccessMod>([](auto& mod) -> std::optional<Celebration> {
      const auto ship = carrierOf(mod.shipData);
      if (!ship) return {};
      const auto& hidden = ship->row->yincang_skill;
      // lastGrade serves as an index from 0, so 1 picks the second hidden skill. A negative value
      // turns into a huge one here and fails the size check like any index past the end; the text
      // then stays empty.
      const auto last = std::size_t(mod.lastGrade);
      const auto* skill = last < hidden.size() ? config<SkillCfg>().find(hidden[last]) : nullptr;
      return Celebration{
          .quality = ship->row->color,
          .picture =
              make<Sprite>(look::shipPicture(look::UnitKind::Carrier, ship->row->color, 520)),
          .title = getLang("ship_generation_success"),
          .name = shipName(*ship),
          .text = skill ? getLang(skill->name) + ": " + propertyText(skill->xiaoguo) : ""};
    });

}  // namespace
}  // namespace kite
