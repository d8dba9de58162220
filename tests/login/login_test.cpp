/*
 * Plays the server's side of a login by hand and watches what LoginManager makes of it. The path
 * is login, an accepted connection, the role list, the player's record and at last
 * PlayerEnterMainRsp, which lets the main screen open; a test stops or strays at one of these
 * steps. LoginTest is itself the Client, so each test begins with a new one. Its diary gathers the
 * events it was told to hear, and reading empties it.
 */
#include <gtest/gtest.h>

#include "client.h"
#include "kite/data/resources.h"
#include "kite/event/event_name.h"
#include "kite/event/main/main.h"
#include "kite/event/role/role.h"
#include "kite/kit/screen/alert_manager.h"
#include "kite/kit/screen/module_manager.h"
#include "kite/kit/screen/popup.h"
#include "kite/manager/login/login_manager.h"
#include "kite/manager/login/new_player_probe.h"
#include "kite/manager/role/role_manager.h"
#include "kite/message/armory/ammo.h"
#include "kite/message/corps/corps.h"
#include "kite/message/error.h"
#include "kite/message/ship/battle_ship.h"
#include "kite/message/troop/formation.h"
#include "login/diary.h"
#include "login/screens.h"

namespace kite {
namespace {

const FetchRoleListRes roles{{{10000000001, "Anna", 0}, {10000000002, "Boris", 0}}};

struct LoginTest : testing::Test, Client {
  Diary diary;
  LoginManager& manager = the<LoginManager>();

  LoginTest() {
    standInForScreens();
    // Heard in all tests of the fixture, so an empty diary also means that no network error was
    // reported.
    diary.hear<EventName::NET_ERROR_REPORT>();
  }
  void connect() {
    manager.login("anna");
    server.accept();
  }
  void login(const std::string& serverVersion = "1") {
    connect();
    admit(serverVersion);
  }
  // Apart from connect because a relogin connects by itself and needs just these answers.
  void admit(const std::string& serverVersion) {
    receive(roles);
    receive(PlayerLoginRes{.serverVersion = serverVersion});
  }
};

TEST_F(LoginTest, TheFirstRoleLogsIn) {
  connect();
  EXPECT_EQ(sent<FetchRoleListReq>().size(), 1u);
  receive(roles);
  EXPECT_EQ(sent<PlayerLoginReq>().at(0).roleId, 10000000001);
  EXPECT_EQ(the<RoleManager>().getRoleName(), "Anna");
}

TEST_F(LoginTest, RoleListAndRecordHaveTenSecondsTogether) {
  connect();
  play(9);
  receive(roles);
  // The role list at 9 seconds doesn't start the count anew: 9.9 seconds are still in time, 10.1
  // are too many.
  play(0.9);
  EXPECT_EQ(diary.read(), "");
  play(0.2);
  EXPECT_EQ(diary.read(), "NET_ERROR_REPORT{type=0} ");
  EXPECT_FALSE(server.open());
}

TEST_F(LoginTest, ItWaitsForWhoeverStillLoads) {
  engine::Owner loader;
  the<EventManager>().addEventListener<EventName::LOGIN_IS_LOADING>(
      loader, [](auto& question) { question.yes = true; });
  connect();
  play(25);
  EXPECT_EQ(diary.read(), "");
  // Without the listener nobody says yes any more. The error comes by 30.1 seconds, which fits a
  // limit of ten seconds renewed at 10 and at 20.
  loader.silence();
  play(5.1);
  EXPECT_EQ(diary.read(), "NET_ERROR_REPORT{type=0} ");
}

TEST_F(LoginTest, ItEndsQuietlyWhereNobodyCanLogIn) {
  open(LoginMod{});
  for (const auto* answer : {"no role", "refused"}) {
    connect();
    if (answer == std::string("no role")) {
      receive(FetchRoleListRes{});
    } else {
      receive(ErrCodeNotify{Code::Maintenance});
    }
    EXPECT_FALSE(server.open());
    EXPECT_TRUE(sent<PlayerLoginReq>().empty());
    // Longer than the ten seconds allowed for a login, so the limit must have ended with the
    // attempt.
    play(20);
    EXPECT_EQ(diary.read(), "");
    EXPECT_TRUE(isOpen<LoginMod>());
  }
}

TEST_F(LoginTest, ManagersHaveTheRecordInTheOrderInWhichTheyNeedIt) {
  struct Buildings : BaseManager {
    std::int64_t queues = 0;
    // Starts at 1, so the 0 expected below proves both that the handler ran and that the loading
    // screen wasn't open yet.
    std::size_t loading = 1;
    void registerAll() override {
      on<PlayerLoginRes>([this] {
        queues = role().jianZaoDL;
        loading = isOpen<LoginLoadingMod>();
      });
    }
  };
  auto& buildings = game.add<Buildings>();
  game.start();
  connect();
  receive(roles);
  receive(PlayerLoginRes{.playerData = {{{"jianZaoDL", 2}}, {}}});
  EXPECT_EQ(buildings.queues, 2);
  EXPECT_EQ(buildings.loading, 0u);
  EXPECT_TRUE(isOpen<LoginLoadingMod>());
}

TEST_F(LoginTest, AServerThatChangedWantsANewStartUnlessThePlayerComesFromTheLoginScreen) {
  constexpr auto alert = "LoginManager:needBackToLogin";
  open(LoginMod{});
  login("A");
  EXPECT_TRUE(server.open());
  closeModule<LoginMod>();
  // The same version as before passes without the login screen. The "B" that follows differs, so
  // the connection ends and the alert opens.
  login("A");
  EXPECT_TRUE(server.open());
  login("B");
  EXPECT_FALSE(server.open());
  EXPECT_TRUE(the<Popups>().isOpen(alert));
  EXPECT_FALSE(isOpen<LoginLoadingMod>());
  closePopup(alert);
  open(LoginMod{});
  login("B");
  EXPECT_TRUE(server.open());
  // A relogin isn't the player's own choice, so a changed version is refused although the login
  // screen was opened before.
  manager.relogin();
  server.accept();
  admit("C");
  EXPECT_FALSE(server.open()) << "the login screen opened by itself";
  closePopup(alert);
  login("B");
  // With 0 the notice opens the alert and leaves the connection alone, with 1 it also ends it.
  receive(ClientUpdateNotify{"C", 0});
  EXPECT_TRUE(server.open() && the<Popups>().isOpen(alert));
  receive(ClientUpdateNotify{"C", 1});
  EXPECT_FALSE(server.open());
}

TEST_F(LoginTest, TheMainScreenWaitsForPicturesAndForTheServer) {
  login();
  // The two conditions are met in both orders: here the server is first and the pictures follow,
  // below it is the other way round.
  receive(PlayerEnterMainRsp{});
  EXPECT_FALSE(isOpen<MainMod>());
  play(2);
  EXPECT_TRUE(isOpen<MainMod>());

  manager.backToLogin(false);
  login();
  play(2);
  EXPECT_FALSE(isOpen<MainMod>());
  // A popup left from before must be gone once the main screen opens.
  ask({.name = "stale", .text = "?"});
  receive(PlayerEnterMainRsp{});
  EXPECT_TRUE(isOpen<MainMod>());
  EXPECT_FALSE(the<Popups>().isOpen("stale"));

  // The defense names a piece of ammunition, which must be known by then.
  const auto placeOf = [&](std::uint32_t opcode) {
    // An opcode that was never sent gives the end of the list, so the comparison below fails if
    // the ammunition was not asked for.
    return std::ranges::find(server.sent, opcode, &Framer::Frame::opcode);
  };
  EXPECT_TRUE(placeOf(opcodeOf<AmmoInfoReq>()) < placeOf(opcodeOf<WeaponDefInfoReq>()));
}

TEST_F(LoginTest, WithNothingToPreloadTheBarFillsAtOnce) {
  replaceConfig("ResPreLoadCfg",
                R"({{type = 1, path = "nowhere"}, {type = 3, path = "main/bars"}})");
  diary.hear<EventName::LOGIN_PRELOAD_PERCENT>();
  login();
  play(1);
  // One step straight to 99, and no event for each row of the table.
  EXPECT_EQ(diary.read(), "LOGIN_PRELOAD_PERCENT{percent=99.000000} ");
  // Loads the usual tables again, so that the replaced one doesn't reach later tests.
  useResources("res");
}

TEST_F(LoginTest, AChangeBeforeTheRecordIsIgnored) {
  diary.hear<EventName::MAIN_ROLELEVEL_CHANGE>();
  connect();
  receive(roles);
  // The roles are known here but the record isn't, so the change has nothing to apply to and must
  // neither be announced nor kept.
  receive(PlayerAttrNotify{{{8, 40}}});
  EXPECT_EQ(diary.read(), "");
  EXPECT_NE(role().dengJi, 40);
}

TEST_F(LoginTest, TheProbeForANewAccountTellsOnceOrGivesUp) {
  std::string told;
  const auto probe = [&] {
    // The answer may be empty, which means that nobody could tell.
    the<NewPlayerProbe>().isNewPlayerReq("anna", [&](auto isNew) {
      told += !isNew ? "unknown" : *isNew ? "new" : "old";
    });
  };
  probe();
  // A refused connection is tried again within 0.6 seconds, and the question is still sent only
  // once.
  server.drop("refused");
  play(0.6);
  server.accept();
  EXPECT_EQ(sent<IsNewPlayerReq>().size(), 1u);
  receive(IsNewPlayerRsp{1});
  play(30);
  EXPECT_EQ(std::exchange(told, ""), "new");
  EXPECT_FALSE(server.open());

  // This time nobody accepts. After 19 seconds it still tries, and by 49 it has given up and told
  // so once.
  probe();
  play(19);
  EXPECT_EQ(told, "");
  play(30);
  EXPECT_EQ(told, "unknown");
}

TEST_F(LoginTest, TheLogLeavesTheDeviceOnlyInABuildThatNamesAnAddress) {
  receive(CheatNotify{1, 1});
  EXPECT_EQ(server.address, "server:1");
  // Until an address is set, a CheatNotify makes no new connection, and server.address stays that
  // of the game.
  settings.REMOTE_LOG_ADDR = "logs:9";
  receive(CheatNotify{1, 1});
  EXPECT_EQ(server.address, "logs:9");
}

TEST_F(LoginTest, ANewRoleMeetsItsOwnScreenFirst) {
  connect();
  // The 1 marks a role that is new, where the roles of the other tests have 0.
  receive(FetchRoleListRes{{{10000000003, "", 1}}});
  receive(PlayerLoginRes{});
  play(2);
  receive(PlayerEnterMainRsp{});
  EXPECT_TRUE(isOpen<NewPlayerMod>());
  EXPECT_FALSE(isOpen<MainMod>());
}

TEST_F(LoginTest, TheBarFollowsTheAnswersInWhateverOrderTheyCome) {
  diary.hear<EventName::LOGIN_UPDATE_PERCENT>();
  connect();
  receive(roles);
  receive(PlayerLoginRes{.playerData = {{{"junTuanId", 5}}, {}}});
  play(1);
  receive(ShipFleetInfoRsp{});
  receive(CorpsInfoRsp{});
  receive(PlayerEnterMainRsp{});
  receive(ShipFleetInfoRsp{});  // comes too late to count
  // The corps answer comes second but reports the smaller number, so a percentage belongs to its
  // answer and not to how many have come. Four answers make three entries, as the last one follows
  // the 100.
  EXPECT_EQ(diary.read(),
            "LOGIN_UPDATE_PERCENT{tips=\"Loading...\", percent=99.833333} "
            "LOGIN_UPDATE_PERCENT{tips=\"Loading...\", percent=99.166667} "
            "LOGIN_UPDATE_PERCENT{tips=\"Loading...\", percent=100.000000} ");
}

TEST_F(LoginTest, ALogoutEndsTheLoadingForGood) {
  login();
  play(0.05);
  manager.logout();
  // Forgets what was sent before, so whatever turns up in the next two seconds would come from a
  // loading that outlived the logout.
  server.sent.clear();
  play(2);
  EXPECT_TRUE(server.sent.empty());
  login();
  receive(PlayerEnterMainRsp{});
  play(2);
  EXPECT_TRUE(isOpen<MainMod>());
}

TEST_F(LoginTest, TheServerChosenLastIsThereAfterARestart) {
  manager.setCurServer(
      {.id = 2, .name = "The \"North\"", .server = "north", .port = 7, .area_id = 9});
  {
    Client restarted;
    // The storage must be lent before the start, so that the new manager finds what the first one
    // saved.
    restarted.game.lend(*storage);
    restarted.game.add<LoginManager>();
    restarted.game.start();
    the<LoginManager>().login("anna");
    EXPECT_EQ(restarted.server.address, "north:7");
    // The double quotes in the name come back as single ones.
    EXPECT_EQ(the<LoginManager>().getCurServer().name, "The 'North'");
  }
}

TEST_F(LoginTest, AServerThatHasMovedOrGoneLocksNobodyOut) {
  const ServerCfg listed = *config<ServerCfg>().begin();
  // One id is still listed but has another address, the other is not listed. Both must lead to the
  // first server of the table.
  for (const std::int32_t id : {listed.id, 99}) {
    manager.setCurServer({.id = id, .name = listed.name, .server = "formerly", .port = 7});
    open(LoginMod{});
    EXPECT_EQ(describe(manager.getCurServer()), describe(listed)) << id;
    // Closes the screen so that the next round opens it anew, which is when the chosen server is
    // checked.
    the<ModuleManager>().disposeModule("LoginMod");
  }
}

TEST_F(LoginTest, ARoleOfAnotherServerIsSomebodyElse) {
  login();
  auto& player = the<RoleManager>();
  EXPECT_EQ(player.getRoleName(), "Anna");
  manager.setCurServer({.id = 2});
  // The same role id under another server must not bring back the name remembered for the first
  // one.
  player.setRoleId(roles.roleList[0].roleId);
  EXPECT_EQ(player.getRoleName(), "");
}

}  // namespace
}  // namespace kite
