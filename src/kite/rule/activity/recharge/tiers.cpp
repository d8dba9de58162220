/*
 * Describes the activities that reward amounts recharged or spent, and supplies the counts, goals
 * and links that the day and pack activities share with them. An activity is a static row of
 * parts; a part names the columns of its table, the count that measures it and the counter in
 * which the progress stands. Where columns are not enough, `read` builds the goals or `adjust`
 * changes them one by one, both from the activity's state. The calculations for envelopes,
 * experience and monthly tracks stand apart from the rows and work on a state passed to them.
 */
#include "kite/rule/activity/recharge/tiers.h"

#include "kite/rule/activity/ids.h"

namespace kite::activity {

using namespace GameDef;

// Shared by the rows below and those of other files, so a change here alters the count behind all
// of their goals.
Count recharged() { return during(Deed::Recharged); }
Count goldSpent() { return during(Deed::Spent, ITEM_GOLD); }
Count dayOfRun() { return own("dayOfRun"); }
// The argument becomes part of the count's name: day 3 asks for "rechargedOnDay 3". The two counts
// with an amount are built in the same way, so whatever answers them has to split off the number
// after the space.
Count rechargedOnDay(int day) { return own("rechargedOnDay " + std::to_string(day)); }
Count daysRecharging(std::int64_t gold) { return own("daysRecharging " + std::to_string(gold)); }
Count daysPaying(std::int64_t credits) { return own("daysPaying " + std::to_string(credits)); }
Count creditsPaid() { return own("creditsPaid"); }
Count creditsPaidToday() { return own("creditsPaidToday"); }

// Differs from toRecharge with the same index in nothing but `closes`.
Way toRechargeClosing(std::string window, std::int32_t index) {
  Way way = toRecharge(index);
  way.closes = std::move(window);
  return way;
}

// Makes a list of one goal whose reward comes from a column without a number. It fits a gift that
// stands beside a longer list, whose keys must not include the one given here.
Goals singleGoal(SingleGoal single) {
  // Holds its own copy of the settings, since it is called long after this function has returned.
  const auto read = [single](const ActivityState& state) {
    // An explicit `need` comes first. Without one, a goal with a count asks for 1, as the first
    // recharge does, and a goal without a count asks for 0, as the sign-in gift with the key 11
    // does.
    const std::int64_t need = single.need ? single.need(state) : single.counts ? 1 : 0;
    return std::vector<Goal>{{.key = single.key,
                              .need = need,
                              .reward = state.cell(single.reward).items(),
                              .title = single.title,
                              .go = single.go,
                              .number = 1}};
  };
  // Without a counter the status of the goal's row decides; with one, the goal is judged by that
  // counter.
  return {.rule = single.counterIn == 0 ? GoalRule::RowStatus : GoalRule::Counter,
          .counts = single.counts,
          .counterIn = single.counterIn,
          .isDaily = single.isDaily,
          .layout = single.layout,
          .showsProgress = false,
          .read = read,
          .heading = single.heading};
}

// The base of 50 gives the keys 51, 52 and so on, which leaves the lower ones to the other goals
// of an activity that adds this list.
Goals rechargeTargets(std::string tab) {
  return {.tab = std::move(tab),
          .title = "activity_1264",
          .keyBase = 50,
          .counts = recharged(),
          .counterIn = 4};
}

// Gives the time, in seconds, from which an envelope can be opened: at once within the opening
// hours, otherwise when they next begin. The caller passes in how midnight is found, so no time
// zone is assumed here.
double envelopeOpens(const ActivityState& state, double givenAt,
                     const std::function<double(double time)>& midnightBefore) {
  constexpr double hour = 3600, day = 24 * hour;
  const Cell hours = state.cell("time");
  const double today = midnightBefore(givenAt);
  // The closing hour counts in full, hence the 1: with hours 10 and 21, an envelope given at 21:59
  // is in time and one given at 22:00 is late.
  const bool isLate = givenAt >= today + double(hours[2].number() + 1) * hour;
  // A late envelope waits for the next day, whose midnight is found from a time 24 hours on.
  const double opens = isLate ? midnightBefore(givenAt + day) : today;
  // Never earlier than the gift itself. With hours 10 and 21, one given at 8:00 opens at 10:00,
  // one given at 15:00 at once, and one given at 22:00 at 10:00 the next day.
  return std::max(givenAt, opens + double(hours[1].number()) * hour);
}

std::int64_t getExpBonusValue(const ActivityState& state, std::int64_t levelGap) {
  // Both ends of a bracket belong to it, and the first that fits wins. Its key picks the bonus:
  // with brackets 1 to 5 and 6 to 10, a gap of 7 takes the second entry of `jingyan`.
  for (Cell bracket : state.cell("levelIf").entries()) {
    if (bracket[1].number() <= levelGap && levelGap <= bracket[2].number())
      return state.cell("jingyan")[bracket.key()].number();
  }
  // A gap outside every bracket gets the first entry.
  return state.cell("jingyan")[1].number();
}

std::vector<Goal> monthlyTracks(const ActivityState& state) {
  // Each track shows only its current stage, so the list has two goals however many stages the
  // table holds.
  const auto track = [&](int type, const char* needs, const char* rewards, const char* title) {
    const auto* row = state.find(type);
    // A player without a row, or with one that has no sub-status yet, is at stage 1. A first
    // sub-status of 3 makes the need and the reward come from the third entries.
    const auto stage = row && !row->subStatus.empty() ? row->subStatus[0] : 1;
    // The claim names the track and then the stage, so the stage sent is the one whose reward is
    // shown. Value and status are filled in here, from the row of the track.
    return Goal{.key = type,
                .need = state.cell(needs)[stage].number(),
                .reward = state.cell(rewards)[stage].items(),
                .title = title,
                .claimIndex = type,
                .subIndex = std::int32_t(stage),
                .number = type,
                .value = state.value(type),
                .status = state.status(type)};
  };
  return {track(1, "pujungong", "pureward", "activity_1179"),
          track(2, "techongzhi", "tereward", "activity_1181")};
}

namespace {

// Counts recharges in all and not just those during the activity; with no `need` given, a count of
// 1 is enough.
const ActivityRow firstRecharge({
    .id = YYHD_FIRST_CHARGE_ID,
    .period = Period::None,
    .ignoresGrade = true,
    .parts = {singleGoal(
        {.reward = "propreward", .title = "activity_1810", .counts = inAll(Deed::Recharged)})},
});

const ActivityRow rechargeTiers({
    .id = 12120,
    .parts = {Showing{.title = "activity_1639", .items = "show"},
              Goals{.counts = recharged(), .counterIn = 1}, Link{.way = toRecharge()}},
});

// Two lists side by side: today's recharge in counter 3, and the total in counter 4. The base of
// 10 keeps the keys of the second list clear of the first.
const ActivityRow vipRewards({
    .id = YYHD_VIP_ZDY_ID,
    .period = Period::Whole,
    .parts = {Goals{.need = "chongzhi_1",
                    .reward = "reward_1",
                    .title = "activity_1077",
                    .rule = GoalRule::RowStatus,
                    .counts = daily(Deed::Recharged),
                    .counterIn = 3,
                    .isDaily = true,
                    .heading = "activity_1071",
                    .total = "activity_1073"},
              Goals{.need = "chongzhi_2",
                    .reward = "reward_2",
                    .title = "activity_1074",
                    .keyBase = 10,
                    .rule = GoalRule::RowStatus,
                    .counts = recharged(),
                    .counterIn = 4,
                    .heading = "activity_1072",
                    .total = "activity_1075"},
              Link{.way = toRecharge()}},
});

// Tiers beside a rising bar.

const ActivityRow rechargeGift({
    .id = YYHD_CHONGZHI_GIFT_ID,
    .period = Period::Whole,
    .parts = {Goals{.need = "value_",
                    .rule = GoalRule::RowStatus,
                    .counts = recharged(),
                    .counterIn = 2,
                    .heading = "activity_1106"},
              Link{.way = toRechargeClosing()}},
});

const ActivityRow cumulative({
    .id = YYHD_LEIJI_RECHARGE,
    .period = Period::Whole,
    .parts = {Goals{.need = "recharge_",
                    .counts = recharged(),
                    .counterIn = 1,
                    .heading = "activity_1106"},
              Link{.way = toRecharge()}},
});

// Goals and ranking both read counter 1, so the amount that reaches a tier is also the score. The
// link is tied to the goals' tab.
const ActivityRow largesse({
    .id = YYHD_LARGESSE,
    .period = Period::Phases,
    .parts = {Goals{
                  .keyBase = 10, .counts = recharged(), .counterIn = 1, .heading = "activity_1106"},
              OwnPart{goalsTab, "featured"},
              Ranks{.tab = "activity_1297",
                    .counts = recharged(),
                    .pace = 2400,
                    .scoreIn = 1,
                    .scoreTitle = "recharge_gold",
                    .ownScore = "activity_1106"},
              Link{goalsTab, toRecharge()}},
});

// Steps below one bar; each row of the table is a step.
Activity stepList(std::int32_t id, Period period, std::vector<std::string> periodTexts = {}) {
  // The starred columns are read down the rows, one goal from each, where other lists read
  // numbered columns of one row. The goals show no progress of their own below the bar.
  return {.id = id,
          .period = period,
          .periodTexts = std::move(periodTexts),
          .ignoresGrade = true,
          .parts = {OwnPart{goalsTab, "bar"},
                    Goals{.need = "*value",
                          .reward = "*reward",
                          .title = "activity_1116",
                          .rule = GoalRule::RowStatus,
                          .counts = recharged(),
                          .counterIn = 2,
                          .showsProgress = false},
                    Link{.way = toRecharge()}}};
}
const ActivityRow openingSteps(stepList(YYHD_KAIFU_CHARGE_ID, Period::Whole));
const ActivityRow envelopeSteps(stepList(YYHD_HONGBAO_CHARGE, Period::Countdown,
                                         {"activity_1579"}));

const ActivityRow rebate({
    .id = YYHD_RECHARGE_REBATE,
    .period = Period::Whole,
    .parts = {OwnPart{goalsTab, "poster"}},
    .params = {{1, recharged()}},
});

const ActivityRow monthly({
    .id = YYHD_MONTHLY_GENERAL,
    .period = Period::Whole,
    .parts = {OwnPart{goalsTab, "tracks"}},
});

// The first gift has neither a count nor a need, so no recharge is asked for it. Its key 11 stands
// apart from the list of amounts, which is measured by counter 1.
const ActivityRow prepareForWar({
    .id = YYHD_PREPARE_FOR_WAR,
    .parts = {singleGoal({.key = 11,
                          .reward = "qdreward",
                          .title = "act12057_gift",
                          .heading = "activity_1259"}),
              Goals{.need = "leijicz_",
                    .reward = "ljreward_",
                    .title = "activity_1264",
                    .counts = recharged(),
                    .counterIn = 1,
                    .go = toRechargeClosing(),
                    .heading = "activity_1260"}},
});

// Two gifts.

const ActivityRow spree({
    .id = YYHD_RECHARGE_SPREE,
    .period = Period::Whole,
    .parts = {Goals{.title = "activity_1278",
                    .counts = recharged(),
                    .counterIn = 1,
                    .adjust =
                        [](const ActivityState& state, Goal& gift) {
                          // Any recharge earns the first gift; only the second has an amount in
                          // the table.
                          gift.need = gift.number == 1 ? 1 : state.cell("recharge_2").number();
                        }},
              TextLine{goalsTab, "activity_1106", 1}, Link{.way = toRecharge()}},
});

const ActivityRow doubleGift({
    .id = YYHD_ACT_12088_ID,
    .period = Period::Whole,
    .parts = {Goals{.counterIn = 1,
                    .adjust =
                        [](const ActivityState&, Goal& gift) {
                          // Gift 1 needs 0 and is free, gift 2 needs 1 and so any recharge. The
                          // goals name no count themselves: they read counter 1, which `params`
                          // ties to the amount recharged.
                          gift.need = gift.number - 1;
                          gift.title = gift.number == 1 ? "activity_1371" : "activity_1372";
                        }},
              TextLine{goalsTab, "activity_1106", 1}},
    .params = {{1, recharged()}},
});

// Spending.

const ActivityRow rechargeAndSpend({
    .id = 12075,
    .parts = {Goals{.tab = "activity_1317",
                    .title = "activity_1319",
                    .counts = recharged(),
                    .counterIn = 1},
              Goals{.tab = "activity_1318",
                    .need = "cost_",
                    .reward = "coreward_",
                    .title = "activity_1320",
                    .keyBase = 10,
                    .counts = goldSpent(),
                    .counterIn = 2},
              Link{"activity_1317", toRecharge()}},
});

// The same texts and count as the spending tab above, but as the only list, so it uses counter 1
// and needs no key base.
const ActivityRow spend({
    .id = 12084,
    .parts = {Goals{
        .tab = "activity_1318", .title = "activity_1320", .counts = goldSpent(), .counterIn = 1}},
});

const ActivityRow spendingGifts({
    .id = YYHD_SPENDING_GIFTS,
    .parts = {Showing{goalsTab, "activity_1424", "show_1"},
              Showing{goalsTab, "activity_1425", "show_2"}, OwnPart{goalsTab, "collect"}},
    .params = {{1, goldSpent()}},
});

// The two lists have counters of their own, 1 for the recharge and 3 for the luck. The luck goals
// are hidden from the layout but remain goals, with keys that start from `luckGiftBase`.
const ActivityRow luckGifts({
    .id = YYHD_LUCK_GIFTS,
    .parts = {OwnPart{goalsTab, "luck"},
              Goals{.title = "activity_1489",
                    .counts = recharged(),
                    .counterIn = 1,
                    .go = {.screen = "RechargeMod", .index = 102, .label = "vipRecharge_title"},
                    .heading = "activity_1666"},
              Goals{.need = "giftup",
                    .reward = "gift",
                    .title = "gift_des",
                    .keyBase = luckGiftBase,
                    .counts = own("luck"),
                    .counterIn = 3,
                    .layout = GoalLayout::Hidden}},
});

Activity redEnvelopes(std::int32_t id) {
  // One constant for the tab that opens first, its total, its goals and its link, because they
  // meet only if the text is the same.
  constexpr auto tiersTab = "activity_1603";
  // The ranking scores the same recharge as the goals but reads it from counter 2, and its claims
  // use the key 200, far from those of the tiers.
  return {
      .id = id,
      .period = Period::Phases,
      .opensOn = tiersTab,
      .parts = {
          OwnPart{"activity_1602", "envelope"}, OwnPart{tiersTab, "total"},
          Goals{.tab = tiersTab, .title = "activity_1606", .counts = recharged(), .counterIn = 1},
          Ranks{.tab = "activity_1604",
                .bandsTab = "",
                .counts = recharged(),
                .pace = 3000,
                .claimKey = 200,
                .scoreIn = 2,
                .ownScore = "activity_1544",
                .places = 10},
          Link{tiersTab, toRecharge()}}};
}
const ActivityRow envelopes(redEnvelopes(envelopeActivities[0]));
const ActivityRow moreEnvelopes(redEnvelopes(envelopeActivities[1]));

const ActivityRow tenGoals({
    .id = 12157,
    .parts = {Goals{.title = "des_", .counts = recharged(), .counterIn = 2},
              Link{.way = toRechargeClosing()}},
});

// Lists of amounts, whose rows carry the progress.

const ActivityRow targets({
    .id = 12176,
    .period = Period::Whole,
    .parts = {Goals{.need = "value",
                    .reward = "reward",
                    .title = "activity_1410",
                    .rule = GoalRule::RowValue,
                    .counts = recharged()},
              Link{.way = toRecharge(102)}},
});

// The two activities built from this differ in nothing but their id.
Activity amountList(std::int32_t id) {
  return {.id = id,
          .isUtcAbroad = true,
          .parts = {Goals{.need = "chongzhiEdu",
                          .reward = "chongzhiReward",
                          .title = "activity_1319",
                          .rule = GoalRule::RowValue,
                          .counts = recharged(),
                          .counterIn = 2},
                    Link{.way = toRecharge(102)}}};
}
const ActivityRow amounts(amountList(12180));
const ActivityRow winterAmounts(amountList(YYHD_WINTER_RECHARGE));

// The goals use counter 2 for the recharge, while parameter 3 is tied to the world level, so the
// two must not be swapped.
const ActivityRow catchUp({
    .id = YYHD_ACT_12198_ID,
    .parts = {OwnPart{goalsTab, "bonus"},
              Goals{.need = "chongzhiEdu",
                    .reward = "chongzhiReward",
                    .title = "activity_2059",
                    .counts = recharged(),
                    .counterIn = 2,
                    .heading = "activity_2062"},
              Link{.way = toRecharge()}},
    .params = {{3, own("worldLevel")}},
});

// Measured in credits paid, not in the amount recharged that most lists here use, so the `libao`
// column has to be in credits too.
const ActivityRow smallGifts({
    .id = YYHD_SMALL_GIFTS,
    .parts = {Goals{.need = "libao",
                    .reward = "reward",
                    .title = "act12174_goal",
                    .rule = GoalRule::RowStatus,
                    .counts = creditsPaid()},
              Link{.way = toRechargeClosing("SmallGiftMod", 102)}},
});

// The first parameter is 1 once the fund has been bought.
const ActivityRow growthFund({
    .id = YYHD_GROWUP_ID,
    .period = Period::None,
    .parts = {OwnPart{goalsTab, "fund"}, Goals{.need = "condition",
                                               .reward = "cumreward",
                                               .title = "activity_1017",
                                               .rule = GoalRule::RowStatus,
                                               .counts = inAll(Deed::Level),
                                               .adjust =
                                                   [](const ActivityState& state, Goal& goal) {
                                                     // Runs for each goal, so even a level already
                                                     // reached stays locked until the fund is bought. The
                                                     // level counts in full, including what was gained
                                                     // before the purchase.
                                                     if (state.param(1) == 0)
                                                       goal.locked = "act12007_first";
                                                   }}},
    .params = {{1, own("bought")}},
});

}  // namespace
}  // namespace kite::activity
