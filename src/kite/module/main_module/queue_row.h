#pragma once
#include "kite/manager/main_manager.h"
#include "look/widgets/bar.h"

namespace kite {

// One queue at the left edge: what works there, and for how long.
class QueueRow final : public look::Plate {
 public:
  explicit QueueRow(MainQueue queue);

 private:
  void showTime();

  const MainQueue _queue;
  engine::Label* _text;
  look::Bar* _bar;
};

}  // namespace kite
