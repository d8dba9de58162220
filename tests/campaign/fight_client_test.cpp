/*
 * Drives the client's side of fights: a test sends requests through FightManager, plays the server
 * by handing replies to receive, and lets time pass with play before it looks at the screen. Fight
 * gives the tests the manager and a small troop, and FightScreen adds listeners that write the
 * announced events into one string. Replies are matched to the requests that went before them, so
 * the order of sends and receives inside a test is part of what it checks. The last tests cover
 * repairs and sweeps, where a price or a stock can change while a question or a run is still open.
 */
#include <gtest/gtest.h>

#include "client.h"
#include "kite/event/activity/activity.h"
#include "kite/event/bag/bag.h"
#include "kite/event/campaign/fight.h"
#include "kite/event/main/main.h"
#include "kite/event/troop/army.h"
#include "kite/kit/screen/alert_manager.h"
#include "kite/kit/screen/module_manager.h"
#include "kite/kit/screen/ui_module.h"
#include "kite/kit/things.h"
#include "kite/manager/arena/arena_manager.h"
#include "kite/manager/armory/ammo_manager.h"
#include "kite/manager/campaign/fight_manager.h"
#include "kite/manager/campaign/sweep_manager.h"
#include "kite/message/armory/armory.h"
#include "kite/message/bag/bag.h"
#include "kite/message/error.h"
#include "kite/module/campaign_module/fight_script.h"
#include "kite/module/troop_module/army_repair_page.h"
#include "samples.h"

namespace kite {
namespace {

struct Fight : testing::Test, Client {
  FightManager& fights = the<FightManager>();
  const WeaponFormation troop{.unitList = {{1, tank, 10}}};
};

// Entries without a unit or with an amount of 0 drop out and the rest are sorted by place, so
// places 5, 1, 2 and 3 go out as 2 and then 5. Officers with id 0 drop out in the same way, which
// leaves {2, 7} and {6, 3}.
TEST_F(Fight, RequestHoldsTheFilledPlacesInTheirOrder) {
  receive(AmmoInfoRsp{{{4, 26000101, 6}}});
  WeaponFormation armed{.unitList = {{5, rifles, 7}, {1, 0, 0}, {2, tank, 30}, {3, tank, 0}},
                        .generalUnitList = {{1, 0}, {2, 7}, {6, 3}},
                        .ammoInfo = {26000101, 4}};
  fights.reqFight({.id = 1304}, armed);
  const FightReq golden{
      0, 1, 1304, 0, {{2, tank, 30}, {5, rifles, 7}}, {{2, 7}, {6, 3}}, {26000101, 4}};
  // Comparing the framed messages covers the whole request at once, including fields that ought to
  // have stayed at their defaults.
  EXPECT_EQ(frame(sent<FightReq>().at(0)), frame(golden));

  // Piece 4 now has nothing left. The formation still names it, but the next request must go out
  // without ammunition.
  receive(AmmoInfoNotify{{{4, 26000101, 0}}});
  armed = {.unitList = {{1, tank, 10}}, .shipIndex = 2, .ammoInfo = armed.ammoInfo};
  // The request carries the target's id 9 and not its zyId 8.
  fights.reqFight({.id = 9, .zyId = 8}, armed);
  EXPECT_EQ(frame(sent<FightReq>().at(0)), frame(FightReq{2, 1, 9, 1, {{1, tank, 10}}}));
}

// Results carry no mark of the fight they belong to, so FightManager has to match them by order.
// The oldest request still waiting gets the next result.
TEST_F(Fight, ResultsBelongToTheirOwnRequests) {
  // Delivers one result and returns the battle it was matched to, or 0 when no fight request was
  // waiting for it.
  const auto answered = [&] {
    receive(FightResV2{});
    return fights.getAnswered() ? fights.getAnswered()->mapBattle() : 0;
  };
  fights.reqFight({.id = 1}, troop);
  // With a zyId the battle on the map is that one, so this target answers as 2 and not as 21.
  fights.reqFight({.id = 21, .zyId = 2}, troop);
  EXPECT_EQ(answered(), 1);
  EXPECT_EQ(answered(), 2);
  EXPECT_EQ(answered(), 0);

  // A refusal does not say what it refuses. If a result still follows, the request was not the
  // refused one and stays matched, as with battle 3. If another request is sent after the refusal,
  // the earlier one is given up, so the next result belongs to 5 and not to 4.
  fights.reqFight({.id = 3}, troop);
  receive(ErrCodeNotify{Code::Impossible});  // of something else
  EXPECT_EQ(answered(), 3);
  fights.reqFight({.id = 4}, troop);
  receive(ErrCodeNotify{Code::Impossible});
  fights.reqFight({.id = 5}, troop);
  EXPECT_EQ(answered(), 5);

  // An arena challenge settles the doubt just as a new fight does. The result is then the arena's,
  // and no chapter battle may claim it.
  fights.reqFight({.id = 6}, troop);
  receive(ErrCodeNotify{Code::Impossible});
  the<ArenaManager>().reqArenaChallengeReq(1);
  EXPECT_EQ(answered(), 0);
}

// While a result is awaited, a refusal must release both flags, or the player could not start
// another fight. Once the result is there and its screen is open, the same message concerns
// something else and must leave the running fight alone.
TEST_F(Fight, RefusalFreesTheFlagsOnlyWhileAResultIsAwaited) {
  fights.setIsCanFight(false);
  fights.reqFight({.id = 1}, troop);
  receive(ErrTextNotify{"No."});
  EXPECT_TRUE(fights.isCanFight());
  EXPECT_FALSE(fights.isFighting());

  fights.reqFight({.id = 1}, troop);
  receive(FightResV2{});
  open(FightMod{});
  play(0.1);
  receive(ErrTextNotify{"No."});
  EXPECT_TRUE(fights.isFighting());
}

// Events are appended to told in the order of their arrival, so one comparison checks what was
// announced, how often and in which order.
struct FightScreen : Fight {
  static constexpr std::int32_t battle = 77;
  FightScreen() {
    using namespace EventName;
    auto& events = the<EventManager>();
    events.addEventListener<BATTLE_PASS>(
        ear, [this](auto& e) { told += "pass" + std::to_string(e.starNum) + " "; }, 0, battle);
    events.addEventListener<UPDATE_BATTLE_FOGGYSTAR>(
        ear, [this](auto& e) { told += "foggy" + std::to_string(e.starNum) + " "; }, 0, battle);
    // Registered without a battle number, so it also hears the end of fights that have none. It
    // adds no trailing space because the closing comes last in the expected strings.
    events.addEventListener<CLOSE_FIGHT_RESULT>(
        ear, [this](auto& e) { told += "close" + std::to_string(e.result); });
  }
  // Advances in steps of 0.1 seconds and gives up at 30, so a playback that never ends fails the
  // caller's limit instead of hanging the test.
  double secondsToResult() {
    double seconds = 0;
    for (; seconds < 30 && !isOpen<FightResultMod>(); seconds += 0.1) play(0.1);
    return seconds;
  }
  Disposable ear;
  std::string told;
  const FightResV2 won = fought(mixedTroop(300), mixedTroop(100));
};

// Crosses every result with every way out. Nothing may be told while the fight is playing, and
// after leaving, exactly the owed events must have arrived once.
TEST_F(FightScreen, TellsWhatItOwesOnceHoweverItIsClosed) {
  const auto foggy = [&](std::int32_t stars) {
    auto result = won;
    result.foggyStar = stars;
    return result;
  };
  // Two foggy stars are told as foggy in place of a pass, while three count as a pass. A lost
  // fight or one without a battle number tells only of its closing, and a replay tells nothing.
  const std::pair<FightMod, std::string> cases[] = {
      {{1, battle, won}, "pass3 close1"},
      {{1, battle, fought(troop.unitList, mixedTroop(100))}, "close0"},
      {{1, battle, foggy(2)}, "foggy2 close1"},
      {{1, battle, foggy(3)}, "pass3 close1"},
      {{.data = won}, "close1"},
      {{1, battle, won, true}, ""}};
  // The third way closes the fight before any result window exists, so the announcements may not
  // depend on that window having been open.
  const std::function<void()> ways[] = {
      [&] { tap("Skip"), tap("Continue"); },
      [&] { secondsToResult(), the<ModuleManager>().getModule("FightResultMod")->onBackKey(); },
      [&] { closeModule<FightMod>(); },
      [&] { tap("Skip"), the<ModuleManager>().closeAllModuleOnLayers({FRAME_LAYER}); }};
  for (const auto& [mod, owed] : cases) {
    for (const auto& leave : ways) {
      SCOPED_TRACE(owed + " way " + std::to_string(&leave - ways));
      // Sets the flag as a sent request would, except for a replay. The last check then proves
      // that leaving clears it.
      fights.setFighting(!mod.isReport);
      open(mod);
      play(2);
      EXPECT_EQ(told, "");
      leave();
      // Long enough for a playback that went on in the background to finish, so that a second
      // announcement would still land in told.
      play(12);
      EXPECT_EQ(std::exchange(told, ""), owed);
      EXPECT_FALSE(isOpen<FightMod>() || isOpen<FightResultMod>() || fights.isFighting());
    }
  }
}

// No FightMod is opened here, so nothing on the screen can finish the fight. The flags must come
// free, the closing must be told and the reward shown without it.
TEST_F(FightScreen, IsNotWaitedForWhenNobodyIsLeftToOpenIt) {
  constexpr std::int32_t speedUp = 24000004;
  auto victory = won;
  victory.fightReward.itemList = {{speedUp, 1}};
  fights.setIsCanFight(false);
  fights.reqFight({.id = battle}, troop);
  receive(victory);
  play(0.1);
  EXPECT_TRUE(fights.isCanFight() && !fights.isFighting());
  EXPECT_EQ(told, "close1");
  EXPECT_TRUE(showing(itemThing(speedUp).name)) << "the spoils are told all the same";

  // Two requests overlap and bring two results. The fighting flag must be down after both and may
  // not stay up for the second.
  fights.reqFight({.id = battle}, troop);
  the<ArenaManager>().reqArenaChallengeReq(1);
  for (int results = 0; results < 2; ++results) receive(won), play(0.1);
  EXPECT_FALSE(fights.isFighting());
}

// The player owns 100000 tanks and fields ten, so a defeat should advise taking more. Type 0 in
// the loop stands for the arena, which has its own request.
TEST_F(FightScreen, TellsOfUnitsLeftAtHomeWhereverTheyWereMissed) {
  receive(WeaponInfoNotify{{{11010001, 100'000}}});
  const auto lost = fought(troop.unitList, mixedTroop(100));
  for (const auto type : {0, int(ChapterFight), int(CorpsChapterFight), int(TowerFight)}) {
    type == 0 ? the<ArenaManager>().reqArenaChallengeReq(1)
              : fights.reqFight({.id = battle, .type = type}, troop);
    receive(lost);
    open(FightMod{.data = lost});
    tap("Skip");
    EXPECT_TRUE(showing("Take all your units along")) << type;
    closeModule<FightMod>();
    play(1);
  }
}

// Five tanks are injured in both rounds, but the advice to repair may appear only after the
// chapter battle and not after the arena challenge.
TEST_F(FightScreen, AdvisesRepairsOnlyWhereInjuredUnitsAreMissed) {
  receive(WeaponInjuredNotify{{{11010001, 5}}});
  const auto lost = fought(troop.unitList, mixedTroop(100));
  for (const bool isContest : {false, true}) {
    isContest ? the<ArenaManager>().reqArenaChallengeReq(1)
              : fights.reqFight({.id = battle}, troop);
    receive(lost);
    open(FightMod{.data = lost});
    tap("Skip");
    // This advice is expected in both rounds. It shows that the list of advice is there before the
    // next check relies on something missing from it.
    EXPECT_TRUE(showing("Recruit officers"));
    EXPECT_EQ(showing("Repair your units") != nullptr, !isContest);
    closeModule<FightMod>();
    play(1);
  }
}

// While the fight plays, the back key closes the warning above it but neither the fight nor the
// bag below. Once the result is up, one press closes the fight and still leaves the bag open.
TEST_F(FightScreen, LetsTheBackKeyCloseWhatLiesAboveUntilTheResult) {
  const auto pressBack = [] { the<ModuleManager>().closeAllModule(); };
  open(MainIconsMod{});
  open(BagMod{});
  open(FightMod{.data = won});
  ask({.name = "warning", .text = "The disk is full.", .mode = AlertMode::OK});
  pressBack();
  EXPECT_FALSE(showing("The disk is full."));
  open(ActivityNoticeMod{});  // only its own button closes it
  pressBack();
  EXPECT_TRUE(isOpen<FightMod>() && isOpen<BagMod>());
  closeModule<ActivityNoticeMod>();
  tap("Skip");
  pressBack();
  EXPECT_TRUE(!isOpen<FightMod>() && isOpen<BagMod>());
}

TEST_F(FightScreen, SaysThatAReplayHasNoRecord) {
  open(FightMod{.data = {.result = 1}, .isReport = true});
  EXPECT_TRUE(showing("No replay is available for this battle."));
}

// Result 1 means that the attacker won. The defender must read the same 1 as a defeat, and a
// reader who belongs to neither side gets the winner's name.
TEST_F(FightScreen, GivesTheVerdictOfWhoeverReadsTheReplay) {
  const struct {
    std::int32_t result;
    OwnSide side;
    const char* verdict;
  } cases[] = {{1, AttackingSide, "VICTORY"}, {0, AttackingSide, "DEFEAT"},
               {1, DefendingSide, "DEFEAT"},  {0, DefendingSide, "VICTORY"},
               {1, NoSide, "Anna won"},       {0, NoSide, "Boris won"}};
  for (const auto& [result, side, verdict] : cases) {
    auto fought = won;
    fought.result = result;
    // The right side is built before the assignment, so the old unit list is copied into the new
    // troop while the other fields are reset.
    fought.record.attacker = {
        .name = "Anna", .head = 1, .unitList = fought.record.attacker.unitList};
    fought.record.defender = {
        .name = "Boris", .head = 1, .unitList = fought.record.defender.unitList};
    open(FightMod{.data = fought, .isReport = true, .ownSide = side});
    tap("Skip");
    EXPECT_TRUE(showing(verdict)) << result << side;
    closeModule<FightMod>();
  }
}

// A record comes from outside the client, so extreme numbers, endless lists and places outside 1
// to 6 must neither stop the playback nor stretch it past eleven seconds.
TEST_F(FightScreen, EndsInTimeWhateverTheRecordSays) {
  constexpr auto huge = std::numeric_limits<std::int64_t>::max();
  constexpr auto lowest = std::numeric_limits<std::int32_t>::min();
  using Garble = void (*)(FightResV2&);
  const Garble garbles[] = {
      [](FightResV2& m) { m.record.salvoList.assign(50000, {lowest, 0, 1, true, {{1, huge, 0}}}); },
      [](FightResV2& m) { m.record.salvoList[0].hitList.assign(50000, {2, -huge, -huge}); },
      [](FightResV2& m) { m.record.salvoList[0] = {1, 2, 1, false, {{1, 1, 1}}}; },
      [](FightResV2& m) { m.record.salvoList[0] = {1, 0, lowest, false, {{1, 1, 1}}}; },
      [](FightResV2& m) { m.record.salvoList[0].hitList = {{0, 1, 1}, {7, 1, 1}, {1, 1, huge}}; },
      [](FightResV2& m) { m.record.defender.unitList.clear(); },
      [](FightResV2& m) {
        m.record.attacker = {std::string(99999, 'W'),
                             -huge,
                             huge,
                             {{1, -1, huge}, {2, tank, huge}, {3, tank, -5}, {lowest, tank, 1}},
                             std::vector<GeneralUnit>(50000, {9, 101})};
      },
      [](FightResV2& m) {
        m.fightReward = {lowest, std::vector<ItemCount>(50000, {-3, huge})};
        m.lossList.assign(50000, {tank, huge, -huge});
      }};
  for (const auto& garble : garbles) {
    SCOPED_TRACE(&garble - garbles);
    auto result = won;
    garble(result);
    // Checks the computed script apart from the screen: however large or negative the recorded
    // losses are, the units left stay between 0 and the amount of the squad.
    for (const auto& side : FightScript(result.record).places)
      for (const auto& place : side) EXPECT_TRUE(place.left >= 0 && place.left <= place.amount);
    open(FightMod{.data = result});
    EXPECT_LT(secondsToResult(), 11);
    tap("Continue");
  }
}

// The question names a price for five injured tanks. When the count rises to 50 while it is open,
// confirming must send nothing, and only a fresh question leads to a request.
TEST_F(Fight, RepairsForGoldAreAskedForAndNeverCostMoreThanWasTold) {
  receive(WeaponInfoRsp{{}, {{tank, 5}}});
  ArmyRepairPage page;
  page.setContainer(the<LayerManager>().getLayer(FRAME_LAYER));
  page.load();
  // Waits first so that the page can take in the latest message, then finds the button by its name
  // and taps a point inside it.
  const auto press = [&](const char* name) {
    play(1);
    auto* button = page.getRoot().find(name);
    tap(button->toScreen({10, 20}));
    play(0.5);
  };
  press("repairGoldAll");
  receive(WeaponInjuredNotify{{{tank, 50}}});
  tap("Confirm");
  EXPECT_TRUE(sent<FixInjuredReq>().empty());

  press("repairGoldAll");
  tap("Confirm");
  // Kind 0 stands for all units and 2 for payment in gold. The gem button below asks for one kind
  // only, with 1 as the payment, and needs no confirmation.
  EXPECT_EQ(frame(sent<FixInjuredReq>().at(0)), frame(FixInjuredReq{0, 2}));
  press("repairGems");
  EXPECT_EQ(frame(sent<FixInjuredReq>().at(0)), frame(FixInjuredReq{tank, 1}));

  receive(FixInjuredRsp{0});
  press("repairGemsAll");
  EXPECT_TRUE(sent<FixInjuredReq>().empty());
  EXPECT_TRUE(showing("All your units are ready for duty."));
}

// Unlike the repair page, the sweep rewrites its open question: with 50 tanks newly injured it
// must name 50.
TEST_F(Fight, ASweepTellsWhatTheRepairsCostByNow) {
  receive(WeaponInfoRsp{{{tank, 8}}});
  open(SweepMod{.id = 1301, .isJinbiReapir = true, .troop = troop});
  play(0.5);
  tap("Start");
  ASSERT_TRUE(showing(getLang("sweep_askGold")));
  receive(WeaponInjuredNotify{{{tank, 50}}});
  play(0.2);
  EXPECT_TRUE(showing(getLang("sweep_askGold_now", 50)));
}

TEST_F(Fight, SweepGoesOnRunByRunUntilSomethingEndsIt) {
  // Each entry pairs an event during the first run with the number of requests that must follow.
  // Only a won run leads to another. A defeat, a refusal, repairs made meanwhile, an empty stock
  // or a closed window each end the sweep, even when a victory arrives as well.
  const std::pair<std::function<void()>, std::size_t> cases[] = {
      {[&] { receive(FightSweepRsp{.result = 1}); }, 1},
      {[&] { receive(FightSweepRsp{.result = 0}); }, 0},
      {[&] { receive(ErrCodeNotify{Code::NoEnergy}); }, 0},
      {[&] { receive(SweepFixInjuredRsp{0}), receive(FightSweepRsp{.result = 1}); }, 0},
      {[&] { receive(WeaponInfoNotify{{{tank, 0}}}), receive(FightSweepRsp{.result = 1}); }, 0},
      {[&] { receive(FightSweepRsp{.result = 1}), closeModule<SweepMod>(); }, 0}};
  for (const auto& entry : cases) {
    SCOPED_TRACE(&entry - cases);
    const auto& [happen, moreRuns] = entry;
    receive(WeaponInfoRsp{{{tank, 8}}});
    open(SweepMod{.id = 1301, .troop = troop});
    play(0.5);
    // Asks for more than one run, since otherwise the sweep would end by itself and the zeros in
    // the table would prove nothing.
    tap("+");
    tap("Start");
    play(2);
    const auto first = sent<FightSweepReq>();
    ASSERT_EQ(first.size(), 1);
    // The troop asks for ten tanks but only eight are in stock, so the run goes out with eight.
    EXPECT_EQ(first[0].fight.fightUnit.at(0).hp, 8);
    happen();
    play(2);
    EXPECT_EQ(sent<FightSweepReq>().size(), moreRuns);
    EXPECT_EQ(the<SweepManager>().isSweeping(), moreRuns > 0);
    closeModule<SweepMod>();
  }
}

}  // namespace
}  // namespace kite
