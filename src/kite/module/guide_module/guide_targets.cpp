/*
 * Finds the buttons that a guide points at, by searching the nodes of an open module for a name or
 * for a text on display. The result is a bare pointer into the module's tree, or null if the
 * module is closed or nothing matches.
 */
#include "kite/module/guide_module/guide_targets.h"

#include "kite/kit/lang.h"
#include "kite/kit/module_manager.h"
#include "kite/kit/ui_module.h"

namespace kite {
namespace {

using engine::Node;

// Lists make their rows in any order, so the first is the one that stands highest.
Node* highest(Node& node, const std::function<bool(const Node&)>& wanted) {
  // A match ends the descent, so nothing inside a matching node is considered.
  if (wanted(node)) return &node;
  Node* best = nullptr;
  for (const auto& child : node.children()) {
    Node* found = highest(*child, wanted);
    // On the screen y grows upwards. At equal height the child found first stays.
    if (found && (!best || found->toScreen({}).y > best->toScreen({}).y)) best = found;
  }
  return best;
}

Node* within(std::string_view moduleName, const std::function<bool(const Node&)>& wanted) {
  if (!the<ModuleManager>().isOpen(moduleName)) return nullptr;
  auto& root = the<ModuleManager>().getModule(moduleName)->getRoot();
  // Positions are compared next, so the layout has to be up to date before the search.
  root.layoutNow();
  return highest(root, wanted);
}

Node* named(std::string_view moduleName, std::string_view name) {
  return within(moduleName, [=](const Node& node) { return node.name() == name; });
}

Node* labelled(std::string_view moduleName, std::string_view key) {
  // Compares with the text in the current language. The label is only the caption, so its parent
  // is handed out as the button.
  Node* label =
      within(moduleName, [text = getLang(key)](const Node& node) { return node.text() == text; });
  return label ? label->parent() : nullptr;
}

}  // namespace

Node* getFirstUstBtn() { return named("BagMod", "use"); }
Node* getProduceBtn() { return named("ArmoryMod", "produce"); }
Node* getTabBtn() { return labelled("ArmoryMod", "armory_producing"); }
Node* getSpeedBtn() { return labelled("ArmoryProducingMod", "armory_speed_up"); }

}  // namespace kite
