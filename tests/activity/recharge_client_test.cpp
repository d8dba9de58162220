/*
 * Drives the game client by hand: receive feeds it the messages a server would send, play lets its
 * clock run, and taps go to nodes on the stage. What follows is read from the gift manager, from
 * the windows that are open, from the requests sent and from the calls recorded by the sdk. The
 * messages build on each other within a test, so their order is part of what is tested.
 */
#include <gtest/gtest.h>

#include "client.h"
#include "kite/event/bag/money_buy.h"
#include "kite/event/bag/recharge.h"
#include "kite/manager/activity/limit_time_gift_manager.h"
#include "kite/manager/campaign/fight_manager.h"
#include "kite/module/activity_module/host.h"

namespace kite {
namespace {

using Update = ActGiftListUpdate;
constexpr std::int32_t series = 7101, otherSeries = 7102, giftActivity = 12078;

struct Recharging : testing::Test, Client {
  static LimitTimeGiftManager& gifts() { return the<LimitTimeGiftManager>(); }
  static std::vector<std::int32_t> offeredPacks() {
    std::vector<std::int32_t> packs;
    for (const auto& gift : gifts().getGiftInfoList()) packs.push_back(gift.giftId());
    return packs;
  }
  // Taps the middle of the node, converted to screen coordinates. A missing node ends just this
  // helper, because ASSERT_TRUE returns from the function it stands in; the test itself goes on.
  void press(std::string_view name) {
    play(1.1);
    auto* node = stage.root().find(name);
    ASSERT_TRUE(node) << name;
    tap(node->toScreen({node->size().width / 2, node->size().height / 2}));
  }
  // The activity has to be listed as running before it is opened, and its detail comes last, when
  // the page is already waiting for it.
  void show(ActInfoRsp detail) {
    receive(ActStateListRsp{{{.id = detail.id, .status = 1}}});
    activity::openActivity(detail.id);
    receive(detail);
  }
  // The tags that went to the store.
  std::vector<std::string> payments() {
    std::vector<std::string> tags;
    for (const auto& call : sdk.calls)
      if (call.name == "doPay") tags.push_back(call.arguments.at("ext"));
    return tags;
  }
};

// A gift id is the series times ten plus the pack, so pack 2 of 7102 is 71022. The ends 100, 150
// and 200 give the order, although the list arrives in another one.
TEST_F(Recharging, ListsEachGiftOnceAndTheEarliestEndFirst) {
  using Packs = std::vector<std::int32_t>;
  receive(
      ActStateListRsp{{{.id = giftActivity, .status = 1, .dangCi = 1, .param = 1, .time3 = 150}}});
  for (int twice = 0; twice < 2; ++twice)
    receive(ActGiftListRsp{{{series, 1, 200}, {otherSeries, 2, 100}}});
  EXPECT_EQ(offeredPacks(), (Packs{71022, 70011, 71011}));
  receive(ActStateNotify{{.id = giftActivity, .status = 1, .dangCi = 1, .param = 2, .time3 = 300}});
  EXPECT_EQ(offeredPacks(), (Packs{71022, 70012, 71011})) << "an update keeps its place";
  EXPECT_FALSE(isOpen<RechargeMod>());
  // The series already has a gift, which this one replaces. Its end of 50 moves it to the front.
  receive(Update{Update::Add, {series, 9, 50}});
  EXPECT_EQ(offeredPacks(), (Packs{0, 71022, 70012})) << "a place beyond the series has no pack";
  receive(ActStateListRsp{});
  EXPECT_EQ(offeredPacks(), (Packs{0, 71022})) << "the activity has ended";
}

TEST_F(Recharging, ANewGiftOpensTheWindowOutsideOfBattlesAndTheLastOneClosesIt) {
  the<FightManager>().setDrawing(true);
  receive(Update{Update::Add, {series, 1, 100}});
  play(1);
  EXPECT_FALSE(isOpen<RechargeMod>());
  the<FightManager>().setDrawing(false);
  receive(ActStateNotify{{.id = giftActivity, .status = 1, .dangCi = 1, .param = 1}});
  play(1);
  EXPECT_TRUE(isOpen<RechargeMod>());
  // The gift of the activity is still there, so the window stays until that one ends as well.
  receive(Update{Update::Remove, {series}});
  EXPECT_TRUE(isOpen<RechargeMod>());
  receive(ActStateNotify{{.id = giftActivity}});
  EXPECT_FALSE(isOpen<RechargeMod>());
  open(RechargeMod{.index = 1});
  receive(Update{Update::Add, {series, 1, 100}});
  closeModule<RechargeMod>();
  play(1);
  EXPECT_FALSE(isOpen<RechargeMod>()) << "the player has seen the gift there";
  // Opened at index 1, the window outlives the last gift, unlike the one that opened by itself.
  open(RechargeMod{.index = 1});
  receive(Update{Update::Remove, {series}});
  EXPECT_TRUE(isOpen<RechargeMod>()) << "the player buys gold there";
}

TEST_F(Recharging, TheWindowOpensAfterALoginUntilItHasBeenSeen) {
  receive(ActGiftListRsp{{{series, 1, 100}}});
  const auto opens = [this] {
    gifts().openLimitTimeGiftModule();
    play(1);
    const bool isShown = isOpen<RechargeMod>();
    closeModule<RechargeMod>();
    return isShown;
  };
  EXPECT_FALSE(opens());
  gifts().setLoginIsOpen(true);
  // This answer holds the window back without using up the login flag: once it is erased, the next
  // call opens the window.
  sdk.answers["isIosReviewServer"] = "1";
  EXPECT_FALSE(opens());
  sdk.answers.erase("isIosReviewServer");
  EXPECT_TRUE(opens());
  EXPECT_FALSE(opens());
}

TEST_F(Recharging, APackGoesToTheStoreOnceUntilTheServerHasToldOfIt) {
  constexpr std::int32_t conversionPacks = 12211;
  sdk.answers["isAccessSDK"] = "1";
  show({.id = conversionPacks});
  press("pack400101");
  press("pack400101");
  // Two presses make one payment. Its tag joins 3, the activity and the pack.
  EXPECT_EQ(payments(), std::vector<std::string>{"3_12211_400101"});
  receive(ActInfoRsp{.id = conversionPacks, .detailList = {{.index = 400101, .value = 1}}});
  press("pack400101");
  receive(ActInfoRsp{.id = conversionPacks, .detailList = {{.index = 400101, .value = 3}}});
  press("pack400101");
  // The two presses after the server's answers add one payment between them.
  EXPECT_EQ(payments().size(), 2);
}

TEST_F(Recharging, NothingGoesToTheStoreOnceTheEventHasEnded) {
  constexpr std::int32_t returnPacks = 12131;
  sdk.answers["isAccessSDK"] = "1";
  // Payments add up over both passes, so the ended event must come first to expect 0.
  for (const bool hasEnded : {true, false}) {
    show({.id = returnPacks});
    press("pack1");
    if (hasEnded) receive(ActStateNotify{{.id = returnPacks}});
    play(1.1);
    tap("Buy");
    EXPECT_EQ(payments().size(), hasEnded ? 0u : 1u);
    closeModule<MoneyBuyMod>();
  }
}

TEST_F(Recharging, AYesDoesNotBuyThePackOfTheNextOfficer) {
  constexpr std::int32_t officerPacks = 12208;
  show({.id = officerPacks, .param1 = 1});
  press("pack11");
  // The officer changes while the question for pack 11 is still open. Pack 21 then shows that a
  // fresh question does send its request.
  receive(ActInfoRsp{.id = officerPacks, .param1 = 2});
  play(0.5);
  tap("Confirm");
  EXPECT_TRUE(sent<ActRewardDrawReq>().empty());
  press("pack21");
  play(0.5);
  tap("Confirm");
  EXPECT_EQ(sent<ActRewardDrawReq>().size(), 1);
}

}  // namespace
}  // namespace kite
