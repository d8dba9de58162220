#pragma once

namespace kite {

// The offers that wait for the player: a free repair, compensation for an absence.
struct KonaMod {};

}  // namespace kite
