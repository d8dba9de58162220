#pragma once
#include <cstdint>
#include <memory>
#include <string>

namespace engine {

// Unpacks a zip archive into a folder, a few milliseconds at a time, so that frames go on. The
// folder takes the place of an older one when everything is in it. Archives come from outside:
// one with a name that leads out of the folder, a link or more than the limits is refused whole.
class Unpacker {
 public:
  struct Limits {
    int entries = 100'000;
    std::int64_t bytes = std::int64_t(4) << 30;  // unpacked
  };
  enum class State { Working, Done, Failed };
  static std::unique_ptr<Unpacker> open(const std::string& archive, const std::string& folder,
                                        Limits limits);
  virtual ~Unpacker() = default;

  virtual State step() = 0;
  virtual const std::string& error() const = 0;
  // The progress: position() of size() bytes of the archive.
  virtual std::int64_t size() const = 0;
  virtual std::int64_t position() const = 0;
};

}  // namespace engine
