/*
 * Runs the game as a window for a player, as a scripted tour or as a bare server. Program::start()
 * builds the Parts in the order in which they need each other, and play() then calls step() until
 * the window is closed. One clock drives both server and devices: it follows real time for a
 * player and is moved by hand in a tour, which makes tours repeatable. Several devices can run at
 * once, but only the shown one is drawn and hears the window. runServer() needs none of this and
 * has its own loop.
 */
#include "app/program.h"

#include <chrono>
#include <csignal>
#include <cstdio>
#include <filesystem>
#include <fstream>
#include <thread>

#include "app/program_parts.h"
#include "app/tour.h"
#include "kite/core/random.h"
#include "kite/data/resources.h"
#include "kite/kit/screen/cover.h"
#include "kite/kit/screen/module_manager.h"
#include "kite/kit/text/lang.h"
#include "kite/manager/service/console/console_manager.h"
#include "look/app_icon.h"
#include "server/days.h"
#include "server/main/guide.h"

namespace app {
namespace {

constexpr double frameTime = 1.0 / 30;
constexpr double longestFrame = 0.25;  // after a pause the game goes on, it does not catch up
constexpr double longestPause = 1;     // between two frames, whatever the console asks for

constexpr int firstFreePort = 1024;  // those before it need special rights

// The signal handler does nothing but set this flag, since little else is allowed there; the loop
// of runServer() looks at it.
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
  // An empty folder gives an empty path instead of "/world.db" at the root of the disk.
  return folder.empty() ? "" : folder + "/" + file;
}

server::Server::Settings serverSettings(int port, const std::string& folder) {
  return {port, inFolder(folder, "world.db"), inFolder(folder, "server.txt"), true};
}

}  // namespace

void sleep(double seconds) {
  // A frame that took too long asks for a negative time, which means no wait.
  if (seconds > 0) std::this_thread::sleep_for(std::chrono::duration<double>(seconds));
}

Program::Parts::Parts(const Options& options)
    : settings(options.settings), clock(clockFor(options)) {}

void Program::Parts::startServer() {
  auto wanted = serverSettings(settings.port, settings.writable);
  wanted.hasStandIns = !clock.manual();  // a tour asks for them
  server = std::make_unique<server::Server>(clock, wanted);
  if (!clock.manual()) server->change(server::guideNewcomers);
  // The port that the server really got goes back into the settings, from which show() copies it
  // for each device. It is 0 if the server could not listen, and start() checks for that.
  settings.port = server->port();
}

void Program::Parts::show(const std::string& name) {
  if (!devices.contains(name)) {
    engine::Settings own = settings;
    // The first device uses the folder itself, the next ones "/device1", "/device2" and so on
    // inside it, so that their storages stay apart.
    if (!devices.empty() && !own.writable.empty()) {
      own.writable += "/device" + std::to_string(devices.size());
      std::filesystem::create_directories(own.writable);
    }
    // With --connect there is no local server, and the callback then reports that nothing was
    // done.
    devices[name] = std::make_unique<Device>(own, clock, window->points(), *audio,
                                             [this] { return server ? server->poll() : 0; });
  }
  shown = devices.at(name).get();
  shown->makeCurrent();
  if (!clock.manual()) shown->allowGreetings();
}

void Program::Parts::frame(double dt) {
  for (const auto& [name, device] : devices) {
    device->makeCurrent();
    device->stage().frame(dt);
  }
  // The loop leaves the last device in order of name current. What follows a frame, such as
  // noteScreens(), has to meet the shown one.
  shown->makeCurrent();
}

void Program::Parts::noteScreens() {
  for (const auto& [name, row] : kite::moduleTable())
    if (!opened.contains(name) && kite::the<kite::ModuleManager>().isOpen(name))
      reached.insert(name);
}

Program::Program(Options options) : _options(std::move(options)) {}

// A test compares the screens that all tours have reached with those that there are.
Program::~Program() {
  // Only the steps of a tour fill the set, so a player's game writes nothing here. It is also
  // empty when start() was not reached or failed early.
  if (!_parts || _parts->reached.empty() || !std::filesystem::is_directory(_options.pictures))
    return;
  std::string names;
  for (const auto name : _parts->reached) names.append(name) += '\n';
  // A tour "tours/shop.txt" writes "shop.screens" into the pictures folder, with one name on each
  // line.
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
  // The callback looks up the shown device when the notice comes, so it follows a later change by
  // show().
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
    // This is the frame of Parts, which draws nothing; a tour's steps are spared the cost of a
    // picture.
    p.frame(length * scale);
    p.noteScreens();
  } else {
    p.window->setLeastHeight(kite::isWindowOpen() ? p.shown->stage().size().height : 0);
    // The window's input is read in every step, even once the flag is set, and nothing resets the
    // flag.
    p.isClosed |= !p.window->input(p.shown->stage()) || p.shown->application().isOver();
    const double now = p.clock.seconds();
    // The time since the last frame counts, up to the limit: 0.04 s passes as it is, while 5 s on
    // a suspended machine become 0.25 s. The console's scale is applied after the limit.
    frame(std::min(now - std::exchange(p.lastFrame, now), longestFrame) * scale);
    // Only the rest of the frame is slept: at 30 frames a second, 0.010 s of work leaves about
    // 0.023 s.
    sleep(std::min(length, longestPause) - (p.clock.seconds() - now));
  }
  // A script of the console plays frames itself, so it can only begin between two.
  if (!console || console->host.scripts.empty() || std::exchange(p.isInScript, true)) return;
  // The flag was set by the condition above, which gets that far only when a script waits. A step
  // taken while the script plays therefore returns early and starts no second one.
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
  auto tour = newTour();
  tour->watchTaps();
  return tour;
}

// Returns 2 when the tour can't begin, 1 when it fails and 0 when it succeeds.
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
  // Each tap is judged before the next thing is done, so the last one needs something after it.
  const bool played = error.empty() && guide()->play(*script + "\nsleep 0", error);
  // A text that is missing fails the tour even if each of its steps went well.
  for (const auto& key : kite::missingTexts()) error += "There is no text " + key + "\n";
  if (played && error.empty()) return 0;
  // Steps of a tour don't draw, so the window is drawn once more before it is saved; the picture
  // then shows where the tour stopped.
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
  const auto stop = [](int) { isAskedToStop = 1; };
  for (const int signal : {SIGINT, SIGTERM}) std::signal(signal, stop);
  // signal() returns the handler that was there before. If hang-ups were ignored, that is put
  // back, and the server outlives its terminal.
  if (std::signal(SIGHUP, stop) == SIG_IGN) std::signal(SIGHUP, SIG_IGN);  // started by "nohup"
  std::printf("The game server listens on port %d, for this machine only.\n", server.port());
  // Output to a pipe or file is held in a buffer, and the loop below may run for days before that
  // is written.
  std::fflush(stdout);
  // The short sleep comes only when there was nothing to do, so a busy server answers without
  // delay and an idle one uses little of the processor.
  while (!isAskedToStop)
    if (server.poll() == 0) sleep(0.01);
  return 0;
}

}  // namespace app
