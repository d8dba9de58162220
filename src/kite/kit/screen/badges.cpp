#include "kite/kit/screen/badges.h"

#include "kite/event/event_name.h"

namespace kite {

void Badges::registerAll() {
  on<EventName::TAB_MODULE_SET_UNREAD>([this](auto& unread) {
    (*_counts)[std::string(unread.modName)][unread.index] = unread.value;
  });
}

}  // namespace kite
