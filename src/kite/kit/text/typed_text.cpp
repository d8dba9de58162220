/*
 * Counts, cuts and splits UTF-8 text without breaking a character. The cutting functions rest on
 * getTextByByteLen, which turns a number of characters into a byte offset.
 */
#include "kite/kit/text/typed_text.h"

#include <algorithm>

#include "engine/text.h"
#include "engine/utf8.h"

namespace kite {

std::size_t getStringNum(std::string_view text) { return engine::countCharacters(text); }

std::size_t getTextByByteLen(std::string_view text, std::size_t count) {
  // Only bytes that start a character use up the count: with 2, "aéb" stops at byte 3, since é
  // takes bytes 1 and 2.
  for (std::size_t at = 0; at < text.size(); ++at)
    if (engine::startsCharacter(text[at]) && count-- == 0) return at;
  return text.size();
}

std::string getStringByNum(std::string_view text, std::size_t count) {
  return std::string(text.substr(0, getTextByByteLen(text, count)));
}

std::string getStringByWidth(std::string_view text, float width, float fontSize) {
  std::size_t fits = 0, tooMany = getStringNum(text) + 1;
  // Binary search: `tooMany` starts one past the whole text, so that the full text can win. If not
  // even one character fits, the result is empty.
  while (tooMany - fits > 1) {
    const std::size_t middle = (fits + tooMany) / 2;
    const bool narrow = engine::textWidth(getStringByNum(text, middle), fontSize) <= width;
    (narrow ? fits : tooMany) = middle;
  }
  return getStringByNum(text, fits);
}

std::vector<std::string> getStringSplit(std::string_view text, std::string_view separator) {
  std::vector<std::string> pieces;
  for (;;) {
    // An empty separator would match at 0 forever and remove nothing, so the text stays one piece.
    const std::size_t end = separator.empty() ? std::string_view::npos : text.find(separator);
    pieces.emplace_back(text.substr(0, end));
    if (end == std::string_view::npos) return pieces;
    text.remove_prefix(end + separator.size());
  }
}

std::string nl2Str(std::string_view text) {
  std::string line;
  for (std::size_t i = 0; i < text.size(); ++i) {
    if (text[i] == '\r' && i + 1 < text.size() && text[i + 1] == '\n') continue;
    line += text[i] == '\r' || text[i] == '\n' ? ' ' : text[i];
  }
  return line;
}

std::string_view trimmed(std::string_view text) {
  constexpr auto blanks = " \t\r\n";
  // For text of blanks alone, `first` becomes the size, as substr would throw on npos.
  const auto first = std::min(text.find_first_not_of(blanks), text.size());
  return text.substr(first, text.find_last_not_of(blanks) + 1 - first);
}

}  // namespace kite
