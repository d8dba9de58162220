/*
 * Provides a slider that writes its amount beside it, and edit fields that correct their text
 * while it is typed. Each report of the slider first updates the figures and then goes to the
 * caller. The fields react to changed text and write it back only if the correction differs, so a
 * corrected text is not set again.
 */
#include "kite/kit/parts/inputs.h"

#include "engine/utf8.h"
#include "kite/core/number.h"
#include "kite/kit/screen/tips_word_manager.h"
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
  // Comes last, since the report it causes needs the label. The caller doesn't hold the picker
  // yet, so `changed` should work from its argument.
  setValue(value);
}

void AmountPicker::setRange(int low, int high) {
  // Set before the slider's range, because a value that has to move into the new range may be
  // reported at once, and write() prints _high.
  _high = high;
  _slider->setRange(low, high);
}

void AmountPicker::setMost(int most) {
  // Has to be read before setRange() replaces _high. With a new most of 80, a choice of 50 out of
  // 50 becomes 80, while 20 out of 50 stays 20.
  const bool isAll = value() == _high;
  setRange(1, most);
  if (isAll) setValue(most);
}

void AmountPicker::write(int value) {
  // For 30 of 50 this is "30 / 50", which a caption like "Amount: %s" turns into "Amount: 30 /
  // 50".
  const auto figures = grouped(value) + " / " + grouped(_high);
  _text->setText(_caption.empty() ? figures : getLang(_caption, figures));
}

void AmountPicker::setCaption(std::string textKey) {
  _caption = std::move(textKey);
  write(value());
}

std::string onlyDrawn(std::string_view text) {
  // Phones add these by themselves: thin blanks before French marks, and joiners of emoji.
  constexpr std::string_view thinBlanks = "\u2009\u202F", joiners = "\u200B\u200D\uFE0F";
  const auto isOneOf = [](std::string_view some, std::string_view character) {
    return some.find(character) != some.npos;
  };
  std::string drawn;
  while (!text.empty()) {
    // One whole character, which may be several bytes. Cutting inside it would break both the font
    // check and the searches in the lists above.
    const auto character = text.substr(0, engine::characterAfter(text, 0));
    if (character == "\n" || inFont(character))
      drawn += character;
    else if (isOneOf(thinBlanks, character))
      drawn += ' ';
    else if (!isOneOf(joiners, character))
      showTip("guide_6");
    text.remove_prefix(character.size());
  }
  return drawn;
}

const std::string& keepDrawn(look::EditField& field) {
  if (auto drawn = onlyDrawn(field.value()); drawn != field.value())
    field.setValue(std::move(drawn));
  return field.value();
}

Ref<look::EditField> wordsField(look::FieldStyle style) {
  auto field = look::editField(std::move(style));
  // Captures a plain reference: the field owns this handler, and a Ref in it would keep the field
  // alive for good.
  field->onEvent([&field = *field](Edit::Event event) {
    if (event == Edit::Event::Changed) keepDrawn(field);
  });
  return field;
}

Ref<look::EditField> editField(std::string& accepted, std::vector<TextFilter> filters,
                               look::FieldStyle style) {
  auto field = look::editField(std::move(style));
  field->setValue(accepted);
  field->onEvent([&field = *field, &accepted, filters = std::move(filters)](Edit::Event event) {
    if (event != Edit::Event::Changed) return;
    accepted = field.value();
    // Each filter gets what the one before left, so their order counts: " abcd" cut to three and
    // then trimmed is "ab", but trimmed first it is "abc".
    for (const auto& filter : filters) accepted = filter(accepted);
    if (accepted != field.value()) field.setValue(accepted);
  });
  return field;
}

}  // namespace kite
