/*
 * Collects managers as their static rows register and keeps them sorted by `hears`, then by name,
 * whatever order the source files initialise in.
 */
#include "kite/game/manager_table.h"

#include "kite/core/clashes.h"

namespace kite {
namespace {

std::vector<ManagerEntry>& entries() {
  // Local to the function, so that it exists before the first row registers.
  static std::vector<ManagerEntry> all;
  return all;
}

}  // namespace

void addToManagerTable(const ManagerEntry& entry, std::source_location where) {
  if (!claimName("manager " + std::string(entry.name), placeText(where))) return;
  const auto next = std::ranges::find_if(entries(), [&](const ManagerEntry& other) {
    return std::tie(entry.hears, entry.name) < std::tie(other.hears, other.name);
  });
  entries().insert(next, entry);
}

const std::vector<ManagerEntry>& managerTable() { return entries(); }

}  // namespace kite
