#pragma once
#include <cstdint>
#include <source_location>

#include "kite/game/game.h"

namespace kite {

// When several managers listen to one message, this decides which of them hears it first.
enum class Hears : std::uint8_t {
  First,   // the connection and the player's record, which everything else reads
  Early,   // state that other managers read in their own handlers, such as the bag
  Normal,  // in the order of their names
  Late,    // managers that sum up the state of others, such as the main screen's
};

struct ManagerEntry {
  std::string_view name;
  Hears hears;
  void (*add)(Game& game);
};
void addToManagerTable(const ManagerEntry& entry, std::source_location where);
// Every manager, in the order in which they are created and hear messages.
const std::vector<ManagerEntry>& managerTable();

// Makes a manager part of the game. It stands in the manager's source file:
//   const ManagerRow<BagManager> bagManagerRow;
template <class Manager>
struct ManagerRow {
  explicit ManagerRow(Hears hears = Hears::Normal,
                      std::source_location where = std::source_location::current()) {
    addToManagerTable({typeName<Manager>(), hears, [](Game& game) { game.add<Manager>(); }}, where);
  }
};

}  // namespace kite
