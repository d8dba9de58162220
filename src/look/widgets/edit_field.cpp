#include "look/widgets/edit_field.h"

#include "engine/scroll.h"
#include "engine/sprite.h"
#include "look/widgets/button.h"
#include "look/widgets/plate.h"

namespace look {

using namespace engine;

namespace {

constexpr float textSize = 19;

// Those that a tap would reach. Buttons in the rows of a list belong to no form.
void gatherButtons(Node& node, const Node& field, std::vector<Button*>& buttons) {
  if (!node.visible() || (dynamic_cast<Scroll*>(&node) && !node.holds(field))) return;
  if (auto* button = dynamic_cast<Button*>(&node); button && button->hasText()) {
    const auto met =
        node.stage()->under(node.toScreen({node.size().width / 2, node.size().height / 2}));
    if (!met.empty() && met.front().get() == button) buttons.push_back(button);
  }
  for (const NodeRef& child : node.children()) gatherButtons(*child, field, buttons);
}

Button* mainOf(const std::vector<Button*>& buttons) {
  for (const ButtonKind kind : {ButtonKind::Yellow, ButtonKind::Green}) {
    const auto count = std::ranges::count(buttons, kind, &Button::kind);
    if (count > 0) return count == 1 ? *std::ranges::find(buttons, kind, &Button::kind) : nullptr;
  }
  return buttons.size() == 1 ? buttons.front() : nullptr;
}

}  // namespace

EditField::EditField(FieldStyle style)
    : Edit(make<Label>("", bodyText(textSize)),
           make<Fill>(Size{2.5f, textSize * 1.1f}, palette::cyan),
           {.padding = {14, style.wraps ? 10.f : 4.f},
            .wraps = style.wraps,
            .secret = style.secret,
            .hint = std::move(style.hint),
            .longest = style.longest}) {
  setSize({style.width, style.height});
  if (style.focused) beginWhenShown();
}

void EditField::submit() {
  for (Node* form = parent(); form; form = form->parent()) {
    std::vector<Button*> buttons;
    gatherButtons(*form, *this, buttons);
    if (const Ref<Button> button = mainOf(buttons)) button->press();
    if (!buttons.empty()) return;
  }
}

void EditField::draw(Pen& pen) const {
  drawPart(pen, picture::editBox(size().height, editing()), size());
}

Ref<EditField> editField(FieldStyle style) { return make<EditField>(std::move(style)); }

}  // namespace look
