#pragma once
#include "kite/kit/parts/page_parts.h"
#include "kite/message/records.h"

// Composing and decomposing, as the windows of weapon parts and of energy cards both offer them.
namespace kite {

// The icon of a part, card or fragment with its count or level, and its name below.
engine::NodeRef entryCard(const ItemData& entry, std::string level, std::function<void()> tapped);

// The fragments that one product takes, and the button that composes it. Universal fragments make
// up for missing ones after a question.
struct Composing {
  std::int32_t fragment = 0, product = 0, needed = 0, universal = 0;
  std::function<void(bool withUniversal)> send;
};
engine::NodeRef composeSheet(Composing composing, engine::NodeRef otherButton);

// Asks before entries are taken apart, and sends only if `current` still finds the same ones.
struct Decomposing {
  std::function<std::vector<ItemData>()> current;
  std::function<std::vector<ItemCount>(const ItemData& entry, std::int64_t count)> yield;
  std::function<void(const std::vector<ItemData>& entries)> send;
};
void askToDecompose(Decomposing decomposing);

// A pop-up in which the player ticks qualities and sees what a batch of them would bring.
using Qualities = std::vector<std::int32_t>;
struct Batch {
  std::string title;  // text key, also of the button
  std::function<std::vector<ItemCount>(const Qualities& qualities)> preview;
  std::function<void(const Qualities& qualities)> send;
  look::ButtonKind kind = look::ButtonKind::Yellow;
  std::string none = "fragment_batch_none";  // shown while it would bring nothing
};
void showBatch(const engine::Owner& owner, Batch batch);
// Decomposes a batch: `chosen` finds the entries of the chosen qualities.
void showBatchDecompose(
    const engine::Owner& owner, std::function<std::vector<ItemData>(const Qualities&)> chosen,
    decltype(Decomposing::yield) yield,
    std::function<void(const Qualities&, std::vector<std::int32_t> positions)> send);

}  // namespace kite
