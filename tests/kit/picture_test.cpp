/*
 * Shows the sheet of all widgets in a headless window and saves pictures of it to a folder,
 * scrolled and with questions, tips and rewards on top. Each picture is taken only after play()
 * has let movements run, and save() checks that an expected text is on screen. One Client serves
 * the whole test, so each step builds on what the step before left open.
 */
#include <gtest/gtest.h>

#include <filesystem>

#include "client.h"
#include "engine/window.h"
#include "kite/kit/colors.h"
#include "kite/kit/screen/alert_manager.h"
#include "kite/kit/screen/tips_word_manager.h"
#include "sheet.h"

// Leaves pictures of what the kit shows, to look at.
namespace kite {
namespace {

struct Pictures : testing::Test, Client {
  std::string error;
  std::unique_ptr<engine::Window> window =
      engine::Window::open({.headless = true, .width = 1280, .height = 2272}, error);

  void save(const std::string& name, std::string_view text) {
    // Opening the window may fail and leave null, with the reason in error. This assertion leaves
    // only save(), so the test goes on.
    ASSERT_TRUE(window) << error;
    EXPECT_TRUE(showing(text)) << text;
    window->draw(stage);
    std::filesystem::create_directories("pictures");
    EXPECT_TRUE(window->save("pictures/" + name + ".png"));
  }
};

TEST_F(Pictures, OfAllWidgets) {
  the<LayerManager>().getLayer(FRAME_LAYER)->add(engine::grow(kitSheet()));
  play(1);
  save("kit", "Supply Chest");
  drag({{320, 300}, {320, 1100}});
  play(2);
  save("kit-below", "Falcon_07");
  // Drags back further than the way down, so the sheet is at its top again and its buttons can be
  // tapped.
  drag({{320, 300}, {320, -900}});
  play(2);
  tap("ASK");
  // A tap beside the question doesn't answer it, so it's still open for the picture.
  tap({100, 100});
  play(0.5);
  the<TipsWordManager>().showWord("Not enough " + colored("copper", COLOR_6));
  the<TipsWordManager>().showPowerUp(1284560, 1287800);
  play(1.1);
  save("alert", "Confirm");
  the<AlertManager>().clearAlertAll();
  tap("RULES");
  play(3);
  save("rules", "Rules\nEach day you may fight ten times.");
  the<AlertManager>().clearAlertAll();
  tap("REWARDS");
  play(1);
  save("rewards", "First place");
}

}  // namespace
}  // namespace kite
