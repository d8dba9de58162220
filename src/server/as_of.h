#pragma once
#include "server/world.h"

namespace server {

// While it lives, the clocks show an earlier time, and all counts read as they did then.
class AsOf {
 public:
  AsOf(World& world, double time);
  AsOf(const AsOf&) = delete;
  ~AsOf();

 private:
  World& _world;
  const double _now;
  const std::int64_t _hour;
};

}  // namespace server
