#pragma once
#include <string_view>

namespace kite {

inline constexpr std::size_t longestName = 12;  // characters

// From 2 to 12 letters and digits, all of which the game's font can draw. Signs could pass for the
// markup of chat and reports, blanks and joiners for another player's name.
bool fitsAsName(std::string_view name, std::size_t longest = longestName);

// Compares without regard to upper and lower case, as names and typed answers are.
bool sameWord(std::string_view one, std::string_view other);

// Whether a player may send a text of this length, in characters.
bool fitsAsText(std::string_view text, std::size_t longest);
bool fitsOnLine(std::string_view text, std::size_t longest);  // and it has no line breaks

}  // namespace kite
