#include "kite/core/random.h"
#include "kite/message/activity/services.h"
#include "kite/rule/activity/recharge/tiers.h"
#include "server/activity/claims.h"
#include "server/answer.h"
#include "server/names.h"
#include "server/service/store.h"
#include "server/stand_ins.h"

// Recharges from which other players get something too.
namespace server {
namespace {

using namespace GameDef;

bool isPlayed(const Player& p, std::int32_t actId) {
  return runsFor(p, actId) && stageOf(p.world, actId).state == PlayStage;
}

template <class T>
const T* anyOf(const std::vector<T>& all) {
  // Null for an empty list, which callers must rule out first. The pointer leads into the caller's
  // vector, so that has to outlive it.
  return all.empty() ? nullptr : &all[std::size_t(random(0, std::ssize(all) - 1))];
}

const std::string& nameOf(const World& world, RoleId id) { return roleAt(world, id).jueSeMing; }

// Shared fortune: a purchase earns the box of its tier, and a gift for each corps member.

struct Blessings {
  std::vector<ActBlessReward> waiting;
  // Only counts up, so the index of a collected blessing is not given out again in the same run.
  std::int32_t lastIndex = 0;
};

std::vector<ActBlessReward> blessingsOf(const Player& p) {
  // This is a copy: expired blessings are missing from the result, but leave the stored list only
  // when bless or collectBlessings writes it back.
  auto all = readRun<Blessings>(p.world, p.id, YYHD_SHARE_GIFT_ID).waiting;
  std::erase_if(all, [&](auto& blessing) { return double(blessing.time) <= p.world.now; });
  for (auto& blessing : all) blessing.name = nameToday(p.world, blessing.name);
  return all;
}

void bless(Player& receiver, const std::string& giver, Cell tier) {
  constexpr std::size_t mostWaiting = 50;
  Run run(receiver, YYHD_SHARE_GIFT_ID);
  auto waiting = blessingsOf(receiver);
  // A full list turns the new blessing away instead of pushing out an older one. Expired ones take
  // up no room, since blessingsOf has left them out.
  if (waiting.size() >= mostWaiting) return;
  auto& blessings = ofRun<Blessings>(receiver, run.id);
  // A blessing lasts a day, or less if the run's `time3` comes first: given five hours before
  // that, it lasts five hours.
  const double end = std::min(receiver.world.now + secondsOfDay, double(run.state.icon.time3));
  waiting.push_back({++blessings.lastIndex, {}, giver, std::int64_t(end)});
  for (const auto& [itemId, count] : tier["share"].items())
    waiting.back().items.push_back({itemId, count});
  blessings.waiting = std::move(waiting);
  // The negated index gives each blessing a reminder key of its own, apart from the positive ones
  // that are built from an activity's id.
  receiver.later(end - receiver.world.now, "activityReminder", -blessings.lastIndex);
}

void shareFortune(Player& p, std::int32_t price) {
  constexpr std::int64_t goldOfCredit = 10;
  if (!isPlayed(p, YYHD_SHARE_GIFT_ID)) return;
  Run run(p, YYHD_SHARE_GIFT_ID);
  const auto tiers = run.state.rows();  // the highest comes first
  // A price of 6 is compared as 60, so of tiers at 300, 100 and 50 the last is the first to fit.
  // With the lowest first, a large purchase would get the smallest tier.
  const auto tier = std::ranges::find_if(
      tiers, [&](Cell row) { return row["pronum"].number() <= price * goldOfCredit; });
  if (tier == tiers.end()) return;
  run.give((*tier)["propreward"].items());
  // The members are gathered first and blessed afterwards, so that the walk over the roles is
  // finished before their state changes.
  std::vector<RoleId> members;
  for (const auto& [id, role] : p.world.roles) {
    // A corps id of 0 means no corps; without that test all players without one would count as
    // each other's members.
    if (id != p.id && !isStandIn(id) && p.role.junTuanId != 0 &&
        role.get<Role>().junTuanId == p.role.junTuanId)
      members.push_back(id);
  }
  for (auto id : members) {
    Player member(p.world, id);
    bless(member, p.role.jueSeMing, *tier);
  }
}

void standInSharesFortune(Player& human) {
  if (!isPlayed(human, YYHD_SHARE_GIFT_ID) || human.role.junTuanId == 0) return;
  auto members = standIns(human.world);
  std::erase_if(members, [&](RoleId id) {
    return roleAt(human.world, id).junTuanId != human.role.junTuanId;
  });
  const auto tiers = Run(human, YYHD_SHARE_GIFT_ID).state.rows();
  // Both lists are checked because anyOf gives null for an empty one. No purchase stands behind
  // this blessing, so its tier is drawn at random.
  if (!members.empty() && !tiers.empty())
    bless(human, nameOf(human.world, *anyOf(members)), *anyOf(tiers));
}

ActBlessRewardDrawRsp collectBlessings(Player& p, const ActBlessRewardDrawReq& request) {
  Run run(p, YYHD_SHARE_GIFT_ID);
  std::vector<ActBlessReward> left;
  for (auto& blessing : blessingsOf(p)) {
    // The loop runs over what waits, not over the request, so an unknown index is ignored and a
    // repeated one pays once.
    if (std::ranges::count(request.indexList, blessing.index) == 0) {
      left.push_back(std::move(blessing));
      continue;
    }
    for (const auto& [itemId, count] : blessing.items) run.give({{itemId, count}});
  }
  // Drops the collected blessings and the expired ones together.
  ofRun<Blessings>(p, run.id).waiting = std::move(left);
  return {};
}

const RulesRow fortune(
    YYHD_SHARE_GIFT_ID,
    {.detail = [](Run& run) { run.state.icon.num = std::int32_t(blessingsOf(run.p).size()); },
     .ends =
         [](Run& run) {
           for (const auto& blessing : blessingsOf(run.p))
             for (const auto& [itemId, count] : blessing.items) run.give({{itemId, count}});
         }});

// Red envelopes: every so much recharged gold puts an envelope out for all players. Each can open
// it once, from the daily opening hour on, and only so many a day.

struct Envelope {  // the latest
  // Goes up by one with each envelope; 0 means that none has been put out yet.
  std::int64_t number = 0;
  double givenAt = 0;
  std::string giver;
};
// Those of players wait until everybody has opened them. One of a stand-in gives way to the next.
struct WaitingEnvelopes {
  std::vector<Envelope> all;  // the oldest first
};

// The oldest that waits for the player, or else the latest.
const Envelope& envelopeFor(const Run& run) {
  // Opening raises "opened" to the envelope's number, so players go through the list in order:
  // with 3, 5 and 6 waiting and 3 opened last, this picks 5.
  for (const auto& envelope : readRun<WaitingEnvelopes>(run.p.world, run.id).all)
    if (envelope.number > run.number("opened")) return envelope;
  return readRun<Envelope>(run.p.world, run.id);
}

double openingOf(const Run& run, const Envelope& envelope) {
  return envelopeOpens(run.state, envelope.givenAt,
                       [](double time) { return timeOn(dayOf(time)); });
}

void putOutEnvelope(Run& run, const std::string& giver) {
  World& world = run.p.world;
  auto& envelope = ofRun<Envelope>(world, run.id);
  // The new number is worked out from the old one before the assignment replaces it. The previous
  // envelope is overwritten here, so one that shall wait needs a copy in WaitingEnvelopes, as
  // giveEnvelopes makes.
  envelope = {envelope.number + 1, world.now, giver};
  tellActivities(world);
  // A second notice is due at the opening hour, because the status then changes through time
  // alone.
  world.later(openingOf(run, envelope) - world.now, "activitiesChanged", run.id);
}

void showEnvelope(Run& run) {
  const auto& envelope = envelopeFor(run);
  const bool isOpen = envelope.number > 0 && run.p.world.now >= openingOf(run, envelope) &&
                      run.takenToday(envelopeKey) < run.state.cell("shangxian").number();
  ActDetailRow& row = run.state.put(envelopeKey);
  row.value = std::int64_t(envelope.givenAt);
  row.value1 = nameToday(run.p.world, envelope.giver);
  // Without the test for a number above 0, a player who has opened nothing would match the empty
  // envelope, as both are 0, and see it as claimed.
  row.status = envelope.number > 0 && run.number("opened") == envelope.number ? ActClaimed
               : isOpen                                                       ? ActClaimable
                                                                              : ActUnmet;
  run.state.icon.num += row.status == ActClaimable;
}

bool openEnvelope(Run& run, const ActRewardDrawReq& request, ActRewardDrawRsp&) {
  if (request.index != envelopeKey) return false;
  // Equal shares, rounded down: 1000 gold for 30 players gives 33 each. The lower bound of 1
  // prevents a division by zero.
  const auto share =
      run.state.cell("num").number() / std::max<std::int64_t>(run.state.cell("renshu").number(), 1);
  claimGoal(run, {.key = envelopeKey,
                  .reward = {{ITEM_GOLD, share}},
                  .status = run.state.status(envelopeKey)});
  // "opened" still has its old value here, so envelopeFor finds the envelope that was just
  // claimed. Setting it moves the player on to the next.
  run.set("opened", envelopeFor(run).number);
  return true;
}

void giveEnvelopes(Player& p, std::int32_t) {
  for (auto id : envelopeActivities) {
    if (!isPlayed(p, id)) continue;
    Run run(p, id);
    // Gold beyond `maxchong` earns nothing more: with a limit of 5000 and steps of 1000, 7200
    // recharged gold gives 5.
    const auto earned = std::min(run.count(recharged()), run.state.cell("maxchong").number()) /
                        std::max<std::int64_t>(run.state.cell("perchong").number(), 1);
    if (earned <= run.number("given")) continue;
    run.set("given", earned);
    putOutEnvelope(run, p.role.jueSeMing);
    // Copies the latest envelope, so it has to come after putOutEnvelope.
    ofRun<WaitingEnvelopes>(p.world, id).all.push_back(readRun<Envelope>(p.world, id));
  }
}

void standInGivesEnvelope(Player& human) {
  const auto givers = standIns(human.world);
  for (auto id : envelopeActivities) {
    if (givers.empty() || !isPlayed(human, id)) continue;
    Run run(human, id);
    const double last = readRun<Envelope>(human.world, id).givenAt;
    if (human.world.now - last >= double(run.state.cell("jiange").number()))
      putOutEnvelope(run, nameOf(human.world, *anyOf(givers)));
  }
}

const RulesRow envelopes(envelopeActivities[0], {.detail = showEnvelope, .claim = openEnvelope});
const RulesRow moreEnvelopes(envelopeActivities[1],
                             {.detail = showEnvelope, .claim = openEnvelope});

// Both purchase hooks run whatever was bought, and check for themselves whether their activity is
// being played.
const Feature sharing([] {
  afterPurchase(shareFortune);
  afterPurchase(giveEnvelopes);
  habit("shareFortune", 2 * secondsOfHour, standInSharesFortune);
  habit("redEnvelope", secondsOfHour, standInGivesEnvelope);
  answer<ActBlessRewardInfoReq>(
      [](Player& p, auto&) { return ActBlessRewardInfoRsp{blessingsOf(p)}; });
  answer<ActBlessRewardDrawReq>([](Player& p, auto& m) { return collectBlessings(p, m); });
});

}  // namespace
}  // namespace server
