/*
 * Opens a ranking and a mailbox with 1,000 rows and with 20, and holds the long ones to 1.5 times
 * the time of the short ones, though they have 50 times the rows. openWith does the timing for
 * both kinds; the functions above the bars only build the rows.
 */
#include "bars.h"
#include "client.h"
#include "engine/window.h"
#include "kite/event/service/mail.h"
#include "kite/event/service/rank.h"
#include "kite/kit/screen/module_manager.h"
#include "kite/message/service/mail.h"
#include "kite/message/service/rank.h"
#include "kite/rule/role/ids.h"

// A long ranking or mailbox has to open about as quickly as a short one.
namespace {

using namespace kite;

class Reader : public Client {
 public:
  void frame() {
    pass(1.0 / 30);
    _window->draw(stage);
  }

 private:
  std::string _error;
  std::unique_ptr<engine::Window> _window = engine::Window::open({.headless = true}, _error);
};

// The rows arrive once, before the loop, so receiving them isn't timed. One reader serves all
// passes, and what it has painted can be used again, so this measures repeated openings. Closing
// the window and drawing a frame without it happen off the clock, and each pass starts from a
// closed window.
template <class Mod, class Answer>
void openWith(benchmark::State& state, const Mod& window, const Answer& rows) {
  Reader reader;
  reader.receive(rows);
  for (auto _ : state) {
    open(window);
    reader.frame();
    state.PauseTiming();
    closeModule<Mod>();
    reader.frame();
    state.ResumeTiming();
  }
}

// Power falls as the rank grows, from 899999 at rank 1, so the rows arrive already in order. All
// of them come in a single page.
void openRanking(benchmark::State& state, std::int32_t rows) {
  RankInfoRsp ranking{.type = RankType::Power, .page = 1};
  for (std::int32_t rank = 1; rank <= rows; ++rank)
    ranking.rankList.push_back(
        {lowestPlayerId + rank, rank, "Player" + std::to_string(rank), 900000 - rank});
  openWith(state, RankMod{}, ranking);
}
void longRanking(benchmark::State& state) { openRanking(state, 1000); }
void shortRanking(benchmark::State& state) { openRanking(state, 20); }

// The id is the time of sending as well, so no two mails are equally old.
void openMailbox(benchmark::State& state, std::int32_t rows) {
  MailInfoRsp box;
  for (std::int32_t id = 1; id <= rows; ++id) {
    box.mailList.push_back({.id = id,
                            .type = MailReceived,
                            .sendTime = id,
                            .title = "Orders " + std::to_string(id),
                            .contentBrief = "Meet me at the northern mine before dawn.",
                            .oppsiteName = "Boris",
                            .oppsiteId = lowestPlayerId + 1});
  }
  openWith(state, MailMod{2}, box);
}
void longMailbox(benchmark::State& state) { openMailbox(state, 1000); }
void shortMailbox(benchmark::State& state) { openMailbox(state, 20); }

BENCHMARK(longMailbox);
BENCHMARK(shortMailbox);
const NoSlower mailbox("A mailbox of 1,000 rows opens", "longMailbox", "one of 20", "shortMailbox",
                       1.5);

BENCHMARK(longRanking);
BENCHMARK(shortRanking);
const NoSlower ranking("A ranking of 1,000 rows opens", "longRanking", "one of 20", "shortRanking",
                       1.5);

}  // namespace
