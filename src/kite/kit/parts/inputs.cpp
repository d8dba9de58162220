#include "kite/kit/parts/inputs.h"

#include "kite/core/number.h"
#include "kite/kit/text/lang.h"

namespace kite {

using namespace engine;

AmountPicker::AmountPicker(int low, int high, int value, std::function<void(int)> changed)
    : Box(Flow::Row, {.gap = 12}, {}),
      _text(make<Label>("", look::bodyText())),
      _slider(look::slider(low, high,
                           [this, changed = std::move(changed)](int amount) {
                             write(amount);
                             if (changed) changed(amount);
                           })),
      _high(high) {
  add(grow(_slider));
  add(_text);
  setValue(value);
}

void AmountPicker::setRange(int low, int high) {
  _high = high;
  _slider->setRange(low, high);
}

void AmountPicker::write(int value) {
  const auto figures = grouped(value) + " / " + grouped(_high);
  _text->setText(_caption.empty() ? figures : getLang(_caption, figures));
}

void AmountPicker::setCaption(std::string textKey) {
  _caption = std::move(textKey);
  write(value());
}

Ref<look::EditField> editField(std::string& accepted, std::vector<TextFilter> filters,
                               look::FieldStyle style) {
  auto field = look::editField(std::move(style));
  field->setValue(accepted);
  field->onEvent([&field = *field, &accepted, filters = std::move(filters)](Edit::Event event) {
    if (event != Edit::Event::Changed) return;
    accepted = field.value();
    for (const auto& filter : filters) accepted = filter(accepted);
    if (accepted != field.value()) field.setValue(accepted);
  });
  return field;
}

}  // namespace kite
