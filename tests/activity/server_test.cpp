/*
 * Runs activities of many kinds on a local server, from their start through claims, purchases,
 * draws and rankings to the mails at their end. "stage" cheats start an activity, end its play
 * with 2 or end it altogether with 0, and "deed" cheats make progress. Several tests go through
 * allActivities, so an activity added later is covered by them without further work. The clock
 * starts at ten in the morning and moves when a test passes time or restarts the server.
 */
#include "kite/data/resources.h"
#include "kite/message/activity/services.h"
#include "kite/message/role/naming.h"
#include "kite/message/service/cheat.h"
#include "kite/message/service/mail.h"
#include "kite/rule/activity/ids.h"
#include "server/activity/claims.h"
#include "server/activity/run.h"
#include "server/attempts.h"
#include "server/pay.h"
#include "server/phone.h"
#include "server/stand_ins.h"
#include "server/world/map_events.h"

namespace server {
namespace {

constexpr std::int32_t race = 12003, tiers = 12120, shop = 12153, festival = 12170;

struct ActivityServer : testing::Test {
  // The "hotUpdate" cheats of some tests replace tables that outlast the server, so they are
  // loaded afresh for the next test.
  ~ActivityServer() override { useResources("res"); }
  LocalServer server{timeOn(20822, 10 * secondsOfHour)};
  Phone anna{server, "anna"};

  void start(std::int32_t id) { anna.cheat("stage " + std::to_string(id)); }
  std::int64_t gold() { return roleAt(server.world(), anna.id).jinBi; }
  std::int32_t claim(std::int32_t id, std::int32_t index, std::int32_t subIndex = 0) {
    return anna.ask(ActRewardDrawReq{id, index, subIndex}).refusal();
  }
};

TEST_F(ActivityServer, PaysAGoalOnceInEachRunAndTellsOfItAfterTheAnswer) {
  start(tiers);
  anna.ask(ActStateListReq{});
  anna.ask(ActInfoReq{tiers});
  // The goal is at 60: 59 are one too few, and the single one that follows completes it and is
  // announced once.
  anna.cheat("deed Recharged 59");
  EXPECT_EQ(claim(tiers, 1), Code::ActivityGoalUnmet);
  const auto told = anna.cheat("deed Recharged 1").all<ActStateNotify>();
  const auto isWaiting = [](auto& push) { return push.info.id == tiers && push.info.num == 1; };
  EXPECT_EQ(std::ranges::count_if(told, isWaiting), 1);

  const Heard heard = anna.ask(ActRewardDrawReq{tiers, 1});
  // The place of a message among those heard after the claim. The bag changes first, then comes
  // the answer, then the new detail and last the state, so the client already has the items when
  // it handles the answer.
  const auto placeOf = [&](std::string_view name) {
    return std::ranges::find(heard, opcodeOf(name), &Framer::Frame::opcode) - heard.begin();
  };
  EXPECT_LT(placeOf("BagChangeNotify"), placeOf("ActRewardDrawRsp"));
  EXPECT_LT(placeOf("ActRewardDrawRsp"), placeOf("ActInfoRsp"));
  EXPECT_LT(placeOf("ActInfoRsp"), placeOf("ActStateNotify"));
  EXPECT_EQ(heard.get<ActInfoRsp>().detailList.size(), 1) << "only a claimed goal has a row";
  EXPECT_EQ(claim(tiers, 1), Code::ActivityClaimed);
  EXPECT_EQ(claim(tiers, 99), Code::ActivityLocked);

  anna.cheat("stage 12120 0");
  EXPECT_EQ(claim(tiers, 1), Code::ActivityOver);
  server.pass(secondsOfDay);
  start(tiers);
  // The new run knows nothing of the 60 recharged or the claim made in the old one, and the same
  // goal can be earned and paid again.
  EXPECT_EQ(claim(tiers, 1), Code::ActivityGoalUnmet);
  anna.cheat("deed Recharged 60");
  EXPECT_EQ(claim(tiers, 1), 0);
}

TEST_F(ActivityServer, AnswersAnyNumberInEveryActivity) {
  // With plenty of gold, a request isn't refused merely because the player can't pay.
  anna.cheat("addItem 20000001 1000000");
  for (const auto& [id, activity] : allActivities()) {
    anna.ask(CheatReq{"stage " + std::to_string(id)});  // some are always on, and have no stages
    // The extremes are chosen for arithmetic: INT32_MIN has no positive counterpart in 32 bits,
    // and a billion times a price of 3 is already more than they hold.
    for (const std::int32_t number : {INT32_MIN, -1'000'000'000, -1, 0, 1'000'000'000}) {
      SCOPED_TRACE(std::to_string(id) + " with " + std::to_string(number));
      const auto before = gold();
      // The number is tried as the index too, and beside it 1 and 11, so that it also arrives as
      // the amount of rows that may exist.
      for (std::int32_t index : {number, 1, 11})
        EXPECT_FALSE(anna.ask(ActRewardDrawReq{id, index, number, number}).empty());
      EXPECT_FALSE(anna.ask(ActLotteryReq{id, number, number}).empty());
      EXPECT_FALSE(anna.ask(ActTopRankReq{id, number}).empty());
      EXPECT_TRUE(anna.connected());
      // Odd numbers may still win something, but a negative amount must not turn a price into
      // income.
      EXPECT_LE(gold(), before + 1000000);
    }
    // Ended before the next one starts, so that the activities are tried one at a time.
    anna.ask(CheatReq{"stage " + std::to_string(id) + " 0"});
  }
}

// The list of all events leaves out what takes long, and has the same red counts all the same.
TEST_F(ActivityServer, CountsTheSameInTheListAsOnThePage) {
  anna.cheat("populate");
  for (const char* stage : {" 1", " 2"})
    for (const auto& [id, activity] : allActivities()) {
      // An activity that refuses this stage is left out.
      if (anna.ask(CheatReq{"stage " + std::to_string(id) + stage}).refusal() != 0) continue;
      // Both readings are made within one change of the same player, so nothing can happen between
      // them that would make the counts differ.
      server.change(anna.id, [&](Player& p) {
        if (!runsFor(p, id)) return;
        const auto whole = server::Run(p, id).state.icon;
        EXPECT_TRUE(
            sameFields(server::Run(p, id, server::Run::Reading::OnlyIcon).state.icon, whole))
            << id;
      });
    }
}

TEST_F(ActivityServer, SellsNoPackBelowItsVipLevel) {
  // Counts the packs tried. Without the check at the end, the test would also pass if no pack
  // asked for a VIP level.
  int tried = 0;
  for (const auto& [id, activity] : allActivities()) {
    anna.ask(CheatReq{"stage " + std::to_string(id)});
    // The packs are gathered first and bought afterwards, each in a change of its own, so no
    // purchase happens while the offers are still being read.
    std::vector<Pack> packs;
    server.change(anna.id, [&](Player& p) {
      if (!runsFor(p, id)) return;
      for (const Part& part : activity.parts)
        if (part.offers)
          for (const Pack& pack : packsOf(server::Run(p, id).state, *part.offers))
            if (pack.vip > 0) packs.push_back(pack);
    });
    for (const Pack& pack : packs) {
      const auto refusal = server->change([&](World& world) {
        Player p(world, anna.id);
        // One level below what the pack asks for, set before the run is built, so that the run
        // sees it too.
        p.role.vip = pack.vip - 1;
        server::Run run(p, id);
        buyPack(run, pack);
      });
      EXPECT_EQ(refusal, Code::ActivityVipTooLow) << id << ", pack " << pack.key;
      ++tried;
    }
  }
  EXPECT_GT(tried, 0);
}

TEST_F(ActivityServer, SellsWithinTheLimitAtThePriceOfEachPurchase) {
  start(shop);
  // The order matters, since each row continues from the one before. Row 12 is locked until row 1
  // has been bought and then replaces it; its last refusal is for want of gold, no longer because
  // it is locked. Six of row 3 are more than the limit of 5, and none is sold rather than a part.
  // Five of row 2 count as one purchase for 100, so the next costs 140.
  const struct {
    std::int32_t row, amount, refusal;
    std::int64_t price;
  } purchases[] = {{12, 1, Code::ActivityLocked, 0},
                   {1, 1, 0, 500},
                   {1, 1, Code::ActivityLocked, 0},
                   {3, 6, Code::ActivitySoldOut, 0},
                   {3, -1, Code::Impossible, 0},
                   {3, 0, Code::Impossible, 0},
                   {3, 5, 0, 480},
                   {3, 1, Code::ActivitySoldOut, 0},
                   {2, 5, 0, 100},
                   {2, 1, 0, 140},
                   {12, 1, Code::NoGold, 0}};
  for (const auto& [row, amount, refusal, price] : purchases) {
    const auto before = gold();
    EXPECT_EQ(claim(shop, row, amount), refusal) << amount << " of row " << row;
    EXPECT_EQ(before - gold(), price) << amount << " of row " << row;
  }
  server.pass(secondsOfDay);
  EXPECT_EQ(claim(shop, 3, 1), 0) << "it is restocked";
  // The new day fills up row 3 but does not bring row 1 back.
  EXPECT_EQ(claim(shop, 1, 1), Code::ActivityLocked);
}

TEST_F(ActivityServer, GivesOneFreeDrawADayAndStopsOnThePrize) {
  start(festival);
  const auto prizes = ActivityState{.icon = {.id = festival}}.row()["reward"].items();
  // Returns the gold a draw has cost. On the way it checks that the last item won is the prize the
  // answer's index points to, counted from 1.
  const auto priceOf = [&](std::int32_t count) {
    const auto before = gold();
    const auto answer = anna.ask(ActLotteryReq{festival, count}).get<ActLotteryRsp>();
    EXPECT_EQ(answer.itemList.size(), count);
    EXPECT_EQ(answer.itemList.back().itemId, prizes.at(std::size_t(answer.index) - 1).id);
    return before - gold();
  };
  // Ten at once are paid in full and leave the free draw alone, so the single draw after them
  // costs nothing and the next one 38.
  EXPECT_EQ(priceOf(10), 328);
  EXPECT_EQ(priceOf(1), 0);
  EXPECT_EQ(priceOf(1), 38);
  for (int count : {0, -10, 7})
    EXPECT_EQ(anna.ask(ActLotteryReq{festival, count}).refusal(), Code::Impossible);
  server.pass(secondsOfDay);
  EXPECT_EQ(anna.heard().all<ActInfoRsp>().at(0).param2, 1) << "the open page learns of it";
  EXPECT_EQ(priceOf(1), 0);
}

TEST_F(ActivityServer, AFreeHuntAndASpinOfTheSlotMachineComeOnceADay) {
  const auto spin = frame(ActDayLoginLoteryReq{}), hunt = frame(ActTresWeaponDrawReq{0, 1});
  const auto claim = frame(ActRewardDrawReq{GameDef::ACTIVITY_SIGNIN_ID});
  // Two hunts at once are refused although a free one is left, and the refusal doesn't use it up.
  expectRefusals({{anna, frame(ActTresWeaponDrawReq{0, 2}), Code::ActivityNoDrawsLeft},
                  {anna, hunt, 0},
                  {anna, hunt, Code::ActivityNoDrawsLeft},
                  {anna, spin, Code::ActivityLocked}});
  // Marks each day of the sign-in as taken, in place of claiming them over as many days. The spin
  // was locked until then.
  server.change(anna.id, [](Player& p) {
    server::Run run(p, GameDef::ACTIVITY_SIGNIN_ID);
    for (const Cell day : run.state.rows()) run.markTaken(std::int32_t(day.key()));
  });
  server.pass(secondsOfDay);  // the slot machine follows the calendar
  // The claim pays for the spin: it is unmet before, granted once after, and the spin itself
  // doesn't come a second time that day.
  expectRefusals({{anna, claim, Code::ActivityGoalUnmet},
                  {anna, spin, 0},
                  {anna, claim, 0},
                  {anna, claim, Code::ActivityClaimed},
                  {anna, spin, Code::ActivityNoDrawsLeft}});
}

// The first draw of the day, another one, and many at once. Some wait for a choice or for more
// draws.
TEST_F(ActivityServer, EveryDrawCostsWhatItsButtonSaysAndEndsWithThePlay) {
  for (const auto& [id, activity] : allActivities()) {
    const auto* draw = activity.draw();
    const auto stage = "stage " + std::to_string(id);
    if (!draw || anna.ask(CheatReq{stage}).refusal() != 0) continue;
    // Paid for in the draw's own currency, which need not be gold.
    anna.cheat("addItem " + std::to_string(draw->currency) + " 10000");
    const auto funds = [&, currency = draw->currency] {
      std::int64_t count = 0;
      server.change(anna.id, [&](Player& p) { count = owned(p, NeedKind::Item, currency); });
      return count;
    };
    // Pool 1 where the draw has pools, and 0 where it has none.
    const int pool = std::min(draw->pools, 1);
    for (const int num : {1, 1, draw->many}) {
      SCOPED_TRACE(std::to_string(num) + " of " + std::to_string(id));
      // Read anew before each draw, because the free draws and the price can depend on the draws
      // made so far.
      const ActivityState state{{.id = id}, anna.ask(ActInfoReq{id}).get<ActInfoRsp>(), true};
      const bool isFree = num == 1 && freeDrawsOf(state, *draw, pool) > 0;
      const auto before = funds();
      const Heard heard = anna.ask(ActLotteryReq{id, num, pool});
      // A refused draw has no price to compare.
      if (heard.refusal() != 0) continue;
      std::int64_t won = 0;
      for (const auto& item : heard.get<ActLotteryRsp>().itemList)
        won += item.itemId == draw->currency ? item.count : 0;
      // What was won in the same currency is added back. With a price of 38 and 10 won, the funds
      // fall by 28, and 28 + 10 gives the price again.
      EXPECT_EQ(before + won - funds(), isFree ? 0 : drawPrice(state, *draw, num, pool));
    }
    // Once play has ended, even a single draw has to be refused.
    if (anna.ask(CheatReq{stage + " 2"}).refusal() == 0)
      EXPECT_NE(anna.ask(ActLotteryReq{id, 1, pool}).refusal(), 0) << id;
    anna.ask(CheatReq{stage + " 0"});
  }
}

TEST_F(ActivityServer, FreezesTheRanksWhenPlayEnds) {
  server->change(populate);
  anna.ask(NamingReq{"Anna"});
  start(race);
  anna.cheat("addItem 11010001 10000000");
  EXPECT_EQ(anna.ask(ActTopRankReq{race}).get<ActTopRankRsp>().selfRank.rank, 1);
  EXPECT_EQ(claim(race, 1), Code::ActivityGoalUnmet);
  anna.cheat("stage 12003 2");
  // Taking the items away after play has ended must not cost her the first place: the claim below
  // still pays its 2000.
  anna.cheat("delItem 11010001 10000000");
  const auto before = gold();
  EXPECT_EQ(claim(race, 1), 0);
  EXPECT_EQ(claim(race, 1), Code::ActivityClaimed);
  EXPECT_EQ(gold() - before, 2000);
}

TEST_F(ActivityServer, SellsByAReplacedTableAlsoAfterARestart) {
  start(shop);
  EXPECT_NE(anna.ask(CheatReq{"hotUpdate Act_12153Cfg {{purchase = {1, 1}}}"}).refusal(), 0);
  anna.cheat(
          "hotUpdate Act_12153Cfg {{purchase = {24000001, 1}, price = 9, saleoff = {100}, purnum = "
          "1}}")
      .get<ActHotUpdateNotify>();
  // Puts the tables of the resources back, as a newly started server would find them. The price of
  // 9 can then come only from what the server kept of the update and applied again.
  useResources("res");
  server.restart();
  Phone again(server, "anna");
  const auto before = gold();
  again.ask(ActRewardDrawReq{shop, 1, 1});
  EXPECT_EQ(before - gold(), 9);
  // One entry, so the refused update was not kept.
  EXPECT_EQ(again.ask(ActHotUpdateInfoReq{}).get<ActHotUpdateInfoRsp>().infoList.size(), 1);
}

TEST_F(ActivityServer, GivesEachRunTheNextGradeOfItsTable) {
  // The three rows differ just in the gold they pay, 10, 20 and 30, which shows later which grade
  // a claim used.
  anna.cheat(
      "hotUpdate Act_12120Cfg {{condition_1 = 60, reward_1 = {{20000001, 10}}},"
      "{condition_1 = 60, reward_1 = {{20000001, 20}}},"
      "{condition_1 = 60, reward_1 = {{20000001, 30}}}}");
  const auto grade = [&] { return stateOf(server.world(), tiers).grade(); };
  start(tiers);
  EXPECT_EQ(grade(), 1);
  anna.cheat("stage 12120 1 grade 3");
  EXPECT_EQ(grade(), 3);
  EXPECT_NE(anna.ask(CheatReq{"stage 12120 1 grade 4"}).refusal(), 0);
  // After grade 3, the last row, the count begins again at 1, and the start after that gives 2.
  for (auto expected : {1, 2}) {
    anna.cheat("stage 12120 0");
    start(tiers);
    EXPECT_EQ(grade(), expected);
  }
  anna.cheat("deed Recharged 60");
  const auto before = gold();
  EXPECT_EQ(claim(tiers, 1), 0);
  EXPECT_EQ(gold() - before, 20);
  server.restart();
  EXPECT_EQ(grade(), 2) << "a run keeps its grade";
}

TEST_F(ActivityServer, MailsWhatWasEarnedAndNotClaimedInTime) {
  constexpr std::int32_t daily = 12134, oneButton = 12099, camp = 12067, battlefield = 12166,
                         ofTheDay = 2101, ofTheEvent = 2102;
  // Adds up the items of newly heard mails with this cfgId. The two ids tell the mails for a day
  // from those for the end of an event.
  const auto mailed = [&](std::int32_t cfgId) {
    std::map<std::int32_t, std::int64_t> items;
    for (const auto& push : anna.heard().all<MailInfoNotify>())
      for (const auto& mail : push.mailList)
        if (mail.cfgId == cfgId)
          for (const auto& [id, count] : mail.itemList) items[id] += count;
    return items;
  };
  // Tables may name an item more than once, so the expected lists are added up in the same way
  // before they are compared.
  const auto sumOf = [](const std::vector<ItemCount>& items) {
    std::map<std::int32_t, std::int64_t> sums;
    for (const auto& [id, count] : items) sums[id] += count;
    return sums;
  };
  const auto rowOf = [](std::int32_t id) { return ActivityState{.icon = {.id = id}}.row(); };
  const auto end = [&](std::int32_t id) {
    // The request is merely sent, so that mailed finds the mails among what the phone hears next.
    anna.send(frame(CheatReq{"stage " + std::to_string(id) + " 0"}));
    return mailed(ofTheEvent);
  };

  start(tiers);
  // Enough for the first two goals. The first is claimed by hand, so the mail must hold exactly
  // the second reward.
  anna.cheat("deed Recharged 980");
  EXPECT_EQ(claim(tiers, 1), 0);
  EXPECT_EQ(end(tiers), sumOf(rowOf(tiers)["reward_2"].items())) << "only what was not claimed";

  start(oneButton);
  // Three times the cost earns the gift three times, and the end pays all three together.
  anna.cheat("deed Spent " + std::to_string(rowOf(oneButton)["cost"].number() * 3) + " 20000001");
  EXPECT_EQ(end(oneButton),
            (std::map<std::int32_t, std::int64_t>{{rowOf(oneButton)["gift"].id(), 3}}));

  start(camp);
  anna.cheat("activityCount 12067 food1 24000001");
  EXPECT_EQ(end(camp), (std::map<std::int32_t, std::int64_t>{{24000001, 1}}));

  // Joins two rewards, for activities where the same deed earns both.
  const auto both = [](Cell one, Cell other) {
    auto items = one.items();
    std::ranges::move(other.items(), std::back_inserter(items));
    return items;
  };
  constexpr std::int32_t tracks = 12038, gathering = 12020, hats = 12182;
  const auto merit = rowOf(tracks)["pujungong"][1].number(),
             gems = rowOf(gathering)["selfmubiao_1"].number();
  // Each deed reaches exactly the first goal, as read from the table, so the test still holds when
  // the table's numbers change.
  const struct {
    std::int32_t id;
    std::string deed;
    std::vector<ItemCount> rewards;
  } ownClaims[] = {{tracks, "deed MeritEarned " + std::to_string(merit),
                    both(rowOf(tracks)["pureward"][1], rowOf(tracks)["tereward"][1])},
                   {gathering, "deed Gathered " + std::to_string(gems) + " 20000002",
                    both(rowOf(gathering)["selfreward_1"], rowOf(gathering)["rankreward_1"])},
                   {hats, "setLevel 60", {{rowOf(hats)["shengDanMao"].id(), 1}}}};
  anna.ask(NamingReq{"Anna"});  // only players with a name are ranked
  for (const auto& [id, deed, rewards] : ownClaims) {
    start(id);
    anna.cheat(deed);
    EXPECT_EQ(end(id), sumOf(rewards)) << id;
  }

  constexpr std::int32_t cards = 12169;
  start(cards);
  // One of each card completes the set. The mail may hold more than the set's reward, hence the
  // comparison with at least.
  for (Cell card : rowOf(cards)["kaArray"].entries())
    anna.cheat("activityCount 12169 token" + std::to_string(card[1].id()) + " 1");
  const auto whole = end(cards);
  for (const auto& [id, count] : sumOf(rowOf(cards)["JituRewaed"].items()))
    EXPECT_GE(whole.contains(id) ? whole.at(id) : 0, count) << id;

  start(battlefield);
  server.change(anna.id, [](Player& p) { addEventScore(p, battlefield, 1'000'000); });
  EXPECT_EQ(end(battlefield).empty(), false);

  start(daily);
  anna.cheat("deed Recharged 60");
  // No time has passed in this test so far, so 14 hours lead from ten in the morning exactly to
  // midnight, when the daily reward is due.
  server.pass(14 * secondsOfHour);
  const auto gift = sumOf(rowOf(daily)["dayreward"].items());
  const auto items = mailed(ofTheDay);
  for (const auto& [id, count] : gift)
    EXPECT_GE(items.contains(id) ? items.at(id) : 0, count) << id;
}

TEST_F(ActivityServer, MailsTheLastDaysRewardsWhenTheServerWasStoppedBeyondTheEvent) {
  constexpr std::int32_t daily = 12134;
  start(daily);
  anna.cheat("deed Recharged 60");
  // The day of the recharge and the whole event end while the server is down, so the reward has to
  // be made up for at the start. Finding the first item of the day's reward in a mail is enough.
  server.restart(20 * secondsOfDay);
  const auto mails = Phone(server, "anna").ask(MailInfoReq{}).get<MailInfoRsp>().mailList;
  const auto reward = ActivityState{.icon = {.id = daily}}.row()["dayreward"].items().at(0);
  EXPECT_TRUE(std::ranges::any_of(mails, [&](auto& mail) {
    return std::ranges::count(mail.itemList, reward.id, &ItemCount::id) > 0;
  }));
}

// The last claims are made for the player, and none of them may cost anything.
TEST_F(ActivityServer, NoEventTakesAnythingWithItsEnd) {
  // Without gold in hand, a last claim that costs something could fail unnoticed instead of
  // lowering the balance.
  anna.cheat("addItem 20000001 1000000");
  for (const auto& [id, activity] : allActivities()) {
    if (anna.ask(CheatReq{"stage " + std::to_string(id)}).refusal() != 0) continue;
    const auto before = gold();
    anna.ask(CheatReq{"stage " + std::to_string(id) + " 0"});
    EXPECT_GE(gold(), before) << id;
  }
}

TEST_F(ActivityServer, NamesWinnersOfActivitiesAndOfTheOfficersDraws) {
  constexpr std::int32_t adjutants = 2, officers = 3;
  anna.cheat("populate");
  for (auto draw : {adjutants, officers, festival}) {
    const auto winners = anna.ask(ActRewardPlayerInfoReq{draw}).get<ActRewardPlayerInfoRsp>();
    ASSERT_EQ(winners.infoList.size(), 5) << draw;
    EXPECT_NE(winners.infoList[0].playerName, winners.infoList[1].playerName);
  }
}

// The core list is the longest: its activities could not all come round in five weeks otherwise.
TEST(ActivityCalendar, FillsNoWindowBeyondWhatItsListIsMeantFor) {
  LocalServer server{timeOn(20822, 10 * secondsOfHour)};
  // Checks days 0 to 34, and time passes after each check, so the starting day counts too.
  for (int day = 0; day < 35; ++day, server.pass(secondsOfDay)) {
    std::map<std::int32_t, int> running;
    for (auto id : runningEvents(server.world()))
      if (const auto* row = config<ActivityCommonCfg>().find(id)) ++running[row->actType];
    for (auto window : {ActOperating, ActCore, ActMerge, ActOpenServer, ActWeaponConver})
      EXPECT_LE(running[window], window == ActCore ? 16 : 12)
          << "window " << window << " on day " << day;
  }
}

}  // namespace
}  // namespace server
