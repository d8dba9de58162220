#pragma once
#include "kite/config/main/notices.h"
#include "kite/game/base_manager.h"

namespace kite {

namespace EventName {
struct guide_goto_link_event {
  std::int32_t id = 0;
  std::optional<LinkParams> data = {};  // in place of the row's parameters
};
}  // namespace EventName

// Runs the jump links of the table linkconfig, which notices and guides name by id.
class LinkManager final : public BaseManager {
 public:
  static void gotoLink(std::int32_t id, const std::optional<LinkParams>& params = {});

 private:
  void registerAll() override;
};

}  // namespace kite
