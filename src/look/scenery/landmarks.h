#pragma once
#include <string_view>

#include "look/scenery/iso.h"

// What stands about on the maps of the campaign, for the eye only.
namespace look {

struct Landmark {
  std::string_view name;
  void (*draw)(Iso& iso);
  bool isAfloat = false;
};
// None of that name: nullptr.
const Landmark* landmark(std::string_view name);
Art landmarkArt(const Landmark& landmark);

}  // namespace look
