#pragma once
#include <functional>

#include "look/texts.h"

namespace look {

// A box to tick, with a text beside it. A tap on either turns it over.
class CheckBox : public engine::Node {
 public:
  explicit CheckBox(std::string text = {}, bool on = false,
                    std::function<void(bool on)> changed = {});
  bool on() const { return _on; }
  void setOn(bool on);  // without a callback
  void setText(std::string text);
  void setTextColor(engine::Color color);
  void layout() override;

 protected:
  void cleaned() override { _changed = nullptr; }

 private:
  class Plate* _box;
  Label* _label;
  std::function<void(bool)> _changed;
  bool _on = false;
};

engine::Ref<CheckBox> checkBox(std::string text, bool on = false,
                               std::function<void(bool on)> changed = {});

}  // namespace look
