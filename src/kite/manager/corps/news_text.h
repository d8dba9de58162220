#pragma once
#include <string>

namespace kite {

// The text of a key, filled with parts that are separated by "#". A part "b" names the id after it,
// and "i" the item and count after it.
std::string fillTemplate(const std::string& key, const std::string& parts);

}  // namespace kite
