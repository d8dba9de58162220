/*
 * Sends Jump values through go() and checks where each one leads. A jump may open a module by its
 * number, start a guide or enter a scene, and the module and the Listener write what reached them
 * to story. An empty story means that the jump led nowhere.
 */
#include "kite/kit/screen/jump.h"

#include <gtest/gtest.h>

#include "client.h"
#include "kite/event/main/guide.h"
#include "kite/kit/screen/module_manager.h"
#include "kite/kit/screen/ui_module.h"

namespace kite {
namespace {

std::string story;

struct FactoryMod {
  int index = 1;
  std::string title = "units";
  std::int64_t id = 0;
};
struct FactoryModule : UIModule {
  void doRefresh() override { story += describe(loadData<FactoryMod>()) + " "; }
};
// The number is what a Jump names as its module.
const ModuleRow<FactoryModule, FactoryMod> row{{.number = 906, .aliveTime = 1000}};

struct Listener : Processable {
  void registerAll() override {
    // Refuses building 102, so a jump that names it opens nothing, even with a module that exists.
    on<EventName::JUMP_CHECK>([](auto& check) { check.refused = check.jump.building == 102; });
    on<EventName::JUMP_TO_SCENE>([](auto& to) {
      story += "scene " + std::to_string(to.id) + " at " + std::to_string(int(to.place->x)) + " ";
    });
    on<EventName::ADD_GUIDE>(
        [](auto& guide) { story += "guide " + std::to_string(guide.id) + " "; });
  }
};

TEST(Jumps, LeadToOnePlaceUnlessSomethingIsMissing) {
  Client client;
  Listener listener;
  listener.load();
  // The first row fills the fields by name: index and an id too large for 32 bits arrive, the
  // number given for title doesn't fit a string and leaves "units", and the unknown page is passed
  // over. Module 907 has no row here, so that jump does nothing.
  const std::pair<Jump, std::string> cases[] = {
      {{.module = 906, .loadData = {{"index", 3}, {"id", 10000000000}, {"title", 1}, {"page", 2}}},
       "FactoryMod{index=3, title=\"units\", id=10000000000} "},
      {{.building = 102, .module = 906}, ""},
      {{.module = 907}, ""},
      {{.guide = 1020}, "guide 1020 "},
      {{.scene = 1002, .place = engine::Point{7, 8}}, "scene 1002 at 7 "},
  };
  for (const auto& [jump, expected] : cases) {
    go(jump);
    EXPECT_EQ(std::exchange(story, {}), expected);
  }
  EXPECT_FALSE(isOpen<FactoryMod>()) << "a way into a scene closes the windows before it";
}

}  // namespace
}  // namespace kite
