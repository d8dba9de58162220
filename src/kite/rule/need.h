#pragma once
#include <cstdint>
#include <functional>
#include <optional>
#include <vector>

#include "kite/core/item_count.h"

// What a step asks for, and what is short of it. Client and server count with the same functions.
namespace kite {

// Something that a step asks for: a level, a chapter that is passed, units, a skill, items,
// resources. They are checked and shown in this order.
enum class NeedKind : std::uint8_t { Level, Chapter, Weapon, Skill, Item, Resource };

// Whose level is needed: that of the building with this id, or one of the player's own.
enum LevelOf : std::int32_t {
  PlayerLevel = 8,
  PrestigeLevel = 13,
  MilitaryRank = 22,
  ControlCentre = 101,
  Lab = 105,
  Academy = 108,
};

struct Need {
  NeedKind kind = NeedKind::Item;
  std::int32_t id = 0;
  std::int64_t count = 0;
};
using Needs = std::vector<Need>;

// How to pay when something is short.
enum class Pay : std::uint8_t { Items, GoldForMissing };

// What a player has of something: the record of the client, or that of the server.
using Owner = std::function<std::int64_t(NeedKind kind, std::int32_t id)>;

// A price for so many pieces.
Needs needsOf(const std::vector<ItemCount>& price, std::int64_t pieces = 1);
// What is short, and how much of it.
Needs missing(const Needs& needs, const Owner& owner);
// The gold that closes every gap; none when something is missing that gold does not buy.
std::optional<std::int64_t> goldFor(const Needs& missing);
// What of a payment comes back, at a rate in 1/10000. Each thing is rounded down by itself.
std::vector<ItemCount> refund(std::vector<ItemCount> paid, std::int64_t rate);

}  // namespace kite
