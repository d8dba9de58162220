#pragma once

// The screens that are open while the player has none of the others before him.
namespace kite {

struct WaitMod {};      // covers everything while something is awaited
struct NetErrorMod {};  // the connection is lost
struct MainMod {};
struct MainIconsMod {};
struct World {};

}  // namespace kite
