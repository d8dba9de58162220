#pragma once

// Draws with windows of their own.
namespace kite {

struct ActLuckyDrawMod {};
struct SakuraSeasonMod {};

}  // namespace kite
