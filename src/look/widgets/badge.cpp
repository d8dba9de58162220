/*
 * Shows a number, a text or a dot on a plate sized to fit, with every setter ending in show(),
 * which hides the badge or lets it pop as it appears.
 */
#include "look/widgets/badge.h"

namespace look {

using namespace engine;

constexpr float badgeHeight = 24;

Badge::Badge(int number) {
  auto label = make<Label>("", bodyText(badgeHeight * 0.625f, palette::white));
  _label = label.get();
  add(label);
  setNumber(number);
}

void Badge::setNumber(int number) {
  constexpr int most = 99;
  // 100 gives "99+", 7 gives "7", and 0 gives the empty text that hides the badge.
  setText(number > most ? std::to_string(most) + "+" : number > 0 ? std::to_string(number) : "");
}

void Badge::setText(std::string text) {
  bool shown = !text.empty();
  _label->setText(std::move(text));
  wear(picture::badge(badgeHeight));
  setSize({std::max(badgeHeight, _label->textWidth() + 14), badgeHeight});
  _label->setPosition(size().width / 2, size().height / 2);
  show(shown);
}

void Badge::setDot(bool shown) {
  _label->setText("");
  wear(picture::dot());
  setSize({16, 16});
  show(shown);
}

void Badge::pop() {
  setScale(1.25f);
  run(scaleTo(0.2, 1), "pop");
}

void Badge::show(bool shown) {
  // Asked before setVisible(), or a badge that appears would count as visible already.
  if (shown && !visible()) pop();
  setVisible(shown);
}

}  // namespace look
