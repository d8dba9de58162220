/*
 * Drives the activity windows through a test client: a test feeds in server messages with receive,
 * lets time pass with play, taps nodes by name, and then looks at the screen, the managers or the
 * requests that were sent. Most tests begin with list, which says what is running, and show, which
 * opens a page and delivers its detail. Together they cover lists and counts, what is told to a
 * player whose window is closed, double taps and pages whose activity has ended.
 */
#include <gtest/gtest.h>

#include "client.h"
#include "kite/data/resources.h"
#include "kite/event/activity/collect.h"
#include "kite/event/armory/armory.h"
#include "kite/event/officer/officer.h"
#include "kite/event/ship/ship.h"
#include "kite/event/world/map_events.h"
#include "kite/kit/edition.h"
#include "kite/kit/screen/gain.h"
#include "kite/manager/activity/activity_manager.h"
#include "kite/manager/activity/activity_services.h"
#include "kite/manager/bag/bag_manager.h"
#include "kite/manager/campaign/fight_manager.h"
#include "kite/message/activity/shop.h"
#include "kite/message/arena/board.h"
#include "kite/message/bag/bag.h"
#include "kite/message/build/diy.h"
#include "kite/message/commander/commander.h"
#include "kite/message/corps/benefits.h"
#include "kite/message/corps/congress.h"
#include "kite/message/corps/cross_war.h"
#include "kite/message/corps/drill.h"
#include "kite/message/corps/treasure.h"
#include "kite/message/error.h"
#include "kite/message/main/main.h"
#include "kite/message/officer/draw.h"
#include "kite/message/ship/crystal.h"
#include "kite/message/war/conquest.h"
#include "kite/message/world/battlefield.h"
#include "kite/message/world/manor.h"
#include "kite/message/world/pirate.h"
#include "kite/module/activity_module/host.h"
#include "kite/rule/activity/ids.h"
#include "kite/rule/city/city.h"
#include "kite/rule/world/tile_map.h"
#include "look/widgets/button.h"

namespace kite {
namespace {

constexpr std::int32_t signIn = 1000, race = 12003, lucky = 12005, tiers = 12120, shop = 12153,
                       festival = 12170;

struct Activities : testing::Test, Client {
  // Some tests switch to another edition, so the usual resources are put back for the next test.
  ~Activities() override { useResources("res"); }
  static ActivityManager& manager() { return the<ActivityManager>(); }
  // Sends the complete list, each entry with status 1; whatever isn't named has stopped running.
  void list(std::initializer_list<std::int32_t> ids) {
    ActStateListRsp all;
    for (auto id : ids) all.infoList.push_back({.id = id, .status = 1});
    receive(all);
  }
  // Half a second lets a window that is just opening settle before its button is looked up. The
  // tap goes to the middle of the node. A missing node ends only this helper, with a failure, and
  // not the whole test.
  void press(std::string_view name) {
    play(0.5);
    auto* node = stage.root().find(name);
    ASSERT_TRUE(node) << name;
    tap(node->toScreen({node->size().width / 2, node->size().height / 2}));
  }
  // The detail comes after the opening, as an answer would. Its id is always that of the page,
  // whatever the caller has put in.
  void show(std::int32_t id, ActInfoRsp detail = {}) {
    activity::openActivity(id);
    detail.id = id;
    receive(detail);
    play(0.1);
  }
};

TEST_F(Activities, ListsFollowTheListAndThePushes) {
  using Ids = ActivityManager::Ids;
  // The order sent isn't the order shown. The shop belongs to another list, and the unknown 99999
  // appears in neither expectation.
  list({race, signIn, shop, 99999});
  EXPECT_EQ(manager().getActList(ActOperating), (Ids{signIn, race}));
  receive(ActStateNotify{{.id = lucky, .status = 2, .num = 5}});
  EXPECT_EQ(manager().getActList(ActOperating), (Ids{signIn, race})) << "only status 1 adds one";
  receive(ActStateNotify{{.id = lucky, .status = 1, .num = 3}});
  // Without a status the entry is 0, which ends the race.
  receive(ActStateNotify{{.id = race}});
  EXPECT_EQ(manager().getActList(ActOperating), (Ids{signIn, lucky}));
  // One claim brings the count of 3 down to 2, while the number of activities with rewards stays
  // at 1.
  receive(ActRewardDrawRsp{.id = lucky});
  EXPECT_EQ(manager().getRewardsNum(ActOperating), 2);
  EXPECT_EQ(manager().countWithRewards(ActOperating), 1);
  list({});
  EXPECT_FALSE(manager().isRunning(lucky));
}

// The server may send any number. The sanitizers of ./test see sums and indices that don't hold it.
TEST_F(Activities, ShowEveryTabWhateverTheNumbers) {
  for (const auto number : {INT64_MIN, std::int64_t(-1), INT64_MAX}) {
    // The fields of 32 bits get the nearest value they can hold, so the extremes reach them too.
    const auto small = std::int32_t(std::clamp<std::int64_t>(number, INT32_MIN, INT32_MAX));
    ActInfoRsp detail{0, number, number, number, number, number};
    // Many rows with all statuses from 0 to 3, so that a page finds an entry for the small indices
    // it looks up.
    for (std::int32_t index = 0; index <= 210; ++index)
      detail.detailList.push_back({index, index % 4, number, "", "", {number, number, number}});
    detail.rankDetailList = detail.detailList;
    detail.playerInfo = {{.roleId = 1, .level = small, .head = small, .maoziId = small}};
    for (const auto& [id, activity] : activity::allActivities()) {
      SCOPED_TRACE(std::to_string(id) + " with " + std::to_string(number));
      receive(ActStateListRsp{{{id, 1, small, 1, number, number, number, number}}});
      show(id, detail);
      const RankData first{.id = 7, .rank = small, .value1 = number};
      receive(ActTopRankRsp{.id = id, .rankList = {first}, .selfRank = first});
      // The names are copied first, because choosing a tab may rebuild the row that is being
      // walked.
      std::vector<std::string> tabs;
      if (const auto* row = stage.root().find("activityTabs"))
        for (const auto& tab : row->children()) tabs.push_back(tab->name());
      for (const auto& tab : tabs) {
        if (!tab.starts_with("tab:")) continue;
        dispatchEvent(EventName::ACTIVITY_CHOOSE_TAB{tab.substr(4)});
        play(0.1);
      }
      // Each activity starts without the windows of the one before.
      the<ModuleManager>().closeAllModuleOnLayers({FRAME_LAYER, ALERT_LAYER});
    }
  }
}

TEST_F(Activities, ACoreActivityCountsUntilItIsOpenedAndAgainWhenItReturns) {
  list({shop});
  EXPECT_EQ(manager().getRewardsNum(ActCore), 1);
  open(ActivityAllMod{});
  press("activity12153");
  EXPECT_TRUE(isOpen<CoreOperationsMod>());
  // The same list again must not bring the mark back; only an end and a return do, as the last
  // lines show.
  list({shop});
  EXPECT_EQ(manager().getRewardsNum(ActCore), 0);
  closeModule<CoreOperationsMod>();
  list({});
  EXPECT_TRUE(showing("Over")) << "its banner stays";
  EXPECT_FALSE(showing("NEW"));
  list({shop});
  EXPECT_EQ(manager().getRewardsNum(ActCore), 1);
}

TEST_F(Activities, WhatIsLeftOfAnEventLeadsToThatEvent) {
  constexpr std::int32_t raffle = 12096, ticket = 29001096;
  const auto go = [this] {
    // The ticket is an item that belongs to the raffle. Using it must lead to the raffle's page if
    // that is running, and to a message if not.
    the<BagManager>().toUseItem({.itemId = ticket});
    play(0.1);
  };
  list({shop});
  go();
  EXPECT_TRUE(showing(getLang("activity_not_running")));
  EXPECT_FALSE(showing("This event has ended."));  // it may be yet to come
  closeModule<CoreOperationsMod>();
  list({shop, raffle});
  go();
  EXPECT_FALSE(showing(getLang("activity_not_running")));
  // The request for the detail proves that it is the raffle's page that was opened, and not the
  // shop's.
  EXPECT_EQ(sent<ActInfoReq>().back().id, raffle);
}

TEST_F(Activities, AnOpenPageSendsNobodyToGoalsOnceOnlyClaimsAreLeft) {
  constexpr std::int32_t wolf = 12059;
  const auto now = std::int64_t(getServerTime());
  // The goals end after 3 seconds and the claims after 60, so the 5 seconds played below land
  // between the two.
  receive(ActStateListRsp{
      {{.id = wolf, .status = 1, .time1 = now, .time2 = now + 3, .time3 = now + 60}}});
  show(wolf);
  EXPECT_FALSE(stage.root().find("goal1")) << "a way leads there";
  play(5);
  EXPECT_TRUE(stage.root().find("goal1")) << "a gray claim tells why";
}

TEST_F(Activities, APageOpensWhereTheFirstRewardThatWaitsCanBeSeen) {
  constexpr std::int32_t levels = 12002;
  float top = 0;
  for (const int due : {1, 2, 9}) {
    // A fresh game for each case, so that the page can't keep the scroll position of the case
    // before.
    game.reinitAll();
    list({signIn, levels});
    receive(ActInfoRsp{.id = levels, .detailList = {{due, ActClaimable}}});
    activity::openActivity(signIn);
    press("activity12002");
    play(0.1);
    const auto* button = stage.root().find("goal" + std::to_string(due));
    ASSERT_TRUE(button);
    const float place = button->toScreen({}).y;
    // The first goal needs no scrolling, so its place is the upper bound for the others. A page
    // that didn't scroll would leave goal 9 outside the range.
    if (due == 1) top = place;
    EXPECT_GT(place, 0) << due;
    EXPECT_LE(place, top) << due;
  }
}

TEST_F(Activities, TheTypeOfAClaimDecidesWhereItsRowGoes) {
  constexpr std::int32_t riddles = 12141;
  // For each type, the status expected in the ordinary row and in the ranking row. Both start at
  // 1, so a 1 afterwards means that the claim didn't touch that row.
  const struct {
    std::int32_t id, type, row, rankRow;
  } cases[] = {{race, 0, 2, 1},     {race, 1, 1, 2},     {race, 100, 1, 2},
               {riddles, 11, 2, 1}, {riddles, 12, 0, 1}, {riddles, 13, 1, 1}};
  for (const auto& [id, type, row, rankRow] : cases) {
    // Row 2 is in both lists on purpose: only the type can tell which of them the answer is about.
    // Type 12 of the riddles sets its row to 0 instead of 2.
    receive(ActInfoRsp{.id = id, .detailList = {{2, 1}}, .rankDetailList = {{2, 1}}});
    receive(ActRewardDrawRsp{.id = id, .type = type, .info = {2, 2}});
    EXPECT_EQ(manager().stateOf(id).status(2), row) << type;
    EXPECT_EQ(manager().stateOf(id).findRankRow(2)->status, rankRow) << type;
  }
}

TEST_F(Activities, WhoeverHasLeftBeforeTheAnswerIsToldOfTheDrawnPrizes) {
  list({lucky});
  for (const bool isOpen : {false, true}) {
    if (isOpen) show(lucky);
    // The bag grows by one in each round, so there is a gain to tell of both times.
    receive(BagChangeNotify{{{.pos = 1, .itemId = 24000004, .count = isOpen ? 2 : 1}}});
    receive(ActLotteryRsp{.id = lucky, .num = 1, .index = 1, .itemList = {{24000004, 1}}});
    EXPECT_EQ(showReceived(), isOpen) << "an open window shows them itself";
  }
}

TEST_F(Activities, WhoeverHasClosedAWindowIsToldWhatItsAnswerBrings) {
  receive(CorpsWelfareReceiveRsp{.welType = ActivityWage, .wage = 20});
  EXPECT_TRUE(showing(getLang("team_wage_step", 20) + "\n" + getLang("team_wage_paid")));
  // The count goes up with each call, so every answer comes with one new item. If the answer has
  // told of it, showReceived finds nothing more.
  auto isTold = [&, count = 0](const auto& answer) mutable {
    receive(BagChangeNotify{{{.pos = 1, .itemId = 24000004, .count = ++count}}});
    receive(answer);
    return !showReceived();  // nothing is left to tell
  };
  EXPECT_TRUE(isTold(ActFestivalGetRsp{1, 1}));
  EXPECT_TRUE(isTold(ActBlessRewardDrawRsp{}));
  EXPECT_TRUE(isTold(PackageCodeRsp{}));
  EXPECT_TRUE(isTold(ActTresWeaponDrawRsp{.drawType = 1, .itemList = {{24000004, 1}}}));
  EXPECT_TRUE(isTold(BagUseItemRsp{.result = 1}));
  EXPECT_TRUE(isTold(CrystalCompoundRsp{24000004}));
  EXPECT_TRUE(isTold(AskAnswerReplyRsp{1, 1}));
  EXPECT_TRUE(isTold(DiyProductionNotify{.reason = DiyProductionNotify::Removed}));
  // Events on the map.
  EXPECT_TRUE(isTold(PirateCommitRsp{}));
  EXPECT_TRUE(isTold(PirateSiegeRewardRsp{}));
  EXPECT_TRUE(isTold(ManorRewardRsp{}));
  EXPECT_TRUE(isTold(MoniZcGetRewardRsp{}));
  // Corps and wars.
  EXPECT_TRUE(isTold(CorpsTreasureOperaRsp{.type = ClaimChest}));
  EXPECT_TRUE(isTold(CorpsWelfareReceiveRsp{.welType = DailyWelfare}));
  EXPECT_TRUE(isTold(CorpsBossRewardRsp{}));
  EXPECT_TRUE(isTold(KfCorpsWarGetRewardRsp{}));
  EXPECT_TRUE(isTold(ConquestStoreBuyRsp{}));
  EXPECT_TRUE(isTold(RewardReminderDrawRsp{cityRewardId(WorldMap)}));
  EXPECT_TRUE(isTold(CongressCityAttackRsp{.ballots = 3}));
  EXPECT_TRUE(isTold(BfDiceRsp{.dResult = 3}));
  // The gold that was won, not what is left of it after the price.
  constexpr std::int32_t turntable = 12159;
  receive(ActRewardDrawRsp{.id = turntable, .info = {.status = 170}});
  play(1.5);
  EXPECT_TRUE(showing("×170"));
  // These windows show it in their own way.
  const auto isToldWithout = [&](auto window, const auto& answer) {
    const bool isToldOutside = isTold(answer);
    open(window);
    return isToldOutside && !isTold(answer);
  };
  EXPECT_TRUE(isToldWithout(CommanderListMod{}, GeneralDrawRsp{}));
  EXPECT_TRUE(isToldWithout(ManorActMod{}, ManorScanRsp{}));
}

TEST_F(Activities, CountsOfAnExchangeOutlastADetailWithoutThem) {
  constexpr std::int32_t carriers = 12062, material = 24423031;
  const auto count = [&](std::int32_t key) { return manager().stateOf(carriers).value(key); };
  // Key 2 is in the first message alone. The detail that follows must replace 40 by 30 for the
  // material without wiping out the 5.
  receive(ActTimeShipShopInfoRsp{carriers, {{2, 5}, {material, 40}}});
  receive(ActInfoRsp{.id = carriers, .detailList = {{material, 0, 30}}});
  EXPECT_EQ(count(2), 5);
  EXPECT_EQ(count(material), 30) << "the detail is newer";
  // The answer to a purchase carries the new count itself, here 6, and not an amount to add.
  receive(ActTimeShipShopBuyRsp{carriers, 2, 6});
  EXPECT_EQ(count(2), 6);
}

TEST_F(Activities, MonstersMergeByPlaceUntilAnEmptyList) {
  const auto ids = [&](std::vector<ActMonster> pushed) {
    receive(ActMonsterListNotify{0, pushed});
    std::vector<std::int32_t> all;
    for (const auto& monster : the<ActivityServices>().getMonsterList()) all.push_back(monster.id);
    return all;
  };
  EXPECT_EQ(ids({{5, 1}}), std::vector{5});
  // Monster 3 comes with the same second value as monster 5 and replaces it, while 7 is added. An
  // empty push clears everything.
  EXPECT_EQ(ids({{3, 1}, {7, 2}}), (std::vector{7, 3}));
  EXPECT_TRUE(ids({}).empty());
}

TEST_F(Activities, ASecondTapOnTheFreeDrawAsksBeforeItSpendsGold) {
  list({festival});
  // One free draw is left. The first tap uses it before any answer has come, so the second must
  // already count as a paid one.
  show(festival, {.param2 = 1});
  press("draw1");
  press("draw1");
  EXPECT_EQ(sent<ActLotteryReq>().size(), 1);
  EXPECT_TRUE(showing("Spend 38 gold on \"Draw once\"?"));
}

TEST_F(Activities, TheLastDayPromisesNoFurtherFreeDraw) {
  useEdition("traditional-global");
  const auto midnight = std::int64_t(getServerTime()) + 3600;
  // An event that ends exactly at midnight has no further free draw; one that lasts a second
  // longer does.
  for (const std::int64_t end : {midnight, midnight + 1}) {
    receive(ActStateListRsp{{{.id = festival, .status = 1, .time2 = end, .time3 = end}}});
    show(festival, {.param5 = midnight});
    // Either text will do, because the clock may or may not have passed a full second since
    // midnight was worked out.
    EXPECT_EQ(showing("Free again in 59:59") || showing("Free again in 01:00:00"), end > midnight);
    closeModule<CoreOperationsMod>();
  }
}

TEST_F(Activities, AccountSettingsThatThePhoneLacksSaySo) {
  useEdition("english");
  list({GameDef::YYHD_REAL_IDCAR});
  show(GameDef::YYHD_REAL_IDCAR);
  press("accountReward");
  EXPECT_TRUE(showing("Not available yet."));
}

TEST_F(Activities, ASecondTapOnTheLastFreeOffersPaysForNoOthers) {
  constexpr std::int32_t dragonBoat = 12050;
  list({dragonBoat});
  // One free refresh is left, and no answer comes between the taps, so only the first of them may
  // send a request.
  show(dragonBoat, {.param2 = 1, .param3 = 5});
  press("refreshTasks");
  press("refreshTasks");
  EXPECT_EQ(sent<ActLotteryReq>().size(), 1);
}

TEST_F(Activities, ADrawEndsHoweverItsLightIsCutShort) {
  const ActItem prize{24000001, 1};
  list({lucky, signIn});
  show(lucky);
  // Index 77 isn't a stop of the board. The draw must end all the same and not leave the game in
  // its fighting state.
  receive(ActLotteryRsp{.id = lucky, .num = 1, .index = 77, .itemList = {prize}});
  play(0.3);
  EXPECT_FALSE(the<FightManager>().isFighting()) << "a stop off the board";
  play(3);
  // With a real stop the light is still running after a second, and the prize is held back until
  // it ends.
  receive(ActLotteryRsp{.id = lucky, .num = 1, .index = 3, .itemList = {prize}});
  play(1);
  EXPECT_TRUE(the<FightManager>().isFighting());
  EXPECT_FALSE(showing("You received"));
  // Going to another page cuts the light short: the state must be released and the prize told at
  // once.
  press("activity1000");
  EXPECT_FALSE(the<FightManager>().isFighting());
  EXPECT_TRUE(showing("You received"));
}

TEST_F(Activities, ADrawIsMadeInThePoolThatStandsInFront) {
  constexpr std::int32_t threeOfficers = 12031;
  list({threeOfficers});
  show(threeOfficers);
  // One after another, each turn starting from the pool that the one before left in front.
  const struct {
    const char* tapped;
    std::int32_t pool;
  } turns[] = {{"previous", 3}, {"previous", 1}, {"next", 3}, {"card2", 2}};
  for (const auto& [tapped, pool] : turns) {
    press(tapped);
    const auto& arrow = *stage.root().find("next");
    // A second tap during the turn must have no effect; otherwise the draw would go to a
    // neighbouring pool.
    tap(arrow.toScreen({arrow.size().width / 2, arrow.size().height / 2}));  // it turns already
    press("draw1");
    tap("Confirm");
    const auto requests = sent<ActLotteryReq>();
    ASSERT_EQ(requests.size(), 1u) << tapped;
    EXPECT_EQ(requests[0].type, pool) << tapped;
    // An error answers the open request, which would otherwise hold up the draw of the next turn.
    receive(ErrCodeNotify{Code::Impossible});  // the next draw needn't wait for this one
  }
}

TEST_F(Activities, GoalsOfOneRowAreClaimedSideBySideAndNobodyPaysTwice) {
  const auto asks = [](std::int32_t subIndex, const char* terms) {
    return manager().reqActRewardDrawReq(race, 2, subIndex, 0, terms);
  };
  // Claims without a price may wait side by side as long as their goals differ; the same goal
  // can't be asked for twice.
  EXPECT_TRUE(asks(1, ""));
  EXPECT_TRUE(asks(2, ""));
  EXPECT_FALSE(asks(2, ""));
  // Something that costs an item is stricter: while one purchase is open, even another index is
  // held back.
  EXPECT_TRUE(asks(5, "{{20000001, 10}}"));
  EXPECT_FALSE(asks(4, "{{20000001, 10}}")) << "another amount of the same pack";
}

TEST_F(Activities, TenDailyDrawsNeedTenOfThem) {
  constexpr std::int32_t daily = 12013;
  list({daily});
  // param4 is the number of draws left. 9 is the case that matters: there are some, but not enough
  // for ten.
  for (int left : {0, 9, 10}) {
    show(daily, {.param4 = left});
    press("draw2");
    EXPECT_EQ(sent<ActLotteryReq>().size(), left >= 10 ? 1u : 0u) << left;
  }
}

TEST_F(Activities, OnlyTheTopWindowShowsAResult) {
  list({lucky, festival});
  show(lucky);
  // Now two pages are open, with the festival on top. Its result must vanish with it and not turn
  // up on the page below.
  show(festival);
  receive(ActLotteryRsp{.id = festival, .num = 10, .itemList = {{24000001, 1}}});
  EXPECT_TRUE(showing("Congratulations"));
  closeModule<CoreOperationsMod>();
  EXPECT_FALSE(showing("Congratulations"));
}

TEST_F(Activities, APageOutlivesItsActivityAndSellsNothingMore) {
  list({shop});
  show(shop);
  // The shop ends while its page is open. The page stays, but a tap brings a message instead of
  // the window for buying.
  receive(ActStateNotify{{.id = shop}});
  press("pack3");
  EXPECT_TRUE(showing("This event has ended."));
  EXPECT_FALSE(isOpen<BatchBuyItemsMod>());
  closeModule<CoreOperationsMod>();
  // Opened again after the end, the page gives another message than the one that was already open.
  open(CoreOperationsMod{shop});
  EXPECT_TRUE(showing("This event isn't running right now."));
}

TEST_F(Activities, WindowsOverAPageSendNothingOnceItsActivityHasEnded) {
  constexpr std::int32_t cards = 12169, timeShip = 12039, carrier = 51000009,
                         otherCarrier = 51000005;
  receive(ShipInfoRsp{{{.index = 1, .id = carrier, .level = 1}}});
  const auto isGray = [&](std::string_view name) {
    play(0.6);
    const auto* button = dynamic_cast<look::Button*>(stage.root().find(name));
    // A button that has gone counts as gray too, since it can't be tapped either.
    return !button || button->isGray();
  };
  const auto expectGrayAfterTheEnd = [&](std::int32_t id, std::string_view button) {
    // Checked before the end as well; otherwise a missing or always gray button would pass.
    EXPECT_FALSE(isGray(button)) << button;
    receive(ActStateNotify{{.id = id}});
    EXPECT_TRUE(isGray(button)) << button;
  };
  // Both run at first and are ended one at a time, each under its own window.
  list({cards, timeShip});
  open(Act12169GiftMod{.actId = cards});
  expectGrayAfterTheEnd(cards, "sendGift");
  open(ShipExchangeMod{{.index = 1, .id = carrier}, otherCarrier, timeShip});
  expectGrayAfterTheEnd(timeShip, "trade");
}

TEST_F(Activities, AnUnknownActivityHasAPlainPage) {
  list({99999});
  open(CoreOperationsMod{99999});
  // Rows of a detail must do no harm on a page that has no rules for them.
  receive(ActInfoRsp{.id = 99999, .detailList = {{1, 1}}});
  EXPECT_TRUE(showing(getLang("activity_unknown_rules")));
}

TEST_F(Activities, TheConversionWindowOpensWhereItWasLeft) {
  list({12209, 12210});
  open(ActWeaponConverMod{});
  press("activity12209");
  closeModule<ActWeaponConverMod>();
  open(ActWeaponConverMod{});
  std::vector<std::int32_t> asked;
  for (const auto& request : sent<ActInfoReq>()) asked.push_back(request.id);
  // The first opening asks for 12210, the tap for 12209, and the second opening goes straight to
  // 12209.
  EXPECT_EQ(asked, (std::vector{12210, 12209, 12209}));
}

TEST_F(Activities, AYesCountsOnlyAtThePriceThatWasAsked) {
  list({shop});
  show(shop);
  // No detail has come for the pack yet, so it counts as locked. The row with index 2 unlocks it.
  press("pack2");
  EXPECT_TRUE(showing("This offer is not unlocked yet."));
  receive(ActInfoRsp{.id = shop, .detailList = {{.index = 2}}});
  press("pack2");
  // The terms change while the question is still on screen. The yes was meant for the old ones, so
  // nothing may be sent; the question asked afterwards holds.
  receive(ActInfoRsp{.id = shop, .detailList = {{.index = 2, .value = 1}}});
  tap("Confirm");
  EXPECT_TRUE(sent<ActRewardDrawReq>().empty());
  press("pack2");
  tap("Confirm");
  EXPECT_EQ(sent<ActRewardDrawReq>().size(), 1);
}

TEST_F(Activities, AReplacedTableShowsInTheOpenWindow) {
  list({tiers});
  show(tiers);
  // The first table is broken on purpose. It must not keep the second from being replaced and
  // shown at once.
  receive(ActHotUpdateInfoRsp{
      {{"Act_12005Cfg", "{"},
       {"Act_12120Cfg",
        R"({{condition_1 = 7, desc_1 = "act12120_tier", reward_1 = {{20000001, 1}}}})"}}});
  EXPECT_TRUE(showing("Buy 7 gold"));
  EXPECT_FALSE(showing("Buy 980 gold"));
}

TEST_F(Activities, WinnersRunFromTheLastAndGoWithTheirWindow) {
  list({festival});
  show(festival);
  const auto line = [](std::string name) { return name + " won Gold ×5"; };
  // The last of the list comes first and the next within 3 seconds. One name begins like a colour
  // code and must be shown letter by letter.
  receive(ActRewardPlayerInfoRsp{{{"Ann", {{20000001, 5}}}, {"#ff0000Bo", {{20000001, 5}}}}});
  EXPECT_TRUE(showing(line("#ff0000Bo")));
  EXPECT_FALSE(showing(line("Ann")));
  play(3);
  EXPECT_TRUE(showing(line("Ann")));
  closeModule<CoreOperationsMod>();
  EXPECT_FALSE(isOpen<ActivityNoticeMod>());
}

TEST_F(Activities, RepairsGetTheLargerOfTwoDiscounts) {
  // Tables with known rates, 2000 and 3000, so that the expected numbers don't depend on the
  // game's data.
  ASSERT_TRUE(replaceConfig("Act_12044Cfg", "{{repairoff = {1, 2000}}}"));
  ASSERT_TRUE(replaceConfig("Act_12127Cfg", "{{fuli_2 = 3000}}"));
  const auto rateWith = [&](std::initializer_list<std::int32_t> ids) {
    list(ids);
    // The event is also the answer: whoever handles it writes the discount into rate. Nobody does
    // so without a running activity, and with both the result is 3000 and not the sum of 5000.
    EventName::REPAIR_DISCOUNT discount;
    dispatchEvent(discount);
    return discount.rate;
  };
  EXPECT_EQ(rateWith({}), 0);
  EXPECT_EQ(rateWith({12044}), 2000);
  EXPECT_EQ(rateWith({12044, 12127}), 3000);
}

}  // namespace
}  // namespace kite
