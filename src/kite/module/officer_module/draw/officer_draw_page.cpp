/*
 * Builds the officer draw page, with its board of prizes and its gem and gold sections, and the
 * pop-up that shows what a draw has won. Prices, guarantees and the board are read from the
 * manager's last draw info through state(), which gives defaults until that info exists; taps made
 * before then only request it. Draws and board resets carry a check that the price on offer hasn't
 * changed. The pop-up makes its repeat button from the same offers, so both places follow the same
 * price rules.
 */
#include "kite/core/clock.h"
#include "kite/kit/edition.h"
#include "kite/kit/parts/costs.h"
#include "kite/kit/parts/draw_bar.h"
#include "kite/kit/parts/item_compoment.h"
#include "kite/kit/parts/press_unless.h"
#include "kite/kit/screen/alert_manager.h"
#include "kite/kit/screen/popup.h"
#include "kite/manager/officer/commander_list_manager.h"
#include "kite/manager/role/role_manager.h"
#include "kite/manager/service/vip_manager.h"
#include "kite/module/officer_module/draw/staff_draw.h"
#include "kite/module/officer_module/officer_card.h"
#include "kite/module/showcase.h"
#include "kite/rule/officer/draw.h"

namespace kite {

using namespace engine;

namespace {

constexpr auto resultName = "CommanderDrawAwardAlert";

OfficerDraws& draws() { return the<CommanderListManager>().draws; }
// Returns a copy, with default values while there is no info. Code that must tell "not known yet"
// from real zeros has to test getJunguanDrawInfo() itself, as offerOf and the board reset do.
GeneralDrawPrizesRsp state() {
  return draws().getJunguanDrawInfo().value_or(GeneralDrawPrizesRsp());
}

ItemCount priceOf(StaffDraw type) {
  const auto counters = state();
  return officerDrawPrice(type, counters.baoshiDrawTimes, counters.jinbiDrawTimes);
}

DrawOffer offerOf(StaffDraw type) {
  const auto price = priceOf(type);
  // This is the gem offer; the gold ones change it below. `still` compares a fresh price with the
  // captured one, so the offer lapses once the counters have changed its cost.
  DrawOffer offer{.label = "commanderList_1056",
                  .price = price.count,
                  .currency = price.id,
                  .still = [=] { return priceOf(type).count == price.count; },
                  .send = [=] { draws().reqDraw(type); },
                  .answer = opcodeOf<GeneralDrawRsp>()};
  if (type == StaffDraw::Gold) {
    offer.alert = "CommanderDrawPanel._jbDrawOneBtn";
    offer.question = "commanderList_1063";
    // Only the single gold draw can be free. The five-fold draw leaves this pointer unset.
    offer.free = &draws().freeDraws();
  } else if (type == StaffDraw::FiveGold) {
    offer.label = "commanderList_1057";
    offer.alert = "CommanderDrawPanel._jbDrawFiveBtn";
    offer.question = "commanderList_1064";
  }
  // The label was chosen above, so the button reads the same before and after the counters arrive.
  if (draws().getJunguanDrawInfo()) return offer;
  // Without the counters the price is unknown, so a tap only asks for them.
  return {.label = offer.label, .send = [] { draws().reqPrizes(); }};
}

NodeRef guarantee(StaffDraw type) {
  // Both gold draws share one guarantee counter.
  const auto left = type == StaffDraw::Gems ? state().baoshiCrit : state().jinbiCrit;
  return note(getLang("commanderList_1059", left));
}

// An item with its name. An officer's card shows the officer.
NodeRef prizeCell(ItemCount item, bool isDoubled = false) {
  constexpr float side = look::measure::itemAsReward;
  const Thing thing = itemThing(item.id);
  auto icon = itemIcon(item, side);
  // An ordinary item has no officer and keeps its own icon.
  if (const auto* officer = officerOfCard(item.id)) showFace(*icon, officer->touxiang);
  if (isDoubled) {
    icon->setRibbon(getLang("officer_draw_doubled"));
    icon->setSelected(true);
  }
  auto style = look::outlinedText(15, getQualityColor3b(thing.quality));
  style.width = 136;
  style.lines = 2;
  style.lineGap = 0;
  style.align = TextAlign::Centre;
  return column({.gap = 4, .along = Align::Start, .width = 140, .height = side + 44},
                {icon, make<Label>(thing.name, style)});
}

// Empty when the role's VIP level allows no further reset after those already made.
std::optional<std::int64_t> newBoardPrice() {
  return boardResetPrice(state().resetTimes, role().vip);
}

std::string whyNoNewBoard() {
  // Missing counters are not given as a reason, so the tap still reaches askForNewBoard, which
  // requests them.
  if (!draws().getJunguanDrawInfo() || newBoardPrice()) return "";
  // The same number of resets is tried at the highest VIP level. If that level would still have a
  // price, a higher one would help the player; otherwise nobody can reset again, and the other
  // text is used.
  const bool hasMore = boardResetPrice(state().resetTimes, VipManager::getMaxLv()).has_value();
  return hasMore ? "commanderList_1062" : "officer_draw_noMore";
}

void askForNewBoard() {
  if (!draws().getJunguanDrawInfo()) return draws().reqPrizes();
  // The price can be dereferenced below because whyNoNewBoard gives a reason whenever the counters
  // are there and the price is not. The question then compares whole optionals, so it also lapses
  // if the price disappears.
  const auto gold = newBoardPrice();
  ask({.name = "CommanderDrawPanel._updateBtn",
       .text = getLang("commanderList_1061", *gold),
       .still = [gold] { return newBoardPrice() == gold; },
       .yes = [] { draws().reqReset(); }});
}

NodeRef board() {
  constexpr std::size_t cellCount = 8;
  auto ids = state().prizeIdList;
  // Brings the list to exactly eight ids, cutting longer ones and filling up with 0. Five prizes
  // thus give three zeros, which become blank cells, and the grid keeps its two rows of four.
  ids.resize(cellCount);
  Nodes cells;
  for (const auto id : ids) {
    const auto* prize = config<JunguanCJCfg>().find(id);
    // A positive id without a row is shown as an item id itself.
    cells.push_back(id > 0
                        ? prizeCell(prize ? ItemCount{prize->item_id, prize->num} : ItemCount{id})
                        : stack({.width = 140, .height = 148}, {}));
  }
  const auto now = getServerTime();
  // The countdown takes a point in time, so the seconds left are added to the server's present
  // time: 1000 with 200 left gives 1200.
  auto clock = countdownTo(now + double(getZeroLeftTime(now)), [](double seconds) {
    return formatTime(seconds) + " " + getLang("commanderList_1060");
  });
  auto reset =
      pressUnless(whyNoNewBoard,
                  look::button(getLang("commanderList_1058"), {},
                               {.kind = look::ButtonKind::Blue, .height = 44, .icon = "cycle"}),
                  askForNewBoard);
  auto content = column({.gap = 10, .padding = {18, 12}, .across = Align::Fill},
                        {row({make<Label>(getLang("officer_draw_board"), look::titleText(26))}),
                         inColumns(std::move(cells), 4), row({clock, space(), reset})});
  return showcase(5, {640, 440}, stack({}), {content});
}

// `types` must not be empty: its first entry decides the balance and the guarantee that are shown.
NodeRef drawSection(const char* title, std::vector<StaffDraw> types, NodeRef remark = nullptr) {
  // The bar keeps its own copy of the types, as it makes offers after this function has returned.
  auto bar = make<DrawBar>([types] {
    DrawOffers offers;
    for (const auto type : types) offers.push_back(offerOf(type));
    return offers;
  });
  return look::panel(
      {.gap = 4, .padding = {14, 12}, .across = Align::Fill},
      {row({.gap = 10},
           {grow(look::sectionHead(getLang(title))), balance({offerOf(types.front()).currency})}),
       grow(column({.gap = 8}, {std::move(remark), bar, guarantee(types.front())}))});
}

}  // namespace

NodeRef officerDrawPage() {
  auto gems = drawSection("officer_draw_gems", {StaffDraw::Gems});
  auto gold = drawSection("officer_draw_gold", {StaffDraw::Gold, StaffDraw::FiveGold},
                          isAbroad() ? nullptr : note(getLang("commanderList_1068")));
  return grow(column(
      {.along = Align::Start, .across = Align::Fill},
      {board(),
       grow(section({note(getLang("officer_draw_rising")), grow(gems), grow(gold, 1.15f)}, 12))}));
}

void showOfficerPrizes(const engine::Owner& window, const GeneralDrawRsp& answer) {
  Nodes prizes;
  for (const auto& [key, amount] : answer.prizes) {
    const auto* row = config<JunguanCJCfg>().find(key);
    // A key without a row is taken as an item id. A known prize counts as doubled when its amount
    // differs from the configured one: a row of 10 that arrives as 20 gets the ribbon.
    prizes.push_back(prizeCell({row ? row->item_id : key, amount}, row && amount != row->num));
  }

  // Keeps the cast within the known draws: 0 becomes 1, and anything above FiveGold becomes
  // FiveGold.
  const auto type = StaffDraw(std::clamp(answer.drawType, 1, int(StaffDraw::FiveGold)));
  const auto offer = offerOf(type);
  auto again = wideButton(offer.label, [type] {
    // The offer is made again at the tap, since the counters may have moved while the pop-up was
    // open.
    auto paid = offerOf(type);
    // Without the free draws the repeat is a paid one, in line with the price on the button.
    paid.free = nullptr;
    startDraw(paid);
  });
  again->setDetail(formatNumber(double(offer.price)), itemThing(offer.currency).icon);
  // Off until the stage calls back. With a fade of one second that is 1.5 seconds after the start,
  // so a repeat can't be started before the prizes are shown.
  again->setEnabled(false);
  again->guard(1);
  auto close = wideButton("common_10040", [] { closePopup(resultName); }, look::ButtonKind::Blue);
  auto foot = column({.gap = 8}, {row({.gap = 24}, {close, again}), guarantee(type)});
  auto stage = prizeStage(std::move(prizes), foot, 1, [again] { again->setEnabled(true); });
  the<Popups>().open(window, resultName, stage, Close::ByButton, {FRAME_LAYER});
}

}  // namespace kite
