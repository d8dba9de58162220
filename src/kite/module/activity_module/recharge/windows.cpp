/*
 * Registers six activities in pairs of static constants: a ViewRow saying how a page is drawn, and
 * an activityWindow giving the module type, icon and order. The activity id is the link between
 * the two, as neither constant names the other. The drawing functions keep no state of their own:
 * they read the ActivityState in the Context and return nodes. The opening, small and free
 * recharge pages go through choicePage, where one function lists the choices and another draws the
 * chosen one. These two must agree on the numbering, which counts from 1.
 */
#include "engine/storage.h"
#include "kite/event/activity/recharge.h"
#include "kite/event/bag/recharge.h"
#include "kite/event/service/mall.h"
#include "kite/game/open_requests.h"
#include "kite/game/role_key.h"
#include "kite/kit/edition.h"
#include "kite/kit/parts/costs.h"
#include "kite/kit/parts/rewards.h"
#include "kite/kit/screen/alert_manager.h"
#include "kite/manager/activity/activity_manager.h"
#include "kite/manager/bag/payment.h"
#include "kite/manager/login/login_manager.h"
#include "kite/message/activity/services.h"
#include "kite/module/activity_module/choice_page.h"
#include "kite/module/activity_module/host.h"
#include "kite/module/activity_module/recharge/parts.h"
#include "kite/rule/activity/ids.h"

// The recharge activities that have a window and an icon of their own.
namespace kite::activity {
namespace {

using namespace engine;
using namespace GameDef;

NodeRef namedRewards(const std::vector<ItemCount>& items) {
  return row({rewards(items, {.side = 96, .gap = 40, .columns = 4, .names = true})});
}

// The button of a goal at the foot of a window.
Ref<look::Button> claimAtFoot(std::int32_t key, std::int32_t status,
                              std::function<void()> pressed) {
  // A claimed goal stays on the page with another caption instead of losing its button. The
  // blocking below is tied to YYHD_FIRST_CHARGE_ID, so this helper does not suit goals of other
  // activities.
  auto button = wideButton(status == ActClaimed ? "common_10002" : "common_10014",
                           std::move(pressed), look::ButtonKind::Green);
  blockUnlessReady(*button, status, YYHD_FIRST_CHARGE_ID);
  button->setName("goal" + std::to_string(key));
  return button;
}

// The first recharge.

NodeRef firstRechargeButton(const ActivityState& state, const Goal& goal) {
  // The way to the recharge page is offered only once the detail has arrived and says the goal is
  // unmet. Before that the claim button stands here, whatever status the goal carries.
  if (state.hasDetail && goal.status == ActUnmet)
    return wideButton("activity_1007", [] { follow(toRecharge(102)); });
  // The goal is captured by value because the press comes long after this function has returned,
  // when the reference may no longer be valid.
  return claimAtFoot(goal.key, goal.status, [goal] {
    claim(YYHD_FIRST_CHARGE_ID, goal);
    closeModule<FirstChargeMod>();
  });
}

NodeRef firstRecharge(const Context& context, const Goal& goal) {
  const auto& state = context.state;
  const auto showVip = [] {
    open(VipMod{});
    closeModule<RechargeMod>();
  };
  // One item id from the row feeds both the stage and the name inside the offer text, so picture
  // and words cannot drift apart.
  const auto unitId = state.cell("newshow").id();
  const auto* offer = isAbroad() ? "activity_1811" : "activity_1812";
  return below({itemOnStage(unitId, {context.width - 28, 344}),
                frameText(context, getLang(offer, itemThing(unitId).name), 21),
                bonusRow("gold-stack", getLang("act12001_double"), getLang("activity_1809")),
                framed({look::sectionHead(getLang(goal.title)), namedRewards(goal.reward),
                        note(getLang("activity_1813"))}),
                row({.gap = 16}, {wideButton("activity_1814", showVip, look::ButtonKind::Blue),
                                  firstRechargeButton(state, goal)})});
}

// Runs when the page is selected. The key comes from keyOfRole, so the mark is kept per role, and
// writing the same 1 again on a later visit changes nothing.
void noteFirstRechargeSeen(const Context&) {
  the<Storage>().setNumber(keyOfRole("FirstCharge"), 1);
}

const ViewRow firstView(YYHD_FIRST_CHARGE_ID,
                        {.goalRow = firstRecharge, .selected = noteFirstRechargeSeen});
const auto firstWindow = activityWindow<FirstChargeMod>({.title = "activity_1006",
                                                         .only = YYHD_FIRST_CHARGE_ID,
                                                         .icon = "two-coins",
                                                         .iconName = "act12001_icon",
                                                         .order = 61});

// The growth fund.

NodeRef fundPanel(const Context& context) {
  const auto& state = context.state;
  // A non-zero param(1) means there is nothing to offer, and the panel is left out by returning
  // null.
  if (state.param(1) != 0) return nullptr;
  const auto cost = state.cell("cost").number();
  // Adds up the first reward of each goal and ignores further items, so goals that start with 100,
  // 200 and 300 pieces give 600. Each goal must have at least one reward, because front() on an
  // empty list is undefined.
  std::int64_t total = 0;
  for (const Goal& goal : allGoals(state)) total += goal.reward.front().count;
  auto button = wideButton("common_10011", [cost] {
    // The buy request carries no price, so the price the player agreed to has to be checked here.
    // The question compares the cost captured when the panel was drawn with the current one: if it
    // went from 500 to 600 meanwhile, the check yields false.
    ask({.name = "GrowthFund:onClickBuy",
         .text = getLang("act12007_question", cost),
         .still =
             [cost] {
               return the<ActivityManager>().stateOf(YYHD_GROWUP_ID).cell("cost").number() == cost;
             },
         .yes = [] { requestOnce<ActPmtpBuyRsp>(ActPmtpBuyReq{}); }});
  });
  setPrice(*button, {ITEM_GOLD, cost});
  button->setGray(!state.hasDetail);
  button->setName("buyFund");
  return framed({frameText(context, getLang("act12007_offer", cost, total), 21), row({button})});
}

const ViewRow fundView(YYHD_GROWUP_ID, {.parts = {{"fund", fundPanel}}, .spends = {ITEM_GOLD}});
const auto fundWindow = activityWindow<GrowthFundMod>(
    {.only = YYHD_GROWUP_ID, .icon = "banknote", .iconName = "act12007_icon", .order = 66});

// Week cards.

NodeRef weekCard(const Context& context, const Pack& pack) {
  // The daily items are found through the first item of the pack, so a pack needs at least one. If
  // the config has no such row, the item list stays empty and the card is still drawn.
  const auto* daily = config<DaoJlibaoCfg>().find(pack.goods.front().id);
  std::vector<ItemCount> items;
  if (daily)
    for (const auto& entry : daily->item_list) items.push_back({entry.id, entry.count});
  // The days stand in numbered columns of the activity's row, picked by the number of the pack and
  // not by its place on the page.
  const auto days = context.state.row().at("day_", pack.number).number();
  const auto recipe =
      look::festive::recipeOf(pack.number == 1 ? "jade rays gift" : "gold rays chest", pack.number);
  return framed({look::sectionHead(getLang(pack.title)),
                 heroOn(recipe.palette, recipe.hero, {context.width - 60, heroHeight(200)}),
                 frameText(context, getLang("act12101_daily", days)),
                 row({itemLine(items, context.width - 230, 84), space(),
                      buyButton(context, offersOf(context.state), pack, 150)})});
}

const ViewRow cardView(YYHD_WEEK_CARDS, {.packRow = weekCard});
const auto cardWindow = activityWindow<WeekCardsMod>(
    {.only = YYHD_WEEK_CARDS, .icon = "buy-card", .iconName = "act12101_icon", .order = 67});

// The packs of a new server.

std::vector<Choice> stageChoices(const ActivityState& state) {
  std::vector<Choice> choices;
  for (auto day : state.cell("openday").numbers()) {
    // Read before the new choice is added, so the first day becomes set 1. The same number times
    // keysOfSeries is the key asked for below, and openingSet divides it back out of the pack
    // keys.
    const int set = int(std::ssize(choices)) + 1;
    // This reference into the vector holds only until the next emplace_back, so it must not be
    // kept beyond this round of the loop.
    Choice& choice = choices.emplace_back(Choice{.label = getLang("activity_day", day)});
    // With opening days 1, 3 and 5 and param(1) at 3, the first two are open and the third is
    // locked with a text naming day 5. Only an open day can be marked as waiting, and only after
    // the detail has arrived.
    if (state.param(1) < day)
      choice.locked = [day] { return getLang("act12092_locked_until", day); };
    else
      choice.waits = state.hasDetail && state.value(set * keysOfSeries) == 0;
  }
  return choices;
}

// The integer division sorts packs into sets by key: were keysOfSeries 100, set 2 would take the
// keys 200 to 299. A set without packs shows just the picture.
NodeRef openingSet(const Context& context, int set) {
  Nodes rows{
      heroOn(recipeOf(context.state).palette, "gift", {context.width - 28, heroHeight(230)})};
  for (const Pack& pack : packsOf(context.state, offersOf(context.state)))
    if (pack.key / keysOfSeries == set)
      rows.push_back(packRow(context, offersOf(context.state), pack));
  return below(std::move(rows));
}

// Counts the days already reached and uses that count as the place to open first. Days 1, 3 and 5
// with param(1) at 4 give 2. This works only while the days are listed in ascending order. If none
// is reached, the count of 0 is raised to 1, the lowest valid choice.
int latestStage(const ActivityState& state) {
  const auto days = state.cell("openday").numbers();
  const auto reached = std::ranges::count_if(days, [&](auto day) { return day <= state.param(1); });
  return std::max(int(reached), 1);
}

const ViewRow openingView(YYHD_OPENING_PACKS, {.pages = choicePage({.tab = shopTab,
                                                                    .choices = stageChoices,
                                                                    .content = openingSet,
                                                                    .first = latestStage})});
const auto openingWindow = activityWindow<OpeningPacksMod>({.only = YYHD_OPENING_PACKS,
                                                            .icon = "shaking-hands",
                                                            .iconName = "act12092_icon",
                                                            .order = 63});

// Small packs.

std::vector<Choice> smallGiftChoices(const ActivityState& state) {
  // One choice for each goal, in the order of allGoals. The smallGift function looks its goal up
  // by place in the same list, so filtering or sorting here alone would show the wrong gift.
  std::vector<Choice> choices;
  for (const Goal& gift : allGoals(state))
    choices.push_back({.label = getLang("activity_1896", priceText(gift.need)),
                       .waits = gift.status == ActClaimable});
  return choices;
}

NodeRef smallGift(const Context& context, int chosen) {
  // Choices count from 1 and the vector from 0. A place beyond the list makes at() throw rather
  // than read past the end.
  const Goal gift = allGoals(context.state).at(std::size_t(chosen) - 1);
  // The stage item is looked up by gift.number, not by the chosen place, so it follows the gift if
  // the order of the goals changes.
  return below(
      {itemOnStage(context.state.cell("show")[gift.number].id(), {context.width - 28, 360}),
       framed({row({.gap = 10},
                   {richText(getLang(gift.title, priceText(gift.need)), look::bodyText(20)),
                    goalProgress(gift)}),
               namedRewards(gift.reward), wideClaim(context, gift)})});
}

const ViewRow smallView(YYHD_SMALL_GIFTS,
                        {.pages = choicePage({.choices = smallGiftChoices, .content = smallGift})});
const auto smallWindow = activityWindow<SmallGiftMod>(
    {.only = YYHD_SMALL_GIFTS, .icon = "box-unpacking", .iconName = "act12174_icon", .order = 64});

// Free recharge.

std::vector<Choice> optionChoices(const ActivityState& state) {
  constexpr const char* recipes[] = {"jade rays gold", "ocean rays gold", "royal rays gold",
                                     "crimson rays gold"};
  std::vector<Choice> choices;
  for (const Pack& option : packsOf(state, offersOf(state))) {
    // The size before the push is the index of this option, and the remainder lets a fifth option
    // start again with the first recipe. The values are positional: the two flags at the end could
    // be swapped without a compile error.
    choices.push_back({getLang(option.title), recipes[choices.size() % std::size(recipes)],
                       state.status(option.key) == ActClaimable,
                       state.status(option.key) == ActClaimed});
  }
  return choices;
}

NodeRef timeLeft(std::int64_t until, const char* key, std::function<void()> atZero = {}) {
  // The text goes blank in the last second, so a running time of zero is never shown.
  const auto text = [key](double seconds) {
    return seconds >= 1 ? getLang(key, formatTime(seconds)) : "";
  };
  return row({countdownTo(double(until), text, std::move(atZero))});
}

// An option has two phases. Once the state holds a record under its key, the record's value is the
// moment counted down to and its status drives the claim button. Without a record the option is on
// sale until param(1).
Nodes optionAction(const Context& context, const Pack& option) {
  const auto& state = context.state;
  if (const auto* bought = state.find(option.key)) {
    return {timeLeft(bought->value, "activity_2069"),
            wideClaim(context,
                      {.key = option.key, .claimIndex = option.key, .status = bought->status})};
  }
  const auto button = buyButton(context, offersOf(state), option, 260);
  // One lambda serves two moments: the countdown calls it at zero, and the line below calls it at
  // once if the page is opened after the end of the sale.
  const auto endSale = [button] { button->setGray(true); };
  if (double(state.param(1)) <= getServerTime()) endSale();
  return {timeLeft(state.param(1), "activity_2068", endSale), row({button})};
}

NodeRef freeOption(const Context& context, int chosen) {
  constexpr std::int64_t day = 86400;
  const Pack option = packsOf(context.state, offersOf(context.state)).at(std::size_t(chosen) - 1);
  // Reads a numbered column for this option, so option 2 takes its price, return and time from the
  // columns numbered 2.
  const auto column = [&](const char* name) {
    return context.state.row().at(name, option.number).number();
  };
  // The time column is in seconds and the integer division drops a part of a day: 172800 gives 2
  // and 200000 also gives 2.
  Nodes parts{
      frameText(context, getLang("activity_2073", priceText(option.money), column("jbprice_"))),
      namedRewards(option.goods),
      bonusRow("gold-stack", grouped(column("fanli_")),
               getLang("activity_2074", column("time_") / day, column("fanli_")),
               getLang("activity_2070"))};
  std::ranges::move(optionAction(context, option), std::back_inserter(parts));
  return below(
      {heroOn("gold", "chest", {context.width - 28, roomy(220, 410)}), framed(std::move(parts))});
}

const ViewRow freeView(
    YYHD_FREE_RECHARGE,
    {.pages = choicePage({.tab = shopTab, .choices = optionChoices, .content = freeOption})});
const auto freeWindow = activityWindow<FreeRechargeMod>(
    {.only = YYHD_FREE_RECHARGE, .icon = "gold-bar", .iconName = "act12202_icon", .order = 65});

}  // namespace
}  // namespace kite::activity
