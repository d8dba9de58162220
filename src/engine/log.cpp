#include "engine/log.h"

#include <cstdio>
#include <deque>
#include <string>

#include "engine/log_sink.h"

namespace engine {
namespace {

std::deque<std::string>& recent() {
  static std::deque<std::string> lines;
  return lines;
}

bool isQuiet = false;

std::function<void(std::string_view)>& logSink() {
  static std::function<void(std::string_view)> sink;
  return sink;
}

void keep(std::string_view text) {
  auto& lines = recent();
  lines.emplace_back(text);
  if (lines.size() > 500) lines.pop_front();
  if (logSink()) logSink()(text);
}

}  // namespace

QuietLog::QuietLog() { isQuiet = true; }
QuietLog::~QuietLog() { isQuiet = false; }

void setLogSink(std::function<void(std::string_view line)> sink) { logSink() = std::move(sink); }

void logLine(std::string_view text) {
  if (!isQuiet) std::fprintf(stderr, "%.*s\n", int(text.size()), text.data());
  keep(text);
}

void logRoutine(std::string_view text) {
#ifdef KITE_CHECKED
  logLine(text);
#else
  keep(text);
#endif
}

std::size_t logCount(std::string_view containing) {
  std::size_t count = 0;
  for (const auto& line : recent()) count += line.find(containing) != std::string::npos;
  return count;
}

}  // namespace engine
