/*
 * Checks when windows open that the server, not the player, has caused: they wait until nothing
 * else occupies the player, are dropped once they have lost their point, and come back after a
 * restart if they were not read. The fixture logs a client in and opens the main screen; a test
 * then feeds it server messages, lets time pass with play and looks at which windows are open.
 * What is unread lives in the client's storage, so a restart is played by copying that storage
 * into a new Client before it logs in.
 */
#include <gtest/gtest.h>

#include "client.h"
#include "kite/event/activity/sign_in.h"
#include "kite/event/bag/bag.h"
#include "kite/event/chat/chat.h"
#include "kite/event/city/city.h"
#include "kite/event/corps/corps.h"
#include "kite/event/corps/drill.h"
#include "kite/event/login/login.h"
#include "kite/event/main/main.h"
#include "kite/event/main/notices.h"
#include "kite/event/war/capital_war.h"
#include "kite/kit/screen/module_manager.h"
#include "kite/manager/activity/greetings.h"
#include "kite/manager/campaign/fight_manager.h"
#include "kite/manager/main/guide_manager.h"
#include "kite/message/activity/activity.h"
#include "kite/message/activity/services.h"
#include "kite/message/city/city_war.h"
#include "kite/message/corps/joining.h"
#include "kite/message/corps/news.h"
#include "kite/message/login/local_server.h"
#include "kite/message/login/login.h"
#include "kite/message/main/notices.h"
#include "kite/message/war/capital_war.h"
#include "kite/rule/activity/ids.h"
#include "kite/rule/world/tile_map.h"

// Windows that open by themselves.
namespace kite {
namespace {

struct FreeMoment : testing::Test, Client {
  FreeMoment() { enter(*this); }
  // Static, so that a test can log in a second client the same way. A corpsId of 0 stands for a
  // player without a corps. The guideId of -1 leaves no guide running, since a running one would
  // hold back the windows under test.
  static void enter(Client& client, std::int64_t corpsId = 5) {
    client.receive(PlayerLoginRes{
        .playerData = {{{"jueSeId", 7}, {"junTuanId", corpsId}, {"junTuanPos", 1}}, {}},
        .guideId = -1});
    open(MainMod{});
    client.play(1);
  }
};

TEST_F(FreeMoment, IsWhatWindowsThatNobodyAskedForWaitFor) {
  struct Case {
    std::string_view window;
    std::function<void()> comes;
  };
  const Case windows[] = {
      {typeName<TeamInvitedMod>(), [this] { receive(CorpsInviteNotify{.corpsId = 3}); }},
      {typeName<TeamCallMod>(), [this] { receive(CorpsCallNotify{"Boris", "To me!", 1}); }},
      {typeName<ControlCityGetMod>(), [this] { receive(CityWarArmyAssemblyNotify{300101}); }},
      {typeName<TeamYanxiNoticeMod>(), [this] { receive(CorpsBossAssemblyNotify{1}); }},
      {typeName<OffLineMod>(), [this] { receive(OfflineStatDataRsp{.tie = 5}); }},
      {typeName<CapitalWarSettlementMod>(),
       [this] { receive(CityCapitalSettlementRsp{.state = 1}); }},
  };
  // A bare node, there only to give the stage something that can hold the focus.
  const auto page = engine::make<engine::Node>();
  stage.root().add(page);
  const std::pair<const char*, std::function<void(bool isOn)>> deeds[] = {
      {"a battle", [](bool isOn) { the<FightManager>().setDrawing(isOn); }},
      {"a lesson",
       [](bool isOn) { the<GuideManager>().saveCurGuideId(isOn ? 3 : GuideManager::none); }},
      {"typing", [&](bool isOn) { isOn ? stage.focus(page.get(), {}) : stage.blur(page.get()); }},
      {"a window", [](bool isOn) { isOn ? open(BagMod{}) : closeModule<BagMod>(); }},
  };
  const auto isShown = [](std::string_view name) { return the<ModuleManager>().isOpen(name); };
  for (std::size_t i = 0; i < std::size(windows); ++i) {
    // The deeds are dealt out in turn: windows 0 to 3 get one each, and windows 4 and 5 get the
    // battle and the lesson again. Reordering either table changes the pairs.
    const auto& [deed, does] = deeds[i % std::size(deeds)];
    const auto& [window, comes] = windows[i];
    SCOPED_TRACE(std::string(window) + " during " + deed);
    does(true);
    comes();
    play(2);
    EXPECT_FALSE(isShown(window));
    does(false);
    play(1);
    EXPECT_TRUE(isShown(window));
    // An open window is itself one of the things that others wait for, so it must be gone before
    // the next round.
    the<ModuleManager>().close(window);
  }
}

TEST_F(FreeMoment, BringsNothingOverWhatLiesAboveTheWindowThatItBelongsTo) {
  struct Case {
    std::string_view below, window;
    std::function<void()> comes;
    bool isLater = true;  // it opens in the next free moment
  };
  const Case cases[] = {
      {"CreateTeamMod", "TeamMod", [this] { receive(CorpsApplyPassedNotify{}); }},
      {"JTChapterMod", "TeamYanxiNoticeMod", [this] { receive(CorpsBossAssemblyNotify{1}); }},
      {"TeamMod", "JoinTeamMod",
       [this] {
         receive(ActStateNotify{{.id = GameDef::ACTIVITY_JOINTEAM_ID, .status = 1, .num = 1}});
       },
       false},
  };
  auto& modules = the<ModuleManager>();
  for (const auto& [below, window, comes, isLater] : cases) {
    modules.open(below);
    open(BagMod{});
    comes();
    play(1);
    EXPECT_FALSE(modules.isOpen(window)) << window;
    // Takes away the bag and also the window below it, so whatever opens now does so over the main
    // screen. The first two windows still come then, while JoinTeamMod is given up along with
    // TeamMod.
    modules.closeAllModuleOnLayers({FRAME_LAYER});
    play(1);
    EXPECT_EQ(modules.isOpen(window), isLater) << window;
    // Empties both layers, so that a window brought by this case can't hold back or pass for one
    // of the next.
    modules.closeAllModuleOnLayers({FRAME_LAYER, ALERT_LAYER});
  }
}

// Their windows would lead to the list of all corps.
TEST_F(FreeMoment, BringsNothingOfACorpsToWhoeverHasLeftIt) {
  enter(*this, 0);
  open(CreateTeamMod{});
  receive(CorpsApplyPassedNotify{});
  receive(CorpsBossAssemblyNotify{1});
  receive(CorpsBossRewardInfoRsp{.endedAt = 1});
  play(1);
  // It was open before the messages came, so this expects both that it has closed and that none of
  // the three messages has brought it back.
  EXPECT_FALSE(isOpen<CreateTeamMod>());
}

TEST_F(FreeMoment, BringsNothingThatThePlayerHasOpenedMeanwhile) {
  for (const bool isSeen : {false, true}) {
    open(BagMod{});
    receive(CorpsCallNotify{"Boris", "To me!", 1});
    if (isSeen) open(TeamCallMod{});
    // If isSeen is false this finds nothing to close, and that must not count as having seen the
    // call.
    closeModule<TeamCallMod>();
    closeModule<BagMod>();
    play(1);
    EXPECT_EQ(isOpen<TeamCallMod>(), !isSeen);
    closeModule<TeamCallMod>();
  }
}

TEST_F(FreeMoment, BringsTheResultsOfEachCityWarOnce) {
  const auto shown = [this] {
    play(1);
    return isOpen<CityBattleRewardMod>();
  };
  open(BagMod{});
  // Two results wait, one for each map, so two windows come and a third doesn't, although the loop
  // below delivers the same newer result twice.
  for (const auto map : {WorldMap, CrossServerMap}) receive(CityRewardInfoRsp{.type = map});
  closeModule<BagMod>();
  for (const int unread : {2, 1}) {
    EXPECT_TRUE(shown()) << unread;
    // The next war ends in front of its window, and the server tells that until it is claimed.
    receive(CityRewardInfoRsp{.type = WorldMap, .openTimes = 1});
    closeModule<CityBattleRewardMod>();
  }
  EXPECT_FALSE(shown());
}

TEST_F(FreeMoment, BringsTheReportsOfTwoAbsencesOneAfterTheOther) {
  open(BagMod{});
  for (const int iron : {51, 52}) receive(OfflineStatDataRsp{.tie = iron});
  closeModule<BagMod>();
  // Each report keeps its own figure and they come in order of arrival. If the second had
  // overwritten the first, 51 would not be found.
  for (const int iron : {51, 52}) {
    play(1);
    EXPECT_TRUE(showing(std::to_string(iron)));
    closeModule<OffLineMod>();
  }
}

TEST_F(FreeMoment, BringsWhatComesAtEachLoginUntilThePlayerHasReadIt) {
  struct Case {
    std::string_view window;
    std::function<void(Client&, int)> comes;
  };
  const Case cases[] = {
      {typeName<CityBattleRewardMod>(),
       [](Client& phone, int war) { phone.receive(CityRewardInfoRsp{.openTimes = war}); }},
      {typeName<CapitalWarSettlementMod>(),
       [](Client& phone, int war) {
         phone.receive(CityCapitalSettlementRsp{.state = 1, .endedAt = war});
       }},
      {typeName<TeamYanxiJieSuanMod>(),
       [](Client& phone, int war) { phone.receive(CorpsBossRewardInfoRsp{.endedAt = war}); }},
      {typeName<HolidayActivityAlertMod>(),
       [](Client& phone, int day) {
         // The number picks the day here, so 1 given again is the same day, 101, and 2 is the day
         // after.
         setServerTime(86400 * (100 + day));
         the<Greetings>().enable();
         phone.receive(ActStateListRsp{});
         phone.receive(ActFestivalRsp{.id = 1});
       }},
  };
  for (const auto& [window, comes] : cases) {
    // Number 1 opens at the first login, but the connection drops before the window closes, so it
    // opens again at the second. Closed properly there, it stays away at the third login, and
    // number 2 counts as new at the fourth.
    for (const auto& [number, opens, isLost] :
         {std::tuple(1, true, true), {1, true, false}, {1, false, false}, {2, true, false}}) {
      Client phone;  // the program has ended meanwhile
      for (const auto& key : storage->keys()) phone.storage->setText(key, storage->text(key));
      enter(phone);
      comes(phone, number);
      phone.play(2);
      EXPECT_EQ(the<ModuleManager>().isOpen(window), opens) << window << " " << number;
      // Must come before the close below, because a window that closes without a connection
      // doesn't count as read.
      if (isLost) phone.server.drop("");
      the<ModuleManager>().close(window);
      for (const auto& key : phone.storage->keys()) storage->setText(key, phone.storage->text(key));
    }
  }
}

TEST_F(FreeMoment, BringsNewResultsInPlaceOfThoseThatAreOpen) {
  // The second result arrives while the window with the first is still open, and its text must
  // replace the other. A single close then leaves nothing waiting, which shows that it wasn't
  // queued as well.
  for (const int won : {1, 0}) {
    receive(CorpsBossRewardInfoRsp{.result = won});
    play(1);
    EXPECT_TRUE(showing(getLang(won ? "team_yanxi_33" : "team_yanxi_34")));
  }
  closeModule<TeamYanxiJieSuanMod>();
  play(1);
  EXPECT_FALSE(isOpen<TeamYanxiJieSuanMod>());
}

TEST_F(FreeMoment, LetsNoTapAcceptWhatHasJustOpened) {
  receive(CorpsKickoutNotify{});
  receive(CorpsInviteNotify{.corpsId = 3});
  for (const std::size_t joins : {0, 1}) {
    // The first tap comes 0.1 seconds after the window opened and sends nothing. The second, half
    // a second later on the same button, sends one request.
    play(joins == 0 ? 0.1 : 0.5);
    ASSERT_TRUE(isOpen<TeamInvitedMod>());
    tap(getLang("member_join"));
    EXPECT_EQ(sent<ApplyInviteReq>().size(), joins);
  }
  EXPECT_TRUE(isOpen<TeamInvitedMod>()) << "the request may be lost";
}

TEST_F(FreeMoment, LetsNoTapMeetAGreetingThatHasJustOpened) {
  setServerTime(86400 * 100);
  the<Greetings>().enable();
  receive(ActStateListRsp{});
  receive(ActFestivalRsp{.id = 1});
  // Steps by single frames, for at most 3 seconds, so that the first tap falls right after the
  // window appears. One long play could use up the time during which taps are ignored.
  for (int frames = 0; frames < 90 && !isOpen<HolidayActivityAlertMod>(); ++frames) play(1.0 / 30);
  ASSERT_TRUE(isOpen<HolidayActivityAlertMod>());
  for (const bool isOpenStill : {true, false}) {
    tap(stage.root().find("close")->toScreen({20, 20}));
    ASSERT_EQ(isOpen<HolidayActivityAlertMod>(), isOpenStill);
    play(0.5);
  }
}

TEST_F(FreeMoment, BringsNoLineOfTheChatThatIsOldByThen) {
  open(ChatNoticeMod{});
  for (const double wait : {10, 60}) {
    // The number becomes part of the text, as in "Said 10.000000", so a line left over from the
    // first round can't be taken for the second.
    const std::string words = "Said " + std::to_string(wait);
    ChatMessage line;
    line.contentInfo = {.msg = words, .sendTime = std::int64_t(getServerTime())};
    open(BagMod{});
    dispatchEvent(EventName::CHAT_SHOW_DANMU{std::make_shared<ChatMessage>(line)});
    play(wait);
    closeModule<BagMod>();
    play(1);
    // The 30 only tells the two waits apart, 10 being shown and 60 not. It is not a measured
    // limit.
    EXPECT_EQ(showing("[World] System: " + words) != nullptr, wait < 30) << wait;
  }
}

TEST_F(FreeMoment, BringsEachWarningOfTheServer) {
  closeModule<MainMod>();
  open(LoginLoadingMod{});
  receive(ServerWarningNotify{Code::PartLost});
  EXPECT_TRUE(sent<PartLostShownReq>().empty()) << "it would go with the loading screen";
  closeModule<LoginLoadingMod>();
  open(MainMod{});
  open(BagMod{});
  for (const auto code : {Code::NotSaved, Code::PartLost}) receive(ServerWarningNotify{code});
  closeModule<BagMod>();
  for (const auto code : {Code::NotSaved, Code::PartLost}) {
    play(1);
    EXPECT_TRUE(showing(getLang("error_" + std::to_string(code))));
    // Confirming one warning makes way for the next, so the loop depends on their coming in the
    // order in which they arrived.
    tap(getLang("common_sure"));
  }
}

TEST_F(FreeMoment, BringsNoInvitationFromBeforeThePlayerJoined) {
  receive(CorpsInviteNotify{.corpsId = 3});
  Client next;
  for (const auto& key : storage->keys()) next.storage->setText(key, storage->text(key));
  // The invitation is copied over as unread, but it came from corps 3, and the player logs in as a
  // member of just that corps.
  enter(next, 3);
  EXPECT_FALSE(isOpen<TeamInvitedMod>());
}

TEST_F(FreeMoment, BringsAnInvitationThatAnEarlierVersionHasStored) {
  Client next;
  // Key and text are written out by hand instead of being produced by the current code, so a
  // change to the stored form that could no longer read this table, trailing commas included,
  // would fail here.
  next.storage->setText("UnreadCorpsInviteNotify0", R"({[1] = {["corpsId"] = 3,},})");
  enter(next, 0);
  EXPECT_TRUE(isOpen<TeamInvitedMod>());
}

TEST_F(FreeMoment, BringsBackWhatThePlayerHadNotReadWhenTheProgramEnded) {
  receive(CorpsInviteNotify{.corpsId = 3});
  receive(OfflineStatDataRsp{.tie = 5, .enemys = {"Boris"}});
  // Opens the invitation without closing it. Merely having been on the screen doesn't make it
  // read, so it counts among the two that the next client has to bring.
  play(1);
  EXPECT_TRUE(isOpen<TeamInvitedMod>());
  for (const int unread : {2, 0}) {
    Client next;
    for (const auto& key : storage->keys()) next.storage->setText(key, storage->text(key));
    enter(next);
    int read = 0;
    // Three rounds for two windows, so that one which came a second time would make the sum too
    // large. Closing the layer is what marks a window as read.
    for (int times = 0; times < 3; ++times) {
      read += isOpen<TeamInvitedMod>() + isOpen<OffLineMod>();
      the<ModuleManager>().closeAllModuleOnLayers({FRAME_LAYER});
      next.play(1);
    }
    EXPECT_EQ(read, unread);
    // Emptied first, since copying alone would keep the keys that the next client has removed, and
    // both windows would come again.
    for (const auto& key : storage->keys()) storage->remove(key);
    for (const auto& key : next.storage->keys()) storage->setText(key, next.storage->text(key));
  }
}

}  // namespace
}  // namespace kite
