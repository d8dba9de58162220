/*
 * Opens the window each jumping task points to and checks that the tab named with it exists, once
 * per edition. Tasks come from the config table, jumpNumbers gives window and tab, and tabsIn
 * finds the tab bar in the opened window.
 */
#include <gtest/gtest.h>

#include <ranges>

#include "client.h"
#include "kite/config/service/task.h"
#include "kite/kit/edition.h"
#include "kite/kit/screen/module_manager.h"
#include "kite/kit/text/lang.h"
#include "kite/manager/service/task_jump.h"
#include "kite/module/tab_ui_module.h"
#include "look/widgets/tabs.h"

namespace kite {
namespace {

// Searches depth first, the node itself included, and returns the first tab bar or null.
const look::Tabs* tabsIn(const engine::Node& node) {
  if (const auto* tabs = dynamic_cast<const look::Tabs*>(&node)) return tabs;
  for (const auto& child : node.children())
    if (const auto* tabs = tabsIn(*child)) return tabs;
  return nullptr;
}

struct Tasks : testing::TestWithParam<EditionRow> {};

TEST_P(Tasks, LeadToTabsThatExist) {
  constexpr int toModule = 1;
  Client client;
  useEdition(GetParam().name);
  for (const auto& task : config<RenWuCfg>()) {
    if (task.go_type != toModule || !hasDeed(languageCode(), task.deed, task.subject)) continue;
    const auto target = jumpNumbers(task.model, 2);
    const auto name = the<ModuleManager>().nameOf(target[0]);
    the<ModuleManager>().open(name);
    client.play(0.1);
    // The cast gives null for any other kind of window, which is then passed over, as is one
    // without a tab bar.
    const auto* window = dynamic_cast<TabUIModule*>(the<ModuleManager>().getModule(name));
    const auto* tabs = window ? tabsIn(window->getRoot()) : nullptr;
    if (!tabs) continue;
    // A tab number of 0 passes without a look at the buttons.
    EXPECT_TRUE(target[1] == 0 || tabs->getButtonAtIndex(target[1]))
        << task.id << ", " << getLang(task.name) << ": " << name;
    the<ModuleManager>().disposeAllModules();
  }
}
INSTANTIATE_TEST_SUITE_P(, Tasks, testing::ValuesIn(editions), [](auto& test) {
  std::string name(test.param.name);
  std::ranges::replace(name, '-', '_');
  return name;
});

}  // namespace
}  // namespace kite
