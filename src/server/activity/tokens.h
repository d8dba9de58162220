#pragma once
#include "server/activity/run.h"

// Tokens are items that an activity keeps for one run, apart from the bag. They drop from what the
// player does anyway.
namespace server {

std::int64_t tokensHeld(const Run& run, std::int32_t itemId);
void addTokens(Run& run, std::int32_t itemId, std::int64_t count = 1);
void spendTokens(Run& run, const std::vector<kite::ItemCount>& price, std::int64_t times);

struct DropSource {
  Count counts;
  std::int64_t chance = 10000;  // in 1/10000
  std::int64_t each = 1;        // so many of what is counted make one try
};
// For ActivityRules::update. Makes the tries that were earned since the last call, and returns how
// many were lucky.
std::int64_t newDrops(Run& run, const DropSource& source);
// Makes tries with a limit for each day. The number `name` counts what was found that day.
std::int64_t newDropsToday(Run& run, const DropSource& source, const std::string& name,
                           std::int64_t most);
void dropTokens(Run& run, const std::vector<DropSource>& sources, const std::vector<Prize>& pool);
// The pool's tokens drop from the campaign, from pirates and from mines, each by the chance in its
// column.
void dropFromPlay(Run& run, const char* pool);
// For ActivityRules::prepare: a row for each token of the pool, under its item id.
void showTokens(Run& run, const std::vector<Prize>& pool);

}  // namespace server
