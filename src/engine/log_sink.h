#pragma once
#include <functional>
#include <string_view>

namespace engine {

// Sends every log line to this sink, in place of the former one. An empty function ends that.
void setLogSink(std::function<void(std::string_view line)> sink);

// Keeps log lines off the standard error stream while it lives, for tests that expect hundreds.
class QuietLog {
 public:
  QuietLog();
  ~QuietLog();
};

}  // namespace engine
