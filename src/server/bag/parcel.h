#pragma once
#include "kite/core/item_count.h"
#include "server/player.h"

namespace server {

// While it lives, it gathers what give() would bring this player, and take() refuses to take
// anything.
class Parcel {
 public:
  explicit Parcel(const Player& receiver);
  Parcel(const Parcel&) = delete;
  ~Parcel();
  static Parcel* openFor(const Player& p);  // null: there is none

  void add(std::int32_t itemId, std::int64_t count);
  std::vector<kite::ItemCount> items;

 private:
  const RoleId _receiver;
};

}  // namespace server
