/*
 * Sends structs through encode and decode, and cuts a byte stream into frames. Fields follow one
 * another in the order of declaration, without names, so a message may end early between fields,
 * and the later ones keep their defaults. A frame puts its size and an opcode before the fields;
 * Framer collects pieces and hands out each frame once it is complete.
 */
#include "kite/data/layout.h"

#include <gtest/gtest.h>

#include "engine/log.h"
#include "kite/message/records.h"

namespace kite {
namespace {

struct Slot {
  std::int8_t pos = 0;
  std::string name;
  std::vector<KeyInt32> props;
  // Stays on this side: encode leaves it out.
  Local<bool> isSelected;
};
struct SlotListRsp {
  std::uint8_t page = 1;
  std::int64_t roleId = 0;
  std::uint64_t gold = 0;
  double rate = 0;
  bool open = false;
  std::vector<Slot> list;
  Countdown left;
  Slot last;
  std::int32_t added = 42;
};
// Without fields, its frame is the bare header of 8 bytes.
struct SlotReq {};

SlotListRsp fullAnswer() {
  return {.page = 255,
          .roleId = 9007199254740992,
          .gold = 12,
          .rate = 0.1,
          .open = true,
          .list = {{-1, "one", {{1, -2}, {3, 4}}}, {2, "", {}}},
          .left = {100},
          .last = {3, "three", {{5, 6}}},
          .added = -7};
}

TEST(Wire, BringsEveryKindOfFieldAcross) {
  engine::Clock clock(engine::Clock::Mode::Manual, 1000);
  // Set before fullAnswer, whose countdown starts at the current time: of 100 seconds from 1000
  // on, 90.5 are left at 1009.5, sent as 91.
  useClock(&clock);
  SlotListRsp full = fullAnswer();
  full.list[0].isSelected = true;
  clock.advance(9.5);
  // Five slots to begin with show that decoding replaces a list and doesn't append to it.
  SlotListRsp read{.list = std::vector<Slot>(5)};
  ASSERT_TRUE(decode(encode(full), read));
  EXPECT_EQ(read.left.sent, 91);  // what was left when it was sent, in whole seconds
  EXPECT_EQ(read.left.at, 1009.5);
  EXPECT_FALSE(read.list[0].isSelected);
  // The two values that rightly differ are evened out before the comparison.
  full.list[0].isSelected = false;
  full.left.sent = 91;
  EXPECT_TRUE(sameFields(full, read)) << describe(read);
  // The clock is a local, so it must not stay in use after the test.
  useClock(nullptr);
}

TEST(Wire, KeepsAbsurdNumbersWithinWhatADoubleCounts) {
  struct Sent {
    double number = 0;
  };
  struct Read {
    // Starts at 1, so that the 0 expected for NaN proves a write.
    std::int64_t number = 1;
  };
  constexpr std::int64_t most = 1ll << 53;
  constexpr double infinite = std::numeric_limits<double>::infinity();
  // An int64 travels as a double, so Sent can carry what no int64 holds. Numbers too large stop at
  // 2^53 on either side, and fractions are cut toward zero.
  for (const auto& [sent, expected] : std::initializer_list<std::pair<double, std::int64_t>>{
           {1e300, most}, {-infinite, -most}, {std::nan(""), 0}, {-12.9, -12}}) {
    Read read;
    const auto bytes = encode(Sent{sent});
    ASSERT_TRUE(decode(bytes, read));
    EXPECT_EQ(read.number, expected) << sent;
  }
}

// Whatever the length: the fields before the end are there, or the message is refused.
TEST(Wire, KeepsDefaultsForFieldsThatAreMissingAndRefusesCutOnes) {
  std::string bytes = encode(fullAnswer());
  std::string whole;
  for (std::size_t size = 0; size <= bytes.size(); ++size) {
    SlotListRsp read;
    if (!decode(std::string_view(bytes).substr(0, size), read)) continue;
    whole += std::to_string(size) + ' ';
    EXPECT_EQ(read.page, size >= 2 ? 255 : 1);
    EXPECT_EQ(read.list.size(), size >= 65 ? 2u : 0u);
    EXPECT_EQ(read.last.props.size(), size >= 94 ? 1u : 0u);
    EXPECT_EQ(read.added, size == bytes.size() ? -7 : 42);
  }
  // The lengths at which a message may end: page takes 2 bytes, roleId, gold and rate 8 each, open
  // 2. The list counts as a whole, from 28 to 65, but last may break off between its own fields,
  // at 75 and 84.
  EXPECT_EQ(whole, "0 2 10 18 26 28 65 73 75 84 94 98 ");
}

TEST(Wire, RefusesAListTooLongForItsCount) {
  struct LongReq {
    std::vector<std::int32_t> list;
  };
  LongReq req{std::vector<std::int32_t>(65535, 1)}, read;
  ASSERT_TRUE(decode(encode(req), read));
  EXPECT_EQ(read.list, req.list);
  // 65536 entries exceed the two-byte count. encode and frame each log it, hence 2.
  req.list.push_back(1);
  EXPECT_EQ(encode(req), "");
  EXPECT_EQ(frame(req), "");
  EXPECT_EQ(engine::logCount("LongReq does not fit the wire"), 2u);
}

TEST(Wire, CutsFramesFromAnyPieces) {
  std::string stream = frame(SlotReq{}) + frame(fullAnswer()) + frame(SlotReq{});
  EXPECT_EQ(bin2hex(stream.substr(0, 4)), "08 00 00 00 ");
  // The stream has 8 + 106 + 8 = 122 bytes. Pieces of 1 and 7 split even the header, while 1000
  // brings three frames at once, so next() is called until it has none.
  for (std::size_t piece : {1, 7, 100, 1000}) {
    Framer framer;
    std::vector<Framer::Frame> frames;
    for (std::size_t at = 0; at < stream.size(); at += piece) {
      framer.feed(std::string_view(stream).substr(at, piece));
      while (auto frame = framer.next()) frames.push_back(*frame);
    }
    ASSERT_EQ(frames.size(), 3u);
    EXPECT_EQ(frames[1].opcode, opcodeOf<SlotListRsp>());
    EXPECT_EQ(frames[1].fields, encode(fullAnswer()));
    EXPECT_EQ(frames[2].opcode, opcodeOf<SlotReq>());
    EXPECT_FALSE(framer.broken());
  }
}

TEST(Wire, GivesUpOnImpossibleFrames) {
  // A size counts the 8 header bytes, so less is impossible; the others lie above 2^24.
  for (std::uint32_t size : {0u, 7u, 16777217u, 4294967295u}) {
    ByteBuffer bytes;
    bytes.writeUInt32(size);
    bytes.writeUInt32(1);
    Framer framer;
    framer.feed(bytes.getPack());
    EXPECT_FALSE(framer.next());
    EXPECT_TRUE(framer.broken());
    // After a bad size the start of the next frame is unknown, so even a good one is no longer
    // taken.
    framer.feed(frame(SlotReq{}));
    EXPECT_FALSE(framer.next());
  }
}

}  // namespace
}  // namespace kite
