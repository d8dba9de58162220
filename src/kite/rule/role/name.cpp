/*
 * Judges the texts that players type and compares them without regard to case. Lengths are in
 * characters, so a limit means the same in every script, although the texts are UTF-8 bytes.
 */
#include "kite/rule/role/name.h"

#include "engine/utf8.h"

namespace kite {

bool fitsAsName(std::string_view name, std::size_t longest) {
  // The server has no font to ask; a test holds these against it.
  constexpr std::pair<char32_t, char32_t> letters[] = {
      {'0', '9'},       {'A', 'Z'},       {'a', 'z'},                        // ASCII
      {0xC0, 0xD6},     {0xD8, 0xF6},     {0xF8, 0xFF},     {0x152, 0x153},  // Western European
      {0x401, 0x401},   {0x410, 0x44F},   {0x451, 0x451},                    // Russian
      {0x3041, 0x3096}, {0x30A1, 0x30FA}, {0x30FC, 0x30FC},                  // kana
      {0x3400, 0x4DB5}, {0x4E00, 0x9FA5},                                    // Chinese characters
      {0xAC00, 0xD7A3}};                                                     // Korean
  std::size_t count = 0;
  for (; !name.empty(); ++count) {
    // Also takes the character off the front of the view, which is what ends the loop.
    const char32_t c = engine::nextCharacter(name);
    if (std::ranges::none_of(letters,
                             [c](auto& range) { return range.first <= c && c <= range.second; }))
      return false;
  }
  return count >= 2 && count <= longest;
}

bool sameWord(std::string_view one, std::string_view other) {
  const auto next = [](std::string_view& text) {
    return engine::toSmall(engine::nextCharacter(text));
  };
  // "Ab" and "aBc" agree on two characters, then only one of them is empty, so they differ.
  while (!one.empty() && !other.empty())
    if (next(one) != next(other)) return false;
  return one.empty() && other.empty();
}

bool fitsAsText(std::string_view text, std::size_t longest) {
  constexpr std::size_t bytesOfCharacter = 4;  // at most; broken texts can have more
  // With a limit of 12, more than 48 bytes are refused before anything is counted.
  return text.size() <= longest * bytesOfCharacter && engine::countCharacters(text) <= longest;
}

bool fitsOnLine(std::string_view text, std::size_t longest) {
  // Unsigned, because where char is signed the bytes beyond ASCII are negative and would count as
  // control signs.
  const auto isControl = [](unsigned char byte) { return byte < ' '; };
  return fitsAsText(text, longest) && std::ranges::none_of(text, isControl);
}

}  // namespace kite
