/*
 * Checks that a name the rules accept can also be drawn, and that lengths count characters, not
 * bytes.
 */
#include "kite/rule/role/name.h"

#include <gtest/gtest.h>

#include "engine/text.h"
#include "engine/utf8.h"

namespace kite {
namespace {

TEST(PlayerNames, EveryLetterThatIsAcceptedCanBeDrawn) {
  for (char32_t letter = 1; letter < 0x10000; ++letter) {
    if (letter > 0x3400 && letter % 97 != 0) continue;  // samples of the large alphabets
    std::string name = "a";
    engine::appendCharacter(name, letter);
    EXPECT_TRUE(!fitsAsName(name) || engine::inFont(name)) << std::hex << int(letter);
  }
}

TEST(TypedTexts, AreMeasuredInCharacters) {
  const std::string smile = "\U0001F600", continuationsAlone(9, '\x80');
  EXPECT_TRUE(fitsOnLine(smile + smile, 2));
  EXPECT_FALSE(fitsOnLine(smile + smile, 1));
  // Nine continuation bytes without a lead byte must not pass as a text of no characters.
  EXPECT_FALSE(fitsOnLine(continuationsAlone, 2));
  // The line break counts as the second character here; only the check for a single line refuses
  // it.
  EXPECT_TRUE(fitsAsText("a\n", 2));
  EXPECT_FALSE(fitsOnLine("a\n", 2));
}

}  // namespace
}  // namespace kite
