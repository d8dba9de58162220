/*
 * Forks servers into processes of their own, ends them by a signal or from inside a handler, and
 * opens the same saved file again to see what it still holds. The parent talks to a child over a
 * socket or learns the outcome from its exit code. The feature objects are globals and exist
 * before a test forks, so a child's server has their handlers too. The other tests need no second
 * process: they check tour scripts, command lines and the claim on the game's folder.
 */
#include <sys/wait.h>
#include <unistd.h>

#include <csignal>
#include <random>

#include "app/command_line.h"
#include "app/tour.h"
#include "engine/files.h"
#include "server/phone.h"

// The server and the game as processes: what they are started with, and how they may end.
namespace server {
namespace {

// Each payment changes a role, a record and a deadline, which must never be saved apart.
struct LedgerPayReq {};
struct LedgerPayRsp {
  std::int64_t payments = 0;
};
struct Ledger {
  std::int64_t payments = 0;
};
struct Receipt {
  std::int64_t id = 0;
};
// Counter, newest receipt and its deadline must agree at each payment; -1 tells of a mismatch, and
// the test fails on it. At the third payment the counter becomes 3, the new receipt must get id 3,
// and the deadline of receipt 2 must still stand; then receipt 2 and its deadline make way for
// those of 3.
const Feature ledger([] {
  answer<LedgerPayReq>([](World& world, Guest&, auto&) {
    Player p(world, firstHumanId);
    const auto payments = ++p.get<Ledger>().payments;
    if (world.all<Receipt>().add().id != payments) return LedgerPayRsp{-1};
    if (payments > 1 && !world.deadlines.when(p.id, "receipt", payments - 1))
      return LedgerPayRsp{-1};
    world.all<Receipt>().erase(payments - 1);
    p.cancel("receipt", payments - 1);
    p.later(1e6, "receipt", payments);
    return LedgerPayRsp{payments};
  });
});

// Runs a server in a process of its own, and pays into it without a pause until it has confirmed so
// many payments. Then the process gets the signal. Returns all that it had confirmed.
std::vector<std::int64_t> payUntilSignal(const std::string& file, std::size_t count, int signal) {
  int portPipe[2], port = 0;
  EXPECT_EQ(pipe(portPipe), 0);
  const pid_t process = fork();
  if (process == 0) {
    alarm(60);
    const engine::Clock clock;
    Server server(clock, {.file = file});
    port = server.port();
    if (write(portPipe[1], &port, sizeof port) > 0)
      for (;;) server.poll();
    _exit(1);
  }
  // With this end still open here, the read below would wait for ever if the child died before it
  // wrote its port.
  close(portPipe[1]);
  EXPECT_GT(read(portPipe[0], &port, sizeof port), 0);
  close(portPipe[0]);

  engine::Network network;
  Framer framer;
  std::vector<std::int64_t> confirmed;
  bool isOver = false;
  std::unique_ptr<engine::Socket> socket;
  const auto received = [&](std::string_view bytes) {
    for (framer.feed(bytes); const auto answer = framer.next();) {
      // The first answer is the role list, which is no payment but sets off the first two. From
      // then on two requests follow each answer, so more and more are under way when the signal
      // comes.
      if (LedgerPayRsp paid; answer->opcode == opcodeOf<LedgerPayRsp>()) {
        decode(answer->fields, paid);
        confirmed.push_back(paid.payments);
        if (confirmed.size() == count) kill(process, signal);
      }
      socket->send(frame(LedgerPayReq{}) + frame(LedgerPayReq{}));
    }
  };
  socket = engine::Socket::connect(network, "127.0.0.1", port,
                                   {[&] { socket->send(frame(FetchRoleListReq{"anna"})); },
                                    received, [&](auto&) { isOver = true; }});
  while (!isOver)
    if (network.poll() == 0) usleep(100);
  kill(process, SIGKILL);
  waitpid(process, nullptr, 0);
  return confirmed;
}

TEST(ServerProcess, KeepsAllThatItConfirmedThroughAHundredKills) {
  const TemporaryFolder folder;
  std::minstd_rand dice(1);
  std::int64_t last = 0;
  for (int round = 0; round < 100; ++round) {
    const int signal = round % 10 == 0 ? SIGTERM : SIGKILL;
    const auto confirmed = payUntilSignal(folder / "world", 1 + dice() % 10, signal);
    ASSERT_FALSE(confirmed.empty());
    // Gaps are allowed, repeats are not: if 7 was the last one confirmed and 9 the last one saved,
    // the next round starts with 10. Had the server lost payment 7, it would confirm 7 again and
    // fail here.
    for (const auto payments : confirmed) ASSERT_GT(payments, std::exchange(last, payments));
  }
}

// Such as a null pointer in a war: the saved game can be opened again all the same.
struct Survivors {
  int count = 0;
};
constexpr int deathCode = 7;
// A "deadly" deadline has two handlers: one ends the process, the other counts. "leadsToDeath"
// brings about a third such call, so a count of 3 means that the counting went on for each of them
// though the fatal handler was left out.
const Feature deadly([] {
  due("deadly", [](World&, auto) { _exit(deathCode); });
  due("deadly", [](World& world, auto) { ++world.shared.get<Survivors>().count; });
  due("leadsToDeath", [](World& world, auto) { world.again(1, "deadly", 3); });
});

TEST(ServerProcess, LeavesOutAStepThatEndsTheProgram) {
  const TemporaryFolder folder;
  const double now = 1'800'000'000;
  const auto run = [&](double time, const std::function<void(Server&)>& use) {
    const pid_t process = fork();
    if (process == 0) {
      {
        const engine::Clock clock(engine::Clock::Mode::Manual, time);
        Server server(clock, {.file = folder / "world"});
        use(server);
      }
      // _exit runs no destructors, hence the inner block that closes the server first. A failed
      // check in a child doesn't reach the parent's results, so it travels as code 1.
      _exit(testing::Test::HasFailure() ? 1 : 0);
    }
    int status = 0;
    waitpid(process, &status, 0);
    return WEXITSTATUS(status);
  };
  const auto begin = [](Server& server) {
    server.change([](World& world) {
      world.later(10, "deadly", 1);
      world.later(20, "deadly", 2);
      world.later(30, "leadsToDeath");
    });
  };
  EXPECT_EQ(run(now, begin), 0);
  int deaths = 0;
  const auto check = [](Server& server) {
    EXPECT_EQ(server.world().read<Survivors>().count, 3) << "what else was due";
  };
  // All three deadlines are past at now + 100, and each try starts a second later. The limit of 10
  // ends the loop if the server never recovers.
  for (; deaths < 10 && run(now + 100 + deaths, check) == deathCode; ++deaths) continue;
  EXPECT_EQ(deaths, 7) << "one that was not foreseen, and two for each deadline";
  EXPECT_EQ(run(now + 200, check), 0);
}

TEST(Tour, LooksAtWhatATapBringsAbout) {
  const std::pair<const char*, const char*> cases[] = {
      {"tap A\npicture a\ntap B", "line 2"},
      {"# A tap\n\ntap A\nwait 0.5\npicture a", "line 5"},
      {"tap A\nexpect B\ntap C\npicture a\npicture b\nkey back", "line 4"},
      {"tap A\nwait 2 of 3\npicture a\ntap B", ""},
      {"tap A\npicture a\ngone A", ""},
      {"tap A\nkey back\npicture a\ntap B", ""},
  };
  for (const auto& [script, line] : cases)
    EXPECT_EQ(app::pictureWithoutLook(script).substr(0, 6), line) << script;
}

TEST(CommandLine, RefusesWhatIsNoPortOrDoesNotGoTogether) {
  const std::vector<std::string> cases[] = {{"--server", "70000"},
                                            {"--server", "abc"},
                                            {"--server", "0"},
                                            {"--server", "80x"},
                                            {"--server"},
                                            {"--connect", "4000"},
                                            {"--connect", "host:"},
                                            {"--connect", ":4000"},
                                            {"--connect", "host:-1"},
                                            {"--height", "1e9"},
                                            {"--height", "5"},
                                            {"--headless"},
                                            {"--tour", "a", "--connect", "host:4000"}};
  for (const auto& words : cases) {
    app::Options options;
    EXPECT_NE(app::readOptions(words, options), "") << words.back();
  }
  app::Options options;
  EXPECT_EQ(app::readOptions(std::vector<std::string>{"--connect", "host:65535"}, options), "");
  EXPECT_EQ(options.settings.port, 65535);
}

TEST(CommandLine, LetsOneGameUseAFolderAndLosesNoOldOne) {
  const TemporaryFolder home;
  const std::string folder = home / "game";
  const auto claim = [&](app::Options options) {
    options.settings.writable = folder;
    std::unique_ptr<engine::FolderLock> lock;
    const auto problem = app::claimFolder(options, lock);
    return problem.empty() ? std::move(lock) : nullptr;
  };
  auto running = claim({});
  engine::writeFile(folder + "/world.db", "progress");
  EXPECT_FALSE(claim({}));
  EXPECT_FALSE(claim({.fresh = true}));
  // Options with a port set share the folder with the running game and with each other.
  const auto guest = claim({.settings = {.port = 4000}});
  EXPECT_TRUE(guest && claim({.settings = {.port = 4000}}));
  // Released first: in a single assignment the new claim would run while the old lock was still
  // held.
  running = nullptr;
  running = claim({.fresh = true});
  EXPECT_FALSE(claim({}));
  EXPECT_FALSE(engine::readFile(folder + "/world.db"));
  EXPECT_EQ(engine::readFile(folder + ".old/world.db"), "progress");
}

}  // namespace
}  // namespace server
