#pragma once
#include <set>
#include <string_view>

#include "kite/core/reflect.h"

namespace kite {

std::set<std::string_view>& membersOnlyWindows();

// Marks windows that only members of a corps can have open. They close when the player leaves or is
// removed; a player without a corps who opens one gets the window for finding a corps instead.
//   const MembersOnly<TeamStoreMod> membersOnly;
template <class... Mods>
struct MembersOnly {
  MembersOnly() { (membersOnlyWindows().insert(typeName<Mods>()), ...); }
};

}  // namespace kite
