// A busy chat: neither the cost of a line nor the memory grows with the lines before it.
#include <benchmark/benchmark.h>
#include <malloc.h>

#include "bars.h"
#include "chat/chat_client.h"
#include "kite/event/event_name.h"
#include "kite/kit/screen/module_manager.h"

namespace {

using namespace kite;

struct Reader : ChatClient {
  Reader() {
    open(ChatMod{WorldTab});
    dispatchEvent(EventName::NET_RECEIVED{});  // or the silent game server would count as lost
    pass();
  }

  // From the wire to its place in the list.
  void newLines(int count) {
    while (count-- > 0) {
      receive(ChatNotify{
          line("Rich field, still free: <t>50048#Mine#3#0#</t> " + std::to_string(++lines))});
      pass(0.11);
    }
  }

  int lines = 0;
};

void lineInFullChat(benchmark::State& state) {
  Reader reader;
  reader.newLines(100);
  for (auto _ : state) reader.newLines(1);
}

void lineInEmptyChat(benchmark::State& state) {
  Reader reader;
  for (auto _ : state) {
    state.PauseTiming();
    reader.chat().lists.setChatList(WorldList, {});
    reader.pass();
    state.ResumeTiming();
    reader.newLines(1);
  }
}

// The counter is the memory after 10,000 lines for each megabyte after 1,000.
void chatMemory(benchmark::State& state) {
  for (auto _ : state) {
    Reader reader;
    reader.newLines(1000);
    const auto before = double(mallinfo2().uordblks);
    reader.newLines(9000);
    state.counters["MB"] = double(mallinfo2().uordblks) / before;
  }
}

BENCHMARK(lineInFullChat);
BENCHMARK(lineInEmptyChat);
BENCHMARK(chatMemory)->Iterations(1);
const NoSlower newLine("A new line in a full chat", "lineInFullChat", "in an empty one",
                       "lineInEmptyChat", 1.5);
const NoLarger memory("Memory after 10,000 chat lines, for each MB after 1,000", "chatMemory", 1.1);

}  // namespace
