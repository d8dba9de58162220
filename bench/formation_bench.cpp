/*
 * Times the formation editor for a player who owns a lot: the automatic fill alone, the first
 * opening, and frames in which the formation changes, with and without the unit picker. Veteran
 * replaces the tables of units and officers by generated ones, receives matching messages and
 * fills the troop before anything is timed. Its openEditor and frame then drive the screen for the
 * benchmarks.
 */
#include "bars.h"
#include "client.h"
#include "engine/window.h"
#include "kite/data/resources.h"
#include "kite/event/troop/army.h"
#include "kite/kit/screen/module_manager.h"
#include "kite/kit/text/lang.h"
#include "kite/manager/troop/troop_manager.h"
#include "kite/message/armory/armory.h"
#include "kite/message/login/login.h"
#include "kite/message/officer/officer.h"

// A player with 200 kinds of units and 100 officers before a battle, drawn in memory.
namespace {

using namespace kite;

class Veteran : public Client {
 public:
  Veteran() {
    constexpr int kinds = 200, officers = 100, firstUnit = 11010001;
    PlayerLoginRes record;
    record.playerData.numbers = {{"dengJi", 80}, {"daiBing", 1000}};
    GeneralInfoRsp staff;
    std::string unitRows, officerRows;
    // The factors 37 and 53 share no divisor with 200, so power and load each take every value
    // from 50 to 249 once, in different orders. Unit 1 gets 87 and 103, unit 6 gets 72 and 168.
    for (int i = 0; i < kinds; ++i) {
      unitRows += formatText(
          "[%d] = {name = \"unit_titan\", icon = \"battle-tank\", leixing = %d, pinzhi = %d, "
          "zhanli = %d, zaizhong = %d},",
          firstUnit + i, i % 4 + 1, i % 6 + 1, 50 + i * 37 % kinds, 50 + i * 53 % kinds);
      record.weaponData.push_back({firstUnit + i, 2000 + i * 911});
    }
    // Attack is spread the same way over 0 to 99: officer 1 gets 37, officer 3 gets 11, officer
    // 100 gets 0.
    for (int id = 1; id <= officers; ++id) {
      officerRows += formatText("[%d] = {leixing = 2, touxiang = %d, gongji = %d, daibing = 20},",
                                id, id, id * 37 % officers);
      staff.infoList.push_back({.id = id, .lv = 1 + id % 30, .qual = 1 + id % 6});
    }
    // Both tables are in place before the messages that name their ids arrive.
    replaceConfig("WuQiCfg", "{" + unitRows + "}");
    replaceConfig("JunguanCfg", "{" + officerRows + "}");
    receive(record);
    receive(staff);
    the<ModuleManager>().disposeAllModules();
    troop.initTroop(Formation::Attack);
    troop.maxPower();
    frame();
  }
  // The constructor replaced two tables, so the resources are set again for the next benchmark.
  ~Veteran() { useResources("res"); }

  TroopManager troop;
  // Stores the troop as it stands at this moment, so what a caller does to it beforehand, such as
  // returnAllToTroop in changeInPicker, goes along.
  void openEditor() {
    *the<LastAttack>().troop = troop.getTroopInfo();
    open(ArmyMod{.enemyType = 2, .battleId = 1310, .chapterId = 1});
    frame();
  }
  void frame() {
    pass(1.0 / 30);
    _window->draw(stage);
  }

 private:
  std::string _error;
  std::unique_ptr<engine::Window> _window = engine::Window::open({.headless = true}, _error);
};

void autoFill(benchmark::State& state) {
  Veteran player;
  for (auto _ : state) player.troop.maxPower();
}

// For the first time: nothing of it has been painted before.
void openEditor(benchmark::State& state) {
  for (auto _ : state) {
    state.PauseTiming();
    // The constructor fills the troop and draws a frame; all that stays off the clock.
    auto player = std::make_unique<Veteran>();
    state.ResumeTiming();
    player->openEditor();
    state.PauseTiming();
    player = nullptr;
    state.ResumeTiming();
  }
}

// The fills for power and for load in turn: all six places change in every frame.
void changeInEditor(benchmark::State& state) {
  Veteran player;
  player.openEditor();
  for (auto _ : state) {
    dispatchEvent(EventName::GUIDE_MAX_POWER{});
    player.frame();
  }
}

// The same behind the picker, whose cards are made anew as well.
void changeInPicker(benchmark::State& state) {
  Veteran player;
  player.troop.returnAllToTroop();
  player.openEditor();
  // The button is found by its text in the current language. Half a second then passes before the
  // clock starts.
  player.tap(getLang("army_add_unit"));
  player.play(0.5);
  for (auto _ : state) {
    dispatchEvent(EventName::GUIDE_MAX_POWER{});
    player.frame();
  }
}

BENCHMARK(autoFill)->Unit(benchmark::kMicrosecond);
BENCHMARK(openEditor)->Unit(benchmark::kMillisecond);
BENCHMARK(changeInEditor)->Unit(benchmark::kMillisecond);
BENCHMARK(changeInPicker)->Unit(benchmark::kMillisecond);
const Within fill("Auto-fill over 200 kinds and 100 officers", "autoFill", 5);
const Within opening("The formation editor opens", "openEditor", 100);
const Within change("A frame in which the formation changes", "changeInEditor", 33);
const Within picking("The same with the unit picker open", "changeInPicker", 33);

}  // namespace
