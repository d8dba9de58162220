#pragma once
#include "look/shapes.h"

// The parts of an officer's picture, painted from the back to the front. Everything is measured in
// heads: the origin is the top of the cap, the chin lies at 1.
namespace look {

enum class Headgear { Peaked, Beret, Pilot, None };
enum class Beard { None, Moustache, Full, Stubble };
enum class Eyes { Open, DarkGlasses, Patch };

struct Skin {
  Color light, mid, dark;
};

struct Person {
  bool woman;
  Skin skin;
  Color hair, uniform, cap;
  Headgear headgear;
  Beard beard;
  Eyes eyes;
};

void paintUniform(Canvas& canvas, const Person& who);
void paintHead(Canvas& canvas, const Person& who);
void paintHeadgear(Canvas& canvas, const Person& who);  // or the hair, if there is none

}  // namespace look
