/*
 * Opens the ring of buttons around a building for given building records, and checks which button
 * it offers, what a tap on it sends and when the ring closes.
 */
#include <gtest/gtest.h>

#include "client.h"
#include "kite/event/build.h"
#include "kite/event/main.h"
#include "kite/kit/module_manager.h"
#include "kite/message/build.h"
#include "kite/message/login.h"
#include "kite/rule/build.h"

namespace kite {
namespace {

struct RingTest : testing::Test, Client {
  // Opens the ring of the tank factory, with one builder in all.
  void show(BuildingRecord factory) {
    PlayerLoginRes record;
    record.playerData.numbers = {{"jianZaoDL", 1}, {"dengJi", 5}};
    factory.id = 102;
    factory.type = 2;
    // The record comes by value, so the cases give only what differs and the id and type are
    // filled in here.
    record.buildData = {{.id = ControlCentre, .type = ControlCentreType, .lv = 80}, factory};
    receive(record);
    open(World{});
    open(BuildCircleMod{102}, Reopen::Yes);
    play(0.5);
  }
};

TEST_F(RingTest, ShowsWhatRaisingTheBuildingMeansNow) {
  const struct {
    BuildingRecord factory;
    // Half a second is played before the look: 31 seconds are then still above the free 30, and 30
    // are below.
    std::string button;
  } cases[] = {
      {{.lv = 1}, "Upgrade"},
      {{.lv = 1, .leftTime = {31}}, "Speed up"},
      {{.lv = 1, .leftTime = {30}}, "Free finish"},
      {{.lv = 80}, "Break through"},
      {{.lv = 81, .isTuPo = Done}, "Upgrade"},
  };
  for (const auto& [factory, button] : cases) {
    show(factory);
    EXPECT_TRUE(showing(button)) << describe(factory);
  }
}

TEST_F(RingTest, CompletesABreakthroughThoughItKeepsTheLastBuilderBusy) {
  // The only builder is taken by this breakthrough itself, which must not block its completion.
  show({.lv = 80, .isTuPo = Running});
  tap("Break through");
  EXPECT_EQ(sent<BuildTupoReq>().size(), 1);
  EXPECT_FALSE(isOpen<BuildCircleMod>());
}

TEST_F(RingTest, ClosesWithAPressBesideIt) {
  show({.lv = 1});
  tap(engine::Point{600, 900});
  EXPECT_FALSE(isOpen<BuildCircleMod>());
}

}  // namespace
}  // namespace kite
