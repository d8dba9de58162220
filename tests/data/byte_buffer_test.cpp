/*
 * Pins down the byte layout of ByteBuffer by comparing hex text, then checks the way back, short
 * input and the collecting of a stream. Writing and reading move separate indexes over the same
 * bytes, so a buffer made from the pack of another is read from its first byte. Short input throws
 * nothing: the reads give zero, empty or cut values, and failed() tells of it afterwards.
 */
#include "kite/data/byte_buffer.h"

#include <gtest/gtest.h>

namespace kite {
namespace {

using Write = std::function<void(ByteBuffer&)>;

// Hex of all that one write leaves behind. The writer index has to agree with the number of bytes.
std::string written(const Write& write) {
  ByteBuffer buffer;
  write(buffer);
  EXPECT_EQ(buffer.getWriterIndex(), buffer.getPack().size());
  return bin2hex(buffer.getPack());
}

TEST(ByteBuffer, LaysOutEveryFormToTheByte) {
  struct Case {
    Write write;
    std::string bytes;
  };
  // Numbers go lowest byte first, and 8-bit ones take two bytes, in lists too. A 64-bit integer
  // travels as a double, so 9007199254740993 is rounded to 2^53 and ends in 40 43. Strings have a
  // four-byte length in front, lists a two-byte count.
  const Case cases[] = {
      {[](auto& b) { b.writeInt8(-1); }, "FF FF "},
      {[](auto& b) { b.writeUInt8(255); }, "FF 00 "},
      {[](auto& b) { b.writeInt16(-2); }, "FE FF "},
      {[](auto& b) { b.writeUInt32(4294967295u); }, "FF FF FF FF "},
      {[](auto& b) { b.writeInt32(-2); }, "FE FF FF FF "},
      {[](auto& b) { b.writeInt64(1); }, "00 00 00 00 00 00 F0 3F "},
      {[](auto& b) { b.writeUInt64(double(9007199254740993ll)); }, "00 00 00 00 00 00 40 43 "},
      {[](auto& b) { b.writeString(""); }, "00 00 00 00 "},
      {[](auto& b) { b.writeString("ab"); }, "02 00 00 00 61 62 "},
      {[](auto& b) { b.writeUInt16List({1, 2, 3}); }, "03 00 01 00 02 00 03 00 "},
      {[](auto& b) { b.writeInt8List({-1}); }, "01 00 FF FF "},
      {[](auto& b) { b.writeInt32List({}); }, "00 00 "},
      {[](auto& b) { b.writeStrList({"a", ""}); }, "02 00 01 00 00 00 61 00 00 00 00 "},
  };
  for (const Case& c : cases) EXPECT_EQ(written(c.write), c.bytes);
}

TEST(ByteBuffer, PutsASizeInFrontThatCountsItself) {
  ByteBuffer buffer;
  std::size_t size = buffer.getBuffPos();
  buffer.writeUInt32(0);
  buffer.writeInt8(-1);
  // The position counts pairs of bytes: 4 + 2 bytes make 3.
  EXPECT_EQ(buffer.getBuffPos(), 3u);
  buffer.writeInt64(1);
  // Fills the four bytes that the zero above kept free: 4 + 2 + 8 = 14, which is 0E.
  buffer.writeSize(size);
  EXPECT_EQ(bin2hex(buffer.getPack()), "0E 00 00 00 FF FF 00 00 00 00 00 00 F0 3F ");
}

TEST(ByteBuffer, ReadsBackWhatItWrote) {
  ByteBuffer out;
  out.writeInt8(-1);
  out.writeUInt32(4294967295u);
  out.writeInt64(-1.5);
  out.writeStrList({"x", "yz"});
  out.writeInt64List({7});
  ByteBuffer in(out.getPack());
  EXPECT_EQ(in.readInt8(), -1);
  // getUInt32 only looks; the number is still there for readUInt32.
  EXPECT_EQ(in.getUInt32(), 4294967295u);
  EXPECT_EQ(in.readUInt32(), 4294967295u);
  EXPECT_EQ(in.readInt64(), -1.5);
  EXPECT_EQ(in.readStrList(), (std::vector<std::string>{"x", "yz"}));
  EXPECT_EQ(in.readUInt64List(), std::vector<double>{7});
  EXPECT_EQ(in.getAvailable(), 0);
  EXPECT_FALSE(in.failed());
}

TEST(ByteBuffer, NeverReadsPastItsBytes) {
  struct Case {
    std::string bytes;
    std::function<std::string(ByteBuffer&)> read;
    std::string value;
    std::size_t readerIndex;
  };
  using std::string;
  // The reader index moves by what the bytes claim, not by what is there: a length of 5 with two
  // bytes left gives "ab" and ends at 4 + 5 = 9. The lists promise 65535 entries of at least four
  // bytes each, yet come back empty.
  const Case cases[] = {
      {"\1", [](auto& b) { return std::to_string(b.readInt32()); }, "0", 4},
      {string("\5\0\0\0ab", 6), [](auto& b) { return b.readString(); }, "ab", 9},
      {string("\xFF\xFF\xFF\xFF", 4), [](auto& b) { return b.readString(); }, "", 4 + 4294967295},
      {"\xFF\xFF\1\1", [](auto& b) { return std::to_string(b.readInt32List().size()); }, "0",
       2 + 4 * 65535},
      {"\xFF\xFF", [](auto& b) { return std::to_string(b.readStrList().size()); }, "0",
       2 + 4 * 65535},
  };
  for (const Case& c : cases) {
    ByteBuffer buffer(c.bytes);
    EXPECT_EQ(c.read(buffer), c.value);
    EXPECT_EQ(buffer.getReaderIndex(), c.readerIndex);
    EXPECT_EQ(buffer.readString(), "");
    EXPECT_TRUE(buffer.failed());
  }
}

TEST(ByteBuffer, CollectsAndDiscards) {
  ByteBuffer buffer;
  buffer.writeBytes(std::string(10, 'a'));
  buffer.writeBytes(std::string(15, 'b'));
  EXPECT_EQ(buffer.readBuff(10), std::string(10, 'a'));
  // Drops the 10 bytes already read and moves both indexes back by 10, so the writer goes from 25
  // to 15.
  buffer.discardReadedBytes();
  EXPECT_EQ(buffer.getReaderIndex(), 0u);
  EXPECT_EQ(buffer.getWriterIndex(), 15u);

  buffer = ByteBuffer(std::string(5000, 'x'));
  // At most 4096 bytes come at a time, so 5000 take two calls.
  EXPECT_EQ(buffer.getLeftBuff().size(), 4096u);
  buffer.setReaderIndex(4096);
  EXPECT_EQ(buffer.getLeftBuff().size(), 904u);
  buffer.setReaderIndex(5000);
  // With nothing left to hand out, the call also empties the buffer.
  EXPECT_EQ(buffer.getLeftBuff(), "");
  EXPECT_EQ(buffer.getWriterIndex(), 0u);
}

}  // namespace
}  // namespace kite
