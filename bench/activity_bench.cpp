/*
 * Measures how long the activity hub takes to open, once with all activities running and once with
 * five of one tab. openWith builds the list of running activities once, hands it to a fresh client
 * in each pass, and times only the opening and the first frame after it. The bars at the end find
 * their figures by benchmark name, so a renamed function needs its name changed there too.
 */
#include "bars.h"
#include "client.h"
#include "engine/window.h"
#include "kite/event/activity/activity.h"
#include "kite/kit/screen/module_manager.h"
#include "kite/rule/activity/descriptor.h"

// Opening the activity hub must not cost more the more activities run.
namespace {

using namespace kite;

// The lowest ids run, so both cases open on the same page.
void openWith(benchmark::State& state, int tab, std::size_t most) {
  ActStateListRsp running;
  for (const auto& [id, descriptor] : activity::allActivities()) {
    // SIZE_MAX takes every activity, with or without a row in the table. Otherwise only rows of
    // the tab's type count: with tab 1 and most 5, the first five of ActCore.
    const auto* row = config<ActivityCommonCfg>().find(id);
    const bool isListed = row && row->actType == (tab == 1 ? ActCore : ActOperating);
    if (most == SIZE_MAX || (isListed && running.infoList.size() < most))
      running.infoList.push_back({.id = id, .status = 1});
  }
  for (auto _ : state) {
    state.PauseTiming();
    std::string error;
    auto client = std::make_unique<Client>();
    auto window = engine::Window::open({.headless = true}, error);
    client->receive(running);
    // Drawn while the clock stands, so the opening doesn't pay for what the stage shows without
    // the hub.
    window->draw(client->stage);
    state.ResumeTiming();
    open(ActivityAllMod{tab});
    client->pass(1.0 / 30);
    window->draw(client->stage);
    state.PauseTiming();
    client = nullptr;
    window = nullptr;
    state.ResumeTiming();
  }
}

void coreListOfAll(benchmark::State& state) { openWith(state, 1, SIZE_MAX); }
void coreListOfFive(benchmark::State& state) { openWith(state, 1, 5); }
void dailyMenuOfAll(benchmark::State& state) { openWith(state, 2, SIZE_MAX); }
void dailyMenuOfFive(benchmark::State& state) { openWith(state, 2, 5); }
BENCHMARK(coreListOfAll);
BENCHMARK(coreListOfFive);
BENCHMARK(dailyMenuOfAll);
BENCHMARK(dailyMenuOfFive);

const Within coreOpens("The list of all core activities opens", "coreListOfAll", 100);
const NoSlower coreGrows("The list of all core activities", "coreListOfAll", "of five",
                         "coreListOfFive", 1.5);
const Within dailyOpens("The menu of all daily activities opens", "dailyMenuOfAll", 100);
const NoSlower dailyGrows("The menu of all daily activities", "dailyMenuOfAll", "of five",
                          "dailyMenuOfFive", 1.5);

}  // namespace
