#pragma once

namespace kite {

class Game;

// For a tour that plays several clients in one process: from now on the<T>() means this game's.
// Returns the game that was current before.
Game* makeCurrent(Game* game);

}  // namespace kite
