#pragma once
#include "engine/edit.h"
#include "look/texts.h"

namespace look {

struct FieldStyle {
  std::string hint = {};  // what an empty field asks for
  float width = 0;        // 0: as wide as there is room
  float height = measure::touch;
  bool wraps = false;   // several lines
  bool secret = false;  // shows dots
};

// An edit box in the look of the game.
class EditField : public engine::Edit {
 public:
  explicit EditField(FieldStyle style = {});
  void draw(engine::Pen& pen) const override;
};

engine::Ref<EditField> editField(FieldStyle style = {});

}  // namespace look
