/*
 * Works out how much of a tall screen's extra height a length may take.
 */
#include "kite/module/phone_height.h"

#include <algorithm>
#include <cmath>

#include "engine/stage.h"
#include "kite/game/game.h"

namespace kite {
namespace {

constexpr float usualPhone = 1136, tallestPhone = 1400;

}  // namespace

float additionalHeight() { return std::max(the<engine::Stage>().size().height - usualPhone, 0.f); }

float grownHeight(float height) {
  constexpr float share = 0.86f;  // wider gaps take the rest
  return height + share * additionalHeight();
}

float roomy(float usual, float onTallest) {
  // On a screen of 1268 points the share is 132 / 264 = 0.5, so roomy(10, 20) gives 15. Beyond
  // 1400 it stays at 1.
  const float share = std::min(additionalHeight() / (tallestPhone - usualPhone), 1.f);
  return std::round(std::lerp(usual, onTallest, share));
}

}  // namespace kite
