#pragma once
#include "engine/box.h"
#include "engine/stage.h"
#include "engine/text.h"

namespace engine {

struct EditStyle {
  Padding padding = {};   // between the edges and the text
  bool wraps = false;     // several lines, as in letters; else the text slides along with the caret
  bool secret = false;    // shows dots
  std::string hint = {};  // stands there, fainter, while there is nothing else
};

// Takes typed text. A tap begins the editing; Enter, Back, a press elsewhere or another box ends
// it. Whoever listens may set the value within each event: fill it, cut it to its limit, empty it.
class Edit : public Node {
 public:
  // Return comes after every Ended, however the editing ended.
  enum class Event { Began, Changed, Ended, Return };

  Edit(Ref<Label> label, NodeRef caret, EditStyle style = {});

  const std::string& value() const { return _value; }
  void setValue(std::string value);  // is no event
  void onEvent(std::function<void(Event)> told) { _told = std::move(told); }
  void begin();
  void end();
  bool editing() const { return _editing; }

  void layout() override;

 protected:
  virtual void changeLook(bool /*editing*/) {}
  void cleaned() override { _told = nullptr; }

 private:
  void tell(Event event);
  void type(std::string_view text);
  bool press(Key key);
  void ended();
  std::size_t before(std::size_t at) const;  // where the character in front of it begins
  void show();

  Ref<Label> _label;
  NodeRef _caret, _area;
  EditStyle _style;
  std::string _value;
  std::size_t _at = 0;  // the byte of the value before which the caret stands
  Point _slid;          // how far the text has moved to keep the caret in view
  bool _editing = false;
  std::function<void(Event)> _told;
};

}  // namespace engine
