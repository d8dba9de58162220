#include <random>

#include "client.h"
#include "kite/kit/screen/module_manager.h"
#include "road.h"

// Whatever a game server may send to a client that plays: every message that any code listens for.

extern "C" std::size_t LLVMFuzzerMutate(std::uint8_t* data, std::size_t size, std::size_t most);

namespace kite {
namespace {

// No server sends this. It opens a screen, so that the messages after it meet every one.
struct OpenScreen {
  std::uint16_t number = 0;
};
struct Screens : Processable {
  void registerAll() override {
    addEvent<OpenScreen>([](OpenScreen& wish) {
      const auto row = std::next(moduleTable().begin(), wish.number % moduleTable().size());
      the<ModuleManager>().open(row->first);
    });
  }
};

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

void play(std::string_view sent) {
  static const std::string beginning = wayIn();
  Client client;
  Screens screens;
  screens.load();
  the<LoginManager>().login("anna");
  client.server.accept();
  client.server.send(beginning);
  the<LoginManager>().setLoadResourceCompelte();
  if (!isOpen<MainMod>()) std::abort();
  client.server.send(sent);
  client.play(0.2);
  for (float y = 100; y < 1100; y += 200) client.tap({320, y});
}

}  // namespace
}  // namespace kite

extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* data, std::size_t size) {
  kite::play(kite::view(data, size));
  return 0;
}

// Changes or adds one message. Bytes that are no frames get no further than the framing.
extern "C" std::size_t LLVMFuzzerCustomMutator(std::uint8_t* data, std::size_t size,
                                               std::size_t most, unsigned seed) {
  std::minstd_rand dice(seed);
  if (dice() % 20 == 0) return LLVMFuzzerMutate(data, size, most);
  auto frames = kite::framesIn(kite::view(data, size));
  static const auto all = kite::madeUpMessages();
  if (frames.empty() || dice() % 4 == 0) frames.push_back(all[dice() % all.size()]);
  kite::change(frames[dice() % frames.size()].fields);
  const std::string bytes = kite::joined(frames);
  if (bytes.size() > most) return LLVMFuzzerMutate(data, size, most);
  std::copy(bytes.begin(), bytes.end(), data);
  return bytes.size();
}
