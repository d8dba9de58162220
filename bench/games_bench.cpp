/*
 * Times frames of two activity games that keep moving. Playing opens a game the way a player meets
 * it: the activity is reported as running, its window opens, and then the details arrive.
 * raceFrame just lets the boats sail, while boardFrame has to make a new move whenever a fall is
 * over, with the clock stopped. Both run a fixed 600 passes.
 */
#include "bars.h"
#include "client.h"
#include "engine/window.h"
#include "kite/event/activity/activity.h"
#include "kite/kit/screen/module_manager.h"
#include "kite/kit/text/lang.h"
#include "kite/manager/role/role_manager.h"
#include "kite/message/activity/services.h"
#include "kite/message/role/role.h"
#include "kite/rule/activity/game/boat_race.h"
#include "kite/rule/activity/game/elimination.h"
#include "kite/rule/activity/game/ids.h"

// Frames of the games that move: eight boats at sea, and a board whose icons fall.
namespace {

using namespace kite;
using namespace kite::activity;
using namespace kite::GameDef;

struct Playing {
  std::unique_ptr<Client> client = std::make_unique<Client>();
  std::unique_ptr<engine::Window> window;

  Playing(std::int32_t id, ActInfoRsp detail) {
    std::string error;
    window = engine::Window::open({.headless = true}, error);
    client->receive(PlayerAttrNotify{.attrList = {{93, 100000000}}});
    client->receive(ActStateListRsp{{{.id = id, .status = 1}}});
    open(CoreOperationsMod{id});
    // The details are a copy, so the id can be filled in here and callers needn't set it.
    detail.id = id;
    client->receive(detail);
    client->play(0.5);
  }
  // Members would go in reverse order, the window first. Here the client goes first, while the
  // window still exists.
  ~Playing() {
    client = nullptr;
    window = nullptr;
  }
  void frame() {
    client->pass(1.0 / 30);
    window->draw(client->stage);
  }
  // Taps the middle of the named node, and does nothing when there is none.
  void press(const char* name) {
    const auto* node = client->stage.root().find(name);
    if (node) client->tap(node->toScreen({node->size().width / 2, node->size().height / 2}));
  }
};

void raceFrame(benchmark::State& state) {
  Playing game(YYHD_ACT_12156_ID, {.detailList = {{raceStateRow, CannotSignUp, Racing}}});
  ActBeachInfoNotify notice{.status = Racing, .round = 1};
  for (std::int32_t lane = 1; lane <= raceLanes; ++lane)
    notice.raceList.push_back({lane,
                               100 + lane,
                               "Racer " + std::to_string(lane),
                               lane,
                               80.0 + lane,
                               getServerTime(),
                               2000,
                               {Frost, SpeedUp}});
  game.client->receive(notice);
  for (int i = 0; i < 60; ++i) game.frame();  // the pictures are painted once
  for (auto _ : state) game.frame();
}
// 600 frames of a thirtieth of a second cover 20 seconds of the race in every run.
BENCHMARK(raceFrame)->Iterations(600);

void boardFrame(benchmark::State& state) {
  ActInfoRsp detail;
  // The kinds go round as 2, 3, 1, so places with neighbouring numbers never hold the same one.
  for (std::int32_t place = 1; place <= boardPlaces; ++place)
    detail.rankDetailList.push_back({place, 0, 1 + place % 3});
  Playing game(YYHD_ACT_12137_ID, detail);
  // Playing set the id only in its own copy, and these details are sent again below.
  detail.id = YYHD_ACT_12137_ID;
  int left = 0;
  for (auto _ : state) {
    // Zero at the start, so the first pass already makes a move. That pass and the 18 after it are
    // timed, then the next move follows.
    if (left-- == 0) {
      state.PauseTiming();
      left = 18;  // frames of a fall
      game.client->play(1);
      game.press("icon5");
      game.press("move");
      game.client->play(0.5);
      game.client->tap(getLang("common_sure"));
      // Without a request no fall would begin and the frames would look cheap. The error keeps the
      // run out of the table, whose bar then counts as missed.
      if (game.client->sent<ActLotteryReq>().empty()) return state.SkipWithError("nothing falls");
      game.client->receive(ActLotteryRsp{.id = detail.id});
      game.client->receive(detail);
      game.frame();
      state.ResumeTiming();
    }
    game.frame();
  }
}
BENCHMARK(boardFrame)->Iterations(600);

const Within race("A frame of the boat race", "raceFrame", 33);
const Within board("A frame of the clearing board", "boardFrame", 33);

}  // namespace
