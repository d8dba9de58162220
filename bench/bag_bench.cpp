/*
 * Times a bag in three ways: its first opening, a change to one place, and a frame that is still
 * or scrolls. Player fills the bag through the same message a server would send, and draws into a
 * headless window. openBag makes a new Player in each pass, while the other cases keep one and
 * warm it up before the loop.
 */
#include "bars.h"
#include "client.h"
#include "engine/window.h"
#include "kite/event/bag/bag.h"
#include "kite/kit/screen/module_manager.h"
#include "kite/manager/bag/bag_manager.h"

// A bag of 2,000 places, drawn in memory. Opening it has to fit into a frame, and a change has to
// cost what it costs in a bag that shows all of its rows.
namespace {

using namespace kite;

class Player : public Client {
 public:
  explicit Player(std::int32_t places) {
    std::vector<std::int32_t> items;
    for (const auto& row : config<DaoJbiaoCfg>())
      if (row.type > 0) items.push_back(row.id);
    // Places count from 1 and go round the items: with three items, place 1 gets items[1] and
    // place 3 gets items[0]. At least one row must have a positive type, as the modulo divides by
    // the size.
    BagInfoRsp bag;
    for (std::int32_t pos = 1; pos <= places; ++pos)
      bag.baseBagList.push_back(
          {.pos = pos, .itemId = items[std::size_t(pos) % items.size()], .count = pos});
    receive(bag);
  }
  void frame() {
    pass(1.0 / 30);
    _window->draw(stage);
  }
  // The count rises with each call, so no two notifications carry the same value and each one is a
  // real change.
  void change() {
    receive(BagChangeNotify{.baseBagList = {{.pos = 1, .itemId = 24000110, .count = ++_count}}});
    frame();
  }

 private:
  // Stands before the window, whose initializer passes it on by reference.
  std::string _error;
  std::unique_ptr<engine::Window> _window = engine::Window::open({.headless = true}, _error);
  std::int64_t _count = 0;
};

// For the first time: nothing of it has been painted before.
void openBag(benchmark::State& state) {
  for (auto _ : state) {
    state.PauseTiming();
    auto player = std::make_unique<Player>(2000);
    player->frame();
    state.ResumeTiming();
    open(BagMod{});
    player->frame();
    state.PauseTiming();
    player = nullptr;
    state.ResumeTiming();
  }
}

void changeOf(benchmark::State& state, std::int32_t places) {
  Player player(places);
  open(BagMod{});
  player.frame();
  for (auto _ : state) player.change();
}
void changeInLargeBag(benchmark::State& state) { changeOf(state, 2000); }
void changeInSmallBag(benchmark::State& state) { changeOf(state, 10); }

void frameOfBag(benchmark::State& state, float scrolled) {
  Player player(2000);
  open(BagMod{});
  // Sixty frames outside the clock, so that painting the bag for the first time doesn't count.
  for (int frame = 0; frame < 60; ++frame) player.frame();
  int frames = 0;
  // The wheel turns round every 100 frames, which keeps the list moving: frames 1 to 99 scroll by
  // -7, frames 100 to 199 by 7.
  for (auto _ : state) {
    if (scrolled != 0)
      player.stage.wheel({320, 500}, {0, ++frames / 100 % 2 ? scrolled : -scrolled});
    player.frame();
  }
}
void stillBag(benchmark::State& state) { frameOfBag(state, 0); }
void scrollingBag(benchmark::State& state) { frameOfBag(state, 7); }

BENCHMARK(stillBag);
BENCHMARK(scrollingBag);
const Faster still("A frame in which nothing changes", "stillBag", "one that scrolls",
                   "scrollingBag", 10);

BENCHMARK(openBag);
BENCHMARK(changeInLargeBag);
BENCHMARK(changeInSmallBag);
const Within opening("A bag of 2,000 places opens", "openBag", 33);
const NoSlower change("A change in a bag of 2,000 places", "changeInLargeBag",
                      "in one of the rows in view", "changeInSmallBag", 1.5);

}  // namespace
