/*
 * Supplies the special panels of recharge and spending activities and registers each with its
 * activity, as a part, a goal row or a whole goal list. The functions read counters, table cells
 * and goals from the Context and return nodes, so a new state is shown by building the page again.
 * Several activities share one builder, such as the ladder or the total bar. Where an activity has
 * no ready goal for its button, the panel makes one or sets the button's status from a counter.
 * The luck page also opens a separate sheet, which looks up its activity by id whenever it draws.
 */
#include "kite/event/activity/recharge.h"
#include "kite/kit/parts/item_compoment.h"
#include "kite/kit/parts/rewards.h"
#include "kite/manager/activity/activity_manager.h"
#include "kite/manager/role/role_manager.h"
#include "kite/module/activity_module/recharge/parts.h"
#include "kite/module/data_window.h"
#include "kite/module/sheet_window.h"
#include "kite/rule/chests.h"
#include "kite/rule/role/role.h"
#include "look/widgets/bar.h"

// What the pages of recharge and spending tiers show beyond their lists.
namespace kite::activity {
namespace {

using namespace engine;
using namespace GameDef;

std::string stressed(std::int64_t amount) { return colored(amountText(amount), COLOR_5); }

// The tiers from the bottom up, beside a bar of which each has an equal share.
NodeRef ladder(const Context& context, const Goals& part) {
  const bool isLow = context.state.activity().ranks();  // more stands above and below the tiers
  // One row's height, used for the rail and the list alike. If they differed, the marks would
  // drift away from their rows.
  const float step = isLow ? roomy(104, 138) : roomy(138, 178);
  constexpr float railWidth = 104, barX = 16;
  const auto goals = goalsOf(context.state, part);
  const float height = step * float(goals.size());
  // The track turns the counter into a fill, with one mark for each goal's need.
  ChestTrack track{.value = context.state.param(part.counterIn)};
  for (const Goal& goal : goals) track.marks.push_back({goal.need});

  auto rail = make<Node>(Size{railWidth, height});
  // The bar ends at the middle of the top row, where the last mark stands. Four rows of 138 are
  // 552 high, and the bar is 552 - 69 = 483 long.
  const float length = height - step / 2;
  // The first tier stands in the middle of its row, so its part of the bar is only half as long.
  const double rows = track.fill() * double(goals.size());
  auto bar = look::bar({look::BarKind::Yellow, length, 16},
                       (rows < 1 ? rows / 2 : rows - 0.5) * step, length);
  // The bar is built lying down and turned upright. Its middle is set at half its length, so that
  // it starts at the foot of the rail.
  bar->setPosition(barX, length / 2)->setRotation(-90);
  rail->add(bar);
  auto list = column({.across = Align::Fill}, {});
  // The list fills from the top while heights on the rail count from the bottom, so the last goal
  // is added first and the lowest tier ends up at the foot of both.
  for (int place = int(goals.size()); place >= 1; --place) {
    const Goal& goal = goals[std::size_t(place) - 1];
    // Depends on the counter and not on the goal's status, so a reached tier stays lit after its
    // reward is claimed.
    const bool isReached = track.value >= goal.need;
    auto coin = brassIcon(itemThing(ITEM_GOLD).icon, 30);
    if (!isReached) coin->setFilter({0.45f, 0.5f, 0.6f});
    auto mark = row({.gap = 4, .along = Align::Start, .width = railWidth, .height = 34},
                    {coin, make<Label>(amountText(goal.need),
                                       look::bodyText(18, isReached ? COLOR_5 : COLOR_7))});
    // The middle of the row: place 1 stands at half a step, place 2 at one and a half.
    mark->setPosition(railWidth / 2, (float(place) - 0.5f) * step);
    rail->add(mark);
    const auto kind =
        goal.status == ActClaimable ? look::picture::RowKind::New : look::picture::RowKind::Normal;
    // In the lower rows a claimed goal gives up its progress line; in the higher ones it keeps it.
    const bool hasProgress = !isLow || goal.status != ActClaimed;
    // The column takes the full step and the row inside is 8 less, which makes the gap between
    // rows without upsetting the marks.
    list->add(
        column({.across = Align::Fill, .height = step},
               {look::listRow(
                   {itemLine(goal.reward, context.width - railWidth - 210, step * 0.66f), space(),
                    column({.gap = 2}, {hasProgress ? goalProgress(goal) : nullptr,
                                        goalButton(context.state.id(), goal)})},
                   kind, step - 8)}));
  }
  return row({rail, grow(list)});
}

NodeRef featuredItem(const Context& context) {
  const auto itemId = context.state.cell("redid").id();
  // The text names the last value of the series, or 0 if the series is empty.
  const auto needs = context.state.series("condition_");
  const auto text = getLang("activity_1298", stressed(needs.empty() ? 0 : needs.back().number()),
                            itemThing(itemId).name);
  return look::listRow({itemIcon({itemId}, 60), grow(richText(text, look::bodyText(17)))},
                       look::picture::RowKind::Normal, 80);
}

// A daily row tells what its one item is good for.
NodeRef vipRow(const Context& context, const Goal& goal) {
  // Goals that do not count by the day get the common row. The rest go on to read the first reward
  // item, so a daily goal must have at least one.
  if (goal.counts.span != Count::Span::Today) return goalRow(context, goal);
  const Thing item = itemThing(goal.reward.front().id);
  // A need of 1 means that any amount will do, so the title leaves the amount out.
  const bool takesAny = goal.need == 1;
  return prizePanel(
      context, goal,
      {.title = takesAny ? getLang("activity_1576") : getLang(goal.title, amountText(goal.need)),
       .text = colored(item.name, getQualityColor3b(item.quality), COLOR_7) + "\n" + item.text});
}

const ViewRow vipRewards(YYHD_VIP_ZDY_ID, {.goalRow = vipRow});
// Replaces the usual list of goals with the ladder. The two activities below do the same.
const ViewRow rechargeGift(YYHD_CHONGZHI_GIFT_ID, {.goalList = ladder});
const ViewRow cumulative(YYHD_LEIJI_RECHARGE, {.goalList = ladder});
const ViewRow largesse(YYHD_LARGESSE, {.parts = {{"featured", featuredItem}}, .goalList = ladder});

NodeRef amountBar(std::int64_t value, std::int64_t most) {
  // The fill stops at the maximum while the text still gets the real value: 150 of 100 draws a
  // full bar and passes 150 to the text.
  return look::bar({look::BarKind::Blue, 0, 26}, double(std::min(value, most)), double(most),
                   progressText(value, most));
}

NodeRef totalBar(const Context& context) {
  // The last step of the series is the full length of the bar, so the steps have to be in rising
  // order.
  const auto steps = context.state.series("*value");
  return framed({look::sectionHead(getLang("recharge_progress")),
                 amountBar(context.state.param(2), steps.empty() ? 0 : steps.back().number())});
}

const ViewRow openingSteps(YYHD_KAIFU_CHARGE_ID, {.parts = {{"bar", totalBar}}});
const ViewRow envelopeSteps(YYHD_HONGBAO_CHARGE, {.parts = {{"bar", totalBar}}});

NodeRef rebatePoster(const Context& context) {
  const auto& state = context.state;
  // This reward has a single entry, numbered 1, so its goal is put together here from that entry's
  // status. The way to the store is added once the details have arrived; before that it is an
  // empty Way.
  const Goal rebate{.key = 1,
                    .go = state.hasDetail ? toRechargeClosing("ActivityAllMod") : Way(),
                    .claimIndex = 1,
                    .status = state.status(1)};
  const auto rate = percentText(state.cell("fanli").number());
  return framed({heroOn("gold", "gold", {context.width - 60, roomy(390, 660)}),
                 row({make<Label>(getLang("act12030_rate", rate), look::titleText(36))}),
                 frameText(context, getLang(state.rulesKey())),
                 attributeLine(getLang("recharge_progress"), amountText(state.param(1))),
                 attributeLine(getLang("act12030_owed"), amountText(state.value(1))),
                 row({goalButton(state.id(), rebate)})});
}

const ViewRow rebate(YYHD_RECHARGE_REBATE, {.parts = {{"poster", rebatePoster}}});

// Leads to the world scene, says what to do there, and then closes the activity window that would
// cover it.
void goForMerit() {
  follow({.scene = WORLD_SCENE});
  showTip("activity_1183");
  closeModule<ActivityAllMod>();
}

// Takes the goal by value, because its way and label are changed for this panel.
NodeRef trackPanel(const Context& context, Goal track) {
  const bool isMerit = track.number == 1;
  if (!isMerit) track.go = toRechargeClosing("ActivityAllMod");
  // Has to come after the way is replaced above, or the new way would bring its own label. The
  // merit track keeps the way it came with.
  track.go.label = "bag_btn_goto";
  // An unmet merit track needs goForMerit, with its tip and closing, as its way. In any other case
  // the common goal button does the job.
  auto button = isMerit && track.status == ActUnmet
                    ? claimButton(Claim::Unmet, {}, {.go = goForMerit})
                    : goalButton(context.state.id(), track);
  return framed({look::sectionHead(getLang(isMerit ? "activity_1177" : "activity_1182")),
                 heroOn(isMerit ? "crimson" : "gold", isMerit ? "medal" : "gold",
                        {context.width - 60, roomy(120, 260)}),
                 richText(getLang(track.title, stressed(track.need)), look::bodyText(19)),
                 row({.gap = 10}, {make<Label>(getLang("activity_1180"), look::quietText()),
                                   grow(amountBar(track.value, track.need))}),
                 row({itemLine(track.reward, context.width - 190), space(), button})});
}

NodeRef tracks(const Context& context) {
  Nodes panels;
  for (const Goal& track : monthlyTracks(context.state))
    panels.push_back(trackPanel(context, track));
  return below(std::move(panels));
}

const ViewRow monthly(YYHD_MONTHLY_GENERAL, {.parts = {{"tracks", tracks}}});

NodeRef spreeGift(const Context& context, const Goal& gift) {
  // Three texts by need: one for 0, one for 1 and one for larger amounts. The amount is passed to
  // each of them.
  const char* text = gift.need == 0   ? "activity_1370"
                     : gift.need == 1 ? "activity_1281"
                                      : "activity_1280";
  // Gift number 1 has its own colors and picture, and all other numbers share the second set.
  return below({prizePanel(
      context, gift,
      {.title = getLang(gift.title, gift.number),
       .text = getLang(text, amountText(gift.need)),
       .under = heroOn(gift.number == 1 ? "ocean" : "royal", gift.number == 1 ? "gift" : "chest",
                       {context.width - 60, roomy(130, 250)})})});
}

const ViewRow spree(YYHD_RECHARGE_SPREE,
                    {.goalRow = spreeGift, .hero = [](const ActivityState& state) {
                       // The banner shows the unit found in the second reward: an icon
                       // "battle-tank" makes "gift+battle-tank". An unknown unit leaves "gift+".
                       return "gift+" + signOfKind(state.cell("reward_2")[1][1].id());
                     }});
// Shares the row but sets no hero of its own.
const ViewRow doubleGift(YYHD_ACT_12088_ID, {.goalRow = spreeGift});

NodeRef collectPanel(const Context& context) {
  const auto& state = context.state;
  const auto waiting = state.param(2);
  // The status comes from the number of gifts waiting, and the button is blocked while that is 0.
  const auto status = waiting > 0 ? ActClaimable : ActUnmet;
  // The id is copied, so the handler needs nothing from the context once the panel is built.
  const auto collect = [id = state.id()] { the<ActivityManager>().reqActRewardDrawReq(id); };
  auto button = wideButton("activity_1423", collect, look::ButtonKind::Green);
  blockUnlessReady(*button, status, state.id());
  button->setName("goal1");
  // At least 1, because the bar below takes the remainder by this number and a 0 from the table
  // would divide by zero. With a cost of 100 and 250 spent, the bar shows 50 of 100.
  const auto cost = std::max<std::int64_t>(state.cell("cost").number(), 1);
  return framed(
      {row({itemIcon({state.cell("gift").id(), waiting}, roomy(110, 160))}),
       frameText(context, getLang("activity_1428", stressed(cost))),
       amountBar(state.param(1) % cost, cost),
       frameText(context, getLang("activity_1427", stressed(state.param(1)))),
       frameText(context, getLang("activity_1426",
                                  colored(amountText(waiting), waiting > 0 ? COLOR_2 : COLOR_6))),
       row({button})});
}

const ViewRow spendingGifts(YYHD_SPENDING_GIFTS, {.parts = {{"collect", collectPanel}}});

// One activity holds two groups of goals, told apart by key: those above luckGiftBase belong to
// the sheet. The badge and the sheet both use this, so they agree on which goals count.
std::vector<Goal> luckGiftsOf(const ActivityState& state) {
  auto gifts = allGoals(state);
  std::erase_if(gifts, [](const Goal& goal) { return goal.key <= luckGiftBase; });
  return gifts;
}

NodeRef luckPanel(const Context& context) {
  constexpr std::int64_t lastPictured = 3;
  const auto& state = context.state;
  const auto show = [&state] {
    // The sheet opens once the details are there; until then a tap does nothing.
    if (state.hasDetail) open(Act12116GiftMod{state.id()});
  };
  // Keeps the index within the pictured entries: 0 becomes 1, and 5 becomes 3.
  const auto pictured = std::clamp<std::int64_t>(state.param(2), 1, lastPictured);
  auto icon = itemIcon({state.cell("gift")[pictured][1][1].id()}, 88);
  icon->onIconClickCallBack(show);
  auto button =
      look::button(getLang("activity_1490"), show, {.kind = look::ButtonKind::Blue, .width = 116});
  button->setName("luckGifts");
  // Counts the luck gifts that can be claimed now, so other goals of the activity do not add to
  // this badge.
  button->setBadge(int(std::ranges::count(luckGiftsOf(state), ActClaimable, &Goal::status)));
  auto texts =
      column({.gap = 6, .across = Align::Start},
             {make<Label>(getLang("activity_1665"), look::titleText(22)),
              richText(getLang("activity_1664", stressed(state.param(3))), look::bodyText(18))});
  return framed({row({.gap = 14}, {icon, grow(texts), button})});
}

const ViewRow luck(YYHD_LUCK_GIFTS, {.parts = {{"luck", luckPanel}}});

const auto luckGifts = sheetWindow<Act12116GiftMod>(
    {.title = "activity_1663",
     .content = [](auto& mod) -> NodeRef {
       // The activity may end while the sheet is open. This is tested before the state is asked
       // for, and gives no content then.
       if (!the<ActivityManager>().isRunning(mod.actId)) return nullptr;
       // The sheet does not lie within an activity page, so it sets the width for its rows itself.
       const Context context{.state = the<ActivityManager>().stateOf(mod.actId), .width = 590};
       Nodes rows;
       for (const Goal& gift : luckGiftsOf(context.state))
         rows.push_back(goalRow(context, gift, gift.need != 0));
       return sheet({scrollBeyond(roomy(820, 1010), below(std::move(rows)))});
     },
     .refreshOn = messages<ActInfoRsp, ActRewardDrawRsp, ActStateNotify>()},
    {.onLayer = ALERT_LAYER});

NodeRef snow(const Context& context) { return falling(context, look::picture::glow(), 0.08f); }

const ViewRow winter(YYHD_WINTER_RECHARGE, {.overBanner = snow});

NodeRef experiencePanel(const Context& context) {
  const auto& state = context.state;
  // The bonus depends on the activity's details, so there is no panel until they have arrived.
  if (!state.hasDetail) return nullptr;
  // The bonus follows from how far the player's level is from param(3): level 60 against 50 passes
  // 10, and level 45 passes -5. The result is a rate in 1/10000, which percentText turns into
  // whole percents.
  const auto bonus = percentText(getExpBonusValue(state, levelOf(role()) - state.param(3)));
  return below({look::sectionHead(getLang("activity_2061")),
                bonusRow("rank-2", "+" + bonus,
                         getLang("activity_2063", bonus) + "\n" +
                             colored(getLang("activity_2064", state.param(3)), COLOR_2))});
}

const ViewRow catchUp(YYHD_ACT_12198_ID, {.parts = {{"bonus", experiencePanel}}});

}  // namespace
}  // namespace kite::activity
