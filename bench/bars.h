#pragma once
#include <benchmark/benchmark.h>

#include <string>
#include <vector>

// The bars that speed has to reach. They stand beside the measurements and are told in one table:
//   const Faster event("An event to 100 listeners", "busDispatch", "Boost.Signals2",
//                      "signalsDispatch", 3);
//   const Within game("A fresh game", "freshGame", 5);
struct Bar {
  std::string what, measured;  // the second: the benchmark's name
  std::string against, other;  // none: the time itself counts
  double bar;                  // times as fast, times the time, milliseconds or megabytes
  enum class Kind { Faster, NoSlower, Milliseconds, Megabytes } kind;
};

inline std::vector<Bar>& bars() {
  static std::vector<Bar> all;
  return all;
}

// At least so many times as fast as the other.
struct Faster {
  Faster(std::string what, std::string measured, std::string against, std::string other,
         double times) {
    bars().push_back({what, measured, against, other, times, Bar::Kind::Faster});
  }
};
// At most so many times the time of the other.
struct NoSlower {
  NoSlower(std::string what, std::string measured, std::string against, std::string other,
           double times) {
    bars().push_back({what, measured, against, other, times, Bar::Kind::NoSlower});
  }
};
// At most so many milliseconds.
struct Within {
  Within(std::string what, std::string measured, double milliseconds) {
    bars().push_back({what, measured, "", "", milliseconds, Bar::Kind::Milliseconds});
  }
};
// At most so many megabytes, which the benchmark tells as its counter "MB".
struct NoLarger {
  NoLarger(std::string what, std::string measured, double megabytes) {
    bars().push_back({what, measured, "", "", megabytes, Bar::Kind::Megabytes});
  }
};
