/*
 * Builds rankings from the roles at the moment of asking and keeps the final ones for an event's
 * run. board collects the scores, and boardOf drops the low ones, sorts and numbers the rest;
 * firstComeFirst reorders such a board and has it numbered again. award freezes a board, from
 * which claimRank later reads the rank before it marks the player's claim.
 */
#include "server/board.h"

#include "kite/message/login/local_server.h"
#include "server/answer.h"

namespace server {
namespace {

struct FinalBoards {
  std::map<std::int32_t, Board> byKind;
};
// A kind that is present has been claimed; hasClaimed looks for the key alone.
struct ClaimedRanks {
  std::map<std::int32_t, bool> byKind;
};

}  // namespace

std::span<const Ranked> Board::page(std::int64_t number, std::int64_t size) const {
  const auto count = std::ssize(entries);
  // With 45 entries, page 3 of 20 starts at 40 and holds 5. Bounding both numbers by the count
  // keeps their product small, and a page past the end is empty.
  size = std::clamp<std::int64_t>(size, 0, count);
  const auto first = std::min((std::clamp<std::int64_t>(number, 1, count + 1) - 1) * size, count);
  return std::span(entries).subspan(std::size_t(first), std::size_t(std::min(size, count - first)));
}

std::int32_t placeIn(const std::vector<std::int64_t>& ids, std::int64_t id) {
  const auto found = std::ranges::find(ids, id);
  return found == ids.end() ? 0 : std::int32_t(found - ids.begin()) + 1;
}

std::int32_t Board::rankOf(std::int64_t id) const {
  const auto found = std::ranges::find(entries, id, &Ranked::id);
  return found == entries.end() ? 0 : found->rank;
}

std::int64_t Board::scoreOf(std::int64_t id) const {
  const auto found = std::ranges::find(entries, id, &Ranked::id);
  return found == entries.end() ? 0 : found->score;
}

Board boardOf(std::vector<Ranked> entries, std::int64_t least) {
  std::erase_if(entries, [least](const Ranked& entry) { return entry.score < least; });
  std::ranges::stable_sort(entries, std::greater(), &Ranked::score);
  // Equal scores still get different ranks.
  for (std::int32_t rank = 0; Ranked & entry : entries) entry.rank = ++rank;
  return {std::move(entries)};
}

Who onServer(std::int32_t server) {
  return [server](const State& role) { return server == 0 || serverOf(role) == server; };
}

Board board(const World& world, const Who& who, const Score& score, std::int64_t least) {
  std::vector<Ranked> entries;
  for (const auto& [id, role] : world.roles)
    if (who(role) && !role.get<Role>().jueSeMing.empty()) entries.push_back({id, score(role)});
  return boardOf(std::move(entries), least);
}

Board firstComeFirst(Board players, const std::function<double(RoleId)>& reachedAt) {
  std::map<RoleId, double> times;
  for (const Ranked& entry : players.entries)
    times[entry.id] = isStandIn(entry.id) ? never : reachedAt(entry.id);
  // Sorted by time first; boardOf then sorts stably by score, which leaves equal scores in order
  // of time.
  std::ranges::stable_sort(players.entries, {}, [&](auto& entry) { return times.at(entry.id); });
  return boardOf(std::move(players.entries));
}

void award(World& world, EventId event, Board final, std::int32_t kind) {
  // try_emplace keeps the first board, so a second award for the same kind changes nothing.
  ofRun<FinalBoards>(world, event).byKind.try_emplace(kind, std::move(final));
}

const Board* awarded(const World& world, EventId event, std::int32_t kind) {
  const auto& boards = readRun<FinalBoards>(world, event).byKind;
  return boards.contains(kind) ? &boards.at(kind) : nullptr;
}

bool hasFinalRank(const World& world, EventId event, std::int64_t id) {
  return std::ranges::any_of(readRun<FinalBoards>(world, event).byKind,
                             [id](auto& each) { return each.second.rankOf(id) > 0; });
}

bool hasClaimed(const World& world, RoleId id, EventId event, std::int32_t kind) {
  return readRun<ClaimedRanks>(world, id, event).byKind.contains(kind);
}

std::int32_t claimRank(Player& p, EventId event, std::int32_t kind, std::int64_t rankedId) {
  const Board* final = awarded(p.world, event, kind);
  const auto rank = final ? final->rankOf(rankedId != 0 ? rankedId : p.id) : 0;
  if (rank == 0) refuse(Code::NotRanked);
  // Tests and marks in one step, after the rank check, so a player without a rank isn't marked.
  // The mark is the player's own: each member can claim for the rank of a corps.
  if (std::exchange(ofRun<ClaimedRanks>(p, event).byKind[kind], true)) refuse(Code::RankClaimed);
  return rank;
}

}  // namespace server
