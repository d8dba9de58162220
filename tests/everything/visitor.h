/*
 * Provides a fixture with a player who is logged in and has enough for windows to show something,
 * and the means to move about as a user would. The constructor prepares the server first and logs
 * in afterwards, so the client starts from the finished state. From then on playOn drives server,
 * line and client frame by frame, while walk, tabs and press find shown nodes and click on them.
 */
#pragma once
#include "kite/kit/screen/module_manager.h"
#include "kite/kit/screen/tips_word_manager.h"
#include "kite/rule/activity/descriptor.h"
#include "look/widgets/tabs.h"
#include "missing_texts.h"
#include "road.h"
#include "server/command.h"
#include "server/dice.h"
#include "server/stand_in/belongings.h"
#include "server/stand_ins.h"

namespace kite {

// Anna is at level 60 and in a corps, every event runs, and she looks into every window.
struct Visitor : testing::Test, Road {
  std::int64_t id = 0;
  // Set before the constructor's body runs, so texts missed during the login are reported too.
  const std::ptrdiff_t missedBefore = std::ssize(missingTexts());

  Visitor() {
    server->change([](server::World& world) { server::populate(world); });
    id = server::Phone(server, "anna").id;
    server.change(id, [](server::Player& p) {
      for (const char* line : {"corps 1 9", "setLevel 60", "tongguan 1015"})
        server::runCommand(p, line);
      server::Dice dice(7);
      server::furnishBasics(p, dice);
      for (const auto& [event, activity] : activity::allActivities())
        server::runCommand(p, "stage " + std::to_string(event));
    });
    the<LoginManager>().login("anna");
    until([this] { return inGame(); });
    play(2);
  }
  ~Visitor() override { reportMissingTexts(missedBefore); }

  // The server's time stands still, so that nobody else changes anything.
  void playOn(double seconds, bool withAnswers = true, double frame = 1 / 30.0) {
    // Adding 0.5 rounds to the nearest frame: 0.7 / 0.1 comes out just below 7 and would otherwise
    // be cut to 6.
    for (int frames = int(seconds / frame + 0.5); frames > 0; --frames) {
      server.step();
      // Without this step the answers stay on the line, and a later call with answers lets them
      // through.
      if (withAnswers) line.pass(frame);
      pass(frame);
    }
  }
  void clear() {
    the<ModuleManager>().closeAllModuleOnLayers({FRAME_LAYER, ALERT_LAYER});
    playOn(0.5);
  }

  template <class Found>
  static void walk(const engine::Node& node, const Found& found) {
    if (!node.visible() || node.opacity() == 0 || node.scale() == engine::Point{}) return;
    found(node);
    for (const auto& child : node.children()) walk(*child, found);
  }
  std::vector<const engine::Node*> tabs() {
    std::vector<const engine::Node*> all;
    walk(stage.root(), [&](const engine::Node& node) {
      if (dynamic_cast<const look::Tab*>(&node)) all.push_back(&node);
    });
    return all;
  }
  // The stage gets only a position, the middle of the node, and finds for itself what is hit
  // there.
  void press(const engine::Node& node) {
    const auto middle = node.toScreen({node.size().width / 2, node.size().height / 2});
    stage.forgetClick();
    stage.press(0, middle);
    stage.release(0, middle);
  }
};

}  // namespace kite
