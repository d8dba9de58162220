/*
 * Adds clocks, vouchers and pictures to sales whose offers are described elsewhere. Three flash
 * sales share flashView and three box activities share boxView, so a change to either view reaches
 * all its users. The box page is a choicePage: boxChoices lists the packs and chosenBox draws one
 * by its place in the same list. The officer boxes take a copy of boxView and add a hero picture.
 */
#include "kite/kit/parts/costs.h"
#include "kite/kit/parts/item_compoment.h"
#include "kite/kit/parts/rewards.h"
#include "kite/module/activity_module/choice_page.h"
#include "kite/module/activity_module/recharge/parts.h"
#include "kite/rule/activity/shop/flash_sales.h"

// What flash sales and stepped packs show beyond their descriptors.
namespace kite::activity {
namespace {

using namespace engine;

NodeRef slotClock(const Context& context) {
  const auto& state = context.state;
  if (!state.hasDetail) return nullptr;
  // The place of the start time among the params depends on the activity, and the end time is the
  // param right after it.
  const auto from = double(state.param(slotStartIn(state.id()))),
             until = double(state.param(slotStartIn(state.id()) + 1));
  const bool isArms = state.id() == armsSale;
  constexpr double clockError = 5;  // the server may open the slot a little before our clock does
  // With a start of 1000 the slot counts as open from 995 on, provided the closed flag is 0.
  const bool isOpen = state.param(slotIsClosedIn) == 0 && getServerTime() + clockError >= from;
  Ref<Label> text;
  // The end is tested before the flag, so a slot past its time reads as ended even if it is not
  // marked closed.
  if (getServerTime() >= until) {
    text = make<Label>(getLang("activity_1329"), look::bodyText(20, COLOR_6));
  } else if (isOpen) {
    text = countdownTo(until, [isArms](double left) {
      return getLang(isArms ? "activity_1327" : "activity_1469", formatTime(left));
    });
    text->setStyle(look::bodyText(20, COLOR_2));
  } else {
    const auto start = timeFormat(getLang("activity_1568"), from);
    text = make<Label>(getLang(isArms ? "activity_1328" : "activity_1470", start),
                       look::bodyText(20, COLOR_5));
  }
  return row({look::festive::timeTag(text)});
}

NodeRef vouchers(const Context& context) {
  const auto& state = context.state;
  // The integer division by 100 drops the rest, so 1250 is shown as 12.
  return row({.gap = 10},
             {itemIcon({state.cell("daiquan").id()}, 44),
              richText(getLang("activity_1466", state.param(vouchersIn)), look::bodyText(19)),
              space(), richText(getLang("activity_1465", state.cell("daijin").number() / 100))});
}

const OwnView flashView{.parts = {{"clock", slotClock}, {"vouchers", vouchers}}};
const ViewRow arms(armsSale, flashView);
const ViewRow special(specialSale, flashView);
const ViewRow withVouchers(voucherSale, flashView);

// Needs an activity whose first part has offers, since the pointer is followed without a test.
// Both box functions use it, so they list the same packs.
const Offers& boxesOf(const ActivityState& state) { return *state.activity().parts.front().offers; }

std::vector<Choice> boxChoices(const ActivityState& state) {
  std::vector<Choice> choices;
  for (const Pack& pack : packsOf(state, boxesOf(state))) {
    choices.push_back({.label = getLang(pack.title),
                       .picture = state.row().at("picture_", pack.number).text(),
                       .isDone = pack.isSoldOut()});
  }
  return choices;
}

NodeRef allStepsButton(const ActivityState& state, const Pack& pack) {
  std::vector<RewardSection> steps;
  for (Cell step : state.row().at("reward_", pack.number).entries())
    steps.push_back({getLang("activity_1796", getLang(pack.title), step.key()), step.items()});
  // The steps are copied into the handler because the local list is gone by the time of a press.
  auto button = look::button(getLang("activity_1794"),
                             [steps] { rewardSheet(getLang("activity_1795"), steps); },
                             {.kind = look::ButtonKind::Blue, .width = 220});
  button->setName("allSteps");
  return button;
}

NodeRef boxPicture(const Context& context, const Pack& pack) {
  const auto recipe = recipeOf(context.state.row().at("picture_", pack.number).text(), pack.number);
  // The goods stand three to a row in chosenBox, so a fourth one starts a second row and the
  // picture gives up height for it.
  const float height = pack.goods.size() > 3 ? roomy(120, 290) : roomy(230, 340);
  return row({make<Sprite>(look::festive::heroPlate(recipe, {context.width - 64, height}))});
}

// What the present step of a supply box is worth; the resource packs tell their former price.
NodeRef boxWorth(const ActivityState& state, const Pack& pack) {
  constexpr std::int32_t resourcePacks = 12089;
  if (state.id() == resourcePacks) return fullPriceLine(pack);
  return make<Label>(getLang("activity_1432", pack.fullPrice), look::quietText(17));
}

NodeRef chosenBox(const Context& context, int chosen) {
  constexpr std::int32_t officerBoxes = 12138;
  const auto& state = context.state;
  const Offers& offers = boxesOf(state);
  // Places count from 1, and at() throws for one beyond the list.
  const Pack pack = packsOf(state, offers).at(std::size_t(chosen) - 1);
  // The step on offer is the one after those bought, held at the limit: 0 of 5 shows step 1, and 5
  // of 5 still shows 5, not 6.
  const auto step = std::min(pack.bought + 1, pack.limit);
  return framed(
      {look::sectionHead(getLang("activity_box_step", getLang(pack.title), step, pack.limit)),
       boxPicture(context, pack),
       row({.padding = {0, 8}},
           {rewards(pack.goods, {.side = 104, .gap = 44, .columns = 3, .names = true})}),
       frameText(context, getLang("activity_1431"), 17),
       row({.gap = 10}, {discountTag(pack), boxWorth(state, pack)}),
       row({.gap = 16}, {state.id() == officerBoxes ? allStepsButton(state, pack) : nullptr,
                         buyButton(context, offers, pack, 220)})});
}

const OwnView boxView{
    .pages = choicePage({.tab = "activity_tab_shop", .choices = boxChoices, .content = chosenBox})};
const ViewRow resourcePacks(12089, boxView);
const ViewRow boxes(12098, boxView);
// The lambda runs once, while this constant is being built. It changes a copy, so the other two
// activities keep a view without a hero. The boxView constant must stay above it, as constants in
// one file are built from top to bottom.
const ViewRow officerBoxes(12138, [] {
  OwnView view = boxView;
  view.hero = [](const ActivityState& state) {
    return look::festive::recipeOf(state.cell("picture_1").text(), 0).hero;
  };
  return view;
}());

// Each of the two lines of packs has a heading.
NodeRef holidayPack(const Context& context, const Pack& pack) {
  const bool isFirst = pack.number == 1;
  // Takes the offers of the last part, unlike the boxes, which use the first. That part must have
  // offers, as the pointer is followed below.
  const auto& offers = context.state.activity().parts.back().offers;
  return below({look::sectionHead(getLang(isFirst ? "activity_1484" : "activity_1485")),
                heroOn(isFirst ? "crimson" : "jade", isFirst ? "gift" : "chest",
                       {context.width - 32, heroHeight(126)}),
                packRow(context, *offers, pack)});
}

const ViewRow holidayGifts(12117, {.packRow = holidayPack});

}  // namespace
}  // namespace kite::activity
