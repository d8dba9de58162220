/*
 * Lists the injured units and offers to repair one kind or all of them, for gold or for gems. The
 * header's buttons and those in the cells share one path: repairButton() shows the price, and a
 * tap goes to repair(), which asks for confirmation or sends the request at once. The page does
 * not touch its list after a request; it waits for the messages named in registerAll(), and the
 * refresh they cause builds the header and the list again.
 */
#include "kite/module/troop_module/army_repair_page.h"

#include "engine/sprite.h"
#include "kite/core/number.h"
#include "kite/event/armory/armory.h"
#include "kite/event/role/role.h"
#include "kite/event/troop/army.h"
#include "kite/kit/colors.h"
#include "kite/kit/parts/costs.h"
#include "kite/kit/parts/item_compoment.h"
#include "kite/kit/parts/rows.h"
#include "kite/kit/screen/alert_manager.h"
#include "kite/kit/screen/module_manager.h"
#include "kite/kit/screen/tips_word_manager.h"
#include "kite/kit/text/lang.h"
#include "kite/manager/armory/armory_manager.h"
#include "kite/manager/role/role_manager.h"
#include "kite/rule/bag/item.h"
#include "look/widgets/button.h"
#include "look/widgets/panel.h"

namespace kite {
namespace {

using namespace engine;
using Money = ArmoryManager::Money;

// Takes the place of a unit's id in the functions below and in the request itself, so no real unit
// may have the id 0.
constexpr std::int32_t allUnits = 0;

bool isInjured(std::int32_t id) {
  const auto& injured = the<ArmoryManager>().getInjureWeaponData();
  return id == allUnits ? !injured.empty() : injured.contains(id);
}

std::int64_t priceOf(std::int32_t id, Money money) {
  const auto& armory = the<ArmoryManager>();
  if (id == allUnits) return armory.getInjureCost(money);
  // at() below needs the id to be among the injured. A kind that has been repaired meanwhile costs
  // 0.
  if (!isInjured(id)) return 0;
  return armory.getWeaponRepairCost(id, armory.getInjureWeaponData().at(id), money);
}

void repair(std::int32_t id, Money money) {
  if (!isInjured(id)) return showTip("army_57");
  // A function rather than a number: the gold question works out its text from it when the text is
  // asked for, so it follows a changed amount.
  const auto price = [=] { return priceOf(id, money); };
  const auto send = [=] { the<ArmoryManager>().reqFixInjured(id, money); };
  // This borrows the locals by reference and must not outlive the call. The functions it hands to
  // ask() hold copies, as the answer comes later.
  const auto confirm = [&](std::string name, AlertText text) {
    ask({.name = std::move(name),
         .text = std::move(text),
         .still = [=] { return isInjured(id); },
         .yes = send,
         .noShowTip = AlertNoShowTips::NO_TIP_TODAY,
         .price = {money == Money::Gold ? GameDef::ITEM_GOLD : GameDef::ITEM_GEM, price()}});
  };
  if (money == Money::Gold) {
    // Gold is confirmed in both cases, but under different names, so the question for all units
    // and the one for a single kind are told apart.
    confirm(
        id == allUnits ? "ArmyRepairPage:onGoldRepairClick" : "ArmyRepairCell:onGoldRepairClick",
        [=] { return getLang("army_72", grouped(price())); });
  } else if (id == allUnits && role().baoShi < price()) {
    // Asked only when the gems fall short of the price for all units, as with 30 for a price of
    // 50.
    confirm("ArmyRepairPage.onBaoshiRepairClick", getLang("army_58"));
  } else {
    // Gems for a single kind go out without a question, and so do gems for all units when they
    // cover the price; 50 for a price of 50 is enough.
    send();
  }
}

NodeRef repairButton(std::int32_t id, Money money) {
  const bool all = id == allUnits, gold = money == Money::Gold;
  auto button =
      look::button(getLang(all ? "army_56" : "activity_1291"), [=] { repair(id, money); },
                   {.kind = gold ? look::ButtonKind::Blue : look::ButtonKind::Yellow,
                    .height = all ? look::measure::hugeButton : look::measure::largeButton,
                    .width = all ? 260.f : 116.f,
                    .textSize = all ? 24.f : 20.f});
  const auto price = priceOf(id, money);
  const std::int32_t item = gold ? GameDef::ITEM_GOLD : GameDef::ITEM_GEM;
  // A price of 0 has two meanings: nothing is injured, or the repair is free. Only the second gets
  // the free label.
  if (price == 0 && isInjured(id))
    button->setDetail(getLang("repair_free"), itemThing(item).icon);
  else
    setPrice(*button, {item, price});
  // A tap that still arrives on a grey button is answered by repair() with the army_57 tip.
  button->setGrayLook(!isInjured(id));
  button->setName(std::string(gold ? "repairGold" : "repairGems") + (all ? "All" : ""));
  return button;
}

NodeRef repairButtons(std::int32_t id, float gap) {
  return row({.gap = gap}, {repairButton(id, Money::Gold), repairButton(id, Money::Gems)});
}

NodeRef repairCell(const WeaponRecord& injured) {
  const Thing unit = itemThing(injured.id);
  return infoRow({.left = itemIcon({injured.id, injured.amount}),
                  .title = colored(unit.name, getQualityColor3b(unit.quality)),
                  .text = getLang("repair_injured", colored(grouped(injured.amount), COLOR_6)),
                  .right = repairButtons(injured.id, look::measure::gap)});
}

NodeRef discountNote() {
  // These events are questions: their handlers write the answer into them, so both fields can be
  // read as soon as dispatchEvent() returns.
  EventName::REPAIR_DISCOUNT discount;
  EventName::MERGE_STATE merge;
  dispatchEvent(discount);
  dispatchEvent(merge);
  if (discount.rate == 0 && !merge.isOn) return nullptr;
  // A discount takes precedence over the merge text. The rate is counted in hundredths of a unit:
  // 1500 is shown as 15.
  const auto text =
      discount.rate > 0 ? getLang("army_55", double(discount.rate) / 100) : getLang("army_59");
  return make<Label>(text, look::bodyText(17, COLOR_2));
}

// Nobody should pay for what headquarters offers a new commander.
NodeRef freeRepair() {
  // The offer stands only while its notice is in getKonaInfo(). Otherwise the null node leaves the
  // header with the paid buttons alone.
  if (!the<RoleManager>().getKonaInfo().contains(Notice::KONA_REPAIR)) return nullptr;
  return column(
      {.gap = 6},
      {look::button(
           getLang("kona_repair_button"), [] { the<ArmoryManager>().reqGetInjuredPayback(); },
           {.kind = look::ButtonKind::Green, .height = look::measure::hugeButton, .width = 544}),
       make<Label>(getLang("kona_repair_text"), look::quietText(17))});
}

NodeRef nothingToRepair() {
  return column(
      {.gap = 16},
      {make<Sprite>(look::icon("auto-repair", 120, {look::shades(look::palette::steel5)})),
       make<Label>(getLang("repair_none"), look::quietText(20))});
}

}  // namespace

ArmyRepairPage::ArmyRepairPage(std::int32_t fromType)
    : _fromType(fromType),
      _header(stack({})),
      _list(make<List<WeaponRecord>>(ListStyle{.gap = 8, .padding = 14}, repairCell)) {
  _list->setPlaceholder(nothingToRepair());
}

void ArmyRepairPage::registerAll() {
  refreshOn<WeaponInjuredNotify, FixInjuredRsp, SweepFixInjuredRsp, PlayerAttrNotify,
            EventName::UPDATE_KONA_ICON>();
}

NodeRef ArmyRepairPage::initUI() {
  // _header is still empty here. doRefresh() fills it, because the prices and the free offer
  // change while the page is open.
  auto top = look::panel({.gap = 14, .padding = 18},
                         {make<Label>(getLang("repair_text"), look::quietText()), _header,
                          discountNote(), balance({GameDef::ITEM_GOLD, GameDef::ITEM_GEM})},
                         look::picture::PanelKind::Brackets);
  return grow(
      column({.across = Align::Fill},
             {column({.padding = {14, 14, 14, 0}, .across = Align::Fill}, {top}), grow(_list)}));
}

void ArmyRepairPage::doRefresh() {
  // Without this each refresh would add one more set of buttons below the old ones.
  _header->removeChildren();
  _header->add(column({.gap = 14}, {freeRepair(), repairButtons(allUnits, 24)}));
  std::vector<WeaponRecord> injured;
  for (const auto& [id, amount] : the<ArmoryManager>().getInjureWeaponData())
    injured.push_back({id, amount});
  _list->show(std::move(injured));
  // The screen may just be opening, and can't be closed in the middle of that. What a partial
  // repair leaves over is told right after it.
  const auto closeIfDone = [this] {
    // Counted again when the call comes, since a refresh in between may have brought new injured
    // units.
    if (_list->count() == 0) closeModule<ArmyMod>();
  };
  // Only an opening with fromType 1 closes by itself; the others stay and show the placeholder.
  if (_list->count() == 0 && _fromType == 1) addCaller("close", closeIfDone, 1, 0.3);
}

}  // namespace kite
