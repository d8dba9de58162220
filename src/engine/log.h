#pragma once
#include <string_view>

namespace engine {

// Writes one line to the standard error stream. Callers never pass the fields of messages,
// passwords or whole addresses: names and sizes are enough.
void logLine(std::string_view text);
// Lines since the start, newest last, for the developer console and for tests.
std::size_t logCount(std::string_view containing);

}  // namespace engine
