/*
 * Plays the recharge activities against a whole local server. Phones send the requests of a
 * player, cheat lines stand for payments and progress, and server.pass moves the clock. A refusal
 * of 0 means that a request was accepted; other outcomes are read from the role, the pushed
 * messages and the mails. The fixture begins ten hours into a day, so midnight is 14 hours away,
 * and several tests count on that. The last two tests do without the fixture: one checks a price
 * by the rules alone, the other restarts a server of its own.
 */
#include "kite/message/activity/limit_time_gift.h"
#include "kite/message/activity/services.h"
#include "kite/message/role/naming.h"
#include "kite/message/service/cheat.h"
#include "kite/message/service/mail.h"
#include "kite/rule/activity/recharge/packs.h"
#include "kite/rule/activity/task/ids.h"
#include "server/activity/recharge/catch_up.h"
#include "server/activity/returning.h"
#include "server/activity/run.h"
#include "server/phone.h"

namespace server {
namespace {

using namespace GameDef;

constexpr std::int32_t starterSeries = 7101, envelopes = envelopeActivities[0];

struct RechargeServer : testing::Test {
  // The server is declared before the phone that connects to it, so it is built first and
  // destroyed last.
  LocalServer server{timeOn(20822, 10 * secondsOfHour)};
  Phone anna{server, "anna"};

  std::int32_t say(const std::string& line) { return anna.ask(CheatReq{line}).refusal(); }
  void start(std::int32_t id) { anna.cheat("stage " + std::to_string(id)); }
  // Goes exactly to the start of the next day: 14 hours at the first call, a whole day at a call
  // right after it.
  void passMidnight() { server.pass(timeOn(dayOf(server.world().now) + 1) - server.world().now); }
  const Role& role() { return roleAt(server.world(), anna.id); }
  std::int32_t claim(std::int32_t id, std::int32_t index, std::int32_t subIndex = 0) {
    return anna.ask(ActRewardDrawReq{id, index, subIndex}).refusal();
  }
  // Messages that came earlier are taken out first, so that the detail is the one asked for here.
  // The icon carries nothing but the id; its grade, status and times keep their defaults.
  ActivityState stateOf(std::int32_t id) {
    anna.heard();
    return {{.id = id}, anna.ask(ActInfoReq{id}).get<ActInfoRsp>(), true};
  }
};

TEST_F(RechargeServer, ChargesNothingForAPackThatIsNotOnOffer) {
  anna.ask(ActGiftListReq{});
  for (auto id : {YYHD_FREE_RECHARGE, YYHD_CONVERSION_PACKS}) start(id);
  // This purchase is valid. It makes the first case below a repetition, and the balances are noted
  // after it, so whatever a refused purchase changed would show.
  anna.cheat("chongZhi 6 0 3_12202_1");
  const auto paid = role().chongZhi, gold = role().jinBi;
  // The words are the price, a 0 and the tag of the pack. Option 2 of 12202 costs 30 and pack 1 of
  // series 7101 costs 6, so those two cases fail by the price alone.
  const std::pair<const char*, const char*> cases[] = {
      {"6 0 3_12202_1", "bought already"},
      {"6 0 3_12202_2", "another price"},
      {"6 0 3_12202_9", "no such option"},
      {"98 0 3_12211_400104", "it costs gold"},
      {"6 0 3_12131_1", "only for returning players"},
      {"30 0 2_7101_1", "another price"},
      {"98 0 2_7101_3", "a later pack of the series"},
      {"6 0 2_7102_1", "a series that is not offered"},
      {"6 0 2_12078_1", "an activity that does not run"},
      {"6 0 2_12202_1", "no gift activity"}};
  for (const auto& [words, why] : cases) EXPECT_NE(say("chongZhi " + std::string(words)), 0) << why;
  EXPECT_NE(anna.ask(ActGetGiftReq{0, starterSeries, 1}).refusal(), 0) << "it costs money";
  EXPECT_EQ(role().chongZhi, paid);
  EXPECT_EQ(role().jinBi, gold);
}

TEST_F(RechargeServer, SellsASeriesInItsOrderAndOffersItAgainAfterAPause) {
  const auto offered = [&] {
    return anna.ask(ActGiftListReq{}).get<ActGiftListRsp>().giftInfoList;
  };
  ASSERT_EQ(offered().size(), 1);
  EXPECT_EQ(anna.ask(CheatReq{"chongZhi 6 0 2_7101_1"}).get<ActGiftListUpdate>().giftInfo.danCi, 2);
  EXPECT_NE(say("chongZhi 6 0 2_7101_1"), 0);

  const auto gold = role().jinBi;
  // Pack 2 wants exactly one choice, counted from 1. None, 0, 5 and two at once are refused before
  // any gold is taken; choice 4 is accepted below.
  for (const std::vector<std::int32_t>& wrong : {std::vector<std::int32_t>{}, {0}, {5}, {1, 2}})
    EXPECT_EQ(anna.ask(ActGetGiftReq{0, starterSeries, 2, wrong}).refusal(), Code::Impossible);
  EXPECT_EQ(anna.ask(ActGetGiftReq{0, starterSeries, 2, {4}}).refusal(), 0);
  EXPECT_EQ(anna.ask(ActGetGiftReq{0, starterSeries, 2, {4}}).refusal(), Code::ActivitySoldOut);
  // Taken once for 680, although the request was sent twice.
  EXPECT_EQ(role().jinBi, gold - 680);

  server.pass(3 * secondsOfDay);
  EXPECT_EQ(anna.heard().get<ActGiftListUpdate>().type, ActGiftListUpdate::Remove);
  EXPECT_TRUE(offered().empty());
  // Seven days after the start the series is back, and it begins with pack 1 again instead of
  // going on where it stopped.
  server.pass(4 * secondsOfDay);
  EXPECT_EQ(offered().at(0).danCi, 1);
}

TEST_F(RechargeServer, CountsAStreakByTheServersMidnightAndSellsOnlyMissedDays) {
  constexpr auto streak = YYHD_CONTINUOUS_CHARGE;
  start(streak);
  anna.cheat("deed Recharged 100");
  passMidnight();
  anna.cheat("deed Recharged 150");
  // Day 2 is today and already paid for, day 3 is still to come, and 0 and 8 lie outside the seven
  // days. Day 1 got 100, which was too little, so it can be bought below.
  for (int day : {0, 2, 3, 8}) EXPECT_EQ(claim(streak, day), Code::ActivityLocked) << day;
  const auto gold = role().jinBi;
  EXPECT_EQ(claim(streak, 1), 0);
  EXPECT_EQ(claim(streak, 1), Code::ActivityLocked);
  EXPECT_EQ(role().jinBi, gold - 500);

  // Days 3 to 6 are paid for, day 7 passes without a recharge, and the last midnight leads into
  // day 8. With day 1 bought that makes six days; buying day 7 completes the seven that the prize
  // needs.
  for (int day = 3; day <= 6; ++day) passMidnight(), anna.cheat("deed Recharged 150");
  passMidnight();
  passMidnight();
  EXPECT_EQ(claim(streak, streakPrizeKey), Code::ActivityGoalUnmet);
  EXPECT_EQ(claim(streak, 7), 0) << "the last day can be made up on the day after";
  EXPECT_EQ(claim(streak, streakPrizeKey), 0);
}

TEST_F(RechargeServer, DailyRewardsEndAtMidnightButTheirDaysStillCount) {
  constexpr auto grid = rechargeGridActivities[0];
  // The unary plus turns the enumerators into int, the type of grid, because the elements of a
  // braced list in a loop must share one type.
  for (std::int32_t id : {+YYHD_FIVE_DAYS, +YYHD_DAILY_RECHARGE, +YYHD_VIP_ZDY_ID, grid}) start(id);
  anna.cheat("chongZhi 30 0 1");
  EXPECT_EQ(claim(YYHD_VIP_ZDY_ID, 1), 0);
  passMidnight();
  EXPECT_EQ(claim(YYHD_FIVE_DAYS, 1), Code::ActivityClaimed) << "it was mailed";
  for (auto id : {YYHD_DAILY_RECHARGE, YYHD_VIP_ZDY_ID})
    EXPECT_EQ(claim(id, 1), Code::ActivityGoalUnmet) << id;

  anna.cheat("chongZhi 6 0 1");
  EXPECT_EQ(claim(YYHD_VIP_ZDY_ID, 1), 0);
  passMidnight();
  EXPECT_EQ(stateOf(YYHD_FIVE_DAYS).status(2), ActExpired) << "60 gold were too little";
  EXPECT_EQ(stateOf(YYHD_FIVE_DAYS).value(fiveDaysPrizeKey), 1);
  // The day with 30 credits also counts as a day of 6, so both days count here, and one of them
  // counts for the goal of 30.
  EXPECT_EQ(claim(YYHD_DAILY_RECHARGE, 11), 0) << "two days of 6 credits";
  EXPECT_EQ(claim(YYHD_DAILY_RECHARGE, 21), Code::ActivityGoalUnmet) << "only one of 30";
  // The first day reached tiers 1 and 2, the second day tier 1 alone, and tier 3 was never
  // reached. That gives the counts 2, 1 and 0.
  for (const auto& [tier, days] : {std::pair{1, 2}, {2, 1}, {3, 0}})
    EXPECT_EQ(stateOf(grid).value(gridCounterBase + tier), days) << tier;
}

TEST_F(RechargeServer, SellsLevelsInTheirOrderAndOnlyThoseOfTodaysOfficer) {
  for (auto id : {YYHD_LEVEL_PACKS, YYHD_OFFICER_PACKS}) start(id);
  // Within one index the levels are sold in order. The indexes are independent: having bought
  // level 1 of index 2 does not unlock level 2 of index 1.
  EXPECT_EQ(claim(YYHD_LEVEL_PACKS, 2, 2), Code::ActivityLocked);
  EXPECT_EQ(claim(YYHD_LEVEL_PACKS, 2, 1), 0);
  EXPECT_EQ(claim(YYHD_LEVEL_PACKS, 2, 1), Code::ActivitySoldOut);
  EXPECT_EQ(claim(YYHD_LEVEL_PACKS, 1, 2), Code::ActivityLocked);
  EXPECT_EQ(claim(YYHD_LEVEL_PACKS, 2, 2), 0);

  EXPECT_EQ(claim(YYHD_OFFICER_PACKS, 1), 0);
  const auto state = stateOf(YYHD_OFFICER_PACKS);
  // The request carries the terms of pack 2 as they are today, and is kept to be sent on the next
  // day.
  const ActRewardDrawReq agreed{YYHD_OFFICER_PACKS, 2, 0, 0,
                                termsOf(packsOf(state, offersOf(state)).at(1))};
  passMidnight();
  // Pack 1 is bought first, because pack 2 is locked until then. So the refusal of the kept
  // request comes from its terms and not from the order.
  EXPECT_EQ(claim(YYHD_OFFICER_PACKS, 1), 0);
  EXPECT_EQ(anna.ask(agreed).refusal(), Code::ActivityOfferChanged) << "that was yesterday's";
  passMidnight();
  EXPECT_EQ(claim(YYHD_OFFICER_PACKS, 2), Code::ActivityLocked);
  const auto gold = role().jinBi;
  EXPECT_EQ(claim(YYHD_OFFICER_PACKS, 1), 0);
  EXPECT_EQ(role().jinBi, gold - 58);
}

TEST_F(RechargeServer, MailsTheRebatesThatNobodyClaimed) {
  for (auto id : {YYHD_FREE_RECHARGE, YYHD_RECHARGE_REBATE}) start(id);
  for (auto option : {"6 0 3_12202_1", "30 0 3_12202_2"})
    anna.cheat("chongZhi " + std::string(option));
  // Counts the pushes whose first mail holds a single item, this amount of gold. Mails with other
  // contents don't match.
  const auto mailed = [&](std::int64_t gold) {
    const auto mails = anna.heard().all<MailInfoNotify>();
    return std::ranges::count_if(mails, [&](const MailInfoNotify& push) {
      const auto& items = push.mailList.at(0).itemList;
      return items.size() == 1 && items[0].id == ITEM_GOLD && items[0].count == gold;
    });
  };
  server.pass(3 * secondsOfDay);
  // The purchases gave 60 and 320 gold, together 380, and a fifth of that is 76.
  EXPECT_EQ(mailed(76), 1) << "20% of 60 and 320";
  // Option 1 is claimed by hand after three days. When the activity is over, the 300 of option 2
  // are left for the mail.
  EXPECT_EQ(claim(YYHD_FREE_RECHARGE, 1), 0);
  server.pass(18 * secondsOfDay);
  EXPECT_EQ(mailed(300), 1) << "only the option that was not claimed";
}

TEST_F(RechargeServer, OpensTheStagesOfANewServerDayByDay) {
  // The answer isn't looked at. On the first day pack 10 is refused as over; two midnights later
  // it can be had once, while pack 20 is still locked.
  anna.ask(ActInfoReq{YYHD_OPENING_PACKS});
  EXPECT_EQ(claim(YYHD_OPENING_PACKS, 10), Code::ActivityOver);
  passMidnight();
  passMidnight();
  EXPECT_EQ(claim(YYHD_OPENING_PACKS, 10), 0);
  EXPECT_EQ(claim(YYHD_OPENING_PACKS, 10), Code::ActivitySoldOut);
  EXPECT_EQ(claim(YYHD_OPENING_PACKS, 20), Code::ActivityLocked);
  EXPECT_EQ(claim(YYHD_OPENING_PACKS, 11), Code::Impossible) << "it costs money";
  anna.cheat("chongZhi 6 0 3_12092_11");
  EXPECT_NE(say("chongZhi 6 0 3_12092_11"), 0);
}

TEST_F(RechargeServer, PaysEachRebateOnce) {
  for (auto id : {YYHD_FREE_RECHARGE, YYHD_RECHARGE_REBATE}) start(id);
  anna.cheat("chongZhi 30 0 3_12202_2");
  // Noted after the purchase, so its own 320 gold are not part of the sums below. The rebate adds
  // 64, a fifth of 320, and 12001 adds another 320.
  const auto gold = role().jinBi;
  EXPECT_EQ(claim(YYHD_RECHARGE_REBATE, 1), 0);
  EXPECT_EQ(claim(YYHD_RECHARGE_REBATE, 1), Code::ActivityGoalUnmet);
  EXPECT_EQ(claim(12001, 1), 0);
  EXPECT_EQ(claim(12001, 1), Code::ActivityOver);
  EXPECT_EQ(role().jinBi, gold + 64 + 320);

  // One second before the seven days are over, the bought option can't be claimed yet, and it is
  // already too late to buy another.
  server.pass(7 * secondsOfDay - 1);
  EXPECT_EQ(claim(YYHD_FREE_RECHARGE, 2), Code::ActivityGoalUnmet);
  EXPECT_EQ(say("chongZhi 6 0 3_12202_1"), Code::ActivityPlayOver);
  server.pass(1);
  EXPECT_EQ(claim(YYHD_FREE_RECHARGE, 1), Code::ActivityGoalUnmet) << "it was never bought";
  EXPECT_EQ(claim(YYHD_FREE_RECHARGE, 2), 0);
  EXPECT_EQ(claim(YYHD_FREE_RECHARGE, 2), Code::ActivityClaimed);
  EXPECT_EQ(role().jinBi, gold + 64 + 320 + 300);
}

TEST_F(RechargeServer, AnEnvelopeReachesOthersOnceAndWaitsForItsHours) {
  Phone boris{server, "boris"};
  // It is always boris who opens, since the envelopes come from anna's purchases.
  const auto open = [&] { return boris.ask(ActRewardDrawReq{envelopes, envelopeKey}).refusal(); };
  anna.ask(NamingReq{"Anna"});
  start(envelopes);
  anna.cheat("chongZhi 30 0 1");
  EXPECT_EQ(open(), Code::ActivityGoalUnmet);
  anna.cheat("chongZhi 98 0 1");
  EXPECT_EQ(open(), 0);
  EXPECT_EQ(open(), Code::ActivityClaimed);
  anna.ask(RenameReq{"Annika"});
  // The envelope shows the name of today, not the one anna had when she paid.
  EXPECT_EQ(stateOf(envelopes).find(envelopeKey)->value1, "Annika");
  // From ten in the morning to ten at night. Envelopes bought now can't be opened before the next
  // morning, and then both can, one after the other.
  server.pass(12 * secondsOfHour);
  for (int purchase = 0; purchase < 2; ++purchase) anna.cheat("chongZhi 98 0 1");
  EXPECT_EQ(open(), Code::ActivityGoalUnmet);
  server.pass(12 * secondsOfHour);
  EXPECT_EQ(open(), 0);
  EXPECT_EQ(open(), 0) << "the second one waits too";
  EXPECT_EQ(open(), Code::ActivityClaimed);
  anna.cheat("populate");
  for (int hour = 0; hour < 2; ++hour) {
    server.pass(secondsOfHour);
    anna.cheat("habit redEnvelope");
  }
  EXPECT_EQ(open(), 0);
  EXPECT_EQ(open(), Code::ActivityClaimed) << "a stand-in's gives way to the next";
}

TEST_F(RechargeServer, SharedGiftsGoToTheCorpsAndExpire) {
  Phone boris{server, "boris"}, outsider{server, "clara"};
  const auto waiting = [](Phone& phone) {
    return phone.ask(ActBlessRewardInfoReq{}).get<ActBlessRewardInfoRsp>().rewardList.size();
  };
  for (auto id : {anna.id, boris.id}) server.change(id, [](Player& p) { p.role.junTuanId = 7; });
  start(YYHD_SHARE_GIFT_ID);
  for (int purchase = 0; purchase < 2; ++purchase) anna.cheat("chongZhi 6 0 1");
  // Sizes are never negative, so a sum of 0 means that neither the giver nor a player outside the
  // corps has a gift waiting.
  EXPECT_EQ(waiting(anna) + waiting(outsider), 0);
  // Gift 1 is named twice and 99 doesn't exist. One gift is taken and the other stays, until it
  // expires a day after the purchase.
  boris.ask(ActBlessRewardDrawReq{{1, 1, 99}});
  EXPECT_EQ(waiting(boris), 1);
  server.pass(secondsOfDay);
  EXPECT_EQ(waiting(boris), 0);
}

TEST_F(RechargeServer, TheExperienceBonusGoesByTheGapToTheWorldLevel) {
  const ActivityState state{.icon = {.id = YYHD_ACT_12198_ID}};
  for (const auto& [gap, rate] :
       {std::pair{-21, 8000}, {-1, 5000}, {1, 3000}, {21, 1000}, {201, 10000}})
    EXPECT_EQ(getExpBonusValue(state, gap), rate) << gap;
  // Without the event there is no bonus at all; starting it is what brings the 5000 below.
  server.change(anna.id, [](Player& p) { EXPECT_EQ(catchUpBonus(p), 0); });
  start(YYHD_ACT_12198_ID);
  server.change(anna.id, [](Player& p) { EXPECT_EQ(catchUpBonus(p), 5000); });
}

// Coupons are subtracted from the price, but a tenth of it always remains. At grade 1, 500 coupons
// bring 3000 down to 2500, and 5000 coupons stop at 300. At grade 3, 1350 coupons take exactly
// nine tenths of 1500 and leave 150.
TEST(CouponPack, TakesCouponsForUpToNineTenthsOfItsPrice) {
  const struct {
    std::int32_t grade;
    std::int64_t coupons, price;
  } cases[] = {{1, 0, 3000}, {1, 500, 2500}, {1, 5000, 300}, {3, 1350, 150}};
  for (const auto& [grade, coupons, price] : cases) {
    ActivityState state{.icon = {.id = YYHD_COUPON_PACK_ID, .dangCi = grade}, .hasDetail = true};
    state.put(1).value = coupons;
    EXPECT_EQ(packsOf(state, offersOf(state)).at(0).price.at(0).count, price) << coupons;
  }
}

TEST(Returning, LastsAWeekAndOffersMoreAfterALongerTimeAway) {
  LocalServer server;
  // The rows build on each other, since each one logs in and so ends the time away. Seven days are
  // too short and eight make a return of grade 1. Six days later it still runs, and after one
  // more, seven in all, it is over. A longer time away gives grade 2 or 3. The purchase in a row
  // with canBuy is why the row after it is refused while the return lasts.
  const struct {
    int daysLater, grade;  // 0: not returning
    bool canBuy;           // each pack once a return
  } logins[] = {{0, 0, false}, {7, 0, false}, {8, 1, true},  {6, 1, false},
                {1, 0, false}, {16, 2, true}, {40, 3, true}, {0, 3, false}};
  for (const auto& [daysLater, grade, canBuy] : logins) {
    SCOPED_TRACE(std::to_string(daysLater) + " days later");
    server.restart(daysLater * secondsOfDay);
    Phone anna{server, "anna"};
    const auto running = anna.ask(ActStateListReq{}).get<ActStateListRsp>().infoList;
    const auto welcome = std::ranges::find(running, YYHD_ACT_12129_ID, &ActIconInfo::id);
    EXPECT_EQ(welcome == running.end() ? 0 : welcome->dangCi, grade);
    EXPECT_EQ(anna.ask(CheatReq{"chongZhi 6 0 3_12131_1"}).refusal() == 0, canBuy);
  }
}

}  // namespace
}  // namespace server
