/*
 * Checks what a player is offered, asked or refused around the work of his base: builders, missing
 * resources, factories, ratings, canceling and the safe lock. A test logs in through Town or
 * Client, feeds server messages to receive() and lets time run with play() or pass(). It then taps
 * buttons by their caption and looks at the requests sent and the windows open. Many tests are
 * tables whose rows differ in one value, so that a row shows what this value decides.
 */
#include "base_client.h"
#include "kite/event/bag/recharge.h"
#include "kite/event/campaign/fight.h"
#include "kite/kit/edition.h"
#include "kite/kit/screen/alert_manager.h"
#include "kite/kit/text/lang.h"
#include "kite/kit/text/lexicon.h"
#include "kite/kit/text/typed_text.h"
#include "kite/manager/build/timed_work.h"
#include "kite/manager/campaign/fight_manager.h"
#include "kite/manager/main/guide_manager.h"
#include "kite/manager/role/safe_lock_manager.h"
#include "kite/message/armory/armory.h"
#include "kite/message/error.h"
#include "kite/message/role/role.h"

namespace kite {
namespace {

using Pick = BuildManager::Pick;

// More work than any player has builders, and one building that is idle.
std::vector<BuildingRecord> allBusy(std::int32_t idleLevel) {
  // Building 118 is the one the tests try to raise. The seven jobs below fill even the seven
  // places of the largest case.
  std::vector<BuildingRecord> all{{.id = 118, .type = 26, .lv = idleLevel}};
  for (const auto id : {101, 102, 103, 104, 105, 106, 117})
    all.push_back({.id = id, .type = 2, .lv = 1, .leftTime = {100}});
  return all;
}

TEST(Builders, WhenAllAreBusyOneIsOfferedOrThePlayerHearsWhyNot) {
  const struct {
    // The places are the builders the player already has; together with the VIP level they decide
    // the answer. Three places can grow at VIP 4 for 1,500 gold, but not at VIP 0.
    std::int64_t places, vip;
    std::int32_t lv;
    std::string shown;
  } cases[] = {
      {2, 0, 1, "All builders are busy. Hire another for 500 gold?"},
      {3, 4, 1, "All builders are busy. Hire another for 1,500 gold?"},
      {3, 0, 1, "Queue full"},
      {4, 0, 1, "Queue full"},  // the VIP level has fallen
      {3, 0, 0, "All slots are in use. Reach a higher VIP level to unlock more."},
      {5, 9, 1, "All builders are busy, and you can't hire any more."},  // at any VIP level
      {7, 12, 1, "All builders are busy, and you can't hire any more."},
  };
  for (const auto& [places, vip, lv, shown] : cases) {
    Town town(allBusy(lv), {{"jianZaoDL", places}, {"vip", vip}});
    EXPECT_FALSE(town.base.reqBuildUpgrade(118, 26));
    EXPECT_TRUE(town.showing(shown)) << shown;
    // "Queue full" is the text of the NoGoldMod window; the other answers must come without it.
    // The level 0 row has the same places and VIP level as a "Queue full" row and still gets a
    // plain message.
    EXPECT_EQ(isOpen<NoGoldMod>(), shown == "Queue full");
    EXPECT_TRUE(town.sent<BuildUpgrateReq>().empty());
  }
}

TEST(Builders, WhoeverIsHiredBeginsWithWhatWasAskedForAtThePriceThatWasTold) {
  constexpr std::int32_t iron = 26;
  const struct {
    std::int64_t gold;
    // The last two are compared with the number of requests, so false means none and true exactly
    // one.
    bool isDearer, hires, begins;
  } cases[] = {{500, false, true, true}, {500, true, false, false}, {499, false, true, false}};
  for (const auto& [gold, isDearer, hires, begins] : cases) {
    auto busy = factory(1, 100);
    busy.id = 103;
    // Level 2 of a factory takes 6,000 iron, so a stock of 5,000 leaves 1,000 to be bought when
    // the question is asked.
    Town town({centre(5), factory(1), busy}, {{"jianZaoDL", 1}, {"tie", 5000}, {"jinBi", gold}});
    town.base.reqBuildUpgrade(102, 2, Pay::GoldForMissing);
    // With the iron gone, the purchase grows from 1,000 to 6,000 while the question is still open.
    // The old consent no longer covers it, so neither the builder nor the upgrade may be
    // requested.
    if (isDearer) town.receive(PlayerAttrNotify{{{iron, 0}}});
    town.tap("Confirm");
    EXPECT_EQ(town.sent<BuildAddQueueReq>().size(), hires) << "without gold, the refusal says so";
    const auto begun = town.sent<BuildUpgrateReq>();
    ASSERT_EQ(begun.size(), begins);
    // The upgrade keeps the choice made at the start, Pay::GoldForMissing, and carries it as
    // useGold 1.
    if (begins) EXPECT_EQ(std::pair(begun[0].id, begun[0].useGold), std::pair(102, 1));
  }
}

TEST(Builders, TheGiftOfOneEditionComesOnceBeforeTheOfferOfGold) {
  for (const auto& [places, vip, isOffered] : {std::tuple{3, 0, true}, {5, 9, false}}) {
    Town town({});
    // Town has already logged in by now, so a second login brings the buildings under the new
    // edition.
    useEdition("traditional");
    town.receive(PlayerLoginRes{.playerData = {.numbers = {{"jianZaoDL", places}, {"vip", vip}}},
                                .buildData = allBusy(1)});
    for (const bool isTaken : {false, true}) {
      town.base.reqBuildUpgrade(118, 26);
      // The first attempt sends the request for the gift and opens no window. The second sends
      // none and goes on to the usual answer: the window at three places and VIP 0, nothing of the
      // kind at five places. The zero also relies on sent() not returning the first request again.
      EXPECT_EQ(town.sent<ExtraGiveVipExpReq>().size(), !isTaken);
      EXPECT_EQ(isOpen<NoGoldMod>(), isTaken && isOffered);
    }
  }
}

TEST(Builders, MissingResourcesAreNeverBoughtForMoreThanWasAsked) {
  Town town({centre(5), factory(1)}, {{"tie", 5000}});
  town.base.askUpgradeForGold(factory(1), "test");
  constexpr std::int32_t iron = 26;
  // The question was asked with 1,000 iron missing; now all 6,000 are. Confirming must not spend
  // more than the question named.
  town.receive(PlayerAttrNotify{{{iron, 0}}});
  town.tap("Confirm");
  EXPECT_TRUE(town.sent<BuildUpgrateReq>().empty());
}

TEST(Builders, TheSummaryNamesWhatIsMostUrgent) {
  // Help makes the difference here: with a corps, a job of 31 seconds or more asks for help until
  // it has been helped, and then it counts as Running. At 30 seconds the free finish comes first.
  auto helped = factory(3, 600);
  helped.isHelped = 1;
  const std::pair<BuildingRecord, BuildState> cases[] = {
      {factory(3), BuildState::Idle},
      {factory(0, 600), BuildState::Idle},
      {helped, BuildState::Running},
      {factory(3, 30), BuildState::EndsFree},
      {factory(3, 31), BuildState::WantsHelp},
      {factory(80, 0, Running), BuildState::BreakThroughWaits}};
  for (const auto& [building, state] : cases)
    EXPECT_EQ(Town({centre(9), building}, {{"junTuanId", 7}}).base.getBuildState(), state)
        << describe(building);
}

TEST(Factories, ThePlayerIsSentToTheOneThatServesHimBest) {
  constexpr int none = -1;
  const struct {
    // A level of -1 means that the factory does not stand at all, while level 0 is still sent as a
    // building.
    int first, second;          // levels
    std::int64_t busy1, busy2;  // seconds
    Pick why;
    std::int32_t id;
  } cases[] = {{2, 9, 0, 5, Pick::Idle, 102},    {9, 2, 5, 0, Pick::Idle, 103},
               {2, 2, 9, 5, Pick::Sooner, 103},  {2, 2, 5, 5, Pick::Sooner, 102},
               {2, 2, 0, 0, Pick::Equal, 102},   {3, 1, 0, 0, Pick::Higher, 102},
               {0, 3, 0, 0, Pick::Higher, 103},  {3, 0, 0, 0, Pick::Only, 102},
               {none, 3, 0, 5, Pick::Only, 103}, {none, none, 0, 0, Pick::Only, 0}};
  // An idle factory beats a higher one that is busy. If both are busy, the shorter wait decides: 9
  // and 5 seconds give 103, while 5 and 5 give the first, 102. Levels count when both are idle. A
  // lone factory is chosen even while it works, and without any the id is 0.
  for (const auto& [first, second, busy1, busy2, why, id] : cases) {
    std::vector<BuildingRecord> buildings;
    ProducerInfoRsp orders;
    for (const auto& [place, lv, busy] : {std::tuple(102, first, busy1), {103, second, busy2}}) {
      if (lv != none) buildings.push_back({.id = place, .type = 2, .lv = lv});
      // The place serves as the index of the order too, which keeps the two orders apart.
      if (busy > 0) orders.unitArray.push_back({place, place, 11010001, 1, 1, {busy}, busy});
    }
    Town town(buildings);
    town.receive(orders);
    EXPECT_EQ(town.base.getArmoryBuildMaxLevelAndId(), std::pair(why, id)) << describe(buildings);
  }
}

TEST(Factories, IdleOnesComeFirstAndAmongThemTheHigher) {
  Town town({factory(9), {.id = 103, .type = 24, .lv = 2}, {.id = 118, .type = 26, .lv = 9}});
  town.receive(ProducerInfoRsp{{{102, 1, 11010001, 1, 1, {60}, 60}}});
  std::vector<std::int32_t> ids;
  for (const auto& each : town.base.getNewArmoryList()) ids.push_back(each.id);
  // 118 and 103 are idle and come by level, 9 before 2. The busy 102 follows despite its level 9,
  // and 117, which the login did not contain, ends the list.
  EXPECT_EQ(ids, (std::vector{118, 103, 102, 117}));
  // 102 and 118 are both at level 9; being busy does not count against 102 here.
  EXPECT_EQ(town.base.getNewMaxArmoryId(), 102) << "the first of equals";
}

TEST(Rating, IsAskedForByEditionAndLevel) {
  const struct {
    const char* edition;
    std::int32_t lv, state;
    std::string_view opens;
  } cases[] = {{"english", 5, 0, "EvaluateGameMod"},
               {"english", 5, 1, "EvaluateGameRewardMod"},
               {"english", 5, 2, ""},
               {"english", 4, 0, ""},
               {"domestic", 5, 0, ""},
               {"japanese", 5, 0, ""},
               {"traditional-global", 9, 0, ""},
               {"traditional-global", 8, 0, "EvaluateGameMod"}};
  for (const auto& [edition, lv, state, opens] : cases) {
    // This record replaces Town's default as a whole, so guideId has to be given again or a guide
    // might hold the rating back.
    Town town({centre(1)}, {}, {.evaluateState = state, .guideId = -1});
    useEdition(edition);
    // The login has level 1, so this message is what raises the center to the level of the row. A
    // level past the right one opens nothing: "traditional-global" asks at 8 and not at 9.
    town.receive(BuildUpgrateNotify{{centre(lv)}});
    town.play(0.1);
    // An empty "opens" equals neither name, so such rows demand that both windows stay closed.
    for (const auto* name : {"EvaluateGameMod", "EvaluateGameRewardMod"})
      EXPECT_EQ(the<ModuleManager>().isOpen(name), name == opens) << edition << " level " << lv;
  }
}

TEST(Rating, WaitsUntilThePlayerIsFree) {
  Town town({centre(4)}, {}, {.guideId = 3});
  useEdition("english");
  town.receive(BuildUpgrateNotify{{centre(5)}});
  town.play(1);
  EXPECT_FALSE(isOpen<EvaluateGameMod>());
  the<GuideManager>().saveCurGuideId(GuideManager::none);
  // The fight is requested before any time passes, so there is no moment between the guide and the
  // fight in which the rating could open.
  the<FightManager>().reqFight({.id = 1}, {});
  town.play(1);
  EXPECT_FALSE(isOpen<EvaluateGameMod>());
  town.receive(ErrTextNotify{"No."});
  // The upgrade is not reported again: the rating held back since level 5 has to open by itself.
  dispatchEvent(EventName::CLOSE_FIGHT_RESULT{1});
  town.play(1);
  EXPECT_TRUE(isOpen<EvaluateGameMod>());
}

TEST(Questions, DoNotReachTheNextStepOfTheirBuilding) {
  for (const bool cancels : {false, true}) {
    Town town({centre(9), factory(5, 100)});
    const Timer timer = timerOf(*town.base.getBuildDataById(102));
    cancels ? cancel(timer, "test") : hurry(timer, Offer::Gold, "test");
    // The 100 seconds end the job the question was about, and the next message starts a new one of
    // 9,000. A late "Confirm" must not speed up or cancel that one.
    town.pass(100);
    town.receive(BuildUpgrateNotify{{factory(6, 9000)}});
    town.play(0.5);
    town.tap("Confirm");
    EXPECT_TRUE(town.sent<BuildAccUpgrateReq>().empty());
    EXPECT_TRUE(town.sent<BuildCancelUpgrateReq>().empty());
  }
}

TEST(Questions, CancelingIsAskedAgainOnlyForAMuchLongerJob) {
  Town town({centre(9), factory(5, 100)});
  Timer timer = timerOf(*town.base.getBuildDataById(102));
  for (const auto& [seconds, asks] : {std::pair(3700, true), {3701, false}, {7300, true}}) {
    // Only the total changes between the rounds, so it is what decides. After the box is ticked at
    // 3700, one second more stays silent, but 7300, an hour more, asks again.
    timer.total = seconds;
    cancel(timer, "test");
    town.play(0.6);
    EXPECT_EQ(town.showing("Don't ask again today") != nullptr, asks) << seconds;
    // Without a question there is nothing to tap, and the cancel of this round is already done.
    if (!asks) continue;
    town.tap("Don't ask again today");
    town.tap("Confirm");
  }
}

TEST(SafeLock, GuardsAQuestionUntilItIsOpenedInThisLogin) {
  Town town({});
  // Tells whether the question came up, then clears it away so that the next call starts with an
  // empty screen.
  const auto asks = [&] {
    ask({.name = "test", .text = "Really?", .lock = true});
    const bool shown = town.showing("Really?");
    the<AlertManager>().clearAlertAll();
    town.play(0.5);
    return shown;
  };
  // Without a password the question is held back, and the window for setting one opens in its
  // place.
  EXPECT_FALSE(asks());
  EXPECT_TRUE(town.showing("Set password"));
  closeModule<SafeLockMod>();

  // The lock has a password now, but for the next five seconds it accepts no attempt.
  town.receive(SafeLockInfoRsp{1, std::int64_t(getServerTime()) + 5});
  EXPECT_FALSE(asks());
  EXPECT_FALSE(isOpen<SafeLockMod>()) << "it takes no password now";
  town.play(5);
  EXPECT_FALSE(asks());
  EXPECT_TRUE(town.showing("Unlock"));
  town.receive(UnlockSafeLockRsp{0, 1});
  EXPECT_FALSE(town.showing("Really?"));
  // The refused attempt before this one showed nothing. The accepted one brings up the question
  // held back by the last asks(), and from then on questions appear at once.
  town.receive(UnlockSafeLockRsp{1});
  EXPECT_TRUE(town.showing("Really?"));
  EXPECT_TRUE(asks());
}

TEST(Dismantling, ItsWordCanBeTypedInEveryEdition) {
  const Client client;
  const auto word = getLang("install_1031");
  // Neither the cut to 6 nor the word filter may change the word, or what the player typed could
  // no longer equal it.
  EXPECT_EQ(checkSensitiveWord(cutWordToLength(word, 6)), word);
}

}  // namespace
}  // namespace kite
