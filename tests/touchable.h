#pragma once
#include "engine/stage.h"
#include "given.h"
#include "look/widgets/badge.h"
#include "look/widgets/button.h"

// For players who tap whatever they find.

inline std::string wordsOf(const engine::Node& node) {
  std::string words = node.text();
  for (const auto& child : node.children())
    if (child->visible()) words += (words.empty() ? "" : " ") + wordsOf(*child);
  return words;
}

// The window or pop-up that a node is a part of.
inline const engine::Node* windowOf(const engine::Node& node, const engine::Node& root) {
  const engine::Node* window = &node;
  while (window->parent() && window->parent()->parent() != &root) window = window->parent();
  return window;
}

// Buttons and rows that lead on, neither back nor out of the game.
inline bool leadsOn(const engine::Node& node) {
  static const std::set<std::string> back{"Log out", "Cancel", "Switch account"};
  const auto* listener = node.touches();
  return !listener->drags && !listener->capture && listener->ended && node.size().height <= 260 &&
         node.name() != "close" && !back.contains(wordsOf(node));
}

// The middle of a node that takes touches; nothing where something else lies above it.
inline std::optional<engine::Point> reachable(const engine::Stage& stage,
                                              const engine::NodeRef& node) {
  const auto middle = node->toScreen({node->size().width / 2, node->size().height / 2});
  const auto under = stage.under(middle);
  return under.empty() || under.front() != node ? std::nullopt : std::optional(middle);
}

// Everything visible that takes touches, covered or not.
inline std::vector<engine::NodeRef> touchable(engine::Stage& stage) {
  std::vector<engine::NodeRef> found;
  const auto search = [&](auto& self, const engine::NodeRef& node) -> void {
    if (!node->visible()) return;
    if (node->touches()) found.push_back(node);
    for (const auto& child : node->children()) self(self, child);
  };
  for (const auto& layer : stage.root().children()) search(search, layer);
  return found;
}

// Whether there is something to do: a dot, or a button in the color of a main step or of a claim,
// unless it is gray.
inline bool offersSomething(const engine::NodeRef& node) {
  if (!node->visible()) return false;
  if (dynamic_cast<look::Badge*>(node.get())) return true;
  const auto* button = dynamic_cast<look::Button*>(node.get());
  if (button && !button->isGray() &&
      (button->kind() == look::ButtonKind::Yellow || button->kind() == look::ButtonKind::Green))
    return true;
  return std::ranges::any_of(node->children(), offersSomething);
}
