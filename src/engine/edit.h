#pragma once
#include "engine/box.h"
#include "engine/stage.h"
#include "engine/text.h"

namespace engine {

struct EditStyle {
  Padding padding = {};   // between the edges and the text
  bool wraps = false;     // several lines, as in letters; else the text slides along with the caret
  bool secret = false;    // shows dots
  std::string hint = {};  // shown fainter while the box is empty
  std::size_t longest = 2000;  // characters
  Color selection = Color::hex(0x3A93EA, 0.6);
};

// Takes typed, pasted and composed text. A tap begins the editing; Enter, Back, a press elsewhere
// or another box ends it. Whoever listens may set the value within each event: fill it, cut it to
// its limit, empty it.
class Edit : public Node {
 public:
  // Return comes after every Ended, however the editing ended.
  enum class Event { Began, Changed, Ended, Return };

  Edit(Ref<Label> label, NodeRef caret, EditStyle style = {});

  const std::string& value() const { return _value; }
  void setValue(std::string value);    // raises no event
  void insert(std::string_view text);  // at the caret, as if it had been typed
  void selectAll();
  void onEvent(std::function<void(Event)> told) { _told = std::move(told); }
  // Enter calls this and the editing goes on, as in a chat.
  void onEnter(std::function<void()> entered) { _entered = std::move(entered); }
  void begin();
  // Begins as soon as the box is on the screen. The Back key then also closes the window around it.
  void beginWhenShown();
  void end();
  // A press on that button doesn't end the editing, so a phone's keyboard neither goes nor comes.
  void spare(NodeRef button) { _spared.push_back(std::move(button)); }
  bool editing() const { return _editing; }

  void layout() override;

 protected:
  virtual void changeLook(bool /*editing*/) {}
  virtual void submit() {}  // after Enter has ended the editing
  void cleaned() override;

 private:
  enum class Select { No, Yes };
  struct Marks;

  void listenToPointer();
  void tell(Event event);
  void ended();
  bool press(Key key);
  void enter();
  void beginBeside(int places);  // the box so many places further on the screen
  void erase(std::size_t towards);
  void moveCaret(std::size_t to, Select select = Select::No);
  std::size_t first() const { return std::min(_at, _from); }
  std::size_t last() const { return std::max(_at, _from); }
  Rect caretAt(std::size_t at) const;        // within the label
  std::size_t nearest(Point inLabel) const;  // the place of the value that is closest
  std::size_t linesAway(float lines) const;  // the place above or below the caret
  void show();
  void mark(Point labelFoot);

  Ref<Label> _label;
  NodeRef _caret, _area;
  Marks* _marks = nullptr;
  EditStyle _style;
  std::string _value;
  std::string _composed;  // shown at the caret, but not yet part of the value
  std::size_t _at = 0;    // the byte of the value before which the caret stands
  std::size_t _from = 0;  // the other end of the selection
  Point _slid;            // how far the text has moved to keep the caret in view
  bool _editing = false, _beganByItself = false;
  std::vector<NodeRef> _spared;
  std::function<void(Event)> _told;
  std::function<void()> _entered;
};

}  // namespace engine
