#pragma once
#include <functional>
#include <limits>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/action.h"
#include "engine/geometry.h"
#include "engine/ref.h"
#include "engine/touch.h"

namespace engine {

class Pen;
class Stage;
class Node;
using NodeRef = Ref<Node>;

// A place in the tree that is on the screen. Logic reads and changes the tree; drawing only reads
// it, so everything works without a window.
//
// There are three ways out of the tree and they differ: a detached node waits, with its actions
// and listeners, until it is added again; a removed one ends them, for its whole branch; hidden
// nodes stay in the tree, take no touches, and their actions run on.
class Node : public Counted {
 public:
  Node() = default;
  explicit Node(Size size) : _ownSize(size), _size(size) {}
  ~Node() override;

  // The tree. Higher orders lie on top; equal orders in the order of adding.
  void add(NodeRef child, int order = 0);
  void detach();
  void remove();
  void removeChildren();
  Node* parent() const { return _parent; }
  bool holds(const Node& node) const;  // it is below, at any depth
  const std::vector<NodeRef>& children() const { return _children; }
  Node* child(std::string_view name) const;  // nothing if there is none
  Node* find(std::string_view name) const;   // anywhere below, children first
  Stage* stage() const { return _stage; }    // nothing while out of the tree
  void setOrder(int order);
  int order() const { return _order; }

  // Where and how. Setters give the node back, for building in one expression.
  Node* setName(std::string name);
  const std::string& name() const { return _name; }
  Node* setPosition(Point position);  // of the anchor, from the parent's bottom left corner
  Node* setPosition(float x, float y) { return setPosition(Point{x, y}); }
  Point position() const { return _position; }
  Node* setAnchor(float x, float y);  // 0..1 of the size; the center by default
  Point anchor() const { return _anchor; }
  Node* setSize(Size size);
  Size size() const { return _size; }
  Node* setScale(float both) { return setScale(both, both); }
  Node* setScale(float x, float y);  // below 0 mirrors
  Point scale() const { return _scale; }
  Node* setRotation(float degrees);  // clockwise
  float rotation() const { return _rotation; }
  Node* setSkew(float xDegrees, float yDegrees);
  Node* setVisible(bool visible);
  bool visible() const { return _visible; }
  bool shown() const;             // in the tree, and neither it nor anything above is hidden
  Node* setOpacity(int opacity);  // 0..255, for everything below as well
  int opacity() const { return _opacity; }
  Node* setClipped(bool clipped);  // nothing below shows, or is touched, outside the size
  bool clipped() const { return _clipped; }
  // Factors for red, green and blue, above 1 too; for everything below as well.
  struct Filter {
    float r = 1, g = 1, b = 1;
    bool gray = false;
    friend bool operator==(const Filter&, const Filter&) = default;
  };
  Node* setFilter(Filter filter);
  const Filter& filter() const { return _filter; }

  // From this node's own coordinates to its parent's, to the screen and back.
  Affine local() const;
  Point toScreen(Point own) const;
  Point fromScreen(Point screen) const;
  Rect bounds() const;  // in the parent's coordinates, upright

  // Actions go on while the node is in the tree, one step a frame. A named one takes the place of
  // the one that runs under its name.
  void run(Action action, std::string name = {});
  void stop(std::string_view name);
  void stopActions();     // of this node
  void stopAllActions();  // of the whole branch
  bool running() const { return !_actions.empty(); }
  bool running(std::string_view name) const;

  // A node has one listener. If it is replaced while it holds a touch, it hears `cancelled`.
  void listen(TouchListener listener);
  void ignoreTouches();
  const TouchListener* touches() const { return _touches.get(); }
  virtual bool hit(Point own) const;  // inside the size unless a shape says otherwise

  // Hooks. Each may change the tree, remove this node, or run again from within itself.
  virtual void draw(Pen&) const {}  // the node itself; its children follow
  // By how much the wheel, or two fingers on a touchpad, move the content: right and down are above
  // 0. True when the node scrolled.
  virtual bool wheel(Point /*by*/) { return false; }
  // For nodes that care where the wheel turns.
  virtual bool wheelAt(Point /*screen*/, Point by) { return wheel(by); }
  virtual std::string text() const { return {}; }  // what a person reads here

  // Sizes and places. A change of size, text or visibility asks by itself for a new layout of all
  // above, before the next drawing. Then a parent asks each child which size it wants, gives it
  // one (boxes: box.h), and the child places its own children within.
  static constexpr float unlimited = std::numeric_limits<float>::infinity();
  virtual Size wantedSize(float /*widest*/) { return _ownSize; }
  virtual void giveSize(Size size);
  virtual void layout();
  void askLayout();
  void layoutNow();  // lays out whatever asked for it below, also out of the tree

 protected:
  virtual void cleaned() {}  // removed for good: drop callbacks, they may hold this branch alive
  // Gives a child its place while the parent lays out. The area counts from the top left corner.
  static void put(const Node& parent, Node& child, Rect area);

 private:
  friend class Stage;
  friend class Box;
  friend NodeRef grow(NodeRef child, float share);
  struct Running {
    std::string name;
    Ref<Action::Run> run;
    bool stopped = false;
  };
  static constexpr Point nowhere{unlimited, unlimited};
  std::vector<NodeRef> branch();  // this node and everything below
  void unlink();
  void layoutBranch();
  void enter(Stage* stage);

  Node* _parent = nullptr;
  Stage* _stage = nullptr;
  std::vector<NodeRef> _children;
  std::vector<std::shared_ptr<Running>> _actions;
  std::shared_ptr<const TouchListener> _touches;
  std::string _name;
  Point _position, _anchor{0.5f, 0.5f}, _scale{1, 1}, _skew;
  Size _ownSize, _size;    // as set, and as its parent gave it
  Point _boxed = nowhere;  // where a box put it last
  float _growth = 0;       // its share of the room that is left in a box
  float _rotation = 0;
  int _order = 0;
  int _opacity = 255;
  bool _visible = true;
  bool _clipped = false;
  bool _needsLayout = true;
  Filter _filter;
};

}  // namespace engine
