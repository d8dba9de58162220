/*
 * Works out what it costs to regain missed play and what comes back. retrievalsOf joins each
 * detail row to the table row of the same index, and retrievalOf turns the pair into prices and
 * either an item or battle attempts. For pirates, atLevel picks the entries by the player's level.
 */
#include "kite/rule/activity/special/retrieval.h"

#include "kite/rule/activity/special/ids.h"
#include "kite/rule/rates.h"

namespace kite::activity {
namespace {

const ActivityRow retrieval({
    .id = GameDef::YYHD_ACT_12135_ID,
    .period = Period::Whole,
    .ignoresGrade = true,
    .parts = {OwnPart{"activity_tab_info", "missed"}},
});

// The prices and rewards for pirates go by the player's level: an entry for each from 30 on.
Cell atLevel(Cell list, std::int64_t level) {
  constexpr std::int64_t firstLevel = 30;
  // Level 30 takes entry 1 and level 45 entry 16; lower levels share entry 1.
  return list.step(std::max<std::int64_t>(level - firstLevel + 1, 1));
}

Retrieval retrievalOf(Cell row, const ActDetailRow& missed, std::int64_t level) {
  constexpr std::int64_t mostOfDay = 1'000'000;
  const bool goesByLevel = missed.index == MissedPirates;
  // Bounds the amount before it is multiplied by prices and reward counts; a negative one becomes
  // 0.
  const auto amount = std::clamp<std::int64_t>(missed.value, 0, mostOfDay);
  const auto share = row["bili"].number();
  const auto priceIn = [&](const char* column, const char* byLevel) {
    return amount * (goesByLevel ? atLevel(row[byLevel], level) : row[column]).number();
  };
  Retrieval one{.kind = missed.index,
                .name = row["name"].text(),
                .icon = row["icon"].text(),
                .amount = amount,
                .gems = priceIn("Jkdanjia", "haidaojingkuang"),
                .gold = priceIn("Jbdanjia", "haidaojinbi"),
                .isDone = missed.status == ActClaimed};
  const Cell reward = goesByLevel ? atLevel(row["reward"], level) : row["reward"][1];
  if (reward) {
    // The share is taken of the whole product and rounded up once, not for each unit.
    one.reward = {reward[1].id(), part(reward[2].number() * amount, share, Round::Up)};
  } else {
    // Without a reward cell, the share of the missed amount comes back as attempts in the row's
    // chapter.
    one.attempts = part(amount, share, Round::Up);
    one.chapter = row["zhangjie"].id();
  }
  return one;
}

}  // namespace

std::vector<Retrieval> retrievalsOf(const ActivityState& state, std::int64_t level) {
  std::vector<Retrieval> all;
  for (const ActDetailRow& missed : state.detail.detailList)
    if (const Cell row = state.table()[missed.index])
      all.push_back(retrievalOf(row, missed, level));
  // Sorted here, so the result does not hang on the order of the detail rows.
  std::ranges::sort(all, {}, &Retrieval::kind);
  return all;
}

}  // namespace kite::activity
