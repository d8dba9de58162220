/*
 * Checks MD5 and Base64 against fixed results, and that malformed Base64 gives nullopt instead of
 * partial bytes.
 */
#include "kite/data/digest.h"

#include <gtest/gtest.h>

namespace kite {
namespace {

TEST(Digest, GivesTheKnownSums) {
  // MD5 adds at least 9 bytes and fills blocks of 64: 55 + 9 just fits into one, 56 needs a
  // second.
  const std::pair<std::string, std::string> cases[] = {
      {"", "d41d8cd98f00b204e9800998ecf8427e"},
      {"message digest", "f96b697d7cb7938d525a2f31aaf161d0"},
      {std::string(55, 'a'), "ef1772b6dff9a122358552954ad0df65"},
      {std::string(56, 'a'), "3b0c8ac703f828b04c6c197006d17218"},
      {std::string(64, 'a'), "014842d480b571495a4a0363793f7367"},
  };
  for (const auto& [bytes, sum] : cases) EXPECT_EQ(md5(bytes), sum);
}

TEST(Digest, WritesAndReadsBase64) {
  const std::pair<std::string, std::string> cases[] = {
      {"", ""}, {"f", "Zg=="}, {"fo", "Zm8="}, {"foo", "Zm9v"}, {"\xFF\xFE\xFD!", "//79IQ=="}};
  for (const auto& [bytes, text] : cases) {
    EXPECT_EQ(encodeBase64(bytes), text);
    EXPECT_EQ(decodeBase64(text), bytes);
  }
  // Padding must be complete and come last, and even a line break is refused.
  for (const char* text : {"Zg=", "Zg", "Z===", "Zg==Zg==", "Zm9v\n", "Zm9*"})
    EXPECT_EQ(decodeBase64(text), std::nullopt) << text;
}

}  // namespace
}  // namespace kite
