/*
 * Lets code that knows just the player find the living parcel and gather items in it.
 */
#include "server/bag/parcel.h"

#include <algorithm>

namespace server {

static Parcel* open = nullptr;

Parcel::Parcel(const Player& receiver) : _receiver(receiver.id) { open = this; }
Parcel::~Parcel() { open = nullptr; }

Parcel* Parcel::openFor(const Player& p) {
  return open && open->_receiver == p.id ? open : nullptr;
}

// Joins repeated ids in one entry, which stays even if its sum reaches zero.
void Parcel::add(std::int32_t itemId, std::int64_t count) {
  if (count == 0) return;
  const auto same = std::ranges::find(items, itemId, &kite::ItemCount::id);
  if (same == items.end()) {
    items.push_back({itemId, count});
  } else {
    same->count += count;
  }
}

}  // namespace server
