#include "engine/pages.h"

namespace engine {
namespace {

constexpr double turnSeconds = 0.3;
constexpr float swipeSpeed = 300;  // points a second that turn a page however short the way

}  // namespace

Pages::Pages(std::function<NodeRef(int)> make)
    : Scroll(engine::make<Sheet>(), {.axes = Axes::Horizontal}), _make(std::move(make)) {}

void Pages::cleaned() {
  Scroll::cleaned();
  _make = nullptr, _arrived = nullptr;
}

void Pages::setCount(int count) {
  auto old = std::exchange(_pages, std::vector<NodeRef>(std::size_t(count)));
  for (auto& page : old)
    if (page) page->remove();
  _page = std::clamp(_page, 0, std::max(0, count - 1));
  askLayout();
}

void Pages::turnTo(int page, Turn how) {
  if (page < 0 || page >= count()) return;
  _asked = true;
  if (how == Turn::Glide && size().width > 0)
    return glideTo({float(page) * size().width, 0}, turnSeconds);
  stopScrolling();
  _page = page;
  moveTo(restingPlace());
  rested();
}

void Pages::released(Point speed) {
  if (count() == 0 || size().width <= 0) return;
  float at = offset().x / size().width;
  int page = int(std::lround(at));
  if (std::abs(speed.x) > swipeSpeed)
    page = int(speed.x > 0 ? std::floor(at) + 1 : std::ceil(at) - 1);
  page = std::clamp(page, std::max(0, _page - 1), std::min(count() - 1, _page + 1));
  glideTo({float(page) * size().width, 0}, turnSeconds);
}

void Pages::rested() {
  int page = size().width > 0 ? int(std::lround(offset().x / size().width)) : _page;
  if (!_asked && page == _page) return;
  _asked = false;
  _page = page;
  if (auto arrived = _arrived) arrived(page);
}

Size Pages::contentSize(float) { return {float(count()) * size().width, size().height}; }

void Pages::scrolled() {
  float width = size().width, from = offset().x;
  for (int i = 0; i < count() && width > 0; ++i) {
    float away = std::abs(float(i) * width - from);
    if (away >= 2 * width) {
      if (NodeRef freed = std::exchange(_pages[std::size_t(i)], nullptr)) freed->remove();
      continue;
    }
    NodeRef& page = _pages[std::size_t(i)];
    if (!page && away < width) content().add(page = _make(i));
    if (page) put(content(), *page, {float(i) * width, 0, width, size().height});
  }
}

}  // namespace engine
