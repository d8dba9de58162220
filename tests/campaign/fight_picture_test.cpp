/*
 * Draws the fight, repair and sweep screens at chosen moments and saves them as PNG files for a
 * person to judge. The automatic checks only make sure that an expected text is on show and that
 * the file could be written. The fixture logs a player in and reports units, then fits the stage
 * to a headless window whose height is the test parameter, so each scene is drawn once per height.
 */
#include <gtest/gtest.h>

#include <filesystem>

#include "client.h"
#include "engine/window.h"
#include "kite/event/campaign/fight.h"
#include "kite/kit/screen/module_manager.h"
#include "kite/message/armory/armory.h"
#include "kite/message/login/login.h"
#include "kite/module/troop_module/army_repair_page.h"
#include "kite/rule/bag/item.h"
#include "samples.h"

// Leaves pictures to look at, on the lowest screen and on the usual one.
namespace kite {
namespace {

struct FightPictures : testing::TestWithParam<int> {
  FightPictures() {
    client.receive(PlayerLoginRes{
        .playerData = {.numbers = {{"dengJi", 12}, {"jingYan", 640}, {"jingYanMax", 1000}}}});
    client.receive(WeaponInfoRsp{{{tank, 400}, {rifles, 90}}, {{tank, 84}, {missiles, 31}}});
    // Clears away the modules that are open after the login, so that a picture starts from what
    // its own test opens.
    the<ModuleManager>().disposeAllModules();
    client.stage.resize(window->points());
  }
  // The delay counts from the previous picture, so 1.3, 2.4 and 3.3 seconds show the fight at 1.3,
  // 3.7 and 7. The height in the file name keeps the runs from overwriting each other.
  void picture(const std::string& name, double after, std::string_view text) {
    client.play(after);
    EXPECT_TRUE(client.showing(text)) << text;
    window->draw(client.stage);
    std::filesystem::create_directories("pictures");
    EXPECT_TRUE(window->save("pictures/" + name + "-" + std::to_string(GetParam()) + ".png"));
  }

  // Has to stand before window, whose initializer already passes it to open.
  std::string error;
  std::unique_ptr<engine::Window> window =
      engine::Window::open({.headless = true, .width = 640, .height = GetParam()}, error);
  Client client;
};

TEST_P(FightPictures, OfAVictory) {
  using namespace GameDef;
  auto result = fought(mixedTroop(130), mixedTroop(100));
  result.fightReward.itemList = {
      {ITEM_EXPERIENCE, 180}, {20000003, 12000}, {20000004, 9600}, {ITEM_GEM, 50}, {24000200, 4}};
  result.lossList = {{tank, 21, 84}, {missiles, 8, 31}};
  open(FightMod{.data = result});
  picture("fight-1", 1.3, "Cdr. Hawthorne");
  picture("fight-2", 2.4, "Skip");
  picture("fight-3", 3.3, "Skip");
  picture("victory", 6, "VICTORY");
}

TEST_P(FightPictures, OfADefeat) {
  open(FightMod{
      .data = fought({{1, tank, 20}, {4, rifles, 20}}, {{2, rifles, 40}, {5, missiles, 20}})});
  picture("fight-small", 2.8, "Skip");
  picture("defeat", 10, "DEFEAT");
}

TEST_P(FightPictures, OfRepairs) {
  ArmyRepairPage page;
  page.setContainer(the<LayerManager>().getLayer(FRAME_LAYER));
  page.load();
  picture("repair", 0.2, "Injured: 84");
}

TEST_P(FightPictures, OfASweep) {
  open(SweepMod{.troop = {.unitList = {{1, tank, 100}, {2, tank, 100}, {4, rifles, 100}}}});
  client.play(0.5);
  client.tap("Start");
  // Two replies make two runs, the first without repair costs and the second with 12 gold, hence
  // the text about run 2.
  for (const std::int64_t gold : {0, 12})
    client.receive(
        FightSweepRsp{1, {3, {{20000003, 12000}, {24000200, 2}}}, 0, {{tank, 1, 9}}, gold});
  picture("sweep", 1, "Run 2: victory");
}

INSTANTIATE_TEST_SUITE_P(Screens, FightPictures, testing::Values(960, 1136));

}  // namespace
}  // namespace kite
