/*
 * Opens the commander's windows on a simulated client, taps them and checks texts, open modules
 * and outgoing requests. Server replies are put in by receive(), and play() gives the windows time
 * to build and their clocks time to run. sent() removes what it returns, so each check sees the
 * requests since the last one. The Quiz tests share a fixture that starts with a question already
 * on the screen.
 */
#include <filesystem>

#include "commander/commander_client.h"
#include "kite/event/commander/commander.h"
#include "kite/event/main/guide.h"
#include "kite/kit/edition.h"
#include "kite/manager/commander/commander_manager.h"
#include "kite/message/commander/breakthrough.h"
#include "kite/message/error.h"
#include "kite/rule/build/build.h"

namespace kite {
namespace {

using CommanderWindow = CommanderClient;

// Reaching level 30 must change the window while it is open. Having been seen once, the mark is
// gone at the next opening, although nothing was tapped.
TEST_F(CommanderWindow, OpensEquipmentAtItsLevelAndCallsItNewOnce) {
  setLevel(29);
  open(CommanderMod{2});
  play(0.5);
  EXPECT_TRUE(showing("Unlocks at level 30.") && showing("Experience"));
  EXPECT_FALSE(showing("NEW"));
  setLevel(30);
  EXPECT_TRUE(showing("NEW"));
  closeModule<CommanderMod>();
  open(CommanderMod{});
  EXPECT_FALSE(showing("NEW"));
}

TEST_F(CommanderWindow, OffersGoldForBooksOnlyWhenNothingElseIsShort) {
  constexpr std::int32_t gunnery = 61000011;
  receive(ChipSkillInfoRsp{.skillInfoList = {{gunnery, 1}}});  // the next: level 5, three manuals
  setLevel(4);
  open(SkillChipUpgradeMod{gunnery});
  play(0.5);
  // At level 4 both the level and the manuals are short. Gold can't replace a level, so no
  // purchase may be offered.
  tap("Upgrade");
  EXPECT_FALSE(showing("Confirm"));
  setLevel(5);
  play(0.5);
  tap("Upgrade");
  play(0.5);
  // The tap alone must not spend anything: the request leaves after the confirmation, and its
  // useType of 1 allows the purchase.
  EXPECT_TRUE(sent<ChipSkillUpgradeReq>().empty());
  tap("Confirm");
  EXPECT_EQ(sent<ChipSkillUpgradeReq>().at(0).useType, 1);
}

TEST_F(CommanderWindow, LeadsToTheAccountCentreOnlyAbroad) {
  // The answer is set for both editions, so that the edition alone decides whether the button
  // appears.
  sdk.answers["pimoAccountSetting"] = "";
  for (const bool abroad : {false, true}) {
    useEdition(abroad ? "english" : "domestic");
    open(CommanderMod{}, Reopen::Yes);
    EXPECT_EQ(stage.root().find("account") != nullptr, abroad);
  }
}

TEST_F(CommanderWindow, HandsThePublisherAPhotoThatExists) {
  sdk.answers["pimoAccountSetting"] = "";
  useEdition("english");
  settings.writable = testing::TempDir();
  open(CommanderMod{});
  play(0.5);
  tap(stage.root().find("account")->toScreen({20, 20}));
  ASSERT_EQ(sdk.calls.back().name, "pimoAccountSetting");
  // remove() returns true only if it deleted something, so this proves that the path named a file,
  // and it also tidies up.
  EXPECT_TRUE(std::filesystem::remove(sdk.calls.back().arguments.at("rolePhoto")));
}

// Within chain 1, task 1 leads to a request for the next one and task 2 to the success window.
// Task 8 of chain 4 adds a guide instead, and the unknown task 99 does nothing.
TEST_F(CommanderWindow, LeadsOnAfterEachTaskOfAChain) {
  std::vector<int> guides;
  Disposable listener;
  the<EventManager>().addEventListener<EventName::ADD_GUIDE>(
      listener, [&](auto& guide) { guides.push_back(guide.id); });
  const struct {
    std::int32_t chain, task;
    bool nextTask, success;
    std::size_t guides;
  } cases[] = {{1, 1, true, false, 0},
               {1, 2, false, true, 0},
               {4, 8, false, false, 1},
               {4, 99, false, false, 0}};
  for (const auto& [chain, task, nextTask, success, guided] : cases) {
    // A window or guide left over from the row before would be taken for a result of this one.
    closeModule<RoleTuPoSuccessMod>();
    guides.clear();
    receive(CommandTuPoTaskCompletedRsp{chain, task});
    EXPECT_EQ(std::tuple(!sent<CommandTuPoTaskReq>().empty(), isOpen<RoleTuPoSuccessMod>(),
                         guides.size()),
              std::tuple(nextTask, success, guided))
        << "task " << task;
  }
}

TEST_F(CommanderWindow, ExplainsWhatFollowsTheHighestLevelOnceAtEachVisit) {
  constexpr int breakthroughGuide = 35001;
  int explained = 0;
  Disposable listener;
  the<EventManager>().addEventListener<EventName::ADD_GUIDE>(
      listener, [&](auto& guide) { explained += guide.id == breakthroughGuide; });
  setLevel(MaxLv);
  for (int visit = 1; visit <= 2; ++visit) {
    open(CommanderMod{});
    // Hearing of the same level again while the window is open must not explain it a second time,
    // so the count stays equal to the number of visits.
    setLevel(MaxLv);
    EXPECT_EQ(explained, visit);
    closeModule<CommanderMod>();
  }
}

TEST_F(CommanderWindow, ActivatesOnlyTheNextLevelOfProsperity) {
  receive(
      PlayerAttrNotify{{{15, 1000}, {16, 1000}, {17, 0}}});  // enough for level 2; none is active
  open(ProsperityMod{});
  const auto activated = [&] {
    play(1);
    tap("Activate");
    return sent<ProsperActivateReq>().size();
  };
  EXPECT_EQ(activated(), 1);
  // The refusal leaves level 1 inactive. Level 2 then has its points but lacks the level before
  // it, and the tap yields a hint in place of a request.
  receive(ErrCodeNotify{Code::Impossible});
  tap(stage.root().find("next")->toScreen({20, 50}));
  EXPECT_EQ(activated(), 0);
  EXPECT_TRUE(showing("Activate level 1 and meet all requirements first."));
}

// Each test starts half a second into question 1, with its window open. Times in the tests add to
// that half second.
struct Quiz : CommanderClient {
  Quiz() {
    receive(AskAnswerInfoNotify{1});
    open(HoldAnswerMod{});
    play(0.5);
  }
  // Of all that were sent, also long after the window has closed.
  std::vector<std::int32_t> replies() {
    // Thirty seconds are longer than a question runs, so a second reply sent by a clock that was
    // not stopped would show up here.
    play(30);
    std::vector<std::int32_t> answers;
    for (const auto& reply : sent<AskAnswerReplyReq>()) answers.push_back(reply.answerId);
    return answers;
  }
  CommanderManager& manager = the<CommanderManager>();
};

// The window is open after 18.5 seconds and closed after 19.5, so it ends when the whole seconds
// shown reach 0. The reply 0 stands for no choice, and the manager then holds no question.
TEST_F(Quiz, RunsOutWithOneReply) {
  EXPECT_TRUE(showing("Time left: 00:19"));
  play(18);
  EXPECT_TRUE(isOpen<HoldAnswerMod>());
  play(1);
  EXPECT_FALSE(isOpen<HoldAnswerMod>());
  EXPECT_EQ(replies(), std::vector{0});
  EXPECT_EQ(manager.square.getTuMuId(), 0);
}

TEST_F(Quiz, ShowsTheOutcomeAndThenCloses) {
  tap("The right");
  receive(AskAnswerReplyRsp{1, 2});
  play(2.5);
  EXPECT_TRUE(showing("Correct! The city thanks you."));
  // One reply only: the countdown must not add its 0 after an answer was chosen.
  EXPECT_EQ(replies(), std::vector{2});
  EXPECT_FALSE(isOpen<HoldAnswerMod>());
}

// The 8 seconds run from the message, not from the opening of the window. After 2 + 0.5 seconds
// 5.5 are left, shown as 5; after 9 the window doesn't stay open.
TEST_F(Quiz, CountsOnAfterALostConnection) {
  for (const auto& [waited, clock] : {std::pair{2, "Time left: 00:05"}, {9, nullptr}}) {
    closeModule<HoldAnswerMod>();
    receive(AskAnswerInfoNotify{1, {8}});
    play(waited);
    open(HoldAnswerMod{});
    play(0.5);
    EXPECT_EQ(isOpen<HoldAnswerMod>(), clock != nullptr);
    if (clock) EXPECT_TRUE(showing(clock));
  }
}

// The new question closes the window of the old one without a reply. It must remain pending even
// after the 30 seconds that replies() lets pass.
TEST_F(Quiz, KeepsAQuestionThatComesWhileItIsOpen) {
  receive(AskAnswerInfoNotify{2});
  EXPECT_FALSE(isOpen<HoldAnswerMod>());
  EXPECT_TRUE(replies().empty());
  EXPECT_EQ(manager.square.getTuMuId(), 2);
}

}  // namespace
}  // namespace kite
