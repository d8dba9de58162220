#pragma once
#include <functional>
#include <string>
#include <vector>

#include "engine/box.h"
#include "kite/kit/text/typed_text.h"
#include "look/widgets/edit_field.h"
#include "look/widgets/slider.h"

namespace kite {

// A slider for choosing an amount, with the number beside it. It reports every value, also the
// first one while it is still being made, and those that code sets, so that prices are written in
// one place.
class AmountPicker final : public engine::Box {
 public:
  AmountPicker(int low, int high, int value, std::function<void(int)> changed);
  void setRange(int low, int high);
  // What can be paid now. Whoever had chosen all of it still does; any other choice stays.
  void setMost(int most);
  void setCaption(std::string textKey);  // a text that takes the number, such as "Amount: %s"
  void setValue(int value) { _slider->setValue(value); }
  int value() const { return _slider->value(); }

 private:
  void write(int value);
  const engine::Ref<engine::Label> _text;
  engine::Ref<look::Slider> _slider;
  int _high;
  std::string _caption;
};

inline engine::Ref<AmountPicker> amountPicker(int low, int high, int value,
                                              std::function<void(int)> changed) {
  return engine::make<AmountPicker>(low, high, value, std::move(changed));
}

// Leaves out what the game's font can't draw, such as most emoji, and tells the player so. For
// texts that others read.
std::string onlyDrawn(std::string_view text);
// Does the same to a field whose text has changed, and returns what it holds now.
const std::string& keepDrawn(look::EditField& field);
engine::Ref<look::EditField> wordsField(look::FieldStyle style);  // does so by itself

// A filter for typed text, such as cutting it short, trimming it or masking forbidden words.
//   editField(_name, {nl2Str, atMost(12), checkSensitiveWord})
using TextFilter = std::function<std::string(std::string_view)>;
inline TextFilter atMost(std::size_t characters) {
  return [=](std::string_view text) { return getStringByNum(text, characters); };
}

// An edit box. `accepted` belongs to the screen and always holds the text as the filters, in their
// order, leave it.
engine::Ref<look::EditField> editField(std::string& accepted, std::vector<TextFilter> filters,
                                       look::FieldStyle style = {});

}  // namespace kite
