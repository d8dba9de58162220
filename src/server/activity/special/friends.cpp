/*
 * Binds the player to mutual friends and turns cheering and merit into points for rewards.
 * bindFriends fills the list "friends", in which a friend's position is the slot number used
 * everywhere else. showFriends writes a row for each slot, the points and the rewards already
 * taken, and countFriend reads those rows. claimOwn takes a low index as a cheer for a slot and a
 * high one as an exchange of points.
 */
#include "kite/rule/activity/special/friends.h"

#include "kite/rule/activity/special/ids.h"
#include "server/activity/claims.h"
#include "server/activity/ranks.h"
#include "server/answer.h"
#include "server/corps/corps.h"
#include "server/days.h"
#include "server/service/friends.h"
#include "server/stand_ins.h"

// Friends who are active together. Who follows the player and is followed takes part, in the order
// in which they became friends, and stays until the end.
namespace server {
namespace {

using namespace GameDef;

// Stand-ins leave their place to players, but not to those who haven't been seen for a week.
bool givesWay(const World& world, RoleId id) {
  return isStandIn(id) || double(awaySeconds(world, id)) > 7 * secondsOfDay;
}

void bindFriends(Run& run) {
  // Friends are only appended, because the daily cheer counters are named by slot: moving a friend
  // would pass on another's count.
  auto bound = run.list("friends");
  if (std::ssize(bound) >= mostBoundFriends || !run.isPlayed()) return;
  std::vector<std::tuple<bool, std::int64_t, RoleId>> waiting;
  for (const auto& [id, since] : run.p.read<Contacts>().follows)
    if (std::ranges::count(bound, id) == 0 && follows(look(run.p.world, id), run.p.id))
      waiting.emplace_back(givesWay(run.p.world, id), since, id);
  // Sorts by the fields in turn: those who don't give way come first, as false is less than true,
  // then the earliest since, then the lower id.
  std::ranges::sort(waiting);
  for (const auto& [isLater, since, id] : waiting)
    if (std::ssize(bound) < mostBoundFriends) bound.push_back(id);
  run.setList("friends", bound);
}

std::int64_t activenessOf(const Run& run, RoleId id) {
  constexpr std::int64_t ofLogin = 10, paceOfStandIns = 140;
  const World& world = run.p.world;
  const auto& icon = run.state.icon;
  if (isStandIn(id)) return ofLogin + pacedScore(world, look(world, id), icon, paceOfStandIns);
  return ofLogin * countOf(world, id, icon, during(Deed::LoginDay)) +
         countOf(world, id, icon, during(Deed::Fought));
}

std::string cheersFor(std::int64_t slot) { return "cheers" + std::to_string(slot); }

// Points come from cheering friends on, and from the player's own merit.
std::int64_t pointsEarned(Run& run) {
  std::int64_t points = run.number("cheered") * run.state.cell("jifenGet2")[1].number();
  const auto merit = run.count(during(Deed::MeritEarned));
  // All tiers reached add up: with 5 points at 100 merit and 10 at 300, a merit of 350 gives 15.
  for (Cell tier : run.state.cell("jifenGet").entries())
    if (merit >= tier[1].number()) points += tier[2].number();
  return points;
}

void showFriends(Run& run) {
  for (std::int32_t slot = 0; const RoleId id : run.list("friends")) {
    ActDetailRow& row = run.state.put(++slot);
    row.value = activenessOf(run, id);
    row.value1 = roleAt(run.p.world, id).jueSeMing;
    row.value2 = std::to_string(run.numberToday(cheersFor(slot)));
  }
  const auto earned = pointsEarned(run);
  run.state.setParam(allPointsIn, earned);
  // An exchange lowers only this balance; the total above stays as earned.
  run.state.setParam(pointsIn, earned - run.number("spent"));
  for (const Goal& reward : pointGoals(run.state))
    if (run.taken(reward.key) > 0) run.state.put(reward.key).status = ActClaimed;
}

std::optional<std::int64_t> countFriend(Run& run, const std::string& name) {
  if (!name.starts_with("friend")) return {};
  // "friend3" reads the value of row 3, which showFriends must have written before.
  return run.state.value(std::stoi(name.substr(6)));
}

void cheer(Run& run, std::int32_t slot) {
  if (!run.state.find(slot)) refuse(Code::Impossible);
  if (run.numberToday(cheersFor(slot)) >= run.state.cell("jifenGet2")[2].number())
    refuse(Code::ActivityClaimed);
  // The counter of the slot serves the daily limit for that friend, while "cheered" adds up over
  // the run and is what pointsEarned pays for.
  run.add(cheersFor(slot));
  run.add("cheered");
}

void exchange(Run& run, std::int32_t key) {
  for (const Goal& reward : pointGoals(run.state)) {
    if (reward.key != key) continue;
    claimGoal(run, reward);
    // Comes after claimGoal, so that a claim refused there costs no points.
    return run.add("spent", reward.need);
  }
  refuse(Code::ActivityLocked);
}

// From 1 to mostBoundFriends the index is a slot, and above pointRewards it is the key of a
// reward. Any other index returns false, as not handled here.
bool claimOwn(Run& run, const ActRewardDrawReq& request, ActRewardDrawRsp&) {
  const bool isFriend = request.index >= 1 && request.index <= mostBoundFriends;
  if (isFriend) cheer(run, request.index);
  if (request.index > pointRewards) exchange(run, request.index);
  return isFriend || request.index > pointRewards;
}

const RulesRow friends(YYHD_ACT_12128_ID, {.update = bindFriends,
                                           .count = countFriend,
                                           .prepare = showFriends,
                                           .claim = claimOwn});

}  // namespace
}  // namespace server
