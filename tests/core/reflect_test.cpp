/*
 * Tests the reflection that names, counts, visits, compares and describes the fields of plain
 * structs, and the Countdown that such structs carry. The structs at the top are samples of shapes
 * that make this hard: no field, a lone container, fields that cannot be copied, and a great many
 * fields. Their field names and order are part of the expected results, so changing a struct means
 * changing the tests.
 */
#include "kite/core/reflect.h"

#include <gtest/gtest.h>

#include "kite/core/fields.h"

namespace kite {
namespace {

struct Part {
  std::int32_t id = 0;
  std::string name;
};
struct Mixed {
  std::int64_t amount = 5;
  std::string text;
  std::vector<Part> parts;
  Part part;
  std::vector<std::int32_t> numbers;
  Countdown left;
  Local<bool> chosen;
};
struct Empty {};
// The count has to be one, for the vector itself and not for what it could hold.
struct Single {
  std::vector<std::string> names;
};
struct Callbacks {
  std::function<void()> call;
  std::optional<std::int32_t> perhaps;
  std::map<std::int32_t, Part> byId;
  // Makes the whole struct impossible to copy, so naming its fields must do without a copy.
  std::unique_ptr<Part> owned;
};
// Ten numbers for each letter from a to k and nine for l make 119; with last there are 120 fields,
// at indexes 0 to 119.
struct Wide {
  std::int32_t a0, a1, a2, a3, a4, a5, a6, a7, a8, a9, b0, b1, b2, b3, b4, b5, b6, b7, b8, b9;
  std::int32_t c0, c1, c2, c3, c4, c5, c6, c7, c8, c9, d0, d1, d2, d3, d4, d5, d6, d7, d8, d9;
  std::int32_t e0, e1, e2, e3, e4, e5, e6, e7, e8, e9, f0, f1, f2, f3, f4, f5, f6, f7, f8, f9;
  std::int32_t g0, g1, g2, g3, g4, g5, g6, g7, g8, g9, h0, h1, h2, h3, h4, h5, h6, h7, h8, h9;
  std::int32_t i0, i1, i2, i3, i4, i5, i6, i7, i8, i9, j0, j1, j2, j3, j4, j5, j6, j7, j8, j9;
  std::int32_t k0, k1, k2, k3, k4, k5, k6, k7, k8, k9, l0, l1, l2, l3, l4, l5, l6, l7, l8;
  std::string last;
};

template <class T>
std::string names() {
  std::string all;
  // Each name is followed by a space, so a struct without fields gives an empty text.
  for (auto name : fieldNames<T>) all += std::string(name) + ' ';
  return all;
}

TEST(Reflect, NamesTypesAndFields) {
  EXPECT_EQ(names<Mixed>(), "amount text parts part numbers left chosen ");
  EXPECT_EQ(names<Empty>(), "");
  EXPECT_EQ(names<Single>(), "names ");
  EXPECT_EQ(names<Callbacks>(), "call perhaps byId owned ");
  EXPECT_EQ(fieldCount<Wide>, 120u);
  EXPECT_EQ(fieldNames<Wide>[118], "l8");
  EXPECT_EQ(fieldNames<Wide>[119], "last");
  EXPECT_EQ(typeName<Mixed>(), "Mixed");
  // Neither const nor the template argument is part of the name.
  EXPECT_EQ(typeName<const Local<Part>>(), "Local");
  // Worked out while compiling: if the value changes, the test program does not build.
  static_assert(opcodeOf<Empty>() == 0xd1571f8e);
}

TEST(Reflect, ReachesEveryFieldByReference) {
  // The braces set the numbers to 0; the fields have no defaults of their own.
  Wide wide{};
  forEachField(wide, [](std::string_view name, auto& field) {
    // The function is compiled once for each field type, and a name cannot be assigned to a
    // number.
    if constexpr (std::is_same_v<decltype(field), std::string&>) {
      field = name;
    } else {
      // Gives each number a value of its own, so mixed-up fields would show: a0 is 97 * 10 + 0 =
      // 970, l8 is 108 * 10 + 8 = 1088.
      field = name[0] * 10 + name[1] - '0';
    }
  });
  EXPECT_EQ(wide.a0, 970);
  EXPECT_EQ(wide.l8, 1088);
  EXPECT_EQ(wide.last, "last");
}

TEST(Reflect, ComparesAndDescribesWholeTrees) {
  Mixed one{.text = "x", .parts = {{1, "a"}, {2, "b"}}, .left = {9}};
  Mixed other = one;
  EXPECT_TRUE(sameFields(one, other));
  // The change lies two levels down, in a field of an entry of a list.
  other.parts[1].name = "c";
  EXPECT_FALSE(sameFields(one, other));
  std::map<int, Part> rows = {{1, {1, "a"}}}, changed = {{1, {1, "b"}}};
  EXPECT_TRUE(sameFields(rows, rows));
  EXPECT_FALSE(sameFields(rows, changed));
  EXPECT_EQ(describe(one.parts), R"([Part{id=1, name="a"}, Part{id=2, name="b"}])");
}

TEST(Countdown, CountsFromReceiptOnTheClientsOwnClock) {
  engine::Clock clock(engine::Clock::Mode::Manual, 50);
  // Has to come before the countdowns are made, since they count from that moment.
  useClock(&clock);
  Countdown busy{100}, idle, forever{-1};
  clock.advance(10);
  EXPECT_EQ(busy.left(), 90);
  // 110 have passed by now, more than the 100 given; what is left stops at 0.
  clock.advance(100);
  EXPECT_EQ(busy.left(), 0);
  EXPECT_EQ(busy.sent, 100);
  EXPECT_EQ(idle.left(), 0);
  // A negative countdown does not run.
  EXPECT_EQ(forever.left(), -1);
  // The clock ends with this test, so nothing may go on using it.
  useClock(nullptr);
}

}  // namespace
}  // namespace kite
