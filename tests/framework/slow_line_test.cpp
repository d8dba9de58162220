/*
 * Checks that the client copes with answers that arrive one second late, when the player has
 * closed a window, opened another, typed something or lost the connection. The fixture prepares
 * two players directly on a test server, slows the line, logs anna in and waits until she is in
 * the game. The tests then send requests or open windows and let time pass in steps shorter or
 * longer than the delay, so that an answer falls before or after the player's next move. What
 * counts is which windows are open afterwards and what they show.
 */
#include "kite/event/activity/sign_in.h"
#include "kite/event/armory/armory.h"
#include "kite/event/army_war/army_war.h"
#include "kite/event/bag/bag.h"
#include "kite/event/corps/corps.h"
#include "kite/event/corps/drill.h"
#include "kite/event/corps/war.h"
#include "kite/event/main/notices.h"
#include "kite/event/service/friends.h"
#include "kite/event/service/mail.h"
#include "kite/event/service/mall.h"
#include "kite/event/troop/army.h"
#include "kite/event/war/capital_war.h"
#include "kite/event/world/map_events.h"
#include "kite/manager/activity/greetings.h"
#include "kite/manager/army_war/army_war_manager.h"
#include "kite/manager/bag/bag_manager.h"
#include "kite/manager/role/role_manager.h"
#include "kite/manager/service/mail_manager.h"
#include "kite/message/corps/corps.h"
#include "kite/message/corps/drill.h"
#include "kite/message/corps/joining.h"
#include "kite/message/corps/news.h"
#include "kite/message/service/friends.h"
#include "kite/message/service/mail.h"
#include "kite/message/service/mall.h"
#include "kite/message/troop/formation.h"
#include "kite/rule/bag/item.h"
#include "road.h"
#include "server/command.h"
#include "server/main/absence.h"

// Answers that come when the player has gone on.
namespace kite {
namespace {

using Act = std::function<void()>;

struct SlowLine : testing::Test, Road {
  // The steps in the tests are measured against this: 0.2 or late / 2 ends before an answer, late
  // + 0.5 after it.
  static constexpr double late = 1;  // seconds
  static constexpr std::int32_t steelBeams = 24000110;

  SlowLine() {
    server::Phone boris(server, "boris");
    boris.ask(NamingReq{"Boris"});
    borisId = boris.id;
    server.change(server::Phone(server, "anna").id, [](server::Player& p) {
      for (const char* line : {"setLevel 60", "corps 1 9", "addItem 20000001 90000",
                               "addItem 24000110 50", "mail 20000001 5"})
        server::runCommand(p, line);
    });
    // Set after the server's data is prepared and before the login, so the login already runs over
    // the slow line.
    line.faults.late = late;
    the<LoginManager>().login("anna");
    until([this] { return inGame(); });
    // Lets late answers and windows that follow the login arrive, so that clear() can close them
    // before a test begins.
    play(3);
    clear();
  }
  void clear() {
    the<ModuleManager>().closeAllModuleOnLayers({FRAME_LAYER, ALERT_LAYER});
    // These 0.1 seconds count too when a test reckons whether an answer has already come.
    play(0.1);
  }
  void press(std::string_view name) {
    // Finishes the frame first, so that the node is found where it now lies. The name must exist
    // on the stage, for the result of find() is used unchecked.
    pass();
    tap(stage.root().find(name)->toScreen({20, 20}));
  }
  // Makes the server push a call from Boris, which opens a window that the player did not ask for.
  void getCalled() {
    server.change(the<RoleManager>().getRoleId(),
                  [](server::Player& p) { p.push(CorpsCallNotify{"Boris", "Help!", 1}); });
  }
  static ItemData beams() {
    // Reads the bag at every call instead of keeping a copy, so a request carries the position
    // that the stack has now. Without any beams the result is an empty ItemData.
    for (const auto& item : the<BagManager>().getBaseBagItemsBySort(BagTab::All))
      if (item.itemId == steelBeams) return item;
    return {};
  }

  std::int64_t borisId = 0;
};

TEST_F(SlowLine, ClosesAWindowOnlyWithTheAnswerToItsOwnRequest) {
  struct Case {
    std::string_view window;
    Act open, send;
  };
  // Each case pairs a window with the request whose answer closes it, sent here directly instead
  // of through the window's button.
  const Case cases[] = {
      {"WriteEMailMod", [] { open(WriteEMailMod{}); },
       [] { request(SendMailReq{{"Boris"}, "", "Hello"}); }},
      {"BatchUsrItemsMod", [] { open(BatchUsrItemsMod{beams()}); },
       [] { request(BagUseItemReq{.pos = beams().pos}); }},
      {"StoreBuyMod", [] { open(StoreBuyMod{steelBeams}); },
       [] { request(MallBuyItemReq{steelBeams}); }},
      {"InformMod", [this] { open(InformMod{borisId, "Boris"}); },
       [this] { request(PlayerReportReq{borisId, 1, "Rude"}); }},
      {"ArmyFangAnChangeMod", [] { open(ArmyFangAnChangeMod{1, "North"}); },
       [] { request(FormationRenameReq{1, "South"}); }},
      {"TeamLimitsMod", [] { the<ModuleManager>().open("TeamLimitsMod"); },
       [] { request(CorpsSettingReq{.joinType = 1, .lv = 10}); }},
  };
  for (const auto& [window, openIt, send] : cases) {
    SCOPED_TRACE(window);
    const auto isOpen = [&] { return the<ModuleManager>().isOpen(window); };
    openIt();
    play(0.2);
    send();
    play(0.2);
    // Closes the first window about 0.2 seconds after its request, so the answer is still on its
    // way when the second one opens.
    clear();
    openIt();
    // The first answer arrives in this span, about 0.7 seconds after the second window opened.
    play(late + 0.5);
    EXPECT_TRUE(isOpen());  // the answer was that to the former one
    send();
    play(late + 0.5);
    EXPECT_FALSE(isOpen());
    clear();
  }
}

TEST_F(SlowLine, OpensWhatThePlayerWantedToSeeOnlyWhileTheyWait) {
  const std::pair<std::string_view, Act> cases[] = {
      {"FriendsInfoMod", [this] { request(FriendsLookReq{borisId}); }},
      {"TeamInfoMod", [] { request(CorpsDetailReq{role().junTuanId}); }},
      {"ReadEMailMod",
       [] {
         auto& mail = the<MailManager>();
         // front() needs at least one mail in the list.
         mail.reqReadEMail(OneMail, mail.getReciveEMailInfo().front().id);
       }},
  };
  for (const auto& [window, ask] : cases) {
    SCOPED_TRACE(window);
    for (const bool goesOn : {true, false}) {
      ask();
      play(0.2);
      // Either way another window appears before the answer. The bag is the player's own choice
      // and cancels the wish to see the first window; the pushed call must not.
      goesOn ? open(BagMod{}) : getCalled();  // a window that opens by itself is no choice
      play(late + 0.5);
      EXPECT_EQ(the<ModuleManager>().isOpen(window), !goesOn);
      clear();
    }
  }
}

TEST_F(SlowLine, AWindowThatKeepsNothingWaitsForItsContentEachTime) {
  const Act windows[] = {
      [] { open(MessageBoardMod{}); },   [] { open(PirateHuntMod{}); },
      [] { open(EnterAWarListMod{1}); }, [] { open(ArmyWarGroupMod{1, 1}); },
      [] { open(TeamBattleMod{}); },     [] { open(TeamBattleMod{.index = 4}); }};
  for (const auto& look : windows) {
    for (const int time : {1, 2}) {
      // Taken before the window opens, so that the requests it sends count as later than this
      // moment.
      const double since = getTimerS();
      look();
      // Has to hold the second time as well: content left from the first opening must not pass for
      // an answer. The pointer difference tells which window failed.
      EXPECT_TRUE(the<Answers>().areAwaited(since)) << &look - windows << ", time " << time;
      // Three delays leave room for requests that follow from earlier answers.
      play(3 * late);
      clear();
    }
  }
}

// The server answers the first request of this window with nothing but the time.
TEST_F(SlowLine, AWindowWaitsForItsContentAndNotForAnotherAnswer) {
  const double since = getTimerS();
  open(ArmyWarGroupMod{});
  ASSERT_TRUE(until([&] { return !the<Answers>().areAwaited(since); }));
  // The wait has just ended, so the overview must be there already. Had the answer with the time
  // ended it, this would still be empty.
  EXPECT_TRUE(the<ArmyWarManager>().getOverviewInfo());
}

TEST_F(SlowLine, ShowsAnOrderUnlessThePlayerIsChoosingTheNext) {
  for (const bool isChoosing : {false, true}) {
    open(ArmoryMod{});
    play(3 * late);
    press("produce");
    // Half the delay: the order is sent but not yet answered when the player moves on to the next
    // choice.
    play(late / 2);
    if (isChoosing) press("next");
    play(2 * late);
    auto& window = the<ModuleManager>().getModule("ArmoryMod")->getRoot();
    // Either button shows that the window still offers a choice. After an order that the player
    // simply waits for, both are gone.
    EXPECT_EQ(window.find("produce") != nullptr || window.find("previous") != nullptr, isChoosing);
    clear();
  }
}

TEST_F(SlowLine, ALostConnectionBringsBackOnlyWhatWasNotRead) {
  const auto anna = the<RoleManager>().getRoleId();
  // Credits an hour of mining on the server, which gives the player a report to read at the next
  // login.
  const auto beAway = [this, anna] {
    server.change(anna, [](server::Player& p) { server::noteMining(p, server::secondsOfHour); });
  };
  const auto comeBack = [this](const Act& meanwhile) {
    server.restart();
    // The restarted server may listen on another port, so the client has to learn it before the
    // retry.
    settings.port = server->port();
    // Waits until the client has told the player of the loss, since the retry button is tapped
    // next. A failed ASSERT_TRUE leaves this lambda but not the test.
    ASSERT_TRUE(until([this] { return isTold(); }));
    meanwhile();
    tap(getLang("login_retry"));
    ASSERT_TRUE(until([this] { return inGame(); }));
  };
  const auto read = [this](bool isGreetingRead) {
    int reports = 0, greetings = 0;
    // Goes on until 20 seconds pass without a report or a greeting, and returns how many of each
    // were seen.
    while (until([] { return isOpen<OffLineMod>() || isOpen<SevenDaysSignMod>(); }, 20)) {
      (isOpen<OffLineMod>() ? reports : greetings)++;
      // Leaves before clear(), so the greeting is still open when the connection breaks and counts
      // as unread.
      if (greetings > 0 && !isGreetingRead) break;
      play(2 * late);  // the next report comes meanwhile
      clear();
    }
    return std::pair(reports, greetings);
  };
  the<LoginManager>().backToLogin(false);
  play(1);
  server.change(anna, [](server::Player& p) { server::runCommand(p, "stage 12173"); });
  beAway();
  the<Greetings>().enable();
  the<LoginManager>().login("anna");
  EXPECT_TRUE(until([] { return isOpen<OffLineMod>(); }));
  comeBack(beAway);
  // The report that was open when the connection broke was not read and comes again, and the
  // absence during the break adds a second. The greeting stays unread, so it returns after the
  // next loss, while the reports, closed by then, do not.
  EXPECT_EQ(read(false), std::pair(2, 1));
  comeBack([] {});
  EXPECT_EQ(read(true), std::pair(0, 1));
  comeBack([] {});
  EXPECT_EQ(read(true), std::pair(0, 0));
}

TEST_F(SlowLine, LeavesTheResultsOfADrillOpenAfterADoubleClick) {
  constexpr std::int32_t firstBoss = 13401;
  request(CorpsBossStartReq{firstBoss, 21});
  play(late);
  // Moves the server a day ahead, after which the results of the drill can be asked for. What
  // opens by itself meanwhile is cleared away.
  server.pass(server::secondsOfDay);
  play(2 * late);
  clear();
  for (int click = 1; click <= 2; ++click) {
    request(CorpsBossRewardInfoReq{});
    // The requests go out 0.2 seconds apart, so the second answer finds the window already opened
    // by the first and must leave it open.
    play(0.2);
  }
  play(2 * late);
  EXPECT_TRUE(isOpen<TeamYanxiJieSuanMod>());
}

TEST_F(SlowLine, ShowsNamesBeforeTheirHonors) {
  const double since = getTimerS();
  open(TeamMemberMod{});
  // Enough for one round trip of 1 second but not for two, so the window may not wait for a
  // request that follows from the first answer.
  play(late + 0.3);
  EXPECT_FALSE(the<Answers>().areAwaited(since));
}

TEST_F(SlowLine, KeepsWhatIsTypedUntilItIsAccepted) {
  const auto letter = [](const char* to) { return [to] { open(WriteEMailMod{to}); }; };
  const Act report = [this] { open(InformMod{borisId, "Boris"}); };
  const Act message = [this] {
    open(MessageBoardMod{});
    // The board needs its content before the button for a new message can be tapped; the text
    // itself is typed in a popup.
    play(3 * late);
    tap(getLang("team_new_message"));
  };
  struct Case {
    Act open;
    const char *hint, *send;
    // False for the letter to Nobody, which the server refuses.
    bool isAccepted = true;
  };
  for (const auto& [openIt, hint, send, isAccepted] :
       {Case{letter("Boris"), "mail_text_hint", "mail_send"},
        Case{letter("Nobody"), "mail_text_hint", "mail_send", false},
        Case{report, "friend_reportHint", "friend_sendReport"},
        Case{message, "team_message_hint", "team_send"}}) {
    SCOPED_TRACE(send);
    const auto openAgain = [&](double seconds) {
      // Closed separately, because clear() closes modules on two layers and the message editor is
      // a popup.
      closePopup("CorpsText");
      clear();
      openIt();
      play(seconds);
    };
    openAgain(3 * late);
    tap(getLang(hint));
    stage.type("Hello");
    tap(getLang(send));
    // Breaks the connection right after sending. The client cannot know whether the text was
    // accepted, so it has to offer it again.
    the<LoginManager>().relogin();  // the answer is lost
    ASSERT_TRUE(until([this] { return inGame(); }));
    play(3);
    openAgain(3 * late);
    EXPECT_TRUE(showing("Hello"));
    tap(getLang(send));
    // For the letters and the report this takes 0.1 + 0.5 = 0.6 seconds, so the answer is still
    // out. The text counts as sent for now, and the field shows its hint.
    openAgain(late / 2);  // before the answer
    EXPECT_TRUE(showing(getLang(hint)));
    play(2 * late);
    openAgain(late / 2);
    // After the answer, an accepted text is forgotten and the hint stays, whereas the refused one
    // is put back into the field.
    EXPECT_EQ(showing(getLang(hint)) != nullptr, isAccepted);
  }
}

TEST_F(SlowLine, SuggestsNoNameToANewPlayerWhoHasBegunToType) {
  the<LoginManager>().backToLogin(true);
  the<LoginManager>().login("clara");
  ASSERT_TRUE(until([] { return isOpen<NewPlayerMod>(); }));
  play(0.2);
  stage.type("Cla");
  // The suggested name arrives in this span, between "Cla" and "ra". Were it written into the
  // field, the result would not read "Clara".
  play(late + 0.5);
  stage.type("ra");
  EXPECT_TRUE(showing("Clara"));
}

TEST_F(SlowLine, LetsANewPlayerAcceptTheNameThatIsStillOnItsWay) {
  the<LoginManager>().backToLogin(true);
  the<LoginManager>().login("clara");
  ASSERT_TRUE(until([] { return isOpen<NewPlayerMod>(); }));
  play(0.2);
  // Pressed 0.2 seconds after the window opened, while the suggestion is still on its way, so the
  // field is empty. The consent has to be remembered until the name is there.
  stage.key(engine::Key::Enter);
  // Four delays leave room for the name to arrive and for the further trip that registers it.
  EXPECT_TRUE(until([] { return isOpen<MainMod>(); }, 4 * late));
}

}  // namespace
}  // namespace kite
