/*
 * Keeps the registry of activities and answers general questions about them from their parts. Each
 * ActivityRow enters its descriptor on construction, and findActivity and allActivities read the
 * same map. waitingIn and hasLeftovers combine a part with the player's state, while gradesOf
 * needs only the table.
 */
#include "kite/rule/activity/descriptor.h"

#include "kite/core/clashes.h"
#include "kite/core/find.h"

namespace kite::activity {
namespace {

// The map is made on first use, because ActivityRow constants in other source files fill it during
// static initialization, whose order between files the language leaves open.
std::map<std::int32_t, Activity>& activities() {
  static std::map<std::int32_t, Activity> all;
  return all;
}

}  // namespace

// Each constructor sets one pointer, and the one that is set tells the kind of the part. Copies of
// a part share the same constant description.
Part::Part(Goals part) : goals(std::make_shared<Goals>(std::move(part))) {}
Part::Part(Offers part) : offers(std::make_shared<Offers>(std::move(part))) {}
Part::Part(Draw part) : draw(std::make_shared<Draw>(std::move(part))) {}
Part::Part(Ranks part) : ranks(std::make_shared<Ranks>(std::move(part))) {}
Part::Part(Notes part) : notes(std::make_shared<Notes>(std::move(part))) {}
Part::Part(TextLine part) : line(std::make_shared<TextLine>(std::move(part))) {}
Part::Part(Showing part) : showing(std::make_shared<Showing>(std::move(part))) {}
Part::Part(Link part) : link(std::make_shared<Link>(std::move(part))) {}
Part::Part(OwnPart part) : own(std::make_shared<OwnPart>(std::move(part))) {}
Part::Part(const Part&) = default;
Part::~Part() = default;

const Draw* Activity::draw() const {
  for (const Part& part : parts)
    if (part.draw) return part.draw.get();
  return nullptr;
}

const Ranks* Activity::ranks() const {
  for (const Part& part : parts)
    if (part.ranks) return part.ranks.get();
  return nullptr;
}

ActivityRow::ActivityRow(Activity activity, std::source_location where) {
  // The id is claimed first, since emplace would silently keep the earlier of two activities with
  // the same id.
  claimName("activity " + std::to_string(activity.id), placeText(where));
  activities().emplace(activity.id, std::move(activity));
}

const Activity* findActivity(std::int32_t id) { return findIn(activities(), id); }

const std::map<std::int32_t, Activity>& allActivities() { return activities(); }

std::vector<std::int32_t> gradesOf(const Activity& activity) {
  const Cell table = ActivityState{.icon = {.id = activity.id}}.table();
  if (activity.ignoresGrade || table.size() == 0) return {1};
  std::set<std::int32_t> named, rows;
  for (Cell row : table.entries()) {
    if (const Cell grade = row["dangci"]) named.insert(grade.id());
    rows.insert(std::int32_t(row.key()));
  }
  if (!activity.gradesIn.empty()) {
    rows.clear();
    // The size of the set gives the next column to try, and the first gap ends the search:
    // reward_1 and reward_2 without reward_3 give the grades 1 and 2.
    for (Cell row = table.step(1); row.at(activity.gradesIn, std::ssize(rows) + 1);)
      rows.insert(std::int32_t(rows.size()) + 1);
  }
  // A single row with a `dangci` is enough to make the named grades replace the others altogether.
  const auto& grades = named.empty() ? rows : named;
  return {grades.begin(), grades.end()};
}

int waitingIn(const ActivityState& state, const Part& part) {
  if (!state.hasDetail) return 0;
  int waiting = 0;
  if (part.goals) {
    for (const Goal& goal : goalsOf(state, *part.goals)) waiting += goal.status == ActClaimable;
  } else if (part.offers) {
    for (const Pack& pack : packsOf(state, *part.offers)) {
      // A pack with a price counts only if `held` is filled and nothing is lacking; an empty list
      // does not pass as paid.
      const bool isPaid = pack.isFree() || (!pack.held.empty() && !pack.lacksHeldItems());
      waiting += isPaid && !pack.isSoldOut() && pack.locked.empty() && pack.vip == 0;
    }
  } else if (part.draw) {
    // Without vouchers only pool 1 is asked, whatever `pools` says. A pool adds 1, however many
    // free draws it has.
    const int last = part.draw->vouchers.empty() ? 1 : part.draw->pools;
    for (int pool = 1; pool <= last; ++pool) waiting += freeDrawsOf(state, *part.draw, pool) > 0;
  } else if (part.ranks) {
    waiting = rankRewardStatus(state, *part.ranks) == ActClaimable;
  }
  return waiting;
}

bool hasLeftovers(const ActivityState& state) {
  const Leftovers& leftovers = state.activity().leftovers;
  if (leftovers.name.empty() || !state.hasDetail) return false;
  // A check of the activity's own decides alone, and its offers are then not looked at.
  if (leftovers.isHeld) return leftovers.isHeld(state);
  for (const Part& part : state.activity().parts)
    if (part.offers)
      for (const Pack& pack : packsOf(state, *part.offers))
        if (std::ranges::any_of(pack.held, [](auto count) { return count > 0; })) return true;
  return false;
}

}  // namespace kite::activity
