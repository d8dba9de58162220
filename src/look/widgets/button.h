#pragma once
#include <functional>

#include "engine/thumb.h"
#include "look/texts.h"
#include "look/widgets/badge.h"

namespace look {

struct ButtonStyle {
  ButtonKind kind = ButtonKind::Yellow;
  float height = measure::button;
  float width = 0;        // 0: by the text
  std::string icon = {};  // left of the text
  float textSize = 0;     // 0: by the height
  int sound = engine::clickSound;
  float roll = engine::thumbRoll;
};

class Button : public Plate {
 public:
  Button(std::string text, std::function<void()> pressed, ButtonStyle style = {});

  void onPress(std::function<void()> pressed) { _pressed = std::move(pressed); }
  void setText(std::string text);
  void setIcon(std::string icon);
  // A second, smaller line: a price, a time.
  void setDetail(std::string text, std::string icon = {});
  // The second line as a price: the icon keeps its color, and an amount that is short is red.
  void setPrice(std::string amount, std::string icon, Color color, bool isShort);
  void setKind(ButtonKind kind);
  ButtonKind kind() const { return _style.kind; }
  // Wears a picture instead of the painted button, and takes over its size. `reach` is what of
  // the picture lies outside the button.
  void setPicture(engine::PictureRef picture, engine::Border reach = {});
  void setBadge(int number) { badge().setNumber(number); }
  Badge& badge();

  void setEnabled(bool enabled) { _enabled = enabled; }  // false: looks as before, takes no presses
  // A gray button is dead, because what it would send is refused. Where the press explains why,
  // only the look is gray.
  void setGray(bool gray);
  void setGrayLook(bool gray);
  bool isGray() const { return _gray || _style.kind == ButtonKind::Gray; }
  // Ignores presses within so many seconds after the last accepted one.
  void guard(double seconds) { _guard = seconds; }
  void press();  // as a tap does
  // For what is done many times: while a finger holds the button down, it calls `step` in place of
  // the press, until that answers false.
  void whileHeld(std::function<bool()> step) { _step = std::move(step); }

  void layout() override;

 protected:
  void cleaned() override { _pressed = nullptr, _step = nullptr; }

 private:
  bool takesPresses() const { return _enabled && !_dead; }
  void hold(bool down);
  void goOn();
  void dress();
  void write(float textSize);
  void rewrite();

  std::string _text, _detail, _detailIcon;
  std::optional<Color> _priceColor;
  bool _isShort = false;
  std::function<void()> _pressed;
  std::function<bool()> _step;
  ButtonStyle _style;
  engine::PictureRef _picture;
  Label* _label;
  Badge* _badge = nullptr;
  bool _enabled = true, _dead = false, _gray = false, _down = false, _hasGoneOn = false;
  float _textSize = 0, _textWidth = 0;  // where there is room for it
  double _guard = 0, _readyAt = 0;
};

engine::Ref<Button> button(std::string text, std::function<void()> pressed, ButtonStyle style = {});
engine::Ref<Button> roundButton(const std::string& icon, std::function<void()> pressed,
                                ButtonKind kind = ButtonKind::Blue, float diameter = 42);
engine::Ref<Button> closeButton(std::function<void()> pressed, float side = 46);
engine::Ref<Button> helpButton(std::function<void()> pressed);

}  // namespace look
