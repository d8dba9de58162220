#pragma once
#include <array>
#include <deque>
#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/clock.h"
#include "engine/node.h"

namespace engine {

// What happens within a frame, in this order; drawing comes after it and changes nothing.
// What is due in one phase runs in the order of its registration.
enum class Phase { Input, Network, Timers, Actions, Layout };

enum class Key {
  Back,
  Enter,
  Tab,
  Erase,
  Delete,
  Left,
  Right,
  Up,
  Down,
  Home,
  End,
  SelectLeft,
  SelectRight,
  SelectUp,
  SelectDown,
  SelectHome,
  SelectEnd,
  SelectAll,
  Copy,
  Cut,
  TabBack,
};

class DoubleClick;

// The tree on the screen, its input and its frames. No window is needed: whoever drives it calls
// the input functions and frame().
class Stage {
 public:
  Stage(Clock& clock, Size size);
  ~Stage();

  Clock& clock() { return _clock; }
  Node& root() { return *_root; }
  Size size() const { return _root->size(); }
  void resize(Size size);
  void onResize(const Owner& owner, std::function<void()> call);

  // One frame of dt seconds, through all phases.
  void frame(double dt);
  // Called in every frame, in its phase, while the owner lives.
  void every(Phase phase, const Owner& owner, std::function<void(double dt)> call);

  // Input. It is worked off at the start of the next frame, in order.
  void press(int finger, Point at);
  void move(int finger, Point at);
  void release(int finger, Point at);
  void cancelTouches();
  // The second click of a double click is ignored if it meets something else than the first did
  // (double_click.h). After this call the next press is a first click, however soon it comes.
  void forgetClick();
  // Whether a finger has come down and may be about to tap. Whatever would make rows anew waits for
  // it, as the phases Network and Timers do.
  bool awaitsTap() const;
  // Cancels the touch for all other views that could move with it: a page turns or its list
  // scrolls, never both. Sliders claim at once.
  void claim(int finger, const Node& node);
  void wheel(Point at, Point by);
  void key(Key key);
  void type(std::string_view text);  // typed or pasted
  // What an input method is putting together, until type() brings the result. Empty: it gave up.
  void compose(std::string_view text);

  // Who hears keys and typed text: the focused node first (an edit box), else the application.
  struct Typing {
    std::function<void(std::string_view)> text;
    std::function<bool(Key)> key;  // false: not for me
    std::function<void()> lost;
    std::function<void(std::string_view)> composing = {};
    std::function<Point()> caret = {};  // its foot, on the screen
  };
  void focus(Node* node, Typing typing);
  void blur(Node* node);  // only if it has the focus
  Node* focused() const { return _focused.get(); }
  std::optional<Point> caret() const;  // where an input method shows its candidates
  // Text on its way to the system's clipboard; the window takes it from here.
  void copy(std::string text) { _copied = std::move(text); }
  std::string takeCopied() { return std::exchange(_copied, {}); }
  void onKey(std::function<void(Key)> handler) { _onKey = std::move(handler); }

  // Whatever asked for it gets its layout now.
  void layout() { _root->layoutNow(); }
  // The nodes below a point that would be offered a touch, topmost first.
  std::vector<NodeRef> under(Point at) const;

 private:
  friend class Node;
  using Listener = std::shared_ptr<const TouchListener>;
  struct Taker {
    NodeRef node;
    Listener listener;
    bool lost() const;  // hidden, out of the tree, or it listens no more
  };
  struct Finger {
    Touch touch;
    std::vector<Taker> takers;
    bool claimed = false;
  };
  struct Input {
    enum class Kind { Press, Move, Release, Cancel, Forget, Wheel, Key, Text, Compose } kind;
    double time = 0;
    int finger = 0;
    Point at = {};
    Point by = {};
    engine::Key key = {};
    std::string text = {};
  };
  struct Call {
    std::weak_ptr<char> owner;
    std::function<void(double)> call;
  };
  struct Due {
    NodeRef node;
    std::shared_ptr<Node::Running> action;
  };
  using Calls = std::deque<Call>;  // stays in place while a call adds another

  void push(Input input);
  void take(const Input& input);
  void offer(const Input& press);
  bool offer(const NodeRef& node, const Touch& touch);
  void follow(const Input& input);
  void finish(int finger, std::function<void(const Touch&)> TouchListener::* how);
  void turn(const Input& wheel);
  template <class Matches>
  void cancelWhere(Matches matches);
  void cancelLost();  // touches and focus of nodes that are no longer shown
  Finger* holding(int finger);
  void runActions(double dt);
  void run(Calls& calls, double dt);

  Clock& _clock;
  NodeRef _root;
  NodeRef _focused;
  Typing _typing;
  std::string _copied;
  std::unique_ptr<DoubleClick> _doubleClick;
  std::function<void(engine::Key)> _onKey;
  std::vector<Input> _input;
  std::vector<Finger> _fingers;
  std::vector<Due> _due;
  std::array<Calls, 5> _calls;
  double _waited = 0;  // seconds that answers and timers have yet to be given
  Calls _resized;
};

}  // namespace engine
