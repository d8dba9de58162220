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

}  // namespace
}  // namespace kite
