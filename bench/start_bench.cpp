#include <gtest/gtest.h>
#include <spawn.h>
#include <sys/wait.h>

#include <chrono>
#include <filesystem>
#include <fstream>

#include "bars.h"
#include "engine/temporary_folder.h"
#include "engine/window.h"
#include "road.h"

// What a player waits for before the game begins, and the memory that it takes.
namespace {

// Plays a tour in a process of its own. Answers the most memory it held, in megabytes; 0: it
// failed.
double playTour(const std::string& script) {
  const TemporaryFolder folder;
  std::string game = std::filesystem::read_symlink("/proc/self/exe").parent_path() / "../game";
  std::string words[] = {game, "--tour", folder / "start.tour", "--pictures", folder.path};
  std::ofstream(words[2]) << script;
  std::vector<char*> arguments;
  for (auto& word : words) arguments.push_back(word.data());
  arguments.push_back(nullptr);
  pid_t process = 0;
  if (posix_spawn(&process, game.c_str(), nullptr, nullptr, arguments.data(), environ)) return 0;
  // Asked while it runs: the figure at its end would include the memory of this process.
  double most = 0;
  int status = 0;
  for (; waitpid(process, &status, WNOHANG) == 0; usleep(1000)) {
    std::ifstream lines("/proc/" + std::to_string(process) + "/status");
    for (std::string word; lines >> word;)
      if (word == "VmHWM:") lines >> most;
  }
  return status == 0 ? most / 1024 : 0;
}

void startProcess(benchmark::State& state) {
  for (auto _ : state)
    if (playTour("wait START\npicture login\n") == 0) return state.SkipWithError("no login screen");
}
BENCHMARK(startProcess)->Unit(benchmark::kMillisecond)->UseRealTime()->Iterations(3);
const Within start("From the start to a picture of the login", "startProcess", 1000);

// The very first start, during which stand-in players are made. A tour has none, so this adds what
// a server does for them before the first picture.
void startWithStandIns(benchmark::State& state) {
  const engine::Clock clock;
  for (auto _ : state) {
    const TemporaryFolder folder;
    server::Server(clock, {.file = folder / "world", .hasStandIns = true}).poll();
    if (playTour("wait START\npicture login\n") == 0) return state.SkipWithError("no login screen");
  }
}
BENCHMARK(startWithStandIns)->Unit(benchmark::kMillisecond)->UseRealTime()->Iterations(3);
const NoSlower populated("The start with stand-in players", "startWithStandIns", "without them",
                         "startProcess", 1.5);

void mainMemory(benchmark::State& state) {
  for (auto _ : state) {
    state.counters["MB"] = playTour(
        "wait START\ntap Account name\ntype falcon\ntap START\nwait TAKE COMMAND\nwait 1\n"
        "tap TAKE COMMAND\nwait Command Center\nwait 1\npicture main\n");
  }
}
BENCHMARK(mainMemory)->Unit(benchmark::kMillisecond)->Iterations(1);
const NoLarger memory("Memory at the main screen, with the server", "mainMemory", 150);

// Every frame is drawn, and takes its thirtieth of a second or as much longer as it needs.
void loginToMain(benchmark::State& state) {
  using Clock = std::chrono::steady_clock;
  for (auto _ : state) {
    std::string error;
    const auto window = engine::Window::open({.headless = true}, error);
    kite::Road road;
    window->draw(road.stage);
    kite::the<kite::LoginManager>().login("anna");
    double seconds = 0;
    while (!road.inGame() && seconds < 10) {
      const auto began = Clock::now();
      const double before = road.clock.seconds();
      road.frame();
      window->draw(road.stage);
      seconds += std::max(road.clock.seconds() - before,
                          std::chrono::duration<double>(Clock::now() - began).count());
    }
    state.SetIterationTime(seconds);
  }
}
BENCHMARK(loginToMain)->Unit(benchmark::kMillisecond)->UseManualTime()->Iterations(3);
constexpr double loadList = 4 * 30;  // its requests leave 30 ms apart
const Within login("From the login tap to the main screen", "loginToMain", loadList + 500);

}  // namespace
