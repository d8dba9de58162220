#pragma once
#include <deque>
#include <optional>

#include "engine/node.h"

namespace engine {

enum class Axes { Vertical, Horizontal, Both };

struct ScrollStyle {
  Axes axes = Axes::Vertical;
  bool bounce = true;  // the content can be pulled beyond its ends and springs back
};

// A window on content that is larger than itself. It moves with the finger, also with one that
// went down on a button or a row, rolls on when let go, and turns with the wheel.
//
// Offsets count from the start: {0, 0} shows the top left corner, range() the bottom right one.
class Scroll : public Node {
 public:
  explicit Scroll(NodeRef content, ScrollStyle style = {});

  Point offset() const { return _offset; }
  Point range();
  void scrollTo(Point offset, double seconds = 0);  // as far as the content goes
  void stopScrolling();
  // The content was pulled beyond an end and let go: how far, below 0 at the start.
  void onPull(std::function<void(Point beyond)> pulled) { _pulled = std::move(pulled); }
  // A slim node at the right edge that shows which part of the height is on view.
  void setBar(NodeRef bar);

  void layout() override;
  bool wheel(Point by) override;

 protected:
  Node& content() const { return *_content; }
  void moveTo(Point offset);
  void glideTo(Point offset, double seconds);
  Point within(Point offset) const;

  virtual Size contentSize(float widest) { return _content->wantedSize(widest); }
  virtual void scrolled() {}           // also after each layout
  virtual void released(Point speed);  // in points a second
  virtual Point restingPlace() const { return within(_offset); }
  virtual void rested() {}  // a motion came to its end
  void cleaned() override;

 private:
  class Rolling;
  bool roll(double dt);
  void press(const Touch& touch);
  void drag(const Touch& touch);
  void release(const Touch& touch);
  bool startsDrag(Point way) const;
  void place();

  NodeRef _content, _bar;
  ScrollStyle _style;
  Point _offset, _range, _speed;
  std::function<void(Point)> _pulled;

  std::optional<int> _finger;
  bool _dragging = false;
  Point _grip;               // the offset that the finger asks for, beyond the ends too
  std::deque<Touch> _trail;  // of the last moment, for the speed
};

// Content whose children the view places by itself.
struct Sheet : Node {
  void layout() override {}
};

}  // namespace engine
