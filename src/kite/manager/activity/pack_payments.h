#pragma once
#include <compare>
#include <set>

#include "kite/game/base_manager.h"
#include "kite/rule/activity/recharge/packs.h"

namespace kite {

// Pays for packs with money. The store charges before the server is asked, so a pack that has gone
// to the store can't be paid for again until the server has told how its offer stands.
class PackPayments final : public BaseManager {
 public:
  struct Tag {
    activity::PackKind kind;
    std::int32_t id, index;  // the activity or the series, and the pack
    auto operator<=>(const Tag&) const = default;
  };
  bool pay(Tag tag, int price, int fromType);  // false: a tip has told why not

 private:
  void registerAll() override;

  PerLogin<std::set<Tag>> _waiting{this};
};

}  // namespace kite
