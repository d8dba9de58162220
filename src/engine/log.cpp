#include "engine/log.h"

#include <cstdio>
#include <deque>
#include <string>

namespace engine {
namespace {

std::deque<std::string>& recent() {
  static std::deque<std::string> lines;
  return lines;
}

}  // namespace

void logLine(std::string_view text) {
  auto& lines = recent();
  lines.emplace_back(text);
  if (lines.size() > 500) lines.pop_front();
  std::fprintf(stderr, "%.*s\n", int(text.size()), text.data());
}

std::size_t logCount(std::string_view containing) {
  std::size_t count = 0;
  for (const auto& line : recent()) count += line.find(containing) != std::string::npos;
  return count;
}

}  // namespace engine
