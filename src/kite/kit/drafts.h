#pragma once
#include <string>
#include <string_view>

namespace kite {

// What the player has begun to write in this field, for an `editField` to write into. It outlasts
// the window and the connection, until another role logs in.
std::string& draftOf(std::string_view field, const std::string& addressee = {});
// Call this right after the request that carries it. It comes back if the server doesn't accept it.
void emptySent(std::string& draft);

}  // namespace kite
