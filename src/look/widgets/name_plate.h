#pragma once
#include "look/texts.h"
#include "look/widgets/bar.h"

namespace look {

// Stands below a thing in a scene: its level and name, whether it could be raised, and how far the
// work on it is. Its position is the middle of its upper edge.
class NamePlate : public Plate {
 public:
  NamePlate();
  void setName(int level, std::string name);  // level 0: without one
  void setRaisable(bool raisable);
  void setWork(double done, double total, std::string timeLeft);
  bool hit(engine::Point own) const override;  // on the work's bar as well

 private:
  void arrange();

  Label *_level, *_name;
  Node *_lamp, *_work;
  Bar* _bar;
  bool _raisable = false;
};

}  // namespace look
