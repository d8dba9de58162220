#include <gtest/gtest.h>

#include <filesystem>

#include "client.h"
#include "engine/window.h"
#include "kite/kit/alert_manager.h"
#include "kite/kit/tips_word_manager.h"
#include "look/sheet.h"

// Leaves pictures of what the kit shows, to look at.
namespace kite {
namespace {

struct Pictures : testing::Test, Client {
  void save(const std::string& name) {
    std::string error;
    auto window = engine::Window::open({.headless = true, .width = 1280, .height = 2272}, error);
    ASSERT_TRUE(window) << error;
    window->draw(stage);
    std::filesystem::create_directories("pictures");
    EXPECT_TRUE(window->save("pictures/" + name + ".png"));
  }
};

TEST_F(Pictures, Alerts) {
  the<LayerManager>().getLayer(FRAME_LAYER)->add(look::widgetSheet());
  ask({.name = "purchase",
       .text = "Spend #4fd6ee320 gems#e4f0fa to finish #f7dc92Shipyard Lv 12#e4f0fa now?",
       .noShowTip = AlertNoShowTips::NO_TIP_TODAY});
  auto& tips = the<TipsWordManager>();
  tips.showWord("Not enough #f0524acopper");
  tips.showWord("#e2beff60-min Speed-up#e4f0fa used");
  tips.showPowerUp(1284560, 1287800);
  play(1.1);
  save("alert");
  the<AlertManager>().clearAlertAll();
  the<AlertManager>().showPureTextTipsAlert(
      {"rules",
       "#f7dc92Rules\n#e4f0fa1. Each day you may fight ten times. Further fights cost gems, and "
       "each costs more than the one before.\n2. Rewards go out at midnight, by rank.\n3. Who has "
       "not claimed them within #ffb534three days#e4f0fa finds them in the mail."});
  play(1.1);
  save("rules");
}

}  // namespace
}  // namespace kite
