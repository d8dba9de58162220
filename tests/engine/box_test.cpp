/*
 * Checks how boxes measure and place their children in columns, rows and stacks, and how they keep
 * up with later changes. The first test reads sizes and places straight from boxes that are on no
 * stage. The others put a box on a screen, change something in it and let a frame pass before they
 * look. Places are counted from the bottom left, so the first child of a column has the largest y.
 */
#include "engine/box.h"

#include <gtest/gtest.h>

#include "engine/text.h"
#include "screen.h"

using namespace engine;

namespace {

NodeRef item(float width, float height) { return make<Node>(Size{width, height}); }

// Takes fewer lines the wider it may be, as a text does.
struct Wrapping : Node {
  // The area stays at 4000: a width of 100 gives a height of 40, and nothing is wider than 400.
  Size wantedSize(float widest) override {
    float width = std::min(widest, 400.0f);
    return {width, 4000 / width};
  }
};

// Rounds to whole numbers and ends each with a space, which is why the expected texts end with one
// too.
std::string show(const Rect& r) {
  auto number = [](float value) { return std::to_string(int(std::lround(value))) + " "; };
  return number(r.x) + number(r.y) + number(r.width) + number(r.height);
}

}  // namespace

TEST(Box, PlacesItsChildren) {
  struct Case {
    const char* what;
    BoxRef box;
    Size size;
    std::vector<const char*> places;
  };
  // Padding is given as left, top, right, bottom: in "gap and padding" 2 + 10 + 5 + 10 + 4 makes
  // the height of 31. In "growing", 120 less two gaps of 10 and the fixed 20 leaves 80, shared 1
  // to 3 as 20 and 60. In "spread and stretched" the 40 left over become two gaps of 20. A growing
  // child of a stack adds nothing to its size, so the background of 500 ends up at 70 by 40.
  const Case cases[] = {
      {"column", column({item(20, 10), item(40, 30)}), {40, 40}, {"10 30 20 10 ", "0 0 40 30 "}},
      {"row", row({item(20, 10), item(40, 30)}), {60, 30}, {"0 10 20 10 ", "20 0 40 30 "}},
      {"stack", stack({item(20, 10), item(40, 30)}), {40, 30}, {"10 10 20 10 ", "0 0 40 30 "}},
      {"gap and padding",
       column({.gap = 5, .padding = {1, 2, 3, 4}}, {item(20, 10), item(20, 10)}),
       {24, 31},
       {"1 19 20 10 ", "1 4 20 10 "}},
      {"at the start",
       row({.along = Align::Start, .across = Align::Start, .width = 100, .height = 50},
           {item(20, 10)}),
       {100, 50},
       {"0 40 20 10 "}},
      {"at the end",
       column({.along = Align::End, .across = Align::End, .width = 100, .height = 50},
              {item(20, 10)}),
       {100, 50},
       {"80 0 20 10 "}},
      {"spread and stretched",
       row({.along = Align::Fill, .across = Align::Fill, .width = 100},
           {item(20, 10), item(20, 5), item(20, 9)}),
       {100, 10},
       {"0 0 20 10 ", "40 0 20 10 ", "80 0 20 10 "}},
      {"growing",
       row({.gap = 10, .width = 120}, {grow(item(0, 10)), item(20, 20), grow(item(0, 10), 3)}),
       {120, 20},
       {"0 5 20 10 ", "30 0 20 20 ", "60 5 60 10 "}},
      {"a column's room",
       column({.height = 100}, {item(50, 20), grow(make<Node>())}),
       {50, 100},
       {"0 80 50 20 ", "0 0 50 80 "}},
      {"without a size of its own",
       column({item(50, 20), item(0, 2)}),
       {50, 22},
       {"0 2 50 20 ", "0 0 50 2 "}},
      {"a background covers the padding too",
       stack({.padding = 10}, {grow(item(500, 500)), item(50, 20)}),
       {70, 40},
       {"0 0 70 40 ", "10 10 50 20 "}},
      {"too much for the room",
       row({.width = 30}, {grow(item(9, 9)), item(40, 10)}),
       {30, 10},
       {"0 1 0 9 ", "0 0 40 10 "}},
      {"a row that grows takes the width of its column",
       column({.width = 100}, {row({grow(item(0, 5)), item(20, 10)}), item(10, 10)}),
       {100, 20},
       {"0 10 100 10 ", "45 0 10 10 "}},
      {"texts wrap in the room that is left",
       row({.width = 140}, {item(40, 10), grow(make<Wrapping>())}),
       {140, 40},
       {"0 15 40 10 ", "40 0 100 40 "}},
      {"nothing", column({}, {}), {0, 0}, {}},
  };
  for (auto& each : cases) {
    SCOPED_TRACE(each.what);
    EXPECT_EQ(each.box->size().width, each.size.width);
    EXPECT_EQ(each.box->size().height, each.size.height);
    auto& children = each.box->children();
    // Stops the test on a wrong count, since the loop below uses the same index for both lists.
    ASSERT_EQ(children.size(), each.places.size());
    for (std::size_t i = 0; i < children.size(); ++i)
      EXPECT_EQ(show(children[i]->bounds()), each.places[i]);
  }
}

TEST(Box, FollowsWhateverChangesBelow) {
  Screen screen;
  auto text = item(50, 20), icon = item(30, 30), last = item(10, 10);
  auto inner = row({icon, text});
  auto page = column({inner, last});
  // With the anchor in the corner the page grows away from (0, 0), so its bounds keep their origin
  // whatever its size.
  page->setAnchor(0, 0);
  screen.stage.root().add(page);
  auto after = [&](auto change) {
    change();
    screen.pass();
    return show(page->bounds()) + "| " + show(inner->bounds());
  };
  EXPECT_EQ(after([] {}), "0 0 80 40 | 0 10 80 30 ");
  EXPECT_EQ(after([&] { text->setSize({70, 40}); }), "0 0 100 50 | 0 10 100 40 ");
  EXPECT_EQ(after([&] { icon->setVisible(false); }), "0 0 70 50 | 0 10 70 40 ");
  EXPECT_EQ(after([&] { last->remove(); }), "0 0 70 40 | 0 0 70 40 ");
  EXPECT_EQ(after([&] { inner->add(item(5, 5)); }), "0 0 75 40 | 0 0 75 40 ");
  // A size of 0 leaves that side to the content, so only the width is fixed here. The inner row is
  // centred at (200 - 75) / 2 = 62.5 and placed at 62.
  EXPECT_EQ(after([&] { page->setSize({200, 0}); }), "0 0 200 40 | 62 0 75 40 ");
  EXPECT_EQ(after([&] { page->setSize({0, 0}); }), "0 0 75 40 | 0 0 75 40 ");
}

TEST(Box, GivesTextsTheirRoom) {
  Screen screen;
  const std::string text = "one two three four five six";
  auto label = make<Label>(text, TextStyle{.align = TextAlign::Centre});
  // The room is one line of the text, rounded up, plus the 20 of the item beside it. At 0.7 of
  // that the text needs two lines, which stand 4 apart.
  float line = label->size().height, width = std::ceil(label->size().width);
  auto page = row({.width = width + 20}, {item(20, 10), grow(label)});
  screen.stage.root().add(page);
  EXPECT_EQ(label->lineCount(), 1);
  // Narrow comes first, so the second round shows that the label also returns to one line.
  for (bool narrow : {true, false}) {
    page->setSize({narrow ? width * 0.7f + 20 : width + 20, 0});
    screen.pass();
    EXPECT_EQ(label->lineCount(), narrow ? 2 : 1);
    EXPECT_EQ(page->size().height, narrow ? 2 * line + 4 : line);
  }
  label->setText(text + " " + text);  // asks by itself
  screen.pass();
  EXPECT_EQ(label->lineCount(), 2);
  EXPECT_EQ(page->size().height, 2 * line + 4);
}

TEST(Box, LeavesMovesAloneWhileAPlaceStaysTheSame) {
  Screen screen;
  auto arrow = item(10, 10), clock = item(50, 10);
  // Aligned to the start, the arrow keeps its place when the clock's width switches between 50 and
  // 51. Centred, its place would shift with the column.
  screen.stage.root().add(column({.across = Align::Start}, {arrow, clock}));
  screen.pass();
  arrow->run(sequence({moveBy(1, {8, 0}), moveBy(1, {-8, 0})}));
  for (int i = 0; i < 8; ++i) {
    clock->setSize({50 + float(i % 2), 10});
    screen.pass(0.25);
    // The arrow's centre rests at 5 and moves 2 a frame: 7, 9, 11, 13, then back through 11, 9 and
    // 7 to 5. A layout that put it back in its place would break the row.
    EXPECT_EQ(arrow->position().x, 5 + 2 * std::min(i + 1, 7 - i));
  }
}
