/*
 * Runs a turntable that takes gold for a turn and gives back a drawn multiple of it. The player's
 * progress counts the turns made, and the next number selects the price, the condition and the
 * multiples. makeTurn checks the condition, draws, pays and counts, then puts a record into the
 * list that the activity keeps for the whole world. showTurn reads the same counter and list, and
 * fills a short list up with invented records.
 */
#include "kite/rule/activity/draw/turntable.h"

#include "kite/rule/service/vip.h"
#include "server/activity/draws.h"
#include "server/answer.h"
#include "server/bag/bag.h"
#include "server/names.h"
#include "server/stand_ins.h"

namespace server {
namespace {

constexpr std::size_t recordsShown = 9;

struct TurntableRecords {
  std::vector<ActDetailRow> latest;  // the newest first
};

std::int64_t turnsMade(const Player& p) {
  // Read from the stored progress, since isOpenTo has a player but no Run. Without the counter, no
  // turn has been made.
  const auto& numbers = readRun<ActivityProgress>(p.world, p.id, YYHD_TURNTABLE).numbers;
  const auto found = numbers.find("turns");
  return found == numbers.end() ? 0 : found->second.count;
}

bool isUnlocked(Run& run, const Turn& turn) {
  if (turn.condition == Turn::VipLevel)  // a free trial doesn't count
    return earnedVipLevel(run.p.role.vipExp) >= turn.value;
  // A turn with neither condition, such as Turn::None, stays locked.
  return turn.condition == Turn::Recharge && run.count(during(Deed::Purchased)) >= turn.value;
}

// The multiple counts ten-thousandths: a price of 300 at 15000 returns 300 * 15000 / 10000 = 450
// gold. Fractions are dropped.
ActDetailRow recordOf(std::string name, std::int64_t multiple, std::int64_t price) {
  return {.index = std::int32_t(multiple),
          .status = std::int32_t(price * multiple / 10000),
          .value1 = std::move(name)};
}

// Until players have turned it, stand-ins are said to have done so.
std::vector<ActDetailRow> recordsOf(const Run& run) {
  const World& world = run.p.world;
  auto records = readRun<TurntableRecords>(world, run.id).latest;
  for (auto& record : records) record.value1 = nameToday(world, record.value1);
  const auto others = standIns(world);
  for (std::size_t i = 0; !others.empty() && records.size() < recordsShown; ++i) {
    const auto turn = std::int64_t(2 + i % 2);
    std::vector<Prize> possible = multiplesOf(run.state, turn);
    std::erase_if(possible, [](auto& multiple) { return multiple.weight == 0; });
    if (possible.empty()) break;
    const auto& name = roleAt(world, others[(i * 31 + 7) % others.size()]).jueSeMing;
    records.push_back(recordOf(name, possible[i * 5 % possible.size()].item.count,
                               turnOf(run.state, turn).price));
  }
  return records;
}

void showTurn(Run& run) {
  const auto number = turnsMade(run.p) + 1;
  run.state.detail.param1 = isUnlocked(run, turnOf(run.state, number));
  run.state.detail.param2 = number;
  run.state.detail.detailList = recordsOf(run);
}

bool makeTurn(Run& run, const ActRewardDrawReq&, ActRewardDrawRsp& answer) {
  // Fixed before the counter grows, so that number + 1 still means the next turn at the end.
  const auto number = turnsMade(run.p) + 1;
  const Turn turn = turnOf(run.state, number);
  if (!isUnlocked(run, turn)) refuse(Code::ActivityLocked);
  const auto multiples = multiplesOf(run.state, number);
  const auto place = pickPrize(multiples);
  noteReturned(run.p, GameDef::ITEM_GOLD, turn.price);
  run.takeGold(turn.price);
  answer.index = std::int32_t(place) + 1;
  answer.info = recordOf(run.p.role.jueSeMing, multiples[place].item.count, turn.price);
  run.give({{GameDef::ITEM_GOLD, answer.info.status}});
  run.add("turns");
  answer.subIndex = std::int32_t(number) + 1;
  answer.rewardStatus = isUnlocked(run, turnOf(run.state, number + 1));

  auto& latest = ofRun<TurntableRecords>(run.p.world, run.id).latest;
  latest.insert(latest.begin(), answer.info);
  if (latest.size() > recordsShown) latest.pop_back();
  return true;
}

// The turntable closes for a player who has made all turns.
const RulesRow turntable(YYHD_TURNTABLE,
                         {.isOpenTo =
                              [](const Player& p) {
                                // The turn after the last one has no condition, and that closes
                                // the activity.
                                const ActivityState state = stateOf(p.world, YYHD_TURNTABLE);
                                return turnOf(state, turnsMade(p) + 1).condition != Turn::None;
                              },
                          .detail = showTurn,
                          .claim = makeTurn,
                          .isSilentAfterClaim = true});

}  // namespace
}  // namespace server
