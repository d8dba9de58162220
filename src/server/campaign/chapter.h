#pragma once
#include "kite/rule/campaign/chapter.h"

namespace server {

// What the player has won, and spent today.
struct Campaign {
  kite::Chapters chapters;
  std::map<std::int32_t, kite::ChapterCountInfo> counters;  // by type; a missing one is untouched
};

}  // namespace server
