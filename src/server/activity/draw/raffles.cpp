#include "server/activity/draw/raffles.h"

#include "kite/core/random.h"
#include "kite/rule/activity/draw/raffles.h"
#include "server/activity/claims.h"
#include "server/answer.h"
#include "server/names.h"
#include "server/pay.h"
#include "server/service/mail.h"
#include "server/stand_ins.h"

namespace server {
namespace {

constexpr std::int32_t boxRaffle = 12097, raffleMail = 12096, boxMail = 12097;

struct RaffleEntries {
  std::vector<RoleId> players;
  // Empty until the draw; drawWinner takes a filled name as a sign that it is done.
  std::string winner;
};

// Half of the stand-ins enter in the course of the raffle, enough for its best prize.
std::size_t standInEntries(const World& world, std::int32_t actId) {
  const auto icon = iconOf(world, actId).value_or(ActIconInfo());
  const double length = std::max(double(icon.time2 - icon.time1), 1.0);
  const double part = std::clamp((world.now - double(icon.time1)) / length, 0.0, 1.0);
  return std::size_t(double(standIns(world).size()) / 2 * part);
}

std::int64_t entriesOf(const World& world, std::int32_t actId) {
  return std::int64_t(readRun<RaffleEntries>(world, actId).players.size() +
                      standInEntries(world, actId));
}

void showRaffle(Run& run) {
  const World& world = run.p.world;
  const auto ticket = run.state.cell("itemid").id();
  run.state.setParam(enteredIn, run.taken(raffleRow));
  run.state.setParam(entriesIn, entriesOf(world, run.id));
  run.state.put(ticket).value = owned(run.p, NeedKind::Item, ticket);
  run.state.put(raffleRow).value1 = nameToday(world, readRun<RaffleEntries>(world, run.id).winner);
  run.state.icon.num += run.isPlayed() && canEnter(run.state);
}

// Leaves the price to its callers. The mark in the player's run blocks a second entry and is set
// before the id joins the shared list.
void enter(Run& run) {
  if (!run.isPlayed()) refuse(Code::ActivityPlayOver);
  if (run.taken(raffleRow) > 0) refuse(Code::ActivityClaimed);
  run.markTaken(raffleRow);
  ofRun<RaffleEntries>(run.p.world, run.id).players.push_back(run.p.id);
  tellActivities(run.p.world);  // the prize grows for everyone
}

bool enterWithTicket(Run& run, const ActRewardDrawReq& request, ActRewardDrawRsp&) {
  if (request.index != raffleRow) return false;
  // Entering first means that a refused entry costs no ticket.
  enter(run);
  run.take({{run.state.cell("itemid").id(), 1}});
  return true;
}

// Whoever has a ticket to claim when the raffle closes takes part with it. Tickets in the bag wait
// there for the next one.
void enterWithUnclaimedTicket(Run& run) {
  // Returns quietly where enter would refuse, as an earlier entry is no error here.
  if (run.taken(raffleRow) > 0) return;
  const auto ticket = run.state.cell("itemid").id();
  for (const Part& part : run.activity.parts) {
    for (Goal& goal : part.goals ? goalsOf(run.state, *part.goals) : std::vector<Goal>()) {
      const auto found = std::ranges::find(goal.reward, ticket, &ItemCount::id);
      if (goal.status != ActClaimable || found == goal.reward.end()) continue;
      // Only one ticket is used up: of 3 in the reward, 2 stay for claimGoal to pay, while a
      // single one is removed from the reward altogether.
      if (--found->count == 0) goal.reward.erase(found);
      claimGoal(run, goal);
      return enter(run);
    }
  }
}

void drawWinner(World& world, EventId event) {
  auto& entries = ofRun<RaffleEntries>(world, event);
  const auto others = standIns(world);
  const auto count = std::ssize(entries.players), all = entriesOf(world, event);
  if (all == 0 || !entries.winner.empty()) return;
  const auto place = random(0, all - 1);
  const RoleId winner = place < count ? entries.players[std::size_t(place)]
                                      : others[std::size_t(random(0, std::ssize(others) - 1))];
  entries.winner = roleAt(world, winner).jueSeMing;
  const ActivityState state = stateOf(world, event);
  sendMail(world, winner,
           {.cfgId = raffleMail, .items = {rafflePrize(state, prizeReached(state, all))}});
}

bool enterForBox(Run& run, const ActRewardDrawReq& request, ActRewardDrawRsp&) {
  if (request.index != raffleRow) return false;
  if (boxReached(run.state, run.state.param(raffleGoldIn)) == 0) refuse(Code::ActivityGoalUnmet);
  enter(run);
  return true;
}

void sendBoxes(World& world) {
  const ActivityState state = stateOf(world, boxRaffle);
  const auto boxes = state.series("Act_12097Cfg:reward_");
  for (RoleId id : readRun<RaffleEntries>(world, boxRaffle).players) {
    // Gold is counted now and not at entry, so what was spent after entering still counts.
    const auto gold = countOf(world, id, state.icon, during(Deed::Spent, GameDef::ITEM_GOLD));
    // Box 3 lies at position 2. A result of 0 is lifted to 1, so the position never falls below 0
    // and the first box is the least.
    const auto box = std::size_t(std::max(boxReached(state, gold), 1)) - 1;
    if (box < boxes.size()) sendMail(world, id, {.cfgId = boxMail, .items = boxes[box].items()});
  }
}

const RulesRow server(12096, raffleRules());
const RulesRow treasury(12140, raffleRules());
const RulesRow boxes(boxRaffle, {.detail =
                                     [](Run& run) {
                                       run.state.setParam(enteredIn, run.taken(raffleRow));
                                       run.state.icon.num +=
                                           run.isPlayed() && canEnterForBox(run.state);
                                     },
                                 .claim = enterForBox,
                                 .playEnds = byClaims({{raffleRow}})});

const Feature winners([] {
  onAnyStage([](World& world, EventId event, const Stage& stage) {
    const auto* activity = findActivity(event);
    if (stage.state != ClaimStage || !activity) return;
    if (isRaffle(*activity)) drawWinner(world, event);
    if (event == boxRaffle) sendBoxes(world);
  });
});

}  // namespace

ActivityRules raffleRules() {
  return {.detail = showRaffle, .claim = enterWithTicket, .playEnds = enterWithUnclaimedTicket};
}

}  // namespace server
