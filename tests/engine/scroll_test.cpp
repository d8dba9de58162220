/*
 * Drives Scroll, List and Pages with fingers, wheel and calls, in a view of 100 by 200 at the
 * stage's origin. The View fixture feeds a gesture to the stage in small steps of time, since
 * speed decides whether the content rolls on, and Numbers puts a list of counted rows in its
 * place. The tests then read offsets, the rows that exist and the reports of page turns. Upward
 * movement of a finger increases the vertical offset.
 */
#include "engine/scroll.h"

#include <gtest/gtest.h>

#include "engine/list.h"
#include "engine/pages.h"
#include "screen.h"

using namespace engine;

namespace {

struct View : Screen {
  Ref<Scroll> scroll;
  // Holds the last report, so a test can still read the pull after the content has come back.
  Point pulled;

  View(Size content, ScrollStyle style = {}) {
    scroll = make<Scroll>(make<Node>(content), style);
    show(*scroll);
    scroll->onPull([this](Point beyond) { pulled = beyond; });
  }
  void show(Scroll& view) {
    view.setSize({100, 200});
    view.setAnchor(0, 0);
    stage.root().add(&view);
    pass();
  }
  // A slow drag: it does not roll on.
  void pull(Point from, Point way) {
    stage.press(0, from);
    for (int i = 1; i <= 10; ++i) {
      stage.move(0, from + way * (float(i) / 10));
      pass(0.02);
    }
    // The finger rests before it is lifted, so that no speed is left over.
    pass(0.2);
    stage.release(0, from + way);
    pass();
  }
};

}  // namespace

TEST(Scroll, FollowsTheFingerAndComesBackFromBeyondItsEnds) {
  struct Case {
    const char* what;
    Size content;
    ScrollStyle style;
    Point way;
    Point offset, pulled;
  };
  // Each way loses up to about 20 units before the drag begins, so 100 is expected to move about
  // 80. With content of 250 in a view of 200 the offset can reach 50, and the other 30 count as
  // pulled beyond the end. The tolerance covers the steps of 10 in which the finger moves.
  const Case cases[] = {
      {"up", {100, 500}, {}, {0, 100}, {0, 80}, {}},
      {"a short way is a tap", {100, 500}, {}, {0, 10}, {0, 0}, {}},
      {"sideways is not its way", {100, 500}, {}, {100, 50}, {0, 0}, {}},
      {"beyond the start", {100, 500}, {}, {0, -100}, {0, 0}, {0, -80}},
      {"beyond the end", {100, 250}, {}, {0, 100}, {0, 50}, {0, 30}},
      {"shorter than the view", {100, 50}, {}, {0, 100}, {0, 0}, {0, 80}},
      {"without bounce", {100, 250}, {.bounce = false}, {0, 100}, {0, 50}, {0, 30}},
      {"across", {300, 50}, {.axes = Axes::Horizontal}, {-50, 0}, {40, 0}, {}},
      {"both", {300, 500}, {.axes = Axes::Both}, {-50, 50}, {40, 40}, {}},
  };
  for (auto& each : cases) {
    SCOPED_TRACE(each.what);
    View view(each.content, each.style);
    view.pull({50, 100}, each.way);
    // Gives content that was pulled too far the time to come back.
    view.play(2);
    // The drag begins once the finger has gone further than a tap may.
    EXPECT_NEAR(view.scroll->offset().x, each.offset.x, 10.01);
    EXPECT_NEAR(view.scroll->offset().y, each.offset.y, 10.01);
    EXPECT_NEAR(view.pulled.x, each.pulled.x, 10.01);
    EXPECT_NEAR(view.pulled.y, each.pulled.y, 10.01);
  }
}

TEST(Scroll, RollsOnWhenLetGoInMotionUntilItIsTouched) {
  View view({100, 5000});
  view.stage.press(0, {50, 20});
  // Four steps of 20 in 0.01 s each leave the finger at 2000 units a second when it lifts.
  for (float y : {40.f, 60.f, 80.f, 100.f}) {
    view.stage.move(0, {50, y});
    view.pass(0.01);
  }
  view.stage.release(0, {50, 100});
  view.play(0.1);
  float soon = view.scroll->offset().y;
  view.play(0.1);
  float later = view.scroll->offset().y;
  EXPECT_GT(soon, 80);
  EXPECT_GT(later, soon + 20);
  // The tap passes no time of its own, so the offset must stay exactly where it was last read.
  view.tap({50, 50});
  view.play(1);
  EXPECT_EQ(view.scroll->offset().y, later);
}

TEST(Scroll, MovesUnderButtonsWhichThenDoNotTap) {
  View view({100, 500});
  int taps = 0;
  auto button = make<Node>(Size{100, 200});
  // As y points up, 300 to 500 is the top of the content, just the part in view at offset 0.
  button->setAnchor(0, 0)->setPosition(0, 300);
  view.scroll->children()[0]->add(button);
  onTap(*button, [&] { ++taps; }, {.limit = 100});
  view.tap({50, 100});
  EXPECT_EQ(taps, 1);
  view.pull({50, 100}, {0, 12});  // a thumb rolls
  EXPECT_EQ(taps, 2);
  // 60 is still within the button's limit of 100, so it is the scrolling that takes the tap away.
  view.pull({50, 100}, {0, 60});
  EXPECT_GT(view.scroll->offset().y, 40);
  EXPECT_EQ(taps, 2);
}

TEST(Scroll, OnlyOneViewMovesWithAFinger) {
  struct Case {
    Point way;
    bool list, pages;
  };
  // The larger part of the way decides, even when both are long: {-60, 50} turns the pages and
  // {-50, 60} moves the list, never both.
  for (Case each : {Case{{5, 60}, true, false}, Case{{-60, 5}, false, true},
                    Case{{-60, 50}, false, true}, Case{{-50, 60}, true, false}}) {
    View view({100, 500});
    auto inner = view.scroll;
    auto outer = make<Scroll>(row({.height = 200}, {inner, make<Node>(Size{300, 200})}),
                              ScrollStyle{.axes = Axes::Horizontal});
    view.show(*outer);
    view.pull({80, 100}, each.way);
    EXPECT_EQ(inner->offset().y > 0, each.list);
    EXPECT_EQ(outer->offset().x > 0, each.pages);
  }
}

TEST(Scroll, TurnsAlongItsAxesWithTheWheelOrTwoFingers) {
  struct Case {
    Axes axes;
    Point push, offset;
  };
  // A vertical view ignores a sideways push, but a horizontal one also accepts a vertical push, as
  // a plain wheel has no other. It takes the larger of the two and not their sum: {-60, -5} moves
  // it by 60.
  const Case cases[] = {
      {Axes::Vertical, {0, -60}, {0, 60}},    {Axes::Vertical, {-60, 0}, {0, 0}},
      {Axes::Horizontal, {-60, -5}, {60, 0}}, {Axes::Horizontal, {0, -60}, {60, 0}},
      {Axes::Horizontal, {-5, -60}, {60, 0}}, {Axes::Both, {-60, -50}, {60, 50}},
  };
  for (const auto& [axes, push, offset] : cases) {
    View view({500, 500}, {.axes = axes});
    view.stage.wheel({50, 50}, push);
    view.pass();
    EXPECT_EQ(view.scroll->offset(), offset) << int(axes) << " " << push.x << " " << push.y;
  }
}

TEST(Scroll, KeepsItsPlaceWhenTheContentChangesAsFarAsThereIsAny) {
  View view({100, 500});
  auto& content = *view.scroll->children()[0];
  view.scroll->scrollTo({0, 1000});
  // The content of 500 less the view of 200 leaves 300, where the request for 1000 ends.
  EXPECT_EQ(view.scroll->offset().y, 300);
  content.setSize({100, 900});
  view.pass();
  EXPECT_EQ(view.scroll->offset().y, 300);
  // An unlimited target means the end, here 900 - 200 = 700, and is reached in half a second.
  view.scroll->scrollTo({0, Node::unlimited}, 0.5);
  view.play(1);
  EXPECT_EQ(view.scroll->offset().y, 700);
  content.setSize({100, 300});
  view.pass();
  // Shrinking to 300 leaves a range of 100, so the offset has to come back from 700 without being
  // asked.
  EXPECT_EQ(view.scroll->offset().y, 100);
  view.stage.wheel({50, 50}, {0, 60});
  view.pass();
  EXPECT_EQ(view.scroll->offset().y, 40);
}

namespace {

// Rows of numbers; it counts those that live.
struct Numbers : View {
  // Rows made in total against rows that exist now; the difference shows whether rows out of view
  // are freed.
  int made = 0, alive = 0;
  Ref<List<int>> list;

  struct Row : Node {
    // Odd numbers are taller by uneven; the width of 0 is left for the list to set.
    Row(Numbers& owner, int number)
        : Node({0, float(20 + number % 2 * owner.uneven)}), owner(owner) {
      setName(std::to_string(number));
      ++owner.made, ++owner.alive;
      // An action that never ends, so a row must be freed even while one is running.
      run(forever(wait(1)));
    }
    ~Row() override { --owner.alive; }
    Numbers& owner;
  };
  int uneven;

  explicit Numbers(ListStyle style, int uneven = 0) : View({1, 1}), uneven(uneven) {
    // View always makes a plain scroll; it gives way to the list here.
    scroll->remove();
    list = make<List<int>>(style, [this](int number) { return make<Row>(*this, number); });
    show(*list);
  }
  // Rows count down alive when they die, and the stage in the base class would outlive that field.
  // Both the stage's and this object's hold on the list are therefore dropped first.
  ~Numbers() { stage.root().removeChildren(), list = nullptr; }
  void fill(int count, Rows::From from = Rows::From::Here) {
    std::vector<int> numbers(std::size_t(count), 0);
    for (int i = 0; i < count; ++i) numbers[std::size_t(i)] = i;
    list->show(numbers, from);
    pass();
  }
  // The names of the rows on view, from the top.
  std::string seen() {
    std::string names;
    for (int i = 0; i < list->count(); ++i) {
      Node* row = list->row(i);
      // A row that is not in view has no node.
      if (!row) continue;
      // The row's upper edge, measured from the bottom of the list; it goes through the screen to
      // take the scrolling into account. A row that is partly in view counts.
      float top = list->fromScreen(row->toScreen({0, row->size().height})).y;
      if (top > 0 && top - row->size().height < 200) names += row->name() + " ";
    }
    return names;
  }
};

}  // namespace

TEST(List, MakesRowsWhenTheyComeIntoViewAndFreesThemAfterwards) {
  Numbers view({.gap = 20});
  view.fill(1000);
  // A row and its gap take 40, so rows 0 to 4 begin at 0 to 160 and row 5 would begin at 200, just
  // out of view.
  EXPECT_EQ(view.seen(), "0 1 2 3 4 ");
  EXPECT_EQ(view.made, 5);
  EXPECT_EQ(view.list->range().y, 1000 * 40 - 20 - 200);
  view.list->scrollTo({0, view.list->top(500)});
  view.pass();
  EXPECT_EQ(view.seen(), "500 501 502 503 504 ");
  EXPECT_EQ(view.alive, 5);
  EXPECT_EQ(view.list->row(500)->size(), (Size{100, 20}));
  EXPECT_EQ(view.list->row(0), nullptr);
}

TEST(List, ReloadsInPlaceOrFromTheTop) {
  Numbers view({});
  view.fill(100);
  view.list->scrollTo({0, 400});
  view.fill(100);
  EXPECT_EQ(view.list->offset().y, 400);
  // Rows of 20 put number 20 at the offset of 400.
  EXPECT_EQ(view.seen().substr(0, 5), "20 21");
  // 25 rows make 500, so the old offset no longer exists and the nearest one is 500 - 200 = 300.
  view.fill(25);
  EXPECT_EQ(view.list->offset().y, 300);
  view.fill(25, Rows::From::Top);
  EXPECT_EQ(view.list->offset().y, 0);
  view.fill(0);
  EXPECT_EQ(view.alive, 0);
}

TEST(List, ChangesSingleRowsAndKeepsTheOthers) {
  Numbers view({.padding = 5});
  view.fill(4);
  Node* last = view.list->row(3);
  view.list->insert(0, 77);
  // Positions count after the changes before: 77 0 1 2 3 loses its third row, the 1, and then the
  // 0 becomes 88.
  view.list->erase(2);
  view.list->replace(1, 88);
  view.pass();
  EXPECT_EQ(view.seen(), "77 88 2 3 ");
  EXPECT_EQ(view.list->row(3), last);
  EXPECT_EQ(view.list->top(3), 60);
  // Four rows at first and one each for 77 and 88; the others are the same nodes as before.
  EXPECT_EQ(view.made, 6);
}

TEST(List, TakesRowsOfTheirOwnHeightAndSeveralColumns) {
  Numbers own({.heights = ListStyle::Heights::Own}, 30);
  own.fill(11);
  EXPECT_EQ(own.list->top(2), 70);
  // Of eleven rows the six even ones are 20 high and the five odd ones 50.
  EXPECT_EQ(own.list->range().y, 6 * 20 + 5 * 50 - 200);

  Numbers grid({.gap = 10, .columns = 3});
  grid.fill(7);
  // Two gaps of 10 between three columns leave 80 to share. Row 4 is in the middle column, and row
  // 6 begins the third line, at 2 * (20 + 10) = 60.
  EXPECT_EQ(grid.list->row(4)->size().width, (100 - 20) / 3.f);
  EXPECT_FLOAT_EQ(grid.list->row(4)->position().x, 50);
  EXPECT_EQ(grid.list->top(6), 60);
}

TEST(List, ShowsAPlaceholderWhileItIsEmpty) {
  Numbers view({});
  auto text = make<Node>(Size{50, 10});
  view.list->setPlaceholder(text);
  view.fill(0);
  EXPECT_TRUE(text->shown());
  EXPECT_EQ(text->position(), (Point{50, 110}));
  EXPECT_EQ(text->opacity(), 0) << "the rows may be on their way";
  view.play(1.5);
  EXPECT_EQ(text->opacity(), 255);
  view.fill(1);
  EXPECT_FALSE(text->shown());

  view.fill(0);
  // A new placeholder for a list that is already empty must start its wait anew and not appear at
  // once.
  text = make<Node>(Size{50, 10});
  view.list->setPlaceholder(text);
  EXPECT_EQ(text->opacity(), 0) << "an emptied list may have asked anew";
  view.play(1.5);
  EXPECT_EQ(text->opacity(), 255);
}

TEST(Pages, ReportEveryTurnWhoeverMadeIt) {
  View view({1, 1});
  view.scroll->remove();
  int made = 0;
  std::string log;
  auto pages = make<Pages>([&](int) { return ++made, make<Node>(); });
  view.show(*pages);
  pages->onPage([&](int page) { log += std::to_string(page) + " "; });
  pages->setCount(50);
  view.pass();
  auto after = [&](auto change) {
    change();
    view.play(1);
    EXPECT_EQ(pages->offset().x, 100 * pages->page());
    // Hands out the reports since the last call and clears them for the next.
    return std::exchange(log, "");
  };
  EXPECT_EQ(after([&] { view.pull({90, 50}, {-70, 0}); }), "1 ");
  // Too short a way falls back to the same page, which is no turn.
  EXPECT_EQ(after([&] { view.pull({90, 50}, {-30, 0}); }), "");
  EXPECT_EQ(after([&] { view.pull({10, 50}, {80, 0}); }), "0 ");
  EXPECT_EQ(after([&] { view.pull({10, 50}, {80, 0}); }), "");  // there is none before
  // All of these moves happen without time passing, and a way of 30 is too short to turn the page.
  EXPECT_EQ(after([&] { view.drag({{90, 50}, {70, 50}, {60, 50}}); }), "");
  EXPECT_EQ(after([&] { pages->turnTo(2); }), "2 ");
  // Asking for the page already shown is reported all the same, whereas page 50 of 50 does not
  // exist, as they count from 0, and is ignored.
  EXPECT_EQ(after([&] { pages->turnTo(2); }), "2 ");
  EXPECT_EQ(after([&] { pages->turnTo(50); }), "");
  pages->turnTo(40, Pages::Turn::Jump);
  // A jump reports within the call, before any frame.
  EXPECT_EQ(std::exchange(log, ""), "40 ");
  view.pass();
  EXPECT_EQ(made, 5);  // 0, 1, 2 twice, 40
  // A finger that stops a turn does not swallow its report.
  EXPECT_EQ(after([&] {
              pages->turnTo(41);
              view.play(0.1);
              view.tap({50, 50});
            }),
            "41 ");
  pages->setCount(3);
  // Fewer pages move the view back from 41 to the last one, 2, without a report.
  EXPECT_EQ(after([] {}), "");
  EXPECT_EQ(pages->page(), 2);
}
