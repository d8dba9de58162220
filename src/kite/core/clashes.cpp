/*
 * Remembers the first place that claimed each name and adds a sentence to a shared list whenever a
 * different place claims it again.
 */
#include "kite/core/clashes.h"

#include <map>

namespace kite {
namespace {

// A static inside a function is built on first use, so registrations made during static
// initialization can already add to it.
std::vector<std::string>& clashes() {
  static std::vector<std::string> all;
  return all;
}

}  // namespace

bool claimName(const std::string& name, const std::string& place) {
  static std::map<std::string, std::string> owners;
  const auto& owner = owners.emplace(name, place).first->second;
  if (owner == place) return true;
  clashes().push_back(name + " is defined twice: in " + owner + " and in " + place);
  return false;
}

const std::vector<std::string>& nameClashes() { return clashes(); }

std::string placeText(std::source_location where) {
  return std::string(where.file_name()) + ":" + std::to_string(where.line());
}

}  // namespace kite
