/*
 * Draws the widget sheet as it stands after half a second and saves it below the working
 * directory; the test fails only if the window cannot open or the file cannot be written.
 */
#include "look/sheet.h"

#include <gtest/gtest.h>

#include <filesystem>

#include "engine/screen.h"
#include "engine/window.h"

// Leaves a picture of all widgets to look at.
TEST(WidgetSheet, IsDrawnWithoutADisplay) {
  std::string error;
  auto window = engine::Window::open({.headless = true, .width = 1280, .height = 2272}, error);
  ASSERT_TRUE(window) << error;
  Screen screen;
  screen.stage.root().add(look::widgetSheet());
  screen.play(0.5);
  window->draw(screen.stage);
  std::filesystem::create_directories("pictures");
  EXPECT_TRUE(window->save("pictures/widgets.png"));
}
