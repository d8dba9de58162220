/*
 * Times frames of the scrolling world map, empty and crowded, and checks that crossing it doesn't
 * leave memory behind. MapOnScreen logs in, switches to the world scene and lets four seconds
 * pass. After that every frame goes through frameAt, which moves the view, passes a thirtieth of a
 * second and draws.
 */
#include <malloc.h>

#include "bars.h"
#include "client.h"
#include "engine/window.h"
#include "kite/event/main/main.h"
#include "kite/kit/screen/module_manager.h"
#include "kite/kit/world_pixels.h"
#include "kite/manager/world/scene_manager.h"
#include "kite/manager/world/world_manager.h"
#include "kite/message/login/login.h"

// The world map while it scrolls: empty, crowded, and from one corner to the other.
namespace {

using namespace kite;

struct MapOnScreen : Client {
  MapOnScreen() {
    PlayerLoginRes record;
    record.playerData.numbers = {{"dengJi", 40}, {"zuoBiao", 50050}};
    receive(record);
    open(World{});
    open(MainMod{});
    the<WorldManager>().changeScene(WORLD_SCENE);
    view().lookAt(view().focus(), 0.6f, 0);
    play(4);
  }
  // Asks for the scene on each call, as changeScene replaces the one shown before.
  static engine::ZoomView& view() { return the<SceneManager>().getScene()->view(); }

  void crowd() {
    constexpr std::size_t objects = 200, marches = 100;
    MapViewPlayerRsp shown;
    auto& bases = shown.mapViewDataList;
    // Goes through the positions in order and keeps those in view, until there are 200. So crowd
    // must be called before the view moves away.
    for (std::int32_t pos = 30030; pos < 70070 && bases.size() < objects; ++pos) {
      if (!view().seen().contains(WorldUtil::numToPix(pos))) continue;
      bases.push_back(
          {pos, 20000000000 + pos, "Base " + std::to_string(pos), GameDef::TROOP_PLAYER});
    }
    // Needs at least 100 bases in view, one for each start. The targets are spread by steps of
    // seven: with 200 bases, march 0 goes to base 30 and march 30 to base 40.
    for (std::size_t i = 0; i < marches; ++i) {
      shown.xingJunList.push_back({.playerId = bases[i].playerId,
                                   .startPos = bases[i].pos,
                                   .targetPos = bases[(i * 7 + 30) % bases.size()].pos,
                                   .type = GameDef::TROOP_PLAYER,
                                   .remainTime = {50000},
                                   .totalTime = 100000});
    }
    receive(shown);
  }
  void frameAt(engine::Point focus) {
    view().lookAt(focus);
    pass(1.0 / 30);
    window->draw(stage);
  }

  std::string error;
  const std::unique_ptr<engine::Window> window = engine::Window::open({.headless = true}, error);
};

// Round and round. What comes into view is painted in the first round, which doesn't count.
void scroll(benchmark::State& state, MapOnScreen& map) {
  // 126 steps of 0.05 make 6.3, just over a full turn of 6.283.
  constexpr int framesOfRound = 126;
  const auto home = map.view().focus();
  float angle = 0;
  const auto next = [&] {
    // The angle runs on from the first round, so the timed frames keep to a circle that has been
    // painted.
    angle += 0.05f;
    map.frameAt(home + engine::Point{std::cos(angle), std::sin(angle)} * 120);
  };
  for (int i = 0; i < framesOfRound; ++i) next();
  for (auto _ : state) next();
}

void emptyMap(benchmark::State& state) {
  MapOnScreen map;
  scroll(state, map);
}
BENCHMARK(emptyMap)->Unit(benchmark::kMillisecond);

void crowdedMap(benchmark::State& state) {
  MapOnScreen map;
  map.crowd();
  scroll(state, map);
}
BENCHMARK(crowdedMap)->Unit(benchmark::kMillisecond);
const NoSlower crowded("A map with 200 objects and 100 marches", "crowdedMap", "the empty map",
                       "emptyMap", 2);
const Within crowdedFrame("A frame of that map", "crowdedMap", 33);

// Its "MB" is the memory after the crossing for each megabyte before it.
void crossedMap(benchmark::State& state) {
  constexpr int steps = 300;
  // Large blocks are mapped on their own and are missing from uordblks, so hblkhd is added.
  const auto held = [] { return double(mallinfo2().uordblks + mallinfo2().hblkhd); };
  for (auto _ : state) {
    MapOnScreen map;
    const auto from = WorldUtil::numToPix(5005), way = WorldUtil::numToPix(95095) - from;
    // Thirty frames in the first corner, so that what it needs is already part of the memory
    // before.
    for (int i = 0; i < steps / 10; ++i) map.frameAt(from);
    const double before = held();
    // Runs up to and including 300, so the last frame stands exactly in the other corner.
    for (int i = 0; i <= steps; ++i) map.frameAt(from + way * (float(i) / steps));
    // The display keeps unused pictures for 600 frames.
    for (int i = 0; i < 700; ++i) map.frameAt(from + way + engine::Point{float(i % 2), 0});
    state.counters["MB"] = held() / before;
  }
}
// One pass is the whole crossing. The bar reads the counter, not the time.
BENCHMARK(crossedMap)->Iterations(1)->Unit(benchmark::kMillisecond);
const NoLarger crossed("Memory after crossing the map, for each MB before", "crossedMap", 1.2);

}  // namespace
