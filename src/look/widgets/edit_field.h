#pragma once
#include <functional>

#include "engine/edit.h"
#include "look/texts.h"

namespace look {

struct FieldStyle {
  std::string hint = {};  // what an empty field asks for
  float width = 0;        // 0: as wide as there is room
  float height = measure::touch;
  bool wraps = false;                // several lines
  bool secret = false;               // shows dots
  bool focused = false;              // the player can type as soon as it is on the screen
  std::size_t longest = 2000;        // characters
  std::function<void()> enter = {};  // the form's next step, once Enter has ended the typing
};

// An edit box in the look of the game.
class EditField : public engine::Edit {
 public:
  explicit EditField(FieldStyle style = {});
  void setEnter(std::function<void()> enter) { _enter = std::move(enter); }  // as in FieldStyle
  void draw(engine::Pen& pen) const override;

 private:
  void submit() override;
  std::function<void()> _enter;
};

engine::Ref<EditField> editField(FieldStyle style = {});

}  // namespace look
