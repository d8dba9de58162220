/*
 * Supplies the counts behind the reward rows of three competitive events and names the leader in
 * two of them. A row's `kind_` column selects between a plain deed count, the player's score, and
 * results of the final ranking. Ranking results stay 0 until there is an awarded board.
 */
#include "kite/rule/activity/task/goals.h"
#include "server/activity/ranks.h"
#include "server/answer.h"

// The rows that ask for a rank are decided when play is over.
namespace server {
namespace {

using namespace GameDef;

bool isInBestCorps(const Run& run, const Board& final) {
  const auto own = corpsInRace(run.p.world, run.id, run.p.id);
  const bool isOfCorps = run.activity.ranks()->isOfCorps;
  // If the event ranks corps, the final board already does so; otherwise a separate corps ranking
  // is needed. First place alone is not enough, as the player must also share in the prize.
  return (isOfCorps ? final : corpsRanks(run.p.world, run.id)).rankOf(own) == 1 &&
         sharesInCorpsPrize(run.p.world, run.id, run.p.id);
}

std::optional<std::int64_t> resultOf(Run& run, const std::string& key) {
  const Cell asked = run.state.row()["kind_" + key];
  // A list names a deed and its subject, counted directly without any ranking.
  if (asked.isList()) return run.count(during(asked[1].text(), asked[2].id()));
  const auto& kind = asked.text();
  const auto score = run.count(run.activity.ranks()->counts);
  if (kind == "score") return score;
  const Board* final = awarded(run.p.world, run.id);
  // A player without a score gets 0 even if the corps came first.
  if (!final || score == 0) return 0;
  if (kind == "corps") return isInBestCorps(run, *final);
  const Cell band = run.state.row()["condition_" + key];
  const auto rank = final->rankOf(run.p.id);
  // Yields 1 or 0, both ends included: for a band of 2 to 10, rank 10 gives 1 and rank 11 gives 0.
  return rank >= band[1].number() && rank <= band[2].number();
}

// Until play is over, it is whoever leads.
void nameWinner(Run& run) {
  const Board standings = standingsOf(run.p.world, run.id);
  if (standings.entries.empty()) return;
  run.state.put(winnerRow).value1 =
      rankRowOf(run.p.world, standings.entries.front(), run.activity.ranks()->isOfCorps).name;
}

const RulesRow worldBoss(YYHD_BOSS_REWARDS, {.count = resultOf, .detail = nameWinner});
const RulesRow corpsWar(YYHD_CORPS_WAR_REWARDS, {.count = resultOf, .detail = nameWinner});
const RulesRow cityWar(YYHD_MERIT_REWARDS, {.count = resultOf});

}  // namespace
}  // namespace server
