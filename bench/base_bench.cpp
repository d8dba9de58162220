/*
 * Times the logic of a busy base, without drawing it. LargeBase writes a table of places, logs in
 * with buildings that match it, adds the orders and opens the main screen and the world. After
 * that each frame brings one changed resource and passes a thirtieth of a second.
 */
#include "bars.h"
#include "client.h"
#include "kite/config/table.h"
#include "kite/event/main/main.h"
#include "kite/kit/screen/module_manager.h"
#include "kite/message/armory/armory.h"
#include "kite/message/login/login.h"
#include "kite/message/role/role.h"
#include "look/scenery/base.h"

// A base of 60 buildings and 20 orders that run, whose resources change all the time.
namespace {

using namespace kite;

struct LargeBase : Client {
  LargeBase() {
    constexpr int buildings = 60, orders = 20;
    const auto& plots = look::basePlots();
    std::string places = "{";
    PlayerLoginRes record;
    record.playerData.numbers = {{"jianZaoDL", 9}, {"dengJi", 40}};
    // Ids run from 101 to 160, in the table and in the record alike, and the plots are used again
    // from the start when they run out. Every seventh building from the second on has time left: i
    // = 1, 8 and so on to 57, nine in all.
    for (int i = 0; i < buildings; ++i) {
      const auto& at = plots[std::size_t(i) % plots.size()].at;
      const std::string id = std::to_string(101 + i);
      places += "[" + id + "] = {type = 2, coordinate = {" + std::to_string(int(at.x)) + ", " +
                std::to_string(int(at.y)) + "}},";
      record.buildData.push_back(
          {.id = 101 + i, .type = i == 0 ? 1 : 2, .lv = 20, .leftTime = {i % 7 == 1 ? 5000 : 0}});
    }
    replaceConfig("JianZhuCfg", places + "}");
    receive(record);
    ProducerInfoRsp made;
    // The orders alternate between buildings 102 and 103, ten for each.
    for (int i = 0; i < orders; ++i)
      made.unitArray.push_back({102 + i % 2, i + 1, 11010001, 5, 1, {4000}, 5000});
    receive(made);
    open(MainMod{});
    open(World{});
    play(1);
  }
  ~LargeBase() { replaceConfig("JianZhuCfg", "{}"); }
  void frame() {
    constexpr std::int32_t iron = 26;
    // A new amount each time, so that no frame repeats the value before it.
    receive(PlayerAttrNotify{{{iron, ++_iron}}});
    pass(1.0 / 30);
  }

 private:
  std::int64_t _iron = 0;
};

void baseLogic(benchmark::State& state) {
  LargeBase base;
  for (auto _ : state) base.frame();
}
BENCHMARK(baseLogic)->Unit(benchmark::kMicrosecond);
const Within logic("60 buildings and 20 orders: logic", "baseLogic", 2);

}  // namespace
