#pragma once
#include <cstdint>
#include <functional>
#include <memory>
#include <string>

#include "engine/socket.h"

namespace engine {

// Fetches one file over HTTP. It appears under its name only when it is whole. Handlers come out
// of Network::poll and may destroy the download, which gives it up.
class Download {
 public:
  struct Handlers {
    std::function<void(std::int64_t received, std::int64_t total)> progress = {};  // 0: unknown
    std::function<void(const std::string& error)> finished = {};  // no error: the file is there
  };
  static std::unique_ptr<Download> start(Network& network, const std::string& address,
                                         const std::string& file, std::int64_t mostBytes,
                                         Handlers handlers);
  virtual ~Download() = default;
};

}  // namespace engine
