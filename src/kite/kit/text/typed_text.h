#pragma once
#include <string>
#include <string_view>
#include <vector>

// Texts that players type, counted in characters and never cut inside one.
namespace kite {

std::size_t getStringNum(std::string_view text);
std::string getStringByNum(std::string_view text, std::size_t count);  // the first ones
inline std::string cutWordToLength(std::string_view text, std::size_t count) {
  return getStringByNum(text, count);
}
// How many bytes the first characters take.
std::size_t getTextByByteLen(std::string_view text, std::size_t count);
inline std::size_t getTextByByteLen1(std::string_view text) { return getStringNum(text); }
// The longest beginning that is not wider when drawn.
std::string getStringByWidth(std::string_view text, float width, float fontSize);

std::vector<std::string> getStringSplit(std::string_view text, std::string_view separator);
// The text on one line, with a blank for each line break.
std::string nl2Str(std::string_view text);
// The text without blanks and line breaks at both ends.
std::string_view trimmed(std::string_view text);

}  // namespace kite
