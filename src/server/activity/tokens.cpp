/*
 * Keeps token balances as numbers of the run and adds to them by random drops. Drops come from
 * counted deeds: the run remembers how many tries each deed has already had, so repeated calls
 * only make the new ones.
 */
#include "server/activity/tokens.h"

#include "kite/core/random.h"
#include "kite/message/activity/shop.h"
#include "server/activity/draws.h"
#include "server/answer.h"

namespace server {
namespace {

std::string tokenName(std::int32_t itemId) { return "token" + std::to_string(itemId); }

}  // namespace

std::int64_t tokensHeld(const Run& run, std::int32_t itemId) {
  return run.number(tokenName(itemId));
}

void addTokens(Run& run, std::int32_t itemId, std::int64_t count) {
  run.add(tokenName(itemId), count);
}

void spendTokens(Run& run, const std::vector<ItemCount>& price, std::int64_t times) {
  for (const auto& [itemId, count] : price) {
    // Each entry is deducted before the next is checked, so an item listed twice must cover both:
    // 5 held do not pay 3 and 3.
    if (tokensHeld(run, itemId) < count * times) refuse(Code::ActivityTokensShort);
    addTokens(run, itemId, -count * times);
  }
}

std::int64_t newDrops(Run& run, const DropSource& source) {
  constexpr std::int64_t mostAtOnce = 1000;
  const auto& [deed, subject] = source.counts.measure;
  // Sources with the same deed and subject share this counter, and so share their tries.
  const auto name = "tried" + deed + std::to_string(subject);
  // With `each` 20000, a count of 50000 and 1 try made, 1 try is due; the remaining 10000 count
  // towards the next. Tries above the cap are not recorded as made and wait for a later call.
  const auto tries =
      std::min(run.count(source.counts) / source.each - run.number(name), mostAtOnce);
  if (tries <= 0) return 0;
  run.add(name, tries);
  std::int64_t lucky = 0;
  // A chance of 10000 always hits, 0 never does.
  for (auto left = tries; left > 0; --left) lucky += random(1, 10000) <= source.chance;
  return lucky;
}

std::int64_t newDropsToday(Run& run, const DropSource& source, const std::string& name,
                           std::int64_t most) {
  // Drops above the limit are lost, since their tries are already used: with a limit of 10 and 8
  // found, 5 drops give 2.
  const auto found = std::clamp<std::int64_t>(
      newDrops(run, source), 0, std::max<std::int64_t>(most - run.numberToday(name), 0));
  run.add(name, found);
  return found;
}

void dropTokens(Run& run, const std::vector<DropSource>& sources, const std::vector<Prize>& pool) {
  // Leaves before any try is recorded, so none are used up without a pool to draw from.
  if (pool.empty()) return;
  for (const DropSource& source : sources) {
    for (auto left = newDrops(run, source); left > 0; --left) {
      const ItemCount token = pool[pickPrize(pool)].item;
      addTokens(run, token.id, token.count);
    }
  }
}

void dropFromPlay(Run& run, const char* pool) {
  constexpr std::int64_t gatheredForADrop = 20000;
  const auto chance = [&](const char* column) { return run.state.cell(column).number(); };
  dropTokens(run,
             {{during(Deed::BattleWon), chance("gqgailv")},
              {during(Deed::MonsterBeaten), chance("hdgailv")},
              {during(Deed::Gathered), chance("kdgailv"), gatheredForADrop}},
             run.state.cell(pool).prizes());
}

void showTokens(Run& run, const std::vector<Prize>& pool) {
  for (const Prize& token : pool)
    run.state.put(token.item.id).value = tokensHeld(run, token.item.id);
}

}  // namespace server
