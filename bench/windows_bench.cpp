#include <ctime>

#include "bars.h"
#include "engine/window.h"
#include "road.h"

// Opens every window there is, each for the first time, and draws all frames.
namespace {

using namespace kite;

// Time that others take from the processor doesn't count.
double processorSeconds() {
  timespec used{};
  clock_gettime(CLOCK_THREAD_CPUTIME_ID, &used);
  return double(used.tv_sec) + double(used.tv_nsec) / 1e9;
}

class Visitor : Road {
 public:
  Visitor() {
    server.change(server::Phone(server, "anna").id, [](auto& anna) { anna.role.dengJi = 60; });
    the<LoginManager>().login("anna");
    until([this] { return inGame(); });
    watch(2);
  }
  // The longest frame of its first second.
  double visit(std::string_view window) {
    const double began = processorSeconds();
    the<ModuleManager>().open(window);
    const double longest = processorSeconds() - began + watch(1);
    the<ModuleManager>().disposeAllModules({typeName<MainMod>(), typeName<World>()});
    watch(0.5);
    return longest;
  }

 private:
  double watch(double seconds) {
    double longest = 0;
    for (const double end = clock.seconds() + seconds; clock.seconds() < end;) {
      const double began = processorSeconds();
      frame();
      _window->draw(stage);
      longest = std::max(longest, processorSeconds() - began);
    }
    return longest;
  }

  std::string _error;
  const std::unique_ptr<engine::Window> _window = engine::Window::open({.headless = true}, _error);
};

void openWindows(benchmark::State& state) {
  for (auto _ : state) {
    Visitor visitor;
    double longest = 0;
    for (const auto& [name, row] : moduleTable()) {
      if (row.onLayer != FRAME_LAYER || !row.exitClose) continue;
      double seconds = visitor.visit(name);
      // What else the machine does only ever adds time.
      if (seconds > longest) seconds = std::min(seconds, Visitor().visit(name));
      if (seconds <= longest) continue;
      longest = seconds;
      state.SetLabel(std::string(name));
    }
    state.SetIterationTime(longest);
  }
}
BENCHMARK(openWindows)
    ->Unit(benchmark::kMillisecond)
    ->UseManualTime()
    ->Iterations(1)
    ->Repetitions(1);
const Within opening("The longest frame while a window opens", "openWindows", 100);

}  // namespace
