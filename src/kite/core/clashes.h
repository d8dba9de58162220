#pragma once
#include <source_location>
#include <string>
#include <vector>

// Screens, screen numbers, opcodes and managers register themselves, so two features could pick the
// same name without noticing. Each registration claims its name here, and a test reports clashes.
namespace kite {

// Returns false, and records a clash, if another place has claimed the name already.
bool claimName(const std::string& name, const std::string& place);
// One sentence for each clash, naming both places.
const std::vector<std::string>& nameClashes();

std::string placeText(std::source_location where);

}  // namespace kite
