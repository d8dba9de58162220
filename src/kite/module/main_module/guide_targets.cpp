/*
 * Finds a named button in the window of a given module, and hands back null when that window is
 * not open or holds no such node. Each getter goes through named and within, which lays out the
 * whole stage before highest searches the module's tree.
 */
#include "kite/module/main_module/guide_targets.h"

#include "engine/stage.h"
#include "kite/kit/screen/module_manager.h"
#include "kite/kit/screen/ui_module.h"

namespace kite {
namespace {

using engine::Node;

// Lists make their rows in any order, so the first is the one that stands highest.
Node* highest(Node& node, const std::function<bool(const Node&)>& wanted) {
  // A match ends the search on its branch, so a match inside another match is not looked at.
  if (wanted(node)) return &node;
  Node* best = nullptr;
  for (const auto& child : node.children()) {
    Node* found = highest(*child, wanted);
    // Screen y grows upwards here: of two rows at 300 and 420, the one at 420 wins. At equal
    // heights the earlier child stays.
    if (found && (!best || found->toScreen({}).y > best->toScreen({}).y)) best = found;
  }
  return best;
}

Node* within(std::string_view moduleName, const std::function<bool(const Node&)>& wanted) {
  if (!the<ModuleManager>().isOpen(moduleName)) return nullptr;
  auto& root = the<ModuleManager>().getModule(moduleName)->getRoot();
  the<engine::Stage>().root().layoutNow();  // lists make their rows only then
  return highest(root, wanted);
}

Node* named(std::string_view moduleName, std::string_view name) {
  return within(moduleName, [=](const Node& node) { return node.name() == name; });
}

}  // namespace

Node* getFirstUstBtn() { return named("BagMod", "use"); }
Node* getProduceBtn() { return named("ArmoryMod", "produce"); }
Node* getTabBtn() { return named("ArmoryMod", "tab2"); }  // the orders
Node* getSpeedBtn() { return named("ArmoryProducingMod", "hurry"); }
Node* getMaxPowerBtn() { return named("ArmyMod", "autoFill"); }
Node* getJiangLingBtn() { return named("ArmyMod", "fillOfficers"); }

}  // namespace kite
