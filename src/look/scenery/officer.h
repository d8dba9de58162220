#pragma once
#include "engine/picture.h"
#include "look/shapes.h"

// Officers. The number decides face, cap and uniform; the same number is the same person
// everywhere, and neighboring numbers differ clearly. 0 is the admiral.
namespace look {

// Head and shoulders, without a background; the head is a third as wide as the picture.
engine::PictureRef officerBust(int number, float width);
// An officer in a uniform and cap of other colors.
engine::PictureRef officerBust(int number, float width, Color uniform, Color cap);

// The medal that bears the officer's face, on a ribbon in the color of the uniform.
engine::PictureRef officerMedal(int number, float side);

// An officer in the frame of his quality, 1 to 6.
engine::PictureRef officerPortrait(int number, int quality, Size size);

}  // namespace look
