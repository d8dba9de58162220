#include <cstdint>

// Tells libFuzzer which ways an input took through the code: GCC calls the functions below,
// libFuzzer reads counters.
#define UNCOUNTED __attribute__((no_sanitize_coverage, no_sanitize("address", "undefined")))

extern "C" {

void __sanitizer_cov_8bit_counters_init(std::uint8_t* begin, std::uint8_t* end);

static std::uint8_t counters[1 << 18];

UNCOUNTED void __wrap___sanitizer_cov_trace_pc() {
  const auto place = reinterpret_cast<std::uintptr_t>(__builtin_return_address(0));
  ++counters[(place ^ place >> 18) % sizeof counters];
}

// Comparisons of fractions give no hint.
UNCOUNTED void __sanitizer_cov_trace_cmpf(float, float) {}
UNCOUNTED void __sanitizer_cov_trace_cmpd(double, double) {}

}  // extern "C"

[[maybe_unused]] static const bool told = [] {
  __sanitizer_cov_8bit_counters_init(counters, counters + sizeof counters);
  return true;
}();
