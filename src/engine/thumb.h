#pragma once

namespace engine {

// How far a thumb rolls while it taps, on either axis. 14 points are 1.5 mm on a phone.
inline constexpr float thumbRoll = 30;   // on what is large and stands still
inline constexpr float dragBegins = 14;  // on what moves with the finger

}  // namespace engine
