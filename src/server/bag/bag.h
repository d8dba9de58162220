#pragma once
#include <source_location>

#include "kite/config/bag/item.h"
#include "kite/message/records.h"
#include "server/player.h"

namespace server {

// The three bags by place, with what a new player finds there.
struct Bag {
  using Places = std::map<std::int32_t, kite::ItemData>;
  Places base = {
      {1, {.pos = 1, .itemId = 24000130, .count = 1}},   // Recruit's Crate
      {2, {.pos = 2, .itemId = 24000131, .count = 2}},   // Admiral's Supply Chest
      {3, {.pos = 3, .itemId = 24000001, .count = 20}},  // speed-ups
      {4, {.pos = 4, .itemId = 24000103, .count = 5}},
      {5, {.pos = 5, .itemId = 24000110, .count = 10}},  // iron, oil
      {6, {.pos = 6, .itemId = 24000112, .count = 10}},
      {7, {.pos = 7, .itemId = 24000011, .count = 5}},  // energy
      {8, {.pos = 8, .itemId = 24000002, .count = 5}},  // experience
      {9, {.pos = 9, .itemId = 24000006, .count = 5}},  // officers, and what raises them
      {10, {.pos = 10, .itemId = 24000200, .count = 60}},
      {11, {.pos = 11, .itemId = 24423001, .count = 1}},  // for carriers
      {12, {.pos = 12, .itemId = 24423004, .count = 1}},
      {13, {.pos = 13, .itemId = 24423020, .count = 10}},
      {14, {.pos = 14, .itemId = 24300006, .count = 6}},  // what the commander learns with
      {15, {.pos = 15, .itemId = 24000202, .count = 5}},
      {16, {.pos = 16, .itemId = 24000099, .count = 1}},  // a new name
  };
  Places equip;
  Places part;
  std::int32_t equipCap = 100;  // places for loose weapon parts
};

// What the player has earned in a corps. It is paid and spent like an item, but lies in no bag.
struct Contribution {
  std::int64_t points = 0;
};

// For the notices of all kinds of bags. Emptied places are told with their item and a count of 0.
std::vector<kite::ItemData> changes(const Bag::Places& before, const Bag::Places& now);

// Where the items of one `bag_type` are kept, if not in the base bag.
struct ItemStore {
  void (*give)(Player& p, const kite::DaoJbiaoCfg& item, std::int64_t count);
  // The entries that prices are paid from. `take` removes one whose count falls to 0.
  Bag::Places& (*stacks)(Player& p, const kite::DaoJbiaoCfg& item);
};
void itemStore(std::int32_t bagType, ItemStore store,
               std::source_location where = std::source_location::current());
// The entries among which an item lies, whichever bag holds it.
Bag::Places& placesOf(Player& p, std::int32_t itemId);
// Adds to the item's entry, or makes one at the first free position from `first` on.
void addToStack(Bag::Places& places, std::int32_t itemId, std::int64_t count,
                std::int32_t first = 1);
std::int32_t freePosition(const Bag::Places& places, std::int32_t first = 1);
std::vector<kite::ItemData> listOf(const Bag::Places& places);

// Resources go to the role, everything else into the bag.
void give(Player& p, std::int32_t itemId, std::int64_t count);
void giveAll(Player& p, const std::vector<kite::ItemCount>& items);
// Gives everything that one such item holds.
void giveContents(Player& p, std::int32_t itemId);
// Takes a price, or refuses when the player has less.
void take(Player& p, std::int32_t itemId, std::int64_t count);
// Refunds what take() has taken. It is no gain, and does not count as spent a second time.
void giveBack(Player& p, const std::vector<kite::ItemCount>& items);
// Notes that so much has come back, or will: that part of the next price does not count as spent.
void noteReturned(Player& p, std::int32_t itemId, std::int64_t count);

}  // namespace server
