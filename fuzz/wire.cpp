#include <unistd.h>

#include <fstream>
#include <random>

#include "client.h"
#include "engine/files.h"
#include "kite/kit/screen/module_manager.h"
#include "road.h"

// Whatever a game server may send to a client that plays: every message that any code listens for.
// A login takes as long as hundreds of runs, so one client hears many inputs, with one screen after
// the other open. When a fault needs more than the last input, replay the whole visit:
//
//   KITE_FUZZ_VISIT=build/fuzz/found/wire-visit-PID build/fuzz/fuzz/fuzz-wire

extern "C" std::size_t LLVMFuzzerMutate(std::uint8_t* data, std::size_t size, std::size_t most);

namespace kite {
namespace {

constexpr int runsOfVisit = 1000;  // on one login and one screen
constexpr int runsBetweenFrames = 4;
constexpr int runsBetweenTaps = 50;    // a tap may open a screen, which is slow
constexpr std::size_t mostFrames = 3;  // in one input; longer stories come about between inputs

std::string_view view(const std::uint8_t* data, std::size_t size) {
  return {reinterpret_cast<const char*>(data), size};
}

std::vector<Framer::Frame> framesIn(std::string_view bytes) {
  Framer framer;
  framer.feed(bytes);
  std::vector<Framer::Frame> frames;
  while (auto frame = framer.next()) frames.push_back(std::move(*frame));
  return frames;
}

std::string joined(const std::vector<Framer::Frame>& frames) {
  std::string bytes;
  for (const auto& frame : frames) bytes += bytesOf(frame);
  return bytes;
}

void change(std::string& fields) {
  const std::size_t size = fields.size();
  fields.resize(size + 64);
  fields.resize(LLVMFuzzerMutate(reinterpret_cast<std::uint8_t*>(fields.data()), size, size + 64));
}

// All that the local server tells a player on the way into the game.
std::string wayIn() {
  Road road;
  the<LoginManager>().login("anna");
  if (!road.until([&] { return road.inGame(); })) std::abort();
  std::string bytes;
  for (const auto& message : road.line.messages) bytes += message;
  return bytes;
}

// The file of a visit holds a frame with its screen, then one with each input. It is written as the
// visit goes on, and removed when the process ends well.
struct VisitedScreen {
  std::uint32_t number = 0;
};
struct HeardInput {
  std::string bytes;
};

// One login with one screen open.
class Visitor {
 public:
  explicit Visitor(std::uint32_t screen) {
    _diary << frame(VisitedScreen{screen});
    the<LoginManager>().login("anna");
    _client.server.accept();
    _client.server.send(_beginning);
    the<LoginManager>().setLoadResourceCompelte();
    if (!isPlaying()) std::abort();
    const auto row = std::next(moduleTable().begin(), screen % moduleTable().size());
    the<ModuleManager>().open(row->first);
  }

  static std::string path() { return "build/fuzz/found/wire-visit-" + std::to_string(getpid()); }

  void hear(const std::string& sent) {
    _diary << frame(HeardInput{sent}) << std::flush;
    _client.server.send(sent);
    if (++runs % runsBetweenFrames == 0) _client.pass(1.0 / 30);
    if (runs % runsBetweenTaps == 0)
      _client.tap({320, float(100 + runs / runsBetweenTaps % 5 * 200)});
  }
  bool isPlaying() const { return isOpen<MainMod>() && the<Net>().isConnected(); }

  int runs = 0;

 private:
  static const std::string& beginning() {
    static const std::string bytes = wayIn();
    return bytes;
  }
  const std::string& _beginning = beginning();  // before this client exists
  std::ofstream _diary{path()};
  Client _client;
};

// False when the input ended the login. Such a one is tried, but not learned from.
bool play(std::string_view sent) {
  static std::uint32_t screen = std::random_device()();
  static Visitor* visitor = nullptr;
  if (!visitor) visitor = new Visitor(++screen);
  // Bytes that are no whole frames would swallow the next inputs; they meet a framer of their own.
  visitor->hear(joined(framesIn(sent)));
  const bool goesOn = visitor->isPlaying();
  if (!goesOn || visitor->runs >= runsOfVisit) delete std::exchange(visitor, nullptr);
  return goesOn;
}

void replay(const std::string& path) {
  std::optional<Visitor> again;
  for (const auto& [opcode, fields] : framesIn(engine::readFile(path).value_or(""))) {
    VisitedScreen screen;
    HeardInput input;
    if (!again && decode(fields, screen)) {
      again.emplace(screen.number);
    } else if (again && decode(fields, input)) {
      again->hear(input.bytes);
    }
  }
}

}  // namespace
}  // namespace kite

extern "C" int LLVMFuzzerInitialize(int*, char***) {
  if (const char* path = std::getenv("KITE_FUZZ_VISIT")) {
    kite::replay(path);
    _exit(0);
  }
  std::atexit([] { std::remove(kite::Visitor::path().c_str()); });
  return 0;
}

extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* data, std::size_t size) {
  return kite::play(kite::view(data, size)) ? 0 : -1;
}

// Changes or adds one message. Bytes that are no frames get no further than the framing.
extern "C" std::size_t LLVMFuzzerCustomMutator(std::uint8_t* data, std::size_t size,
                                               std::size_t most, unsigned seed) {
  std::minstd_rand dice(seed);
  if (dice() % 20 == 0) return LLVMFuzzerMutate(data, size, most);
  auto frames = kite::framesIn(kite::view(data, size));
  static const auto all = kite::madeUpMessages();
  if (frames.empty() || dice() % 4 == 0) frames.push_back(all[dice() % all.size()]);
  while (frames.size() > kite::mostFrames) frames.erase(frames.begin());
  kite::change(frames[dice() % frames.size()].fields);
  const std::string bytes = kite::joined(frames);
  if (bytes.size() > most) return LLVMFuzzerMutate(data, size, most);
  std::copy(bytes.begin(), bytes.end(), data);
  return bytes.size();
}
