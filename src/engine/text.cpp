/*
 * Turns strings into labels: measures text by summing glyph widths, splits color codes into
 * pieces, and keeps a label's nodes, layout and picture in step. New text or style goes through
 * arrange(), which builds nodes, flows the lines, sets the size and then places the parts; a size
 * given by a box skips the building and only flows and places. The picture is dropped whenever it
 * may no longer match, and draw() makes it again on demand.
 */
#include "engine/text.h"

#include "engine/pen.h"
#include "engine/sprite.h"
#include "engine/text_layout.h"
#include "engine/utf8.h"

namespace engine {

std::string capitals(std::string_view text) {
  std::string large;
  while (!text.empty()) appendCharacter(large, toLarge(nextCharacter(text)));
  return large;
}

float textWidth(std::string_view text, float size, bool bold) {
  float width = 0;
  while (!text.empty())
    width += glyph(nextCharacter(text), bold ? Weight::Bold : Weight::Regular).advance;
  return width * size;
}

// Whole points: size 18 gives 22.5, which rounds to 23.
float lineHeight(float size) { return std::round(size * 1.25f); }

// Asks the bold weight alone; an empty text passes.
bool inFont(std::string_view text) {
  while (!text.empty())
    if (!glyph(nextCharacter(text), Weight::Bold).known) return false;
  return true;
}

std::vector<RichPiece> colorPieces(std::string_view text) {
  auto code = [&](std::size_t at) -> std::optional<Color> {
    // Seven bytes must be left, so "#12" at the end stays plain text.
    if (at + 7 > text.size() || text[at] != '#') return {};
    std::uint32_t value = 0;
    for (char c : text.substr(at + 1, 6)) {
      if (!std::isxdigit(static_cast<unsigned char>(c))) return {};
      // The digit is known to be hexadecimal, so anything above '9' is a letter, and 0x20 folds it
      // to small: 'F' becomes 'f', which gives 15.
      value = value * 16 + std::uint32_t(c <= '9' ? c - '0' : (c | 0x20) - 'a' + 10);
    }
    return Color::hex(value);
  };
  std::vector<RichPiece> pieces;
  RichPiece piece;
  for (std::size_t at = 0; at < text.size();) {
    if (auto color = code(at)) {
      if (!piece.text.empty()) pieces.push_back(piece);
      piece.text.clear();
      piece.color = color;
      at += 7;
    } else {
      piece.text += text[at++];
    }
  }
  if (!piece.text.empty()) pieces.push_back(std::move(piece));
  return pieces;
}

Label::Label(std::string text, TextStyle style) : _style(std::move(style)) {
  _pieces.push_back({.text = std::move(text)});
  arrange();
}

Label::~Label() = default;

void Label::setText(std::string text) { setPieces({{.text = std::move(text)}}); }

void Label::setRich(std::string_view text) { setPieces(colorPieces(text)); }

void Label::setPieces(std::vector<RichPiece> pieces) {
  _pieces = std::move(pieces);
  arrange();
}

// No measure depends on the color, so the layout stays and only the picture is made anew.
void Label::setColor(Color color) {
  if (_style.color == color) return;
  _style.color = color;
  _picture = nullptr;
}

void Label::setStyle(TextStyle style) {
  _style = std::move(style);
  arrange();
}

int Label::lineCount() const { return int(_layout->lines.size()); }
float Label::textWidth() const { return _layout->textWidth; }

// Walks the runs in order and looks each up in the first piece's text, since a run does not know
// its byte offset. The last run that begins at or before the byte decides; past its end, substr
// stops at the run's full width.
Rect Label::caretAt(std::size_t byte) const {
  const std::string& text = _pieces.front().text;
  float top = (size().height + _layout->size.height) / 2, height = lineHeight(_style.size);
  Rect caret{_layout->left, top - height, 0, height};
  std::size_t begin = 0;
  for (const auto& line : _layout->lines)
    for (const auto& run : line.runs) {
      begin = std::min(text.find(run.text, begin), text.size());  // blanks at breaks are left out
      if (begin > byte) return caret;
      std::string_view before = std::string_view(run.text).substr(0, byte - begin);
      caret.x = run.x + engine::textWidth(before, run.size, run.weight == Weight::Bold);
      caret.y = top - line.top - line.height;
      begin += run.text.size();
    }
  return caret;
}

void Label::onPiece(std::function<void(const std::string&, Point)> tapped) {
  _pieceTapped = std::move(tapped);
}

std::string Label::text() const {
  std::string all;
  for (const RichPiece& piece : _pieces) all += piece.text;
  return all;
}

// Nodes come first because flow() measures them, and the size is set before place(), which reads
// it. Lines are broken by the style's width again, so a width given by a box lasts only until the
// next call.
void Label::arrange() {
  for (const NodeRef& node : _nodes)
    if (node) node->remove();
  _nodes.clear();
  for (const RichPiece& piece : _pieces) {
    NodeRef& node = _nodes.emplace_back();
    if (piece.kind == RichPiece::Kind::Picture && piece.picture) node = make<Sprite>(piece.picture);
    if (piece.kind == RichPiece::Kind::Node && piece.make) node = piece.make();
  }
  _layout = flow(_style.width);
  setSize(_layout->size);
  place();
}

// Works on a copy for capitals, so _pieces keeps what text() returns.
std::shared_ptr<const TextLayout> Label::flow(float width) const {
  TextStyle style = _style;
  style.width = width;
  if (!style.capitals) return std::make_shared<TextLayout>(layOut(_pieces, _nodes, style));
  auto pieces = _pieces;
  for (RichPiece& piece : pieces)
    if (!piece.asWritten) piece.text = capitals(piece.text);
  return std::make_shared<TextLayout>(layOut(pieces, _nodes, style));
}

Size Label::wantedSize(float widest) {
  Size own = Node::wantedSize(widest);
  if (own.width <= widest || widest <= 0) return own;
  auto wrapped = flow(widest);
  // Rounded up, so that a box which gives this width back does not break the longest line.
  return {std::ceil(wrapped->textWidth), wrapped->size.height};
}

void Label::giveSize(Size given) {
  if (given == size()) return;
  Node::giveSize(given);
  _layout = flow(given.width);
  place();
}

void Label::place() {
  for (const NodeRef& area : _areas) area->remove();
  _areas.clear();
  for (const NodeRef& node : _nodes)
    if (node) node->detach();
  _picture = nullptr;
  // The layout stands centred in the height, y growing upward: 20 points of text in a box of 40
  // have their top at 30.
  float top = size().height - (size().height - _layout->size.height) / 2;
  for (const auto& line : _layout->lines)
    for (const auto& run : line.runs) {
      const RichPiece& piece = _pieces[run.piece];
      NodeRef part = _nodes[run.piece];
      if (!part && !piece.touchable) continue;
      // One area per run: a link broken over two lines gets two, with the same name.
      if (!part) _areas.push_back(part = make<Node>(Size{run.width, line.height}));
      part->setAnchor(0.5f, 0.5f);
      part->setPosition(run.x + run.width / 2, top - line.top - line.height / 2);
      if (piece.touchable) {
        part->setName(piece.name);
        // A list below still scrolls when the finger starts on a link.
        onTap(*part,
              [this, node = part.get(), name = piece.name] {
                Size area = node->size();
                // A copy: the handler may end this label.
                if (auto tapped = _pieceTapped)
                  tapped(name, node->toScreen({area.width / 2, area.height / 2}));
              },
              {.look = TapStyle::Look::None, .through = true});
      }
      add(part);
    }
}

void Label::draw(Pen& pen) const {
  if (_layout->textWidth <= 0) return;
  if (!_picture) _picture = textPicture(_layout, _pieces, _style);
  float margin = textMargin(_style), below = (size().height - _layout->size.height) / 2;
  pen.picture(_picture, {_layout->left - margin, below - margin, _picture->size.width,
                         _picture->size.height});
}

}  // namespace engine
