#pragma once
#include "kite/core/item_count.h"
#include "kite/module/activity_module/view.h"

namespace kite::activity {

// Pictures of drawn items that fly over a stage, each to the place where its kind is collected.
class Flight {
 public:
  explicit Flight(DrawStage& stage) : _stage(stage) {}

  // One picture for each unit, up to a handful. `order` counts the kinds, from 1: later kinds start
  // later. Points are those of the stage.
  void send(ItemCount item, int order, engine::Point from, engine::Node& to);
  // Calls back once all have landed, also if nothing flies.
  void then(std::function<void()> landed);
  void stop();  // all of them vanish, and nobody is called

 private:
  DrawStage& _stage;
  std::vector<NodeRef> _pictures;
  double _longest = 0;
};

// The button that makes something of the parts; gray while one is missing.
engine::Ref<look::Button> assembleButton(const Context& context, std::int32_t key,
                                         const char* label, bool isComplete);

}  // namespace kite::activity
