#include "kite/config/table.h"
#include "kite/data/resources.h"
#include "kite/data/serialize.h"

// Records kept on the phone, and tables that the server puts in place of the client's own.
namespace kite {
namespace {

struct Inner {
  std::int16_t number = 0;
  std::string text;
};
struct AnyCfg {
  std::int32_t id = 0;
  std::uint8_t small = 0;
  double fraction = 0;
  bool yes = false;
  std::string text;
  Inner inner;
  std::vector<Inner> list;
  std::map<std::int32_t, std::string> byNumber;
  std::map<std::string, std::vector<std::int64_t>> byName;
};

// What was read once has to survive being stored.
void demand(bool holds) {
  if (!holds) std::abort();
}

void readEverywhere(std::string_view text) {
  AnyCfg record, again;
  if (readStored(text, record)) {
    const std::string stored = storedText(record);
    demand(readStored(stored, again) && storedText(again) == stored);
  }
  if (const auto table = unsz_S2T(text)) {
    // Keys that differ only beyond 14 digits become one when they are first stored.
    const auto rounded = unsz_S2T(sz_T2S(*table));
    demand(rounded.has_value());
    const std::string stored = sz_T2S(*rounded);
    const auto same = unsz_S2T(stored);
    demand(same && sz_T2S(*same) == stored);
  }
  if (replaceConfig("AnyCfg", std::string(text))) {
    for (const AnyCfg& row : config<AnyCfg>()) demand(config<AnyCfg>().find(row.id) == &row);
    useResources("res");  // frees the rows
  }
}

}  // namespace
}  // namespace kite

extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* data, std::size_t size) {
  kite::readEverywhere({reinterpret_cast<const char*>(data), size});
  return 0;
}
