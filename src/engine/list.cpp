#include "engine/list.h"

#include "engine/action.h"

namespace engine {

// A list that is new or has just been emptied may still wait for its rows, so it doesn't say at
// once that there are none. Meanwhile the placeholder can be replaced.
static void showLater(Node& list, const NodeRef& placeholder) {
  placeholder->setOpacity(0);
  list.run(sequence({wait(1), call([&placeholder] { placeholder->run(fadeIn(0.2)); })}),
           "placeholder");
}

Rows::Rows(ListStyle style, Make make)
    : Scroll(engine::make<Sheet>()), _style(style), _make(std::move(make)) {}

void Rows::cleaned() {
  Scroll::cleaned();
  _make = nullptr;
}

Node* Rows::row(int at) const {
  return at >= 0 && at < count() ? _rows[std::size_t(at)].get() : nullptr;
}

float Rows::top(int row) {
  layoutNow();
  std::size_t line = std::size_t(std::max(0, row) / _style.columns);
  return line < _tops.size() ? _tops[line] - _style.padding.top : range().y;
}

void Rows::setPlaceholder(NodeRef shownWhenEmpty) {
  const bool isNew = !_placeholder;
  if (_placeholder) _placeholder->remove();
  _placeholder = std::move(shownWhenEmpty);
  if (running("placeholder")) _placeholder->setOpacity(0);
  if (isNew) showLater(*this, _placeholder);
  add(_placeholder);
  askLayout();
}

void Rows::reset(int count, From from) {
  if (_placeholder && count == 0 && !_rows.empty()) showLater(*this, _placeholder);
  auto old = std::exchange(_rows, std::vector<NodeRef>(std::size_t(count)));
  for (auto& row : old)
    if (row) row->remove();
  if (from == From::Top) {
    stopScrolling();
    moveTo({});
  }
  askLayout();
}

void Rows::insertRow(int at) {
  _rows.insert(_rows.begin() + at, nullptr);
  askLayout();
}

void Rows::eraseRow(int at) {
  free(at);
  _rows.erase(_rows.begin() + at);
  askLayout();
}

void Rows::renewRow(int at) {
  free(at);
  askLayout();
}

Node& Rows::build(int row) {
  auto& node = _rows[std::size_t(row)];
  if (!node) {
    node = _make(row);
    content().add(node);
  }
  return *node;
}

void Rows::free(int row) {
  if (NodeRef freed = std::exchange(_rows[std::size_t(row)], nullptr)) freed->remove();
}

Size Rows::contentSize(float widest) {
  const Padding& pad = _style.padding;
  int columns = _style.columns, lines = (count() + columns - 1) / columns;
  float gaps = _style.gap * float(columns - 1);
  _columnWidth = std::max(0.0f, widest - pad.left - pad.right - gaps) / float(columns);

  auto height = [&](int row) { return build(row).wantedSize(_columnWidth).height; };
  float equal = 0;
  if (_style.heights == ListStyle::Heights::Equal && count() > 0) {
    auto built = std::find_if(_rows.begin(), _rows.end(), [](auto& row) { return bool(row); });
    equal = height(built == _rows.end() ? 0 : int(built - _rows.begin()));
  }
  float end = pad.top;
  _tops = {end};
  for (int line = 0; line < lines; ++line) {
    float highest = equal;
    if (_style.heights == ListStyle::Heights::Own)
      for (int row = line * columns; row < std::min(count(), (line + 1) * columns); ++row)
        highest = std::max(highest, height(row));
    _tops.push_back(end += highest + _style.gap);
  }
  return {widest, end - (lines > 0 ? _style.gap : 0) + pad.bottom};
}

void Rows::scrolled() {
  if (_placeholder) {
    // Near the upper end, where the rows would be.
    const float fromTop = std::max(90.f, _placeholder->size().height / 2 + 40);
    _placeholder
        ->setPosition(size().width / 2, size().height - std::min(fromTop, size().height / 2))
        ->setVisible(_rows.empty());
  }
  bool all = _style.heights == ListStyle::Heights::Own;
  float from = offset().y, to = from + size().height;
  for (int row = 0; row < count(); ++row) {
    std::size_t line = std::size_t(row / _style.columns);
    if (line + 1 >= _tops.size()) return;  // came after the last layout
    float top = _tops[line], height = _tops[line + 1] - _style.gap - top;
    if (!all && (top + height <= from || top >= to)) {
      free(row);
      continue;
    }
    Node& node = build(row);
    Size wanted = node.wantedSize(_columnWidth);
    float width = wanted.width > 0 ? wanted.width : _columnWidth;
    float left = _style.padding.left + float(row % _style.columns) * (_columnWidth + _style.gap);
    put(content(), node, {left + (_columnWidth - width) / 2, top, width, wanted.height});
  }
}

}  // namespace engine
