/*
 * Runs one event as several rankings of players, one per gathered resource, each with its own
 * goals, board and rank reward. Updates note when scores were reached, and the detail builds a
 * goal row and a rank row per resource, whose statuses the claims then go by. When the claim stage
 * begins, the present board of each resource is awarded, and gatherers answers from that board
 * afterwards.
 */
#include "kite/rule/activity/rank/gathering.h"
#include "kite/rule/bands.h"
#include "server/activity/claims.h"
#include "server/activity/ranks.h"
#include "server/answer.h"

namespace server {
namespace {

Board gatherers(const World& world, std::int32_t resource) {
  if (const Board* final = awarded(world, gatheringRace, resource)) return *final;
  return boardFor(world, gatheringRace, gatheringRanks(resource));
}

// Resources are numbered from 1. The number comes from the client, so this has to run before it
// picks a ranking or a row.
void requireResource(std::int32_t resource) {
  if (resource < 1 || resource > gatheredResources) refuse(Code::Impossible);
}

// An empty result means that the rank earns nothing; showRanking relies on this to leave the row
// without a claim.
std::vector<ItemCount> rankReward(const Run& run, std::int32_t resource, std::int32_t rank) {
  const auto bands = bandsOf(run.state, gatheringRanks(resource));
  const auto* band = bandOf(bands, rank, &Band::ranks);
  return band ? band->reward : std::vector<ItemCount>();
}

// The status of a resource's row is the number of its goals that can be claimed.
void showGoals(Run& run, std::int32_t resource) {
  ActDetailRow& row = run.state.put(resource);
  row.value = run.count(gatheringRanks(resource).counts);
  for (const Goal& goal : gatheringGoals(run.state, resource)) {
    // A goal already taken stays claimed whatever the count. With needs of 10, 20 and 30, a count
    // of 25 and the first one taken, the statuses are claimed, claimable and unmet, and row.status
    // becomes 1.
    const auto status = run.taken(goal.key) > 0  ? ActClaimed
                        : row.value >= goal.need ? ActClaimable
                                                 : ActUnmet;
    row.subStatus.push_back(status);
    row.status += status == ActClaimable;
  }
  run.state.icon.num += row.status;
}

void showRanking(Run& run, std::int32_t resource) {
  // During play the board is built just for the page. Once play is over the row is needed at other
  // times too, since it carries the status of the reward.
  if (run.isPlayed() && !run.isForPage()) return;
  const World& world = run.p.world;
  const Board all = gatherers(world, resource);
  ActDetailRow& row = run.state.putRankRow(resource);
  row.value = all.rankOf(run.p.id);
  if (!all.entries.empty()) row.value1 = rankRowOf(world, all.entries.front(), false).name;
  if (hasClaimed(world, run.p.id, run.id, resource)) {
    row.status = ActClaimed;
  } else if (!run.isPlayed() && !rankReward(run, resource, std::int32_t(row.value)).empty()) {
    row.status = ActClaimable;
    ++run.state.icon.num;
  }
}

// noteScore keeps its numbers under names that contain the subject of the ranking, so the
// resources need a call each.
void noteScores(Run& run) {
  for (std::int32_t resource = 1; resource <= gatheredResources; ++resource)
    noteScore(run, gatheringRanks(resource));
}

void showResources(Run& run) {
  for (std::int32_t resource = 1; resource <= gatheredResources; ++resource) {
    showGoals(run, resource);
    showRanking(run, resource);
  }
}

bool claimForResource(Run& run, const ActRewardDrawReq& request, ActRewardDrawRsp& answer) {
  const auto resource = request.index;
  requireResource(resource);
  if (request.type == rankRewardClaim) {
    // Reads the rank row that showRanking has put into the state, so the detail must have been
    // built before a claim.
    const auto status = run.state.findRankRow(resource)->status;
    if (status == ActClaimed) refuse(Code::ActivityClaimed);
    if (status != ActClaimable) refuse(Code::ActivityGoalUnmet);
    run.give(rankReward(run, resource, claimRank(run.p, run.id, resource)));
    answer.info = {.index = resource, .status = ActClaimed};
    return true;
  }
  for (const Goal& goal : gatheringGoals(run.state, resource))
    if (goal.subIndex == request.subIndex) return claimGoal(run, goal), true;
  refuse(Code::Impossible);
}

// Leaves nothing behind when the run ends: for each resource it names the goals first, by their
// subIndex, and then the rank reward, which has no subIndex and is told apart by its type.
void claimAllResources(Run& run) {
  std::vector<NamedClaim> claims;
  for (std::int32_t resource = 1; resource <= gatheredResources; ++resource) {
    for (const Goal& goal : gatheringGoals(run.state, resource))
      claims.push_back({resource, goal.subIndex});
    claims.push_back({resource, 0, rankRewardClaim});
  }
  byClaims(std::move(claims))(run);
}

void listGatherers(Run& run, const ActTopRankReq& request, ActTopRankRsp& answer) {
  requireResource(request.index);
  fillRanking(run, gatheringRanks(request.index), gatherers(run.p.world, request.index), answer);
}

const RulesRow gathering(gatheringRace, {.update = noteScores,
                                         .detail = showResources,
                                         .claim = claimForResource,
                                         .ends = claimAllResources,
                                         .ranking = listGatherers});

const Feature finalRanks([] {
  onStage(gatheringRace, [](World& world, const Stage& stage) {
    if (stage.state != ClaimStage) return;
    // Each board is stored under its resource as well as the event, the same pair by which
    // gatherers looks it up.
    for (std::int32_t resource = 1; resource <= gatheredResources; ++resource)
      award(world, gatheringRace, boardFor(world, gatheringRace, gatheringRanks(resource)),
            resource);
  });
});

}  // namespace
}  // namespace server
