#pragma once

// The interface is designed for the usual phone. Taller ones have more points from top to bottom,
// and a window that ignored them would stay half empty there.
namespace kite {

float additionalHeight();  // what the screen has more than the usual phone
// A height that suits the usual phone, with nearly all that a taller one has in addition.
float grownHeight(float height);
// A length for the usual phone, and for the tallest one.
float roomy(float usual, float onTallest);

}  // namespace kite
