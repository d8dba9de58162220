#include <cstdio>
#include <map>

#include "bars.h"

namespace {

// Keeps the shortest of the repeated runs: what else the machine does only ever adds.
class Times : public benchmark::ConsoleReporter {
 public:
  void ReportRuns(const std::vector<Run>& runs) override {
    for (const Run& run : runs) {
      if (run.run_type != Run::RT_Iteration || run.error_occurred) continue;
      const double seconds =
          run.GetAdjustedCPUTime() / benchmark::GetTimeUnitMultiplier(run.time_unit);
      auto [known, fresh] = _best.emplace(run.run_name.function_name, seconds);
      if (!fresh) known->second = std::min(known->second, seconds);
    }
    ConsoleReporter::ReportRuns(runs);
  }
  // 0 when it was not measured in this run.
  double of(const std::string& name) const {
    const auto found = _best.find(name);
    return found == _best.end() ? 0 : found->second;
  }

 private:
  std::map<std::string, double> _best;
};

}  // namespace

int main(int count, char** arguments) {
  benchmark::Initialize(&count, arguments);
  if (benchmark::ReportUnrecognizedArguments(count, arguments)) return 2;
  Times times;
  benchmark::RunSpecifiedBenchmarks(&times);

  std::printf("\n%-44s %-26s %10s  %-18s %s\n", "what", "against", "measured", "bar", "met");
  bool allMet = true;
  for (const Bar& bar : bars()) {
    const double ours = times.of(bar.measured),
                 theirs = bar.other.empty() ? 1 : times.of(bar.other);
    if (ours == 0 || theirs == 0) continue;  // left out by a filter
    const bool faster = bar.kind == Bar::Kind::Faster;
    const double value = faster                                ? theirs / ours
                         : bar.kind == Bar::Kind::Milliseconds ? ours * 1000
                                                               : ours / theirs;
    const bool met = faster ? value >= bar.bar : value <= bar.bar;
    allMet &= met;
    char asked[32];
    std::snprintf(asked, sizeof asked,
                  faster              ? "%g times as fast"
                  : bar.other.empty() ? "%g ms"
                                      : "%g times",
                  bar.bar);
    std::printf("%-44s %-26s %10.3g  %-18s %s\n", bar.what.c_str(), bar.against.c_str(), value,
                asked, met ? "yes" : "NO");
  }
  return allMet ? 0 : 1;
}
