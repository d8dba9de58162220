#include <benchmark/benchmark.h>

#include "client.h"
#include "engine/window.h"
#include "kite/event/main.h"
#include "kite/kit/module_manager.h"
#include "main/town.h"

// The main screen over a base of 40 buildings that scrolls all the time. A frame's logic has to
// stay below 1 ms, and 30 frames a second below a third of the time, drawing in memory included.
namespace {

struct MainScreen : kite::Client {
  MainScreen() {
    kite::the<kite::SceneManager>().setBuildings(kite::town(40));
    kite::open(kite::MainMod{});
    kite::open(kite::World{});
    play(1);
  }
  void frame() {
    auto& view = kite::the<kite::SceneManager>().getScene()->view();
    _turn += 0.02f;
    view.lookAt({960 + 500 * std::cos(_turn), 760 + 160 * std::sin(_turn)});
    pass(1.0 / 30);
  }

 private:
  float _turn = 0;
};

void mainLogic(benchmark::State& state) {
  MainScreen screen;
  for (auto _ : state) screen.frame();
}
BENCHMARK(mainLogic)->Unit(benchmark::kMicrosecond);

void mainFrame(benchmark::State& state) {
  std::string error;
  auto window = engine::Window::open({.headless = true}, error);
  MainScreen screen;
  for (auto _ : state) {
    screen.frame();
    window->draw(screen.stage);
  }
}
BENCHMARK(mainFrame)->Unit(benchmark::kMicrosecond);

}  // namespace
