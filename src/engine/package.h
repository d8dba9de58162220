#pragma once
#include <functional>
#include <memory>
#include <string>

#include "engine/archive.h"
#include "engine/download.h"

namespace engine {

// What a package download reports; the numbers are those of the update service.
struct PackageEvent {
  enum Code {
    UPDATE_PROGRESSION = 5,
    UPDATE_FINISHED = 8,
    UPDATE_FAILED = 9,
    ERROR_DECOMPRESS = 10,
    DECOMPRESS_PROGRESS = 12,
  };
  Code code = UPDATE_FAILED;
  std::string entry = {};  // what is being fetched
  int percent = 0;         // of the fetching
  // Of the unpacking: name, files, current file, total and current count, joined by commas.
  std::string message = {};
};

// Fetches an update package and unpacks it into its folder, in the background. Every event comes
// out of Network::poll, and its handler may destroy the downloader.
class PackageDownloader {
 public:
  using Handler = std::function<void(const PackageEvent&)>;
  // The address ends in "/"; the package's name follows it.
  PackageDownloader(Network& network, std::string address, std::string package, std::string folder,
                    Handler handler);

  void update();  // starts, and after an end starts again

 private:
  void unpack();
  std::size_t unpackFurther();
  void reportUnpacking();
  void finish(PackageEvent::Code code, const std::string& error);
  void report(int percent, const PackageEvent& event);

  Network& _network;
  std::string _address, _package, _folder;
  Handler _handler;
  int _percent = -1;  // last reported
  std::unique_ptr<Download> _download;
  std::unique_ptr<Unpacker> _unpacker;
  std::shared_ptr<Network::Work> _work;
};

}  // namespace engine
