/*
 * Makes the boards of the war and answers what players ask about them. The players' board is built
 * anew from the bases at each call, so it can't be out of date, but a leader who is to be compared
 * later must be read before the bases change. The isExposed flag in a base only remembers what its
 * owner was last told. After a change of wealth, showRichest settles these flags and tellOfLeader
 * announces a new first place.
 */
#include "server/activity/ranks.h"
#include "server/answer.h"
#include "server/corps/corps.h"
#include "server/topics.h"
#include "server/war/warlord.h"
#include "server/world/map.h"

// The two rankings of the warlord war: players by what their bases hold, and corps by their score.
namespace server {
namespace {

constexpr std::int32_t exposedRanks = 10;

Board scores(const World& world) {
  std::vector<Ranked> entries;
  for (const auto id : warlords(world)) entries.push_back({id, warlordBase(world, id).score});
  return boardOf(std::move(entries));
}

// What the bases of the members hold.
std::int64_t wealthOf(const World& world, std::int64_t corpsId) {
  std::int64_t sum = 0;
  for (const auto id : warlords(world))
    if (roleAt(world, id).junTuanId == corpsId) sum += warlordBase(world, id).wealth();
  return sum;
}

// The richest can be found by everybody while the war is fought.
bool isExposed(const World& world, std::int32_t rank, RoleId id) {
  // Rank 0 belongs to those without a place, so it must not pass as one of the first ten.
  return rank > 0 && rank <= exposedRanks && warlordState(world) == WarlordFighting &&
         !warlordBase(world, id).isOut;
}

RankData playerRow(const World& world, const Ranked& entry) {
  const auto& role = roleAt(world, entry.id);
  // The level field holds no level here, but whether the base can be found by everybody.
  return {.id = entry.id,
          .rank = entry.rank,
          .name = role.jueSeMing,
          .value = entry.score,
          .value1 = warlordBase(world, entry.id).score,
          .value2 = role.junTuan,
          .level = isExposed(world, entry.rank, entry.id)};
}

WarlordRankRsp rankingOf(const Player& p, const WarlordRankReq& m) {
  const bool isCorps = m.rankType == std::int32_t(WarlordRank::Corps);
  const auto board = warlordBoard(p.world, isCorps ? WarlordRank::Corps : WarlordRank::Players);
  const auto rowOf = [&](const Ranked& entry) {
    if (!isCorps) return playerRow(p.world, entry);
    // Rows of both kinds have the wealth in value and the score in value1, although corps are
    // ranked by the latter. A player without a corps asks with id 0, for which wealthOf would add
    // up the bases of all who have none.
    return RankData{.id = entry.id,
                    .rank = entry.rank,
                    .name = nameOfCorps(p.world, entry.id),
                    .value = entry.id == 0 ? 0 : wealthOf(p.world, entry.id),
                    .value1 = entry.score};
  };
  const auto ownId = isCorps ? p.role.junTuanId : p.id;
  // The player's own row is always part of the answer, whichever page is asked for.
  WarlordRankRsp answer{.rankType = m.rankType,
                        .page = m.page <= 1 ? 0 : m.page,
                        .selfRank = rowOf({ownId, board.scoreOf(ownId), board.rankOf(ownId)})};
  for (const auto& entry : board.page(m.page, rankPageSize))
    answer.rankList.push_back(rowOf(entry));
  return answer;
}

const Feature warlordRanks([] {
  scoresForCorps(warlordEvent, scores);
  answer<WarlordRankReq>([](Player& p, auto& m) { return rankingOf(p, m); });
  answer<WarlordIsTopTenReq>([](Player& p, auto& m) {
    const auto rank = warlordBoard(p.world, WarlordRank::Players).rankOf(m.roleId);
    // The request can name any role, so the right to see the tile is checked here again and not
    // taken from an earlier list.
    const auto pos = rank > 0 && isExposed(p.world, rank, m.roleId)
                         ? basePos(look(p.world, m.roleId), CrossServerMap)
                         : std::nullopt;
    if (!pos) refuse(Code::WarlordNotTopTen);
    return WarlordIsTopTenRsp{*pos};
  });
});

}  // namespace

Board warlordBoard(const World& world, WarlordRank rank) {
  if (rank == WarlordRank::Corps) return corpsRanks(world, warlordEvent);
  std::vector<Ranked> entries;
  for (const auto id : warlords(world)) entries.push_back({id, warlordBase(world, id).wealth()});
  return boardOf(std::move(entries));
}

void showRichest(World& world) {
  const auto board = warlordBoard(world, WarlordRank::Players);
  for (const auto& [id, wealth, rank] : board.entries) {
    const bool isOne = isExposed(world, rank, id);
    // Only a change is told, so this can be called after every raid. When the fighting is over
    // nobody is exposed, and the next call takes the mark from those who still have it.
    if (!isHuman(id) || warlordBase(world, id).isExposed == isOne) continue;
    Player p(world, id);
    changeWarlordBase(p).isExposed = isOne;
    p.push(WarlordPunishNotify{isOne});
  }
}

// Among stand-ins the lead changes too often to be news.
void tellOfLeader(World& world, RoleId former) {
  // Needs at least one base on the board.
  const Ranked leader = warlordBoard(world, WarlordRank::Players).entries.front();
  if (leader.id == former || (!isHuman(leader.id) && !isHuman(former))) return;
  const KfzShowTipNotify news{KfzShowTipNotify::NewLeader,
                              {roleAt(world, leader.id).jueSeMing, std::to_string(leader.score)}};
  for (const auto id : warlords(world)) tell(world, id, news);
}

}  // namespace server
