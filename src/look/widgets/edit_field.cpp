/*
 * Puts an engine edit box into the game's look: the style fills the engine's options, and the
 * ground is painted for the present height and editing state at each draw.
 */
#include "look/widgets/edit_field.h"

#include "engine/sprite.h"
#include "look/widgets/plate.h"

namespace look {

using namespace engine;

namespace {

constexpr float textSize = 19;

}  // namespace

EditField::EditField(FieldStyle style)
    : Edit(make<Label>("", bodyText(textSize)),
           make<Fill>(Size{2.5f, textSize * 1.1f}, palette::cyan),
           {.padding = {14, style.wraps ? 10.f : 4.f},
            .wraps = style.wraps,
            .secret = style.secret,
            .hint = std::move(style.hint),
            .longest = style.longest}),
      _enter(std::move(style.enter)) {
  setSize({style.width, style.height});
  if (style.focused) beginWhenShown();
}

void EditField::submit() {
  // Runs a copy, so that the step may replace itself through setEnter while it runs.
  if (auto enter = _enter) enter();
}

void EditField::draw(Pen& pen) const {
  drawPart(pen, picture::editBox(size().height, editing()), size());
}

Ref<EditField> editField(FieldStyle style) { return make<EditField>(std::move(style)); }

}  // namespace look
