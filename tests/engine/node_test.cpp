/*
 * Checks the node tree on a stage without a window: how points map through transforms, how
 * children are ordered, and what happens to actions, handlers and memory when a node leaves. Time
 * passes only by the steps of the Screen helper, which makes the number of calls exact.
 */
#include "engine/node.h"

#include <gtest/gtest.h>

#include "screen.h"

using namespace engine;

TEST(Node, PointsMapToTheScreenAndBackUnderEveryTransform) {
  struct Case {
    const char* what;
    std::function<void(Node&)> change;
    Point own, screen;
  };
  // The anchor point lies at 50 + 50 = 100 on both axes. With the anchor in the centre of the 40
  // by 20 node, its corner {0, 0} is 20 and 10 away, at {80, 90}; a scale of 2 and 3 makes that 40
  // and 30, at {60, 70}. As y points up, a clockwise quarter turn takes the right edge's middle to
  // below the anchor, {100, 80}.
  const Case cases[] = {
      {"anchor in the centre", [](Node&) {}, {0, 0}, {80, 90}},
      {"anchor at a corner", [](Node& n) { n.setAnchor(0, 0); }, {0, 0}, {100, 100}},
      {"scale about the anchor", [](Node& n) { n.setScale(2); }, {20, 10}, {100, 100}},
      {"uneven scale", [](Node& n) { n.setScale(2, 3); }, {0, 0}, {60, 70}},
      {"mirrored", [](Node& n) { n.setScale(-1, 1); }, {0, 0}, {120, 90}},
      {"clockwise", [](Node& n) { n.setRotation(90); }, {40, 10}, {100, 80}},
      {"leaning right", [](Node& n) { n.setSkew(45, 0); }, {20, 20}, {110, 110}},
  };
  for (auto& each : cases) {
    SCOPED_TRACE(each.what);
    Screen screen;
    auto outer = screen.add({50, 50, 0, 0});
    auto node = make<Node>(Size{40, 20});
    node->setPosition(50, 50);
    outer->add(node);
    each.change(*node);
    Point there = node->toScreen(each.own), back = node->fromScreen(there);
    EXPECT_NEAR(there.x, each.screen.x, 1e-3);
    EXPECT_NEAR(there.y, each.screen.y, 1e-3);
    EXPECT_NEAR(back.x, each.own.x, 1e-3);
    EXPECT_NEAR(back.y, each.own.y, 1e-3);
  }
}

TEST(Node, ChildrenLieInOrderAndEqualOrdersAsAdded) {
  auto top = make<Node>();
  std::string names;
  auto add = [&](const char* name, int order) {
    auto node = make<Node>();
    node->setName(name);
    top->add(node, order);
    return node;
  };
  add("a", 0), add("b", 5), add("c", 0), add("d", -1);
  auto e = add("e", 99999999);
  // Changing the order later sorts the node in again, behind those with the same order: d at -1,
  // then a, c and e at 0, then b at 5.
  e->setOrder(0);
  for (auto& child : top->children()) names += child->name();
  EXPECT_EQ(names, "daceb");
}

TEST(Node, ADetachedNodeWaitsARemovedOneEndsAHiddenOneRunsOn) {
  enum class Fate { Detached, Removed, Hidden };
  struct Case {
    Fate fate;
    int callsAway, callsBack;
    bool taps;
  };
  // The counts are totals since the start, so the hidden row's single call shows up both while it
  // is away and after it is back.
  for (Case each : {Case{Fate::Detached, 0, 1, true}, Case{Fate::Removed, 0, 0, false},
                    Case{Fate::Hidden, 1, 1, true}}) {
    SCOPED_TRACE(int(each.fate));
    Screen screen;
    int calls = 0, taps = 0;
    auto page = screen.add({0, 0, 100, 100});
    auto row = make<Node>(Size{100, 100});
    row->setAnchor(0, 0);
    page->add(row);
    row->run(sequence({wait(1), call([&] { ++calls; })}));
    onTap(*row, [&] { ++taps; });
    // Half of the row's wait of one second is over when its page goes away.
    screen.pass(0.5);

    if (each.fate == Fate::Detached) page->detach();
    if (each.fate == Fate::Removed) page->remove();
    if (each.fate == Fate::Hidden) page->setVisible(false);
    // Far longer than the wait still needs: the hidden row finishes it, while the detached one
    // keeps its remaining half second for later.
    screen.pass(10);
    screen.tap({50, 50});
    EXPECT_EQ(calls, each.callsAway);
    EXPECT_EQ(taps, 0);

    // The hidden page is still a child of the root here, so this also adds a node to the parent it
    // already has.
    screen.stage.root().add(page);
    page->setVisible(true);
    screen.pass(0.5);
    screen.tap({50, 50});
    EXPECT_EQ(calls, each.callsBack);
    EXPECT_EQ(taps, int(each.taps));
  }
}

TEST(Node, RemovingBreaksCyclesOfCallbacksAndNodes) {
  struct Watched : Node {
    explicit Watched(int& alive) : alive(alive) { ++alive; }
    ~Watched() override { --alive; }
    int& alive;
  };
  int alive = 0;
  {
    Screen screen;
    for (bool byHand : {true, false}) {  // the second one ends with the stage
      NodeRef page = make<Watched>(alive), row = make<Watched>(alive);
      page->add(row);
      screen.stage.root().add(page);
      // The row's handler holds the page and the row itself, and the page holds the row. Counted
      // references alone would never free such a ring; it takes the removal to drop the handlers
      // and actions.
      onTap(*row, [page, row] {});
      row->run(forever(sequence({wait(1), call([page] {})})));
      if (byHand) page->remove();
    }
    // The first pair is gone by now and the second still hangs on the stage, whose end must free
    // it.
    EXPECT_EQ(alive, 2);
  }
  EXPECT_EQ(alive, 0);
}
