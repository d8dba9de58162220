#pragma once
#include "app/managers.h"
#include "engine/audio.h"
#include "engine/screen.h"
#include "engine/settings.h"
#include "engine/storage.h"
#include "kite/event/event_name.h"
#include "kite/event/login/login.h"
#include "kite/event/main/main.h"
#include "kite/kit/screen/module_manager.h"
#include "kite/kit/text/lang.h"
#include "kite/manager/login/login_manager.h"
#include "kite/message/role/naming.h"
#include "line.h"
#include "sdk/sdk_stand_in.h"
#include "server/phone.h"

namespace kite {

// A whole client without a window, and the local server that it reaches over the loopback, on a
// line that may be bad. Both live on one clock. Anna has an account and a name.
struct Road : Screen {
  server::LocalServer server;
  engine::Settings settings{.port = server->port()};
  std::string notice;
  std::unique_ptr<engine::Storage> storage = engine::Storage::open({}, notice);
  std::unique_ptr<engine::Audio> audio = engine::Audio::open(true);
  sdk::SDKStandIn sdk{"tester"};
  Line line;
  Game game{stage, line.over(server.network)};

  Road() {
    game.lend(settings);
    game.lend(*storage);
    game.lend(*audio);
    game.lend<sdk::SDKManager>(sdk);
    app::addManagers(game);
    game.start();
    server::Phone anna(server, "anna");
    anna.ask(NamingReq{"Anna"}).get<NamingRsp>();
    open(WaitMod{});
    open(LoginMod{});
  }
  void frame() {
    const double dt = line.connecting() ? 0 : 1 / 30.0;
    if (dt == 0) usleep(200);
    server.pass(dt);
    line.pass(dt);
    pass(dt);
  }
  template <class Condition>
  bool until(Condition condition, double seconds = 100) {
    const double end = clock.seconds() + seconds;
    while (!condition() && clock.seconds() < end) frame();
    return condition();
  }
  void play(double seconds) {
    until([] { return false; }, seconds);
  }
  bool isWaiting() {
    return showing(getLang("common_oneMoment")) || showing(getLang("login_reconnecting"));
  }
  bool inGame() {
    return isOpen<MainMod>() && isOpen<World>() && the<Net>().isConnected() && !isWaiting();
  }
  // The player reads what went wrong, and a button that leads back into the game.
  bool isTold() { return isOpen<NetErrorMod>() && showing(getLang("login_retry")) && !isWaiting(); }
};

}  // namespace kite
