#include <gtest/gtest.h>

#include "app/managers.h"
#include "engine/screen.h"
#include "engine/settings.h"
#include "engine/storage.h"
#include "kite/event/event_name.h"
#include "kite/event/login.h"
#include "kite/kit/alert_manager.h"
#include "kite/kit/module_manager.h"
#include "kite/manager/login_manager.h"
#include "kite/manager/role_manager.h"
#include "kite/message/naming.h"
#include "login/screens.h"
#include "sdk/sdk_stand_in.h"
#include "server/phone.h"

// The whole road, against the local server.
namespace kite {
namespace {

// A client without a window that reaches the server over the loopback.
struct Road : testing::Test, Screen {
  server::LocalServer server;
  engine::Settings settings{.port = server->port()};
  std::string notice;
  std::unique_ptr<engine::Storage> storage = engine::Storage::open({}, notice);
  sdk::SDKStandIn sdk{"tester"};
  Game game{stage, [this](const std::string& host, int port, engine::Socket::Handlers handlers) {
              return engine::Socket::connect(server.network, host, port, std::move(handlers));
            }};
  int received = 0;
  engine::Owner owner;

  Road() {
    game.lend(settings);
    game.lend(*storage);
    game.lend<sdk::SDKManager>(sdk);
    app::addManagers(game);
    game.start();
    standInForScreens();
    the<EventManager>().addEventListener<EventName::NET_RECEIVED>(owner, [this] { ++received; });
    server::Phone anna(server, "anna");
    anna.ask(NamingReq{"Anna"}).get<NamingRsp>();
    open(LoginMod{});
  }
  void frame() {
    // Names are looked up in the background, in real time.
    const double dt = the<Net>().isConnected() ? 1 / 30.0 : 0;
    if (dt == 0) usleep(200);
    server.pass(dt);
    pass(dt);
  }
  template <class Condition>
  bool until(Condition condition) {
    for (int frames = 0; frames < 30000 && !condition(); ++frames) frame();
    return condition();
  }
};

TEST_F(Road, LeadsToTheMainScreenWhereverTheConnectionBreaks) {
  bool whole = false;
  for (int messages = 0; !whole; ++messages) {
    received = 0;
    the<LoginManager>().login("anna");
    ASSERT_TRUE(until([&] { return received >= messages || isOpen<MainMod>(); })) << messages;
    whole = isOpen<MainMod>();
    server.restart();
    settings.port = server->port();
    ASSERT_TRUE(until([] { return isOpen<NetErrorMod>(); })) << messages;
    the<LoginManager>().backToLogin(false);
    EXPECT_TRUE(isOpen<LoginMod>());
    EXPECT_FALSE(isOpen<NetErrorMod>() || isOpen<MainMod>() || isOpen<LoginLoadingMod>());

    the<LoginManager>().login("anna");
    ASSERT_TRUE(until([] { return isOpen<MainMod>(); })) << messages;
    EXPECT_TRUE(isOpen<World>());
    EXPECT_FALSE(isOpen<LoginMod>() || isOpen<LoginLoadingMod>() || isOpen<NetErrorMod>());
    EXPECT_EQ(the<RoleManager>().getRoleName(), "Anna");
    EXPECT_NEAR(getServerTime(), server.clock.seconds(), 1);
    the<LoginManager>().backToLogin(false);
  }
  EXPECT_GT(received, 35);
}

}  // namespace
}  // namespace kite
