#include "app/program.h"

#include <chrono>
#include <cstdio>
#include <filesystem>
#include <thread>

#include "app/app_manager.h"
#include "app/managers.h"
#include "app/tour.h"
#include "engine/audio.h"
#include "engine/files.h"
#include "engine/log.h"
#include "engine/storage.h"
#include "kite/core/random.h"
#include "kite/data/resources.h"
#include "kite/game/game.h"
#include "kite/kit/screen/module_manager.h"
#include "kite/kit/screen/tips_word_manager.h"
#include "kite/kit/text/lang.h"
#include "kite/message/service/cheat.h"
#include "look/sheet.h"
#include "sdk/sdk_stand_in.h"
#include "server/server.h"

namespace app {
namespace {

constexpr double frameTime = 1.0 / 30;
constexpr double longestFrame = 0.25;  // after a pause the game goes on, it does not catch up

std::string deviceName(engine::Storage& storage) {
  if (storage.text("deviceId").empty())
    storage.setText("deviceId",
                    std::to_string(std::chrono::system_clock::now().time_since_epoch().count()));
  return storage.text("deviceId");
}

std::string inFolder(const std::string& folder, const char* file) {
  return folder.empty() ? "" : folder + "/" + file;
}

server::Server::Settings serverSettings(int port, const std::string& folder) {
  return {port, inFolder(folder, "world.db"), inFolder(folder, "server.txt")};
}

void sleep(double seconds) {
  if (seconds > 0) std::this_thread::sleep_for(std::chrono::duration<double>(seconds));
}

}  // namespace

// In the order in which they need each other.
struct Program::Parts {
  explicit Parts(const Options& options)
      : settings(options.settings),
        clock(options.tour.empty() ? engine::Clock::Mode::Running : engine::Clock::Mode::Manual),
        files(settings.resources, settings.writable),
        storage(engine::Storage::open(inFolder(settings.writable, "storage.db"), notice)),
        audio(engine::Audio::open(options.headless)),
        phone(deviceName(*storage)) {}

  engine::Settings settings;
  engine::Clock clock;
  engine::Files files;
  std::string notice;
  std::unique_ptr<engine::Storage> storage;
  std::unique_ptr<engine::Audio> audio;
  sdk::SDKStandIn phone;
  std::unique_ptr<server::Server> server;
  engine::Network network;
  std::unique_ptr<engine::Window> window;
  std::unique_ptr<engine::Stage> stage;
  std::unique_ptr<kite::Game> game;
  std::unique_ptr<AppManager> application;
  engine::Owner owner;

  void startServer() {
    server =
        std::make_unique<server::Server>(clock, serverSettings(settings.port, settings.writable));
    settings.port = server->port();
  }
  void startClient() {
    game = std::make_unique<kite::Game>(
        *stage, [this](const std::string& host, int port, engine::Socket::Handlers handlers) {
          return engine::Socket::connect(network, host, port, std::move(handlers));
        });
    game->lend(settings);
    game->lend(files);
    game->lend(*storage);
    game->lend(*audio);
    game->lend<sdk::SDKManager>(phone);
    addManagers(*game);
    game->start();
    application = std::make_unique<AppManager>();
    application->run();
  }
  // Only what it has written to the device remains.
  void restartClient() {
    application = nullptr;
    game = nullptr;
    stage->root().removeChildren();
    storage = nullptr;
    storage = engine::Storage::open(inFolder(settings.writable, "storage.db"), notice);
    startClient();
  }
};

Program::Program(Options options) : _options(std::move(options)) {}
Program::~Program() = default;

std::string Program::start() {
  _parts = std::make_unique<Parts>(_options);
  Parts& p = *_parts;
  kite::useResources(p.settings.resources);
  if (!p.notice.empty()) engine::logLine(p.notice);
  if (p.settings.port == 0) {
    p.startServer();
    if (p.settings.port == 0) return "The local game server could not start: no port is free.";
  }
  std::string error;
  p.window = engine::Window::open(
      {.title = "Kite", .headless = _options.headless, .height = _options.height}, error);
  if (!p.window) return error;
  p.stage = std::make_unique<engine::Stage>(p.clock, p.window->points());
  // Phases of a frame that are not the engine's own: Network here, Timers by the game.
  p.stage->every(engine::Phase::Network, p.owner, [&p](double) {
    // What one side sends may be answered at once by the other; a script waits for silence.
    int rounds = p.clock.manual() ? 100 : 1;
    while (rounds-- > 0 && (p.server ? p.server->poll() : 0) + p.network.poll() > 0) {
    }
  });
  p.startClient();
  p.window->onNotice([&p](engine::Window::Notice notice) { p.application->onNotice(notice); });
  if (!p.notice.empty()) kite::the<kite::TipsWordManager>().showWord(p.notice);
  return {};
}

void Program::frame(double dt) {
  _parts->stage->frame(dt);
  _parts->window->draw(*_parts->stage);
}

int Program::play() {
  Parts& p = *_parts;
  double last = p.clock.seconds();
  while (p.window->input(*p.stage)) {
    const double now = p.clock.seconds();
    frame(std::min(now - last, longestFrame));
    last = now;
    sleep(frameTime - (p.clock.seconds() - now));
  }
  return 0;
}

std::unique_ptr<Tour> Program::guide() {
  Parts& p = *_parts;
  kite::seedRandom(1);  // a tour meets the same luck each time
  auto step = [&p] {
    p.clock.advance(frameTime);
    p.stage->frame(frameTime);
  };
  auto picture = [&p, &folder = _options.pictures](const std::string& name) {
    p.window->draw(*p.stage);
    std::filesystem::create_directories(folder);
    return p.window->save(folder + "/" + name + ".png");
  };
  auto tour = std::make_unique<Tour>(Tour::World{*p.stage, step, picture});
  // The server goes away and comes back, with all it knew.
  tour->addStep("server", [&p](const std::string& what) {
    if (what == "stop")
      p.server = nullptr;
    else
      p.startServer();
    return true;
  });
  tour->addStep("client", [&p](const std::string& what) {
    if (what == "restart") p.restartClient();
    return what == "restart";
  });
  // Seconds in which nothing is drawn, as on a phone that sleeps.
  tour->addStep("sleep", [&p, step](const std::string& seconds) {
    p.clock.advance(std::atof(seconds.c_str()));
    step();
    return true;
  });
  // A line of the developer console; only checked builds answer it.
  tour->addStep("cheat", [step](const std::string& line) {
    const bool sent = kite::request(kite::CheatReq{line});
    step();
    return sent;
  });
  // A window by its module name, for those that no way leads to yet.
  tour->addStep("open", [](const std::string& moduleName) {
    kite::the<kite::ModuleManager>().open(moduleName);
    return kite::the<kite::ModuleManager>().isOpen(moduleName);
  });
  // Every widget on one sheet, over everything else.
  tour->addStep("widgets", [&p](const std::string&) {
    p.stage->root().add(look::widgetSheet()->setSize(p.stage->size())->setAnchor(0, 0), 1);
    return true;
  });
  return tour;
}

int Program::tour() {
  Parts& p = *_parts;
  const auto script = engine::readFile(_options.tour);
  if (!script) {
    std::fprintf(stderr, "There is no tour %s\n", _options.tour.c_str());
    return 2;
  }
  std::string error;
  const bool played = guide()->play(*script, error);
  for (const auto& key : kite::missingTexts()) error += "There is no text " + key + "\n";
  if (played && error.empty()) return 0;
  p.window->draw(*p.stage);
  p.window->save(_options.pictures + "/failed.png");
  std::fprintf(stderr, "%s: %s", _options.tour.c_str(), error.c_str());
  return 1;
}

int runServer(int port, const std::string& folder) {
  engine::Clock clock;
  server::Server server(clock, serverSettings(port, folder));
  if (server.port() == 0) return 1;
  std::printf("The game server listens on port %d\n", server.port());
  std::fflush(stdout);
  for (;;)
    if (server.poll() == 0) sleep(0.01);
}

}  // namespace app
