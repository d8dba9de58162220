#pragma once
#include "engine/edit.h"
#include "look/texts.h"

namespace look {

struct FieldStyle {
  std::string hint = {};  // what an empty field asks for
  float width = 0;        // 0: as wide as there is room
  float height = measure::touch;
  bool wraps = false;          // several lines
  bool secret = false;         // shows dots
  bool focused = false;        // the player can type as soon as it is on the screen
  std::size_t longest = 2000;  // characters
};

// An edit box in the look of the game. Enter presses the main button of the form around it: the
// nearest one that is yellow, else green, else alone. onEnter() gives the key another task.
class EditField : public engine::Edit {
 public:
  explicit EditField(FieldStyle style = {});
  void draw(engine::Pen& pen) const override;

 private:
  void submit() override;
};

engine::Ref<EditField> editField(FieldStyle style = {});

}  // namespace look
