/*
 * Drags across three items that lie side by side in a DragLayer and compares a log of what its two
 * callbacks were told. The first callback supplies the picture to carry or refuses with null, the
 * second learns the item and what it was dropped on.
 */
#include "engine/drag.h"

#include <gtest/gtest.h>

#include "screen.h"

using namespace engine;

TEST(Drag, CarriesAPictureAndTellsWhereItWasDropped) {
  struct Case {
    const char* what;
    std::initializer_list<Point> way;
    const char* log;
  };
  const Case cases[] = {
      {"onto another", {{50, 50}, {80, 50}, {150, 50}}, "carry a, drop a on b"},
      {"beside", {{150, 50}, {150, 80}, {150, 300}}, "carry b, drop b"},
      {"back", {{50, 50}, {80, 50}, {50, 50}}, "carry a, drop a"},
      {"onto what cannot be dragged", {{50, 50}, {80, 50}, {250, 50}}, "carry a, drop a on c"},
      {"what cannot be dragged", {{250, 50}, {150, 50}}, "carry c, "},
      {"a tap goes through", {{50, 50}, {55, 50}}, "tap a"},
  };
  for (auto& each : cases) {
    SCOPED_TRACE(each.what);
    Screen screen;
    std::string log;
    auto layer = make<DragLayer>(
        [&](Node& item) -> NodeRef {
          log += "carry " + item.name() + ", ";
          // A refusal ends the matter: the log stays at "carry c, " with no drop after it.
          if (item.name() == "c") return nullptr;
          item.setVisible(false);
          return make<Node>();
        },
        [&](Node& item, Node* onto) {
          item.setVisible(true);
          log += "drop " + item.name() + (onto ? " on " + onto->name() : "");
        });
    for (const char* name : {"a", "b", "c"}) {
      // The letters give x = 0, 100 and 200, so a point at x = 150 lies on b and one at 250 on c.
      auto item = screen.add({100.f * float(*name - 'a'), 0, 100, 100});
      item->setName(name);
      onTap(*item, [&log, name] { log += std::string("tap ") + name; });
      layer->addItem(item);
    }
    screen.stage.root().add(layer);
    screen.drag(each.way);
    EXPECT_EQ(log, each.log);
    EXPECT_TRUE(layer->children().empty());
  }
}
