/*
 * Runs each registered message type through encoding and decoding, looks for clashing names, and
 * opens each screen of the module table with a client. The screen tests come in two depths:
 * EveryEdition only opens and disposes, while EveryScreen also draws and compares the number of
 * nodes on the stage before and after. In both, the client is made first, then the edition is
 * chosen, and only then are made-up messages heard and screens opened.
 */
#include <gtest/gtest.h>

#include "client.h"
#include "engine/window.h"
#include "kite/core/clashes.h"
#include "kite/kit/edition.h"
#include "kite/kit/screen/module_manager.h"
#include "made_up.h"
#include "missing_texts.h"

// Walks all messages and all screens there are, so that new ones are covered without being told.
namespace kite {
namespace {

TEST(EveryMessage, ComesOutOfTheWireAsItWentIn) {
  EventManager nobody;
  EXPECT_FALSE(messageTypes().empty());
  for (const auto& [opcode, type] : messageTypes()) {
    SCOPED_TRACE(type.layout().name);
    std::string sent;
    type.arrive(nobody, [&](void* message) {
      makeUp(message, type.layout());
      sent = detail::encodeFields(message, type.layout());
      return false;
    });
    // The second message gets its values from the bytes alone and is encoded again. Equal bytes
    // mean that each field in the layout survived, without a comparison of the messages
    // themselves.
    type.arrive(nobody, [&](void* message) {
      EXPECT_TRUE(detail::decodeFields(sent, message, type.layout()));
      EXPECT_EQ(detail::encodeFields(message, type.layout()), sent);
      return false;
    });
  }
}

std::size_t nodesBelow(const engine::Node& node) {
  // The node itself counts too, so a leaf gives 1 and a root with two leaves gives 3.
  std::size_t count = 1;
  for (const auto& child : node.children()) count += nodesBelow(*child);
  return count;
}

TEST(EveryName, IsRegisteredOnce) {
  for (const auto& clash : nameClashes()) ADD_FAILURE() << clash;
}

struct EveryEdition : testing::TestWithParam<EditionRow> {};

// A quick walk, without drawing: one client opens all screens one after another, first as a new
// player, then with every message received.
TEST_P(EveryEdition, OpensEveryScreen) {
  Client client;
  useEdition(GetParam().name);
  const auto visitAll = [&] {
    for (const auto& [name, row] : moduleTable()) {
      SCOPED_TRACE(name);
      the<ModuleManager>().open(name);
      client.play(0.1);
      the<ModuleManager>().disposeAllModules();
    }
  };
  const auto missedBefore = std::ssize(missingTexts());
  visitAll();
  // This must come before hearEverything, so that only texts missed without made-up data, from
  // missedBefore on, are reported.
  reportMissingTexts(missedBefore);
  hearEverything(the<EventManager>());
  visitAll();
}
// GoogleTest allows only letters, digits and underscores in these names, so "traditional-global"
// has to become "traditional_global".
INSTANTIATE_TEST_SUITE_P(, EveryEdition, testing::ValuesIn(editions), [](auto& test) {
  std::string name(test.param.name);
  std::ranges::replace(name, '-', '_');
  return name;
});

struct Visit {
  const char* edition;
  bool withData;  // every message has arrived, with made-up values
};
struct EveryScreen : testing::TestWithParam<Visit> {};

TEST_P(EveryScreen, OpensDrawsAndLeavesNothingBehind) {
  const auto [edition, withData] = GetParam();
  const auto missedBefore = std::ssize(missingTexts());
  std::string error;
  const auto window = engine::Window::open({.headless = true}, error);
  for (const auto& [name, row] : moduleTable()) {
    SCOPED_TRACE(name);
    // Each screen gets its own client, so that nothing one screen leaves behind can shift the
    // count for the next.
    Client client;
    useEdition(edition);
    if (withData) hearEverything(the<EventManager>());
    client.play(1);
    the<ModuleManager>().disposeAllModules();
    client.play(3);  // tips float away
    const auto before = nodesBelow(client.stage.root());
    the<ModuleManager>().open(name);
    client.play(0.2);
    window->draw(client.stage);
    the<ModuleManager>().close(name);
    the<ModuleManager>().disposeAllModules();
    // As long a wait as before the first count, so that tips raised by the screen itself are gone
    // as well.
    client.play(3);
    EXPECT_EQ(nodesBelow(client.stage.root()), before);
  }
  // Made-up numbers lead to keys that no real message could.
  if (!withData) reportMissingTexts(missedBefore);
}
INSTANTIATE_TEST_SUITE_P(Empty, EveryScreen, testing::Values(Visit{"domestic", false}));
INSTANTIATE_TEST_SUITE_P(Filled, EveryScreen, testing::Values(Visit{"domestic", true}));
INSTANTIATE_TEST_SUITE_P(Japanese, EveryScreen, testing::Values(Visit{"japanese", true}));
INSTANTIATE_TEST_SUITE_P(Traditional, EveryScreen,
                         testing::Values(Visit{"traditional-global", true}));

}  // namespace
}  // namespace kite
