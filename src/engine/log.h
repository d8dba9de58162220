#pragma once
#include <string_view>

namespace engine {

// Writes one line to the standard error stream. Callers never pass the fields of messages,
// passwords or whole addresses: names and sizes are enough.
void logLine(std::string_view text);
// The same for what happens all the time. Players don't see it: it would hide what went wrong.
void logRoutine(std::string_view text);
// Lines since the start, newest last, for the developer console and for tests.
std::size_t logCount(std::string_view containing);

}  // namespace engine
