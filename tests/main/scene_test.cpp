/*
 * Checks the scenes by touch and by state: taps, drags, changes of scene and the arithmetic of map
 * tiles. The fixture is both the test and its Client, so a test calls tap(), drag() and play() on
 * itself, and each test starts in the base built from town(). Taps on buildings arrive as
 * SCENE_BUILDING_TAPPED events and gather in tapped, which the tests compare or clear.
 */
#include <gtest/gtest.h>

#include "client.h"
#include "kite/event/city/city.h"
#include "kite/event/main/main.h"
#include "kite/kit/screen/module_manager.h"
#include "kite/kit/world_pixels.h"
#include "kite/manager/world/world_manager.h"
#include "town.h"

namespace kite {
namespace {

// The ear owns the subscription made in the constructor, whose lambda writes to tapped through
// this.
struct SceneTest : testing::Test, Client {
  SceneManager& scenes = the<SceneManager>();
  WorldManager& world = the<WorldManager>();
  std::vector<std::int32_t> tapped;
  engine::Owner ear;

  SceneTest() {
    scenes.setBuildings(town());
    open(World{});
    the<EventManager>().addEventListener<EventName::SCENE_BUILDING_TAPPED>(
        ear, [this](auto& tap) { tapped.push_back(tap.id); });
    play(1);
  }
  // Looks the object up anew at each call, as its place on the screen moves with the view.
  engine::Point onScreen(std::int64_t key) { return scenes.getObj(key)->toScreen({}); }
  void expectFocus(engine::Point place) {
    const auto focus = scenes.getScene()->view().focus();
    EXPECT_NEAR(focus.x, place.x, 1);
    EXPECT_NEAR(focus.y, place.y, 1);
  }
};

TEST_F(SceneTest, ATapFindsItsBuildingAndADragFindsNone) {
  for (const auto id : {101, 102, 104}) tap(onScreen(id));
  const auto* timer = stage.root().find("work");  // of 107, which is being upgraded
  ASSERT_TRUE(timer);
  // Taps the timer near both of its ends; the two taps must count for building 107, which is why
  // 107 stands twice in the expected list.
  for (const float x : {4, 138}) tap(timer->toScreen({x, 13}));
  EXPECT_EQ(tapped, (std::vector{101, 102, 104, 107, 107}));
  tapped.clear();
  drag({onScreen(101), onScreen(101) + engine::Point{0, 60}});
  tap({320, 1130});  // woods
  // Two fingers go down on two buildings and come up again where they were, which must not count
  // as two taps.
  stage.press(0, onScreen(101));
  stage.press(1, onScreen(102));
  stage.release(0, onScreen(101));
  stage.release(1, onScreen(102));
  pass();
  EXPECT_TRUE(tapped.empty());
}

TEST_F(SceneTest, OnlyBuildingsThatChangedAreBuiltAnew) {
  auto buildings = town();
  // A new node may get the address of a freed one, so the old nodes are told apart by name.
  for (const auto id : {101, 102}) scenes.getObj(id)->setName("old");
  // Ids start at 101, so index 1 is building 102, and pop_back() drops 112. Only 101 may keep the
  // name it was given.
  buildings[1].level = 12;
  buildings.pop_back();
  scenes.setBuildings(buildings);
  EXPECT_EQ(scenes.getObj(101)->name(), "old");
  EXPECT_NE(scenes.getObj(102)->name(), "old");
  EXPECT_EQ(scenes.getObj(112), nullptr);
}

TEST_F(SceneTest, ScenesChangeAndKeepTheirPlaces) {
  const engine::Point place{900, 800};
  EXPECT_EQ(scenes.getSceneId(), BASE_SCENE);
  world.changeScene(BASE_SCENE, place, WorldManager::Move::Glide);
  play(0.4);
  expectFocus(place);

  world.changeScene(WORLD_SCENE, engine::Point{70, 80});
  EXPECT_EQ(scenes.getSceneId(), WORLD_SCENE);
  // A place on the map is given in tiles: 70, 80 becomes number 70080, which numToPix() turns into
  // a point of the scene.
  expectFocus(WorldUtil::numToPix(70080));
  // Without a place, the view must stay at the last one of that scene.
  world.changeScene(WORLD_SCENE);
  expectFocus(WorldUtil::numToPix(70080));
  world.changeScene(WORLD_SCENE, engine::Point{71, 80});
  expectFocus(WorldUtil::numToPix(71080));

  world.changeScene(BASE_SCENE);
  expectFocus(place);
  // No scene has this id, so the change must leave the base as it is.
  world.changeScene(77);
  EXPECT_EQ(scenes.getSceneId(), BASE_SCENE);
  the<ModuleManager>().disposeAllModules();
  pass();
  EXPECT_EQ(scenes.getObjContainer(), nullptr);
}

TEST_F(SceneTest, ACityTakesTheTapsOnAllOfItsGround) {
  world.changeScene(WORLD_SCENE, engine::Point{34, 36});
  play(1);
  // These tiles touch 34, 36, on which the map is centered, and a tap on any of the three must
  // open the city's window.
  for (const auto pos : {33036, 35036, 35037}) {
    tap(scenes.getObjContainer()->toScreen(WorldUtil::numToPix(pos)));
    play(0.5);
    EXPECT_TRUE(isOpen<FactoryInfoMod>()) << pos;
    closeModule<FactoryInfoMod>();
  }
}

TEST(WorldUtil, TilesNumbersAndPointsLeadToEachOther) {
  using namespace WorldUtil;
  EXPECT_EQ(tileToNum(7, 8), 7008);
  for (const Tile tile : {Tile{0, 0}, Tile{7, 8}, Tile{299, 1}, Tile{50, 299}}) {
    EXPECT_EQ(numToTile(tileToNum(tile.x, tile.y)), tile);
    EXPECT_EQ(pixToTile(numToPix(tileToNum(tile.x, tile.y))), tile);
  }
  EXPECT_EQ(getTileDistance({1, 1}, {1, 1}), 0);
  EXPECT_EQ(getTileDistance({1, 1}, {4, 5}), 5);
  // One step along both axes is about 1.41 tiles and counts as 2, so distances are rounded up.
  EXPECT_EQ(getTileDistance({4, 5}, {3, 4}), 2);
}

}  // namespace
}  // namespace kite
