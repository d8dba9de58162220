#include "engine/edit.h"

namespace engine {
namespace {

constexpr std::string_view dot = "•";

bool startsCharacter(char byte) { return (byte & 0xC0) != 0x80; }

std::size_t characters(std::string_view text) {
  return std::size_t(std::count_if(text.begin(), text.end(), startsCharacter));
}

// Slides a text of length `all` no more than needed to show `low` to `high` through the window.
float slide(float slid, float low, float high, float all, float window) {
  return std::max(0.0f, std::min({std::max(slid, high - window), low, all - window}));
}

}  // namespace

Edit::Edit(Ref<Label> label, NodeRef caret, EditStyle style)
    : _label(std::move(label)),
      _caret(std::move(caret)),
      _area(make<Node>()),
      _style(std::move(style)) {
  add(_area);
  _area->setAnchor(0, 1)->setClipped(true);
  _area->add(_label);
  _area->add(_caret);
  _label->setAnchor(0, 1);
  _caret->setVisible(false);
  onTap(*this, [this] { begin(); }, {.look = TapStyle::Look::None});

  auto elsewhere = make<Node>();
  elsewhere->listen({.began =
                         [this](const Touch& touch) {
                           if (!hit(fromScreen(touch.at))) end();
                           return false;
                         },
                     .capture = true});
  add(elsewhere);
  show();
}

void Edit::setValue(std::string value) {
  bool atEnd = _at == _value.size();
  _value = std::move(value);
  _at = atEnd ? _value.size() : std::min(_at, _value.size());
  while (_at < _value.size() && !startsCharacter(_value[_at])) --_at;
  show();
}

void Edit::begin() {
  if (_editing || !stage()) return;
  _editing = true;
  _at = _value.size();
  stage()->focus(this, {.text = [this](std::string_view text) { type(text); },
                        .key = [this](Key key) { return press(key); },
                        .lost = [this] { ended(); }});
  // Seen and unseen by opacity: hiding a node would ask for a layout each time.
  _caret->run(forever(sequence({fadeIn(0), wait(0.5), fadeOut(0), wait(0.5)})), "blink");
  changeLook(true);
  show();
  tell(Event::Began);
}

void Edit::end() {
  if (_editing && stage()) stage()->blur(this);
}

void Edit::ended() {
  NodeRef self = this;
  _editing = false;
  _caret->stop("blink");
  changeLook(false);
  show();
  tell(Event::Ended);
  tell(Event::Return);
}

void Edit::tell(Event event) {
  if (auto told = _told) told(event);
}

void Edit::type(std::string_view text) {
  _value.insert(_at, text);
  _at += text.size();
  show();
  tell(Event::Changed);
}

std::size_t Edit::before(std::size_t at) const {
  while (at > 0 && !startsCharacter(_value[--at])) {
  }
  return at;
}

bool Edit::press(Key key) {
  switch (key) {
    case Key::Back:
    case Key::Enter:
      end();
      break;
    case Key::Erase: {
      std::size_t from = before(_at);
      if (from == _at) break;
      _value.erase(from, _at - from);
      _at = from;
      show();
      tell(Event::Changed);
      break;
    }
    case Key::Left:
      _at = before(_at), askLayout();
      break;
    case Key::Right:
      while (_at < _value.size() && !startsCharacter(_value[++_at])) {
      }
      askLayout();
      break;
  }
  return true;
}

void Edit::show() {
  std::string text = _value;
  if (_style.secret) {
    text.clear();
    for (std::size_t i = characters(_value); i > 0; --i) text += dot;
  }
  bool hint = text.empty() && !_editing;
  _label->setText(hint ? _style.hint : text);
  _label->setOpacity(hint ? 130 : 255);
  _caret->setVisible(_editing);
  askLayout();
}

void Edit::layout() {
  const Padding& pad = _style.padding;
  Size room{size().width - pad.left - pad.right, size().height - pad.top - pad.bottom};
  put(*this, *_area, {pad.left, pad.top, room.width, room.height});
  if (_style.wraps && _label->style().width != room.width) {
    TextStyle style = _label->style();
    style.width = room.width;
    _label->setStyle(style);
  }
  std::size_t shown = _style.secret ? characters(_value.substr(0, _at)) * dot.size() : _at;
  Rect caret = _label->caretAt(_editing ? shown : 0);
  Size text = _label->size();
  float thick = _caret->size().width, top = text.height - caret.y - caret.height;
  if (_style.wraps)
    _slid.y = slide(_slid.y, top, top + caret.height, text.height, room.height);
  else
    _slid.x = slide(_slid.x, caret.x, caret.x + thick, text.width + thick, room.width);
  Point corner{-_slid.x, _style.wraps ? room.height + _slid.y : (room.height + text.height) / 2};
  _label->setPosition(corner);
  _caret->setPosition(corner.x + caret.x + thick / 2,
                      corner.y - text.height + caret.y + caret.height / 2);
}

}  // namespace engine
