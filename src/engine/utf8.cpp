/*
 * Reads, writes and steps through UTF-8 by telling lead bytes from the following ones, whose top
 * bits are 10; case is changed on decoded characters, not on bytes.
 */
#include "engine/utf8.h"

#include <clocale>
#include <cwctype>

namespace engine {
namespace {

// Created at the first call and kept, so the case of letters does not hang on the program's
// current locale.
locale_t allLetters() {
  static const locale_t letters = newlocale(LC_CTYPE_MASK, "C.UTF-8", nullptr);
  return letters;
}

}  // namespace

char32_t nextCharacter(std::string_view& text) {
  auto byte = [&](std::size_t i) { return static_cast<unsigned char>(text[i]); };
  unsigned char first = byte(0);
  std::size_t length = first < 0x80 ? 1 : first >= 0xF0 ? 4 : first >= 0xE0 ? 3 : 2;
  // Keeps the lead byte's payload: E2 82 AC has length 3, so the mask is 0x0F and the loop turns 2
  // into 0x82, then 0x20AC.
  char32_t character = length == 1 ? first : first & (0xFF >> (length + 1));
  bool whole = length <= text.size() && (first < 0x80 || (first >= 0xC2 && first < 0xF5));
  for (std::size_t i = 1; whole && i < length; ++i) {
    whole = (byte(i) & 0xC0) == 0x80;
    character = character << 6 | (byte(i) & 0x3F);
  }
  // A character has one spelling: a longer one could hide any other.
  constexpr char32_t least[] = {0, 1, 0x80, 0x800, 0x10000};
  whole = whole && character >= least[length] && character <= 0x10FFFF;
  if (!whole) character = U'\uFFFD';
  // After a broken byte only that one goes, so the next call can find a whole character right
  // behind it. The text must not be empty on entry.
  text.remove_prefix(whole ? length : 1);
  return character;
}

void appendCharacter(std::string& text, char32_t character) {
  constexpr char32_t leads[] = {0x00, 0xC0, 0xE0, 0xF0};
  // Counts the bytes after the lead: 0x20AC gives 2, so the lead is E0 | 2.
  int following = (character >= 0x80) + (character >= 0x800) + (character >= 0x10000);
  text += char(leads[following] | character >> 6 * following);
  while (following-- > 0) text += char(0x80 | (character >> 6 * following & 0x3F));
}

std::size_t countCharacters(std::string_view text) {
  return std::size_t(std::count_if(text.begin(), text.end(), startsCharacter));
}

std::size_t characterBefore(std::string_view text, std::size_t at) {
  while (at > 0 && !startsCharacter(text[--at])) {
  }
  return at;
}

std::size_t characterAfter(std::string_view text, std::size_t at) {
  if (at < text.size()) ++at;
  while (at < text.size() && !startsCharacter(text[at])) ++at;
  return at;
}

char32_t toLarge(char32_t letter) { return towupper_l(letter, allLetters()); }
char32_t toSmall(char32_t letter) { return towlower_l(letter, allLetters()); }

}  // namespace engine
