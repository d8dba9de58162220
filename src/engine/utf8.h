#pragma once
#include <string>
#include <string_view>

// Texts are UTF-8. Places in them count bytes and never lie inside a character.
namespace engine {

// The next character of a text, which loses it. A broken byte counts as one character.
char32_t nextCharacter(std::string_view& text);
void appendCharacter(std::string& text, char32_t character);

inline bool startsCharacter(char byte) { return (byte & 0xC0) != 0x80; }
std::size_t countCharacters(std::string_view text);
// Where the neighboring character begins; at the ends of the text, the same place.
std::size_t characterBefore(std::string_view text, std::size_t at);
std::size_t characterAfter(std::string_view text, std::size_t at);

char32_t toLarge(char32_t letter);
char32_t toSmall(char32_t letter);

}  // namespace engine
