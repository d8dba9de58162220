#include "server/activity/ranks.h"

#include "kite/message/corps/corps.h"
#include "kite/rule/bands.h"
#include "kite/rule/role/role.h"
#include "server/answer.h"
#include "server/stand_ins.h"

namespace server {
namespace {

// Stand-in players do no deeds; what they score follows from their level and the time.
std::int64_t scoreOf(const World& world, const State& role, const ActIconInfo& icon,
                     const Ranks& ranks) {
  const bool isOwned =
      ranks.counts.span != Count::Span::Own && isReadFromState(ranks.counts.measure.what);
  if (isOwned || !isStandIn(role.roleId)) return countOf(world, role.roleId, icon, ranks.counts);
  const double seconds = std::min(world.now, double(icon.time2)) - double(icon.time1);
  return pacedScore(role, icon.id, seconds, double(ranks.pace));
}

Board presentBoard(const World& world, std::int32_t actId) {
  if (const auto& own = rulesOf(actId).board) return own(world);
  const ActivityState state{.icon = iconOf(world, actId).value_or(ActIconInfo())};
  const auto* ranks = state.activity().ranks();
  if (!ranks) return {};
  const auto least = std::max<std::int64_t>(state.common().wuziban, 1);
  Board players = board(
      world, onServer(),
      [&](const State& role) { return scoreOf(world, role, state.icon, *ranks); },
      ranks->isOfCorps ? 1 : least);
  if (!ranks->isOfCorps) return players;
  std::map<std::int64_t, std::int64_t> sums;
  for (const Ranked& member : players.entries)
    if (const auto corps = look(world, member.id).get<Role>().junTuanId)
      sums[corps] += member.score;
  std::vector<Ranked> entries;
  for (const auto& [corps, sum] : sums) entries.push_back({corps, sum});
  return boardOf(std::move(entries), least);
}

const Band* bandFor(const std::vector<Band>& bands, std::int32_t rank) {
  return bandOf(bands, rank, &Band::ranks);
}

const Feature races([] {
  onAnyStage([](World& world, EventId event, const Stage& stage) {
    const auto* activity = findActivity(event);
    if (stage.state == ClaimStage && activity && (activity->ranks() || rulesOf(event).board))
      award(world, event, presentBoard(world, event));
  });
  answer<ActTopRankReq>([](Player& p, auto& m) {
    constexpr std::int64_t listed = 50;
    Run run(p, m.id);
    ActTopRankRsp answer{m.id};
    if (const auto* ranks = run.activity.ranks()) {
      const Board all = standingsOf(p.world, m.id);
      for (const Ranked& entry : all.page(1, listed))
        answer.rankList.push_back(rankRowOf(p.world, entry, ranks->isOfCorps));
      const auto self = rankedIdOf(p, *ranks);
      const auto rank = all.rankOf(self);
      const auto score =
          rank != 0 || ranks->isOfCorps ? all.scoreOf(self) : run.count(ranks->counts);
      answer.selfRank = rankRowOf(p.world, {self, score, rank}, ranks->isOfCorps);
    }
    if (run.rules.ranking) run.rules.ranking(run, m, answer);
    return answer;
  });
});

}  // namespace

Board standingsOf(const World& world, std::int32_t actId) {
  const Board* final = awarded(world, actId);
  return final ? *final : presentBoard(world, actId);
}

std::int64_t rankedIdOf(const Player& p, const Ranks& ranks) {
  return ranks.isOfCorps ? p.role.junTuanId : p.id;
}

// A corps is told with the level of its best member, and the power of them all.
RankData rankRowOf(const World& world, const Ranked& entry, bool isOfCorps) {
  RankData row{.id = entry.id, .rank = entry.rank, .value1 = entry.score};
  const auto addRole = [&](const Role& role) {
    row.name = isOfCorps ? role.junTuan : role.jueSeMing;
    row.level = std::max(row.level, std::int32_t(levelOf(role)));
    row.value += role.zhanDouLi;
    row.value2 = role.junTuan;
  };
  if (!isOfCorps) {
    if (const auto* role = findRole(world, entry.id)) addRole(role->get<Role>());
    return row;
  }
  for (const auto& [id, role] : world.roles)
    if (entry.id != 0 && role.get<Role>().junTuanId == entry.id) addRole(role.get<Role>());
  return row;
}

void readRanks(Run& run, const Ranks& ranks) {
  const World& world = run.p.world;
  const bool isFinal = awarded(world, run.id) != nullptr;
  const auto self = rankedIdOf(run.p, ranks);
  const auto rank = isFinal || ranks.rankIn != 0 ? standingsOf(world, run.id).rankOf(self) : 0;
  run.state.setParam(ranks.rankIn, rank);
  if (ranks.scoreIn != 0) run.state.setParam(ranks.scoreIn, run.count(ranks.counts));
  if (ranks.claimKey == 0) return;
  const auto key = ranks.stateKey != 0 ? ranks.stateKey : ranks.claimKey;
  ActDetailRow& row = ranks.isInRankRows ? run.state.putRankRow(key) : run.state.put(key);
  row.value = rank;
  row.status = hasClaimed(world, run.p.id, run.id)                   ? ActClaimed
               : isFinal && bandFor(bandsOf(run.state, ranks), rank) ? ActClaimable
                                                                     : ActUnmet;
}

void claimRankReward(Run& run, const Ranks& ranks) {
  const auto status = rankRewardStatus(run.state, ranks);
  if (status == ActClaimed) refuse(Code::ActivityClaimed);
  if (status != ActClaimable) refuse(Code::ActivityGoalUnmet);
  const auto bands = bandsOf(run.state, ranks);
  const auto* band = bandFor(bands, claimRank(run.p, run.id, 0, rankedIdOf(run.p, ranks)));
  if (!band) refuse(Code::ActivityGoalUnmet);
  const bool isChief = run.p.role.junTuanPos == GameDef::CORPS_POS_1;
  run.give(isChief && !band->chiefReward.empty() ? band->chiefReward : band->reward);
}

}  // namespace server
