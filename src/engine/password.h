#pragma once
#include <string>
#include <string_view>

namespace engine {

// A salted, deliberately slow hash from which a secret can't be read back. Empty if it fails.
std::string hashPassword(std::string_view secret);
bool matchesPassword(const std::string& hash, std::string_view secret);

}  // namespace engine
