/*
 * Times the main screen while the view circles over the base, once as logic alone and once with
 * the drawing in memory. The buildings are set before the main screen and the world open, and a
 * second passes before any frame counts.
 */
#include "bars.h"
#include "client.h"
#include "engine/window.h"
#include "kite/event/main/main.h"
#include "kite/kit/screen/module_manager.h"
#include "main/town.h"

// The main screen over a base of 40 buildings that scrolls all the time.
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
    // A round takes about 314 frames. The view moves on an ellipse, from 460 to 1460 across and
    // from 600 to 920 in height.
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
const Within logic("The main screen scrolls: logic", "mainLogic", 1);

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
const Within frame("The main screen scrolls: drawn in memory", "mainFrame", 11);

}  // namespace
