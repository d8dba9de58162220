#include <gtest/gtest.h>

#include <filesystem>

#include "client.h"
#include "engine/window.h"
#include "kite/event/main.h"
#include "kite/kit/module_manager.h"
#include "kite/manager/world_manager.h"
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
    the<SceneManager>().setBuildings(town());
    open(World{});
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
