#pragma once
#include "kite/manager/main/main_manager.h"
#include "look/widgets/bar.h"

namespace kite {

// One queue at the left edge: what works there, and for how long.
class QueueRow final : public look::Plate {
 public:
  QueueRow();
  void show(const MainQueue& queue);

 private:
  void showTime();

  MainQueue _queue;
  engine::Sprite* _icon;
  engine::Label* _text;
  look::Bar* _bar;
};

}  // namespace kite
