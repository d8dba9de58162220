
#include "bars.h"
#include "client.h"

// A fresh client with every manager, as each test makes one. It has to take less than 5 ms.
namespace {

void freshGame(benchmark::State& state) {
  for (auto _ : state) kite::Client client;
}

BENCHMARK(freshGame);
const Within game("A fresh game with every manager", "freshGame", 5);

}  // namespace
