#pragma once
#include "kite/manager/main/main_manager.h"
#include "look/widgets/bar.h"
#include "look/widgets/button.h"

namespace kite {

// What the player is to do next, how far it is, and the way there.
class TaskBar final : public look::Plate {
 public:
  TaskBar();
  void show(const std::optional<MainTask>& task);

 private:
  engine::Label *_text, *_count, *_reward;
  look::Bar* _bar;
  look::Button* _button;
  engine::Node* _aroundButton;
};

}  // namespace kite
