/*
 * Compares the fast word filter with a slow one that spells out its definition, using random words
 * and texts, and then checks how editions and replaced tables change the results. The slow version
 * settles what is right, so a change of the filter's rules has to be made in both.
 */
#include "kite/kit/text/lexicon.h"

#include <gtest/gtest.h>

#include <random>
#include <set>

#include "client.h"
#include "kite/data/resources.h"
#include "kite/kit/edition.h"

namespace kite {
namespace {

// The filter as it is defined, piece by piece and slow.
struct Slow {
  std::set<std::string> words;

  // Returns the shortest match at the earliest start. Pieces begin at two bytes, so a word of one
  // byte is not found.
  std::string find(const std::string& text) const {
    for (std::size_t i = 0; i < text.size(); ++i)
      for (std::size_t j = i + 1; j < text.size(); ++j)
        if (words.contains(text.substr(i, j - i + 1))) return text.substr(i, j - i + 1);
    return {};
  }
  std::string filter(std::string text) const {
    // The length is taken before masking shortens the text. Starts beyond the new end do nothing,
    // as the inner loop finds no piece there.
    const std::size_t length = text.size();
    for (std::size_t i = 0; i < length; ++i) {
      const std::size_t last =
          text.size() > 50 ? std::min(i + 50, text.size() - 1) : text.size() - 1;
      // In texts over 50 bytes a piece spans at most 51. The second condition is needed because
      // last was computed before a replacement could shorten the text.
      for (std::size_t j = i + 1; j <= last && j < text.size(); ++j) {
        const std::string piece = text.substr(i, j - i + 1);
        if (!words.contains(piece)) continue;
        // Masks the piece throughout the text, also before i. Stepping over the two stars ends the
        // search even if "**" is itself a word.
        for (std::size_t at = 0; (at = text.find(piece, at)) != std::string::npos; at += 2)
          text.replace(at, piece.size(), "**");
      }
    }
    return text;
  }
};

TEST(WordSet, FindsAndMasksLikeTheDefinition) {
  // The fixed seed repeats the same texts in each run, so a failure can be reproduced.
  std::minstd_rand random(7);
  const auto text = [&](std::size_t longest) {
    std::string made(random() % (longest + 1), ' ');
    // Few different bytes make matches frequent. The star meets existing masks, and the lone \xE5
    // is not valid UTF-8.
    for (char& c : made) c = "aab*\xE5"[random() % 5];
    return made;
  };
  for (int round = 0; round < 60; ++round) {
    Slow slow;
    while (slow.words.size() < 12) slow.words.insert(text(random() % 8 ? 6 : 60));
    WordSet fast({slow.words.begin(), slow.words.end()});
    for (int i = 0; i < 20; ++i) {
      // Alternates between texts below the 50-byte limit and texts that may exceed it.
      const std::string typed = text(i % 2 ? 20 : 90);
      ASSERT_EQ(fast.find(typed), slow.find(typed));
      ASSERT_EQ(fast.filter(typed), slow.filter(typed)) << typed;
    }
  }
}

TEST(Lexicon, LooksForWordsOrForMarkupByEdition) {
  Client client;
  struct Case {
    std::string edition, text, word, filtered, stripped;
  };
  // The check and the filter have separate columns because they can disagree: in Japanese the
  // check reports <A> while the filter masks [GM]. The English markup rule catches <A> but not
  // <e>.
  const Case cases[] = {
      {"domestic", "", "", "", ""},
      {"domestic", "No sHIt, [gm]!", "sHIt", "No **, **!", "NosHIt,[gm]!"},
      {"domestic", "a [GM] #\\\u3000<A>", "[GM]", "a ** #\\\u3000<A>", "a[GM]<A>"},
      {"english", "a [GM] #\\<A><e>", "<A>", "a [GM] #\\**<e>", "a [GM] <A><e>"},
      {"japanese", "[GM]<A>", "<A>", "**<A>", "[GM]<A>"},
      {"traditional", "[GM]<A>", "[GM]", "**<A>", "[GM]<A>"},
  };
  for (const Case& c : cases) {
    useEdition(c.edition);
    EXPECT_EQ(Lexicon::isLegal(c.text).word, c.word);
    EXPECT_EQ(Lexicon::isLegal(c.text).ok, c.word.empty());
    EXPECT_EQ(checkSensitiveWord(c.text), c.filtered);
    EXPECT_EQ(Lexicon::delErrorChar(c.text), c.stripped);
  }
}

TEST(ForbiddenWords, CanBeReplacedUnderTheirTableName) {
  Client client;
  // The keys are the words; true and 1 serve equally as values.
  replaceConfig("NameCfg", R"(return {["turnip"] = true, leek = 1})");
  EXPECT_EQ(Lexicon::filter("turnip and leek"), "** and **");
  useResources("res");
  EXPECT_EQ(Lexicon::filter("turnip"), "turnip");
}

}  // namespace
}  // namespace kite
