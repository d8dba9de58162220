#pragma once
#include <cstdint>

namespace kite {

// The board game of the corps, and its side windows.
struct ChessMod {};
struct ChessRankMod {
  std::int32_t index = 1;
};
struct ChessSkinMod {
  std::int32_t tabId = 1;
};
struct ChessRecordMod {};

}  // namespace kite
