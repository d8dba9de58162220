/*
 * Runs the benchmarks and then judges them by the bars that the other files registered. Figures
 * prints the usual console report and keeps one figure for each benchmark on the way. main looks
 * these up by name, prints a table and returns 1 when a bar isn't met, so a script can rely on the
 * exit status.
 */
#include <cstdio>
#include <map>

#include "bars.h"

namespace {

// Google Benchmark has `skipped` in Debian 13, and `error_occurred` in Debian 12.
bool hasFailed(const auto& run) {
  // The parameter is a template's, so the branch not chosen is never compiled and may name a
  // member that the library lacks.
  if constexpr (requires { run.error_occurred; }) {
    return run.error_occurred;
  } else {
    return bool(run.skipped);
  }
}

// Keeps the shortest of the repeated runs, as what else the machine does only ever adds time, and
// of memory the most.
class Figures : public benchmark::ConsoleReporter {
 public:
  void ReportRuns(const std::vector<Run>& runs) override {
    for (const Run& run : runs) {
      // Means, medians and other aggregates are skipped, as are failed runs, whose times say
      // nothing.
      if (run.run_type != Run::RT_Iteration || hasFailed(run)) continue;
      // The name is kept without suffixes such as the number of iterations, so bars can use the
      // plain name. Emplace leaves a known figure alone: runs of 12, 10 and 11 ms end as 10.
      auto [known, fresh] = _best.emplace(run.run_name.function_name, figure(run));
      if (fresh) continue;
      const bool isMemory = run.counters.contains("MB");
      known->second =
          isMemory ? std::max(known->second, figure(run)) : std::min(known->second, figure(run));
    }
    ConsoleReporter::ReportRuns(runs);
  }
  // Milliseconds or megabytes; 0 when it was not measured in this run.
  double of(const std::string& name) const {
    const auto found = _best.find(name);
    return found == _best.end() ? 0 : found->second;
  }

 private:
  static double figure(const Run& run) {
    if (run.counters.contains("MB")) return run.counters.at("MB");
    // Only benchmarks that ask for a certain clock, as UseRealTime does, have a time type. The
    // multiplier is the units in a second: 500 microseconds become 500 * 1000 / 1000000 = 0.5 ms.
    const bool waits = !run.run_name.time_type.empty();
    return (waits ? run.GetAdjustedRealTime() : run.GetAdjustedCPUTime()) * 1000 /
           benchmark::GetTimeUnitMultiplier(run.time_unit);
  }

  std::map<std::string, double> _best;
};

}  // namespace

int main(int count, char** arguments) {
  benchmark::Initialize(&count, arguments);
  if (benchmark::ReportUnrecognizedArguments(count, arguments)) return 2;
  Figures figures;
  benchmark::RunSpecifiedBenchmarks(&figures);
  const bool isFiltered = !benchmark::GetBenchmarkFilter().empty();

  std::printf("\n%-48s %-28s %10s  %-18s %s\n", "what", "against", "measured", "bar", "met");
  bool allMet = true;
  for (const Bar& bar : bars()) {
    const double ours = figures.of(bar.measured);
    const double theirs = bar.other.empty() ? 1 : figures.of(bar.other);
    // Also keeps the division below from dividing by zero.
    const bool isMeasured = ours != 0 && theirs != 0;
    // With a filter, missing figures are expected. Without one, the bar stays and fails, which
    // also reveals a misspelled name.
    if (!isMeasured && isFiltered) continue;
    const bool faster = bar.kind == Bar::Kind::Faster;
    // With 2 ms for ours and 8 for theirs, Faster gives 4 and NoSlower 0.25. A bar without a rival
    // divides by 1.
    const double value = !isMeasured ? 0 : faster ? theirs / ours : ours / theirs;
    const bool met = isMeasured && (faster ? value >= bar.bar : value <= bar.bar);
    allMet &= met;
    // In the order of Bar::Kind, which is the index.
    constexpr const char* units[] = {"times as fast", "times", "ms", "MB"};
    std::printf("%-48s %-28s %10.3g  %-4g %-13s %s\n", bar.what.c_str(), bar.against.c_str(), value,
                bar.bar, units[int(bar.kind)], met ? "yes" : "NO");
  }
  return allMet ? 0 : 1;
}
