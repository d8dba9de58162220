/*
 * Merges adjutants of one quality into a single new one. The slots are filled from the spare
 * stacks or by the picker's event; a press freezes them in a ComposeOrder, which travels by value
 * through one or two questions, the flight of the icons and the request. The phase decides which
 * taps and messages count at a given moment. A refusal, an order that no longer holds and a tap on
 * the result lead back through autoFill, which sets the phase to Filling again.
 */
#include "kite/event/event_name.h"
#include "kite/kit/parts/costs.h"
#include "kite/kit/screen/alert_manager.h"
#include "kite/kit/screen/gain.h"
#include "kite/kit/text/list_text.h"
#include "kite/manager/officer/commander_list_manager.h"
#include "kite/message/bag/bag.h"
#include "kite/module/dialog_module.h"
#include "kite/module/officer_module/adjutant/adjutant_parts.h"
#include "kite/module/officer_module/adjutant/adjutant_picker.h"
#include "kite/module/showcase.h"
#include "kite/rule/bag/item.h"
#include "kite/rule/service/mall.h"
#include "look/scenery/spotlight.h"
#include "look/widgets/tabs.h"

namespace kite {
namespace {

using namespace engine;

constexpr double flightSeconds = 0.7;
constexpr Size stageSize{576, 440};

OfficerAdjutants& adjutants() { return the<CommanderListManager>().adjutants; }

// What the player agrees to. It is fixed at the tap, so nothing that happens later can put other
// adjutants or another price in its place.
struct ComposeOrder {
  std::int32_t quality;
  std::vector<ItemData> units;  // one for each slot
  std::int64_t gold = 0;        // for the missing cost items

  // Positions of stacks, not of units. fill puts copies of one stack side by side, so comparing
  // with the last entry is enough: units at 7, 7, 7, 9 give {7, 9}.
  std::vector<std::int32_t> positions() const {
    std::vector<std::int32_t> all;
    for (const auto& unit : units)
      if (all.empty() || all.back() != unit.pos) all.push_back(unit.pos);
    return all;
  }
  Needs lacking() const { return missing(composePrice(quality), ownedAmount); }
  // Each unit must still be the same kind at the same place and unworn, and its stack must cover
  // all the slots that draw on it: three units from position 7 need a held count of at least 3.
  bool hasItsUnits() const {
    return std::ranges::all_of(units, [this](auto& unit) {
      const auto* held = adjutants().getAdjutantData(unit.pos);
      return held && held->itemId == unit.itemId && !adjutants().isAdjutantUsed(unit.pos) &&
             held->count >= std::ranges::count(units, unit.pos, &ItemData::pos);
    });
  }
  // Those whose upgrades would be lost, by name.
  std::string upgraded() const {
    std::string names;
    for (const auto& unit : units)
      if (unit.level > 1)
        addToList(names, adjutantName(unit.itemId) + " ★" + std::to_string(unit.level));
    return names;
  }
  // Tested once more right before sending, because the bag can change during the flight. If the
  // missing items now cost 120 gold and the player agreed to 100, the order no longer holds.
  bool holds() const { return hasItsUnits() && mallPrice(lacking()).value_or(0) <= gold; }
};

// Combines six adjutants of one quality into a better one.
class AdjutantComposeModule final : public DialogModule {
  // Passed through in this order. Only Filling accepts tabs, slots and the button; Flying lasts
  // for the animation, Waiting until an answer or a refusal, Result until the player taps.
  enum class Phase : std::uint8_t { Filling, Flying, Waiting, Result };

  NodeRef initUI() override {
    setTitle(getLang("commanderList_1109"));
    auto help = helpButton("AdjutantComposeModule:onInfoClick", "fghctips");
    auto foot = stack({row({_button}), grow(row({.along = Align::End}, {help}))});
    return stack(
        {.across = Align::Fill},
        {sheet({_tabs, _stage, note(getLang("commanderList_1114")), _cost, foot}), grow(_result)});
  }
  void registerAll() override {
    on<EventName::ADJUTANT_SELECTED>([this](auto& chosen) { fillByHand(chosen.positions); });
    on<GeneralAdjutantComposeRsp>([this](auto& answer) { showResult(answer.pos); });
    on<EventName::REQUEST_REFUSED>([this] {
      if (_phase == Phase::Waiting) autoFill();
    });
    // Slots chosen by hand survive a bag change as long as the bag still covers them.
    on<GeneralAdjutantBagNotify>([this] {
      if (_phase == Phase::Filling && !order().hasItsUnits()) autoFill();
    });
    // Just the cost strip, since a full refresh would replace the icons in the middle of their
    // flight.
    on<BagChangeNotify>([this] { showCost(); });
  }
  void doLoad() override {
    DialogModule::doLoad();
    // Comes before the tab is set, because selectQuality turns down a change in other phases, and
    // a reopened window may still hold an old one.
    _phase = Phase::Filling;
    _tabs->setSelectedIndex(1);
  }
  void doUnLoad(Reopen reopen) override {
    removeCaller("flight");
    closeAdjutantPicker();
    DialogModule::doUnLoad(reopen);
  }

  void selectQuality(int quality) {
    if (_phase != Phase::Filling) {
      // Puts the tabs back to the quality in work. The comparison ends the round if the tabs
      // report that change too.
      if (quality != _quality) _tabs->setSelectedIndex(_quality);
      return;
    }
    _quality = quality;
    autoFill();
  }

  void autoFill() { fill(adjutants().getSpare(_quality)); }

  void fillByHand(const std::vector<std::int32_t>& positions) {
    // The event carries positions only, so the records are read anew, and a position that is no
    // longer spare drops out. With nothing left, the slots stay as they were.
    auto chosen = adjutants().getSpare(_quality);
    std::erase_if(chosen, [&](auto& each) { return std::ranges::count(positions, each.pos) == 0; });
    if (_phase == Phase::Filling && !chosen.empty()) fill(chosen);
  }

  void fill(const std::vector<ItemData>& entries) {
    _phase = Phase::Filling;
    _units.clear();
    for (auto unit : entries) {
      // Splits stacks into single units: the exchange hands the stack's size to the loop and
      // leaves a count of 1 in the copy. With six slots, stacks of 4 and 3 give four units of the
      // first and two of the second.
      for (auto left = std::exchange(unit.count, 1); left > 0 && !isFull(); --left)
        _units.push_back(unit);
    }
    refresh();
  }

  bool isFull() const { return std::ssize(_units) >= adjutantsToCompose; }
  ComposeOrder order() const { return {_quality, _units}; }

  void doRefresh() override {
    const auto quality = std::min(_quality + 1, bestAdjutantQuality);
    _target = look::item(quality, "uncertainty", {}, 128);
    // fly moves these very nodes, so the list has to be emptied together with the stage that is
    // built anew.
    _icons.clear();
    std::array lines{row({.gap = 70}, {}), row({.gap = 70}, {})};
    for (std::size_t slot = 0; slot < adjutantsToCompose; ++slot) {
      auto place = stack({look::freePlace(100)});
      if (slot < _units.size()) place->add(_icons.emplace_back(adjutantIcon(_units[slot])));
      place->setName("composeSlot" + std::to_string(slot + 1));
      onTap(*place, [this] { pick(); }, adjutantTap);
      lines[slot / 3]->add(place);
    }
    _stage->removeChildren();
    _stage->add(showcase(
        quality, stageSize, stack({}),
        {stack({_target}), column({.padding = 20, .along = Align::Fill}, {lines[0], lines[1]})}));
    _button->setGrayLook(!isFull());
    _result->setVisible(_phase == Phase::Result);
    showCost();
  }

  void showCost() {
    _cost->removeChildren();
    _cost->add(costStrip(composePrice(_quality)));
  }

  void pick() {
    if (_phase == Phase::Filling) showAdjutantPicker(*this, _quality, order().positions());
  }

  void press() {
    if (_phase != Phase::Filling) return;
    if (!isFull()) return showTip("commanderList_1111");
    if (const auto upgraded = order().upgraded(); !upgraded.empty())
      return confirm("AdjutantComposeModule:upgradesLost",
                     getLang("adjutant_upgrades_lost", upgraded), order(),
                     &AdjutantComposeModule::settleCost, AlertNoShowTips::NONE);
    confirm("AdjutantComposeModule:onClickHandler1", getLang("commanderList_1113"), order(),
            &AdjutantComposeModule::settleCost);
  }

  // Three ways on: with nothing missing the flight starts at once with gold 0; missing items
  // without a mall price end here with the hint for the first of them; otherwise their price is
  // fixed in the order and asked about.
  void settleCost(ComposeOrder order) {
    const auto lacking = order.lacking();
    if (lacking.empty()) return fly(order);
    const auto gold = mallPrice(lacking);
    if (!gold) return doNotEnoughItem(lacking.front().id);
    order.gold = *gold;
    confirm("AdjutantComposeModule:onClickHandler2", getLang("commanderList_1112", *gold), order,
            &AdjutantComposeModule::fly);
  }

  void confirm(std::string name, std::string text, const ComposeOrder& order,
               void (AdjutantComposeModule::*then)(ComposeOrder),
               AlertNoShowTips silencing = AlertNoShowTips::NO_TIP_TODAY) {
    ask({.name = std::move(name),
         .text = std::move(text),
         .still =
             [=, this, life = life()] {
               // The life test comes first, because the window may be gone by the time this runs
               // and the other tests would read a dead object. The order is a captured copy, as
               // the reference ends with this call.
               return !life.expired() && isLoaded() && _phase == Phase::Filling &&
                      order.hasItsUnits();
             },
         .yes = [=, this] { (this->*then)(order); },
         .noShowTip = silencing,
         // Whoever silences this for common ones is still asked before better ones are used up.
         .price = order.gold > 0 ? ItemCount{GameDef::ITEM_GOLD, order.gold}
                                 : ItemCount{.count = order.quality}});
  }

  void fly(ComposeOrder order) {
    _phase = Phase::Flying;
    const auto middle = [](const Node& node) {
      return node.toScreen({node.size().width / 2, node.size().height / 2});
    };
    // Icons and target have different parents, so the way is measured on the screen: from (100,
    // 200) to (400, 300) it is (300, 100).
    for (const auto& icon : _icons)
      icon->run(eased(moveBy(flightSeconds, middle(*_target) - middle(*icon)), Ease::BackIn));
    // Called once when the icons arrive. The name lets doUnLoad remove it, so closing during the
    // flight sends nothing.
    addCaller("flight", [this, order] { send(order); }, 1, flightSeconds);
  }

  void send(const ComposeOrder& order) {
    _phase = Phase::Waiting;
    const bool isSent = order.holds() && adjutants().reqGeneralAdjutantCompose(
                                             {order.positions(), order.gold > 0 ? 1 : 0});
    if (!isSent) autoFill();
  }

  void showResult(std::int32_t pos) {
    // A window that was closed since has asked for it.
    if (_phase != Phase::Waiting) return void(showReceived());
    const auto* won = adjutants().getAdjutantData(pos);
    if (!won) return autoFill();
    auto icon = adjutantIcon(*won, 130);
    icon->run(sequence({scaleTo(0.1, 1.5f), scaleTo(0.1, 1.2f)}));
    onTap(*icon, [tips = AdjutantTipsMod{won->itemId, won->level}] { open(tips); },
          {.look = TapStyle::Look::None});
    auto name = richText(adjutantName(won->itemId) + " ×1", look::outlinedText(24));
    auto hint = make<Label>(getLang("commanderList_1126"), look::quietText(18));
    _result->removeChildren();
    _result->add(grow(make<Fill>(Size{}, look::palette::dimmer)));
    _result->add(showcase(itemThing(won->itemId).quality, stageSize, stack({}),
                          {column({.gap = 28}, {icon, name, hint})}));
    onTap(*_result, [this] { autoFill(); }, {.look = TapStyle::Look::None});
    // Has to be set before the refresh, which shows or hides _result by the phase.
    _phase = Phase::Result;
    _units.clear();
    refresh();
  }

  Phase _phase = Phase::Filling;
  std::int32_t _quality = 1;
  // One entry for each filled slot, with a count of 1 and copies of a stack next to each other.
  std::vector<ItemData> _units;
  Nodes _icons;
  NodeRef _target;
  const BoxRef _stage = stack({}), _result = stack({}), _cost = column({.across = Align::Fill}, {});
  const Ref<look::Button> _button = wideButton("equip_compose", [this] { press(); });
  const Ref<look::Tabs> _tabs = look::tabs({adjutantQualityName(1), adjutantQualityName(2),
                                            adjutantQualityName(3), adjutantQualityName(4)},
                                           [this](int quality) { selectQuality(quality); });
};
const ModuleRow<AdjutantComposeModule, AdjutantComposeMod> composeRow;

}  // namespace
}  // namespace kite
