/*
 * Plays the building part of the game through LocalServer and Phone: a phone sends a typed
 * request, and the answer is read as a refusal code, a message or the new total of an attribute.
 * State is prepared with CheatReq lines or by changing the Player directly, and time moves only by
 * server.pass while the server runs or server.restart while it is stopped. The tests build on each
 * other's numbers, such as the 5000 gold that a new player owns. Pushes that come while time
 * passes are collected afterwards with heard().
 */
#include "kite/message/armory/armory.h"
#include "kite/message/bag/bag.h"
#include "kite/message/build/build.h"
#include "kite/message/build/centre_reward.h"
#include "kite/message/login/login.h"
#include "kite/message/main/main.h"
#include "kite/message/main/notices.h"
#include "kite/message/role/role.h"
#include "kite/message/role/safe_lock.h"
#include "kite/message/service/cheat.h"
#include "kite/message/service/task.h"
#include "kite/rule/bag/item.h"
#include "kite/rule/build/build.h"
#include "kite/rule/build/centre_reward.h"
#include "kite/rule/role/edition.h"
#include "server/bag/bag.h"
#include "server/build/base.h"
#include "server/phone.h"

namespace server {
namespace {

constexpr std::int32_t tanks = 102, mine = 208;
constexpr std::int32_t mostProsperity = 16, gold = 93, vip = 102;  // attributes

// Registers what happens when an event named "convoy" falls due, so that a test can schedule a
// delivery of 300000 iron with Player::later under the same name.
const Feature convoy([] {
  due("convoy", [](Player& p, auto) { give(p, GameDef::ITEM_IRON, 300000); });
});

// GoogleTest builds a new fixture for each test, so each one starts with its own server and a
// player without history. The server is declared before the phone because the phone's initializer
// uses it.
struct BuildingsTest : testing::Test {
  LocalServer server;
  Phone anna{server, "anna"};

  // Sends the lines in the given order. A refused line fails the test but doesn't stop it, and the
  // failure names the line.
  void cheat(std::initializer_list<const char*> lines) {
    for (const auto* line : lines) EXPECT_EQ(anna.ask(CheatReq{line}).refusal(), 0) << line;
  }
  // Gives so much of five materials that the automatic upgrades in these tests don't stop for want
  // of them. It adds to what is there, so it can be called again after the stores were emptied.
  void becomeRich() {
    cheat({"addItem 20000002 900000000", "addItem 20000003 900000000", "addItem 20000004 900000000",
           "addItem 20000005 900000000", "addItem 20000006 900000000"});
  }
};

// At level 80 the usual upgrade request starts a breakthrough instead of a step to 81. It is
// refused until the chain of tasks is completed, and after its 43200 seconds it still needs
// BuildTupoReq to be closed.
TEST_F(BuildingsTest, ABreakthroughNeedsItsTasksAndWaitsToBeCompleted) {
  cheat({"setBuildLevel 101 81", "setBuildLevel 102 80", "setBuildLevel 105 60",
         "addItem 11010004 400", "addItem 24000203 60", "addItem 20000002 1000000",
         "addItem 20000003 2000000000", "addItem 20000004 2000000000",
         "addItem 20000006 2000000000"});
  const BuildUpgrateReq raise{tanks, 2};
  EXPECT_EQ(anna.ask(raise).refusal(), Code::NotAllowed);
  cheat({"completeChain 2"});
  EXPECT_EQ(anna.ask(raise).get<BuildUpgrateRes>().buildData.isTuPo, Running);
  EXPECT_EQ(anna.ask(BuildTupoReq{tanks}).refusal(), Code::Impossible) << "it still runs";
  server.pass(43200);
  // The time is over but the breakthrough hasn't been closed yet, so the same request must neither
  // begin it again nor go on to level 81.
  EXPECT_EQ(anna.ask(raise).refusal(), Code::Impossible) << "it is not paid for twice";
  const auto done = anna.ask(BuildTupoReq{tanks}).get<BuildUpgrateNotify>().buildDatas.at(0);
  // The breakthrough leaves the level at 80; only isTuPo changes. The next request is then an
  // ordinary step, and cancelling that must not take Done away.
  EXPECT_EQ(std::pair(done.lv, done.isTuPo), std::pair(80, +Done));
  anna.ask(raise);
  const auto cancelled = anna.ask(BuildCancelUpgrateReq{tanks}).get<BuildUpgrateNotify>();
  EXPECT_EQ(cancelled.buildDatas.at(0).isTuPo, Done) << "that was a step to level 81";
}

TEST_F(BuildingsTest, TheCommandCenterBringsRewardsOneAfterTheOther) {
  cheat({"setBuildLevel 101 9"});
  EXPECT_EQ(anna.ask(CmdCenterRewardReq{10}).refusal(), Code::RewardTaken);
  // Going from 9 to 20 passes several reward levels at once, and the answer to the cheat already
  // carries the reminder. They are then claimed in the order 10, 15, 20.
  const auto reached = anna.ask(CheatReq{"setBuildLevel 101 20"});
  EXPECT_EQ(reached.get<RewardReminderDrawNotify>().id, GameDef::MOD_REWARDS_CENTER_ID);
  // RewardTaken is the answer in three cases here: the level isn't reached, an earlier reward is
  // still open, or the reward was claimed before.
  EXPECT_EQ(anna.ask(CmdCenterRewardReq{20}).refusal(), Code::RewardTaken) << "10 comes first";
  EXPECT_EQ(anna.ask(CmdCenterRewardReq{10}).attribute(gold), 5000 + 50);
  EXPECT_EQ(anna.ask(CmdCenterRewardReq{10}).refusal(), Code::RewardTaken);
  // After 15 the reward for 20 is still open, so one more reminder comes. After 20 nothing is left
  // and there must be none.
  EXPECT_EQ(anna.ask(CmdCenterRewardReq{15}).all<RewardReminderDrawNotify>().size(), 1);
  EXPECT_EQ(anna.ask(CmdCenterRewardReq{20}).all<RewardReminderDrawNotify>().size(), 0);
}

TEST_F(BuildingsTest, AutomaticBuildingRaisesTheLowestWhileItsTimeLasts) {
  cheat({"setBuildLevel 101 30", "setBuildLevel 102 2"});
  becomeRich();
  EXPECT_EQ(anna.ask(BuildAutoSetReq{}).refusal(), Code::NoAutoTime);
  EXPECT_EQ(anna.ask(BuildAutoBuyReq{}).attribute(gold), 5000 - 200);
  // Bought time doesn't run before it is switched on: 600 seconds later all 14400 are still there.
  server.pass(600);
  const auto on = anna.ask(BuildAutoSetReq{});
  EXPECT_EQ(on.get<BuildAutoSetRsp>().remainTime, 14400);
  std::vector<std::int32_t> begun;
  for (const auto& push : on.all<BuildUpgrateNotify>()) begun.push_back(push.buildDatas.at(0).id);
  // Two upgrades begin at once, and building 102, already raised to level 2 by the cheat, isn't
  // among them.
  EXPECT_EQ(begun, (std::vector{103, 106}));
  // Uses up the bought time exactly, in 2880 steps of 5 seconds. Afterwards the status must be 0,
  // and no message may name a new total of gold, so the upgrades themselves cost none.
  for (int seconds = 0; seconds < 14400; seconds += 5) server.pass(5);
  const auto heard = anna.heard();
  EXPECT_EQ(heard.get<BuildAutoSetRsp>().status, 0);
  EXPECT_GT(heard.all<BuildUpgrateNotify>().size(), 10);
  EXPECT_EQ(heard.attribute(gold), std::nullopt);
}

TEST_F(BuildingsTest, AutomaticBuildingGoesOnWhileTheServerIsStopped) {
  // Sums the levels straight from the server's world, so it needs no login and counts what was
  // built during a stop.
  const auto levels = [&] {
    std::int32_t sum = 0;
    for (const auto& [id, building] : look(server.world(), anna.id).get<Base>().buildings)
      sum += building.lv;
    return sum;
  };
  cheat({"setBuildLevel 101 10"});
  const auto before = levels();
  anna.ask(BuildAutoBuyReq{});
  anna.ask(BuildAutoSetReq{});
  // Stops the server for the given time, then asks over a new phone, because the answer has to
  // come from the state after the restart.
  const auto afterStop = [&](double seconds) {
    server.restart(seconds);
    return Phone(server, "anna").ask(BuildAutoInfoReq{}).get<BuildAutoInfoRsp>();
  };
  const auto night = afterStop(43200);
  EXPECT_GT(levels(), before + 30);
  EXPECT_NE(night.status, AutoBuildOff);
  // Twelve hours are three times the bought 14400 seconds, yet more than half of them must remain,
  // since waiting isn't charged.
  EXPECT_GT(night.remainTime, 7200) << "its time runs only while it builds";
  const auto month = afterStop(30 * 86400);
  EXPECT_EQ(month.status, AutoBuildOff) << "it goes on for a day";
  EXPECT_GT(month.remainTime, 7200);
}

TEST_F(BuildingsTest, TheTimeOfAutomaticBuildingStandsStillWhileItBuildsNothing) {
  cheat({"setBuildLevel 101 61", "setBuildLevel 102 60"});
  becomeRich();
  const auto byHand = anna.ask(BuildUpgrateReq{102, 2}).get<BuildUpgrateRes>().buildData;
  // The upgrade begun by hand has to outlast the whole test, which passes 50 + 50 + 600 = 700
  // seconds. Otherwise its end would free a builder and change what is measured.
  ASSERT_GT(byHand.leftTime.sent, 14400);
  // Emptied only after the upgrade by hand was paid for, so that automatic building finds nothing
  // to spend.
  server.change(anna.id, [](Player& p) { p.role.tie = p.role.you = p.role.tong = p.role.gui = 0; });
  anna.ask(BuildAutoBuyReq{});
  EXPECT_EQ(anna.ask(BuildAutoSetReq{}).get<BuildAutoSetRsp>().status, AutoBuildStands);
  // Returns each BuildAutoInfoRsp that arrived, pushed ones included, with the answer to this
  // request last. That is why callers take back() for the current state and size() to see whether
  // there was a push.
  const auto timeAfter = [&](int seconds) {
    for (; seconds > 0; seconds -= 5) server.pass(5);
    return anna.ask(BuildAutoInfoReq{}).all<BuildAutoInfoRsp>();
  };
  // With 1 the upgrade by hand takes up the builder; with 2 one is free but the materials are
  // missing. Either way all 14400 seconds must be kept.
  for (const int builders : {1, 2}) {
    server.change(anna.id, [=](Player& p) { p.role.jianZaoDL = builders; });
    const auto told = timeAfter(50).back();
    EXPECT_EQ(told.status, AutoBuildStands) << builders;
    EXPECT_EQ(told.remainTime, 14400) << builders;
  }
  becomeRich();
  const auto told = timeAfter(600);
  // One message is the push when building resumes, the other the answer to the request. About 600
  // seconds are charged, which leaves 13800, give or take one step of 5.
  EXPECT_EQ(told.size(), 2) << "the window hears when it runs again";
  EXPECT_NEAR(double(told.back().remainTime), 14400 - 600, 5);
}

// The upgrades that automatic building began are left alone here, and it ends with status 0. In
// the next test the player cancels them first, and it stands and waits instead.
TEST_F(BuildingsTest, AutomaticBuildingKeepsTheTimeThatWouldPassInVain) {
  anna.ask(BuildAutoBuyReq{});
  anna.ask(BuildAutoSetReq{});
  server.change(anna.id, [](Player& p) { p.role.jianZaoDL = 0; });
  server.pass(600);
  EXPECT_EQ(anna.heard().get<BuildAutoSetRsp>().status, 0);
  // Of the 600 seconds that pass in one go only 5 are charged: 14400 - 5 = 14395.
  EXPECT_EQ(anna.ask(BuildAutoInfoReq{}).get<BuildAutoInfoRsp>().remainTime, 14395);
}

TEST_F(BuildingsTest, AutomaticBuildingWaitsForThePlayerWhoTakesItsBuilders) {
  anna.ask(BuildAutoBuyReq{});
  for (const auto& begun : anna.ask(BuildAutoSetReq{}).all<BuildUpgrateNotify>())
    anna.ask(BuildCancelUpgrateReq{begun.buildDatas.at(0).id});
  server.change(anna.id, [](Player& p) { p.role.jianZaoDL = 0; });
  server.pass(600);
  EXPECT_EQ(anna.heard().get<BuildAutoInfoRsp>().status, AutoBuildStands);
}

TEST_F(BuildingsTest, AutomaticBuildingLeavesOutWhatTheEditionLacks) {
  for (const auto language : {GameDef::DOMESTIC, GameDef::JAPAN}) {
    // The language goes into the name so that each edition gets a player of its own on the one
    // server.
    Phone player(server, "player" + std::to_string(language));
    player.ask(PlayerLoginDataReq{.language = language});
    player.ask(CheatReq{"setBuildLevel 101 6"});
    player.ask(BuildAutoBuyReq{});
    player.ask(BuildAutoSetReq{});
    for (int seconds = 0; seconds < 3600; seconds += 5) server.pass(5);
    std::set<std::int32_t> raised;
    for (const auto& push : player.heard().all<BuildUpgrateNotify>())
      raised.insert(push.buildDatas.at(0).type);
    EXPECT_EQ(raised.contains(AmmoPlant), language == GameDef::DOMESTIC);
    // Without this the check above would also pass for the edition without the plant if nothing
    // had been raised at all.
    EXPECT_GT(raised.size(), 3);
  }
}

// The phone that set the code and unlocked it stays in use, while a second login to the same
// player starts locked and can neither dismantle the mine nor replace the code.
TEST_F(BuildingsTest, TheSafeLockGuardsMinesAndWithstandsGuessing) {
  for (const auto* unfit : {"", "nan", "12345678901"})
    EXPECT_EQ(anna.ask(SetSafeLockReq{unfit}).refusal(), Code::Impossible) << unfit;
  anna.ask(SetSafeLockReq{"2468"}).get<SetSafeLockRsp>();
  EXPECT_EQ(anna.ask(UnlockSafeLockReq{"2468"}).get<UnlockSafeLockRsp>().isCorrect, 1);

  Phone thief(server, "anna");
  EXPECT_EQ(thief.ask(BuildDismantleReq{mine}).refusal(), Code::SafeLocked);
  EXPECT_EQ(thief.ask(SetSafeLockReq{"1"}).refusal(), Code::SafeLocked);
  // After five wrong codes even the right one is answered with isCorrect 0. An hour later, across
  // a restart, the right code works again, so the block ends with time.
  for (const auto* guess : {"1", "2", "3", "4", "5", "2468"})
    EXPECT_EQ(thief.ask(UnlockSafeLockReq{guess}).get<UnlockSafeLockRsp>().isCorrect, 0) << guess;

  server.restart(3600);
  Phone again(server, "anna");
  EXPECT_EQ(again.ask(UnlockSafeLockReq{"2468"}).get<UnlockSafeLockRsp>().isCorrect, 1);
  const auto heard = again.ask(BuildDismantleReq{mine});
  EXPECT_EQ(heard.get<BuildUpgrateNotify>().buildDatas.at(0).type, EmptyLot);
  EXPECT_EQ(heard.attribute(mostProsperity), 900) << "or building it anew would bring ever more";
}

TEST_F(BuildingsTest, MinesFillTheStoresAndNoMore) {
  constexpr std::int32_t iron = 26;
  // The steps build on each other: each starts with the store filled by the one before. Two hours
  // fill it to 500000, then to the higher limits that buildings 107 and 106 bring. In the last
  // step the store is already full, so no message about iron may come.
  const std::pair<const char*, std::optional<std::int64_t>> steps[] = {
      {"setBuildLevel 208 80", 500000},
      {"setBuildLevel 107 1", 1000000},
      {"setBuildLevel 106 2", 1080000},
      {"addItem 20000003 5", std::nullopt}};
  for (const auto& [line, held] : steps) {
    cheat({line});
    server.pass(7200);
    EXPECT_EQ(anna.heard().attribute(iron), held) << line;
  }
}

TEST_F(BuildingsTest, MinesFillMoreUnderTheStorageBoostAlsoIfItEndsWhileTheServerIsStopped) {
  cheat({"setBuildLevel 208 80"});
  const auto boost = anna.ask(CheatReq{"addItem 70200001 1"}).get<BagChangeNotify>().baseBagList;
  // The item is used by its place in the bag, which the answer to the cheat has just told.
  anna.ask(BagUseItemReq{.pos = boost.at(0).pos});
  server.restart(25 * 3600);
  // Half as much again as the 500000 that the same mine reaches without the boost. The 25 hours
  // pass in a single stop, so the end of the boost has to be worked out afterwards.
  EXPECT_EQ(roleAt(server.world(), anna.id).tie, 750000);
}

TEST_F(BuildingsTest, WhatComesHomeWhileTheServerIsStoppedFindsTheStoreFull) {
  cheat({"setBuildLevel 208 80"});
  // A mine of this level fills the store within two hours, so the convoy finds it full after
  // three. Its iron goes on top: 500000 + 300000 = 800000. If it were booked before the mine's
  // yield, the store would already count it and the sum would be smaller.
  server.change(anna.id, [](Player& p) { p.later(3 * secondsOfHour, "convoy"); });
  server.restart(8 * secondsOfHour);
  EXPECT_EQ(roleAt(server.world(), anna.id).tie, 500000 + 300000);
}

TEST_F(BuildingsTest, DaysAwayAreCompensatedOnce) {
  server.pass(60);
  EXPECT_TRUE(
      anna.ask(OfflineDataPaybackInfoReq{}).get<OfflineDataPaybackInfoRsp>().paybackList.empty());
  server.restart(3 * 86400);
  Phone back(server, "anna");
  EXPECT_EQ(
      back.ask(OfflineDataPaybackInfoReq{}).get<OfflineDataPaybackInfoRsp>().paybackList.size(),
      2u);
  // The first claim changes the player's attributes, the second must change nothing.
  EXPECT_EQ(back.ask(GetOfflinePaybackReq{}).all<PlayerAttrNotify>().size(), 1u);
  EXPECT_EQ(back.ask(GetOfflinePaybackReq{}).all<PlayerAttrNotify>().size(), 0u);
}

TEST_F(BuildingsTest, ALongAbsenceIsReportedAlsoWhenAllMinesStoodStill) {
  // An hour away is reported whether iron was added or not, ten minutes aren't. The players' iron
  // carries over from case to case, as all run on one server.
  const struct {
    const char* iron;
    double seconds;
    std::size_t reports;
  } cases[] = {{"0", 3600, 1}, {"500000", 3600, 1}, {"0", 600, 0}};
  for (const auto& [iron, seconds, reports] : cases) {
    Phone(server, "anna").ask(CheatReq{std::string("addItem 20000003 ") + iron});
    server.restart(seconds);
    Phone back(server, "anna");
    EXPECT_EQ(back.ask(OfflineStatDataReq{}).all<OfflineStatDataRsp>().size(), reports) << iron;
  }
}

TEST_F(BuildingsTest, GoldBuysMaterialsOnlyWhenAskedToAndWhileItLasts) {
  constexpr std::int32_t ranger = 11010001;
  // Leaves 5000 - 4992 = 8 gold and too little iron. The order that may use gold costs 5 of it, so
  // 3 remain, and the same order again is refused with NoGold.
  cheat({"delItem 20000003 200000", "delItem 20000001 4992"});
  EXPECT_EQ(anna.ask(ProduceReq{tanks, {ranger, 2}, 0}).refusal(), Code::NoIron);
  EXPECT_EQ(anna.ask(ProduceReq{tanks, {ranger, 2}, 1}).attribute(gold), 3);
  EXPECT_EQ(anna.ask(ProduceReq{tanks, {ranger, 2}, 1}).refusal(), Code::NoGold);
}

TEST_F(BuildingsTest, GiftsAreGivenOnce) {
  EXPECT_EQ(anna.ask(ExtraGiveVipExpReq{}).attribute(vip), 4);
  EXPECT_EQ(anna.ask(ExtraGiveVipExpReq{}).refusal(), Code::GiftTaken);
  // State 2 pays 100 gold only once state 1 has come before it, so the first 2 brings nothing.
  // After the payment no state pays again or replaces what is stored, which the new login confirms
  // with 1 and 2.
  const std::pair<std::int32_t, std::optional<std::int64_t>> ratings[] = {
      {2, {}}, {1, {}}, {2, 5100}, {2, {}}, {3, {}}, {1, {}}};
  for (const auto& [state, owned] : ratings)
    EXPECT_EQ(anna.ask(EvaluateGameStateReq{state}).attribute(gold), owned) << state;
  const Phone again(server, "anna");
  EXPECT_EQ(std::pair(again.record.happenState, again.record.evaluateState), std::pair(1, 2));
}

}  // namespace
}  // namespace server
