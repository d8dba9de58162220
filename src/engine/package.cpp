#include "engine/package.h"

#include <filesystem>

#include "engine/log.h"

namespace engine {
namespace {

constexpr std::int64_t mostBytes = std::int64_t(2) << 30;

int percentOf(std::int64_t part, std::int64_t whole) {
  return whole > 0 ? int(part * 100 / whole) : 0;
}

}  // namespace

PackageDownloader::PackageDownloader(Network& network, std::string address, std::string package,
                                     std::string folder, Handler handler)
    : _network(network),
      _address(std::move(address)),
      _package(std::move(package)),
      _folder(std::move(folder)),
      _handler(std::move(handler)) {}

void PackageDownloader::update() {
  if (_download || _unpacker) return;
  _percent = -1;
  std::error_code failure;
  std::filesystem::create_directories(_folder, failure);
  _download =
      Download::start(_network, _address + _package, _folder + ".zip", mostBytes,
                      {.progress =
                           [this](std::int64_t received, std::int64_t total) {
                             int percent = percentOf(received, total);
                             report(percent, {PackageEvent::UPDATE_PROGRESSION, _package, percent});
                           },
                       .finished =
                           [this](const std::string& error) {
                             if (!error.empty()) return finish(PackageEvent::UPDATE_FAILED, error);
                             _download.reset();
                             unpack();
                           }});
}

void PackageDownloader::unpack() {
  _percent = -1;
  _unpacker = Unpacker::open(_folder + ".zip", _folder, {});
  _work = _network.everyPoll([this] { return unpackFurther(); });
  reportUnpacking();
}

std::size_t PackageDownloader::unpackFurther() {
  auto state = _unpacker->step();
  if (state == Unpacker::State::Working) {
    reportUnpacking();
  } else if (state == Unpacker::State::Done) {
    finish(PackageEvent::UPDATE_FINISHED, {});
  } else {
    finish(PackageEvent::ERROR_DECOMPRESS, std::string(_unpacker->error()));
  }
  return 1;
}

void PackageDownloader::finish(PackageEvent::Code code, const std::string& error) {
  if (!error.empty()) logLine("Package " + _package + ": " + error);
  _download.reset();
  _unpacker.reset();
  _work.reset();
  std::error_code ignored;
  std::filesystem::remove(_folder + ".zip", ignored);
  _percent = -1;
  report(0, {code});
}

void PackageDownloader::reportUnpacking() {
  auto size = _unpacker->size(), position = _unpacker->position();
  report(percentOf(position, size),
         {.code = PackageEvent::DECOMPRESS_PROGRESS,
          .message = _package + ",1,1," + std::to_string(size) + "," + std::to_string(position)});
}

// Once for each percent. Nothing may follow it: the handler may destroy this object.
void PackageDownloader::report(int percent, const PackageEvent& event) {
  if (percent == _percent) return;
  _percent = percent;
  auto handler = _handler;
  handler(event);
}

}  // namespace engine
