/*
 * Searches typed text for forbidden byte sequences and masks them. A WordSet sorts its words and
 * indexes them by their first two bytes; wordAt() starts from that small range and narrows it byte
 * by byte, and find() and filter() call it for one position after the other. isLegal() and
 * Lexicon::filter() choose by edition between a set of markup tags and the full word list. Both
 * sets are built on first use and again when the resources or their replacement table change.
 */
#include "kite/kit/text/lexicon.h"

#include <algorithm>
#include <optional>

#include "kite/config/named_table.h"
#include "kite/data/resources.h"
#include "kite/kit/edition.h"

namespace kite {
namespace {

std::size_t beginning(std::string_view two) {
  return std::size_t(std::uint8_t(two[0])) << 8 | std::uint8_t(two[1]);
}

}  // namespace

WordSet::WordSet(std::vector<std::string> words, Letters letters)
    : _letters(letters), _words(std::move(words)), _beginnings(65537) {
  std::erase_if(_words, [](const std::string& word) { return word.size() < 2; });
  for (std::string& word : _words) word = folded(std::move(word));
  std::sort(_words.begin(), _words.end());
  // Counting one slot further on turns the sums below into start positions: the words for pair k
  // run from _beginnings[k] up to _beginnings[k + 1]. The extra slot serves the last pair, 65535.
  for (const std::string& word : _words) ++_beginnings[beginning(word) + 1];
  for (std::size_t i = 1; i < _beginnings.size(); ++i) _beginnings[i] += _beginnings[i - 1];
}

std::string WordSet::folded(std::string text) const {
  if (_letters == Letters::AsWritten) return text;
  for (char& letter : text)
    if (letter >= 'A' && letter <= 'Z') letter = char(letter - 'A' + 'a');
  return text;
}

std::string_view WordSet::wordAt(std::string_view text, std::size_t at, std::size_t longerThan,
                                 std::size_t end) const {
  text = text.substr(0, end);
  if (at + 2 > text.size()) return {};
  text.remove_prefix(at);
  auto first = _words.begin() + _beginnings[beginning(text)];
  auto last = _words.begin() + _beginnings[beginning(text) + 1];
  // The range holds the words that begin like the text; one of exactly this length comes first.
  for (std::size_t length = 2; first != last; ++length) {
    // Sorting puts a word before the longer ones it begins. With "ab" and "abcd" in the set and
    // the text "abcd", longerThan 0 gives "ab" and 2 gives "abcd".
    if (length > longerThan && first->size() == length) return *first;
    if (length == text.size()) break;
    const auto byteBelow = [length](const std::string& word, char byte) {
      // Compared unsigned, to match the order in which std::string sorts; signed bytes above 127
      // would break the binary search.
      return word.size() <= length || std::uint8_t(word[length]) < std::uint8_t(byte);
    };
    const auto byteAbove = [length](char byte, const std::string& word) {
      return word.size() > length && std::uint8_t(byte) < std::uint8_t(word[length]);
    };
    first = std::lower_bound(first, last, text[length], byteBelow);
    last = std::upper_bound(first, last, text[length], byteAbove);
  }
  return {};
}

std::string_view WordSet::find(std::string_view text) const {
  // Folding keeps the length, so a position in the folded copy also holds in the text, and the
  // result can view the caller's text.
  const auto searched = folded(std::string(text));
  for (std::size_t at = 0; at < text.size(); ++at)
    if (auto word = wordAt(searched, at, 0, text.size()); !word.empty())
      return text.substr(at, word.size());
  return {};
}

std::string WordSet::filter(std::string text) const {
  const std::size_t length = text.size();
  auto searched = folded(text);
  for (std::size_t at = 0; at < length; ++at) {
    const std::size_t end = text.size() > 50 ? std::min(at + 51, text.size()) : text.size();
    std::size_t tried = 0;
    // Asking for a longer word each time makes the loop end even if a word matches the stars just
    // written.
    for (std::string_view word; !(word = wordAt(searched, at, tried, end)).empty();) {
      tried = word.size();
      // Both strings change together so that their positions stay equal; stepping by 2 passes over
      // the stars.
      for (std::size_t found = 0; (found = searched.find(word, found)) != std::string::npos;
           found += 2)
        for (auto* changed : {&text, &searched}) changed->replace(found, word.size(), "**");
    }
  }
  return text;
}

namespace {

std::vector<std::string> shippedTags() {
  std::vector<std::string> all;
  for (char letter = 'A'; letter <= 'Z'; ++letter) {
    all.push_back({'<', letter, '>'});
    // There is no tag for the small e, so that one goes unnoticed.
    if (letter != 'E') all.push_back({'<', char(letter + 'a' - 'A'), '>'});
  }
  return all;
}

std::vector<std::string> shippedWords() {
  std::vector<std::string> all;
  for (const TextFile& file : textFiles("words")) {
    std::string_view rest = file.text;
    while (!rest.empty()) {
      const std::size_t end = std::min(rest.find('\n'), rest.size());
      all.emplace_back(rest.substr(0, end));
      rest.remove_prefix(std::min(end + 1, rest.size()));
    }
  }
  return all;
}

// The shipped set, unless it has been replaced under its table name.
template <auto shipped>
const WordSet& setOf(std::string_view table, WordSet::Letters letters) {
  static std::optional<WordSet> set;
  static std::pair<std::uint32_t, std::uint32_t> version;
  const std::pair now(resourcesVersion(), replacedVersion(table));
  // The versions may match on the first call while nothing is built yet, hence the second test. A
  // rebuild destroys the old set, so the returned reference must not be kept.
  if (std::exchange(version, now) == now && set) return *set;
  auto replaced = replacedKeys(table);
  return set.emplace(replaced ? std::move(*replaced) : shipped(), letters);
}

const WordSet& tags() { return setOf<shippedTags>("enNameCfg", WordSet::Letters::AsWritten); }
const WordSet& words() { return setOf<shippedWords>("NameCfg", WordSet::Letters::InAnyCase); }

}  // namespace

Lexicon::Verdict Lexicon::isLegal(std::string_view text) {
  const std::string_view word = (isAbroad() && !isFanti() ? tags() : words()).find(text);
  return {word.empty(), std::string(word)};
}

std::string Lexicon::filter(std::string_view text) {
  // Japan gets the full word list here, whereas isLegal() makes no exception for it.
  const bool japan = isJapan();
  return (isAbroad() && !isFanti() && !japan ? tags() : words()).filter(std::string(text));
}

std::string Lexicon::delErrorChar(std::string text) {
  constexpr std::string_view everywhere[] = {"#", "\\"}, atHome[] = {"\u3000", " "};
  const auto remove = [&](std::string_view character) {
    for (std::size_t at = 0; (at = text.find(character, at)) != std::string::npos;)
      text.erase(at, character.size());
  };
  if (!isAbroad()) std::for_each(std::begin(atHome), std::end(atHome), remove);
  std::for_each(std::begin(everywhere), std::end(everywhere), remove);
  return text;
}

}  // namespace kite
