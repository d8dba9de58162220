/*
 * Draws the main screen and then the map without a display, once at 640 by 1136 and once at twice
 * that, and saves four PNG files under pictures/. What they show comes from a login answer made up
 * here and from direct calls to the managers, so the values stay the same from run to run. The
 * checks cover only that the window opens and the files are saved; how the pictures look is left
 * to the eye.
 */
#include <gtest/gtest.h>

#include <filesystem>

#include "client.h"
#include "engine/window.h"
#include "kite/event/main/main.h"
#include "kite/kit/screen/module_manager.h"
#include "kite/manager/main/main_manager.h"
#include "kite/manager/world/world_manager.h"
#include "kite/message/login/login.h"
#include "kite/rule/bag/item.h"
#include "town.h"

namespace kite {
namespace {

// Leaves a picture of the main screen to look at.
TEST(MainScreen, IsDrawnWithoutADisplay) {
  for (int density : {1, 2}) {
    std::string error;
    auto window = engine::Window::open(
        {.headless = true, .width = 640 * density, .height = 1136 * density}, error);
    ASSERT_TRUE(window) << error;
    Client client;
    // The value of zuoBiao has the form of a tile number, x * 1000 + y, so 50050 is tile 50, 50.
    client.receive(PlayerLoginRes{.playerData = {.numbers = {{"dengJi", 42},
                                                             {"vip", 6},
                                                             {"zhanDouLi", 1284560},
                                                             {"jinBi", 8420000},
                                                             {"baoShi", 12680},
                                                             {"tie", 3150000},
                                                             {"you", 2960000},
                                                             {"tong", 1080000},
                                                             {"gui", 486000},
                                                             {"zuoBiao", 50050}},
                                                 .texts = {{"jueSeMing", "Cdr. Hawthorne"}}}});
    the<ModuleManager>().disposeAllModules();  // of the login, which goes on by itself
    // The denser picture asks for 30 buildings, more than the twelve rows of town(), which then
    // repeats its kinds.
    the<SceneManager>().setBuildings(town(density == 1 ? 12 : 30));
    open(World{});
    auto& main = the<MainManager>();
    // The second entry has an icon but no times, so the queue appears both at work and idle.
    main.showQueues(1, {{.icon = "hammer-drop", .leftTime = {2538}, .totalTime = 4000},
                        {.icon = "hammer-nails"}});
    main.showQueues(2, {{.icon = "erlenmeyer",
                         .leftTime = {11740},
                         .totalTime = 18000,
                         .color = look::BarKind::Cyan}});
    main.showQueues(3, {{.icon = "battle-tank",
                         .leftTime = {4102},
                         .totalTime = 14400,
                         .color = look::BarKind::Green}});
    main.showTask(MainTask{.text = "Raise #f7dc92Shipyard#e4f0fa to level 12",
                           .done = 11,
                           .total = 12,
                           .reward = {GameDef::ITEM_GEM, 50},
                           .button = "GO"});
    main.showChatLine(engine::colorPieces(
        "#4fd6ee[World] #f7dc92Falcon_07: #e4f0faTower rally at 20:00, bring carriers!"));
    // Replaces the list of icons before MainMod opens, so that the picture doesn't change with the
    // features that happen to be linked in.
    fillMainScreen();
    open(MainMod{});
    client.play(1);
    window->draw(client.stage);
    std::filesystem::create_directories("pictures");
    EXPECT_TRUE(window->save("pictures/main-" + std::to_string(density) + ".png"));
    the<WorldManager>().changeScene(WORLD_SCENE);
    client.play(1);
    window->draw(client.stage);
    EXPECT_TRUE(window->save("pictures/map-" + std::to_string(density) + ".png"));
  }
}

}  // namespace
}  // namespace kite
