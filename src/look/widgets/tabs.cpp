/*
 * Lays out tabs in one or more lines, with a brass line under each, and keeps at most one of them
 * selected. A tap on a tab leads to setSelectedIndex, which marks the tab and then calls back.
 * Indices count from 1 throughout, and 0 means that none is selected.
 */
#include "look/widgets/tabs.h"

#include "engine/sprite.h"
#include "engine/thumb.h"
#include "look/widgets/button.h"

namespace look {

using namespace engine;

// A selected tab rises above the others and reaches over the brass line.
constexpr float rise = 6, overlap = 3;

Tab::Tab(std::string text, std::function<void()> chosen) : _text(std::move(text)) {
  auto label = make<Label>(_text);
  add(_label = label.get());
  onTap(*this,
        [this, chosen = std::move(chosen)] {
          // Has to come before chosen(), which may select this tab and so silence the click. A tap
          // on the selected tab makes no sound but still calls chosen().
          if (!_selected) playClick(clickSound);
          chosen();
        },
        {.limit = thumbRoll, .look = TapStyle::Look::None, .sound = noSound});
}

void Tab::setText(std::string text) {
  _text = std::move(text);
  _label->setText(_text);
  askLayout();
}

void Tab::setSelected(bool selected) {
  _selected = selected;
  askLayout();
}

Badge& Tab::badge() {
  if (!_badge) add(_badge = make<Badge>().get(), 1);
  return *_badge;
}

void Tab::layout() {
  auto [width, height] = size();
  TextStyle style = _selected ? brassText(22) : bodyText(20, palette::steel3);
  wear(picture::tab(height, _selected));
  float right = width - 6;
  if (_badge) {
    // The next tab would cover what reaches beyond this one.
    const float badge = _badge->size().width;
    // A selected tab's top is higher by rise, which is taken off again here, so the badge stays at
    // the same height on the screen.
    _badge->setPosition(width - badge / 2, height - 4 - (_selected ? rise : 0));
    if (_badge->visible()) right = width - badge;
  }
  // A long text makes way for the badge.
  _label->setStyle(fitted(_text, style, right - 6));
  // The text is centred unless it would run into the badge: with a width of 100, a badge of 30 and
  // a text of 60, its middle moves from 50 to 40.
  _label->setPosition(std::min(width / 2, right - _label->textWidth() / 2),
                      height / 2 + (_selected ? 1 : 0));
}

Tabs::Tabs(std::vector<std::string> texts, std::function<void(int)> selected, TabsStyle style)
    : _style(style), _called(std::move(selected)) {
  int count = int(texts.size());
  if (_style.columns <= 0) _style.columns = std::max(1, count);
  // Rounds up, so 5 tabs in 4 columns take 2 lines.
  int lines = (count + _style.columns - 1) / _style.columns;
  for (int line = 0; line < lines; ++line) {
    auto brass = make<Sprite>(picture::brassLine());
    add(brass, 1);
    _lines.push_back(brass.get());
  }
  for (int i = 0; i < count; ++i) {
    auto tab = make<Tab>(std::move(texts[i]), [this, i] { setSelectedIndex(i + 1); });
    tab->setName("tab" + std::to_string(i + 1));
    add(tab);
    _tabs.push_back(tab.get());
  }
  setSize({_style.width, _style.height * float(lines)});
}

Tab* Tabs::getButtonAtIndex(int index) const {
  return index >= 1 && index <= int(_tabs.size()) ? _tabs[index - 1] : nullptr;
}

// Changes the looks without calling back. No tab has the index 0, so 0 deselects them all.
void Tabs::mark(int index) {
  _selected = index;
  for (int i = 0; i < int(_tabs.size()); ++i) _tabs[i]->setSelected(i + 1 == index);
  askLayout();
}

void Tabs::setSelectedIndex(int index) {
  // An index outside the tabs changes nothing and calls nobody, while the index already selected
  // calls back again.
  if (!getButtonAtIndex(index)) return;
  mark(index);
  if (auto call = _called) call(index);
}

void Tabs::deselectAll() { mark(0); }

void Tabs::layout() {
  auto shown = _tabs;
  std::erase_if(shown, [](auto* tab) { return !tab->visible(); });
  // Hidden tabs leave no gap: if 3 of 4 tabs show in 4 columns, each gets a third of the width.
  const int columns = std::min(_style.columns, std::max(1, int(shown.size())));
  float step = size().width / float(columns);
  for (int i = 0; i < int(shown.size()); ++i) {
    float bottom = size().height - _style.height * float(i / columns + 1);
    // Compares the tabs themselves, since a place among the shown ones differs from the index once
    // an earlier tab is hidden.
    bool selected = shown[i] == getButtonAtIndex(_selected);
    Size tab{step - 4, _style.height - rise};
    // The tab grows by 9 and starts 3 lower, which puts its top 6 above the others.
    if (selected) tab.height += rise + overlap;
    shown[i]->setAnchor(0, 0)->setSize(tab);
    shown[i]->setPosition(step * float(i % columns) + 2, bottom - (selected ? overlap : 0));
  }
  for (int line = 0; line < int(_lines.size()); ++line)
    _lines[line]
        ->setSize({size().width + 2 * measure::screenMargin, 4})
        ->setPosition(size().width / 2, size().height - _style.height * float(line + 1) - 1);
}

Ref<Tabs> tabs(std::vector<std::string> texts, std::function<void(int index)> selected,
               TabsStyle style) {
  return make<Tabs>(std::move(texts), std::move(selected), style);
}

}  // namespace look
