/*
 * Builds a button from a plate and one label, which holds icon, text and second line as pieces.
 * The setters of its content and kind store their value and call rewrite(), which measures the
 * text at full size and asks for a layout; layout() then shrinks the text if needed and ends in
 * dress(), which picks the face and places the label. Touches take another path: hold() follows
 * the finger and starts the repeated goOn(), while press() decides whether a tap counts.
 */
#include "look/widgets/button.h"

#include "engine/stage.h"

namespace look {

using namespace engine;

// On a dark disc, because no button has a face on which every resource's color stands out.
static PictureRef priceSign(const std::string& name, Color color, float side) {
  // The color is part of the name, so that one icon in two colors gets two names; 0xFFD35A becomes
  // 16765786.
  const int code = color.r << 16 | color.g << 8 | color.b;
  return painted("price/" + name + "/" + std::to_string(code), {side, side}, [=](Canvas& canvas) {
    const Point middle{side / 2, side / 2};
    canvas.circle(middle, side / 2 - 1, palette::ink, {color, 1.4f});
    paintIcon(canvas, name, middle, side * 0.72f, {{lighter(color, 0.3), color}, 0, 0});
  });
}

static constexpr auto held = "held";

// A detail is a second line, and both need some air above and below them.
static float usualTextSize(float height, bool hasDetail) {
  if (hasDetail) return height >= 74 ? 26 : height >= 60 ? 20 : height >= 54 ? 17 : 15;
  return height >= 60 ? 26 : height >= 46 ? 22 : 19;
}

Button::Button(std::string text, std::function<void()> pressed, ButtonStyle style)
    : _text(std::move(text)), _pressed(std::move(pressed)), _style(std::move(style)) {
  auto label = make<Label>("");
  add(_label = label.get());
  setSize({_style.width, _style.height});
  // Once a hold has gone on by a step, letting go must not press as well; a shorter hold still
  // presses.
  const auto tapped = [this] {
    if (!_hasGoneOn) press();
  };
  onTap(*this, tapped,
        {.limit = _style.roll,
         .look = TapStyle::Look::None,
         .sound = noSound,  // press() knows whether it counts
         .pressed = [this](bool down) { hold(down); }});
  rewrite();
}

void Button::setText(std::string text) {
  _text = std::move(text);
  rewrite();
}

void Button::setIcon(std::string icon) {
  _style.icon = std::move(icon);
  rewrite();
}

void Button::setDetail(std::string text, std::string icon) {
  _detail = std::move(text);
  _detailIcon = std::move(icon);
  _priceColor = resourceIconColor(_detailIcon);
  // An earlier setPrice() may have left this set, and the new detail would be red.
  _isShort = false;
  rewrite();
}

void Button::setPrice(std::string amount, std::string icon, Color color, bool isShort) {
  _detail = std::move(amount);
  _detailIcon = std::move(icon);
  _priceColor = color;
  _isShort = isShort;
  rewrite();
}

void Button::setKind(ButtonKind kind) {
  _style.kind = kind;
  rewrite();
}

void Button::setPicture(PictureRef picture, Border reach) {
  _picture = std::move(picture);
  // A width other than 0 keeps rewrite() from widening the button to at least twice its height,
  // which would pull a round one out of shape.
  _style.width = _picture->size.width - reach.left - reach.right;
  setSize({_style.width, _picture->size.height - reach.top - reach.bottom});
  wear(_picture, reach);
  rewrite();
}

Badge& Button::badge() {
  if (!_badge) add(_badge = make<Badge>().get(), 1);
  return *_badge;
}

void Button::setGray(bool gray) {
  // Must come first, because it clears `_dead`. For the same reason a later setGrayLook() makes a
  // dead button take presses again.
  setGrayLook(gray);
  _dead = gray;
}

void Button::setGrayLook(bool gray) {
  _dead = false;
  _gray = gray;
  rewrite();
}

void Button::press() {
  double now = stage()->clock().seconds();
  if (!takesPresses() || now < _readyAt) return;
  // With a guard of 2, a press at 10 s bars others until 12 s. It is set before the call, so that
  // a press from within is refused too.
  _readyAt = now + _guard;
  playClick(_style.sound);
  if (auto call = _pressed) call();  // it may give the button another
}

void Button::hold(bool down) {
  constexpr double firstWait = 0.5, nextWait = 0.12;
  _down = down && takesPresses();
  if (_down) _hasGoneOn = false;
  // A hold of 1 s calls goOn() at about 0.5, 0.62, 0.74, 0.86 and 0.98 s.
  if (_down && _step)
    run(sequence({wait(firstWait), forever(sequence({call([this] { goOn(); }), wait(nextWait)}))}),
        held);
  else
    stop(held);
  if (_picture) run(_down ? scaleTo(0.06, 0.95f) : scaleTo(0.12, 1), "press");
  dress();
}

void Button::goOn() {
  // Asked before each step, since a step may itself disable the button. A first step that answers
  // false leaves `_hasGoneOn` unset, so letting go still presses.
  if (!takesPresses() || !_step()) return stop(held);
  _hasGoneOn = true;
  stage()->forgetClick();  // the answer to this step comes before the next one
}

// The picture of its state; the text goes down with the face.
void Button::dress() {
  float height = size().height, middle = height / 2;
  if (_picture) {
    setFilter({.gray = _gray});
  } else {
    wear(picture::button(_gray ? ButtonKind::Gray : _style.kind, height,
                         _down ? picture::State::Pressed : picture::State::Normal));
    middle = height - picture::buttonFace(height) / 2 - (_down ? 3 : 0);
  }
  _label->setPosition(size().width / 2, middle);
}

void Button::write(float textSize) {
  // A button with a picture is grayed by the filter in dress(), so its words keep the colors of
  // its kind.
  ButtonKind kind = _gray && !_picture ? ButtonKind::Gray : _style.kind;
  ButtonColors colors = buttonColors(kind);
  TextStyle style = brassText(textSize);
  if (kind != ButtonKind::Yellow) {
    style = outlinedText(textSize, colors.text);
    style.edgeColor = darker(colors.lip, 0.35);
    style.edgeWidth = 1.5f;
  }
  style.align = TextAlign::Centre;
  style.lineGap = -2;
  style.capitals = true;

  std::vector<RichPiece> pieces;
  auto add = [&](const std::string& text, const std::string& icon, std::optional<Color> own,
                 float size) {
    const IconStyle plain{{colors.text}, 0, kind == ButtonKind::Yellow ? 0 : 2.f};
    // An icon with a color of its own becomes a sign on a disc; the others are painted in the text
    // color.
    if (!icon.empty())
      pieces.push_back({.kind = RichPiece::Kind::Picture,
                        .picture = own ? priceSign(icon, *own, std::round(size * 1.5f))
                                       : look::icon(icon, std::round(size * 1.35f), plain)});
    if (!text.empty()) pieces.push_back({.text = (icon.empty() ? "" : " ") + text, .size = size});
  };
  add(_text, _style.icon, resourceIconColor(_style.icon), textSize);
  if (!_detail.empty()) {
    pieces.push_back({.text = "\n"});
    add(_detail, _detailIcon, _priceColor, std::min(18.f, textSize));
    // The last piece is the amount, because add() puts the icon before the text and `_detail` is
    // not empty here.
    pieces.back().asWritten = true;
    if (_isShort)
      pieces.back().color =
          kind == ButtonKind::Yellow ? darker(palette::red, 0.3) : lighter(palette::red, 0.35);
  }
  _label->setStyle(style);
  _label->setPieces(std::move(pieces));
}

void Button::rewrite() {
  float height = size().height;
  _textSize = _style.textSize > 0 ? _style.textSize : usualTextSize(height, !_detail.empty());
  write(_textSize);
  // Kept for the full size, so that layout() always shrinks from there and the text can grow again
  // when there is more room.
  _textWidth = _label->textWidth();
  // At height 48, a text of 100 gives a width of 132, and one of 50 gives the least, 96.
  if (_style.width == 0) setSize({std::max(2 * height, _textWidth + 32), height});
  askLayout();
}

void Button::layout() {
  // The text keeps clear of the cut corners.
  const float room =
      size().width -
      (size().width > 2 * size().height ? std::max(24.f, size().height * 0.55f) : 18);
  const float least = _text.empty() ? 10 : type::smallest;
  float textSize = _textSize;
  // In a button of 132 by 48 the room is 132 - 26.4 = 105.6, so a text of 120 at size 22 goes down
  // to 19.
  if (_textWidth > room) textSize = std::max(least, std::floor(textSize * room / _textWidth));
  if (textSize != _label->style().size) write(textSize);
  dress();
  if (_badge) _badge->setPosition(size().width - 4, size().height - 3);
}

Ref<Button> button(std::string text, std::function<void()> pressed, ButtonStyle style) {
  return make<Button>(std::move(text), std::move(pressed), std::move(style));
}

Ref<Button> roundButton(const std::string& icon, std::function<void()> pressed, ButtonKind kind,
                        float diameter) {
  // There is no text, but the icon's size follows from the text size, so this sets how much of the
  // disc the icon fills.
  auto made =
      button("", std::move(pressed), {.kind = kind, .icon = icon, .textSize = diameter * 0.45f});
  made->setPicture(picture::roundButton(kind, diameter), picture::bleed);
  return made;
}

Ref<Button> closeButton(std::function<void()> pressed, float side) {
  auto made = button("", std::move(pressed), {.roll = TapStyle{}.limit});  // it is small
  made->setPicture(picture::closeButton(side), picture::bleed);
  made->setName("close");  // it has no text to find it by
  return made;
}

Ref<Button> helpButton(std::function<void()> pressed) {
  auto made = button("?", std::move(pressed), {.kind = ButtonKind::Blue, .textSize = 24});
  made->setPicture(picture::helpButton(38), picture::bleed);
  return made;
}

}  // namespace look
