#pragma once
#include "engine/sprite.h"
#include "look/texts.h"
#include "look/widgets/plate.h"

namespace look {

struct BarStyle {
  BarKind kind = BarKind::Green;
  float width = 0;  // 0: as wide as there is room
  float height = 22;
};

// How far something is.
class Bar : public Plate {
 public:
  explicit Bar(BarStyle style = {});
  void setKind(BarKind kind);
  // A total of 0 is an empty bar. It glides only while it is shown, so that refilled rows are
  // right at once.
  enum class Motion { Glide, Jump };
  void setProgress(double value, double total = 1, Motion motion = Motion::Glide);
  double progress() const { return _progress; }  // 0..1
  // A pale piece ahead of the value, up to this one: what will be gained, what was just lost.
  void setAhead(double value, double total = 1);
  void setText(std::string text);
  void layout() override;
  void draw(engine::Pen& pen) const override;

 private:
  void show(double part);

  Node* _window;
  engine::Sprite *_fill, *_tip;
  Label* _label;
  double _progress = 0, _shown = 0, _ahead = 0;
};

engine::Ref<Bar> bar(BarStyle style, double value, double total = 1, std::string text = {});

// Progress as a sector of a picture that starts at the top.
class RadialBar : public engine::Node {
 public:
  enum class Turn { Clockwise, Back };
  explicit RadialBar(engine::PictureRef picture, Turn turn = Turn::Clockwise);
  void setProgress(double value, double total = 1);
  double progress() const { return _progress; }
  void glide(double seconds, double value, double total = 1);
  void draw(engine::Pen& pen) const override;

 private:
  engine::PictureRef _picture;
  Turn _turn;
  double _progress = 0;
};

}  // namespace look
