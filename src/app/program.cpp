#include "app/program.h"

#include <chrono>
#include <csignal>
#include <cstdio>
#include <filesystem>
#include <fstream>
#include <set>
#include <thread>

#include "app/device.h"
#include "app/tour.h"
#include "engine/voice.h"
#include "kite/core/random.h"
#include "kite/data/resources.h"
#include "kite/event/event_name.h"
#include "kite/kit/screen/cover.h"
#include "kite/kit/screen/module_manager.h"
#include "kite/kit/text/lang.h"
#include "kite/manager/service/console/console_manager.h"
#include "kite/message/service/cheat.h"
#include "look/app_icon.h"
#include "look/sheet.h"
#include "server/days.h"
#include "server/main/guide.h"
#include "server/server.h"

namespace app {
namespace {

constexpr double frameTime = 1.0 / 30;
constexpr double longestFrame = 0.25;  // after a pause the game goes on, it does not catch up
constexpr double longestPause = 1;     // between two frames, whatever the console asks for

constexpr auto firstDevice = "first";
constexpr int firstFreePort = 1024;  // those before it need special rights

volatile std::sig_atomic_t isAskedToStop = 0;

// Tours begin on Monday, 4 January 2027, at 10:00 local time.
engine::Clock clockFor(const Options& options) {
  constexpr std::int32_t monday = 20822;
  static_assert(server::weekdayOf(monday) == 1);
  if (options.tour.empty()) return engine::Clock();
  return engine::Clock(engine::Clock::Mode::Manual,
                       server::timeOn(monday, 10 * server::secondsOfHour));
}

std::string inFolder(const std::string& folder, const char* file) {
  return folder.empty() ? "" : folder + "/" + file;
}

server::Server::Settings serverSettings(int port, const std::string& folder) {
  return {port, inFolder(folder, "world.db"), inFolder(folder, "server.txt"), true};
}

void sleep(double seconds) {
  if (seconds > 0) std::this_thread::sleep_for(std::chrono::duration<double>(seconds));
}

}  // namespace

// In the order in which they need each other.
struct Program::Parts {
  explicit Parts(const Options& options) : settings(options.settings), clock(clockFor(options)) {}

  engine::Settings settings;
  engine::Clock clock;
  std::unique_ptr<engine::Audio> audio;
  std::unique_ptr<server::Server> server;
  std::unique_ptr<engine::Window> window;
  std::map<std::string, std::unique_ptr<Device>> devices;
  Device* shown = nullptr;
  double lastFrame = clock.seconds();
  bool isClosed = false, isInScript = false;
  // The screens that a tour reached, and those that its step "open" opened without a way to them.
  std::set<std::string_view> reached, opened;

  void startServer() {
    auto wanted = serverSettings(settings.port, settings.writable);
    wanted.hasStandIns = !clock.manual();  // a tour asks for them
    server = std::make_unique<server::Server>(clock, wanted);
    if (!clock.manual()) server->change(server::guideNewcomers);
    settings.port = server->port();
  }
  // Starts the device of this name, unless it runs already.
  void show(const std::string& name) {
    if (!devices.contains(name)) {
      engine::Settings own = settings;
      if (!devices.empty() && !own.writable.empty()) {
        own.writable += "/device" + std::to_string(devices.size());
        std::filesystem::create_directories(own.writable);
      }
      devices[name] = std::make_unique<Device>(own, clock, window->points(), *audio,
                                               [this] { return server ? server->poll() : 0; });
    }
    shown = devices.at(name).get();
    shown->makeCurrent();
    if (!clock.manual()) shown->allowGreetings();
  }
  void frame(double dt) {
    for (const auto& [name, device] : devices) {
      device->makeCurrent();
      device->stage().frame(dt);
    }
    shown->makeCurrent();
  }
  void noteScreens() {
    for (const auto& [name, row] : kite::moduleTable())
      if (!opened.contains(name) && kite::the<kite::ModuleManager>().isOpen(name))
        reached.insert(name);
  }
};

Program::Program(Options options) : _options(std::move(options)) {}

// A test compares the screens that all tours have reached with those that there are.
Program::~Program() {
  if (!_parts || _parts->reached.empty() || !std::filesystem::is_directory(_options.pictures))
    return;
  std::string names;
  for (const auto name : _parts->reached) names.append(name) += '\n';
  const auto tour = std::filesystem::path(_options.tour).stem().string();
  std::ofstream(_options.pictures + "/" + tour + ".screens") << names;
}

std::string Program::start() {
  _parts = std::make_unique<Parts>(_options);
  Parts& p = *_parts;
  kite::useResources(p.settings.resources);
  if (p.settings.port == 0) {
    p.startServer();
    if (p.settings.port == 0) return "The local game server could not start: no port is free.";
  }
  std::string error;
  p.window = engine::Window::open({.title = "Kite",
                                   .headless = _options.headless,
                                   .height = _options.height,
                                   .icon = look::appIcon()},
                                  error);
  if (!p.window) return error;
  p.audio = engine::Audio::open(_options.headless);
  p.show(firstDevice);
  p.window->onNotice(
      [&p](engine::Window::Notice notice) { p.shown->application().onNotice(notice); });
  return {};
}

void Program::frame(double dt) {
  _parts->frame(dt);
  _parts->window->draw(_parts->shown->stage());
}

// A tour's frames take no time; a player's take theirs, and hear the window.
void Program::step() {
  Parts& p = *_parts;
  auto* console = kite::Game::current().find<kite::ConsoleManager>();
  const double length = console ? 1 / console->host.framesPerSecond : frameTime;
  const double scale = console ? console->host.timeScale : 1;
  if (console)
    std::tie(console->host.pictureBytes, console->host.pictureCount) =
        p.window->pictureBytesAndCount();
  if (p.clock.manual()) {
    p.clock.advance(length);
    p.frame(length * scale);
    p.noteScreens();
  } else {
    p.window->setLeastHeight(kite::isWindowOpen() ? p.shown->stage().size().height : 0);
    p.isClosed |= !p.window->input(p.shown->stage()) || p.shown->application().isOver();
    const double now = p.clock.seconds();
    frame(std::min(now - std::exchange(p.lastFrame, now), longestFrame) * scale);
    sleep(std::min(length, longestPause) - (p.clock.seconds() - now));
  }
  // A script of the console plays frames itself, so it can only begin between two.
  if (!console || console->host.scripts.empty() || std::exchange(p.isInScript, true)) return;
  const std::string script = std::move(console->host.scripts.front());
  console->host.scripts.pop_front();
  if (std::string error; !newTour()->play(script, error)) engine::logLine("Console: " + error);
  p.isInScript = false;
}

int Program::play() {
  while (!_parts->isClosed) step();
  return 0;
}

std::unique_ptr<Tour> Program::guide() {
  kite::seedRandom(1);  // a tour meets the same luck each time
  return newTour();
}

std::unique_ptr<Tour> Program::newTour() {
  Parts& p = *_parts;
  auto step = [this] { this->step(); };
  auto picture = [&p, &folder = _options.pictures](const std::string& name) {
    p.window->draw(p.shown->stage());
    std::filesystem::create_directories(folder);
    return p.window->save(folder + "/" + name + ".png");
  };
  auto tour = std::make_unique<Tour>(Tour::World{p.shown->stage(), step, picture});
  // The server goes away and comes back, with all it knew.
  tour->addStep("server", [&p](const std::string& what) {
    if (what == "stop")
      p.server = nullptr;
    else if (what == "guides")
      return p.server->change(server::guideNewcomers) == 0;
    else
      p.startServer();
    return true;
  });
  tour->addStep("client", [&p](const std::string& what) {
    if (what == "restart") p.shown->restart();
    return what == "restart";
  });
  tour->addStep("greetings", [&p](const std::string&) {
    p.shown->allowGreetings();
    return true;
  });
  // As the first step of a tour it gives the first client its name.
  tour->addStep("as", [&p, &tour = *tour, began = p.clock.seconds()](const std::string& name) {
    if (p.clock.seconds() == began && p.devices.contains(firstDevice)) {
      auto first = p.devices.extract(firstDevice);
      first.key() = name;
      p.devices.insert(std::move(first));
    }
    p.show(name);
    tour.playOn(p.shown->stage());
    return true;
  });
  // What the phone's services answer to an operation from now on.
  tour->addStep("sdk", [&p](const std::string& line) {
    const auto space = line.find(' ');
    p.shown->sdk().answers[line.substr(0, space)] =
        space == line.npos ? "" : line.substr(space + 1);
    return true;
  });
  // Stands in for the microphone from now on: a steady tone, or no microphone at all.
  tour->addStep("microphone", [&p](const std::string& what) {
    engine::useTestMicrophone(what == "tone" ? p.settings.writable + "/tone.raw" : "");
    return what == "tone" || what == "none";
  });
  // Breaks the chat's connection, or waits for it. It is made in the background, in real time.
  tour->addStep("chat", [step](const std::string& what) {
    auto& chat = kite::the<kite::ChatNet>();
    if (what == "cut") {
      chat.close();
      kite::dispatchEvent(kite::EventName::NET_CONNECT_CLOSED{"cut"}, kite::ChatNet::channel);
      return true;
    }
    const auto isUp = [&] {
      return chat.isConnected() && kite::the<kite::ChatReportNet>().isConnected();
    };
    for (int frames = 0; frames < 600 && !isUp(); ++frames) {
      sleep(0.002);
      step();
    }
    step();
    return what == "connected" && isUp();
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
    kite::the<kite::ModuleManager>().close("RoleLevelChangeMod");  // it would be in every picture
    return sent;
  });
  // A window by its module name, for those that no way leads to yet.
  tour->addStep("open", [&p](const std::string& moduleName) {
    if (const auto* row = kite::the<kite::ModuleManager>().getModuleCfg(moduleName))
      p.opened.insert(row->moduleName);
    kite::the<kite::ModuleManager>().open(moduleName);
    return kite::the<kite::ModuleManager>().isOpen(moduleName);
  });
  // Every widget on one sheet, over everything else.
  tour->addStep("widgets", [&p](const std::string&) {
    p.shown->stage().root().add(
        look::widgetSheet()->setSize(p.shown->stage().size())->setAnchor(0, 0), 1);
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
  std::error_code failure;
  std::filesystem::create_directories(_options.pictures, failure);
  if (failure) {
    std::fprintf(stderr, "The folder %s can't be made: %s\n", _options.pictures.c_str(),
                 failure.message().c_str());
    return 2;
  }
  std::string error = pictureWithoutLook(*script);
  const bool played = error.empty() && guide()->play(*script, error);
  for (const auto& key : kite::missingTexts()) error += "There is no text " + key + "\n";
  if (played && error.empty()) return 0;
  p.window->draw(p.shown->stage());
  p.window->save(_options.pictures + "/failed.png");
  std::fprintf(stderr, "%s: %s", _options.tour.c_str(), error.c_str());
  return 1;
}

int runServer(int port, const std::string& folder) {
  engine::Clock clock;
  server::Server server(clock, serverSettings(port, folder));
  if (server.port() == 0) {
    std::fprintf(stderr, "The server can't listen on port %d. %s\n", port,
                 port < firstFreePort ? "Choose one from 1024 on; the others belong to the system."
                                      : "Is it in use?");
    return 1;
  }
  server.change(server::guideNewcomers);
  for (const int signal : {SIGINT, SIGTERM}) std::signal(signal, [](int) { isAskedToStop = 1; });
  std::printf("The game server listens on port %d, for this machine only.\n", server.port());
  std::fflush(stdout);
  while (!isAskedToStop)
    if (server.poll() == 0) sleep(0.01);
  return 0;
}

}  // namespace app
