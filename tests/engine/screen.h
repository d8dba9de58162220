#pragma once
#include <stdexcept>

#include "engine/stage.h"

// A stage without a window, on a clock that the test steps.
struct Screen {
  engine::Clock clock{engine::Clock::Mode::Manual, 1000};
  engine::Stage stage{clock, {640, 1136}};

  void pass(double seconds = 0) {
    clock.advance(seconds);
    stage.frame(seconds);
  }
  // In frames, as a game passes time.
  void play(double seconds) {
    for (int frames = int(std::lround(seconds * 30)); frames > 0; --frames) pass(1.0 / 30);
  }
  void drag(std::initializer_list<engine::Point> way) {
    stage.forgetClick();  // a test means each of its taps, however quickly they follow
    stage.press(0, *way.begin());
    for (engine::Point at : way) stage.move(0, at);
    stage.release(0, *(way.end() - 1));
    pass();
  }
  void tap(engine::Point at) { drag({at}); }
  // The topmost node on view that shows a text; nothing if there is none.
  engine::Node* showing(std::string_view text) {
    pass();
    const auto search = [&](auto& self, engine::Node& node) -> engine::Node* {
      for (auto child = node.children().rbegin(); child != node.children().rend(); ++child) {
        if (auto* found = self(self, **child)) return found;
      }
      return node.text() == text && node.shown() ? &node : nullptr;
    };
    return search(search, stage.root());
  }
  void tap(std::string_view text) {
    engine::Node* const found = showing(text);
    if (!found) throw std::runtime_error("Nothing shows " + std::string(text));
    tap(found->toScreen({found->size().width / 2, found->size().height / 2}));
  }

  engine::NodeRef add(engine::Rect area, int order = 0) {
    auto node = engine::make<engine::Node>(engine::Size{area.width, area.height});
    node->setAnchor(0, 0)->setPosition(area.x, area.y);
    stage.root().add(node, order);
    return node;
  }
};
