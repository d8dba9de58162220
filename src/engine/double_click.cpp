#include "engine/double_click.h"

#include "engine/utf8.h"

namespace engine {
namespace {

bool isClose(Point one, Point other) {
  return std::hypot(one.x - other.x, one.y - other.y) <= DoubleClick::reach;
}

// A text up to the end of its last word. What follows is a count, a price or a time ("3", "1.2K"),
// which a click may well change.
std::string wordsOf(std::string_view text) {
  std::size_t end = 0;
  int letters = 0;
  for (std::string_view rest = text; !rest.empty();) {
    letters = isLetter(nextCharacter(rest)) ? letters + 1 : 0;
    if (letters >= 2) end = text.size() - rest.size();
  }
  return std::string(text.substr(0, end));
}

// The first words in a branch, leaving out those on other things that can be tapped.
std::string firstWords(const Node& node) {
  std::string words = wordsOf(node.text());
  for (const NodeRef& child : node.children()) {
    if (!words.empty()) break;
    if (child->visible() && !child->touches()) words = firstWords(*child);
  }
  return words;
}

// What a button is about: the title of its row, the text of its question.
std::string subjectOf(const Node& target) {
  for (const Node* above = target.parent(); above; above = above->parent())
    if (auto words = firstWords(*above); !words.empty()) return words;
  return {};
}

}  // namespace

bool DoubleClick::press(Point at, double time, const Node* target,
                        std::weak_ptr<const void> listener) {
  Click click{at, std::move(listener)};
  if (target) {
    click.name = target->name();
    click.words = firstWords(*target);
    click.subject = subjectOf(*target);
  }
  if (_last && _last->releasedAt && time - *_last->releasedAt < seconds && isClose(at, _last->at)) {
    const bool sameNode = _last->listener.lock() == click.listener.lock();
    const bool rebuilt =
        _last->listener.expired() && _last->name == click.name && _last->subject == click.subject;
    if (_last->words != click.words || !(sameNode || rebuilt)) return false;
  }
  _last = std::move(click);
  return true;
}

void DoubleClick::release(Point at, double time) {
  if (_last && isClose(at, _last->at)) _last->releasedAt = time;
}

}  // namespace engine
