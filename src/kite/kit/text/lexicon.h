#pragma once
#include <string>
#include <string_view>
#include <vector>

namespace kite {

// Words to be found in texts, as bytes and wherever they stand. Quick however many they are.
class WordSet {
 public:
  enum class Letters : std::uint8_t { AsWritten, InAnyCase };  // of the English alphabet
  // Words of one byte count for nothing.
  explicit WordSet(std::vector<std::string> words, Letters letters = Letters::AsWritten);

  // The first word in the text, the shortest of those that begin there; empty if there is none.
  std::string_view find(std::string_view text) const;
  // The text with "**" for every word in it. In texts longer than 50 bytes only words of at most 51
  // are looked for.
  std::string filter(std::string text) const;

 private:
  // The shortest word at `at` that is longer than `longerThan` and ends before `end`.
  std::string_view wordAt(std::string_view text, std::size_t at, std::size_t longerThan,
                          std::size_t end) const;

  std::string folded(std::string text) const;

  const Letters _letters;
  std::vector<std::string> _words;         // in order
  std::vector<std::uint32_t> _beginnings;  // where those with the same first two bytes begin
};

// Checks and cleans what a player types, before it is sent. The forbidden words stand in
// res/words.txt, one a line; some editions only look for markup.
namespace Lexicon {

struct Verdict {
  bool ok = true;
  std::string word = {};  // the first forbidden one
};
Verdict isLegal(std::string_view text);
std::string filter(std::string_view text);
std::string delErrorChar(std::string text);  // without characters that names must not hold

}  // namespace Lexicon

inline std::string checkSensitiveWord(std::string_view text) { return Lexicon::filter(text); }

}  // namespace kite
