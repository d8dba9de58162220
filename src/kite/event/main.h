#pragma once

// The screens that are open while the player has none of the others before him.
namespace kite {

struct WaitMod {};  // covers everything while something is awaited
struct MainMod {};
struct MainIconsMod {};
struct World {};

}  // namespace kite
