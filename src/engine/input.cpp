/*
 * Queues what the player does and, in take, hands each input to the nodes it concerns. A press is
 * offered to the nodes under it; those that accept become takers of that finger, and its moves and
 * its release go to them alone, until it ends or is cancelled. Keys and text go to the focused
 * node's Typing first. Listeners may change nodes, fingers and focus while they are called, so the
 * code copies what it calls and looks fingers up again afterwards.
 */
#include "engine/double_click.h"
#include "engine/stage.h"

// The stage's input: who is offered a touch, who holds it, and where keys go.
namespace engine {

void Stage::push(Input input) {
  // The time is that of queueing, so a delay before take doesn't stretch the interval between two
  // clicks.
  input.time = _clock.seconds();
  _input.push_back(std::move(input));
}
void Stage::press(int finger, Point at) {
  push({.kind = Input::Kind::Press, .finger = finger, .at = at});
}
void Stage::move(int finger, Point at) {
  push({.kind = Input::Kind::Move, .finger = finger, .at = at});
}
void Stage::release(int finger, Point at) {
  push({.kind = Input::Kind::Release, .finger = finger, .at = at});
}
void Stage::cancelTouches() { push({.kind = Input::Kind::Cancel}); }
void Stage::forgetClick() { push({.kind = Input::Kind::Forget}); }
void Stage::wheel(Point at, Point by) { push({.kind = Input::Kind::Wheel, .at = at, .by = by}); }
void Stage::key(Key key) { push({.kind = Input::Kind::Key, .key = key}); }
void Stage::type(std::string_view text) {
  push({.kind = Input::Kind::Text, .text = std::string(text)});
}
void Stage::compose(std::string_view text) {
  push({.kind = Input::Kind::Compose, .text = std::string(text)});
}

void Stage::take(const Input& input) {
  switch (input.kind) {
    case Input::Kind::Press:
      return offer(input);
    case Input::Kind::Move:
    case Input::Kind::Release:
      return follow(input);
    case Input::Kind::Cancel:
      while (!_fingers.empty()) finish(_fingers.back().touch.finger, &TouchListener::cancelled);
      return;
    case Input::Kind::Forget:
      return _doubleClick->forget();
    case Input::Kind::Wheel:
      return turn(input);
    case Input::Kind::Key: {
      // A handler may move the focus and so replace _typing; the copy keeps the running function
      // alive. The stage's own handler gets only the keys that the typing doesn't use up.
      auto typing = _typing;
      if (typing.key && typing.key(input.key)) return;
      if (auto handler = _onKey) handler(input.key);
      return;
    }
    case Input::Kind::Text:
      if (auto text = _typing.text) text(input.text);
      return;
    case Input::Kind::Compose:
      if (auto composing = _typing.composing) composing(input.text);
      return;
  }
}

// A fingertip covers 60 points, so taps often miss what is smaller.
static bool isEasilyMissed(const Node& node) {
  // Expects a node with a listener. A button of 100 by 40 counts, one of 60 by 60 doesn't.
  const TouchListener& listener = *node.touches();
  return listener.began && listener.ended && !listener.drags &&
         std::min(node.size().width, node.size().height) < 60;
}

// Whether no view around the node cuts it off at that point of it.
static bool isOnView(const Node& node, Point own) {
  // The touch itself may lie within a list while the nearest edge of a button is scrolled out of
  // it; such a button must not get the tap.
  const Point screen = node.toScreen(own);
  for (const Node* view = node.parent(); view; view = view->parent())
    if (view->clipped() &&
        !Rect{0, 0, view->size().width, view->size().height}.contains(view->fromScreen(screen)))
      return false;
  return true;
}

// Whether a touch there means nothing by itself, so that something small beside it may have it.
static bool isGround(const Node& node, const Node& beside) {
  const TouchListener& listener = *node.touches();
  return listener.drags ? node.holds(beside) : !listener.began && !listener.ended;
}

// Gives the nodes at a point, the topmost first: children before their parent and later children
// before earlier ones. A small node just missed may come in front of them.
std::vector<NodeRef> Stage::under(Point at) const {
  // Places of nodes come from the root downward: one matrix a node, not one a pair.
  std::vector<NodeRef> found;
  NodeRef beside;
  // A miss of 12 or more doesn't count, and each candidate lowers the limit for the next. Beside a
  // button 40 wide, a touch at x = 48 is 8 away.
  float nearest = 12;
  auto search = [&](auto& self, const NodeRef& node, const Affine& parent) -> void {
    if (!node->_visible) return;
    Affine placed = parent * node->local();
    // The inverse would map every touch to the origin, where the node could seem hit.
    if (placed.a * placed.d == placed.b * placed.c) return;  // flattened to nothing
    Point own = placed.inverse().apply(at);
    // The children are skipped as well, since the view cuts them off too.
    if (node->_clipped && !Rect{0, 0, node->_size.width, node->_size.height}.contains(own)) return;
    auto& children = node->_children;
    for (auto child = children.rbegin(); child != children.rend(); ++child)
      self(self, *child, placed);
    // Capturing nodes are asked separately, before these.
    if (!node->_touches || node->_touches->capture) return;
    if (node->hit(own)) return found.push_back(node);
    if (!found.empty()) return;  // what lies above keeps its touches
    const auto [width, height] = node->_size;
    const Point edge{std::clamp(own.x, 0.f, width), std::clamp(own.y, 0.f, height)};
    const float away = std::hypot(own.x - edge.x, own.y - edge.y);
    if (away < nearest && isEasilyMissed(*node) && isOnView(*node, edge))
      beside = node, nearest = away;
  };
  search(search, _root, {});
  // The near miss wins over nothing, over a list that holds it and over a node that takes no taps,
  // but not over another button.
  if (beside && (found.empty() || isGround(*found.front(), *beside)))
    found.insert(found.begin(), beside);
  return found;
}

bool Stage::Taker::lost() const { return node->_touches != listener || !node->shown(); }

// The pointer holds only until _fingers changes, so it must be fetched again after any callback.
Stage::Finger* Stage::holding(int finger) {
  for (auto& each : _fingers)
    if (each.touch.finger == finger) return &each;
  return nullptr;
}

void Stage::offer(const Input& input) {
  finish(input.finger, &TouchListener::cancelled);  // its release got lost
  const auto met = under(input.at);
  const Node* target = met.empty() ? nullptr : met.front().get();
  // When the press is refused here no finger is stored, and its later moves and release find none
  // and are ignored.
  if (!_doubleClick->press(input.at, input.time, target, target ? target->_touches : nullptr))
    return;
  Touch touch{input.finger, input.at, input.at, input.at, input.time};
  _fingers.push_back({touch, {}});
  // Capturing listeners hear of the touch first, wherever it is. Their answer doesn't keep it from
  // the nodes below.
  for (auto& node : _root->branch())
    if (node->_touches && node->_touches->capture) offer(node, touch);
  NodeRef swallower;
  // The nodes are searched again because a capturing listener may have changed them.
  for (auto& node : under(input.at)) {
    if (!swallower) {
      if (offer(node, touch)) swallower = node;
    } else if (node->_touches && node->_touches->drags && node->holds(*swallower)) {
      offer(node, touch);
    }
  }
}

// Returns whether the touch is swallowed.
bool Stage::offer(const NodeRef& node, const Touch& touch) {
  Taker taker{node, node->_touches};
  Finger* finger = holding(touch.finger);
  if (!finger || !taker.listener || taker.lost()) return false;
  // After a claim nobody else may begin to drag with this finger.
  if (taker.listener->drags && finger->claimed) return false;
  // The node may be removed while its listener is asked, so the listener counts as a taker already.
  finger->takers.push_back(taker);
  // A listener without began accepts every touch.
  if (!taker.listener->began || taker.listener->began(touch)) return taker.listener->swallow;
  // It declined, so it must hear neither moves nor the end. The finger may be gone or have moved
  // in memory during the call.
  if ((finger = holding(touch.finger)))
    std::erase_if(finger->takers, [&](auto& each) { return each.listener == taker.listener; });
  return false;
}

void Stage::follow(const Input& input) {
  Finger* finger = holding(input.finger);
  if (!finger) return;
  finger->touch.before = finger->touch.at;
  finger->touch.at = input.at;
  finger->touch.time = input.time;
  if (input.kind == Input::Kind::Release) {
    _doubleClick->release(input.at, input.time);
    return finish(input.finger, &TouchListener::ended);
  }
  _doubleClick->move(input.at);
  Touch touch = finger->touch;
  // The copy lets a listener change the takers meanwhile; each is checked just before its turn, as
  // an earlier one may have removed its node.
  for (auto& taker : std::vector(finger->takers))
    if (taker.listener->moved && !taker.lost()) taker.listener->moved(touch);
}

// Each taker is removed before it is told, so a callback that finishes the same finger again tells
// nobody twice. The finger itself goes once it has no takers left.
void Stage::finish(int finger, std::function<void(const Touch&)> TouchListener::* how) {
  while (Finger* held = holding(finger)) {
    Touch touch = held->touch;
    if (held->takers.empty()) {
      _fingers.erase(_fingers.begin() + (held - _fingers.data()));
      return;
    }
    Taker taker = std::move(held->takers.front());
    held->takers.erase(held->takers.begin());
    if (auto& heard = (*taker.listener).*how) heard(touch);
  }
}

template <class Matches>
void Stage::cancelWhere(Matches matches) {
  // Takes out the first match and returns it; the search then starts anew, as the callback may
  // have changed both lists.
  auto next = [&]() -> std::optional<std::pair<Taker, Touch>> {
    for (auto& finger : _fingers)
      for (auto& taker : finger.takers)
        if (matches(finger, taker)) {
          std::pair found{std::move(taker), finger.touch};
          finger.takers.erase(finger.takers.begin() + (&taker - finger.takers.data()));
          return found;
        }
    return {};
  };
  // A callback may lose more of them.
  while (auto lost = next())
    if (lost->first.listener->cancelled) lost->first.listener->cancelled(lost->second);
}

void Stage::cancelLost() {
  cancelWhere([](const Finger&, const Taker& taker) { return taker.lost(); });
  if (_focused && !_focused->shown()) blur(_focused.get());
}

bool Stage::awaitsTap() const { return _doubleClick->isPressing(_clock.seconds()); }

// Makes a drag exclusive: other draggers of this finger and all takers within the node are
// cancelled. A button on a list thus gets no ended when the list begins to scroll.
void Stage::claim(int finger, const Node& node) {
  _doubleClick->forget();
  if (Finger* held = holding(finger)) held->claimed = true;
  cancelWhere([&](const Finger& each, const Taker& taker) {
    return each.touch.finger == finger && taker.node.get() != &node &&
           (taker.listener->drags || node.holds(*taker.node));
  });
}

void Stage::turn(const Input& input) {
  for (auto& node : under(input.at)) {
    // A button on a list lets the list turn.
    for (NodeRef above = node; above; above = above->parent())
      if (above->wheelAt(input.at, input.by)) return;
    // What lies beneath a swallowing node must not turn.
    if (node->_touches && node->_touches->swallow) return;
  }
}

void Stage::focus(Node* node, Typing typing) {
  // The new typing is in place before the old one hears of its loss, so a focus set within lost
  // isn't overwritten.
  auto lost = std::exchange(_typing, std::move(typing)).lost;
  _focused = node;
  if (lost) lost();
}

std::optional<Point> Stage::caret() const {
  return _typing.caret ? std::optional(_typing.caret()) : std::nullopt;
}

void Stage::blur(Node* node) {
  // A node that has already lost the focus can't take it from its successor.
  if (node && _focused.get() == node) focus(nullptr, {});
}

}  // namespace engine
