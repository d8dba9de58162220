#pragma once
#include "look/texts.h"
#include "look/widgets/plate.h"

namespace look {

// The red sign that something waits: a number, a short text, or only a dot.
class Badge : public Plate {
 public:
  explicit Badge(int number = 0);
  void setNumber(int number);      // 0 and less hide it
  void setText(std::string text);  // so does the empty text
  void setDot(bool shown);
  void pop();  // it does so by itself when it appears

 private:
  void show(bool shown);
  Label* _label;
};

}  // namespace look
