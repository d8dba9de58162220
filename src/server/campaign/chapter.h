#pragma once
#include "kite/rule/campaign/chapter.h"
#include "server/player.h"

namespace server {

// What the player has won, and spent today.
struct Campaign {
  kite::Chapters chapters;
  std::map<std::int32_t, kite::ChapterCountInfo> counters;  // by type; a missing one is untouched
};

bool isChapterOpen(const Player& p, const kite::ZhangJieCfg& chapter);

// More attempts for today at the chapters of a type.
void addAttempts(Player& p, std::int32_t counterType, std::int64_t attempts);

}  // namespace server
