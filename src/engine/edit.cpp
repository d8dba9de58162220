/*
 * Keeps a text with two byte offsets, _at for the caret and _from for the other end of the
 * selection, and turns touches, keys and composed text into changes of them. begin() takes the
 * stage's focus, whose handlers lead text to insert() and keys to press(); end() only gives the
 * focus up, and the rest happens in ended(). Typing, erasing and cutting all go through insert().
 * show() then refreshes the label and asks for a layout, which slides the text to the caret and
 * places the marks.
 */
#include "engine/edit.h"

#include "engine/pen.h"
#include "engine/text_layout.h"
#include "engine/utf8.h"

namespace engine {
namespace {

constexpr std::string_view dot = "•";

// Slides a text of length `all` no more than needed to show `low` to `high` through the window.
float slide(float slid, float low, float high, float all, float window) {
  // With a window of 100 on a text of 300, a caret from 150 to 152 moves a slide of 0 to 52, just
  // enough to show its far edge. A text shorter than the window gives 0.
  return std::max(0.0f, std::min({std::max(slid, high - window), low, all - window}));
}

// What a box keeps of a text: so many characters, and no control codes. The clipboard holds
// anything.
std::string accepted(std::string_view text, std::size_t room, char32_t lineBreak) {
  std::string kept;
  while (!text.empty() && room > 0) {
    char32_t character = nextCharacter(text);
    if (character == '\n') character = lineBreak;
    if (character == '\t') character = ' ';
    // Dropped characters use up no room.
    if ((character < ' ' && character != '\n') || character == 0x7F) continue;
    appendCharacter(kept, character);
    --room;
  }
  return kept;
}

void gatherBoxes(Node& node, std::vector<Edit*>& boxes) {
  if (!node.visible()) return;
  if (auto* box = dynamic_cast<Edit*>(&node)) {
    // A box counts only if it is the first thing met at a point just inside its left edge, so Tab
    // passes over covered boxes.
    const auto met = node.stage()->under(node.toScreen({1, node.size().height / 2}));
    if (!met.empty() && met.front().get() == box) boxes.push_back(box);
  }
  for (const NodeRef& child : node.children()) gatherBoxes(*child, boxes);
}

}  // namespace

struct Edit::Marks final : Node {
  std::vector<Rect> bands;
  Color color;
  void draw(Pen& pen) const override {
    for (const Rect& band : bands) pen.fill(band, color);
  }
};

Edit::Edit(Ref<Label> label, NodeRef caret, EditStyle style)
    : _label(std::move(label)),
      _caret(std::move(caret)),
      _area(make<Node>()),
      _style(std::move(style)) {
  add(_area);
  _area->setAnchor(0, 1)->setClipped(true);
  auto marks = make<Marks>();
  _marks = marks.get();
  _area->add(marks);
  _area->add(_label);
  _area->add(_caret);
  _label->setAnchor(0, 1);
  _caret->setVisible(false);
  listenToPointer();
  show();
}

// A tap sets the caret and a drag selects. A drag up or down may be meant for a list around the
// box.
void Edit::listenToPointer() {
  static constexpr float stray = 10;
  const auto follow = [this](const Touch& touch) {
    NodeRef self = this;
    const Point way = touch.moved();
    // Until editing has begun, a touch that went 12 points up and 4 across is left alone; 12 up
    // and 15 across selects.
    if (!_editing && std::abs(way.y) > std::max(stray, std::abs(way.x))) return;
    const auto tapped = _value;
    begin();
    _beganByItself = false;
    // begin() tells Began, and its handler may have changed the value.
    if (!_composed.empty() || _value != tapped) return;  // what was tapped is no longer there
    moveCaret(nearest(_label->fromScreen(touch.start)));
    moveCaret(nearest(_label->fromScreen(touch.at)), Select::Yes);
  };
  const auto dragged = [follow](const Touch& touch) {
    if (std::hypot(touch.moved().x, touch.moved().y) > stray) follow(touch);
  };
  listen({.began = {}, .moved = dragged, .ended = follow});

  auto elsewhere = make<Node>();
  elsewhere->listen({.began =
                         [this](const Touch& touch) {
                           // False in every case: the node only watches for touches outside the
                           // box and takes none.
                           if (!_editing || hit(fromScreen(touch.at))) return false;
                           const auto met = stage()->under(touch.at);
                           if (met.empty() || std::ranges::count(_spared, met.front()) == 0) end();
                           return false;
                         },
                     .capture = true});
  add(elsewhere);
}

void Edit::cleaned() {
  _told = nullptr;
  _entered = nullptr;
  _spared.clear();
}

void Edit::setValue(std::string value) {
  // The caret stays before what follows it, if that is still there.
  const std::string after = _value.substr(_at);
  _value = std::move(value);
  // With "1200" and the caret behind "12", a new value "15000" still ends in "00", so the caret
  // goes to 3.
  _at = _value.ends_with(after) ? _value.size() - after.size() : std::min(_at, _value.size());
  // The old offset may fall inside a character of the new text.
  if (_at < _value.size() && !startsCharacter(_value[_at])) _at = characterBefore(_value, _at);
  _from = _at;
  show();
}

void Edit::selectAll() {
  _from = 0;
  moveCaret(_value.size(), Select::Yes);
}

void Edit::begin() {
  if (_editing || !stage()) return;
  _editing = true;
  _beganByItself = false;
  _from = _at = _value.size();
  const auto composing = [this](std::string_view text) {
    if (!text.empty() && _from != _at) insert({});
    // insert() tells Changed, and its handler may have ended the editing, so _editing is asked
    // again. A secret box shows nothing of what is composed.
    if (_editing && !_style.secret) _composed = accepted(text, _style.longest, ' ');
    show();
  };
  stage()->focus(this, {.text = [this](std::string_view text) { insert(text); },
                        .key = [this](Key key) { return press(key); },
                        .lost = [this] { ended(); },
                        .composing = composing,
                        .caret = [this] { return _caret->toScreen({}); }});
  // Seen and unseen by opacity: hiding a node would ask for a layout each time.
  _caret->run(forever(sequence({fadeIn(0), wait(0.5), fadeOut(0), wait(0.5)})), "blink");
  changeLook(true);
  show();
  tell(Event::Began);
}

void Edit::beginWhenShown() {
  run(call([this] {
        if (!shown() || _editing) return;
        begin();
        selectAll();
        // Set last, as begin() clears it. Back then ends the editing but reports the key as
        // unused.
        _beganByItself = true;
      }),
      "begin");
}

void Edit::end() {
  if (_editing && stage()) stage()->blur(this);
}

void Edit::ended() {
  // Holds the box, as a handler told below may drop the last other reference to it.
  NodeRef self = this;
  _editing = false;
  _composed.clear();
  _from = _at;
  _caret->stop("blink");
  changeLook(false);
  show();
  tell(Event::Ended);
  tell(Event::Return);
}

void Edit::tell(Event event) {
  // A copy, because the handler may lead to cleaned(), which empties _told while it runs.
  if (auto told = _told) told(event);
}

void Edit::insert(std::string_view text) {
  NodeRef self = this;
  _value.erase(first(), last() - first());
  // Counted after the selection is gone: with longest 10 and 8 characters left, a paste of 5 keeps
  // 2. The min keeps the unsigned difference from wrapping when setValue() has put in more than
  // longest.
  const std::size_t room = _style.longest - std::min(_style.longest, countCharacters(_value));
  const std::string kept = accepted(text, room, _style.wraps ? '\n' : ' ');
  _value.insert(first(), kept);
  _from = _at = first() + kept.size();
  _composed.clear();
  show();
  tell(Event::Changed);
}

// The selection, or without one all from the caret to a place.
void Edit::erase(std::size_t towards) {
  if (_from == _at) _from = towards;
  if (_from != _at) insert({});
}

void Edit::moveCaret(std::size_t to, Select select) {
  _at = to;
  if (select == Select::No) _from = to;
  _caret->setOpacity(255);
  askLayout();
}

void Edit::enter() {
  // With an _entered handler neither end() nor submit() is called here.
  if (auto entered = _entered) return entered();
  end();
  if (shown()) submit();
}

void Edit::beginBeside(int places) {
  std::vector<Edit*> boxes;
  gatherBoxes(stage()->root(), boxes);
  const auto own = std::ranges::find(boxes, this);
  if (own == boxes.end()) return;
  const auto count = std::ssize(boxes);
  // Adding count keeps the remainder from being negative: of 3 boxes, one place before the first
  // is (0 - 1 + 3) % 3 = 2, the last.
  const Ref<Edit> next = boxes[std::size_t((own - boxes.begin() + places + count) % count)];
  next->begin();
  next->selectAll();
}

bool Edit::press(Key key) {
  if (!_composed.empty()) return true;  // the keys belong to the input method
  NodeRef self = this;
  const bool selected = _from != _at;
  // The keys from SelectLeft to SelectEnd must stay together in the enum, with no plain movement
  // among them.
  const Select select = key >= Key::SelectLeft && key <= Key::SelectEnd ? Select::Yes : Select::No;
  // With offsets 2 to 5 selected, plain Left goes to 2 and plain Right to 5 instead of one
  // character on.
  const bool collapses = selected && select == Select::No;
  switch (key) {
    case Key::Back:
      end();
      return !_beganByItself;
    case Key::Enter:
      enter();
      break;
    case Key::Tab:
      beginBeside(1);
      break;
    case Key::TabBack:
      beginBeside(-1);
      break;
    case Key::Erase:
      erase(characterBefore(_value, _at));
      break;
    case Key::Delete:
      erase(characterAfter(_value, _at));
      break;
    case Key::Left:
    case Key::SelectLeft:
      moveCaret(collapses ? first() : characterBefore(_value, _at), select);
      break;
    case Key::Right:
    case Key::SelectRight:
      moveCaret(collapses ? last() : characterAfter(_value, _at), select);
      break;
    case Key::Up:
    case Key::SelectUp:
      moveCaret(linesAway(1), select);
      break;
    case Key::Down:
    case Key::SelectDown:
      moveCaret(linesAway(-1), select);
      break;
    case Key::Home:
    case Key::SelectHome:
      moveCaret(nearest({0, caretAt(_at).y + caretAt(_at).height / 2}), select);
      break;
    case Key::End:
    case Key::SelectEnd:
      moveCaret(
          nearest({_label->size().width + size().width, caretAt(_at).y + caretAt(_at).height / 2}),
          select);
      break;
    case Key::SelectAll:
      selectAll();
      break;
    case Key::Copy:
    case Key::Cut:
      // Cut stops here too, so a secret text is neither copied nor erased.
      if (!selected || _style.secret) break;
      stage()->copy(_value.substr(first(), last() - first()));
      if (key == Key::Cut) insert({});
      break;
  }
  return true;
}

Rect Edit::caretAt(std::size_t at) const {
  const std::string_view before = std::string_view(_value).substr(0, at);
  // A dot has 3 bytes: behind "añ", at byte 3 of the value, two characters come before, so the
  // label is asked for byte 6.
  return _label->caretAt(_style.secret ? countCharacters(before) * dot.size() : at);
}

// First the line, then the place within it. Of equal places the last is taken, except at the start.
std::size_t Edit::nearest(Point inLabel) const {
  std::size_t best = 0;
  std::pair least{unlimited, unlimited};
  for (std::size_t at = 0;; at = characterAfter(_value, at)) {
    const Rect caret = caretAt(at);
    // Pairs compare height first, so a far place on the touched line beats a near one on the next.
    const std::pair distance{std::abs(caret.y + caret.height / 2 - inLabel.y),
                             std::abs(caret.x - inLabel.x)};
    if (distance < least || (distance == least && inLabel.x > caret.x)) least = distance, best = at;
    if (at == _value.size()) return best;
  }
}

std::size_t Edit::linesAway(float lines) const {
  const Rect caret = caretAt(_at);
  // y grows upward here. From a caret at y 40 and 20 high, one line up aims at 70, the middle of
  // the line from 60 to 80.
  return nearest({caret.x, caret.y + caret.height * (0.5f + lines)});
}

void Edit::show() {
  std::string text = _value;
  if (_style.secret) {
    text.clear();
    for (std::size_t i = countCharacters(_value); i > 0; --i) text += dot;
  } else {
    text.insert(_at, _composed);
  }
  _label->setText(text.empty() ? _style.hint : text);
  _label->setOpacity(text.empty() ? 130 : 255);
  _caret->setVisible(_editing);
  askLayout();
}

// A band behind the selection, or a line below what is being composed; one for each line of text.
void Edit::mark(Point labelFoot) {
  _marks->bands.clear();
  const std::string shown = _label->text();
  const bool composing = !_composed.empty();
  _marks->color = composing ? _label->style().color : _style.selection;
  const std::string_view text = composing ? shown : _value;
  const auto placeOf = [&](std::size_t at) {
    return composing ? _label->caretAt(at) : caretAt(at);
  };
  const std::size_t end = last() + _composed.size();
  Rect band = placeOf(first());
  for (std::size_t at = first(); at < end;) {
    at = characterAfter(text, at);
    const Rect next = placeOf(at);
    // A band is stored at a line break or at the end. In a label 100 wide, a selection from x 30
    // to x 20 on the line after a break gives widths of 70 and 20.
    const bool breaks = next.y != band.y;
    band.width = (breaks ? _label->size().width : next.x) - band.x;
    if (!breaks && at < end) continue;
    _marks->bands.push_back(
        {labelFoot.x + band.x, labelFoot.y + band.y, band.width, composing ? 2 : band.height});
    band = next;
  }
}

void Edit::layout() {
  const Padding& pad = _style.padding;
  Size room{size().width - pad.left - pad.right, size().height - pad.top - pad.bottom};
  put(*this, *_area, {pad.left, pad.top, room.width, room.height});
  // The width decides how the text breaks, so it is set before the caret and the size are read.
  if (_style.wraps && _label->style().width != room.width) {
    TextStyle style = _label->style();
    style.width = room.width;
    style.typed = true;
    _label->setStyle(style);
  }
  // While composing, the place behind the composed text comes from the label itself. Without
  // editing the caret counts as at 0, which slides the text back to its start.
  Rect caret =
      _composed.empty() ? caretAt(_editing ? _at : 0) : _label->caretAt(_at + _composed.size());
  Size text = _label->size();
  // Carets are measured from the label's foot, wrapped text slides from its top: in a text 100
  // high, a caret at 60 and 20 high has top 20.
  float thick = _caret->size().width, top = text.height - caret.y - caret.height;
  if (_style.wraps)
    _slid.y = slide(_slid.y, top, top + caret.height, text.height, room.height);
  else
    _slid.x = slide(_slid.x, caret.x, caret.x + thick, text.width + thick, room.width);
  // A single line is centred: 20 high in a room of 40, its top comes to 30 and its foot to 10.
  Point corner{-_slid.x, _style.wraps ? room.height + _slid.y : (room.height + text.height) / 2};
  _label->setPosition(corner);
  _caret->setPosition(corner.x + caret.x + thick / 2,
                      corner.y - text.height + caret.y + caret.height / 2);
  mark({corner.x, corner.y - text.height});
}

}  // namespace engine
