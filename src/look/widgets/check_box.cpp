/*
 * Turns a box over on a tap: setOn() stores the state and changes the box's picture, and only the
 * tap goes on to the callback, so code can set the state without being called back.
 */
#include "look/widgets/check_box.h"

#include "look/widgets/button.h"

namespace look {

using namespace engine;

constexpr float boxSide = 30, boxGap = 8;

CheckBox::CheckBox(std::string text, bool on, std::function<void(bool)> changed)
    : _changed(std::move(changed)) {
  auto box = make<Plate>();
  add(_box = box.get());
  auto label = make<Label>("");
  add(_label = label.get());
  box->setSize({boxSide, boxSide});
  setOn(on);
  setText(std::move(text));
  onTap(*this,
        [this] {
          setOn(!_on);
          // on() already answers with the new state here, and the copy keeps the function alive
          // even if `_changed` is emptied during the call.
          if (auto call = _changed) call(_on);
        },
        {.look = TapStyle::Look::None});
}

void CheckBox::setOn(bool on) {
  _on = on;
  _box->wear(picture::checkBox(boxSide, on));
}

void CheckBox::setText(std::string text) {
  _label->setText(std::move(text));
  float width = _label->textWidth();
  // A text of 100 gives a width of 138; without text the gap goes too, leaving 30.
  setSize({boxSide + (width > 0 ? boxGap + width : 0), measure::touch});
  askLayout();
}

void CheckBox::setTextColor(Color color) {
  auto style = _label->style();
  style.color = color;
  _label->setStyle(style);
}

void CheckBox::layout() {
  float middle = size().height / 2;
  _box->setPosition(boxSide / 2, middle);
  _label->setAnchor(0, 0.5f)->setPosition(boxSide + boxGap, middle);
}

Ref<CheckBox> checkBox(std::string text, bool on, std::function<void(bool)> changed) {
  return make<CheckBox>(std::move(text), on, std::move(changed));
}

}  // namespace look
