/*
 * Computes MD5 sums as hexadecimal text and turns bytes into Base64 text and back. md5 pads a copy
 * of its input to whole blocks and passes them to mix in order, since each block is mixed into the
 * four words that the one before left. The two Base64 functions share one alphabet and work in
 * groups of three bytes and four letters.
 */
#include "kite/data/digest.h"

#include <array>
#include <bit>
#include <cmath>
#include <cstdint>

namespace kite {
namespace {

constexpr std::string_view letters =
    "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/";

using Words = std::array<std::uint32_t, 4>;

// One block of 64 bytes, as RFC 1321 has it.
void mix(Words& sum, const char* block) {
  static const auto sines = [] {
    std::array<std::uint32_t, 64> table;
    for (std::size_t i = 0; i < 64; ++i)
      table[i] = std::uint32_t(std::abs(std::sin(double(i + 1))) * 4294967296.0);
    return table;
  }();
  static constexpr int turns[4][4] = {
      {7, 12, 17, 22}, {5, 9, 14, 20}, {4, 11, 16, 23}, {6, 10, 15, 21}};
  std::array<std::uint32_t, 16> words;
  for (std::size_t i = 0; i < 64; ++i) {
    if (i % 4 == 0) words[i / 4] = 0;
    // The first byte goes lowest, whatever the machine's own order. Without the step through
    // uint8_t, a negative char would set all the higher bits too.
    words[i / 4] |= std::uint32_t(std::uint8_t(block[i])) << (i % 4 * 8);
  }
  auto [a, b, c, d] = sum;
  for (std::size_t i = 0; i < 64; ++i) {
    std::uint32_t mixed = 0;
    std::size_t word = i;
    switch (i / 16) {
      case 0:
        mixed = (b & c) | (~b & d);
        break;
      case 1:
        mixed = (d & b) | (~d & c), word = 5 * i + 1;
        break;
      case 2:
        mixed = b ^ c ^ d, word = 3 * i + 5;
        break;
      case 3:
        mixed = c ^ (b | ~d), word = 7 * i;
        break;
    }
    mixed += a + sines[i] + words[word % 16];
    a = d, d = c, c = b;
    b += std::rotl(mixed, turns[i / 16][i % 4]);
  }
  sum[0] += a, sum[1] += b, sum[2] += c, sum[3] += d;
}

}  // namespace

std::string md5(std::string_view bytes) {
  std::string padded(bytes);
  padded += '\x80';
  // Leaves 8 bytes for the length and rounds up to whole blocks: 55 bytes are 56 with the mark and
  // fit into 64, while 56 are 57 and take 128.
  padded.resize((padded.size() + 8 + 63) / 64 * 64);
  for (std::size_t i = 0; i < 8; ++i)
    padded[padded.size() - 8 + i] = char(std::uint64_t(bytes.size()) * 8 >> (8 * i));
  Words sum = {0x67452301, 0xefcdab89, 0x98badcfe, 0x10325476};
  for (std::size_t at = 0; at < padded.size(); at += 64) mix(sum, padded.data() + at);
  std::string text;
  for (std::size_t i = 0; i < 16; ++i) {
    const std::uint32_t byte = sum[i / 4] >> (i % 4 * 8) & 255;
    text += {"0123456789abcdef"[byte >> 4], "0123456789abcdef"[byte & 15]};
  }
  return text;
}

std::string encodeBase64(std::string_view bytes) {
  std::string text;
  for (std::size_t at = 0; at < bytes.size(); at += 3) {
    std::uint32_t three = 0;
    for (std::size_t i = 0; i < 3; ++i)
      three = three << 8 | (at + i < bytes.size() ? std::uint8_t(bytes[at + i]) : 0);
    // A last group of one byte gives two letters and two signs: "A" becomes QQ==.
    for (std::size_t i = 0; i < 4; ++i)
      text += at + i > bytes.size() ? '=' : letters[three >> (18 - 6 * i) & 63];
  }
  return text;
}

std::optional<std::string> decodeBase64(std::string_view text) {
  if (text.size() % 4 != 0) return {};
  std::size_t padding = text.ends_with("==") ? 2 : text.ends_with('=') ? 1 : 0;
  std::string bytes;
  for (std::size_t at = 0; at < text.size(); at += 4) {
    std::uint32_t three = 0;
    for (std::size_t i = at; i < at + 4; ++i) {
      // Only the padding counted above passes as zero bits; a '=' elsewhere isn't among the
      // letters and fails the whole text.
      const std::size_t value = i < text.size() - padding ? letters.find(text[i]) : 0;
      if (value == std::string_view::npos) return {};
      three = three << 6 | std::uint32_t(value);
    }
    bytes += {char(three >> 16), char(three >> 8), char(three)};
  }
  return bytes.substr(0, bytes.size() - padding);
}

}  // namespace kite
